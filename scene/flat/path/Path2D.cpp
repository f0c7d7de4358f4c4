/*
 * Turns a 2D map's block data into a PathGrid and answers questions over it: whether a straight
 * line is free, which way leads around what blocks, and which way follows the roads. A search
 * leaves its cells in m_way, and its caller turns them into points or cells before the next search
 * overwrites them. Point paths are then smoothed through Connected, which also overwrites
 * m_lastArrival, so that must be read right after one's own line test.
 */
#include "scene/flat/path/Path2D.h"

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "scene/flat/SceneCfg2D.h"
#include "scene/paths/LineTestAlgorithm.h"

namespace client {

static PathGrid gridOf(const TerrainBlock2D& block) {
  std::vector<uint8_t> cells(block.Cells());
  for (int32_t y = 0; y < block.m_nH; ++y)
    for (int32_t x = 0; x < block.m_nW; ++x)
      if (block.GetTerrainBlock(x, y)) cells[block.Cell(x, y)] = PathGrid::kWall;
  return {{block.m_nW, block.m_nH}, {block.m_blockWidth, block.m_blockHeight}, cells};
}

Path2D::Path2D(const SceneCfg2D& file, Delegate<bool(float x, float y)> logicCheck)
    : m_logicCheck(std::move(logicCheck)),
      m_grid(gridOf(*file.m_block)),
      m_doors(file.m_dynamicBlock),
      m_roads(file.m_roadPoint),
      m_pointMap(file.m_pathPointMap->m_core) {
  // Builds the finder's own copy of the tree, for rows as wide as the grid; the file's tree stays
  // as it was.
  m_pointMap.BuildFragmentTree(m_grid.size().x);
  if (m_roads->m_roadPoint.size() > ROAD_MAX_COUNT)
    LDebug::Error("The number of road signs exceeds the maximum limit!");
}

// The ground

void Path2D::UseDynamicBlock(int32_t index) {
  // Opening comes first, so an index outside the list, such as -1, which becomes a huge size_t,
  // leaves no door closed.
  ClearDynamicBlock();
  if (size_t(index) >= m_doors->m_blockPackage.size()) return;
  for (const BlockPackage::Run& run : m_doors->m_blockPackage[size_t(index)].m_runs)
    m_grid.Block(run.m_left, run.m_right);
}

void Path2D::BuildBlockFactorTexture(std::span<const float> costs) {
  const Cell size = m_grid.size();
  // Cells beyond the end of costs keep this 0. In a grid 10 wide, costs[23] goes to cell (3, 2).
  m_blockFactor.assign(m_grid.blocks().size(), 0);
  // Below 0 a cost could make a cell its own ancestor.
  for (int32_t i = 0; i < size.x * size.y && size_t(i) < costs.size(); ++i)
    m_blockFactor[m_grid.Index({i % size.x, i / size.x})] = std::max(0.f, costs[size_t(i)]);
}

// Straight

bool Path2D::Connected(Vec2 from, Vec2 to, uint8_t types) {
  // The line is walked in cells but the veto expects map units, so it is asked about the cell's
  // lowest corner.
  const auto canPass = [&](Cell cell) {
    const Vec2 corner = m_grid.CornerOf(cell);
    return (!m_logicCheck || m_logicCheck(corner.x, corner.y)) && !m_grid.IsBlock(cell, types);
  };
  // In cells, which needn't be square.
  Cell last;
  const bool free = LineTestAlgorithm::Connected(from / m_grid.cellSize(), to / m_grid.cellSize(), 1, canPass, last);
  m_lastArrival = last;
  return free;
}

// Who walks them begins and ends at these places, and not at the corners of their cells.
void Path2D::optimize(Path& paths, int32_t begin, Vec2 start, Vec2 goal) {
  if (!GlobalConfig::s_OptimizePath) return;
  // Copies, because smoothing changes the list while the test below still compares against them.
  const Vec3 first = paths[begin], last = paths[paths.Count - 1];
  LineTestAlgorithm::OptimizePath(
      paths, [&](Vec3 a, Vec3 b) { return Connected(a == first ? start : Vec2(a), b == last ? goal : Vec2(b)); });
}

// Over the grid

bool Path2D::search(Cell from, Cell to, bool everyCell) {
  const AStarSearch search{
      .grid = m_grid, .from = from, .to = to, .everyCell = everyCell, .tieLast = true, .costOfEntering = m_blockFactor};
  return search.Run(m_cache, m_way);
}

bool Path2D::find(Vec2 from, Cell cell, Vec2 to, Path& paths) {
  if (!search(m_grid.CellAt(from), cell, false)) return false;
  // The list may already hold points, so the start is the first one added here and not paths[0].
  const int32_t begin = paths.Count;
  for (const Cell& corner : m_way) paths.Add({m_grid.CornerOf(corner), 0});
  optimize(paths, begin, from, to);
  return true;
}
bool Path2D::FindAStarPath(Vec2 from, Vec2 to, Path& paths) { return find(from, m_grid.CellAt(to), to, paths); }
bool Path2D::FindPathToCorner(Vec2 from, Cell to, Path& paths) { return find(from, to, m_grid.CornerOf(to), paths); }

std::vector<Cell> Path2D::FindPathByBlock(Cell from, Cell to) {
  if (!search(from, to, true)) return {};
  // Compares each step with the last one. For (0,0) (1,0) (2,0) (2,1) (2,2) the last step is
  // (0,1), so only (2,1) is dropped.
  const auto stepTo = [this](size_t i) { return m_way[i] - m_way[i - 1]; };
  std::vector<Cell> kept{from};
  for (size_t i = 1, last = m_way.size() - 1; i <= last; ++i)
    if (i == last || stepTo(i) != stepTo(last)) kept.push_back(m_way[i]);
  return kept;
}

// Along the roads

int32_t Path2D::GetNearRoadPoint(Vec2 place) const {
  const Cell cell = m_grid.CellAt(place);
  const int32_t point = m_pointMap.Find(cell.x, cell.y);
  // A number beyond the road list counts as none, so any result from 0 up can index the list.
  return point == FragmentTree::s_max || size_t(point) >= m_roads->m_roadPoint.size() ? -1 : point;
}

bool Path2D::RoadPath(Vec2 from, Vec2 to, Path& paths) {
  const int32_t first = GetNearRoadPoint(from), last = GetNearRoadPoint(to);
  if (first < 0 || last < 0) return false;
  const std::vector<int32_t> chain = DAGSearch::Solve(first, last, m_roads->m_roadPoint);
  // The road is used without its two end points, and a chain of four leaves two. Shorter or empty
  // chains go straight over the grid.
  if (chain.size() < 4) return FindAStarPath(from, to, paths);

  // The nearest points may lie in the wrong direction, so it takes the next ones.
  const std::vector<Vec2> road = RoadAlong(std::span(chain).subspan(1, chain.size() - 2), m_roads->m_roadPoint);
  Path in, out;
  if (!FindPathToCorner(from, m_grid.CellAt(road.front()), in)) return false;  // that corner stays on the way
  const bool whole = FindAStarPath(road.back(), to, out);
  // Drops the corner of the start's cell, and below the corner of the cell where the road ends,
  // which the road's last place already stands for.
  in.RemoveAt(0);
  if (whole) out.RemoveAt(0);
  paths.AddRange(in);
  for (const Vec2& place : road) paths.Add({place, 0});
  paths.AddRange(out);
  // An unfinished way ends on the road, so its last line is tested to there and not to the goal.
  optimize(paths, 0, Vec2(paths[0]), whole ? to : Vec2(paths[paths.Count - 1]));
  return whole;
}

}  // namespace client
