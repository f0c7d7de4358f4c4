/*
 * Builds quaternions from axes and Euler angles and takes them apart again into angles, matrices
 * and text. Results go into the reference argument or are returned, and no state is kept. The two
 * conversions to Euler angles assume a quaternion of length 1, which Normalize can provide.
 */
#include "core/math/QuaternionProxy.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <numbers>

#include "platform/base/number.h"

namespace client {

double QuaternionProxy::GetMagnitude(const Quat& a) { return glm::length(glm::dquat(a)); }

void QuaternionProxy::Normalize(Quat& a, float val) {
  if (const double length = GetMagnitude(a); length > 0) a *= float(val / length);
}

Vec3 QuaternionProxy::RotatePoint(const Quat& a, Vec3 b) {
  // The conjugate is the inverse only at length 1; a quaternion of length 2 also makes the point 4
  // times longer.
  const Quat p = MultiplyVector(a, b) * glm::conjugate(a);
  return {p.x, p.y, p.z};
}

void QuaternionProxy::FromAxisAngle(Quat& a, Vec3 axis, float angle) {
  const double half = angle / 2.0;
  a = Quat(float(std::cos(half)), axis * float(std::sin(half)));
  // With an axis of length 2, a quarter turn comes out as about 127 degrees, since only the axis
  // part was stretched before this scaling.
  Normalize(a, 1);
}

Quat QuaternionProxy::GetRotationTo(Vec3 dest, Vec3 fallbackAxis) {
  // Close to -x the axis between the two directions is undefined. The fallback axis must be at
  // right angles to x, or half a turn about it misses -x.
  if (normalized(dest).x > -0.999999f) return rotationBetween({1, 0, 0}, dest);
  Quat half;
  FromAxisAngle(half, fallbackAxis, std::numbers::pi_v<float>);
  return half;
}

void QuaternionProxy::FromEulerAngles(Quat& a, float ax, float ay, float az) {
  a = Quat(glm::dquat(glm::dvec3(ax, ay, az)));
}

void QuaternionProxy::FromEulerVector3D(Quat& a, Vec3 b) {
  b *= kDegreesToRadians;
  FromEulerAngles(a, b.x, b.y, b.z);
}

void QuaternionProxy::ToEulerAngles(const Quat& a, Vec3& target) {
  const float x = a.x, y = a.y, z = a.z, w = a.w;
  // The clamp below catches rounding just beyond 1, where asin would give not-a-number.
  target = Vec3(std::atan2(2 * (y * z + x * w), 1 - 2 * (x * x + y * y)),
                std::asin(std::clamp(2 * (y * w - x * z), -1.f, 1.f)),
                std::atan2(2 * (x * y + z * w), 1 - 2 * (y * y + z * z)));
}

void QuaternionProxy::ToEulerAnglesExt(const Quat& a, Vec3& target) {
  // t is half the sine of the turn about z, so the limit of 0.4999 is passed at about 88.9
  // degrees.
  const float x = a.x, y = a.y, z = a.z, w = a.w, t = x * y + z * w;
  constexpr float quarter = std::numbers::pi_v<float> / 2;
  // Near a quarter turn about z, turns about x and y are the same; y takes it all.
  if (std::fabs(double(t)) > 0.4999)
    target = Vec3(0, std::copysign(2.f, t) * std::atan2(x, w), std::copysign(quarter, t));
  else
    target = Vec3(std::atan2(2 * (x * w - y * z), 1 - 2 * (x * x + z * z)),
                  std::atan2(2 * (y * w - x * z), 1 - 2 * (y * y + z * z)), std::asin(2 * t));
}

void QuaternionProxy::ToMatrix3D(const Quat& a, Mat4& target) {
  // mat3_cast has 1 - 2 * (...) on its diagonal; adding the squared length minus 1 makes it scale
  // like the other entries. At length 1 this adds 0.
  target = Mat4(glm::mat3_cast(a) + Mat3(glm::dot(a, a) - 1));
}

void QuaternionProxy::ToRawData(const Quat& a, std::span<double, 16> target, bool exclude4thRow) {
  Mat4 matrix;
  ToMatrix3D(a, matrix);
  // glm indexes by column first, so the swap here is what makes the output run row by row.
  for (int row = 0; row < (exclude4thRow ? 3 : 4); ++row)
    for (int column = 0; column < 4; ++column) target[size_t(row * 4 + column)] = matrix[column][row];
}

std::string QuaternionProxy::ToString(const Quat& a) {
  return "{x : " + toText(a.x) + " y : " + toText(a.y) + " z : " + toText(a.z) + " w : " + toText(a.w) + "}";
}

}  // namespace client
