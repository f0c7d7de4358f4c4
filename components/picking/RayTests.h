// Where rays meet boxes, triangles and the ground. Distances count in lengths of the ray's direction; -1 is a miss.
#pragma once

#include <span>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

// Into a box, given by its centre, its turn and half its size. A ray from inside misses.
float RayToBox(const Ray& ray, Vec3 center, const Quat& turn, Vec3 half);

struct BoundProxy {
  // The same for a box that isn't turned, and no further than `distance`.
  static float IntersectRay(const Ray& ray, Vec3 center, Vec3 extend, float distance);
  static float IntersectRayArray(const Ray& ray, std::span<const float, 3> center, std::span<const float, 3> ext,
                                 float distance) {
    return IntersectRay(ray, {center[0], center[1], center[2]}, {ext[0], ext[1], ext[2]}, distance);
  }
};

struct RayCastProxy {
  // From either side; one that lies behind the origin has a negative distance.
  static float IntersectTriangleV3(Vec3 rori, Vec3 rdir, Vec3 v0, Vec3 v1, Vec3 v2);
  static float IntersectTriangle(const Ray& ray, Vec3 v0, Vec3 v1, Vec3 v2) {
    return IntersectTriangleV3(ray.origin, ray.direction, v0, v1, v2);
  }
  // How much of the ray's direction runs along the normal of the plane through these points.
  static float IntersectPlane(const Ray& ray, Vec3 v0, Vec3 v1, Vec3 v2);
};

struct GoundRayCastProxy {
  // The point of the ray's line at that height; for a level ray the one below its origin.
  static Vec3 Raycast(float heightLevel, const Ray& ray);
};

}  // namespace client
