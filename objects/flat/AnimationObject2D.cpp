/*
 * Links leaders and followers from both sides: SetManager changes m_managerObj here together with
 * the leader's m_vFollower. Joining takes over the leader's animation and yaw, and RotateTo later
 * either turns the object itself or hands the turn down. The links are raw pointers, so deep sleep
 * and destruction cut them before the base class does its part.
 */
#include "objects/flat/AnimationObject2D.h"

#include <utility>

#include "resources/tables/AnimationCsv.h"

namespace client {

// Changes the caller's own record, and does so before the base class gets it, both at construction
// and at revival.
static ObjectBaseInfo* withoutTree(ObjectBaseInfo* info) {
  info->m_bUseAnimTree = false;
  return info;
}

AnimationObject2D::AnimationObject2D(uint32_t handle, ObjectBaseInfo* info, eObjectType type, OnCreated notify)
    : PlanarObject(handle, withoutTree(info), type, std::move(notify)) {}

// --- Leading and following

void AnimationObject2D::SetManager(AnimationObject2D* leader) {
  if (!leader && !m_managerObj) return;
  // Climbs from the new leader to the top. Meeting this object there would close a ring, in which
  // RotateTo could call itself without end, so the links stay as they are.
  for (const AnimationObject2D* above = leader; above; above = above->m_managerObj)
    if (above == this) return;
  // Leaving the old list first means that joining the same leader twice doesn't list it twice, but
  // moves it to the end.
  if (m_managerObj) std::erase(m_managerObj->m_vFollower, this);
  m_managerObj = leader;
  onManagerChanged();
  if (!leader) return;
  leader->m_vFollower.push_back(this);
  PlayAnimationFade(leader->GetCurrentAnimId(), 0, false, 0);
  RotateTo(leader->GetRotate(), 0);
}

void AnimationObject2D::RemoveFollower(AnimationObject2D& other) {
  if (other.m_managerObj == this) other.SetManager(nullptr);
}

// Each SetManager(nullptr) erases that follower from this very list, which is what ends the loop.
void AnimationObject2D::RemoveAllFollower() {
  while (!m_vFollower.empty()) m_vFollower.back()->SetManager(nullptr);
}

void AnimationObject2D::unlink() {
  RemoveAllFollower();
  SetManager(nullptr);
}

// --- Turning

void AnimationObject2D::RotateTo(float yaw, float time) {
  // One that turns itself keeps the turn to itself; its followers get nothing from this call.
  if (m_bNeedRotation) return DynamicObject::RotateTo(yaw, time);
  eachFollower([&](AnimationObject2D& follower) { follower.RotateTo(yaw, time); });
}

void AnimationObject2D::__InnerSetEuler() {
  // The figure lies in the xy plane, so its yaw becomes the angle about z, and x and y go back to
  // 0.
  if (Transform* transform = readyTransform()) transform->setLocalEuler({0, 0, nodeTurn().y});
}

// --- Its life

// What was asked for while it loaded still counts.
void AnimationObject2D::SetUseAnimationEventTree(bool, int32_t) {
  m_DefaultAnim = AnimationCsv::GetStandAnimIndex();
  if (m_uLastQuestAnim == 0) SetDefaultAnimName(m_DefaultAnim);
}

void AnimationObject2D::SetDeepSleep() {
  unlink();
  AnimationObject::SetDeepSleep();
}

void AnimationObject2D::Revive(uint32_t handle, ObjectBaseInfo* info, OnCreated notify) {
  AnimationObject::Revive(handle, withoutTree(info), std::move(notify));
  m_DefaultAnim = AnimationCsv::GetStandAnimIndex();
  m_bNeedRotation = false;
}

void AnimationObject2D::Destroy() {
  unlink();
  AnimationObject::Destroy();
}

}  // namespace client
