/*
 * Implements the vector, rotation, matrix, ray and box arithmetic on top of glm, as free functions
 * that share no state. Input without a direction is settled in one place: the normalizing
 * functions turn it into an exact zero vector, and the functions that build rotations compare with
 * that zero and fall back to a fixed result instead of spreading NaN. Rays and planes meet through
 * signedDistance, where a plane holds the points with dot(normal, p) + distance = 0. Boxes are
 * stored as centre and half size; most box functions work on the corners and come back through
 * boundsBetween.
 */
#include "platform/base/geometry.h"

#include <algorithm>
#include <cmath>
#include <glm/ext/matrix_clip_space.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/matrix.hpp>

namespace platform {

static constexpr float kShortest = 1e-5f;  // a vector shorter than this has no direction

float arcCosine(float v) { return std::acos(std::clamp(v, -1.f, 1.f)); }

// --- Vectors

template <class V>
static V unit(V v) {
  const float length = glm::length(v);
  // A NaN length fails this comparison as well, so it also ends as the zero vector.
  return length > kShortest ? v / length : V(0);
}

Vec2 normalized(Vec2 v) { return unit(v); }
Vec3 normalized(Vec3 v) { return unit(v); }
Vec4 normalized(Vec4 v) { return unit(v); }
float lengthSquared(Vec2 v) { return glm::dot(v, v); }
float lengthSquared(Vec3 v) { return glm::dot(v, v); }

// The cross product's length is |a||b|sin and the dot product |a||b|cos, so the lengths cancel and
// the inputs need not be normalized: (1, 0, 0) and (0, 2, 0) give atan2(2, 0), which is 90
// degrees.
float angleBetween(Vec3 a, Vec3 b) {
  // Exact for small angles, too, where the inverse cosine is not.
  return std::atan2(glm::length(glm::cross(a, b)), glm::dot(a, b)) * kRadiansToDegrees;
}

float lerpUnclamped(float a, float b, float t) { return a + (b - a) * t; }
Vec2 lerpUnclamped(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }
Vec3 lerpUnclamped(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }
Vec4 lerpUnclamped(Vec4 a, Vec4 b, float t) { return a + (b - a) * t; }

// The ends are met exactly.
template <class T>
static T between(const T& a, const T& b, float t) {
  // The formula alone can miss b: from 1e8 to 1 with t = 1, b - a rounds to -1e8 and the sum is 0,
  // not 1. A NaN t passes both tests and gives NaN.
  return t <= 0 ? a : t >= 1 ? b : lerpUnclamped(a, b, t);
}

float lerp(float a, float b, float t) { return between(a, b, t); }
Vec2 lerp(Vec2 a, Vec2 b, float t) { return between(a, b, t); }
Vec3 lerp(Vec3 a, Vec3 b, float t) { return between(a, b, t); }
Vec4 lerp(Vec4 a, Vec4 b, float t) { return between(a, b, t); }
Color lerp(const Color& a, const Color& b, float t) {
  const Vec4 c = between(Vec4(a), Vec4(b), t);
  return {c.r, c.g, c.b, c.a};
}

Vec3 slerp(Vec3 a, Vec3 b, float t) {
  const float lengthA = glm::length(a), lengthB = glm::length(b);
  if (t <= 0) return a;
  if (t >= 1) return b;
  // Without a direction at one end there is no turn to take, so the way is a straight line.
  if (lengthA <= kShortest || lengthB <= kShortest) return lerpUnclamped(a, b, t);
  // Direction and length are blended apart. From (2, 0, 0) to (0, 4, 0) at t = 0.5 the turn is 45
  // degrees and the length 3, about (2.12, 2.12, 0). Quat takes w first, so Quat(1, 0, 0, 0) is no
  // turn.
  const Quat turn = slerp(Quat(1, 0, 0, 0), rotationBetween(a, b), t);
  return turn * (a / lengthA) * lerpUnclamped(lengthA, lengthB, t);
}

// The tolerance grows with the values: at a million it is about 1, so 1000000 and 1000000.5 are
// equal. The fixed floor is what lets 0 equal 0, as the comparison is strict. Two equal infinities
// count as different, because their difference is NaN.
bool approximately(float a, float b) {
  return std::fabs(b - a) < std::max(1e-6f * std::max(std::fabs(a), std::fabs(b)), 1e-44f);
}
bool approximately(Vec2 a, Vec2 b) { return lengthSquared(a - b) < kShortest * kShortest; }
bool approximately(Vec3 a, Vec3 b) { return lengthSquared(a - b) < kShortest * kShortest; }
// The tolerance is relative for each element, so a 0 in one matrix and a rounding remainder such
// as 1e-8 in the other make them differ.
bool approximately(const Mat4& a, const Mat4& b) {
  for (int column = 0; column < 4; ++column)
    for (int row = 0; row < 4; ++row)
      if (!approximately(a[column][row], b[column][row])) return false;
  return true;
}

// --- Rotations

Quat quatFromEuler(Vec3 degrees) {
  const Vec3 half = degrees * (kDegreesToRadians / 2);
  const float cx = std::cos(half.x), sx = std::sin(half.x), cy = std::cos(half.y), sy = std::sin(half.y),
              cz = std::cos(half.z), sz = std::sin(half.z);
  // The product y * x * z.
  return Quat(cy * cx * cz + sy * sx * sz, cy * sx * cz + sy * cx * sz, sy * cx * cz - cy * sx * sz,
              cy * cx * sz - sy * sx * cz);
}

// Reads the angles off the matrix of y * x * z, where m12 is -sin x, m02 and m22 are sin y and cos
// y times cos x, and m10 and m11 are sin z and cos z times cos x. As cosX is taken as positive, x
// comes out within 90 degrees of level: an input of (100, 0, 0) returns as (80, 180, 180), the
// same rotation.
Vec3 eulerFromQuat(const Quat& rotation) {
  // The element formulas below hold only for unit length.
  const Quat q = normalized(rotation);
  // Elements (row, column) of the rotation's matrix.
  const float m02 = 2 * (q.x * q.z + q.w * q.y), m22 = 1 - 2 * (q.x * q.x + q.y * q.y);
  const float m10 = 2 * (q.x * q.y + q.w * q.z), m11 = 1 - 2 * (q.x * q.x + q.z * q.z);
  const float m12 = 2 * (q.y * q.z - q.w * q.x);
  const float cosX = std::hypot(m02, m22);
  Vec3 angles(std::atan2(-m12, cosX), 0, 0);
  // Near zero, m02, m22, m10 and m11 are little more than rounding noise, and angles taken from
  // them would jump about.
  if (cosX > 1e-5f) {
    angles.y = std::atan2(m02, m22);
    angles.z = std::atan2(m10, m11);
  } else {
    // Straight up or down: turning about y and z is the same, y takes it all.
    angles.y = std::atan2(2 * (q.w * q.y - q.x * q.z), 1 - 2 * (q.y * q.y + q.z * q.z));
  }
  angles *= kRadiansToDegrees;
  for (int i = 0; i < 3; ++i) {
    if (angles[i] < 0) angles[i] += 360;
    // A tiny negative angle such as -1e-6 rounds to exactly 360 when 360 is added; this keeps the
    // result below 360.
    if (angles[i] >= 360) angles[i] = 0;
  }
  return angles;
}

Quat quatFromAxis(float degrees, Vec3 axis) {
  const float half = degrees * (kDegreesToRadians / 2);
  const Vec3 v = normalized(axis);
  return v == Vec3(0) ? Quat(1, 0, 0, 0) : Quat(std::cos(half), v * std::sin(half));
}

Quat lookRotation(Vec3 forward, Vec3 up) {
  const Vec3 z = normalized(forward);
  if (z == Vec3(0)) return Quat(1, 0, 0, 0);
  // Builds a right-handed set of axes: x is up cross z, and y then follows from z and x, so only z
  // keeps the given direction exactly. Forward (1, 0, 0) with up (0, 1, 0) gives x = (0, 0, -1)
  // and y = (0, 1, 0).
  const Vec3 x = normalized(glm::cross(up, z));
  // `up` is zero or parallel to `forward` and cannot fix the roll, so the shortest turn from +z
  // decides it.
  if (x == Vec3(0)) return rotationBetween({0, 0, 1}, z);
  return glm::quat_cast(Mat3(x, glm::cross(z, x), z));
}

Quat rotationBetween(Vec3 from, Vec3 to) {
  const Vec3 a = normalized(from), b = normalized(to);
  if (a == Vec3(0) || b == Vec3(0)) return Quat(1, 0, 0, 0);
  const float cosine = glm::dot(a, b);
  // For an angle v between them, (1 + cos v, a cross b) is a multiple of (cos v/2, axis * sin
  // v/2), so normalizing halves the angle without trigonometry. From x to y it is (1, 0, 0, 1), a
  // quarter turn about z. Near opposite directions both parts vanish, hence the limit.
  if (cosine > -0.999999f) return glm::normalize(Quat(1 + cosine, glm::cross(a, b)));
  // Half a turn: about any axis at a right angle.
  Vec3 axis = normalized(glm::cross(Vec3(1, 0, 0), a));
  // The first try fails when `a` itself lies along x.
  if (axis == Vec3(0)) axis = normalized(glm::cross(Vec3(0, 1, 0), a));
  return Quat(0, axis);
}

Quat slerp(const Quat& a, const Quat& b, float t) { return glm::slerp(a, b, std::clamp(t, 0.f, 1.f)); }

float angleBetween(const Quat& a, const Quat& b) {
  const Quat turn = b * glm::conjugate(a);
  // q and -q are the same rotation. Without fabs, a turn with w = -1 would count as 360 degrees
  // instead of 0.
  return 2 * std::atan2(glm::length(Vec3(turn.x, turn.y, turn.z)), std::fabs(turn.w)) * kRadiansToDegrees;
}

Quat normalized(const Quat& q) {
  const float length = glm::length(q);
  return length > kShortest ? q / length : Quat(1, 0, 0, 0);
}

// --- Matrices

Mat4 translation(Vec3 offset) {
  Mat4 m(1);
  m[3] = Vec4(offset, 1);
  return m;
}

Mat4 rotation(const Quat& q) { return glm::mat4_cast(q); }

Mat4 scaling(Vec3 scale) {
  Mat4 m(1);
  for (int i = 0; i < 3; ++i) m[i][i] = scale[i];
  return m;
}

Mat4 transformMatrix(Vec3 position, const Quat& rotation, Vec3 scale) {
  Mat4 m = glm::mat4_cast(rotation);
  // Scaling the columns equals multiplying by a scale matrix on the right, so the scale acts
  // before the rotation.
  for (int i = 0; i < 3; ++i) m[i] *= scale[i];
  m[3] = Vec4(position, 1);
  return m;
}

Mat4 inverse(const Mat4& m) {
  const Mat4 result = glm::inverse(m);
  // With a determinant of zero the division inside glm leaves infinities or NaN, and that is how a
  // singular matrix is recognized.
  for (int column = 0; column < 4; ++column)
    for (int row = 0; row < 4; ++row)
      if (!std::isfinite(result[column][row])) return Mat4(0);
  return result;
}

Vec3 transformPoint(const Mat4& m, Vec3 point) {
  const Vec4 p = m * Vec4(point, 1);
  // A w of 0 has no finite point to divide to; x, y and z are returned as they are.
  return p.w == 1 || p.w == 0 ? Vec3(p) : Vec3(p) / p.w;
}

// The 3x3 part leaves out the movement. The result keeps the matrix's scale and is not normalized.
Vec3 transformDirection(const Mat4& m, Vec3 direction) { return Mat3(m) * direction; }

Mat4 perspective(float verticalFieldOfView, float aspect, float near, float far) {
  return glm::perspectiveRH_NO(verticalFieldOfView * kDegreesToRadians, aspect, near, far);
}

Mat4 ortho(float left, float right, float bottom, float top, float near, float far) {
  return glm::orthoRH_NO(left, right, bottom, top, near, far);
}

// --- Rays, planes, boxes

bool raycast(const Plane& plane, const Ray& ray, float& distance) {
  const float speed = glm::dot(ray.direction, plane.normal);
  if (approximately(speed, 0)) return false;
  // Solves signedDistance(origin + d * direction) = 0. From (0, 6, 0) along (0, -2, 0) to the
  // plane y = 0 it is -6 / -2 = 3.
  const float d = -signedDistance(plane, ray.origin) / speed;
  // Written this way round so that NaN is refused too. An origin on the plane gives 0 and is no
  // hit.
  if (!(d > 0)) return false;
  distance = d;
  return true;
}

bool raycast(const Bounds& box, const Ray& ray, float& distance) {
  // The ray is cut down to the stretch that lies between the two faces on each axis. Starting at 0
  // drops what is behind the origin and yields 0 from inside.
  float enter = 0, leave = INFINITY;
  const Vec3 low = box.min(), high = box.max();
  for (int i = 0; i < 3; ++i) {
    // Dividing by this zero could give 0 / 0 for an origin on a face, so a ray parallel to the
    // faces is tested by position alone.
    if (ray.direction[i] == 0) {
      if (ray.origin[i] < low[i] || ray.origin[i] > high[i]) return false;
      continue;
    }
    const float a = (low[i] - ray.origin[i]) / ray.direction[i], b = (high[i] - ray.origin[i]) / ray.direction[i];
    enter = std::max(enter, std::min(a, b));
    leave = std::min(leave, std::max(a, b));
  }
  if (enter > leave) return false;
  distance = enter;
  return true;
}

Plane planeThrough(Vec3 point, Vec3 normal) {
  // A normal without length gives a plane with a zero normal, which raycast never hits.
  const Vec3 n = normalized(normal);
  return {n, -glm::dot(n, point)};
}

// Swapping b and c turns the normal round; three points on one line give a zero normal.
Plane planeThrough(Vec3 a, Vec3 b, Vec3 c) { return planeThrough(a, glm::cross(b - a, c - a)); }

float signedDistance(const Plane& plane, Vec3 point) { return glm::dot(plane.normal, point) + plane.distance; }

Bounds boundsBetween(Vec3 min, Vec3 max) { return {(min + max) * 0.5f, (max - min) * 0.5f}; }

Bounds boundsOf(std::span<const Vec3> points) {
  if (points.empty()) return {};
  // Starting from the first point rather than from zero keeps the origin out of the box.
  Vec3 low = points[0], high = points[0];
  for (Vec3 p : points) {
    low = glm::min(low, p);
    high = glm::max(high, p);
  }
  return boundsBetween(low, high);
}

// The box that boundsOf returns for no points is a point at the origin, so merging it in stretches
// the result to there.
Bounds merged(const Bounds& a, const Bounds& b) {
  return boundsBetween(glm::min(a.min(), b.min()), glm::max(a.max(), b.max()));
}

bool contains(const Bounds& box, Vec3 point) {
  const Vec3 low = box.min(), high = box.max();
  return point.x >= low.x && point.y >= low.y && point.z >= low.z && point.x <= high.x && point.y <= high.y &&
         point.z <= high.z;
}

bool intersects(const Bounds& a, const Bounds& b) {
  const Vec3 lowA = a.min(), highA = a.max(), lowB = b.min(), highB = b.max();
  return lowA.x <= highB.x && highA.x >= lowB.x && lowA.y <= highB.y && highA.y >= lowB.y && lowA.z <= highB.z &&
         highA.z >= lowB.z;
}

// Moves the centre like a point and sums the absolute columns times the half sizes, which gives
// the reach of the farthest corner without visiting all eight. A quarter turn about z makes half
// sizes (1, 2, 3) into (2, 1, 3).
Bounds transformed(const Mat4& m, const Bounds& box) {
  Four center = load(m[3]), extents{};
  for (int i = 0; i < 3; ++i) {
    center += load(m[i]) * box.center[i];
    extents += __builtin_elementwise_abs(load(m[i])) * box.extents[i];
  }
  if (center[3] != 1 && center[3] != 0) center /= center[3];
  return {{center[0], center[1], center[2]}, {extents[0], extents[1], extents[2]}};
}

}  // namespace platform
