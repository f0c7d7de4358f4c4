/*
 * Steps key frame animations by hand on one scene object and compares where it stands, how it is
 * turned and how large it is with values worked out beforehand. Two ways are covered:
 * AnimTransformKeyFrame, which plays lists of places, and FrameKeyLerpManager, which combines the
 * keys of an element with the place, heading and scale its object was made with. Both must be
 * given their keys and the object before Update. The numbers passed to Update are steps that add
 * up, so an expectation depends on all the steps before it.
 */
#include <gtest/gtest.h>

#include "effects/keys/FrameKeyElementData.h"
#include "effects/keys/FrameKeyLerpManager.h"
#include "platform/base/geometry.h"
#include "platform/object/phases.h"
#include "platform/object/transform.h"

namespace client {
namespace {

// The destructor's body runs before the members go, so animator outlives the scene object that it
// was moving.
class Keys : public testing::Test {
 protected:
  ~Keys() override {
    destroyEverything();
    freeDeadMemory();
  }
  // Along x: pairs of time and place.
  static AnimRenderNodeKeyData way(std::vector<Vec2> keys, int32_t delay = 0, int32_t loops = 0) {
    AnimRenderNodeKeyData track{eAnimKeyFrameType::ePos, {}, delay, loops};
    // The x of a pair becomes the key's time and the y its place on the x axis; the other two axes
    // stay 0.
    for (const Vec2& key : keys) track._keys.push_back({._time = key.x, ._postion = {key.y, 0, 0}});
    return track;
  }
  float x() const { return object.transform().localPosition().x; }

  SceneObject& object = *SceneObject::make("spark");
  AnimTransformKeyFrame animator;
};

TEST_F(Keys, AnObjectGoesStraightFromKeyToKey) {
  const struct {
    const char* what;
    AnimRenderNodeKeyData track;
    // Steps add up: in "past several keys" 0.5 and 1.5 reach second 2, halfway from 6 at second 1
    // to 0 at second 3, so 3. Loops count the extra rounds: in "twice" 1.9 and 0.2 make 2.1, which
    // is 0.1 into the second round, and once both rounds are over the last place stays.
    std::vector<Vec2> steps;  // how long, and where it is then
  } cases[] = {
      {"once", way({{0, 0}, {2, 2}}), {{0.5f, 0.5f}, {1, 1.5f}, {1, 2}, {1, 2}}},
      {"past several keys", way({{0, 0}, {1, 4}, {1, 6}, {3, 0}}), {{0.5f, 2}, {1.5f, 3}}},
      {"twice", way({{0, 0}, {2, 2}}, 0, 1), {{1.9f, 1.9f}, {0.2f, 0.1f}, {1, 1.1f}, {1, 2}}},
      {"after a delay", way({{0, 1}, {2, 3}}, 1), {{0.4f, 1}, {1, 1.4f}}},
      {"with a late first key", way({{1, 5}, {2, 6}}), {{0.5f, 5}, {1, 5.5f}}},
      {"in no time, again and again", way({{0, 1}, {0, 7}}, 0, 3), {{0.1f, 7}, {0.1f, 7}}},
      {"with one key", way({{1, 4}}), {{0, 4}, {5, 4}}},
  };
  for (const auto& one : cases) {
    // One animator and one object serve all the rows, so InitData has to replace the former track
    // and start its clock anew.
    animator.InitData(object, {one.track}, false);
    // The first key's place holds before any Update, even if a delay or a late first key comes
    // first.
    EXPECT_EQ(x(), one.track._keys[0]._postion.x) << one.what;
    for (const Vec2& step : one.steps) {
      animator.Update(step.x);
      EXPECT_NEAR(x(), step.y, 1e-5) << one.what;
    }
  }
}

TEST_F(Keys, RestartsStopsAndDropsKeysThatChangeNothing) {
  animator.InitData(object, {way({{0, 0}, {2, 2}}, 0, 3)}, false);
  // Four rounds of two seconds: second 5 is one second into the third, so x is 1.
  animator.Restart(5);
  EXPECT_FLOAT_EQ(x(), 1);
  animator.Stop();
  animator.Update(0.5f);
  EXPECT_FLOAT_EQ(x(), 1);

  // With true, keys that change nothing go. In the first track that is the 1 at second 1, between
  // two equal neighbours; those at 2 and 3 mark where the move begins and ends. A track that
  // stands still shrinks to one key.
  animator.InitData(object, {way({{0, 1}, {1, 1}, {2, 1}, {3, 2}, {4, 2}}), way({{0, 1}, {1, 1}, {2, 1}})}, true);
  EXPECT_EQ(animator.Data()[0]._keys.size(), 4u);
  EXPECT_EQ(animator.Data()[1]._keys.size(), 1u);
}

TEST_F(Keys, AnElementsKeysCountFromWhereAndHowItsObjectWasMade) {
  FrameKeyElementData keys;
  // These two are added in the wrong order on purpose, so that SortKeyFrames has something to do
  // before the curve is used.
  keys.offsetFrame._keyFrames.emplace_back(1, Vec3(0, 0, 1));
  keys.offsetFrame._keyFrames.emplace_back(0, Vec3(1, 0, 0));
  keys.offsetFrame.SortKeyFrames();
  keys.rotationFrame._keyFrames.emplace_back(0, Vec3());
  keys.rotationFrame._keyFrames.emplace_back(1, Vec3(0, 60, 0));
  keys.scaleFrame._keyFrames.emplace_back(0, Vec3(1, 2, 3));

  FrameKeyLerpManager lerp;
  lerp.InitLerp({0, 90, 0}, &keys, {10, 0, 0}, Vec3(2));
  lerp.ObjectInit(object);
  // The offset (1, 0, 0), turned by 90 degrees about y, is (0, 0, -1); doubled by the scale and
  // added to (10, 0, 0) it gives (10, 0, -2).
  EXPECT_LT(lengthSquared(object.transform().position() - Vec3(10, 0, -2)), 1e-8);
  EXPECT_EQ(object.transform().localScale(), Vec3(2, 4, 6));
  lerp.Update(0.5f);
  // Halfway the offset is (0.5, 0, 0.5), which turned and doubled is (1, 0, -1). The rotation key
  // adds 30 of its 60 degrees to the heading of 90.
  EXPECT_LT(lengthSquared(object.transform().position() - Vec3(11, 0, -1)), 1e-8);
  EXPECT_NEAR(object.transform().euler().y, 120, 0.01);

  // A flame leans forwards wherever its figure looks, and by keys about several axes as other things are turned.
  keys.rotationFrame._keyFrames.clear();
  keys.rotationFrame._keyFrames.emplace_back(0, Vec3(30, 0, 40));
  FrameKeyLerpManager leaning;
  leaning.InitLerp({0, 90, 0}, &keys, {}, Vec3(1));
  leaning.ObjectInit(object);
  // In the product the right factor acts first: the key's turn is made in the figure's own space,
  // then the heading turns the result.
  EXPECT_LT(
      glm::distance(object.transform().up(), quatFromEuler({0, 90, 0}) * quatFromEuler({30, 0, 40}) * Vec3(0, 1, 0)),
      1e-5);

  // Half a turn goes the way that its keys count, however its figure stands.
  for (const auto& [middle, end] : {std::pair(180, 360), {90, 180}, {-180, -360}, {180, 0}, {-180, 0}})
    for (int heading = 0; heading < 360; heading += 7) {
      keys.rotationFrame._keyFrames.clear();
      for (const auto& [time, angle] : {std::pair(0, 0), {1, middle}, {2, end}})
        keys.rotationFrame._keyFrames.emplace_back(float(time), Vec3(0, angle, 0));
      FrameKeyLerpManager turning;
      turning.InitLerp({0, heading, 0}, &keys, {}, Vec3(1));
      turning.ObjectInit(object);
      // Two steps of 0.5 cross one pair of keys, so the first of them lands halfway. For 180 and
      // 360 that is 90 and then 270; for -180 and 0 it is -90 twice. As 180 and -180 are the same
      // rotation, only the angles themselves tell which way to go.
      for (const int halfway : {middle / 2, (middle + end) / 2}) {
        turning.Update(0.5f);
        // Directions are compared, not angles, since heading and halfway can add up to more than
        // 360.
        EXPECT_LT(glm::distance(object.transform().forward(), quatFromEuler({0, heading + halfway, 0}) * Vec3(0, 0, 1)),
                  1e-3)
            << middle << " " << end << " " << heading;
        turning.Update(0.5f);
      }
    }

  // The offset keys are still those from the start: x falls from 1 to 0 within a second, so it is
  // 0.75 at a quarter and stays 0 behind the last key, where nothing changes any more.
  KeyCurve curve(&keys);
  EXPECT_EQ(curve.first().x, 1);
  EXPECT_EQ(curve.advanceTo(0.25f).x, 0.75f);
  EXPECT_EQ(curve.advanceTo(3).x, 0);
  EXPECT_FALSE(curve.changes());
}

}  // namespace
}  // namespace client
