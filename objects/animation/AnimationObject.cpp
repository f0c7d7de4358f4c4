// Asking for animations and starting them.
#include "objects/animation/AnimationObject.h"

#include <cmath>
#include <utility>

#include "components/GameObjectOption.h"
#include "objects/ObjectSingleton.h"
#include "objects/animation/VrnAnimationEvent.h"
#include "platform/gfx/anim/animation.h"
#include "resources/tables/AnimationCsv.h"

namespace client {

AnimationObject::AnimationObject(uint32_t handle, ObjectBaseInfo* info, eObjectType type, OnCreated notify)
    : DynamicObject(handle, info, type, std::move(notify)), m_fAnimationRate(info->m_fAnimationRate) {
  if (!info->m_bUseAnimTree) return;
  makeEventRuntime();
  SetDefaultAnimName(AnimationCsv::GetStandAnimIndex());
}

AnimationObject::~AnimationObject() { endEvents(); }

// --- Playing

void AnimationObject::PlayAnimationFade(int32_t id, float fade, bool force, float offset) {
  if (id == 0) return;
  if (id != m_sampleAnim) m_sampleAnim = 0;
  if (!force && id == m_uStartPlayAnim && !m_bLastQueued) {
    // Another one may wait for its clip, and is wanted no more.
    if (std::exchange(m_uLastQuestAnim, id) != id) m_bLastAnimEventPlayed = true;
    return;
  }
  if (IsInited() && !_CheckAnimation()) return;
  m_bStopped = m_bLastQueued = m_bLastAnimEventPlayed = false;
  m_uLastQuestAnim = id;
  m_fLastFade = fade;
  m_fLastOffset = offset;
  if (!IsInited()) return;
  if (QuestAnimationByAnimID(id)) return _InnerPlay(fade);
  // One that it lacks never comes, and it doesn't do anything yet.
  if (m_uStartPlayAnim == 0 && id != m_DefaultAnim && HasAnimationByID(id) == 0)
    PlayAnimationFade(m_DefaultAnim, 0, true, 0);
}

void AnimationObject::_InnerPlay(float fade) {
  if (!m_bAnimInited) return;
  if (m_uParentEntityHandle != 0) {
    if (!fallInStep()) return;
  } else if (m_fLastOffset > 0) {
    const float life = GetAnimationLifeByAnimID(m_uLastQuestAnim);
    if (life > 0 && m_fLastOffset > life) m_fLastOffset = std::fmod(m_fLastOffset, life);
  }
  m_bLastAnimEventPlayed = true;
  m_uStartPlayAnim = m_uLastQuestAnim;
  __PlayAnim(m_uLastQuestAnim, fade, m_fLastOffset);
}

// Takes speed and time of its carrier; false while that one hasn't started.
bool AnimationObject::fallInStep() {
  const auto* carrier = ObjectSingleton::Inst()->_GetObject<AnimationObject>(m_uParentEntityHandle, false);
  if (!carrier) return true;
  if (carrier->m_uLastQuestAnim != carrier->m_uStartPlayAnim) return false;
  LendAnimationRate(carrier->m_fAnimationRate);
  LendAnimationRateByID(m_uLastQuestAnim, carrier->speedOf(carrier->m_uStartPlayAnim));
  m_fLastOffset = carrier->GetAnimTimeByAnimId(carrier->m_uLastQuestAnim) + m_fLastDetalTime;
  if (m_sysTimes-- == 0) m_uParentEntityHandle = 0;
  return true;
}

void AnimationObject::PlayAnimationQueued(const AnimList& list, float fade, bool force) {
  if (!list || list->empty()) return;
  const bool playing = std::exchange(m_bLastQueued, true) && list == m_uStartPlayAnimList;
  m_bStopped = false;
  m_uLastQuestAnimList = list;
  m_fLastFade = fade;
  if (force || !playing) _InnerPlayQueued(fade);
}

void AnimationObject::_InnerPlayQueued(float fade) {
  if (!IsInited() || !m_bAnimInited) return;
  m_bLastAnimEventPlayed = true;
  m_uStartPlayAnimList = m_uLastQuestAnimList;
  __PlayAnimQueued(m_uLastQuestAnimList, fade);
}

void AnimationObject::SetDefaultAnimName(int32_t id) {
  const bool free = !m_bLastAnimEventPlayed && !PlaysOther();
  m_DefaultAnim = id;
  if (free) PlayAnimationFade(id, 0, true, 0);
}

bool AnimationObject::IsPlayAnimation(int32_t id) const { return m_bAnimInited && IsAnimStarted(id); }

void AnimationObject::_StopPlay() {
  if (m_anim) m_anim->stop();
}

void AnimationObject::SetAnimAutoUpdate(bool on) {
  m_bAutoUpdateAnim = on;
  m_bStopped = !on;
  if (IsInited() && m_bAnimInited) on ? _StartPlay() : _StopPlay();
}

void AnimationObject::SetAniCullingAlwaysType() {
  if (m_anim) m_anim->culling = AnimationCulling::Always;
}

void AnimationObject::SetAniCullingBaseType() {
  if (m_anim) m_anim->culling = AnimationCulling::ByRenderers;
}

// --- Time and poses

float AnimationObject::GetAnimTimeByAnimId(int32_t id) const { return stateOf(id) ? stateOf(id)->time : 0; }

float AnimationObject::GetAnimPercent() const { return stateOf(m_animIdx) ? stateOf(m_animIdx)->normalizedTime() : 0; }

bool AnimationObject::sample(int32_t id, float time) {
  const AnimationState* state = stateOf(id);
  if (!m_anim || !state || !state->clip) return false;
  _StopPlay();
  state->clip->sample(m_anim->object(), time);
  return true;
}

void AnimationObject::SetAnimTime(float time) { sample(m_animIdx, time); }

void AnimationObject::SetAnimPercent(float share) {
  SetAnimPercentByAnimId(m_uLastQuestAnim != 0 ? m_uLastQuestAnim : m_DefaultAnim, share);
}

void AnimationObject::SetAnimPercentByAnimName(std::string_view name, float share) {
  SetAnimPercentByAnimId(AnimationCsv::GetAnimIndex(name), share);
}

void AnimationObject::SetAnimPercentByAnimId(int32_t id, float share) {
  if (IsInited() && HasAnimation(id) && stateOf(id) && sample(id, stateOf(id)->length() * share)) {
    m_bLastAnimEventPlayed = true;
    m_uStartPlayAnim = m_uLastQuestAnim;
    m_sampleAnim = 0;
    return;
  }
  PlayAnimationFade(id, 0, true, 0);
  m_sampleAnim = id;
  m_fSamplePercent = share;
}

// --- Its life

void AnimationObject::_UpdateObjectInfo(const ResourcePtr& res) {
  _GetAnimation();
  m_bLastAnimEventPlayed = false;
  DynamicObject::_UpdateObjectInfo(res);
  SetUseAnimationEventTree(m_ObjectInfo->m_bUseAnimTree, m_ObjectInfo->m_nAnimTree);
}

void AnimationObject::OnInited() {
  if (m_uLastQuestAnim == 0) m_uLastQuestAnim = m_DefaultAnim;
  const uint32_t handle = m_uHandle;
  DynamicObject::OnInited();
  if (!IsInited() || handle != m_uHandle) return;  // its owner has deleted it
  if (m_bStopped) return void(QuestAnimationByAnimID(m_uLastQuestAnim));
  if (m_bLastQueued) return _InnerPlayQueued(0);
  if (!m_bLastAnimEventPlayed) PlayAnimationFade(m_uLastQuestAnim, 0, true, 0);
}

bool AnimationObject::Update(float fTime, float fDTime) {
  m_fLastDetalTime = fDTime;
  if (const auto tree = runningTree()) tree->UpdateAnimationEvent(fDTime);
  const bool awake = DynamicObject::Update(fTime, fDTime);
  m_fLastOffset += fDTime;

  const bool waiting = !m_bStopped && (!m_bLastAnimEventPlayed || m_sampleAnim != 0);
  if (!waiting || !m_bAnimInited || !IsInited() || !HasAnimation(m_uLastQuestAnim)) return awake;
  if (m_sampleAnim != 0)
    SetAnimPercentByAnimId(m_sampleAnim, m_fSamplePercent);
  else
    _InnerPlay(m_fLastFade);
  return awake;
}

bool AnimationObject::LateUpdate(float fTime, float fDTime) {
  if (const auto tree = runningTree()) tree->UpdateAfter(fTime, fDTime);
  m_companions.Update(fDTime);
  return true;
}

void AnimationObject::SetDeepSleep() {
  m_companions.Clear();
  endEvents();
  DynamicObject::SetDeepSleep();
}

void AnimationObject::Revive(uint32_t handle, ObjectBaseInfo* info, OnCreated notify) {
  DynamicObject::Revive(handle, info, std::move(notify));
  _StopPlay();
  m_animIdx = m_uLastQuestAnim = m_uStartPlayAnim = m_sampleAnim = m_nRootAnimId = 0;
  m_animIdxList = m_uLastQuestAnimList = m_uStartPlayAnimList = nullptr;
  m_bLastAnimEventPlayed = m_bLastQueued = m_bLastIsQueued = m_bStopped = false;
  m_bAutoUpdateAnim = true;
  m_fLastOffset = 0;
  m_fadetime = m_fLastFade = 0.2f;
  m_uParentEntityHandle = 0;
  m_DefaultAnim = 1;
  m_fAnimationRate = info->m_fAnimationRate;
  for (Clip& one : m_clips) {
    one.lentSpeed.reset();
    one.forOnePlay = false;
  }
  applySpeeds();
  if (!info->m_bUseAnimTree) return;
  makeEventRuntime();
  SetDefaultAnimName(AnimationCsv::GetStandAnimIndex());
}

void AnimationObject::Destroy() {
  if (IsDestroyed()) return;
  endEvents();
  m_companions.Clear();
  DestroyResource();
  m_anim = nullptr;
  m_bAnimInited = false;
  m_uParentEntityHandle = 0;
  DynamicObject::Destroy();
}

}  // namespace client
