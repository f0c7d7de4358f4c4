/*
 * Moves and turns the bound display by straight moves, knock-backs, charges, teleports, spins and
 * shakes. A track that moves along a way sets begin point, end point and direction when it starts
 * and claims the display through takeOver; each frame then advances the begin point and place
 * writes it to the display. The claims in s_movers are shared, so a newer move silences an older
 * one, which still runs its time. A teleport clears these claims but takes none, because it places
 * the display once.
 */
#include "effects/tracks/MotionTracks.h"

#include <cmath>

#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "core/math/MathEx.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/tables/DISPLAYCONFIG.h"
#include "platform/object/transform.h"
#include "scene/SceneSingleton.h"

namespace client {

// Compared with squared distances below, so the gap at which a move counts as arrived is the
// square root of this.
constexpr float kArrived = ELEMENT_GLOBAL_DATA::s_colliderMinDis;

// How far one stays from a display that one goes for.
static float reachOf(const DisplayObjectVx& target, float round) { return round + target.DisplayConfig()._fR / 2; }

// Where somebody stands who has got to it: who rides is beside his mount, not on it.
static Vec3 groundOf(const DisplayObjectVx& target) {
  Vec3 pos = target.motion().GetMapPos();
  if (const DynamicObject* object = target._GetInnerObject(); object && object->HasParent())
    pos.y = target.node()->transform().root().position().y;
  return pos;
}

// Shared by the tracks of all effects, since two of them may move the same display.
static DisplayClaims s_movers;

// What they do to somebody whom a story has borrowed is seen there, and over with it.
static void moveTo(DisplayObjectVx& display, Vec3 pos) {
  DynamicObject* object = display._GetInnerObject();
  // A display that hangs on a parent isn't moved, yet place still returns true, so the track runs
  // on without effect.
  if (!object || object->HasParent()) return;
  // Lead takes position and turn together, so the present turn is passed back unchanged; turnTo
  // does the same with the position.
  if (const auto led = object->LedPose())
    object->Lead({pos, led->turn});
  else
    display.motion().SetPosXYZ(pos.x, pos.y, pos.z);
}

static void turnTo(DisplayObjectVx& display, float yaw) {
  DynamicObject* object = display._GetInnerObject();
  if (const auto led = object ? object->LedPose() : std::nullopt)
    object->Lead({led->position, {0, yaw, 0}});
  else
    display.motion().SetDirection(yaw);
}

// Older claims have to go before the own one is added, or two tracks would write positions in
// turn. Resetting m_left keeps the first step from being compared with an earlier place.
void DisplayMoveTrack::takeOver() {
  s_movers.clear(*m_bound.get());
  s_movers.add(m_bound);
  m_left.reset();
}

// A way that it is on, and a story, don't count: they move it in each frame.
bool DisplayMoveTrack::isTakenAway(const DisplayObjectVx& display) const {
  const DynamicObject* object = display._GetInnerObject();
  constexpr int32_t kOnItsWay = DynamicObject::STATE_MOVING | DynamicObject::STATE_MULPOINTMOVING;
  if (!m_left || !object || object->LedPose() || object->DynamicState() & kOnItsWay) return false;
  // The limit is a squared distance: a shift of more than 0.001 across the ground means that
  // something else has moved the display.
  return GroundDistanceSquared(display.motion().GetMapPos(), *m_left) > 1e-6f;  // its height may have been set right
}

// Losing the claim isn't a failure: the result stays true and the track goes on without writing.
// Within a run the claim isn't taken back, because takeOver is called only at the start.
bool DisplayMoveTrack::place() {
  DisplayObjectVx* display = m_bound.get();  // also while it gets a new model
  if (!display || !m_bEffectedLocation) return false;
  if (isTakenAway(*display)) s_movers.remove(m_bound);
  if (!s_movers.has(m_bound)) return true;
  moveTo(*display, m_vBeginPos);
  // Read back instead of copied from m_vBeginPos, because moveTo may have left a rider where he
  // was, and that must not look like a move by somebody else.
  m_left = display->motion().GetMapPos();
  return true;
}

// The speed changes before the step is taken: at speed 10, acceleration 4 and 0.5 seconds the step
// is already made at 12.
bool DisplayMoveTrack::slide(float acceleration, float dTime) {
  m_curSpeed += acceleration * dTime;
  Advance(m_vBeginPos, m_vEndPos, m_vDir, FrameStep(m_curSpeed, dTime));
  return place();
}

// place needs the claim, so it has to come before the removal. A track that has lost its claim
// therefore doesn't drag the display to its own end point.
void DisplayMoveTrack::OnDestroy(bool toTargetState) {
  m_vBeginPos = m_vEndPos;
  if (toTargetState) place();
  s_movers.remove(m_bound);
}

// --- In a direction

bool MoveElementTrack::TryEffectLocation() {
  const DisplayObjectVx* display = m_bound.ready();
  if (!display) return false;
  m_vBeginPos = display->motion().GetMapPos();
  m_curSpeed = m_data._fStartSpeed;
  m_vDir = normalized(m_data._vMoveDir);
  // Dropped after normalising, so the direction can be shorter than 1, and way and steps shrink
  // alike: (0.6, 0, 0.8) becomes (0.6, 0, 0), and a distance of 10 covers 6.
  if (GlobalConfig::GameType() != 2) m_vDir.z = 0;
  m_vEndPos = m_vBeginPos + m_vDir * m_data.GetMoveDistence();
  takeOver();
  return true;
}

bool MoveElementTrack::UpdateCustom(float fDTime) {
  // Uses the speed from before the frame plus the gain within it: speed 10, acceleration 4 and 0.5
  // seconds give 5 + 0.5 = 5.5 units, and the speed ends at 12. Arrival isn't tested here; the end
  // point serves OnDestroy.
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
  // On the screen it keeps its own z, so that the knock-back stays in the x and y plane.
  m_vEndPos = onScreen() ? Vec3(otherPosition().x, otherPosition().y, m_vBeginPos.z) : m_location._vDestPos;
  m_vDir = normalized(m_vEndPos - m_vBeginPos);
  if (const DisplayObjectVx* other = m_other.ready(); other && m_data._bFaceToSrc) {
    const Vec3 attacker = other->motion().GetMapPos();
    turnTo(*display, onScreen() ? MathEx::CalZRotateDirectionByVector3DXY(attacker, m_vBeginPos) * kRadiansToDegrees
                                : HeadingTo(m_vBeginPos, attacker));
  }
  takeOver();
  return true;
}

bool KnockBackTrack::UpdateCustom(float fDTime) {
  // On the ground height is left out of the test, so a difference in height alone doesn't keep the
  // track running.
  return slide(m_data._fAcceSpeed, fDTime) && (onScreen() ? lengthSquared(m_vEndPos - m_vBeginPos)
                                                          : GroundDistanceSquared(m_vBeginPos, m_vEndPos)) >= kArrived;
}

// --- Charging

bool ChargeElementTrack::TryEffectLocation() {
  const DisplayObjectVx* display = m_bound.ready();
  if (!display) {
    EngineDestroy();
    return false;
  }
  if (s_isInChargeElement.has(*display)) {
    logWarning("目标已经在冲锋过程中，无法重复冲锋同一对象!");
    return false;
  }
  m_vBeginPos = display->motion().GetMapPos();
  m_curSpeed = m_data._fSpeed;
  // Comes before the claims, so a charge without a usable target leaves none behind.
  if (!UpdateDestPos()) return false;
  face();
  s_isInChargeElement.add(m_bound);
  takeOver();
  return true;
}

// Called again in each frame for a target display, so the end point follows it. With a round of 1
// and a _fR of 2 the reach is 1 + 2 / 2 = 2: from 10 away the end point lies 8 along the way, from
// 1.5 away it is the present position.
bool ChargeElementTrack::UpdateDestPos() {
  m_targetPos = m_location._vDestPos;
  float reach = 0;
  if (atDisplay()) {
    const DisplayObjectVx* target = m_other.ready();
    if (!target) return false;
    reach = reachOf(*target, m_data._fightedRound);
    m_targetPos = groundOf(*target) + RotateToWorld(m_data._vOffset, GetDestinationRot());
  }
  const Vec3 way = m_targetPos - m_vBeginPos;
  m_vDir = normalized(way);
  // Who is near enough doesn't step back.
  m_vEndPos = std::sqrt(lengthSquared(way)) > reach ? m_targetPos - m_vDir * reach : m_vBeginPos;
  return true;
}

void ChargeElementTrack::face() const {
  // Two equal points give no heading, so the display keeps the one that it has.
  if (m_data._bAutoRotate && m_vBeginPos != m_targetPos) turnTo(*m_bound.get(), HeadingTo(m_vBeginPos, m_targetPos));
}

bool ChargeElementTrack::UpdateCustom(float fDTime) {
  // It has one try.
  if (!m_bEffectedLocation) return false;
  if (atDisplay() && !UpdateDestPos()) {
    // With the target lost, the end point becomes the present one, or OnDestroy would still jump
    // to where the target was last.
    m_vEndPos = m_vBeginPos;
    return false;
  }
  if (!slide(m_data._fAcceSpeed, fDTime)) return false;
  face();
  // It strikes a display from a little farther: the square of what is left counts against its reach.
  const float reach = atDisplay() ? glm::distance(m_targetPos, m_vEndPos) : 0;
  return GroundDistanceSquared(m_vBeginPos, m_vEndPos) >= std::max(kArrived, reach);
}

void ChargeElementTrack::OnDestroy(bool toTargetState) {
  s_isInChargeElement.remove(m_bound);
  DisplayMoveTrack::OnDestroy(toTargetState);
}

// --- Teleported

bool TeleportElementTrack::TryEffectLocation() {
  DisplayObjectVx* display = m_bound.ready();
  if (!display) return false;
  // The start can be tried again when the target isn't ready, so the display is hidden only once
  // and the first handle is kept.
  if (m_data._bHideVisible && !m_bShow) m_bShow = display->visibility().ShowMeanwhile(false);
  const Vec3 from = display->motion().GetMapPos();
  Vec3 to = m_location._vDestPos + m_data._vOffset;
  if (m_data._eTeleportTarType == eLinkTargetType::eLink2Obj) {
    const DisplayObjectVx* target = m_other.ready();
    if (!target) return false;
    const float reach = reachOf(*target, m_data._fightedRound);
    to = groundOf(*target) + RotateToWorld(m_data._vOffset, GetDestinationRot());
    // Who is already within reach isn't moved; otherwise, from 10 away with a reach of 2, he lands
    // 8 along the way.
    if (reach >= std::sqrt(lengthSquared(to - from))) return false;
    to -= normalized(to - from) * reach;
  }
  // Without this a move still running would pull the display back to its own way in the next
  // frame.
  s_movers.clear(*display);
  moveTo(*display, to);
  if (m_data._bAutoRotate && to != from) turnTo(*display, HeadingTo(from, to));
  return true;
}

void TeleportElementTrack::OnDestroy(bool toTargetState) {
  const std::optional<bool> shown = letGo(m_bShow);
  if (DisplayObjectVx* display = m_bound.get(); display && shown) display->visibility().SetShow(*shown);
}

// --- Spinning

bool ObjectRotateElementTrack::TryEffectLocation() {
  const DisplayObjectVx* display = m_bound.ready();
  if (!display) return false;
  m_startAngle = display->_GetInnerObject()->nodeTurn().y;
  m_hasRunTime = 0;
  return true;
}

bool ObjectRotateElementTrack::turn(float time) const {
  DisplayObjectVx* display = m_bound.get();
  if (!display || !m_bEffectedLocation) return false;
  const float turns = (m_data._fRotateSpeed + m_data._fRotateAcc * time) * time;
  const float yaw = std::fmod(m_startAngle + turns * 360, 360.f);
  DynamicObject& object = *display->_GetInnerObject();
  display->motion().StopRotate();
  object.LedPose() ? turnTo(*display, yaw) : object.SetRot(yaw);  // a rider's start angle is that in the saddle
  return true;
}

void ObjectRotateElementTrack::OnDestroy(bool toTargetState) {
  const bool endless = m_data._fEndTime >= ELEMENT_GLOBAL_DATA::MAX_TIME_VALUE;  // it stops where it has got to
  if (toTargetState && m_data.duration() != 0 && !endless) turn(m_data.duration());
}

// --- Shaken by a hit

bool AttackedShakeElementTrack::TryEffectLocation() {
  DisplayObjectVx* display = m_bound.ready();
  const DisplayObjectVx* other = m_other.ready();
  // A display that is already shaking gives false here, and UpdateCustom keeps this track waiting
  // while both displays exist.
  if (!display || !other || s_dicShaking.has(*display)) return false;
  s_dicShaking.add(m_bound);
  const Vec3 from = display->motion().GetMapPos(), attacker = other->motion().GetMapPos();
  m_vAway = AlongGround(normalized(from - attacker));
  if (m_data._bFaceTo) turnTo(*display, HeadingTo(from, attacker));
  m_fDistance = freeDistance(from);
  // Counted in updates, 60 to a second: 0.5 seconds make 30. If only 1 of 2 units is free, 15
  // remain, so a shortened push also takes less time.
  m_needUpdates = m_data._fShakeTime * 60;
  if (m_data._fShakeDistance != 0) m_needUpdates *= m_fDistance / m_data._fShakeDistance;
  m_updates = m_pushed = 0;
  return true;
}

float AttackedShakeElementTrack::freeDistance(Vec3 start) const {
  // 2D maps find no lines.
  if (m_location._WorldType == eWorldType::eTrueWorld || GlobalConfig::Is2DTerrain()) return m_data._fShakeDistance;
  Vec3 from = start, to = start + m_vAway * m_data._fShakeDistance;
  // The line is searched in map coordinates, so its last point has to be converted back before it
  // is measured against start.
  RenderConfig::Pos2MapWorld(from);
  RenderConfig::Pos2MapWorld(to);
  Vec3 last = to;
  if (SceneSingleton::Inst()->FindLinePath(from.x, from.z, to.x, to.z, last) || GroundDistanceSquared(last, to) == 0)
    return m_data._fShakeDistance;
  RenderConfig::Pos2TrueWorld(last);
  return std::sqrt(GroundDistanceSquared(last, start));
}

bool AttackedShakeElementTrack::UpdateCustom(float fDTime) {
  if (!m_bEffectedLocation) return m_bound.get() && m_other.get();
  DisplayObjectVx* display = m_bound.ready();
  // With no free distance m_needUpdates is 0 and the track ends here, before the division below.
  if (!display || !m_other.ready() || m_updates >= m_needUpdates) return false;
  m_updates += std::max(1.f, fDTime * 30);  // below 30 a second the missing ones count, or it would go too far
  // Chosen so that the push peaks at m_fDistance halfway: for 2 units, 30 updates and 1/60 second
  // a step is about 0.133, and 15 steps make 2. The second half takes it back to 0.
  const float step = m_fDistance * 120 / m_needUpdates * fDTime;
  m_pushed = std::max(0.f, m_updates <= m_needUpdates / 2 ? m_pushed + step : m_pushed - step);
  // m_vAway is a world direction, but a carried display is shifted in the space of its parent.
  const Transform* carrier = display->node()->transform().parent();
  display->motion().SetShake((carrier ? carrier->directionToLocal(m_vAway) : m_vAway) * m_pushed);
  return true;
}

void AttackedShakeElementTrack::OnDestroy(bool toTargetState) {
  // Only the track that held the claim resets the shake; one that ends while waiting leaves the
  // other's alone.
  if (DisplayObjectVx* display = m_bound.get(); s_dicShaking.remove(m_bound) && display) display->motion().SetShake({});
}

}  // namespace client
