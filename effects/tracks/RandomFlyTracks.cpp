/*
 * Creates copies of a resource around a start point and lets each wander until its time is over.
 * TryEffectLocation spreads the start angles evenly and gives each copy its own RandomFlyWay;
 * UpdateCustom advances the ways and carries their plane positions over to the objects, as x and y
 * on the screen or x and z on the ground. The track ends when no copy is left.
 */
#include "effects/tracks/RandomFlyTracks.h"

#include <cmath>
#include <numbers>

#include "core/math/MathEx.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/ObjectWrapper.h"

namespace client {

RandomFlyWay::RandomFlyWay(Vec2 start, float startAngle, float maxTime, float speed, float maxRound)
    : m_startPos(start),
      m_curPos(start),
      m_maxTime(maxTime),
      m_speed(speed),
      m_maxRoundRange(maxRound),
      m_startTime(2 / speed),
      m_dirAngle(startAngle * kDegreesToRadians) {}

// After the first stretch the rest is cut into fifths: with 5.5 seconds in all and 0.5 straight,
// it decides once a second.
bool RandomFlyWay::Update(float dTime) {
  constexpr float pi = std::numbers::pi_v<float>;
  m_runTime += dTime;
  if (m_runTime > m_maxTime) return false;
  // It makes up its mind about five times.
  if (m_runTime - m_preRandomTime >= (m_isStart ? m_startTime : (m_maxTime - m_startTime) / 5)) {
    if (const Vec2 away = m_curPos - m_startPos; std::sqrt(lengthSquared(away)) > m_maxRoundRange) {
      // The angle from the start to here plus half a turn points back. With no rotation it holds
      // that course until the next decision.
      m_dirAngle = std::atan2(away.y, away.x) + pi;
      m_rotateSpeed = 0;
    } else {
      const float most = m_isStart ? 4 * pi : 2 * pi;
      m_rotateSpeed = randomFloat(-most, most);
      // Keeps curves from being too slow to see: 1 becomes about 4.14 and -1 about -4.14, while
      // values beyond pi stay as they are.
      if (m_rotateSpeed != 0 && std::abs(m_rotateSpeed) <= pi) m_rotateSpeed += std::copysign(pi, m_rotateSpeed);
    }
    m_isStart = false;
    m_preRandomTime = m_runTime;
  }
  m_dirAngle += m_rotateSpeed * dTime;
  m_curPos += Vec2(std::cos(m_dirAngle), std::sin(m_dirAngle)) * (m_speed * dTime);
  return true;
}

bool RandomFlyElementTrack::TryEffectLocation() {
  Vec3 start;
  if (!m_bound.bonePosition(m_data._object1Bone, start)) return false;
  Vec3 offset = m_data._pos, scale = m_data._bInnerScale || m_location._bInnerScale ? m_bound.scale() : Vec3(1);
  if (onScreen()) {
    MathEx::RotatePointWithAxis(-m_bound.get()->motion().GetRotation(), {0, 0, 1}, offset);
    scale.z = 1;
  } else {
    offset = RotateToWorld(offset, GetSourceRot());
  }
  start += offset;
  scale = locationScale(scale);

  // Four copies start at 0, 90, 180 and 270 degrees. With a count of 0 the loop and its division
  // are skipped, and the first update ends the track.
  const uint32_t count = std::min(m_data._uCreatNum, kMostCopies);
  for (uint32_t i = 0; i < count; ++i) {
    const float angle = 360.f / float(count) * float(i);
    ObjectBaseInfo* info = objectRecord(m_data._uResID, start, angle);
    if (info) info->m_vScale = scale;
    m_Objs.push_back({RandomFlyWay({start.x, onScreen() ? start.y : start.z}, angle, m_data.duration(),
                                   scale.x * m_data._fSpeed, scale.x * m_data._fMaxRadius)});
    // Copies made before a failure stay in m_Objs, where OnDestroy deletes them.
    if (!makeObject(m_Objs.back().object, info)) {
      logOnce("the copies of a random flight can't be made in the effect combine");
      EngineDestroy();
      return false;
    }
  }
  return true;
}

bool RandomFlyElementTrack::UpdateCustom(float fDTime) {
  // Before the copies are placed the list is empty, which must not count as finished.
  bool flying = !m_bEffectedLocation;
  for (RandomFlyObject& one : m_Objs) {
    ObjectWrapper* object = one.object.get();
    if (!object) continue;
    flying = true;
    if (!one.way.Update(fDTime)) {
      one.object.Delete();
      continue;
    }
    Vec3 pos = object->GetPos();
    pos.x = one.way.position().x;
    (onScreen() ? pos.y : pos.z) = one.way.position().y;
    // Turned before it is moved, because from the new position the point would give no direction.
    one.object.turnTo(pos);
    object->SetPos(pos);
  }
  return flying;
}

void RandomFlyElementTrack::OnVisibleChange() {
  for (const RandomFlyObject& one : m_Objs) one.object.SetActive(isVisible());
}

void RandomFlyElementTrack::OnDestroy(bool toTargetState) {
  for (RandomFlyObject& one : m_Objs) one.object.Delete();
  m_Objs.clear();
}

}  // namespace client
