// OriginLoader: brings one login scene into the world and takes it out again. OriginSceneManager is its caller.
//
// A scene is two bundles in the installation's folder "scenes": NAME has the scene, NAME_data a template with its
// SceneData. They are opened from copies in the write path; a copy that is damaged is made anew.
#pragma once

#include <string>

#include "core/Platform.h"
#include "platform/gfx/render/render_settings.h"
#include "platform/object/routine.h"

namespace platform {
class Bundle;
}

namespace client {

using LoadSceneCallback = Delegate<void()>;

class OriginLoader final : public Component {
 public:
  // A load or an unload runs; others are refused meanwhile.
  bool IsBusy() const { return _loading || _isDispossing; }

  // In place of the one that is there. Calls back once, also when it fails or is refused. Throws BadData for a name
  // that leads out of the folder.
  void LoadScene(const std::string& name, LoadSceneCallback callBack);
  // One that still loads is taken out as soon as that is possible, unless it is asked for again.
  void UnloadScene();
  bool HasScene() const { return !_currSceneName.empty(); }
  // Fetches a newer bundle from this folder of a server, for the next load. Calls back also when that fails.
  void UpdateScene(const std::string& folderUrl, const std::string& name, LoadSceneCallback cb);

  static void describe(ClassOf<OriginLoader>& c);

 private:
  static Routine load(OriginLoader& me, std::string name, LoadSceneCallback callBack);
  static Routine bringIn(OriginLoader& me, std::string name);
  static Routine takeOut(OriginLoader& me);
  static Routine openBundle(OriginLoader& me, std::string name, Ref<Bundle> OriginLoader::* into);
  static Routine copyPackaged(OriginLoader& me, std::string name);
  void applyLightData();
  void takeBackLightData() const;
  void closeBundles();

  bool _loading = false, _isDispossing = false, _unwanted = false;
  Ref<Bundle> _sceneBundle, _dataBundle;
  Ref<SceneObject> _dataObj;
  RenderSettings _airBefore;  // fog, ambient light and sky before the scene came
  std::string _currSceneName, _toLoadSceneName;
};

}  // namespace client
