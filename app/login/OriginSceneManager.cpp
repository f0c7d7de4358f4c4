/*
 * Passes calls on to two helpers: the loader, which Init creates, and the ActionController, which
 * comes and goes with its scene. LoadScene, UnloadScene and UpdateScene throw before Init, while
 * stage calls without a controller are dropped, except that a root is remembered until
 * SetActionController. Clip events travel the other way, from the figures through StateEnter and
 * StateExit to the callbacks stored by InitShowCreateRole.
 */
#include "app/login/OriginSceneManager.h"

#include "app/login/ActionController.h"
#include "core/Classes.h"
#include "core/log/CLog.h"
#include "platform/base/log.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

OriginSceneManager& OriginSceneManager::GetIns() {
  // Created by the first call and not deleted, so no destructor runs at exit, when the objects
  // behind its references may be gone.
  static auto* const one = new OriginSceneManager;
  return *one;
}

void OriginSceneManager::Init(SceneObject* root) {
  if (IsInited()) return logWarning("已经初始化过了。");
  if (!root) throw Error("Origin GameObject Can not null!");
  _loader = &root->add<OriginLoader>();
}

OriginLoader& OriginSceneManager::checkLoaderNull() const {
  if (!_loader) throw Error("Not Inited");
  return *_loader;
}

// --- The scene

void OriginSceneManager::LoadScene(const std::string& sceneName, LuaLoadSceneCallback loadEnd, int32_t id) {
  CLog::Info("KeyLog!  LoadScene:" + sceneName);
  // loadEnd gets just the id, after a failure too; HasScene tells whether the wanted scene is
  // there.
  checkLoaderNull().LoadScene(sceneName, [loadEnd, id] {
    CLog::Info("KeyLog!  LoadSceneComplete:");
    loadEnd(id);
  });
}

void OriginSceneManager::UnloadScene() {
  CLog::Info("KeyLog OriginScene.UnloadScene");
  checkLoaderNull().UnloadScene();
}

void OriginSceneManager::UpdateScene(const std::string& name, LoadSceneCallback cb) {
  OriginLoader& loader = checkLoaderNull();
  if (_cdnUrl.empty()) return logWarning("没有设置场景更新路径, 跳过场景更新。");
  // _cdnUrl already ends in "/scenes/", so for "terrace" the loader fetches
  // scenes/terrace.assetbundle below the address that was set.
  loader.UpdateScene(_cdnUrl, name, std::move(cb));
}

// --- The stage

void OriginSceneManager::changeRoot(int32_t type) {
  // A later request replaces a waiting one: CreateRole and then ChoseRole without a stage leave 1,
  // then 2 here, and the next controller gets 2, which resets this to 0.
  needChangeRootType = _ac ? 0 : type;
  if (_ac) _ac->ChangeRoot(type);
}

void OriginSceneManager::InitShowCreateRole(OriginSceneCreateRoleData data) {
  // Stored first, so that a clip event raised while the root changes finds the new callbacks.
  _createRoleData = std::move(data);
  changeRoot(OriginSceneConst::CreateRole);
}

void OriginSceneManager::Select(int32_t key) {
  if (_ac) _ac->Select(key);
}

void OriginSceneManager::InitSubPackage(const std::string& name) {
  if (_ac) _ac->InitSubPackage(name);
}

void OriginSceneManager::PlayRoleAnima(const std::string& name) {
  if (_ac) _ac->PlayRoleAnima(name);
}

void OriginSceneManager::SetIntState(int32_t stateN, const std::string& stateName) {
  if (_ac) _ac->SetIntState(stateN, stateName);
}

void OriginSceneManager::PlayCameraAnima(const std::string& name) {
  if (_ac) _ac->PlayCameraAnim(name);
}

ActionController* OriginSceneManager::GetActionController() const { return _ac.get(); }

void OriginSceneManager::SetActionController(ActionController& controller) {
  // Must come before changeRoot, which would otherwise just store the type again.
  _ac = &controller;
  if (needChangeRootType != 0) changeRoot(needChangeRootType);
}

void OriginSceneManager::DestoryActionController() {
  // Stops the stage while the controller still exists; OriginLoader unloads the scene right after
  // this call.
  if (_ac) _ac->Destory();
  destroyNow(_ac);
}

void OriginSceneManager::StateEnter(const std::string& name) const {
  _createRoleData.StateEnterCallback(_createRoleData.StateEnterCallbackID, name);
}

void OriginSceneManager::StateExit(const std::string& name) const {
  if (_ac) _createRoleData.StateExitCallback(_createRoleData.StateExitCallbackID, name);
}

void OriginSceneManager::describe(ClassOf<OriginSceneManager>& c) {
  using M = OriginSceneManager;
  c.name("OriginSceneManager").open("Inst", &Inst).fn("GetIns", &Inst);
  c.msg("SetCdnUrl", &M::SetCdnUrl).msg("UnloadScene", &M::UnloadScene).msg("Select", &M::Select);
  FOR_SCRIPTS(SetChosePlayerShow, InitSubPackage, PlayRoleAnima, SetIntState, PlayCameraAnima, GetActionController,
              SetActionController, StateEnter, StateExit);
}

}  // namespace client
