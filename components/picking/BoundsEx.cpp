/*
 * Fits boxes along the axes around points and tests rays against them. Fitting takes the lowest
 * and highest coordinates, of points moved by a matrix where one is given, and leaves its target
 * alone when there are no points. None of it here touches the box remembered for refitting.
 */
#include "components/picking/BoundsEx.h"

#include <limits>

#include "components/picking/RayTests.h"

namespace client {

// The result is a view of the same memory, so it lasts no longer than the floats.
std::span<const Vec3> asPoints(std::span<const float> triples) {
  static_assert(sizeof(Vec3) == 3 * sizeof(float) && alignof(Vec3) == alignof(float));
  return {reinterpret_cast<const Vec3*>(triples.data()), triples.size() / 3};
}

void BoundsEx::SetMinMax(Vec3 min, Vec3 max) {
  extents = (max - min) * 0.5f;
  center = min + extents;
}

bool BoundsEx::IntersectRay(const RayEx& ray, float& distance) const {
  const float nearest = BoundProxy::IntersectRay(ray, center, extents, std::numeric_limits<float>::max());
  distance = nearest < 0 ? 0 : nearest;
  return nearest >= 0;
}

bool BoundsEx::IntersectRayFast(const RayEx& ray) const {
  float distance;
  return IntersectRay(ray, distance);
}

void BoundsEx::ReBoundTo(BoundsEx& bnd, std::span<const Vec3> points) {
  if (!points.empty()) bnd.place(boundsOf(points));
}

void BoundsEx::ReBound(BoundsEx& bnd, const Mat4& mtx, std::span<const float> vertex, Vec3& unitCenter) {
  if (asPoints(vertex).empty()) return;
  CalculateNewBounds(bnd, mtx, asPoints(vertex));
  // The matrix's fourth column is its translation: a box centred on (5, 2, 0) under a move by (4,
  // 2, 0) gives (1, 0, 0).
  unitCenter = bnd.center - Vec3(mtx[3]);
}

void BoundsEx::CalculateNewBounds(BoundsEx& target, const Mat4& transform, std::span<const Vec3> v) {
  if (v.empty()) return;
  // Starting from the first moved point, not from zero, keeps the origin out of boxes that don't
  // reach it.
  Vec3 low = transformPoint(transform, v[0]), high = low;
  for (const Vec3& point : v.subspan(1)) {
    const Vec3 moved = transformPoint(transform, point);
    low = glm::min(low, moved);
    high = glm::max(high, moved);
  }
  target.SetMinMax(low, high);
}

std::optional<BoundsEx> BoundsEx::CalculateBounds(const Mat4& transform, std::span<const Vec3> v) {
  if (v.empty()) return std::nullopt;
  BoundsEx made;
  CalculateNewBounds(made, transform, v);
  return made;
}

}  // namespace client
