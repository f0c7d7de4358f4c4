// Colliders: shapes that belong to scene objects. They are data for whoever sizes, fits or tests them; nothing moves or
// collides by itself. A collider is switched on and off like any component.
#pragma once

#include <vector>

#include "platform/base/math.h"
#include "platform/object/component.h"

namespace platform {

class Collider : public Component {
 public:
  bool isTrigger = false;

  // The box around it in the world.
  virtual Bounds bounds() const = 0;
  // How far along the ray it is met, in lengths of the ray's direction; less than 0 when it is not. 0 from inside.
  virtual float hitBy(const Ray& ray) const = 0;

  static void describe(ClassOf<Collider>& c);
};

class BoxCollider : public Collider {
 public:
  Vec3 center, size{1, 1, 1};  // in the object's own space

  Bounds bounds() const override;
  float hitBy(const Ray& ray) const override;
  static void describe(ClassOf<BoxCollider>& c);
};

// Stays round under uneven scales: the largest one counts.
class SphereCollider : public Collider {
 public:
  Vec3 center;
  float radius = 0.5f;

  Bounds bounds() const override;
  float hitBy(const Ray& ray) const override;
  static void describe(ClassOf<SphereCollider>& c);

 private:
  float worldRadius() const;
};

// The flat ones lie in their object's x-y plane.
class Collider2D : public Component {
 public:
  bool isTrigger = false;
  Vec2 offset;

  // In the world: all points within `radius` of the polygon through `corners`.
  struct Outline {
    std::vector<Vec2> corners;
    float radius = 0;
  };
  virtual Outline outline() const = 0;
  virtual Bounds bounds() const = 0;

  static void describe(ClassOf<Collider2D>& c);
};

class BoxCollider2D : public Collider2D {
 public:
  Vec2 size{1, 1};

  Outline outline() const override;
  Bounds bounds() const override;
  static void describe(ClassOf<BoxCollider2D>& c);
};

class CircleCollider2D : public Collider2D {
 public:
  float radius = 0.5f;

  Outline outline() const override;
  Bounds bounds() const override;
  static void describe(ClassOf<CircleCollider2D>& c);
};

class PolygonCollider2D : public Collider2D {
 public:
  std::vector<Vec2> points;

  Outline outline() const override;
  Bounds bounds() const override;
  static void describe(ClassOf<PolygonCollider2D>& c);
};

// Marks an object as a moving one for its 2D colliders.
class Body2D : public Component {
 public:
  bool kinematic = false;
  float mass = 1, gravityScale = 1;
  Vec2 velocity;

  static void describe(ClassOf<Body2D>& c);
};

struct ColliderHit {
  Collider* collider = nullptr;
  float distance = 0;  // in lengths of the ray's direction
  Vec3 point;
};
// All active 3D colliders that the ray meets within the distance on the layers of a mask, nearest first. Looks at every
// collider there is.
std::vector<ColliderHit> hitColliders(const Ray& ray, float maxDistance, uint32_t layerMask);

// The same for flat colliders, in the world's x-y plane and on all layers.
struct Collider2DHit {
  Ref<Collider2D> collider;
  float distance = 0;  // in world units; 0 from inside
  Vec2 point;
};
std::vector<Collider2DHit> hitColliders2D(Vec2 origin, Vec2 direction);
std::vector<Collider2D*> overlapCircle(Vec2 center, float radius);

Vec2 gravity2D();
void setGravity2D(Vec2 gravity);

}  // namespace platform
