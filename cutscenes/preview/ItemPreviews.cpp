/*
 * Brings the camera, the roles and the views of a cut to any given time. UpDate() passes the time
 * to the show() of the item's class, which compares what it built last with the record and the
 * cut, builds anew where they differ, and hands the time on to the key previews in keyList.
 * InitItem() fills that list and Destroy() empties it, so a rebuild calls Destroy() first. Models
 * and views arrive through callbacks; until then the time waits in curTime, and the callback shows
 * it.
 */
#include "cutscenes/preview/ItemPreviews.h"

#include "core/LDebug.h"
#include "cutscenes/CutSceneFactory.h"
#include "objects/displays/DisplayObjectVx.h"
#include "platform/gfx/anim/animator.h"
#include "platform/registry/registry.h"
#include "render/CameraWorld.h"
#include "resources/ResourceSingleton.h"

namespace client {

// All items

void BaseItemPreview::SetItemData(CutSceneItemBaseData& record) {
  // The subclasses cast the record to their own type without a check, so one of another type must
  // not get in.
  if (record.ItemType() != m_itemData->ItemType()) throw OutOfRange("the record is of another type than its preview");
  m_itemData = &record;
}

void BaseItemPreview::InitItem() {
  using enum eCutSceneKeyType;
  isInTrueWorld = csData().mbTrueWorld;
  itemData().setReSortRequest(false);
  itemData().SetAnalyseRequestFalse();
  const auto add = [this](eCutSceneKeyType type) {
    if (auto keys = CutSceneFactory::CreateKeyPreview(type, *this))
      keyList.try_emplace(keys->PreviewKeyType, std::move(keys));
  };
  // A camera clip is shown through the previews for position and rotation. Should the list name
  // these as well, try_emplace keeps the first preview of each type.
  for (const eCutSceneKeyType type : itemData().KeyTypeList())
    type == eCamClip ? add(ePosition), add(eRotation) : add(type);
}

void BaseItemPreview::UpDate(float currentTime) {
  if (!commanderPreview.mbActive && !commanderPreview.mbPause) show(currentTime);
}

void BaseItemPreview::showKeys(float currentTime) {
  for (const auto& [type, keys] : keyList) keys->MainpulateKey(currentTime);
}

void BaseItemPreview::SetItemActive(bool isActive, float) {
  if (_innerObj) _innerObj->setActive(isActive);
}

void BaseItemPreview::Destroy() {
  // The member is emptied before the previews clean up, and they are freed after the loop. Below,
  // _innerObj is only let go: the camera belongs to its world, and roles and views deal with their
  // own objects before they call this.
  for (const auto& [type, keys] : std::exchange(keyList, {})) keys->DestroyData();
  _innerObj = nullptr;
}

// The camera

void CameraPreview::InitItem() {
  BaseItemPreview::InitItem();
  isOnlyCutScene = csData().mOnlyCutScene;
  CutSceneStage::UseCameraOf(csData());
  Camera& camera = *Ref<Camera>(CutSceneStage::WorldOf(csData()).GetCamera());
  _innerObj = &camera.object();
  const auto& record = static_cast<const CameraCutSceneData&>(itemData());
  camera.orthographic = record.m_bOrthographic;
  camera.fieldOfView = record.m_Fov;
  camera.orthographicSize = record.m_OrthSize;
  camera.farPlane = record.m_FarClip;
  camera.nearPlane = record.m_NearClip;
  camera.background = record.m_Color;
}

void CameraPreview::show(float currentTime) {
  // Both settings decide which camera is used, so a change of either means fetching it again.
  if (worldChanged() || isOnlyCutScene != csData().mOnlyCutScene) {
    Destroy();
    InitItem();
  }
  // Both ends count here, whereas a view is already gone at its m_fEnd.
  const bool inTime = currentTime >= itemData().m_fBegin && currentTime <= itemData().m_fEnd;
  SetItemActive(inTime, currentTime);
  if (inTime) showKeys(currentTime);
}

void CameraPreview::ProhibitSceneCams() {
  float highest = -1, second = -1;
  for (Camera* camera : Camera::all()) {
    second = std::exchange(highest, std::max(highest, camera->depth));
    if (camera != CutSceneStage::UICamera()) camera->object().setActive(false);
  }
  if (!_innerObj) return;
  CutSceneStage::UseCameraOf(csData());
  _innerObj->get<Camera>()->depth = (highest + second) / 2;
}

// Roles

void ObjectPreview::InitItem() {
  constexpr int32_t kNoDisplay = -1;
  BaseItemPreview::InitItem();
  const ObjectCutSceneData& record = GetObjItemData();
  curIsInited = true;
  curDisplyID = record.mDisplayId;
  if (curDisplyID != kNoDisplay)
    _displayObj =
        CutSceneStage::CreateRole(curDisplyID, csData().WorldType(), bind<&ObjectPreview::OnResourseLoaded>(this));
  // A placeholder stands in while the model loads, and for good where the record has no display.
  // If CreateRole() gives nothing, there is no object at all.
  if (curDisplyID == kNoDisplay || _displayObj.get()) _innerObj = SceneObject::make("Fake" + record.mDisplayName);
  if (_innerObj) _innerObj->transform().setLocalScale(CutSceneStage::SizeOf(_displayObj.get()));
  commanderPreview.mRoleManager.AddRole(record);
  commanderPreview.mRoleManager.SetRoleInfo(record.mRoleEditId, _displayObj.get(), _innerObj.get());
}

void ObjectPreview::OnResourseLoaded(DisplayObjectVx& display, int32_t, const Value&) {
  if (resourceLoaded || !display.node()) return;
  resourceLoaded = true;
  // The model takes over the placeholder's pose, which has to be read before the next line
  // destroys it. From then on _innerObj is the display's own node.
  ObjectPose(_innerObj.get()).PutOn(*display.node());
  destroy(std::exchange(_innerObj, display.node()));
  display.animation().SetUseAnimationEventTree(false, 0);
  display.animation().SetAniCullingAlwaysType();
  display.visibility().EnablePhysicsFeature(false);
  display.visibility().SetVisible(true);
  commanderPreview.mRoleManager.SetRoleInfo(GetObjItemData().mRoleEditId, &display, _innerObj.get());

  // All keys are analysed right below, so changes noted until now are settled; left in place, they
  // would make show() analyse them again.
  itemData().keyChange = {};
  for (const auto& [type, keys] : keyList) keys->AnalyseKeyData();
  // show() stopped early while there was no model, so the last time asked for is shown now.
  show(curTime);
}

void ObjectPreview::show(float currentTime) {
  curTime = currentTime;
  if (!curIsInited) InitItem();
  if (itemData().ReSortRequest()) commanderPreview.mNeedReSort = true;
  itemData().setReSortRequest(false);
  // Another display id also changes the order and structure of the items; a change of world only
  // needs the display made anew. Either way this call ends here, and OnResourseLoaded() shows
  // curTime once the model is there.
  if (const bool otherDisplay = curDisplyID != GetObjItemData().mDisplayId; otherDisplay || worldChanged()) {
    if (otherDisplay) commanderPreview.mNeedReSort = commanderPreview.mNeedReStructure = true;
    return CutDisplay();
  }
  if (!DisplayObj()) return;

  for (const auto& [type, keys] : keyList) {
    // Read before the test below, which clears the change flag in any case, so neither source of a
    // request hides the other.
    const bool asked = itemData().GetAnalyseRequest(type);
    if (!std::exchange(itemData().keyChange[type], false) && !asked) continue;
    keys->AnalyseKeyData();
    if (type == eCutScenePreviewKeyType::eRotKeyPreview) commanderPreview.mNeedReSort = true;
  }
  // A role appears a hundredth of a second early: with m_fBegin at 2 it shows at 1.995 but not at
  // 1.99. The end itself still counts.
  const bool inTime = curTime > itemData().m_fBegin - 0.01f && curTime <= itemData().m_fEnd;
  CutSceneStage::TellDisplayItsPlace(*DisplayObj());
  SetItemActive(inTime, curTime);
  if (inTime) showKeys(curTime);
}

void ObjectPreview::SetItemActive(bool isActive, float time) {
  BaseItemPreview::SetItemActive(isActive, time);
  if (DisplayObjectVx* display = DisplayObj()) display->visibility().SetShow(isActive);  // for its shadow
  if (const auto found = keyList.find(eCutScenePreviewKeyType::eAnimKeyPreview); found != keyList.end())
    static_cast<AnimKeyPreview&>(*found->second).SetHorseActive(isActive);
}

void ObjectPreview::Destroy() {
  // Until the model has loaded, _innerObj is the placeholder made here and must be destroyed here.
  // Afterwards it is the display's node and is left to _displayObj.
  if (!std::exchange(resourceLoaded, false)) destroy(_innerObj);
  _displayObj.Delete();
  CutSceneRoleManager& roles = commanderPreview.mRoleManager;
  if (roles.Has(GetObjItemData().mRoleEditId)) roles.DestroyRole(GetObjItemData().mRoleEditId);
  BaseItemPreview::Destroy();
}

// Views

void UIPreview::show(float currentTime) {
  curTime = currentTime;
  // Outside its time a view doesn't exist at all. Destroy() sets resID to 0, so the next time
  // inside the range differs from the record's id and loads the view again.
  if (curTime < itemData().m_fBegin || curTime >= itemData().m_fEnd) return Destroy();
  if (resID != uiData().mUIResID) {
    Destroy();
    CreateEntity();
  }
  showKeys(curTime);
  // A view of 3 seconds has 30 * 3 + 2 = 92 frames, so stopTime() is 91 / 30, just past its end.
  for (const Ref<Animator>& animator : uiAnimator)
    if (animator) animator->seek(std::min(curTime - itemData().m_fBegin, stopTime()));
}

void UIPreview::SetItemActive(bool isActive, float time) { isActive ? show(time) : Destroy(); }

void UIPreview::CreateEntity() {
  resID = uiData().mUIResID;
  if (resID == 0) return;
  uiResource = ResourceSingleton::Inst()->LoadResourceByID(resID, bind<&UIPreview::OnUIResLoaded>(this), 1);
  if (!uiResource)
    LDebug::Error("UIItem.Start 根据资源ID加载资源失败，resID = ", resID);
  else if (uiResource->IsLoaded())
    OnUIResLoaded(uiResource);
}

void UIPreview::OnUIResLoaded(const ResourcePtr& res) {
  _innerObj = commanderPreview.mCutSceneUILayer.Instantiate(*res, csData());
  if (!_innerObj) return;
  ObjectPose(nullptr).PutOn(*_innerObj);
  _innerObj->setActive(true);
  for (Animator* animator : _innerObj->getAllInChildren<Animator>()) {
    animator->setEnabled(false);  // it would go on by itself
    animator->seek(curTime - itemData().m_fBegin);
    uiAnimator.emplace_back(animator);
  }
}

void UIPreview::Destroy() {
  // The instance is given back through the resource it came from, so this must come before
  // uiResource is emptied.
  if (_innerObj) uiResource->DestroyGameObject(Ref<Object>(_innerObj));
  ResourceSingleton::Inst()->UnLoadResource(std::exchange(uiResource, nullptr), bind<&UIPreview::OnUIResLoaded>(this));
  uiAnimator.clear();
  resID = 0;
  BaseItemPreview::Destroy();
}

}  // namespace client
