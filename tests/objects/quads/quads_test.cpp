/*
 * Tests two pools of quads and the effects that move a floating number, through what can be seen
 * of them from outside. One pool has a fixed number of slots and keeps further quads waiting in a
 * row; the other hands out its records as a list. The effects play clips that are built in code or
 * read from bytes. Update takes points in time, not steps, and the first one after Play sets the
 * start.
 */
#include <gtest/gtest.h>

#include <map>

#include "core/streams/KerrowStream.h"
#include "objects/floating/FloatStringResource.h"
#include "objects/floating/Image3DFloatStringEffect.h"
#include "objects/quads/CombinePlanePools.h"
#include "platform/base/log.h"

namespace client {
namespace {

TEST(LimitPool, AQuadThatWaitsTakesAFreedSlotUnderItsOwnId) {
  CombinePlaneInfoLimitPool pool(2);
  const auto drawn = [&] { return std::vector{pool.InSlot(0).vertex, pool.InSlot(1).vertex}; };
  for (int32_t id = 0; id < 4; ++id) {
    ASSERT_EQ(pool.CreateCombineBase(), id);
    // Quads 2 and 3 have no slot yet, but what they are told is kept for them.
    pool.SetVertex(id, Vec4(float(id + 1)));
  }
  EXPECT_EQ(drawn(), (std::vector{Vec4(1), Vec4(2)}));
  pool.RemoveObject(2);  // while it waits
  pool.RemoveObject(0);
  // Quad 2 left the row while it waited, so slot 0 goes to quad 3, with the vertex it got before
  // it had a slot: 3 + 1 = 4.
  EXPECT_EQ(drawn(), (std::vector{Vec4(4), Vec4(2)}));
  pool.SetVertex(3, Vec4(9));
  pool.RemoveObject(1);
  // Nobody waits any more, so the slot that quad 1 left is zeroed rather than left with its old
  // vertex.
  EXPECT_EQ(drawn(), (std::vector{Vec4(9), Vec4(0)}));
  EXPECT_EQ(pool.GetRenderCount(), 1);
  // Ids 2, 0 and 1 were given back in this order, and the last one back is the first to go out
  // again.
  EXPECT_EQ(pool.CreateCombineBase(), 1);
}

TEST(LimitPool, WhoComesAnewTakesTheLastPlaceInTheRowThatWasLeft) {
  CombinePlaneInfoLimitPool pool(1);
  std::map<float, int32_t> ids;
  const auto create = [&](float mark) { pool.SetVertex(ids[mark] = pool.CreateCombineBase(), Vec4(mark)); };
  for (const float mark : {0.f, 1.f, 2.f, 3.f, 4.f}) create(mark);
  pool.RemoveObject(ids[3]);
  pool.RemoveObject(ids[1]);
  for (const float mark : {5.f, 6.f, 7.f}) create(mark);  // 5 where 1 was, 6 where 3 was
  // With a single slot, removing the quad that is drawn calls up the next in the row, so the loop
  // reads out the whole row through slot 0.
  std::vector<float> drawn{0};
  while (drawn.size() < 6) {
    pool.RemoveObject(ids[drawn.back()]);
    drawn.push_back(pool.InSlot(0).vertex.x);
  }
  EXPECT_EQ(drawn, (std::vector{0.f, 5.f, 2.f, 6.f, 4.f, 7.f}));
}

TEST(FreePool, KeepsTheOrderOfBirthAndHandsOutCleanRecords) {
  CombinePlaneInfoFreePool pool;
  for (int32_t id = 0; id < 3; ++id) pool.SetVertex(pool.CreateCombineBase(), Vec4(float(id + 1)));
  pool.RemoveObject(0);
  // Removing an id twice still returns true, but a write to it is refused. Unlike in the other
  // pool, the id isn't used again: the next one is 3.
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
    // Only the first curve can move the number. The property nobody knows and the curve without
    // keys must be passed over, so x stays where Play put it.
    clip->_curves = {{._propertyName = "m_LocalPosition.y", ._keyFrame = {{0, 0}, {seconds, 2}}},
                     {._propertyName = "unknown", ._keyFrame = {{0, 7}}},
                     {._propertyName = "m_LocalPosition.x"}};
    return clip;
  };
  Image3DFloatStringEffect number;
  number.Play(rising(1), {5, 1, 0});
  number.Update(0);
  number.Update(0.5f);
  // Halfway through the clip the curve gives 1, which is added to the starting y of 1.
  EXPECT_EQ(number.WorldPosition(), Vec3(5, 2, 0));
  EXPECT_FALSE(number.IsFinished());
  number.Update(1.1f);
  EXPECT_TRUE(number.IsFinished());

  number.Play(rising(60), {});
  number.Update(10);
  EXPECT_FALSE(number.IsFinished());
  // The clock started at 10, so 15 is the five-second limit, long before the clip's 60 seconds are
  // over.
  number.Update(15);
  EXPECT_TRUE(number.IsFinished());

  int errors = 0;
  const Delegate<void(const std::string&, const std::string&, LogKind)> count = [&](auto&&...) { ++errors; };
  logged().add(count);
  // The count runs on through both rounds: a clip that ends by itself logs nothing, the one cut
  // off by the limit brings it to 2.
  for (const auto& [seconds, expected] : {std::pair(1.f, 0), {60.f, 2}}) {
    Image3DEffect strict;
    strict.Play(rising(seconds), {});
    for (const float time : {10, 12, 15, 16}) strict.Update(time);
    EXPECT_TRUE(strict.IsFinished());
    EXPECT_EQ(errors, expected);
  }
  // The delegate refers to a local variable, so it has to go before the test returns.
  logged().remove(count);
}

TEST(FloatingNumber, AFileOfClipsIsReadAndWrittenAlikeAndRefusedWhenCut) {
  KerrowStream out;
  for (const int32_t number : {7, 1, 2}) out.WriteInt(number);  // the version, the count, the clip's version
  for (const char* text : {"", "rise"}) out.WriteString(text);
  out.WriteFloat(30);
  out.WriteBool(true);
  for (const int32_t number : {0, 1}) out.WriteInt(number);  // the wrap mode, the curves
  for (const char* text : {"", "Transform"}) out.WriteString(text);
  out.WriteInt(1);
  out.WriteString("m_LocalPosition.y");
  for (const int32_t number : {0, 8, 8, 2}) out.WriteInt(number);  // the last: the keys
  for (const float time : {0.f, 1.f}) {
    for (const float part : {time, 2 * time, 9.f, 9.f, 0.f, 0.f}) out.WriteFloat(part);
    out.WriteInt(0);
  }
  out.WriteBool(false);
  out.WriteInt(0);
  out.WriteBool(false);
  const Bytes whole = out.PopBuffer();
  FloatStringClipData clips;
  const auto read = [&](size_t size) {
    KerrowStream in = KerrowStream::Over(ByteView(whole).first(size));
    clips.Read(in);
  };
  // The same object takes each cut read and then the whole one, so anything left over from a
  // refused read would show up in the bytes saved below.
  for (size_t size = 0; size < whole.size(); ++size) EXPECT_ANY_THROW(read(size)) << size;
  read(whole.size());
  KerrowStream again;
  clips.Save(again);
  EXPECT_EQ(again.PopBuffer(), whole);

  Image3DFloatStringEffect number;
  number.Play(std::make_shared<AnimationClipData>(clips.m_ListData.at(0)), {});
  number.Update(1);
  number.Update(1.25f);
  // A straight line from 0 to 2 gives 0.5 after a quarter of a second; a cubic with a slope of 9
  // at both ends would give about 1.16.
  EXPECT_EQ(number.WorldPosition().y, 0.5f) << "tangents don't count";
}

}  // namespace
}  // namespace client
