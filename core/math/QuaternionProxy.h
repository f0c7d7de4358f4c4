// QuaternionProxy: quaternions from and to axes, Euler angles and matrices. Angles are radians; what takes a quaternion
// that is no constant changes it. Any thread.
#pragma once

#include <span>
#include <string>

#include "core/Platform.h"
#include "platform/base/geometry.h"

namespace client {

struct QuaternionProxy {
  static void IDENTITY(Quat& a) { a = Quat(1, 0, 0, 0); }
  static void CopyFrom(Quat& a, const Quat& b) { a = b; }
  static Quat Clone(const Quat& a) { return a; }

  static double GetMagnitude(const Quat& a);
  // To the length val; one without length stays.
  static void Normalize(Quat& a, float val);
  // c happens first, then b.
  static void Multiply(Quat& a, const Quat& b, const Quat& c) { a = b * c; }
  // a times the quaternion (d, 0).
  static Quat MultiplyVector(const Quat& a, Vec3 d) { return a * Quat(0, d); }
  static void Slerp(Quat& a, const Quat& b, const Quat& c, float d) { a = slerp(b, c, d); }
  static Vec3 RotatePoint(const Quat& a, Vec3 b);

  // A longer axis turns further, a shorter one less.
  static void FromAxisAngle(Quat& a, Vec3 axis, float angle);
  // Turns +x to the direction dest; about the fallback axis when that is -x.
  static Quat GetRotationTo(Vec3 dest, Vec3 fallbackAxis);

  // Turns about x, then y, then z.
  static void FromEulerAngles(Quat& a, float ax, float ay, float az);
  static void FromEulerVector3D(Quat& a, Vec3 b);  // degrees
  static void ToEulerAngles(const Quat& a, Vec3& target);
  // Angles for turns about x, then z, then y.
  static void ToEulerAnglesExt(const Quat& a, Vec3& target);

  // A quaternion that isn't one long scales by the square of its length.
  static void ToMatrix3D(const Quat& a, Mat4& target);
  // The same row by row. Without the fourth row the last four numbers stay as they are.
  static void ToRawData(const Quat& a, std::span<double, 16> target, bool exclude4thRow);
  // Looks along the matrix' y axis with its z axis up.
  static void FromMatrix(Quat& a, const Mat4& matrix) { a = lookRotation(matrix[1], matrix[2]); }

  static std::string ToString(const Quat& a);  // "{x : 0 y : 0 z : 0 w : 1}"
};

}  // namespace client
