/*
 * Decides whether a point, circle or ray meets a flat region, and keeps the enabled colliders in a
 * map by their object's id. Boxes and polygons take their place from placement(), which is
 * refreshed when the transform's version changes. A box measures how far a point lies beyond its
 * edges; a polygon brings the point into its own units and counts the edges that a ray towards +x
 * crosses. It reads only the packed outline, so Pack() has to follow a change of corners.
 */
#include "components/picking/Collider2DQuick.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/Classes.h"
#include "core/config/GlobalConfig.h"
#include "platform/base/geometry.h"
#include "platform/object/collider.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

namespace {

OrderedMap<int32_t, Collider2DQuick*>& registered() {
  static auto* colliders = new OrderedMap<int32_t, Collider2DQuick*>;  // objects may end after the statics
  return *colliders;
}

// The limit applies to the square, so it reaches about 0.316 units up and down: a gap of 0.3 is
// level (0.09), one of 0.35 is not (0.1225).
bool levelWith(Vec2 point, Vec2 corner) {
  constexpr float s_eps = 0.1f;
  return (point.y - corner.y) * (point.y - corner.y) < s_eps;
}

}  // namespace

const OrderedMap<int32_t, Collider2DQuick*>& ColliderManager::s_quick2DCld() { return registered(); }

void ColliderManager::Add(Collider2DQuick& collider) { registered()[collider.InstanceID()] = &collider; }

void ColliderManager::Remove(Collider2DQuick& collider) {
  Collider2DQuick** entry = registered().find(collider.InstanceID());
  // Another collider on the same object may have taken over the entry; disabling the earlier one
  // must not drop it.
  if (entry && *entry == &collider) registered().erase(collider.InstanceID());
}

bool hasEnabledCollider(const SceneObject* object) {
  if (!object) return false;
  const Component* collider = GlobalConfig::s_bUIUseSelfBoxCollider ? object->get<Collider2DQuick>() : nullptr;
  // Only a missing collider leads on to the next kind. One that is found but disabled ends the
  // search, so the answer is no even beside an enabled collider of a later kind.
  if (!collider) collider = object->get<Collider>();
  if (!collider) collider = object->get<Collider2D>();
  return collider && collider->enabled();
}

// --- Collider2DQuick

void Collider2DQuick::describe(ClassOf<Collider2DQuick>& c) {
  c.name("Varnel.CommonSystem.Proxy.UPhysics.Collider2DQuick").base<KerrowBehaviour>();
  c.open("isThrough", &Collider2DQuick::isThrough).open("isPriortyCollider", &Collider2DQuick::isPriortyCollider);
  FOR_SCRIPTS(colliderRadius, OverlapPoint, OverlapCycleSqrDistance, InstanceID);
}

int32_t Collider2DQuick::InstanceID() const { return object().instanceId(); }

void Collider2DQuick::onEnabled() { ColliderManager::Add(*this); }
void Collider2DQuick::onDisabled() { ColliderManager::Remove(*this); }

const Collider2DQuick::Placement& Collider2DQuick::placement() const {
  const Transform& place = transform();
  if (const uint32_t version = place.version(); version != m_placedVersion) {
    m_placedVersion = version;
    m_placement = {place.position(), place.worldScale()};
  }
  return m_placement;
}

std::optional<RayCastInfo> rayOnPlane(const Ray& ray, SceneObject& object) {
  if (ray.direction.z == 0) return std::nullopt;
  // From z = -10 with a direction of z = 2, a plane at z = 0 is 5 away. The result is negative
  // when the plane lies behind the origin.
  const float distance = (object.transform().position().z - ray.origin.z) / ray.direction.z;
  return RayCastInfo{&object, distance, ray.origin + distance * ray.direction};
}

bool Collider2DQuick::RayCastNonAlloc(const Ray& ray, RayCastInfo& info) const {
  const std::optional<RayCastInfo> hit = rayOnPlane(ray, object());
  if (!hit || !OverlapPoint(hit->point)) return false;
  info = *hit;
  return true;
}

bool Collider2DQuick::RayCast(const Ray&, RayCastInfo& info) const {
  info = {};
  return false;
}
bool BoxCollider2DQuick::RayCast(const Ray& ray, RayCastInfo& info) const {
  info = {&object()};
  return RayCastNonAlloc(ray, info);
}
bool PolygonCollider2DQuick::RayCast(const Ray& ray, RayCastInfo& info) const {
  info = {&object()};
  return RayCastNonAlloc(ray, info);
}

// --- BoxCollider2DQuick

void BoxCollider2DQuick::describe(ClassOf<BoxCollider2DQuick>& c) {
  c.name("Varnel.CommonSystem.Proxy.UPhysics.BoxCollider2DQuick").base<Collider2DQuick>();
  c.open("offset", &BoxCollider2DQuick::offset).open("size", &BoxCollider2DQuick::size);
}

// On each axis; below 0 inside. A mirrored box is as large as any other.
Vec2 BoxCollider2DQuick::beyondEdges(Vec2 point) const {
  const auto& [position, scale] = placement();
  // A box of 4 by 2 around the origin at scale 1 gives (1, -0.5) for the point (3, 0.5): one unit
  // outside in x, half a unit inside in y.
  return glm::abs(point - (position + scale * offset)) - glm::abs(scale) * size / 2.f;
}

bool BoxCollider2DQuick::OverlapPoint(Vec2 point) const {
  const Vec2 beyond = beyondEdges(point);
  return beyond.x <= 0 && beyond.y <= 0;
}

bool BoxCollider2DQuick::OverlapCycleSqrDistance(Vec2 point, float radius) {
  const Vec2 beyond = beyondEdges(point);
  // Raising negative values to 0 leaves one axis beside an edge and both beyond a corner: (3, 4)
  // gives 25, and a point inside gives 0.
  const float x = std::max(beyond.x, 0.f), y = std::max(beyond.y, 0.f), squared = x * x + y * y;
  // With a radius of 0 the first part can't hold, since no square is below 0. The second part then
  // still accepts points strictly inside, but not those on an edge.
  const bool hit = squared < radius * radius || (beyond.x < -radius && beyond.y < -radius);
  colliderRadius = hit ? squared : -1;
  return hit;
}

// --- PolygonCollider2DQuick

void PolygonCollider2DQuick::describe(ClassOf<PolygonCollider2DQuick>& c) {
  c.name("Varnel.CommonSystem.Proxy.UPhysics.PolygonCollider2DQuick").base<Collider2DQuick>();
  c.open("m_offset", &PolygonCollider2DQuick::m_offset).open("m_points", &PolygonCollider2DQuick::m_points);
  c.msg("Pack", &PolygonCollider2DQuick::Pack);
  FOR_SCRIPTS(Packed);
}

void PolygonCollider2DQuick::onEnabled() {
  // Comes before the registration, so that a collider found in the map already has an outline of
  // its current corners.
  Pack();
  Collider2DQuick::onEnabled();
}

void PolygonCollider2DQuick::Pack() {
  m_packed = true;
  m_outline.Pack(m_points);
}

bool PolygonCollider2DQuick::OverlapPoint(Vec2 world) const {
  const auto& [position, scale] = placement();
  // A zero scale is ruled out before the division.
  return scale.x != 0 && scale.y != 0 && m_outline.Contains((world - position - scale * m_offset) / scale);
}

bool PolygonCollider2DQuick::OverlapCycleSqrDistance(Vec2 point, float radius) {
  const bool hit = OverlapPoint(point);
  colliderRadius = hit ? 0 : -1;
  return hit;
}

// --- PolygonOutline

std::vector<Vec2> PolygonOutline::Pentagon() {
  return {{0, 1},
          {-0.9510565f, 0.309017f},
          {-0.5877852f, -0.8090171f},
          {0.5877854f, -0.8090169f},
          {0.9510565f, 0.3090171f}};
}

void PolygonOutline::Pack(const std::vector<Vec2>& points) {
  m_lines.clear();
  // The limits start inside out, so the first corner sets both of them.
  m_min = Vec2(std::numeric_limits<float>::max());
  m_max = -m_min;
  for (size_t i = 0; i < points.size(); ++i) {
    const Vec2 from = points[i], to = points[(i + 1) % points.size()];
    // A ray towards +x runs along horizontal edges, so they are left out. This also drops repeated
    // corners, whose length of 0 would be a divisor here.
    if (from.y != to.y) m_lines.push_back({from, to, (from - to) / std::sqrt(lengthSquared(from - to))});
    m_min = glm::min(m_min, from);
    m_max = glm::max(m_max, from);
  }
  // Needs a second pass, because the next edge is the next one kept: a horizontal edge between two
  // others is skipped over. The last edge is compared with the first.
  for (size_t i = 0; i < m_lines.size(); ++i)
    m_lines[i].goesOn = (m_lines[i].back.y < 0) == (m_lines[(i + 1) % m_lines.size()].back.y < 0);
}

bool PolygonOutline::Line::crossedFrom(Vec2 point) const {
  if (point.y < std::min(from.y, to.y) || point.y > std::max(from.y, to.y)) return false;
  if (point.x > std::max(from.x, to.x)) return false;
  // Left of both ends and between them in height, the ray is sure to cross; only within the edge's
  // own width is the slope needed.
  if (point.x < std::min(from.x, to.x)) return true;
  const Vec2 d = point - to;
  // For an edge from (10, 10) to (0, 0) and the point (2, 6), the foot is (4, 4), which gives 4 -
  // 2 = 2 and so a crossing. A point on the edge gives 0 and counts as well, give or take
  // rounding.
  return back.x * (d.x * back.x + d.y * back.y) - d.x >= 0;  // its foot on the edge lies to its right
}

// Inside is where a ray towards +x crosses the outline an odd number of times.
bool PolygonOutline::Contains(Vec2 point) const {
  if (m_lines.empty()) return false;
  if (point.x < m_min.x || point.x > m_max.x || point.y < m_min.y || point.y > m_max.y) return false;

  int crossings = 0;
  size_t end = m_lines.size();
  for (size_t i = 0; i < end; ++i) {
    const Line& line = m_lines[i];
    if (!line.crossedFrom(point)) continue;
    // A corner stands for both of its edges.
    if (i == 0 && levelWith(point, line.from)) {
      // The last edge leads into the corner where the first one starts, so its flag decides.
      // Lowering the end keeps that edge from being counted again.
      crossings += m_lines[--end].goesOn;
    } else if (levelWith(point, line.to)) {
      crossings += line.goesOn;
      // The next edge starts at this corner and is already accounted for. A tip, where the outline
      // turns back, adds 0; a corner that it runs on through adds 1.
      ++i;
    } else {
      ++crossings;
    }
  }
  return crossings % 2 == 1;
}

}  // namespace client
