// Scenes: trees that come into the world together, beside what is there, and leave it together.
//
//   {"settings": {"fog": true, "fogColor": [0.5, 0.6, 0.7, 1], "skybox": "@sky"}, "roots": [tree, ...]}
//
// The settings are those of render_settings.h; what a scene doesn't name stays as it is.
#pragma once

#include <memory>
#include <string>

#include "platform/base/json.h"
#include "platform/object/object.h"

namespace platform {

class Bundle;

// The content of a .scene.json file.
class SceneAsset final : public Object {
 public:
  Json content;
  Ref<Bundle> from;  // what its "@" references are looked up in
  static void describe(ClassOf<SceneAsset>& c);
};

// Loading or unloading that goes on beside the game. Wait for it in a routine:
// until(bind<&SceneRequest::done>(request)).
class SceneRequest {
 public:
  bool done() const { return done_; }
  bool failed() const { return failed_; }  // the log says why

 private:
  friend struct SceneWork;
  bool done_ = false, failed_ = false;
};

// Adds the scene of this name from the open bundles, else from scenes/ of the built-in resources. Its components have
// woken when the request is done.
std::shared_ptr<SceneRequest> loadScene(const std::string& name);
// Destroys the scene's roots, but for those that are kept across scenes.
std::shared_ptr<SceneRequest> unloadScene(const std::string& name);
bool sceneLoaded(const std::string& name);

// The scene in which the program started; objects that no file brought belong to it.
const std::string& activeScene();

}  // namespace platform
