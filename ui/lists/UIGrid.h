// UIGrid: places the children of its object in cells of one size, row by row or column by column.
//
//   {"name": "slots", "UIGrid": {"maxPerLine": 4, "cellWidth": 90, "cellHeight": 90}, "children": [...]}
#pragma once

#include "ui/lists/ChildLayout.h"

namespace client {

// Column and row of a grid's cell; with maxPerLine below 1 all are in one line.
inline Vec2 cellOf(int32_t index, int32_t maxPerLine, eArrangement arrangement) {
  const Vec2 inLineAndLine = maxPerLine > 0 ? Vec2(index % maxPerLine, index / maxPerLine) : Vec2(index, 0);
  return arrangement == eArrangement::eHorizontal ? inLineAndLine : Vec2(inLineAndLine.y, inLineAndLine.x);
}

class UIGrid : public ChildLayout {
 public:
  eArrangement arrangement = eArrangement::eHorizontal;  // eCellSnap: each child goes to the cell next to it
  int32_t maxPerLine = 0;
  float cellWidth = 200, cellHeight = 200;
  bool animateSmoothly = false;  // children spring to their cells

  UIGrid() : ChildLayout(false) {}

  // The children that it places, in their order.
  TransformList GetChildList();
  Transform* GetChild(int32_t index);
  int32_t GetIndex(const Transform* child);  // -1 when it is not among them
  void AddChild(Transform* child);
  void AddChildSort(Transform* child, bool) { AddChild(child); }
  // Closes the gap; the child stays where it is. False when it was not among them.
  bool RemoveChild(const Transform* child);

  void Reposition() override;
  virtual void ResetPosition(const TransformList& list);

  void onStarted() override;
  void onUpdate() override;
  static void describe(ClassOf<UIGrid>& c);

 protected:
  void sortUnlessSnapping(TransformList& list);

 private:
  void place(Transform& child, Vec3 position) const;

  bool sorted = false;  // what views of old say for eAlphabetic
};

}  // namespace client
