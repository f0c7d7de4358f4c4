// The ways across a 2D map.
#include "core/config/GlobalConfig.h"
#include "core/math/MathEx.h"
#include "scene/SceneSingleton.h"
#include "scene/flat/Map2D.h"
#include "scene/flat/SceneCfg2D.h"
#include "scene/flat/path/Path2D.h"

namespace client {

// The cast gives null for a map of another kind as well as for none, and a 2D map has no paths
// until its files are there.
std::shared_ptr<Path2D> Map2D::CurrentPaths() {
  const auto* map = dynamic_cast<const Map2D*>(SceneSingleton::Inst()->GetCurMap());
  return map ? map->m_path2d : nullptr;
}

// Where one can stand

bool Map2D::isFree(int32_t cellX, int32_t cellY) const {
  if (!IsLoaded() || file()->m_block->GetTerrainBlock(cellX, cellY)) return false;
  const Cell cell(cellX, cellY);
  // The file's block knows the fixed obstacles, the path grid also the door that is in use.
  // Without paths, or outside their grid, the fixed ones decide alone.
  return !m_path2d || !m_path2d->grid().Contains(cell) || !m_path2d->grid().IsBlock(cell, PathGrid::kDynamic);
}

bool Map2D::CanArriveInt(int32_t cellX, int32_t cellY) {
  if (!IsLoaded()) return false;
  // The veto thinks in units, not cells, so it is asked about the cell's lower corner.
  const Vec3 corner = TransGridToPosition(cellX, cellY);
  return (!m_logicCheck || m_logicCheck(corner.x, corner.y)) && isFree(cellX, cellY);
}

bool Map2D::CanArriveFloat(float x, float y) {
  if (!m_path2d) return false;
  const PathGrid& grid = m_path2d->grid();
  const Cell cell = glm::clamp(grid.CellAt({x, y}), Cell(0), grid.size());
  return (!m_logicCheck || m_logicCheck(x, y)) && isFree(cell.x, cell.y);
}

void Map2D::SetDynamicBlock(int32_t blockId) {
  if (m_path2d) m_path2d->UseDynamicBlock(blockId);
}
void Map2D::ClearDynamicBlock() {
  if (m_path2d) m_path2d->ClearDynamicBlock();
}

// It asks itself, whatever map it is given.
Vec3 Map2D::GetNearGrid(Map&, float x0, float y0, float x1, float y1) {
  const Vec2 start(x0, y0), goal(x1, y1);
  const std::optional<Vec2> free = _LastFreePoint(*this, start, goal);
  // With no free point on the way the answer is the start itself.
  if (!free) return {start, 0};

  // Then between that point and the goal, or eight units around it, for the least detour.
  constexpr float kAround = 8;
  // Steps of dx and dy lead from the goal back towards the free point. With a gap of 3 they run
  // from -5 to 10, which reaches about eight units to both sides of the free point; with a gap of
  // 30 they run from 0 to 29.
  const Vec2 gap = glm::abs(goal - *free), back(free->x < x1 ? -1 : 1, free->y < y1 ? -1 : 1);
  const auto least = [&](int axis) { return gap[axis] < kAround ? gap[axis] - kAround : 0; };
  const auto most = [&](int axis) { return gap[axis] < kAround ? gap[axis] + kAround : gap[axis]; };
  const Vec2 size(GetMapSizeW(), GetMapSizeH());
  Vec2 near = *free;
  float best = 2147483648.f;
  for (float dy = least(1); dy < most(1); ++dy)
    for (float dx = least(0); dx < most(0); ++dx) {
      const Vec2 at = goal + back * Vec2(dx, dy), there = glm::abs(at - start), beyond = glm::abs(at - goal);
      // Distances are summed by axis: from (0, 0) to (10, 0), the place (8, 0) costs 8 + 2 = 10
      // and (10, 2) costs 12 + 2 = 14.
      const float detour = there.y + there.x + beyond.y + beyond.x;
      const bool inside = at.x >= 0 && at.y >= 0 && at.x < size.x && at.y < size.y;
      // The bounds are tested here because CanArriveFloat moves places outside onto the edge. On a
      // tie the first one found stays, and if none passes, the free point does.
      if (!inside || !(detour < best) || !CanArriveFloat(at.x, at.y)) continue;
      best = detour;
      near = at;
    }
  return {near, 0};
}

// Ways

bool Map2D::mayLookFor(Vec2 from, Vec2 to) const {
  const bool same = MathConsts::NumberEqual(from.x, to.x) && MathConsts::NumberEqual(from.y, to.y);
  // m_loaded also tells that m_path2d is there, on which both searches rely. The goal has to lie
  // on the map; the start isn't tested.
  return m_loaded && !same && to.x >= 0 && to.y >= 0 && to.x <= float(GetMapSizeW()) && to.y <= float(GetMapSizeH());
}

bool Map2D::FindPath(float x0, float y0, float x1, float y1, MapPath& path, int32_t) {
  if (!mayLookFor({x0, y0}, {x1, y1})) return false;
  // In this mode the way is a single step straight to the goal, with no search and no look at
  // obstacles.
  if (GlobalConfig::s_OpenFollowerScene) {
    path.Add({x1, y1, 0});
    return true;
  }
  const std::shared_ptr<Path2D> finder = m_path2d;
  if (!CanArriveFloat(x1, y1)) {
    const Vec2 near(GetNearGrid(*this, x0, y0, x1, y1));
    return finder->FindPathToCorner({x0, y0}, finder->grid().CellAt(near), path);
  }
  if (!finder->FindAStarPath({x0, y0}, {x1, y1}, path)) return false;
  path.RemoveAt(0);  // the corner of the start's cell
  // The search ends at the corner of the goal's cell; the exact goal takes its place.
  path[path.Count - 1] = {x1, y1, 0};
  return true;
}

bool Map2D::FindRoadPath(float x0, float y0, float x1, float y1, MapPath& path) {
  if (GlobalConfig::s_OpenFollowerScene) return FindPath(x0, y0, x1, y1, path, 0);
  if (!mayLookFor({x0, y0}, {x1, y1})) return false;
  const std::shared_ptr<Path2D> finder = m_path2d;
  const PathGrid& grid = finder->grid();
  const Vec2 from(x0, y0);
  Vec2 to(x1, y1);
  if (!CanArriveFloat(x1, y1)) to = grid.CornerOf(grid.CellAt(Vec2(GetNearGrid(*this, x0, y0, x1, y1))));
  // Kept apart from path, so that the trimming below can't touch points that the caller already
  // had.
  MapPath way;
  // With s_OptimizePath, corners go from the front for as long as the start sees the next one: of
  // A, B and C, A goes if B is in sight, then B if the goal is.
  const bool found = finder->RoadPath(from, to, way);
  // The first corner is needed only by those who don't see the second. The last one stands for the goal.
  const auto second = [&] { return found && way.Count == 2 ? to : Vec2(way[1]); };
  while (GlobalConfig::s_OptimizePath && way.Count > 1 && finder->Connected(from, second())) way.RemoveAt(0);
  // Corners are handed over even when found is false, so the caller has to look at the result and
  // not at the path's length.
  path.AddRange(way);
  return found;
}

}  // namespace client
