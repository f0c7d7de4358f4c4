// Boxes and spheres that templates may carry, and that answer rays with where they are hit. They follow their object.
//
//   RaycastHitEx hit;
//   if (door.get<ColliderEx>()->Raycast(RayEx(eye, view), hit, 50)) knockAt(hit.point);
#pragma once

#include "components/KerrowBehaviour.h"
#include "components/picking/BoundsEx.h"

namespace client {

class ColliderEx;

struct RaycastHitEx {
  Ref<ColliderEx> collider;
  float distance = 0;
  Vec3 point;
  // Of meshes; boxes and spheres leave them alone.
  Vec3 normal;
  int32_t triangleIndex = 0;
  Vec2 m_UV;

  Vec3 barycentricCoordinate() const { return {1 - m_UV.x - m_UV.y, m_UV.x, m_UV.y}; }
  void setBarycentricCoordinate(Vec3 value) { m_UV = Vec2(value); }
  Transform* transform() const;  // none without a collider
  void Clear() { *this = {}; }
};

class ColliderBase : public KerrowBehaviour {
 public:
  static void describe(ClassOf<ColliderBase>& c);
};

class ColliderEx : public ColliderBase {
 public:
  bool isTrigger = false;
  float contactOffset = 0.01f;
  Vec3 center;  // in the object's own space

  Vec3 worldPosition() const;
  // The box around it in the world.
  virtual BoundsEx bounds() const { return {worldPosition(), {}}; }
  Vec3 ClosestPointOnBounds(Vec3 position) const { return bounds().ClosestPoint(position); }
  // A miss leaves an empty record.
  bool Raycast(const RayEx& ray, RaycastHitEx& hitInfo, float maxDistance);

  // These give it the size of some points, or of a display's box; no points change nothing.
  void AutoCalculateVector3D(std::span<const Vec3> vertex);
  void AutoCalculate(std::span<const float> vertex) { AutoCalculateVector3D(asPoints(vertex)); }
  virtual void GetDisplayCollider(Vec3 min, Vec3 max) { fit(boundsBetween(min, max)); }
  virtual void DebugDrawOut(const Color& color) const {}

  static void describe(ClassOf<ColliderEx>& c);

 protected:
  virtual std::optional<float> distanceAlong(const Ray& ray) const { return std::nullopt; }
  virtual void fit(const Bounds& box) {}
};

// A ray from inside misses.
class BoxColliderEx final : public ColliderEx {
 public:
  Vec3 extents;  // half its size

  void Initialization(Vec3 center, Vec3 size) { fit({center, size * 0.5f}); }
  Vec3 size() const { return extents * 2.f; }
  void setSize(Vec3 size) { extents = size * 0.5f; }
  Vec3 worldSize() const;
  BoundsEx bounds() const override;
  void DebugDrawOut(const Color& color) const override;

  static void describe(ClassOf<BoxColliderEx>& c);

 private:
  std::optional<float> distanceAlong(const Ray& ray) const override;
  void fit(const Bounds& box) override;
  Mat4 unitCubeToWorld() const;
};

// Also hit from inside and when it lies behind the ray; then the distance is negative. The largest scale counts.
class SphereColliderEx final : public ColliderEx {
 public:
  float radius = 0;

  void Initialization(Vec3 center, float radius) { fit({center, Vec3(radius)}); }
  Vec3 worldSize() const;
  BoundsEx bounds() const override { return {worldPosition(), worldSize()}; }
  // Only the width counts.
  void GetDisplayCollider(Vec3 min, Vec3 max) override { Initialization((min + max) * 0.5f, (max.x - min.x) * 0.5f); }

  static void describe(ClassOf<SphereColliderEx>& c);

 private:
  std::optional<float> distanceAlong(const Ray& ray) const override;
  void fit(const Bounds& box) override;
};

}  // namespace client
