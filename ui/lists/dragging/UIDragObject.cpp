/*
 * Two handles turn the pointer's way into a change of another object: one moves its target, the
 * other resizes it. Both project the current touch onto a plane fixed when the gesture begins and
 * work with differences between the points hit. The mover takes hold on a press, shifts the target
 * while dragged and lets it glide on in the late update, where a panel may take it back. The
 * resizer applies the whole way since the start at each step.
 */
#include "ui/lists/dragging/UIDragObject.h"

#include "platform/gfx/render/camera.h"
#include "platform/object/message.h"
#include "ui/base/RealTime.h"
#include "ui/base/Spaces.h"
#include "ui/events/UICamera.h"
#include "ui/lists/Describing.h"
#include "ui/lists/Gliding.h"
#include "ui/lists/Springs.h"
#include "ui/lists/UIScrollView.h"
#include "ui/panels/UIWidget.h"

namespace client {

namespace {

bool isAtRest(Vec3 momentum) { return lengthSquared(momentum) < 0.0001f * 0.0001f; }

std::optional<Vec3> pointerOn(const Plane& plane) {
  return UICamera::currentTouch ? pointOn(plane, UICamera::currentTouch->pos) : std::nullopt;
}

}  // namespace

// --- UIDragObject

void UIDragObject::describe(ClassOf<UIDragObject>& c) {
  using Self = UIDragObject;
  c.name(INTERACTION "UIDragObject").base<StreamDataBehaviour>();
  c.OPEN(target).OPEN(panelRegion).OPEN(restrictWithinPanel).OPEN(contentRect).OPEN(dragEffect).OPEN(momentumAmount);
  c.OPEN(scrollMomentum).SAVE(scale).SAVE(scrollWheelFactor);
  c.open("dragMovement", &Self::dragMovement, &Self::setDragMovement);
  c.MSG(OnPress).MSG(OnDrag).MSG(OnScroll).MSG(CancelMovement).MSG(CancelSpring);
}

void UIDragObject::onEnabled() {
  // A factor of 0.5 with the default scale (1, 1, 0) gives a scrollMomentum of (0.5, 0.5, 0). The
  // factor is then 0, so enabling it again leaves scrollMomentum alone.
  if (scrollWheelFactor != 0) scrollMomentum = scale * std::exchange(scrollWheelFactor, 0);
  if (!contentRect && target) contentRect = target->object().get<UIWidget>();
}

void UIDragObject::FindPanel() {
  // The search starts above the target: a panel on the target itself would move along and couldn't
  // hold it.
  if (!panelRegion && target->parent()) panelRegion = UIPanel::Find(*target->parent());
  if (!panelRegion) restrictWithinPanel = false;
}

Bounds UIDragObject::bounds() const {
  const Transform* space = &panelRegion->transform();
  if (!contentRect) return PlumeMath::CalculateRelativeWidgetBounds(space, target.get());
  return boundsOf(moved(between(&contentRect->transform(), space), contentRect->GetLocalCorners()));
}

// Movement ends where the panel has to take the target back.
bool UIDragObject::constrain(bool immediate) {
  Bounds content = bounds();
  if (!panelRegion->ConstrainTargetToBounds(*target, content, immediate)) return false;
  CancelMovement();
  return true;
}

void UIDragObject::OnPress(bool pressed) {
  // A time scale of exactly 0 passes, so things can still be dragged in a paused game; just the
  // range between 0 and 0.01 blocks presses.
  const bool timeStands = timeScale() > 0 && timeScale() < 0.01f;
  if (isSideButton() || timeStands || !activeAndEnabled() || !target || pressed == mPressed) return;
  if (pressed) return grab();
  if (mTouchID != UICamera::currentTouchID) return;
  mPressed = false;
  // This effect lets the target be pulled past the edge during the drag and brings it back now, by
  // a spring; the others are held at the edge in OnDrag().
  if (isRestricted() && dragEffect == eDragEffect::eMomentumAndSpring) constrain(false);
}

void UIDragObject::grab() {
  mTouchID = UICamera::currentTouchID;
  mPressed = true;
  mStarted = false;
  CancelMovement();
  if (restrictWithinPanel) FindPanel();
  // A spring still running would pull the target away under the finger.
  CancelSpring();
  const Component* facing = panelRegion ? static_cast<Component*>(panelRegion.get()) : UICamera::currentCamera.get();
  mPlane = planeOfPress((facing ? facing : this)->transform().rotation());
}

void UIDragObject::OnDrag() {
  if (!mPressed || mTouchID != UICamera::currentTouchID || !activeAndEnabled() || !target) return;
  const std::optional<Vec3> hit = pointerOn(mPlane);
  if (!hit) return;
  UICamera::currentTouch->clickNotification = eClickNotification::eBasedOnDelta;
  // The first step measures from its own hit, so its offset is zero and the way covered before the
  // drag was recognized causes no jump.
  if (!std::exchange(mStarted, true)) mLastPos = *hit;
  // The weights belong to the target's own axes, hence the turn into its space and back. With
  // weights (1, 0, 0), a way of (30, 12, 0) on an unrotated target becomes (30, 0, 0).
  const Vec3 offset = target->directionToWorld(target->directionToLocal(*hit - mLastPos) * scale);
  mLastPos = *hit;
  if (dragEffect != eDragEffect::eNone) mMomentum = withDragStep(mMomentum, offset, momentumAmount);

  Move(offset);
  if (isRestricted() && dragEffect != eDragEffect::eMomentumAndSpring) constrain(true);
}

void UIDragObject::Move(Vec3 worldDelta) {
  if (!panelRegion) return target->setPosition(target->position() + worldDelta);
  // From where it is: others may move it, too.
  const Vec3 wanted = target->position() + mRest + worldDelta;
  if (const Transform* parent = target->parent())
    target->setLocalPosition(onWholePixels(parent->toLocal(wanted)));
  else
    target->setPosition(wanted);
  // Keeps slow drags from being rounded away. Where a unit is a pixel, two steps of 0.4 from 0
  // give first 0 with a rest of 0.4, then 0.8, which becomes 1 with a rest of -0.2.
  mRest = wanted - target->position();
  if (auto* view = panelRegion->object().get<UIScrollView>()) view->UpdateScrollbars(true);
}

void UIDragObject::OnScroll(float delta) {
  // onLate() subtracts mScroll in its turn, so the two signs cancel and a positive delta pushes
  // along scrollMomentum.
  if (activeAndEnabled()) mScroll -= scrollMomentum * (delta * 0.05f);
}

void UIDragObject::onLate() {
  if (!target) return;
  const float seconds = RealTime::deltaTime();
  mMomentum -= mScroll;
  mScroll = PlumeMath::SpringLerpVec3(mScroll, {}, 20, seconds);
  if (isAtRest(mMomentum)) return;
  if (!mPressed) {
    // The wheel can set the target gliding without a press, so grab() may not have looked for the
    // panel yet.
    FindPanel();
    Move(PlumeMath::SpringDampenVec3(mMomentum, 9, seconds));
    // With nothing to bring back, a spring left from before is stopped, or it would work against
    // the glide.
    if (isRestricted() && !constrain(dragEffect == eDragEffect::eNone)) CancelSpring();
  }
  // The result is dropped, as the call is for the decay of mMomentum. It runs while the target is
  // held, too, so a finger that rests before letting go doesn't throw it.
  PlumeMath::SpringDampenVec3(mMomentum, 9, seconds);
  if (!mPressed && isAtRest(mMomentum)) CancelMovement();
}

void UIDragObject::CancelMovement() {
  if (target) {
    const Vec3 position = target->localPosition();
    target->setLocalPosition({Vec2(onWholePixels(position)), roundHalfEven(position.z)});
  }
  // An old rest would otherwise be added to the first step of the next movement.
  mRest = mMomentum = {};
}

void UIDragObject::CancelSpring() {
  if (target) SpringPosition::Stop(target->object());
}

// --- UIDragResize

void UIDragResize::describe(ClassOf<UIDragResize>& c) {
  using Self = UIDragResize;
  c.name(INTERACTION "UIDragResize").base<StreamDataBehaviour>();
  c.OPEN(target).OPEN(pivot).OPEN(minWidth).OPEN(minHeight).OPEN(maxWidth).OPEN(maxHeight).OPEN(updateAnchors);
  c.MSG(OnDragStart).MSG(OnDrag).MSG(OnDragEnd);
}

UIDragResize::Place UIDragResize::targetsPlace() const {
  return {target->transform().localPosition(), target->width(), target->height()};
}

// Of several fingers on the handle the first one has it.
void UIDragResize::OnDragStart() {
  if (!target || (mDragging && UICamera::isHeldByAnother(mTouchID))) return;
  const Corners corners = target->GetWorldCorners();
  mPlane = planeThrough(corners[0], corners[1], corners[3]);
  const std::optional<Vec3> hit = pointerOn(mPlane);
  if (!hit) return;
  mRayPos = *hit;
  mStart = mLeft = targetsPlace();
  mTouchID = UICamera::currentTouchID;
  mDragging = true;
}

void UIDragResize::OnDrag() {
  if (!mDragging || !target || UICamera::isHeldByAnother(mTouchID)) return;
  const std::optional<Vec3> hit = pointerOn(mPlane);
  if (!hit) return;
  // What others have done to it since the last step stays: fingers on its title and on another corner.
  const Place now = targetsPlace();
  // If something else has moved the target by 5 since the last step, the start moves by 5 too, and
  // going back to it below doesn't undo that.
  mStart.at += now.at - mLeft.at;
  mStart.width += now.width - mLeft.width;
  mStart.height += now.height - mLeft.height;

  Transform& t = target->transform();
  // Starting over keeps the edge with the pointer despite the limits. From a width of 300, a way
  // of -250 stops at the minimum of 100, and back at -150 it is 150; adding up steps would give
  // 200.
  t.setLocalPosition(mStart.at);
  target->setWidth(mStart.width);
  target->setHeight(mStart.height);
  const Vec3 way = t.parent() ? t.parent()->toLocal(*hit) - t.parent()->toLocal(mRayPos) : *hit - mRayPos;
  PlumeMath::ResizeWidgetMinMax(*target, pivot, way.x, way.y, minWidth, minHeight, maxWidth, maxHeight);
  // Read after the resize, so the next step sees just what others have changed.
  mLeft = targetsPlace();
  if (!updateAnchors) return;
  for (const char* step : {"ResetAnchors", "UpdateAnchors"}) broadcast(target->object(), step);
}

void UIDragResize::OnDragEnd() {
  if (!UICamera::isHeldByAnother(mTouchID)) mDragging = false;
}

}  // namespace client
