// Flat regions that templates may carry, and that tell whether a point of the world's x-y plane lies in them. Unlike
// the quick colliders they turn with their object, and taps don't ask them.
#pragma once

#include "components/KerrowBehaviour.h"
#include "components/picking/BoundsEx.h"
#include "components/picking/Collider2DQuick.h"

namespace client {

class Collider2DEx : public KerrowBehaviour {
 public:
  // The base class has no region.
  virtual bool OverlapPoint(Vec2 point) const { return false; }
  // The same, if its object's z lies between these.
  bool _Physic2DOverlapPoint(Vec2 point, float minDepth, float maxDepth) const;

  static void describe(ClassOf<Collider2DEx>& c);
};

class BoxCollider2DEx final : public Collider2DEx {
 public:
  Vec2 center, extents;  // in the object's own space; half its size

  void Initialization(Vec2 center, Vec2 size);
  Vec2 size() const { return extents * 2.f; }
  void setSize(Vec2 size) { extents = size * 0.5f; }
  // Around these points; none change nothing.
  void AutoCalculateVector3D(std::span<const Vec3> vertex);
  void AutoCalculate(std::span<const float> vertex) { AutoCalculateVector3D(asPoints(vertex)); }
  // Its edges belong to it, unless it has no area.
  bool OverlapPoint(Vec2 point) const override;
  void DebugDrawOut() const;

  static void describe(ClassOf<BoxCollider2DEx>& c);

 private:
  // In the world: its middle, and from there to the middles of two sides.
  struct Placed {
    Vec2 middle, x, y;
  };
  Placed placed() const;
};

// Only carries its radius.
class CircleCollider2DEx final : public Collider2DEx {
 public:
  float radius = 0;
  static void describe(ClassOf<CircleCollider2DEx>& c);
};

// The regions of the quick colliders, which don't turn, for those whom taps shall not find.
class BoxCollider2DQuickEx final : public BoxCollider2DQuick {
 public:
  void Initialization(Vec2 center, Vec2 newSize);
  bool _Physic2DOverlapPoint(Vec2 point, float minDepth, float maxDepth) const;
  bool RayCastNonAlloc(const Ray& ray, RayCastInfo& info) const override;  // at z = 0

  void onEnabled() override {}
  void onDisabled() override {}
  static void describe(ClassOf<BoxCollider2DQuickEx>& c);
};

class PolygonCollider2DQuickEx final : public PolygonCollider2DQuick {
 public:
  PolygonCollider2DQuickEx() { Pack(); }
  void Initialization(Vec2 offset, std::vector<Vec2> points);
  bool RayCastNonAlloc(const Ray& ray, RayCastInfo& info) const override;  // at z = 0

  void onEnabled() override { Pack(); }
  void onDisabled() override {}
  static void describe(ClassOf<PolygonCollider2DQuickEx>& c);
};

}  // namespace client
