/*
 * Moves a camera over an area of widgets by drag, glide and wheel, and brings it back when its
 * view leaves the area. A small forwarder on what the player touches hands presses, drags and
 * wheel turns to the camera's component. A press measures the area and stops what was still
 * moving, a drag shifts the camera and gathers momentum, and the update spends that once the
 * pointer has let go. The constraint relies on the bounds measured last, so they have to be taken
 * before it is asked.
 */
#include "ui/lists/dragging/UIDraggableCamera.h"

#include "core/Classes.h"
#include "platform/base/log.h"
#include "platform/gfx/render/camera.h"
#include "ui/base/PlumeMath.h"
#include "ui/base/PlumeTools.h"
#include "ui/base/RealTime.h"
#include "ui/events/UICamera.h"
#include "ui/lists/Describing.h"
#include "ui/lists/Gliding.h"
#include "ui/lists/Springs.h"
#include "ui/panels/UIRoot.h"

namespace client {

// --- UIDraggableCamera

void UIDraggableCamera::describe(ClassOf<UIDraggableCamera>& c) {
  using Self = UIDraggableCamera;
  c.name(INTERACTION "UIDraggableCamera").base<StreamDataBehaviour>();
  c.OPEN(rootForBounds).OPEN(scale).OPEN(scrollWheelFactor).OPEN(dragEffect).OPEN(smoothDragStart).OPEN(momentumAmount);
  c.open("currentMomentum", &UIDraggableCamera::currentMomentum, &UIDraggableCamera::setCurrentMomentum);
  FOR_SCRIPTS(Press, Drag, Scroll, ConstrainToBounds);
}

void UIDraggableCamera::onStarted() {
  if (rootForBounds) return;
  logError(PlumeTools::GetHierarchy(owner()) + " needs the Root For Bounds parameter to be set UIDraggableCamera");
  // onUpdate() measures the area without asking whether there is one, so the component must not
  // run without it.
  setEnabled(false);
}

void UIDraggableCamera::Press(bool pressed) {
  if (mPressed && UICamera::isHeldByAnother(mTouchID)) return;
  if (pressed) mDragStarted = false;
  if (!rootForBounds) return;
  mPressed = pressed;
  mTouchID = UICamera::currentTouchID;
  if (pressed) {
    mBounds = PlumeMath::CalculateAbsoluteWidgetBounds(rootForBounds.get());
    mMomentum = {};
    mScroll = 0;
    // A spring from an earlier release would drag the camera on under the finger.
    SpringPosition::Stop(object());
  } else if (dragEffect == eDragEffect::eMomentumAndSpring) {
    ConstrainToBounds(false);
  }
}

void UIDraggableCamera::Drag(Vec2 delta) {
  if (mPressed && UICamera::isHeldByAnother(mTouchID)) return;
  // The first step may hold the way covered before the drag was recognized; leaving it out avoids
  // a jump.
  if (smoothDragStart && !std::exchange(mDragStarted, true)) return;
  if (UICamera::currentTouch) UICamera::currentTouch->clickNotification = eClickNotification::eBasedOnDelta;
  if (const auto* root = object().getInParent<UIRoot>()) delta *= root->pixelSizeAdjustment();
  // The camera goes against the pointer: pulled 10 to the right it moves 10 to the left, and the
  // area seems to follow the finger.
  const Vec2 offset = -delta * scale;
  moveBy(offset);
  mMomentum = withDragStep(mMomentum, offset, momentumAmount);
  if (dragEffect == eDragEffect::eMomentumAndSpring || !ConstrainToBounds(true)) return;
  // At the edge the momentum goes, or it would push outwards again after the release.
  mMomentum = {};
  mScroll = 0;
}

void UIDraggableCamera::Scroll(float delta) {
  if (activeAndEnabled()) mScroll = withWheelTurn(mScroll, delta, scrollWheelFactor);
}

void UIDraggableCamera::onUpdate() {
  const float seconds = RealTime::deltaTime();
  // What was taken hold of may have vanished under the finger, and then hears of no end.
  if (mPressed && mTouchID != UICamera::kNoTouch && !UICamera::isPressing(mTouchID)) Press(false);
  if (mPressed) {
    SpringPosition::Stop(object());
  } else {
    mMomentum += scale * (mScroll * 20);
    mScroll = PlumeMath::SpringLerpFloat(mScroll, 0, 20, seconds);
    if (lengthSquared(mMomentum) > 0.01f * 0.01f) {
      moveBy(PlumeMath::SpringDampenVec2(mMomentum, 9, seconds));
      // Measured anew, as the widgets may have changed since the press.
      mBounds = PlumeMath::CalculateAbsoluteWidgetBounds(rootForBounds.get());
      if (!ConstrainToBounds(dragEffect == eDragEffect::eNone)) SpringPosition::Stop(object());
      // The glide has already damped the momentum in this frame; going on would damp it twice and
      // drop the rest of the wheel's turn.
      return;
    }
  }
  mScroll = 0;
  PlumeMath::SpringDampenVec2(mMomentum, 9, seconds);
}

void UIDraggableCamera::moveBy(Vec2 offset) {
  transform().setLocalPosition(transform().localPosition() + Vec3(offset, 0));
}

Vec3 UIDraggableCamera::CalculateConstrainOffset() const {
  const auto* camera = object().get<Camera>();
  // An area without children has no bounds to hold the view, so the zero offset leaves the camera
  // where it is.
  if (!camera || !rootForBounds || rootForBounds->childCount() == 0) return {};
  const Vec2 low = camera->viewportToWorld({0, 0, 0}), high = camera->viewportToWorld({1, 1, 0});
  return {PlumeMath::ConstrainRect(mBounds.min(), mBounds.max(), low, high), 0};
}

bool UIDraggableCamera::ConstrainToBounds(bool immediate) {
  const Vec3 offset = CalculateConstrainOffset();
  // Negated so that an offset that is not a number counts as none, too.
  if (!(lengthSquared(offset) > 0)) return false;
  const Vec3 place = transform().position() - offset;
  if (immediate) {
    transform().setPosition(place);
  } else {
    SpringPosition& spring = SpringPosition::Begin(object(), place, 13);
    // The place is one in the world, and the way back must go on while the game's time stands
    // still.
    spring.ignoreTimeScale = spring.worldSpace = true;
  }
  return true;
}

// --- UIDragCamera

void UIDragCamera::describe(ClassOf<UIDragCamera>& c) {
  using Self = UIDragCamera;
  c.name(INTERACTION "UIDragCamera").base<StreamDataBehaviour>();
  c.OPEN(draggableCamera).MSG(OnPress).MSG(OnDrag).MSG(OnScroll);
}

void UIDragCamera::onCreated() {
  if (!draggableCamera) draggableCamera = object().getInParent<UIDraggableCamera>();
}

void UIDragCamera::OnPress(bool pressed) {
  if (handsOn()) draggableCamera->Press(pressed);
}

void UIDragCamera::OnDrag(Vec2 delta) {
  if (handsOn()) draggableCamera->Drag(delta);
}

void UIDragCamera::OnScroll(float delta) {
  if (handsOn()) draggableCamera->Scroll(delta);
}

}  // namespace client
