// OriginLoader: brings one login scene into the world and takes it out again. OriginSceneManager is its caller.
//
// A scene is two bundles in the installation's folder "scenes": NAME has the scene, NAME_data a template with its
// SceneData. They are opened from copies in the write path; one that is damaged, or older than the installation's file,
// is made anew.
#pragma once

#include <string>
#include <vector>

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
  // A scene comes or goes.
  bool IsBusy() const { return _busy; }

  // In place of the one that is there, or still goes. While another one comes it is refused. Calls back once, also when
  // it fails or is refused. Throws BadData for a name that leads out of the folder.
  void LoadScene(const std::string& name, LoadSceneCallback callBack);
  // One that still loads is taken out as soon as that is possible, unless it is asked for again.
  void UnloadScene();
  // The one that is wanted is there.
  bool HasScene() const { return !_currSceneName.empty() && _currSceneName == _wanted; }
  // Fetches a newer bundle from this folder of a server, for the next load. Calls back also when that fails.
  void UpdateScene(const std::string& folderUrl, const std::string& name, LoadSceneCallback cb);

  static void describe(ClassOf<OriginLoader>& c);

 private:
  struct Load {
    std::string name;
    LoadSceneCallback callBack;
  };
  static Routine follow(OriginLoader& me);
  void tellOfEnds();
  static Routine bringIn(OriginLoader& me, std::string name);
  static Routine takeOut(OriginLoader& me);
  static Routine openBundle(OriginLoader& me, std::string name, Ref<Bundle> OriginLoader::* into);
  static Routine copyPackaged(OriginLoader& me, std::string name);
  void applyLightData();
  void takeBackLightData() const;
  void closeBundles();

  std::string _wanted;         // the scene that was asked for last; "": none
  std::string _currSceneName;  // the one that is there
  bool _busy = false;          // the second follows the first
  std::vector<Load> _loads;    // that haven't ended
  Ref<Bundle> _sceneBundle, _dataBundle;
  Ref<SceneObject> _dataObj;
  RenderSettings _airBefore;  // fog, ambient light and sky before the scene came
};

}  // namespace client
