// Matrix3x3: a matrix for 2D transforms. Points are rows (x, y, 1) that stand before it: v * (A * B) applies A first,
// and the translation lies in row 2.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

struct Matrix3x3 {
  float m00 = 0, m01 = 0, m02 = 0, m10 = 0, m11 = 0, m12 = 0, m20 = 0, m21 = 0, m22 = 0;

  static Matrix3x3 identity() { return Scale(Vec3(1)); }
  static Matrix3x3 zero() { return {}; }
  static Matrix3x3 Scale(Vec3 v) { return {.m00 = v.x, .m11 = v.y, .m22 = v.z}; }
  // Scales, then turns, then moves.
  static Matrix3x3 TRS(Vec2 pos, const Quat& q, Vec2 s);
  void SetTRS(Vec2 pos, const Quat& q, Vec2 s) { *this = TRS(pos, q, s); }

  Matrix3x3 operator*(const Matrix3x3& rhs) const;
  // v before the matrix, as everywhere here.
  Vec3 operator*(Vec3 v) const { return v.x * GetRow(0) + v.y * GetRow(1) + v.z * GetRow(2); }
  Vec3 MultiplyPoint(Vec3 v) const { return *this * v; }
  Vec3 MultiplyPoint3x4(Vec3 v) const { return *this * v; }
  Vec3 MultiplyVector(Vec3 v) const { return *this * v; }

  // Every entry within 1e-5.
  bool operator==(const Matrix3x3& rhs) const;
  bool isIdentity() const { return *this == identity(); }

  float determinant() const;
  // The adjugate: the inverse times the determinant, so the inverse of a pure rotation.
  Matrix3x3 inverse() const;
  Matrix3x3 transpose() const { return {m00, m10, m20, m01, m11, m21, m02, m12, m22}; }
  static float Determinant(const Matrix3x3& m) { return m.determinant(); }
  static Matrix3x3 Inverse(const Matrix3x3& m) { return m.inverse(); }
  static Matrix3x3 Transpose(const Matrix3x3& m) { return m.transpose(); }

  // Entries row by row, 0 to 8. What doesn't exist reads as 0 and can't be set.
  float GetIndex(int32_t index) const;
  void SetIndex(int32_t index, float f);
  float GetIndex(int32_t row, int32_t column) const { return GetIndex(Index(row, column)); }
  void SetIndex(int32_t row, int32_t column, float value) { SetIndex(Index(row, column), value); }
  Vec3 GetRow(int32_t i) const { return {GetIndex(i, 0), GetIndex(i, 1), GetIndex(i, 2)}; }
  Vec3 GetColumn(int32_t i) const { return {GetIndex(0, i), GetIndex(1, i), GetIndex(2, i)}; }
  void SetRow(int32_t i, Vec3 v);
  void SetColumn(int32_t i, Vec3 v);

  // "1,0,0,0,1,0,0,0,1".
  std::string ToString() const;
  size_t GetHashCode() const;

 private:
  static constexpr int32_t Index(int32_t row, int32_t column) {
    return row >= 0 && row < 3 && column >= 0 && column < 3 ? row * 3 + column : -1;
  }
};

}  // namespace client
