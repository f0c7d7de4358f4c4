// Journeys at random: what is there in the end is what a direct journey to the place shows.
#include <set>

#include "core/config/DataConfig.h"
#include "core/config/EngineQualitySet.h"
#include "platform/app/time.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/gfx/render/render_settings.h"
#include "platform/object/find.h"
#include "render/post/Blooms.h"
#include "render/post/MapMask.h"
#include "render/post/PostEffectCsv.h"
#include "render/post/PostEffectSingleton.h"
#include "scene/areas/TerrainAreaEffectManager.h"
#include "scene/blocks/BlockIO.h"
#include "scene/environment/EnvironmentSingleton.h"
#include "scene/grass/GrassManager.h"
#include "tests/rounds.h"
#include "tests/scene/maps/door.h"

namespace client {
namespace {

// The sample must hold four near entities before grow adds to it: the three at x = 200 then take 4
// to 6, and the one at x = 9 takes 7.
constexpr int32_t kDoor = 7;  // among the near entities

// Sets up two maps that differ in much of what look() prints, so whatever one leaves behind in the
// other shows up as a difference between two strings.
class FreshMaps : public SceneWorld {
 protected:
  // Each has a house, from 10 to 12, with a door, and trees far away. In the first it rains at the house, and it has a
  // bloom of its own; the second has a wing that names the same roof and the same door.
  FreshMaps() {
    for (Singleton* one : std::initializer_list<Singleton*>{&post, &areas, &weather}) {
      managers.RegSingleton(one);
      one->InitSingleton();
    }
    // The table gives the bloom an exposure of 0.9 and the first map gives 0.5, so the printed
    // exposure tells whose value is in force.
    fillTable(*tables.GetOrCreateCsv(eAllCSV::ePostEffect), "int,string,string,string",
              {"1,bloom,,float^exposure^0.9", "15,fog,,"});
    fillTable(*tables.GetOrCreateCsv(eAllCSV::eFeatureInfo), "string,int,string",
              {"area_noise,1000,", "area_cloud1,1000,", "area_terrain1,1000,"});
    addWeather();

    const auto grow = [](SceneCfg3D& file) {
      for (int i = 0; i < 3; ++i) addEntity(file, kModel, {200, 0, 8});
      // The rounds pick a quality from 0 to 2, so a level of 1 makes this entity depend on that
      // choice.
      file.m_staticInfoData->m_entityInfo[1].m_qualityLevel = 1;
      addEntity(file, kModel, {9, 0, 8});
      file.m_entityList->GetListEntity()[kDoor]->m_eObjectType = eObjectType::eModelObject;
      auto& objects = file.m_eventTriggerData->m_areas[0].m_objects;
      EventTriggerObject& inside = objects.emplace_back();
      inside.m_modelIndex = 3;
      inside.m_visibleState = EventTriggerObject::kShownInside;
      // Both references point into the same list, and adding the door may move what is in it, so
      // inside is filled before and not touched after.
      EventTriggerObject& door = objects.emplace_back();
      door.m_modelIndex = kDoor;
      door.m_event = DoorTree::event();
      for (int x = 0; x < 3; ++x) file.m_terrainTypeData->m_uBlock[file.m_terrainTypeData->Cell(x, 0)] = 1u << 24;
      // Neither map keeps the sample's effects; the first gets one of its own below, which must be
      // gone again in the second.
      file.m_postEffectData->m_list.clear();
    };
    addMap(1, sample([&](SceneCfg3D& file) {
             grow(file);
             file.m_postEffectData->m_list = {{0, 1, {{"exposure", 0.5f}}}};
           }));
    addMap(2, sample([&](SceneCfg3D& file) {
             grow(file);
             // Copied after grow has filled the area, so the wing names the same objects. Only its
             // range in x changes: the house goes from 10 to 12 and the wing from 11 to 14, so at
             // 11.5 the player is in both.
             EventTriggerArea wing = file.m_eventTriggerData->m_areas[0];
             wing.m_area = {{{11, 10}, {14, 10}, {11, 12}, {14, 12}}};
             wing.m_left = 11, wing.m_right = 14;
             file.m_eventTriggerData->m_areas.push_back(wing);
             file.m_cameraBlendSkyboxData->m_angle = {40, 0, 0};
             file.m_cameraBlendSkyboxData->m_fFov = 50;
             file.m_renderData->m_bFog = true;
             file.m_renderData->m_fFogBegin = 7;
           }));
    // The rounds apply the weather without asking whether its file is there, so this waits for it.
    weather.OnEngineInitedAndProLoadResLoaded();
    EXPECT_TRUE(runUntil([&] { return weather.IsLoaded(); }));
    render.GetMainCamera()->setEnabled(false);  // nobody looks at it
  }
  ~FreshMaps() override {
    // The reverse of the order in which they were registered.
    for (Singleton* one : std::initializer_list<Singleton*>{&weather, &areas, &post}) managers.UnRegSingleton(one);
  }

  void addWeather() {
    EnvironmentFile file;
    // Rain and mist share one effect and differ in strength, 80 against 8, so the printed rate
    // tells which of them falls.
    file.m_dEnvironmentEffects["rain"] =
        EnvironmentWorldWeather{.PrefabResName = "sparks", .PrefabResId = kEffect, .ParticleStrength = 80};
    file.m_dEnvironmentEffects["mist"] =
        EnvironmentWorldWeather{.PrefabResName = "sparks", .PrefabResId = kEffect, .ParticleStrength = 8};
    file.m_dEnvironmentEffects["near"] = EnvironmentCamera{.CameraLookAngle = 25, .CameraHeight = 9};
    file.m_dEnvironmentEffects["far"] = EnvironmentCamera{.CameraLookAngle = 65, .CameraHeight = 14};
    // Mist and the far camera hold for the map as a whole, rain and the near camera for the place
    // at the house. The second map has no entry.
    file.m_dAllSceneEnvironment["1"] = {{"mist", "far"}, {{{11, 0, 8, 16}, {"rain", "near"}}}};
    KerrowStream out;
    BlockIO io = BlockIO::Writer(out);
    file.Layout(io);
    add(DataConfig::s_EnvID, eResType::eEnvironment, std::string(out.GetBuffer().text()));
  }

  // Until all that fades has faded.
  void fade() {
    // Forty frames of a tenth of a second make four seconds; then the usual step is back.
    setManualStep(0.1);
    run(40);
    setManualStep(1 / 60.);
  }
  std::string look() {
    // Sorted, so the order in which things came does not count, but equal ones do: two trees
    // instead of three make another string.
    std::multiset<std::string> there;
    for (SceneObject* node : scene.GetAllActiveObj()) {
      if (!node->activeInHierarchy()) continue;
      std::string one = node->name() + " at " + std::to_string(int32_t(std::round(node->transform().position().x)));
      // Only the door stands at x = 9, and the clip it plays tells whether and to which side it is
      // open.
      if (const auto* player = node->get<Animation>(); player && node->transform().position().x == 9)
        for (const char* clip : {"stand", "run", "attack"})
          if (player->isPlaying(clip)) one += std::string(" plays ") + clip;
      there.insert(one);
    }
    std::ostringstream out;
    for (const std::string& one : there) out << one << ", ";
    const RenderSettings& air = renderSettings();
    const Camera& camera = *render.GetMainCamera();
    out << (findActive("GrassModels") ? "grass" : "bare") << ", fog " << air.fog << " " << air.fogStart
        << ", lightmaps " << air.lightmaps.size() << ", camera " << camera.fieldOfView << " "
        << std::round(camera.transform().euler().x) << " " << std::round(camera.transform().euler().y) << " "
        << std::round(RenderConfig::CameraHeight * 10) / 10;
    out << ", rain";
    for (ParticleSystem* system : findActiveComponents<ParticleSystem>())
      out << " " << std::round(system->emission.rateOverTime.evaluate(0, 0));
    if (const PostEffect* bloom = post.GetPostEffect(kMain, ePostEffectType::eBloom))
      out << ", bloom " << as<Bloom>(bloom->PostEffectScript())->exposure;
    out << ", locked " << areas.GetAreaIsLock(1) << (scene.CanArrive(4, 6) ? "" : ", barred");
    if (const MapMask* mask = areas.GetWorldMapMaskScript(kMain))
      if (const int32_t fog = as<Texture2D>(mask->texMapMask.get())->getPixels32()[0].r) out << " under fog " << fog;
    return out.str();
  }

  // Declared before the managers, so the global trees are there first and go last.
  DoorTree doors;
  PostEffectSingleton post;
  TerrainAreaEffectManager areas;
  EnvironmentSingleton weather;
};

// Each round takes random steps and keeps a record of what they should lead to. It prints the
// world, unloads it, goes straight to the same map with the same settings and prints again; the
// two must be equal.
TEST_F(FreshMaps, ShowWhatADirectJourneyShows) {
  const RenderSettings air = renderSettings();
  const float distance = RenderConfig::s_fDefaultCameraDis = RenderConfig::CameraHeight;
  forRounds(40, [&](Round& round) {
    int32_t map = 1, level = 2, weatherOf = 0;
    bool bloom = false, barred = false;
    // One bit for each area: 1 leaves only area 0 open, and 3 opens area 1 too.
    uint32_t open = ~0u;  // areas of this map
    Vec3 eye, player;
    // As a game's scripts do it.
    const auto enter = [&] {
      ASSERT_TRUE(arrive());
      // Applies the weather once for each journey: travel sets weatherOf to 0, so the first call
      // after it finds a difference and the next finds none.
      if (std::exchange(weatherOf, map) != map) weather.ApplyEnvironment(std::to_string(map));
    };
    const auto settle = [&] {
      enter();
      render.RestoreCamera();
      scene.SetFocus(player.x, player.y, player.z);
      fade();
      // The eye is placed after the fade, and the frames that follow let the entities come in,
      // which may take a frame each.
      lookAt(eye);
      run(20);
    };
    const auto setLevel = [&](int32_t to) {
      EngineQualitySet::setQLevel(level = to);
      scene.OnEngineQualityLevelChange(to);
    };
    const auto setBloom = [&](bool on) {
      bloom = on;
      // The cast gives both branches the type void.
      on ? void(post.AddPostEffect(kMain, ePostEffectType::eBloom))
         : post.RemovePostEffect(kMain, ePostEffectType::eBloom);
    };
    const auto look = [&] { lookAt(eye = round.oneOf<Vec3>({{8, 0, 8}, {200, 0, 8}, {500, 0, 500}})); };
    const auto walk = [&] {
      // Outside, in the house, where house and wing overlap, and in the wing alone, which in the
      // first map is outside again.
      player = round.oneOf<Vec3>({{9, 0, 11}, {10.5f, 0, 11}, {11.5f, 0, 11}, {13, 0, 11}});
      scene.SetFocus(player.x, player.y, player.z);
    };
    const auto travel = [&](int32_t to) {
      // A map already on its way is refused, and then the record must stay as it is.
      if (!go(to)) return;
      map = to, weatherOf = 0, open = ~0u, barred = false;
    };
    const auto bar = [&](bool on) { (barred = on) ? scene.SetDynamicBlock(7) : scene.ClearDynamicBlock(); };
    // The round before may have left anything, so each starts from the same state.
    setLevel(2), setBloom(false), travel(1), look(), walk();
    // From 2 to 13 steps.
    for (int32_t left = 2 + round.below(12); left > 0; --left)
      round.step(
          {{"to the first", [&] { travel(1); }},
           {"to the second", [&] { travel(2); }},
           {"arrive", enter},
           {"look", look},
           {"walk", walk},
           {"a frame", [&] { run(); }},
           {"some frames", [&] { run(9); }},
           {"many frames", [&] { run(40); }},
           {"quality", [&] { setLevel(round.below(3)); }},
           {"bloom", [&] { setBloom(!bloom); }},
           {"grass",
            [&] {
              GrassManager::s_bWanted = !GrassManager::s_bWanted;
              scene.OnEngineQualityLevelChange(level);
            }},
           {"fog of areas", [&] { areas.setEnable(true); }},
           {"no fog of areas", [&] { areas.setEnable(false), open = ~0u; }},  // all are open then
           {"home and back", [&] { scene.UnloadCurrentScene(), travel(map); }},
           {"bar", [&] { enter(), bar(!barred); }},
           {"talk", [&] { render.SetCameraBiasAndDis({._bias = {0, 2, 0}, ._dis = 5, ._angle = 30, ._speed = 4}); }},
           {"end of the talk", [&] { render.RestoreCamera(); }},
           {"lock",
            [&] {
              enter();
              areas.SetAreaStates(open = 1, ~0u, ~0u, ~0u);
            }},
           {"open", [&] {
              enter();
              // What the two random flags change on the way must not matter in the end, as the
              // direct journey sets the areas without them.
              if (!(open & 2)) areas.SetAreaState(1, true, round.maybe(), round.maybe());
              open |= 2;
            }}});
    settle();
    // The member, which the lambda of the same name hides here.
    const std::string shown = this->look();
    scene.UnloadCurrentScene();
    // Kept, because setBloom overwrites bloom.
    const bool blooms = bloom, bars = barred;
    setBloom(false);
    fade();
    RenderConfig::CameraHeight = RenderConfig::s_fDefaultCameraDis = distance;
    weatherOf = 0;
    // Not travel, which would forget the open areas that are needed below.
    ASSERT_TRUE(go(map));
    setBloom(blooms);
    enter();
    if (bars) bar(true);
    if (open != ~0u) areas.SetAreaStates(open, ~0u, ~0u, ~0u);
    settle();
    EXPECT_EQ(shown, this->look()) << "map " << map << ", quality " << level;
    scene.UnloadCurrentScene();
    run(2);
    // These two switches hold for both journeys and are not set at the start of a round, so they
    // are put back here.
    areas.setEnable(true);
    GrassManager::s_bWanted = true;
  });
  renderSettings() = air;
}

}  // namespace
}  // namespace client
