// What goes on in a map once it stands: doors, lamps, and objects that serve another entity.
#include "graphics/LightSingleton.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/render/light.h"
#include "tests/scene/maps/door.h"

namespace client {
namespace {

// Each test lets addMap file a changed sample as map 1, enters it with go and arrive, and then
// steers it through the focus or the view. What follows is polled over several frames, because
// clips, delays and cached objects settle only after the call that causes them. The door tests
// share makeDoor, which prepares the file before loading, and doorPlays, which waits for a clip.
// The last two tests follow lights across a change of map, where the old state must not linger.
class MapLife : public SceneWorld {
 protected:
  // Its area is that of the sample, from 10 to 12, with carpet at (11, 11).
  static void makeDoor(SceneCfg3D& file) {
    file.m_entityList->GetListEntity()[0]->m_eObjectType = eObjectType::eModelObject;
    // A focus at 11.5 falls into this cell, so the same door answers with "attack" there and with
    // "run" at 10.5.
    file.m_terrainTypeData->SetTerrainType(11, 11, eTerrainType::eTT_Carpet);
    EventTriggerObject& door = file.m_eventTriggerData->m_areas[0].m_objects[0];
    door.m_visibleState = 0;
    door.m_event = DoorTree::event();
  }
  DoorTree doors;
  // The door is recognised by its x of exactly 8. The first animated object found there decides
  // the answer for that frame, and if none is there the wait goes on.
  bool doorPlays(const char* clip) {
    return runUntil([&] {
      for (SceneObject* node : scene.GetAllActiveObj())
        if (const auto* player = node->get<Animation>(); player && node->transform().position().x == 8)
          return node->activeInHierarchy() && player->isPlaying(clip);
      return false;
    });
  }
};

TEST_F(MapLife, ADoorOpensAwayFromWhoComes) {
  addMap(1, sample(makeDoor));
  go(1);
  ASSERT_TRUE(arrive());
  // 14 lies outside the area, so each visit starts from a door that has gone back to "stand". The
  // first pair is spelled out to give the braces after it their type.
  for (const auto& [at, clip] : {std::pair(10.5f, "run"), {14.f, "stand"}, {11.5f, "attack"}, {14.f, "stand"}}) {
    scene.SetFocus(at, 0, at);
    EXPECT_TRUE(doorPlays(clip)) << clip;
  }
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(MapLife, ADoorOpensForWhoArrivesInIt) {
  addMap(1, sample(makeDoor));
  // The focus is set while the map starts, so the door gets no later move that could open it.
  scene.m_onSceneInit.add([&] { scene.SetFocus(10.5f, 0, 10.5f); });
  for (int visit = 0; visit < 2; ++visit) {  // the second door comes from the cache
    go(1);
    ASSERT_TRUE(arrive());
    EXPECT_TRUE(doorPlays("run")) << visit;
    scene.UnloadCurrentScene();
    run(3);
  }
}

TEST_F(MapLife, ADoorThatComesBackIntoViewIsOpenForWhoStandsInIt) {
  addMap(1, sample(makeDoor));
  go(1);
  ASSERT_TRUE(arrive());
  scene.SetFocus(10.5f, 0, 10.5f);
  ASSERT_TRUE(doorPlays("run"));
  lookAt({200, 0, 8});
  run(5);
  // Without this check the last line could pass on a clip that had never stopped.
  EXPECT_FALSE(shown("0_near"));
  lookAt({8, 0, 8});
  EXPECT_TRUE(doorPlays("run"));
}

TEST_F(MapLife, AnObjectFromTheCacheStandsAsItsNewEntitySays) {
  addMap(1, sample([](SceneCfg3D& f) {
           addEntity(f, kModel, {200, 0, 8});
           // Scale and turn differ from those of the first entity, so anything left over from it
           // would show.
           f.m_entityList->GetListEntity().back()->m_vScale = Vec3(2);
           f.m_entityList->GetListEntity().back()->m_vRotate = {0, 90, 0};
         }));
  go(1);
  ASSERT_TRUE(arrive());
  const Ref<SceneObject> model = shown("0_near");
  scene.SetFocus(11, 0, 11);  // which hides it
  run(2);
  lookAt({200, 0, 8});
  run(5);
  // The same address proves that the object was reused and not made anew.
  EXPECT_EQ(shown("4_near"), model.get());
  EXPECT_TRUE(model->activeInHierarchy());
  EXPECT_EQ(model->transform().position(), Vec3(200, 0, 8));
  EXPECT_EQ(model->transform().localScale(), Vec3(2));
  EXPECT_NEAR(model->transform().euler().y, 90, 0.01f);
}

TEST_F(MapLife, AFireMayAppearLater) {
  addMap(1, sample([](SceneCfg3D& f) {
           addEntity(f, kEffect, {8, 0, 8});
           ObjectBaseInfo& fire = *f.m_entityList->GetListEntity().back();
           fire.m_eObjectType = eObjectType::eEffectObject;
           fire.m_bNeedDelay = true;
           // Equal bounds leave nothing to chance in the delay.
           fire.m_nDelayMin = fire.m_nDelayMax = 1000;
         }));
  go(1);
  ASSERT_TRUE(arrive());
  const auto seen = [&] { return std::ranges::count_if(scene.GetAllActiveObj(), &SceneObject::activeInHierarchy); };
  run(3);
  const auto before = seen();
  // Just one listed object is still inactive, the fire that waits.
  EXPECT_EQ(before, int(scene.GetAllActiveObj().size()) - 1);
  ASSERT_TRUE(runUntil([&] { return seen() > before; }));
}

TEST_F(MapLife, AFigureCarriesTheLightOfTheScene) {
  addMap(1, sample([](SceneCfg3D& f) {
           f.m_entityList->GetLightMapData(0)->m_lightInfo.m_position = {8, 0, 8};
           SceneLight& light = *f.m_sceneLightData;
           light.m_enable = true, light.m_color = {0, 1, 0, 1}, light.m_range = 6, light.m_intensity = 2;
         }));
  addMap(2, sample());
  const uint32_t hero = addDisplay({8, 7});
  const auto lightOnModel = [&](bool carried) {
    EXPECT_TRUE(arrive());
    scene.SetDisplayObjectHeadLight(hero, carried);
    runUntilDisplaysAreThere();
    run(3);
    const SceneObject& chest = shown("0_near")->transform().find("mod_chest")->object();
    // The colour comes back in the first three numbers and the intensity in the fourth, so green
    // at 2 reads (0, 1, 0, 2).
    return chest.get<Renderer>()->sharedMaterial()->getVector("_maskColor");
  };
  go(1);
  EXPECT_EQ(lightOnModel(true), Vec4(0, 1, 0, 2));
  EXPECT_EQ(lightOnModel(false), Vec4(0));
  // The light is switched on again before leaving, so that the zero on map 2 comes from the map
  // and not from the switch.
  lightOnModel(true);
  go(2);
  EXPECT_EQ(lightOnModel(true), Vec4(0));
}

TEST_F(MapLife, PointLightsShineForDevelopersUntilTheMapIsLeft) {
  LightSingleton lights;
  lights.InitSingleton();
  addMap(1, sample([](SceneCfg3D& f) { f.m_pointLightDataSet->m_vLights[0].m_vPos = {1, 2, 3}; }));
  // One reference serves all the visits, since the lamp belongs to the singleton and not to a map.
  const Light& lamp = *lights.GetPointLight(0);
  // The setting is global, so it is put back at the end for the tests that follow.
  const bool before = GlobalConfig::UseDevelop();
  for (const bool develop : {false, true}) {
    GlobalConfig::setUseDevelop(develop);
    go(1);
    EXPECT_TRUE(arrive());
    EXPECT_EQ(lamp.object().activeInHierarchy(), develop);
    scene.UnloadCurrentScene();
    EXPECT_FALSE(lamp.object().activeInHierarchy());
  }
  EXPECT_EQ(lamp.transform().position(), Vec3(1, 2, 3));
  go(1);
  EXPECT_TRUE(arrive());
  lights.UnInitSingleton();  // the engine ends them before the map
  scene.UnloadCurrentScene();
  GlobalConfig::setUseDevelop(before);
}

}  // namespace
}  // namespace client
