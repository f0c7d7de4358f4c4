/*
 * Walks a figure through the leaves of its event tree. A request goes through offer, which refuses
 * it or stores it in m_request and sets m_bAnyEventPass; UpdateAfter then begins it, so the last
 * one taken in a frame wins. UpdateAnimationEvent moves the clocks, steps through the leaf's
 * animations and at their end lets endEvent choose where to go. UseAnimationState picks a leaf's
 * animations and __PlayAnimClip starts them one by one. While m_curASN is null, updates look for
 * the root instead.
 */
#include "objects/animation/VrnAnimationEvent.h"

#include <set>
#include <utility>

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "core/math/MathEx.h"
#include "objects/animation/AEvent.h"
#include "objects/animation/AnimationEventGroup.h"
#include "objects/animation/AnimationEventResouce.h"
#include "objects/animation/AnimationEventTree.h"
#include "objects/animation/AnimationObject.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "resources/tables/AnimationCsv.h"

namespace client {
namespace {

// Slack for sums of floats: a clock at 1.199995 of 1.2 seconds counts as done.
constexpr float kMoment = 0.00001f;
constexpr float kRepeats = 10000;  // an event that lives as long has an animation that repeats

}  // namespace

VrnAnimationEvent::VrnAnimationEvent(AnimationObject* owner, int32_t treeId)
    : m_ctrlobj(owner), m_bFirst(!owner->IsInited()) {
  SetAnimationTree(treeId);
  // Comes after SetAnimationTree, which sets the state back to 0.
  m_request._nState = owner->GetCurGameState();
}

// Requests

void VrnAnimationEvent::PassEvent(const EventRequest& request) {
  offer(EventRequest(request), true);  // a callback may pass another one, which ends this record
}

void VrnAnimationEvent::offer(const EventRequest& request, bool byLevel) {
  Interrupt();
  if (!m_curASN) {
    if (!m_Tree) m_Tree = AnimationEventTree::Find(m_uAnimTree);
    _ReturnRootAnimation();
    _lastNewNodeBreakLevel = 0;
  } else {
    // The request begins in UpdateAfter, so it is judged by the time that one more frame will
    // bring.
    const float soon = m_fAnimTimeWithRatio + GlobalConfig::DTime() * m_ctrlobj->GetCurAniRate();
    const auto next = m_curASN->GetAnimation(*m_Tree, request._nState, soon, m_fCurEventLife, request._nEvent);
    if (!next.leaf) return tellUnknown(request._nEvent);
    m_replay = next.replays;
    if (m_replay) return;  // it ends for whoever has asked for it first
    if (byLevel) {
      const int32_t level = AnimationEventNode::Find(request._nEvent)->m_uBreakLevel;
      // After a request of level 3, one of level 2 is refused and another of level 3 takes its
      // place. The level falls back to 0 when an event ends or toRoot is reached with a tree.
      if (level < _lastNewNodeBreakLevel) return;
      _lastNewNodeBreakLevel = level;
    }
  }
  m_request = request;
  m_bAnyEventPass = true;
}

// Once for each: games may send an event to whoever is near.
void VrnAnimationEvent::tellUnknown(int32_t event) const {
  static std::set<std::pair<int32_t, int32_t>> told;
  const AnimationEventNode* node = AnimationEventNode::Find(event);
  const AnimationEventLeaf* root = m_Tree->root(m_uCurState);
  // An event that the root holds gives no warning, as it was refused just for the moment.
  if (!node || !root || root->Holds(event) || !told.emplace(m_Tree->m_uID, event).second) return;
  logWarning("the event tree \"" + m_Tree->m_strName + "\" has no event " + toText(event) + ", \"" + node->m_strName +
             "\"");
}

void VrnAnimationEvent::Interrupt() {
  // Emptied before the call, so it is heard once. The argument is a copy, as the callback may pass
  // a request that overwrites m_request.
  std::exchange(m_request._onInterrupt, nullptr)(Value(m_request._onEndPrm), m_request._exrn);
}

bool VrnAnimationEvent::ReturnRootState(bool force, float fade) {
  if (!force && IsProtected()) return false;
  // What it was told to play before is over, also while there is no root yet.
  if (!m_curASN) m_ctrlobj->PlayAnimationFade(m_ctrlobj->GetDefaultAnim(), 0, true, 0);
  toRoot(true);
  return bool(m_Tree);
}

void VrnAnimationEvent::toRoot(bool play) {
  _ReturnRootAnimation();
  m_bAnyEventPass = false;
  m_request._nEvent = 0;
  if (!m_Tree) return;
  // These are set back before Interrupt, whose callback may pass a request; afterwards they would
  // wipe out its end time and level.
  m_request._fEndTime = 0;
  _lastNewNodeBreakLevel = 0;
  m_replay = false;
  Interrupt();
  UseAnimationState(m_nRootAnimId, false, play);
}

void VrnAnimationEvent::ChangeAnimationState(int32_t state) {
  if (state == m_uCurState) return;
  m_uCurState = m_request._nState = state;
  ReturnRootState(true, -1);
}

void VrnAnimationEvent::SetRootAnimClip(int32_t eventId) {
  // What LoadLeafAnim stored goes before the event's own animations. An unknown event leaves the
  // former choice in place.
  if (const auto own = m_LeafAnamiID.find(eventId); own != m_LeafAnamiID.end() && !own->second.empty())
    m_nRootAnimId = own->second;
  else if (const AnimationEventNode* node = AnimationEventNode::Find(eventId))
    m_nRootAnimId = node->m_uAnimationID;
  else
    LDebug::Log("没有px这个动画px事件 id = ", eventId);
}

void VrnAnimationEvent::SetDelayShow(float seconds, bool show) {
  m_fDelayTime = seconds;
  m_bDelayShow = show;
}

// Beginning again

void VrnAnimationEvent::SetAnimationTree(int32_t treeId) {
  if (treeId < 0) LDebug::Error("动画树id不能传负数");
  m_uAnimTree = treeId;
  m_uCurState = m_request._nState = m_request._nEvent = 0;
  m_replay = m_bAnyEventPass = false;
  OnReLoad();
}

void VrnAnimationEvent::OnReLoad() {
  // The leaves are plain pointers into the tree, so they are dropped together with it. The next
  // update looks for the tree again.
  m_Tree = nullptr;
  m_curASN = m_lastASN = nullptr;
}

void VrnAnimationEvent::Reset() {
  OnReLoad();
  // Without a tree this clears just the time, the waiting flag and the event. The update below
  // then finds the tree and goes to its root, if the figure is ready.
  toRoot(true);
  m_request._exr = 0;
  m_replay = false;
  UpdateAnimationEvent(0);
}

void VrnAnimationEvent::Follow(const VrnAnimationEvent& other) {
  // Has to come before m_Tree changes: a leaf of the old tree may not outlive it.
  m_lastASN = m_Tree == other.m_Tree ? m_curASN : nullptr;
  m_Tree = other.m_Tree;
  m_curASN = other.m_curASN;
  m_fCurEventLife = other.m_fCurEventLife;
  m_fAnimTimeWithRatio = other.m_fAnimTimeWithRatio;
}

// Each frame

void VrnAnimationEvent::UpdateAnimationEvent(float dt) {
  if (!m_ctrlobj->IsInited()) return;
  const float step = dt * m_ctrlobj->GetCurAniRate();
  if (m_fDelayTime < kNever && (m_fDelayTime -= step) <= 0) {
    m_fDelayTime = kNever;
    m_ctrlobj->SetNeedShow(m_bDelayShow);
  }

  if (!m_curASN) return findRoot();
  if (std::exchange(m_replay, false)) {
    m_fAnimTimeWithRatio = 0;
    return UseAnimationState({}, false, true);
  }

  m_fCurSubAnimLife -= step;
  m_fAnimTimeWithRatio += step;
  // With animations of 0.5 and 0.7 seconds, the second starts at 0.5 and the event ends at 1.2.
  // The last one has no successor, so its rest runs below 0.
  if (m_fCurSubAnimLife < kMoment && m_uCurrentAnimationIndex + 1 < m_uLastUseEventAnim.size()) {
    ++m_uCurrentAnimationIndex;
    __PlayAnimClip(true);
  }
  // A root's end is never checked, so idling lasts until something else moves the walk.
  if (m_curASN->IsRootNode()) return;

  if (IsAnimEventEnd()) {
    endEvent();
    if (!m_bAnyEventPass) tellEnd();  // one that has yet to begin hears nothing of the end of the event before it
  }
  if (m_request._fEndTime > 0 && MathConsts::NumberEqual(m_fAnimTimeWithRatio, m_request._fEndTime)) {
    m_ctrlobj->SetAnimTime(m_fAnimTimeWithRatio);
    m_request._fEndTime = 0;
  }
}

// Each time, as an event that stays ends in every frame. Copies, as whoever hears of it may pass another one.
void VrnAnimationEvent::tellEnd() {
  if (m_request._onAnimEnd) OnAEventEnd(m_request._onAnimEnd)(Value(m_request._onEndPrm), m_request._exrn);
}

void VrnAnimationEvent::findRoot() {
  if (!m_Tree) {
    m_Tree = AnimationEventTree::Find(m_uAnimTree);
    // No tree will come, so whoever waits for the event's end hears of it at once.
    if (!m_Tree && AnimationEventResouce::HasFailed() && std::exchange(m_request._nEvent, 0) != 0) tellEnd();
    if (!m_Tree) return;
  }
  // The state may have been told while its model loaded, too.
  if (m_bFirst && m_request._nEvent == 0) m_request._nState = m_ctrlobj->GetCurGameState();
  if (m_Tree->root(m_request._nState)) m_uCurState = m_request._nState;
  // What it was told to play while its model loaded goes on until the first event.
  const bool told = std::exchange(m_bFirst, false) && m_ctrlobj->PlaysOther();
  if (m_request._nEvent == 0) {
    toRoot(!told);
  } else {
    _ReturnRootAnimation();
    // The request was stored before there was a tree to ask. Offered again, it is checked now,
    // without a level, as no event of the tree has begun yet.
    offer({._nEvent = m_request._nEvent,
           ._nState = m_uCurState,
           ._exr = m_request._exr,
           ._onAnimEnd = m_request._onAnimEnd,
           ._onEndPrm = m_request._onEndPrm,
           ._exrn = m_request._exrn},
          false);
    _SetDefaultAnimName();
  }
}

void VrnAnimationEvent::endEvent() {
  _lastNewNodeBreakLevel = 0;
  const AnimationEventLeaf::Step step = m_curASN->GetEndReturnNode(*m_Tree, m_uCurState);
  if (!step.leaf) {
    // Without a next leaf the event stays at its end. If an end time was still set, it becomes the
    // present one, so that the check in UpdateAnimationEvent holds the pose now.
    if (m_request._fEndTime != 0) m_request._fEndTime = m_fAnimTimeWithRatio;
    return;
  }
  m_fAnimTimeWithRatio = 0;
  if (step.toRoot) {
    // It settles for as long as the event took.
    const Animations& idle = m_nRootAnimId.empty() ? step.leaf->GetAnim() : m_nRootAnimId;
    // After an event of 0.8 seconds the idle animation fades in over 0.8. The life has to be read
    // here, before UseAnimationState replaces it with that of the idle animations.
    if (!idle.empty()) m_ctrlobj->PlayAnimationFade(idle.front(), m_fCurEventLife, true, 0);
  }
  if (step.leaf != m_curASN) _SetCurAnimEvent(step.leaf);
  // On the way to a root the animation was started above, so this sets the clocks without playing
  // it again.
  UseAnimationState(step.toRoot ? m_nRootAnimId : Animations(), false, !step.toRoot);
}

bool VrnAnimationEvent::UpdateAfter(float time, float dt) {
  if (!m_ctrlobj->IsInited()) return true;
  if (std::exchange(m_bAnyEventPass, false) && m_curASN) beginRequest();
  // The request has led to a root and no further.
  if (m_bRootWaits) UseAnimationState({}, false, true);
  return true;
}

void VrnAnimationEvent::beginRequest() {
  if (m_request._nState != m_uCurState) _ChangeRoot(m_request._nState);
  // Asked again, since the event may have ended or the root changed after offer, which can lead to
  // another leaf or to none.
  const AnimationEventLeaf* next =
      m_curASN->GetAnimation(*m_Tree, m_uCurState, m_fAnimTimeWithRatio, m_fCurEventLife, m_request._nEvent).leaf;
  const bool again = next == m_curASN;  // only a skill starts again, and later in its animation
  if (!next || (again && !AEvent::IsSkillEvent(m_request._nEvent))) return;
  m_fAnimTimeWithRatio = 0;
  if (!again) _SetCurAnimEvent(next);
  UseAnimationState({}, again, true);
}

// Where it is

float VrnAnimationEvent::GetAnimationProcess() const {
  // 0.3 of 1.2 seconds gives 0.25. A life of 0 never reaches the division.
  if (m_bAnyEventPass || m_fCurEventLife <= 0) return 0;
  return m_fCurEventLife >= kRepeats ? 2 : MathEx::Clamp01(m_fAnimTimeWithRatio / m_fCurEventLife);
}

bool VrnAnimationEvent::IsProtected() const {
  return m_curASN && m_curASN->IsProtected(m_fAnimTimeWithRatio, m_fCurEventLife);
}

bool VrnAnimationEvent::IsAnimEventEnd() const { return m_fAnimTimeWithRatio >= m_fCurEventLife - kMoment; }

// Going to a leaf

void VrnAnimationEvent::_ReturnRootAnimation() {
  // Goes to the root without playing anything. Unless UseAnimationState runs first, m_bRootWaits
  // makes UpdateAfter start the animations. A requested state without a root falls back to the
  // current state's.
  m_fAnimTimeWithRatio = 0;
  if (!m_Tree) return;
  const AnimationEventLeaf* root = m_Tree->root(m_request._nState);
  _SetCurAnimEvent(root ? root : m_Tree->root(m_uCurState));
  m_bRootWaits = true;
}

void VrnAnimationEvent::_ChangeRoot(int32_t state) {
  if (!m_Tree->root(state)) return LDebug::Error("动作树没有编px辑过这个状态，请检查！", m_uAnimTree);
  m_uCurState = state;
  _ReturnRootAnimation();
  _SetDefaultAnimName();
}

void VrnAnimationEvent::_SetDefaultAnimName() {
  const AnimationEventLeaf* root = m_Tree ? m_Tree->root(m_uCurState) : nullptr;
  if (!root) return;
  const Animations& idle = root->node().m_uAnimationID;
  m_ctrlobj->SetDefaultAnimName(idle.empty() ? 1 : idle.front());
}

void VrnAnimationEvent::_SetCurAnimEvent(const AnimationEventLeaf* leaf) {
  m_lastASN = std::exchange(m_curASN, leaf);
  LoadLeafAnim();
}

void VrnAnimationEvent::LoadLeafAnim() {
  if (!GlobalConfig::UseDevelop() || !m_LeafAnamiID.empty() || !m_curASN) return;
  for (const auto& [id, leaf] : m_curASN->m_childs) m_LeafAnamiID[id] = leaf->m_reflectionClipID;
}

// Playing its animations

void VrnAnimationEvent::UseAnimationState(const Animations& list, bool useOffset, bool play) {
  m_bRootWaits = false;
  if (!m_curASN) return;
  // SpecialEvent is asked just when no list is given and the leaf has no clips in
  // m_reflectionClipID. If it answers 0, GetAnim decides.
  const bool leafDecides = !list.empty() || !m_curASN->m_reflectionClipID.empty();
  if (const int32_t special = leafDecides ? 0 : AEvent::SpecialEvent(m_curASN->m_nNodeID, m_request._exr)) {
    m_uLastUseEventAnim = {special};
  } else {
    const Animations& chosen = list.empty() ? m_curASN->GetAnim() : list;
    // With nothing to play, the former animations and clocks stay. This also keeps the list that
    // __PlayAnimClip indexes from becoming empty.
    if (chosen.empty()) return;
    m_uLastUseEventAnim = chosen;
  }

  // Lives add up, with a negative one as 0: 0.5, -1 and 0.7 give 1.2.
  m_fCurEventLife = 0;
  for (const int32_t id : m_uLastUseEventAnim)
    m_fCurEventLife += std::max(m_ctrlobj->GetAnimationLifeByAnimID(id), 0.f);
  m_fFadeTime = m_lastASN ? AnimationEventGroup::GetFadeTime(m_lastASN->node().m_nGroup, m_curASN->node().m_nGroup,
                                                             m_fCurEventLife)
                          : 0;
  m_uCurrentAnimationIndex = 0;
  m_bUseOffset = useOffset;
  __PlayAnimClip(play);
}

void VrnAnimationEvent::__PlayAnimClip(bool play) {
  m_CurAnimId = m_uLastUseEventAnim[m_uCurrentAnimationIndex];
  const float life = m_ctrlobj->GetAnimationLifeByAnimID(m_CurAnimId);
  m_fCurSubAnimLife = std::max(life, 0.f);
  // A negative life starts nothing. Its rest is 0, so the next update moves on to the following
  // animation, if there is one.
  if (life < 0 || !play) return;
  // The start is a share of the life: 0.25 of 2 seconds begins at 0.5. The event's clock is set to
  // the same time, to agree with the pose.
  const float offset = m_bUseOffset ? AnimationCsv::GetAnimationStartTime(m_CurAnimId) * life : 0;
  if (m_bUseOffset) m_fAnimTimeWithRatio = offset;
  m_ctrlobj->PlayAnimationFade(m_CurAnimId, m_fFadeTime, true, offset);
}

}  // namespace client
