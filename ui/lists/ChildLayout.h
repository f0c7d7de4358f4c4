// ChildLayout: what grids and tables share. They place the children of their object when they start, and then rest
// until they are told again:
//
//   grid.Reposition();              // now
//   grid.setRepositionNow(true);    // once, within the next frame, however often it is asked for
#pragma once

#include <vector>

#include "platform/base/delegate.h"
#include "platform/base/math.h"
#include "ui/base/UIEnum.h"
#include "ui/lists/UIWidgetContainer.h"

namespace client {

using TransformList = std::vector<Transform*>;  // not to be kept for longer than a frame
using ComparisonTransform = Delegate<int32_t(const Transform& a, const Transform& b)>;
using OnReposition = Delegate<void(int32_t userId)>;

class ChildLayout : public UIWidgetContainer {
 public:
  eSorting sorting = eSorting::eNone;
  ComparisonTransform onCustomSort;
  ePivot pivot = ePivot::eTopLeft;  // the point of the whole block that lies at the object's origin
  bool hideInactive;                // inactive children take no room
  bool keepWithinPanel = false;
  OnReposition onReposition;  // after each layout

  virtual void Reposition() = 0;
  void setRepositionNow(bool now);
  // Moves its object into the region of its panel.
  void ConstrainWithinPanel();
  // Once the children have their places: a scroll view shows what it can of them.
  void settle();

  // Negative when `a` comes first: by name, from the left, from the top, as onCustomSort says.
  static int32_t SortByName(const Transform& a, const Transform& b);
  static int32_t SortHorizontal(const Transform& a, const Transform& b);
  static int32_t SortVertical(const Transform& a, const Transform& b);
  int32_t SortOnCustom(const Transform& a, const Transform& b) const { return onCustomSort(a, b); }
  // Equal ones keep their order.
  static void SortBy(TransformList& list, const ComparisonTransform& compare);

  static void describe(ClassOf<ChildLayout>& c);

 protected:
  explicit ChildLayout(bool hidesInactive) : hideInactive(hidesInactive) {}
  // For eCustom without a comparison.
  virtual void Sort(TransformList& list) {}
  void sortAsSet(TransformList& list);
  // Moves all children, or where they are springing to, so that the pivot of a block of this size is at the origin.
  void alignToPivot(Vec2 size);
  void tellRepositioned();

  bool mReposition = false;
};

}  // namespace client
