/*
 * Moves a dropped item in two ways: a throw along a parabola to a fixed place, and a flight
 * towards a bone that may move. The throw works out velocity, pull and spin once in InitDropCurve;
 * each update then computes the place from the time run so far, so errors do not add up. The
 * flight keeps its current place in m_vBeginPos and goes a step further in each frame.
 */
#include "effects/tracks/DropTracks.h"

#include <cmath>
#include <numbers>

#include "core/config/GlobalConfig.h"
#include "core/math/MathEx.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "platform/gfx/render/renderer.h"
#include "platform/registry/registry.h"
#include "scene/SceneSingleton.h"

namespace client {

constexpr std::string_view kNoItem = "elementlocation uninput dropDisplayObjectHandle，can not play drop";

bool DropItemElementTrack::TryEffectLocation() {
  // Set before the checks, so OnDestroy can put the item in its final place even if the throw
  // never got going.
  m_begun = true;
  if (m_item.handle() == 0) logOnce(kNoItem);
  const DisplayObjectVx* display = m_item.ready();
  const ObjectWrapper* item = display ? display->_GetInnerObject() : nullptr;
  if (!item || !(m_bPreloaded || PreLoadData())) return false;

  if (!GlobalConfig::Is2DGame()) {  // there y is no height
    const float ground = SceneSingleton::Inst()->GetHeight(m_location._WorldType, m_origPos.x, m_origPos.z);
    m_origPos.y = MathEx::ClampNumber(m_origPos.y, ground + m_data._fStartHeightMin, ground + m_data._fStartHeightMax);
  }
  const float aside = randomFloat(m_data._fStartRandomRadiusMin, m_data._fStartRandomRadiusMax),
              angle = randomFloat(-1, 1) * std::numbers::pi_v<float>;
  m_origPos += aside * Vec3(std::sin(angle), 0, std::cos(angle));
  InitDropCurve(*item);
  return true;
}

void DropItemElementTrack::InitDropCurve(const ObjectWrapper& item) {
  const Vec3 way = m_location._vDropItemPos - m_origPos;
  // The floor of 0.01 keeps the divisions below finite; the value also goes back to the record,
  // where GetSpeed divides by it.
  const float time = m_needFlyTime = m_data._fDropTime = std::max(m_data._fDropTime, 0.01f);
  m_hasRunTime = 0;
  m_velocity = {way.x / time, m_data._fAmplitude, way.z / time};
  // Solves way.y = a * t + g * t * t / 2 for g: with way.y -1, _fAmplitude 4 and a time of 1 it is
  // -10, and 4 - 5 gives -1 again.
  m_g = (way.y - m_data._fAmplitude * time) * 2 / (time * time);
  const float distance = std::sqrt(GroundDistanceSquared(way, {}));
  // Whole turns by distance, at least one: 5 over a unit of 2 gives 2.
  const float turns =
      m_data._fRotateUnitDis >= 0.01f ? std::max(1.f, std::trunc(distance / m_data._fRotateUnitDis)) : 1;
  m_rotateSpeed = m_data._vRotateNum / time * 360.f * turns;

  const SceneObject* node = item.GetObject();
  if (!node) return;
  if (const auto* renderer = node->getInChildren<Renderer>()) {
    const Vec3 center = renderer->bounds().center;
    m_centerBias = center - node->transform().position();
    m_ownCenter = transformPoint(node->transform().worldToLocal(), center);
  }
  if (m_data._insertToLand && node->transform().childCount() > 0) m_landNode = &node->transform().child(0);
}

// With v 1, a distance up to 0.25 gives 1, 2.125 about 3.17, and 4 or more 5.33; from v 7.5 on, v
// itself is the larger. A negative radius bound picks one of the two simpler answers.
float DropItemElementTrack::GetSpeed(float v, float dis) const {
  if (m_data._fStartRandomRadiusMin < 0) return v;
  if (m_data._fStartRandomRadiusMax < 0) return dis / m_data._fDropTime;
  return std::lerp(v, std::max(v, 4 / (0.25f / v + 0.5f)), std::clamp((dis - 0.25f) / 3.75f, 0.f, 1.f));
}

void DropItemElementTrack::turn(ObjectWrapper& item, Vec3 euler) const {
  if (m_landNode)
    m_landNode->setEuler(euler);
  else
    item.SetEuler(std::fmod(euler.x, 360.f), std::fmod(euler.y, 360.f), std::fmod(euler.z, 360.f));
}

bool DropItemElementTrack::UpdateCustom(float fDTime) {
  if (!m_bEffectedLocation) return m_item.get() && (m_bPreloaded || m_bound.get());
  const DisplayObjectVx* display = m_item.ready();
  if (!display) return false;
  ObjectWrapper& item = *display->_GetInnerObject();
  const float t = m_hasRunTime += fDTime;
  // Turn first: the matrix read next must hold the item's new rotation, or its visible middle
  // would leave the curve.
  turn(item, m_rotateSpeed * t);
  const Vec3 turnedBias = transformDirection(item.GetObject()->transform().localToWorld(), m_ownCenter);
  item.SetPos(m_origPos + m_velocity * t + Vec3(0, m_g * t * t / 2, 0) + m_centerBias - turnedBias);
  // Ends just short of the full time; OnDestroy then sets the exact place.
  return t / m_needFlyTime < 0.99f;
}

void DropItemElementTrack::OnDestroy(bool toTargetState) {
  const DisplayObjectVx* display = m_item.get();
  if (std::exchange(m_begun, false) && toTargetState && display && display->_GetInnerObject()) {
    display->_GetInnerObject()->SetPos(m_location._vDropItemPos);
    turn(*display->_GetInnerObject(), {0, -135, 0});
  }
}

bool DropFlyElementTrack::TryEffectLocation() {
  if (m_item.handle() == 0) logOnce(kNoItem);
  const DisplayObjectVx* item = m_item.get();
  if (!item) return false;
  m_curSpeed = m_data._fSpeed;
  m_vBeginPos = item->motion().GetPos();
  return true;
}

bool DropFlyElementTrack::UpdateCustom(float fDTime) {
  Vec3 end;
  if (!m_bound.bonePosition(m_data._object1Bone, end)) return false;
  DisplayObjectVx* item = m_item.get();
  // Before the start a missing item is waited for; after it, its loss ends the flight.
  if (!item) return !m_bEffectedLocation;
  end += m_offsetDest;
  m_curSpeed += m_data._fAccSpeed * fDTime;
  Advance(m_vBeginPos, end, normalized(end - m_vBeginPos), FrameStep(m_curSpeed, fDTime));
  item->motion().SetPosXYZ(m_vBeginPos.x, m_vBeginPos.y, m_vBeginPos.z);
  if (m_data._bAutoRotate) item->motion().RotateTo(end, 0);
  return lengthSquared(end - m_vBeginPos) > ELEMENT_GLOBAL_DATA::s_colliderMinDis;
}

}  // namespace client
