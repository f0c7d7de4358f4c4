// What authors write about maps, and what the client finds in the packed file.
#include <gtest/gtest.h>
#include <unistd.h>

#include <numeric>

#include "demo/pack/maps/Lightmap.h"
#include "demo/pack/types/Types.h"
#include "engine/Classes.h"
#include "objects/engine/ObjectBaseInfo.h"
#include "platform/app/paths.h"
#include "platform/assets/bundle.h"
#include "platform/io/file.h"
#include "scene/blocks/EntityBlocks.h"
#include "scene/blocks/SceneCfg3D.h"
#include "scene/blocks/SceneMergeBlock.h"
#include "scene/blocks/TerrainBlocks.h"
#include "scene/maps/MAPCSV_STRUCT.h"

namespace client {
namespace {

// Packs maps from a folder of its own with the demo's models and pictures. Each test writes its
// map's members, and the outcome is read as the client reads it or, for light, as bytes.
class PackedMap : public testing::Test {
 protected:
  PackedMap() {
    ResType::Init();
    registerEngineClasses();
    emptyFolder(folder);
    pictures = Bundle::openFolder("demo/content/pictures", "pictures");
  }
  ~PackedMap() override {
    pictures->unload(true);
    EndPackManagers();
    deleteFolder(folder);
  }

  // The members can't be empty, as the text before them ends in a comma. The rows are rebuilt each
  // time and an id is a row's place plus one: the map is 1, horse 2, stonelamp 3, sign 4, palette
  // 5, blades 6. What the map itself yields comes after these.
  void write(const std::string& members) {
    replaceFile(folder + "/map.json", R"({"id": 9, "size": [16, 16], "grounds": ["meadow"], )" + members + "}");
    rows.clear();
    const auto add = [&](const std::string& name, eResType type, const std::string& source) {
      const auto id = int32_t(rows.size() + 1);
      rows.push_back({std::make_shared<ResInfo>(name, "", 1, type, 0, id), source});
    };
    add("field", eResType::eSceneCfg, folder);
    for (const char* name : {"horse", "stonelamp"})
      add(name, eResType::eModel, std::string("demo/content/models/") + name);
    add("sign", eResType::eModel, folder + "/sign");
    add("palette", eResType::eTex, "");
    add("blades", eResType::eTex, "");
    for (const SourceRow& one : FindPackType(eResType::eSceneCfg)->alsoYields(rows[0], content))
      add(one.row->m_OrgName, one.row->m_Type, "");
  }
  // Packs the map and lets the client read it. The size and the block size are given beforehand,
  // and Initialize is expected to return false.
  SceneCfg3D pack(const std::string& members) {
    write(members);
    PackJob job(rows[0], rows, content);
    KerrowStream file(FindPackType(eResType::eSceneCfg)->pack(job));
    file.UncompressFromZip();
    SceneCfg3D map({.iSize_W = 16, .iSize_H = 16, .iBlockSize_X = 0.5f, .iBlockSize_Y = 0.5f});
    EXPECT_FALSE(map.Initialize(file));
    return map;
  }
  // The name must be among the rows, as the one found is used at once.
  int32_t numberOf(const std::string& name) const {
    return std::ranges::find(rows, name, [](const SourceRow& one) { return one.row->m_OrgName; })->row->m_ResID;
  }
  // Bakes the light straight from the source, without packing, so that tests can compare it byte
  // by byte.
  std::vector<uint8_t> light(const std::string& members) {
    write(members);
    PackJob job(rows[0], rows, content);
    const MapSource map(folder);
    return BakeLightmap(map, Scenery(job, map)).pixels;
  }

  const std::string folder = temporaryFolder() + "/packed_map" + std::to_string(getpid());
  const Sources content{{"demo/content"}};
  std::vector<SourceRow> rows;
  Ref<Bundle> pictures;
};

TEST_F(PackedMap, ThingsBlockWhereOneWouldWalkIntoThem) {
  const SceneCfg3D map = pack(R"("entities": [
    {"model": "stonelamp", "at": [3, 3]}, {"model": "stonelamp", "at": [8, 3], "lift": 3},
    {"model": "horse", "at": [3, 8]}, {"model": "horse", "at": [8, 8], "block": 0}])");
  // Blocks are 0.5 wide, so the place (3, 3) is block (6, 6).
  const auto isBlocked = [&](int x, int z) { return map.m_terrainBlockData->GetTerrainBlock(2 * x, 2 * z); };
  EXPECT_TRUE(isBlocked(3, 3));
  EXPECT_FALSE(isBlocked(8, 3)) << "it hangs above";
  EXPECT_TRUE(isBlocked(3, 8)) << "a figure";
  EXPECT_FALSE(isBlocked(8, 8));
}

TEST_F(PackedMap, MergedThingsKeepTheirTextureAndItsScale) {
  replaceFile(folder + "/sign/sign.tree.json", R"({"name": "sign", "components": [
    {"type": "MeshFilter", "fields": {"mesh": "@board"}}, {"type": "MeshRenderer", "fields": {"materials": ["@paint"]}}]})");
  replaceFile(folder + "/sign/board.obj", "v 0 0 0\nv 1 0 0\nv 0 1 0\nvt 0 0\nvt 1 0\nvt 0 1\nf 1/1 2/2 3/3\n");
  replaceFile(folder + "/sign/paint.material.json", R"({"shader": "varnel/3d/normal/opaque/texture",
    "textures": {"_MainTex": "@pictures:palette"}, "vectors": {"_MainTex_ST": [3, 3, 0, 0.5]}})");
  const SceneCfg3D map = pack(R"("entities": [{"model": "sign", "at": [3, 3], "far": true, "merge": "mesh"}])");
  const StaticMeshData& mesh = map.m_sceneMergeData->m_manager->m_meshes.at(0);
  // The far list names the texture instead of the model, so the material's scale has to be worked
  // into the coordinates: (1, 0) times 3 plus (0, 0.5) is (3, 0.5).
  EXPECT_EQ(std::ranges::max(mesh.m_uv, {}, &Vec2::x), Vec2(3, 0.5f));
  EXPECT_EQ(map.m_farEntityList->GetListEntity().at(0)->m_uResID, numberOf("palette"));
}

TEST_F(PackedMap, OnlyWhatIsAlwaysSeenHasAShadow) {
  const std::string horse = R"("entities": [{"name": "horse", "model": "horse", "at": [8, 8]}])",
                    area = R"(, "triggers": [{"at": [8, 8], "size": [4, 4], "entity": "horse", "inside": )";
  const std::vector<uint8_t> bare = light(R"("start": [1, 1])");
  EXPECT_NE(light(horse), bare);
  // A horse that a trigger hides is there until then and keeps its shadow. One that a trigger
  // shows isn't, and a baked shadow would lie there without it, so the light must equal the bare
  // map's.
  EXPECT_NE(light(horse + area + "\"hidden\"}]"), bare);
  EXPECT_EQ(light(horse + area + "\"shown\"}]"), bare);
}

TEST_F(PackedMap, GrassStandsOnTheGroundHoweverCoarseItsPictureIs) {
  replaceFile(folder + "/grass.png", encodePng({2, 2, std::vector<uint8_t>(16, 255)}));
  SceneCfg3D map = pack(R"("grasses": [{"texture": "blades"}])");
  PlantData& plants = map.m_plantData->m_dInnerData;
  EXPECT_EQ(plants.m_dTerrainDataVx.detailWidth, 16) << "a blade is as high as its cell's corner";
  const std::vector<int32_t>& blades = plants.m_vDetailMap.at(0).m_vDetailMap;
  // The four full pixels stand for 8 blades each, and spreading them over 16 by 16 cells must
  // leave the sum at 32.
  EXPECT_EQ(std::accumulate(blades.begin(), blades.end(), 0), 4 * 8);
}

}  // namespace
}  // namespace client
