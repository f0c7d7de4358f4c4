/*
 * Moves an object from a begin point to an end point, or stretches a beam between the two, a frame
 * at a time. The base track takes each end from a display's bone or from a position of the
 * request, and subclasses add offsets in UpdateBeginPos and UpdateEndPos. CreatObject calls both,
 * begin first, and then makes the object. From there FlightTrack::UpdateCustom waits for the
 * object, calls the subclass's Fly and, after arrive, counts down the stay. A launched flight
 * looks up only its end again, as m_vBeginPos may by then be its own position; a beam looks up
 * both.
 */
#include "effects/tracks/FlightTracks.h"

#include <cmath>
#include <glm/gtc/quaternion.hpp>
#include <numbers>

#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "objects/engine/ObjectWrapper.h"
#include "platform/base/random.h"
#include "platform/registry/registry.h"

namespace client {

constexpr float kArrived = ELEMENT_GLOBAL_DATA::s_colliderMinDis, kPi = std::numbers::pi_v<float>;

// --- The two ends

FlightTypeElementTrack::FlightTypeElementTrack(const BIND_DOUBLE_OBJECT_ELEMENTDATA& data,
                                               const FrameKeyElementData* vKeys, ElementCombine& combine)
    : TrackOf(data, vKeys, combine) {
  const End bound{&m_bound, GetSourceRot()}, other{&m_other, GetDestinationRot()}, none;
  // By the type of flight.
  const End ends[][2] = {{none, none},   {none, m_other.handle() ? other : none},
                         {bound, none},  {bound, other},
                         {other, bound}, {bound, bound},
                         {other, other}};
  // _eFlightType is the row as it stands, so the rows must keep the order of its values: 3 goes
  // from the bound display to the other, 4 the opposite way, and 5 has both ends on the bound one.
  m_src = ends[data._eFlightType][0];
  m_dest = ends[data._eFlightType][1];
  LimitUnUpdateLogic();
}

// The bones of an earlier run are forgotten, or findBone could start this one from where they
// were. A source that can't be depended on stops here, before the target is tried; the target's
// own answer changes nothing.
void FlightTypeElementTrack::OnPrepareStart() {
  m_src.last = m_dest.last = std::nullopt;
  const auto depend = [this](const TrackDisplay& display) {
    if (display.handle() == 0 && GlobalConfig::UseDevelop())
      logOnce(&display == m_src.display ? "fly to src object, but location uninput src displayObject handle!!"
                                        : "fly to target object, but location uninput target displayObject handle!!");
    return AddDependObjectDestory(display);
  };
  if (m_src.display && !depend(*m_src.display)) return;
  if (m_dest.display) depend(*m_dest.display);
}

// Remembers the bone at each success, so that a display between two models still has a position.
// The memory counts only while the display exists: once it is gone, or if its bone was never
// found, the answer is false.
bool FlightTypeElementTrack::findBone(End& end, eBoneName bone, Vec3& pos) {
  if (end.display->bonePosition(bone, pos))
    end.last = pos;
  else if (end.last && end.display->get())  // it gets another model
    pos = *end.last;
  else
    return false;
  return true;
}

bool FlightTypeElementTrack::UpdateBeginPos() {
  if (m_src.display) return findBone(m_src, m_data._object1Bone, m_vBeginPos);
  m_vBeginPos = boundPosition();
  return true;
}

bool FlightTypeElementTrack::UpdateEndPos() {
  if (m_dest.display) return findBone(m_dest, m_data._targetBone, m_vEndPos);
  m_vEndPos = otherPosition();
  return true;
}

// The begin must come first, since LinerFlightElementTrack::UpdateEndPos measures from
// m_vBeginPos. In the limit state no object is made, yet the answer is true and the track goes on
// without one.
bool FlightTypeElementTrack::CreatObject(float heading) {
  Vec3 noOffset;
  return UpdateBeginPos() && UpdateEndPos() &&
         (m_location._bIsLimitState || TryCreatEffect(m_vBeginPos, noOffset, heading));
}

// --- Beams

void BeamTrack::stretch(LinkStrips* beam, std::string_view whenMissing) {
  if (!beam) {
    logOnce(whenMissing);
    return EngineDestroy();
  }
  m_linkBehaviour = beam;
  beam->setEnabled(false);
  beam->setEnabled(true);
  // Sets both ends now, so that the beam needn't wait for the next frame to span them.
  UpdateCustom(0);
}

bool BeamTrack::UpdateCustom(float fDTime) {
  // Until the object has come there is nothing to stretch, and true keeps the track alive. After
  // that, an end that can't be found ends it.
  if (!m_linkBehaviour) return true;
  if (!UpdateBeginPos() || !UpdateEndPos()) return false;
  m_linkBehaviour->srcPos = m_vBeginPos;
  m_linkBehaviour->destPos = m_vEndPos;
  return true;
}

void BeamTrack::OnDestroy(bool toTargetState) {
  m_linkBehaviour = nullptr;
  ResourceTrack::OnDestroy(toTargetState);
}

void LinkElementTrack::OnObjectCreated() {
  if (const SceneObject* node = m_Obj.node())
    stretch(node->getInChildren<LinkTargetBehaviour>(true),
            "resource can not find LinkTargetBehaviour or ChainBehaviour!");
}

void LightingBlotElementTrack::OnObjectCreated() {
  if (const SceneObject* node = m_Obj.node())
    stretch(node->getInChildren<LightingBoltBehaviour>(true), "resource can not find LightingBoltBehaviour!");
}

// --- What all flights share

void FlightTrack::OnPrepareStart() {
  // A stay left over from an earlier run would make UpdateCustom count down instead of fly.
  m_delayDestoryTime.reset();
  FlightTypeElementTrack::OnPrepareStart();
}

bool FlightTrack::UpdateCustom(float fDTime) {
  // Once arrived it doesn't fly again. With 0.05 left, a frame of 0.03 leaves 0.02 and it stays;
  // the next one leaves -0.01 and ends it.
  if (m_delayDestoryTime) return (*m_delayDestoryTime -= fDTime) > 0;
  // One whose resource is damaged flies unseen: its hit still comes.
  const ObjectWrapper* object = m_Obj.get();
  if (!m_bEffectedLocation || (object && !object->IsInited() && !object->IsLoadFailed())) return true;
  return Fly(fDTime);
}

// Moves m_vBeginPos itself, so the next step goes on from there. The answer is squared, and so
// must be any limit it is compared with.
float FlightTrack::stepStraight(float speed, float dTime) {
  Advance(m_vBeginPos, m_vEndPos, normalized(m_vEndPos - m_vBeginPos), FrameStep(speed, dTime));
  m_Obj.SetPos(m_vBeginPos);
  return lengthSquared(m_vEndPos - m_vBeginPos);
}

// Meant as the return value of Fly: without a delay the track ends in this very frame, otherwise
// UpdateCustom counts the stay down from the next one.
bool FlightTrack::arrive() {
  m_delayDestoryTime = m_data._delayDestory;
  return m_data._delayDestory > 0;
}

// Only the first rotation key counts. Wrapping it between heading and its conjugate turns the
// key's axes to the way of this flight; outside game type 2 the heading is the identity and the
// key works on the world's axes. Following must stop, because a later lookup would turn the end
// once more, about a start that has moved.
void FlightTrack::UpdateKeyFrameRot() {
  if (!m_vKeys || m_vKeys->rotationFrame._keyFrames.empty()) return;
  const Quat key = quatFromEuler(m_vKeys->rotationFrame._keyFrames.front()._value);
  // It counts for a flight along z, so that one up goes up wherever it leads.
  const Quat heading =
      GlobalConfig::GameType() == 2 ? quatFromEuler({0, HeadingTo(m_vBeginPos, m_vEndPos), 0}) : Quat(1, 0, 0, 0);
  m_vEndPos = m_vBeginPos + heading * key * glm::conjugate(heading) * (m_vEndPos - m_vBeginPos);
  m_followDestObject = false;
}

// --- Straight

// Only 3D games fly in depth.
static Vec3 inGamePlane(Vec3 v) { return {v.x, v.y, GlobalConfig::GameType() == 2 ? v.z : 0}; }

bool LinerFlightElementTrack::launch(float heading) {
  // Both flags are set before CreatObject, whose UpdateEndPos already reads the first.
  m_toClientDestination = !m_data._bFollowDst;
  if (m_toClientDestination) m_followDestObject = false;
  if (!CreatObject(heading)) return false;
  if (m_data._bAutoRotate) m_Obj.turnTo(m_data._bPosBindSource ? m_vEndPos : m_vBeginPos);
  m_curSpeed = m_data._fSpeed;
  return true;
}

bool LinerFlightElementTrack::UpdateBeginPos() {
  if (!FlightTrack::UpdateBeginPos()) return false;
  m_vBeginPos = inGamePlane(m_vBeginPos + RotateToWorld(m_data._pos, m_src.rotateY));
  return true;
}

// The end is either the target with its offset or a point a million units along a direction, which
// at 20 units a second is 50,000 seconds away, so such a flight doesn't count on arriving. A
// custom direction needs no target at all. Without following, a target 3 units along x only gives
// the direction: the end lies far beyond it, and no rotation key is applied.
bool LinerFlightElementTrack::UpdateEndPos() {
  constexpr float kNeverReached = 1e6f;
  if (m_location._UseCustomFlightDir)
    m_vEndPos = m_vBeginPos + inGamePlane(normalized(m_location._FlightDir)) * kNeverReached;
  else if (FlightTrack::UpdateEndPos())
    m_vEndPos = inGamePlane(m_vEndPos + RotateToWorld(m_data._vOffsetTarget, m_dest.rotateY));
  else
    return false;

  if (m_toClientDestination)
    m_vEndPos = m_vBeginPos + normalized(m_vEndPos - m_vBeginPos) * kNeverReached;
  else
    UpdateKeyFrameRot();
  // The rotation key may have turned the end out of the plane, so it is flattened once more.
  m_vEndPos = inGamePlane(m_vEndPos);
  return true;
}

// A followed end is looked up first, so that the step and the facing both use where the target is
// now. Speed grows before the step: 10 with an acceleration of 5 moves at 10.5 in a frame of 0.1.
// Close enough counts as arrived, and the object is then set exactly on the end.
bool LinerFlightElementTrack::Fly(float dTime) {
  if (m_followDestObject && !UpdateEndPos()) return false;
  m_curSpeed += m_data._fAccSpeed * dTime;
  const float left = stepStraight(m_curSpeed, dTime);
  if (m_data._bAutoRotate) m_Obj.turnTo(m_vEndPos);
  if (left > kArrived) return true;
  m_Obj.SetPos(m_vEndPos);
  return arrive();
}

bool LinerFlightVarySpeedElementTrack::TryEffectLocation() {
  if (!launch(0)) return false;
  // After launch, which has just set the speed to the record's fixed one.
  m_speeds = KeyCurve(m_vKeys);
  if (m_speeds.changes()) m_curSpeed = m_speeds.first().x;
  return true;
}

void LinerFlightVarySpeedElementTrack::OnUpdateKeyframe(float fCurTime, float fDTime) {
  // Replaces the speed, so what Fly has added by acceleration since the last key update is
  // dropped.
  if (m_speeds.changes()) m_curSpeed = m_speeds.advanceTo(fCurTime).x;
}

// --- Curved

bool CurvedFlightTrack::TryEffectLocation() {
  // Goes without launch, so the record's _bFollowDst isn't asked and the target is followed unless
  // a rotation key stops it. Both ends must be known before InitTrackData, which works out the
  // duration from their distance.
  if (!UpdateBeginPos() || !UpdateEndPos()) return false;
  if (!InitTrackData()) {
    logOnce("曲线飞行轨迹，加速度为0且初始速度为0，无效飞行轨迹");
    return false;
  }
  m_hasRunTime = 0;
  // The curve is laid to this point for good; later moves of the target go into m_aside instead.
  m_firstEnd = m_vEndPos;
  ObjectBaseInfo* info = objectRecord(GetResID(), m_vBeginPos, GetSourceRot());
  if (info) info->m_vScale = locationScale(innerScale() ? m_bound.scale() : Vec3(1));
  return makeObject(m_Obj, info);
}

bool CurvedFlightTrack::Fly(float dTime) {
  if (m_followDestObject && !UpdateEndPos()) return false;
  m_hasRunTime += dTime;
  // The target's move is blended in with time: if it has gone 4 units and half the time is over,
  // the flight is 2 units aside. A needed time of 0 takes the whole move without dividing.
  m_aside = (m_vEndPos - m_firstEnd) * (m_hasRunTime < m_needTime ? m_hasRunTime / m_needTime : 1);
  return FlyCurve(dTime);
}

bool SplineFlightElementTrack::InitTrackData() {
  // The time solves d = vt + at²/2. With v 10, a 5 and d 30 the root is 20, and (20 - 10) / 5
  // gives 2 seconds. With a -5 and d 20 the value under the root would be negative; taken as 0, it
  // gives 2 seconds, the moment when the speed reaches 0.
  const float d = std::sqrt(GroundDistanceSquared(m_vBeginPos, m_vEndPos)), v = m_data._fSpeed, a = m_data._fAccSpeed;
  if (a == 0 && v == 0) return false;
  // One that would stop short of its target ends where it stops.
  m_needTime = a == 0 ? d / v : (std::sqrt(std::max(0.f, v * v + 2 * a * d)) - v) / a;
  m_curSpeed = v;
  const Vec3 direction = normalized(m_vEndPos - m_vBeginPos);
  // The wave swings along the up axis, turned about the flight direction by _fRotate. When both
  // ends coincide there is no direction to turn about, and up is used as it is.
  m_waveAxis = direction == Vec3(0) ? Vec3(0, 1, 0) : quatFromAxis(m_data._fRotate, direction) * Vec3(0, 1, 0);
  RenderConfig::Pos2MapWorld(m_waveAxis);
  return true;
}

// m_vBeginPos runs along the plain line, while the wave and m_aside go only into pos; otherwise
// they would add up from frame to frame.
bool SplineFlightElementTrack::FlyCurve(float dTime) {
  m_curSpeed += m_data._fAccSpeed * dTime;
  const Vec3 before = m_vBeginPos;
  Advance(m_vBeginPos, m_firstEnd, normalized(m_firstEnd - m_vBeginPos), m_curSpeed * dTime);
  // Only the part of the step along the ground is kept, to match the ground distance that
  // m_needTime was worked out from.
  m_vBeginPos = before + AlongGround(m_vBeginPos - before);

  Vec3 pos = m_vBeginPos + m_aside;
  if (m_hasRunTime <= m_needTime) {
    // _fCricle counts half waves and _fCenterPos shifts them: with 1 and 1 the peak comes halfway,
    // with 1 and 2 at about 0.71 of the time. The result isn't finite when 0 is divided by 0 or
    // raised to a negative power, and the wave is then left out.
    const float wave = std::sin(kPi * float(m_data._fCricle) * std::pow(m_hasRunTime / m_needTime, m_data._fCenterPos));
    if (std::isfinite(wave)) pos += m_waveAxis * (m_data._fAnmplitude * wave);
  }
  // Turned before it is moved, so that it faces along the step it is about to take.
  if (m_data._bAutoRotate) m_Obj.lookAt(pos);
  m_Obj.SetPos(pos);
  return (lengthSquared(m_firstEnd - m_vBeginPos) > kArrived && m_hasRunTime < m_needTime) || arrive();
}

// The upward start speed is chosen so that the acceleration has used it up by the end. A level way
// of 20 at speed 10 takes 2 seconds; with an acceleration of -10 it starts upwards at 10, and 10 *
// 2 - 10 * 4 / 2 is 0, level with the target again. A speed of 0 would divide by zero and is
// refused.
bool Spline3DFlightElementTrack::InitTrackData() {
  if (m_data._fSpeed == 0) return false;
  const Vec3 way = m_vEndPos - m_vBeginPos;
  m_needTime = std::sqrt(lengthSquared(way)) / m_data._fSpeed;
  m_startSpeed = normalized(way) * m_data._fSpeed - Vec3(0, 0.5f * m_data._fAccSpeed * m_needTime, 0);
  m_nextPos = m_vBeginPos;
  return true;
}

bool Spline3DFlightElementTrack::FlyCurve(float dTime) {
  // The steps only approximate the curve, so the last one goes straight to the end, which already
  // contains the target's move.
  if (m_hasRunTime >= m_needTime) {
    m_Obj.SetPos(m_vEndPos);
    return arrive();
  }
  // It is a step behind, and so knows where to look.
  m_Obj.SetPos(m_nextPos + m_aside);
  m_nextPos += (m_startSpeed + Vec3(0, m_data._fAccSpeed * m_hasRunTime, 0)) * dTime;
  if (m_data._bAutoRotate) m_Obj.lookAt(m_nextPos + m_aside);
  return true;
}

// --- Straight in 3D, to one target or through many

bool Liner3DFlightElementTrack::launch(bool useDefaultRotation) {
  // Each launch draws a new offset for the end, also when an earlier attempt failed.
  m_offsetDest.reset();
  if (!CreatObject(GetSourceRot())) return false;
  if (ObjectWrapper* object = m_Obj.get(); object && useDefaultRotation)
    object->SetEuler(m_data._vDefalutRotate.x, m_data._vDefalutRotate.y, m_data._vDefalutRotate.z);
  m_curSpeed = m_data._fSpeed;
  return true;
}

bool Liner3DFlightElementTrack::UpdateBeginPos() {
  if (!FlightTrack::UpdateBeginPos()) return false;
  // Drawn at each lookup, which does no harm to the flight as the begin is looked up only for a
  // launch.
  const Vec3 chance = m_data._bRandomSrc ? RandomBetween(m_data._vOffsetRandSrc1, m_data._vOffsetRandSrc2) : Vec3();
  m_vBeginPos += RotateToWorld(m_data._vOffsetSrc + chance, m_src.rotateY);
  return true;
}

bool Liner3DFlightElementTrack::findEnd(Vec3 further) {
  if (!FlightTrack::UpdateEndPos()) return false;
  // Kept after the first draw, or a followed end would jump about in each frame. It is turned by
  // the heading of the source, not of the target.
  if (!m_offsetDest) {
    const Vec3 chance =
        m_data._bRandomDest ? RandomBetween(m_data._vOffsetRandDest1, m_data._vOffsetRandDest2) : Vec3();
    m_offsetDest = RotateToWorld(m_data._vOffsetDest + chance + further, m_src.rotateY);
  }
  m_vEndPos += *m_offsetDest;
  return true;
}

bool Liner3DFlightElementTrack::UpdateEndPos() {
  if (!findEnd(m_location._vLine3DTargetPosOffet)) return false;
  UpdateKeyFrameRot();
  return true;
}

void Liner3DFlightElementTrack::aim() const {
  if (m_data._bAutoRotate) m_Obj.lookAt(m_vEndPos);
}

bool Liner3DFlightElementTrack::Fly(float dTime) {
  if (m_followDestObject && !UpdateEndPos()) return false;
  m_curSpeed += m_data._fAccSpeed;  // in each frame, however long
  const float left = stepStraight(m_curSpeed, dTime);
  aim();
  // nextTarget is asked only on arrival, because it already switches the aim; the flight then goes
  // on without being set on the end it has reached.
  if (left > kArrived || nextTarget()) return true;
  m_Obj.SetPos(m_vEndPos);
  return arrive();
}

void ThroughFlightElementTrack::OnPrepareStart() {
  m_dest.display = nullptr;  // it outlives its targets
  Liner3DFlightElementTrack::OnPrepareStart();
}

bool ThroughFlightElementTrack::TryEffectLocation() {
  if (m_location._uOthers.empty()) {
    logOnce("元素-传入飞行穿透目px标对象，数量为零，无法播放元px素!");
    return false;
  }
  // The list is complete before aimAt points m_dest.display into it, and isn't filled again, since
  // growing would move the elements away from under that pointer.
  if (m_destObjects.empty())
    for (const uint32_t handle : m_location._uOthers) m_destObjects.emplace_back(handle);
  aimAt(0);
  return launch(m_data._bUseDefalutRotate && !m_data._bAutoRotate);
}

// Skips targets that are gone: with the first two of three missing it aims at the third. The last
// one isn't skipped, so if it is gone too, findEnd fails and the flight ends. A target without a
// handle stops the search, and the request's position is used.
bool ThroughFlightElementTrack::UpdateEndPos() {
  while (m_dest.display && !m_dest.display->get() && nextTarget()) {
  }
  return findEnd({});
}

bool ThroughFlightElementTrack::nextTarget() {
  if (m_curThroughIndex + 1 == m_destObjects.size()) return false;
  aimAt(m_curThroughIndex + 1);
  return true;
}

void ThroughFlightElementTrack::aimAt(size_t index) {
  m_curThroughIndex = index;
  m_dest.display = m_destObjects[index].handle() ? &m_destObjects[index] : nullptr;
  // Otherwise a new target whose bone isn't there yet would be given the old target's position.
  m_dest.last.reset();
}

// --- With a circle

static float randomSign() { return randomFloat() >= 0.5f ? 1 : -1; }

// Two orders of flight: circle and then go straight to the target, or go to a point beside the
// target, circle there and then close in. The start height must be drawn before CreatObject, whose
// UpdateBeginPos adds it.
bool SpecialFlightElementTrack::TryEffectLocation() {
  m_startHeight = circlesFirst() ? randomFloat(m_data._vRandomStartMin.y, m_data._vRandomStartMax.y) : 0;
  m_linerOffset.reset();
  if (!CreatObject(GetSourceRot())) return false;
  if (m_data._bAutoRotate) m_Obj.turnTo(m_vEndPos);
  m_hasRunTime = 0;
  m_curSpeed = m_data._fLinerSpeed;
  m_sinRadius = m_data._fSinRadius;
  if (circlesFirst()) {
    // Only x and z of this centre matter, as SinFly leaves the height alone.
    m_sinCenterPos = m_vBeginPos + RandomBetween(RotateToWorld(m_data._vRandomStartMin, m_src.rotateY),
                                                 RotateToWorld(m_data._vRandomStartMax, m_src.rotateY));
    m_sinAngle = randomFloat(0, 2 * kPi);
    m_sinCurSpeed = m_data._fSinSpeed * randomSign();
    SinFly(0);
  } else {
    // Between half and all of the radius to either side, so 2 to 4 units for a radius of 4; the
    // side also decides which way it circles. The offset is set last, so the launch above still
    // faces the target itself.
    const float side = randomFloat(0.5f, 1) * m_sinRadius * randomSign();
    m_sinCurSpeed = side > 0 ? -m_data._fSinSpeed : m_data._fSinSpeed;
    m_linerOffset = RotateToWorld({side, 0, 0}, m_src.rotateY);
  }
  return true;
}

bool SpecialFlightElementTrack::UpdateBeginPos() {
  if (!FlightTrack::UpdateBeginPos()) return false;
  m_vBeginPos.y += m_startHeight;
  return true;
}

bool SpecialFlightElementTrack::UpdateEndPos() {
  if (!FlightTrack::UpdateEndPos()) return false;
  m_vEndPos += m_linerOffset.value_or(Vec3());
  UpdateKeyFrameRot();
  return true;
}

// The angle counts from +z towards +x. Acceleration enlarges the speed in whichever direction it
// turns: -3 with 1 for a second becomes -4.
void SpecialFlightElementTrack::SinFly(float dTime) {
  m_sinAngle += m_sinCurSpeed * dTime;
  m_sinCurSpeed += (m_sinCurSpeed < 0 ? -1 : 1) * m_data._fSinAccSpeed * dTime;
  m_sinRadius += m_data._fSinAccRadius * dTime;
  m_vBeginPos.x = m_sinCenterPos.x + std::sin(m_sinAngle) * m_sinRadius;
  m_vBeginPos.z = m_sinCenterPos.z + std::cos(m_sinAngle) * m_sinRadius;
  m_Obj.SetPos(m_vBeginPos);
  if (m_data._bAutoRotate) m_Obj.turnTo(m_vEndPos);
}

bool SpecialFlightElementTrack::LinerFly(float dTime) {
  m_curSpeed += m_data._fLinerAccSpeed * dTime;
  const float left = stepStraight(m_curSpeed, dTime);
  if (m_data._bAutoRotate) m_Obj.turnTo(m_vEndPos);
  // A squared distance, so it is there within about 0.42 units.
  return left <= 0.18f;
}

bool SpecialFlightElementTrack::Fly(float dTime) {
  if (m_linerOffset) {
    // On the way to the circle a target that can't be found only makes it wait; on the last
    // stretch, below, it ends the track.
    if (!UpdateEndPos() || !LinerFly(dTime)) return true;
    // The circle begins where it has arrived, and lies towards the target.
    const Vec3 arrival = m_vEndPos;
    m_linerOffset.reset();
    UpdateEndPos();
    const Vec3 direction = normalized(m_vEndPos - arrival);
    m_sinCenterPos = arrival + m_sinRadius * direction;
    // Chosen so that the first point of the circle is the arrival itself. With the target straight
    // along +z the angle is pi, which lies one radius back from the centre, just where it is.
    m_sinAngle = direction.x > 0 ? -arcCosine(-direction.z) : arcCosine(-direction.z);
    return true;
  }
  const float before = std::exchange(m_hasRunTime, m_hasRunTime + dTime);
  // One kind compares the time with this frame, the other without it: for a _fSinTime of 0 the
  // first goes straight on, while the second still circles for one frame.
  if ((circlesFirst() ? m_hasRunTime : before) <= m_data._fSinTime) {
    SinFly(dTime);
    return true;
  }
  return UpdateEndPos() && (!LinerFly(dTime) || arrive());
}

}  // namespace client
