// BoundsEx: a box along the axes that can grow, be tested, and be fitted around points. It remembers the box that it
// was made as, so that one box can be fitted to a new matrix again and again. RayEx: a ray whose direction has
// length 1.
#pragma once

#include <optional>
#include <span>

#include "core/Platform.h"
#include "platform/base/geometry.h"

namespace client {

class RayEx {
 public:
  RayEx() = default;
  RayEx(Vec3 origin, Vec3 direction) : m_ray{origin, normalized(direction)} {}

  Vec3 origin() const { return m_ray.origin; }
  void setOrigin(Vec3 origin) { m_ray.origin = origin; }
  Vec3 direction() const { return m_ray.direction; }
  void setDirection(Vec3 direction) { m_ray.direction = normalized(direction); }
  Vec3 GetPoint(float distance) const { return m_ray.origin + m_ray.direction * distance; }
  operator const Ray&() const { return m_ray; }

 private:
  Ray m_ray;
};

// Numbers that are x, y and z of one point after the other; what is left over is dropped.
std::span<const Vec3> asPoints(std::span<const float> triples);

class BoundsEx : public Bounds {
 public:
  BoundsEx() = default;
  BoundsEx(Vec3 center, Vec3 size) { SetBaseData(center, size); }
  void SetBaseData(Vec3 unitCenter, Vec3 unitSize) { place(m_unit = {unitCenter, unitSize * 0.5f}); }

  // --- Changing it; one corner stays when the other is set

  Vec3 size() const { return extents * 2.f; }
  void setSize(Vec3 size) { extents = size * 0.5f; }
  void setMin(Vec3 min) { SetMinMax(min, max()); }
  void setMax(Vec3 max) { SetMinMax(min(), max); }
  void SetMinMax(Vec3 min, Vec3 max);
  void Expand(float amount) { ExpandVector(Vec3(amount)); }
  void ExpandVector(Vec3 amount) { extents += amount * 0.5f; }
  void EncapsulateVector3D(Vec3 point) { SetMinMax(glm::min(min(), point), glm::max(max(), point)); }
  void EncapsulateBounds(const Bounds& other) { place(merged(*this, other)); }

  // --- Tests; its surface belongs to it

  bool Contains(Vec3 point) const { return contains(*this, point); }
  bool Intersects(const Bounds& other) const { return intersects(*this, other); }
  Vec3 ClosestPoint(Vec3 point) const { return glm::min(glm::max(point, min()), max()); }
  float SqrDistance(Vec3 point) const { return lengthSquared(point - ClosestPoint(point)); }
  // A ray from inside misses; then the distance is 0.
  bool IntersectRay(const RayEx& ray, float& distance) const;
  bool IntersectRayFast(const RayEx& ray) const;
  static bool Equals(const Bounds& lhs, const Bounds& rhs) { return lhs == rhs; }

  // --- Fitting it; without points nothing changes

  static void ReBoundMesh(BoundsEx& bnd, std::span<const float> vertex) { ReBoundTo(bnd, asPoints(vertex)); }
  // Around the moved points; `unitCenter` becomes its centre as seen from the matrix's origin.
  static void ReBound(BoundsEx& bnd, const Mat4& mtx, std::span<const float> vertex, Vec3& unitCenter);
  // Around the box that it was made as, moved.
  static void ReBoundApproximate(BoundsEx& bnd, const Mat4& mtx) { bnd.place(transformed(mtx, bnd.m_unit)); }
  static void CalculateNewBounds(BoundsEx& target, const Mat4& transform, std::span<const Vec3> v);
  static std::optional<BoundsEx> CalculateBounds(const Mat4& transform, std::span<const Vec3> v);

 private:
  static void ReBoundTo(BoundsEx& bnd, std::span<const Vec3> points);
  void place(const Bounds& box) { static_cast<Bounds&>(*this) = box; }

  Bounds m_unit;
};

}  // namespace client
