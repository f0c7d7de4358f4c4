/*
 * Checks the bounds of solid and flat colliders and what a ray meets. Boxes, ball and circle are
 * one unit wide before scaling, so the expected values follow by hand from position, scale, turn
 * and offset.
 */
#include "platform/object/collider.h"

#include "tests/platform/object/world.h"

namespace platform {
namespace {

class ColliderTest : public World {};

TEST_F(ColliderTest, BoundsAndRays) {
  SceneObject& object = *SceneObject::make("box");
  object.transform().setPosition(Vec3(0, 0, 10));
  object.transform().setLocalScale(Vec3(2, 1, 1));
  // The turn brings the side of length 2 onto z, so the box reaches from 9 to 11.
  object.transform().setLocalEuler(Vec3(0, 90, 0));
  BoxCollider& box = object.add<BoxCollider>();
  EXPECT_NEAR(box.bounds().extents.z, 1, 1e-5);
  EXPECT_NEAR(box.bounds().extents.x, 0.5, 1e-5);

  SceneObject& ball = *SceneObject::make("ball");
  ball.transform().setPosition(Vec3(0, 0, 5));
  // The largest scale counts for the whole ball: its radius is 0.5 * 4 = 2, so the ray along z
  // meets it at 5 - 2 = 3.
  ball.transform().setLocalScale(Vec3(1, 4, 1));
  ball.add<SphereCollider>();

  // Distances count in lengths of the direction, which needn't be 1: a hit at 3 is 3 / 2 = 1.5
  // away.
  const Ray ray{Vec3(0, 0, 0), Vec3(0, 0, 2)};
  const auto nearest = [](const Ray& from) {
    const auto hits = hitColliders(from, INFINITY, 1);
    return hits.empty() ? ColliderHit() : hits.front();
  };
  const ColliderHit hit = nearest(ray);
  EXPECT_EQ(hit.collider, ball.get<Collider>());
  EXPECT_NEAR(hit.point.z, 3, 1e-5);
  EXPECT_NEAR(hit.distance, 1.5, 1e-5);
  ball.get<Collider>()->setEnabled(false);
  EXPECT_NEAR(nearest(ray).point.z, 9, 1e-5);
  EXPECT_TRUE(hitColliders(ray, INFINITY, 8).empty());
  EXPECT_EQ(nearest({Vec3(0, 0, 20), Vec3(0, 0, 1)}).collider, nullptr);  // behind it
  EXPECT_EQ(nearest({Vec3(0, 0, 10), Vec3(0, 0, 1)}).distance, 0);        // from inside
  object.transform().setLocalScale(Vec3(0));
  EXPECT_EQ(nearest(ray).collider, nullptr);  // a box that is scaled away is nowhere, not everywhere
}

TEST_F(ColliderTest, FlatOnes) {
  SceneObject& object = *SceneObject::make("flat");
  object.transform().setPosition(Vec3(1, 1, 0));
  object.transform().setLocalScale(Vec3(2, 3, 1));
  auto& polygon = object.add<PolygonCollider2D>();
  // Scaled and moved, the corners lie at (1, 1), (3, 1) and (1, 4), hence the middle (2, 2.5).
  polygon.points = {{0, 0}, {1, 0}, {0, 1}};
  EXPECT_EQ(polygon.bounds(), (Bounds{Vec3(2, 2.5f, 0), Vec3(1, 1.5f, 0)}));
  auto& box = object.add<BoxCollider2D>();
  box.offset = Vec2(1, 0);
  EXPECT_EQ(box.bounds(), (Bounds{Vec3(3, 1, 0), Vec3(1, 1.5f, 0)}));
  // A circle stays round and takes the larger scale: 0.5 * 3 = 1.5 both ways.
  EXPECT_EQ(object.add<CircleCollider2D>().bounds(), (Bounds{Vec3(1, 1, 0), Vec3(1.5f, 1.5f, 0)}));
}

}  // namespace
}  // namespace platform
