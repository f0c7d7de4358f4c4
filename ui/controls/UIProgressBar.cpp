/*
 * Holds a value and turns it into a picture: a fill amount or a drawn stretch of the foreground,
 * and a place for the thumb. Set and SetValueForce store mValue, then changed() redraws through
 * the virtual ForceUpdate and runs the callbacks, or remembers a wanted call until the bar is
 * enabled again. Before onStarted, a new value is neither drawn nor told. In the other direction,
 * ScreenToValue and LocalToValue turn a point into a value without storing it.
 */
#include "ui/controls/UIProgressBar.h"

#include "core/Classes.h"
#include "platform/base/geometry.h"
#include "platform/base/rounding.h"
#include "platform/gfx/render/camera.h"
#include "ui/base/PlumeTools.h"
#include "ui/base/Spaces.h"
#include "ui/controls/Colliders.h"
#include "ui/panels/UIWidget.h"
#include "ui/sprites/UIBasicSprite.h"

namespace client {

namespace {

constexpr float kEmpty = 0.001f;

void fade(UIWidget* widget, float alpha) {
  if (!widget) return;
  widget->SetAlpha(alpha);
  Component* collider = engineColliderOf(widget->object());
  if (!collider) collider = quickColliderOf(widget->object());
  if (collider) collider->setEnabled(widget->GetAlpha() > UIRect::kInvisibleAlpha);
}

}  // namespace

void UIProgressBar::describe(ClassOf<UIProgressBar>& c) {
  using B = UIProgressBar;
  c.name("Varnel.CommonSystem.UICommon.Interaction.UIProgressBar").base<UIWidgetContainer>();
  c.open("thumb", &B::thumb).save("mBG", &B::mBG).save("mFG", &B::mFG).save("mValue", &B::mValue);
  c.save("mFill", &B::mFill).open("numberOfSteps", &B::numberOfSteps).open("onChange", &B::onChange);
  c.open("Value", &B::Value, &B::setValue).open("alpha", &B::alpha, &B::setAlpha);
  c.open("fillDirection", &B::fillDirection, &B::setFillDirection);
  c.msg("OnPan", &B::OnPan);
  c.open("foregroundWidget", &UIProgressBar::foregroundWidget, &UIProgressBar::setForegroundWidget);
  c.open("backgroundWidget", &UIProgressBar::backgroundWidget, &UIProgressBar::setBackgroundWidget);
  FOR_SCRIPTS(current, Set, CallonDragFinished, SetValueForce, ScreenToValue, LocalToValue, cachedCamera, isHorizontal,
              isInverted, ForceUpdate);
}

void UIProgressBar::onEnabled() {
  if (std::exchange(mUntold, false)) tellChange();
}

void UIProgressBar::onStarted() {
  if (std::exchange(mStarted, true)) return;
  // Upgrade may replace mValue, mFG and mFill, so it has to precede OnStart, which may attach
  // listeners to these widgets, and the first draw.
  Upgrade();
  if (mBG) mBG->autoResizeBoxCollider = true;
  OnStart();
  ForceUpdate();
  // A start is told even though nothing was set, but not when it happens inside some bar's
  // callbacks.
  if (!current) tellChange();
}

void UIProgressBar::onLate() {
  // The size matters only with a thumb, whose place was computed from it.
  const UIWidget* track = thumb ? (mFG ? mFG : mBG).get() : nullptr;
  if (mIsDirty || (track && mTrackSize != glm::ivec2(track->width(), track->height()))) ForceUpdate();
}

// --- The value

float UIProgressBar::Value() const {
  // mValue stays unrounded; only reading snaps it. With 5 steps there are 4 gaps, so 0.6 gives
  // 2.4, rounds to 2 and reads as 0.5. A single step would leave no gap to divide by.
  if (numberOfSteps < 2) return mValue;
  const float gaps = float(numberOfSteps - 1);
  return float(roundHalfEven(mValue * gaps)) / gaps;
}

void UIProgressBar::Set(float val, bool notify) {
  val = val > 0 ? std::min(val, 1.f) : 0;  // also what is no number
  const float before = Value();
  mValue = val;
  // Snapped values are compared. The negated test also lets a NaN left by SetValueForce count as a
  // change.
  if (!(std::abs(before - Value()) < 0.00001f)) changed(notify);
}

void UIProgressBar::SetValueForce(float val, bool notify) {
  mValue = val;
  changed(notify);
}

// Before the start only the value is kept, since onStarted draws and tells later. While the bar is
// hidden, several changes melt into one call in onEnabled, and a quiet change doesn't cancel a
// wanted one.
void UIProgressBar::changed(bool notify) {
  if (!mStarted) return;
  ForceUpdate();  // first: a callback may hang something on the thumb, or end the bar
  if (notify && activeAndEnabled())
    tellChange();
  else
    mUntold |= notify;
}

void UIProgressBar::tellChange() {
  const AsCurrent<UIProgressBar> sender(current, this);
  EventDelegate::Execute(onChange);
}

void UIProgressBar::OnPan(Vec2 delta) {
  if (!enabled()) return;
  const float way = isHorizontal() ? delta.x : delta.y;
  // Adds to the unrounded value, so small pans add up: with 5 steps, three pans of 0.05 from 0.5
  // lead to 0.65, which reads as 0.75.
  const float value = std::clamp(mValue + (isInverted() ? -way : way), 0.f, 1.f);
  Set(value, true);
  mValue = value;
}

Camera* UIProgressBar::cachedCamera() {
  if (!mCam) mCam = PlumeTools::FindCameraForLayer(object().layer());
  return mCam.get();
}

float UIProgressBar::ScreenToValue(Vec2 screenPos) {
  if (!cachedCamera()) return Value();
  const Ray ray = mCam->rayThrough(screenPos);
  float distance = 0;
  // The point is where the ray meets the bar's own plane; a miss gives the present value.
  if (!raycast(planeThrough(transform().position(), -transform().forward()), ray, distance)) return Value();
  return LocalToValue(transform().toLocal(ray.origin + ray.direction * distance));
}

float UIProgressBar::LocalToValue(Vec2 localPos) {
  if (!mFG) return Value();
  const Corners c = mFG->GetLocalCorners();
  const int axis = isHorizontal() ? 0 : 1;
  // On corners from 0 to 200, a point at 50 gives 0.25, or 0.75 when inverted. Nothing is clamped
  // here; Set does that.
  const float share = (localPos[axis] - c[0][axis]) / (c[2][axis] - c[0][axis]);
  return isInverted() ? 1 - share : share;
}

// --- Its look

UIWidget* UIProgressBar::foregroundWidget() const { return mFG.get(); }
UIWidget* UIProgressBar::backgroundWidget() const { return mBG.get(); }

// Only marks the bar; onLate redraws, so swapping both widgets costs one draw.
void UIProgressBar::setForegroundWidget(UIWidget* widget) { mIsDirty |= std::exchange(mFG, widget) != widget; }
void UIProgressBar::setBackgroundWidget(UIWidget* widget) { mIsDirty |= std::exchange(mBG, widget) != widget; }

void UIProgressBar::setFillDirection(eFillDirection direction) {
  if (std::exchange(mFill, direction) != direction && mStarted) ForceUpdate();
}

float UIProgressBar::alpha() const { return mFG ? mFG->GetAlpha() : mBG ? mBG->GetAlpha() : 1; }

void UIProgressBar::setAlpha(float alpha) {
  fade(mFG.get(), alpha);
  fade(mBG.get(), alpha);
  if (thumb) fade(thumb->object().get<UIWidget>(), alpha);
}

void UIProgressBar::ForceUpdate() {
  using Fill = eUISpriteFillDirection;
  mIsDirty = false;
  if (auto* sprite = as<UIBasicSprite>(mFG.get()); sprite && sprite->SpriteType() == eUISpriteType::eFilled) {
    // Other fill directions keep their own setting and take only the amount.
    if (sprite->fillDirection() == Fill::eHorizontal || sprite->fillDirection() == Fill::eVertical) {
      sprite->setFillDirection(isHorizontal() ? Fill::eHorizontal : Fill::eVertical);
      sprite->setInvert(isInverted());
    }
    sprite->setFillAmount(Value());
  } else if (mFG) {
    drawStretch(0, Value());
    mFG->setEnabled(Value() >= kEmpty);
  }
  if (thumb && (mFG || mBG)) placeThumbAlong(mFG ? *mFG : *mBG);
}

void UIProgressBar::drawStretch(float from, float to) {
  // Inverted, the stretch is mirrored: 0 to 0.3 becomes 0.7 to 1.
  const Vec2 ends = isInverted() ? Vec2(1 - to, 1 - from) : Vec2(from, to);
  mFG->setDrawRegion(isHorizontal() ? Vec4(ends.x, 0, ends.y, 1) : Vec4(0, ends.x, 1, ends.y));
}

void UIProgressBar::placeThumbAlong(UIWidget& track) {
  const Corners c = track.GetLocalCorners();
  const Vec4 border = track.GetBorder();
  // The border shortens the thumb's way at both ends.
  const Sides sides = sidesBetween({c[0].x + border.x, c[0].y + border.y}, {c[2].x - border.z, c[2].y - border.w});
  const Vec3 from = sides[isHorizontal() ? 0 : 3], to = sides[isHorizontal() ? 2 : 1];
  SetThumbPosition(track, lerp(from, to, isInverted() ? 1 - Value() : Value()));
}

void UIProgressBar::SetThumbPosition(const UIWidget& track, Vec3 point) {
  mTrackSize = {track.width(), track.height()};
  // The point is in the track's space, but the thumb's place counts in its parent's. Under a
  // parent it is rounded to whole units and z becomes 0.
  Vec3 place = transformPoint(between(&track.transform(), thumb->parent()), point);
  if (thumb->parent()) place = Vec3(roundHalfEven(place.x), roundHalfEven(place.y), 0);
  thumb->setLocalPosition(place);
}

}  // namespace client
