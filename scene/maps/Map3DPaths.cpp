// The ways across a 3D map.
#include "core/config/GlobalConfig.h"
#include "core/math/MathEx.h"
#include "scene/SceneSingleton.h"
#include "scene/maps/Map3D.h"
#include "scene/paths/Path3D.h"

namespace client {

// The scene file must be there already, since it is dereferenced. A new object replaces the last
// one, which lives on for those who still hold it from paths().
void Map3D::makePaths() {
  const SceneSingleton* scene = SceneSingleton::Inst();
  const auto inFog = [scene](Vec2 cell) { return scene->CheckIsDuWu(cell.x, cell.y); };
  m_AStart = std::make_shared<Path3D>(*file(), Path3D::Rules{m_logicCheck, scene->useLogicCheck, inFog});
}

std::shared_ptr<Path3D> Map3D::CurrentPaths() {
  // The cast gives null both without a current map and for one of another kind, so either case
  // ends in an empty pointer.
  const auto* map = dynamic_cast<const Map3D*>(SceneSingleton::Inst()->GetCurMap());
  return map ? map->paths() : nullptr;
}

// Where one can stand

bool Map3D::CanArriveInt(int32_t cellX, int32_t cellZ) { return m_AStart && !paths()->IsBlock({cellX, cellZ}); }
// paths() hands out a copy that keeps the object alive during the call, in which a script may
// unload the map. IsLoaded comes last so that such an unloading turns the answer to false.
bool Map3D::CanArriveFloat(float x, float z) { return m_AStart && paths()->CanArrive({x, z}) && IsLoaded(); }

void Map3D::SetDynamicBlock(int32_t blockId) {
  if (m_AStart) m_AStart->UseDynamicBlock(GetMapID(), blockId);
}
void Map3D::ClearDynamicBlock() {
  if (m_AStart) m_AStart->ClearDynamicBlock();
}

RoadPoints Map3D::GetMapRoadPoint() const { return m_AStart ? m_AStart->roadPoints() : RoadPoints(); }

// Ways

// Without the corners that nobody needs who goes from corner to corner, beginning at the start.
void Map3D::addWay(Vec2 start, MapPath way, MapPath& path) const {
  // With the start as first corner the optimizer can judge the way's first points too. It is taken
  // out again, and the rest goes behind whatever path already holds.
  way.Insert(0, {start.x, 0, start.y});
  if (m_AStart && GlobalConfig::s_OptimizePath) paths()->OptimizePath(way);
  way.RemoveAt(0);
  path.AddRange(way);
}

static bool samePlace(float x0, float z0, float x1, float z1) {
  return MathConsts::NumberEqual(x0, x1) && MathConsts::NumberEqual(z0, z1);
}

// From (2, 2) to a blocked (9, 9) with (8, 8) as the nearest place, this gives (8, 8) and exact =
// false. If the nearest place is (2, 2) itself it gives none, and the callers return true with
// path untouched.
std::optional<Map3D::Goal> Map3D::goalNear(float x0, float z0, float x1, float z1) {
  if (CanArriveFloat(x1, z1)) return Goal{{x1, 0, z1}, true};
  const Vec3 near = GetNearGrid(*this, x0, z0, x1, z1);
  return samePlace(x0, z0, near.x, near.z) ? std::nullopt : std::optional(Goal{near, false});
}

bool Map3D::FindLinePath(float x0, float z0, float x1, float z1, Vec3& lastPoint) {
  if (!IsLoaded()) {
    lastPoint = {x0, lastPoint.y, z0};
    return false;
  }
  if (x1 > float(GetMapSizeW()) || z1 > float(GetMapSizeH())) return false;
  if (GlobalConfig::s_OpenFollowerScene) {
    lastPoint = {x1, lastPoint.y, z1};
    return true;
  }
  return paths()->LineTest({x0, z0}, {x1, z1}, lastPoint);
}

bool Map3D::FindPath(float x0, float z0, float x1, float z1, MapPath& path, int32_t maxSteps) {
  return findGridPath(x0, z0, x1, z1, path, maxSteps, false);
}
bool Map3D::FindLimitedPath(float x0, float z0, float x1, float z1, MapPath& path, int32_t maxSteps) {
  return findGridPath(x0, z0, x1, z1, path, maxSteps, true);
}

bool Map3D::findGridPath(float x0, float z0, float x1, float z1, MapPath& path, int32_t maxSteps, bool limited) {
  // On a map 100 wide, x1 = 99.5 is inside and 100 is not.
  const bool inside = x1 >= 0 && z1 >= 0 && x1 < float(GetMapSizeW()) && z1 < float(GetMapSizeH());
  if (!inside || samePlace(x0, z0, x1, z1)) return false;
  if (GlobalConfig::s_OpenFollowerScene) {
    path.Add({x1, 0, z1});
    return true;
  }
  const std::shared_ptr<Path3D> finder = paths();
  if (!finder) return false;
  const std::optional<Goal> goal = goalNear(x0, z0, x1, z1);
  if (!goal) return true;

  const Vec2 from(x0, z0), to(goal->position.x, goal->position.z);
  MapPath way;
  bool found = true;
  // The straight line is tried before the costlier search. A failed test still leaves in last the
  // point it reached, which the final branch uses.
  if (Vec3 last; finder->LineTest(from, to, last)) {
    way.Add(goal->position);
  } else if ((found = finder->FindAStarPath(from, to, maxSteps, way))) {
    way.RemoveAt(0);
    // A goal that was asked for ends the way at its own coordinates; a replaced one keeps the last
    // point of the search.
    if (goal->exact) way[way.Count - 1] = goal->position;
  } else if (limited) {
    // This also drops the points that the caller had in path before.
    path.Clear();
  } else if (!samePlace(x0, z0, last.x, last.z)) {
    // The way leads as far as the straight line got, though the result stays false.
    way.Add(last);
  }
  addWay(from, way, path);
  return found;
}

bool Map3D::FindRoadPath(float x0, float z0, float x1, float z1, MapPath& path) {
  if (samePlace(x0, z0, x1, z1) || x1 > float(GetMapSizeW()) || z1 > float(GetMapSizeH())) return false;
  if (GlobalConfig::s_OpenFollowerScene) {
    path.Add({x0, 0, z0});
    path.Add({x1, 0, z1});
    return true;
  }
  const std::shared_ptr<Path3D> finder = paths();
  if (!finder) return false;
  const std::optional<Goal> goal = goalNear(x0, z0, x1, z1);
  if (!goal) return true;

  MapPath way;
  const bool found = finder->FindRoadPath({x0, z0}, {goal->position.x, goal->position.z}, way);
  // Its first point is needed only by those who don't see the second.
  if (Vec3 last; way.Count > 1 && finder->LineTest({x0, z0}, {way[1].x, way[1].z}, last)) way.RemoveAt(0);
  if (found && goal->exact) way[way.Count - 1] = goal->position;
  // What the search left in way is appended even when it found no road.
  addWay({x0, z0}, way, path);
  return found;
}

}  // namespace client
