// RoadPath: one long way on a 3D map: to a road, along the roads, and from them to the goal. Path3D::FindRoadPath runs
// it.
#pragma once

#include "scene/paths/Path3D.h"

namespace client {

class FragmentTree;

inline Vec3 OnTheFloor(Vec2 place) { return {place.x, 0, place.y}; }
inline Vec2 PlaceOf(Vec3 point) { return {point.x, point.z}; }

struct RoadPath {
  static constexpr float NEAR_MAX_RANGE = 30;       // from an end to its road point
  static constexpr float ROAD_RETURN_MIN_RULE = 2;  // less than that isn't worth walking on a road

  Path3D& finder;
  Vec2 from, to;
  Path3D::Path& paths;  // gets the points

  // Joins and leaves the roads at the nearest points that can be reached, but doesn't double back for them.
  bool ByNearPoints() const;
  // Takes the road points that the map names for the cells of both ends.
  bool ByPointMap(const FragmentTree& pointMap) const;

  // How one who comes from `a` takes the road that begins at `b` and goes on to `c`.
  struct Repair {
    enum { kAtItsEnd, kAtNextPoint, kBetween } join;
    Vec2 node;  // where
  };
  static Repair CalcRepairNode(Vec2 a, Vec2 b, Vec2 c);
};

}  // namespace client
