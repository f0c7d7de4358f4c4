/*
 * Casts rays against boxes and spheres placed by their object's transform, and fits both shapes
 * around points. Raycast() gets the distance from the shape's distanceAlong(), then applies the
 * limit and fills the record, so a miss looks the same for both. RayEx keeps its direction at
 * length 1, which the sphere's formula relies on. Centre and size are kept in the object's own
 * units and scaled at each question.
 */
#include "components/picking/ColliderEx.h"

#include <algorithm>
#include <cmath>

#include "components/picking/BoundsEx.h"
#include "components/picking/RayTests.h"
#include "core/Classes.h"
#include "core/Describing.h"
#include "platform/base/math.h"
#include "platform/gfx/debug/debug_draw.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

static float largest(Vec3 v) { return std::max({v.x, v.y, v.z}); }

Transform* RaycastHitEx::transform() const { return collider ? &collider->transform() : nullptr; }

Vec3 ColliderEx::worldPosition() const { return transform().toWorld(center); }

bool ColliderEx::Raycast(const RayEx& ray, RaycastHitEx& hitInfo, float maxDistance) {
  const std::optional<float> distance = distanceAlong(ray);
  // The limit itself still counts as a hit.
  const bool hit = distance && *distance <= maxDistance;
  // A miss clears the record, so nothing of an earlier cast stays in it.
  hitInfo = hit ? RaycastHitEx{this, *distance, ray.GetPoint(*distance)} : RaycastHitEx();
  return hit;
}

void ColliderEx::AutoCalculateVector3D(std::span<const Vec3> vertex) {
  if (!vertex.empty()) fit(boundsOf(vertex));
}

// --- The box

void BoxColliderEx::fit(const Bounds& box) {
  center = box.center;
  extents = box.extents;
}

Vec3 BoxColliderEx::worldSize() const { return size() * transform().worldScale(); }

// Takes a cube of side 1 around the origin to the box in the world. Both bounds() and the drawing
// build on it, so they agree on place, turn and size.
Mat4 BoxColliderEx::unitCubeToWorld() const {
  return transformMatrix(worldPosition(), transform().rotation(), worldSize());
}

BoundsEx BoxColliderEx::bounds() const {
  // Encloses the turned box: a cube of side 1 turned by 45 degrees about z comes out about 1.414
  // wide in x and y. The extents are doubled below because the constructor takes a full size.
  const Bounds box = transformed(unitCubeToWorld(), {{}, Vec3(0.5f)});
  return {box.center, box.extents * 2.f};
}

std::optional<float> BoxColliderEx::distanceAlong(const Ray& ray) const {
  const float distance = RayToBox(ray, worldPosition(), transform().rotation(), worldSize() * 0.5f);
  return distance >= 0 ? std::optional(distance) : std::nullopt;
}

void BoxColliderEx::DebugDrawOut(const Color& color) const { debug::box(unitCubeToWorld(), color); }

// --- The sphere

void SphereColliderEx::fit(const Bounds& box) {
  center = box.center;
  // Reaches the farthest side, not the corners: half sizes of (3, 4, 0) give a radius of 4, though
  // the corners are 5 away.
  radius = largest(box.extents);
}

// The largest scale counts for all axes, so the shape stays a sphere: radius 1 at scale (1, 3, 2)
// measures 6 each way.
Vec3 SphereColliderEx::worldSize() const { return Vec3(2 * radius * largest(transform().worldScale())); }

std::optional<float> SphereColliderEx::distanceAlong(const Ray& ray) const {
  const Vec3 to = worldPosition() - ray.origin;
  const float worldRadius = worldSize().x / 2, along = glm::dot(to, ray.direction);
  // The squared radius less the squared distance from the centre to the ray's line. A centre 10
  // ahead and 3 aside with radius 5 gives 25 - 109 + 100 = 16, so the ray enters at 10 - 4 = 6.
  // Below 0 the line passes the sphere by, and there is no root to take.
  const float inside = worldRadius * worldRadius - glm::dot(to, to) + along * along;
  return inside >= 0 ? std::optional(along - std::sqrt(inside)) : std::nullopt;
}

void ColliderBase::describe(ClassOf<ColliderBase>& c) {
  c.name("Varnel.CommonSystem.Proxy.UPhysics.ColliderBase").base<KerrowBehaviour>();
}
void ColliderEx::describe(ClassOf<ColliderEx>& c) {
  c.name("Varnel.CommonSystem.Proxy.UPhysics.ColliderEx").base<ColliderBase>();
  c.save("m_isTrigger", &ColliderEx::isTrigger).save("m_contactOffset", &ColliderEx::contactOffset);
  c.save("m_unit_center", &ColliderEx::center);
  FOR_SCRIPTS(isTrigger, contactOffset, center, worldPosition, bounds, ClosestPointOnBounds, GetDisplayCollider,
              DebugDrawOut);
  openIdle<Ref<Component>>(c, {"attachedRigidbody", "material", "sharedMaterial"});
  openMute<Vec3>(c, {"ClosestPoint"});
}
void BoxColliderEx::describe(ClassOf<BoxColliderEx>& c) {
  c.name("Varnel.CommonSystem.Proxy.UPhysics.BoxColliderEx").base<ColliderEx>();
  c.save("m_unit_extents", &BoxColliderEx::extents);
  c.open("size", &BoxColliderEx::size, &BoxColliderEx::setSize);
  // These two give the same values as center and extents, but come without a setter.
  c.open("unitCenter", +[](BoxColliderEx& box) { return box.center; });
  c.open("unitExtents", +[](BoxColliderEx& box) { return box.extents; });
  FOR_SCRIPTS(extents, Initialization, worldSize);
}
void SphereColliderEx::describe(ClassOf<SphereColliderEx>& c) {
  c.name("Varnel.CommonSystem.Proxy.UPhysics.SphereColliderEx").base<ColliderEx>();
  c.save("m_unit_radius", &SphereColliderEx::radius);
  FOR_SCRIPTS(radius, Initialization, worldSize);
}

}  // namespace client
