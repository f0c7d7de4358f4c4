// UIWrapContent: makes a long or endless list of a few children in a scroll view. Those that leave at one end come back
// at the other, and a callback fills them for their new place.
//
//   wrap.onInitializeItem = [](SceneObject* item, int32_t wrapIndex, int32_t realIndex) { ... };
//
// An item's real index is its place divided by itemSize: it grows to the right, and falls downwards.
#pragma once

#include "ui/lists/ChildLayout.h"

namespace client {

class UIPanel;
class UIScrollView;

using OnInitializeItem = Delegate<void(SceneObject* item, int32_t wrapIndex, int32_t realIndex)>;

class UIWrapContent : public StreamDataBehaviour {
 public:
  int32_t itemSize = 100;
  int32_t minIndex = 0, maxIndex = 0;  // real indices; equal ones: no limit
  bool cullContent = true;             // items far outside the region are deactivated
  bool hideInactive = false;
  OnInitializeItem onInitializeItem;

  // These take the children anew, and line them up from the origin.
  virtual void SortBasedOnScrollMovement();
  virtual void SortAlphabetically();
  // Runs whenever the panel has scrolled.
  virtual void WrapContent();

  void onCreated() override { maxIndex = std::max(maxIndex, minIndex); }
  void onStarted() override;
  static void describe(ClassOf<UIWrapContent>& c);

 protected:
  virtual void OnMove(UIPanel&) { WrapContent(); }
  virtual void ResetChildPositions();
  virtual void UpdateItem(Transform& item, int32_t index);

 private:
  bool CacheScrollView();
  void lineUp(const ComparisonTransform& order);
  void cull(float centre, float reach);
  int axis() const { return mHorizontal ? 0 : 1; }
  int32_t realIndexAt(float place) const;

  Ref<UIPanel> mPanel;
  Ref<UIScrollView> mScroll;
  std::vector<Ref<Transform>> mChildren;
  std::vector<Ref<Transform>> mCulled;  // of these
  bool mHorizontal = false, mFirstTime = true;
};

}  // namespace client
