// The scene singleton in the small installation of the object manager, with maps that a test makes.
#pragma once

#include "core/config/RenderConfig.h"
#include "scene/maps/MapCsv.h"
#include "scene/maps/SceneSingleton3D.h"
#include "tests/objects/object_world.h"
#include "tests/scene/sample_scene.h"

namespace client {

// A test calls addMap, then go, then arrive, and looks at the outcome through shown or failed. The
// managers, resources and tables come from ObjectWorld; the scene is registered there for as long
// as the fixture lives.
class SceneWorld : public ObjectWorld {
 protected:
  static constexpr int32_t kFirstScene = 70000000;

  explicit SceneWorld(int bones = 6) : ObjectWorld(bones) {
    managers.RegSingleton(&scene);
    scene.InitSingleton();
    scene.OnEngineInitedAndProLoadResLoaded();
    scene.m_onSceneFailed.add([this](int32_t id) { failed.push_back(id); });
    GlobalConfig::s_EngineInited = true;
    RenderConfig::CameraHeight = 12;
  }
  // The body runs before the member scene is destroyed, so the managers let go of it while it
  // still exists.
  ~SceneWorld() override {
    managers.UnRegSingleton(&scene);
    GlobalConfig::s_EngineInited = false;
  }

  // The sample scene, after a change.
  static Bytes sample(const std::function<void(SceneCfg3D&)>& change = {}) {
    SceneCfg3D file(sampleRow());
    fillSample(file, kModel, kTexture);
    // The change runs between filling and writing, so it can replace whatever fillSample has set.
    if (change) change(file);
    return bytesOf(file);
  }
  // Without bytes it has no file.
  void addMap(int32_t id, const Bytes& file) {
    const auto rows = std::make_shared<AllResinfo_Csv>();
    // Map 3 gets resource 70000003, and the same number goes into its csv row below; the two must
    // agree for the map to find its file.
    add(kFirstScene + id, eResType::eSceneCfg, std::string(ByteView(file).text()));
    for (const auto& [number, one] : table.GetAll()) rows->AddRes(one);
    resources.UpdateToMem(rows);
    const auto row = std::make_shared<MAPCSV_STRUCT>(sampleRow(id));
    row->uSceneCfgResID = kFirstScene + id;
    tables.GetOrCreateCsv<MapCsv>(eAllCSV::eMap)->AddMapCsv(id, row);
  }

  void lookAt(Vec3 place) {
    render.SetLookAtPos(place);
    render.UpdateMainCameraPos();
  }
  bool go(int32_t id) {
    // The camera is at the sample's model before the scene is asked for.
    lookAt({8, 0, 8});
    return scene.Go(id, &process, {8, 0, 8});
  }
  bool arrive() {
    return runUntil([&] { return scene.LoadPercentage(true) >= 1; });
  }
  SceneObject* shown(const std::string& name) const {
    for (SceneObject* node : scene.GetAllActiveObj())
      if (node->name() == name && node->activeInHierarchy()) return node;
    return nullptr;
  }

  LoadProcess process;
  SceneSingleton3D scene;
  std::vector<int32_t> failed;
};

}  // namespace client
