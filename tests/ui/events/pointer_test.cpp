// Fingers and the mouse, from the device to the notices.
#include <gtest/gtest.h>

#include "core/config/GlobalConfig.h"
#include "platform/startui/widgets.h"
#include "tests/ui/events/touch_stage.h"
#include "ui/events/UIEventListener.h"

using namespace client;

namespace {

// a spans x from -200 to 0 and b from 10 to 190, with a gap of 10 between them; several positions
// below are chosen by these edges.
struct Pointers : testing::Test, TouchStage {
  SceneObject &a = box("a", {-100, 0}, 0, {200, 100}), &b = box("b", {100, 0}, 0, {180, 100});
  Pointers() { frames(); }
};

struct Picking : testing::Test, TouchStage {
  std::string pick(Vec2 at) {
    frames();
    return UICamera::_Raycast(Vec3(onScreen(at), 0)) ? UICamera::mRayHitObject->name() : "";
  }
};

}  // namespace

TEST_F(Pointers, ATapClicksAndASecondOneDoubleClicks) {
  tap({-100, 0});
  EXPECT_EQ(heard(), "a.press(1) a.select(1) a.press(0) a.click");
  tap({-100, 0});
  EXPECT_EQ(heard(), "a.press(1) a.press(0) a.click a.double");
  down({100, 0});
  move({130, 0});
  up({130, 0});
  EXPECT_EQ(heard(), "b.press(1) a.select(0) b.select(1) b.press(0) b.click") << "30 pixels are still a tap";
  EXPECT_EQ(UICamera::lastClickPosition(), onScreen({130, 0}));
  EXPECT_EQ(UICamera::currentTouch, nullptr);
}

TEST_F(Pointers, ASlowFrameSwallowsNoClick) {
  // One frame now lasts 0.6 seconds. Measured from frame to frame, the finger would be down longer
  // than the 0.3 seconds that cost a click in the next test.
  setManualStep(0.6);
  down({-100, 0});
  up({-100, 0});
  EXPECT_EQ(heard(), "a.press(1) a.select(1) a.press(0) a.click");
}

TEST_F(Pointers, AHeldFingerNoLongerClicksAndPressesLongOnce) {
  down({-100, 0});
  wait(0.3f);
  up({-100, 0});
  EXPECT_EQ(heard(), "a.press(1) a.select(1) a.press(0)");
  wait(0.5f);
  camera->longPressTooltip = true;
  down({-100, 0});
  wait(2.5f);
  EXPECT_EQ(heard(), "a.press(1) a.tooltip(1) a.long");
  a.setActive(false);
  frames();
  EXPECT_EQ(UICamera::tooltipObject(), nullptr);
}

TEST_F(Pointers, EachFingerPressesLongOnItsOwn) {
  down({-100, 0}, 0);
  wait(0.6f);
  heard();
  down({100, 0}, 1);
  wait(0.6f);
  // a has been down for about 1.2 seconds here and b for 0.6. With one clock for both fingers, the
  // long presses would come together.
  EXPECT_EQ(heard(), "b.press(1) a.select(0) b.select(1) a.long");
  wait(2);
  EXPECT_EQ(heard(), "b.long");
}

TEST_F(Pointers, WhoLetsGoWhileEventsAreIgnoredHasOnlyLetGo) {
  down({-100, 0}, 0);
  down({100, 0}, 1);
  move({10, 0}, 1);
  heard();
  UICamera::ignoreAllEvents = true;
  up({-100, 0}, 0);
  EXPECT_EQ(heard(), "a.press(0)");
  up({-100, 0}, 1);
  // The finger lifts over a, but with events ignored a gets no drop(b), and neither finger clicks.
  // Each object still learns that its press is over, so nothing stays pressed.
  EXPECT_EQ(heard(), "b.out(b) b.end b.press(0)") << "dropped on nothing";
  UICamera::ignoreAllEvents = false;
  frames();
  EXPECT_EQ(UICamera::CountInputSources(), 0);
  EXPECT_FALSE(UICamera::isOverUI());
}

TEST_F(Pointers, AStartScreenTakesTheTouchesOfWhatItCovers) {
  SceneObject* movie = SceneObject::make("movie");
  movie->add<startui::Rectangle>().size = {2000, 2000};
  movie->add<startui::Sheet>();
  movie->add<startui::Image>();
  for (int i = 0; i < 2; ++i) {
    down({-100, 0});
    // The touch began on the movie and stays lost to the interface: a gets neither press nor click
    // from its lift.
    if (i == 1) destroyNow(movie);  // it ends beneath the finger
    up({-100, 0});
    EXPECT_EQ(heard(), "");
  }
  down({-100, 0});
  EXPECT_EQ(heard(), "a.press(1) a.select(1)");
}

TEST_F(Pointers, ACameraThatIsSwitchedOffLetsGo) {
  down({-100, 0});
  move({100, 0});
  heard();
  camera->setEnabled(false);
  EXPECT_EQ(heard(), "b.out(a) a.end a.press(0)");
  up({100, 0});
  down({100, 0});  // a finger of the same number
  camera->setEnabled(true);
  // No frame has run since the camera came back, so the first it sees of this finger is the lift.
  // b still gets the whole row, from press to click.
  up({100, 0});
  EXPECT_EQ(heard(), "b.press(1) a.select(0) b.select(1) b.press(0) b.click");
  EXPECT_EQ(UICamera::CountInputSources(), 0);
}

TEST_F(Pointers, WhoIsSelectedNoMoreMayChooseTheNextOne) {
  SceneObject &a = box("first", {0, 200}), &b = box("second", {200, 200}), &c = box("third", {-200, 200});
  UICamera::setSelectedObject(&a);
  heard();
  // The ear runs this once, inside first's select(0). The selection made there wins, and the outer
  // call must not go on to tell second.
  NoticeEar::then = [&] { UICamera::setSelectedObject(&c); };
  UICamera::setSelectedObject(&b);
  EXPECT_EQ(heard(), "first.select(0) third.select(1)");
  EXPECT_EQ(UICamera::selectedObject(), &c);
}

TEST_F(Pointers, TwoTapsAtOnePlaceOnTwoThingsAreNoDoubleClick) {
  SceneObject& window = box("window", {-100, 0}, 1);
  frames();
  tap({-100, 0});
  window.setActive(false);
  heard();
  tap({-100, 0});
  EXPECT_EQ(heard(), "a.press(1) a.select(1) a.press(0) a.click");
}

TEST_F(Pointers, ASecondTapDoubleClicksAlsoWhenTheFirstWasTooLongForAClick) {
  tap({100, 0});
  wait(0.5f);
  down({-100, 0});
  wait(0.3f);
  up({-100, 0});
  heard();
  UICamera::GetInputTouchCount = [] { return input::touchCount(); };
  UICamera::GetInputTouch = [](int32_t i) {
    UICameraTouch touch = input::touch(i);
    // The double click follows the count in the touch, here set to 2, although the press before it
    // was held too long to click.
    touch.taps = 2;
    return touch;
  };
  tap({-100, 0});
  UICamera::GetInputTouchCount = {}, UICamera::GetInputTouch = {};
  EXPECT_EQ(heard(), "a.press(1) a.press(0) a.click a.double");
}

TEST_F(Pointers, ADragGoesFromOneToAnother) {
  down({-180, 0});
  heard();
  move({-150, 0});
  EXPECT_EQ(heard(), "");
  // 30 pixels from the press were still no drag, 50 are. The first drag(50) carries the whole way
  // since the press, not the last 20.
  move({-130, 0});
  EXPECT_EQ(heard(), "a.start a.over(a) a.drag(50)");
  move({-120, 0});
  frames(40);
  EXPECT_EQ(heard(), "a.drag(10)") << "nothing while it rests, and no long press";
  move({50, 0});
  EXPECT_EQ(heard(), "a.out(a) b.over(a) a.drag(170)");
  up({50, 0});
  EXPECT_EQ(heard(), "b.out(a) a.end a.press(0) b.drop(a)");
}

TEST_F(Pointers, LeavingEarlyDragsAtOnceButNeitherClicksNorDrops) {
  down({-10, 0});
  heard();
  // These are 30 pixels again, but they leave a, which ends at 0, for b. That starts the drag at
  // once; so short a way still denies b a drop.
  move({20, 0});
  EXPECT_EQ(heard(), "a.start a.over(a) a.out(a) b.over(a) a.drag(30)");
  up({20, 0});
  EXPECT_EQ(heard(), "b.out(a) a.end a.press(0)");
}

TEST_F(Pointers, AFingerIsOnTheInterfaceUntilTheFrameAfterItLifts) {
  down({-100, 0}, 7);
  down({0, 250}, 8);
  down({100, 0}, 9);
  // The argument counts the fingers in order from 0; it is not the device's number, 7 to 9 here.
  EXPECT_TRUE(UICamera::IsOverUIFinger(0));
  EXPECT_FALSE(UICamera::IsOverUIFinger(1)) << "it is on the world";
  EXPECT_EQ(UICamera::CountInputSources(), 3);
  up({-100, 0}, 7);
  EXPECT_TRUE(UICamera::IsOverUIFinger(0)) << "the world hears of the click in this frame";
  frames();
  EXPECT_FALSE(UICamera::IsOverUIFinger(0));
  EXPECT_TRUE(UICamera::isOverUI());
  up({100, 0}, 9);
  frames();
  EXPECT_FALSE(UICamera::isOverUI());
}

TEST_F(Pointers, WithoutMultiTouchOnlyTheFirstFingerCounts) {
  camera->allowMultiTouch = false;
  down({-100, 0}, 1);
  down({100, 0}, 2);
  EXPECT_EQ(heard(), "a.press(1) a.select(1)");
  EXPECT_EQ(UICamera::GetTouch(1)->pressed, &a);
  up({100, 0}, 2);
}

TEST_F(Pointers, HandlersMayThrowDestroyAndDropTheFinger) {
  auto& listener = UIEventListener::Get(a);
  listener.RegistOnPress([](SceneObject*, bool, int32_t) { throw Error("a handler's fault"); });
  tap({-100, 0});
  EXPECT_EQ(heard(), "a.press(1) a.select(1) a.press(0) a.click");

  UIEventListener::Get(b).RegistonBeforeClick([](SceneObject* go, int32_t) {
    // The handler drops its own touch and destroys its object in the middle of the click. The
    // fixture's b is a dangling reference from then on.
    UICamera::RemoveTouch(UICamera::currentTouchID);
    destroyNow(go);
  });
  tap({100, 0});
  frames();
  EXPECT_EQ(UICamera::CountInputSources(), 0);
  EXPECT_FALSE(UICamera::isOverUI());
}

TEST_F(Pointers, NoticesNestElevenDeep) {
  int clicks = 0;
  UIEventListener::Get(a).RegistonClick([&](SceneObject* go, int32_t) {
    // The first click and ten nested ones make 11. The bound of 20 lets the test end even if
    // Notify set no limit.
    if (++clicks < 20) UICamera::Notify(go, "OnClick");
  });
  tap({-100, 0});
  EXPECT_EQ(clicks, 11);
}

TEST_F(Pointers, TheMouseHoversScrollsShowsTooltipsAndDragsSooner) {
  useMouse();
  mouse({-100, 0});
  EXPECT_EQ(heard(), "a.hover(1)");
  input::feedWheel(5);
  wait(1.1f);
  EXPECT_EQ(heard(), "a.scroll(0.5) a.tooltip(1)");
  mouse({100, 0});
  EXPECT_EQ(heard(), "a.tooltip(0) a.hover(0) b.hover(1)");
  strike(Key::Mouse0);
  EXPECT_EQ(heard(), "b.press(1) b.select(1) b.press(0) b.hover(1) b.click");

  key(Key::Mouse0, true);
  // 5 pixels start a drag with the mouse, where a finger needed more than 30. The next step, from
  // 105 to -100, gives -205.
  mouse({105, 0});
  mouse({-100, 0});
  key(Key::Mouse0, false);
  EXPECT_EQ(heard(),
            "b.press(1) b.start b.over(b) b.drag(5) b.out(b) a.over(b) b.drag(-205) a.out(b) b.end b.press(0) "
            "b.hover(0) a.hover(1) a.drop(b)");

  box("c", {240, 0});
  // b ends at 190, where c begins. Going from 189 to 192 leaves b and so starts a drag, but 3
  // pixels are too few for a drop.
  mouse({189, 0});
  heard();
  key(Key::Mouse0, true);
  mouse({192, 0});
  key(Key::Mouse0, false);
  EXPECT_EQ(heard(),
            "b.press(1) b.start b.over(b) b.out(b) c.over(b) b.drag(3) c.out(b) b.end b.press(0) b.hover(0) c.hover(1)")
      << "so short a way drops nothing";
}

TEST_F(Pointers, AMouseThatIsAFingerKeepsItsCursor) {
  strike(Key::Return);
  EXPECT_EQ(UICamera::currentScheme(), eControlScheme::eMouse);
  mouse({-100, 0});
  strike(Key::Up);  // the arrows are a controller
  heard();
  // useMouse was not called, so the button acts as a finger: no hover, and the scheme becomes
  // touch. The cursor must stay visible all the same.
  strike(Key::Mouse0);
  frames(3);
  EXPECT_EQ(heard(), "a.press(1) a.select(1) a.press(0) a.click");
  EXPECT_FALSE(UICamera::isOverUI());
  EXPECT_EQ(UICamera::currentScheme(), eControlScheme::eTouch);
  EXPECT_TRUE(input::cursorVisible());
  EXPECT_FALSE(input::cursorLocked());
}

TEST_F(Pointers, ANewScreenSizeIsToldOnce) {
  int told = 0;
  const OnScreenResize listener = [&] { ++told; };
  UICamera::RegistOnScreenResize(listener);
  UICamera::RegistOnScreenResize(listener);
  setResolution(400, 500, false);
  frames(3);
  // The listener refers to told, a local, so it has to go before the test ends.
  UICamera::RemoveOnScreenResize(listener);
  EXPECT_EQ(told, 1);
  EXPECT_FLOAT_EQ(UICamera::s_touchFoucsRadius, 0.02f);
}

TEST_F(Picking, DepthThenPriorityThenNearnessDecide) {
  // left ends at -2 and right begins at 2, so x = 1 and x = -1 hit neither and go to the nearer
  // one. The reach is short: 4 pixels beside left still count, 6 don't.
  box("left", {-52, 0});
  SceneObject& right = box("right", {52, 0});
  EXPECT_EQ(pick({1, 0}), "right");
  EXPECT_EQ(pick({-1, 0}), "left");
  EXPECT_EQ(pick({-106, 0}), "left") << "a few pixels beside it";
  EXPECT_EQ(pick({-108, 0}), "");
  // A priority collider wins at -1, though right is 3 pixels away and left only 1. Greater depth
  // still beats it below.
  right.get<Collider2DQuick>()->isPriortyCollider = true;
  EXPECT_EQ(pick({-1, 0}), "right");
  SceneObject& top = box("top", {0, 0}, 1);
  EXPECT_EQ(pick({20, 0}), "top");

  GlobalConfig::s_bOpenSpeCamreaRay = false;
  EXPECT_EQ(pick({-106, 0}), "");
  EXPECT_EQ(pick({20, 0}), "top");
  GlobalConfig::s_bOpenSpeCamreaRay = true;

  top.get<UIWidget>()->hitCheck = [](Vec3 point) { return point.y > 0; };
  EXPECT_EQ(pick({20, -10}), "right");
  top.get<UIWidget>()->SetAlpha(0);
  EXPECT_EQ(pick({20, 10}), "right");
  camera->evtReceiverMask = 1;
  EXPECT_EQ(pick({20, 10}), "");
}

TEST_F(Picking, AHigherPanelWinsButOnlyWithinItsClip) {
  // Depth 500 counts within its own panel; the window's panel depth of 1 outranks it.
  box("below", {0, 0}, 500, {400, 400});
  UIPanel& window = PlumeTools::AddChild_Plume<UIPanel>(&root);
  window.setDepth(1);
  window.setClipping(eClipping::eSoftClip);
  window.setBaseClipRegion({0, 0, 100, 100});
  box("inside", {0, 0}, 0, {300, 300}, &window.object());
  // The clip is 100 wide around the middle and so ends at 50. At 60 the pick misses inside, though
  // its box reaches to 150.
  EXPECT_EQ(pick({40, 0}), "inside");
  EXPECT_EQ(pick({60, 0}), "below");
  window.SetAlpha(0);
  EXPECT_EQ(pick({40, 0}), "below");
}

TEST_F(Picking, ATapGoesThroughToTheFirstSolidOne) {
  box("unreached", {}, 0);
  box("solid", {}, 1);
  box("veil", {}, 2).get<Collider2DQuick>()->isThrough = true;
  box("top", {}, 3).get<Collider2DQuick>()->isThrough = true;
  frames();
  tap({});
  // Those beneath are told of a release before the presses go down from top to solid. solid lets
  // nothing through and ends the row, and top alone is selected.
  EXPECT_EQ(heard(),
            "veil.press(0) solid.press(0) top.press(1) veil.press(1) solid.press(1) top.select(1) "
            "top.press(0) veil.press(0) solid.press(0) top.click veil.click solid.click");
}

TEST_F(Picking, WhatWasPressedThroughAnotherIsLetGoWhereverTheFingerLifts) {
  box("below", {}, 0);
  box("veil", {}, 1).get<Collider2DQuick>()->isThrough = true;
  frames();
  down({});
  move({200, 0});
  heard();
  // The finger lifts 200 pixels from where both were pressed, and only veil hears a drag end. The
  // press(0) for below must come all the same, or it would stay pressed.
  up({200, 0});
  EXPECT_EQ(heard(), "veil.end veil.press(0) below.press(0)");
}

TEST_F(Picking, AForcedWidgetHearsOfPicksAboveIt) {
  box("forced", {-50, 0}, 0).get<UIWidget>()->isForceRayHit = true;
  box("cover", {}, 1, {400, 100});
  box("other", {100, 0}, 0);
  EXPECT_EQ(pick({-50, 0}), "cover");
  EXPECT_EQ(heard(), "forced.hover(1)");
  // Two picks elsewhere give one hover(0): forced hears of a change, not of each pick.
  pick({100, 0});
  pick({100, 0});
  EXPECT_EQ(heard(), "forced.hover(0)");
}
