/*
 * Plays one effect combine. Start makes tracks for the enabled elements, UpdateElementCombine
 * advances them and then decides whether the play ends or begins again, and Destroy ends them and
 * returns the request to its pool. This work runs inside keepAliveDuring, so a callback may call
 * Destroy in the middle of it: the state turns to Deleted at once, but the tracks stay until the
 * outermost call is done. The state only moves forward, and several checks rely on the order of
 * its values.
 */
#include "effects/combines/ElementCombine.h"

#include <algorithm>
#include <cfloat>

#include "core/LDebug.h"
#include "effects/tracks/ElementTrack.h"
#include "effects/tracks/ElementTrackFactory.h"

namespace client {

ElementCombine::ElementCombine(uint32_t handle, ElementCombineLocation& request,
                               std::shared_ptr<ELEMENTCOMBINE_DATA> record)
    : m_uHandle(handle), m_data(std::move(record)), m_Location(&request) {
  checkForeverAlive();
}

ElementCombine::~ElementCombine() = default;

// This changes the shared definition, the same way at every play.
void ElementCombine::checkForeverAlive() {
  // Repeating alone makes a combine endless; with the forever flag it also takes at least one
  // looping element, or the record keeps its lifetime.
  bool endless = IsRepeat() && !IsForeverAlive();
  if (IsForeverAlive()) {
    for (const auto& element : m_data->_listElement)
      if (element->GetLoopEnable()) {
        element->_fEndTime = ELEMENT_GLOBAL_DATA::MAX_TIME_VALUE;
        endless = true;
      }
    if (!endless) LDebug::Error("ElementData Can not forever playing!!", m_data->_strDesc);
  }
  // With both limits at FLT_MAX, update is left with the end of all tracks as its trigger.
  if (endless) m_data->_fLifeTime = m_Location->_fOutterLifeTime = FLT_MAX;
}

void ElementCombine::Start() {
  // shared_from_this needs an owning shared_ptr, so this work can't be done in the constructor.
  keepAliveDuring([this] {
    m_listElementTrack.reserve(m_data->_listElement.size());
    for (size_t i = 0; i < m_data->_listElement.size() && m_state == State::Playing; ++i) {
      ELEMENTDATA& element = *m_data->_listElement[i];
      if (!element._bEnable) continue;
      if (m_listElementTrack.size() == ELEMENT_GLOBAL_DATA::MAX_TRACK_NUM)
        return LDebug::Error("only the first 12 elements are played of the effect combine ", m_data->_uID);
      // keysOf takes the place in the record's list, which differs from the track's place once an
      // element was skipped.
      std::unique_ptr<ElementTrack> track = ElementTrackFactory::CreateElementTrack(element, m_data->keysOf(i), *this);
      if (!track) continue;
      // The track joins the list before it prepares, so trackOf can already find it during that
      // call.
      ElementTrack& made = *m_listElementTrack.emplace_back(std::move(track));
      made.PrepareNeedInfo();
      m_anyRan |= !made.IsDead();
    }
  });
}

bool ElementCombine::UpdateElementCombine(float fTime, float fDTime) {
  if (m_state < State::Deleted) keepAliveDuring([&] { update(fTime, fDTime); });
  return m_state != State::Playing;
}

void ElementCombine::update(float fTime, float fDTime) {
  for (const auto& track : m_listElementTrack) {
    if (track->IsDead()) continue;
    try {
      track->UpdateElement(fTime, fDTime, m_Location->_fElementUpdateScaleFactor);
    } catch (const std::exception& e) {
      // It fails alone, and once.
      logException("in the effect combine " + m_data->_strDesc, e);
      track->EngineDestroy();
    }
    if (m_state == State::Deleted) return;
  }
  // A slow one may take longer, but one that stands still ends, too.
  m_fElspTime += fDTime * std::clamp(m_Location->_fElementUpdateScaleFactor, 0.1f, 1.f);
  // No tracks count as all ended, so a combine that doesn't repeat then ends at its first update.
  const bool allEnded = std::ranges::all_of(m_listElementTrack, [](const auto& track) { return track->IsDead(); });
  const bool timeIsUp = m_fElspTime >= m_data->_fLifeTime || m_fElspTime >= m_Location->_fOutterLifeTime;
  if (m_state == State::Ended || !(allEnded || timeIsUp)) return;

  if (!IsRepeat()) {
    // Set before the callback, so that later updates still run remaining tracks but don't report
    // the end twice.
    m_state = State::Ended;
    m_Location->_ElementCombineEnd(*m_Location);
  } else if (m_data->_listElement.empty()) {
    m_state = State::Ended;
  } else if (std::exchange(m_anyRan, false)) {
    // One whose displays are all gone rests, and doesn't report its tracks' ends in every frame.
    m_fElspTime = 0;
    for (const auto& track : m_listElementTrack) {
      track->ResetStartState();
      m_anyRan |= !track->IsDead();
    }
  }
}

void ElementCombine::Destroy(bool toTargetState) {
  if (m_state >= State::Deleted) return;
  m_state = State::Deleted;
  m_toTargetState = toTargetState;
  // Within keepAliveDuring the count is above zero, and its outermost call does the destroying
  // afterwards.
  if (m_busy == 0) destroyNow();
}

void ElementCombine::destroyNow() {
  // Must come first: each keepAliveDuring below ends with a check for Deleted and would enter
  // destroyNow again.
  m_state = State::Destroyed;
  for (const auto& track : m_listElementTrack) keepAliveDuring([&] { track->OutterTryDestroy(m_toTargetState); });
  PoolManager::Inst()->Delete(std::exchange(m_Location, nullptr));
}

void ElementCombine::SetVisible(bool visible) {
  if (std::exchange(m_visible, visible) == visible) return;
  for (const auto& track : m_listElementTrack)
    if (!track->IsDead()) track->OnVisibleChange();
}

// --- For its tracks

ElementTrack* ElementCombine::trackOf(int32_t selfIndex) const {
  for (const auto& track : m_listElementTrack)
    if (track->GetSelfIndex() == selfIndex) return track.get();
  LDebug::Warning("element Index is Invalild + ", selfIndex, {}, 2);
  return nullptr;
}

bool ElementCombine::IsEnd(int32_t selfIndex) const {
  const ElementTrack* track = trackOf(selfIndex);
  return !track || track->IsDead();
}

bool ElementCombine::IsBegin(int32_t selfIndex) const {
  ElementTrack* track = trackOf(selfIndex);
  return !track || track->IsCanStart();
}

bool ElementCombine::OnItemElementPlayCom(int32_t selfIndex, eElementType type, eTrackCollideType collide) {
  const OnElementHitTarget& callback = collide == eTrackCollideType::eCollideConfigTime
                                           ? m_Location->_ElementConfigTimeHitTarget
                                           : m_Location->_ElementHitTarget;
  // Without a callback, or once deleted, the hit counts as accepted.
  if (m_state >= State::Deleted || !callback || callback(m_uHandle, *m_Location, selfIndex, type)) return true;
  // A refusal stops the tracks whose parent is this element, except in a combine that is forever
  // alive.
  if (!IsForeverAlive())
    for (const auto& track : m_listElementTrack)
      if (track->GetParentIndex() == selfIndex) track->EngineDestroy();
  return false;
}

}  // namespace client
