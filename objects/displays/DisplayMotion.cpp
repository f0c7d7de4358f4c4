#include "objects/displays/DisplayMotion.h"

#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/features/FindPathFeature.h"
#include "objects/features/PhysicsFeature.h"
#include "objects/tables/DISPLAYCONFIG.h"

namespace client {

DynamicObject* DisplayMotion::object() const { return m_display._GetInnerObject(); }

// Place

Vec3 DisplayMotion::GetPos() const { return object() ? object()->GetPos() : Vec3(); }
Vec3 DisplayMotion::GetMapPos() const { return object() ? object()->GetMapPos() : Vec3(); }
void DisplayMotion::GetPosValue(Vec3& v) const {
  if (object()) v = object()->GetPos();
}

void DisplayMotion::SetPosXYZ(float x, float y, float z) {
  if (!object()) return;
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

// Direction

void DisplayMotion::SetDirection(float fAngle) {
  if (object()) object()->SetRot(fAngle);
}
void DisplayMotion::SetEuler(float xAngle, float yAngle, float zAngle) {
  if (object()) object()->SetEuler(xAngle, yAngle, zAngle);
}
float DisplayMotion::GetDirection() const { return object() ? object()->GetYDirection() : 0; }
Vec3 DisplayMotion::GetDirectionXYZ() const { return object() ? object()->GetDirectionXYZ() : Vec3(); }
float DisplayMotion::GetRotation() const { return object() ? object()->GetRotate() : 0; }
Vec3 DisplayMotion::GetVecRotation() const { return object() ? object()->GetVecRotate() : Vec3(); }

void DisplayMotion::RotateTo(Vec3 vPos, float fRotateTime) {
  if (object()) object()->RotateToPos(vPos, fRotateTime);
}
void DisplayMotion::RotateByDir(Vec3 vDir, float fRotateTime) {
  if (object()) object()->RotateByDir(vDir, fRotateTime);
}
void DisplayMotion::RotateByAngle(float fAngle, float fRotateTime) {
  if (object()) object()->RotateTo(fAngle, fRotateTime);
}
void DisplayMotion::StopRotate() {
  if (object()) object()->SetMoveTransformState(DynamicObject::STATE_ROTATING);
}

// Size

void DisplayMotion::SetSizeXYZ(float x, float y, float z) {
  if (object()) object()->SetLogicSizeXYZ(x, y, z);
}
float DisplayMotion::GetSize() const { return object() ? object()->GetLogicSize().x : 1; }
float DisplayMotion::GetHeadNameHeight() const { return m_display.DisplayConfig()._fNameHeight; }

float DisplayMotion::GetColliderRadius() const { return GetSize() * m_display.DisplayConfig()._fPhysicBoundRadius; }
Vec3 DisplayMotion::GetColliderPos() const {
  return GetPos() + GetSize() * m_display.DisplayConfig()._vPhysicBoundCenter;
}
float DisplayMotion::GetBoundRadius() const { return GetSize() * m_display.DisplayConfig()._fBoundRadius; }
Vec3 DisplayMotion::GetBoundPos() const { return GetPos() + GetSize() * m_display.DisplayConfig()._vBoundCenter; }

void DisplayMotion::SetColliderSize(Vec3 center, Vec3 size) {
  if (object()) object()->SetColliderSize(center, size);
  m_display.DisplayConfig().SetColliderSize(center, size);
}
void DisplayMotion::SetVisibleBoundSize(Vec3 center, Vec3 size) {
  m_display.DisplayConfig().SetVisibleSize(center, size);
}

}  // namespace client
