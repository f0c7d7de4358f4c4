// Loading, sleeping, reviving and ending.
#include "objects/engine/ObjectWrapper.h"

#include <utility>

#include "components/GameObjectOption.h"
#include "core/LDebug.h"
#include "core/config/EngineQualitySet.h"
#include "core/config/GlobalConfig.h"
#include "core/math/MathEx.h"
#include "platform/registry/registry.h"
#include "resources/ResourceSingleton.h"

namespace client {

int32_t ObjectWrapper::s_nFrameObjectInitNums = EngineQualitySet::s_InitObjectSpeed;
int32_t ObjectWrapper::s_nFrameObjectInstan = EngineQualitySet::s_InstObjectSpeed;

ObjectWrapper::ObjectWrapper(uint32_t handle, OnCreated notify, eObjectType type, ObjectBaseInfo* info)
    : EngineObject(handle, info, type, std::move(notify), info->m_strName) {}

GameObjectOption* ObjectWrapper::GetOption() const { return m_goo.get(); }
void ObjectWrapper::SetOption(GameObjectOption& option) { m_goo = &option; }

// --- A frame's shares

void ObjectWrapper::ResetInitNum() {
  s_nFrameObjectInitNums = EngineQualitySet::s_InitObjectSpeed;
  s_nFrameObjectInstan = EngineQualitySet::s_InstObjectSpeed;
}

// The count goes down before the importance is asked, so an important one uses up a share as well,
// and passes even when none is left.
bool ObjectWrapper::CanInited() const { return --s_nFrameObjectInitNums > 0 || m_ImportObjectWrapper; }

bool ObjectWrapper::CanInst() {
  constexpr float kMostSeconds = 0.012f;
  return s_nFrameObjectInstan-- >= 1 && GlobalConfig::s_fInstGameObjectElsp <= kMostSeconds;
}

void ObjectWrapper::SetImportObjectWrapper(bool important) {
  m_ImportObjectWrapper = important;
  if (m_goo) m_goo->_bImportRenderObject = important;
}

// --- Becoming ready

bool ObjectWrapper::Update(float, float) {
  // The steps follow each other in one call: a wanted object can ask for its resource and be
  // instantiated in the same update, if that is loaded by then. A revived one still has its node
  // and takes no share.
  if (state() == ObjectState::Revived) InitReadyObject();
  if (state() == ObjectState::Wanted) {
    if (!CanInited()) return false;
    requestResource();
  }
  if (state() == ObjectState::Loading && m_res) {
    m_fObjectInitProcess = m_res->GetDownLoadProcess() * 0.7f;
    // CanInst comes last because asking takes a turn, and an object whose resource isn't loaded
    // must not use one up.
    if (!m_onResourceLoaded && m_res->IsLoaded() && CanInst()) ResourceLoaded(m_res);
  }
  UpdateDelay();
  return state() != ObjectState::Sleeping;
}

bool ObjectWrapper::IsLoadFailed() const {
  return state() == ObjectState::Failed ||
         (state() == ObjectState::Loading && (!m_res || (m_res->IsLoadEnd() && !m_res->IsLoaded())));
}

void ObjectWrapper::requestResource() {
  // Entered before the request, since ResourceLoaded refuses any other state and would turn down a
  // call that came before the request returns.
  enter(ObjectState::Loading);
  m_nResID = m_ObjectInfo->m_uResID;
  m_res = ResourceSingleton::Inst()->LoadResourceByID(m_nResID, m_onResourceLoaded, m_ObjectInfo->m_uDownWeigth);
  if (m_res) return;
  enter(ObjectState::Failed);
  LDebug::Error(IsStaticObject() ? "can\"t find res "
                                 : "can't find res " + m_ObjectInfo->m_strResName + " ,m_ObjectInfo.m_uResID=",
                m_nResID);
}

void ObjectWrapper::ResourceLoaded(const ResourcePtr& res) {
  if (state() != ObjectState::Loading) return LDebug::Error("can not be here!");
  removeDefaultModel();
  bool made = false;
  try {
    made = _GetGameObjectByRes(res);
  } catch (...) {
    enter(ObjectState::Failed);  // once is enough
    throw;
  }
  // The state changes before the steps below, as _SetAlpha and AskCategory look at IsInited and
  // would pass over the record's values.
  enter(made ? ObjectState::Ready : ObjectState::Failed);
  if (!made) return;
  _SyncBone();
  _UpdateObjectInfo(res);
  OnInited();
}

bool ObjectWrapper::_GetGameObjectByRes(const ResourcePtr& res) {
  const Value instance = res->InstantiateGameObjectAndCombine(m_ObjectInfo->m_eCulllayer);
  m_Object = InstanceAs<SceneObject>(instance);
  if (!m_Object) {
    // An instance that is no SceneObject goes back to the resource, as nothing here would hold it.
    if (!instance.isNone()) res->DestroyGameObject(instance);
    LDebug::Error("no object can be made of the resource ", res->GetOrgName());
    return false;
  }
  m_goo = m_Object->get<GameObjectOption>();
  if (!m_goo) {
    m_goo = &m_Object->add<GameObjectOption>();
    m_goo->CatchComponent(m_Object->transform(), true);
    m_goo->Optimize();
  }
  m_goo->_bImportRenderObject = m_ImportObjectWrapper;
  m_goo->_fUpdateScale = m_fUpdateScale;
  m_goo->_iEngineObjectHandle = m_uHandle;
  m_fObjectInitProcess = 0.7f;
  m_strOrigName = res->GetOrgName();
  return true;
}

void ObjectWrapper::_UpdateObjectInfo(const ResourcePtr&) {
  if (m_ObjectInfo->m_ColliderParams) UpdateCollider();
  applyRecord();
}

void ObjectWrapper::_ReSetResInfo(const ResourcePtr&) {
  applyRecord();
  if (m_goo) m_goo->OnVisibleChange();  // its last owner's category may have hidden it
}

// Brings the record to a node that has its defaults, either new or put back by restoreLook; so a
// sorting order of 0, an alpha of 1 and a missing tint needn't be written. The shader comes before
// the colour and that before the alpha, because _SetColor undoes the alpha. The mask must be on
// the node before AskCategory reads it there, and _Show needs that answer.
void ObjectWrapper::applyRecord() {
  m_fObjectInitProcess = 1;
  __InnerSetPos();
  __InnerSetScale();
  __InnerSetEuler();
  if (m_ObjectInfo->m_nSortingOrder != 0) SetSortingOrder(m_ObjectInfo->m_nSortingOrder);
  _SetShader();
  if (m_ObjectInfo->IsTinted()) _SetColor();
  if (m_ObjectInfo->m_fAlpha != 1) _SetAlpha();
  setROVMask(m_ObjectInfo->m_uROV);
  m_bCategoryHidden = AskCategory();
  _Show();
  _SetActive();
}

void ObjectWrapper::OnInited() {
  // Taken out before the call, so that it can't run a second time for the same owner.
  std::exchange(m_InitNotify, {})(*this, uint32_t(m_ObjectInfo->m_uUserData), Value(m_ObjectInfo->m_UserObject));
}

void ObjectWrapper::InitReadyObject() {
  enter(ObjectState::Ready);
  _ReSetResInfo(m_res);
  OnInited();
}

// --- The model that stands in

void ObjectWrapper::UseDefaultResource(const ResourcePtr& res) {
  const bool waits = state() == ObjectState::Wanted || state() == ObjectState::Loading;
  if (!res || !res->IsLoaded() || m_DefaultObject || !waits) return;
  m_DefaultObject = InstanceAs<SceneObject>(res->InstantiateGameObjectAndCombine(m_ObjectInfo->m_eCulllayer));
  if (!m_DefaultObject) return;
  m_defaultRes = res;
  m_DefaultObject->transform().setLocalPosition(nodePosition());
  m_DefaultObject->transform().setLocalScale(GetScale() * m_vLogicSize);
  m_DefaultObject->transform().setLocalEuler({});
  m_DefaultObject->setActive(IsActive() && IsShow() && !IsShield());
}

void ObjectWrapper::removeDefaultModel() {
  if (m_DefaultObject) m_DefaultObject->setActive(false);
  // Only the resource that made the model can take it back, so it was kept beside it until now.
  if (m_defaultRes) std::exchange(m_defaultRes, nullptr)->DestroyGameObject(m_DefaultObject);
  m_DefaultObject = nullptr;
}

// --- Active, later

void ObjectWrapper::SetActive(bool active) {
  if (active == m_ObjectInfo->m_bActive) return;
  m_ObjectInfo->m_bActive = active;
  if (IsInited()) _SetActive();
}

void ObjectWrapper::SetDelay(float min, float max) {
  m_needDelay = true;
  m_delayMax = MathEx::RandomMinMax(min, max);
  m_delay = 0;
  SetActive(false);
}

void ObjectWrapper::UpdateDelay() {
  if (!m_needDelay || !IsInited()) return;
  // Counts only once the object is ready, so loading takes nothing off the delay. With 300 drawn
  // and frames of 100, the sum reaches 300 in the third update and exceeds it in the fourth, which
  // activates the object.
  m_delay += GlobalConfig::DTime_Ms();
  if (m_delay <= m_delayMax) return;
  m_needDelay = false;
  SetActive(true);
}

void ObjectWrapper::setUpdateScale(float scale) {
  if (MathConsts::NumberEqual(scale, m_fUpdateScale)) return;
  m_fUpdateScale = scale;
  m_bUpdateScaleChanged = true;
}

// --- Sleeping and reviving

bool ObjectWrapper::CanRevive() const {
  // A node that was once set and is gone was ended from outside. An object that never had one
  // passes here; PushToPool asks IsInited for that.
  return !IsDestroyed() && !(m_Object.everSet() && !m_Object) && !(m_res && m_res->IsOutdated());
}

void ObjectWrapper::SetDeepSleep() {
  *m_oPickResult = {};
  m_InitNotify = nullptr;
  _SetSleep();
  enter(ObjectState::Sleeping);
  // Named with its class, so that no subclass's override runs.
  ObjectWrapper::setUpdateScale(1);
}

void ObjectWrapper::Revive(uint32_t handle, ObjectBaseInfo* info, OnCreated notify) {
  // From here on m_ObjectInfo is the new owner's; the old record, which PutToSleep emptied, goes
  // back.
  ObjectBaseInfo::GiveBack(std::exchange(m_ObjectInfo, info));
  m_uHandle = handle;
  m_InitNotify = std::move(notify);
  m_world = info->m_worldType;
  m_vLogicSize = {1, 1, 1};
  m_vShake = {};
  m_led.reset();
  m_fHeightOffset = 0;
  m_needDelay = false;
  SetImportObjectWrapper(false);
  SetReviveHandle(handle);
  restoreLook();
  RealRevive();
  SetCullLayer(info->m_eCulllayer);
  // Unlike for a new node, done without parameters too, as the node may still have the last
  // owner's collider.
  UpdateCollider();
  // Not ready yet: the new owner can go on changing the record, and InitReadyObject then brings
  // all of it to the node at once.
  enter(ObjectState::Revived);
}

void ObjectWrapper::SetReviveHandle(uint32_t handle) {
  if (m_goo) m_goo->_iEngineObjectHandle = handle;
}

void ObjectWrapper::UpdateCollider() {
  if (m_goo) m_goo->SetCollider(m_ObjectInfo->m_ColliderParams.get());
}

// --- The end

void ObjectWrapper::Destroy() {
  if (IsDestroyed()) return;
  if (state() == ObjectState::Wanted) RemoveRealDestroyNotify({});  // it never was one
  enter(ObjectState::Ended);
  m_arrBone = {};
  m_oPickResult->_oCustom = {};
  // The node goes back to the resource that made it, so this must come before releaseResource lets
  // go of m_res.
  _DestroyInnerObject();
  releaseResource();
  EngineObject::Destroy();
}

void ObjectWrapper::_DestroyInnerObject() {
  // Written directly, since SetActive could call _SetActive for a node that is about to go.
  m_ObjectInfo->m_bActive = false;
  if (m_Object.everSet() && m_res) m_res->DestroyGameObject(m_Object);
  m_Object = nullptr;
  m_goo = nullptr;
  removeDefaultModel();
}

void ObjectWrapper::releaseResource() {
  ResourceSingleton* resources = ResourceSingleton::Inst();
  if (m_res && resources) resources->UnLoadResource(m_res, m_onResourceLoaded);
  m_res = nullptr;
  m_nResID = 0;
}

}  // namespace client
