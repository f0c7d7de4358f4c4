/*
 * Passes what is asked of a display's place, direction and size on to its main object, leaves
 * walking to FindPathFeature and reads the bounds from the display's row. A setter that needs the
 * main object drops its value while there is none, so callers must set it again later; getters
 * then answer zero, or 1 for the size. For one that rides, the object counts in the saddle's
 * frame, so directions from the map are turned into that frame on the way in and back on the way
 * out.
 */
#include "objects/displays/DisplayMotion.h"

#include "core/config/GlobalConfig.h"
#include "core/math/MathEx.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/features/FindPathFeature.h"
#include "objects/features/PhysicsFeature.h"
#include "objects/tables/DISPLAYCONFIG.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"

namespace client {

DynamicObject* DisplayMotion::object() const { return m_display._GetInnerObject(); }

// Place

Vec3 DisplayMotion::GetPos() const { return object() ? object()->GetPos() : Vec3(); }
Vec3 DisplayMotion::GetMapPos() const { return object() ? object()->GetMapPos() : Vec3(); }
// Scripts ask by this one, and mean the map: a rider's own place is that in the saddle.
void DisplayMotion::GetPosValue(Vec3& v) const {
  // The shake is added only for one that doesn't ride; a rider's place on the map is answered as
  // it is.
  if (object()) v = m_display.m_bBindDisplay ? GetMapPos() : GetPos() + GetShake();
}

void DisplayMotion::SetPosXYZ(float x, float y, float z) {
  if (!object()) return;
  // Looked up with findFeature, so that no physics is created just to clear its mark. The mark
  // goes before the new place is set.
  if (auto* physics = m_display.findFeature<PhysicsFeature>()) physics->setPosDirty(false);
  object()->SetPos({x, y, z});
}

void DisplayMotion::SetHeightOffset(float fY) {
  if (object()) object()->SetHeightOffset(fY);
}

Vec3 DisplayMotion::GetShake() const { return object() ? object()->GetShake() : Vec3(); }
void DisplayMotion::SetShake(Vec3 offset) {
  if (object()) object()->SetShake(offset);
}

// The feature is created if it is missing, so this works without a main object, but throws once
// the display was destroyed.
const DisplayMotion::Path& DisplayMotion::Go(Vec3 vPos, float fMoveSpeed, float fRotateTime) {
  return m_display.feature<FindPathFeature>().Go(vPos, fMoveSpeed, fRotateTime);
}
const DisplayMotion::Path& DisplayMotion::GotoPath(const Path& list, float fMoveSpeed, float fRotateTime) {
  return m_display.feature<FindPathFeature>().GotoPath(list, fMoveSpeed, fRotateTime);
}
const DisplayMotion::Path* DisplayMotion::GetMovePath() const { return object() ? &object()->GetMovePath() : nullptr; }

void DisplayMotion::SetMoveSpeed(float fSpeed) {
  if (object()) object()->SetMoveSpeed(fSpeed);
}
void DisplayMotion::StopMove() {
  if (object()) object()->StopMove();
}

// Direction. Angles, points and directions count on the map, also for one whose mount has turned; Euler angles and what
// is answered "as it was set" are those in the saddle.

// None for one who stands on his own feet, or on an anchor.
static const Transform* saddleOf(const DisplayObjectVx& display) {
  return display.m_bBindDisplay && display.node() ? display.node()->transform().parent() : nullptr;
}

// Only the saddle's rotation is taken off, so this suits directions, not points.
static Vec3 inSaddle(const DisplayObjectVx& display, Vec3 direction) {
  const Transform* saddle = saddleOf(display);
  return saddle ? glm::inverse(saddle->rotation()) * direction : direction;
}

static float headingOf(Vec3 direction) { return MathEx::CalYRotateByVectorXZ(direction) * kRadiansToDegrees; }

// Goes by way of a forward vector instead of subtracting angles, so it also holds for a tilted
// mount. With the mount turned to 90 degrees, a map angle of 120 becomes 30.
static float inSaddle(const DisplayObjectVx& display, float angle) {
  if (!saddleOf(display) || GlobalConfig::Is2DGame()) return angle;
  return headingOf(inSaddle(display, quatFromEuler({0, angle, 0}) * Vec3(0, 0, 1)));
}

// The way back from inSaddle: where the object's forward axis points on the map, as a heading.
static float angleOnMap(const DisplayObjectVx& display) {
  if (!saddleOf(display) || GlobalConfig::Is2DGame()) return display.motion().GetRotation();
  return headingOf(display._GetInnerObject()->GetMapTurn() * Vec3(0, 0, 1));
}

// Both end a turn, or that would have the last word.
void DisplayMotion::SetDirection(float fAngle) {
  StopRotate();
  if (object()) object()->SetRot(inSaddle(m_display, fAngle));
}
void DisplayMotion::SetEuler(float xAngle, float yAngle, float zAngle) {
  StopRotate();
  if (object()) object()->SetEuler(xAngle, yAngle, zAngle);
}
float DisplayMotion::GetDirection() const { return object() ? object()->UpdateAngle(angleOnMap(m_display)) : 0; }
Vec3 DisplayMotion::GetDirectionXYZ() const {
  return object() ? MathEx::CalVector3DXYZByYRotate(angleOnMap(m_display)) : Vec3();
}
float DisplayMotion::GetRotation() const { return object() ? object()->GetRotate() : 0; }
Vec3 DisplayMotion::GetVecRotation() const { return object() ? object()->GetVecRotate() : Vec3(); }

// A rider's target is rebuilt around its place in the saddle. Riding at (10, 1, 0) on the map and
// (0, 1, 0) in a saddle turned by 90 degrees, a target of (15, 1, 0) lies (5, 0, 0) away, which is
// (0, 0, 5) in the saddle, so it turns to (0, 1, 5).
void DisplayMotion::RotateTo(Vec3 vPos, float fRotateTime) {
  if (object())
    object()->RotateToPos(saddleOf(m_display) ? GetPos() + inSaddle(m_display, vPos - GetMapPos()) : vPos, fRotateTime);
}
void DisplayMotion::RotateByDir(Vec3 vDir, float fRotateTime) {
  if (object()) object()->RotateByDir(inSaddle(m_display, vDir), fRotateTime);
}
void DisplayMotion::RotateByAngle(float fAngle, float fRotateTime) {
  if (object()) object()->RotateTo(inSaddle(m_display, fAngle), fRotateTime);
}
void DisplayMotion::StopRotate() {
  if (object()) object()->SetMoveTransformState(DynamicObject::STATE_ROTATING);
}

// Size

void DisplayMotion::SetSizeXYZ(float x, float y, float z) {
  if (object()) object()->SetLogicSizeXYZ(x, y, z);
}
// Stands for all three axes: after SetSizeXYZ(2, 3, 4) it is 2, and the spheres below grow by 2.
float DisplayMotion::GetSize() const { return object() ? object()->GetLogicSize().x : 1; }
float DisplayMotion::GetHeadNameHeight() const { return m_display.DisplayConfig()._fNameHeight; }

float DisplayMotion::GetColliderRadius() const { return GetSize() * m_display.DisplayConfig()._fPhysicBoundRadius; }
Vec3 DisplayMotion::GetColliderPos() const {
  // The centre grows with the size but isn't turned with the display: (0, 1, 0) at size 2 lies 2
  // above its place.
  return GetPos() + GetSize() * m_display.DisplayConfig()._vPhysicBoundCenter;
}
float DisplayMotion::GetBoundRadius() const { return GetSize() * m_display.DisplayConfig()._fBoundRadius; }
Vec3 DisplayMotion::GetBoundPos() const { return GetPos() + GetSize() * m_display.DisplayConfig()._vBoundCenter; }

// The row is changed even while there is no main object.
void DisplayMotion::SetColliderSize(Vec3 center, Vec3 size) {
  if (object()) object()->SetColliderSize(center, size);
  m_display.DisplayConfig().SetColliderSize(center, size);
}
void DisplayMotion::SetVisibleBoundSize(Vec3 center, Vec3 size) {
  m_display.DisplayConfig().SetVisibleSize(center, size);
}

}  // namespace client
