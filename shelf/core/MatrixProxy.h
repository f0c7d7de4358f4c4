// MatrixProxy, MathProxy: building 4x4 matrices step by step, their raw numbers, and taking them apart into
// translation, orientation and scale. In place functions change their first argument. Any thread.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>

#include "core/Platform.h"
#include "platform/base/geometry.h"
#include "platform/base/value.h"

namespace client {

struct MatrixProxy {
  static inline const Vec3 X_AXIS{1, 0, 0}, Y_AXIS{0, 1, 0}, Z_AXIS{0, 0, 1};

  // How an orientation is told in four numbers: degrees about x, y, z and 0; the axis and the degrees about it; the
  // parts of the quaternion.
  static constexpr std::string_view OrientationStyleEuler = "eulerAngles", OrientationStyleAngle = "axisAngle",
                                    OrientationStyleQuat = "quaternion";
  // Translation, orientation, scale.
  using Parts = std::array<Vec4, 3>;
  // By columns; the scale is always positive. An unknown style counts as Euler angles.
  static Parts Decompose(const Mat4& mat44, std::string_view orientationStyle);
  // The matrix that Decompose takes apart into these parts. An unknown style turns nothing. Always true.
  static bool Recompose(Mat4& mat44, const Parts& vcp, std::string_view orientationStyle);

  static Mat4 _FromTranslation(float x, float y, float z, float w);
  static Mat4 _FromScale(float x, float y, float z) { return scaling({x, y, z}); }
  static Mat4 _FromRotation(float degree, Vec3 axis) { return rotation(quatFromAxis(degree, axis)); }
  static Vec3 _GetTranslation(const Mat4& mat44) { return mat44[3]; }
  static Vec3 Position(const Mat4& mat44) { return mat44[3]; }
  static Quat _GetRotation(const Mat4& mat44) { return lookRotation(mat44[2], mat44[1]); }
  static Vec3 _GetScale(const Mat4& mat44);

  // The new step happens after all others...
  static void Append(Mat4& matSrc, const Mat4& lhs) { matSrc = lhs * matSrc; }
  // ... or before them.
  static void Prepend(Mat4& matSrc, const Mat4& rhs) { matSrc = matSrc * rhs; }
  // With these it is the other way round: an appended step happens first, a prepended one last.
  static void AppendTranslation(Mat4& mat44, float x, float y, float z) { mat44 *= translation({x, y, z}); }
  static void AppendScale(Mat4& mat44, float x, float y, float z) { mat44 *= _FromScale(x, y, z); }
  static void AppendRotationSimple(Mat4& mat44, float degree, Vec3 axis) { mat44 *= _FromRotation(degree, axis); }
  static void AppendRotation(Mat4& mat44, float degree, Vec3 axis, Vec3 pivot) {
    mat44 *= RotationAbout(degree, axis, pivot);
  }
  static void PrependTranslation(Mat4& mat44, float x, float y, float z) { mat44 = translation({x, y, z}) * mat44; }
  static void PrependScale(Mat4& mat44, float x, float y, float z) { mat44 = _FromScale(x, y, z) * mat44; }
  static void PrependRotationSimple(Mat4& mat44, float degree, Vec3 axis) {
    mat44 = _FromRotation(degree, axis) * mat44;
  }
  // About the opposite of the pivot.
  static void PrependRotation(Mat4& mat44, float degree, Vec3 axis, Vec3 pivot) {
    mat44 = RotationAbout(degree, axis, -pivot) * mat44;
  }

  static void Identity(Mat4& mat44) { mat44 = Mat4(1); }
  static void CopyFrom(Mat4& mat44, const Mat4& matSrc) { mat44 = matSrc; }
  static void Transpose(Mat4& mat44);
  // Zero for a matrix that has no inverse. Always true.
  static bool Invert(Mat4& mat44);
  // `vout` is at least as long as `vin`.
  static void TransformVectors(const Mat4& mat44, std::span<const Vec3> vin, std::span<Vec3> vout);

  // --- Raw numbers: column after column. What doesn't exist throws OutOfRanceError.

  static std::array<float, 16> RawData(const Mat4& mat44);
  // Those from `index` on, at the same places in v; the whole matrix is transposed afterwards.
  static void CopyRawDataFrom(Mat4& mat44, std::span<const float> v, int32_t index, bool transpose);
  // Those from `index` on, of the matrix or of its transpose.
  static void CopyRawDataTo(const Mat4& mat44, std::span<float> v, int32_t index, bool transpose);
  static void CopyColumnFrom(Mat4& mat44, int32_t index, Vec4 v) { mat44[CheckedColumn(index)] = v; }
  static void CopyColumnTo4(const Mat4& mat44, int32_t index, Vec4& v4) { v4 = mat44[CheckedColumn(index)]; }
  static void CopyColumnTo(const Mat4& mat44, int32_t index, Vec3& v4) { v4 = mat44[CheckedColumn(index)]; }

 private:
  static Mat4 RotationAbout(float degree, Vec3 axis, Vec3 pivot) {
    return translation(pivot) * _FromRotation(degree, axis) * translation(-pivot);
  }
  static int32_t CheckedColumn(int32_t index);
};

struct MathProxy {
  // Takes a matrix apart that is stored by rows: row 0 is its x axis, row 3 its translation. Angles are radians; a
  // mirrored one gets a negative z scale; an unknown style counts as quaternion.
  static MatrixProxy::Parts Decompose(const Mat4& sourceMatrix, std::string_view orientationStyle);
  // Numbers but 0 are true, texts must say it: "True", "false". What is neither throws.
  static bool ToBool(const Value& value);
};

}  // namespace client
