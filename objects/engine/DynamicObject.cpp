#include "objects/engine/DynamicObject.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "components/GameObjectOption.h"
#include "components/picking/ECCollider.h"
#include "components/picking/PhysicsWorld.h"
#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "core/math/MathEx.h"
#include "objects/engine/GameObjectHelper.h"
#include "resources/ResourceSingleton.h"

namespace client {

// How much of a motion is done; one that takes no time is.
static float share(float elapsed, float duration) { return elapsed < duration ? elapsed / duration : 1; }

DynamicObject::DynamicObject(uint32_t handle, ObjectBaseInfo* info, eObjectType type, OnCreated notify)
    : ObjectWrapper(handle, std::move(notify), type, info) {}

bool DynamicObject::Update(float fTime, float fDTime) {
  const bool awake = ObjectWrapper::Update(fTime, fDTime);  // it isn't while it waits for its turn to load
  if (m_DynamicState & STATE_ROTATING) turn(fDTime);
  if (m_DynamicState & STATE_SCALING) grow(fDTime);
  if (m_DynamicState & STATE_MOVING) moveStraight(fDTime);
  if (m_DynamicState & STATE_MULPOINTMOVING) followPath(fDTime);
  return awake;
}

void DynamicObject::SetListener(OnMoveEnd moveEnd, OnScaleEnd scaleEnd, OnRotateEnd rotateEnd) {
  m_MoveEnd = std::move(moveEnd);
  m_ScaleEnd = std::move(scaleEnd);
  m_RotateEnd = std::move(rotateEnd);
}

// --- Moving

bool DynamicObject::MoveTo(float x, float y, float speed) {
  if (m_DynamicState & STATE_MOVING) {
    if (GlobalConfig::UseDebug()) LDebug::Error("object is moving，stop it ");
    return false;
  }
  StopMove();
  m_DynamicState |= STATE_MOVING;
  m_vLastPos = GetPos();
  m_vSrcPos = onFloor(m_vLastPos);
  m_vDestPos = onFloor({x, y, y});
  m_fRunSpeed = std::max(0.1f, speed);
  setOut();
  return true;
}

// On the stretch between the two points. On a path it looks ahead; along a straight way of short stretches that is one
// turn.
void DynamicObject::setOut() {
  m_fRunTime = glm::distance(m_vSrcPos, m_vDestPos) / m_fRunSpeed;
  if (!(m_DynamicState & STATE_MULPOINTMOVING) || !(m_fRunTime > 0)) return;
  const float yaw = yawOf(m_vDestPos - m_vSrcPos), other = std::remainder(yaw - m_fDestDir, 360.f);
  if ((m_DynamicState & STATE_ROTATING) && std::abs(other) < 0.1f)
    m_fDestDir += other;
  else
    RotateTo(yaw, m_fRotateTime);
}

void DynamicObject::GoOn(const Motion& motion) {
  static_cast<Motion&>(*this) = motion;
  SetMoveTransformState(STATE_SCALING);  // each has a size of its own
}

void DynamicObject::step(Vec3 position) {
  SetPos(position);
  m_vLastPos = GetPos();
}

// Somebody else may have moved it, a blow or the server. The rest of its way begins there.
void DynamicObject::startFromHere() {
  const Vec3 moved = onFloor(GetPos() - m_vLastPos);
  if (!(glm::dot(moved, moved) > 0)) return;
  m_fRunTiming = 0;
  if (!m_bMovePathing && m_vMovePath.Count > 1) {  // it hasn't set out yet
    m_vMovePath[0] = GetPos();
    return;
  }
  m_vSrcPos = onFloor(GetPos());
  m_bMovePathing = m_vMovePath.Count > 0;
  setOut();
}

void DynamicObject::moveStraight(float dTime) {
  startFromHere();
  const float t = share(m_fRunTiming += dTime, m_fRunTime);
  step(t < 1 ? lerp(m_vSrcPos, m_vDestPos, t) : m_vDestPos);
  if (t >= 1) arrive(m_vDestPos);
}

void DynamicObject::Go(std::span<const Vec3> path, float speed, float rotateTime) {
  if (path.empty()) {
    if (GlobalConfig::UseDevelop()) LDebug::Warning("path count is empty! ");
    return;
  }
  const std::vector<Vec3> points(path.begin(), path.end());  // it may be the rest of its own
  StopMove();
  m_vMovePath.Add(m_vLastPos = GetPos());
  for (const Vec3& point : points) m_vMovePath.Add(point);
  m_fRotateTime = rotateTime;
  m_fRunSpeed = std::max(0.01f, speed);
  const bool turns = m_DynamicState & STATE_ROTATING;
  SetMoveTransformState(STATE_ROTATING);  // it looks where it goes
  m_DynamicState |= STATE_MULPOINTMOVING;
  // A joystick sends it on in each frame, so a turn that has begun goes on, towards the new way.
  const auto next = std::ranges::find_if(points, [&](Vec3 one) { return onFloor(one) != onFloor(m_vLastPos); });
  if (turns && next != points.end()) RotateTo(yawOf(*next - m_vLastPos), rotateTime);
}

void DynamicObject::Go(const BetterList<Vec3>& path, float speed, float rotateTime) {
  Go(path.Count > 0 ? std::span(&path[0], size_t(path.Count)) : std::span<const Vec3>(), speed, rotateTime);
}

void DynamicObject::__AutoGoing(float dTime, Vec3& position) {
  m_bGoEnd = !m_bMovePathing && m_vMovePath.Count < 2;
  if (m_bGoEnd) return;
  m_fRunTiming += dTime;
  do {
    if (!m_bMovePathing) {
      m_vSrcPos = onFloor(m_vMovePath[0]);
      m_vDestPos = onFloor(m_vMovePath[1]);
      m_vMovePath.RemoveAt(0);
      setOut();
    }
    const float t = share(m_fRunTiming, m_fRunTime);
    position = t < 1 ? lerp(m_vSrcPos, m_vDestPos, t) : m_vDestPos;
    m_bMovePathing = t < 1;
    if (t >= 1) m_fRunTiming -= m_fRunTime;  // the rest belongs to the next stretch
    // It stands on a corner for a frame. Stretches that the rest covers whole are passed at once.
  } while (!m_bMovePathing && m_vMovePath.Count > 1 &&
           m_fRunTiming >= glm::distance(onFloor(m_vMovePath[0]), onFloor(m_vMovePath[1])) / m_fRunSpeed);
  const eWorldType world = m_led ? eWorldType::eTrueWorld : m_world;
  if (!m_bPlanar) position.y = PhysicsWorld::TryGetHeight(world, position.x, position.z);
}

void DynamicObject::followPath(float dTime) {
  if (m_vMovePath.Count > 0) startFromHere();
  Vec3 position = GetPos();
  __AutoGoing(dTime, position);
  if (m_bGoEnd)
    arrive(GetPos());
  else
    step(position);
}

// Nobody hears of it before it is ready. The listener may send it on, or take another listener.
void DynamicObject::arrive(Vec3 position) {
  if (!m_Object && !IsLoadFailed()) return;
  StopMove();
  OnMoveEnd{m_MoveEnd}(position, m_ObjectInfo->m_nUseID, Value(m_ObjectInfo->m_userData));
}

void DynamicObject::SetMoveSpeed(float speed) {
  speed = std::max(0.1f, speed);
  const float slower = std::exchange(m_fRunSpeed, speed) / speed;
  m_fRunTiming *= slower;
  m_fRunTime *= slower;
}

void DynamicObject::_MoveReset() {
  m_fRunTiming = 0;
  m_bMovePathing = m_bGoEnd = false;
  m_vMovePath.Clear();
}

void DynamicObject::StopMove() {
  _MoveReset();
  SetMoveTransformState(STATE_MOVING | STATE_MULPOINTMOVING);
}

void DynamicObject::StopImp() {
  _MoveReset();
  SetMoveTransformState(STATE_SCALING | STATE_ROTATING);
}

// --- Turning and growing

void DynamicObject::RotateTo(float yaw, float time) {
  float& current = m_ObjectInfo->m_vRotate.y;
  if (!(std::abs(current) <= 180)) {
    const float folded = std::isfinite(current) ? std::remainder(current, 360.f) : 0;
    current = std::abs(folded) == 180 ? std::copysign(folded, current) : folded;
  }
  const float target = MathEx::GetMinRotateAngleNumber(current, yaw);
  // It faces that way already, so a turn to another side mustn't go on.
  if (MathConsts::NumberEqual(target, current)) return SetMoveTransformState(STATE_ROTATING);
  m_fSrcDir = current;
  m_fDestDir = target;
  m_fRotateTime = time;
  m_fRotateTiming = 0;
  m_DynamicState |= STATE_ROTATING;
}

void DynamicObject::RotateToPos(Vec3 point, float time) {
  const Vec3 way = point - GetPos();
  if (std::abs(way.x) >= 0.001f || std::abs(way.z) >= 0.001f) RotateByDir(way, time);
}

float DynamicObject::yawOf(Vec3 direction) const {
  return (m_bPlanar ? MathEx::CalZRotateByVectorXY(direction) : MathEx::CalYRotateByVectorXZ(direction)) *
         kRadiansToDegrees;
}

void DynamicObject::turn(float dTime) {
  const float t = share(m_fRotateTiming += dTime, m_fRotateTime);
  SetRot(lerp(m_fSrcDir, m_fDestDir, t));
  if (t < 1) return;
  SetMoveTransformState(STATE_ROTATING);
  OnRotateEnd{m_RotateEnd}(GetRotate());
}

void DynamicObject::SacleTo(float size, float time) {
  m_vSrcScale = m_vLogicSize;
  m_vDestScale = Vec3(size);
  m_fSacleTime = time;
  m_fSacleTiming = 0;
  m_DynamicState |= STATE_SCALING;
}

void DynamicObject::grow(float dTime) {
  const float t = share(m_fSacleTiming += dTime, m_fSacleTime);
  SetLogicSize(lerp(m_vSrcScale, m_vDestScale, t));
  if (t < 1) return;
  SetMoveTransformState(STATE_SCALING);
  OnScaleEnd{m_ScaleEnd}();
}

float DynamicObject::calcAngle(float x, float y, float x2, float y2) {
  const Vec2 way(x2 - x, y2 - y);
  const float length = glm::length(way);
  if (length <= 1e-6f) return std::numbers::pi_v<float> / 2;
  const float angle = arcCosine(-way.y / length);
  return way.x > 0 ? -angle : angle;
}

// --- Its node

void DynamicObject::SetParent(SceneObject* parent) {
  if (!m_Object) return;
  if (m_Object == parent)
    return LDebug::Error("不能把自己挂到px自己上面--资源名字" + m_ObjectInfo->m_strResName, parent->name());
  if (m_parent) m_Object->transform().setParent(nullptr, Transform::Keep::Local);
  m_parent = parent;
  if (parent && IsActive()) m_Object->transform().setParent(&parent->transform(), Transform::Keep::Local);
}

Vec3 DynamicObject::GetMapPos() const {
  return (m_parent || m_led) && m_Object ? m_Object->transform().position() : GetPos();
}

Quat DynamicObject::GetMapTurn() const {
  return (m_parent || m_led) && m_Object ? m_Object->transform().rotation() : quatFromEuler(GetVecRotate());
}

void DynamicObject::SetParentEntityHandle(uint32_t handle) {
  m_uParentEntityHandle = handle;
  m_sysTimes = 1;
}

void DynamicObject::_SetActive() {
  if (!m_Object) return;
  Transform& transform = m_Object->transform();
  if (m_parent && IsActive() && transform.parent() != &m_parent->transform())
    transform.setParent(&m_parent->transform(), Transform::Keep::Local);
  m_Object->setActive(IsActive());
}

void DynamicObject::_SetSleep() {
  StopMove();
  StopImp();
  RemoveListener();
  if (m_parent) LDebug::Warning("对象在设置休px眠的时候发现还px挂在其他物体上", name());
  m_parent = nullptr;
  if (!m_Object) return;
  m_Object->setActive(false);
  m_Object->transform().setParent(nullptr, Transform::Keep::Local);  // or it would end with whoever carried it
}

void DynamicObject::__InnerSetPos() {
  if (m_Object && (IsInited() || state() == ObjectState::Revived))
    m_Object->transform().setLocalPosition(nodePosition());
}

void DynamicObject::requestResource() {
  using enum eResType;
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  const eResType type = resources.GetResourceType(m_ObjectInfo->m_uResID);
  if (type != eEffect && type != eModel && type != eSound && type != eVideo && type != eSkeletonModel2D)
    LDebug::Error("形象不可px使用非，特效，模型，3D声音的资px源作为形象",
                  resources.GetResourceName(m_ObjectInfo->m_uResID));
  ObjectWrapper::requestResource();
}

void DynamicObject::_SyncBone() {
  if (m_bHasBones && m_Object) GameObjectHelper::GetBones(m_arrBone, *m_Object);
}

void DynamicObject::_UpdateObjectInfo(const ResourcePtr& res) {
  ObjectWrapper::_UpdateObjectInfo(res);
  applyPickVolume();
}

void DynamicObject::_ReSetResInfo(const ResourcePtr& res) {
  ObjectWrapper::_ReSetResInfo(res);
  applyPickVolume();
}

void DynamicObject::applyPickVolume() {
  if (!m_goo) return;
  if (m_ObjectInfo->m_bNeedCollider)
    m_goo->SetPhysicalBoundMinMax(m_ObjectInfo->m_physicBoundMin, m_ObjectInfo->m_physicBoundMax);
  else
    m_goo->RemovePhysicalBound();
}

void DynamicObject::SetCollider(bool need) {
  ObjectWrapper::SetCollider(need);
  if (!m_parent) applyPickVolume();  // taps go through riders
}

bool DynamicObject::Ray(const platform::Ray& ray) const {
  if (!IsInited() || !GetPick() || !m_goo || !m_Object->activeInHierarchy()) return false;
  const auto& volume = m_goo->op()._collider;
  if (!volume) return false;
  // The volume grows with its node, but around a middle that stays where it is. That of a giant is higher up, so the
  // ray is lowered by as much.
  const Transform& node = m_Object->transform();
  const Vec3 higher = node.rotation() * (volume->unitCenter * (node.worldScale() - 1.f));
  return volume->IsRayCast(ray.origin - higher, ray.direction);
}

void DynamicObject::Destroy() {
  StopMove();
  StopImp();
  RemoveListener();
  m_parent = nullptr;
  ObjectWrapper::Destroy();
}

}  // namespace client
