// Displays by their handles, crowds, picking and anchors.
#include <map>

#include "components/picking/PhysicsWorld.h"
#include "core/config/EngineQualitySet.h"
#include "graphics/RenderObjectVisiableMask.h"
#include "objects/Classes.h"
#include "objects/displays/EmptyDisplayObject.h"
#include "objects/manager/DisplayReport.h"
#include "platform/registry/invoke.h"
#include "platform/registry/registry.h"
#include "tests/objects/object_world.h"

namespace client {
namespace {

using Manager = ObjectWorld;

// Checks how the manager hands out handles, decides who of a crowd is seen, finds what a tap meets
// and carries things on anchors. Most tests request displays, run frames until they are there,
// change a switch and compare the handles that show. Handles count up from 1 in a new world, so
// the tests name displays by plain numbers. Freed handles are given again, and several tests let a
// stranger take one to see that nothing meant for its former owner reaches him.
TEST_F(Manager, HandlesAreGivenAgainAndNoneIsLost) {
  for (const uint32_t wanted : {1, 2, 3}) EXPECT_EQ(addDisplay(), wanted);
  // Besides 2 and 3 these are a handle deleted twice, the 0 that stands for none, one not given
  // yet and two beyond the range. None of them may do harm or find anything.
  for (const uint32_t handle : {2u, 3u, 3u, 0u, 4u, 2048u, ~0u}) {
    objects.DeleteDisplayObject(handle);
    objects.DeleteEmptyDisplayObject(handle);
    EXPECT_FALSE(objects.GetDisplayObject(handle) || objects.GetEmptyDisplayObject(handle));
    EXPECT_EQ(objects.CloneCutSceneObject(handle, true, {}), 0u);
  }
  // One without a row has a handle, too, which stands for none.
  EXPECT_EQ(addDisplay({}, [](DisplayObjectInfo& request) { request._displayID = 4711; }), 3u);
  EXPECT_EQ(errorsWith("error displayid---4711"), 1);
  EXPECT_FALSE(objects.GetDisplayObject(3));
  EXPECT_EQ(objects.DisplayObjectVxNums(), 1);
  // The handle freed last is given first: 3 went to the request without a row, so 2 is next. Had
  // the second deletion freed 3 twice, it would come again here.
  EXPECT_EQ(addDisplay(), 2u);
  // Nothing stands behind 3, yet deleting it must give the handle back, or it would be lost for
  // good.
  objects.DeleteDisplayObject(3);
  for (const uint32_t wanted : {3, 4}) EXPECT_EQ(addDisplay(), wanted);
  runUntilDisplaysAreThere();
  EXPECT_EQ(objects.GetObjectsNum(), 4);

  // A handle of 0 tells that none is left, which ends the loop.
  while (addDisplay() != 0) {
  }
  while (objects.CreateEmptyDisplayObject(kMain, {}, {}, 1) != 0) {
  }
  // Handles run from 1 to 2047, as 0 is never given. The empty ones have a smaller range of their
  // own.
  EXPECT_EQ(objects.DisplayObjectVxNums(), 2047);
  EXPECT_EQ(objects.EmptyDisplayNums(), 127);
  // More wait for their end than there are handles.
  for (int i = 0; i < 2100; ++i) {
    // With all others taken, 9 is the one free handle, so it must be usable at once, even while
    // its former owners still wait for their end.
    objects.DeleteDisplayObject(9);
    ASSERT_EQ(addDisplay(), 9u);
  }
}

TEST_F(Manager, DeletedDisplaysEndAFewAtATimeTheNewestFirst) {
  std::vector<uint32_t> ended;
  for (int i = 0; i < 8; ++i)
    display(addDisplay()).AddDestoryNotify([&](DisplayObjectVx& one) { ended.push_back(one.GetDisplayHandle()); });
  // Taken before the deletion, since the handle finds nothing afterwards although the object lives
  // on until it ends.
  DisplayObjectVx& slow = display(8);
  for (uint32_t handle = 1; handle <= 8; ++handle) objects.DeleteDisplayObject(handle);
  slow.bDelayDestroy = true;
  objects.UpdateForDestroy(0, 0);
  // Five have ended. 8 is the newest but is held back, so the row runs from 7 down to 4, and 2, 3
  // and 8 are left.
  EXPECT_EQ(ended, (std::vector<uint32_t>{1, 7, 6, 5, 4}));
  slow.bDelayDestroy = false;
  // The three that are left end together, now that 8 may go.
  objects.UpdateForDestroy(0, 0);
  EXPECT_EQ(ended.size(), 8u);
}

// A crowd with room for three, which shows as a string of handles who is seen. The limit is
// lowered before the first display comes, so the fourth is held back from the start.
class Crowd : public ObjectWorld {
 protected:
  // Four, of whom three may be seen; the last deletion is long ago.
  Crowd() {
    for (int i = 0; i < 4; ++i) addDisplay();
    runUntilDisplaysAreThere();
    run(190);
  }
  // Limit and switches are static and would reach into the next test.
  ~Crowd() override {
    EngineQualitySet::s_MaxShowComplexObjectNums = limit;
    ObjectSingleton::s_bAutoUnshield = ObjectSingleton::s_bUseShieldStrategy = true;
  }
  // Writes the handles one after the other: 1, 2 and 3 give "123". This stays readable only for
  // handles of one digit.
  std::string seen() {
    std::string text;
    objects.displays().Each([&](DisplayObjectVx& one) {
      if (one.visibility().IsShowing()) text += std::to_string(one.GetDisplayHandle());
    });
    return text;
  }
  // A member's initializer runs before the constructor's body, so the four already come under the
  // limit of 3.
  const int32_t limit = std::exchange(EngineQualitySet::s_MaxShowComplexObjectNums, 3);
};

TEST_F(Crowd, ThoseBeyondTheLimitWaitForRoom) {
  EXPECT_EQ(seen(), "123");
  EXPECT_NE(DebugPrintDisplay().find("-----被屏蔽的形象 : 1\n4 , hero , 7"), std::string::npos);
  // Hiding somebody frees his place at once, and 4 moves up.
  display(1).visibility().SetShow(false);
  EXPECT_EQ(seen(), "234");
  // 1 wants to be seen again but finds the room full. Who has a place keeps it.
  display(1).visibility().SetShow(true);
  EXPECT_EQ(seen(), "234");
  // Important figures are shown beyond the limit and push nobody out; when 1 is no longer
  // important, it is he who goes.
  display(1).visibility().setImportantDisplayObject(true);
  EXPECT_EQ(seen(), "1234");
  display(1).visibility().setImportantDisplayObject(false);
  EXPECT_EQ(seen(), "234");

  objects.DeleteDisplayObject(2);
  // After a deletion the place stays empty for a while: still free after 170 frames, taken after
  // 190. This is why the tests wait 190 frames.
  run(170);
  EXPECT_EQ(seen(), "34");
  run(20);
  EXPECT_EQ(seen(), "134");
}

TEST_F(Crowd, OneThatWasHiddenWhileShieldedComesBack) {
  // 4 held no place when he was hidden, so his hiding must not free one. Then 1 gives up his, and
  // 4 gets it when he is shown.
  for (const uint32_t handle : {4, 1}) display(handle).visibility().SetShow(false);
  display(4).visibility().SetShow(true);
  EXPECT_EQ(seen(), "234");
  EXPECT_EQ(objects.shield().ShieldStrategyCount(), 3);
}

TEST_F(Crowd, AHigherLimitShowsMoreAtOnce) {
  EXPECT_EQ(seen(), "123");
  // A changed limit takes effect with the next frame, not with the assignment.
  EngineQualitySet::s_MaxShowComplexObjectNums = 4;
  run();
  EXPECT_EQ(seen(), "1234");
}

TEST_F(Crowd, WhomAScriptShieldsStaysSo) {
  const uint32_t newcomer = addDisplay();
  // He is still loading, and the shield must hold when he arrives.
  display(newcomer).visibility().SetShield(true);
  display(4).visibility().SetShield(true);  // whom the crowd has hidden already
  // With room for nine, whoever stays hidden is hidden by a script and not by the crowd.
  EngineQualitySet::s_MaxShowComplexObjectNums = 9;
  runUntilDisplaysAreThere();
  run();
  display(1).visibility().SetShield(true);
  // Hiding and showing must not lift the script's shield.
  display(1).visibility().SetShow(false);
  display(1).visibility().SetShow(true);
  EXPECT_EQ(seen(), "23");
  display(1).visibility().setWorldType(eWorldType::eCutSceneWorld);
  EXPECT_EQ(seen(), "123") << "he plays a part";
  display(1).visibility().setWorldType(eWorldType::eTrueWorld);
  EXPECT_EQ(seen(), "23");
  for (const uint32_t handle : {1u, 4u, newcomer}) display(handle).visibility().SetShield(false);
  EXPECT_EQ(seen(), "12345");

  // The shield is set in one world and lifted in the other, and he must not come back still
  // shielded.
  display(1).visibility().SetShield(true);
  display(1).visibility().setWorldType(eWorldType::eCutSceneWorld);
  display(1).visibility().SetShield(false);
  display(1).visibility().setWorldType(eWorldType::eTrueWorld);
  EXPECT_EQ(seen(), "12345") << "shown again meanwhile";
}

TEST_F(Crowd, WhomAScriptShieldsTakesNobodysPlace) {
  // Both leave their places, but only 4 was waiting, so one place stays free for the newcomer.
  for (const uint32_t handle : {1, 2}) display(handle).visibility().SetShield(true);
  EXPECT_EQ(seen(), "34");
  addDisplay();
  runUntilDisplaysAreThere();
  EXPECT_EQ(seen(), "345");
  // Lifting the shield shows 1 although three are seen already, which makes four.
  display(1).visibility().SetShield(false);
  EXPECT_EQ(seen(), "1345") << "scripts have the last word";
  // Leaves 1 and 5, so there is room for just one more, and 3 is seen again.
  for (const uint32_t handle : {3, 4}) display(handle).visibility().SetShow(false);
  display(3).visibility().SetShow(true);
  EXPECT_EQ(seen(), "135");
}

TEST_F(Crowd, OneThatLeavesForAnotherWorldIsSeenThere) {
  // In the cutscene world he needs no place. Back in the true world the three still hold theirs,
  // so he waits again.
  display(4).visibility().setWorldType(eWorldType::eCutSceneWorld);
  EXPECT_EQ(seen(), "1234");
  display(4).visibility().setWorldType(eWorldType::eTrueWorld);
  EXPECT_EQ(seen(), "123");
}

TEST_F(Crowd, TheSwitchesMayChangeAtAnyTime) {
  // While places are given out automatically, this can't pass the limit. With that switched off,
  // it shows him at once.
  display(4).visibility().ForceUnShield();
  EXPECT_EQ(seen(), "123");
  ObjectSingleton::s_bAutoUnshield = false;
  display(4).visibility().ForceUnShield();
  EXPECT_EQ(seen(), "1234");
  addDisplay();
  runUntilDisplaysAreThere();
  ObjectSingleton::s_bUseShieldStrategy = false;
  // Those who go while the policy is off must still leave the count: 3 and 4 remain, which makes
  // two.
  for (const uint32_t handle : {5, 1, 2}) objects.DeleteDisplayObject(handle);
  ObjectSingleton::s_bAutoUnshield = ObjectSingleton::s_bUseShieldStrategy = true;
  run(190);
  EXPECT_EQ(objects.ShieldCount(), 0);
  EXPECT_EQ(objects.shield().ShieldStrategyCount(), 2);
}

TEST_F(Crowd, ThePlayersOwnFigureIsSeenAndWhatCarriesHim) {
  // The player's figure is seen as a fourth, beyond the limit of three.
  objects.picking().SetMVPObject(4);
  run();
  EXPECT_EQ(seen(), "1234");
  objects.picking().SetMVPObject(1);
  // 4 is shown first and takes his place with 2 and 3. 1 finds the room full, but is the player's
  // figure by now.
  for (const uint32_t handle : {1, 4}) display(handle).visibility().SetShow(false);
  for (const uint32_t handle : {4, 1}) display(handle).visibility().SetShow(true);
  EXPECT_EQ(seen(), "1234") << "though there was no room for him";
  // The mount would be one too many, but hiding it would hide its rider, so it is shown as well.
  display(1).attachments().AttachTo(display(addDisplay()), eBoneName::eHead, false);
  runUntilDisplaysAreThere();
  run(2);
  EXPECT_EQ(seen(), "12345");
}

TEST_F(Crowd, ALowerLimitHidesTheNewestAtOnce) {
  EngineQualitySet::s_MaxShowComplexObjectNums = 1;
  run();
  EXPECT_EQ(seen(), "1");
  EngineQualitySet::s_MaxShowComplexObjectNums = 2;
  run();
  // Which of the others moves up isn't laid down, so only the number is checked.
  EXPECT_EQ(seen().size(), 2u);
}

TEST_F(Crowd, SwitchedOffItLeavesAllAsTheyAreAndDoesntCount) {
  ObjectSingleton::s_bUseShieldStrategy = false;
  run();
  EXPECT_EQ(seen(), "123");
  // Nobody is held back while the policy is off, so 5 is seen though three were there already. 4
  // stays as he was.
  addDisplay();
  runUntilDisplaysAreThere();
  // The place of 2 goes to nobody, because the policy is off.
  display(2).visibility().SetShow(false);
  run(2);
  EXPECT_EQ(seen(), "135");
  EXPECT_EQ(std::pair(objects.shield().ShieldStrategyCount(), objects.ShieldCount()), std::pair(4, 1));
  display(4).visibility().SetShield(false);
  EXPECT_EQ(seen(), "1345") << "who wants to see all says so";
  display(2).visibility().SetShow(true);
  ObjectSingleton::s_bUseShieldStrategy = true;
  run();
  EXPECT_EQ(seen(), "123");
  // Switched on again, it counts everybody anew. The first number includes those who are held
  // back: five, less two shielded, are the three seen.
  EXPECT_EQ(std::pair(objects.shield().ShieldStrategyCount(), objects.ShieldCount()), std::pair(5, 2));
  // Without automatic places nobody follows when 1 goes. Once it is on again, a frame is enough to
  // fill the gap.
  ObjectSingleton::s_bAutoUnshield = false;
  display(1).visibility().SetShow(false);
  EXPECT_EQ(seen(), "23");
  ObjectSingleton::s_bAutoUnshield = true;
  run();
  EXPECT_EQ(seen().size(), 3u);
}

TEST_F(Crowd, WhoIsHiddenWithHisCategoryTakesNoPlace) {
  display(1)._GetInnerObject()->setROVMask(8);
  // 1 is hidden with his category and his place goes to 4.
  RenderObjectVisiableMask::OpenMask(8);
  run();
  EXPECT_EQ(seen(), "234");
  // His category is shown again, but the room is full, so 1 waits until 2 goes.
  RenderObjectVisiableMask::CloseMask(8);
  run();
  EXPECT_EQ(seen(), "234");
  display(2).visibility().SetShow(false);
  EXPECT_EQ(seen(), "134");
}

// A lamp of somebody whom nobody sees would take the light from others.
TEST_F(Crowd, ALampShinesWhileItsFigureIsSeen) {
  for (const uint32_t handle : {3, 4}) display(handle).look().SetHeadLightData({0, 3, 0}, Color::white(), 5, 1, true);
  const auto shines = [&](uint32_t handle) {
    // The lamp's node must exist for a hidden figure too, as the result of find is used without a
    // check; only its switch differs.
    return display(handle).node()->transform().find("HeadSceneLight")->object().active();
  };
  EXPECT_TRUE(shines(3) && !shines(4));
  // 4 moves up into the free place, and the light goes over with it.
  display(3).visibility().SetShow(false);
  EXPECT_TRUE(!shines(3) && shines(4));
}

TEST_F(Manager, WhoLeavesAHiddenCategoryOrMountsInItIsSeenAgain) {
  for (int i = 0; i < 4; ++i) addDisplay({}, [](DisplayObjectInfo& request) { request._uROVMask = 8; });
  DynamicObject& effect = makeReady(kEffect);
  effect.setROVMask(8);
  runUntilDisplaysAreThere();
  // Hidden by his own switch, so 4 must stay away whatever happens to the category.
  display(4).visibility().SetVisible(false);
  const auto seen = [&] {
    run(2);
    std::string text;
    for (uint32_t handle = 1; handle <= 4; ++handle)
      if (display(handle).visibility().IsShowing()) text += std::to_string(handle);
    return text + (effect.IsShowing() ? " effect" : "");
  };
  EXPECT_EQ(seen(), "123 effect") << "a category that isn't hidden shows nobody";
  RenderObjectVisiableMask::OpenMask(8);
  EXPECT_EQ(seen(), "");
  // 1 and the effect leave the category and are seen. 3 mounts 2, who is still in it, so both stay
  // hidden.
  display(1)._GetInnerObject()->setROVMask(0);
  effect.setROVMask(0);
  display(3).attachments().AttachTo(display(2), eBoneName::eHead, false);
  EXPECT_EQ(seen(), "1 effect");
  RenderObjectVisiableMask::CloseMask(8);
  EXPECT_EQ(seen(), "123 effect");
}

TEST_F(Manager, ATapPicksWhoIsSeenInFront) {
  // The handles 1, 2 and 3 stand at depths 2, 1 and 0, so 3 is nearest to the camera. The player's
  // figure in the middle keeps all three in view.
  for (const float z : {2, 1, 0}) addDisplay({0, z});
  objects.picking().SetMVPObject(2);
  runUntilDisplaysAreThere();
  run();
  Vec3 tap;
  ASSERT_TRUE(render.GetCameraWorld(kMain)->GetScreenPosByWorldPos({0, 2, 1}, tap));
  const auto picked = [&] {
    objects.picking().ForceRepick(kMain, tap);
    return objects.picking().GetRayDisplayObjectVxHandle();
  };
  EXPECT_EQ(picked(), 3u);
  // All three are hit. The nearest wins among equal weights, but the others are kept in the list.
  EXPECT_EQ(objects.picking().GetPickResultCollection().m_resultList.size(), 3u);
  // A hidden figure can't be tapped, so the next one behind it is picked.
  display(3).visibility().SetShow(false);
  EXPECT_EQ(picked(), 2u);
  // Weight goes before distance: 1 is the farthest and still wins.
  display(1).visibility().setPickWeight(30);
  EXPECT_EQ(picked(), 1u);
}

TEST_F(Manager, ATapMeetsAGiantsHeadAndASmallOnesFeet) {
  DisplayObjectVx& hero = display(addDisplay());
  objects.picking().SetMVPObject(hero.GetDisplayHandle());  // the camera looks at him
  runUntilDisplaysAreThere();
  const auto meets = [&](Vec3 point) {
    // The camera follows the hero, so a frame must pass before a point is turned into a place on
    // the screen.
    run();
    Vec3 tap;
    EXPECT_TRUE(render.GetCameraWorld(kMain)->GetScreenPosByWorldPos(point, tap));
    objects.picking().ForceRepick(kMain, tap);
    return objects.picking().GetRayDisplayObjectVxHandle() != 0;
  };
  for (const float size : {1.f, 3.f, 0.3f}) {  // he is three units high
    hero.motion().SetSizeXYZ(size, size, size);
    // The points grow with him: at size 3 he is hit at heights 8.7 and 0.3 and missed at 11.4, at
    // size 0.3 he is hit at 0.87 and 0.03 and missed at 1.14.
    EXPECT_TRUE(meets({0, 2.9f * size, 0}) && meets({0, 0.1f * size, 0})) << size;
    EXPECT_FALSE(meets({0, 3.8f * size, 0})) << size;
  }
}

TEST_F(Manager, ACategoryShowsAsManyAsItMay) {
  for (int i = 0; i < 3; ++i) addDisplay({}, [](DisplayObjectInfo& request) { request._uROVMask = 8; });
  runUntilDisplaysAreThere();
  const auto seen = [&] {
    run(2);
    // The list has empty entries for handles that aren't in use, hence the check before each look.
    return std::ranges::count_if(objects.GetAllDisplayObject(),
                                 [](const auto& one) { return one && one->visibility().IsShowing(); });
  };
  RenderObjectVisiableMask::SetROVCount(8, 2);
  EXPECT_EQ(seen(), 2);
  // Whoever is one too many isn't seen for a moment either.
  const uint32_t late = addDisplay({}, [](DisplayObjectInfo& request) { request._uROVMask = 8; });
  // Looks after every single frame, since he could flash up just as he finishes loading.
  for (int i = 0; i < 40; ++i) {
    run();
    EXPECT_FALSE(display(late).visibility().IsShowing()) << i;
  }
  // Proves that the loading fell within these frames; otherwise he would have been unseen for
  // another reason.
  EXPECT_TRUE(display(late).IsCreated());
  objects.DeleteDisplayObject(late);
  RenderObjectVisiableMask::OpenMask(8);
  EXPECT_EQ(seen(), 0);
  RenderObjectVisiableMask::CloseMask(8);
  // Without the limit all three are seen. It is static, so it must not outlive the test either.
  RenderObjectVisiableMask::DelROVCount(8);
  EXPECT_EQ(seen(), 3);
}

TEST_F(Manager, TheCameraFollowsTheHeroAndATapPicksTheWeightiest) {
  // The ground is 2 high everywhere, so the point looked up below, at height 3, lies one unit
  // above the hero's feet. The hook is static and is cleared at the end.
  PhysicsWorld::s_GetHeight = [](eWorldType, float, float) { return 2.f; };
  const auto named = [](const char* name) { return [=](DisplayObjectInfo& request) { request._PickResulf = name; }; };
  const uint32_t hero = addDisplay({30, 40}, named("hero")), twin = addDisplay({30, 40}, named("twin"));
  ObjectPicking& picking = objects.picking();
  picking.SetMVPObject(hero);
  runUntilDisplaysAreThere();
  run();
  Vec3 tap;
  ASSERT_TRUE(render.GetCameraWorld(kMain)->GetScreenPosByWorldPos({30, 3, 40}, tap));
  EXPECT_NEAR(tap.x, screenWidth() / 2.f, 1);
  EXPECT_NEAR(tap.y, screenHeight() / 2.f, 5);

  EXPECT_EQ(picking.ForceRepick(kMain, tap).text(), "hero");
  display(twin).visibility().setPickWeight(30);
  EXPECT_EQ(picking.RayCastPick(kMain, tap).text(), "twin");
  // RayCastPick returns its own find and updates the handle, but the stored result is still that
  // of the last ForceRepick.
  EXPECT_EQ(picking.GetRayObjectResult().text(), "hero");
  EXPECT_EQ(picking.GetRayDisplayObjectVxHandle(), twin);
  EXPECT_EQ(picking.GetPickResultCollection().m_resultList.size(), 2u);
  EXPECT_TRUE(picking.ForceRepick(kMain, {1, 1, 0}).isNone());

  // The registry outlives a single test, so the classes are registered only if no earlier test did
  // it.
  if (!findClass("ObjectSingleton")) registerObjectClasses();
  const Value manager = accessStatic("ObjectSingleton", "Inst");
  EXPECT_EQ(access(manager, "GetMVPObject"), Value(hero));
  EXPECT_EQ(accessStatic("ObjectSingleton", "DisplayObjectVxNums"), Value(2));
  EXPECT_EQ(access(manager, "ForceRepick", {int32_t(kMain), tap}).text(), "twin");
  EXPECT_FALSE(access(manager, "GetObjectMap", {false}).isNone());
  EXPECT_EQ(access(access(manager, "GetDisplayObject", {hero}), "FastPassEvent", {1, {}, {}, 0}), Value());
  // Numbers that name no world must give an empty result instead of reaching past the list of
  // cameras.
  for (const int32_t world : {4, -1, 99}) EXPECT_TRUE(picking.ForceRepick(eWorldType(world), tap).isNone());

  const auto well = std::make_shared<PickResult>(PickResult{"well", 0, 40});
  // Added functions may contribute results that belong to no display. This one wins over the twin
  // with his weight of 30.
  picking.AddPickFunction([&](PickResultCollection& all) { all.Add(well); });
  EXPECT_EQ(picking.ForceRepick(kMain, tap).text(), "well");

  objects.DeleteDisplayObject(hero);
  EXPECT_EQ(addDisplay(), hero);
  EXPECT_EQ(picking.GetMVPObject(), 0u) << "the stranger with his handle is not the hero";

  // Game type 0 is switched on just for this check and put back below, as it is static.
  const int32_t type = std::exchange(GlobalConfig::s_GameType, 0);
  picking.SetCameraLookAt({1, 2, 3});
  picking._LookAndPick();
  EXPECT_EQ(Vec2(render.FocusPosOffset().x, render.FocusPosOffset().z), Vec2(1, 0)) << "a flat world has no depth";
  GlobalConfig::s_GameType = type;
  PhysicsWorld::s_GetHeight = {};
}

TEST_F(Manager, CopiesForCutscenesLiveInTheirOwnWorld) {
  const uint32_t hero = addDisplay({3, 4});
  runUntilDisplaysAreThere();
  const uint32_t copy = objects.CloneCutSceneObject(hero, false, {}),
                 gone = objects.CloneCutSceneObject(hero, true, {});
  objects.AddCopyForCutScene(copy, false);
  objects.AddCopyForCutScene(gone, true);
  // One of the two copies goes early and a stranger gets its handle. Ending the cutscene must then
  // delete the remaining copy and leave the stranger alone.
  objects.DeleteDisplayObject(gone);
  ASSERT_EQ(addDisplay(), gone);
  runUntilDisplaysAreThere();
  EXPECT_EQ(display(copy).node()->layer(), eCullLayerDefine::eCL_CutSceneWorld);
  // The copy stands where its model stands: the flat place (3, 4) is x and z.
  EXPECT_EQ(display(copy).motion().GetPos(), Vec3(3, 0, 4));
  objects.DeleteCopyForCutScene();
  EXPECT_FALSE(objects.GetDisplayObject(copy));
  EXPECT_TRUE(objects.GetDisplayObject(gone));
  // The hero and the stranger count for the crowd; the copy is gone.
  EXPECT_EQ(objects.shield().ShieldStrategyCount(), 2);
}

TEST_F(Manager, AnAnchorCarriesADisplayAndFeatures) {
  makeReady(kEffect);  // the second feature is there before the first
  // The anchor is at x 10 with size 2, so all offsets are doubled: a height of 3 becomes 6, and
  // the display at offset 1 stands at 12.
  const uint32_t handle = objects.CreateEmptyDisplayObject(kMain, {10, 0, 0}, {}, 2);
  EmptyDisplayObject& anchor = *objects.GetEmptyDisplayObject(handle);
  const Transform& node = anchor.node()->transform();
  anchor.AttachObject("doll", {0, 1, 0}, {}, 1);
  anchor.AttachObject("sparks", {0, 2, 0}, {}, 1);
  anchor.AttachObject("sparks", {0, 3, 0}, {}, 1);
  // An unknown name adds no child, so four are expected: the doll, two sparks and the display.
  anchor.AttachObject("nothing", {}, {}, 1);
  const uint32_t hero = anchor.AttachDisplayObject(kHero, {1, 0, 0}, {}, 1);
  // An anchor carries one display at a time. A second request gets 0, and the first stays.
  EXPECT_EQ(anchor.AttachDisplayObject(kHero, {}, {}, 1), 0u);
  ASSERT_TRUE(runUntil([&] { return node.childCount() == 4; }));
  run(3);
  std::map<float, std::string> byHeight;
  for (const Transform* child : node.children()) byHeight[child->position().y] = child->name().substr(0, 4);
  EXPECT_EQ(byHeight, (std::map<float, std::string>{{0, "hero"}, {2, "hero"}, {4, "spar"}, {6, "spar"}}));
  EXPECT_EQ(display(hero).node()->transform().position(), Vec3(12, 0, 0));
  anchor.SetWorld(eWorldType::eCutSceneWorld);
  EXPECT_EQ(display(hero).visibility().worldType(), kMain) << "only what else it carries goes along";
  // Takes off everything of that name, so both sparks go and the doll and the display are left.
  anchor.DetachObject("sparks");
  EXPECT_EQ(node.childCount(), 2);

  // Somebody else deletes its display, and a stranger gets the handle.
  objects.DeleteDisplayObject(hero);
  ASSERT_EQ(addDisplay(), hero);
  anchor.AttachObject("sparks", {}, {}, 1);
  // The anchor still remembers the handle, but the display it attached is gone. Its end must not
  // take the stranger along.
  objects.DeleteEmptyDisplayObject(handle);
  runUntilDisplaysAreThere();
  EXPECT_TRUE(display(hero).visibility().IsShowing());
}

TEST_F(Manager, AnAnchorThatEndsWhileLoadingLeavesNothing) {
  const uint32_t handle = objects.CreateEmptyDisplayObject(kMain, {}, {}, 1);
  // Neither the effect nor the display has loaded when the anchor goes. What arrives later must be
  // let go, until no effect resource is held.
  objects.GetEmptyDisplayObject(handle)->AttachObject("sparks", {}, {}, 1);
  objects.GetEmptyDisplayObject(handle)->AttachDisplayObject(kHero, {}, {}, 1);
  objects.DeleteEmptyDisplayObject(handle);
  EXPECT_TRUE(runUntil([&] { return resources.GetManager(eResType::eEffect)->GetResourcesNums() == 0; }));
  run();
  // Neither count can be below zero, so a sum of 0 means that both are.
  EXPECT_EQ(objects.GetObjectsNum() + objects.DisplayObjectVxNums(), 0);
}

}  // namespace
}  // namespace client
