// Vector2DProxy, Vector3DProxy, Vector4DProxy, ColorProxy: arithmetic on vectors and colours by name. What returns a
// value leaves its arguments alone; what returns nothing changes its first argument.
#pragma once

#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/vector_relational.hpp>
#include <limits>

#include "core/math/ColorEx.h"
#include "platform/base/geometry.h"

namespace client {

// What vectors of every size can do.
template <class V>
struct VectorArithmetic {
  static V Add(V a, V b) { return a + b; }
  static V Subtract(V a, V b) { return a - b; }
  static V Mul(V v, float d) { return v * d; }
  // Every component differs by less than c, whose sign doesn't matter.
  static bool NearEquals(V a, V b, float c) { return glm::all(glm::lessThan(glm::abs(a - b), V(std::fabs(c)))); }

  static void Negate(V& v) { v = -v; }
  static void CopyFrom(V& a, V b) { a = b; }
  static void IncrementBy(V& a, V b) { a += b; }
  static void DecrementBy(V& a, V b) { a -= b; }
  static void ScaleBy(V& a, float d) { a *= d; }
};

// Vectors without a fourth component, which would carry their perspective.
template <class V>
struct PlainVectorArithmetic : VectorArithmetic<V> {
  static V Dev(V v, float d) { return v / d; }
  // Radians; a quarter turn when one of them has no length.
  static float AngleBetween(V a, V b) { return arcCosine(glm::dot(normalized(a), normalized(b))); }
  static void Project(V&) {}  // nothing to divide by
};

struct Vector2DProxy : PlainVectorArithmetic<Vec2> {
  static Vec2 up() { return {0, 1}; }
  static float Dot(Vec2 a, Vec2 b) { return glm::dot(a, b); }
  static float Magnitude(Vec2 v) { return glm::length(v); }
  static float SqrMagnitude(Vec2 v) { return lengthSquared(v); }
  static Vec2 Max(Vec2 a, Vec2 b) { return glm::max(a, b); }
  static Vec2 Min(Vec2 a, Vec2 b) { return glm::min(a, b); }
  static Vec2 MulV(Vec2 a, Vec2 b) { return a * b; }
  // One of at most 0.0001 stays as it is.
  static void Normalize(Vec2& v) {
    if (const float length = Magnitude(v); double(length) > 0.0001) v /= length;
  }
};

struct Vector3DProxy : PlainVectorArithmetic<Vec3> {
  static Vec3 Scale(Vec3 a, Vec3 b) { return a * b; }
  static Vec3 CrossProduct(Vec3 a, Vec3 b) { return glm::cross(a, b); }
  static Vec3 BuildFromVector2(Vec2 p) { return {p, 0}; }
};

struct Vector4DProxy : VectorArithmetic<Vec4> {
  // Divides x, y and z by w, which stays.
  static void Project(Vec4& v) { v = Vec4(Vec3(v) / v.w, v.w); }
};

struct ColorProxy {
  static Color Add(const Color& a, const Color& b) { return ColorEx::Vector4DToColor(Vec4(a) + Vec4(b)); }
  static Color Subtract(const Color& a, const Color& b) { return ColorEx::Vector4DToColor(Vec4(a) - Vec4(b)); }
  static Color Mul(const Color& v, float d) { return ColorEx::Vector4DToColor(Vec4(v) * d); }
  static Color Dev(const Color& v, float d) { return ColorEx::Vector4DToColor(Vec4(v) / d); }
  static Color Cross(const Color& a, const Color& b) { return ColorEx::Vector4DToColor(Vec4(a) * Vec4(b)); }
};

struct DigitProxy {
  static constexpr float s_e6 = 1e-6f, s_e5 = 1e-5f;
  static constexpr float s_max = std::numeric_limits<float>::max(), s_min = -s_max;
  static constexpr float s_minpositive = std::numeric_limits<float>::denorm_min();
  static constexpr float s_pInf = std::numeric_limits<float>::infinity(), s_nInf = -s_pInf;
  static constexpr float s_nan = std::numeric_limits<float>::quiet_NaN();
};

struct NumberProxy {
  static bool IsNaN(float num) { return std::isnan(num); }
};

}  // namespace client
