#include "app/login/ActionController.h"

#include <algorithm>

#include "app/login/OriginSceneManager.h"
#include "app/util/HttpUtils.h"
#include "components/fx/CameraFacing.h"
#include "core/Classes.h"
#include "core/config/GlobalConfig.h"
#include "objects/ObjectSingleton.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/object/find.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "render/post/Blooms.h"

namespace client {

namespace {

// The heights at which shadows lie.
constexpr float kCreateFloor = 0.64f, kChooseFloor = 0.06f;

void show(const Ref<SceneObject>& object, bool shown) {
  if (object) object->setActive(shown);
}

// Effects face its camera, when that has a CameraRotation, and not the world's.
void showRoot(const Ref<SceneObject>& root) {
  show(root, true);
  if (root) FaceCamera::SetCameraRot(*root);
}

}  // namespace

void ActionController::onCreated() {
  _deviceLevel = GlobalConfig::GetDeviceLevel();
  logInfo("deviceLevel = " + toText(_deviceLevel));
  if (_deviceLevel < 1) spareWeakDevice();
  resetAllState();
  OriginSceneManager::GetIns().SetActionController(*this);
}

void ActionController::spareWeakDevice() {
  if (const SceneObject* environment = findActive("SceneEnv_cj/SceneEnv")) {
    createRoleCamera = environment->get<Camera>();
    if (auto* bloom = environment->get<Bloom>()) bloom->setEnabled(false);
  }
  if (LightGo) LightGo->shadows = 0;
}

void ActionController::Destory() {
  for (const OriginSceneActionVO& one : std::exchange(actionVOList, {})) destroyNow(one.animator);
  destroyNow(_cameraCratePlayer);
  subpackagename.clear();
  destroyNow(subbg);
}

void ActionController::onDestroyed() { destroyNow(subbg); }

// --- Roots

void ActionController::ChangeRoot(int32_t type) {
  const Vec3 direction = LightGo ? LightGo->transform().right() : Vec3(0, -1, 0);
  logInfo("Key ChangeRoot:" + toText(type));
  show(createPlayerGo, false);
  show(chosePlayerGo, false);
  if (type == OriginSceneConst::ChoseRole) {
    if (auto* objects = ObjectSingleton::Inst()) objects->ApplyShadowSetting(Vec4(direction, kChooseFloor), true);
    showRoot(chosePlayerGo);
  } else if (type == OriginSceneConst::CreateRole) {
    showRoot(createPlayerGo);
    prepareFigures(Vec4(direction, kCreateFloor));
    resetAllState();
    CurrentAnimatorKey = -1;
    PlayCameraAnim("stand");
  }
}

void ActionController::prepareFigures(Vec4 shadow) {
  for (const OriginSceneActionVO& one : actionVOList) {
    if (!one.animator) continue;
    // Hidden ones too: the figure may be one of an earlier showing, or its root may not have woken yet.
    for (Renderer* renderer : one.animator->object().getAllInChildren<Renderer>(true)) SetOpenShadow(*renderer, shadow);
    one.animator->object().setActive(false);
  }
}

void ActionController::SetOpenShadow(Renderer& renderer, Vec4 shadow) const {
  if (!renderer.sharedMaterial() || renderer.sharedMaterial()->findPass("SHADOW") < 0) return;
  Material& own = *renderer.material();
  own.setVector("_SDirection", shadow);
  own.setPassEnabled("Vertex", _deviceLevel > 0);
}

void ActionController::resetAllState() {
  for (const OriginSceneActionVO& one : actionVOList) {
    if (!one.animator) continue;
    if (Transform* effect = one.animator->transform().find("effect")) effect->object().setActive(false);
    one.animator->setInteger("playState", 0);
  }
}

// --- Figures and camera

const OriginSceneActionVO* ActionController::selected() const {
  const auto found = std::ranges::find(actionVOList, CurrentAnimatorKey, &OriginSceneActionVO::key);
  return CurrentAnimatorKey != -1 && found != actionVOList.end() && found->animator ? &*found : nullptr;
}

void ActionController::Select(int32_t key) {
  if (key == CurrentAnimatorKey) return;
  if (const OriginSceneActionVO* last = selected()) {
    last->animator->object().setActive(false);
    last->animator->transform().setPosition({100, 0, 0});
  }
  CurrentAnimatorKey = key;
  start(enter(*this));
}

Routine ActionController::enter(ActionController& me) {
  co_await nextFrame();
  const OriginSceneActionVO* const role = me.selected();
  if (!role) co_return OriginSceneManager::GetIns().StateExit("");
  role->animator->object().setActive(true);
  role->animator->play(role->RoleAttackAnim, 0);
  role->animator->advance(0);  // this frame's picture has it in its first pose already
  if (me.subpackagename.empty()) me.PlayCameraAnim(role->cameraAttackAnim);
}

void ActionController::PlayRoleAnima(const std::string& name) {
  const OriginSceneActionVO* const role = selected();
  if (!role || role->animator->now().state == name) return;
  role->animator->object().setActive(true);
  role->animator->play(name, 0);
}

void ActionController::SetIntState(int32_t stateN, const std::string& stateName) {
  if (const OriginSceneActionVO* role = selected()) role->animator->setInteger(stateName, stateN);
}

void ActionController::PlayCameraAnim(const std::string& name) {
  if (_cameraCratePlayer && _cameraCratePlayer->now().state != name) _cameraCratePlayer->play(name, 0);
}

// --- The publisher's picture

void ActionController::InitSubPackage(const std::string& name) {
  subpackagename = name;
  if (!SceneObj) return;
  SceneObj->setActive(name.empty());
  if (name.empty()) return show(SubPackageBg ? SubPackageBg->owner() : nullptr, false);
  HttpUtils::Inst().GetTextureStr(name, [me = Ref<ActionController>(this)](const std::string& url, Texture2D* picture) {
    if (me && me->subpackagename == url)
      me->LoadTextureComplete(picture);
    else
      destroyNow(picture);
  });
}

void ActionController::LoadTextureComplete(Texture2D* picture) {
  if (picture) destroyNow(std::exchange(subbg, picture));
  if (!SubPackageBg) return;
  if (Material* material = picture ? SubPackageBg->material() : nullptr) material->setMainTexture(picture);
  SubPackageBg->object().setActive(true);
}

// --- What is stored

void OriginSceneActionVO::describe(ClassOf<OriginSceneActionVO>& c) {
  using V = OriginSceneActionVO;
  c.name("OriginSceneActionVO").open("key", &V::key).open("animator", &V::animator);
  c.open("cameraAttackAnim", &V::cameraAttackAnim).open("RoleAttackAnim", &V::RoleAttackAnim);
  c.open("cameraRestAnim", &V::cameraRestAnim).open("RoleRestAnim", &V::RoleRestAnim);
  c.open("cameraStandAnim", &V::cameraStandAnim).open("RoleStandAnim", &V::RoleStandAnim);
}

void ActionController::describe(ClassOf<ActionController>& c) {
  using A = ActionController;
  c.name("ActionController").base<Component>();
  c.open("actionVOList", &A::actionVOList).open("_cameraCratePlayer", &A::_cameraCratePlayer);
  c.open("createPlayerGo", &A::createPlayerGo).open("chosePlayerGo", &A::chosePlayerGo);
  c.open("SceneObj", &A::SceneObj).open("SubPackageBg", &A::SubPackageBg).open("LightGo", &A::LightGo);
  c.open("selectRoleCamera", &A::selectRoleCamera).open("createRoleCamera", &A::createRoleCamera);
  c.open("CurrentAnimatorKey", &A::CurrentAnimatorKey);
  FOR_SCRIPTS(ChangeRoot, Select, PlayRoleAnima, PlayCameraAnim, SetIntState, InitSubPackage, Destory);
}

}  // namespace client
