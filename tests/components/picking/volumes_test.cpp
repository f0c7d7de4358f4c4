/*
 * Checks the 3D side of picking: ray tests on boxes, triangles and the ground, refitting of
 * bounds, and colliders that follow their scene object. Most expected numbers are worked out by
 * hand from a position, a turn and a scale. The last test covers the scripted Physics2D class
 * instead, reached by name through the registry, where an access is judged by its answer and by
 * the line it logs.
 */
#include <gtest/gtest.h>

#include "components/Classes.h"
#include "components/picking/Collider2DEx.h"
#include "components/picking/ColliderEx.h"
#include "components/picking/ECCollider.h"
#include "components/picking/RayTests.h"
#include "platform/base/log.h"
#include "platform/object/phases.h"
#include "platform/object/scene_object.h"
#include "platform/registry/invoke.h"
#include "platform/registry/registry.h"

namespace client {
namespace {

TEST(RayTests, ABoxIsMetWhereTheRayComesIn) {
  // The box reaches 1 from its middle to each side, and the last argument, 10, is the reach.
  // Distance counts in lengths of the direction, so a doubled direction halves 4 to 2. The slanted
  // ray is within x from 2 to 4 and within y from 3 to 5, so it enters at the later start, 3. A
  // start inside is a miss, while a start on a side is a hit at 0.
  const struct {
    const char* what;
    Ray ray;
    float distance;
  } cases[] = {{"ahead", {{0, 0, -5}, {0, 0, 1}}, 4},     {"twice as fast", {{0, 0, -5}, {0, 0, 2}}, 2},
               {"inside", {{0, 0, 0}, {0, 0, 1}}, -1},    {"on a side", {{0, 0, -1}, {0, 0, 1}}, 0},
               {"an edge", {{1, 1, -5}, {0, 0, 1}}, 4},   {"beside", {{1.1f, 0, -5}, {0, 0, 1}}, -1},
               {"behind", {{0, 0, 5}, {0, 0, 1}}, -1},    {"just in reach", {{-11, 0, 0}, {1, 0, 0}}, 10},
               {"too far", {{-12, 0, 0}, {1, 0, 0}}, -1}, {"from above", {{-3, 4, 0}, {1, -1, 0}}, 3},
               {"no direction", {{0, 0, -5}, {}}, -1}};
  for (const auto& c : cases) EXPECT_EQ(BoundProxy::IntersectRay(c.ray, {}, Vec3(1), 10), c.distance) << c.what;

  StaticECBoxCollider door({10, 0, 0}, {4, 2, 1}, quatFromEuler({0, 90, 0}));
  // The quarter turn lays the door's width along z. Unturned, both answers would be the other way
  // round.
  EXPECT_TRUE(door.IsRayCast({10, 5, 1.9f}, {0, -1, 0}));
  EXPECT_FALSE(door.IsRayCast({11.9f, 5, 0}, {0, -1, 0}));
  // Place and turn stay, and the new middle and scale work together: 8 * 0.25 = 2 along the door's
  // own x, which now points to -z, with a half width of 4 * 0.25 = 1. The door spans z -3 to -1.
  door.ResetBox({8, 0, 0}, Vec3(0.25f));
  EXPECT_TRUE(door.IsRayCast({10, 5, -2.9f}, {0, -1, 0}));
  EXPECT_FALSE(door.IsRayCast({10, 5, -0.9f}, {0, -1, 0}));
}

TEST(RayTests, TrianglesHaveTwoSidesAndTheGroundIsAlwaysFound) {
  const auto down = [](Vec3 from, float way) {
    return RayCastProxy::IntersectTriangleV3(from, {0, -way, 0}, {0, 1, 0}, {0, 1, 2}, {2, 1, 0});
  };
  EXPECT_EQ(down({0.5f, 4, 0.5f}, 1), 3);
  // The distance is signed: a triangle behind the start gives -3, so a negative value alone does
  // not mean a miss.
  EXPECT_EQ(down({0.5f, 4, 0.5f}, -1), -3);
  EXPECT_EQ(down({1.5f, 4, 1.5f}, 1), -1);
  EXPECT_EQ(GoundRayCastProxy::Raycast(1, {{0, 5, 0}, {1, -2, 0}}), Vec3(2, 1, 0));
  // A level ray never comes down to the ground, so the answer is the point at ground height below
  // its start.
  EXPECT_EQ(GoundRayCastProxy::Raycast(1, {{3, 5, 0}, {1, 0, 0}}), Vec3(3, 1, 0));
}

TEST(BoundsEx, IsFittedAgainAndAgainFromTheSameBox) {
  BoundsEx box({}, {2, 4, 6});
  // The second round must start from the original box again. Fitting the already fitted one would
  // turn it once more and give a maximum of (2, 2, 2).
  for (int twice = 0; twice < 2; ++twice)
    BoundsEx::ReBoundApproximate(box, transformMatrix({1, 0, 0}, quatFromEuler({0, 90, 0}), Vec3(1)));
  EXPECT_TRUE(approximately(box.max(), {4, 2, 1}));
  // Points are read in threes, and the 99 left over is ignored.
  const float points[] = {3, 0, 0, 1, 2, 0, 99};
  Vec3 center;
  BoundsEx::ReBound(box, translation({0, 0, 5}), points, center);
  // The braces hold a middle and half sizes, unlike the BoundsEx constructor above, which takes
  // the full size. The box is moved by the matrix, while center stays as it was before the matrix.
  EXPECT_EQ(box, (Bounds{{2, 1, 5}, {1, 1, 0}}));
  EXPECT_EQ(center, Vec3(2, 1, 0));
  EXPECT_EQ(box.SqrDistance({5, 1, 6}), 5);
  EXPECT_TRUE(box.IntersectRayFast(RayEx({2, 1, 0}, {0, 0, 9})));
}

TEST(ColliderEx, FollowsItsObject) {
  SceneObject& object = *SceneObject::make("crate");
  auto& box = object.add<BoxColliderEx>();
  auto& sphere = object.add<SphereColliderEx>();
  auto& flat = object.add<BoxCollider2DEx>();
  box.GetDisplayCollider({0, 0, 0}, {2, 4, 6});
  sphere.GetDisplayCollider({-1, -2, -3}, {1, 2, 3});
  flat.Initialization({}, {4, 2});
  object.transform().setPosition({0, 0, 10});
  object.transform().setLocalScale({1, 3, 2});
  object.transform().setEuler({0, 0, 90});

  RaycastHitEx hit;
  // Local y, 4 long and scaled by 3, now runs along -x, so the box spans x -12 to 0, y 0 to 2 and
  // z 10 to 22. Its near side is 10 away in world units, whatever the length of the direction, and
  // a miss clears the collider.
  ASSERT_TRUE(box.Raycast(RayEx({-11, 1, 0}, {0, 0, 5}), hit, 10.1f));
  EXPECT_TRUE(approximately(hit.point, {-11, 1, 10}) && hit.collider == &box);
  EXPECT_FALSE(box.Raycast(RayEx({-11, 1, 0}, {0, 0, 5}), hit, 9) || hit.collider);
  EXPECT_TRUE(approximately(box.bounds().size(), {12, 2, 12}));
  ASSERT_TRUE(sphere.Raycast(RayEx({0, 0, 20}, {0, 0, 1}), hit, 1));
  // The ray starts beyond the sphere and points away from it, yet it hits: the entry is at z = 7,
  // 13 behind the start. The reach of 1 does not limit what lies behind.
  EXPECT_FLOAT_EQ(hit.distance, -13);
  // The last two arguments are a depth range: the object's z of 10 is within 0 to 10 but not
  // within 0 to 9.
  EXPECT_TRUE(flat._Physic2DOverlapPoint({2.9f, 1.9f}, 0, 10));
  EXPECT_FALSE(flat.OverlapPoint({0, 2.1f}) || flat._Physic2DOverlapPoint({}, 0, 9));
  destroyEverything();
  freeDeadMemory();
}

TEST(Physics2D, EachMemberSaysThatItIsNotThere) {
  registerPickingClasses();
  // For a variable, one argument is a write and none is a read. The lines are compared exactly,
  // including the double space in one of them. DefaultRaycastLayers has a real answer and logs
  // nothing.
  const struct {
    const char* member;
    ValueList arguments;
    Value answer;
    const char* line;
  } cases[] = {{"Raycast", {1.0, 2.0}, {}, "Physics2D - 使用了px未实现的功能[Raycast]"},
               {"RaycastNonAlloc", {}, -1, "Physics2D - 使用了px未实现的功能[RaycastNonAlloc]"},
               {"queriesHitTriggers", {true}, {}, "Physics2D - 使用了未实现的setter[queriesHitTriggers]"},
               {"queriesHitTriggers", {}, false, "Physics2D - 使用了未实现的getter[queriesHitTriggers]"},
               {"velocityIterations", {8.0}, {}, "Physics2D -  使用了未实现的setter[velocityIterations]"},
               {"velocityIterations", {}, -1, "Physics2D - 使用了未实现的getter[velocityIterations]"},
               {"DefaultRaycastLayers", {}, -5, ""}};
  std::string lines;
  // Kept in a variable because remove needs the same delegate that add got; it writes to a local
  // string and must be gone before that ends.
  const Delegate<void(const std::string&, const std::string&, LogKind)> hear =
      [&](const std::string& text, const std::string&, LogKind) { lines += text; };
  logged().add(hear);
  for (const auto& c : cases) {
    EXPECT_EQ(accessStatic("Varnel.CommonSystem.Proxy.UPhysics.Physics2DEx", c.member, c.arguments).text(),
              c.answer.text());
    // Takes the text and empties it, so the next case sees only its own line.
    EXPECT_EQ(std::exchange(lines, ""), c.line);
  }
  logged().remove(hear);
}

}  // namespace
}  // namespace client
