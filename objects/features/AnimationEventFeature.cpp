/*
 * Passes animation events on to the engine object, and settings and questions to the display's
 * animation object. m_usd keeps the data of the last event passed, so that it can be given to
 * another display or started again after this one has changed its model. A display may have no
 * animation object: then settings are ignored and questions get 0, null or false.
 */
#include "objects/features/AnimationEventFeature.h"

#include <utility>

#include "core/LDebug.h"
#include "objects/animation/AnimationEventNode.h"
#include "objects/animation/AnimationObject.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/tables/DISPLAYCONFIG.h"
#include "resources/tables/AnimationCsv.h"

namespace client {

AnimationObject* AnimationEventFeature::animated() const { return m_disyplayobject.GetAnimationObject(); }

void AnimationEventFeature::PassEvent(UseEventData* request) {
  // Copied first, because PassTo gives the request away and may put it back into the pool.
  m_usd = *request;
  PassTo(m_object, request);
}

void AnimationEventFeature::PassTo(DynamicObject* object, UseEventData* request) {
  // The request must not be used after this call. If there is no object or it refuses, the request
  // returns to the pool here.
  if (!object || !object->PassEvent(request)) PoolManager::Inst()->Delete(request);
}

void AnimationEventFeature::UpdateEventTo(AnimationEventFeature* other) const {
  if (!other || !m_usd) return;
  UseEventData* copy = UseEventData::Take(*m_usd);
  // The copy is played for show: whoever asked for the original must not hear of its end or
  // interruption a second time.
  copy->_onAnimEnd = copy->_onInterrupt = nullptr;
  copy->_onEndPrm = {};
  other->PassEvent(copy);
}

void AnimationEventFeature::ReSetEvent(float fade) {
  // Forgotten as well, so that an event that was reset is neither passed to another display nor
  // started again.
  m_usd.reset();
  if (animated()) animated()->ReSetEvent(fade);
}

void AnimationEventFeature::SetUseAnimationEventTree(bool use, int32_t treeId) {
  if (animated()) animated()->SetUseAnimationEventTree(use, treeId);
}
int32_t AnimationEventFeature::GetAnimationEventTree() const {
  return animated() ? animated()->GetAnimationEventTree() : 0;
}
void AnimationEventFeature::SetCurGameState(int32_t state) {
  if (animated()) animated()->SetCurGameState(state);
}
int32_t AnimationEventFeature::GetCurGameState() const { return animated() ? animated()->GetCurGameState() : 0; }
void AnimationEventFeature::SetDefaultAnimName(int32_t id) {
  if (animated()) animated()->SetDefaultAnimName(id);
}
const AnimationEventLeaf* AnimationEventFeature::GetCurAniEventLeaf() const {
  return animated() ? animated()->GetCurAniEventLeaf() : nullptr;
}
float AnimationEventFeature::GetAnimationProcess() const { return animated() ? animated()->GetAnimationProcess() : 0; }
bool AnimationEventFeature::IsAnimationProtected() const { return animated() && animated()->IsAnimationProtected(); }

bool AnimationEventFeature::IsDefaultAnimationLoaded() const {
  // Without a tree of its own, having an animation object is enough.
  return animated() && (m_display->_nAnimTree == 0 || animated()->HasAnimationByID(m_display->_nAnimTree) == 2);
}

// A model that can play nothing isn't waited for.
bool AnimationEventFeature::AnimLoaded() const {
  return !animated() || !animated()->AnimLoaded() || animated()->LastAminEventPlayed();
}

bool AnimationEventFeature::InitSelf() {
  // The display waits for its animation only if it asks to; otherwise no condition is added.
  if (m_disyplayobject.NeedWaitAnim()) m_con.AddCondition(bind<&AnimationEventFeature::AnimLoaded>(this));
  return true;
}

void AnimationEventFeature::ResetFeatureEnd(DynamicObject* object, DISPLAYCONFIG* row) {
  Feature::ResetFeatureEnd(object, row);
  // Taken out at once, so that m_usd is empty on the paths below that don't start the event again.
  const std::optional<EventRequest> before = std::exchange(m_usd, std::nullopt);
  if (!animated()) return LDebug::Warning("effect System.Object can not set animationevent!");
  animated()->SetUseAnimationEventTree(row->_nAnimTree > 0, row->_nAnimTree);
  animated()->ResetAnimation();
  // What repeats goes on: who becomes a wolf on his way runs as one.
  const AnimationEventNode* event = AnimationEventNode::Find(before ? before->_nEvent : 0);
  // The event isn't started again if the new model has no tree, or if the event is unknown, names
  // no animation or has a first one that doesn't loop.
  if (row->_nAnimTree <= 0 || !event || event->m_uAnimationID.empty() ||
      !AnimationCsv::IsLoop(event->m_uAnimationID.front()))
    return;
  // UpdateEventTo reads m_usd, so the old event is put back first. It then passes a copy without
  // callbacks to this same feature, and that copy becomes the new m_usd.
  m_usd = before;
  UpdateEventTo(this);
}

// Whoever waits for the event hears that it is interrupted.
void AnimationEventFeature::WillDestroy() { ReSetEvent(0); }

}  // namespace client
