// The 2D scene file as it is stored, and the ways and views that come of it.
#include <gtest/gtest.h>

#include "core/config/GlobalConfig.h"
#include "scene/flat/SceneCuller2D.h"
#include "scene/flat/path/Path2D.h"
#include "tests/hand_made.h"
#include "tests/scene/flat/flat_sample.h"

namespace client {
namespace {

using Places = std::vector<Vec3>;

// Reads a file that has only these blocks, by their slots.
bool readBlocks(SceneCfg2D& file, const std::map<int32_t, Bytes>& blocks, int32_t version = 1) {
  // Writes the header and then 19 slots, each with a flag for whether a block follows. A block
  // carries its slot, a name, its version and the length of its payload. The name is "any"
  // throughout, so the slot decides how the payload is read.
  HandMade out;
  out(1001, "SceneConfig2D", 2, 19, 0);
  for (int32_t slot = 0; slot < 19; ++slot) {
    out(blocks.contains(slot));
    if (blocks.contains(slot)) out(slot, "any", version, int32_t(blocks.at(slot).size()), blocks.at(slot));
  }
  return readInto(file, out.bytes());
}

bool readBlock(SceneCfg2D& file, int32_t slot, const Bytes& payload, int32_t version = 1) {
  return readBlocks(file, {{slot, payload}}, version);
}

// For payloads made of 32-bit numbers; smaller fields are packed into one number by the caller.
Bytes ints(const std::vector<int32_t>& numbers) {
  HandMade out;
  for (const int32_t number : numbers) out(number);
  return out.bytes();
}

class FlatFile : public testing::Test {
 protected:
  // An empty map of 40 by 40 cells. Cell indices in these tests are therefore y * 40 + x.
  SceneCfg2D file{flatRow()};
};

TEST_F(FlatFile, GridsAreBitsWithTheFirstCellLowest) {
  // In 0xFF81 the bits 0 and 7 block the first and the eighth of 15 cells. The second byte is all
  // ones, yet the cells 8 to 14 are expected to be free.
  ASSERT_TRUE(readBlock(file, 1, ints({3, 5, 0xFF81})));
  for (int32_t i = 0; i < 15; ++i) EXPECT_EQ(file.m_block->GetTerrainBlock(i % 3, i / 3), i == 0 || i == 7) << i;
  // Without a check of the range, (3, -1) would become index 3 - 3 = 0, which is the blocked first
  // cell.
  EXPECT_FALSE(file.m_block->GetTerrainBlock(3, -1));

  // One word is given for a map of 1600 cells. Its bits 1 and 31 are set, and the cells from 32
  // on, for which there are no bits, count as not transparent.
  ASSERT_TRUE(readBlock(file, 11, ints({1, INT32_MIN | 2})));
  for (int32_t x = 0; x < 40; ++x) EXPECT_EQ(file.m_transparentLayer->GetTransparency(x, 0), x == 1 || x == 31) << x;

  ASSERT_TRUE(readBlock(file, 6, ints({2, 1, 0x2F, 3})));
  EXPECT_EQ(file.m_terrainType->GetTerrainType(0, 0), eTerrainType::eTT_None);
  EXPECT_EQ(file.m_terrainType->GetTerrainExtendInfoByIndex(0, 1), 1u);
  EXPECT_EQ(file.m_terrainType->GetTerrainTypeByIndex(1), eTerrainType::eTT_Stone);
  EXPECT_EQ(file.m_terrainType->GetTerrainTypeByIndex(-1), eTerrainType::eTT_None);
}

// The fields stand in the order of the format, and the C++ type of each argument settles how it is
// written: 0, 0.0, false and uint8_t(0) can't be exchanged. Of these values the test finds 30
// again as the turn around z and 5 as the longest delay.
Bytes record(int32_t resource, const char* name, int32_t objectType) {
  HandMade out;
  out(1, Vec3(3, 4, 0), Vec3(1), Vec3(0, 0, 30), Vec3(3, 4, 0), Vec3(5, 6, 0));
  out(false, uint8_t(0), true, false, true, resource, name, 0, 0, name);
  return out(0, objectType, 3, 8, 0, true, true, 2, 5, -1, -1, 0).bytes();
}

TEST_F(FlatFile, OneWrittenByHandTellsWhatTheMapShows) {
  const auto of = [](const auto&... fields) { return HandMade()(fields...).bytes(); };
  // A node of the quadtree: its rectangle, the number of its entities, their indices, and a flag
  // for each of four children. A child follows directly after its flag, as this one does within
  // the root in slot 7.
  const Bytes lowRight = of(4, 20.0, 0.0, 20.0, 20.0, 1, uint16_t(1), false, false, false, false);
  ASSERT_TRUE(readBlocks(
      file, {{2, of(2, record(11, "tile", 10), record(12, "mill", 11))},
             {3, of(1, record(13, "hill", 10))},
             {5, of(2, true, 1, false, false, 7, true, 1, true, 0, true)},
             {7, of(0, 0.0, 0.0, 40.0, 40.0, 2, uint16_t(0), uint16_t(1), false, true, lowRight, false, false)},
             {12, of(256, 32.0)},
             {13, of(false, 50.0, Vec3(1, 2, -9), 0.0, 0.0, 0.6, 0.8, 3)},
             {15, of(2, 9, 0, 8, 1, 41, 42)},
             {16, of(true, record(14, "sky", 12), true, 4, false)}}));

  const ObjectBaseInfo& mill = *file.m_entityList->m_list.at(1);
  EXPECT_EQ(std::tuple(mill.m_uResID, mill.m_eObjectType, mill.m_vRotate.z, mill.m_nDelayMax),
            std::tuple(12, eObjectType::eSceneObject2D, 30, 5));
  EXPECT_EQ(file.m_farEntity->m_list.at(0)->m_strName, "hill");
  EXPECT_EQ(file.m_background->GetExtendResources(), std::vector<std::string>{"sky"});
  const auto told = [](const StaticInfo2D& one) { return std::tuple(one.m_visible, one.m_layer, one.m_static); };
  EXPECT_EQ(told(file.m_staticInfo->m_entityInfo.at(0)), std::tuple(true, eSortingLayer::eTerrain, false));
  EXPECT_EQ(told(file.m_staticInfo->m_entityInfo.at(1)), std::tuple(false, eSortingLayer::eDefault, true));
  EXPECT_EQ(told(file.m_background->m_staticInfo), std::tuple(true, eSortingLayer::eTopMost, false));
  EXPECT_EQ(Vec2(file.m_sceneCutData->m_imageSize, file.m_sceneCutData->m_unitPixel), Vec2(256, 32));
  const CameraSetting2D& eye = *file.m_cameraSetting;
  EXPECT_EQ(
      std::tuple(eye.m_orthographic, eye.m_far, eye.m_position.z, eye.m_rotation.z, eye.m_rotation.w, eye.m_flags),
      std::tuple(false, 50, -9, 0.6f, 0.8f, 3));

  // The root lists the entities 0 and 1, and the window lies in it as well as in the child. Only 1
  // is seen, so entities count through the child that lists them, not through the root.
  SceneCuller2D culler(file.m_quadTree->m_root, 2);
  culler.Update({25, 5, 2, 2});
  EXPECT_TRUE(std::ranges::equal(culler.seen(), std::array{1}));
  Path2D finder(file, {});
  // The argument is a place in the list, not the package's own number: 1 picks the package
  // numbered 8. Its run 41 to 42 covers the cells (1, 1) and (2, 1), the end included, so the line
  // at x = 2.5 is cut and the one at 3.5 is free.
  finder.UseDynamicBlock(1);
  EXPECT_TRUE(finder.Connected({3.5f, 0.5f}, {3.5f, 3.5f}) && !finder.Connected({2.5f, 0.5f}, {2.5f, 3.5f}));
}

TEST_F(FlatFile, RoadsAreReadInAnyVersionAndLoseDanglingLinks) {
  // The weight is stored as a float between integers, so its bits are passed on as an integer.
  // Reading cuts 12.9 down to 12.
  const auto weight = std::bit_cast<int32_t>(12.9f);
  ASSERT_TRUE(readBlock(file, 8, ints({2, 1234, -50, 0, 1, 9, 5, 0, 0, 0, 0, 0, 1, weight, 1, 100, 200, 1, 0, 1}), 7));
  const std::vector<PathNode>& points = file.m_roadPoint->m_roadPoint;
  // Positions are stored in hundredths: 1234 and -50 become 12.34 and -0.5. The link to point 9 is
  // dropped, since there are two points, and one link remains.
  EXPECT_EQ(points.at(0).m_position, Vec2(12.34f, -0.5f));
  ASSERT_EQ(points[0].m_child.size(), 1u);
  EXPECT_EQ(points[0].m_child[0].m_w, 12);
  EXPECT_FALSE(points.at(1).m_child.at(0).m_ordered);

  // Runs of 3, 5 and 3 cells for the points 0, 1 and none.
  ASSERT_TRUE(readBlock(file, 14, ints({2, 3, 3 | 5 << 16, 0x0101 << 16, 0xFF00})));
  // The runs are laid end to end from cell 0: cells 0 to 2 belong to point 0, 3 to 7 to point 1,
  // and the next three to none. Cell 30 is behind the last run and gives -1 too.
  const Path2D finder(file, {});
  for (const auto& [x, point] : {std::pair(2.5f, 0), {3.f, 1}, {7.f, 1}, {8.f, -1}, {30.f, -1}})
    EXPECT_EQ(finder.GetNearRoadPoint({x, 0}), point) << x;
}

TEST_F(FlatFile, BlocksOfOtherKindsAndVersionsArePassedOver) {
  EXPECT_TRUE(readBlock(file, 9, ints({1, 2, 3})));
  // Slot 1 is a known kind, but not in version 2. Its length lets the reader step over it, and the
  // grid keeps its width of 40 instead of taking the 8.
  EXPECT_TRUE(readBlock(file, 1, ints({8, 1, 255}), 2));
  EXPECT_EQ(file.m_block->m_nW, 40);
}

TEST(FlatFileDamage, WhatDoesNotFitFailsTheFile) {
  const struct {
    const char* what;
    int32_t slot;
    std::vector<int32_t> payload;
  } cases[] = {{"a grid without its cells", 1, {4000, 4000}},
               {"a grid of a negative size", 1, {-8, 8}},
               {"more types than the map has cells", 6, {41, 40}},
               {"entities that aren't there", 2, {1 << 30}},
               {"a quadtree with an unknown entity", 7, {0, 0, 0, 0, 0, 2, 0, 0}},
               {"a pair without a shortcut", 8, {1, 0, 0, 0, 0, 0, 1, 0, 0}},
               {"a run without a length", 14, {0, 2, 0}},
               {"tiles without a size", 12, {64, 0}}};
  for (const auto& one : cases) {
    // A fresh file for each case, so that an error left by an earlier one can't make the check
    // pass.
    SceneCfg2D file(flatRow());
    EXPECT_FALSE(readBlock(file, one.slot, ints(one.payload))) << one.what;
    EXPECT_TRUE(file.m_loadError) << one.what;
  }
}

TEST_F(FlatFile, AllThatIsWrittenIsReadAgainButNoPartOfIt) {
  // Fills the blocks with values that differ from the defaults, among them the last transparent
  // cell and the last layer, so that a field lost on the way changes the bytes.
  addWall(file);
  ObjectBaseInfo& record = addEntity(file, 5, {3, 3}, eSortingLayer::eTopMost);
  record.m_elayer = eLayerDefine::ePhotoLayer, record.m_eResType = eResType::eUnDefine;  // reading changes others
  file.m_background->m_background = file.m_entityList->m_list[0];
  file.m_transparentLayer->SetTransparency(39, 39, true);
  file.m_dynamicBlock->m_blockPackage = {{7, {{1, 2}}}};
  file.m_roadPoint->m_roadPoint = {{.m_position = {1, 1}}, {.m_position = {2, 2}}};
  file.m_roadPoint->m_shortCuts = {{{3, {{1, 2}}}}, {{0, 1}}};
  const Bytes stored = bytesOf(file);
  SceneCfg2D again(flatRow());
  ASSERT_TRUE(readInto(again, stored));
  const Bytes second = bytesOf(again);
  // Gives the place of the first difference, which a failing test then prints instead of two long
  // byte arrays.
  EXPECT_EQ(size_t(std::ranges::mismatch(stored, second).in1 - stored.begin()), stored.size());
  EXPECT_TRUE(again.m_transparentLayer->GetTransparency(39, 39));
  EXPECT_EQ(again.m_staticInfo->m_entityInfo.at(0).m_layer, eSortingLayer::eTopMost);

  // Steps through lengths below the full one; none of these beginnings may pass for a whole file.
  for (size_t length = 0; length < stored.size(); length += 211) {
    SceneCfg2D cut(flatRow());
    EXPECT_FALSE(readInto(cut, ByteView(stored.data(), length))) << length;
  }
  // Each entity needs its static info. A file whose counts disagree is refused even though every
  // block in it is complete.
  file.m_staticInfo->m_entityInfo.clear();
  EXPECT_FALSE(readInto(again, bytesOf(file)));
}

TEST_F(FlatFile, TheCullerNamesEachEntityOnceAndThoseThatLeft) {
  for (const Vec2& at : {Vec2(1, 1), Vec2(19.5f, 19.5f), Vec2(36, 36)}) addEntity(file, 5, at);
  // The second argument is the number of entities in the map.
  SceneCuller2D culler(file.m_quadTree->m_root, 3);
  const struct {
    Rect window;
    // What is gone belongs to one update alone: entity 1 leaves in the third step and is no longer
    // named in the fourth. The third window starts at 2.5, where the first node ends (40 halved
    // four times), and touching doesn't count; from 2.4 on they overlap.
    std::vector<uint16_t> seen, gone;
  } steps[] = {{{-1, -1, 50, 50}, {0, 1, 2}, {}},
               {{10, 10, 20, 20}, {1}, {0, 2}},
               {{2.5f, 0, 5, 5}, {}, {1}},  // only along the edge of the first one's node
               {{2.4f, 2.4f, 1, 1}, {0}, {}}};
  for (const auto& step : steps) {
    culler.Update(step.window);
    EXPECT_TRUE(std::ranges::equal(culler.seen(), step.seen)) << step.window.x;
    EXPECT_TRUE(std::ranges::equal(culler.gone(), step.gone)) << step.window.x;
  }
}

// Ways

Places wayOf(Path2D& finder, Vec2 from, Vec2 to, decltype(&Path2D::RoadPath) find = &Path2D::FindAStarPath) {
  // Runs one of the finder's searches on an empty path. A search that fails gives no points at
  // all, so an empty result stands for "no way".
  Path2D::Path path;
  return (finder.*find)(from, to, path) ? path.ToList() : Places();
}

TEST_F(FlatFile, OneDoorIsShutAtATimeAlsoForSmoothing) {
  addWall(file);
  // The gap beside the wall but for its last cell, and all of it; a run beyond the map does no harm.
  file.m_dynamicBlock->m_blockPackage = {{7, {{430, 438}}}, {0, {{430, 439}, {5000, 6000}}}};
  // Row 10 holds the cells 400 to 439, so the gap is x = 30 to 39. The first package leaves x = 39
  // open and the second shuts the whole gap.
  Path2D finder(file, {});
  const Places straight{{32, 5, 0}, {32, 15, 0}};
  EXPECT_EQ(wayOf(finder, {32, 5}, {32, 15}), straight);
  EXPECT_EQ(wayOf(finder, {31, 11.9f}, {26, 5.5f}).size(), 3) << "the wall is only free for the corner of his cell";
  EXPECT_EQ(wayOf(finder, {25, 5.5f}, {31.9f, 11.1f}).size(), 2) << "he sees his goal, though not its cell's corner";
  Path2D::Path toCorner, both;
  EXPECT_TRUE(finder.FindPathToCorner({25, 5.5f}, {31, 11}, toCorner) && toCorner.Count == 3);
  // Both searches write to the same path. The second is added behind the first, and smoothing it
  // must not touch the corner at the wall's end that is already there.
  EXPECT_TRUE(finder.FindAStarPath({5, 5}, {5, 15}, both) && finder.FindAStarPath({5, 15}, {20, 15}, both));
  EXPECT_GE(both[1].x, 29) << "the second way leaves the first one's corners";
  // Again a place in the list: 1 is the package numbered 0, and 0 is the one numbered 7. With 7
  // there is no such place, so all doors are open.
  finder.UseDynamicBlock(1);
  EXPECT_EQ(wayOf(finder, {32, 5}, {32, 15}), Places());
  finder.UseDynamicBlock(0);
  EXPECT_TRUE(std::ranges::count(wayOf(finder, {32, 5}, {32, 15}), 39.f, [](Vec3 point) { return point.x; }));
  EXPECT_EQ(finder.lastArrival(), Cell(32, 15)) << "smoothing ends with the line to the goal";
  finder.UseDynamicBlock(7);
  EXPECT_EQ(wayOf(finder, {32, 5}, {32, 15}), straight);
  EXPECT_EQ(wayOf(finder, {-9, 5}, {32, 15}), Places());
}

TEST_F(FlatFile, SearchesAvoidCostlyCells) {
  Path2D finder(file, {});
  EXPECT_EQ(finder.FindPathByBlock({0, 0}, {6, 0}), (std::vector<Cell>{{0, 0}, {6, 0}}));
  // Only cell (3, 0) costs more, by 50. A step through row 1 is cheaper than that, so the straight
  // way is given up although nothing blocks it.
  finder.BuildBlockFactorTexture(std::vector<float>{0, 0, 0, 50});
  EXPECT_TRUE(std::ranges::count(finder.FindPathByBlock({0, 0}, {6, 0}), 1, [](Cell cell) { return cell.y; }));
}

TEST_F(FlatFile, ALongWayTakesTheInnerRoadPointsAndTheirBends) {
  addWall(file);
  file.m_block->SetTerrainBlock(1, 30, true);
  std::vector<PathNode>& points = file.m_roadPoint->m_roadPoint;
  // The roads join 0 with 1 and 2 with 3. From 1 to 2 there is the shortcut alone, stored from 2
  // to 1, so its bends have to come out in reverse: (35, 5) before (35, 15).
  points = {{{2, 5}, {{1, 1}}}, {{28, 5}, {{0, 1}}}, {{28, 15}, {{3, 1}}}, {{2, 15}, {{2, 1}}}};
  file.m_roadPoint->m_shortCuts = {{{3, {{35, 15}, {35, 5}}}}, {{2, 1}}};
  file.m_roadPoint->m_shortCuts.MatchNodes(points);
  // The ends of the runs are exclusive: rows 0 to 9 lead to point 0, rows 10 to 38 to point 3, and
  // row 39 has no point.
  file.m_pathPointMap->BuildInternalData(std::vector<PathMapNode>{{0, 0, 400}, {3, 400, 1560}, {-1, 1560, 1600}});
  Path2D finder(file, {});

  // Without smoothing the raw way shows that the points 0 and 3, nearest to start and goal, are
  // left out.
  GlobalConfig::s_OptimizePath = false;
  EXPECT_EQ(wayOf(finder, {3, 5}, {4, 15}, &Path2D::RoadPath),
            (Places{{28, 5, 0}, {28, 5, 0}, {35, 5, 0}, {35, 15, 0}, {28, 15, 0}, {4, 15, 0}}));
  GlobalConfig::s_OptimizePath = true;
  EXPECT_EQ(wayOf(finder, {3, 5}, {9, 5}, &Path2D::RoadPath), (Places{{3, 5, 0}, {9, 5, 0}}));
  EXPECT_EQ(wayOf(finder, {3, 5}, {1, 30}, &Path2D::RoadPath), Places()) << "the goal is blocked";
  EXPECT_EQ(wayOf(finder, {3, 5}, {1, 39}, &Path2D::RoadPath), Places()) << "no road point serves it";
}

TEST_F(FlatFile, TheWayToARoadKeepsOffTheWallsEnd) {
  addWall(file);
  // The links go one way, from 0 by 1 and 2 to 3. The start in row 12 belongs to point 0 and the
  // goal in row 5 to point 3, so the way has to pass the wall's end near (30, 11).
  file.m_roadPoint->m_roadPoint = {{{28, 14}, {{1, 1}}}, {{30.9f, 10.9f}, {{2, 1}}}, {{32, 5}, {{3, 1}}}, {{2, 5}}};
  file.m_pathPointMap->BuildInternalData(std::vector<PathMapNode>{{3, 0, 400}, {0, 400, 1600}});
  Path2D finder(file, {});
  const Vec2 from(28, 12);  // he sees that point, but not its cell's corner
  // The first point of the way must be in plain sight from the exact start, or the walker would
  // cut through the wall.
  EXPECT_TRUE(finder.Connected(from, Vec2(wayOf(finder, from, {4, 5}, &Path2D::RoadPath).at(0))));
}

}  // namespace
}  // namespace client
