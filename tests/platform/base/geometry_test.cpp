/*
 * Pins down the conventions of the maths helpers by worked values: rotations, matrices, ray hits,
 * colours, curves, gradients and random numbers. Vectors are mostly compared by the length of
 * their difference, while values that must come out exactly use plain equality. The random test
 * seeds the shared generator twice, since equal seeds must give equal sequences.
 */
#include "platform/base/geometry.h"

#include <gtest/gtest.h>

#include <cmath>
#include <set>

#include "platform/base/curve.h"
#include "platform/base/error.h"
#include "platform/base/random.h"

using namespace platform;

static constexpr Vec3 kRight(1, 0, 0), kUp(0, 1, 0), kForward(0, 0, 1);

static void expectNear(Vec3 got, Vec3 wanted) {
  EXPECT_LT(glm::length(got - wanted), 1e-5f) << got.x << ", " << got.y << ", " << got.z;
}

TEST(Geometry, EulerAnglesTurnAboutZThenXThenY) {
  // The turn about X takes forward to down, which the turn about Y then leaves alone; in the other
  // order the result would be right.
  expectNear(quatFromEuler({90, 90, 0}) * kForward, -kUp);
  expectNear(quatFromEuler({90, 90, 0}) * kUp, kRight);
  expectNear(quatFromEuler({0, 90, 90}) * kRight, kUp);
  expectNear(quatFromEuler({0, 90, 0}) * kForward, kRight);

  // There and back, also where two of the axes fall together.
  for (Vec3 angles : {Vec3(10, 20, 30), Vec3(-80, 200, 359), Vec3(90, 40, 0), Vec3(-90, 40, 25), Vec3(100, 0, 0)}) {
    // The rotations are compared and not the angles, because at a pitch of 90 or -90 many triples
    // of angles describe the same turn.
    const Quat q = quatFromEuler(angles), back = quatFromEuler(eulerFromQuat(q));
    EXPECT_LT(angleBetween(q, back), 0.01f) << angles.x;
  }
  expectNear(eulerFromQuat(quatFromEuler({-10, 0, 0})), {350, 0, 0});
}

TEST(Geometry, Rotations) {
  expectNear(lookRotation(kRight) * kForward, kRight);
  // The right axis stays level even when the view direction climbs.
  expectNear(lookRotation({1, 1, 0}) * kRight, -kForward);
  expectNear(lookRotation(kUp) * kForward, kUp);
  EXPECT_EQ(lookRotation({0, 0, 0}), Quat(1, 0, 0, 0));
  expectNear(rotationBetween(kUp, kRight) * kUp, kRight);
  expectNear(rotationBetween(kRight, -kRight) * kRight, -kRight);
  // Length and direction blend separately: halfway between lengths 2 and 4 is 3, at 45 degrees.
  expectNear(slerp(Vec3(2, 0, 0), Vec3(0, 4, 0), 0.5f), Vec3(1, 1, 0) * (3 / std::sqrt(2.f)));
  EXPECT_NEAR(angleBetween(quatFromEuler({0, 10, 0}), quatFromEuler({0, 350, 0})), 20, 0.01);
  // Vectors as short as this count as having no direction and give zero instead of a unit vector.
  EXPECT_EQ(normalized(Vec3(9e-6f, 0, 0)), Vec3(0));
  EXPECT_EQ(normalized(Vec3(0, 0.1f, 0)), kUp);
}

TEST(Geometry, Matrices) {
  const Mat4 m = transformMatrix({1, 2, 3}, quatFromEuler({0, 90, 0}), {2, 3, -4});
  // Scale comes first, then rotation, then translation: (1,0,0) becomes (2,0,0), then (0,0,-2),
  // then (1,2,1).
  expectNear(transformPoint(m, kRight), {1, 2, 1});
  EXPECT_EQ(m[3], Vec4(1, 2, 3, 1));
  expectNear(transformPoint(inverse(m) * m, {5, 6, 7}), {5, 6, 7});
  // A matrix that flattens an axis has no inverse; the answer is all zeros.
  EXPECT_EQ(inverse(scaling({1, 0, 1})), Mat4(0));
  EXPECT_TRUE(approximately(translation({1, 2, 3}) * rotation(quatFromEuler({0, 90, 0})) * scaling({2, 3, -4}), m));

  // What lies ahead of a camera has a negative z.
  const Mat4 view = perspective(90, 2, 1, 100);
  // At depth 1 a view of 90 degrees reaches 1 up and, with aspect 2, 2 sideways, so this is a
  // corner of the near plane, whose depth is -1.
  expectNear(transformPoint(view, {2, 1, -1}), {1, 1, -1});
  EXPECT_NEAR(transformPoint(view, {0, 0, -100}).z, 1, 1e-5);
  expectNear(transformPoint(ortho(0, 4, 0, 2, 1, 3), {4, 0, -3}), {1, -1, 1});
}

TEST(Geometry, RaysPlanesAndBoxes) {
  float distance = -1;
  const Plane ground = planeThrough({0, 1, 0}, {0, 2, 0});
  EXPECT_TRUE(raycast(ground, {{0, 5, 0}, {0, -2, 0}}, distance));
  // From height 5 to the plane at 1 is 4, and the ray's direction has length 2, so the distance is
  // counted in direction lengths.
  EXPECT_EQ(distance, 2);
  EXPECT_FALSE(raycast(ground, {{0, 5, 0}, {0, 1, 0}}, distance));
  EXPECT_FALSE(raycast(ground, {{0, 5, 0}, {1, 0, 0}}, distance));

  const Bounds box{{0, 0, 0}, {1, 1, 1}};
  // Boxes that merely touch, here at x = 1, do intersect.
  EXPECT_TRUE(intersects(box, {{2, 0, 0}, {1, 1, 1}}));
  EXPECT_FALSE(intersects(box, {{2.1f, 0, 0}, {1, 1, 1}}));
  EXPECT_TRUE(raycast(box, {{-3, 0, 0}, kRight}, distance));
  EXPECT_EQ(distance, 2);
  EXPECT_FALSE(raycast(box, {{-3, 2, 0}, kRight}, distance));
  EXPECT_FALSE(raycast(box, {{3, 0, 0}, kRight}, distance));
  const Bounds turned = transformed(transformMatrix({1, 0, 0}, quatFromEuler({0, 45, 0}), {1, 2, 1}), box);
  // Half sizes 1 and 1 turned by 45 degrees reach cos 45 + sin 45 = √2 along x and z.
  expectNear(turned.extents, {std::sqrt(2.f), 2, std::sqrt(2.f)});
}

TEST(Geometry, ColorsToBytes) {
  // 0.5 * 255 is 127.5 and rounds up to 128; values outside 0 to 1 are clamped, and NaN becomes 0.
  EXPECT_EQ(toBytes({0.5f, 2, -1, NAN}), (Color32{128, 255, 0, 0}));
  EXPECT_EQ(toBytes(toFloats({1, 77, 254, 255})), (Color32{1, 77, 254, 255}));
}

TEST(Curve, Evaluation) {
  const Curve line = Curve::line(0, 0, 2, 4);
  // The keys of smooth come in the wrong order on purpose. An infinite tangent in steps holds the
  // value 1 until the next key.
  Curve loop = line, smooth({{1, 1}, {0, 0}}), steps({{0, 1, 0, INFINITY}, {1, 2, 0, 0}, {2, 5}});
  loop.before = loop.after = CurveWrap::Loop;
  struct Case {
    const Curve& curve;
    float time, value;
  } cases[] = {
      {line, 0.5f, 1},   {line, -1, 0}, {line, 9, 4},         {loop, 2.5f, 1},
      {loop, -0.5f, 3},  {loop, 2, 4},  {smooth, 0.5f, 0.5f}, {smooth, 0.25f, 0.15625f},
      {steps, 0.99f, 1}, {steps, 1, 2}, {Curve(), 3, 0},
  };
  for (const Case& c : cases) EXPECT_NEAR(c.curve.evaluate(c.time), c.value, 1e-5) << c.time;

  Curve edited = line;
  EXPECT_EQ(edited.add({1, 7}), 1);
  EXPECT_EQ(edited.add({1, 8}), -1);
  // Moving key 0 to time 3 puts it behind the keys at 1 and 2, so its new index is 2.
  EXPECT_EQ(edited.move(0, {3, 9}), 2);
  EXPECT_EQ(edited.evaluate(5), 9);
  edited.remove(0);
  EXPECT_EQ(edited.startTime(), 2);
  EXPECT_THROW(edited.remove(2), OutOfRange);
}

TEST(Gradient, ColorsAndAlphaHaveKeysOfTheirOwn) {
  Gradient g({{1, {1, 0, 0, 0}}, {0, {0, 0, 1, 0}}}, {{0.5f, 1}, {1, 0}});
  EXPECT_EQ(g.evaluate(0.25f), (Color{0.25f, 0, 0.75f, 1}));
  EXPECT_EQ(g.evaluate(0.75f), (Color{0.75f, 0, 0.25f, 0.5f}));
  EXPECT_EQ(g.evaluate(2), (Color{1, 0, 0, 0}));
  g.mode = Gradient::Mode::Fixed;
  // Fixed mode takes the colour of the next key, here the red one at 1, without blending.
  EXPECT_EQ(g.evaluate(0.25f), (Color{1, 0, 0, 1}));
  EXPECT_EQ(Gradient().evaluate(0.3f), Color::white());
}

TEST(Random, SeededAndWithinItsRange) {
  seedRandom(7);
  const float first = randomFloat(), second = randomFloat();
  seedRandom(7);
  EXPECT_EQ(randomFloat(), first);
  EXPECT_EQ(randomFloat(), second);
  std::set<int> seen;
  for (int i = 0; i < 1000; ++i) {
    seen.insert(randomInt(-2, 3));
    const float f = randomFloat(5, -5);
    EXPECT_TRUE(f >= -5 && f <= 5);
  }
  // The upper bound of randomInt is excluded, whereas randomFloat takes its bounds in either
  // order.
  EXPECT_EQ(seen, (std::set<int>{-2, -1, 0, 1, 2}));
  EXPECT_EQ(randomInt(4, 4), 4);
  EXPECT_NO_THROW(randomInt(INT32_MIN, INT32_MAX));
}
