// Path2D: finds the ways across one 2D map, over its grid or along its roads, with the searches of 3D maps.
//
//   Path2D finder(file, veto);
//   if (finder.FindAStarPath(from, to, path)) walk(path);
//
// The points of ways are (x, y, 0), and those that come from the grid lie on the lowest corners of their cells. It
// keeps what it needs of the file, and the veto may use it again.
#pragma once

#include "core/containers/BetterList.h"
#include "platform/base/delegate.h"
#include "scene/paths/AStarSearch.h"
#include "scene/paths/RoadBlocks.h"

namespace client {

class DynamicBlock;
class PathPointData2D;
class SceneCfg2D;

class Path2D {
 public:
  using Path = BetterList<Vec3>;
  static constexpr size_t ROAD_MAX_COUNT = 256;  // more road points work, but are logged

  // The scripts' veto, if any, is asked by straight lines and not by searches.
  Path2D(const SceneCfg2D& file, Delegate<bool(float x, float y)> logicCheck);

  // --- The ground

  const PathGrid& grid() const { return m_grid; }
  // Closes the door at this place of the file's list, if there is one. Only one is closed at a time.
  void UseDynamicBlock(int32_t index);
  void ClearDynamicBlock() { m_grid.ClearDynamicBlock(); }
  // What it costs to step into each cell, row by row, beyond the 1 of a step.
  void BuildBlockFactorTexture(std::span<const float> costs);

  // --- Straight

  // Whether one gets there, when only these PathGrid::BlockTypes are in the way.
  bool Connected(Vec2 from, Vec2 to, uint8_t types = PathGrid::kStatic | PathGrid::kDynamic);
  Cell lastArrival() const { return m_lastArrival; }  // of the latest line

  // --- Around what is in the way. Both append, and smooth the whole list if GlobalConfig::s_OptimizePath says so.

  // Begins with the start's cell, and ends with the goal's, whose corner the caller replaces by the goal.
  bool FindAStarPath(Vec2 from, Vec2 to, Path& paths);
  // For who stays at that corner.
  bool FindPathToCorner(Vec2 from, Cell to, Path& paths);
  // False when an end has no road point or can't be reached; what it appends then goes as far as the roads do.
  bool RoadPath(Vec2 from, Vec2 to, Path& paths);

  // The ends, and every cell that is entered in another direction than the goal; none without a way.
  std::vector<Cell> FindPathByBlock(Cell from, Cell to);
  // The place in the file's list of the road point that serves a place, or -1.
  int32_t GetNearRoadPoint(Vec2 place) const;

 private:
  bool search(Cell from, Cell to, bool everyCell);
  bool find(Vec2 from, Cell cell, Vec2 to, Path& paths);
  void optimize(Path& paths, int32_t begin, Vec2 start, Vec2 goal);

  const Delegate<bool(float x, float y)> m_logicCheck;
  PathGrid m_grid;
  std::vector<float> m_blockFactor;  // by PathGrid::Index; mostly none
  std::shared_ptr<const DynamicBlock> m_doors;
  std::shared_ptr<const PathPointData2D> m_roads;
  FragmentTree m_pointMap;

  AStarCache m_cache;
  std::vector<Cell> m_way;  // of the latest search
  Cell m_lastArrival{-1, -1};
};

}  // namespace client
