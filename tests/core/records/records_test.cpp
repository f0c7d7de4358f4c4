/*
 * Checks three small value types: packed ARGB colours, camera data that can be written as text and
 * mixed, and planes that measure distances.
 */
#include <gtest/gtest.h>

#include <limits>

#include "core/math/ColorEx.h"
#include "core/records/DISPLAYCAMERADATA.h"
#include "shelf/core/PlanePlus.h"

using namespace client;

TEST(ColorEx, PacksAndMixes) {
  const uint32_t color = ColorEx::argb(128, 255, 64, 32);
  EXPECT_EQ(color, 0x80FF4020);
  EXPECT_EQ(ColorEx::g(color), 64u);
  // 127.5 is cut to 7F, not rounded up.
  EXPECT_EQ(ColorEx::argbFromFloat(1, 1, 0.5f, 0), 0xFFFF7F00);
  EXPECT_EQ(ColorEx::SetR(0xFF100000, 1), 0xFF110000);
  // 0x80 times 3 is 384 and is held at 255, in alpha as well.
  EXPECT_EQ(ColorEx::Multiply(0x80808080, 3), 0xFFFFFFFF);
  EXPECT_EQ(ColorEx::Multiply(0xFF102030, 0.5f), 0x7F081018u);
  EXPECT_EQ(ColorEx::Interpolate(0xFF000000, 0x00FF0000, 0.5f), 0x7F7F0000u);
  EXPECT_EQ(ColorEx::ToVector4D(ColorEx::AQUA), Vec4(0, 1, 1, 1));
  EXPECT_FLOAT_EQ(ColorEx::NUMBER_GRAY[0], 128 / 255.f);
}

TEST(DISPLAYCAMERADATA, MixesAndKeepsItsText) {
  DISPLAYCAMERADATA a, b, mixed;
  EXPECT_EQ(a.ToString(), "0_0_0_-1_44_5");
  a._dis = 10;
  b.FromString("1.5_2_3_20_5_6_7");
  EXPECT_EQ(b.ToString(), "1.5_2_3_20_5_6");
  // Too few parts, or an unreadable one, leave the earlier values as they were.
  b.FromString("1_2_3");
  b.FromString("9_9_x_9_9_9");
  EXPECT_EQ(b._bias, Vec3(1.5f, 2, 3));
  DISPLAYCAMERADATA::SimpleLerp(a, b, mixed, 0.5f);
  EXPECT_EQ(mixed._dis, 15);
  DISPLAYCAMERADATA::Lerp(a, b, mixed, 1, 2, 3);
  EXPECT_EQ(mixed._bias, b._bias);
  EXPECT_EQ(mixed._speed, 5);
  // 1 acts as a step here, not as a share: 10 moves to 11, not to 20.
  DISPLAYCAMERADATA::Lerp(a, b, mixed, 1, 1, 0);
  EXPECT_EQ(mixed._dis, 10);
}

TEST(PlanePlus, MeasuresAlongItsAxis) {
  const PlanePlus plane(Vec3(0, 0, 2), Vec3(5, 5, 1));
  EXPECT_EQ(plane._alignment, PlanePlus::ALIGN_XY_AXIS);
  // The normal is not normalised: 2 * (3 - 1) = 4.
  EXPECT_EQ(plane.Distance(Vec3(100, 100, 3)), 4);
  EXPECT_FALSE(plane.GetSide(Vec3(0, 0, 1)));
  PlanePlus slanted;
  slanted.FromPoints(Vec3(1, 0, 0), Vec3(0, 1, 0), Vec3(0, 0, 1));
  EXPECT_EQ(slanted._alignment, PlanePlus::ALIGN_ANY);
  EXPECT_TRUE(slanted.GetSide(Vec3(1)));
  slanted.distance = std::numeric_limits<float>::quiet_NaN();
  // Comparisons with NaN are false, so the answer comes from a negated test; a plain `x > 0` would
  // give false.
  EXPECT_TRUE(slanted.GetSide(Vec3(-1)));
  EXPECT_EQ(PlanePlus(Vec3(1, 0, 0), Vec3(2, 0, 0)).ToString(), "Plane3D [a : 1, b : 0, c : 0, d : 2].");
}
