// The parts of maps that work by themselves.
#include "components/GameObjectOption.h"
#include "platform/gfx/mesh/mesh.h"
#include "scene/grass/GrassMeshes.h"
#include "scene/lights/SceneLightComponents.h"
#include "scene/maps/Map.h"
#include "scene/maps/MapSoundWrapper.h"
#include "scene/merging/MergePool.h"
#include "scene/merging/MergedVertices.h"
#include "shelf/scene/HeightProcess.h"
#include "shelf/scene/SceneGroupProcess.h"
#include "tests/scene/scene_world.h"

namespace client {
namespace {

using MapParts = SceneWorld;

TEST_F(MapParts, TheTableReadsAndWritesItsRows) {
  MapCsv table, again;
  // Only the second row is faulty: its size "96" has no second number, so 512 is taken instead,
  // and its preload list ends up empty. Each fault is reported once and the row itself is kept.
  fillTable(
      table,
      "int,string,string,int,int,int,int,string,string,string,int,string,string,string,int,int,number,int,int,number,"
      "string,string,number,int",
      {"1,a,96x64,5,70,0,0,12;;14;,30_2,3.5_4,0,0.5_1,8_4,16_16,1,0,30,0,0,0,101|0|103,a|b|c,2.5,1",
       "2,b,96,2,71,0,0,,40,0_0,0,0.5_0.5,8_8,16_16,0,0,30,0,0,0,0,0,0,0"});
  EXPECT_EQ(errorsWith("map size invalid"), 1);
  EXPECT_EQ(errorsWith("pre_load_id"), 1);
  EXPECT_EQ(table.GetMapCsv(2)->iSize_W, 512);
  EXPECT_TRUE(table.GetMapCsv(2)->listPreLoadId.empty());

  // The rows go back into the table's text before that is streamed, so the second table is read
  // from what was saved and not from the literals above.
  table._Save(true);
  KerrowStream out;
  table.Csv().SaveStreamBytes(out);
  KerrowStream in(out.PopBuffer());
  again.LoadStream(in);
  // Both tables must pass the same checks, which shows that nothing is lost on the way through the
  // stream.
  for (const MapCsv* one : {&table, &again}) {
    const MapRow row = one->GetMapCsv(1);
    ASSERT_TRUE(row);
    EXPECT_EQ(row->uType, eMapType::eStandard);
    // The text was "12;;14;", so empty parts are dropped, while the 0 in "101|0|103" below keeps
    // its place.
    EXPECT_EQ(row->listSounds, (std::vector{12, 14}));
    EXPECT_EQ(row->listPreLoadId, (std::vector{101, 0, 103}));
    EXPECT_EQ(Vec4(row->iSize_H, row->iBlockSize_X, row->fBornX, row->fDefaultLevelHeight), Vec4(64, 0.5f, 3.5f, 2.5f));
    // This is the second number of "30_2".
    EXPECT_EQ(row->fSoundBeingDelay, 2);
    EXPECT_EQ(row->strBornPoint, "3.500_4.000");
  }
}

TEST_F(MapParts, TheFocusIsKeptHalfAScreenWithinTheMap) {
  struct Wide : Map {
    // The row is set by hand, so the clamping can be tried without loading a map.
    Wide() { m_mapCsv = std::make_shared<MAPCSV_STRUCT>(MAPCSV_STRUCT{.iSize_W = 512, .iSize_H = 512}); }
  } map;
  // The half sizes are static and shared by all maps; exchange sets them to 10 and hands back the
  // old ones, which the last line restores.
  const Vec2 half(std::exchange(Map::s_fHalfW, 10.f), std::exchange(Map::s_fHalfH, 10.f));
  map.SetFocus(3, 0, 3);
  // With half a screen of 10 on a side of 512, x and z may run from 10 to 502.
  EXPECT_EQ(map.GetFocus(), Vec3(10, 0, 10));
  map.SetFocus(4, 7, 3);
  // (4, 3) is clamped to (10, 10), where the focus already was, so the new height 7 is not taken
  // over. The point as it was asked for is still kept apart.
  EXPECT_EQ(map.GetFocus(), Vec3(10, 0, 10)) << "it keeps its height until it moves";
  EXPECT_EQ(map.GetFocusPoint(), Vec3(4, 7, 3));
  map.SetFocus(20, 7, 600);
  EXPECT_EQ(map.GetFocus(), Vec3(20, 7, 502));
  Map::s_fHalfW = half.x, Map::s_fHalfH = half.y;
}

TEST_F(MapParts, GrassStandsInItsCellsInMeshesOfLimitedSize) {
  // A blade takes 4 vertices and a mesh holds 10000 at most, so 2500 blades fill one mesh and 2600
  // leave 100 blades, or 400 vertices, for a second. No blades give no mesh at all.
  for (const auto& [blades, vertices] : {std::pair(0, std::vector<int>()), {2500, {10000}}, {2600, {10000, 400}}}) {
    SceneCfg3D file(sampleRow());
    addGrass(file, 0, blades);
    std::vector<int> made;
    for (GrassBlades& one : ScatterGrass(file.m_plantData->m_dInnerData, 0, {16, 16})) {
      const Mesh* mesh = MakeGrassMesh(std::move(one));
      made.push_back(mesh->vertexCount());
      EXPECT_TRUE(contains(boundsBetween({7.9f, 1.9f, -0.6f}, {16.1f, 3.1f, 8.6f}), mesh->bounds().min()));
      EXPECT_FLOAT_EQ(mesh->bounds().max().y, 3);
    }
    EXPECT_EQ(made, vertices);
  }
}

TEST_F(MapParts, CopiesAreJoinedWithTheirOwnCoordinates) {
  const auto data = sampleMerges(0);
  MergeDynamicMesh::Instance& second = data->m_group[0].m_meshes[0].m_instances[1];
  second.m_rotation = quatFromEuler({0, 180, 0});
  second.m_lightmapScaleOffset = {0.5f, 0.5f, 0.5f, 0};
  const MergedVertices plain = MergeVertices(*data, data->m_group[0], false),
                       flash = MergeVertices(*data, data->m_group[0], true);
  // Indices 3 to 5 belong to the second copy, so vertex 5 below is the last corner of the turned
  // one.
  EXPECT_EQ(plain.m_triangles, (std::vector{0, 1, 2, 3, 4, 5}));
  EXPECT_TRUE(approximately(plain.m_vertices[5], {2, 0, 0}));
  EXPECT_EQ(plain.m_uv2[5], Vec2(1, 0));
  // The plain join turns the positions but leaves the normals as they are. The flash join turns
  // them too, and half a turn about y makes (0, 0, 1) of (0, 0, -1).
  EXPECT_EQ(plain.m_normals[5], Vec3(0, 0, -1));
  EXPECT_EQ(flash.m_uv2[5], Vec2(1, 1));
  EXPECT_TRUE(approximately(flash.m_normals[5], {0, 0, 1}));
}

TEST_F(MapParts, ThePoolEndsItsOldestOneAFrame) {
  MergePool pool(100);
  std::vector<Ref<SceneObject>> nodes;
  // Together they take 170 of the 100 allowed. The first update ends one and leaves 130, the
  // second leaves 90, which fits, so the newest stays.
  for (const int32_t size : {40, 40, 90})
    pool.Push(std::make_unique<MergeRefrences>(1, size, size, nodes.emplace_back(SceneObject::make("m"))));
  pool.Update();
  EXPECT_EQ(std::ranges::count(nodes, nullptr), 1);
  pool.Update();
  EXPECT_TRUE(!nodes[0] && !nodes[1] && nodes[2]);
}

TEST_F(MapParts, ACheckerSwapsShadersAndGivesThemBack) {
  SceneObject& wall = *SceneObject::make("wall");
  Material* plain = material("plain", "varnel/surface/diffuse", nullptr, {1, 0, 0, 1});
  auto& renderer = wall.add<MeshRenderer>();
  renderer.setSharedMaterial(plain);
  auto& whole = wall.add<GameObjectOption>();
  // The original shaders are noted before the checker comes, so a later reset knows only the plain
  // ones.
  whole.CatchComponent(wall.transform(), true);
  auto& checker = wall.add<SceneLightChecker>();
  run(2);
  whole.ResetToOriginShaders();  // for its next owner
  // The reset must not undo the swap while the checker is still there.
  EXPECT_EQ(renderer.sharedMaterial()->shader().name(), "Hidden/scene_light/sl_diffuse");
  EXPECT_EQ(renderer.sharedMaterial()->color(), plain->color());
  destroyNow(&checker);
  // The very same material returns, and its shader was never touched, so the swap was made on
  // another material.
  EXPECT_EQ(renderer.sharedMaterial(), plain);
  EXPECT_EQ(plain->shader().name(), "varnel/surface/diffuse");
}

TEST_F(MapParts, GroupsTakeEachOthersPlace) {
  SceneGroupCollection groups;
  groups.m_groups = {{4, "day", {std::make_shared<ObjectBaseInfo>(), std::make_shared<ObjectBaseInfo>()}}};
  int shown = 0;
  SceneGroupProcess process(
      groups, [&](int32_t, bool, SceneEntity&) { return ++shown; }, [&](SceneEntity&) { return shown--; });
  // Choosing group 4 again adds nothing. Group 5 does not exist, yet group 4 is still taken away,
  // and one error is reported.
  for (const auto& [group, count] : {std::pair(4, 2), {4, 2}, {5, 0}}) {
    process.SwitchGroup(group);
    EXPECT_EQ(shown, count);
  }
  EXPECT_EQ(errorsWith("ID为5"), 1);
}

TEST_F(MapParts, HeightsLieOnTwoTrianglesACell) {
  // The corners are 0 at (0, 0), 2 at (1, 0), 0 at (0, 1) and 6 at (1, 1); -1 is the answer
  // outside.
  const HeightProcess ground(2, -1, {0, 2, 0, 6});
  EXPECT_EQ(ground.GetHeight(0.5f, 0), 1);
  // The cell is split from (0, 0) to (1, 1). Here z is above x, so the height is 0.25 * 6 = 1.5;
  // blending all four corners would give 1.25.
  EXPECT_EQ(ground.GetHeight(0.25f, 0.75f), 1.5f);
  // The other triangle rises by 2 along x and by 4 along z. The normal is not brought to length 1.
  EXPECT_EQ(ground.GetNormal(0.5f, 0), Vec3(-2, 1, -4));
  EXPECT_EQ(ground.GetHeight(-0.5f, 0), -1);
  EXPECT_EQ(errors.size(), 1u);
}

TEST(MapMusic, WaitsBeforeTheFirstPieceAndBetweenTwo) {
  MapSoundWrapper music({12}, 40, 1);
  const auto secondsToNext = [&] {
    // The count starts at one step, so it includes the call that finally answers true.
    float seconds = 0.5f;
    while (!music.Update(0.5f)) seconds += 0.5f;
    return seconds;
  };
  // The third call of half a second answers, with a first delay of 1.
  EXPECT_EQ(secondsToNext(), 1.5f);
  music.OnStop();
  EXPECT_EQ(secondsToNext(), 41);
}

}  // namespace
}  // namespace client
