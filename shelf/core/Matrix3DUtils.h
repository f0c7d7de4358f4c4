// Matrix3DUtils: points, directions and axes of 4x4 matrices, and special matrices. Points are columns: M * p, the
// translation lies in column 3, and what a matrix does to the fourth component is dropped. What ends in Ex writes its
// result into the last argument and returns it. Any thread.
#pragma once

#include <span>

#include "core/Platform.h"
#include "platform/base/geometry.h"

namespace client {

struct Matrix3DUtils {
  // --- Making matrices

  static Mat4 TRS(Vec3 pos, const Quat& rot, Vec3 scale) { return transformMatrix(pos, rot, scale); }
  static void SetTRS(Mat4& matrix, Vec3 pos, const Quat& rot, Vec3 scale) { matrix = TRS(pos, rot, scale); }
  static Mat4 Quaternion2matrix(const Quat& quarternion) { return rotation(quarternion); }
  // Replaces the rotating part alone.
  static void MatrixFromAxisAngle(Mat4& matrix, Vec3 axis, float radian);
  // From the world to the view of a camera at pos that looks along dir.
  static void LookAt(Mat4& matrix, Vec3 pos, Vec3 dir, Vec3 up);
  // To the other side of the plane.
  static Mat4 Reflection(const Plane& plane);

  // --- Reading them: columns, made one long

  static Vec4 GetRight(const Mat4& mat) { return normalized(mat[0]); }
  static Vec4 GetUp(const Mat4& mat) { return normalized(mat[1]); }
  static Vec4 GetForward(const Mat4& mat) { return normalized(mat[2]); }
  static Vec3& GetRightEx(const Mat4& mat, Vec3& out) { return out = normalized(Vec3(mat[0])); }
  static Vec3& GetUpEx(const Mat4& mat, Vec3& out) { return out = normalized(Vec3(mat[1])); }
  static Vec3& GetForwardEx(const Mat4& mat, Vec3& out) { return out = normalized(Vec3(mat[2])); }
  static Vec4 getTranslation(const Mat4& transform) { return transform[3]; }

  // --- Points

  static Vec3 TransformVector(const Mat4& matrix, Vec3 v) { return matrix * Vec4(v, 1); }
  static Vec3 TransformVector2D(const Mat4& matrix, Vec2 v) { return matrix * Vec4(v, 0, 1); }
  static Vec3& TransformVectorEx(const Mat4& matrix, Vec3 v, Vec3& out) { return out = TransformVector(matrix, v); }
  static Vec3& TransformVector2DEx(const Mat4& matrix, Vec2 v, Vec3& out) { return out = TransformVector2D(matrix, v); }
  static constexpr auto TransformVector3D = TransformVector;
  static constexpr auto TransformVector3DEx = TransformVectorEx;

  // --- Directions: without the translation

  static Vec3 TransformDirection(const Mat4& matrix, Vec3 v) { return transformDirection(matrix, v); }
  static constexpr auto deltaTransformVector = TransformDirection;
  // Three numbers after three numbers; throws OutOfRanceError when `vin` has an odd rest or `vout1` is shorter.
  static void deltaTransformVectors(const Mat4& matrix, std::span<const float> vin, std::span<float> vout1);
};

}  // namespace client
