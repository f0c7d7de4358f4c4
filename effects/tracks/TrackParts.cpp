/*
 * Gives tracks a hold on displays and engine objects that may still be loading or already gone,
 * and the small calculations by which things move. TrackDisplay and TrackObject keep a handle and
 * look it up anew at each call, so null is an ordinary answer and a pointer shouldn't be kept
 * beyond the moment. get() finds what exists, while ready() asks that it is initialised as well.
 * The calculations on ground and heading depend on whether the game is 2D or 3D.
 */
#include "effects/tracks/TrackParts.h"

#include <algorithm>

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "core/math/MathEx.h"
#include "effects/records/ELEMENTSTREAMDATA.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "platform/object/transform.h"

namespace client {

// --- Displays

DisplayObjectVx* TrackDisplay::get() const {
  const ObjectSingleton* objects = ObjectSingleton::Inst();
  DisplayObjectVx* display = objects ? objects->GetDisplayObject(m_handle) : nullptr;
  // The first display found under the handle is the one that counts from then on. If the handle is
  // later given to another, either its address differs or, at the same address, m_first has
  // expired; both give null.
  if (display && !m_address) {
    m_first = display->weak_from_this();
    m_address = display;
  }
  return display == m_address && !m_first.expired() ? display : nullptr;
}

DisplayObjectVx* TrackDisplay::ready() const {
  DisplayObjectVx* display = get();
  return display && display->IsInited() ? display : nullptr;
}

bool TrackDisplay::isAwaited() const {
  const DisplayObjectVx* display = get();
  const DynamicObject* object = display ? display->_GetInnerObject() : nullptr;
  // A failed load isn't awaited, or whoever waits for the model would do so without end.
  return object && !object->IsInited() && !object->IsLoadFailed();
}

bool TrackDisplay::bonePosition(eBoneName bone, Vec3& pos) const {
  const DisplayObjectVx* display = ready();
  // When the model lacks the bone, the display's own place stands in for it, so the answer is true
  // for a display that is ready.
  if (display && !display->_GetInnerObject()->GetModelWorldBonePos(bone, true, pos)) {
    LDebug::Error("can not find DisplayObject Bone Postion ", BoneName::GetBoneName(bone));
    pos = display->motion().GetMapPos();
  }
  return display;
}

Vec3 TrackDisplay::scale() const {
  const DisplayObjectVx* display = get();
  return display && display->_GetInnerObject() ? display->_GetInnerObject()->GetScale() : Vec3(1);
}

bool DisplayClaims::has(const DisplayObjectVx& display) const {
  // Compares the displays and not the holders, so different tracks on one display match. A holder
  // whose display is gone gives null and matches nothing.
  return std::ranges::any_of(m_holders, [&](const TrackDisplay* holder) { return holder->get() == &display; });
}

void DisplayClaims::clear(const DisplayObjectVx& display) {
  std::erase_if(m_holders, [&](const TrackDisplay* holder) { return holder->get() == &display; });
}

// --- Objects

bool TrackObject::Create(ObjectBaseInfo* info, const OnCreated& onCreated) {
  m_handle = ObjectSingleton::Inst()->_CreateBaseObject(onCreated, info);
  return get();
}

void TrackObject::Delete() {
  if (ObjectWrapper* object = get()) {
    object->RemoveNotify();
    ObjectSingleton::Inst()->_DeleteObject(m_handle, false, true);
  }
  // With a handle of 0 get() gives null, which makes a second Delete() harmless.
  m_handle = 0;
}

ObjectWrapper* TrackObject::get() const {
  const ObjectSingleton* objects = ObjectSingleton::Inst();
  return m_handle && objects ? objects->_GetObject(m_handle, false) : nullptr;
}

ObjectWrapper* TrackObject::ready() const {
  ObjectWrapper* object = get();
  return object && object->IsInited() ? object : nullptr;
}

SceneObject* TrackObject::node() const {
  const ObjectWrapper* object = ready();
  return object ? object->GetObject() : nullptr;
}

void TrackObject::SetPos(Vec3 pos) const {
  if (ObjectWrapper* object = get()) object->SetPos(pos);
}

void TrackObject::SetActive(bool active) const {
  if (ObjectWrapper* object = get()) object->SetActive(active);
}

void TrackObject::turnTo(Vec3 point) const {
  // From the point where it stands there is no direction to turn to, so it keeps the one it has.
  if (ObjectWrapper* object = get(); object && object->GetPos() != point)
    object->SetDirection(point.x, point.y, point.z);
}

void TrackObject::lookAt(Vec3 point) const {
  if (SceneObject* object = node(); object && !approximately(object->transform().position(), point))
    object->transform().lookAt(point);
}

// --- Moving

float FrameStep(float speed, float dTime) {
  return MathEx::ClampNumber(speed * dTime, ELEMENT_GLOBAL_DATA::s_vMinOffset, ELEMENT_GLOBAL_DATA::s_vMaxOffset);
}

void Advance(Vec3& pos, Vec3 end, Vec3 direction, float step) {
  for (int i = 0; i < 3; ++i) {
    const float next = pos[i] + step * direction[i];
    // The sign of the direction picks the limit, so it has to be the sign of end - pos in each
    // coordinate. From 1 to an end of 4, with direction 1 and a step of 5, next is 6 and the
    // result 4.
    pos[i] = direction[i] > 0 ? std::min(next, end[i]) : std::max(next, end[i]);
  }
}

// The ground is the x-y plane in 2D and the x-z plane in 3D: (3, 4, 5) becomes (3, 4, 0) in the
// one and (3, 0, 5) in the other.
Vec3 AlongGround(Vec3 way) {
  (GlobalConfig::Is2DGame() ? way.z : way.y) = 0;
  return way;
}

float HeadingTo(Vec3 from, Vec3 to) {
  const auto angle = GlobalConfig::Is2DGame() ? &MathEx::CalZRotateDirectionByVector3DXY
                                              : &MathEx::CalYRotateDirectionByVector3DXZ;
  return angle(to, from) * kRadiansToDegrees;
}

Vec3 RotateToWorld(Vec3 offset, float heading) {
  if (offset == Vec3(0)) return offset;
  offset = quatFromEuler({0, heading, 0}) * offset;
  RenderConfig::Pos2MapWorld(offset);
  return offset;
}

Vec3 RandomBetween(Vec3 a, Vec3 b) { return {randomFloat(a.x, b.x), randomFloat(a.y, b.y), randomFloat(a.z, b.z)}; }

}  // namespace client
