// The event tree, which VrnAnimationEvent walks.
#include <utility>

#include "components/GameObjectOption.h"
#include "objects/animation/AnimationObject.h"
#include "objects/animation/VrnAnimationEvent.h"
#include "platform/gfx/anim/animation.h"
#include "resources/tables/AnimationCsv.h"

namespace client {

// Callers of the walk hold it meanwhile: its callbacks may give the object another one.

void AnimationObject::makeEventRuntime() {
  m_aniEvent = std::make_shared<VrnAnimationEvent>(this, m_ObjectInfo->m_nAnimTree);
  // The new walk knows no root clip yet; with the old number kept, SetRootAnimClip would take the
  // same node for no change.
  m_nRootAnimId = 0;
}

std::shared_ptr<VrnAnimationEvent> AnimationObject::runningTree() const {
  return m_bAutoUpdateAnim ? m_aniEvent : nullptr;
}

// Both members are cleared before the request is reset, so nothing that runs meanwhile finds them
// here. Without a pool manager the request is ended directly.
void AnimationObject::endEvents() {
  m_aniEvent = nullptr;
  UseEventData* request = std::exchange(m_usd, nullptr);
  if (!request) return;
  request->Initialize();  // lets go of its callbacks
  if (PoolManager* pools = PoolManager::Inst())
    pools->Delete(request);
  else
    PoolBase::end(request);
}

void AnimationObject::SetUseAnimationEventTree(bool use, int32_t treeId) {
  if (IsDestroyed()) return;
  m_ObjectInfo->m_bUseAnimTree = use;
  // Keeps the old walk alive until it is interrupted. That comes last in both branches, when the
  // new state is in place, because its callbacks may change the tree again.
  const auto before = m_aniEvent;
  if (!use) {
    m_aniEvent = nullptr;
    _StopPlay();
    if (before) before->Interrupt();
    return;
  }
  // The number is stored in any case. Setting tree 3 over tree 3 keeps a walk that exists and
  // makes one only where there was none.
  if (std::exchange(m_ObjectInfo->m_nAnimTree, treeId) != treeId || !m_aniEvent) makeEventRuntime();
  // Without a tree (0) nothing else would play.
  if (m_goo && (m_goo->op()._ani || m_goo->OptimizeAnim()) && treeId != 0) m_goo->op()._ani->setDefaultClip(nullptr);
  SetDefaultAnimName(AnimationCsv::GetStandAnimIndex());
  if (before && before != m_aniEvent) before->Interrupt();
}

bool AnimationObject::PassEvent(UseEventData* request) {
  const auto walk = m_aniEvent;
  if (!walk || !request) return false;
  // The request before goes back to the pool, unless the same one is passed again: that would
  // delete what is about to be used.
  if (UseEventData* before = std::exchange(m_usd, request); before != request) PoolManager::Inst()->Delete(before);
  // Event 0 is no event of the tree but the way back to its root, using only the request's fade.
  if (request->_nEvent == 0) {
    walk->ReturnRootState(true, request->_fFadeTime);
  } else {
    request->_nState = GetCurGameState();
    walk->PassEvent(EventRequest(*request));
  }
  return true;
}

// The state goes to the object first, because PassEvent overwrites the request's state with the
// object's. The tree is only set when it differs, so a running walk isn't cut off.
bool AnimationObject::PassFullEvent(int32_t treeId, UseEventData* request) {
  if (!request) return false;
  if (!NeedSetTree(true, treeId)) SetUseAnimationEventTree(true, treeId);
  SetCurGameState(request->_nState);
  request->_onEndPrm = -1;
  return PassEvent(request);
}

void AnimationObject::ReSetEvent(float fade) {
  if (const auto walk = m_aniEvent) walk->ReturnRootState(true, fade);
}

void AnimationObject::ResetAnim() {
  m_uLastQuestAnim = m_DefaultAnim;
  ResetAnimation();
}

void AnimationObject::ResetAnimation() {
  if (const auto walk = m_aniEvent) walk->Reset();
}

void AnimationObject::SetAnimationTree(int32_t treeId) {
  if (m_aniEvent) m_aniEvent->SetAnimationTree(treeId);
}

void AnimationObject::SetRootAnimClip(int32_t nodeId) {
  // Without a walk the node isn't remembered either, so the same call works once there is one.
  if (m_aniEvent && std::exchange(m_nRootAnimId, nodeId) != nodeId) m_aniEvent->SetRootAnimClip(nodeId);
}

void AnimationObject::ReplayCurrentAnimId() {
  // No fade and no offset: it starts over from its first moment.
  if (m_aniEvent && m_bAnimInited) __PlayAnim(m_aniEvent->GetCurAnimId(), 0, 0);
}

const AnimationEventLeaf* AnimationObject::GetCurAniEventLeaf() const {
  return m_aniEvent ? m_aniEvent->GetCurPlayLeaf() : nullptr;
}
float AnimationObject::GetAnimationProcess() const { return m_aniEvent ? m_aniEvent->GetAnimationProcess() : 0; }
bool AnimationObject::IsAnimationProtected() const { return m_aniEvent && m_aniEvent->IsProtected(); }

}  // namespace client
