/*
 * Answers whether and how one can cross a map, on a grid of its own that doors are closed in.
 * Lines and searches both combine that grid with the scripts' veto and the locked areas, though
 * under different conditions. A search gives cell corners, which OptimizePath can thin out by
 * testing straight lines between them. The callbacks may call back into the object, which is why
 * some results go through locals before they reach the members.
 */
#include "scene/paths/Path3D.h"

#include "core/LDebug.h"
#include "platform/base/number.h"
#include "scene/blocks/SceneCfg3D.h"
#include "scene/blocks/TerrainBlocks.h"
#include "scene/paths/LineTestAlgorithm.h"
#include "scene/paths/RoadBlocks.h"
#include "scene/paths/RoadPath.h"

namespace client {

static PathGrid gridOf(const TerrainBlockData& block) {
  return {{block.m_nW, block.m_nH}, {block.m_blockWidth, block.m_blockHeight}, block.m_data};
}

// The terrain, door and road data must be there, as they are used unchecked; only the point map
// may be missing.
Path3D::Path3D(const SceneCfg3D& file, Rules rules)
    : m_rules(std::move(rules)),
      m_grid(gridOf(*file.m_terrainBlockData)),
      m_doors(file.m_dynamicBlockData),
      m_roads(file.m_roadPointData),
      m_pointMap(file.m_pathPointMap) {
  if (m_pointMap) m_pointMap->m_core.BuildFragmentTree(m_grid.size().x);
  if (roadPoints().size() > ROAD_MAX_COUNT) LDebug::Error("The number of road signs exceeds the maximum limit!");
}

// The ground

RoadPoints Path3D::roadPoints() const { return m_roads->m_roadPoint; }

bool Path3D::vetoed(Cell cell) const {
  const Vec2 corner = m_grid.CornerOf(cell);
  return m_rules.logicCheck && !m_rules.logicCheck(corner.x, corner.y);
}

bool Path3D::IsBlock(Cell cell, uint8_t types) const {
  // The grid comes first, so the scripts aren't asked about cells that are blocked anyway.
  return m_grid.IsBlock(cell, types) || (m_rules.useLogicCheck && vetoed(cell));
}

// The veto is asked about the exact place, whatever useLogicCheck says, and through IsBlock
// perhaps also about the corner of its cell.
bool Path3D::CanArrive(Vec2 place) const {
  if (m_rules.logicCheck && !m_rules.logicCheck(place.x, place.y)) return false;
  // On a grid 100 cells wide, 130 becomes 100, just past the last cell, and -5 becomes 0.
  return !IsBlock(glm::clamp(m_grid.CellAt(place), Cell(0), m_grid.size()));
}

static std::string unknownDoor(int32_t id) { return "找不到id为" + toText(id) + "的动态阻挡"; }

static void shut(const BlockPackage& door, PathGrid& grid) {
  for (const BlockPackage::Run& run : door.m_runs) grid.Block(run.m_left, run.m_right);
}

const BlockPackage* Path3D::door(int32_t id) const {
  const int32_t index = m_doors->GetIndex(id);
  return index < 0 ? nullptr : &m_doors->m_blockPackage[size_t(index)];
}

void Path3D::UseDynamicBlock(int32_t mapID, int32_t id) {
  const BlockPackage* found = door(id);
  found ? shut(*found, m_grid) : LDebug::Error("地图 " + toText(mapID) + " " + unknownDoor(id));
}

// Straight

bool Path3D::LineTest(Vec2 from, Vec2 to, Vec3& last) {
  const bool free = ConnectedWithBlockLevel(from, to, PathGrid::kStatic | PathGrid::kDynamic);
  last = OnTheFloor(m_grid.CornerOf(m_lastArrival));
  return free;
}

bool Path3D::ConnectedWithBlockLevel(Vec2 from, Vec2 to, uint8_t types) {
  Cell last;
  const auto canPass = [&](Cell cell) { return !IsBlock(cell, types); };
  // The walk writes to a local, since the veto may test another line meanwhile and change
  // m_lastArrival.
  const bool free = LineTestAlgorithm::Connected(from, to, m_grid.cellSize().x, canPass, last);
  m_lastArrival = last;
  return free;
}

void Path3D::OptimizePath(Path& paths) {
  if (paths.Count < 3) return;
  const float size = m_grid.cellSize().x;
  // Who stands in the fog already goes straight through it.
  const bool checkDuWu = !inFog(PlaceOf(paths[0]) / size);
  // For a start in the fog this drops the fog test for the whole path, not just for its first
  // stretch.
  const auto canPass = [&](Cell cell) { return !(checkDuWu && inFog(cell)) && !IsBlock(cell); };
  // Neighbouring points stay joined even when the line between them fails, so the path keeps its
  // connection.
  LineTestAlgorithm::OptimizePath(paths, [&](Vec3 from, Vec3 to) {
    return LineTestAlgorithm::Connected(PlaceOf(from), PlaceOf(to), size, canPass, m_lastArrival);
  });
}

// Around what is in the way

bool Path3D::run(AStarSearch search, Scratch& own) {
  // A straight step out of a fog cell costs 11.5 instead of 1. That favours ways round, but still
  // lets a search cross the fog or start in it.
  constexpr float kFogCost = 10.5f;
  if (m_rules.logicCheck && (m_rules.useLogicCheck || !m_doors->m_enable)) {
    // A search can look at a cell from several neighbours; this way the scripts are asked once per
    // cell. The answers are reset each time, as they may differ by the next search.
    own.answers.assign(m_grid.blocks().size(), Answer::Unasked);
    search.allowed = [this, &answers = own.answers](Cell cell) {
      Answer& answer = answers[m_grid.Index(cell)];
      if (answer == Answer::Unasked) answer = vetoed(cell) ? Answer::No : Answer::Yes;
      return answer == Answer::Yes;
    };
  }
  // For searches the fog lies a cell nearer to the origin than for lines.
  if (m_rules.inFog) search.costOfLeaving = [this](Cell cell) { return inFog(cell + 1) ? kFogCost : 0; };
  return search.Run(own.cache, own.way);
}

bool Path3D::FindAStarPath(Vec2 from, Vec2 to, int32_t maxPath, Path& paths) {
  Scratch own = std::exchange(m_scratch, {});  // the veto may search, too
  const bool found =
      run({.grid = m_grid, .from = m_grid.CellAt(from), .to = m_grid.CellAt(to), .maxStep = maxPath}, own);
  // The way is empty after a failure, so nothing is added then.
  for (const Cell& cell : own.way) paths.Add(OnTheFloor(m_grid.CornerOf(cell)));
  // A nested search has worked with buffers of its own; these go back so that the next search can
  // reuse their memory.
  m_scratch = std::move(own);
  return found;
}

bool Path3D::FindRoadPath(Vec2 from, Vec2 to, Path& paths) {
  const RoadPath road{*this, from, to, paths};
  return m_pointMap && m_pointMap->m_enable ? road.ByPointMap(m_pointMap->m_core) : road.ByNearPoints();
}

std::vector<Cell> Path3D::FindPathByBlock(Cell from, Cell to) {
  // Separate buffers leave m_scratch alone, at the price of allocating on each call.
  Scratch own;
  run({.grid = m_grid, .from = from, .to = to, .everyCell = true}, own);
  return own.way;
}

// For developers

void Path3D::ToggleDrawBlock(float height) {
  if (m_blockView) return m_blockView.reset();
  m_blockView.emplace(
      "block", m_grid, [this](Cell cell) { return IsBlock(cell); }, Color{0.933f, 0.074f, 0.074f, 0.5f}, height);
}

void Path3D::ToggleDrawDyBlock(float height) {
  if (m_doorsView) return m_doorsView.reset();
  m_doorsView.emplace(
      "blockDy", m_grid, [this](Cell cell) { return m_grid.IsBlock(cell, PathGrid::kDynamic); },
      Color{0.074f, 0.933f, 0.074f, 1}, height);
}

void Path3D::DrawDynamicBlock(int32_t id) {
  const BlockPackage* found = door(id);
  if (!found) return LDebug::Error(unknownDoor(id));
  // A copy with just this door closed, so that neither the other doors show nor the real grid
  // changes.
  PathGrid alone = m_grid;
  alone.ClearDynamicBlock();
  shut(*found, alone);
  // Replaces the door shown before. The test may refer to the local copy because BlockView doesn't
  // keep it.
  m_doorView.emplace(
      "dynamic block " + toText(id), alone, [&](Cell cell) { return alone.IsBlock(cell, PathGrid::kDynamic); },
      Color{0.933f, 0.074f, 0.074f, 0.25f}, 30);
}

}  // namespace client
