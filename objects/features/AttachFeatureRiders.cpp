// Displays on a display's bones. Carrier and rider know of each other from the request until releaseRider.
#include <algorithm>

#include "components/GameObjectOption.h"
#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "objects/ObjectSingleton.h"
#include "objects/animation/AnimationObject.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/features/AttachFeature.h"
#include "objects/features/PhysicsFeature.h"

namespace client {
namespace {

// Taps go through a rider, and meet it again once it is off.
void setPickVolume(DisplayObjectVx& display, bool wanted) {
  // A display whose info has no m_bNeedCollider ends up without a volume even when one is wanted.
  GameObjectOption* option = display.option();
  if (!option) return;
  const ObjectBaseInfo& info = *display.objectInfo();
  if (wanted && info.m_bNeedCollider)
    return option->SetPhysicalBoundMinMax(info.m_physicBoundMin, info.m_physicBoundMax);
  option->_bNeedCollider = false;
  option->RemovePhysicalBound();
}

// He plays as fast as what carries him, and so does who rides on him.
void lendRates(const AnimationObject& carrier, DisplayObjectVx& rider) {
  // Riders further up get the rates of the same carrier, even past a display that has no animation
  // object. Only bound ones are reached; the others get theirs in bindRider. The recursion ends
  // because AttachTo refuses rings.
  if (AnimationObject* object = rider.GetAnimationObject()) object->LendRatesOf(carrier);
  if (const auto* attach = rider.findFeature<AttachFeature>())
    attach->ForeachRider([&](DisplayObjectVx& next) { lendRates(carrier, next); });
}

}  // namespace

// Asking

const DisplayObjectInfo* AttachFeature::GetBoneDisplayInfo(eBoneName bone) const {
  // Points into the bone's entry, so it holds only until that rider is released.
  const auto found = m_bones.find(bone);
  if (found != m_bones.end() && found->second.rider) return &found->second.rider->info;
  if (GlobalConfig::UseDevelop()) LDebug::Error("装备不是px动画部件，使用失败！");
  return nullptr;
}

// The lock is dropped on return, so the caller gets a plain pointer that doesn't keep the display
// alive.
DisplayObjectVx* AttachFeature::GetBoneDisplay(eBoneName bone) const {
  const auto found = m_bones.find(bone);
  return found != m_bones.end() && found->second.rider ? found->second.rider->display.lock().get() : nullptr;
}

std::map<eBoneName, int32_t> AttachFeature::GetRealTimeAttachInfo() const {
  std::map<eBoneName, int32_t> displays;
  for (const auto& [name, bone] : m_bones)
    if (bone.rider && bone.parts.empty()) displays[name] = bone.rider->info._displayID;
  return displays;
}

// Getting on

AttachFeature::Rider* AttachFeature::addRider(eBoneName bone) {
  // A bone carries one display at most, and a second request gets none. The pointer stays good
  // while other bones are added, since a std::map doesn't move its entries.
  std::optional<Rider>& rider = m_bones[bone].rider;
  if (rider) {
    if (GlobalConfig::UseDevelop()) LDebug::Error("不能把在同一个骨骼位置挂px接多个带有动画的对象");
    return nullptr;
  }
  rider = Rider();
  rider->info._bone = bone;
  return &*rider;
}

// Ties both sides together with weak pointers, so neither keeps the other alive. The position is
// noted for unbindRider, which compares it to see whether the rider was moved meanwhile.
void AttachFeature::seat(Rider& rider, DisplayObjectVx& child) {
  rider.display = child.weak_from_this();
  rider.info._handle = child.GetDisplayHandle();
  if (const DynamicObject* object = child._GetInnerObject()) rider.stood = object->GetPos();
  AttachFeature& its = child.feature<AttachFeature>();
  its.m_carrier = m_disyplayobject.weak_from_this();
  its.m_eParentBone = rider.info._bone;
}

// Only notes the request. The display is made by _UpdateAttachDisplay, which takes handle 0 as not
// made yet. madeHere is what makes IsAllAttached wait for it.
bool AttachFeature::attachDisplay(const DisplayAttachInfo& request) {
  Rider* rider = addRider(request.ebone);
  if (!rider) return false;
  rider->madeHere = true;
  rider->info.CopyFrom(request);
  rider->info._ImportDisplayer = Important();
  rider->info._uROVMask = request.uRov;
  return true;
}

bool AttachFeature::AttachTo(DisplayObjectVx& parent, eBoneName bone, bool flash) {
  if (parent.bWillDestroy() || m_disyplayobject.bWillDestroy() || uint32_t(bone) >= eBoneName::eBoneCount) return false;
  AttachFeature& mount = parent.feature<AttachFeature>();
  // Walks from the parent down through its carriers. If A rides on B, then B asking to ride on A
  // meets itself at the second step and is refused; a display asking for itself is refused at the
  // first.
  for (const AttachFeature* below = &mount; below; below = below->carrier())
    if (below == this) {
      LDebug::Error("形象" + m_display->_sResName, "不能把自己挂px在自己身上!");
      return false;
    }
  if (carrier() == &mount && m_eParentBone == bone) return true;
  // The new bone is claimed before the old carrier is left, so a refusal leaves the display where
  // it was.
  Rider* rider = mount.addRider(bone);
  if (!rider) return false;

  // Must come before seat and the handle below, as releaseRider clears the carrier, the parent
  // bone and m_uAttchToHandle. It may also move the display, and seat notes the position after
  // that.
  leaveCarrier();
  rider->info._displayID = m_disyplayobject.GetDisplayID();
  rider->info._world = parent.visibility().worldType();
  rider->info._ImportDisplayer = Important();
  rider->info._bNeedFlash = flash;
  mount.seat(*rider, m_disyplayobject);
  m_uAttchToHandle = parent.GetDisplayHandle();
  m_disyplayobject.visibility().SetBound(true);
  mount.UpdateAttachSyn();
  return true;
}

// Each rider takes one step per call: it is made, and in a later call bound, once its own model is
// ready. Parked riders have lost their bound flag and are bound again here.
void AttachFeature::_UpdateAttachDisplay() {
  for (auto& [name, bone] : m_bones) {
    if (!bone.rider || bone.rider->bound) continue;
    if (bone.rider->info._handle == 0)
      makeRider(bone);
    else if (const auto child = bone.rider->display.lock(); child && child->IsInited())
      bindRider(*bone.rider, *child);
  }
}

void AttachFeature::makeRider(Bone& bone) {
  ObjectSingleton& objects = *ObjectSingleton::Inst();
  const uint32_t handle = objects.CreateDisplayObjectToEquip(bone.rider->info, {}, {}, {});
  DisplayObjectVx* child = objects.GetDisplayObject(handle);
  // When nothing could be made, the request is dropped, so that IsAllAttached doesn't wait for it
  // for ever.
  if (!child) {
    objects.DeleteDisplayObject(handle);
    return bone.rider.reset();
  }
  seat(*bone.rider, *child);
  // Kept inactive until bindRider has put it on the bone, or it would be seen standing elsewhere.
  if (DynamicObject* object = child->_GetInnerObject()) object->SetActive(false);
  child->feature<PhysicsFeature>().setNeedAutoCloseHeight(false);
}

// Displays that came through AttachTo never hold the carrier back. One requested here does so
// until it is bound or its model has failed to load.
bool AttachFeature::Rider::isAwaited() const {
  if (!madeHere || bound) return false;
  const auto child = display.lock();
  return !child || (child->_GetInnerObject() && !child->_GetInnerObject()->IsLoadFailed());
}

// Wider than isAwaited: it also counts displays that came through AttachTo, and those whose model
// failed to load.
bool AttachFeature::ExpectsRider() const {
  return std::ranges::any_of(m_bones, [](const auto& one) { return one.second.rider && !one.second.rider->bound; });
}

void AttachFeature::bindRider(Rider& rider, DisplayObjectVx& child) {
  DynamicObject& object = *child._GetInnerObject();
  const DisplayVisibility& mine = m_disyplayobject.visibility();
  DisplayVisibility& its = child.visibility();
  rider.bound = true;
  its.SetCarrierHidden(!mine.GetDisPlayVisible());
  its.setWorldType(mine.worldType());

  SceneObject* bone = m_disyplayobject._GetBoneObject(rider.info._bone);
  // Without the bone the rider sits on the model's root object, so it is still carried along.
  if (!bone) {
    LDebug::Error("Display " + m_object->GetName() + " have not the bone--:" +
                      std::string(BoneName::GetBoneName(rider.info._bone)) + "  AttachObject is--:",
                  child.node()->name());
    bone = m_object->GetObject();
  }
  object.SetParent(bone);
  object.SetParentEntityHandle(m_object->GetObjectHandle());
  if (const AnimationObject* mine = m_disyplayobject.GetAnimationObject()) lendRates(*mine, child);
  link(child.option());
  object.SetActive(true);
  object.StopMove();  // he would walk off the saddle
  object.SetMoveTransformState(DynamicObject::STATE_ROTATING);
  // Sits at the origin of its parent, and the same value goes into stood, so that unbindRider can
  // tell whether anybody moved it since. The turn is the one parkRider saved, if it was parked.
  object.SetPos(rider.stood = {});
  object.SetEuler(rider.turn.x, rider.turn.y, rider.turn.z);
  setPickVolume(child, false);
  OnDisplayAttached(child, rider.info);
  child.feature<AttachFeature>().showPartsWithIt();
}

// Getting off

void AttachFeature::unbindRider(Rider& rider, DisplayObjectVx& child) {
  // May run twice for a rider, first from parkRider and then from releaseRider. The exchange of
  // bound sees to it that parent, visibility and pick volume are restored only once.
  child.animation().TakeBackRates();
  DynamicObject* object = child._GetInnerObject();
  if (std::exchange(rider.bound, false)) {
    child.visibility().SetCarrierHidden(false);
    unlink(child.option());
    OnDisplayDettached(child);
    if (object) object->SetParent(nullptr), object->SetParentEntityHandle(0);
    setPickVolume(child, true);
  }
  // Also who gets off before he was seen in the saddle, unless he was told meanwhile where to stand.
  if (!object || !m_object || object->GetPos() != rider.stood) return;
  // Reached only when the position is still the one in stood. A rider left at the origin is put
  // where the carrier stands, facing the same way; one that was told to stand at (3, 0, 5) stays
  // there. The new position is noted for the next comparison.
  object->SetPos(rider.stood = m_object->GetMapPos());
  object->SetRot(m_object->GetRotate());
}

// Unlike releaseRider, this keeps the rider on its bone and both links intact, so that it can be
// bound again.
void AttachFeature::parkRider(Rider& rider) {
  const auto child = rider.display.lock();
  if (!child || !rider.bound) return;
  DynamicObject* object = child->_GetInnerObject();
  if (object) {
    // Read before unbindRider, which may turn the object. For one that is still rotating,
    // m_fDestDir counts: halfway from 30 to 90 it is saved as 90, not 60.
    rider.turn = object->GetVecRotate();
    const Motion& motion = object->motion();
    if (motion.m_DynamicState & DynamicObject::STATE_ROTATING) rider.turn.y = motion.m_fDestDir;
  }
  unbindRider(rider, *child);
  if (object) object->SetActive(false);
}

// The bone must have a rider. Both sides forget each other before unbindRider tells anyone, so a
// callback finds the bone free. The result keeps the display alive for the caller, and is none if
// it is gone already.
std::shared_ptr<DisplayObjectVx> AttachFeature::releaseRider(Bone& bone) {
  Rider rider = *std::exchange(bone.rider, std::nullopt);
  const auto child = rider.display.lock();
  if (!child) return nullptr;
  AttachFeature& its = child->feature<AttachFeature>();
  its.m_carrier.reset();
  its.m_uAttchToHandle = 0;
  its.m_eParentBone = eBoneName::eMax_Bone;
  unbindRider(rider, *child);
  return child;
}

AttachFeature* AttachFeature::carrier() const {
  const auto display = m_carrier.lock();
  return display ? display->findFeature<AttachFeature>() : nullptr;
}

void AttachFeature::leaveCarrier() {
  if (AttachFeature* mount = carrier()) mount->releaseRider(mount->m_bones[m_eParentBone]);
}

// True also for a request whose display wasn't made yet. It is released before it is deleted, so
// its own WillDestroy finds no carrier to leave, and one already being destroyed isn't deleted
// again.
bool AttachFeature::deleteRider(Bone& bone) {
  if (!bone.rider) return false;
  if (const auto child = releaseRider(bone); child && !child->bWillDestroy())
    ObjectSingleton::Inst()->DeleteDisplayObject(child->GetDisplayHandle());
  return true;
}

// 0 is refused outright, because m_uAttchToHandle is 0 both for a free display and for one its
// carrier made.
bool AttachFeature::DetachFrom(uint32_t handle) {
  if (handle == 0 || handle != m_uAttchToHandle) {
    LDebug::Warning("这个对px象不在");
    return false;
  }
  leaveCarrier();
  // It may have been parked, and parkRider leaves the model inactive.
  if (m_object) m_object->SetActive(true);
  m_disyplayobject.visibility().SetBound(false);
  return true;
}

}  // namespace client
