// The figures of the 2D games.
#include "components/GameObjectOption.h"
#include "engine/Classes.h"
#include "graphics/RenderObjectVisiableMask.h"
#include "objects/features/AttachFeature.h"
#include "objects/flat/BallObject2D.h"
#include "platform/gfx/render/sorting_group.h"
#include "platform/gfx/skeleton2d/skeleton.h"
#include "platform/object/collider.h"
#include "platform/registry/invoke.h"
#include "render/CameraWorld.h"
#include "tests/objects/flat/flat_world.h"

namespace client {
namespace {

// Checks the flat figures of the 2D games: sprites with eight directions, balls that grow and
// roll, and a simpler object that just moves. A test makes a display, gives orders through it,
// lets frames of a sixtieth of a second pass, and then reads the inner 2D object, its renderer or
// a drawn picture. Parts and riders hang on a leader as followers and take over place, animation
// and sorting order from it. Deleted objects return to a pool, so several tests check that a
// revived one carries nothing over.
TEST(SpriteTexts, DirectionsAndPoints) {
  // A direction spans 45 degrees, and whole turns are taken off first: 400 is 40 and gives 1, -810
  // is -90, thus 270, and gives 6. The edge lies at 23 and not at 22.5, and what is no number
  // counts as 0.
  for (const auto& [angle, direction] : std::vector<std::pair<float, int>>{
           {22.9f, 0}, {23, 1}, {-90, 6}, {400, 1}, {225, 5}, {338, 0}, {-22, 0}, {-810, 6}, {NAN, 0}})
    EXPECT_EQ(SpriteObject2D::DirOfAngle(angle), direction) << angle;
  std::vector<SPRITEEXDATA> anchors;
  // An entry ends with its bar, so the last one, which has none, is dropped. 10_20 lacks a field
  // and becomes an empty entry that keeps its place, and x reads as 0. Pixels are divided by 64:
  // 16 gives 0.25 and 64 gives 1.
  SPRITEEXDATA::StringToDataList("16_32_0.1|10_20|x_64_1|30_40_0.1", anchors);
  ASSERT_EQ(anchors.size(), 3u);
  EXPECT_EQ(Vec4(anchors[0].x, anchors[0].y, anchors[1].x, anchors[2].y), Vec4(0.25f, 0.5f, 0, 1));
  std::vector<SPRITEFOOTINFO> feet;
  SPRITEFOOTINFO::StringToDataList("16_-8|3|", feet);
  // Written back in pixels. The incomplete 3 keeps its place as 0_0, so the entries after it would
  // not shift to other directions.
  EXPECT_EQ(SPRITEFOOTINFO::DataListToString(feet), "16_-8|0_0|");
}

TEST_F(Sprites, FramesChangeAndTheRightSideIsTheLeftMirrored) {
  DisplayObjectVx& hero = appear();
  hero.PlayAnim(kRun, 0, false, 0);
  ASSERT_TRUE(runUntil([&] { return hero.animation().GetCurAnim() == kRun; }));
  hero.motion().SetDirection(135);
  run();
  const SpriteRenderer& renderer = rendererOf(objectOf(hero));
  const Ref<Sprite> first = renderer.sprite;
  run(6);
  EXPECT_NE(renderer.sprite, first);

  // Stops the animation so that both pictures show the same frame and differ by the direction
  // alone.
  objectOf(hero).SetAnimationRate(0);
  const Picture left = picture();
  const float at = stateOf(objectOf(hero)).at;
  hero.motion().RotateByAngle(225, 1);
  const Picture right = picture();
  EXPECT_EQ(stateOf(objectOf(hero)).state, "225");
  EXPECT_EQ(stateOf(objectOf(hero)).at, at);
  // Without this an empty picture on both sides would pass the comparison.
  EXPECT_TRUE(covered(left, {0, 1.1f}));
  int differing = 0;
  for (int y = 110; y < 240; ++y)
    for (int x = 80; x < 176; ++x)
      differing += std::abs(Pictures::pixel(left, x, y).r - Pictures::pixel(right, 255 - x, y).r) > 8;
  EXPECT_EQ(differing, 0);

  hero.SetCastOutline(true, Color::white(), Color::white(), 2);
  EXPECT_EQ(renderer.sharedMaterial()->shader().name(), "varnel/2d/sprite/normal_outline");
  hero.SetCastOutline(false, {}, {}, 0);
  EXPECT_EQ(renderer.sharedMaterial()->shader().name(), "varnel/2d/sprite/normal");
  const auto tint = [&] { return renderer.sharedMaterial()->getVector("_Color"); };
  const Vec4 plain = tint();
  // The outline swaps the shader and back. Ending it must leave the colour of that moment, not one
  // remembered from an earlier outline, so the tint is changed in between.
  for (const Vec4& color : {Vec4(0, 1, 0, 1), plain}) {
    color == plain ? hero.look().ResetColor() : hero.look().SetVecColor(color.r, color.g, color.b);
    hero.SetCastOutline(true, {1, 0, 0, 1}, Color::white(), 2);
    hero.SetCastOutline(false, {}, {}, 0);
    EXPECT_EQ(tint(), color);
  }
  hero.node()->transform().setLocalEuler({0, 70, 0});  // in a story
  objectOf(hero).LetGo();
  EXPECT_EQ(hero.node()->transform().localEuler(), Vec3());
  hero.visibility().SetShow(false);
  EXPECT_FALSE(covered(picture(), {0, 1.1f}));
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(Sprites, TheyWalkInThePlane) {
  DisplayObjectVx& hero = appear();
  hero.SetPos(1, 2);
  // The way is two units long in the plane and takes one second at speed 2. If the 9 in depth
  // counted, the figure would not arrive within the 75 frames given here.
  objectOf(hero).Go(std::vector<Vec3>{{1, 2, 0}, {0, 2, 9}, {0, 1, 0}}, 2, 0.2f);
  run(15);
  // After a quarter of a second it is half a unit along the first leg, and going left is 90.
  EXPECT_EQ(stateOf(objectOf(hero)).state, "90");
  run(60);
  EXPECT_EQ(hero.motion().GetPos(), Vec3(0, 1, 0));
  EXPECT_EQ(stateOf(objectOf(hero)).state, "180");
  hero.MoveTo({0, 1.01f, 9}, 0);  // at the least speed
  // The order is refused, and the walk begun before still reaches its end.
  EXPECT_FALSE(objectOf(hero).MoveTo(5, 5, 1));
  run(10);
  EXPECT_EQ(hero.motion().GetPos(), Vec3(0, 1.01f, 0));
  hero.MoveTo({0, 0, 0}, 0.05f);  // which is slower
  run(60);
  // One second at 0.05 leads from 1.01 to 0.96, so a speed that is given may lie below the least
  // one.
  EXPECT_NEAR(hero.motion().GetPos().y, 0.96f, 0.002f);
}

TEST_F(Sprites, PartsFollowAnchorOnAnchor) {
  DisplayObjectVx& hero = appear();
  hero.motion().SetDirection(135);
  hero.attachments().AttachByInfo(DisplayAttachInfo::NewEmpty_Engine(eBoneName::eBack, kOther, false, 0));
  // The follower is added once its model has loaded, so the list is tested before its first entry
  // is used.
  ASSERT_TRUE(runUntil(
      [&] { return !objectOf(hero).GetFollowers().empty() && objectOf(hero).GetFollowers()[0]->IsShowing(); }));
  AnimationObject2D& part = *objectOf(hero).GetFollowers()[0];
  EXPECT_EQ(part.GetObject()->transform().parent()->name(), "foot");
  EXPECT_EQ(part.GetPos(), Vec3(1, 1, 0));
  EXPECT_EQ(rendererOf(part).sortingOrder, 6);
  hero.motion().SetDirection(225);
  // The anchor of 135 serves 225 as well, with x turned round.
  EXPECT_EQ(part.GetPos(), Vec3(-1, 1, 0));
  hero.motion().SetDirection(180);  // neither has an anchor for that
  EXPECT_EQ(part.GetPos(), Vec3());
  EXPECT_EQ(rendererOf(part).sortingOrder, 7);
  hero.PlayAnim(kRun, 0, false, 0);
  EXPECT_TRUE(runUntil([&] { return part.GetCurAni() == kRun; }));

  hero.attachments().DetachAllObject(eBoneName::eBack);
  EXPECT_TRUE(objectOf(hero).GetFollowers().empty());
  DisplayObjectVx& next = appear(kSecond);
  // The part went back to the pool when it was detached, so the reference still holds and now
  // means the new figure.
  EXPECT_EQ(&objectOf(next), &part) << "revived";
  EXPECT_EQ(rendererOf(part).sortingOrder, 0);
  EXPECT_EQ(stateOf(part).state, "0");

  next.visibility().SetSortingOrder(2);
  next.attachments().AttachTo(hero, eBoneName::eBack, false);
  run(3);
  EXPECT_EQ(part.GetManager(), &objectOf(hero));
  // The order given by the leader replaces its own 2 and isn't added to it.
  EXPECT_EQ(rendererOf(part).sortingOrder, 7);
  EXPECT_TRUE(next.DetachFrom(0));
  EXPECT_FALSE(part.GetManager() || part.HasParent());
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(Sprites, ARiderIsSortedWithHisMount) {
  DisplayObjectVx &mount = appear(), &rider = appear(kSecond);
  const auto order = [&] { return rider.node()->get<SortingGroup>()->sortingOrder; };
  rider.visibility().SetSortingOrder(-30);
  rider.attachments().AttachTo(mount, eBoneName::eBuff, false);
  run(3);
  // While he rides, his own order is merely remembered. What counts is the 1 relative to the
  // mount, and -40 takes effect after he gets off or in a copy that stands alone.
  rider.visibility().SetSortingOrder(-40);
  EXPECT_TRUE(rider.node()->get<SortingGroup>()->enabled());
  EXPECT_EQ(order(), 1) << "before it";
  const DisplayObjectVx& copy = display(objects.CloneCutSceneObject(rider.GetDisplayHandle(), true, {}));
  EXPECT_EQ(copy._GetInnerObject()->GetObjectBaseInfo()->m_nSortingOrder, -40) << "it stands on its own feet";
  EXPECT_TRUE(rider.DetachFrom(0));
  EXPECT_EQ(order(), -40);
}

TEST_F(Sprites, PartsKeepStepAndTheirSide) {
  DisplayObjectVx& hero = appear();
  hero.motion().SetDirection(90);
  hero.animation().SetAnimationRate(0.5f);
  hero.PlayAnim(kRun, 0, true, 0);
  ASSERT_TRUE(runUntil([&] { return hero.animation().IsPlayAnim(kRun); }));
  run(10);
  // The cloak comes when the animation has already run for a while, so it has to start at the
  // leader's time and not at the beginning.
  hero.attachments().AttachByInfo(DisplayAttachInfo::NewEmpty_Engine(eBoneName::eBack, kOther, false, 0));
  const AttachInfo& cloak = *hero.feature<AttachFeature>().GetBoneAttachInfo(eBoneName::eBack)[0];
  ASSERT_TRUE(runUntil([&] { return cloak.m_aobj && cloak.m_aobj->IsPlayAnimation(kRun); }));
  for (int i = 0; i < 2; ++i) {
    run(20);
    EXPECT_EQ(stateOf(*cloak.m_aobj).state, "90");
    EXPECT_NEAR(stateOf(*cloak.m_aobj).at, stateOf(*hero._GetInnerObject()).at, 0.011f);
    // Switching the node off and on may set an animation back, so the second round checks that
    // direction and time are found again.
    cloak.m_ent->setActive(false);
    cloak.m_ent->setActive(true);
  }
}

TEST_F(Sprites, AnOutlineWaitsForTheModel) {
  DisplayObjectVx& hero = display(addDisplay());
  hero.SetCastOutline(true, Color::white(), Color::white(), 1);
  runUntilDisplaysAreThere();
  run();
  EXPECT_TRUE(hero.option()->_bOutline);
}

TEST_F(Sprites, FootPointsMoveTheFootUntilTheObjectServesAnother) {
  DisplayObjectVx& hero = appear();
  SpriteObject2D& sprite = objectOf(hero);
  const auto feet = std::make_shared<SpriteObject2D::FootPoints>(2);
  // The entries go by direction, so the fourth belongs to 135. 225 uses it mirrored, and 180 would
  // be the fifth, which is missing, so the foot stays at the origin.
  SPRITEFOOTINFO::StringToDataList("0_0|0_0|0_0|-32_128|", (*feet)[kStand]);
  sprite.SetFootInfo(feet);
  for (const auto& [angle, foot] : {std::pair(135.f, Vec3(1, -2, 0)), {180.f, Vec3()}, {225.f, Vec3(-1, -2, 0)}}) {
    hero.motion().SetDirection(angle);
    EXPECT_EQ(sprite.GetFootTransform()->localPosition() * 64.f, foot) << angle;
  }
  hero.SetCastOutline(true, Color::white(), Color::white(), 2);
  objects.DeleteDisplayObject(hero.GetDisplayHandle());
  // Time for the deleted object to reach the pool, from which the next figure takes it.
  run(30);
  ASSERT_EQ(&objectOf(appear()), &sprite) << "revived";
  EXPECT_EQ(sprite.GetFootTransform()->localPosition(), Vec3());
  EXPECT_EQ(rendererOf(sprite).sharedMaterial()->shader().name(), "varnel/2d/sprite/normal");
}

TEST_F(Sprites, ARiderIsSeenAndPlaysAlong) {
  DisplayObjectVx &hero = appear(), &rider = appear(kSecond);
  hero.motion().SetDirection(135);
  rider.attachments().AttachTo(hero, eBoneName::eBack, false);
  run(5);
  EXPECT_TRUE(rider.visibility().IsShowing());
  // The same anchor that a part on the back gets at 135.
  EXPECT_EQ(objectOf(rider).GetPos(), Vec3(1, 1, 0));
  EXPECT_TRUE(covered(picture(), {1, 1.5f}));
  hero.PlayAnim(kRun, 0, false, 0);
  ASSERT_TRUE(runUntil([&] { return objectOf(rider).GetCurAni() == kRun && objectOf(hero).GetCurAni() == kRun; }));
  const float at = stateOf(objectOf(rider)).at;
  run(3);
  // The rider's animation goes on by itself and isn't held at the frame where it joined.
  EXPECT_GT(stateOf(objectOf(rider)).at, at);
  rider.DetachFrom(0);
  run(3);
  EXPECT_TRUE(rider.visibility().IsShowing());
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(Balls, TheyGrowAndAreDrawnOut) {
  DisplayObjectPelq& puff = ball(kHero);
  EXPECT_FALSE(covered(picture(), {0, -0.8f}));
  puff.SetAbsoluteSizeTo(2, 2, 2, 0.5f);
  // 15 frames are half of the half second, so the size is halfway from 1 to 2.
  run(15);
  EXPECT_NEAR(puff.motion().GetAbsoluteSize().x, 1.5f, 0.04f);
  puff.SetAbsoluteSize(9, 9, 9);  // which the next step overwrites
  run(20);
  // The size is a diameter, and the scale is half of it divided by the radius of the row: 1 / 0.5
  // = 2.
  EXPECT_EQ(puff.motion().GetSize(), 2);
  EXPECT_TRUE(covered(picture(), {0, -0.8f}));
  EXPECT_FALSE(covered(picture(), {0, -1.3f}));
  puff.SetWarpParams({0, 1}, 3, 0);
  puff.ChangeWarpState(true);
  run(2);
  const Picture rushing = picture();
  // The ball rushes upwards and is drawn out behind: below it reaches past its radius of 1, above
  // it doesn't.
  EXPECT_TRUE(covered(rushing, {0, -1.3f}));
  EXPECT_FALSE(covered(rushing, {0, 1.3f}));
  EXPECT_NE(puff._GetBoneObject(eBoneName::eHead)->transform().localPosition().y, 0) << "it bobs with its bone";
  EXPECT_FALSE(puff.AddBone(eBoneName::eBody, {}, -1));
  EXPECT_TRUE(puff.AddBone(eBoneName::eBack, {}, eBoneName::eHead));
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(Balls, AFollowerPlaysAndTurnsForItsLeader) {
  DisplayObjectPelq &marble = ball(kSecond), &puff = ball(kHero), &rider = ball(kHero);
  marble.SetAbsoluteSize(3, 3, 3);
  EXPECT_EQ(marble.motion().GetSize(), 1);
  EXPECT_TRUE(marble.node()->get<Animation>()->isPlaying("stand"));

  puff.PlayAnim(kRun, 0, false, 0);
  // The classes are registered for the whole process, so an earlier test may have done it.
  if (!findClass("AnimationObject2D")) registerEngineClasses();
  access(access(Value(rider.shared_from_this()), "GetInnerObject"), "NeedRotation", {true});  // as scripts do
  rider.attachments().AttachTo(puff, eBoneName::eHead, false);
  run(3);
  // The rider was attached after the run had begun and must still join in.
  EXPECT_EQ(rider.node()->get<SkeletonAnimation>()->current()->animation, "run");
  puff.motion().RotateByDir({}, 0.05f);
  run(5);
  EXPECT_EQ(puff.motion().GetRotation(), 0);
  // The order to turn went to the leader, whose own rotation stays 0. The follower that asked for
  // rotation carries it out.
  EXPECT_NEAR(rider.motion().GetRotation(), -90, 0.01f);
  // The rider already follows the puff, so making it the leader as well would close a circle.
  puff.GetObject2D()->SetManager(rider.GetObject2D());
  EXPECT_FALSE(puff.GetObject2D()->GetManager()) << "no rings";

  rider.DetachFrom(puff.GetDisplayHandle());
  const auto held = [](const DisplayObjectPelq& ball) { return Value(ball.GetObject2D()->shared_from_this()); };
  access(held(puff), "AddFollower", {held(marble)});
  EXPECT_EQ(marble.GetObject2D()->GetManager(), puff.GetObject2D());
  objects.DeleteDisplayObject(puff.GetDisplayHandle());
  // Deleting takes some frames, and then the follower must not point to a leader that is gone.
  EXPECT_TRUE(runUntil([&] { return !marble.GetObject2D()->GetManager(); }));
}

TEST_F(Balls, OnlyTheirBodiesTurnHoweverEarly) {
  // The two rows use different kinds of animation, and both have to turn the body bone while the
  // node stays upright. The direction is set in the request, before there is a bone to turn.
  for (const int32_t row : {kHero, kSecond}) {
    DisplayObjectVx& one = display(addDisplay({}, [&](DisplayObjectInfo& request) {
      request._displayID = row;
      request._fDir = 90;
    }));
    runUntilDisplaysAreThere();
    const auto angles = [&] {
      return std::pair(one.node()->transform().localEuler(),
                       one._GetBoneObject(eBoneName::eBody)->transform().localEuler());
    };
    EXPECT_LT(glm::distance(angles().first, Vec3()) + glm::distance(angles().second, Vec3(0, 0, 90)), 0.01f);
    one.motion().SetDirection(0);
    EXPECT_LT(glm::distance(angles().first, Vec3()) + glm::distance(angles().second, Vec3()), 0.01f);
  }
}

TEST_F(Balls, AnOutlineWaitsForTheModelAndOutlastsItsMaterials) {
  DisplayObjectVx& puff = display(addDisplay());
  puff.SetCastOutline(true, Color::white(), Color::white(), 1);
  runUntilDisplaysAreThere();
  run();
  EXPECT_TRUE(puff.option()->_bOutline);
  // New materials replace the ones that carried the outline, so it has to be put on again.
  puff.look().ChangeMaterials([] {});
  run();
  EXPECT_TRUE(puff.option()->_bOutline);
}

TEST_F(Balls, AnotherModelIsAsLargeAndPlaysItsOwnAnimations) {
  DisplayObjectPelq& one = ball(kSecond);
  one.SetAbsoluteSize(6, 6, 6);
  one.attachments().AttachByInfo(DisplayAttachInfo::NewEmpty_Engine(eBoneName::eBack, kEffect, false, 0));
  const AttachInfo& glow = *one.feature<AttachFeature>().GetBoneAttachInfo(eBoneName::eBack)[0];
  one.animation().SetAnimAutoUpdate(false);
  one.animation().SetAnimAutoUpdate(true);
  EXPECT_TRUE(one.node()->get<Animation>()->isPlaying("stand"));
  one.animation().StopPlayAnim();
  // A stop would carry over to the models that follow, and the wait for the stand animation in the
  // loop would then fail.
  one.PlayAnim(kStand, 0, true, 0);  // so the stop is over, also for the next models
  for (const int32_t row : {kSecond, kHero, kSecond}) {
    one.ChangeDisplayID(row);
    ASSERT_TRUE(runUntil([&] { return one.animation().IsPlayAnim(kStand) && glow.IsAttached(); })) << row;
    EXPECT_EQ(glow.m_ent->transform().worldScale(), Vec3(3)) << "and so is what hangs on it";
    // The size of 6 has to survive the change of row, so the scale follows the row's radius: 3 /
    // 1.5 = 2 for kSecond and 3 / 0.5 = 6 for kHero.
    EXPECT_EQ(one.motion().GetSize(), 3 / one.DisplayConfig()._fPhysicBoundRadius) << row;
    EXPECT_EQ(bool(one.node()->get<SkeletonAnimation>()), row == kHero);
    if (row == kSecond) EXPECT_TRUE(one.node()->get<Animation>()->isPlaying("stand"));
    const auto* touches = one.node()->get<CircleCollider2D>();
    // A missing collider gives -1, which can't equal a radius. The radius stays that of the row,
    // since the node's scale enlarges it.
    EXPECT_EQ(touches ? touches->radius : -1, one.DisplayConfig()._fPhysicBoundRadius);
  }
}

TEST_F(Balls, TheyAreInViewAsCircles) {
  DisplayObjectPelq& marble = ball(kSecond);
  marble.DisplayConfig()._fBoundRadius = 0.5f;
  marble.DisplayConfig()._vBoundCenter = {0, 1, 0};
  marble.SetAbsoluteSize(6, 6, 6);  // a radius of 1, two units above its place
  Camera& camera = *render.GetMainCamera();
  camera.orthographic = true, camera.orthographicSize = 4;
  camera.transform().setPosition({0, 0, -10});
  camera.transform().setLocalEuler({});
  using enum eIntersection;
  // The view reaches from -4 to 4, and the circle spans from y + 1 to y + 3. At 0 that is 1 to 3,
  // inside; at 2.5 it is 3.5 to 5.5, across the edge; at 3.5 it begins at 4.5, outside.
  for (const auto& [y, wanted] : {std::pair(0.f, Full), {2.5f, Intersect}, {3.5f, None}, {-4.5f, Full}}) {
    marble.SetPos(0, y);
    EXPECT_EQ(marble.IsInFrustum(), wanted) << y;
  }
}

TEST_F(Balls, ATapPicksTheOneThatIsDrawnLast) {
  addRow(9, kOther).SetColliderSize({}, Vec3(2));
  // The three lie on the same spot, so the drawing order alone decides which one is picked.
  for (int i = 0; i < 3; ++i) ball(9);
  Vec3 tap;
  ASSERT_TRUE(render.GetCameraWorld(kMain)->GetScreenPosByWorldPos({}, tap));
  const auto picked = [&] {
    objects.picking().ForceRepick(kMain, tap);
    return objects.picking().GetRayDisplayObjectVxHandle();
  };
  EXPECT_EQ(picked(), 3u);
  objects.DeleteDisplayObject(1);
  run(30);
  // The new ball may get the node of the deleted one, so the age of a node must not decide.
  const uint32_t newest = ball(9).GetDisplayHandle();
  EXPECT_EQ(picked(), newest) << "also when another one had its node before";
  // A higher sorting order is drawn later and beats the newer handle.
  display(2).visibility().SetSortingOrder(5);
  EXPECT_EQ(picked(), 2u);
  EXPECT_EQ(display(2).node()->get<SortingGroup>()->sortingOrder, 5);
}

TEST_F(Balls, TheViewReachesFromTheEdgeAndStaysWithNoModel) {
  DisplayObjectPelq& marble = ball(kSecond);
  run();
  const Ref<Transform> disc = marble.node()->transform().find("viewRange");
  ASSERT_TRUE(disc);
  const auto width = [&] { return glm::length(disc->localToWorld()[0]); };
  EXPECT_FALSE(disc->object().activeInHierarchy());
  marble.SetViewEnable(true);
  marble.SetViewSize(4, 1);
  marble.SetAbsoluteSize(6, 6, 6);
  EXPECT_TRUE(disc->object().activeInHierarchy());
  // The view begins at the edge of the body: a diameter of 6 and 4 on either side make 14. The
  // size was changed after the view was set, so the disc has to follow it.
  EXPECT_NEAR(width(), 14, 0.001f);
  marble.visibility().SetLayer(eCullLayerDefine::eCL_SceneModel);
  run();
  // The model moves to another layer, but the disc keeps its own.
  EXPECT_EQ(disc->object().layer(), eCullLayerDefine::eCL_CustomWorld1);
  objects.DeleteDisplayObject(marble.GetDisplayHandle());
  run(30);
  // The disc is taken off the model before that is handed on, and it still exists.
  EXPECT_TRUE(disc && !disc->parent());
}

TEST_F(Balls, ACopyHasTheSizeAndGoesOnGrowingAndRushing) {
  DisplayObjectPelq& puff = ball(kHero);
  const auto copyOfIt = [&]() -> DisplayObjectVx& {
    DisplayObjectVx& copy = display(objects.CloneCutSceneObject(puff.GetDisplayHandle(), true, {}));
    EXPECT_TRUE(runUntil([&] { return copy.IsInited(); }));
    return copy;
  };
  puff.SetAbsoluteSize(3, 3, 3);
  EXPECT_EQ(copyOfIt().node()->transform().localScale(), puff.node()->transform().localScale());

  puff.SetViewSize(4, 1);
  puff.SetAbsoluteSizeTo(2, 2, 2, 0.5f);
  puff.SetWarpParams({0, 1}, 3, 0);
  puff.ChangeWarpState(true);
  // Copied while the growth is still under way. The 40 frames below are more than the 30 it takes,
  // so the copy has to finish it by itself.
  DisplayObjectVx& copy = copyOfIt();
  run(40);
  EXPECT_EQ(copy.motion().GetSize(), 2);
  // The direction is stored turned round, since the ball is drawn out behind its way.
  EXPECT_EQ(copy.node()->get<MeshRenderer>()->sharedMaterial()->getVector("_Params"), Vec4(0, -1, 3, 1));
  // The view is 2 + 2 * 4 = 10 wide, and the node's scale of 2 leaves 5 for the disc.
  EXPECT_EQ(copy.node()->transform().find("viewRange")->localScale().x, 5);
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(Balls, TheLeastKindMovesInThePlaneAndTurnsTheOtherWayRound) {
  ObjectBaseInfo* record = _CreateCommonBaseInfo(kOther, kMain, true, {}, 0);
  // The kind has to be set before the object is created from the record, because it decides which
  // class is made.
  record->m_eObjectType = eObjectType::eMinDynamicObject2D;
  auto& shot = *objects._GetObject<MinDynamicObject2D>(objects._CreateBaseObject({}, record), false);
  ASSERT_TRUE(runUntil([&] { return shot.IsInited(); }));
  EXPECT_TRUE(shot.GetObject()->get<Animation>()->isPlaying("stand"));
  shot.Go(std::vector<Vec3>{{-1, 0, 7}}, 4, 0.05f);
  run(20);
  EXPECT_EQ(shot.GetPos(), Vec3(-1, 0, 0));
  EXPECT_NEAR(shot.GetRotate(), 90, 0.01f);
  // The node turns against the rotation that is reported. The remainder brings an angle such as
  // 270 to -90.
  EXPECT_NEAR(std::remainder(shot.GetObject()->transform().localEuler().z, 360.f), -90, 0.01f);
  EXPECT_TRUE(shot.MoveTo(-1, 1, 4));
  // The refused order must not disturb the one given just before, which still arrives.
  EXPECT_FALSE(shot.MoveTo(5, 5, 4));
  run(20);
  EXPECT_EQ(shot.GetPos(), Vec3(-1, 1, 0));
}

TEST_F(Balls, OnlySoManyEffectsOfACategoryAreShown) {
  std::vector<AnimationObject2D*> effects;
  for (int i = 0; i < 3; ++i) effects.emplace_back(&makeReady<AnimationObject2D>(kEffect))->setROVMask(4);
  RenderObjectVisiableMask::SetROVCount(4, 2);
  run(2);
  // Two of category 4 may be shown, and the one made last gives way.
  EXPECT_TRUE(effects[0]->IsShowing() && effects[1]->IsShowing() && !effects[2]->IsShowing());
  // The limit isn't tied to the effects, so it is removed again for the tests that follow.
  RenderObjectVisiableMask::DelROVCount(4);
  effects[0]->setUpdateScale(1.5f);
  EXPECT_EQ(effects[0]->GetObject()->get<Animation>()->state("stand")->speed, 1.5f);
}

}  // namespace
}  // namespace client
