/*
 * Takes 4x4 matrices apart, puts them together again and copies their raw numbers. MatrixProxy
 * reads columns and tells angles in degrees, while MathProxy::Decompose reads rows and tells them
 * in radians, so the parts of one don't fit the other. Recompose expects the style that Decompose
 * was given, because the four orientation numbers don't say which style they are in. The raw
 * copies share one range check, which runs before anything is written.
 */
#include "shelf/core/MatrixProxy.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/gtc/type_ptr.hpp>
#include <glm/matrix.hpp>

#include "core/Errors.h"
#include "platform/base/number.h"
#include "shelf/core/Matrix3DUtils.h"

namespace client {

MatrixProxy::Parts MatrixProxy::Decompose(const Mat4& mat44, std::string_view orientationStyle) {
  // The rotation comes from columns 2 and 1 alone and the scale from lengths, so a mirrored x axis
  // leaves no trace in the parts.
  const Quat q = _GetRotation(mat44);
  const Vec3 axis(q.x, q.y, q.z);
  Vec4 orientation;
  // The vector part of a quaternion is the axis times the sine of half the angle, and w is the
  // cosine. For 90 degrees about z both are about 0.707, atan2 gives 45 degrees, and doubling
  // gives 90. Without a turn the vector part is zero and can't be normalized, so the x axis stands
  // in with angle 0.
  if (orientationStyle == OrientationStyleAngle)
    orientation = axis == Vec3(0)
                      ? Vec4(X_AXIS, 0)
                      : Vec4(glm::normalize(axis), 2 * std::atan2(glm::length(axis), q.w) * kRadiansToDegrees);
  else if (orientationStyle == OrientationStyleQuat)
    orientation = Vec4(axis, q.w);
  else
    orientation = Vec4(eulerFromQuat(q), 0);
  return {Vec4(_GetTranslation(mat44), 1), orientation, Vec4(_GetScale(mat44), 0)};
}

bool MatrixProxy::Recompose(Mat4& mat44, const Parts& vcp, std::string_view orientationStyle) {
  const Vec4 o = vcp[1];
  // Quat takes w first, while the parts hold it last. For an axis and angle, o.w is the angle in
  // degrees.
  const Quat q = orientationStyle == OrientationStyleEuler   ? quatFromEuler(o)
                 : orientationStyle == OrientationStyleAngle ? quatFromAxis(o.w, o)
                 : orientationStyle == OrientationStyleQuat  ? Quat(o.w, o.x, o.y, o.z)
                                                             : Quat(1, 0, 0, 0);
  mat44 = transformMatrix(vcp[0], q, vcp[2]);
  return true;
}

Mat4 MatrixProxy::_FromTranslation(float x, float y, float z, float w) {
  Mat4 m(1);
  m[3] = Vec4(x, y, z, w);
  return m;
}

Vec3 MatrixProxy::_GetScale(const Mat4& mat44) {
  // These are lengths of whole columns of four, so a fourth component other than 0 would count
  // too.
  return {glm::length(mat44[0]), glm::length(mat44[1]), glm::length(mat44[2])};
}

void MatrixProxy::Transpose(Mat4& mat44) { mat44 = glm::transpose(mat44); }

bool MatrixProxy::Invert(Mat4& mat44) {
  mat44 = inverse(mat44);
  return true;
}

void MatrixProxy::TransformVectors(const Mat4& mat44, std::span<const Vec3> vin, std::span<Vec3> vout) {
  if (vout.size() < vin.size()) throw OutOfRanceError("more points than places for them: ");
  std::transform(vin.begin(), vin.end(), vout.begin(),
                 [&](Vec3 point) { return Matrix3DUtils::TransformVector(mat44, point); });
}

std::array<float, 16> MatrixProxy::RawData(const Mat4& mat44) {
  std::array<float, 16> raw;
  CopyRawDataTo(mat44, raw, 0, false);
  return raw;
}

// The places from `index` on that a list of raw numbers shares with a matrix.
static size_t firstRaw(int32_t index, size_t listSize) {
  // Both sides use the same position k, so index 12 still needs a list of 16 numbers, not 4. From
  // 16 on there is nothing to copy, and the size of the list doesn't matter.
  if (index < 0 || (index < 16 && listSize < 16)) throw OutOfRanceError("raw numbers of a matrix: ");
  return size_t(index);
}

void MatrixProxy::CopyRawDataFrom(Mat4& mat44, std::span<const float> v, int32_t index, bool transpose) {
  for (size_t k = firstRaw(index, v.size()); k < 16; ++k) glm::value_ptr(mat44)[k] = v[k];
  // Also happens when the index was 16 or more and no number was copied.
  if (transpose) Transpose(mat44);
}

void MatrixProxy::CopyRawDataTo(const Mat4& mat44, std::span<float> v, int32_t index, bool transpose) {
  const Mat4 source = transpose ? glm::transpose(mat44) : mat44;
  for (size_t k = firstRaw(index, v.size()); k < 16; ++k) v[k] = glm::value_ptr(source)[k];
}

int32_t MatrixProxy::CheckedColumn(int32_t index) {
  if (index < 0 || index > 3) throw OutOfRanceError("column " + toText(index) + " of a matrix: ");
  return index;
}

// --- MathProxy

MatrixProxy::Parts MathProxy::Decompose(const Mat4& sourceMatrix, std::string_view orientationStyle) {
  // Glm's first subscript picks a column, so after transposing, rows[i] is row i of the source.
  const Mat4 rows = glm::transpose(sourceMatrix);
  Mat3 r(rows);  // r[row][column]
  Vec3 scale(glm::length(r[0]), glm::length(r[1]), glm::length(r[2]));
  // A negative determinant means mirroring, which no rotation can express. Putting the sign into z
  // leaves a pure rotation after the division: the diagonal (-2, 3, 4) gives scale (2, 3, -4) and
  // a half turn about y.
  if (glm::determinant(r) < 0) scale.z = -scale.z;
  for (int i = 0; i < 3; ++i) r[i] /= scale[i];

  const float trace = r[0][0] + r[1][1] + r[2][2];
  Vec4 orientation;
  if (orientationStyle == MatrixProxy::OrientationStyleEuler) {
    // The turn about x is found first and then taken out of rows 1 and 2, which leaves the sine
    // and cosine of z without the cosine of y as a factor. So z can still be told when y is a
    // quarter turn. The hypot is never negative, which keeps y between minus and plus a quarter
    // turn.
    const float x = std::atan2(r[1][2], r[2][2]), s = std::sin(x), c = std::cos(x);
    orientation = Vec4(x, std::atan2(-r[0][2], std::hypot(r[0][0], r[0][1])),
                       std::atan2(s * r[2][0] - c * r[1][0], c * r[1][1] - s * r[2][1]), 0);
  } else if (orientationStyle == MatrixProxy::OrientationStyleAngle) {
    // These differences are the axis times twice the sine of the angle, and the trace is 1 plus
    // twice its cosine. A quarter turn has trace 1, so the arc cosine is taken of 0. With length 0
    // the axis stays zero, as dividing would give NaN.
    const Vec3 axis(r[1][2] - r[2][1], r[2][0] - r[0][2], r[0][1] - r[1][0]);
    const float length = glm::length(axis);
    orientation = Vec4(length != 0 ? axis / length : axis, arcCosine((trace - 1) / 2));
  } else {
    Quat q = glm::quat_cast(r);
    if (trace > 0 && q.w < 0) q = -q;  // of the two that mean the same, the one with the smaller turn
    orientation = Vec4(q.x, q.y, q.z, q.w);
  }
  // The translation has 0 as its fourth number here, where MatrixProxy::Decompose gives 1.
  return {Vec4(Vec3(rows[3]), 0), orientation, Vec4(scale, 0)};
}

bool MathProxy::ToBool(const Value& value) {
  if (const std::string* text = value.as<std::string>()) {
    if (const auto parsed = parseBool(*text)) return *parsed;
    throw BadData("\"" + *text + "\" is neither true nor false");
  }
  // The as call gives a pointer, so this asks whether the value is a bool at all, not whether it
  // is true.
  if (!value.isNone() && !value.isNumber() && !value.as<bool>()) throw InvalidCast("a value that is no truth value");
  return value.number() != 0;
}

}  // namespace client
