// Functions on the types of math.h. Angles are degrees, except where a name says radians.
#pragma once

#include <span>

#include "platform/base/four.h"
#include "platform/base/math.h"

namespace platform {

inline constexpr float kDegreesToRadians = 0.017453292f;
inline constexpr float kRadiansToDegrees = 57.29578f;

// The inverse cosine in radians; a value that rounding brought beyond -1..1 counts as that end.
float arcCosine(float v);

// --- Vectors

// Unit length; zero when it is shorter than 1e-5.
Vec2 normalized(Vec2 v);
Vec3 normalized(Vec3 v);
Vec4 normalized(Vec4 v);
float lengthSquared(Vec2 v);
float lengthSquared(Vec3 v);
// Between 0 and 180; 0 when one of them has no length.
float angleBetween(Vec3 a, Vec3 b);

// From a to b; t is kept within 0..1.
float lerp(float a, float b, float t);
Vec2 lerp(Vec2 a, Vec2 b, float t);
Vec3 lerp(Vec3 a, Vec3 b, float t);
Vec4 lerp(Vec4 a, Vec4 b, float t);
Color lerp(const Color& a, const Color& b, float t);
// The same for any t.
float lerpUnclamped(float a, float b, float t);
Vec2 lerpUnclamped(Vec2 a, Vec2 b, float t);
Vec3 lerpUnclamped(Vec3 a, Vec3 b, float t);
Vec4 lerpUnclamped(Vec4 a, Vec4 b, float t);
// Turns from a to b by t (within 0..1); the length goes along.
Vec3 slerp(Vec3 a, Vec3 b, float t);

// Equal but for rounding: within a millionth of the larger one, and near zero within a few smallest steps.
bool approximately(float a, float b);
// Closer than 1e-5.
bool approximately(Vec2 a, Vec2 b);
bool approximately(Vec3 a, Vec3 b);
bool approximately(const Mat4& a, const Mat4& b);  // every element as approximately(float, float)

// --- Rotations

// Turns about z first, then x, then y.
Quat quatFromEuler(Vec3 degrees);
// Each angle in 0..360.
Vec3 eulerFromQuat(const Quat& rotation);
Quat quatFromAxis(float degrees, Vec3 axis);
// Looks along `forward` with its y axis as near to `up` as it gets; none for a forward without length.
Quat lookRotation(Vec3 forward, Vec3 up = {0, 1, 0});
// The shortest turn that brings one direction to the other.
Quat rotationBetween(Vec3 from, Vec3 to);
// Takes the shorter way; t is kept within 0..1.
Quat slerp(const Quat& a, const Quat& b, float t);
float angleBetween(const Quat& a, const Quat& b);
Quat normalized(const Quat& q);  // none for one without length

// --- Matrices

Mat4 translation(Vec3 offset);
Mat4 rotation(const Quat& q);
Mat4 scaling(Vec3 scale);
// Scales, then rotates, then moves.
Mat4 transformMatrix(Vec3 position, const Quat& rotation, Vec3 scale);
// a * b in half the time, for two that only move, turn, scale and shear.
inline Mat4 affineProduct(const Mat4& a, const Mat4& b) {
  const Four x = load(a[0]), y = load(a[1]), z = load(a[2]);
  Mat4 out;
  for (int i = 0; i < 4; ++i) store(&out[i].x, x * b[i].x + y * b[i].y + z * b[i].z);
  out[3] += a[3];
  return out;
}
// Zero for a matrix that has no inverse.
Mat4 inverse(const Mat4& m);
Vec3 transformPoint(const Mat4& m, Vec3 point);  // divided by w where the matrix projects
Vec3 transformDirection(const Mat4& m, Vec3 direction);

// Projections of a view space that looks along -z; depth goes from -1 (near) to 1 (far).
Mat4 perspective(float verticalFieldOfView, float aspect, float near, float far);
Mat4 ortho(float left, float right, float bottom, float top, float near, float far);

// --- Rays, planes, boxes

// True when the ray meets the plane ahead of its origin; then `distance` is how far, in lengths of its direction.
bool raycast(const Plane& plane, const Ray& ray, float& distance);
// True when the ray meets or starts in the box; `distance` is 0 inside.
bool raycast(const Bounds& box, const Ray& ray, float& distance);
Plane planeThrough(Vec3 point, Vec3 normal);
Plane planeThrough(Vec3 a, Vec3 b, Vec3 c);
// Positive on the side that the normal shows to.
float signedDistance(const Plane& plane, Vec3 point);

Bounds boundsBetween(Vec3 min, Vec3 max);
// The box around all points; at the origin without size for none.
Bounds boundsOf(std::span<const Vec3> points);
Bounds merged(const Bounds& a, const Bounds& b);
bool contains(const Bounds& box, Vec3 point);
// Boxes that only touch intersect too.
bool intersects(const Bounds& a, const Bounds& b);
// The box around a box that was moved by a matrix.
Bounds transformed(const Mat4& m, const Bounds& box);

}  // namespace platform
