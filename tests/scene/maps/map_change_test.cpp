/*
 * Takes maps through loading, walking, leaving and changing, and checks what is shown, what is
 * blocked, which errors are told and what stays alive. A test registers its files with addMap,
 * starts a load with go and lets frames pass until arrive() says that it is done; before that the
 * new map cannot be relied on. SetFocus moves the player and with it the triggers, while lookAt
 * moves the view and with it the entities. Errors and failed maps gather in lists of the fixture,
 * so a test that waits for the next failure clears them first. The last test makes its objects
 * directly, without a map.
 */
#include "components/GameObjectOption.h"
#include "components/picking/PhysicsWorld.h"
#include "core/config/EngineQualitySet.h"
#include "core/records/SCENE_LIGHT_GLOBAL_DATA.h"
#include "platform/base/number.h"
#include "platform/gfx/render/render_settings.h"
#include "platform/object/find.h"
#include "platform/registry/invoke.h"
#include "scene/lights/SceneLightComponents.h"
#include "scene/maps/MapManager.h"
#include "scene/streaming/ScreenSceneObject.h"
#include "tests/scene/scene_world.h"

namespace client {

// Declared outside the unnamed namespace, as inside it this would be another function, one without
// a body.
void registerSceneHelpers();

namespace {

using Maps = SceneWorld;

TEST_F(Maps, OneLoadsAndAnswersForItsGround) {
  addMap(1, sample([](SceneCfg3D& f) {  // behind the seat
           const auto pillar = std::make_shared<InteractiveItem>();
           pillar->m_colliderPosition = {8, 3, 9};
           pillar->m_colliderScale = {1, 6, 1};
           // First in the list, so a pick that took the first hit instead of the nearest would
           // return the pillar and not the seat at z = 8.
           f.m_interactiveData->m_items.insert(f.m_interactiveData->m_items.begin(), pillar);
         }));
  int built = 0;
  scene.m_onSceneInit.add([&] { ++built; });
  // Set before the load and still asked after it: x = 9 is refused below.
  scene.SetLogicCheck([](float x, float) { return x != 9; });
  EXPECT_FALSE(scene.CanArrive(1, 1));
  ASSERT_TRUE(go(1));
  run();
  EXPECT_FALSE(go(1));  // and the load goes on
  // The quality must not adjust itself while a map loads; it may again after the arrival.
  EXPECT_FALSE(EngineQualitySet::EnableAutoQLevel());
  ASSERT_TRUE(arrive());
  EXPECT_EQ(scene.LoadPercentage(true), 1);
  // The refused second call has not started another build.
  EXPECT_EQ(built, 1);
  EXPECT_TRUE(EngineQualitySet::EnableAutoQLevel());
  for (const char* name : {"0_near", "1_msm", "2_ngm", "3_fgm", "0_far"}) EXPECT_TRUE(shown(name)) << name;
  objects.OnMapScaleChange();  // the camera has another field of view
  EXPECT_EQ(shown("1_msm")->transform().localPosition(), Vec3(1, 0, 0));
  EXPECT_TRUE(findActive("GrassModels"));
  EXPECT_EQ(renderSettings().lightmaps.size(), 1u);
  // The very same texture, not just an equal one.
  EXPECT_TRUE(shown("2_ngm")->get<Renderer>()->sharedMaterial()->getTexture("_LightMap") ==
              renderSettings().lightmaps[0].color.get());

  EXPECT_FALSE(scene.CanArrive(2.5f, 3.5f));
  EXPECT_TRUE(scene.CanArrive(3.5f, 3.5f));
  EXPECT_FALSE(scene.CanArrive(9, 1));
  EXPECT_TRUE(scene.CanArrive(-1, 15.9f));
  EXPECT_FALSE(scene.CanArrive(16, 1) || scene.CanArrive(1, 99)) << "the edge is blocked";
  EXPECT_TRUE(PhysicsWorld::IsBlock3D(1, 0, 1));
  EXPECT_EQ(scene.GetTerrainAreaIndex(1.9f, 2.2f), 3);
  Map& map = *scene.GetCurMap();
  // The start is the blocked cell from above, so the answer must be a free one next to it, a
  // distance of 1 from centre to centre.
  const Vec3 near = map.GetNearGrid(map, 8, 3.5f, 2.5f, 3.5f);
  EXPECT_TRUE(scene.CanArrive(near.x, near.z));
  EXPECT_NEAR(glm::distance(near, Vec3(2.5f, 0, 3.5f)), 1, 0.01f);

  // There and back: a point on the ground is turned into a pixel, and the ray through that pixel
  // must hit the point again.
  const Vec2 pixel = render.GetMainCamera()->worldToScreen({9, 0, 7});
  Vec3 hit;
  Rect seen;
  ASSERT_TRUE(scene.RayMap(pixel.x, pixel.y, hit, seen));
  EXPECT_LT(glm::distance(hit, Vec3(9, 0, 7)), 0.01f);
  const Vec3 seat = render.GetMainCamera()->worldToScreen({8, 1, 8});
  const auto item = objects.picking().RayCastPick(kMain, seat).shared<InteractiveItem>();
  ASSERT_TRUE(item);
  EXPECT_EQ(item->m_animationID, 5);
  EXPECT_EQ(errors, std::vector<std::string>());

  EXPECT_TRUE(scene.UnloadCurrentScene());
  // The same pixel as before, so this shows that the item has left the picking together with its
  // map.
  EXPECT_TRUE(objects.picking().RayCastPick(kMain, seat).isNone());
  EXPECT_FALSE(findActive("GrassModels"));
  EXPECT_EQ(objects.GetObjectsNum(), 0);
}

TEST_F(Maps, EntitiesComeAndGoWithTheViewOneAFrame) {
  addMap(1, sample());
  go(1);
  ASSERT_TRUE(arrive());
  // Held by reference while out of view, so that the comparison below is with the same living
  // objects.
  const Ref<SceneObject> group = shown("2_ngm"), model = shown("0_near");
  lookAt({200, 0, 8});
  run(2);
  EXPECT_EQ(scene.GetActiveObjectCount(), 1);  // the far one
  EXPECT_FALSE(group->activeInHierarchy() || model->activeInHierarchy());

  lookAt({8, 0, 8});
  // The far one is there already, so the count starts at 1 and may grow by one a frame at most.
  for (int frame = 0, before = 1; frame < 8; ++frame) {
    run();
    EXPECT_LE(objects.GetStaticObjectsNums(), before + 1);
    before = objects.GetStaticObjectsNums();
  }
  EXPECT_EQ(shown("2_ngm"), group.get());  // neither is made anew
  EXPECT_EQ(shown("0_near"), model.get());
  const Material& bark = *group->get<Renderer>()->sharedMaterial();
  EXPECT_TRUE(bark.mainTexture() && bark.getTexture("_LightMap") == renderSettings().lightmaps[0].color.get());

  // It came back with the small lights, too.
  auto& lamp = SceneObject::make("lamp")->add<SceneLightInfo>();
  lamp.LightRange = 20, lamp.LightIntensity = 2, lamp.LightColor = {1, 0, 0, 0.5f};
  run(2);
  const Material& skin = *model->transform().find("mod_chest")->object().get<Renderer>()->sharedMaterial();
  EXPECT_EQ(skin.getVector("_maskColor"), Vec4(1, 0, 0, 1));
  auto& whole = lamp.object().add<GameObjectOption>();
  for (const bool visible : {false, true}) {
    // A hidden lamp must give no light: the red part is 0 for false and 1 for true.
    whole.setVisible(visible);
    run(2);
    EXPECT_EQ(skin.getVector("_maskColor").r, visible);
  }
  destroyNow(&lamp.object());
  run();
  EXPECT_EQ(skin.getVector("_maskColor"), Vec4(0));
}

// Whoever walks gets entities one a frame, but after a leap, or at the end of a load, the whole
// place must be there at once.
TEST_F(Maps, WhoLeapsAcrossOneFindsTheNewPlaceWhole) {
  constexpr int kTrees = 20;
  addMap(1, sample([](SceneCfg3D& f) {
           for (int i = 0; i < kTrees; ++i)
             if (SceneEntityStaticInfo& info = addEntity(f, kModel, {200, 0, 8}); i % 2) {
               info.m_merged = true;
               info.m_mergedIndex = 0;
             }
         }));
  go(1);
  ASSERT_TRUE(arrive());
  lookAt({200, 0, 8});
  // Three frames would not do for twenty trees at one a frame.
  run(3);
  EXPECT_EQ(scene.GetActiveObjectCount(), 1 + kTrees);  // with the far one

  go(1);
  run(8);
  EXPECT_FALSE(scene.Go(1, &process, {}));
  run();  // then the camera follows the player
  EXPECT_EQ(scene.LoadPercentage(true), 0);
  // The view moves in the middle of the load, and the count is taken right on arrival, with no
  // frames in between to catch up.
  lookAt({200, 0, 8});
  ASSERT_TRUE(arrive());
  EXPECT_EQ(scene.GetActiveObjectCount(), 1 + kTrees);
}

TEST_F(Maps, TriggersAndQualityHideThings) {
  addMap(1, sample([](SceneCfg3D& f) {
           StaticInfoList& infos = *f.m_staticInfoData;
           // Above the quality in force, so neither the near nor the far one may show.
           infos.m_entityInfo[1].m_qualityLevel = infos.m_farEntityInfo[0].m_qualityLevel = 3;
           EventTriggerObject& show = f.m_eventTriggerData->m_areas[0].m_objects.emplace_back();
           show.m_modelIndex = 3;
           show.m_visibleState = EventTriggerObject::kShownInside;
         }));
  go(1);
  ASSERT_TRUE(arrive());
  EXPECT_FALSE(shown("1_msm") || shown("0_far"));
  // The area goes from 10 to 12, and its edge belongs to it: 12 is inside, 13 is not.
  for (const auto& [x, inside] : {std::pair(9, false), {11, true}, {12, true}, {13, false}}) {
    scene.SetFocus(float(x), 0, 11);
    run(3);
    EXPECT_EQ(shown("0_near") == nullptr, inside) << x;
    EXPECT_EQ(shown("3_fgm") != nullptr, inside) << x;
  }
  for (const int32_t level : {0, 2}) {
    EngineQualitySet::setQLevel(level);
    scene.OnEngineQualityLevelChange(level);
    EXPECT_EQ(findActive("GrassModels") != nullptr, level > 0);
  }
  // A player who wants none gets none, whatever the quality.
  if (!classNamed("GrassManager")) registerSceneHelpers();
  // The wish is static and outlives the test, so the loop ends with true.
  for (const bool wanted : {false, true}) {
    accessStatic("GrassManager", "SetGrassVisible", {wanted});
    scene.OnEngineQualityLevelChange(2);
    EXPECT_EQ(findActive("GrassModels") != nullptr, wanted);
  }
}

// A house with a wing has an area for each, which name the same roof.
TEST_F(Maps, ARoofIsAwayAsLongAsThePlayerIsInTheHouse) {
  addMap(1, sample([](SceneCfg3D& f) {
           EventTriggerArea wing = f.m_eventTriggerData->m_areas[0];  // from 10 to 12; the wing from 11 to 14
           wing.m_area = {{{11, 10}, {14, 10}, {11, 12}, {14, 12}}};
           wing.m_left = 11, wing.m_right = 14;
           f.m_eventTriggerData->m_areas.push_back(wing);
         }));
  go(1);
  ASSERT_TRUE(arrive());
  // House, both, wing, then straight from one to the other and back. Leaving one area must not
  // bring back the roof while the other still hides it.
  for (const auto& [x, inside] : {std::pair(9.f, false),
                                  {10.5f, true},
                                  {11.5f, true},
                                  {13.f, true},
                                  {10.5f, true},
                                  {13.f, true},
                                  {15.f, false}}) {
    scene.SetFocus(x, 0, 11);
    run(3);
    EXPECT_EQ(shown("0_near") == nullptr, inside) << x;
  }
}

// Every fault here hits a single thing: the rest of the map still has to come, and each fault has
// to be told.
TEST_F(Maps, WhatIsMissingInOneFailsAlone) {
  addMap(1, sample([](SceneCfg3D& f) {
           addEntity(f, kDamaged, {8, 0, 8}, true);
           addEntity(f, 12345, {8, 0, 8});
           // One entity is left without its static info.
           f.m_staticInfoData->m_entityInfo.pop_back();
           f.m_lightMapData->m_vTexIndecies = {777};
           f.m_plantData->m_dInnerData.VDetails()[0].m_textureId = 778;
           // The group claims 5 vertices where its mesh has more, which hides 2_ngm; the mesh
           // index 9 points at nothing, which hides 1_msm.
           f.m_sceneMergeData->m_manager->m_group[0].m_verticesCount = 5;
           f.m_sceneMergeData->m_manager->m_static[0].m_meshIndex = 9;
         }));
  addMap(2, sample([](SceneCfg3D& f) {
           f.DeleteDataBlock(SceneDBType3D::s_Plant.Identity);
           f.DeleteDataBlock(SceneDBType3D::s_CameraData.Identity);
         }));
  go(1);
  ASSERT_TRUE(arrive());
  EXPECT_TRUE(shown("0_near") && shown("3_fgm"));
  runUntil([&] { return errorsWith("holds more than it says") > 0; });  // a worker finds that out
  EXPECT_FALSE(shown("1_msm") || shown("2_ngm"));
  for (const char* text : {"12345", "777", "778", "holds more than it says", "is damaged: 1"})
    EXPECT_GE(errorsWith(text), 1) << text;
  // A fault is told once and not again with every frame.
  const size_t told = errors.size();
  run(5);
  EXPECT_EQ(errors.size(), told);

  // Whole blocks are absent here, and the map still counts as loaded.
  go(2);
  ASSERT_TRUE(arrive());
  EXPECT_TRUE(shown("0_near"));
  EXPECT_TRUE(failed.empty());
}

TEST_F(Maps, OneThatCannotBeLoadedIsToldAndMayBeTriedAgain) {
  // The second file ends 40 bytes early, the third is empty and the fourth is never added.
  Bytes cut = sample();
  cut.resize(cut.size() - 40);
  addMap(1, sample());
  addMap(2, cut);
  addMap(3, {});
  // Map 2 comes twice, as a failure must not be remembered: the second try reads the file again
  // and tells the error again, hence the count of 2 below.
  for (const int32_t id : {2, 2, 3, 4}) {
    failed.clear();
    ASSERT_TRUE(go(id));
    ASSERT_TRUE(runUntil([&] { return !failed.empty(); })) << id;
    EXPECT_EQ(failed, std::vector{id});
    EXPECT_EQ(scene.GetCurTerrainID(), 0);
    EXPECT_FALSE(scene.GetCurMap());
    EXPECT_TRUE(EngineQualitySet::EnableAutoQLevel());
  }
  EXPECT_EQ(errorsWith("damaged: res70000002"), 2);
  go(2);
  scene.UnloadSceneByID(2);  // before it has begun
  failed.clear();
  run();
  EXPECT_TRUE(failed.empty());
  go(1);
  EXPECT_TRUE(arrive());
}

TEST_F(Maps, ChangesInMidLoadLeaveNothingBehind) {
  for (const int32_t id : {1, 2, 3}) addMap(id, sample());
  // Puts all that is alive into one text, so that two moments can be compared. The pools are
  // emptied first; then several passes follow, because a resource that goes may release others,
  // and workers need real time to finish.
  const auto counts = [&] {
    EXPECT_TRUE(arrive());
    objects.OnLowMemoryCallback();
    for (int i = 0; i < 5; ++i) sleepFor(0.005), run(), ResourceSingleton::UnLoadUnRefResource();
    return livingObjects() + toText(Resource::s_uTotalNums) + " resources, " + toText(objects.GetObjectsNum()) +
           " objects, " + toText(GlobalConfig::s_RenderObjectNums) + " instances";
  };
  // A change of maps comes before the first count, so that what stays for good after its first use
  // is in both counts.
  go(2);
  arrive();
  go(1);
  const std::string first = counts();
  // Each turn breaks off the load at another point. With 7, map 2 gets 7 frames, map 3 gets 3 and
  // map 1 gets 7; with 0, 3, 6 and 9 the scene is unloaded in between instead.
  for (int frames = 0; frames < 12; ++frames) {
    go(2);
    run(frames);
    frames % 3 ? go(3) : scene.UnloadCurrentScene();
    run(frames / 2);
    go(1);
    run(frames);
  }
  EXPECT_EQ(counts(), first);
  EXPECT_FALSE(scene.GetCurMapManager()->GetMap(2) || scene.GetCurMapManager()->GetMap(3));
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(Maps, PiecesShowTheWholePictureUntilTheirOwnComes) {
  Map::s_fHalfW = Map::s_fHalfH = 10;
  const auto create = [&](eObjectType type, int32_t resource, int32_t side) {
    ObjectBaseInfo* record = ObjectBaseInfo::Take();
    // Width and height share one number, the width or height of 64 giving 64 * 65536 + 64.
    record->m_eObjectType = type, record->m_uResID = resource, record->m_uUserData1 = side << 16 | side;
    record->m_vPos = {16, 0, 32};
    return objects._GetObject<ScreenSceneObject>(objects._CreateBaseObject({}, record), true);
  };
  auto* whole = static_cast<TerrainObject*>(create(eObjectType::eTerrainObject, kTexture, 64));
  ASSERT_TRUE(runUntil([&] { return whole->IsInited(); }));
  whole->OnFoucsChange(62, 30);
  Vec3 place;
  Rect seen;
  ASSERT_TRUE(whole->MouseToWorldPos(0, float(RenderConfig::Height), place, seen));
  // The view reaches 10 to each side and must stay within the 64 of the map, so the focus of 62 is
  // held at 54 and the view starts at 44. The other way it goes from 20 to 40 around 30.
  EXPECT_EQ(seen, (Rect{44, 40, 20, -20}));
  EXPECT_EQ(place, Vec3(44, 0, 20));

  ScreenSceneObject* piece = create(eObjectType::eSceneObject, kTexture, 8);
  const Material& material = *piece->GetObject()->get<Renderer>()->sharedMaterial();
  // The piece shows its part of the whole picture: 8 / 64 = 0.125 in size, from 16 / 64 = 0.25 and
  // 32 / 64 = 0.5.
  EXPECT_EQ(material.getVector("_MainTex_ST"), Vec4(0.125f, 0.125f, 0.25f, 0.5f));
  // In halves of the view, counted from a focus of 0, 0, as the piece has not been told of
  // another: 16 / 10, -32 / 10 and a size of 8 / 10.
  EXPECT_EQ(material.getVector("_PosOffset"), Vec4(1.6f, -3.2f, 0.8f, 0.8f)) << "in its place at once";
  ASSERT_TRUE(runUntil([&] { return piece->IsInited(); }));
  piece->OnFoucsChange(11, 30);
  // Now it has its own picture and shows all of it. Its place follows the focus: (16 - 11) / 10 =
  // 0.5 and (30 - 32) / 10 = -0.2.
  EXPECT_EQ(material.getVector("_MainTex_ST"), Vec4(1, 1, 0, 0));
  EXPECT_EQ(material.getVector("_PosOffset"), Vec4(0.5f, -0.2f, 0.8f, 0.8f));
  // Static, so they would reach into the tests that follow.
  Map::s_fHalfW = Map::s_fHalfH = 0;
}

}  // namespace
}  // namespace client
