// The part of UIScrollView that keeps the content and the scroll bars in step.
#include "platform/base/geometry.h"
#include "platform/base/rounding.h"
#include "platform/object/message.h"
#include "platform/registry/registry.h"
#include "ui/base/PlumeMath.h"
#include "ui/controls/UIScrollBar.h"
#include "ui/lists/UIScrollView.h"

namespace client {

namespace {

float clamp01(float v) { return std::clamp(v, 0.f, 1.f); }

// Sets a flag until the end of the scope.
class Raised {
 public:
  explicit Raised(bool& flag) : m_flag(flag), m_before(std::exchange(flag, true)) {}
  ~Raised() { m_flag = m_before; }
  Raised(const Raised&) = delete;

 private:
  bool& m_flag;
  bool m_before;
};

}  // namespace

UIProgressBar* UIScrollView::bar(int axis) const { return (axis == 0 ? horizontalScrollBar : verticalScrollBar).get(); }

void UIScrollView::CheckScrollbars() {
  for (int axis : {0, 1}) {
    UIProgressBar* slider = bar(axis);
    if (!slider) continue;
    EventDelegate::AddCallShot(slider->onChange, bind<&UIScrollView::OnScrollBar>(this),
                               s_DicScroll.raise(slider->object()));
    broadcast(slider->object(), "CacheDefaultColor");
    slider->setAlpha(showScrollBars == eShowCondition::eAlways || overflows(axis) ? 1 : 0);
  }
}

void UIScrollView::fadeBars(float seconds) {
  if (showScrollBars == eShowCondition::eAlways) return;
  const bool wanted =
      showScrollBars != eShowCondition::eWhenDragging || isDragging() || lengthSquared(mMomentum) > 0.01f * 0.01f;
  for (int axis : {1, 0}) {
    UIProgressBar* slider = bar(axis);
    if (!slider) continue;
    const float alpha = clamp01(slider->alpha() + seconds * (wanted && overflows(axis) ? 6 : -3));
    if (alpha != slider->alpha()) slider->setAlpha(alpha);
  }
}

// --- The bars follow the content

void UIScrollView::UpdateScrollbars(bool recalculateBounds) {
  if (!panel()) return;
  if (recalculateBounds) InvalidateBounds();
  if (!bar(0) && !bar(1)) return;
  if (recalculateBounds) mShouldMove = shouldMove();

  const Raised writing(mIgnoreCallbacks);
  for (int axis : {0, 1}) {
    const Bounds content = bounds();
    if (!bar(axis) || !(content.extents[axis] > 0)) continue;
    const Vec4 clip = panel()->finalClipRegion();
    const float half = float(roundHalfEven(clip[axis + 2]) / 2) - softBorder()[axis];
    UpdateScrollbarsInfo(*bar(axis), clip[axis] - half - content.min()[axis], content.max()[axis] - clip[axis] - half,
                         2 * content.extents[axis], 2 * half, axis == 1);
  }
}

void UIScrollView::UpdateScrollbarsInfo(UIProgressBar& slider, float contentMin, float contentMax, float contentSize,
                                        float viewSize, bool inverted) {
  // Content that fits shows where it lies in the room that it leaves.
  const bool fits = viewSize >= contentSize;
  const float perUnit = (fits ? -1 : 1) / contentSize;
  const float before = clamp01(contentMin * perUnit), behind = clamp01(contentMax * perUnit);
  const float share = before + behind > 0.001f ? before / (before + behind) : 1;
  slider.Set(inverted ? 1 - share : share, slider.activeAndEnabled());  // a hidden one would move the content later
  setBarSize(slider, 1 - (fits ? clamp01(before / contentSize) + clamp01(behind / contentSize) : before + behind));
}

void UIScrollView::setBarSize(UIProgressBar& slider, float size) {
  if (auto* scrollBar = as<UIScrollBar>(&slider)) scrollBar->setBarSize(size);
}

// --- The content follows the bars

void UIScrollView::UpdatePosition() {
  if (mIgnoreCallbacks) return;
  const Raised following(mIgnoreCallbacks);
  InvalidateBounds();
  if (!bar(0) && !bar(1)) {
    // A region of another size may leave room beyond an end of the list.
    if (mStarted && !mPressed && !centerOnChild && isRestricted()) RestrictWithinBounds(true);
    return;
  }
  // The bar of content that fits may still stand where a longer list was.
  const Vec2 share = PlumeMath::GetPivotOffset(contentPivot);
  const auto amount = [&](int axis, float atRest) {
    return bar(axis) && overflows(axis) ? bar(axis)->Value() : atRest;
  };
  SetDragAmount(amount(0, share.x), amount(1, 1 - share.y), false);
  UpdateScrollbars(true);
}

void UIScrollView::OnScrollBar(int32_t) {
  if (mIgnoreCallbacks) return;
  const Raised following(mIgnoreCallbacks);
  SetDragAmount(bar(0) ? bar(0)->Value() : 0, bar(1) ? bar(1)->Value() : 0, false);
}

}  // namespace client
