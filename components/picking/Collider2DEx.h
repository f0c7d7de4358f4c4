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
class Collider2DQuickEx : public Collider2DEx {
 public:
  // Rays meet them at z = 0. A miss leaves the record alone, or one of this object at distance 0.
  bool RayCastNonAlloc(const Ray& ray, RayCastInfo& info) const;
  bool RayCast(const Ray& ray, RayCastInfo& info) const;

 protected:
  // In units of its object.
  std::optional<Vec2> toLocal(Vec2 point) const;
};

class BoxCollider2DQuickEx final : public Collider2DQuickEx {
 public:
  Vec2 offset, extents{0.5f, 0.5f};  // in the object's own units; half its size

  void Initialization(Vec2 center, Vec2 size);
  Vec2 size() const { return extents * 2.f; }
  void setSize(Vec2 size) { extents = size * 0.5f; }
  bool OverlapPoint(Vec2 point) const override;  // its edges belong to it

  static void describe(ClassOf<BoxCollider2DQuickEx>& c);
};

class PolygonCollider2DQuickEx final : public Collider2DQuickEx {
 public:
  Vec2 m_offset;
  std::vector<Vec2> m_points = PolygonOutline::Pentagon();  // a change counts from the next Pack()

  PolygonCollider2DQuickEx() { Pack(); }
  void Initialization(Vec2 offset, std::vector<Vec2> points);
  void Pack() { m_outline.Pack(m_points); }
  bool OverlapPoint(Vec2 point) const override;

  void onEnabled() override { Pack(); }
  static void describe(ClassOf<PolygonCollider2DQuickEx>& c);

 private:
  PolygonOutline m_outline;
};

}  // namespace client
