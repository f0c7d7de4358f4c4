// A scene file as other tools write it. Reading and writing share one layout here, so only this can tell that it is
// the right one.
#include <gtest/gtest.h>

#include "platform/base/number.h"
#include "render/post/PostEffectProxy.h"
#include "tests/hand_made.h"
#include "tests/scene/sample_scene.h"

namespace client {
namespace {

using u8 = uint8_t;
using u16 = uint16_t;

// One entity, then its light map data with two nodes. Neighbouring fields mostly get different
// values, so that a layout shifted by one field shows up in the tests below. The type of each
// argument is part of the layout, too: u8(200) and 200 are not the same bytes.
Bytes entities() {
  HandMade f;
  f(1);
  f(0, Vec3(1, 2, 3), Vec3(4, 5, 6), Vec3(7, 8, 9), Vec3(-1), Vec3(1), false, u8(200), true, false, true);
  f(2000, "oak", 11, 12, "old oak", 3, 7, 3, 8, 0, true, true, 13, 14, -1, -1, 0);
  f(1, 0, 2, true, false, false, 1, Vec3(1, 2, 4));
  f(-1, Vec4(), 0, -1, false, "root", false, false);
  f(5, Vec4(0.5f, 0.25f, 0.125f, 1), 1, 0, true, "crown", true, false);
  return f.bytes();
}

// The far plane, 90, is stored before the near one, 0.5.
Bytes camera() {
  HandMade f;
  f(40.0, 90.0, 0.5, 255, 1.25, 0.75, 2.0, 0.25, 3, true, 0xFF102030u);
  f(false, true, 4.0, 5.0, false, true, 6.0, true, 7.0, Vec3(50, 30, 0), Vec3(8, 9, 10), true, false);
  return f.bytes();
}

// The first flag says that plants follow. The last line is the detail map: its size, 2 by 3, and
// then the blades of its six cells.
Bytes plants() {
  HandMade f;
  f(true, 4, 30, 1, 0.25, true, false, 1.0, 0.5, "meadow", 0, 2.0, 3.0, 4.0, 5.0);
  f(1, 1.5, Vec3(0, -1, 0), 60, 0.75);
  f(33, 34, 35, Vec3(1), Vec3(2), 3, 2, 0.5, 0.25, 0.125, Vec4(1, 0, 0, 1));
  f(1, "blades", 0, 1.0, 2.0, 3.0, 4.0, 0.5, 0.25, Vec4(0, 1, 0, 1), Vec4(1, 1, 0, 1), 2);
  f(2, 3, 1, 2, 3, 4, 5, 6);
  return f.bytes();
}

// One area: its four corners in strip order, its bounds as 0 to 2 and 1 to 3, and two objects. The
// first has an event, announced by a true, and within it another true stands before the pair 7 and
// 8. The second has a false there and goes straight on to its visible state.
Bytes triggers() {
  HandMade f;
  f(1, Vec2(0, 1), Vec2(2, 1), Vec2(0, 3), Vec2(2, 3), 0.0, 2.0, 1.0, 3.0, 2);
  f(0, -1, true, 1, 2, 3, 4, 5, 6, true, 7, 8, 2);
  f(-1, 9, false, 1);
  return f.bytes();
}

// Counts and indices are two bytes wide here. The parts come in a fixed order: textures, meshes,
// plain groups, groups with two tones, and single meshes.
Bytes merges() {
  // A rotation of length 1, as 0.6² + 0.8² = 1.
  const Vec4 turn(0, 0.6f, 0, 0.8f);
  HandMade f;
  f(true, u16(1), 1000, "bark", u16(2), u16(33005), u16(33004));
  // One mesh with three vertices, each stored as position, normal and uv together. The second uv
  // set follows as a list with its own count, then the triangles 2, 1, 0 and the bounds.
  f(u16(1), u16(3));
  for (const float x : {0.f, 1.f, 2.f}) f(Vec3(x, 0, 0), Vec3(0, 1, 0), Vec2(x, 1));
  f(u16(1), Vec2(5, 6), u16(3), u16(2), u16(1), u16(0), Vec3(1), Vec3(4));
  // A plain group.
  f(u16(1), u16(9), u16(0), u16(1), u16(65535), u16(3), u16(6), u16(0), u16(4), Vec3(2), Vec3(6));
  // An instance in a plain group carries two more vectors after its rotation, the light map's
  // scale and offset and the material data. Those of the other two kinds end with the rotation.
  f(u16(1), u16(1), u16(0), Vec3(1, 2, 3), Vec3(2), turn, Vec4(1, 2, 3, 4), Vec4(5, 6, 7, 8));
  f(true, false, false, 1, Vec3(9));
  // One with two tones.
  f(u16(1), u16(8), u16(0), u16(1), u16(3), u16(6), u16(5), u16(4), Vec3(2), Vec3(6));
  f(u16(1), u16(1), u16(0), Vec3(4, 5, 6), Vec3(3), turn);
  // The rows of the two tones are a list of their own after the instances, and the light info
  // closes the group.
  f(u16(1), Vec4(1), Vec4(0.5f), Vec3(0, 0, 1), 0.25, 0.75, false, true, false, 1, Vec3(7));
  // A mesh alone.
  f(u16(1), u16(0), u16(0), u16(1), Vec3(7, 8, 9), Vec3(4), turn);
  return f.bytes();
}

// For a map of 2 by 2 units.
Bytes wholeFile() {
  // Writes its arguments one after another by their types, so each block below reads as the list
  // of its fields.
  const auto of = [](const auto&... fields) { return HandMade()(fields...).bytes(); };
  const auto lamp = [&](uint32_t color) { return of(color, 1.5, 256, 1, 1, 1); };
  struct Block {
    const char* name;
    int32_t version;
    Bytes body;
  };
  // The key is the slot, which has to match the Identity that the reader gives the type. Slots
  // left out here are written as absent.
  const std::map<int32_t, Block> blocks{
      {1, {"DLight", 1, of(lamp(0xFF010203), Vec3(50, 30, 0))}},
      {3, {"DLight_Scene", 1, of(lamp(0xFF040506), Vec3(60, 0, 0))}},
      {5, {"CameraData", 2, camera()}},
      {6, {"EntityList", 3, entities()}},
      {8, {"RenderSetting", 1, of(7, 0xFFFF0000u, 0.5, 1, 2, 0xFF00FF00u, 0xFF0000FFu, true, 0xFFu, 0.25, 5.0, 50.0)}},
      {9, {"Heights", 1, of(1, 1, int16_t(150))}},
      {10, {"Block", 2, of(u8(0), u8(255), u8(254), u8(0))}},
      {11, {"TerrainType", 2, of(2, 2, 0, 0, 0x0300001A, 0, u16(4))}},
      {13, {"FarEntityList", 3, of(0, 0)}},
      {14, {"Quaddtree", 2, of(0, false, 0, Vec3(), Vec3(8), 1, 1, true, 1, u16(0), Vec3(1), Vec3(4), 0)}},
      {19, {"Plant", 4, plants()}},
      {21, {"PointLightSet", 1, of(1, lamp(0xFF070809), 6.0, Vec3(1, 2, 3))}},
      {22, {"LightMap", 2, of(2, 41, "a", 42, "b", 1)}},
      {23, {"EventTrigger", 1, triggers()}},
      {24, {"SkyBox", 2, of(43, "dusk", 2)}},
      {25, {"InteractiveData", 1, of(1, 5, Vec3(1), Vec4(0, 1, 0, 0), Vec3(2), Vec3(3), Vec4(1, 0, 0, 0), 6)}},
      {26, {"EntityStaticInfo", 5, of(1, true, true, 0, u16(2), 1, true, Vec3(1), Vec3(2), 0)}},
      {28, {"DynamicBlock", 1, of(2, 7, 1, 2, 3, 8, 0)}},
      {29, {"ShadowSetting", 1, of(Vec4(1, -2, 3, 5))}},
      {30, {"PostEffect", 1, of(1, 3, 7, 1, "depth", 0.5)}},
      {31, {"SceneLight", 2, of(true, 0xFFFF0000u, 6.0, 2.0, Vec3(0, 3, 0), false)}},
      {34, {"SceneMergeData", 3, merges()}}};
  HandMade f;
  // Magic number, name and version, then the number of slots: 35, as many as SceneDBType3D::s_Inst
  // has.
  f(1001, "SceneConfig", 2, 35, 0);
  for (int32_t slot = 0; slot < 35; ++slot) {
    const auto found = blocks.find(slot);
    // An absent block is nothing but this false. One that is there goes on with its slot, name,
    // version, length and body.
    f(found != blocks.end());
    if (found == blocks.end()) continue;
    const auto& [name, version, body] = found->second;
    f(slot, name, version, int32_t(body.size()), body);
  }
  return f.bytes();
}

class StoredScene : public testing::Test {
 protected:
  // The load is checked here and not in a constructor, because ASSERT_FALSE returns from its
  // function. When it fails in SetUp(), the test body is not run.
  void SetUp() override {
    ResType::Init();
    KerrowStream in(wholeFile());
    ASSERT_FALSE(file.Initialize(in));
  }
  // The sizes must fit the hand-written blocks: 2 by 2 units of one cell each make the four cells
  // that the ground blocks hold.
  SceneCfg3D file{{.iSize_W = 2, .iSize_H = 2, .iBlockSize_X = 1, .iBlockSize_Y = 1, .fDefaultLevelHeight = 2}};
};

// Both arguments come in their own parentheses. These keep the commas within one macro argument
// and then serve as the call's parentheses for make_tuple.
#define EXPECT_FIELDS(fields, values) EXPECT_EQ(std::make_tuple fields, std::make_tuple values)

TEST_F(StoredScene, Entities) {
  const ObjectBaseInfo& oak = *file.m_entityList->GetListEntity().at(0);
  EXPECT_FIELDS((oak.m_vPos, oak.m_vScale, oak.m_vRotate), (Vec3(1, 2, 3), Vec3(4, 5, 6), Vec3(7, 8, 9)));
  EXPECT_FIELDS((oak.m_uShaderID, oak.m_uResID, oak.m_strName, oak.m_eObjectType, oak.m_nDelayMax),
                (200, 2000, "old oak", eObjectType::eSceneObject3D, 14));
  const LightMapInfoCollection& lit = *file.m_entityList->GetLightMapData(0);
  const LightMapInfo& crown = lit.m_lightMapInfo.at(1);
  EXPECT_FIELDS((lit.m_lightInfo.m_use, lit.m_lightInfo.m_position), (true, Vec3(1, 2, 4)));
  // 5 and "crown" belong to the second node, whose parent is node 0, the one named "root".
  EXPECT_FIELDS((crown.m_lightmapIndex, crown.m_parentIndex, crown.m_nodeName, crown.m_sceneLightCheck),
                (5, 0, "crown", true));
  const SceneEntityStaticInfo& info = file.m_staticInfoData->m_entityInfo.at(0);
  EXPECT_FIELDS((info.m_mergedIndex, info.m_mergedGroup, info.m_qualityLevel, info.m_visibleBoundsExtends),
                (0, 2, 1, Vec3(2)));
  const QuadTreeNode& leaf = file.m_quadTreeData->m_root.m_childs.at(0);
  // The stored size is 4, so the extents are 2. The index count is a size_t, hence 1u.
  EXPECT_FIELDS((leaf.m_minNode, leaf.m_indecies.size(), leaf.m_extends), (true, 1u, Vec3(2)));
}

TEST_F(StoredScene, Ground) {
  // Cells are stored row by row: (1, 0) is the second byte, 255, and (0, 1) the third, 254. Only
  // the first of these blocks.
  EXPECT_FIELDS((file.m_terrainBlockData->GetTerrainBlock(1, 0), file.m_terrainBlockData->GetTerrainBlock(0, 1)),
                (true, false));
  const TerrainTypeData& types = *file.m_terrainTypeData;
  // Cell (0, 1) is the third number, 0x0300001A: its top byte is area 3, and the type comes from
  // the low bits. The area count of 4 is stored by itself after the cells.
  EXPECT_FIELDS((types.GetTerrainType(0, 1), types.GetTerrainAreaIndex(0, 1), types.GetTerrainAreaCount()),
                (eTerrainType::eTT_Leaf, 3, 4));
  // Id 7 has one run, from 2 to 3. Id 8 has none but still takes its place as the second package.
  EXPECT_FIELDS(
      (file.m_dynamicBlockData->m_blockPackage.at(0).m_runs.at(0).m_right, file.m_dynamicBlockData->GetIndex(8)),
      (3, 1));
  PlantData& grass = file.m_plantData->m_dInnerData;
  const TerrainDataVx& land = grass.m_dTerrainDataVx;
  const DetailPrototypeVx& kind = grass.VDetails().at(0);
  EXPECT_FIELDS((grass.m_distance, grass.m_bFixedGrass, grass.m_vLightMapTiling, grass.m_landLevel.at(0)),
                (30, true, Vec2(2, 3), 1.5f));
  EXPECT_FIELDS((land.detailWidth, land.detailHeight, land.wavingGrassAmount, land.wavingGrassSpeed),
                (2, 3, 0.5f, 0.25f));
  // The widths 1 and 2 come before the heights 3 and 4, each as smallest and largest. The dry
  // colour is the second of the two colours.
  EXPECT_FIELDS((kind.m_maxWidth, kind.m_minHeight, kind.m_noiseSpread, kind.m_cDryColor.r), (2.f, 3.f, 0.5f, 1.f));
  // The blades are stored column by column: (1, 0) is at 1 * 3 + 0 = 3 among 1 to 6, which is 4.
  // Read row by row it would be 2.
  EXPECT_EQ(grass.m_vDetailMap.at(0).GetGrassNum(1, 0), 4);
}

TEST_F(StoredScene, LightAndLook) {
  EXPECT_FIELDS((file.m_directionLight->m_Color, file.m_directionLightScene->m_vRot), (0xFF010203u, Vec3(60, 0, 0)));
  const PointLightData& lamp = file.m_pointLightDataSet->m_vLights.at(0);
  EXPECT_FIELDS((lamp.m_fIntensity, lamp.m_uCullMask, lamp.m_fRance, lamp.m_vPos), (1.5f, 256, 6.f, Vec3(1, 2, 3)));
  EXPECT_FIELDS((file.m_lightMapData->m_vTexIndecies.at(1), file.m_lightMapData->m_mode), (42, 1));
  const SceneLight& carried = *file.m_sceneLightData;
  EXPECT_FIELDS((carried.m_color.r, carried.m_color.b, carried.m_range, carried.m_intensity), (1.f, 0.f, 6.f, 2.f));
  // The stored w is 5, but it isn't kept: it comes out as 2.
  EXPECT_EQ(file.m_sceneShadowData->m_shadowDirection, Vec4(1, -2, 3, 2));

  const CamBlendSkyBoxData& eye = *file.m_cameraBlendSkyboxData;
  EXPECT_FIELDS((eye.m_fFov, eye.m_fNear, eye.m_fFar, eye.m_colBGColor, eye.m_fOrthoSize, eye.m_angle, eye.m_pos),
                (40.f, 0.5f, 90.f, 0xFF102030u, 7.f, Vec3(50, 30, 0), Vec3(8, 9, 10)));
  const RenderSettingData& air = *file.m_renderData;
  // Colours are stored with alpha in the top byte, then red, green and blue. So 0xFFFF0000 is red,
  // and the fog's 0xFF is blue with an alpha of 0.
  EXPECT_FIELDS((air.m_SkyColor.r, air.m_EqColor.g, air.m_GRoundColor.b, air.m_FogColor.a), (1.f, 1.f, 1.f, 0.f));
  EXPECT_FIELDS((air.m_AmbientMode, air.m_fogMode, air.m_fFogBegin, air.m_fFogEnd), (1, 2, 5.f, 50.f));
  EXPECT_FIELDS((file.m_skyboxData->m_matID, file.m_skyboxData->m_mat, file.m_skyboxData->m_clearFlag),
                (43, "dusk", 2));
  const PostEffectPackage& post = file.m_postEffectData->m_list.at(0);
  EXPECT_FIELDS((post.m_worldType, post.m_effectType, post.m_data.at(0).m_value), (3, 7, 0.5f));
  std::string told;
  // Stands in for the real receiver and writes down every call, so that the order shows as well.
  PostEffectProxy::s_setPostEffect = [&](int32_t world, int32_t effect, const std::string& name, float value) {
    told += toText(world) + " " + toText(effect) + " " + name + " " + toText(value) + ";";
  };
  // A name may come twice, and both values are told in their order. The package without data
  // causes no call at all.
  file.m_postEffectData->m_list = {{3, 7, {{"depth", 0.5f}, {"depth", 1}}}, {0, 1, {}}, {0, 1, {{"power", 2}}}};
  file.m_postEffectData->ApplyPostEffectSetting();
  // The hook is static and refers to the local `told`, so it must be gone before this test
  // returns.
  PostEffectProxy::s_setPostEffect = {};
  EXPECT_EQ(told, "3 7 depth 0.5;3 7 depth 1;0 1 power 2;");
}

TEST_F(StoredScene, TriggersAndThingsToTap) {
  const EventTriggerArea& area = file.m_eventTriggerData->m_areas.at(0);
  // The area spans 0 to 2 in x and 1 to 3 in z. With the axes mixed up, the two answers would be
  // the other way round.
  EXPECT_FIELDS((area.CrashWith(0.5f, 2.5f), area.CrashWith(2.5f, 0.5f)), (true, false));
  const EventTriggerEvent& door = area.m_objects.at(0).m_event.value();
  EXPECT_FIELDS((door.m_in_event, door.m_out_tree, door.m_in_event2, door.m_out_event2), (3, 4, 7, 8));
  EXPECT_FIELDS((area.m_objects.at(1).m_farModelIndex, area.m_objects.at(1).m_visibleState), (9, 1));
  const InteractiveItem& seat = *file.m_interactiveData->m_items.at(0);
  EXPECT_FIELDS((seat.m_animationID, seat.m_charRotation.y, seat.m_colliderScale, seat.m_pickResult->_PickWeight),
                (5, 1.f, Vec3(3), 6));
}

TEST_F(StoredScene, MergedMeshes) {
  const MergeDataManager& all = *file.m_sceneMergeData->m_manager;
  const StaticMeshData& mesh = all.m_meshes.at(0);
  // The triangle corners keep their stored order, 2 first, and the extents are half the stored
  // size of 4.
  EXPECT_FIELDS((mesh.m_uv.at(2), mesh.m_uv2.at(0), mesh.m_triangles.at(0), mesh.m_bounds.extents),
                (Vec2(2, 1), Vec2(5, 6), 2, Vec3(2)));
  const MergeGroup& plain = all.m_group.at(0);
  const MergeDynamicMesh::Instance& copy = plain.m_meshes.at(0).m_instances.at(0);
  EXPECT_FIELDS((plain.m_shaderIndex, plain.m_trianglesCount, plain.m_normalsCount, plain.m_lightInfo.m_position),
                (1, 6, 0, Vec3(9)));
  EXPECT_FIELDS((copy.m_scale, copy.m_rotation.w, copy.m_lightmapScaleOffset, copy.m_materialData),
                (Vec3(2), 0.8f, Vec4(1, 2, 3, 4), Vec4(5, 6, 7, 8)));
  const FlashMergeGroup& toned = all.m_flashGroup.at(0);
  // The 5 is the normals' count, which is 0 in the plain group. 0.75 is the second of the two
  // intensities in the row.
  EXPECT_FIELDS((toned.m_normalsCount, toned.m_rows.at(0).m_rotX, toned.m_rows.at(0).m_ambientColorIntensity),
                (5, Vec3(0, 0, 1), 0.75f));
  EXPECT_FIELDS((all.m_static.at(0).m_shaderIndex, all.m_static.at(0).m_position), (1, Vec3(7, 8, 9)));
}

}  // namespace
}  // namespace client
