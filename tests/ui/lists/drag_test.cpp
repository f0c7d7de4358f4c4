// Things that the player picks up, moves and resizes.
#include "platform/base/geometry.h"
#include "tests/ui/lists/list_stage.h"
#include "ui/controls/UIButtonColor.h"
#include "ui/controls/UIToggle.h"
#include "ui/lists/dragging/CommonDragDropItem.h"
#include "ui/lists/dragging/UIDragObject.h"
#include "ui/lists/dragging/UIDraggableCamera.h"
#include "ui/sprites/UISprite.h"

namespace client {
namespace {

// Gives what is picked up a place to hang: during a drag the item or its copy is a child of `sky`,
// whose panel of depth 9 sets the depth it is drawn at. The tests look there for whatever is on
// its way.
struct Dragging : ListStage {
  SceneObject& sky = node();
  Dragging() {
    sky.add<UIDragDropRoot>();
    sky.add<UIPanel>().setDepth(9);
  }
  // The list is static and outlives a test, so a drag that didn't end would be counted in the next
  // one too.
  static size_t dragged() { return UIDragDropItem::draggedItems.size(); }
};

TEST_F(Dragging, AnItemGoesToAContainerOrBack) {
  UIScrollView& view = list(5);
  SceneObject& card = *items[0];
  card.add<UIDragDropItem>().restriction = eRestriction::eHorizontal;
  SceneObject& shelf = box("shelf", {300, 100});
  // The container sits on the shelf but hands its items to a grid below it, so a card that has
  // settled has the shelf as its grandparent.
  shelf.add<UIDragDropContainer>().reparentTarget = &node(&shelf).add<UIGrid>().transform();

  // The list scrolls up and down and the item is picked up sideways, so the direction of the pull
  // decides which of them gets the finger.
  pull({0, 60}, {0, 20});
  EXPECT_EQ(dragged(), 0u);
  EXPECT_AT(view, 0, 20);
  letGo();
  view.ResetPosition();

  pull({0, 100}, {-200, 0});
  EXPECT_EQ(card.transform().parent(), &sky.transform());
  // A pull goes 50 units along its way before it covers the distance given, so the finger is at 0
  // - 50 - 200 = -250.
  EXPECT_AT(card, -250, 100);
  EXPECT_AT(*items[1], 0, 0);  // the gap has closed
  letGo();
  EXPECT_EQ(card.transform().parent(), &grid->transform());
  EXPECT_AT(card, 0, 0);  // the others make room again

  pull({0, 100}, {200, 0});
  // Sets `at` along with the move, because letGo is told no place of its own.
  move(at = {300, 100});
  letGo();
  EXPECT_EQ(card.transform().parent()->parent(), &shelf.transform());
  EXPECT_AT(card, 0, 0);
  // No scroll view lies above the shelf, so the card must forget the one it came from.
  EXPECT_EQ(card.get<UIDragScrollView>()->scrollView, nullptr);
  EXPECT_EQ(dragged(), 0u);
}

TEST_F(Dragging, ALabelOnACardScrollsItsListAlsoAfterADrag) {
  UIScrollView& view = list(5);
  SceneObject& card = *items[0];
  // Leaves the label as the only thing on the card that scrolls. Its view is never set here, so it
  // has to find it by itself.
  destroyNow(card.get<UIDragScrollView>());
  auto& label = box("label", {}, 1, {20, 20}, &card).add<UIDragScrollView>();
  auto& item = card.add<UIDragDropItem>();
  frames();
  ASSERT_EQ(label.scrollView, &view);
  // Started by hand, without a finger. The label leaves the list together with the card and must
  // know the same view when it is back.
  item.StartDragging();
  frames();
  item.StopDragging(nullptr);
  frames(2);
  EXPECT_EQ(label.scrollView, &view);
}

TEST_F(Dragging, HoldingPicksItUpAndEveryEndPutsItBack) {
  SceneObject &hand = node(), &card = box("card", {}, 0, {100, 100}, &hand);
  card.add<UIDragDropItem>().restriction = eRestriction::ePressAndHold;
  // Disabling comes last because nothing enables the item again.
  const std::function<void()> ends[] = {[&] { up({}); }, [&] { card.get<UIDragDropItem>()->onFocus(false); },
                                        [&] { card.get<UIDragDropItem>()->setEnabled(false); }};
  for (const auto& end : ends) {
    down({});
    // After 0.8 seconds the item must still lie there, after 1.2 it must be in hand, so the delay
    // has to end between the two.
    wait(0.8f);
    EXPECT_EQ(dragged(), 0u);
    wait(0.4f);
    EXPECT_EQ(dragged(), 1u);
    end();
    EXPECT_EQ(dragged(), 0u);
    EXPECT_EQ(card.transform().parent(), &hand.transform());
    // Losing focus or being disabled leaves the finger down, so it is lifted before the next round
    // presses again.
    up({});
  }
}

TEST_F(Dragging, WhoScrollsAListSlowlyHoldsNoneOfItsItems) {
  UIScrollView& view = list(5);
  items[0]->add<CommonDragDropItem>().restriction = eRestriction::ePressAndHold;
  pull({0, 60}, {0, 20});
  EXPECT_EQ(dragged(), 0u);
  EXPECT_AT(view, 0, 20);
  letGo();
  pull({0, 100}, {20, 0});  // the list doesn't move that way
  EXPECT_EQ(dragged(), 1u);
  letGo();
}

TEST_F(Dragging, AnItemWhoseViewIsHiddenGoesHome) {
  for (const bool copies : {false, true}) {
    SceneObject &hand = node(), &card = box("card", {}, 0, {100, 100}, &hand);
    // The two arms have different types, and the casts to void let one expression choose between
    // them.
    copies ? void(card.add<CommonDragDropItem>().cloneOnDrag = true) : void(card.add<UIDragDropItem>());
    pull({}, {100, 0});
    ASSERT_EQ(dragged(), 1u);
    // The item itself hangs under `sky` by now, so hiding its old parent doesn't hide it. It has
    // to notice within two frames, with the finger still down, and go back; a copy has to vanish.
    hand.setActive(false);
    frames(2);
    EXPECT_EQ(dragged(), 0u);
    EXPECT_EQ(sky.transform().childCount(), 0);
    EXPECT_EQ(card.transform().parent(), &hand.transform());
    letGo();
  }
}

TEST_F(Dragging, TheRootThatWasThereBeforeComesBack) {
  SceneObject &first = node(), &second = node();
  first.add<UIDragDropRoot>();
  second.add<UIDragDropRoot>();
  EXPECT_EQ(UIDragDropRoot::root, &second.transform());
  // Switching off a root that isn't the current one changes nothing, but it must be passed over
  // when the second goes too.
  first.setActive(false);
  EXPECT_EQ(UIDragDropRoot::root, &second.transform());
  second.setActive(false);
  EXPECT_EQ(UIDragDropRoot::root, &sky.transform());
  sky.setActive(false);

  // Without any, an item stays under the finger in its own window, however that is scaled.
  SceneObject &window = node(), &card = box("card", {}, 0, {100, 100}, &window);
  window.transform().setLocalScale(Vec3(0.5f));
  card.add<UIDragDropItem>();
  pull({}, {100, 0});
  // The finger is 50 + 100 = 150 units out, which is 300 in a window of half the size.
  EXPECT_AT(card, 300, 0);
}

TEST_F(Dragging, AnItemWhoseViewHasGoneEndsToo) {
  SceneObject& hand = node();
  // A Ref turns null once its object is destroyed, so it can still be asked at the end, when a
  // plain reference would dangle.
  const Ref<SceneObject> card = &box("card", {}, 0, {100, 100}, &hand);
  card->add<UIDragDropItem>();
  pull({}, {100, 0});
  // The card hangs under `sky` and doesn't go down with its old parent. With no home left, it must
  // be gone once the finger is lifted.
  destroy(&hand);
  frames();
  letGo();
  EXPECT_FALSE(card);
}

TEST_F(Dragging, AnItemMayBeDestroyedOnItsWay) {
  list(3);
  for (const bool copies : {false, true}) {
    // The flag serves as the index too: item 0 is dragged itself, item 1 by a copy.
    items[copies]->add<UIDragDropItem>().cloneOnDrag = copies;
    pull({0, 100}, {-200, 0});
    ASSERT_EQ(dragged(), 1u);
    destroy(&sky.transform().child(0).object());
    frames();
    EXPECT_EQ(dragged(), 0u);
    letGo();
    // The first round destroys a card, which leaves 2 of 3. The second destroys only a copy, so
    // there are still 2.
    EXPECT_EQ(grid->transform().childCount(), 2);
  }
}

TEST_F(Dragging, ACopyTravelsUnderTheFingerWithTheIds) {
  SceneObject &card = box("card", {-200, 0}), &slot = box("slot", {200, 0});
  auto& item = card.add<CommonDragDropItem>();
  item.cloneOnDrag = true, item.LuaObjID = 7;
  // The template lies 10 units off the card's middle and is hidden, yet the copy must be seen and
  // lie right under the finger.
  item.cloneTemplete = &node(&card, {10, 10});
  item.cloneTemplete->add<UISprite>();
  for (SceneObject* button : {&card, item.cloneTemplete.get()}) button->add<UIButtonColor>().tweenTarget = button;
  card.get<UIButtonColor>()->setDefaultColor({1, 0, 0, 1});
  item.cloneTemplete->setActive(false);
  std::string told;
  // Text is added rather than set, so a second call for the same drag would show.
  item.OnDragCloneEndCallBack = [&](CommonDragDropItem& copy, SceneObject* on) {
    told += std::to_string(copy.LuaObjID) + (on == &slot ? " on the slot" : " elsewhere");
  };
  pull({-230, -20}, {400, 0});
  ASSERT_EQ(sky.transform().childCount(), 1);
  // -230 + 50 + 400 = 220: the place of the finger, not shifted by the 30 and 20 units between the
  // press and the card's middle.
  EXPECT_AT(sky.transform().child(0), 220, -20);
  // The copy takes the red of the card's button, with an alpha of 0.65.
  EXPECT_TRUE(sky.getInChildren<UISprite>()->color() == Color(1, 0, 0, 0.65f)) << "its own button may not colour it";
  EXPECT_NE(heard().find("card.press(0)"), std::string::npos);
  letGo();
  EXPECT_EQ(told, "7 on the slot");
  EXPECT_EQ(sky.transform().childCount(), 0);
  EXPECT_AT(card, -200, 0);

  item.restriction = eRestriction::ePressAndHold;
  // Holding isn't enough now, the finger must also have gone 20 from where it was pressed. At -185
  // it has gone 15 and nothing happens, at -175 it has gone 25 and the copy appears.
  item.SetPressDragDis(20);
  down({-200, 0});
  move({-185, 0});
  wait(1.2f);
  EXPECT_EQ(dragged(), 0u);
  move({-175, 0});
  frames();
  ASSERT_EQ(dragged(), 1u);
  EXPECT_AT(sky.transform().child(0), -175, 0);
  up({-175, 0});
  EXPECT_EQ(dragged(), 0u);

  // On a finer picture it is as many of its pixels.
  setResolution(2560, 1440, false);
  // Half the difference between the two sizes carries a place counted from the middle of kScreen
  // over to the middle of the larger picture.
  const Vec2 middle = (Vec2(2560, 1440) - kScreen) / 2.f, held(middle.x - 200, middle.y);
  frames();
  down(held);
  for (const auto& [way, count] : {std::pair{15.f, 0u}, {25.f, 1u}}) {
    // The finger isn't lifted in between. The second move is only 10 from the first but 25 from
    // the press, and that is what counts.
    move(held + Vec2(way, 0));
    wait(1.2f);
    EXPECT_EQ(dragged(), count);
  }
  up(held);
  setResolution(int(kScreen.x), int(kScreen.y), false);
  frames();

  item.restriction = eRestriction::eNone;
  item.SetManualTrigger(true);
  // This call must not be kept for later: the pull that follows picks up nothing until Trigger is
  // called with the finger down.
  item.Trigger();  // nobody presses it
  pull({-200, 0}, {20, 0});
  EXPECT_EQ(dragged(), 0u);
  item.Trigger();
  EXPECT_EQ(dragged(), 1u);
  letGo();
  EXPECT_EQ(dragged(), 0u);
}

// The copy brings a toggle of the same group that starts checked, and it must not take the mark
// from the others. In the first round the original is checked, in the second `other` is.
TEST_F(Dragging, ACopyUnchecksNothing) {
  SceneObject &chosen = box("chosen", {-200, 0}), &other = box("other", {200, 0});
  for (SceneObject* cell : {&chosen, &other}) cell->add<UIToggle>().group = 1;
  chosen.get<UIToggle>()->startsActive = true;
  frames(2);
  chosen.add<CommonDragDropItem>().cloneOnDrag = true;
  for (const bool isChosen : {true, false}) {
    pull({-200, 0}, {50, 0});
    EXPECT_EQ(dragged(), 1u);
    letGo();
    EXPECT_EQ(chosen.get<UIToggle>()->value(), isChosen);
    EXPECT_EQ(other.get<UIToggle>()->value(), !isChosen);
    other.get<UIToggle>()->setValue(true);
  }
}

TEST_F(Dragging, PanelsOfItsOwnLieAsFarAboveTheOneBelow) {
  for (const bool copies : {false, true}) {
    SceneObject &window = node(), &card = box("card", {}, 0, {100, 100}, &window);
    window.add<UIPanel>().setDepth(4);
    UIPanel& badge = node(&card).add<UIPanel>();
    badge.setDepth(6);
    card.add<CommonDragDropItem>().cloneOnDrag = copies;
    frames();
    pull({}, {100, 0});
    // The badge lies 6 - 4 = 2 above its window, so over a panel of depth 9 it must lie at 11.
    EXPECT_EQ(sky.transform().child(0).object().getInChildren<UIPanel>()->depth(), 11);
    letGo();
    EXPECT_EQ(badge.depth(), 6);
    // Gone at once, so that the next round's card is the only one at this place.
    destroyNow(&window);
  }
}

TEST_F(Dragging, AWindowIsMovedWithinItsPanel) {
  panel->setClipping(eClipping::eConstrainButDontClip);
  panel->setBaseClipRegion({0, 0, 400, 400});
  SceneObject& window = box("window", {});
  auto& handle = window.add<UIDragObject>();
  handle.target = &window.transform();
  handle.restrictWithinPanel = true;
  handle.setDragMovement({1, 0, 0});
  // Movement along y is multiplied by 0, so the 70 are lost. The window may leave the region as
  // long as it is held.
  pull({}, {240, 70});
  EXPECT_AT(window, 240, 0);
  letGo();
  // The region ends at 200 and the window reaches 50 to each side, so 150 is as far as its middle
  // may be.
  EXPECT_AT(window, 150, 0);
}

TEST_F(Dragging, AThrownWindowGlidesOnFromWhereItIsLetGo) {
  SceneObject& window = box("window", {});
  window.add<UIDragObject>().target = &window.transform();
  frames();
  down({});
  // Six moves, 30 units apart, give the window its speed. The finger is lifted where the last one
  // ended, so any further way comes from the throw.
  for (float x = 50; x <= 200; x += 30) move({x, 0});
  const float atRelease = placeOf(window).x;
  up({200, 0});
  frames(2);
  EXPECT_GT(placeOf(window).x, atRelease);
}

TEST_F(Dragging, WhatIsDroppedOnNothingLiesInItsSlotAgain) {
  SceneObject &bag = node(), &slot = node(&bag, {-100, 0}), &sword = box("sword", {5, 0}, 0, {100, 100}, &slot);
  bag.add<UIGrid>();  // which lays out the slots, not what lies in them
  frames();
  sword.add<UIDragDropItem>();
  // Turns a world position, in which half the screen's height is 1, into the units that a pull
  // takes.
  pull(Vec2(sword.transform().position()) * kScreen.y / 2.f, {200, 0});
  EXPECT_EQ(dragged(), 1u);
  letGo();
  EXPECT_EQ(sword.transform().parent(), &slot.transform());
  // The offset of 5 shows that the sword returns to where it lay, not to the middle of the slot.
  EXPECT_AT(sword, 5, 0);
}

TEST_F(Dragging, ACornerResizesWithinTheLimits) {
  auto& window = *box("window", {}, 0, {200, 200}).get<UIWidget>();
  box("corner", {100, -100}, 1, {40, 40}).add<UIDragResize>().target = &window;
  pull({100, -100}, {40, -30});
  // The corner is pulled 40 to the right and 30 down, so both sides grow: 200 + 40 and 200 + 30.
  EXPECT_EQ(window.GetLocalSize(), Vec2(240, 230));
  down({90, -90}, 1);
  move({0, 0}, 1);
  up({0, 0}, 1);
  EXPECT_EQ(window.GetLocalSize(), Vec2(240, 230));  // the first finger has it
  move({-300, 250});
  // The finger is now far beyond the opposite corner, so both sides stop at 100. The top left
  // corner stays at (-100, 100), which puts the middle at (-50, 50).
  EXPECT_EQ(window.GetLocalSize(), Vec2(100, 100));
  EXPECT_AT(window, -50, 50);
}

TEST_F(Dragging, FingersOnTwoCornersAndTheTitleMoveAWindowTogether) {
  auto& window = *box("window", {}, 0, {200, 200}).get<UIWidget>();
  SceneObject& title = box("title", {0, 80}, 1, {100, 40}, window.owner());
  title.add<UIDragObject>().target = &window.transform();
  title.get<UIDragObject>()->panelRegion = panel;
  box("right", {100, -100}, 1, {40, 40}, window.owner()).add<UIDragResize>().target = &window;
  auto& left = box("left", {-100, -100}, 1, {40, 40}, window.owner()).add<UIDragResize>();
  left.target = &window, left.pivot = ePivot::eBottomLeft;
  frames();
  const Vec2 corners[] = {{100, -100}, {-100, -100}, {0, 80}}, ways[] = {{20, 0}, {-10, 0}, {0, 20}};
  for (int id : {0, 1, 2}) down(corners[id], id);
  for (int step = 0; step < 4; ++step)
    for (int id : {0, 1, 2}) move(corners[id] + glm::normalize(ways[id]) * 50.f + float(step) * ways[id], id);
  EXPECT_EQ(window.GetLocalSize(), Vec2(290, 200));
  EXPECT_AT(window, 15, 60);
}

TEST_F(Dragging, ATurnedWindowGrowsToWhereItsCornerIsPulled) {
  auto& window = *box("window", {}, 0, {200, 200}).get<UIWidget>();
  window.transform().setLocalRotation(quatFromEuler({0, 0, 90}));
  box("corner", {100, 100}, 1, {40, 40}).add<UIDragResize>().target = &window;  // its bottom right one
  pull({100, 100}, {40, 30});
  // Turned by 90 degrees, the window's width runs up the screen and its height across it. Pulling
  // 30 up and 40 to the right therefore gives 200 + 30 and 200 + 40.
  EXPECT_EQ(window.GetLocalSize(), Vec2(230, 240));
}

TEST_F(Dragging, ACameraStaysOverItsArea) {
  SceneObject& map = box("map", {}, 0, {1000, 600});
  auto& eye = camera->object().add<UIDraggableCamera>();
  eye.rootForBounds = &node().transform();
  map.transform().setParent(eye.rootForBounds.get(), Transform::Keep::Local);
  map.add<UIDragCamera>().draggableCamera = &eye;
  // The map follows the finger, so the camera goes the opposite way.
  pull({}, {-160, 0});
  EXPECT_AT(eye, 160, 0);
  down({0, 100}, 1);
  move({50, 100}, 1);
  move({150, 100}, 1);
  EXPECT_AT(eye, 160, 0);  // the first finger has it
  up({150, 100}, 1);
  letGo();
  // The map ends at 500, so a view that reaches 400 to the side may stand at 100 at most. While it
  // is held, the camera may go beyond that.
  EXPECT_AT(eye, 100, 0);
}

}  // namespace
}  // namespace client
