/*
 * Works out where colliders lie in the world and what a ray or circle meets. The 3D shapes test a
 * ray themselves, while the flat ones only give an Outline, from which distanceTo() and wayTo() do
 * the rest. A new flat shape therefore needs no tests of its own. The queries at the end gather
 * the active colliders anew on every call, so no list has to be kept up to date.
 */
#include "platform/object/collider.h"

#include <algorithm>
#include <cmath>

#include "platform/base/geometry.h"
#include "platform/object/find.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

Vec2 gravity{0, -9.8f};

// Absolute values, as a mirrored axis has a negative scale: (1, -3, 2) gives 3.
float largest(Vec3 scale) { return std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)}); }

Bounds flatBounds(const Collider2D& c, Vec2 halfSize) {
  return transformed(c.transform().localToWorld(), Bounds{Vec3(c.offset, 0), Vec3(halfSize, 0)});
}

Collider2D::Outline placed(const Collider2D& c, std::vector<Vec2> corners) {
  // The offset is added before the transform, so it turns and scales with the object.
  for (Vec2& corner : corners) corner = c.transform().toWorld(Vec3(c.offset + corner, 0));
  return {std::move(corners)};
}

float cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

// 0 inside.
float distanceTo(const Collider2D::Outline& outline, Vec2 point) {
  // Stays infinite when there are no corners, so an empty outline is out of reach.
  float squared = INFINITY;
  bool inside = false;
  for (size_t i = 0; i < outline.corners.size(); ++i) {
    const Vec2 a = outline.corners[i] - point, b = outline.corners[(i + 1) % outline.corners.size()] - point;
    // A circle's only corner is its own neighbour; without this case the division would be 0 by 0.
    const float share = a == b ? 0 : glm::dot(a, a - b) / lengthSquared(a - b);
    squared = std::min(squared, lengthSquared(lerp(a, b, share)));
    // Even-odd rule: a side that crosses the point's height to the right of it flips the answer.
    // From (1, -1) to (1, 1) the cross product is 2 and y rises, so it counts.
    if ((a.y > 0) != (b.y > 0) && (cross(a, b) > 0) == (b.y > a.y)) inside = !inside;
  }
  return inside ? 0 : std::max(std::sqrt(squared) - outline.radius, 0.f);
}

// Along a ray of unit direction; infinite when it passes by.
float wayTo(const Collider2D::Outline& outline, Vec2 origin, Vec2 direction) {
  if (distanceTo(outline, origin) == 0) return 0;
  float way = INFINITY;
  for (size_t i = 0; i < outline.corners.size(); ++i) {
    const Vec2 a = outline.corners[i] - origin, b = outline.corners[(i + 1) % outline.corners.size()] - origin;
    // The direction has length 1, so these are the corners' signed distances from the ray's line.
    const float sideA = cross(direction, a), sideB = cross(direction, b);
    float met = -1;
    // Meets the rim of a circle and, at radius 0, a corner exactly on the line, where the sign
    // test below would see a product of 0.
    if (std::abs(sideA) <= outline.radius)
      met = glm::dot(direction, a) - std::sqrt(outline.radius * outline.radius - sideA * sideA);
    else if (sideA * sideB < 0)
      met = glm::dot(direction, lerp(a, b, sideA / (sideA - sideB)));
    if (met > 0) way = std::min(way, met);
  }
  return way;
}

}  // namespace

void Collider::describe(ClassOf<Collider>& c) {
  c.name("Collider").base<Component>();
  c.open("isTrigger", &Collider::isTrigger);
  c.open("bounds", &Collider::bounds);
}
void BoxCollider::describe(ClassOf<BoxCollider>& c) {
  c.name("BoxCollider").base<Collider>();
  c.open("center", &BoxCollider::center).open("size", &BoxCollider::size);
}
void SphereCollider::describe(ClassOf<SphereCollider>& c) {
  c.name("SphereCollider").base<Collider>();
  c.open("center", &SphereCollider::center).open("radius", &SphereCollider::radius);
}
void Collider2D::describe(ClassOf<Collider2D>& c) {
  c.name("Collider2D").base<Component>();
  c.open("isTrigger", &Collider2D::isTrigger).open("offset", &Collider2D::offset);
  c.open("bounds", &Collider2D::bounds);
}
void BoxCollider2D::describe(ClassOf<BoxCollider2D>& c) {
  c.name("BoxCollider2D").base<Collider2D>();
  c.open("size", &BoxCollider2D::size);
}
void CircleCollider2D::describe(ClassOf<CircleCollider2D>& c) {
  c.name("CircleCollider2D").base<Collider2D>();
  c.open("radius", &CircleCollider2D::radius);
}
void PolygonCollider2D::describe(ClassOf<PolygonCollider2D>& c) {
  c.name("PolygonCollider2D").base<Collider2D>();
  c.open("points", &PolygonCollider2D::points);
}
void Body2D::describe(ClassOf<Body2D>& c) {
  c.name("Body2D").base<Component>();
  c.open("kinematic", &Body2D::kinematic).open("mass", &Body2D::mass);
  c.open("gravityScale", &Body2D::gravityScale).open("velocity", &Body2D::velocity);
}

Bounds BoxCollider::bounds() const { return transformed(transform().localToWorld(), Bounds{center, size * 0.5f}); }

float BoxCollider::hitBy(const Ray& ray) const {
  // In the object's own space the box is straight, and lengths along the ray stay what they are.
  const Mat4 toLocal = transform().worldToLocal();
  // The 1 lets the matrix shift the origin; the 0 keeps that shift out of the direction.
  const Ray local{Vec3(toLocal * Vec4(ray.origin, 1)), Vec3(toLocal * Vec4(ray.direction, 0))};
  if (local.direction == Vec3(0)) return -1;  // scaled to nothing: it has no space of its own, and nothing to meet
  float distance;
  return raycast(Bounds{center, size * 0.5f}, local, distance) ? distance : -1;
}

float SphereCollider::worldRadius() const { return radius * largest(transform().worldScale()); }

Bounds SphereCollider::bounds() const { return {transform().toWorld(center), Vec3(worldRadius())}; }

float SphereCollider::hitBy(const Ray& ray) const {
  const Vec3 toOrigin = ray.origin - transform().toWorld(center);
  const float a = glm::dot(ray.direction, ray.direction);
  const float b = glm::dot(toOrigin, ray.direction);
  const float c = glm::dot(toOrigin, toOrigin) - worldRadius() * worldRadius();
  if (c <= 0) return 0;
  // A quarter of the discriminant of the quadratic for the way t. From 5 before the centre, with
  // radius 1 and a direction of length 2: a = 4, b = -10, c = 24, root = 4, so t = 2. With b >= 0
  // the ray gets no nearer; this also stops a zero direction before the division.
  const float root = b * b - a * c;
  return root < 0 || b >= 0 ? -1 : (-b - std::sqrt(root)) / a;
}

Bounds BoxCollider2D::bounds() const { return flatBounds(*this, size * 0.5f); }

Bounds CircleCollider2D::bounds() const {
  const Vec3 scale = transform().worldScale();
  // The z scale has no say in a flat shape: radius 0.5 under (2, -3, 9) gives 1.5.
  const float r = radius * std::max(std::abs(scale.x), std::abs(scale.y));
  return {transform().toWorld(Vec3(offset, 0)), Vec3(r, r, 0)};
}

Bounds PolygonCollider2D::bounds() const {
  std::vector<Vec3> corners;
  for (Vec2 p : points) corners.push_back(transform().toWorld(Vec3(offset + p, 0)));
  return corners.empty() ? Bounds{transform().position(), {}} : boundsOf(corners);
}

Collider2D::Outline BoxCollider2D::outline() const {
  const Vec2 half = size * 0.5f;
  // In order around the box, as neighbours in the list are joined by a side.
  return placed(*this, {-half, {-half.x, half.y}, half, {half.x, -half.y}});
}

Collider2D::Outline CircleCollider2D::outline() const {
  const Bounds box = bounds();
  // One corner with a radius makes a circle; the extents already hold the scaled radius.
  return {{box.center}, box.extents.x};
}

Collider2D::Outline PolygonCollider2D::outline() const { return placed(*this, points); }

std::vector<ColliderHit> hitColliders(const Ray& ray, float maxDistance, uint32_t layerMask) {
  std::vector<ColliderHit> hits;
  for (Collider* c : findActiveComponents<Collider>()) {
    // Bit n of the mask stands for layer n: 5 lets layers 0 and 2 through.
    const float distance = layerMask >> c->object().layer() & 1 ? c->hitBy(ray) : -1;
    if (distance >= 0 && distance <= maxDistance) hits.push_back({c, distance, ray.origin + ray.direction * distance});
  }
  // Stable, so that ties, such as several colliders around the origin, keep their order of
  // creation.
  std::ranges::stable_sort(hits, {}, &ColliderHit::distance);
  return hits;
}

std::vector<Collider2DHit> hitColliders2D(Vec2 origin, Vec2 direction) {
  // wayTo() needs length 1, which also makes the distances world units.
  direction = normalized(direction);
  std::vector<Collider2DHit> hits;
  for (Collider2D* c : findActiveComponents<Collider2D>())
    if (const float distance = wayTo(c->outline(), origin, direction); distance < INFINITY)
      hits.push_back({c, distance, origin + direction * distance});
  std::ranges::stable_sort(hits, {}, &Collider2DHit::distance);
  return hits;
}

std::vector<Collider2D*> overlapCircle(Vec2 center, float radius) {
  std::vector<Collider2D*> found = findActiveComponents<Collider2D>();
  // Touching is enough, and a radius of 0 asks which colliders hold the point.
  std::erase_if(found, [&](const Collider2D* c) { return distanceTo(c->outline(), center) > radius; });
  return found;
}

Vec2 gravity2D() { return gravity; }
void setGravity2D(Vec2 g) { gravity = g; }

}  // namespace platform
