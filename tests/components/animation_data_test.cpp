/*
 * Checks that animation clips survive being saved to bytes and read back, and that what was read
 * becomes a playable clip or component. clip() makes a sample, one stream saves it, and a second
 * stream reads the bytes taken from the first. GetRest shows whether the reader used up all that
 * was written. Old and damaged files are made by changing single bytes of a good one, so those
 * tests depend on the order and size of the saved fields.
 */
#include <gtest/gtest.h>

#include "components/animation/AnimationDataParseUtil.h"
#include "core/streams/KerrowStream.h"
#include "platform/gfx/anim/animation.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

using namespace client;

namespace {

AnimationClipData clip(const std::string& name) {
  AnimationClipData data;
  data._name = name;
  data._frameRate = 24;
  data._wrapMode = 4;
  // The first key sets seven values, the second only its time 1 and value 7. The inserted keys are
  // filled in without setting the flag that announces them.
  data._curves.push_back({._path = "arm/hand",
                          ._mainName = "Transform",
                          ._propertyName = "m_LocalPosition.x",
                          ._keyFrame = {{0, 1, 2, 3, 4, 5, 1}, {1, 7}},
                          ._mainType = 1,
                          ._postWrapMode = 2,
                          ._insertKeys = {{3, 4}}});
  return data;
}

TEST(AnimationClipData, ComesBackAsItWasSaved) {
  KerrowStream out;
  clip("wave").Save(out);
  KerrowStream in(out.PopBuffer());
  AnimationClipData back;
  // Starts as the opposite of what was saved, so that false afterwards must come from the stream.
  back._isLooping = true;
  back.Read(in);
  EXPECT_EQ(in.GetRest(), 0u);
  EXPECT_EQ(back._name, "wave");
  EXPECT_EQ(back._frameRate, 24);
  EXPECT_FALSE(back._isLooping);
  ASSERT_EQ(back._curves.size(), 1u);
  const AnimationCurveData was = clip("wave")._curves[0], &is = back._curves[0];
  EXPECT_EQ(is._path, was._path);
  EXPECT_EQ(is._mainName, was._mainName);
  EXPECT_EQ(is._propertyName, was._propertyName);
  EXPECT_EQ(is._keyFrame, was._keyFrame);
  EXPECT_EQ(is._insertKeys, was._insertKeys) << "although the flag says there are none";
  EXPECT_EQ(AnimationDataParseUtil::TransToAnimationCurve(is).evaluate(1), 7);
}

// Files of the first version end before the looping flag.
TEST(AnimationClipData, ReadsOldAndRefusesDamagedClips) {
  KerrowStream out;
  AnimationClipData looping = clip("run");
  looping._isLooping = true;
  looping.Save(out);
  Bytes bytes = out.PopBuffer();
  const Ref<AnimationClip> made = [&] {
    KerrowStream in(bytes);
    return AnimationDataParseUtil::LoadAnimationToClipByStream(in);
  }();
  // The looping flag wins over the sample's wrap mode, which comes out as Hold once the flag is
  // missing.
  EXPECT_EQ(made->wrapMode, WrapMode::Loop);

  // The version stands in the first byte and the looping flag in the last, so these two changes
  // make a file of the first version.
  bytes[0] = 1;
  bytes.pop_back();
  KerrowStream old(bytes);
  EXPECT_EQ(AnimationDataParseUtil::LoadAnimationToClipByStream(old)->wrapMode, WrapMode::Hold);
  EXPECT_FALSE(old.Overrun());

  // Adds up the fields before the count, 20 bytes in all. The 3 is the length of "run", so another
  // name moves the offset.
  const size_t curveCount = 4 + 2 + 2 + 3 + 4 + 1 + 4;
  for (const uint8_t highByte : {0xff, 0x7f}) {  // a negative count, and a huge one
    Bytes damaged = bytes;
    // The count is 1 with its lowest byte first. 0xff on top makes it -16777215, and 0x7f makes it
    // 2130706433.
    damaged[curveCount + 3] = highByte;
    KerrowStream in(damaged);
    AnimationClipData data;
    EXPECT_THROW(data.Read(in), OutOfRanceError);
  }
}

TEST(AnimationData, FillsAComponent) {
  AnimationData data;
  data._selectClipName = "run";
  data._playAutomatically = true;
  for (const char* name : {"stand", "run"}) {
    data._states.emplace_back();
    data._states.back()._clip.push_back(clip(name));
  }
  data._states.emplace_back();  // without a clip
  KerrowStream out;
  data.Save(out);
  KerrowStream in(out.PopBuffer());
  AnimationData back;
  back.Read(in);
  EXPECT_EQ(in.GetRest(), 0u);

  const Ref<SceneObject> object = SceneObject::make("figure");
  auto& animation = object->add<Animation>();
  AnimationDataParseUtil::TransToAnimation(animation, back);
  // Three states were saved, but the one without a clip is passed over.
  EXPECT_EQ(animation.states().size(), 2u);
  ASSERT_TRUE(animation.defaultClip());
  EXPECT_EQ(animation.defaultClip()->name(), "run");
  EXPECT_TRUE(animation.playAutomatically);
}

}  // namespace
