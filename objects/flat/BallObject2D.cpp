/*
 * Turns balls by their eBody bone, and plays the animations of those with a 2D skeleton. A turn
 * reaches the bone each time, but the node only if NeedRotation says so. SkeletonObject2D finds
 * its player in _GetAnimation and hooks _UpdateWarpData to it, which writes the warp and the
 * position into the material. It keeps the last track in m_lastTE, so that a new rate also reaches
 * what already plays.
 */
#include "objects/flat/BallObject2D.h"

#include <utility>

#include "platform/gfx/skeleton2d/skeleton.h"
#include "platform/registry/registry.h"
#include "resources/tables/AnimationCsv.h"

namespace client {

void BallObject2D::SetDirection(float x, float y, float z) {
  // A ball that turns itself doesn't pass its direction on, just as with RotateTo.
  if (!NeedRotation()) eachFollower([&](AnimationObject2D& follower) { follower.SetDirection(x, y, z); });
  AnimationObject2D::SetDirection(x, y, z);
}

void BallObject2D::__InnerSetRot() {
  if (NeedRotation()) AnimationObject2D::__InnerSetRot();
  // The bone takes x and y from the node and its z from the yaw: a node at (10, 20, 0) and a yaw
  // of 90 give (10, 20, 90).
  if (SceneObject* body = GetBone(eBoneName::eBody); body && readyTransform())
    body->transform().setLocalEuler({Vec2(readyTransform()->localEuler()), nodeTurn().y});
}

void BallObject2D::__InnerSetEuler() {
  // Its last owner may have told it to turn itself.
  if (readyTransform() && !NeedRotation()) readyTransform()->setLocalEuler({});
  // Comes after the node was levelled, because the bone copies the node's x and y.
  __InnerSetRot();
}

void BallObject2D::OnInited() {
  // The bone has to exist before the next line can turn it.
  AddBone(eBoneName::eBody, nullptr);
  __InnerSetRot();
  AnimationObject::OnInited();
}

// --- With a skeleton

SkeletonObject2D::SkeletonObject2D(uint32_t handle, ObjectBaseInfo* info, eObjectType type, OnCreated notify)
    : BallObject2D(handle, info, type, std::move(notify)) {
  m_bHasBones = true;
}

void SkeletonObject2D::_GetAnimation() {
  m_skAnim = m_Object ? m_Object->get<SkeletonAnimation>() : nullptr;
  m_bAnimInited = bool(m_skAnim);
  if (m_skAnim) m_skAnim->afterUpdate.add(bind<&SkeletonObject2D::_UpdateWarpData>(this));
}

void SkeletonObject2D::OnInited() {
  // Starts without a warp; whatever UpdateWarpData stored before this point is dropped.
  m_WarpData = {};
  BallObject2D::OnInited();
}

void SkeletonObject2D::__PlayAnim(int32_t id, float fade, float offset) {
  constexpr float kShortestFade = 0.01f;
  // While there is no player the id isn't noted, so asking for it again later isn't mistaken for a
  // repeat.
  if (!m_skAnim || std::exchange(m_animIdx, id) == id) return;
  const std::string name = AnimationCsv::GetAnimNameByIndex(id);
  // A fade of 0.2 queues the clip behind the present one; 0.01 or less replaces that one at once.
  if (fade > kShortestFade) {
    m_lastTE = m_skAnim->addAnimation(0, name, AnimationCsv::IsLoop(id), 0);
    m_lastTE->mixDuration = fade;
    m_skAnim->update(0);
  } else {
    m_lastTE = m_skAnim->setAnimation(0, name, AnimationCsv::IsLoop(id));
  }
  m_lastTE->trackTime = offset;
  // The rate belongs to the track, so each new track has to be given it again.
  m_lastTE->timeScale = m_fAnimationRate;
}

void SkeletonObject2D::InnerSetAnimationRate(float rate) {
  m_fAnimationRate = rate;
  if (m_lastTE) m_lastTE->timeScale = rate;
}

float SkeletonObject2D::GetAnimationClipLifeByAnimID(int32_t id) {
  return m_skAnim ? m_skAnim->lengthOf(AnimationCsv::GetAnimNameByIndex(id)) : 0;
}

float SkeletonObject2D::GetAnimationLifeByAnimID(int32_t id) {
  constexpr float kForEver = 10000000;
  const float round = GetAnimationClipLifeByAnimID(id);
  // A clip that is missing or has no length gives -1, a looped one 10000000, and one of 1.5 that
  // plays once gives 1.5.
  return round <= 0 ? -1 : AnimationCsv::IsLoop(id) ? kForEver : round;
}

void SkeletonObject2D::_UpdateWarpData(MeshRenderer& renderer) {
  static const int params = propertyId("_Params"), worldPos = propertyId("_WorldPos");
  Material* material = renderer.material();
  if (!material) return;
  material->setVector(params, m_WarpData);
  material->setVector(worldPos, Vec4(renderer.transform().position(), 0));
}

void SkeletonObject2D::Destroy() {
  // Unhooked while the player is still at hand; if the player lived longer than this object, it
  // would otherwise call into freed memory.
  if (m_skAnim) m_skAnim->afterUpdate.remove(bind<&SkeletonObject2D::_UpdateWarpData>(this));
  m_skAnim = nullptr;
  m_lastTE = nullptr;
  BallObject2D::Destroy();
}

}  // namespace client
