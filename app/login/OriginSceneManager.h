// OriginSceneManager: the scripts' way to the 3D scene in which the player creates or chooses his role.
//
//   OriginSceneManager& scenes = OriginSceneManager::GetIns();
//   scenes.LoadScene("terrace", loaded, id);
//   scenes.InitShowCreateRole(callbacks);      // may come before the scene has
//   scenes.Select(1);
//   scenes.UnloadScene();
//
// OriginLoader loads the scene; the ActionController that comes with it runs its stage. Main thread.
#pragma once

#include <string>

#include "app/login/OriginLoader.h"

namespace client {

class ActionController;

struct OriginSceneConst {
  static constexpr int32_t CreateRole = 1, ChoseRole = 2;           // the roots of the stage
  static constexpr int32_t PlayStateAttack = 1, PlayStateBack = 2;  // of the figures' parameter "playState"; 0 rests
};

using LuaLoadSceneCallback = Delegate<void(int32_t id)>;
using RoleAnimatorStateEnter = Delegate<void(int32_t id, const std::string& clip)>;
using RoleAnimatorStateExit = RoleAnimatorStateEnter;

// Who hears that a figure's clip begins and ends. A selected key that has no figure ends a clip without a name.
struct OriginSceneCreateRoleData {
  RoleAnimatorStateEnter StateEnterCallback;
  int32_t StateEnterCallbackID = 0;
  RoleAnimatorStateExit StateExitCallback;
  int32_t StateExitCallbackID = 0;
};

class OriginSceneManager {
 public:
  static OriginSceneManager& GetIns();
  static OriginSceneManager* Inst() { return &GetIns(); }  // as the class registry knows managers

  // The loader lives on this object. What needs it throws before this call.
  void Init(SceneObject* root);
  bool IsInited() const { return bool(_loader); }

  // --- The scene; see OriginLoader

  bool IsBusy() const { return _loader && _loader->IsBusy(); }
  bool HasScene() const { return _loader && _loader->HasScene(); }
  void LoadScene(const std::string& sceneName, LuaLoadSceneCallback loadEnd, int32_t id);
  void UnloadScene();
  void SetCdnUrl(const std::string& url) { _cdnUrl = url + "/scenes/"; }
  // Without an address it only warns.
  void UpdateScene(const std::string& name, LoadSceneCallback cb);

  // --- The stage; see ActionController. A root waits for a scene, all else does nothing without one

  void InitShowCreateRole(OriginSceneCreateRoleData data);
  void SetChosePlayerShow() { changeRoot(OriginSceneConst::ChoseRole); }
  void Select(int32_t key);
  void InitSubPackage(const std::string& name);
  void PlayRoleAnima(const std::string& name);
  void SetIntState(int32_t stateN, const std::string& stateName);
  void PlayCameraAnima(const std::string& name);
  ActionController* GetActionController() const;

  // --- For the scene's components and the loader

  void SetActionController(ActionController& controller);
  void DestoryActionController();
  void StateEnter(const std::string& name) const;
  void StateExit(const std::string& name) const;

  static void describe(ClassOf<OriginSceneManager>& c);

 private:
  OriginLoader& checkLoaderNull() const;
  void changeRoot(int32_t type);

  Ref<OriginLoader> _loader;
  Ref<ActionController> _ac;
  std::string _cdnUrl;
  int32_t needChangeRootType = 0;  // asked for while there was no stage
  OriginSceneCreateRoleData _createRoleData;
};

}  // namespace client
