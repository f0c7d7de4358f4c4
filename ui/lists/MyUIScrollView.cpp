/*
 * Adapts the scroll view to list controls: how content is measured, what the bars show when it
 * fits, and how it springs to its pivot. Whoever wants to load more rows registers a grid and a
 * callback; the end of a drag then compares the panel's clip offset with the height of that grid
 * and calls back if the view is beyond the last item.
 */
#include "ui/lists/MyUIScrollView.h"

#include "core/Classes.h"
#include "platform/base/log.h"
#include "ui/lists/Describing.h"
#include "ui/lists/Springs.h"
#include "ui/lists/UIGrid.h"
#include "ui/panels/UIWidget.h"

namespace client {

void MyUIScrollView::describe(ClassOf<MyUIScrollView>& c) {
  using Self = MyUIScrollView;
  c.name(LIST "MyUIScrollView").base<UIScrollView>();
  c.OPEN(PixelFix).OPEN(springBack).OPEN(CalcCellSize).SAVE(grid).MSG(SpringResetPosition);
  FOR_SCRIPTS(RemoveGetSection, GetVerticalBoundPanelRatio, ScrollNoActive);
}

Bounds MyUIScrollView::measure() {
  const Transform* own = &transform();
  return PixelFix ? PlumeMath::CalculateRelativeWidgetBounds(own, own, false, false)
                  : MyPlumeMath::CalculateRelativeWidgetBounds(own, own, false, false);
}

void MyUIScrollView::UpdateScrollbarsInfo(UIProgressBar& slider, float contentMin, float contentMax, float contentSize,
                                          float viewSize, bool inverted) {
  // Content that fits gives the bar size 1, and the bar's value is not touched. A view of 300 over
  // content of 500 goes the usual way.
  if (viewSize < contentSize)
    UIScrollView::UpdateScrollbarsInfo(slider, contentMin, contentMax, contentSize, viewSize, inverted);
  else
    setBarSize(slider, 1);
}

void MyUIScrollView::RegiestGetSection(UIGrid* watched, GetSection callback, int32_t id) {
  grid = watched;
  GetSectionCallback = std::move(callback);
  callbakcID = id;
  RegistonDragFinished(bind<&MyUIScrollView::OnDragFinished>(this));
}

void MyUIScrollView::RemoveGetSection() {
  // The delegate is built anew from the same method and object as in RegiestGetSection; the two
  // must match for the removal to find it.
  RemoveonDragFinished(bind<&MyUIScrollView::OnDragFinished>(this));
  grid = nullptr;
  GetSectionCallback = nullptr;
}

void MyUIScrollView::OnDragFinished(int32_t) {
  if (!grid || !panel()) return;
  const TransformList items = grid->GetChildList();
  if (items.empty()) return;
  float height = grid->cellHeight * float(items.size());
  if (CalcCellSize) {
    const auto *first = items.front()->object().get<UIWidget>(), *last = items.back()->object().get<UIWidget>();
    if (!first || !last) return logError("Grid下Item没有挂UIWidget组件！");
    // From the middle of the first item to that of the last, plus half of each: places 0 and -400
    // with heights 100 and 60 give 400 + 50 + 30 = 480.
    height = std::abs(items.back()->localPosition().y - items.front()->localPosition().y) +
             float(first->height() / 2 + last->height() / 2);
  }
  const GetSection callback = GetSectionCallback;  // it may remove itself
  // The offset falls while scrolling down. With a panel of 300 and a list of 500 the limit is
  // -200, so a drag that ends at -230 calls back. A list shorter than the panel has a positive
  // limit, so it calls back even at offset 0.
  if (panel()->clipOffset().y < panel()->height() - height) callback(callbakcID);
}

float MyUIScrollView::GetVerticalBoundPanelRatio() {
  if (!panel() || panel()->height() == 0) return 0;
  // Extents are half sizes, so the soft border is added once for each edge before doubling.
  return 2 * (bounds().extents.y + softBorder().y) / panel()->height();
}

void MyUIScrollView::ScrollNoActive(float delta) {
  if (enabled()) turnWheel(delta);
}

void MyUIScrollView::SpringResetPosition() {
  if (!springBack || !panel() || panel()->clipping() != eClipping::eSoftClip) return;
  DisableSpring();
  const Bounds content = PlumeMath::CalculateRelativeWidgetBoundConsider(&transform(), false);
  // Empty content has no place to spring to, and content higher than the panel is left to normal
  // scrolling.
  if (content.extents.x == 0 || content.extents.y == 0 || 2 * content.extents.y > panel()->height()) return;
  const Vec2 share = PlumeMath::GetPivotOffset(contentPivot);
  // The pivot's share counts from the bottom and centreAt from the top, hence 1 - share.y: a top
  // left pivot, (0, 1), becomes (0, 0), the start of the list.
  const Vec2 way = Vec2(panel()->finalClipRegion()) - centreAt(content, {share.x, 1 - share.y});
  SpringPanel::Begin(object(), transform().localPosition() + alongMovable(Vec3(way, 0)), 100);
}

}  // namespace client
