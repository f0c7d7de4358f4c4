/*
 * Draws the value as the place of a segment whose length is mSize, and reads a pointer back the
 * same way. ForceUpdate and LocalToValue are inverses: both keep the segment's middle half its
 * length away from the ends, so a change to one needs the same in the other.
 */
#include "ui/controls/UIScrollBar.h"

#include "core/Classes.h"
#include "platform/base/geometry.h"
#include "platform/registry/registry.h"
#include "ui/controls/Colliders.h"
#include "ui/panels/UIWidget.h"

namespace client {

void UIScrollBar::describe(ClassOf<UIScrollBar>& c) {
  using B = UIScrollBar;
  c.name("Varnel.CommonSystem.UICommon.Interaction.UIScrollBar").base<UISlider>();
  c.save("mSize", &B::mSize).save("mScroll", &B::mScroll).save("mDir", &B::mDir);
  c.open("scrollValue", &B::scrollValue, &B::setScrollValue).open("barSize", &B::barSize, &B::setBarSize);
}

void UIScrollBar::Upgrade() {
  using enum eFillDirection;
  // The slider's Upgrade is replaced, not called. Uninverted vertical means top to bottom here,
  // the opposite of the slider's.
  if (mDir == eUIScrollBarDirection::eUpgraded) return;
  mValue = mScroll;
  if (mDir == eUIScrollBarDirection::eHorizontal)
    mFill = mInverted ? eRightToLeft : eLeftToRight;
  else
    mFill = mInverted ? eBottomToTop : eTopToBottom;
  mDir = eUIScrollBarDirection::eUpgraded;
}

void UIScrollBar::OnStart() {
  UISlider::OnStart();
  // UISlider::OnStart skips a thumb that is the foreground itself, so the segment isn't registered
  // twice.
  if (!mFG || mFG->owner() == owner() || !colliderOf(mFG->object())) return;
  addHandle(mFG->object());
  mFG->autoResizeBoxCollider = true;
}

void UIScrollBar::setBarSize(float size) {
  size = size > 0 ? std::min(size, 1.f) : 0;
  if (std::exchange(mSize, size) == size) return;
  mIsDirty = true;
  // While hidden it is only marked, for onLate to redraw, and nobody is told.
  if (!activeAndEnabled()) return;
  ForceUpdate();
  if (!current) tellChange();
}

void UIScrollBar::ForceUpdate() {
  if (!mFG) return UIProgressBar::ForceUpdate();
  mIsDirty = false;
  // Size 0.2 at value 0.5 draws 0.4 to 0.6; at value 0 it draws 0 to 0.2.
  const float half = halfSize(), middle = lerp(half, 1 - half, Value());
  drawStretch(middle - half, middle + half);
  if (!thumb) return;
  const Vec4 drawn = mFG->GetDrawingDimensions();
  SetThumbPosition(*mFG, {(drawn.x + drawn.z) / 2, (drawn.y + drawn.w) / 2, 0});
}

float UIScrollBar::LocalToValue(Vec2 localPos) {
  if (!mFG) return Value();
  const Corners c = mFG->GetLocalCorners();
  const int axis = isHorizontal() ? 0 : 1;
  const float low = lerp(c[0][axis], c[2][axis], halfSize()), high = lerp(c[0][axis], c[2][axis], 1 - halfSize());
  // A segment as long as the track can't move, and the division would be by zero. With size 0.2 on
  // 0 to 100, the limits are 10 and 90, and a point at 30 reads as 0.25.
  if (low == high) return Value();
  return (isInverted() ? high - localPos[axis] : localPos[axis] - low) / (high - low);
}

}  // namespace client
