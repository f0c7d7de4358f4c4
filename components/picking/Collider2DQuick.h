// Quick colliders: flat regions in the world's x-y plane that make an object pickable by a tap. They follow the
// object's place and scale, never its rotation. The interface picks with these alone; UPhysics.h has the queries.
//
//   button.add<BoxCollider2DQuick>().size = {240, 72};
#pragma once

#include <optional>
#include <vector>

#include "components/KerrowBehaviour.h"
#include "platform/base/math.h"
#include "platform/base/ordered_map.h"

namespace client {

// Where a ray met an object.
struct RayCastInfo {
  Ref<SceneObject> gameobject;
  float distance = 0;  // in lengths of the ray's direction
  Vec3 point;
};

// Where a ray meets the x-y plane of an object, also behind the ray's origin; none for one that runs along it.
std::optional<RayCastInfo> rayOnPlane(const Ray& ray, SceneObject& object);

class Collider2DQuick : public KerrowBehaviour {
 public:
  bool isThrough = false;          // a tap also reaches what lies below
  bool isPriortyCollider = false;  // wins against others of the same depth
  float colliderRadius = 0;        // of the last circle test: the squared distance to the region, -1 for a miss

  // All points are in the world. The base class has no region.
  virtual bool OverlapPoint(Vec2 point) const { return false; }
  virtual bool OverlapCycleSqrDistance(Vec2 point, float radius) { return false; }
  // Also hits behind the ray's origin. A miss leaves the record alone.
  virtual bool RayCastNonAlloc(const Ray& ray, RayCastInfo& info) const;
  // A miss leaves a record of this object at distance 0; the base class an empty one.
  virtual bool RayCast(const Ray& ray, RayCastInfo& info) const;

  int32_t InstanceID() const;  // of its object

  void onEnabled() override;
  void onDisabled() override;
  static void describe(ClassOf<Collider2DQuick>& c);

 protected:
  struct Placement {
    Vec2 position, scale;
  };
  // In the world; computed anew only after the object has moved, for every pick asks every collider.
  const Placement& placement() const;

 private:
  mutable Placement m_placement;
  mutable uint32_t m_placedVersion = 0;
};

class BoxCollider2DQuick : public Collider2DQuick {
 public:
  Vec2 offset, size{1, 1};  // in the object's own units

  bool OverlapPoint(Vec2 point) const override;  // its edges belong to it
  bool OverlapCycleSqrDistance(Vec2 point, float radius) override;
  bool RayCast(const Ray& ray, RayCastInfo& info) const override;

  static void describe(ClassOf<BoxCollider2DQuick>& c);

 private:
  Vec2 beyondEdges(Vec2 point) const;
};

// The inside of a polygon. Meant for outlines of many units: within a third of a unit above and below a corner, that
// corner decides.
class PolygonOutline {
 public:
  static std::vector<Vec2> Pentagon();

  void Pack(const std::vector<Vec2>& points);
  bool Contains(Vec2 point) const;

 private:
  // An edge that is not horizontal.
  struct Line {
    Vec2 from, to;
    Vec2 back;            // unit vector from `to` to `from`
    bool goesOn = false;  // the next edge runs the same way in y: a ray through their corner crosses the outline
    bool crossedFrom(Vec2 point) const;  // by a ray towards +x
  };

  std::vector<Line> m_lines;
  Vec2 m_min, m_max;
};

class PolygonCollider2DQuick : public Collider2DQuick {
 public:
  Vec2 m_offset;
  // The corners in the object's own units. A change counts from the next Pack() or enabling.
  std::vector<Vec2> m_points = PolygonOutline::Pentagon();

  void Pack();
  bool Packed() const { return m_packed; }

  bool OverlapPoint(Vec2 point) const override;
  bool OverlapCycleSqrDistance(Vec2 point, float radius) override;  // only the centre counts
  bool RayCast(const Ray& ray, RayCastInfo& info) const override;

  void onEnabled() override;
  static void describe(ClassOf<PolygonCollider2DQuick>& c);

 private:
  PolygonOutline m_outline;
  bool m_packed = false;
};

// The quick colliders that are enabled, one an object, in the order in which they came.
struct ColliderManager {
  static const OrderedMap<int32_t, Collider2DQuick*>& s_quick2DCld();
  static void Add(Collider2DQuick& collider);  // in place of another one on its object
  static void Remove(Collider2DQuick& collider);
};

// Whether events count on an object: its quick collider is enabled or, without one, its 3D or else its 2D collider.
bool hasEnabledCollider(const SceneObject* object);

}  // namespace client
