/*
 * Checks hit testing from single colliders up to scene-wide queries. The fixture puts each
 * collider on a scene object, then a test asks the collider itself or goes through the static
 * UPhysics and UPhysics2D queries, which find live colliders without being handed them. The scene
 * is therefore shared state and is emptied after each fixture test. The ColliderShapes tests work
 * on plain geometry and bring in an object only for its transform.
 */
#include <gtest/gtest.h>

#include "components/picking/ColliderShapes.h"
#include "components/picking/Collider2DEx.h"
#include "components/picking/UPhysics.h"
#include "core/streams/KerrowStream.h"
#include "core/text/ElementKerrowText.h"
#include "platform/base/geometry.h"
#include "platform/object/phases.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

using namespace client;

namespace {

struct QuickColliders : testing::Test {
  template <class T>
  static T& at(Vec3 position) {
    SceneObject* object = SceneObject::make("collider");
    object->transform().setPosition(position);
    return object->add<T>();
  }
  // Colliders left alive would add to the counts that the next test expects from the queries.
  ~QuickColliders() override { destroyEverything(); }
  Collider2DQuick* found[50];
};

}  // namespace

TEST_F(QuickColliders, ABoxFollowsPlaceAndScale) {
  auto& box = at<BoxCollider2DQuick>({});
  EXPECT_TRUE(box.OverlapPoint({0.5f, -0.5f}));
  EXPECT_FALSE(box.OverlapPoint({0.51f, 0}));
  // The squared gap to the box is left in colliderRadius: 0.8 - 0.5 = 0.3, so 0.09. At (1, 1) the
  // squared gap is 0.25 + 0.25 = 0.5, a miss, and a miss leaves -1 instead of the gap.
  EXPECT_TRUE(box.OverlapCycleSqrDistance({0.8f, 0}, 0.5f));
  EXPECT_NEAR(box.colliderRadius, 0.09f, 1e-6f);
  EXPECT_FALSE(box.OverlapCycleSqrDistance({1, 1}, 0.5f));
  EXPECT_EQ(box.colliderRadius, -1);

  SceneObject* parent = SceneObject::make("parent");
  box.transform().setParent(&parent->transform(), Transform::Keep::Local);
  // The offset is scaled too, sign included: 1 * -10 puts the middle at x = -10. The box then
  // spans x -15 to -5 and y -1 to 1, so -14 is in and -4 is out.
  parent->transform().setLocalScale({-10, 2, 1});
  box.offset = {1, 0};
  EXPECT_TRUE(box.OverlapPoint({-14, 0.9f})) << "a mirrored button can be tapped";
  EXPECT_FALSE(box.OverlapPoint({-4, 0}));
}

TEST_F(QuickColliders, APolygonCountsCrossings) {
  auto& polygon = at<PolygonCollider2DQuick>({});
  for (const Vec2& in : {Vec2(0, 0), {0.5f, 0.5f}, {0, -0.5f}}) EXPECT_TRUE(polygon.OverlapPoint(in)) << in.y;
  for (const Vec2& out : {Vec2(0, 1.01f), {0.9f, 0.6f}, {0, 0.9f}}) EXPECT_FALSE(polygon.OverlapPoint(out)) << out.y;

  // A U, whatever corner it begins with.
  polygon.m_points = {{0, 0}, {0, 100}, {30, 100}, {50, 40}, {70, 100}, {100, 100}, {100, 0}};
  // Each turn makes another edge the closing one, from the last corner to the first. To the right
  // of (50, 80), in the notch, lie edges at x 63.3 and 100: two crossings, so outside. The level
  // of (10, 40) runs through the corner (50, 40), which must not count as a single crossing.
  for (size_t turn = 0; turn < polygon.m_points.size(); ++turn) {
    std::ranges::rotate(polygon.m_points, polygon.m_points.begin() + 1);
    polygon.Pack();
    for (const Vec2& in : {Vec2(10, 90), {10, 40}, {50, 20}, {90, 90}}) EXPECT_TRUE(polygon.OverlapPoint(in)) << turn;
    EXPECT_FALSE(polygon.OverlapPoint({50, 80})) << turn;
  }
  // Two corners enclose nothing, so even a point on the line between them is outside.
  polygon.m_points = {{0, 0}, {5, 0}};
  polygon.Pack();
  EXPECT_FALSE(polygon.OverlapPoint({1, 0}));
}

TEST_F(QuickColliders, AReplacedOneDoesNotTakeItsSuccessorAlong) {
  auto& old = at<BoxCollider2DQuick>({});
  // Both boxes sit on one object, so dropping the old one must go by component and not by object.
  auto& next = old.object().add<BoxCollider2DQuick>();
  destroyNow(&old);
  ASSERT_EQ(UPhysics::OverlapPointNonAlloc({}, found), 1);
  EXPECT_EQ(found[0], &next);
  next.object().setActive(false);
  EXPECT_EQ(UPhysics::OverlapPointNonAlloc({}, found), 0);
}

TEST_F(QuickColliders, QueriesStopWhenTheyAreFull) {
  for (int i = 0; i < 60; ++i) at<BoxCollider2DQuick>({0, 0, -1});
  EXPECT_EQ(UPhysics::OverlapPointNonAlloc({}, found), 50);
  // With the same 50 slots the circle query stops at 49, one earlier than the point query.
  EXPECT_EQ(UPhysics::OverlapCycleSqrDistance({}, 1, found), 49);

  at<SphereCollider>({0, 0, 20});
  at<BoxCollider>({0, 0, 5}).object().setLayer(3);
  auto& near = at<BoxCollider>({0, 0, 8});
  RayCastInfo hits[3];
  // The sphere at 20 is past the reach of 10, and mask 1 leaves out layer 3. That leaves the box
  // at 8, which comes first, and the quick boxes at z = -1 fill the other two slots.
  ASSERT_EQ(UPhysics::RaycastNonAlloc({{}, {0, 0, 1}}, hits, 10, 1), 3);
  EXPECT_EQ(hits[0].gameobject, near.owner());
  EXPECT_EQ(hits[1].distance, -1) << "quick ones are hit behind the origin too";
}

TEST_F(QuickColliders, RaysLeaveARecordAlsoWhenTheyMiss) {
  const Ray ahead{{0, 0, 1}, {0, 0, 2}}, beside{{9, 0, 1}, {0, 0, 2}};
  const auto& plain = at<Collider2DQuick>({0, 0, 5});
  const auto& box = at<BoxCollider2DQuick>({0, 0, 5});
  const auto& flat = at<PolygonCollider2DQuickEx>({0, 0, 5});
  // Filled with an owner and a distance beforehand, so a call that leaves the record untouched is
  // noticed. A missed box still names its object, so only the returned bool tells a hit from a
  // miss.
  RayCastInfo hit{box.owner(), 7};
  EXPECT_FALSE(plain.RayCast(ahead, hit) || hit.gameobject || hit.distance != 0);
  EXPECT_FALSE(box.RayCast(beside, hit) || hit.gameobject != box.owner() || hit.distance != 0);
  // Distance counts in lengths of the direction, which is not normalised here: (5 - 1) / 2 = 2.
  // The flat polygon reports the same distance but leaves the point at zero.
  EXPECT_TRUE(box.RayCast(ahead, hit) && hit.distance == 2 && hit.point == Vec3(0, 0, 5));
  EXPECT_TRUE(flat.RayCast(ahead, hit) && hit.distance == 2 && hit.point == Vec3());
}

TEST_F(QuickColliders, FlatEngineCollidersAreMetByRaysAndCircles) {
  auto& circle = at<CircleCollider2D>({10, 0, 0});
  auto& diamond = at<BoxCollider2D>({5, 0, 0});
  diamond.transform().setEuler({0, 0, 45});
  ASSERT_EQ(UPhysics2D::RaycastNonAlloc({0, 0.1f}, {2, 0}), 2);
  // Turned by 45 degrees, the unit box reaches sqrt(0.5) to each side. At height 0.1 its left edge
  // is at 5 - (sqrt(0.5) - 0.1). The direction has length 2, yet this distance is in world units.
  EXPECT_NEAR(UPhysics2D::s_rayCastHitBuffer[0].distance, 5.1f - std::sqrt(0.5f), 1e-4f);
  EXPECT_NEAR(UPhysics2D::Raycast({7, 0}, {1, 0}).distance, 2.5f, 1e-4f);
  EXPECT_EQ(UPhysics2D::Raycast({7, 0}, {0, 1}).collider, nullptr);
  EXPECT_EQ(UPhysics2D::OverlapCircleAll({5, 0}, 0.1f), std::vector<Collider2D*>{&diamond});
  EXPECT_EQ(UPhysics2D::OverlapCircleAll({11, 0}, 0.6f), std::vector<Collider2D*>{&circle});
  // The corner of an unturned box, (5.5, 0.5), would be only 0.14 away and be hit; the slanted
  // edge is about 0.35 away.
  EXPECT_TRUE(UPhysics2D::OverlapCircleAll({5.6f, 0.6f}, 0.2f).empty());
}

TEST(ColliderShapes, OverlapAndCoverCircles) {
  const ColliderShapeCircle circle({0, 0}, 3);
  const ColliderShapeQuad quad({0, 0}, {2, 2});
  const ColliderShapeTriangle triangle({0, 0}, {4, 0}, {0, 4});
  const ColliderShapeSector sector({0, 0}, 5, 1.5707964f);
  const ColliderShapeLine line({0, 0}, {4, 0});
  // Touching counts as overlap: the circle of radius 3 meets one of radius 1 at distance 4. The
  // quad takes its full size, so it covers radius 1 but not 1.01. The sector opens around +y, 45
  // degrees to each side. For sector and line, covers is true in each row, even without overlap,
  // so it does not mean containment there.
  const struct {
    const ColliderShapeBase& shape;
    Vec2 centre;
    float radius;
    bool overlaps, covers;
  } cases[] = {
      {circle, {1, 0}, 1, true, true},    {circle, {4, 0}, 1, true, false},      {circle, {5, 0}, 1, false, false},
      {quad, {0, 0}, 1, true, true},      {quad, {0, 0}, 1.01f, true, false},    {quad, {2, 2}, 1.4f, false, false},
      {triangle, {1, 1}, 1, true, true},  {triangle, {2, 0}, 0.1f, true, false}, {triangle, {3, 3}, 1, false, false},
      {sector, {0, 5.5f}, 1, true, true}, {sector, {-3, 2}, 1, true, true},      {sector, {3, 0}, 1, false, true},
      {line, {2, 1}, 1, true, true},      {line, {5, 1}, 1, false, true},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(c.shape.OverlapOnCircle(ColliderShapeCircle(c.centre, c.radius)), c.overlaps) << &c - cases;
    EXPECT_EQ(c.shape.CoverOnCircle(ColliderShapeCircle(c.centre, c.radius)), c.covers) << &c - cases;
  }
  HitResult hits;
  EXPECT_TRUE(line.HitByCircle(circle, hits));
  EXPECT_EQ(hits.Points, std::vector{Vec2(3, 0)});
}

TEST(ColliderShapes, AQuadIsStoredAndTurnsOnlyWithItsObject) {
  ColliderShapeQuadParams record, fromBytes, fromText;
  record.offset = {1, 0};
  record.size = {8, 2};
  KerrowStream out;
  // The record goes through a clone, bytes and text before a shape is made, so a field lost on the
  // way shows up in the final check.
  record.Clone()->Save(out);
  EXPECT_EQ(out.Length(), 20u);
  KerrowStream in(out.PopBuffer());
  fromBytes.Load(in);
  ElementKerrowText text;
  fromBytes.SaveToTxt(text);
  fromText.LoadFromTxt(text);

  SceneObject* object = SceneObject::make("element");
  object->transform().setEuler({0, 0, 90});
  const auto shape = ColliderShapeBase::CreateColliderShape(fromText);
  // Turned by 90 degrees, the quad spans y from 1 - 4 = -3 to 5 and holds the circle, which ends
  // at 4.5. If the second update added its turn to the first, the quad would lie flat again and
  // miss it.
  for (int update = 0; update < 2; ++update) {
    shape->UpdateParmeters(&fromText, object->transform());
    EXPECT_TRUE(shape->CoverOnCircle(ColliderShapeCircle({0, 4}, 0.5f)));
  }
  destroyNow(object);
}
