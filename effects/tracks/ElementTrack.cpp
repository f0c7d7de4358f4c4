/*
 * Runs the clock of one element and decides when it starts, reports its hit and ends. After
 * PrepareNeedInfo, UpdateElement moves the clock in each frame, asks for the start, reports the
 * hit frame once and hands the step to OnPlayUpdate, which tries TryEffectLocation until it
 * succeeds and drives the type's own update. Whatever ends the track goes through Destroy, which
 * works once until ResetStartState clears m_bDead for another round. The helpers at the end make
 * objects, watch displays and find their place in the draw order.
 */
#include "effects/tracks/ElementTrack.h"

#include <algorithm>
#include <cstdint>
#include <optional>

#include "core/config/GlobalConfig.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/CreationRecords.h"
#include "objects/engine/ObjectWrapper.h"
#include "platform/base/number.h"

namespace client {

// A hit in the last animation frame counts, however it is rounded.
constexpr float kRounding = 0.001f;

// m_location must be set before m_bound and m_other, which take their handles from it.
// _bPosBindSource decides which side is the bound one.
ElementTrack::ElementTrack(const ELEMENTDATA& data, const FrameKeyElementData* vKeys, ElementCombine& elecombine)
    : m_elData(data),
      m_vKeys(vKeys),
      m_combineCtrl(elecombine),
      m_location(elecombine.GetLocation()),
      m_bound(data._bPosBindSource ? m_location._uHandleSrc : m_location._uHandleDest),
      m_other(data._bPosBindSource ? m_location._uHandleDest : m_location._uHandleSrc),
      m_fBeginTime(data._fBeingTime),
      m_fEndTime(data._fEndTime) {
  if (GetParentIndex() == -1) m_fCollidedTime = float(data._nBeAttackTime) * GlobalConfig::s_fAnimFPS;
  // Only the start stops at 0, so a shift back can shorten the element: 0.2 to 1 moved by -0.5
  // becomes 0 to 0.5.
  const auto shift = [this](float by) {
    m_fBeginTime = std::max(0.f, m_fBeginTime + by);
    m_fEndTime += by;
  };
  if (m_location._bUnitizationTime) shift(float(data.UnitizationAddFrame()) * GlobalConfig::s_fAnimFPS);
  if (m_location._fReduceBlankTime != 0) shift(-m_location._fReduceBlankTime);
  // The hit keeps its time, but a shorter element still has it.
  if (m_fCollidedTime <= data._fEndTime + kRounding) m_fCollidedTime = std::min(m_fCollidedTime, m_fEndTime);
}

// The flag reads the other way round: true means the full logic runs; it is false only in limit
// state with s_limitUseDefaultTime on.
void ElementTrack::LimitUnUpdateLogic() {
  m_bLimitUseLogic = !m_location._bIsLimitState || !ELEMENT_GLOBAL_DATA::s_limitUseDefaultTime;
}

// --- Its life

void ElementTrack::PrepareNeedInfo() {
  if (IsDead()) return;
  if (m_location._fReduceBlankTime != 0 && m_fEndTime <= 0) {
    LDebug::Warning("减少空白px关键帧时间异常，轨迹时长:" + toText(m_elData._fEndTime) +
                        " < 减少空px间帧时间:" + toText(m_location._fReduceBlankTime) + " ",
                    m_location._uElementCombineID);
    return EngineDestroy();
  }
  if (m_location._bPreload) m_bPreloaded = PreLoadData();
  OnPrepareStart();
}

bool ElementTrack::IsCanStart() {
  if (m_bStart) return true;
  const bool linked = GetParentIndex() != -1;
  m_bStart = linked ? parentLetsStart() : m_fCurUpdateTime >= m_fBeginTime;
  // In limit state a missile would fly for ever, and its hit never come.
  const bool lasts = linked || m_combineCtrl.IsForeverAlive() || m_combineCtrl.IsRepeat();
  // With a default time of 0.5, a start at 1, a hit at 2 and an end at 5, the end moves to 2: late
  // enough for the hit, but not beyond the configured end.
  if (m_bStart && !m_bLimitUseLogic && (!lasts || m_elData.EndTimeIsInvalid())) {
    const float shown = (linked ? m_fCurUpdateTime : m_fBeginTime) + ELEMENT_GLOBAL_DATA::s_limitDefalutTime;
    m_fEndTime = std::min(std::max(shown, m_fCollidedTime), linked ? m_fEndTime : m_elData._fEndTime);
  }
  return m_bStart;
}

bool ElementTrack::parentLetsStart() {
  // Here the parent only has to have begun, and the configured times stay. The other link waits
  // for the parent's end and counts its times from that moment: at clock 3 a duration of 2 ends at
  // 5.
  if (m_elData._nLinkFlag == eEleDataLinkType::eLinkEnd) {
    // Elements that wait for each other never start.
    if (std::exchange(m_bAskingParent, true)) return false;
    const bool begun = m_combineCtrl.IsBegin(GetParentIndex());
    m_bAskingParent = false;
    return begun;
  }
  if (m_elData._nLinkFlag != eEleDataLinkType::eLinkStart || !m_combineCtrl.IsEnd(GetParentIndex())) return false;
  m_fBeginTime = m_fCurUpdateTime;
  m_fEndTime = m_fCurUpdateTime + m_elData.duration();
  if (m_elData._nBeAttackTime != -1)
    m_fCollidedTime = m_fCurUpdateTime + float(m_elData._nBeAttackTime) * GlobalConfig::s_fAnimFPS;
  return true;
}

void ElementTrack::UpdateElement(float fTime, float fDTime, float UpdateScaleFactor) {
  const float scaled = m_elData._bUpdateScaleEnable ? fDTime * UpdateScaleFactor : fDTime;
  m_fCurUpdateTime += scaled;
  // Asked before IsCanStart, which sets m_bStart, so a track that starts in this frame is played
  // once even if its end has passed too.
  const bool over = IsCanStop();
  if (!over && !IsCanStart()) return;
  // A long frame may pass the hit and the end at once.
  if (m_bConfigTimeCollidedEnable && m_fCollidedTime > 0 &&
      m_fCollidedTime <= (over ? std::min(m_fCurUpdateTime, m_fEndTime) + kRounding : m_fCurUpdateTime) &&
      !std::exchange(m_bConfigTimeCollided, true))
    m_combineCtrl.OnItemElementPlayCom(GetSelfIndex(), m_elData._eType, eTrackCollideType::eCollideConfigTime);
  // m_bDead is looked at in case the hit report has ended the track.
  if (over || (!m_bDead && !OnPlayUpdate(m_fCurUpdateTime, lastsItsTime() ? scaled : fDTime))) EngineDestroy();
}

bool ElementTrack::OnPlayUpdate(float fCurTime, float fDTime) {
  if (!m_bLimitUseLogic) return true;
  if (!m_bEffectedLocation) m_bEffectedLocation = TryEffectLocation();
  if (m_bDead) return false;
  const float step = fCurTime > m_fEndTime      ? fCurTime + fDTime - m_fEndTime
                     : fCurTime == m_fBeginTime ? std::min(fDTime, 0.f)
                                                : fDTime;
  if (m_vKeys) OnUpdateKeyframe(fCurTime, step);
  // While the bound display is still awaited, UpdateCustom is not asked, so its false cannot end
  // the track too early.
  return (!m_bEffectedLocation && m_bound.isAwaited()) || UpdateCustom(step);
}

void ElementTrack::Destroy(bool toTargetState) {
  if (IsDead()) return;
  // Set first, so that calls coming back from the steps below return at once and whileAlive
  // callbacks stay quiet.
  m_bDead = true;
  DestoryListenerHandle();
  OnDestroy(toTargetState);
  m_bEffectedLocation = false;
  if (m_elData.EndTimeIsInvalid())
    m_combineCtrl.OnItemElementPlayCom(GetSelfIndex(), m_elData._eType, eTrackCollideType::eCollideTarObj);
  m_location._ElementItemTrackEnd(GetSelfIndex(), m_location, m_elData._eType);
}

void ElementTrack::ResetStartState() {
  // Only a combine whose own time is up begins again while a track still runs.
  EngineDestroy();
  // m_bDead must be cleared before PrepareNeedInfo, which does nothing for a dead track.
  m_bStart = m_bConfigTimeCollided = m_bPreloaded = m_bDead = false;
  m_fCurUpdateTime = 0;
  PrepareNeedInfo();
}

// --- What it may use

bool ElementTrack::AddDependObjectDestory(const TrackDisplay& which) {
  DisplayObjectVx* display = which.get();
  if (!display) {
    EngineDestroy();
    return false;
  }
  if (std::ranges::none_of(m_listeners, [&](const Listener& one) { return one.display.lock().get() == display; })) {
    m_listeners.push_back({display->weak_from_this(), whileAlive([this](DisplayObjectVx&) { EngineDestroy(); })});
    display->AddDestoryNotify(m_listeners.back().notify);
  }
  return true;
}

void ElementTrack::DestoryListenerHandle() {
  for (const Listener& one : m_listeners)
    if (const auto display = one.display.lock()) display->RemoveDestoryNotify(one.notify);
  m_listeners.clear();
}

ObjectBaseInfo* ElementTrack::objectRecord(int32_t resId, Vec3 pos, float heading) const {
  return _CreateCommonBaseInfo(resId, m_location._WorldType, true, pos, heading);
}

bool ElementTrack::makeObject(TrackObject& object, ObjectBaseInfo* info) {
  if (!info) return false;
  info->m_uROV = m_location._uROVMask;
  info->m_bAutoStart = true;
  if (info->m_nSortingOrder == 0) info->m_nSortingOrder = orderOfDisplays(info->m_vPos);
  if (!object.Create(info, whileAlive([this](EngineObject&, uint32_t, const Value&) { OnObjectCreated(); })))
    return false;
  object.get()->setUpdateScale(GetEffectUpdateScaleFactor());
  object.SetActive(isVisible());
  return true;
}

int32_t ElementTrack::orderOfDisplays(Vec3 pos) const {
  if (!GlobalConfig::Is2DGame()) return 0;
  std::optional<int32_t> order;
  const auto cover = [&](const TrackDisplay& which) {
    if (const DisplayObjectVx* display = which.get())
      order = std::max(order.value_or(INT32_MIN), display->visibility().sortingOrder());
  };
  cover(m_bound);
  if (m_elData.EndTimeIsInvalid()) cover(m_other);
  // Displays at 10 and 14 put a missile at 15, or at 13 when pos.z is above 0; the optional tells
  // no display from an order of 0.
  return order ? *order + (pos.z > 0 ? -1 : 1) : 0;
}

// One flag serves all texts, so after the first error of a track no other is logged here, even
// when the track is used again.
void ElementTrack::logOnce(std::string_view text) {
  if (!std::exchange(m_bLogged, true)) LDebug::Error(text, " " + toText(m_location._uElementCombineID));
}

// The height ignores the X and Z factors: 2 with a factor of 1.5 and an X factor of 2, plus 0.5,
// gives x 6.5 and y 3.5.
Vec3 ElementTrack::locationScale(Vec3 scale) const {
  return scale * m_location._fMultiScale * Vec3(m_location._fMultiScaleX, 1, m_location._fMultiScaleZ) +
         m_location._fAddScale;
}

bool ElementTrack::concernsPlayer() const {
  const uint32_t player = ObjectSingleton::Inst()->picking().GetMVPObject();
  return player == m_location._uHandleSrc || player == m_location._uHandleDest;
}

}  // namespace client
