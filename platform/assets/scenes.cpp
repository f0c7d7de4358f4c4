/*
 * Loads and unloads scenes by name as work on the main queue, and remembers the roots of each
 * loaded one. The caller gets a request at once; SceneWork::start() runs load() or unload() later
 * and turns what they throw into a log line and a failed request.
 */
#include "platform/assets/scenes.h"

#include <map>
#include <vector>

#include "platform/assets/bundle.h"
#include "platform/assets/resources.h"
#include "platform/base/log.h"
#include "platform/gfx/render/render_settings.h"
#include "platform/io/main_queue.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/tree.h"

namespace platform {

namespace {

// The loaded ones with their roots.
std::map<std::string, std::vector<Ref<SceneObject>>>& scenes() {
  static auto* all = new std::map<std::string, std::vector<Ref<SceneObject>>>;
  return *all;
}

SceneAsset* findScene(const std::string& name) {
  // Open bundles come first, so their scene hides a built-in one of the same name.
  for (Bundle* bundle : Bundle::allOpen())
    if (auto* scene = bundle->load<SceneAsset>(name)) return scene;
  return builtIn().load<SceneAsset>("scenes/" + name);
}

void load(const std::string& name) {
  if (sceneLoaded(name)) throw Error("it is loaded already");
  const SceneAsset* scene = findScene(name);
  if (!scene) throw BadData("there is none of this name");
  if (!scene->from) throw BadData("its bundle is closed");
  // A copy of the current settings, so fields the scene doesn't name keep their values. It is put
  // in place only after the trees are read: a throw before that leaves settings and scene list as
  // they were.
  RenderSettings settings = renderSettings();
  if (scene->content.has("settings"))
    scene->from->readFields(classOf<RenderSettings>(), &settings, scene->content["settings"]);
  const auto roots = readTrees(scene->content["roots"], scene->from->links());
  // Entered before waking, so components that wake find the scene loaded and its settings in
  // force.
  scenes()[name].assign(roots.begin(), roots.end());
  renderSettings() = settings;
  for (const Ref<SceneObject>& root : scenes()[name])
    if (root) awaken(*root);
}

void unload(const std::string& name) {
  const auto scene = scenes().find(name);
  if (scene == scenes().end()) throw Error("it is not loaded");
  // The entry goes first, so whatever runs during the destruction no longer finds the scene
  // loaded.
  const auto roots = std::move(scene->second);
  scenes().erase(scene);
  // Those that are kept, or have moved below others, are no longer the scene's.
  for (const Ref<SceneObject>& root : roots)
    if (root && !root->keptAcrossScenes() && !root->transform().parent()) destroyNow(root);
}

}  // namespace

struct SceneWork {
  static std::shared_ptr<SceneRequest> start(const char* what, void (*work)(const std::string&),
                                             const std::string& name) {
    auto request = std::make_shared<SceneRequest>();
    // Copies the name and shares the request, so both outlive the caller's; `what` is only a
    // pointer and must be a literal.
    runOnMain([=] {
      try {
        work(name);
      } catch (const std::exception& e) {
        logError(std::string(what) + " the scene " + name + " failed: " + e.what());
        request->failed_ = true;
      }
      // Set after a failure, too, or whoever waits for done() would wait for ever.
      request->done_ = true;
    });
    return request;
  }
};

std::shared_ptr<SceneRequest> loadScene(const std::string& name) { return SceneWork::start("Loading", &load, name); }
std::shared_ptr<SceneRequest> unloadScene(const std::string& name) {
  return SceneWork::start("Unloading", &unload, name);
}
bool sceneLoaded(const std::string& name) { return scenes().contains(name); }

const std::string& activeScene() {
  static const std::string name = "Start";
  return name;
}

void SceneAsset::describe(ClassOf<SceneAsset>& c) { c.name("SceneAsset").base<Object>(); }

}  // namespace platform
