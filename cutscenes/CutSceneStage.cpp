/*
 * Connects cuts to the cameras, the interface and the displays of the client. A cut plays either
 * in the main world or in one of its own, and UseCameraOf and BackToMainCamera switch between
 * their cameras. Views are put on one of two layers, and ShowGameUI sets the UI camera to draw the
 * matching one. Displays are requested by row; once keys have moved a node, TellDisplayItsPlace
 * passes the new place on, and PoseOf reads it back. Apart from CutSceneUILayer and ObjectPose
 * nothing here keeps state: the singletons hold it.
 */
#include "cutscenes/CutSceneStage.h"

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "cutscenes/data/CutSceneData.h"
#include "objects/ObjectSingleton.h"
#include "objects/UIObjectSingleton.h"
#include "objects/displays/DisplayObjectInfo.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/sound/SoundSingleton.h"
#include "objects/tables/DisplayConfigCsv.h"
#include "platform/registry/registry.h"
#include "render/RenderSingleton.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIRoot.h"
#include "ui/views/UIShowFacade.h"

namespace client {

namespace {

constexpr const char* kUIRoot = "uiroot";

RenderSingleton& render() { return *RenderSingleton::Inst(); }

// The list can hold references whose root is gone, so the first one that is still set is taken.
Transform* uiRoot() {
  for (const Ref<UIRoot>& root : UIRoot::list())
    if (root) return &root->transform();
  return nullptr;
}

void switchOff(eWorldType world) {
  if (Camera* camera = render().GetCamera(world)) camera->object().setActive(false);
}

}  // namespace

ObjectPose::ObjectPose(const SceneObject* from) {
  if (!from) return;
  // Place and turn are those in the world, but the scale is relative to the parent. Under another
  // parent PutOn therefore keeps place and turn, while the visible size can differ.
  position = from->transform().position();
  rotation = from->transform().rotation();
  scale = from->transform().localScale();
}

void ObjectPose::PutOn(SceneObject& object) const {
  object.transform().setPosition(position);
  object.transform().setRotation(rotation);
  object.transform().setLocalScale(scale);
}

// Cameras

CameraWorld& CutSceneStage::WorldOf(const CutSceneSettings& cut) {
  if (!render().GetCamera(cut.WorldType())) {
    const auto world = std::make_shared<CameraWorld>(cut.WorldType());
    // The root is switched off before the world is added, so that a world that is only being
    // prepared draws nothing. UseCameraOf switches the camera on later.
    Ref<SceneObject>(world->GetRoot())->setActive(false);
    Camera& camera = *Ref<Camera>(world->GetCamera());
    camera.depth = 0;
    if (SoundSingleton* sounds = SoundSingleton::Inst()) sounds->SetupAudioListener(camera.object());
    render().AddCameraWorld(world);
  }
  return *render().GetCameraWorld(cut.WorldType());
}

void CutSceneStage::UseCameraOf(const CutSceneSettings& cut) {
  // WorldOf comes first because it may have to make the world whose camera is used here.
  Camera& camera = *Ref<Camera>(WorldOf(cut).GetCamera());
  switchOff(cut.mbTrueWorld ? eWorldType::eCutSceneWorld : eWorldType::eTrueWorld);
  // The main camera keeps its own settings. The camera of the cutscene world gets its mask anew
  // for each cut, as the last cut may have wanted another, and takes hdr and msaa from the main
  // camera, which must exist here.
  if (!cut.mbTrueWorld) {
    const eWorldType seen = cut.mOnlyCutScene ? eWorldType::eOnlyCutScene : eWorldType::eCutSceneWorld;
    camera.cullingMask = uint32_t(WorldMask::GetWorldCullMask(seen));
    camera.hdr = Ref<Camera>(render().GetMainCamera())->hdr;
    camera.msaa = Ref<Camera>(render().GetMainCamera())->msaa;
  }
  camera.object().setActive(true);
  // A cut that shows nothing but itself leaves the active scene camera as it was, though its own
  // camera is on.
  if (cut.mbTrueWorld || !cut.mOnlyCutScene) render().SetCurActiveSceneCamera(&camera);
}

void CutSceneStage::BackToMainCamera() {
  switchOff(eWorldType::eCutSceneWorld);
  Camera* main = render().GetMainCamera();
  if (main) main->object().setActive(true);
  // Without a main camera this sets null, so the cut's camera doesn't stay the active one.
  render().SetCurActiveSceneCamera(main);
}

// The interface

bool CutSceneStage::HasUIRoot() { return uiRoot() != nullptr; }

bool CutSceneStage::IsUIRootAwaited() {
  return UIObjectSingleton::Inst() && UIObjectSingleton::Inst()->IsAwaited(kUIRoot);
}

bool CutSceneStage::AskForUIRoot() {
  if (UIObjectSingleton::Inst() && !HasUIRoot() && !IsUIRootAwaited()) UIShowFacade::InitRoot(0);
  // Asked again because InitRoot may have brought the root at once or only started its loading;
  // both count as success. Without a UIObjectSingleton nothing is requested, and only a root that
  // is already there helps.
  if (HasUIRoot() || IsUIRootAwaited()) return true;
  LDebug::Error("CutScenesSingleton: the template of the UI root was not found, please check the resources");
  return false;
}

Camera* CutSceneStage::UICamera() {
  if (!HasUIRoot()) return nullptr;
  // Only direct children of the root are looked at, and the first one named "Camera" decides, even
  // if it has no camera component.
  for (const Transform* child : uiRoot()->children()) {
    if (child->object().name() != "Camera") continue;
    auto* camera = child->object().get<Camera>();
    if (!camera) LDebug::Error("CutScenes.InitUI uicamera not exist！");
    return camera;
  }
  return nullptr;
}

void CutSceneStage::ShowGameUI(bool shown) {
  if (Camera* camera = UICamera()) camera->cullingMask = shown ? eWorldMask::eUI : eWorldMask::eUICutScene;
}

// Views of a cut with mbNeedGameUI hang directly under the UI root and not under this layer, so
// this doesn't reach them.
CutSceneUILayer::~CutSceneUILayer() { destroy(mCutSceneUILayer); }

Transform& CutSceneUILayer::SetUILayerTrue(Transform* root) {
  // The layer is made with the first view that needs it and then reused; the root counts only at
  // that moment.
  if (!mCutSceneUILayer) {
    mCutSceneUILayer = SceneObject::make("cutSceneUILayer");
    mCutSceneUILayer->setLayer(eCullLayerDefine::eCL_UICutScene);
    mCutSceneUILayer->transform().setParent(root, Transform::Keep::Local);
    mCutSceneUILayer->add<UIPanel>();
  }
  mCutSceneUILayer->setActive(true);
  return mCutSceneUILayer->transform();
}

SceneObject* CutSceneUILayer::Instantiate(Resource& view, const CutSceneSettings& cut) {
  // The layer has to agree with the mask that ShowGameUI sets: with mbNeedGameUI the view lies
  // among the game's views, else on the layer that stays visible when those are hidden.
  const eCullLayerDefine layer = cut.mbNeedGameUI ? eCullLayerDefine::eCL_UI : eCullLayerDefine::eCL_UICutScene;
  auto* object = InstanceAs<SceneObject>(view.InstantiateGameObjectAndCombine(layer));
  if (!object) return nullptr;
  object->transform().setParent(cut.mbNeedGameUI ? uiRoot() : &SetUILayerTrue(uiRoot()), Transform::Keep::Local);
  object->setLayerOfAll(layer);
  return object;
}

// Displays

DisplayObjectVx* CutSceneStage::CreateDisplay(int32_t displayId, eWorldType world, bool important,
                                              const OnInitedDisplayObject& ready, const char* noRow,
                                              const char* notMade) {
  // The row is checked before a request is taken, so an unknown id leaves nothing to give back.
  if (!DisplayConfigCsv::Table()->GetDisplayCSV(displayId)) return LDebug::Error(noRow, displayId), nullptr;
  DisplayObjectInfo* request = DisplayObjectInfo::Take();
  request->_displayID = displayId;
  request->_ShaderID = 8;
  request->_ImportDisplayer = important;
  request->_world = world;
  ObjectSingleton& objects = *ObjectSingleton::Inst();
  const uint32_t handle = objects.CreateDisplayObject(request, 0, {}, ready, {}, {});
  DisplayObjectVx* display = objects.GetDisplayObject(handle);
  if (display) return display;
  LDebug::Error(notMade, displayId);
  // The handle was given out although no display stands behind it, so it is returned here.
  objects.DeleteDisplayObject(handle);
  return nullptr;
}

DisplayObjectVx* CutSceneStage::CreateRole(int32_t displayId, eWorldType world, const OnInitedDisplayObject& ready) {
  return CreateDisplay(displayId, world, true, ready, "形象信息没找到 ",
                       "ObjectSceneItem._ResOnLoaded m_curObj = null!  mDisplayId = ");
}

Vec3 CutSceneStage::SizeOf(const DisplayObjectVx* display) {
  const DynamicObject* object = display ? display->_GetInnerObject() : nullptr;
  return object ? object->GetLogicSize() : Vec3(1);
}

void CutSceneStage::TellDisplayItsPlace(DisplayObjectVx& display, bool borrowed) {
  if (!display.IsInited() || !display.node()) return;
  // The pose is saved before the display is told, since telling it can move the node. PutOn below
  // then puts the node back where the keys had it.
  const ObjectPose pose(display.node());
  const Transform& node = display.node()->transform();
  if (borrowed) {
    display._GetInnerObject()->Lead({node.localPosition(), node.localEuler()});
  } else {
    const Vec3 turn = node.euler();
    display.motion().SetPosXYZ(pose.position.x, pose.position.y, pose.position.z);
    display.motion().SetDirectionXYZ(turn);
  }
  // Read after the display has been told, so in a 2D game the node ends with the turn that the
  // display gave it, and only place and scale come from the keys.
  const Quat own = node.rotation();
  pose.PutOn(*display.node());  // without the height offset of its row
  if (GlobalConfig::Is2DGame()) display.node()->transform().setRotation(own);
}

ObjectPose CutSceneStage::PoseOf(const DisplayObjectVx& display) {
  ObjectPose pose(display.node());
  // In 2D the node's turn isn't that of the keys, as TellDisplayItsPlace leaves the display's own
  // there. The inner object must exist in that case.
  if (GlobalConfig::Is2DGame()) pose.rotation = quatFromEuler(display._GetInnerObject()->nodeTurn());
  return pose;
}

}  // namespace client
