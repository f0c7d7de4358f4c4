// Every packed resource, read by the client's own readers.
#include "cutscenes/CutScenesResource.h"
#include "demo/pack/World.h"
#include "effects/records/ElementCombineResource.h"
#include "objects/animation/AnimationEventResouce.h"
#include "objects/animation/ConcomitantEffectData.h"
#include "objects/flat/SpriteResource.h"
#include "objects/floating/FloatStringResource.h"
#include "objects/sound/SoundSingleton.h"
#include "platform/base/geometry.h"
#include "resources/templates/IEngineGameObjectResource.h"
#include "resources/types/CustomFontManager.h"
#include "resources/types/TokenResources.h"
#include "scene/blocks/SceneCfg3D.h"
#include "scene/blocks/TerrainBlocks.h"
#include "scene/environment/EnvironmentSingleton.h"
#include "scene/environment/TerrainElementResource.h"
#include "scene/maps/MAPCSV_STRUCT.h"
#include "scene/maps/SceneCfgResource.h"
#include "tests/loading/figure.h"
#include "ui/views/UIResource.h"

using namespace client;

struct FontManager {
  CustomFontManager fonts;  // ends after the resources
};

class PackedResources : FontManager, public TemplateWorld {
 protected:
  // The packer has managers of its own.
  static inline const std::string world = temporaryFolder() + "/packed" + std::to_string(getpid());
  static void SetUpTestSuite() {
    TemplateWorld::SetUpTestSuite();
    PackWorld("demo/content", world);
  }
  static void TearDownTestSuite() { deleteFolder(world); }

  PackedResources() {
    manage<IEngineGameObjectResource>(eResType::eModel, "model");
    manage<IEngineGameObjectResource>(eResType::eEffect, "effect");
    manage<IEngineGameObjectResource>(eResType::eSkeletonModel2D, "smodel2d");
    manage<SpriteResource>(eResType::eSprite, "overridecontroller");
    manage<MaterialResource>(eResType::eMaterial, "material");
    manage<ElementCombineResource>(eResType::eElement, "element");
    manage<AnimationEventResouce>(eResType::eAnimEvent, "animevent");
    manage<ConcomitantResource>(eResType::eConcomitant, "ccevent");
    manage<FloatStringResource>(eResType::eFloatString, "floatstring");
    manage<TerrainElementResource>(eResType::eTerrainElement, "npc");
    addUIResources();
    CutScenesResource::Register();
    SceneCfgResource::Register();
    ResInfo::s_readonlyPath = world + "/data/assets/";
    LoadProcess process;
    process.QuestResFileDown("table");
    framesUntil([&] { return process.GetPercent(), process.IsOver(); });
  }
  ~PackedResources() override {
    for (const auto& [res, instance] : instances) res->DestroyGameObject(instance);
  }
  std::vector<std::pair<ResourcePtr, Value>> instances;
  Value instanceOf(int32_t id) {
    const ResourcePtr res = loadNow(id);
    return instances.emplace_back(res, res->InstantiateGameObjectAndCombine(0)).second;
  }
  Ref<SceneObject> make(int32_t id, Vec3 at) {
    auto* object = InstanceAs<SceneObject>(instanceOf(id));
    object->transform().setPosition(at);
    object->setActive(true);
    return object;
  }
};

TEST_F(PackedResources, AllOfThemLoad) {
  const auto rows = tables.GetOrCreateCsv<AllResinfo_Csv>(eAllCSV::eResinfo);
  ASSERT_TRUE(rows);
  SoundSingleton sounds;
  sounds.InitSingleton();
  EnvironmentSingleton environment;
  environment.InitSingleton();
  int loaded = 0;
  for (const auto& [id, row] : rows->GetAll()) {
    // Tables, and the description of the installation.
    if (row->m_Type == eResType::eResInfo || row->m_Type == eResType::eCsvList || row->m_Url.empty()) continue;
    if (row->m_Type == eResType::eOriginMovie) continue;  // played from its file
    const ResourcePtr res = loadNow(id);
    EXPECT_TRUE(res && res->IsLoaded()) << row->m_OrgName;
    if (res) resources.UnLoadResource(res);
    ++loaded;
  }
  EXPECT_GT(loaded, 8);
  EXPECT_EQ(sounds.GetBankResIdByName("Click"), 90000002);
  environment.UnInitSingleton();
  sounds.UnInitSingleton();
  EXPECT_EQ(errors, std::vector<std::string>());
}

// From the start to the cave's mouth, by the cells that are free.
TEST_F(PackedResources, TheValleysWayLeadsThroughItsDoor) {
  const ResourcePtr res = loadNow(70000001);
  SceneCfg3D valley({.iSize_W = 96, .iSize_H = 96, .iBlockSize_X = 0.5f, .iBlockSize_Y = 0.5f});
  ASSERT_TRUE(static_cast<SceneCfgResource&>(*res).LoadSceneConfig(valley));
  const TerrainBlockData& grid = *valley.m_terrainBlockData;
  const auto reaches = [&](std::vector<uint8_t> cells, int x, int z) {
    for (std::vector<size_t> open{grid.Cell(94, 48)}; !open.empty();) {
      const size_t cell = open.back();
      open.pop_back();
      if (cell == grid.Cell(2 * x, 2 * z)) return true;
      if (std::exchange(cells.at(cell), 255) != 255)
        open.insert(open.end(), {cell - 192, cell - 1, cell + 1, cell + 192});
    }
    return false;  // and nobody has walked off the map
  };
  EXPECT_TRUE(reaches(grid.m_data, 68, 84));
  std::vector<uint8_t> closed = grid.m_data;
  for (const BlockPackage::Run& run : valley.m_dynamicBlockData->m_blockPackage.at(0).m_runs)
    std::fill(&closed[size_t(run.m_left)], &closed[size_t(run.m_right)] + 1, 255);
  EXPECT_FALSE(reaches(closed, 68, 84));
  EXPECT_TRUE(reaches(closed, 58, 50));
  resources.UnLoadResource(res);
}

TEST_F(PackedResources, ModelsLookLikeTheirSources) {
  setResolution(480, 320, false);
  addCamera().orthographicSize = 1.2f;
  const Ref<SceneObject> lantern = make(20000001, {-0.8f, 0, 0}), fireflies = make(30000001, {0.9f, 0, 0});
  for (int i = 0; i < 120; ++i) runFrame();
  const Picture picture = Pictures::drawFrame();
  Pictures::expectPixels(picture, {{"background", 10, 10, {26, 26, 51, 255}},
                                   {"paper", 90, 160, {251, 119, 52, 255}},
                                   {"wood", 133, 229, {89, 54, 34, 255}}});
  int glowing = 0;
  for (int y = 0; y < picture.height; ++y)
    for (int x = picture.width / 2; x < picture.width; ++x) glowing += Pictures::pixel(picture, x, y).g > 150;
  EXPECT_GT(glowing, 20);
}

TEST_F(PackedResources, AnEffectBringsTheSparksThatItCopies) {
  const Ref<SceneObject> halo = make(115000090, {});
  for (int i = 0; i < 60; ++i) runFrame();
  const Transform* glints = halo->transform().find("glints");
  ASSERT_TRUE(glints && glints->childCount() > 0);
  EXPECT_TRUE(glints->children()[0]->object().activeInHierarchy());
}

TEST_F(PackedResources, FiguresTakeTheirPosesAndPropsMove) {
  setResolution(1600, 900, false);
  const auto rows = tables.GetOrCreateCsv<AllResinfo_Csv>(eAllCSV::eResinfo);
  const auto numberOf = [&](const std::string& name) {
    for (const auto& [id, row] : rows->GetAll())
      if (row->m_OrgName == name) return id;
    return 0;
  };
  Camera& camera = addCamera();
  camera.orthographicSize = 4;
  camera.background = {0.45f, 0.55f, 0.5f, 1};
  const auto show = [&](const std::string& name, Vec3 at, float yaw) {
    const Ref<SceneObject> object = make(numberOf(name), at);
    object->transform().setLocalRotation(quatFromEuler({-15, 0, 0}) * quatFromEuler({0, yaw, 0}));
    return object;
  };
  const std::tuple<std::string, const char*, float> poses[] = {
      {"hero", "stand", 0},      {"suit_guard", "", 0},        {"suit_festival", "", 0},   {"farmer", "walk", 0.25f},
      {"maid", "wave", 0.7f},    {"gatekeeper", "cast", 0.5f}, {"bandit", "attack", 0.2f}, {"hero", "attack", 0.4f},
      {"hero", "run", 0.15f},    {"hero", "run", 0.35f},       {"hero", "attack2", 0.4f},  {"hero", "hit", 0.1f},
      {"hero", "die", 1},        {"hero", "ride", 0},          {"wolf", "stand", 0},       {"wolf", "run", 0.15f},
      {"wolf", "attack", 0.35f}, {"horse", "stand", 0},        {"horse", "run", 0.15f}};
  std::vector<Ref<SceneObject>> figures;
  for (const auto& [name, action, time] : poses) {
    const int row = int(figures.size()) / 7, column = int(figures.size()) % 7;
    const Vec3 at(float(column) * (row == 2 ? 2.6f : 2) - 6, 1.6f - 2.6f * float(row), 0);
    figures.push_back(show(name, at, row == 0 ? 160 : 120));
    if (!*action) continue;
    InstanceAs<AnimationClip>(loadNow(numberOf(name + "_" + action))->InstantiateGameObjectAndCombine(0))
        ->sample(*figures.back(), time);
    if (name == "hero")
      make(numberOf("sword"), {})
          ->transform()
          .setParent(figures.back()->transform().find("bip001/hips/chest/arm_r/fore_r/hand_r/v_weapon_r"),
                     Transform::Keep::Local);
  }
  const Picture picture = Pictures::drawFrame();
  Pictures::expectPixels(picture, {});
  const Vec3 coat = camera.worldToScreen({-6.1f, 2.3f, 0});
  EXPECT_GT(Pictures::pixel(picture, int(coat.x), int(coat.y)).g,
            Pictures::pixel(picture, int(coat.x), int(coat.y)).r + 40);
  EXPECT_LT(figures[12]->transform().find("bip001/hips/chest/head")->position().y, -0.4f) << "who died lies down";
  for (const Ref<SceneObject>& figure : figures) figure->setActive(false);

  camera.orthographicSize = 9;
  float x = -15;
  for (const char* name : {"fir", "oak", "cherry", "bush", "rock", "crystal", "stonelamp"})
    show(name, {x += 3.4f, 2.5f, 0}, 20);
  show("house", {-12, -7, 0}, 25), show("well", {-6.5f, -7, 0}, 25), show("fence", {-6.5f, -8.5f, -2}, 25);
  show("gate", {-2, -7, 0}, 25), show("pagoda", {12.5f, -7, 0}, 25);
  const Transform& sails = *show("mill", {5, -7, 0}, 25)->transform().find("sails");
  for (int i = 0; i < 10; ++i) runFrame();
  EXPECT_GT(angleBetween(sails.localRotation(), Quat(1, 0, 0, 0)), 0.1f);
  Pictures::expectPixels(Pictures::drawFrame(), {});
}
