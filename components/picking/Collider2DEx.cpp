#include "components/picking/Collider2DEx.h"

#include <cmath>

#include "core/Classes.h"
#include "core/Describing.h"
#include "platform/gfx/debug/debug_draw.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

static bool liesBetween(const Component& collider, float minDepth, float maxDepth) {
  const float depth = collider.transform().position().z;
  return depth >= minDepth && depth <= maxDepth;
}

bool Collider2DEx::_Physic2DOverlapPoint(Vec2 point, float minDepth, float maxDepth) const {
  return liesBetween(*this, minDepth, maxDepth) && OverlapPoint(point);
}

void BoxCollider2DEx::Initialization(Vec2 middle, Vec2 size) {
  center = middle;
  setSize(size);
}

void BoxCollider2DEx::AutoCalculateVector3D(std::span<const Vec3> vertex) {
  if (vertex.empty()) return;
  const Bounds box = boundsOf(vertex);
  Initialization(Vec2(box.center), Vec2(box.extents) * 2.f);
}

BoxCollider2DEx::Placed BoxCollider2DEx::placed() const {
  const Transform& at = transform();
  const Vec2 half = extents * Vec2(at.worldScale());
  return {Vec2(at.toWorld({center, 0})), Vec2(at.right()) * half.x, Vec2(at.up()) * half.y};
}

bool BoxCollider2DEx::OverlapPoint(Vec2 point) const {
  const auto [middle, x, y] = placed();
  const auto spanned = [](Vec2 a, Vec2 b) { return std::abs(a.x * b.y - a.y * b.x); };
  const float area = spanned(x, y);
  return area > 0 && spanned(point - middle, x) <= area && spanned(point - middle, y) <= area;
}

void BoxCollider2DEx::DebugDrawOut() const {
  const auto [middle, x, y] = placed();
  const Vec2 corners[] = {middle - x + y, middle + x + y, middle + x - y, middle - x - y};
  const float z = transform().position().z;
  for (int i = 0; i < 4; ++i) debug::line({corners[i], z}, {corners[(i + 1) % 4], z}, {0, 1, 0, 1});
}

void BoxCollider2DQuickEx::Initialization(Vec2 center, Vec2 newSize) {
  offset = center;
  size = newSize;
}

bool BoxCollider2DQuickEx::_Physic2DOverlapPoint(Vec2 point, float minDepth, float maxDepth) const {
  return liesBetween(*this, minDepth, maxDepth) && OverlapPoint(point);
}

void PolygonCollider2DQuickEx::Initialization(Vec2 offset, std::vector<Vec2> points) {
  m_offset = offset;
  m_points = std::move(points);
  Pack();
}

static bool onPlane(bool hit, RayCastInfo& info) {
  if (hit) info.point.z = 0;
  return hit;
}
bool BoxCollider2DQuickEx::RayCastNonAlloc(const Ray& ray, RayCastInfo& info) const {
  return onPlane(BoxCollider2DQuick::RayCastNonAlloc(ray, info), info);
}
bool PolygonCollider2DQuickEx::RayCastNonAlloc(const Ray& ray, RayCastInfo& info) const {
  return onPlane(PolygonCollider2DQuick::RayCastNonAlloc(ray, info), info);
}

void BoxCollider2DQuickEx::describe(ClassOf<BoxCollider2DQuickEx>& c) {
  c.name("Varnel.CommonSystem.Proxy.UPhysics.BoxCollider2DQuickEx").base<BoxCollider2DQuick>();
  FOR_SCRIPTS(_Physic2DOverlapPoint);
}
void PolygonCollider2DQuickEx::describe(ClassOf<PolygonCollider2DQuickEx>& c) {
  c.name("Varnel.CommonSystem.Proxy.UPhysics.PolygonCollider2DQuickEx").base<PolygonCollider2DQuick>();
}
void Collider2DEx::describe(ClassOf<Collider2DEx>& c) {
  c.name("Varnel.CommonSystem.Proxy.UPhysics.Collider2DEx").base<KerrowBehaviour>();
  FOR_SCRIPTS(OverlapPoint, _Physic2DOverlapPoint);
  openIdle<Ref<Component>>(c, {"attachedRigidbody", "composite", "sharedMaterial"});
  openIdle<float>(c, {"density", "friction", "bounciness", "shapeCount"});
  openIdle<bool>(c, {"isTrigger", "usedByComposite", "usedByEffector"});
  openIdle<Vec2>(c, {"offset"});
  c.msg("IsTouchingLayers", +[](Collider2DEx&, int32_t) { return false; });
}
void BoxCollider2DEx::describe(ClassOf<BoxCollider2DEx>& c) {
  c.name("Varnel.CommonSystem.Proxy.UPhysics.BoxCollider2DEx").base<Collider2DEx>();
  c.save("m_unit_center", &BoxCollider2DEx::center).save("m_unit_extents", &BoxCollider2DEx::extents);
  c.open("size", &BoxCollider2DEx::size, &BoxCollider2DEx::setSize);
  FOR_SCRIPTS(center, extents, OverlapPoint, DebugDrawOut);
  openIdle<float>(c, {"edgeRadius"});
  openIdle<bool>(c, {"autoTiling"});
}
void CircleCollider2DEx::describe(ClassOf<CircleCollider2DEx>& c) {
  c.name("Varnel.CommonSystem.Proxy.UPhysics.CircleCollider2DEx").base<Collider2DEx>();
  c.save("m_Radius", &CircleCollider2DEx::radius);
  FOR_SCRIPTS(radius);
}

}  // namespace client
