/*
 * Passes animation orders on to the display's AnimationObject and events to its
 * AnimationEventFeature, then spreads them to what belongs to the display. There are three such
 * groups: displays on its bones, displays it refers to, and attached objects with
 * m_bSyncAnimation. The animation object and the features are looked up at each call, so a display
 * that lacks them ignores the order or answers with a neutral value. The only state kept here is
 * m_usedata, the last request of FastPassEvent, which PassAttach repeats.
 */
#include "objects/displays/DisplayAnimation.h"

#include "objects/animation/AnimationObject.h"
#include "objects/animation/VrnAnimationEvent.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/features/AnimationEventFeature.h"
#include "objects/features/AttachFeature.h"
#include "platform/gfx/anim/animation.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"
#include "resources/tables/AnimationCsv.h"

namespace client {
namespace {

AnimationEventFeature* eventsOf(const DisplayObjectVx& display) { return display.findFeature<AnimationEventFeature>(); }

}  // namespace

AnimationObject* DisplayAnimation::animated() const { return m_display.GetAnimationObject(); }

void DisplayAnimation::eachAttachedDisplay(auto call) {
  if (const auto* attach = m_display.findFeature<AttachFeature>()) attach->ForeachDisplay(call);
}

// The things that play along.
static void eachFollower(const DisplayObjectVx& display, auto call) {
  if (const auto* attach = display.findFeature<AttachFeature>())
    attach->ForeachObject([&](const AttachInfo& part) {
      // An attachment counts only if it asked to be in step and its object is animated; m_aobj is
      // null until that object has been created.
      if (part.m_bSyncAnimation && part.m_aobj) call(*part.m_aobj);
    });
}

// Goes down the whole chain: a display on a rider's bone is reached through the rider, even when
// the rider itself isn't animated.
void DisplayAnimation::eachCarried(auto call) {
  const auto* attach = m_display.findFeature<AttachFeature>();
  if (!attach) return;
  attach->ForeachRider([&](DisplayObjectVx& child) {
    if (AnimationObject* object = child.GetAnimationObject()) call(*object);
    child.animation().eachCarried(call);
  });
}

// Events

void DisplayAnimation::SetUseAnimationEventTree(bool bUse, int32_t nID) {
  // Switching off a tree on a display without the feature does nothing; the feature is asked for
  // only when it is needed or already there.
  if (bUse || eventsOf(m_display)) m_display.feature<AnimationEventFeature>().SetUseAnimationEventTree(bUse, nID);
}
int32_t DisplayAnimation::GetAnimationTreeID() const {
  return eventsOf(m_display) ? eventsOf(m_display)->GetAnimationEventTree() : 0;
}
void DisplayAnimation::SetCurGameState(int32_t v) {
  if (auto* events = eventsOf(m_display)) events->SetCurGameState(v);
}
const AnimationEventLeaf* DisplayAnimation::GetCurAniEventLeaf() const {
  return eventsOf(m_display) ? eventsOf(m_display)->GetCurAniEventLeaf() : nullptr;
}
float DisplayAnimation::GetAnimationProcess() const {
  return eventsOf(m_display) ? eventsOf(m_display)->GetAnimationProcess() : 0;
}
void DisplayAnimation::SetRootAnimClip(int32_t clipId) {
  if (animated()) animated()->SetRootAnimClip(clipId);
}

void DisplayAnimation::PassEvent(UseEventData* usd) {
  if (!usd) return;
  // The record is given away below, to the feature or to the pool, so what is needed afterwards is
  // copied first.
  const EventRequest request = *usd;
  // True when the display has the feature but its animation object is missing or has no event
  // state. It is read before the event is passed, which might change the answer.
  const bool switchedOff = eventsOf(m_display) && !(animated() && animated()->AnimEvent());
  if (auto* events = eventsOf(m_display))
    events->PassEvent(usd);
  else
    PoolManager::Inst()->Delete(usd);
  // These come after the event, so that the others are brought to the state it led to. Without the
  // feature all three do nothing.
  _UpdateEventToBone();
  _UpdateEventToRef();
  PassEventToAttachObject(request);
  // A story has switched its tree off, so whoever waits for the end hears of it at once.
  if (switchedOff) OnAEventEnd(request._onAnimEnd)(Value(request._onEndPrm), request._exrn);
}

void DisplayAnimation::FastPassEvent(int32_t nEvent, const Value& exr, OnAEventEnd call_back, int32_t useID) {
  const EventRequest request{._nEvent = nEvent, ._exr = exr, ._onAnimEnd = std::move(call_back), ._exrn = useID};
  // Kept before passing, so PassAttach can hand the same request to attachments that come later. A
  // plain PassEvent doesn't replace it.
  m_usedata = request;
  PassEvent(UseEventData::Take(request));
}

// Takes over usd on every path: the child's PassEvent gets it, or it goes back to the pool. A
// carrier without events of its own drops the request, even if a display sits on that bone.
void DisplayAnimation::PassEventToBone(eBoneName bone, UseEventData* usd) {
  const auto* attach = eventsOf(m_display) ? m_display.findFeature<AttachFeature>() : nullptr;
  const bool isTaken = attach && attach->GetBoneDisplayInfo(bone);  // it logs when that has none
  DisplayObjectVx* child = isTaken ? attach->GetBoneDisplay(bone) : nullptr;
  if (!child) return PoolManager::Inst()->Delete(usd);
  child->animation().PassEvent(usd);
}

// Resets the display first, then its followers and the displays it refers to. If the display has
// no event feature, none of them are reset.
void DisplayAnimation::ReSetEvent(float fFadeTime) {
  auto* events = eventsOf(m_display);
  if (!events) return;
  events->ReSetEvent(fFadeTime);
  eachFollower(m_display, [&](AnimationObject& part) { part.ReSetEvent(fFadeTime); });
  for (const auto& other : m_display.attachments().referenced())
    if (auto* its = eventsOf(*other)) its->ReSetEvent(fFadeTime);
}

// Animations

int32_t DisplayAnimation::GetCurAnim() const { return animated() ? animated()->GetCurAni() : 0; }
bool DisplayAnimation::IsPlayAnim(int32_t animID) const { return animated() && animated()->GetCurAni() == animID; }

void DisplayAnimation::RePlayAnim(int32_t animID) {
  const Animation* player = m_display.node() ? m_display.node()->get<Animation>() : nullptr;
  if (!player || !animated()) return;
  // 0 asks for the default animation; if that is 0 too, there is nothing to play.
  if (animID == 0) animID = animated()->GetDefaultAnim();
  if (animID == 0) return;
  animated()->PlayAnimationFade(animID, 0, true, 0);
  // The speed is set on the clip's own state after the start, so a rate left there earlier doesn't
  // slow or hurry the replay. A model without the clip may have no state.
  if (const auto state = player->state(AnimationCsv::GetAnimNameByIndex(animID))) state->speed = 1;
}

void DisplayAnimation::StopPlayAnim() {
  if (animated()) animated()->StopAnim();
}

float DisplayAnimation::GetAnimationLifeByAnimID(int32_t uAnim) const {
  return animated() ? animated()->GetAnimationLifeByAnimID(uAnim) : 0;
}
float DisplayAnimation::GetAnimLifeTime(int32_t animID) const {
  const float life = GetAnimationLifeByAnimID(animID);
  // Gives callers a duration above zero: 0 becomes 0.1, while a real 0.05 stays 0.05. A display
  // that isn't animated gets 0.1 as well.
  return life > 0 ? life : 0.1f;
}

void DisplayAnimation::SetAnimationRate(float fRate) {
  if (!animated()) return;
  animated()->SetAnimationRate(fRate);
  // Riders get the rate as a loan, apart from the call used for the display itself, so that
  // TakeBackRates can end it. A carrier that isn't animated lends nothing.
  eachCarried([&](AnimationObject& rider) { rider.LendAnimationRate(fRate); });
}
void DisplayAnimation::SetAnimationRateByID(int32_t nAnim, float fRate) {
  if (!animated()) return;
  animated()->SetAnimationRateByID(nAnim, fRate);
  eachCarried([&](AnimationObject& rider) { rider.LendAnimationRateByID(nAnim, fRate); });
}
// Has no early return, unlike the setters: riders take back their rates even if this display isn't
// animated.
void DisplayAnimation::TakeBackRates() {
  if (animated()) animated()->TakeBackRates();
  eachCarried([](AnimationObject& rider) { rider.TakeBackRates(); });
}
void DisplayAnimation::SetAnimationRateByName(const std::string& strAnim, float fRate) {
  SetAnimationRateByID(AnimationCsv::GetAnimIndex(strAnim), fRate);
}
void DisplayAnimation::SetPlayRate(int32_t nAnim, float fRate) {
  if (!animated()) return;
  animated()->SetPlayRate(nAnim, fRate);
  // Riders get the plain call here, not a loan, as this rate lasts only until another animation
  // starts.
  eachCarried([&](AnimationObject& rider) { rider.SetPlayRate(nAnim, fRate); });
}
// Answers 1 without an animation object, so that the result still works as a factor; the times and
// ids answer 0.
float DisplayAnimation::GetAnimationRate() const { return animated() ? animated()->GetCurAniRate() : 1; }

void DisplayAnimation::SetAnimTime(float i) {
  if (animated()) animated()->SetAnimTime(i);
}
float DisplayAnimation::GetAnimTime() const { return animated() ? animated()->GetAnimTime() : 0; }
void DisplayAnimation::SetAnimPercent(float fPercent) {
  if (animated()) animated()->SetAnimPercent(fPercent);
}
void DisplayAnimation::SetAnimPercentByAnimId(int32_t animId, float fPer) {
  if (animated()) animated()->SetAnimPercentByAnimId(animId, fPer);
}
void DisplayAnimation::SetAnimPercentByAnimName(const std::string& animName, float fPer) {
  if (animated()) animated()->SetAnimPercentByAnimName(animName, fPer);
}
void DisplayAnimation::SetAnimAutoUpdate(bool b) {
  if (animated()) animated()->SetAnimAutoUpdate(b);
}
void DisplayAnimation::SetAniCullingAlwaysType() {
  if (animated()) animated()->SetAniCullingAlwaysType();
}
void DisplayAnimation::SetAniCullingBaseType() {
  if (animated()) animated()->SetAniCullingBaseType();
}

// Keeping others in step

void DisplayAnimation::_UpdateEventToBone() {
  // Children are brought to the carrier's event state, whereas attached objects get a request of
  // their own from PassEventToAttachObject.
  if (const auto* events = eventsOf(m_display))
    eachAttachedDisplay([&](DisplayObjectVx& child) { events->UpdateEventTo(eventsOf(child)); });
}
// Reaches only the displays directly on the bones: SetAnimTime doesn't pass the time on, and this
// display's own time stays as it is.
void DisplayAnimation::_UpdateBoneAnimTime(float t) {
  eachAttachedDisplay([&](DisplayObjectVx& child) { child.animation().SetAnimTime(t); });
}
void DisplayAnimation::_UpdateBoneAnimAutoUpdate(bool b) {
  eachAttachedDisplay([&](DisplayObjectVx& child) { child.animation().SetAnimAutoUpdate(b); });
}

void DisplayAnimation::_UpdateEventToRef() {
  const auto* events = eventsOf(m_display);
  if (!events) return;
  for (const auto& other : m_display.attachments().referenced())
    if (const auto* its = other->findFeature<AttachFeature>(); !its || its->AttchToHandle() == 0)
      events->UpdateEventTo(eventsOf(*other));
}
void DisplayAnimation::_UpdateRefAnimTime(float t) {
  for (const auto& other : m_display.attachments().referenced()) other->animation().SetAnimTime(t);
}
void DisplayAnimation::_UpdateRefAnimAutoUpdate(bool b) {
  for (const auto& other : m_display.attachments().referenced()) other->animation().SetAnimAutoUpdate(b);
}

void DisplayAnimation::PassEventToAttachObject(const EventRequest& usd) {
  if (!eventsOf(m_display)) return;
  EventRequest same = usd;  // only the display tells of its end
  // With three followers, a callback left in here could be called once for each of them besides
  // the display's own call.
  same._onAnimEnd = same._onInterrupt = nullptr;
  same._onEndPrm = {};
  eachFollower(m_display,
               [&](AnimationObject& part) { AnimationEventFeature::PassTo(&part, UseEventData::Take(same)); });
}

void DisplayAnimation::PlayAlong(int32_t animID, float fCrossTime, bool bImp, float fOffset) {
  eachFollower(m_display, [&](AnimationObject& part) { part.PlayAnimationFade(animID, fCrossTime, bImp, fOffset); });
}

void DisplayAnimation::PassAttach() {
  // Empty until the first FastPassEvent, and then there is nothing to repeat.
  if (m_usedata) PassEventToAttachObject(*m_usedata);
}

// Brings a new attachment to the animation and the second where the display is. The clip is
// requested before it is looked up, and the event state is followed before the clip starts.
void DisplayAnimation::PlayOnAttach(AttachInfo& att) {
  if (!att.m_bSyncAnimation || !att.m_aobj || !animated()) return;
  const int32_t playing = animated()->GetCurAni();
  att.m_aobj->QuestAnimationByAnimID(playing);
  if (att.m_aobj->HasAnimationByID(playing) == 0) return;  // it never will
  const auto mine = animated()->AnimEvent();
  if (const auto its = att.m_aobj->AnimEvent(); mine && its) its->Follow(*mine);
  // No fade, and the display's time as offset: if the display is 0.8 seconds into the clip, the
  // attachment starts at 0.8 too.
  att.m_aobj->PlayAnimationFade(playing, 0, true, animated()->GetAnimTime());
}

}  // namespace client
