// Ways across a loaded map, and the roads in its file.
#include <map>

#include "platform/object/find.h"
#include "scene/areas/TerrainAreaEffectManager.h"
#include "scene/blocks/BlockIO.h"
#include "scene/maps/Map3D.h"
#include "scene/paths/RoadBlocks.h"
#include "scene/paths/RoadPath.h"
#include "tests/scene/scene_world.h"

namespace client {
namespace {

using Points = std::vector<Vec3>;

// Neighbours are linked both ways with weight 1. A road added later gets no link to an earlier
// one, so two calls make two separate roads.
void addRoad(SceneCfg3D& file, const std::vector<Vec2>& places) {
  std::vector<PathNode>& points = file.m_roadPointData->m_roadPoint;
  for (const Vec2& place : places) {
    points.push_back({place});
    // The first place has nothing before it to link to. Comparing addresses works because the loop
    // runs over references.
    if (&place == places.data()) continue;
    // Numbers count through the whole list, not just this road, so a second road links to its own
    // points.
    const auto last = int32_t(points.size()) - 1;
    points.back().m_child.push_back({last - 1, 1});
    points[size_t(last - 1)].m_child.push_back({last, 1});
  }
}

// Loads a map with known obstacles and checks the ways found on it by walking them again, leg by
// leg. The member path is shared by a test's searches, so a test that needs an empty one clears it
// first.
class Ways : public SceneWorld {
 protected:
  // A wall at x = 8 with gaps at both ends, and door 7 in the upper one. The road leads through that.
  void load(const std::function<void(SceneCfg3D&)>& change = {}) {
    addMap(1, sample([&](SceneCfg3D& file) {
             TerrainBlockData& grid = *file.m_terrainBlockData;
             // 255 closes a cell. Of the 16 rows only z = 0, 14 and 15 stay open at x = 8.
             for (int z = 1; z < 14; ++z) grid.m_data[grid.Cell(8, z)] = 255;
             // Each pair is a run of cell numbers, first and last included, counted as z * 16 + x.
             // 232 is (8, 14) and 248 is (8, 15), so the door fills the upper gap.
             file.m_dynamicBlockData->m_blockPackage = {{7, {{14 * 16 + 8, 14 * 16 + 8}, {15 * 16 + 8, 15 * 16 + 8}}}};
             addRoad(file, {{4, 6}, {4, 14.5f}, {12, 14.5f}, {12, 6}});
             // The change comes last and can therefore add to all that was set above or replace
             // it.
             if (change) change(file);
           }));
    ASSERT_TRUE(go(1) && arrive());
  }
  // It is free all along, and ends there.
  void expectWalk(Vec2 from, Vec2 to) {
    // Each leg starts where the one before ended, so from moves along and must finish at the goal.
    for (const Vec3& point : path) {
      Vec3 last;
      EXPECT_TRUE(scene.FindLinePath(from.x, from.y, point.x, point.z, last)) << point.x << ", " << point.z;
      from = PlaceOf(point);
    }
    EXPECT_EQ(from, to);
  }
  MapPath path;
};

TEST_F(Ways, LeadRoundWallsAndClosedDoors) {
  load();
  ASSERT_TRUE(scene.FindPath(5.5f, 11.5f, 11.5f, 11.5f, path));
  expectWalk({5.5f, 11.5f}, {11.5f, 11.5f});
  EXPECT_LE(path.Count, 4);
  // From z = 11.5 the upper gap is much nearer than the one at z = 0.
  EXPECT_GE(path[1].z, 14);
  // Even the straight line is 6 long, so a limit of 3 leaves no way.
  EXPECT_EQ(scene.GetLimitedAStarPath(5.5f, 11.5f, 11.5f, 11.5f, 3).Count, 0);

  scene.SetDynamicBlock(7);
  // The file has no door 8; asking for it must not disturb door 7.
  scene.SetDynamicBlock(8);
  EXPECT_FALSE(scene.CanArrive(8.5f, 14.5f));
  path = scene.GetPath(5.5f, 11.5f, 11.5f, 11.5f);
  expectWalk({5.5f, 11.5f}, {11.5f, 11.5f});
  EXPECT_LT(path[0].z, 2) << "straight to the first corner";
  Path3D& finder = *Map3D::CurrentPaths();
  // Row 15 has no wall, only the door. It is therefore open when static blocks alone count, and
  // closed at x = 8 when dynamic ones do, with x = 7 as the last cell reached.
  EXPECT_TRUE(finder.ConnectedWithBlockLevel({1, 15}, {15, 15}, PathGrid::kStatic));
  EXPECT_FALSE(finder.ConnectedWithBlockLevel({1, 15}, {15, 15}, PathGrid::kDynamic));
  EXPECT_EQ(finder.lastArrival(), Cell(7, 15));
  // A goal far off the grid must be refused even when no kind of block is asked for.
  EXPECT_FALSE(finder.ConnectedWithBlockLevel({1, 15}, {1e9f, 15}, 0));

  finder.ToggleDrawBlock(0);
  finder.ToggleDrawDyBlock(0);
  EXPECT_TRUE(findActive("block") && findActive("blockDy"));
  scene.ClearDynamicBlock();
  EXPECT_TRUE(scene.CanArrive(8.5f, 14.5f));
  scene.UnloadCurrentScene();
  run();
  // What was drawn goes with the map.
  EXPECT_FALSE(findActive("block"));
}

TEST_F(Ways, TheVetoMayCloseThemSearchAndLeaveTheMap) {
  std::function<void()> meanwhile;
  std::map<std::pair<float, float>, int> asked;
  scene.SetLogicCheck([&](float x, float z) {
    ++asked[{x, z}];
    // exchange empties the function before it is called. The inner search asks about x = 6 as well
    // and would otherwise start itself again and again.
    if (meanwhile && x == 6) std::exchange(meanwhile, {})();
    // Column 10 is refused at every z, which cuts the map in two between the start at 9 and the
    // goal at 12.
    return x != 10;
  });
  load();
  EXPECT_FALSE(scene.FindPath(9.5f, 5.5f, 12.5f, 5.5f, path));
  EXPECT_EQ(path.ToList(), (Points{{9, 0, 5}}));  // as far as one gets

  // A shared pointer is held because the map is unloaded in the middle of a search below, and the
  // finder must outlive it.
  const std::shared_ptr<Path3D> finder = Map3D::CurrentPaths();
  MapPath alone, disturbed;
  EXPECT_EQ(finder->FindPathByBlock({1, 1}, {4, 1}).size(), 4u);
  // Loading and the earlier searches have asked too; only the next search is to be counted.
  asked.clear();
  ASSERT_TRUE(finder->FindAStarPath({1, 8}, {9, 8}, INT32_MAX, alone));
  // The veto is outside code and may be costly, so one search asks about a place once at most.
  for (const auto& [place, times] : asked) EXPECT_EQ(times, 1) << place.first << ", " << place.second;
  meanwhile = [&] {
    finder->FindAStarPath({9, 2}, {0, 15}, INT32_MAX, path);
    scene.UnloadCurrentScene();
  };
  finder->FindAStarPath({1, 8}, {9, 8}, INT32_MAX, disturbed);
  // Neither a second search on the same finder nor the loss of the map may change a search that is
  // under way.
  EXPECT_EQ(disturbed.ToList(), alone.ToList());
}

TEST_F(Ways, KeepOutOfLockedAreasUntilTheMapIsLeft) {
  TerrainAreaEffectManager areas;
  managers.RegSingleton(&areas);
  load([](SceneCfg3D& file) {  // area 2 covers the upper gap, whose cells count as half units
    // The area number sits in the top byte. A cell here spans two units, so the gap cell (8, 14)
    // belongs to (4, 7).
    for (int x = 3; x < 6; ++x)
      for (int z = 7; z < 9; ++z) file.m_terrainTypeData->m_uBlock[file.m_terrainTypeData->Cell(x, z)] = 2u << 24;
  });
  // The upper gap is the shorter way from z = 8.5, so a second point below 8 means the lower one
  // was taken.
  const auto goesUp = [&] { return scene.GetPath(6.5f, 8.5f, 10.5f, 8.5f)[1].z > 8; };
  EXPECT_TRUE(goesUp());
  areas.SetAreaState(2, false, false, false);
  EXPECT_FALSE(goesUp());
  // Without this switch the lock no longer counts for the search.
  scene.DuWuAstartCase = false;
  EXPECT_TRUE(goesUp());
  scene.UnloadCurrentScene();
  // Unloading lifts the lock, so the next map does not start with it.
  EXPECT_FALSE(areas.GetAreaIsLock(2));
  // The manager is a local object, so it must be taken off the list before it goes out of scope.
  managers.UnRegSingleton(&areas);
}

TEST_F(Ways, FollowRoadsFromAndToEverywhere) {
  load([](SceneCfg3D& file) { addRoad(file, {{14.5f, 0.5f}, {15.5f, 0.5f}}); });  // one that meets no other
  ASSERT_TRUE(Map3D::CurrentPaths()->FindRoadPath({4, 3}, {12, 4}, path));
  // The start itself is not in the list, and (12, 6) comes twice, as the last road point and as
  // the place where the road is left. Users of a road path must put up with a repeated point.
  EXPECT_EQ(path.ToList(), (Points{{4, 0, 6}, {4, 0, 14.5f}, {12, 0, 14.5f}, {12, 0, 6}, {12, 0, 6}, {12, 0, 4}}));
  for (int i = 0; i < 400; ++i) {
    // The factors share no divisor with their moduli, so the places spread over the whole range
    // and are the same in every run.
    const Vec2 from(i * 7 % 16 + 0.5f, i * 5 % 13 + 1.5f), to(i * 3 % 15 + 0.5f, i % 11 + 0.5f);
    if (from == to || !scene.CanArrive(from.x, from.y) || !scene.CanArrive(to.x, to.y)) continue;
    path.Clear();
    ASSERT_TRUE(scene.FindRoadPath(from.x, from.y, to.x, to.y, path)) << i;
    EXPECT_EQ(PlaceOf(path[path.Count - 1]), to);
    // Over the wall only through a gap.
    for (Vec2 at = from; const Vec3& point : path) {
      // Only legs that cross the middle of the wall count. Their ends differ in x, so the division
      // below is never by zero.
      if ((at.x < 8.5f) != (point.x < 8.5f)) {
        const float z = at.y + (point.z - at.y) * (8.5f - at.x) / (point.x - at.x);
        // The gaps end at z = 1 and begin at z = 14; half a unit is allowed beyond that.
        EXPECT_TRUE(z <= 1.5f || z >= 13.5f) << i;
      }
      at = PlaceOf(point);
    }
  }
  path.Clear();
  scene.SetDynamicBlock(7);
  // The road runs through the closed door, and the free lower gap is no help to it.
  EXPECT_FALSE(Map3D::CurrentPaths()->FindRoadPath({4, 3}, {12, 14.5f}, path));
}

TEST(Roads, AreJoinedWithoutDoublingBack) {
  using Repair = RoadPath::Repair;
  // The nearest spot, x = -1, lies before the road begins.
  EXPECT_EQ(RoadPath::CalcRepairNode({-1, 3}, {0, 0}, {40, 0}).join, Repair::kAtItsEnd);
  EXPECT_EQ(RoadPath::CalcRepairNode({1.5f, 0}, {0, 0}, {40, 0}).join, Repair::kAtNextPoint);
  // On a long stretch the road is joined 2 units ahead, at 12 instead of 10, so that nobody has to
  // turn back.
  EXPECT_EQ(RoadPath::CalcRepairNode({10, 0}, {0, 0}, {40, 0}).node, Vec2(12, 0));
}

TEST(Roads, SurviveBeingWrittenTwiceAndRefuseDamage) {
  const auto reread = [](SceneCfg3D& file) {
    auto again = std::make_unique<SceneCfg3D>(sampleRow());
    KerrowStream in(bytesOf(file));
    // Initialize answers true on failure, so a refused file comes back as a null pointer.
    return again->Initialize(in) ? nullptr : std::move(again);
  };
  SceneCfg3D file(sampleRow());
  addRoad(file, {{12.349f, 1}, {2, 2}});
  // There is no point 5; the link has to vanish while the file is written and read.
  file.m_roadPointData->m_roadPoint[0].m_child.push_back({5, 1});
  file.m_roadPointData->m_shortCuts = {{{12.9f, {{3, 3}}}}, {{1, 0}}};
  const auto twice = reread(*reread(file));
  const PathNode& first = twice->m_roadPointData->m_roadPoint.at(0);
  // Places keep two decimals and are cut, not rounded. The second round must not take off another
  // hundredth.
  EXPECT_FLOAT_EQ(first.m_position.x, 12.34f);
  ASSERT_EQ(first.m_child.size(), 2u);
  // The short cut from point 1 to point 0 also serves point 0, in reverse and so not ordered. Its
  // length 12.9 is cut to 12. Were it also written as a common link, there would be three
  // children.
  EXPECT_TRUE(first.m_child[1].m_w == 12 && !first.m_child[1].m_ordered && first.m_child[1].m_path->size() == 1);
  // With two points, 2 is one past the end.
  file.m_roadPointData->m_shortCuts.m_pairs[0].m_dest = 2;
  EXPECT_FALSE(reread(file));
}

TEST(Roads, AMapOfCellsNamesTheirPoints) {
  // Each run is a point number with its first cell and the cell after its last one.
  const PathMapNode runs[] = {{3, 0, 4}, {-1, 4, 8}, {1, 8, 10}};
  for (const int32_t version : {1, 2}) {
    FragmentTree tree, read;
    tree.BuildMapData(runs);
    KerrowStream out;
    BlockIO writer = BlockIO::Writer(out);
    tree.Layout(writer, version);
    KerrowStream in(out.PopBuffer());
    BlockIO reader = BlockIO::Reader(in);
    read.Layout(reader, version);
    read.BuildFragmentTree(4);
    // With a width of 4 these are cells 3, 4, 9 and 45. The missing point -1 reads as 255, and a
    // cell beyond the last run gets the value of that run.
    EXPECT_EQ((std::vector<int>{read.Find(3, 0), read.Find(0, 1), read.Find(1, 2), read.Find(9, 9)}),
              (std::vector{3, 255, 1, 1}));
  }

  SceneCfg3D file(sampleRow());
  addRoad(file, {{1, 1}, {1, 8}, {8, 12}, {14, 8}, {14, 1}});
  file.m_pathPointMap = std::make_shared<PathPointMap>();
  // With a width of 16 the left half of row 0 leads to point 0 and its right half to point 4. All
  // other rows have no point, so the start in row 5 fails.
  file.m_pathPointMap->BuildInternalData(std::vector<PathMapNode>{{0, 0, 8}, {4, 8, 16}, {-1, 16, 256}});
  Path3D finder(file, {});
  MapPath path;
  EXPECT_FALSE(finder.FindRoadPath({1, 5}, {14, 0}, path));
  ASSERT_TRUE(finder.FindRoadPath({1, 0}, {14, 0}, path));
  // (1, 1) and (14, 1) are left out, as they lie straight between the ends and the next road
  // points.
  EXPECT_EQ(path.ToList(), (Points{{1, 0, 0}, {1, 0, 8}, {8, 0, 12}, {14, 0, 8}, {14, 0, 0}}));
}

}  // namespace
}  // namespace client
