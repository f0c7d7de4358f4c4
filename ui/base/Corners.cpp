/*
 * Moves four points between a transform's space and the world.
 */
#include "ui/base/Corners.h"

#include "platform/object/transform.h"

namespace client {

Corners toWorld(const Transform* space, Corners points) {
  if (space)
    for (Vec3& point : points) point = space->toWorld(point);
  return points;
}

Corners toLocal(const Transform* space, Corners points) {
  if (!space) return points;
  // Fetched once for all points; the w of 1 lets its translation act on them.
  const Mat4 fromWorld = space->worldToLocal();
  for (Vec3& point : points) point = Vec3(fromWorld * Vec4(point, 1));
  return points;
}

}  // namespace client
