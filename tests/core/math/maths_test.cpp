/*
 * Pins down what the math helpers return, above all where they differ from usual definitions or
 * meet an edge: halves, empty ranges, zero vectors, parallel lines. Most checks are rows of one
 * table that carries each call as text for the failure message, while vectors are compared by
 * their distance. Flags that change a result are static and are put back within the test.
 */
#include <gtest/gtest.h>

#include <limits>
#include <numbers>

#include "core/Errors.h"
#include "core/math/MathSafe.h"
#include "shelf/core/VectorProxy.h"

using namespace client;

namespace {

constexpr float kPi = std::numbers::pi_v<float>, kInfinity = std::numeric_limits<float>::infinity();

// What a function gives, what it must give, and its call as text.
struct Case {
  double is, wanted;
  const char* call;
};
// The preprocessor splits arguments at commas inside braces but not inside parentheses, so {1, 0,
// 0} can be passed only within the parentheses of the call.
#define CASE(call, wanted) \
  { double(call), double(wanted), #call }

void check(std::initializer_list<Case> cases) {
  for (const Case& c : cases) EXPECT_NEAR(c.is, c.wanted, 1e-5) << c.call;
}
void expectNear(Vec3 a, Vec3 b) { EXPECT_LT(glm::distance(a, b), 1e-5f) << a.x << " " << a.y << " " << a.z; }

}  // namespace

TEST(MathEx, RoundsAndLimitsByItsOwnRules) {
  using M = MathEx;
  check({CASE(M::ClampInt(5, 10, 0), 0), CASE(M::Clamp01(1.5f), 1), CASE(M::Sign(0), 1)});
  // FloorToInt cuts toward zero, halves round away from zero, and CeilToInt overlooks an excess as
  // small as 0.000001. A float that is too large ends at the highest int32.
  check({CASE(M::FloorToInt(-1.5f), -1), CASE(M::RoundToInt(2.5f), 3), CASE(M::RoundToInt(-2.5f), -3),
         CASE(M::RoundToInt(-0.4f), 0), CASE(M::CeilToInt(2.000001f), 2), CASE(M::CeilToInt(2.3f), 3),
         CASE(M::CeilToInt(-1.5f), 0), CASE(M::FloorToInt(1e20f), 2147483647)});
  EXPECT_LT(M::Abs(-0.0000005f), 0);
  EXPECT_GT(MathSafe::AbsNumber(-0.0000005f), 0);
  check({CASE(M::Modf(370, 0, 360), 10), CASE(M::Modf(-190, -180, 180), 170), CASE(M::Modf(5, 1, 1), 5)});
  // The result lies from 0 to length - 1 for negative values too, and length 0 gives 0. The lowest
  // int32 with -1 is a case of its own because the plain remainder overflows.
  check({CASE(M::iWrap(-1, 4), 3), CASE(M::iWrap(5, 4), 1), CASE(M::iWrap(-4, 4), 0), CASE(M::iWrap(3, 0), 0),
         CASE(M::iWrap(std::numeric_limits<int32_t>::min(), -1), 0)});
  // Here 1 goes up to 2 and 2 goes down to 1, while the logarithm is rounded up, 5 giving 3. A
  // result of -1 means that there is no answer.
  check({CASE(M::GetMore2PowNumber(0), -1), CASE(M::GetMore2PowNumber(1), 2), CASE(M::GetMore2PowNumber(3), 4),
         CASE(M::GetMore2PowNumber(32768), 32768), CASE(M::GetMore2PowNumber(32769), -1),
         CASE(M::GetNear2PowNumber(0), -1), CASE(M::GetNear2PowNumber(2), 1), CASE(M::GetNear2PowNumber(5), 4),
         CASE(M::GetFloorLog2Num(1), 1), CASE(M::GetFloorLog2Num(4), 2), CASE(M::GetFloorLog2Num(5), 3),
         CASE(M::IsDimensionValid(4096), 1), CASE(M::IsDimensionValid(8192), 0), CASE(M::IsDimensionValid(0), 0)});
}

TEST(MathEx, GoesFromOneValueToAnother) {
  using M = MathEx;
  // SmoothStep takes the limits first: t = 1/4 gives t * t * (3 - 2t) = 0.0625 * 2.5 = 0.15625,
  // and equal limits give 0 instead of a division by zero. LerpUInt is tried downward, where an
  // unsigned difference would wrap.
  check({CASE(M::LerpNumber(0, 10, 1.5f), 10), CASE(M::LerpUnclampedNumber(0, 10, 1.5f), 15),
         CASE(MathSafe::LerpNumber(0, 10, -1), -10), CASE(M::LerpUInt(10, 0, 0.5f), 5),
         CASE(M::SmoothStep(0, 4, 1), 0.15625), CASE(M::SmoothStep(2, 2, 2), 0)});
  Vec3 out;
  M::LerpVector3DOut(Vec3(1), Vec3(3), 1.5f, out);
  EXPECT_EQ(out, Vec3(3));
  // Direction and length are blended apart: halfway between the lengths 1 and 3 is 2, at 45
  // degrees, so x and y are both the root of 2. Parallel and zero vectors give the same as a
  // straight blend.
  expectNear(M::SlerpVector3D({1, 0, 0}, {0, 3, 0}, 0.5f), Vec3(1, 1, 0) * std::sqrt(2.f));
  expectNear(M::SlerpVector3D({1, 0, 0}, {3, 0, 0}, 0.5f), {2, 0, 0});
  expectNear(M::SlerpVector3D({0, 0, 0}, {3, 0, 0}, 0.5f), {1.5f, 0, 0});
}

TEST(MathEx, MeasuresAnglesFromItsOwnAxes) {
  using M = MathEx;
  check({CASE(M::CalYRotateByVectorXZ({0, 9, 1}), 0), CASE(M::CalYRotateByVectorXZ({1, 0, 0}), kPi / 2),
         CASE(M::CalYRotateByVectorXZ({-1, 0, 0}), -kPi / 2), CASE(M::CalYRotateByVectorXZ({0, 0, -1}), kPi),
         CASE(M::CalYRotateByVectorXZ({0, 0, 0}), kPi / 2), CASE(M::CalZRotateByVectorXY({1, 0, 0}), -kPi / 2),
         CASE(M::CalZRotateByVectorXY({-1, 0, 0}), kPi / 2), CASE(M::CalYRotateDirectionXZ(0, 1, 0, 0), -kPi / 2),
         CASE(M::CalYRotateDirectionXZ(1, 2, 1, 1), kPi / 2)});
  // Shifts the second angle by a whole turn to within 180 of the first: from 170, -170 becomes
  // 190. The Int and MathSafe forms answer some inputs differently, so one cannot simply replace
  // another.
  check({CASE(M::GetMinRotateAngleNumber(170, -170), 190), CASE(M::GetMinRotateAngleNumber(-170, 170), -190),
         CASE(M::GetMinRotateAngleInt(-170, 170), -190), CASE(M::GetMinRotateAngleInt(170, -170), -170),
         CASE(M::GetMinRotateAngleNumber(200, 0), 360), CASE(MathSafe::GetMinRotateAngleNumber(200, 0), 0),
         CASE(MathSafe::GetMinRotateAngleNumber(190, -10), 350), CASE(MathSafe::GetMinRotateAngleNumber(300, 100), 100),
         CASE(M::GetAngle({-1, 0.001f}, {-1, -0.001f}), 2 * kPi - 0.002)});
  expectNear(M::CalVector3DXYZByYRotate(90), {0, 0, -1});
  Vec3 point(0, 0, 1);
  M::RotatePointWithAxis(90, {0, 1, 0}, point);
  expectNear(point, {1, 0, 0});

  // The flag takes a quarter turn off the angle: the vector along x gives 0 with it and half of pi
  // without.
  GlobalConfig::s_PlatformFlash = true;
  check({CASE(MathSafe::CalYRotateDirectionByVector3DXZ({1, 0, 0}, {0, 0, 0}), 0),
         CASE(MathSafe::CalYRotateDirectionByVector3DXZ({0, 0, 1}, {0, 0, 0}), -kPi / 2)});
  GlobalConfig::s_PlatformFlash = false;
  check({CASE(MathSafe::CalYRotateDirectionByVector3DXZ({1, 0, 0}, {0, 0, 0}), kPi / 2)});
}

TEST(MathEx, FindsPointsAndCrossings) {
  using M = MathEx;
  EXPECT_EQ(M::ComputeBallPosRad({0, 0}, 2, 0), Vec2(1, 0));
  EXPECT_LT(glm::distance(M::ComputeBallPos(4, 0, 0, 0, kPi / 2), Vec2(2, 2)), 1e-5f);
  check({CASE(M::CalOvalY(0, 3, 2), 2), CASE(M::MoveFromLine({0, 9, 1}, {2, 9, 5}, 1), 3)});
  expectNear(M::GetTriPoint({0, 0, 0}, {3, 4, 0}, kPi / 2, 5), {3, 4, 5});

  const Plane ground{{0, 1, 0}, 0};
  // -1 stands for a parallel ray, -2 is the distance to a plane behind the start. GetRayCastPoint
  // refuses the latter and leaves its output untouched.
  check({CASE(M::IntersectPlane(ground, {0, 2, 0}, {1, 0, 0}), -1),
         CASE(M::IntersectPlane(ground, {0, 2, 0}, {0, 1, 0}), -2)});
  Vec3 hit(7);
  EXPECT_FALSE(M::GetRayCastPoint(ground, {{0, 2, 0}, {0, 1, 0}}, hit));
  EXPECT_EQ(hit, Vec3(7));
  EXPECT_TRUE(M::GetRayCastPoint(ground, {{0, 2, 0}, {1, -1, 0}}, hit));
  expectNear(hit, {2, 0, 0});
  // The line from the light at height 4 through the point at height 2 goes 1 along x, so it
  // reaches the ground at x = 2. The product is homogeneous and must be divided by w.
  const Vec4 shadow = M::GetShadowMatrix(ground, {0, 4, 0, 1}) * Vec4(1, 2, 0, 1);
  expectNear(Vec3(shadow) / shadow.w, {2, 0, 0});

  const Vec3 a(0, 0, 0), b(4, 0, 0), c(0, 0, 4);
  check({CASE(M::SegmentsIntr(a, {4, 5, 4}, b, c), 1), CASE(M::SegmentsIntr(a, {1, 0, 1}, b, c), 0),
         CASE(M::SegmentsIntr(a, b, {0, 0, 1}, {4, 0, 1}), 0)});
  check({CASE(M::PointInTriangle(a, b, c, {1, 0, 1}), 1), CASE(M::PointInTriangle(a, b, c, {2, 0, 2}), 1),
         CASE(M::PointInTriangle(a, b, c, {3, 0, 2}), 0), CASE(M::PointInTriangle(a, a, a, a), 0)});
  for (const float side : {1.f, -1.f}) {
    EXPECT_TRUE(M::IntersectTriangle({0, side, 0}, {1, -side, 1}, a, b, c));
    // The second vector is a direction, not an end point: this ray meets the ground at {3, 0, 2},
    // outside because 3 + 2 is more than 4. The middle of a segment, {1.5, 0, 1}, would lie
    // inside.
    EXPECT_FALSE(M::IntersectTriangle({0, side, 0}, {3, -side, 2}, a, b, c));
  }
  EXPECT_FALSE(M::IntersectTriangle({1, 0, 0}, {1, 0, 1}, a, b, c));

  const float heights[] = {0, 2, 9, 4, 10, 9};  // three along x
  // A cell is two flat triangles that meet where x + z = 1: 0 + 0.5 * 2 + 0.25 * 4 = 2, and from
  // the far corner 10 - 0.5 * 6 - 0.25 * 8 = 5. Blending all four corners would give 2.5 for the
  // first. The last column begins no cell and gives 0.
  check({CASE(M::GetSmoothHeight(1, 0, 3, 2, heights), 2), CASE(M::GetSmoothHeight(0.5f, 0.25f, 3, 2, heights), 2),
         CASE(M::GetSmoothHeight(0.5f, 0.75f, 3, 2, heights), 5), CASE(M::GetSmoothHeight(2, 0, 3, 2, heights), 0),
         CASE(M::GetSmoothHeight(-kInfinity, 0, 3, 2, heights), 0)});
  EXPECT_THROW(M::GetSmoothHeight(0, 0, 3, 3, heights), OutOfRange);

  for (int i = 0; i < 100; ++i) {
    const Vec3 p = M::GetSphereRandomPoint(2, {5, 1, 5}) - Vec3(5, 1, 5);
    EXPECT_TRUE(p.y == 0 && std::fabs(p.x) <= 2 && std::fabs(p.z) <= 2);
  }
}

TEST(VectorProxy, KnowsVectorsColoursAndNumbers) {
  Vec2 v(3, 4), tiny(0.00005f, 0);
  Vector2DProxy::Normalize(v);
  Vector2DProxy::Normalize(tiny);
  expectNear({v, 0}, {0.6f, 0.8f, 0});
  EXPECT_EQ(tiny, Vec2(0.00005f, 0));
  // Only the size of the tolerance counts, not its sign, and a difference equal to it is no longer
  // near.
  check({CASE(Vector2DProxy::NearEquals({1, 1}, {1.5f, 1}, -0.75f), 1),
         CASE(Vector2DProxy::NearEquals({1, 1}, {1.5f, 1}, 0.5f), 0),
         CASE(Vector3DProxy::AngleBetween({1, 0, 0}, {0, 1, 0}), kPi / 2),
         CASE(Vector3DProxy::AngleBetween({0, 0, 0}, {0, 1, 0}), kPi / 2),
         CASE(Vector3DProxy::AngleBetween({0, 2, 0}, {0, -3, 0}), kPi)});
  // Rounding takes this vector's product with itself beyond 1.
  EXPECT_FALSE(NumberProxy::IsNaN(Vector3DProxy::AngleBetween({0.1f, 0.7f, 0.3f}, {0.1f, 0.7f, 0.3f})));
  Vec4 projected(2, 4, 6, 2);
  Vector4DProxy::Project(projected);
  EXPECT_EQ(projected, Vec4(1, 2, 3, 2));
  EXPECT_EQ(ColorProxy::Cross({1, 0.5f, 0, 1}, {0.5f, 0.5f, 1, 1}), (Color{0.5f, 0.25f, 0, 1}));
  EXPECT_TRUE(MathSafe::IsNaN(kInfinity) && !MathSafe::IsNaN(DigitProxy::s_max));
}
