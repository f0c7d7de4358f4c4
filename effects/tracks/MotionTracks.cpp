#include "effects/tracks/MotionTracks.h"

#include <cmath>

#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "core/math/MathEx.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/tables/DISPLAYCONFIG.h"
#include "scene/SceneSingleton.h"

namespace client {

constexpr float kArrived = ELEMENT_GLOBAL_DATA::s_colliderMinDis;

// How far one stays from a display that one goes for.
static float reachOf(const DisplayObjectVx& target, float round) { return round + target.DisplayConfig()._fR / 2; }

static void moveTo(DisplayObjectVx& display, Vec3 pos) {
  const DynamicObject* object = display._GetInnerObject();
  if (object && !object->HasParent()) display.motion().SetPosXYZ(pos.x, pos.y, pos.z);
}

bool DisplayMoveTrack::place() const {
  DisplayObjectVx* display = m_bound.get();  // also while it gets a new model
  if (!display || !m_bEffectedLocation) return false;
  moveTo(*display, m_vBeginPos);
  return true;
}

bool DisplayMoveTrack::slide(float acceleration, float dTime) {
  m_curSpeed += acceleration * dTime;
  Advance(m_vBeginPos, m_vEndPos, m_vDir, FrameStep(m_curSpeed, dTime));
  return place();
}

void DisplayMoveTrack::OnDestroy(bool toTargetState) {
  m_vBeginPos = m_vEndPos;
  if (toTargetState) place();
}

// --- In a direction

bool MoveElementTrack::TryEffectLocation() {
  const DisplayObjectVx* display = m_bound.ready();
  if (!display) return false;
  m_vBeginPos = display->motion().GetMapPos();
  m_curSpeed = m_data._fStartSpeed;
  m_vDir = normalized(m_data._vMoveDir);
  if (GlobalConfig::GameType() != 2) m_vDir.z = 0;
  m_vEndPos = m_vBeginPos + m_vDir * m_data.GetMoveDistence();
  return true;
}

bool MoveElementTrack::UpdateCustom(float fDTime) {
  m_vBeginPos += m_vDir * (m_curSpeed * fDTime + 0.5f * m_data._fAcceSpeed * fDTime * fDTime);
  m_curSpeed += m_data._fAcceSpeed * fDTime;
  return place();
}

// --- Knocked back

bool KnockBackTrack::TryEffectLocation() {
  DisplayObjectVx* display = m_bound.ready();
  if (!display) return false;
  m_curSpeed = m_data._fSpeed;
  m_vBeginPos = display->motion().GetMapPos();
  m_vEndPos = onScreen() ? Vec3(otherPosition().x, otherPosition().y, m_vBeginPos.z) : m_location._vDestPos;
  m_vDir = normalized(m_vEndPos - m_vBeginPos);
  if (const DisplayObjectVx* other = m_other.ready(); other && m_data._bFaceToSrc) {
    const Vec3 attacker = other->motion().GetMapPos();
    display->motion().SetDirection(onScreen() ? MathEx::CalZRotateDirectionByVector3DXY(attacker, m_vBeginPos) *
                                                    kRadiansToDegrees
                                              : HeadingTo(m_vBeginPos, attacker));
  }
  return true;
}

bool KnockBackTrack::UpdateCustom(float fDTime) {
  return slide(m_data._fAcceSpeed, fDTime) && (onScreen() ? lengthSquared(m_vEndPos - m_vBeginPos)
                                                          : GroundDistanceSquared(m_vBeginPos, m_vEndPos)) >= kArrived;
}

// --- Charging

bool ChargeElementTrack::TryEffectLocation() {
  const DisplayObjectVx* display = m_bound.ready();
  if (!display) return false;
  if (s_isInChargeElement.has(*display)) {
    logWarning("目标已经在冲锋过程中，无法重复冲锋同一对象!");
    return false;
  }
  m_vBeginPos = display->motion().GetMapPos();
  m_curSpeed = m_data._fSpeed;
  if (!UpdateDestPos() || (m_data._bAutoRotate && m_vBeginPos == m_vEndPos)) return false;
  face();
  s_isInChargeElement.add(m_bound);
  return true;
}

bool ChargeElementTrack::UpdateDestPos() {
  m_targetPos = m_location._vDestPos;
  if (atDisplay()) {
    const DisplayObjectVx* target = m_other.ready();
    if (!target) return false;
    m_fightedDis = reachOf(*target, m_data._fightedRound);
    m_targetPos = target->motion().GetMapPos() + RotateToWorld(m_data._vOffset, GetDestinationRot());
  }
  m_vDir = normalized(m_targetPos - m_vBeginPos);
  m_vEndPos = m_targetPos - m_vDir * m_fightedDis;
  return true;
}

void ChargeElementTrack::face() const {
  if (m_data._bAutoRotate && m_vBeginPos != m_vEndPos)
    m_bound.get()->motion().SetDirection(HeadingTo(m_vBeginPos, m_vEndPos));
}

bool ChargeElementTrack::UpdateCustom(float fDTime) {
  // It has one try.
  if (!m_bEffectedLocation) return false;
  if (atDisplay()) {
    if (!UpdateDestPos()) {
      m_vEndPos = m_vBeginPos;
      return false;
    }
    if (std::sqrt(lengthSquared(m_targetPos - m_vBeginPos)) <= m_fightedDis) return false;
  }
  if (!slide(m_data._fAcceSpeed, fDTime)) return false;
  face();
  return GroundDistanceSquared(m_vBeginPos, m_vEndPos) >= (atDisplay() ? m_fightedDis : kArrived);
}

void ChargeElementTrack::OnDestroy(bool toTargetState) {
  s_isInChargeElement.remove(m_bound);
  DisplayMoveTrack::OnDestroy(toTargetState);
}

// --- Teleported

bool TeleportElementTrack::TryEffectLocation() {
  DisplayObjectVx* display = m_bound.ready();
  if (!display) return false;
  if (m_data._bHideVisible && !m_bShow) {
    m_bShow = shownBefore.share(m_bound, [&] { return display->visibility().IsShow(); });
    display->visibility().SetShow(false);
  }
  const Vec3 from = display->motion().GetMapPos();
  Vec3 to = m_location._vDestPos + m_data._vOffset;
  if (m_data._eTeleportTarType == eLinkTargetType::eLink2Obj) {
    const DisplayObjectVx* target = m_other.ready();
    if (!target) return false;
    const float reach = reachOf(*target, m_data._fightedRound);
    to = target->motion().GetMapPos() + RotateToWorld(m_data._vOffset, GetDestinationRot());
    if (reach >= std::sqrt(lengthSquared(to - from))) return false;
    to -= normalized(to - from) * reach;
  }
  moveTo(*display, to);
  if (m_data._bAutoRotate && to != from) display->motion().SetDirection(HeadingTo(from, to));
  return true;
}

void TeleportElementTrack::OnDestroy(bool toTargetState) {
  const std::optional<bool> shown = DisplayNotes<bool>::letGo(m_bShow);
  if (DisplayObjectVx* display = m_bound.get(); display && shown) display->visibility().SetShow(*shown);
}

// --- Spinning

bool ObjectRotateElementTrack::TryEffectLocation() {
  const DisplayObjectVx* display = m_bound.ready();
  if (!display) return false;
  m_startAngle = display->_GetInnerObject()->GetRotate();
  m_hasRunTime = 0;
  return true;
}

bool ObjectRotateElementTrack::turn(float time) const {
  DisplayObjectVx* display = m_bound.ready();
  if (!display || !m_bEffectedLocation) return false;
  const float turns = (m_data._fRotateSpeed + m_data._fRotateAcc * time) * time;
  display->motion().SetDirection(std::fmod(m_startAngle + turns * 360, 360.f));
  return true;
}

void ObjectRotateElementTrack::OnDestroy(bool toTargetState) {
  if (toTargetState && m_data.duration() != 0) turn(m_data.duration());
}

// --- Shaken by a hit

bool AttackedShakeElementTrack::TryEffectLocation() {
  DisplayObjectVx* display = m_bound.ready();
  const DisplayObjectVx* other = m_other.ready();
  if (!display || !other || s_dicShaking.has(*display)) return false;
  s_dicShaking.add(m_bound);
  m_vPos = m_vShakePos = display->motion().GetPos();
  m_vAway = normalized(display->motion().GetMapPos() - other->motion().GetMapPos());
  if (m_data._bFaceTo)
    display->motion().SetDirection(HeadingTo(display->motion().GetMapPos(), other->motion().GetMapPos()));
  m_fDistance = freeDistance();
  m_frames = m_data._fShakeTime * 60;
  if (m_data._fShakeDistance != 0) m_frames *= m_fDistance / m_data._fShakeDistance;
  m_framesDone = 0;
  return true;
}

float AttackedShakeElementTrack::freeDistance() const {
  if (m_location._WorldType == eWorldType::eTrueWorld) return m_data._fShakeDistance;
  Vec3 from = m_vPos, to = m_vPos + m_vAway * m_data._fShakeDistance;
  RenderConfig::Pos2MapWorld(from);
  RenderConfig::Pos2MapWorld(to);
  Vec3 last = to;
  if (SceneSingleton::Inst()->FindLinePath(from.x, from.z, to.x, to.z, last) || GroundDistanceSquared(last, to) == 0)
    return m_data._fShakeDistance;
  RenderConfig::Pos2TrueWorld(last);
  return std::sqrt(GroundDistanceSquared(last, m_vPos));
}

bool AttackedShakeElementTrack::UpdateCustom(float fDTime) {
  if (!m_bEffectedLocation) return m_bound.get() && m_other.get();
  DisplayObjectVx* display = m_bound.ready();
  if (!display || !m_other.ready() || m_framesDone >= m_frames) return false;
  const Vec3 step = m_vAway * (m_fDistance * 120 / m_frames * fDTime);
  m_vShakePos += ++m_framesDone <= m_frames / 2 ? step : -step;
  display->SetPos(m_vShakePos.x, m_vShakePos.z);
  return true;
}

void AttackedShakeElementTrack::OnDestroy(bool toTargetState) {
  if (DisplayObjectVx* display = m_bound.ready(); s_dicShaking.remove(m_bound) && display)
    display->SetPos(m_vPos.x, m_vPos.z);
}

}  // namespace client
