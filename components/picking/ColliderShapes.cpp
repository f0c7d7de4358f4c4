/*
 * Answers how flat shapes and a circle lie to each other. Most of the arithmetic sits in the
 * circle's methods, to which quads, sectors and lines pass their questions; a triangle passes on
 * the overlap but works out its own cover test. A newly created shape has the record's unplaced
 * values, so UpdateParmeters has to run before a test in the world, and again once the object has
 * moved. Touching counts as meeting.
 */
#include "components/picking/ColliderShapes.h"

#include <algorithm>
#include <cmath>

#include "platform/base/geometry.h"
#include "platform/object/transform.h"

namespace client {

namespace {

float square(float v) { return v * v; }
float cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

// One that is too short to have a direction stays as it is.
Vec2 unit(Vec2 v) {
  const float length = std::sqrt(lengthSquared(v));
  return length > 1e-4f ? v / length : v;
}

Vec2 turnedBack(const Quat& rotation, Vec2 v) { return glm::inverse(rotation) * Vec3(v, 0); }
Vec2 placed(const Transform& transform, Vec2 point) { return transform.toWorld(Vec3(point, 0)); }

float squaredDistanceToLine(Vec2 p0, Vec2 p1, Vec2 point) {
  // Pythagoras, for the endless line: from (0,0) to (10,0), the point (3,4) gives 25 - 9 = 16. If
  // both ends coincide, it is the distance to p0.
  return lengthSquared(point - p0) - square(glm::dot(point - p0, unit(p1 - p0)));
}

bool segmentMeetsCircle(Vec2 p0, Vec2 p1, Vec2 centre, float radius) {
  // The signs tell which end the centre lies past. From (0,0) to (10,0) with the centre at (13,4)
  // they are 130 and 30, so p1 is nearest and 9 + 16 = 25 is compared. Only between the ends does
  // the distance to the line count.
  const float past0 = glm::dot(p1 - p0, centre - p0), past1 = glm::dot(p1 - p0, centre - p1);
  if (past0 >= 0 && past1 >= 0) return lengthSquared(centre - p1) <= square(radius);
  if (past0 <= 0 && past1 <= 0) return lengthSquared(centre - p0) <= square(radius);
  return squaredDistanceToLine(p0, p1, centre) <= square(radius);
}

}  // namespace

std::unique_ptr<ColliderShapeBase> ColliderShapeBase::CreateColliderShape(const ColliderShapeParamsBase& record) {
  using enum eColliderShapeType;
  // Class and mType must both fit, because loading can put another type into a record.
  if (auto* r = dynamic_cast<const ColliderShapeCircleParams*>(&record); r && r->mType == CST_Circle)
    return std::make_unique<ColliderShapeCircle>(r->Position, r->Radius);
  if (auto* r = dynamic_cast<const ColliderShapeQuadParams*>(&record); r && r->mType == CST_Quad)
    return std::make_unique<ColliderShapeQuad>(r->offset, r->size);
  if (auto* r = dynamic_cast<const ColliderShapeTriangleParams*>(&record); r && r->mType == CST_Triangle)
    return std::make_unique<ColliderShapeTriangle>(r->Point0, r->Point1, r->Point2);
  return nullptr;
}

// --- Circle

void ColliderShapeCircle::UpdateParmeters(const ColliderShapeParamsBase* record, const Transform& transform) {
  auto* circle = dynamic_cast<const ColliderShapeCircleParams*>(record);
  if (!circle) return;
  const Vec3 scale = transform.worldScale();
  Radius = circle->Radius * std::max({scale.x, scale.y, scale.z});
  Center = placed(transform, circle->Position);
}

bool ColliderShapeCircle::OverlapOnCircle(const ColliderShapeCircle& other) const {
  return lengthSquared(Center - other.Center) <= square(Radius + other.Radius);
}

bool ColliderShapeCircle::CoverOnCircle(const ColliderShapeCircle& other) const {
  // Squaring drops the sign of the difference, so it doesn't matter which circle is larger: radii
  // 5 and 2 at distance 3 give 9 <= 9.
  return lengthSquared(Center - other.Center) <= square(other.Radius - Radius);
}

bool ColliderShapeCircle::OverlapOnQuad(const ColliderShapeQuad& quad) const {
  const Vec2 centre = turnedBack(quad.Rotation, Center - quad.Position), half = quad.Size / 2.f;
  // Clamping the centre to the quad finds the quad's nearest point. With half (2,1) and the centre
  // at (5,5) that is (2,1), 5 away; a centre inside gives 0.
  return lengthSquared(glm::min(glm::max(centre, -half), half) - centre) <= square(Radius);
}

bool ColliderShapeCircle::InnerQuad(const ColliderShapeQuad& quad) const {
  // A circle too large for the quad makes the room negative, which no absolute value can pass.
  const Vec2 centre = turnedBack(quad.Rotation, Center - quad.Position), room = quad.Size / 2.f - Radius;
  return std::abs(centre.x) <= room.x && std::abs(centre.y) <= room.y;
}

bool ColliderShapeCircle::OverlapOnLine(const ColliderShapeLine& line) const {
  return segmentMeetsCircle(line.Point0, line.Point1, Center, Radius);
}

bool ColliderShapeCircle::OverlapOnSector(const ColliderShapeSector& sector) const {
  const float squared = lengthSquared(Center - sector.Position);
  if (squared > square(Radius + sector.Radius)) return false;
  if (squared < 1e-4f) return true;
  const Vec2 centre = turnedBack(sector.Rotation, Center - sector.Position);
  const float sine = std::sin(sector.Angle / 2), cosine = std::cos(sector.Angle / 2);
  // In the sector's own axes, y of the unit vector is the cosine of the angle off its middle. For
  // a right-angled opening the limit is about 0.707: (1,2) gives 0.894 and is inside, while (2,1)
  // gives 0.447 and is tested against the straight edge on its side.
  if (unit(centre).y >= cosine) return true;
  return segmentMeetsCircle({}, sector.Radius * Vec2(centre.x > 0 ? sine : -sine, cosine), centre, Radius);
}

bool ColliderShapeCircle::OverlapOnTriangle(const ColliderShapeTriangle& triangle) const {
  const Vec2 p0 = triangle.Point0, p1 = triangle.Point1, p2 = triangle.Point2;
  const float turn = cross(p1 - p0, p2 - p0);
  // Multiplying by the triangle's own turn makes the test work for corners in either order. It
  // finds a circle that lies inside without reaching an edge; the edge tests find the others.
  const auto within = [&](Vec2 from, Vec2 to) { return turn * cross(to - from, Center - from) > 0; };
  const auto meets = [&](Vec2 from, Vec2 to) { return segmentMeetsCircle(from, to, Center, Radius); };
  return (within(p0, p1) && within(p1, p2) && within(p2, p0)) || meets(p0, p1) || meets(p1, p2) || meets(p2, p0);
}

bool ColliderShapeCircle::HitByLine(const ColliderShapeLine& line, HitResult& result) const {
  const Vec2 along = unit(line.Point1 - line.Point0), toCentre = Center - line.Point0;
  const float length = std::sqrt(lengthSquared(line.Point1 - line.Point0)), foot = glm::dot(toCentre, along);
  // This is half the chord, squared. From (0,0) to (10,0), a centre at (5,3) with radius 5 has its
  // foot at 5 and 25 - (34 - 25) = 16 here, so the crossings are at 1 and 9. A segment wholly
  // inside the circle has none, although OverlapOnLine accepts it.
  const float squared = square(Radius) - (lengthSquared(toCentre) - square(foot));
  if (squared >= 0)
    for (const float t : {foot - std::sqrt(squared), foot + std::sqrt(squared)})
      if (t >= 0 && t <= length) result.Add(line.Point0 + t * along);
  return result.Num() > 0;
}

// --- Quad and triangle

void ColliderShapeQuad::UpdateParmeters(const ColliderShapeParamsBase* record, const Transform& transform) {
  auto* quad = dynamic_cast<const ColliderShapeQuadParams*>(record);
  if (!quad) return;
  Size = Vec2(transform.worldScale()) * quad->size;
  Position = placed(transform, quad->offset);
  Rotation = transform.rotation();
}

void ColliderShapeTriangle::UpdateParmeters(const ColliderShapeParamsBase* record, const Transform& transform) {
  auto* triangle = dynamic_cast<const ColliderShapeTriangleParams*>(record);
  if (!triangle) return;
  // The placed corners already carry scale and rotation, so a triangle keeps no rotation of its
  // own, unlike a quad.
  Point0 = placed(transform, triangle->Point0);
  Point1 = placed(transform, triangle->Point1);
  Point2 = placed(transform, triangle->Point2);
}

bool ColliderShapeTriangle::ContainPoint(Vec2 point) const {
  const auto side = [&](Vec2 from, Vec2 to) { return cross(to - from, point - from); };
  const auto [least, most] = std::minmax({side(Point0, Point1), side(Point1, Point2), side(Point2, Point0)});
  return least >= 0 || most <= 0;
}

bool ColliderShapeTriangle::CoverOnCircle(const ColliderShapeCircle& circle) const {
  const auto clear = [&](Vec2 from, Vec2 to) {
    // Distance to the endless lines is enough here, because the centre is already known to be
    // inside.
    return squaredDistanceToLine(from, to, circle.Center) >= square(circle.Radius);
  };
  return ContainPoint(circle.Center) && clear(Point0, Point1) && clear(Point1, Point2) && clear(Point2, Point0);
}

}  // namespace client
