/*
 * Checks that a scene survives being written and read, and that damaged files are refused or cut
 * down to what still makes sense. A sample scene is turned into bytes, these are changed or left
 * as they are, and reads() loads them into a scene made for a given map row. Where the writer
 * can't produce a layout, fileWith() builds a file around one hand-written block. Some damage
 * fails the whole file, while a bad merged mesh is dropped alone and too much grass is limited.
 */
#include <gtest/gtest.h>

#include "platform/base/log.h"
#include "scene/blocks/BlockIO.h"
#include "tests/hand_made.h"
#include "tests/scene/sample_scene.h"

namespace client {
namespace {

class SceneFile : public testing::Test {
 protected:
  SceneFile() {
    ResType::Init();
    setLogEnabled(false);
    fillSample(made, 2000, 1000);
  }
  ~SceneFile() override { setLogEnabled(true); }

  // Initialize() returns true on failure, so the result is turned round here. The file is only
  // bound and not moved from: after reads(bytes, std::move(read)) the member `read` holds what was
  // loaded.
  static bool reads(ByteView bytes, SceneCfg3D&& file = SceneCfg3D(sampleRow())) {
    KerrowStream in = KerrowStream::Over(bytes);
    const bool failed = file.Initialize(in);
    EXPECT_EQ(failed, file.m_loadError);
    return !failed;
  }
  // A file of one block, whose body is written by hand.
  static Bytes fileWith(const DBType& type, int32_t version, const std::function<void(KerrowStream&)>& write) {
    // A type with Identity 14 gives 15 slot flags, of which only the last is true, followed by
    // that block's slot, name, version and body.
    KerrowStream out, body;
    write(body);
    out.WriteInt(1001);
    out.WriteString("SceneConfig");
    for (const int32_t number : {2, type.Identity + 1, 0}) out.WriteInt(number);
    for (int32_t slot = 0; slot <= type.Identity; ++slot) out.WriteBool(slot == type.Identity);
    out.WriteInt(type.Identity);
    out.WriteString(type.Name);
    out.WriteInt(version);
    out.WriteBytes(body);
    return out.PopBuffer();
  }

  SceneCfg3D made{sampleRow()}, read{sampleRow()};
};

TEST_F(SceneFile, WhatIsWrittenIsReadAndWrittenTheSame) {
  const Bytes bytes = bytesOf(made);
  ASSERT_TRUE(reads(bytes, std::move(read)));
  const Bytes again = bytesOf(read);
  // Compares the place of the first difference with the length, so a failure names the byte where
  // the two files part.
  EXPECT_EQ(std::ranges::mismatch(bytes, again).in1 - bytes.begin(), std::ssize(bytes));

  EXPECT_TRUE(read.m_terrainBlockData->GetTerrainBlock(2, 3));
  EXPECT_FALSE(read.m_terrainBlockData->GetTerrainBlock(3, 3));
  const TerrainTypeData& types = *read.m_terrainTypeData;
  EXPECT_EQ(types.GetTerrainType(1, 2), eTerrainType::eTT_Leaf);
  EXPECT_EQ(types.GetTerrainAreaIndex(1, 2), 3);
  EXPECT_EQ(types.GetTerrainExtendInfo(1, 2, 0), 1u);
  EXPECT_EQ(types.GetTerrainExtendInfo(1, 2, 7), 0u);
  // An x below 0 is outside the map and gives area 0, not that of a cell in another row.
  EXPECT_EQ(types.GetTerrainAreaIndex(-15, 3), 0);
  EXPECT_EQ(read.m_dynamicBlockData->GetIndex(7), 0);
  // -1 stands for an id that no package has; 0 is a real index.
  EXPECT_EQ(read.m_dynamicBlockData->GetIndex(8), -1);
  EXPECT_EQ(read.m_sceneMergeData->m_manager->m_flashGroup[0].Size(), 448 * 2 + 32 * (36 + 24 + 6));
}

// Files of other writers have these layouts.
TEST_F(SceneFile, StoredFormsAreAsTheyWere) {
  const Bytes tree = fileWith(SceneDBType3D::s_QuadTree, 2, [](KerrowStream& out) {
    out.WriteInt(3), out.WriteBool(true), out.WriteInt(0);
    out.WriteVector3({1, 2, 3}), out.WriteVector3({4, 6, 8}), out.WriteInt(0);
  });
  ASSERT_TRUE(reads(tree, std::move(read)));
  EXPECT_EQ(SceneDBType3D::s_QuadTree.Identity, 14);
  EXPECT_EQ(SceneDBType3D::s_Inst.Size(), 35);
  // The second vector is the full size, (4, 6, 8), and the node keeps half of it.
  EXPECT_EQ(read.m_quadTreeData->m_root.m_extends, Vec3(2, 3, 4));
  // A block whose slot flag is false leaves its data unread, and the file still loads.
  EXPECT_FALSE(read.m_cameraBlendSkyboxData->IsRead());

  const Bytes light = fileWith(SceneDBType3D::s_DLight, 1, [](KerrowStream& out) {
    out.WriteColor(0xFF102030), out.WriteFloat(2);
    for (const int32_t number : {-1, 1, 1, 1}) out.WriteInt(number);
    out.WriteVector3({50, 30, 0});
  });
  ASSERT_TRUE(reads(light, std::move(read)));
  EXPECT_EQ(read.m_directionLight->m_vRot, Vec3(50, 30, 0));
  // The stored mask of -1 comes out as 0.
  EXPECT_EQ(read.m_directionLight->m_uCullMask, 0);

  ASSERT_TRUE(
      reads(fileWith(SceneDBType3D::s_Plant, 77, [](KerrowStream& out) { out.WriteBool(false); }), std::move(read)));
  // A body that says it holds no plants counts as read, even with a version such as 77.
  EXPECT_TRUE(read.m_plantData->IsRead());
  EXPECT_TRUE(reads(fileWith(SceneDBType3D::s_Heights, 1, [](KerrowStream& out) { out.WriteInt(1); })));
  EXPECT_FALSE(reads(fileWith(SceneDBType3D::s_EntityList, 2, [](KerrowStream& out) { out.WriteDouble(0); })));

  // Two flags, the index 7 as four bytes with the lowest first, then the group as a single byte.
  // Version 5 of this block stores the group in two bytes.
  KerrowStream second(Bytes{1, 1, 7, 0, 0, 0, 1});
  BlockIO io = BlockIO::Reader(second);
  SceneEntityStaticInfo info;
  info.Layout(io, 2);
  EXPECT_EQ(std::pair(info.m_mergedIndex, info.m_mergedGroup), std::pair(7, 1));
}

TEST_F(SceneFile, NoCutIsTakenForWholeAndNoWrongByteDoesHarm) {
  Bytes bytes = bytesOf(made);
  // Every shorter length has to fail, even one that ends exactly between two blocks.
  for (size_t length = 0; length < bytes.size(); length += 7)
    ASSERT_FALSE(reads(ByteView(bytes).first(length))) << length;
  for (size_t at = 0; at < bytes.size(); at += 3) {
    bytes[at] ^= 0xFF;
    // The result is left open, since a flipped byte may be just another valid value. What counts
    // is that reading ends in order and that its result agrees with m_loadError. The second flip
    // restores the byte for the next turn.
    reads(bytes);
    bytes[at] ^= 0xFF;
  }
}

TEST_F(SceneFile, WhatNamesSomethingThatIsNotThereFailsIt) {
  const std::pair<const char*, void (*)(SceneCfg3D&)> faults[] = {
      {"entity", [](SceneCfg3D& f) { f.m_quadTreeData->m_root.m_childs[0].m_indecies = {4}; }},
      {"cell", [](SceneCfg3D& f) { f.m_dynamicBlockData->m_blockPackage[0].m_runs[0].m_right = 256; }}};
  for (const auto& [what, spoil] : faults) {
    SceneCfg3D file(sampleRow());
    fillSample(file, 2000, 1000);
    spoil(file);
    EXPECT_FALSE(reads(bytesOf(file))) << what;
  }

  // The bytes are whole here, but the map row doesn't fit them: the file has to agree with the row
  // it is loaded for.
  MAPCSV_STRUCT smaller = sampleRow(), absurd = sampleRow();
  smaller.iSize_W = 8;
  absurd.iBlockSize_X = 0;
  for (const MAPCSV_STRUCT& row : {smaller, absurd}) EXPECT_FALSE(reads(bytesOf(made), SceneCfg3D(row)));

  EXPECT_FALSE(reads(fileWith(SceneDBType3D::s_QuadTree, 2, [](KerrowStream& out) {
    // 33 zero bytes are a node up to its child count (4 + 1 + 4 + 12 + 12), and the 1 then
    // promises another child. Nesting this deep has to be refused before it uses up the stack.
    for (int depth = 0; depth < 20000; ++depth) out.Write(Bytes(33)), out.WriteInt(1);
  })));
}

TEST_F(SceneFile, ADamagedMergedMeshIsLeftOutAlone) {
  // In turn: a mesh and a texture that don't exist, triangles without vertices, and a single
  // corner where three are needed.
  const std::pair<const char*, void (*)(MergeDataManager&)> faults[] = {
      {"mesh", [](MergeDataManager& m) { m.m_static[0].m_meshIndex = 9; }},
      {"texture", [](MergeDataManager& m) { m.m_static[0].m_textureIndex = 9; }},
      {"vertex",
       [](MergeDataManager& m) { m.m_meshes.emplace_back().m_triangles = {0, 0, 0}, m.m_static[0].m_meshIndex = 1; }},
      {"corner", [](MergeDataManager& m) {
         m.m_meshes.emplace_back(m.m_meshes[0]).m_triangles = {0}, m.m_static[0].m_meshIndex = 1;
       }}};
  for (const auto& [what, spoil] : faults) {
    SceneCfg3D file(sampleRow()), found(sampleRow());
    fillSample(file, 2000, 1000);
    spoil(*file.m_sceneMergeData->m_manager);
    ASSERT_TRUE(reads(bytesOf(file), std::move(found))) << what;
    const MergeDataManager& merges = *found.m_sceneMergeData->m_manager;
    EXPECT_FALSE(merges.Find(eMergeKind::eStaticMesh, 0)) << what;
    EXPECT_TRUE(merges.Find(eMergeKind::eGroup, 0)) << what;
  }
}

TEST_F(SceneFile, AFewBytesCannotAskForAnyAmountOfGrass) {
  addGrass(made, 0, 0);
  // Two layers with half the limit each reach it exactly, which is still allowed.
  made.m_plantData->m_dInnerData.m_vDetailMap.assign(2, {1, 1, {PlantData::kMaxBlades / 2}});
  Bytes bytes = bytesOf(made);
  EXPECT_TRUE(reads(bytes));
  // Finds the first layer by its width, height and count, twelve bytes in all. Byte 11 is the
  // highest of the count.
  const auto layer = std::ranges::search(bytes, HandMade()(1, 1, PlantData::kMaxBlades / 2).bytes());
  ASSERT_FALSE(layer.empty());
  layer[11] = 0x7F;  // 2^31 blades in the first
  ASSERT_TRUE(reads(bytes, std::move(read)));
  const auto& grass = read.m_plantData->m_dInnerData.m_vDetailMap;
  EXPECT_EQ(grass[0].GetGrassNum(0, 0) + grass[1].GetGrassNum(0, 0), PlantData::kMaxBlades);
  // The limit is not used up by the first layer: the second keeps some of its blades.
  EXPECT_GT(grass[1].GetGrassNum(0, 0), 0);
}

TEST(TriggerArea, ItsCornersAreAStripAndItsEdgesCount) {
  EventTriggerArea area{{{{0, 0}, {4, 0}, {0, 4}, {4, 4}}}, 0, 4, 0, 4};
  EXPECT_TRUE(area.CrashWith(4, 2));
  EXPECT_FALSE(area.CrashWith(4.01f, 2));
  // With the last two swapped, the strip's triangles are (0,0) (4,0) (4,4) and (4,0) (4,4) (0,4).
  // They leave out the left side, where (0.5, 2) lies, although it is still within the bounds.
  std::swap(area.m_area[2], area.m_area[3]);
  EXPECT_FALSE(area.CrashWith(0.5f, 2));
}

}  // namespace
}  // namespace client
