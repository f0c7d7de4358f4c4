/*
 * Computes rounding, interpolation, angles, random points and ray, triangle and grid tests,
 * keeping no state here. The yaw-like helpers make a unit vector, take one component as a cosine
 * and let a sign test choose the side in turn(). The grid lookup returns 0 for places outside
 * before it checks its heights and may throw.
 */
#include "core/math/MathEx.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/matrix_access.hpp>

#include "core/Errors.h"

namespace client {

// --- Whole numbers

int32_t MathEx::CeilToInt(float v) {
  return truncate(MathConsts::IsZero(std::fmod(v, 1.f)) ? double(v) : double(v) + 1);
}

float MathEx::Modf(float x, float min, float max) {
  // Truncation goes towards zero, so an x below min can still be up to one range too low, which
  // the next line mends: -400 in 0 to 360 becomes -40, then 320. The bounds must differ.
  const float range = max - min, y = x - range * float(truncate((x - min) / range));
  return y < min ? y + range : y;
}

int32_t MathEx::iWrap(int32_t val, int32_t hi) {
  if (hi == 0) return 0;
  // In 64 bits, since the lowest int32_t % -1 would overflow in 32.
  const int64_t rest = int64_t(val) % hi;
  return int32_t(rest < 0 ? (rest + hi) % hi : rest);
}

int32_t MathEx::GetMore2PowNumber(int32_t num) {
  return num < 1 || num > 32768 ? -1 : std::max(2, int32_t(std::bit_ceil(uint32_t(num))));
}

int32_t MathEx::GetNear2PowNumber(int32_t num) {
  const int32_t more = GetMore2PowNumber(num);
  // -1 is handed on as it is, because halving it would give 0 and hide the failure.
  return more < 0 ? more : more / 2;
}

// Taking 1 off first keeps exact powers in place: 8 gives the width of 7, which is 3, and 9 gives
// 4.
int32_t MathEx::GetFloorLog2Num(int32_t num) { return num <= 2 ? 1 : int32_t(std::bit_width(uint32_t(num - 1))); }

float MathEx::Log10(float v) { return std::log10(v); }

// --- Interpolation

// The difference of two whole numbers of 32 bits always fits into one of 64.
static float lerpWhole(int64_t v1, int64_t v2, float t) {
  return t <= 0 ? float(v1) : t >= 1 ? float(v2) : float(v2 - v1) * t + float(v1);
}
float MathEx::LerpInt(int32_t v1, int32_t v2, float t) { return lerpWhole(v1, v2, t); }
float MathEx::LerpUInt(uint32_t v1, uint32_t v2, float t) { return lerpWhole(v1, v2, t); }

float MathEx::SmoothStep(float min, float max, float x) {
  // These two returns also keep equal bounds away from the division below.
  if (x <= min) return 0;
  if (x >= max) return 1;
  const float u = (x - min) / (max - min);
  return u * u * (3 - 2 * u);
}

// --- Directions and angles

// The angle with this cosine, turned the one way or the other.
static float turn(float cosine, bool positive) { return positive ? arcCosine(cosine) : -arcCosine(cosine); }

float MathEx::CalYRotateByVectorXZ(Vec3 dir) {
  // The height goes before the scaling, so that z alone is the cosine of the yaw. Straight along
  // -z, x is 0 and the result is plus half a turn.
  const Vec3 d = normalized(Vec3(dir.x, 0, dir.z));
  return turn(d.z, d.x >= 0);
}

float MathEx::CalZRotateByVectorXY(Vec3 dir) {
  const Vec3 d = normalized(Vec3(dir.x, dir.y, 0));
  return turn(d.y, !(d.x >= 0));
}

float MathEx::CalYRotateDirectionXZ(float x, float z, float x1, float z1) {
  // The sign comes from the cross product of the two positions about the world's origin, so moving
  // both points alike can flip it.
  return turn(normalized(Vec2(x - x1, z - z1)).x, x * z1 - z * x1 < 0);
}

float MathEx::CalYRotateDirectionXY(float x, float y, float x1, float y1) {
  return turn(normalized(Vec2(x - x1, y - y1)).x, x * y - x1 * y1 < 0);
}

Vec3 MathEx::CalVector3DXYZByYRotate(float y) {
  const float angle = y * kDegreesToRadians;
  return {std::cos(angle), 0, -std::sin(angle)};
}

Vec3 MathEx::CalVectorDirectionXZ(float x, float z, float x1, float z1, Vec3 vDir) {
  // The height joins the unscaled way, so it weighs less the further apart the points are.
  return normalized(Vec3(x - x1, vDir.y, z - z1));
}

float MathEx::GetMinRotateAngleNumber(float nOld, float nNew) {
  const float d = nNew - nOld;
  // One turn at most is added or taken off: 350 to 10 gives 370, but angles more than 540 apart
  // stay over half a turn apart.
  return d > 180 ? nNew - 360 : d < -180 ? nNew + 360 : nNew;
}

float MathEx::GetAngle(Vec2 potA, Vec2 potB) {
  // The difference isn't folded back: directions at 170 and -170 degrees give 340, not 20.
  return std::fabs(std::atan2(potA.y, potA.x) - std::atan2(potB.y, potB.x));
}

Vec3 MathEx::CalNormal(Vec3 a, Vec3 b, Vec3 c) { return normalized(glm::cross(a - b, c - b)); }

// --- Points on circles, ovals and lines

Vec2 MathEx::ComputeBallPosRad(Vec2 center, float fR, float fRad) {
  return center + fR / 2 * Vec2(std::cos(fRad), std::sin(fRad));
}

Vec2 MathEx::ComputeBallPos(float x1, float y1, float x0, float y0, float fRad) {
  const Vec2 a(x1, y1), b(x0, y0);
  return ComputeBallPosRad((a + b) * 0.5f, glm::distance(a, b), fRad);
}

float MathEx::CalOvalY(float x, float a, float b) { return b * std::sin(std::acos(x / a)); }

float MathEx::MoveFromLine(Vec3 v0, Vec3 v1, float x) { return v0.z + (x - v0.x) * ((v1.z - v0.z) / (v1.x - v0.x)); }

Vec3 MathEx::GetTriPoint(Vec3 a, Vec3 b, float fABAngle, float fACLen) {
  // Dropping z measures the way in the xy plane, where a and b must differ. Here the angle is in
  // radians.
  const Vec2 way = b - a;
  return a + Vec3(way * fACLen / glm::length(way), std::sin(fABAngle) * fACLen);
}

Vec3 MathEx::GetTriPointByAbBc90(Vec3 a, Vec3 b, float fABAngle) {
  const float h = glm::distance(a, b) * std::tan(fABAngle * kDegreesToRadians);
  // atan forgets which way ab runs, so for angles between 0 and 90 the corner lies on the +z side:
  // a = (0, 0, 0), b = (4, 0, 0) and 45 degrees give (4, 0, 4).
  const float slope = std::atan((a.z - b.z) / (a.x - b.x));
  return {b.x - h * std::sin(slope), 0, b.z + h * std::cos(slope)};
}

// --- Random points. Braces take the numbers in order, so that a seed gives the same points with every compiler.

Vec2 MathEx::RandomSpherePointXZ(float fR, float cx, float cz) {
  return Vec2{randomFloat(-fR, fR), randomFloat(-fR, fR)} + Vec2(cx, cz);
}

Vec3 MathEx::RandomInsideUnitCircle() { return Vec3{randomFloat(-1, 1), randomFloat(-1, 1), randomFloat(-1, 1)}; }

Vec3 MathEx::GetSphereRandomPoint(float fR, Vec3 center) {
  const Vec3 v = RandomInsideUnitCircle();
  // The cube's y serves as z. Each point still draws three random numbers, so drawing fewer would
  // shift all later points of a seed.
  return center + fR * Vec3(v.x, 0, v.y);
}

// --- Planes, rays, triangles

bool MathEx::GetRayCastPoint(const Plane& p, const Ray& ray, Vec3& vOut) {
  float distance;
  if (!raycast(p, ray, distance)) return false;
  vOut = ray.origin + ray.direction * distance;
  return true;
}

float MathEx::IntersectPlane(const Plane& p, Vec3 rayorg, Vec3 rayDir) {
  const float speed = glm::dot(p.normal, rayDir);
  // From a height of 6 above the ground, a rayDir of (0, -2, 0) gives -6 / -2 = 3. A plane exactly
  // one length behind also gives -1.
  return std::fabs(speed) < MathConsts::epsilon ? -1 : -signedDistance(p, rayorg) / speed;
}

bool MathEx::SegmentsIntr(Vec3 a, Vec3 b, Vec3 c, Vec3 d) {
  const Vec3 ab = b - a, cd = d - c;
  const float area = ab.z * cd.x - ab.x * cd.z;
  if (area == 0) return false;
  // Where the lines cross.
  const float x = ((c.z - a.z) * ab.x * cd.x + a.x * ab.z * cd.x - c.x * ab.x * cd.z) / area;
  const float z = -((c.x - a.x) * ab.z * cd.z + a.z * ab.x * cd.z - c.z * ab.z * cd.x) / area;
  // Zero or less between the ends, whichever is larger: 3 between 5 and 2 gives -2 * 1. Both axes
  // are tested below because a segment along z has a single x, which says nothing about its ends.
  const auto within = [](float v, float from, float to) { return (v - from) * (v - to) <= 0; };
  return within(x, a.x, b.x) && within(z, a.z, b.z) && within(x, c.x, d.x) && within(z, c.z, d.z);
}

bool MathEx::PointInTriangle(Vec3 A, Vec3 B, Vec3 C, Vec3 P) {
  const Vec3 ac = C - A, ab = B - A, ap = P - A;
  const float cc = glm::dot(ac, ac), cb = glm::dot(ac, ab), cp = glm::dot(ac, ap);
  const float bb = glm::dot(ab, ab), bp = glm::dot(ab, ap);
  const float scale = 1 / (cc * bb - cb * cb);
  // P is A + u * ac + v * ab; the part of ap that leaves the plane drops out of the dot products.
  // With legs of 4 along x and z, a point 1 along each gets u = v = 0.25.
  const float u = (bb * cp - cb * bp) * scale, v = (cc * bp - cb * cp) * scale;
  return u >= 0 && v >= 0 && u + v <= 1;
}

bool MathEx::IntersectTriangle(Vec3 direction, Vec3 origin, Vec3 v0, Vec3 v1, Vec3 v2) {
  const Vec3 e1 = v1 - v0, e2 = v2 - v0, p = glm::cross(direction, e2);
  const float det = glm::dot(e1, p), size = std::fabs(det);
  // size grows with the direction's length and the triangle's area, so small triangles count as
  // parallel too: legs of 0.005 hit head-on by a unit direction give 0.000025.
  if (size < 0.0001f) return false;
  // Turning s round for a negative det makes u and v positive on a hit from either side; they are
  // compared with size instead of being divided by it.
  const Vec3 s = det > 0 ? origin - v0 : v0 - origin;
  const float u = glm::dot(s, p), v = glm::dot(direction, glm::cross(s, e1));
  return u >= 0 && v >= 0 && u + v <= size;
}

Mat4 MathEx::GetShadowMatrix(const Plane& p, Vec4 l) {
  const Vec4 plane(p.normal, p.distance);
  // A point v becomes dot(plane, l) * v - l * dot(plane, v), so points on the plane stay put once
  // divided by w. With the ground y = 0 and l = (1, 1, 0, 0), (0, 2, 0) lands on (-2, 0, 0).
  return Mat4(glm::dot(plane, l)) - glm::outerProduct(l, plane);
}

float MathEx::GetSmoothHeight(float fX, float fZ, int32_t nW, int32_t nH, std::span<const float> fHeights) {
  // Written as a negation so that not-a-number is turned away too. Past this line nW and nH are at
  // least 2, and the next column and row exist.
  if (!(fX >= 0 && fZ >= 0 && fX < float(nW - 1) && fZ < float(nH - 1))) return 0;
  if (fHeights.size() < size_t(nW) * size_t(nH)) throw OutOfRanceError("a grid with fewer heights than places: ");
  const size_t column = size_t(fX), row = size_t(fZ);
  const auto height = [&](size_t i, size_t j) { return fHeights[column + i + (row + j) * size_t(nW)]; };
  const float x = fX - float(column), z = fZ - float(row);
  // Each cell is two triangles, parted by the diagonal between its other corners.
  const float h01 = height(0, 1), h10 = height(1, 0);
  if (x + z < 1) return height(0, 0) + z * (h01 - height(0, 0)) + x * (h10 - height(0, 0));
  return height(1, 1) + (1 - z) * (h10 - height(1, 1)) + (1 - x) * (h01 - height(1, 1));
}

}  // namespace client
