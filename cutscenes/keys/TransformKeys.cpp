/*
 * Turns position, rotation and scale keys into the transform of an item's object, frame by frame.
 * KeyEnter stores the key that Interpolate reads, so it has to come first; a last key is applied
 * on entry, as nothing follows to blend with. The position and rotation parts meet in the item's
 * curDirType: the rotation key writes it, and the position part reads it when it turns the object
 * along its way. Turns go through SetRotation or LookAt, which add a camera's shake.
 */
#include "cutscenes/keys/TransformKeys.h"

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "core/math/MathEx.h"
#include "cutscenes/CutScenesSingleton.h"
#include "cutscenes/items/CameraSceneItem.h"
#include "platform/base/geometry.h"
#include "platform/base/number.h"
#include "render/RenderSingleton.h"

namespace client {

using enum eCutSceneDirectionType;
using enum eCutSceneTransitionMode;

constexpr float kLookAhead = 20;  // units: by how much a shake turns the camera depends on it

void TurnByShake(Transform& camera) {
  const Vec3 ahead = camera.forward() * kLookAhead;
  const Vec3 shaken = ahead + RenderSingleton::Inst()->GetCameraEffectPosOffset();
  // A shake of 1 unit across the view turns the camera by atan(1 / 20), about 2.9 degrees.
  if (shaken != ahead) camera.setRotation(rotationBetween(ahead, shaken) * camera.rotation());
}

Transform& TransformKeyCallBack::target() const { return mItem.ItemGameObject()->transform(); }

bool TransformKeyCallBack::isFlat() const {
  return GlobalConfig::Is2DGame() && mItem.ItemData().ItemType() == eCutSceneItemsType::eCSI_Object;
}

bool TransformKeyCallBack::shakes() const {
  return mItem.ItemData().ItemType() == eCutSceneItemsType::eCSI_Camera &&
         static_cast<CameraSceneItem&>(mItem)._camWorld.IsInCameraShake();
}

void TransformKeyCallBack::SetRotation(Vec3 euler) const {
  // Each call starts from the key's angles, so the shakes of earlier frames don't add up.
  target().setEuler(euler);
  if (!shakes()) return;
  TurnByShake(target());
  CutScenesSingleton::Inst()->isShake = true;
}

void TransformKeyCallBack::LookAt(Vec3 point) const {
  if (shakes()) {
    point += RenderSingleton::Inst()->GetCameraEffectPosOffset();
    CutScenesSingleton::Inst()->isShake = true;
  }
  Vec3 way = point - target().position();
  if (isFlat()) way.z = 0;
  // Without a direction the rotation stays as it is. In the flat case z has been dropped by now,
  // so a point that differs only in z gives no turn either.
  if (way == Vec3()) return;
  if (isFlat())
    target().setEuler({0, MathEx::CalZRotateByVectorXY(way) * kRadiansToDegrees, 0});
  else
    target().lookAt(point);
}

// From 0 to 10 with a coe of 0.25, smooth gives 2.5 and immediate gives 10; other modes stay at 0.
Vec3 TransformKeyCallBack::Between(Vec3 a, Vec3 b, float coe, eCutSceneTransitionMode mode) {
  return mode == eSmooth ? a + (b - a) * coe : mode == eImmediately ? b : a;
}

// Places

void PosKeyCallBack::KeyEnter(const CutSceneKeyBase& key) {
  _PosCurKey = static_cast<const CutScenePositionKey*>(&key);
  if (!key._Next && _PosCurKey->Place()) target().setPosition(*_PosCurKey->Place());
}

// The time in which it rests doesn't count.
float PosKeyCallBack::CalculateInterpolateCoe(float fTime) const {
  // A rest takes off only as much of itself as has passed. With keys at 10 and 20 and a rest of 4
  // from 12, the moving time is 6: at 14 the result is 2 / 6, the same as at 12, and at 20 it is 6
  // / 6.
  const CutScenePositionKey& key = *_PosCurKey;
  float moved = fTime - key.mKeyTime;
  for (const CutSceneStopNode& stop : key.mStopList)
    moved -= std::max(0.f, std::min(fTime - stop.mStopBeginTime, stop.mStopDuration));
  const float whole = key._Next->mKeyTime - key.mKeyTime - key.mTotalStopTime;
  return whole > 0 ? moved / whole : 0;
}

void PosKeyCallBack::Interpolate(float fTime, float coe) {
  const CutScenePositionKey &key = *_PosCurKey, *next = NextOf(key);
  const std::vector<Vec3>& p = key.mData;
  if (p.empty()) return;
  Vec3 place = p[0];
  // More points than MaxPoint wouldn't fit the array below, so such a key stays at its first
  // point.
  if (next && next->Place() && p.size() <= key.MaxPoint) {
    if (!key.mStopList.empty() && key.mTransitionType == eSmooth) coe = CalculateInterpolateCoe(fTime);
    const Vec3 end = *next->Place();
    if (p.size() == 1) {
      place = Between(p[0], end, coe, key.mTransitionType);
      mTangent = end - p[0];
    } else {
      // The points are blended pair by pair until two are left: the curve's tangent at that place.
      std::array<Vec3, CutScenePositionKey::MaxPoint + 1> points;
      *std::ranges::copy(p, points.begin()).out = end;
      // In one coordinate, with points 0 and 10, end 10 and a coe of 0.5, one round leaves 5 and
      // 10: the place is 7.5 and the tangent (10 - 5) * 2 = 10. The key's transition type has no
      // part in this blending.
      for (size_t left = p.size(); left > 1; --left)
        for (size_t i = 0; i < left; ++i) points[i] = Between(points[i], points[i + 1], coe);
      place = Between(points[0], points[1], coe);
      mTangent = (points[1] - points[0]) * float(p.size());
    }
  }
  target().setPosition(place);
  // This comes after the move, because LookAtTangentDir looks ahead from the new position.
  if (mItem.UseTangent()) LookAtTangentDir();
}

void PosKeyCallBack::LookAtTangentDir() {
  if (mItem.curDirType == eLevelTangent && !isFlat()) mTangent.y = 0;
  if (mTangent != Vec3()) LookAt(target().position() + mTangent * kLookAhead);
}

// Turns

void RotKeyCallBack::take(const CutSceneKeyBase& key) {
  _RotCurKey = static_cast<const CutSceneRotateKey*>(&key);
  mItem.curDirType = _RotCurKey->mDirType;
  m_complained = false;
}

void RotKeyCallBack::KeyEnter(const CutSceneKeyBase& key) {
  take(key);
  if (!key.HasNext()) Hold();
}

void RotKeyCallBack::Interpolate(float, float coe) {
  const CutSceneRotateKey &key = *_RotCurKey, *next = NextOf(key);
  if (key.mDirType != eEulerKey || !next || next->mDirType != eEulerKey) return Hold();
  SetRotation(Between(key.mEuler, next->mEuler, coe, key.mTransitionType));
}

void RotKeyCallBack::Hold() {
  if (_RotCurKey->mDirType == eTargetObject) LookAtRole();
  if (_RotCurKey->mDirType == eEulerKey) SetRotation(_RotCurKey->mEuler);
}

void RotKeyCallBack::LookAtRole() {
  const int32_t id = _RotCurKey->mLookRoleID;
  // For a role that the manager doesn't have, the lookup below is tried once per key and not in
  // each frame.
  if (!mItem.RoleManager().Has(id) && std::exchange(m_complained, true)) return;
  const CutSceneRoleInfo* role = mItem.RoleManager().GerRoleInfo(id);
  if (!role) return;
  const Vec3 offset = _RotCurKey->mLookRoleOffset;
  if (role->mGameObject) return LookAt(role->mGameObject->transform().position() + offset);

  const ObjectCutSceneData& record = *role->mRoleData;
  const float now = mItem.cutScene().CurrentTime();
  if (now < record.m_fBegin) return LookAt(record.GetInitialPos() + offset);
  if (now >= record.m_fEnd) {
    // take() doesn't reset bEnd, so this look happens once for the whole callback; afterwards the
    // rotation is left alone.
    if (!std::exchange(bEnd, true)) LookAt(record.GetEntPos() + offset);
    return;
  }
  // By its record the role is present at this time, yet it has no object. That is reported once
  // per key, and the rotation stays.
  if (std::exchange(m_complained, true)) return;
  const auto* own = dynamic_cast<const ObjectCutSceneData*>(&mItem.ItemData());
  LDebug::Error("RotKeyCallBack.LookAtRole Should NOT Happen! " +
                (own ? "curRoleID = " + toText(own->mRoleEditId) + ", " : "(Camera) ") + "LookRoleID = " + toText(id) +
                " , displayName = " + record.mDisplayName);
}

// Sizes and colours

void ScaleKeyCallBack::KeyEnter(const CutSceneKeyBase& key) {
  _ScaleCurKey = static_cast<const CutSceneScaleKey*>(&key);
  if (!key._Next) Interpolate(0, 0);
}

void ScaleKeyCallBack::Interpolate(float, float coe) {
  const CutSceneScaleKey &key = *_ScaleCurKey, *next = NextOf(key);
  target().setLocalScale(next ? Between(key.mScale, next->mScale, coe, key.mTransitionType) : key.mScale);
}

void ColorKeyCallBack::KeyEnter(const CutSceneKeyBase& key) {
  if (!key._Next) LDebug::Warning("ColorKeyCallBack.KeyEnter 暂不支持！");
}

}  // namespace client
