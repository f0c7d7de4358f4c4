// MyUIScrollView: the scroll view of the list controls. It can measure a list by its items alone, leaves its bars where
// they are while the content fits, and tells when the player pulls at the list's end for more.
#pragma once

#include "ui/lists/UIScrollView.h"

namespace client {

class UIGrid;

using GetSection = Delegate<void(int32_t callbackId)>;

class MyUIScrollView : public UIScrollView {
 public:
  bool PixelFix = true;       // false: only list items count as content, each by its own widget
  bool springBack = true;     // false: SpringResetPosition does nothing
  bool CalcCellSize = false;  // the watched grid is as high as its items are, not as its cells

  // Calls back whenever a drag ends beyond the last item of the grid.
  void RegiestGetSection(UIGrid* watched, GetSection callback, int32_t id);
  void RemoveGetSection();

  // How many times the content is higher than the panel.
  float GetVerticalBoundPanelRatio();
  // Scroll, also while its object is inactive.
  void ScrollNoActive(float delta);
  // Springs content that fits a soft region to its pivot.
  void SpringResetPosition();

  static void describe(ClassOf<MyUIScrollView>& c);

 protected:
  Bounds measure() override;
  void UpdateScrollbarsInfo(UIProgressBar& slider, float contentMin, float contentMax, float contentSize,
                            float viewSize, bool inverted) override;

 private:
  void OnDragFinished(int32_t userId);

  Ref<UIGrid> grid;
  GetSection GetSectionCallback;
  int32_t callbakcID = 0;
};

}  // namespace client
