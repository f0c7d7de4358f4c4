// Vector3DUtils: Euler angles of matrices and quaternions, points turned by them, and angles between vectors. Angles
// are radians unless a comment says degrees. Any thread.
#pragma once

#include <cstdint>
#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

struct Vector3DUtils {
  static constexpr float MathPI = 3.1415927f;

  // Not-a-number when one of them has no length.
  static float GetAngle(Vec3 p, Vec3 q);
  // A turn about x alone comes out with the opposite sign.
  static Vec3 Matrix2Euler(const Mat4& m1);
  static Vec3 Matrix2scale(const Mat4& m);
  // The angles about y, z and x, in this order.
  static Vec3 Quaternion2euler(const Quat& quarternion);
  // Turns the point by degrees about x, then y, then z.
  static Vec3 RotatePoint(Vec3 aPoint, Vec3 rotation);
  // The ends of that many equal pieces of the way; at least one.
  static std::vector<Vec3> Subdivide(Vec3 startVal, Vec3 endVal, int32_t numSegments);
};

}  // namespace client
