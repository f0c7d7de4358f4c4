// The ways across a 3D map.
#include "core/config/GlobalConfig.h"
#include "core/math/MathEx.h"
#include "scene/maps/Map3D.h"

namespace client {

static bool samePlace(float x0, float z0, float x1, float z1) {
  return MathConsts::NumberEqual(x0, x1) && MathConsts::NumberEqual(z0, z1);
}

std::optional<Map3D::Goal> Map3D::goalNear(float x0, float z0, float x1, float z1) {
  if (CanArriveFloat(x1, z1)) return Goal{{x1, 0, z1}, true};
  const Vec3 near = GetNearGrid(x0, z0, x1, z1);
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
  return false;
}

bool Map3D::FindPath(float x0, float z0, float x1, float z1, MapPath& path, int32_t maxSteps) {
  return findGridPath(x0, z0, x1, z1, path, maxSteps, false);
}
bool Map3D::FindLimitedPath(float x0, float z0, float x1, float z1, MapPath& path, int32_t maxSteps) {
  return findGridPath(x0, z0, x1, z1, path, maxSteps, true);
}

bool Map3D::findGridPath(float x0, float z0, float x1, float z1, MapPath& path, int32_t maxSteps, bool limited) {
  const bool inside = x1 >= 0 && z1 >= 0 && x1 < float(GetMapSizeW()) && z1 < float(GetMapSizeH());
  if (!inside || samePlace(x0, z0, x1, z1)) return false;
  if (GlobalConfig::s_OpenFollowerScene) {
    path.Add({x1, 0, z1});
    return true;
  }
  const std::optional<Goal> goal = goalNear(x0, z0, x1, z1);
  if (!goal) return true;
  Vec3 last;
  const bool found = FindLinePath(x0, z0, goal->position.x, goal->position.z, last);
  if (found) path.Add(goal->position);
  return found;
}

bool Map3D::FindRoadPath(float x0, float z0, float x1, float z1, MapPath& path) {
  if (samePlace(x0, z0, x1, z1) || x1 > float(GetMapSizeW()) || z1 > float(GetMapSizeH())) return false;
  if (GlobalConfig::s_OpenFollowerScene) {
    path.Add({x0, 0, z0});
    path.Add({x1, 0, z1});
    return true;
  }
  const std::optional<Goal> goal = goalNear(x0, z0, x1, z1);
  return !goal;
}

}  // namespace client
