/*
 * Pins down the conventions of the matrix, quaternion and vector helpers: which factor acts first,
 * whether points are columns or rows, degrees or radians, and what odd input gives. Many tests
 * build a matrix or a turn, move a point with it and compare the outcome with one worked out by
 * hand. MatrixProxy and Matrix3DUtils work with column points, MathProxy and Matrix3x3 with rows,
 * so the same turn appears transposed between them.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <glm/geometric.hpp>
#include <numbers>

#include "core/math/PlaneProxy.h"
#include "core/math/QuaternionProxy.h"
#include "core/math/Vector3DUtils.h"
#include "shelf/core/Matrix3DUtils.h"
#include "shelf/core/Matrix3x3.h"
#include "shelf/core/MatrixProxy.h"

using namespace client;

namespace {

constexpr float kPi = std::numbers::pi_v<float>;
const Vec3 X(1, 0, 0), Y(0, 1, 0), Z(0, 0, 1);

template <class V>
testing::AssertionResult near(V a, V b) {
  // The limit is an absolute distance, so large values need scaling down before they are compared.
  if (glm::distance(a, b) < 1e-5f) return testing::AssertionSuccess();
  auto result = testing::AssertionFailure();
  for (int i = 0; i < V::length(); ++i) result << a[i] << " ";
  return result;
}
Vec3 moved(const Mat4& m, Vec3 p) { return Matrix3DUtils::TransformVector(m, p); }
Vec4 parts(const Quat& q) { return {q.x, q.y, q.z, q.w}; }

}  // namespace

TEST(MatrixProxy, AppendsAndPrependsInItsOwnOrder) {
  using M = MatrixProxy;
  const Vec3 p(1, 2, 3);
  Mat4 m(1);
  M::AppendTranslation(m, 1, 0, 0);
  M::AppendScale(m, 2, 2, 2);
  // These steps multiply on the right, so the later scale acts on the point first: (1, 2, 3)
  // becomes (2, 4, 6), then (3, 4, 6).
  EXPECT_EQ(moved(m, p), 2.f * p + X);
  M::Identity(m);
  M::PrependTranslation(m, 1, 0, 0);
  M::PrependScale(m, 2, 2, 2);
  // Prepended steps act in the order of the calls: (2, 2, 3), then (4, 4, 6).
  EXPECT_EQ(moved(m, p), 2.f * (p + X));
  Mat4 before = m;
  // With a whole matrix the sides are the other way round: Append acts after m and gives (4, 9,
  // 6), Prepend acts before it and gives (4, 14, 6).
  M::Append(m, M::_FromTranslation(0, 5, 0, 1));
  M::Prepend(before, M::_FromTranslation(0, 5, 0, 1));
  EXPECT_EQ(moved(m, p), 2.f * (p + X) + 5.f * Y);
  EXPECT_EQ(moved(before, p), 2.f * (p + X + 5.f * Y));

  M::Identity(m);
  M::AppendRotation(m, 90, Z, X);
  // The last argument is the pivot, which stays where it is; for PrependRotation below the fixed
  // point is its opposite, -X.
  EXPECT_TRUE(near(moved(m, X), X));
  M::Identity(m);
  M::PrependRotation(m, 90, Z, X);
  EXPECT_TRUE(near(moved(m, -X), -X));
}

TEST(MatrixProxy, CopiesRawNumbersAndColumns) {
  using M = MatrixProxy;
  std::array<float, 16> raw;
  for (int i = 0; i < 16; ++i) raw[size_t(i)] = float(i);
  Mat4 m(1);
  M::CopyRawDataFrom(m, raw, 12, false);
  EXPECT_EQ(m[3], Vec4(12, 13, 14, 15));
  EXPECT_EQ(m[2], Vec4(0, 0, 1, 0));
  // From 16 on there is nothing to copy, yet the transposition still takes place: the last column
  // becomes the last row, so 12 lands at the end of the first column.
  M::CopyRawDataFrom(m, {}, 16, true);
  EXPECT_EQ(m[0], Vec4(1, 0, 0, 12));
  M::CopyRawDataTo(m, raw, 13, true);
  EXPECT_EQ(raw[12], 12);
  // Without the transposition back this would be 0.
  EXPECT_EQ(raw[13], 13);
  EXPECT_THROW(M::CopyRawDataFrom(m, std::span(raw).first(4), 0, false), OutOfRange);
  EXPECT_THROW(M::CopyColumnFrom(m, 4, {}), OutOfRange);
}

TEST(MatrixProxy, TakesMatricesApartAndBuildsThemAgain) {
  using M = MatrixProxy;
  const M::Parts none = M::Decompose(Mat4(1), M::OrientationStyleQuat);
  EXPECT_EQ(none, (M::Parts{Vec4(0, 0, 0, 1), Vec4(0, 0, 0, 1), Vec4(1, 1, 1, 0)}));
  const Mat4 m = transformMatrix({1, 2, 3}, quatFromEuler({20, 130, -40}), {1, 2, 3});
  for (const auto style : {M::OrientationStyleEuler, M::OrientationStyleAngle, M::OrientationStyleQuat}) {
    Mat4 again(0);
    EXPECT_TRUE(M::Recompose(again, M::Decompose(m, style), style));
    for (int i = 0; i < 4; ++i) EXPECT_TRUE(near(again[i], m[i])) << style;
  }
  // An unknown style is read as Euler angles.
  EXPECT_EQ(M::Decompose(m, "?"), M::Decompose(m, M::OrientationStyleEuler));
  Mat4 flat = scaling({1, 0, 1});
  EXPECT_TRUE(M::Invert(flat));
}

TEST(MathProxy, ReadsMatricesByRows) {
  const auto scale = [](Vec3 s) { return MathProxy::Decompose(scaling(s), "quaternion")[2]; };
  // One mirrored axis leaves a negative determinant, which no turn can produce, so the sign stays
  // in the scale. Two mirrored axes equal a half turn, so below the scale comes back positive.
  EXPECT_EQ(scale({1, 1, -1}), Vec4(1, 1, -1, 0));
  EXPECT_EQ(scale({-1, -1, 1}), Vec4(1, 1, 1, 0));
  // By rows a turn reads like its opposite by columns, and the translation lies in the last row.
  const Quat turn = quatFromAxis(50, {1, 2, 3});
  const Mat4 rows = glm::transpose(transformMatrix({4, 5, 6}, turn, {1, 2, 3}));
  const MatrixProxy::Parts q = MathProxy::Decompose(rows, "quaternion"), a = MathProxy::Decompose(rows, "axisAngle");
  EXPECT_TRUE(near(q[0], Vec4(4, 5, 6, 0)));
  EXPECT_TRUE(near(q[1], parts(turn)));
  EXPECT_TRUE(near(q[2], Vec4(1, 2, 3, 0)));
  EXPECT_TRUE(near(a[1], Vec4(glm::normalize(Vec3(1, 2, 3)), 50 * kDegreesToRadians)));
  const Mat4 aboutY = glm::transpose(rotation(quatFromAxis(30, Y)));
  EXPECT_TRUE(near(MathProxy::Decompose(aboutY, "eulerAngles")[1], Vec4(0, kPi / 6, 0, 0)));

  EXPECT_TRUE(MathProxy::ToBool("True"));
  EXPECT_FALSE(MathProxy::ToBool({}));
  EXPECT_TRUE(MathProxy::ToBool(0.5));
  EXPECT_THROW(MathProxy::ToBool("yes"), Error);
  EXPECT_THROW(MathProxy::ToBool(X), Error);
}

TEST(Matrix3DUtils, MovesMirrorsAndLooks) {
  using M = Matrix3DUtils;
  const Mat4 mirror = M::Reflection({Y, -1});  // at the height 1
  // The point is 3 above the plane and lands 3 below it, at 1 - 3 = -2.
  EXPECT_EQ(moved(mirror, {2, 4, 6}), Vec3(2, -2, 6));
  Mat4 projecting(1);
  projecting[3] = Vec4(1, 0, 0, 5);
  // There is no division by w: the 5 in the corner changes nothing.
  EXPECT_EQ(moved(projecting, Y), Vec3(1, 1, 0));
  EXPECT_EQ(M::TransformDirection(projecting, Y), Y);

  Mat4 view;
  M::LookAt(view, {0, 0, 5}, -2.f * Z, Y);
  EXPECT_TRUE(near(moved(view, {1, 2, 0}), Vec3(1, 2, -5)));
  Mat4 turn(7);
  M::MatrixFromAxisAngle(turn, 3.f * Z, kPi / 2);
  EXPECT_TRUE(near(M::TransformDirection(turn, X), Y));
  // The last column is left alone. The axis need not have unit length, and the angle is in
  // radians.
  EXPECT_EQ(turn[3], Vec4(0, 0, 0, 7));
  Vec3 right;
  EXPECT_TRUE(near(M::GetRightEx(scaling({9, 1, 1}), right), X));

  const float in[] = {1, 0, 0, 0, 1, 0};
  float out[] = {9, 9, 9, 9, 9, 9, 9};
  M::deltaTransformVectors(scaling({2, 3, 4}), in, out);
  EXPECT_EQ(std::vector<float>(out, out + 7), (std::vector<float>{2, 0, 0, 0, 3, 0, 9}));
  EXPECT_THROW(M::deltaTransformVectors(view, in, std::span(out).first(5)), OutOfRange);
}

TEST(Matrix3x3, MovesRowPoints) {
  using M = Matrix3x3;
  const M m = M::TRS({3, 4}, Quat(1, 0, 0, 0), {2, 2});
  EXPECT_EQ(m * Vec3(1, 1, 1), Vec3(5, 6, 1));
  // With rows, a turn about z goes the other way; the first factor comes first.
  const M turn = M::TRS({0, 0}, quatFromAxis(90, Z), {1, 1});
  EXPECT_TRUE(near((m * turn) * Vec3(1, 1, 1), Vec3(6, -5, 1)));
  EXPECT_EQ(turn.inverse(), turn.transpose());
  // The inverse is not divided by the determinant: for a scale of 2 it holds 2 * 2 = 4 instead of
  // 1/2, and m times its inverse has the determinant, 4, on the diagonal. A turn has determinant
  // 1, so there the result equals the usual inverse.
  EXPECT_EQ(M::Inverse(M::Scale(Vec3(2))), M::Scale(Vec3(4)));
  EXPECT_EQ((m * m.inverse()).m00, m.determinant());

  M changed = m;
  // Places outside the matrix are ignored on writing and read as 0, and equality forgives
  // differences of about 0.00001, so these three changes go unnoticed.
  changed.SetIndex(9, 5);
  changed.SetRow(3, Vec3(5));
  changed.m01 += 0.000009f;
  EXPECT_EQ(changed, m);
  changed.SetIndex(0, 1, 0.00002f);
  EXPECT_NE(changed, m);
  EXPECT_EQ(m.GetIndex(7), 4);
  EXPECT_EQ(m.GetIndex(-1) + m.GetIndex(3, 0) + m.GetIndex(0, 3), 0);
  EXPECT_EQ(m.GetColumn(-1), Vec3(0));
  EXPECT_EQ(M::identity().ToString(), "1,0,0,0,1,0,0,0,1");
}

TEST(QuaternionProxy, TurnsAboutXThenYThenZ) {
  using Q = QuaternionProxy;
  Quat q;
  Vec3 angles;
  Q::FromEulerAngles(q, 0, 0, kPi / 2);
  EXPECT_TRUE(near(Q::RotatePoint(q, X), Y));
  Q::ToEulerAngles(q, angles);
  EXPECT_TRUE(near(angles, Vec3(0, 0, kPi / 2)));
  Q::ToEulerAnglesExt(q, angles);
  EXPECT_TRUE(near(angles, Vec3(0, 0, kPi / 2)));
  // This one orders the angles differently: the turn about z comes back as the second.
  EXPECT_TRUE(near(Vector3DUtils::Quaternion2euler(q), Vec3(0, kPi / 2, 0)));

  Q::FromEulerVector3D(q, {30, -20, 70});
  Q::ToEulerAngles(q, angles);
  // In degrees rounding can exceed the limit of near; dividing by 100 allows 0.001 degrees.
  EXPECT_TRUE(near(angles * kRadiansToDegrees / 100.f, Vec3(0.3f, -0.2f, 0.7f)));
  EXPECT_TRUE(near(Q::RotatePoint(q, {1, 2, 3}), Vector3DUtils::RotatePoint({1, 2, 3}, {30, -20, 70})));
  for (const float degrees : {90.f, -90.f}) {  // straight up and down: rounding must not give not-a-number
    Q::FromEulerVector3D(q, {0, degrees, 0});
    Q::ToEulerAngles(q * 1.000001f, angles);
    EXPECT_NEAR(angles.y, degrees * kDegreesToRadians, 1e-2);
  }

  Mat4 m;
  Q::FromAxisAngle(q, Y, kPi / 3);
  Q::ToMatrix3D(q, m);
  EXPECT_TRUE(near(moved(m, X), q * X));
  Q::ToMatrix3D(2.f * q, m);
  // Nothing is normalized here: twice the quaternion gives four times the length, since its parts
  // enter the matrix as products of two.
  EXPECT_TRUE(near(moved(m, X), 4.f * (q * X)));
  std::array<double, 16> raw;
  raw.fill(7);
  Q::ToRawData(q, raw, true);
  // By rows the sine is positive here; by columns this place would hold its negative. Writing
  // stops before index 12, so the 7 there survives.
  EXPECT_NEAR(raw[2], std::sin(kPi / 3), 1e-6);
  EXPECT_EQ(raw[11], 0);
  EXPECT_EQ(raw[12], 7);

  Quat zero(0, 0, 0, 0);
  Q::Normalize(zero, 1);
  EXPECT_EQ(zero, Quat(0, 0, 0, 0));
  EXPECT_EQ(Q::ToString(Quat(1, 0, 0.5f, 0)), "{x : 0 y : 0.5 z : 0 w : 1}");
}

TEST(QuaternionProxy, TurnsTheXAxisToADirection) {
  for (const Vec3& to : {X, Y, -2.f * Z, Vec3(-1, 0.01f, 0), Vec3(1, 2, 3)})
    EXPECT_TRUE(near(QuaternionProxy::GetRotationTo(to, Y) * X, glm::normalize(to)));
  // For the exact opposite no single axis follows from the directions, so the second argument
  // serves as the axis of a half turn.
  EXPECT_TRUE(near(parts(QuaternionProxy::GetRotationTo(-X, Y)), Vec4(0, 1, 0, 0)));
}

TEST(Vector3DUtils, ReadsAnglesAndCutsWays) {
  const auto euler = [](Vec3 axis) {
    return Vector3DUtils::Matrix2Euler(rotation(quatFromAxis(0.5f * kRadiansToDegrees, axis)));
  };
  EXPECT_TRUE(near(euler({}), Vec3(0)));
  EXPECT_TRUE(near(euler(X), -0.5f * X));
  EXPECT_TRUE(near(euler(Y), 0.5f * Y));
  EXPECT_TRUE(near(euler(Z), 0.5f * Z));
  // 170 degrees about z come back as -10 together with half turns about x and y, which is the same
  // orientation.
  EXPECT_TRUE(near(Vector3DUtils::Matrix2Euler(rotation(quatFromAxis(170, Z))), Vec3(kPi, -kPi, -kPi / 18)));
  EXPECT_EQ(Vector3DUtils::Matrix2scale(scaling({1, -2, 3})), Vec3(1, 2, 3));
  // Rounding can bring the cosine of exact opposites below -1, and the angle must still be a
  // number.
  EXPECT_FLOAT_EQ(Vector3DUtils::GetAngle({0.1f, 0.7f, 0.3f}, {-0.1f, -0.7f, -0.3f}), kPi);

  EXPECT_TRUE(near(Vector3DUtils::RotatePoint(X, {0, 0, 90}), Y));
  // The start is left out and the end is included.
  EXPECT_EQ(Vector3DUtils::Subdivide({}, 3.f * X, 3), (std::vector<Vec3>{X, 2.f * X, 3.f * X}));
  EXPECT_EQ(Vector3DUtils::Subdivide({}, 3.f * X, 0), (std::vector<Vec3>{3.f * X}));
  EXPECT_EQ(PlaneProxy::Normalize({2.f * Y, 3}).normal, 2.f * Y);
  EXPECT_EQ(PlaneProxy::ToString({Y, 3}), "Plane [a : 0, b : 1, c : 0].");
}
