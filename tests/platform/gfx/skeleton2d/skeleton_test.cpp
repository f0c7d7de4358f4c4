/*
 * Checks 2D skeletons by the pictures they give and by where one bone ends up. The fixture builds
 * a figure from a small JSON rig and an atlas of three pixels; the tests then change its skin,
 * mirroring or animations and step it by hand through after(), which poses it and returns the
 * hand's place. A step of 0 seconds poses it anew without moving time. The last test hands damaged
 * rigs straight to the reader.
 */
#include "platform/gfx/skeleton2d/skeleton.h"

#include "tests/platform/gfx/render/scene.h"

namespace platform {
namespace {

// The bones lie in a chain along x, so the hand rests at 1 + 2 = 3. It is third in the list, hence
// index 2 in after().
constexpr const char* kArm = R"({
  "bones": [{"name": "body"}, {"name": "arm", "parent": "body", "at": [1, 0]}, {"name": "hand", "parent": "arm", "at": [2, 0]}],
  "slots": [{"name": "hand", "bone": "hand", "picture": "open"}],
  "skins": {"default": {"open": {"region": "red"}, "fist": {"region": "green", "cells": 3}},
            "cold": {"open": {"region": "blue"}}},
  "animations": {"lift": {"bones": {"arm": {"turn": [[0, 0], [1, 90]]}}, "slots": {"hand": [[0.9, "fist"]]}},
                 "reach": {"bones": {"hand": {"move": [[0, 2, 0], [1, 2, 0]]}}}}})";
constexpr const char* kAtlas =
    R"({"size": [3, 1], "regions": {"red": [0, 0, 1, 1], "green": [1, 0, 1, 1], "blue": [2, 0, 1, 1]}})";

class Skeletons : public SceneTest {
 protected:
  void SetUp() override {
    SceneTest::SetUp();
    auto* texture = create<Texture2D>(3, 1);
    texture->setPixels32(std::vector<Color32>{{255, 0, 0, 255}, {0, 255, 0, 255}, {0, 0, 255, 255}});
    texture->apply();
    texture->setFilterMode(FilterMode::Point);
    figure = &SceneObject::make("figure")->add<SkeletonAnimation>();
    figure->object().add<SkeletonUtility>();
    figure->data = create<SkeletonData>();
    figure->data->text = kArm;
    figure->data->atlas = kAtlas;
    figure->data->scale = 1;
    figure->data->material = create<Material>(Shader::find("varnel/2d/skeleton"));
    figure->data->material->setMainTexture(texture);
    figure->initialize(true);
  }
  // Where the hand is after these seconds.
  Vec2 after(float seconds) {
    figure->update(seconds);
    figure->onLate();
    // Rounded to hundredths, so that turned bones compare equal to whole numbers.
    return glm::round(figure->placeOf(2).at * 100.f) / 100.f;
  }
  SkeletonUtilityBone& joint(const char* bone, int mode) {
    auto& made = SceneObject::make(bone)->add<SkeletonUtilityBone>();
    made.transform().setParent(&figure->transform(), Transform::Keep::Local);
    made.boneName = bone;
    made.mode = mode;
    made.position = made.rotation = true;
    // Comes last, since what it does depends on the bone's name and the mode set above.
    made.reset();
    return made;
  }
  Ref<SkeletonAnimation> figure;
};

TEST_F(Skeletons, PicturesGoWithTheirBones) {
  addCamera();  // 8 pixels a unit
  after(0);
  expectPixels(drawFrame(), {{"at rest", 56, 32, kRed}, {"nothing at the body", 32, 32, kBlack}});
  EXPECT_TRUE(figure->setSkin("cold"));
  figure->flipX = true;
  after(0);
  expectPixels(drawFrame(), {{"mirrored", 8, 32, kBlue}});
  figure->setAnimation(0, "lift", false);
  // The hand ends at (1, 2), mirrored (-1, 2): pixel 32 - 8 = 24 across and 32 + 16 = 48 up.
  after(5);
  expectPixels(drawFrame(), {{"it stays at its end, with the default skin's fist", 24, 48, kGreen}});
}

TEST_F(Skeletons, AnimationsWaitForTheEndOfARoundAndFade) {
  figure->setAnimation(0, "reach", true);
  EXPECT_EQ(after(1.5f), Vec2(5, 0));
  // Reach is 1.5 into rounds of 1 second, so lift begins at 2, after two more steps of 0.25.
  const auto lift = figure->addAnimation(0, "lift", false, 0);
  lift->mixDuration = 0.5f;
  // Lift stands still with the hand at 3, so halfway through the fade it is at (5 + 3) / 2 = 4.
  lift->timeScale = 0;
  figure->addAnimation(0, "reach", true, 0);
  EXPECT_EQ(after(0.25f), Vec2(5, 0));
  EXPECT_EQ(after(0.25f), Vec2(5, 0));
  EXPECT_EQ(figure->current(), lift.get());
  EXPECT_EQ(after(0.25f), Vec2(4, 0));
  // This also drops the reach that was queued behind lift.
  figure->setAnimation(0, "lift", false)->timeScale = 2;
  EXPECT_EQ(after(0.5f), Vec2(1, 2));
  EXPECT_EQ(after(9), Vec2(1, 2)) << "nothing waits any more";
}

TEST_F(Skeletons, ObjectsFollowBonesAndMoveThem) {
  Transform& hand = joint("hand", SkeletonUtilityBone::kFollow).transform();
  Transform& arm = joint("arm", SkeletonUtilityBone::kOverride).transform();
  EXPECT_EQ(hand.localPosition(), Vec3());
  EXPECT_EQ(arm.localPosition(), Vec3(1, 0, 0));
  arm.setLocalEuler({0, 0, -90});
  EXPECT_EQ(after(0), Vec2(1, -2));
  EXPECT_LT(glm::distance(hand.position(), {1, -2, 0}), 0.001f);
  arm.setLocalEuler({});
  figure->flipX = true;
  after(0);
  EXPECT_LT(glm::distance(hand.localToWorld() * Vec4(1, 2, 0, 0), {-1, 2, 0, 0}), 0.001f) << "mirrored, and upright";
  figure->flipX = false;
  // Without the overriding object the arm returns to its own pose.
  destroyNow(&arm.object());
  EXPECT_EQ(after(0), Vec2(3, 0));
}

TEST(Rigs, DamagedOnesAreRefused) {
  // In turn: broken JSON, a bone that is its own parent, a place of one number, an unknown bone,
  // an unknown region, a picture in no skin, and keys that run back in time.
  for (const char* text :
       {"[", R"({"bones": [{"name": "a", "parent": "a"}]})", R"({"bones": [{"at": [1]}]})",
        R"({"slots": [{"bone": "none"}]})", R"({"skins": {"default": {"pink": {}}}})",
        R"({"bones": [{"name": "a"}], "slots": [{"bone": "a", "picture": "red"}]})",
        R"({"bones": [{"name": "a"}], "animations": {"b": {"bones": {"a": {"turn": [[1, 0], [0, 0]]}}}}})"})
    EXPECT_THROW(Rig::read(text, kAtlas), BadData) << text;
}

}  // namespace
}  // namespace platform
