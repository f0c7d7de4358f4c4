// Path3D: finds the ways across one 3D map: straight, over its grid, or along its roads.
//
//   Path3D finder(file, {.logicCheck = veto, .inFog = isLocked});
//   if (finder.FindAStarPath(from, to, INT32_MAX, path)) finder.OptimizePath(path);
//
// Places are (x, z). The points of ways have the height 0, and those that come from the grid lie on the lowest corners
// of their cells. It keeps what it needs of the file, and its callbacks may use it again.
#pragma once

#include <optional>

#include "core/containers/BetterList.h"
#include "platform/base/delegate.h"
#include "scene/paths/AStarSearch.h"
#include "scene/paths/BlockView.h"
#include "scene/paths/RoadNetwork.h"

namespace client {

struct BlockPackage;
class DynamicBlock;
class PathPointMap;
class RoadPointData;
class SceneCfg3D;

class Path3D {
 public:
  using Path = BetterList<Vec3>;
  static constexpr size_t ROAD_MAX_COUNT = 256;  // more road points work, but are logged

  struct Rules {
    // The scripts' veto. Without `useLogicCheck` lines don't ask it about cells, and searches only where the file has
    // no dynamic blocks.
    Delegate<bool(float x, float z)> logicCheck;
    bool useLogicCheck = true;
    // Whether a place, in cells, lies in a locked area: searches avoid those, and no shortcut leads through one.
    std::function<bool(Vec2 cell)> inFog;
  };
  Path3D(const SceneCfg3D& file, Rules rules);

  // --- The ground

  const PathGrid& grid() const { return m_grid; }
  bool IsBlock(Cell cell, uint8_t types = PathGrid::kStatic | PathGrid::kDynamic) const;
  bool CanArrive(Vec2 place) const;  // beyond the edges: as on them, and the upper ones are blocked
  // Closes a door, or opens all. An unknown one is logged with the map's number.
  void UseDynamicBlock(int32_t mapID, int32_t id);
  void ClearDynamicBlock() { m_grid.ClearDynamicBlock(); }
  RoadPoints roadPoints() const;

  // --- Straight

  // Whether one gets there, and how far.
  bool LineTest(Vec2 from, Vec2 to, Vec3& last);
  // Only these PathGrid::BlockTypes are in the way.
  bool ConnectedWithBlockLevel(Vec2 from, Vec2 to, uint8_t types);
  Cell lastArrival() const { return m_lastArrival; }  // of the latest line
  // Removes the points that one can do without.
  void OptimizePath(Path& paths);

  // --- Around what is in the way; both append

  // Begins with the start's cell.
  bool FindAStarPath(Vec2 from, Vec2 to, int32_t maxPath, Path& paths);
  // False when no road is near, or the roads don't lead there; what it appends then goes as far as they do.
  bool FindRoadPath(Vec2 from, Vec2 to, Path& paths);
  // Every cell of the way over the grid; none without one.
  std::vector<Cell> FindPathByBlock(Cell from, Cell to);

  // --- For developers: blocked cells in red and closed doors in green, as they are now, on a floor of that height

  void ToggleDrawBlock(float height);
  void ToggleDrawDyBlock(float height);
  void DrawDynamicBlock(int32_t id);  // high above the map
  void DestoryDrawBlock() { m_blockView.reset(); }

 private:
  bool vetoed(Cell cell) const;
  bool inFog(Vec2 cell) const { return m_rules.inFog && m_rules.inFog(cell); }
  const BlockPackage* door(int32_t id) const;
  struct Scratch;
  bool run(AStarSearch search, Scratch& own);

  const Rules m_rules;
  PathGrid m_grid;
  std::shared_ptr<const DynamicBlock> m_doors;
  std::shared_ptr<const RoadPointData> m_roads;
  std::shared_ptr<PathPointMap> m_pointMap;

  enum class Answer : uint8_t { Unasked, Yes, No };
  struct Scratch {
    AStarCache cache;
    std::vector<Answer> answers;  // of the veto, by PathGrid::Index, during one search
    std::vector<Cell> way;
  } m_scratch;
  Cell m_lastArrival{-1, -1};
  std::optional<BlockView> m_blockView, m_doorsView, m_doorView;
};

}  // namespace client
