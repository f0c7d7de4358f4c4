#include <gtest/gtest.h>

#include "effects/animation/AnimationClipData.h"
#include "objects/floating/Image3DFloatStringEffect.h"
#include "objects/quads/CombinePlanePools.h"

namespace client {
namespace {

TEST(LimitPool, AQuadThatWaitsTakesAFreedSlotUnderItsOwnId) {
  CombinePlaneInfoLimitPool pool(2);
  const auto drawn = [&] { return std::vector{pool.InSlot(0).vertex, pool.InSlot(1).vertex}; };
  for (int32_t id = 0; id < 4; ++id) {
    ASSERT_EQ(pool.CreateCombineBase(), id);
    pool.SetVertex(id, Vec4(float(id + 1)));
  }
  EXPECT_EQ(drawn(), (std::vector{Vec4(1), Vec4(2)}));
  pool.RemoveObject(2);  // while it waits
  pool.RemoveObject(0);
  EXPECT_EQ(drawn(), (std::vector{Vec4(4), Vec4(2)}));
  pool.SetVertex(3, Vec4(9));
  pool.RemoveObject(1);
  EXPECT_EQ(drawn(), (std::vector{Vec4(9), Vec4(0)}));
  EXPECT_EQ(pool.GetRenderCount(), 1);
  EXPECT_EQ(pool.CreateCombineBase(), 1);
}

TEST(FreePool, KeepsTheOrderOfBirthAndHandsOutCleanRecords) {
  CombinePlaneInfoFreePool pool;
  for (int32_t id = 0; id < 3; ++id) pool.SetVertex(pool.CreateCombineBase(), Vec4(float(id + 1)));
  pool.RemoveObject(0);
  EXPECT_TRUE(pool.RemoveObject(0));
  EXPECT_FALSE(pool.SetUV(0, Vec4(1)));
  EXPECT_EQ(pool.CreateCombineBase(), 3);
  pool.SetScaleXY(3, {5, 6});
  std::vector<Vec4> vertices;
  for (const CombinePlaneInfo* quad : pool.GetList()) vertices.push_back(quad->vertex);
  EXPECT_EQ(vertices, (std::vector{Vec4(2), Vec4(3), Vec4(0, 0, 5, 6)}));
}

TEST(FloatingNumber, FollowsItsClipAndEndsWithItOrAfterFiveSeconds) {
  const auto rising = [](float seconds) {
    const auto clip = std::make_shared<AnimationClipData>();
    clip->_curves = {{._propertyName = "m_LocalPosition.y", ._keyFrame = {{0, 0}, {seconds, 2}}},
                     {._propertyName = "unknown", ._keyFrame = {{0, 7}}},
                     {._propertyName = "m_LocalPosition.x"}};
    return clip;
  };
  Image3DFloatStringEffect number;
  number.Play(rising(1), {5, 1, 0});
  number.Update(0);
  number.Update(0.5f);
  EXPECT_EQ(number.WorldPosition(), Vec3(5, 2, 0));
  EXPECT_FALSE(number.IsFinished());
  number.Update(1.1f);
  EXPECT_TRUE(number.IsFinished());

  number.Play(rising(60), {});
  number.Update(10);
  EXPECT_FALSE(number.IsFinished());
  number.Update(15);
  EXPECT_TRUE(number.IsFinished());
}

}  // namespace
}  // namespace client
