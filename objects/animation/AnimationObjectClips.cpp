// Which clips it has, loading the others, and how fast each runs.
#include <cmath>
#include <utility>

#include "components/GameObjectOption.h"
#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "core/math/MathEx.h"
#include "objects/animation/AnimationObject.h"
#include "objects/tables/ObjectAnimationResidCsv.h"
#include "platform/base/log.h"
#include "platform/gfx/anim/animation.h"
#include "platform/registry/registry.h"
#include "resources/ResourceSingleton.h"
#include "resources/tables/AnimationCsv.h"
#include "resources/types/AnimationResource.h"

namespace client {

// Number 0 is never an animation, so slot 0 of m_clips stays unused, and the upper bound itself is
// refused too.
static bool isAnimation(int32_t id) { return id > 0 && id < AnimationCsv::s_MaxAnimationNums; }

// Grows the table on demand: number 7 on an empty table makes eight slots, 0 to 7. A pointer from
// an earlier call is void once a higher number has made the table grow, so don't keep one across
// such calls. It gives null for a bad number and after destruction, so callers must check.
AnimationObject::Clip* AnimationObject::clip(int32_t id) {
  if (!isAnimation(id) || IsDestroyed()) return nullptr;
  if (size_t(id) >= m_clips.size()) m_clips.resize(size_t(id) + 1);
  return &m_clips[size_t(id)];
}

// Looks without growing the table, which lets const methods use it. A negative number turns into a
// huge unsigned one, so the one comparison covers both ends.
AnimationState* AnimationObject::stateOf(int32_t id) const {
  return uint32_t(id) < m_clips.size() ? m_clips[size_t(id)].state.get() : nullptr;
}

// --- The player

bool AnimationObject::_CheckAnimation() {
  // m_bAnimInited is set only when a player was found, so each later call tries again until there
  // is one.
  if (!m_bAnimInited && IsInited() && m_goo && m_goo->_bHasAnyAnimation) {
    m_anim = m_goo->op()._ani;
    m_bAnimInited = bool(m_anim);
    if (m_anim) m_anim->goesOn = true;  // whoever hides it doesn't know what it was told to play
  }
  return bool(m_anim);
}

// Ties the player's states to their numbers by name. The call is qualified so that a subclass's
// _CheckAnimation isn't run from here. Where clip() refuses a number, applySpeed finds no state
// and does nothing.
void AnimationObject::_GetAnimation() {
  if (!AnimationObject::_CheckAnimation()) return;
  for (const Animation::State& state : m_anim->states()) {
    const int32_t id = AnimationCsv::GetAnimIndex(state->name);
    if (Clip* one = clip(id)) one->state = state;
    applySpeed(id);
  }
  // CreateAnimationClip does nothing without a player, so resources that finished loading earlier
  // are put in now.
  for (int32_t id = 0; size_t(id) < m_clips.size(); ++id) CreateAnimationClip(id);  // those that came before it
}

// --- What it has

bool AnimationObject::HasAnimation(int32_t id) {
  // Without a player the answer is no, even if the resource has loaded. With an event tree a clip
  // that isn't recorded yet is looked up in the player by name, and a state found that way is kept
  // and given its speed; without a tree only recorded states count.
  if (!m_anim) return false;
  if (stateOf(id)) return true;
  Clip* one = m_ObjectInfo->m_bUseAnimTree ? clip(id) : nullptr;
  if (!one) return false;
  one->state = m_anim->state(AnimationCsv::GetAnimNameByIndex(id));
  applySpeed(id);
  return bool(one->state);
}

// Any resource that the slot holds counts as 1, whatever has become of its loading. That keeps
// _QuestAnimationByAnimID from asking for it twice.
int32_t AnimationObject::HasAnimationByID(int32_t id) {
  if (!m_anim) return 0;
  if (HasAnimation(id)) return 2;
  const Clip* one = clip(id);
  return one && one->resource ? 1 : 0;
}

// Unlike HasAnimationByID this needs no player: a loaded resource is already 2 while the model is
// still missing.
int32_t AnimationObject::GetAnimationResourceState(int32_t id) {
  if (HasAnimation(id)) return 2;
  const Clip* one = clip(id);
  return !one || !one->resource ? 0 : one->resource->IsLoaded() ? 2 : 1;
}

bool AnimationObject::LastAminEventPlayed() const {
  // A clip whose loading has ended without success counts as played, or whoever waits for it would
  // wait for ever.
  const ResourcePtr wanted =
      size_t(m_uLastQuestAnim) < m_clips.size() ? m_clips[size_t(m_uLastQuestAnim)].resource : nullptr;
  return m_bLastAnimEventPlayed || m_bStopped || (wanted && wanted->IsLoadEnd() && !wanted->IsLoaded());
}

const OBJECTANIMTION* AnimationObject::GetAnimationCSV() const {
  return ObjectAnimationResidCsv::Table()->GetObjectAnimResIDCSV(m_ObjectInfo->m_uResID);
}

int32_t AnimationObject::GetAnimationResID(int32_t id) const {
  const OBJECTANIMTION* row = GetAnimationCSV();
  // The row's 0 means no clip. The two life methods below turn it into -1 and 0.
  if (row && row->ResIdOf(id) != 0) return row->ResIdOf(id);
  const std::string animation = AnimationCsv::GetAnimNameByIndex(id);
  if (row)
    LDebug::Warning(m_ObjectInfo->m_uResID, "--System.Object animation no exist---", animation);
  else
    LDebug::Log("System.Object:   " + name(), "   animation info no exist---", animation);
  return 0;
}

float AnimationObject::GetAnimationLifeByAnimID(int32_t id) {
  // The player's own state is asked only for a full object; otherwise the length comes from the
  // resource's record, which needs nothing loaded.
  if (const AnimationState* own = m_ObjectInfo->m_bFullObject && HasAnimation(id) ? stateOf(id) : nullptr)
    return own->wrapMode == WrapMode::Loop ? AnimationResource::kForEver : own->length();
  const int32_t resId = GetAnimationResID(id);
  return resId != 0 ? AnimationResource::GetAnimationLife(resId) : -1;
}

float AnimationObject::GetAnimationClipLifeByAnimID(int32_t id) {
  const int32_t resId = GetAnimationResID(id);
  return resId != 0 ? AnimationResource::GetAnimationClipLife(resId) : 0;
}

// --- Loading

bool AnimationObject::QuestAnimation(std::string_view name) {
  return QuestAnimationByAnimID(AnimationCsv::GetAnimIndex(name));
}

// In development mode models bring all their clips along.
bool AnimationObject::QuestAnimationByAnimID(int32_t id) {
  return GlobalConfig::UseDevelop() ? _CheckAnimation() : _QuestAnimationByAnimID(id);
}

// Nothing is asked for before the object is initialised, and a clip on its way (1) gives false
// without a second request.
bool AnimationObject::_QuestAnimationByAnimID(int32_t id) {
  if (!IsInited()) return false;
  if (const int32_t has = HasAnimationByID(id)) return has == 2;
  if (GlobalConfig::UseDevelop()) {
    LDebug::Error("object need animation " + m_strOrigName, "can not find anim" + AnimationCsv::GetAnimNameByIndex(id));
  } else if (const OBJECTANIMTION* row = GetAnimationCSV()) {
    // The stand clip is loaded ahead of the others, as their dependency. With stand as resource
    // 500 and run as 501, run is loaded after 500, while stand itself gets dependency 0, since it
    // can't wait for itself. A row without the asked clip gives 0, which AddAnimation ignores.
    const int32_t stand = row->ResIdOf(AnimationCsv::GetStandAnimIndex());
    AddAnimation(row->ResIdOf(id), id, row->ResIdOf(id) == stand ? 0 : stand);
  }
  return false;
}

void AnimationObject::AddAnimation(int32_t resId, int32_t id, int32_t dependency) {
  if (resId != 0) AddSkeletonAnimation(id, resId, dependency);
}

void AnimationObject::AddSkeletonAnimation(int32_t id, int32_t resId, int32_t dependency) {
  if (!clip(id)) return;
  // A slot holds one resource for good, until DestroyResource empties it.
  if (clip(id)->resource) return LDebug::Error("不能反复px添加动画资源");
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  const OnResourceLoaded loaded = bind<&AnimationObject::OnAnimationLoaded>(this);
  const ResourcePtr res = resources.LoadResourceByID(resId, loaded, 1, 0, dependency != 0 ? dependency : Value());
  // A resource of the wrong kind goes back with the callback that it was asked for with. The slot
  // stays empty, so a later request may try again.
  if (!res || !IsAnimationResource(*res)) return resources.UnLoadResource(res, loaded);
  // The slot is looked up afresh, as a pointer from before the load would dangle if the table had
  // grown meanwhile.
  clip(id)->resource = res;
  // OnAnimationLoaded finds slots by their resource, so it can't serve this one before the line
  // above. A resource that is loaded by now is therefore put in here.
  CreateAnimationClip(id);
}

bool AnimationObject::IsAnimationResource(const Resource& res) const {
  return dynamic_cast<const AnimationResource*>(&res);
}

// One clip may serve as several animations.
void AnimationObject::OnAnimationLoaded(const ResourcePtr& res) {
  for (size_t id = 0; id < m_clips.size(); ++id)
    if (m_clips[id].resource == res) CreateAnimationClip(int32_t(id));
}

// May be called at any time and repeatedly: it returns at once if the state exists, and false
// while player or resource is missing. True means that the slot has been given its state.
bool AnimationObject::CreateAnimationClip(int32_t id) {
  Clip* one = m_anim ? clip(id) : nullptr;
  if (!one || one->state || !one->resource || !one->resource->IsLoaded()) return one && one->state;
  const std::string animation = AnimationCsv::GetAnimNameByIndex(id);
  // A clip that the player has under this name already is used as it is. `added` then stays false,
  // and DestroyResource leaves that clip in the player.
  if (!m_anim->has(animation)) {
    auto* loaded = InstanceAs<AnimationClip>(one->resource->InstantiateGameObjectAndCombine(0));
    if (!loaded) return false;
    m_anim->addClip(*loaded, animation);
    one->added = true;
  }
  one->state = m_anim->state(animation);
  applySpeed(id);
  return true;
}

// The clip leaves the player before its resource is unloaded. Emptying the slot also drops a lent
// speed; slots without a resource keep their state and speeds.
void AnimationObject::DestroyResource() {
  for (Clip& one : m_clips) {
    if (!one.resource) continue;
    if (one.added && m_anim) m_anim->removeClip(std::string(one.state->name));
    ResourceSingleton::Inst()->UnLoadResource(one.resource, bind<&AnimationObject::OnAnimationLoaded>(this));
    one = {};
  }
}

// --- Speed

static float checkedRate(float rate) {
  if (!std::isnan(rate)) return rate;
  logError("fRate is NaN");
  return 1;
}

// A lent speed comes before the record's own, and 1 stands in when there is neither.
float AnimationObject::speedOf(int32_t id) const {
  if (uint32_t(id) < m_clips.size() && m_clips[size_t(id)].lentSpeed) return *m_clips[size_t(id)].lentSpeed;
  const auto own = m_ObjectInfo->m_clipRates.find(id);
  return own != m_ObjectInfo->m_clipRates.end() ? own->second : 1;
}

// With a clip speed of 1.5 and an object rate of 2 the state runs at 3. Whatever changes either
// factor must come through here to be heard by the player.
void AnimationObject::applySpeed(int32_t id) const {
  if (AnimationState* state = stateOf(id)) state->speed = speedOf(id) * m_fAnimationRate;
}

void AnimationObject::applySpeeds() const {
  for (int32_t id = 0; size_t(id) < m_clips.size(); ++id) applySpeed(id);
}

// Written to the record too, which is where TakeBackRates finds it again; LendAnimationRate leaves
// the record alone.
void AnimationObject::SetAnimationRate(float rate) {
  InnerSetAnimationRate(m_ObjectInfo->m_fAnimationRate = checkedRate(rate));
}

void AnimationObject::SetAnimationRateByID(int32_t id, float rate) {
  Clip* one = clip(id);
  if (!one) return;
  m_ObjectInfo->m_clipRates[id] = checkedRate(rate);
  // A lent speed would hide the new one, so it ends here.
  one->lentSpeed.reset();
  applySpeed(id);
}

void AnimationObject::LendAnimationRate(float rate) { InnerSetAnimationRate(checkedRate(rate)); }

void AnimationObject::LendAnimationRateByID(int32_t id, float rate) {
  Clip* one = clip(id);
  if (!one) return;
  one->lentSpeed = checkedRate(rate);
  applySpeed(id);
}

// Covers the longer of both tables. With 5 slots here and 9 there, this one grows to 9; with more
// slots here, the extra ones get what the carrier's record says, or 1.
void AnimationObject::LendRatesOf(const AnimationObject& carrier) {
  LendAnimationRate(carrier.m_fAnimationRate);
  for (size_t id = 0; id < std::max(m_clips.size(), carrier.m_clips.size()); ++id)
    LendAnimationRateByID(int32_t(id), carrier.speedOf(int32_t(id)));
}

void AnimationObject::TakeBackRates() {
  for (Clip& one : m_clips) one.lentSpeed.reset();
  // Needed although the next line may do the same: InnerSetAnimationRate returns early when the
  // object's rate hasn't changed, and the clip speeds would stay lent.
  applySpeeds();
  InnerSetAnimationRate(m_ObjectInfo->m_fAnimationRate);
}

void AnimationObject::SetPlayRate(int32_t id, float rate) {
  LendAnimationRateByID(id, rate);
  if (Clip* one = clip(id)) one->forOnePlay = true;
}

void AnimationObject::endPlayRates(int32_t playing) {
  for (int32_t id = 0; size_t(id) < m_clips.size(); ++id) {
    // The number is compared first, so the flag of the one that starts is left set. After
    // SetPlayRate(5, 2) the start of 5 keeps the speed, and the start of 8 gives it back.
    if (id == playing || !std::exchange(m_clips[size_t(id)].forOnePlay, false)) continue;
    m_clips[size_t(id)].lentSpeed.reset();
    applySpeed(id);
  }
}

void AnimationObject::InnerSetAnimationRate(float rate) {
  if (MathConsts::NumberEqual(rate, m_fAnimationRate)) return;
  m_fAnimationRate = rate;
  applySpeeds();
}

}  // namespace client
