// Four points of a rectangle. Corners go bottom-left, top-left, top-right, bottom-right, like the vertices of every
// quad; sides are the middles of the left, top, right and bottom edge.
#pragma once

#include <array>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace platform {
class Transform;
}

namespace client {

using Corners = std::array<Vec3, 4>;
using Sides = std::array<Vec3, 4>;

inline Corners cornersBetween(Vec2 min, Vec2 max, float z = 0) {
  return {Vec3(min, z), Vec3(min.x, max.y, z), Vec3(max, z), Vec3(max.x, min.y, z)};
}
inline Sides sidesBetween(Vec2 min, Vec2 max, float z = 0) {
  const Vec2 middle = (min + max) * 0.5f;
  return {Vec3(min.x, middle.y, z), Vec3(middle.x, max.y, z), Vec3(max.x, middle.y, z), Vec3(middle.x, min.y, z)};
}

// From the space of a transform into the world, and back; none is the world itself.
Corners toWorld(const Transform* space, Corners points);
Corners toLocal(const Transform* space, Corners points);

}  // namespace client
