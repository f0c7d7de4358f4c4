// Asking for animations and starting them.
#include "objects/animation/AnimationObject.h"

#include <cmath>
#include <utility>

#include "objects/ObjectSingleton.h"
#include "objects/animation/VrnAnimationEvent.h"
#include "platform/gfx/anim/animation.h"
#include "resources/tables/AnimationCsv.h"

namespace client {

// Only an object that uses an event tree asks for the stand animation here, once its event runtime
// is made.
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
  // A pose still waiting for its clip is given up for the new request; otherwise Update would
  // apply it over this one.
  if (m_pose.waits) endPose();
  const bool isPosed = m_pose.animation != 0 && !m_bStopped;  // then it doesn't play, whatever it was
  // Asking again for what was started last doesn't restart it, unless forced, posed, or if a list
  // came in between.
  if (!force && id == m_uStartPlayAnim && !m_bLastQueued && !isPosed) {
    // Another one may wait for its clip, and is wanted no more.
    if (std::exchange(m_uLastQuestAnim, id) != id) m_bLastAnimEventPlayed = true;
    return;
  }
  m_bStopped = m_bLastQueued = m_bLastAnimEventPlayed = false;
  // The animation that is wanted; m_uStartPlayAnim is the one last started. They differ while the
  // object or the clip isn't ready, and m_bLastAnimEventPlayed then stays false so that OnInited
  // or Update takes the request up again.
  m_uLastQuestAnim = id;
  m_fLastFade = fade;
  m_fLastOffset = offset;
  if (!IsInited() || !_CheckAnimation()) return;
  if (QuestAnimationByAnimID(id)) return _InnerPlay(fade);
  // One that it lacks never comes, and it doesn't do anything yet.
  if (m_uStartPlayAnim == 0 && id != m_DefaultAnim && HasAnimationByID(id) == 0)
    PlayAnimationFade(m_DefaultAnim, 0, true, 0);
}

void AnimationObject::_InnerPlay(float fade) {
  if (!m_bAnimInited) return;
  // A blow from the saddle isn't cut short for the mount's step.
  if (m_uParentEntityHandle != 0 && AnimationCsv::IsLoop(m_uLastQuestAnim)) {
    // Nothing is marked as played, so Update tries again.
    if (!fallInStep()) return;
  } else if (m_fLastOffset > 0) {
    const float life = GetAnimationLifeByAnimID(m_uLastQuestAnim);
    // An offset past the end wraps round: 5 seconds into a life of 2 starts at 1.
    if (life > 0 && m_fLastOffset > life) m_fLastOffset = std::fmod(m_fLastOffset, life);
  }
  m_bLastAnimEventPlayed = true;
  m_uStartPlayAnim = m_uLastQuestAnim;
  __PlayAnim(m_uLastQuestAnim, fade, m_fLastOffset);
}

// Takes speed and time of its carrier; false while that one hasn't started.
bool AnimationObject::fallInStep() {
  auto* carrier = ObjectSingleton::Inst()->_GetObject<AnimationObject>(m_uParentEntityHandle, false);
  // Without a carrier it plays with its own speed and offset.
  if (!carrier) return true;
  const int32_t wanted = carrier->m_uLastQuestAnim;
  // While the carrier still waits for its clip, the rider waits too; if the carrier lacks that
  // animation, the rider starts without it.
  if (wanted != carrier->m_uStartPlayAnim) return carrier->HasAnimationByID(wanted) == 0;  // it never will
  LendAnimationRate(carrier->m_fAnimationRate);
  LendAnimationRateByID(m_uLastQuestAnim, carrier->speedOf(carrier->m_uStartPlayAnim));
  // A carrier at 1.2 with a last frame of 0.02 starts this one at 1.22.
  m_fLastOffset = carrier->GetAnimTimeByAnimId(carrier->m_uLastQuestAnim) + m_fLastDetalTime;
  // Compared before it is lowered: from 2, the third pass finds 0 and ends the link to the
  // carrier.
  if (m_sysTimes-- == 0) m_uParentEntityHandle = 0;
  return true;
}

void AnimationObject::PlayAnimationQueued(const AnimList& list, float fade, bool force) {
  if (!list || list->empty()) return;
  // Takes the old flag while setting the new one: a list that was followed by a single animation
  // doesn't count as playing and starts again.
  const bool playing = std::exchange(m_bLastQueued, true) && list == m_uStartPlayAnimList;
  m_bStopped = false;
  m_uLastQuestAnimList = list;
  m_fLastFade = fade;
  if (force || !playing) _InnerPlayQueued(fade);
}

void AnimationObject::_InnerPlayQueued(float fade) {
  // The list stays recorded, and OnInited starts it without a fade.
  if (!IsInited() || !m_bAnimInited) return;
  m_bLastAnimEventPlayed = true;
  m_uStartPlayAnimList = m_uLastQuestAnimList;
  __PlayAnimQueued(m_uLastQuestAnimList, fade);
}

void AnimationObject::SetDefaultAnimName(int32_t id) {
  // Once a request has been played, a new default is only stored.
  const bool free = !m_bLastAnimEventPlayed && !PlaysOther();
  m_DefaultAnim = id;
  if (free) PlayAnimationFade(id, 0, true, 0);
}

bool AnimationObject::IsPlayAnimation(int32_t id) const { return m_bAnimInited && IsAnimStarted(id); }

void AnimationObject::_StopPlay() {
  if (m_anim) m_anim->stop();
}

void AnimationObject::StopAnim() {
  const bool isPosed = m_pose.waits || (m_pose.animation != 0 && m_bLastAnimEventPlayed);  // then it stays so
  if (!isPosed) {
    // Must come before standStill: holdPose asks the player whether it is playing, and a stopped
    // one would count as being at its end.
    holdPose();
    m_bStopped = true;
  }
  standStill();
}

void AnimationObject::SetAnimAutoUpdate(bool on) {
  // Holds the pose before the stop below, for the same reason as in StopAnim.
  on ? endPose() : holdPose();
  m_bAutoUpdateAnim = on;
  // A waiting pose doesn't count as stopped, since Update must still apply it.
  m_bStopped = !on && !m_pose.waits;
  if (!on)
    standStill();
  else if (IsInited() && m_bAnimInited)
    _StartPlay();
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

// Puts the node into the pose of a clip at that time without playing it. When the player, state or
// clip is missing it returns false and changes nothing.
bool AnimationObject::sample(int32_t id, float time) {
  const AnimationState* state = stateOf(id);
  if (!m_anim || !state || !state->clip) return false;
  // Stopped first, so that the player doesn't move the node on from the sampled pose.
  standStill();
  state->clip->sample(m_anim->object(), time);
  // Stored as a share: 0.5 seconds of a clip of 2 is 0.25. A clip without length gets 0, which
  // avoids the division.
  m_pose = {id, state->length() > 0 ? time / state->length() : 0};
  return true;
}

// Also when its node is switched off and on.
void AnimationObject::standStill() {
  _StopPlay();
  // Remembers that automatic play was on, so that endPose can restore it. A second call finds it
  // off and leaves the memory as it is.
  if (m_anim && std::exchange(m_anim->playAutomatically, false)) m_playsWhenSwitchedOn = true;
}

void AnimationObject::playByItself() {
  if (m_anim && m_anim->playAutomatically) m_anim->play();
}

void AnimationObject::endPose() {
  m_pose = {};
  if (std::exchange(m_playsWhenSwitchedOn, false) && m_anim) m_anim->playAutomatically = true;
}

// The one in which it is about to be stopped.
void AnimationObject::holdPose() {
  // A pose that is already held or waiting is kept.
  if (m_pose.animation != 0 || !m_anim || !stateOf(m_animIdx)) return;
  // A player that has stopped counts as being at the end.
  const float share = m_anim->isPlaying() ? GetAnimPercent() : 1;
  // A loop at 2.3 rounds holds 0.3; exactly 1 stays 1, the last pose, instead of wrapping to the
  // first.
  m_pose = {m_animIdx, share > 1 ? std::fmod(share, 1.f) : share};
}

AnimationObject::Playing AnimationObject::playing() const {
  // Played and no longer running means it has ended; such an animation isn't carried over, and
  // neither is one that doesn't loop.
  const bool ended = m_bLastAnimEventPlayed && IsInited() && m_anim && !m_anim->isPlaying();
  const bool repeats = !ended && PlaysOther() && AnimationCsv::IsLoop(m_uLastQuestAnim);
  return {repeats ? m_uLastQuestAnim : 0, m_pose, m_bAutoUpdateAnim, m_bStopped && m_uStartPlayAnim == 0};
}

void AnimationObject::PlayOn(const Playing& before) {
  // 0 means nothing repeats, and the call returns at once. The two flags are set last because the
  // calls before them can clear m_bStopped.
  PlayAnimationFade(before.repeats, 0, true, 0);
  if (before.pose.animation != 0) SetAnimPercentByAnimId(before.pose.animation, before.pose.share);
  m_bAutoUpdateAnim = before.autoUpdate;
  m_bStopped = before.stopped;
}

void AnimationObject::SetAnimTime(float time) { sample(m_animIdx, time); }

void AnimationObject::SetAnimPercent(float share) {
  SetAnimPercentByAnimId(m_uLastQuestAnim != 0 ? m_uLastQuestAnim : m_DefaultAnim, share);
}

void AnimationObject::SetAnimPercentByAnimName(std::string_view name, float share) {
  SetAnimPercentByAnimId(AnimationCsv::GetAnimIndex(name), share);
}

void AnimationObject::SetAnimPercentByAnimId(int32_t id, float share) {
  // Half of a clip of 4 seconds is sampled at 2. The state is tested before its length is read.
  if (IsInited() && HasAnimation(id) && stateOf(id) && sample(id, stateOf(id)->length() * share)) {
    m_bLastAnimEventPlayed = true;
    m_bStopped = false;
    m_uStartPlayAnim = m_uLastQuestAnim = id;
    if (m_animIdx == 0) m_animIdx = id;  // it goes on with that one
    return;
  }
  PlayAnimationFade(id, 0, true, 0);
  // Set after the request, which would drop a waiting pose. Update applies it once the animation
  // is there.
  m_pose = {id, share, true};
}

// --- Its life

void AnimationObject::_UpdateObjectInfo(const ResourcePtr& res) {
  _GetAnimation();
  // Nothing has played on the new resource yet, so the last request is open again.
  m_bLastAnimEventPlayed = false;
  DynamicObject::_UpdateObjectInfo(res);
  SetUseAnimationEventTree(m_ObjectInfo->m_bUseAnimTree, m_ObjectInfo->m_nAnimTree);
  if (m_bStopped)
    standStill();
  else if (!m_ObjectInfo->m_bUseAnimTree)
    playByItself();  // it was stopped with the tree
}

void AnimationObject::OnInited() {
  if (m_uLastQuestAnim == 0) m_uLastQuestAnim = m_DefaultAnim;
  // Kept to notice reuse as well as deletion: Revive gives the same object another handle.
  const uint32_t handle = m_uHandle;
  DynamicObject::OnInited();
  if (!IsInited() || handle != m_uHandle) return;  // its owner has deleted it
  // Asks for the clip but starts nothing.
  if (m_bStopped) return void(QuestAnimationByAnimID(m_uLastQuestAnim));
  if (m_bLastQueued) return _InnerPlayQueued(0);
  if (m_pose.waits)
    SetAnimPercentByAnimId(m_pose.animation, m_pose.share);
  else if (!m_bLastAnimEventPlayed)
    PlayAnimationFade(m_uLastQuestAnim, 0, true, 0);
}

bool AnimationObject::Update(float fTime, float fDTime) {
  m_fLastDetalTime = fDTime;
  if (const auto tree = runningTree()) tree->UpdateAnimationEvent(fDTime);
  const bool awake = DynamicObject::Update(fTime, fDTime);
  // Ages the request while it waits, so a clip that comes late starts as far in as the time that
  // has passed.
  m_fLastOffset += fDTime;

  // Picks up what couldn't start before: an open request or a waiting pose, unless the object was
  // stopped.
  const bool waiting = !m_bStopped && (!m_bLastAnimEventPlayed || m_pose.waits);
  if (!waiting || !m_bAnimInited || !IsInited() || !HasAnimation(m_uLastQuestAnim)) return awake;
  if (m_pose.waits)
    SetAnimPercentByAnimId(m_pose.animation, m_pose.share);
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

// Takes a used object back to the state of a fresh one. Whatever playing changes must be reset
// here, or it carries over into the next use.
void AnimationObject::Revive(uint32_t handle, ObjectBaseInfo* info, OnCreated notify) {
  DynamicObject::Revive(handle, info, std::move(notify));
  _StopPlay();
  m_animIdx = m_uLastQuestAnim = m_uStartPlayAnim = m_nRootAnimId = 0;
  // Also gives back the automatic play that a held pose had switched off.
  endPose();
  m_animIdxList = m_uLastQuestAnimList = m_uStartPlayAnimList = nullptr;
  m_bLastAnimEventPlayed = m_bLastQueued = m_bLastIsQueued = m_bStopped = false;
  m_bAutoUpdateAnim = true;
  m_fLastOffset = 0;
  m_fadetime = m_fLastFade = 0.2f;
  m_uParentEntityHandle = 0;
  m_DefaultAnim = 1;
  m_fAnimationRate = info->m_fAnimationRate;
  for (Clip& one : m_clips) {
    // The clips themselves stay; only what was lent to them goes.
    one.lentSpeed.reset();
    one.forOnePlay = false;
  }
  // Comes after the rate and the lent speeds are reset, so that it doesn't work from the old ones.
  applySpeeds();
  if (!info->m_bUseAnimTree) return;
  makeEventRuntime();
  // Relies on m_bLastAnimEventPlayed being cleared above; otherwise the stand animation would be
  // stored but not requested.
  SetDefaultAnimName(AnimationCsv::GetStandAnimIndex());
}

void AnimationObject::Destroy() {
  if (IsDestroyed()) return;
  endEvents();
  m_companions.Clear();
  DestroyResource();
  // The methods that use the player test this pointer, so later calls do nothing with the
  // destroyed resource.
  m_anim = nullptr;
  m_bAnimInited = false;
  m_uParentEntityHandle = 0;
  DynamicObject::Destroy();
}

}  // namespace client
