/*
 * Holds a display together around a main object that loads later and can be exchanged. Build fills
 * the load record from the row, asks the object manager for the object and creates the features;
 * _OnObjectCreated finishes the work once the model is there. ChangeDisplayID replaces the object
 * while the display, its handle and its features stay. The end takes two steps: WillDestroy stops
 * the display and undresses it over the next updates, then Destroy cuts all ties. Listeners may
 * end or change the display in the middle of a call, so m_WillDestroy and the entity handle are
 * checked again after they run.
 */
#include "objects/displays/DisplayObjectVx.h"

#include <utility>

#include "components/EffectLODCollect.h"
#include "components/GameObjectOption.h"
#include "core/LDebug.h"
#include "objects/ObjectSingleton.h"
#include "objects/animation/AnimationObject.h"
#include "objects/engine/CreationRecords.h"
#include "objects/equipment/EquipFeature.h"
#include "objects/features/AfterImageFeature.h"
#include "objects/features/AnimationEventFeature.h"
#include "objects/features/AttachFeature.h"
#include "objects/features/ColorfulFeature.h"
#include "objects/features/PhysicsFeature.h"
#include "objects/features/ShaderFeatures.h"
#include "objects/features/ShadowFeature.h"
#include "objects/features/VPFeature.h"
#include "objects/tables/DisplayConfigCsv.h"
#include "objects/tables/FeatureCsv.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

// The row comes from the record and is null for an unknown display ID; Build deals with that.
DisplayObjectVx::DisplayObjectVx(uint32_t handle, ObjectBaseInfo* object1Info, OnMoveEnd moveend,
                                 OnInitedDisplayObject initedNotify, OnDestroyDisplayObject destroyNotify)
    : m_uDisplayHandle(handle),
      m_DisplayID(object1Info->m_uUserData),
      m_display(object1Info->m_UserObject.shared<DISPLAYCONFIG>()),
      m_bNeedWaitAnim(object1Info->m_bNeedWaitAnim),
      m_userID(object1Info->m_nUseID),
      m_userData(object1Info->m_userData),
      m_onMoveEnd(std::move(moveend)) {
  if (initedNotify) m_onCreated.add(std::move(initedNotify));
  AddDestoryNotify(std::move(destroyNotify));
  m_visibility.m_world = object1Info->m_worldType;
}

DisplayObjectVx::~DisplayObjectVx() = default;

// Its features

void DisplayObjectVx::install(eFeatureType slot, std::unique_ptr<Feature> feature) {
  // Destroy has already ended the features, so one created later would never be ended.
  if (m_bDestroyed) throw NullReference("the display was destroyed");
  // Stored before InitSelf, so that whoever looks for the feature meanwhile finds this one.
  m_arrFeatures[slot] = std::move(feature);
  m_arrFeatures[slot]->InitSelf();
}

void DisplayObjectVx::RemoveFeature(eFeatureType efea) {
  // Taken out of its slot first: while it is being destroyed, nobody can find it any more. A slot
  // out of range throws.
  if (const std::unique_ptr<Feature> feature = std::move(m_arrFeatures.at(size_t(efea)))) feature->Destroy();
}

void DisplayObjectVx::eachFeature(auto call) {
  for (const std::unique_ptr<Feature>& feature : m_arrFeatures)
    if (feature) call(*feature);
}

// What it is

ObjectBaseInfo* DisplayObjectVx::objectInfo() const { return m_object ? m_object->GetObjectBaseInfo() : nullptr; }
SceneObject* DisplayObjectVx::node() const { return m_object ? m_object->GetObject() : nullptr; }
GameObjectOption* DisplayObjectVx::option() const { return m_object ? m_object->GetOption() : nullptr; }
bool DisplayObjectVx::IsInited() const { return m_object && m_object->IsInited(); }
bool DisplayObjectVx::GetMVP() const { return ObjectSingleton::Inst()->picking().GetMVPObject() == m_uDisplayHandle; }

int32_t DisplayObjectVx::GetFeatureIDByName(const std::string& strname) {
  return FeatureCsv::Table()->GetFeatureIdByName(strname);
}

void DisplayObjectVx::AddDestoryNotify(OnDestroyDisplayObject notify) {
  if (notify) m_onDestoryed.addOnce(std::move(notify));
}

// Building it

void DisplayObjectVx::Build(ObjectBaseInfo* object1Info) {
  if (m_display) {
    createMainObject(object1Info);
  } else {
    // Without a row nothing will load, so the record goes back to its pool here. The empty row
    // keeps m_display from being null for all who read it.
    LDebug::Error("错误的 display ID---", m_DisplayID);
    PoolManager::Inst()->Delete(object1Info);
    m_display = std::make_shared<DISPLAYCONFIG>();
  }
  createFeatures();
  m_visibility.SetNeedCollider(true);
}

void DisplayObjectVx::createMainObject(ObjectBaseInfo* info) {
  const DISPLAYCONFIG& row = *m_display;
  info->m_uResID = row._uResID;
  info->m_visibleBoundMin = row._vBoundMin;
  info->m_visibleBoundMax = row._vBoundMax;
  info->m_physicBoundMin = row._vPhysicBoundMin;
  info->m_physicBoundMax = row._vPhysicBoundMax;
  info->m_uMatId = row._uBodyMaterial;
  // An animation tree of 0 or less means none, and then createFeatures leaves
  // AnimationEventFeature out.
  info->m_bUseAnimTree = row._nAnimTree > 0;
  info->m_nAnimTree = row._nAnimTree;
  info->m_bCastShadow = row._bNeedShadow;

  ObjectSingleton& objects = *ObjectSingleton::Inst();
  m_objCreated = m_visibility.m_appeared = false;
  m_uEntityHandle = objects._CreateBaseObject(bind<&DisplayObjectVx::_OnObjectCreated>(this), info);
  m_object = objects.Share<DynamicObject>(m_uEntityHandle, false);
  m_animObj = dynamic_cast<AnimationObject*>(m_object.get());
  // What was made isn't a DynamicObject: it is deleted, the handle becomes 0, and the display goes
  // on without a main object.
  if (!m_object) return objects._DeleteObject(std::exchange(m_uEntityHandle, 0), false, false);

  m_object->SetHeightOffset(row._fOffHeight);
  m_object->SetLogicSizeXYZ(row._fSize, row._fSize, row._fSize);
  m_object->SetImportObjectWrapper(m_visibility.ImportantDisplayObject());
  m_object->SetListener(bind<&DisplayObjectVx::_OnMoveEnd>(this), nullptr, nullptr);
  // Leads from the engine object that a pick meets back to this display.
  m_object->GetPickResult()->_Ext1 = m_uDisplayHandle;
  m_object->SetVisible(false);
}

// Runs for the first model and again after each change of display ID. Existing features are kept,
// so the second run adds only what the new row calls for, such as points or animation events.
void DisplayObjectVx::createFeatures() {
  if (VPFeature::HasPoints(m_DisplayID)) feature<VPFeature>();
  feature<ShadowFeature>();
  feature<AfterImageFeature>();
  if (m_equipment.CheckNeedEquip()) m_equipment.IniteEquip();
  feature<ColorfulFeature>();
  if (objectInfo() && objectInfo()->m_bUseAnimTree) feature<AnimationEventFeature>();
  feature<PhysicsFeature>();
  _InitFeatures();
}

void DisplayObjectVx::deleteMainObject() {
  // The light hangs on the model and is set aside first, or it would go with it.
  m_look.placeHeadLight(nullptr);
  if (m_object) {
    // Both point back to this display, and are cut before the object is handed over for deletion.
    m_object->RemoveNotify();
    m_object->RemoveListener();
    ObjectSingleton::Inst()->_DeleteObject(m_uEntityHandle, false, !m_dirty);
  }
  // The features then get a null object through Feature::ResetFeatureEnd. Named with its class,
  // the call passes over their overrides, so they lose the pointer without acting on it.
  m_object = nullptr;
  m_animObj = nullptr;
  // Whatever happens before there is another one, they must not reach for this.
  eachFeature([&](Feature& feature) { feature.Feature::ResetFeatureEnd(nullptr, m_display.get()); });
  m_uEntityHandle = 0;
  m_objCreated = m_dirty = false;
}

void DisplayObjectVx::_OnObjectCreated(EngineObject& obj, uint32_t uExr, const Value& uExrObj) {
  if (m_WillDestroy) return;  // its handle may be another one's by now
  // Keeps the display alive even if a listener lets go of the last reference to it.
  const auto self = shared_from_this();
  // A listener may change the display ID. If the handle was 12 before the call and is 15 after it,
  // the rest is left to the notice for object 15.
  const uint32_t entity = m_uEntityHandle;
  m_onCreated(*this, m_userID, m_userData);
  if (m_WillDestroy || m_uEntityHandle != entity) return;

  eachFeature([](Feature& feature) { feature.OnDisplayBaseInited(); });
  m_object->SetWorldType(m_visibility.worldType());
  m_object->SetCullLayer(m_visibility.layer());
  m_look.placeHeadLight(node());
  m_objCreated = true;
  // With the switch off no collector is added, but one that the model brings along is told to
  // ignore the level of detail.
  if (IsAttachEffectLOD && node()) node()->findOrAdd<EffectLODCollect>();
  if (auto* details = node() ? node()->get<EffectLODCollect>() : nullptr) details->setIgnoreLod(!IsAttachEffectLOD);
  m_look.SetMaterialPropertys();
}

void DisplayObjectVx::_OnMoveEnd(Vec3 vEndPos, int32_t useID, const Value& userData) {
  if (!m_WillDestroy) m_onMoveEnd(vEndPos, useID, userData);
}

// True for the ID it already has, and after a change, even if no main object came of it. False,
// with the ID unchanged, for an unknown row, without a main object or when the display is ending.
bool DisplayObjectVx::ChangeDisplayID(int32_t uDisplayID) {
  if (uDisplayID == m_DisplayID) return true;
  const DisplayConfigCsv::Row row = DisplayConfigCsv::Table()->GetDisplayCSV(uDisplayID);
  if (!row || !m_object || m_WillDestroy) return false;
  // Whoever waits for the end of an event hears of it first, and may do anything.
  const auto playing = m_animObj ? m_animObj->playing() : AnimationObject::Playing();
  // What is playing was noted above, since this resets it; PlayOn takes it up on the new object.
  if (m_animObj) m_animObj->ReSetEvent(0);
  // Asked again, because those listeners may have destroyed the display or its object.
  if (!m_object || m_WillDestroy) return false;

  m_DisplayID = uDisplayID;
  eachFeature([&](Feature& feature) { feature.ResetFeatureBegin(uDisplayID); });
  m_visibility.ShieldStrategySetVisible(false);  // it is counted again when the new model appears

  // The record belongs to the old object, so it is cloned while that still exists.
  ObjectBaseInfo* info = objectInfo()->Clone();
  info->m_uUserData = uDisplayID;
  info->m_UserObject = row;
  static_cast<ObjectDetails&>(*info) = *objectInfo();
  if (info->m_ColliderParams) SetBallCollider(*info, *row);
  SetResource(*info, row->_uResID);
  const std::shared_ptr<DISPLAYCONFIG> oldRow = std::exchange(m_display, row);  // the features still point at it
  // True only for a model that had appeared and is now out of sight. createMainObject resets
  // m_appeared, so this is put back after it: a visible model counts as not yet appeared, a hidden
  // one as appeared.
  const bool hidden = m_visibility.m_appeared && !m_object->IsVisible();
  const Motion motion = m_object->motion();
  const auto led = m_object->LedPose();
  const bool offStage = m_object->IsCarrierHidden();  // whoever hung on another one is parked by now
  // All that has to outlast the old object must have been read by now: motion, led pose and
  // whether its carrier is hidden.
  deleteMainObject();
  createMainObject(info);
  m_visibility.m_appeared = hidden;
  if (m_object) {
    m_object->GoOn(motion);
    if (led) m_object->Lead(*led);
    m_object->SetCarrierHidden(offStage);
    // createMainObject took the shadow from the new row, so a shadow switched off for this display
    // is switched off once more.
    if (m_look.m_shadowOff) m_object->SetCastShadow(false);
  }
  if (m_animObj) m_animObj->PlayOn(playing);
  // The display's handle has stayed the same, but picking is told by the engine object's handle,
  // and that is new.
  if (GetMVP()) ObjectSingleton::Inst()->picking().SetMVPObjectByEngineObjectHandle(m_uEntityHandle);

  // All know it before the first one acts: they call each other.
  eachFeature([&](Feature& feature) { feature.Feature::ResetFeatureEnd(m_object.get(), row.get()); });
  // This time the overrides run. The object is null if none could be made, so they must bear that.
  eachFeature([&](Feature& feature) { feature.ResetFeatureEnd(m_object.get(), row.get()); });
  // Comes before a cached model is initialised, so that features new with this row are there for
  // its creation notice.
  createFeatures();
  // A model from the cache is there at once.
  if (m_object && m_object->state() == ObjectState::Revived) m_object->InitReadyObject();
  return true;
}

// What kinds of displays do differently

void DisplayObjectVx::PlayAnim(int32_t animID, float fCrossTime, bool bImp, float fOffset) {
  if (!m_object) return LDebug::Error("effect System.Object can not use the interface!");
  if (m_animObj) m_animObj->PlayAnimationFade(animID, fCrossTime, bImp, fOffset);
  m_animation.PlayAlong(animID, fCrossTime, bImp, fOffset);
}

void DisplayObjectVx::SetPos(float x, float y) {
  if (m_object) m_object->SetPosXZ(x, y);
}

void DisplayObjectVx::MoveTo(Vec3 vPos, float fSpeed) {
  // The height is dropped: (3, 9, 5) leads to x 3 and z 5.
  if (m_object) m_object->MoveTo(vPos.x, vPos.z, fSpeed);
}

void DisplayObjectVx::SetCastOutline(bool value, const Color& col1, const Color& col2, float size) {
  feature<OutlineFeature>().SetCastOutline(value, col1, col2, size);
}

bool DisplayObjectVx::DetachFrom(uint32_t u) { return feature<AttachFeature>().DetachFrom(u); }

SceneObject* DisplayObjectVx::_GetBoneObject(eBoneName bone) const {
  return m_object ? m_object->GetBone(bone) : nullptr;
}

// Without a main object it answers false and leaves objInfo untouched.
bool DisplayObjectVx::CloneObjBaseInfo(ObjectBaseInfo* objInfo) const {
  if (!objectInfo()) return false;
  objectInfo()->CloneTo(objInfo, false);
  objInfo->m_userData = m_userData;
  objInfo->m_ColliderParams = objectInfo()->m_ColliderParams;
  if (m_visibility.m_orderOnFoot) objInfo->m_nSortingOrder = *m_visibility.m_orderOnFoot;  // the clone doesn't ride
  return true;
}

// The clone keeps its own conditions, and who hears of its end: those of this display speak of this display.
void DisplayObjectVx::CloneSelf(DisplayObjectVx& clone, bool isTrueWorld) {
  clone.m_onMoveEnd = m_onMoveEnd;
  clone.m_attachments.m_vRefObj = m_attachments.m_vRefObj;
  clone.m_animation.m_usedata = m_animation.m_usedata;
  using enum eFeatureType;
  // Copied only where both displays have the feature; none is created for it.
  for (const eFeatureType slot : {eFT_Colorful, eFT_FindPath, eFT_AferImage, eFT_Shadow})
    if (m_arrFeatures[slot] && clone.m_arrFeatures[slot])
      m_arrFeatures[slot]->CloneTo(clone.m_arrFeatures[slot].get(), false);
  if (auto* events = clone.findFeature<AnimationEventFeature>(); events && m_animation.m_usedata)
    events->SetUseData(*m_animation.m_usedata);

  clone.m_motion.m_vAbsSize = m_motion.m_vAbsSize;
  m_look.copyHeadLightTo(clone.m_look);
  clone.m_visibility.m_ImportantedObject = m_visibility.m_ImportantedObject;
  // Only the switched-off state is handed on; otherwise the clone keeps what it has. The same goes
  // for visibility in the next line, which is only ever turned on.
  if (m_look.m_shadowOff) clone.m_look.setCastShadow(false);
  if (m_visibility.IsShowing()) clone.m_visibility.SetVisible(true);
  clone.m_visibility.SetShow(m_visibility.IsToBeShown());  // an effect that hides him for a moment doesn't end for it
}

// For the object manager

bool DisplayObjectVx::Update(float fTime, float fDTime) {
  // Has to come before the next check: undressing happens after WillDestroy, when the rest of the
  // update is skipped.
  if (bDelayDestroy) undress(fTime, fDTime);
  if (m_WillDestroy) return true;
  if (!node()) return false;
  m_condition.Update();
  eachFeature([&](Feature& feature) { feature.Update(fTime, fDTime); });
  return true;
}

// Its model is used again by others.
void DisplayObjectVx::undress(float fTime, float fDTime) {
  auto* suit = findFeature<EquipFeature>();
  if (!suit) return;
  bDelayDestroy = false;  // also when that throws
  suit->Update(fTime, fDTime);
  // Undressing goes on in the next update only while a loaded model still wears something to be
  // changed. If the model never loaded, the wait ends after this one pass.
  bDelayDestroy = m_objCreated && node() && !suit->ChangeOver();
}

bool DisplayObjectVx::LateUpdate(float fTime, float fDTime) {
  if (m_WillDestroy) return true;
  if (!node()) return false;
  if (auto* points = findFeature<VPFeature>()) points->LateUpdate();
  return true;
}

void DisplayObjectVx::PrepareRender() {
  if (m_WillDestroy || !node()) return;
  // The points are updated a second time in the frame, after LateUpdate has done it once.
  if (auto* points = findFeature<VPFeature>()) points->LateUpdate();
  if (auto* shadow = findFeature<ShadowFeature>()) shadow->PlaceBlob();
}

void DisplayObjectVx::WillDestroy() {
  // A second call does nothing.
  if (std::exchange(m_WillDestroy, true)) return;
  // One that still hangs on another display is only reported; the ending goes on.
  if (const auto* attach = findFeature<AttachFeature>(); attach && attach->AttchToHandle() != 0)
    LDebug::Error("被挂接的形象不能直接销毁，需要先detach再去销毁， 形象资源名= ", m_display->_sResName);
  eachFeature([](Feature& feature) { feature.WillDestroy(); });
  if (m_object) m_object->SetActive(false);
  m_equipment.RemoveAllEquipment();
  // Only a display with an EquipFeature has to wait; Update clears the mark once the equipment is
  // off.
  if (findFeature<EquipFeature>()) bDelayDestroy = true;
}

void DisplayObjectVx::Destroy() {
  if (m_bDestroyed) return LDebug::Error("display对象被重复删除");
  // Set here too, for a display destroyed without WillDestroy; it makes the callbacks and
  // ChangeDisplayID turn back.
  m_WillDestroy = true;
  // Those who wait for the end still find the object and features in place. The list is moved out
  // before it runs, so they can't alter it meanwhile, and whatever they add is cleared next.
  std::exchange(m_onDestoryed, {})(*this);
  m_onDestoryed.clear();
  m_condition.Destroy();

  // All features are ended before the first is freed, so one may still reach another.
  eachFeature([](Feature& feature) { feature.Destroy(); });
  if (m_animObj) m_animObj->ResetAnimation();
  m_arrFeatures = {};
  // From here on install throws, and a second Destroy is only reported.
  m_bDestroyed = true;
  m_attachments.m_vRefObj.clear();
  m_animation.m_usedata.reset();
  deleteMainObject();
  // deleteMainObject has taken the light off the model, so it must be destroyed by itself.
  destroy(m_look.headSceneLight);

  // Lets go of whatever the callbacks hold, as the display may live on in somebody's reference.
  m_onCreated.clear();
  m_onMoveEnd = nullptr;
  m_bMergeOver = m_visibility.m_bShield = m_visibility.m_ImportantedObject = false;
}

}  // namespace client
