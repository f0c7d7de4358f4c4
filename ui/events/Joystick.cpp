/*
 * Shows a stick where a finger went down and derives a direction and a rate from the drag. The
 * static calls act on one instance, inst, and do nothing without it. ClickBegin only remembers the
 * press; the first accepted TouchDragProcess of that finger brings the stick there, and each
 * accepted one moves the thumb. ResetIfRelease parks the stick at once and leaves the hiding to a
 * timer.
 */
#include "ui/events/Joystick.h"

#include <cmath>

#include "app/phone/SafeAreaUtils.h"
#include "core/Classes.h"
#include "core/frame/CallTimer.h"
#include "platform/base/geometry.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/events/UICamera.h"
#include "ui/sprites/UISprite.h"

namespace client {

namespace {

constexpr Vec3 farPos(0, 5000, 0);
constexpr int32_t kRestMilliseconds = 180000;

// Where a point of the screen lies in the space of a transform, or in the world.
Vec3 seenFrom(const Transform* space, Vec3 screenPoint) {
  const Camera* camera = UICamera::mainCamera();
  // Without a camera the screen point passes for a world point.
  const Vec3 world = camera ? camera->screenToWorld(screenPoint) : screenPoint;
  return space ? space->toLocal(world) : world;
}

}  // namespace

void Joystick::describe(ClassOf<Joystick>& c) {
  c.name("Joystick").base<StreamDataBehaviour>();
  c.open("parentTrans", &Joystick::parentTrans).open("radiusPixel", &Joystick::radiusPixel);
  c.open("texArea", &Joystick::texArea).open("texTouch", &Joystick::texTouch);
  FOR_SCRIPTS(ClickBegin, TouchDragProcess, SetPos, ResetIfRelease, GetCurFingerId, IsDragging, GetThumbX, GetThumbY,
              GetDirXY, GetMoveRate);
}

void Joystick::onStarted() {
  inst = this;
  transform().setLocalPosition(farPos);
}

void Joystick::Destroy() {
  // A newer stick that has taken over inst stays in charge.
  if (inst == this) inst = nullptr;
}

void Joystick::ClickBegin(float x, float y, float z, int32_t fingerId) {
  if (!inst) return;
  inst->firstClickPos = {x, y, z};
  inst->m_fingerId = fingerId;
}

void Joystick::TouchDragProcess(float x, float y, float z, int32_t fingerId) {
  if (!inst || fingerId != inst->m_fingerId) return;
  if (!inst->pressed) {
    // Checked only until the stick is out; after that the finger may leave this range and still
    // steer.
    if (x < SafeAreaUtils::Get().x || x > SafeAreaUtils::Get().width) return;
    inst->setPos();
  }
  inst->dragProcess({x, y, z});
}

void Joystick::SetPos() {
  if (inst) inst->setPos();
}

void Joystick::ResetIfRelease(int32_t fingerId) {
  if (inst && fingerId == inst->m_fingerId) inst->reset();
}

Vec2 Joystick::GetDirXY() { return inst ? normalized(inst->thumbLoc) : Vec2(); }

void Joystick::setPos() {
  // The timer of the last release must not hide the stick while it is held; setActive covers the
  // case that it already has.
  CallTimer::Inst()->ClearInterval(intervalId);
  object().setActive(true);
  pressed = true;
  transform().setLocalPosition(seenFrom(parentTrans ? parentTrans.get() : transform().parent(), firstClickPos));
}

void Joystick::dragProcess(Vec3 screenPoint) {
  Vec3 offset = seenFrom(&transform(), screenPoint);
  // The way through the world leaves a hair, which would point somewhere.
  if (lengthSquared(offset) < 1e-4f) offset = {};
  // With radius 100, an offset of (300, 400) is shortened to (60, 80) and the rate is 1; (30, 40)
  // stays and gives 0.5.
  if (lengthSquared(offset) > radiusPixel * radiusPixel) offset = normalized(offset) * radiusPixel;
  moveThumb(offset);
  moveRate = radiusPixel > 0 ? std::sqrt(lengthSquared(thumbLoc)) / radiusPixel : 0;
  // With x first, atan2 measures from up, so a thumb to the right gives 90. Rotation about z
  // counts the other way, hence the minus below.
  const float clockwiseFromUp = std::atan2(thumbLoc.x, thumbLoc.y) * kRadiansToDegrees;
  if (texArea) texArea->transform().setLocalRotation(quatFromEuler({0, 0, -clockwiseFromUp}));
}

void Joystick::reset() {
  pressed = false;
  m_fingerId = -1;
  transform().setLocalPosition(farPos);
  moveThumb({});
  // A tap that never became a drag has not cancelled the last timer, which would hide the stick in mid-drag one day.
  CallTimer::Inst()->ClearInterval(intervalId);
  intervalId = CallTimer::Inst()->SetInterval(bind<&Joystick::hide>(this), kRestMilliseconds, 1);
}

void Joystick::moveThumb(Vec3 offset) {
  // Stored even without texTouch, since GetDirXY and the rate are taken from it.
  thumbLoc = offset;
  if (texTouch) texTouch->transform().setLocalPosition(offset);
}

}  // namespace client
