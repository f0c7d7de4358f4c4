// What players see before they enter the world: movies, and the scene in which they create or choose a role.
#include "app/login/OriginSceneManager.h"
#include "app/movie/MovieSingleton.h"
#include "engine/lua/CallBackManager.h"
#include "platform/lua/bind.h"
#include "render/RenderSingleton.h"

namespace client {

namespace {

OriginSceneManager& scenes() { return OriginSceneManager::GetIns(); }
MovieSingleton& movies() { return MovieSingleton::Instance(); }

// A login scene has cameras of its own.
void drawWorldWithoutScene() {
  // Goes by whether a scene is there now, not by what was asked for, so it can follow any change
  // and be repeated. Without a renderer nothing is switched.
  if (RenderSingleton* render = RenderSingleton::Inst())
    scenes().HasScene() ? render->CloseRender() : render->OpenRender();
}

// It may have failed, or have been refused or unloaded meanwhile.
void OnLoadSceneComplete(int32_t loadEnd) {
  // Rendering is settled before the script hears of the end. If its callback loads or unloads a
  // scene, that later choice then stands.
  drawWorldWithoutScene();
  // The script gets its id back without a result, so it can't tell from this call whether the
  // scene stands.
  CallBackManager::CallOnFinished(loadEnd);
}

void LoadScene(const std::string& sceneName, int32_t loadEnd) {
  // loadEnd is handed along and comes back as the argument of OnLoadSceneComplete.
  scenes().LoadScene(sceneName, bind<&OnLoadSceneComplete>(), loadEnd);
  // Checked at once as well, since the call itself may have changed whether there is a scene, and
  // the end may be told later.
  drawWorldWithoutScene();
}

void UnloadScene() {
  scenes().UnloadScene();
  // With no scene left, this opens the world's rendering again.
  drawWorldWithoutScene();
}

struct OriginSceneBridgeManager {};

void describe(LuaClass<OriginSceneBridgeManager>& c) {
  c.name("luaBridge.manager.OriginSceneBridgeManager").fn("LoadScene", &LoadScene).fn("UnloadScene", &UnloadScene);
  c.fn("InitShowCreateRole", [](int32_t enterCallback, int32_t exitCallback) {
    // One function serves both entering and leaving; only the two callback ids tell them apart.
    const RoleAnimatorStateEnter tell = bind<&CallBackManager::CallStringDelegate>();
    scenes().InitShowCreateRole({tell, enterCallback, tell, exitCallback});
  });
  c.fn("SetChosePlayerShow", [] { scenes().SetChosePlayerShow(); });
  c.fn("Select", [](int32_t key) { scenes().Select(key); });
  c.fn("PlayRoleAnima", [](const std::string& name) { scenes().PlayRoleAnima(name); });
  c.fn("PlayCameraAnima", [](const std::string& name) { scenes().PlayCameraAnima(name); });
  // The number comes before the name, and scripts must keep that order.
  c.fn("SetIntState", [](int32_t stateN, const std::string& stateName) { scenes().SetIntState(stateN, stateName); });
  c.fn("InitSubPackage", [](const std::string& name) { scenes().InitSubPackage(name); });
}

struct MovieBridgeManager {};

void describe(LuaClass<MovieBridgeManager>& c) {
  c.name("luaBridge.manager.MovieBridgeManager").fn("InitVideo", &MovieSingleton::InitVideo);
  c.fn("PlayVideo", [](const std::string& movieFileName, int32_t callbackId, bool canSkip, bool showBtn) {
    movies().PlayVideo(movieFileName, callbackId, canSkip, showBtn);
  });
  c.fn("SkipMovie", [] { movies().SkipMovie(); });
  // Bound directly, so a change to its parameters in MovieSingleton changes what scripts must
  // pass. The lambdas here keep their own lists.
  c.fn("PlayPlumaVideo", &MovieSingleton::PlayPlumaVideo);
  c.fn("PlayPlumaVideoFullPath", &MovieSingleton::PlayPlumaVideoFullPath);
  c.fn("SetVidoVolume", [](float volume, int32_t fid, int32_t cid) { movies().SetVidoVolume(volume, fid, cid); });
}

}  // namespace

void bindStageBridges(LuaState& lua) {
  bindLua<MovieBridgeManager>(lua);
  bindLua<OriginSceneBridgeManager>(lua);
}

}  // namespace client
