/*
 * Reads angles and scale out of matrices and quaternions, turns points and cuts a way into pieces.
 * Angles read out are radians, while RotatePoint takes degrees and leaves the conversion to
 * QuaternionProxy. Matrix2Euler first finds one set of angles, then may swap it for the equivalent
 * one from the small helpers above it.
 */
#include "core/math/Vector3DUtils.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

#include "core/math/QuaternionProxy.h"
#include "platform/base/error.h"
#include "platform/base/geometry.h"

namespace client {

static constexpr float kPi = Vector3DUtils::MathPI;

float Vector3DUtils::GetAngle(Vec3 p, Vec3 q) { return arcCosine(glm::dot(p, q) / (glm::length(p) * glm::length(q))); }

// x, y and z turn the same way as x and z each by half a turn more and y mirrored.
static float halfTurned(float angle) { return angle > 0 ? angle - kPi : angle + kPi; }
static float mirrored(float angle) { return angle > 0 ? kPi - angle : -kPi - angle; }
// True for anything beyond a quarter turn: 100 degrees is 0.56 of a half turn and rounds to 1, 80
// is 0.44 and rounds to 0.
static bool isHalfTurn(float angle) { return std::fabs(std::nearbyint(angle / kPi)) == 1; }

Vec3 Vector3DUtils::Matrix2Euler(const Mat4& m1) {
  const float x = std::atan2(m1[1][2], m1[2][2]);
  const Mat4 m = m1 * rotation(quatFromAxis(-x * kRadiansToDegrees, {1, 0, 0}));  // without its turn about x
  // hypot is never negative, so y starts within a quarter turn either way. The swap below can take
  // it further: (170, 30, 0) in degrees becomes (-10, 150, 180).
  Vec3 angles(-x, std::atan2(-m[0][2], std::hypot(m[0][0], m[0][1])), std::atan2(-m[1][0], m[1][1]));
  // Half a turn about one of these is told by the other two axes.
  if (isHalfTurn(angles.z) || isHalfTurn(angles.x))
    angles = Vec3(halfTurned(angles.x), mirrored(angles.y), halfTurned(angles.z));
  return angles;
}

Vec3 Vector3DUtils::Matrix2scale(const Mat4& m) {
  // A length has no sign, so an axis mirrored with -2 comes out as 2.
  return {glm::length(Vec3(m[0])), glm::length(Vec3(m[1])), glm::length(Vec3(m[2]))};
}

Vec3 Vector3DUtils::Quaternion2euler(const Quat& quarternion) {
  const float x = quarternion.x, y = quarternion.y, z = quarternion.z, w = quarternion.w, t = x * y + z * w;
  // The result holds the turns about y, z and x in that order, unlike ToEulerAnglesExt, which
  // stores each under its own axis. Near a quarter turn about z, the turn about y takes the whole
  // rest.
  if (std::fabs(t) > 0.499f) return {std::copysign(2.f, t) * std::atan2(x, w), std::copysign(kPi / 2, t), 0};
  return {std::atan2(2 * (y * w - x * z), 1 - 2 * (y * y + z * z)), std::asin(2 * t),
          std::atan2(2 * (x * w - y * z), 1 - 2 * (x * x + z * z))};
}

Vec3 Vector3DUtils::RotatePoint(Vec3 aPoint, Vec3 rotation) {
  if (rotation == Vec3(0)) return aPoint;
  Quat turn;
  QuaternionProxy::FromEulerVector3D(turn, rotation);
  return turn * aPoint;
}

std::vector<Vec3> Vector3DUtils::Subdivide(Vec3 startVal, Vec3 endVal, int32_t numSegments) {
  if (numSegments > 1 << 16) throw OutOfRange("a way can't be cut into so many pieces");
  std::vector<Vec3> points;
  // Starts at 1, so startVal is left out: 0 to 10 in 4 pieces gives 2.5, 5, 7.5 and 10.
  for (int32_t i = 1; i < numSegments; ++i)
    points.push_back(startVal + (endVal - startVal) * float(i) / float(numSegments));
  // Added as given, free of rounding; for counts of 1 or less it is the only point.
  points.push_back(endVal);
  return points;
}

}  // namespace client
