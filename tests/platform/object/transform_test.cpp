/*
 * Checks the geometry of nested Transforms: how positions, turns and scales combine down a chain,
 * what changing the parent keeps, how children are ordered and found, and how changes are noticed.
 * The fixture hangs leaf below middle below top; tests set local or world values on one of them
 * and read the result on another. Calculated vectors are compared by distance, values that must
 * stay as written by equality.
 */
#include <glm/gtc/constants.hpp>

#include "platform/base/geometry.h"
#include "tests/platform/object/world.h"

namespace platform {

void PrintTo(const glm::vec3& v, std::ostream* out) { *out << v.x << " " << v.y << " " << v.z; }

namespace {

using Keep = Transform::Keep;

// One tolerance for the length of the whole difference, not for each axis. The first argument is
// written out twice, so it should have no side effects.
#define EXPECT_NEAR3(a, b) EXPECT_LT(glm::length((a) - (b)), 1e-4f) << testing::PrintToString(a)

class TransformTest : public World {
 protected:
  Transform& top = SceneObject::make("top")->transform();
  Transform& middle = SceneObject::make("middle")->transform();
  Transform& leaf = SceneObject::make("leaf")->transform();
  TransformTest() {
    middle.setParent(&top, Keep::Local);
    leaf.setParent(&middle, Keep::Local);
  }
};

TEST_F(TransformTest, UnevenScalesComposeAsMatrices) {
  top.setLocalScale(Vec3(2, 1, 1));
  middle.setLocalEuler(Vec3(0, 0, 90));
  leaf.setLocalPosition(Vec3(1, 0, 0));
  // The turn comes before top's scale: (1, 0, 0) turns to (0, 1, 0), which the factor 2 on x
  // leaves alone. At 45 degrees it turns to (s, s, 0) with s = 0.707, and the scale makes that
  // (1.414, 0.707, 0).
  EXPECT_NEAR3(leaf.position(), Vec3(0, 1, 0));
  middle.setLocalEuler(Vec3(0, 0, 45));
  const float s = std::sqrt(0.5f);
  EXPECT_NEAR3(leaf.position(), Vec3(2 * s, s, 0));
  EXPECT_NEAR3(leaf.toLocal(leaf.toWorld(Vec3(1, 2, 3))), Vec3(1, 2, 3));
  top.setLocalPosition(Vec3(0, 0, 5));  // right at once after an ancestor moved
  EXPECT_NEAR3(leaf.position(), Vec3(2 * s, s, 5));
}

TEST_F(TransformTest, AxesAndTurns) {
  top.setEuler(Vec3(0, 90, 0));  // yaw is positive towards +x
  EXPECT_NEAR3(top.forward(), Vec3(1, 0, 0));
  leaf.setUp(Vec3(0, 0, 1));
  EXPECT_NEAR3(leaf.up(), Vec3(0, 0, 1));
  // Looking at a point also brings up back to +y, whatever setUp left behind.
  leaf.lookAt(leaf.position() + Vec3(0, 0, -3));
  EXPECT_NEAR3(leaf.forward(), Vec3(0, 0, -1));
  EXPECT_NEAR3(leaf.up(), Vec3(0, 1, 0));

  leaf.setPosition(Vec3(1, 0, 0));
  // w comes first, so this is no turn at all and leaf faces +z.
  leaf.setRotation(Quat(1, 0, 0, 0));
  // A quarter turn about y takes +x to -z and +z to +x. It moves the position around the point and
  // turns the facing with it; the further 90 degrees below then take the facing on to -z.
  leaf.rotateAround(Vec3(0, 0, 0), Vec3(0, 1, 0), 90);
  EXPECT_NEAR3(leaf.position(), Vec3(0, 0, -1));
  EXPECT_NEAR3(leaf.forward(), Vec3(1, 0, 0));
  leaf.rotate(Vec3(0, 90, 0));
  EXPECT_NEAR3(leaf.forward(), Vec3(0, 0, -1));
}

TEST_F(TransformTest, EulerAnglesStayAsWritten) {
  // Angles are kept as given, not worked out again from the rotation, which would turn 400 into
  // 40. That lets a caller change one angle and write the other two back unharmed.
  leaf.setLocalEuler(Vec3(100, 400, -20));
  EXPECT_EQ(leaf.localEuler(), Vec3(100, 400, -20));
  leaf.setLocalEuler(Vec3(leaf.localEuler().x, leaf.localEuler().y, 5));
  EXPECT_EQ(leaf.localEuler(), Vec3(100, 400, 5));
  // A rotation brings no written angles with it, so here they are calculated.
  leaf.setLocalRotation(quatFromEuler(Vec3(10, 20, 30)));
  EXPECT_NEAR3(leaf.localEuler(), Vec3(10, 20, 30));
}

TEST_F(TransformTest, ParentsWithBothKindsOfKeeping) {
  top.setPosition(Vec3(10, 0, 0));
  top.setLocalScale(Vec3(2, 2, 2));
  top.setLocalEuler(Vec3(0, 90, 0));
  Transform& other = SceneObject::make("other")->transform();
  other.setPosition(Vec3(1, 2, 3));
  // To keep a world scale of 1 below a parent of scale 2, the local scale becomes 0.5. Taking the
  // parent away with Keep::Local then leaves that 0.5 as it is.
  other.setParent(&top, Keep::World);
  EXPECT_NEAR3(other.position(), Vec3(1, 2, 3));
  EXPECT_NEAR3(other.worldScale(), Vec3(1, 1, 1));
  EXPECT_NEAR3(other.localScale(), Vec3(0.5f, 0.5f, 0.5f));
  EXPECT_NEAR3(other.forward(), Vec3(0, 0, 1));
  other.setParent(nullptr, Keep::Local);
  EXPECT_NEAR3(other.localScale(), Vec3(0.5f, 0.5f, 0.5f));

  top.setLocalScale(Vec3(0, 0, 0));  // no place can be kept below something flat: the local values stay
  other.setLocalPosition(Vec3(1, 2, 3));
  other.setParent(&top, Keep::World);
  EXPECT_EQ(other.localPosition(), Vec3(1, 2, 3));

  // leaf is below top, so the call is ignored and top stays a root.
  top.setParent(&leaf, Keep::Local);  // a cycle
  EXPECT_EQ(top.parent(), nullptr);
}

TEST_F(TransformTest, ChildrenInOrder) {
  Transform& second = SceneObject::make("second")->transform();
  Transform& third = SceneObject::make("third")->transform();
  second.setParent(&top, Keep::Local);
  third.setParent(&top, Keep::Local);
  // An inactive child keeps its place in the order and can still be found.
  third.object().setActive(false);
  third.setSiblingIndex(0);
  EXPECT_EQ(top.children(), (std::vector<Transform*>{&third, &middle, &second}));
  // An index past the end means the last place, here 2 of 0 to 2, whereas child(3) throws.
  third.setSiblingIndex(99);
  EXPECT_EQ(third.siblingIndex(), 2);
  EXPECT_THROW(top.child(3), OutOfRange);
  EXPECT_EQ(top.find("middle/leaf"), &leaf);
  EXPECT_EQ(top.find("third"), &third);
  // A path starts at the direct children; leaf is one level further down.
  EXPECT_EQ(top.find("leaf"), nullptr);
  EXPECT_EQ(leaf.path(), "/top/middle/leaf");
  EXPECT_EQ(&leaf.root(), &top);
  EXPECT_TRUE(leaf.isChildOf(top));
}

// A turn and a size say all of a thing below mirrored ones, and it can be turned as one likes.
TEST_F(TransformTest, TurnsBelowMirroredThings) {
  for (const Vec3 mirror : {Vec3(-1, 1, 1), Vec3(1, -2, 1), Vec3(-1, 1, -3), Vec3(-2, -2, -2)}) {
    SCOPED_TRACE(testing::PrintToString(mirror));
    top.setLocalEuler(Vec3(10, 20, 30));
    top.setLocalScale(mirror);
    middle.setLocalScale(Vec3(1, 1, -1));
    leaf.setLocalScale(Vec3(2, 3, 4));
    // Quarter turns below the uneven scales only swap axes, so nothing is sheared and each column
    // of the matrix can equal a turned axis times its world scale. At another angle that would not
    // hold.
    middle.setLocalEuler(Vec3(0, 90, 0));
    leaf.setLocalEuler(Vec3(90, 0, 180));
    const auto expectWhole = [&] {
      const Mat3 turn = glm::mat3_cast(leaf.rotation());
      for (int axis = 0; axis < 3; ++axis)
        EXPECT_NEAR3(turn[axis] * leaf.worldScale()[axis], Vec3(leaf.localToWorld()[axis]));
    };
    expectWhole();
    // A pitch of 90 looks straight down whatever the yaw, and has to do so in world space below
    // every mirror.
    leaf.setEuler(Vec3(90, 110, 0));
    EXPECT_NEAR3(leaf.forward(), Vec3(0, -1, 0));
  }
}

// For those who keep a mark of their own.
TEST_F(TransformTest, ChangesAreSeenBelow) {
  uint32_t version = leaf.version();
  // Stores the current version and tells whether it differs from the last one seen, so each call
  // asks only about changes since the call before.
  const auto noticed = [&] { return std::exchange(version, leaf.version()) != leaf.version(); };
  EXPECT_FALSE(noticed());
  top.setLocalPosition(Vec3(1, 0, 0));
  EXPECT_TRUE(noticed());
  top.setLocalPosition(Vec3(1, 0, 0));  // nothing new
  EXPECT_FALSE(noticed());
  // Two changes with no reading in between must still show as a change.
  middle.setLocalScale(Vec3(2, 2, 2));
  middle.setLocalScale(Vec3(3, 3, 3));
  EXPECT_TRUE(noticed());
  middle.setParent(nullptr, Keep::World);
  EXPECT_TRUE(noticed());
  // middle was taken out from under top, so moving top no longer concerns leaf.
  top.setLocalPosition(Vec3(2, 0, 0));
  EXPECT_FALSE(noticed());
}

}  // namespace
}  // namespace platform
