/*
 * Tests points of the world's x-y plane against flat boxes and polygons. BoxCollider2DEx works out
 * its sides in the world for each test and so follows rotation; the quick variants go the other
 * way and bring the point into the object's units by place and scale alone. Their rays are first
 * cut with the object's plane and then put to the same point test. The polygon answers from its
 * packed outline, not from its points.
 */
#include "components/picking/Collider2DEx.h"

#include <cmath>

#include "core/Classes.h"
#include "core/Describing.h"
#include "platform/gfx/debug/debug_draw.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

// The depth is that of the object's origin, and both limits belong to the range.
bool Collider2DEx::_Physic2DOverlapPoint(Vec2 point, float minDepth, float maxDepth) const {
  const float depth = transform().position().z;
  return depth >= minDepth && depth <= maxDepth && OverlapPoint(point);
}

void BoxCollider2DEx::Initialization(Vec2 middle, Vec2 size) {
  center = middle;
  setSize(size);
}

void BoxCollider2DEx::AutoCalculateVector3D(std::span<const Vec3> vertex) {
  if (vertex.empty()) return;
  const Bounds box = boundsOf(vertex);
  // The z of the points is dropped. They have to be in the object's own space already, since
  // placed() applies the transform later.
  Initialization(Vec2(box.center), Vec2(box.extents) * 2.f);
}

BoxCollider2DEx::Placed BoxCollider2DEx::placed() const {
  const Transform& at = transform();
  // Half sizes of (2, 1) at a scale of (2, 1) become (4, 1).
  const Vec2 half = extents * Vec2(at.worldScale());
  return {Vec2(at.toWorld({center, 0})), Vec2(at.right()) * half.x, Vec2(at.up()) * half.y};
}

bool BoxCollider2DEx::OverlapPoint(Vec2 point) const {
  const auto [middle, x, y] = placed();
  // The area of the parallelogram that two vectors span, whatever their order or a mirrored scale.
  // With sides (4, 0) and (0, 1) the limit is 4; a point (3, 0.5) from the middle spans 2 with the
  // first and 3 with the second, so it lies inside.
  const auto spanned = [](Vec2 a, Vec2 b) { return std::abs(a.x * b.y - a.y * b.x); };
  const float area = spanned(x, y);
  // When both sides are zero, every span is 0 too, and without the check on the area such a box
  // would hold every point.
  return area > 0 && spanned(point - middle, x) <= area && spanned(point - middle, y) <= area;
}

void BoxCollider2DEx::DebugDrawOut() const {
  const auto [middle, x, y] = placed();
  // The corners go round the box, so that neighbours in the list share a side; the modulo below
  // closes the ring.
  const Vec2 corners[] = {middle - x + y, middle + x + y, middle + x - y, middle - x - y};
  const float z = transform().position().z;
  for (int i = 0; i < 4; ++i) debug::line({corners[i], z}, {corners[(i + 1) % 4], z}, {0, 1, 0, 1});
}

bool Collider2DQuickEx::RayCastNonAlloc(const Ray& ray, RayCastInfo& info) const {
  const std::optional<RayCastInfo> hit = rayOnPlane(ray, object());
  if (!hit || !OverlapPoint(hit->point)) return false;
  // The recorded point gets z = 0, while the distance still leads to the plane at the object's own
  // z.
  info = {hit->gameobject, hit->distance, {Vec2(hit->point), 0}};
  return true;
}

bool Collider2DQuickEx::RayCast(const Ray& ray, RayCastInfo& info) const {
  info = {&object()};
  return RayCastNonAlloc(ray, info);
}

std::optional<Vec2> Collider2DQuickEx::toLocal(Vec2 point) const {
  const Vec2 scale = transform().worldScale();
  // Keeps the division below from giving infinities; a region scaled to nothing on one axis then
  // holds no point. Negative scales pass and mirror the point.
  if (scale.x == 0 || scale.y == 0) return std::nullopt;
  return (point - Vec2(transform().position())) / scale;
}

void BoxCollider2DQuickEx::Initialization(Vec2 center, Vec2 size) {
  offset = center;
  setSize(size);
}

bool BoxCollider2DQuickEx::OverlapPoint(Vec2 point) const {
  const std::optional<Vec2> local = toLocal(point);
  return local && glm::all(glm::lessThanEqual(glm::abs(*local - offset), extents));
}

void PolygonCollider2DQuickEx::Initialization(Vec2 offset, std::vector<Vec2> points) {
  m_offset = offset;
  m_points = std::move(points);
  // The test reads only the outline, so the new corners count from here on.
  Pack();
}

bool PolygonCollider2DQuickEx::OverlapPoint(Vec2 point) const {
  const std::optional<Vec2> local = toLocal(point);
  // The offset comes off after the division by the scale, so it is in the object's units and grows
  // with the object.
  return local && m_outline.Contains(*local - m_offset);
}

// Collider2DQuickEx declares no description of its own, so its base is named here. Half the size
// is what gets saved; `size` is computed from it.
void BoxCollider2DQuickEx::describe(ClassOf<BoxCollider2DQuickEx>& c) {
  c.name("Varnel.CommonSystem.Proxy.UPhysics.BoxCollider2DQuickEx").base<Collider2DEx>();
  c.save("m_unit_center", &BoxCollider2DQuickEx::offset).save("m_unit_extents", &BoxCollider2DQuickEx::extents);
  c.open("size", &BoxCollider2DQuickEx::size, &BoxCollider2DQuickEx::setSize);
  FOR_SCRIPTS(offset, extents, Initialization);
}
// The packed outline isn't saved; onEnabled() builds it again from the points.
void PolygonCollider2DQuickEx::describe(ClassOf<PolygonCollider2DQuickEx>& c) {
  c.name("Varnel.CommonSystem.Proxy.UPhysics.PolygonCollider2DQuickEx").base<Collider2DEx>();
  c.save("m_offset", &PolygonCollider2DQuickEx::m_offset).save("m_points", &PolygonCollider2DQuickEx::m_points);
  FOR_SCRIPTS(Initialization, Pack);
}
void Collider2DEx::describe(ClassOf<Collider2DEx>& c) {
  c.name("Varnel.CommonSystem.Proxy.UPhysics.Collider2DEx").base<KerrowBehaviour>();
  FOR_SCRIPTS(OverlapPoint, _Physic2DOverlapPoint);
  openIdle<Ref<Component>>(c, {"attachedRigidbody", "composite", "sharedMaterial"});
  openIdle<float>(c, {"density", "friction", "bounciness", "shapeCount"});
  openIdle<bool>(c, {"isTrigger", "usedByComposite", "usedByEffector"});
  openIdle<Vec2>(c, {"offset"});
  openMute<int32_t>(c, {"Cast", "Cast2", "GetContacts", "GetContacts2", "OverlapCollider", "Raycast"});
  openMute<bool>(c, {"IsTouching", "IsTouchingLayers"});
}
void BoxCollider2DEx::describe(ClassOf<BoxCollider2DEx>& c) {
  c.name("Varnel.CommonSystem.Proxy.UPhysics.BoxCollider2DEx").base<Collider2DEx>();
  c.save("m_unit_center", &BoxCollider2DEx::center).save("m_unit_extents", &BoxCollider2DEx::extents);
  c.open("size", &BoxCollider2DEx::size, &BoxCollider2DEx::setSize);
  FOR_SCRIPTS(center, extents, Initialization, DebugDrawOut);
  openIdle<float>(c, {"edgeRadius"});
  openIdle<bool>(c, {"autoTiling"});
}
void CircleCollider2DEx::describe(ClassOf<CircleCollider2DEx>& c) {
  c.name("Varnel.CommonSystem.Proxy.UPhysics.CircleCollider2DEx").base<Collider2DEx>();
  c.save("m_Radius", &CircleCollider2DEx::radius);
  FOR_SCRIPTS(radius);
}

}  // namespace client
