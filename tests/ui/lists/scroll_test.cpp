// Scroll views under the finger, their bars, centring and wrapped content.
#include "core/Hooks.h"
#include "core/frame/IntervalTimer.h"
#include "tests/rounds.h"
#include "tests/ui/lists/list_stage.h"
#include "ui/controls/UIButton.h"
#include "ui/events/UIEventListener.h"
#include "ui/lists/Centring.h"
#include "ui/lists/MyUIScrollBar.h"
#include "ui/lists/Springs.h"
#include "ui/lists/UIWrapContent.h"
#include "ui/views/AutoFit.h"

namespace client {
namespace {

// Drives scroll views with fingers, wheel, bars and scripts and checks where the content comes to
// rest. A test builds its list with list(), may add a bar or a centring component, acts, waits,
// and reads the view's local place. The region is 300 high and a row 100, so a vertical list of n
// rows stands at 0 at its top and at (n - 3) * 100 at its end. Callbacks append to `told`, which
// lets a test check their order as well as their number.
struct Scrolling : ListStage {
  std::string told;
  void listenTo(UIScrollView& view) {
    view.RegistonDragStarted([this](int32_t id) { told += "start" + std::to_string(id) + " "; });
    view.RegistonDragFinished([this](int32_t) { told += "end "; });
    view.RegistonStoppedMoving([this](int32_t) { told += "stop "; });
  }
  template <class Bar = UIScrollBar>
  Bar& barOf(UIScrollView& view) {
    // The bar is attached after the view has had its first frames, so CheckScrollbars is called by
    // hand. UpdateScrollbars then gives the bar the size and value of the content as it is now.
    Bar& bar = box("bar", {200, 0}, 0, {20, 300}).add<Bar>();
    bar.setForegroundWidget(box("thumb", {}, 1, {20, 300}, bar.owner()).template get<UIWidget>());
    bar.setFillDirection(eFillDirection::eTopToBottom);
    bar.Set(0, false);
    view.verticalScrollBar = &bar;
    view.CheckScrollbars();
    frames(2);
    view.UpdateScrollbars(true);
    return bar;
  }
};

TEST_F(Scrolling, TheContentFollowsTheFingerAndTheRegionStays) {
  UIScrollView& view = list(10);
  listenTo(view);
  StreamDataBehaviour::s_DicDragStart.set(view.object(), 7);
  tap({0, 0});
  frames();
  // The text is taken out and cleared, so that the drag below is checked on its own. A mere tap
  // starts and ends no drag.
  EXPECT_EQ(std::exchange(told, ""), "stop ");

  pull({0, -100}, {0, 120});
  EXPECT_TRUE(view.isDragging());
  // Sideways movement must not reach a vertical list.
  move(at + Vec2(60, 0));
  EXPECT_AT(view, 0, 120);
  // The view's object moves up by 120 and its clip offset down by as much; together they leave the
  // region where it was on the screen.
  EXPECT_NEAR(view.panel()->clipOffset().y, -120, 0.01);
  letGo();
  EXPECT_AT(view, 0, 120);
  EXPECT_EQ(told, "start7 end stop ");
}

TEST_F(Scrolling, WithoutASmoothStartAllOfTheWayCounts) {
  UIScrollView& view = list(10);
  view.smoothDragStart = false;
  Vec2 way;
  view.RegistonDragingMoving([&](Vec2 delta, Vec2, int32_t) { way = delta; });
  // The 50 pixels that make it a drag aren't swallowed here: 50 + 20 = 70, in the place as well as
  // in the reported delta.
  pull({0, -100}, {0, 20});
  EXPECT_AT(view, 0, 70);
  EXPECT_EQ(way, Vec2(0, 70));
}

TEST_F(Scrolling, AFlickGlidesOnAndTheEndStopsIt) {
  UIScrollView& view = list(6);
  UIBindPosition& hand = node().add<UIBindPosition>();  // that shows a new player where to tap
  hand.bindGO = hand.owner(), hand.target = items[1];
  down({0, -140});
  // Four quick steps, at -90, -30, 30 and 90, and no rest before the finger lifts; pull() would
  // wait and lose the speed.
  for (float y = -90; y < 100; y += 60) move({0, y});
  up({0, 90});
  const float atRelease = placeOf(view).y;
  frames(3);
  EXPECT_GT(placeOf(view).y, atRelease + 20);
  // The hand has to be on its item while the list still glides, not only after it has stopped.
  // Both are compared in the root's space because they have different parents.
  EXPECT_EQ(rounded(root.transform().toLocal(hand.transform().position())),
            rounded(root.transform().toLocal(items[1]->transform().position())));
  wait(3);
  EXPECT_AT(view, 0, 300);
}

TEST_F(Scrolling, OneFingerHoldsItAndAnotherDoesNothing) {
  UIScrollView& view = list(10);
  // The finger is on items[2], which lies at -100 while the list is at its top.
  pull({0, -100}, {0, 20});
  down({0, 100}, 1);
  move({0, 10}, 1);
  move({0, -80}, 1);
  EXPECT_AT(view, 0, 20);
  // The other one hides the row that the first one holds.
  UIEventListener::Get(*items[0]).RegistOnPress([&](SceneObject*, bool, int32_t) { items[2]->setActive(false); });
  // The release runs the listener on items[0], which hides items[2] under the first finger. That
  // must end the drag in the middle of handling another finger.
  up({0, -80}, 1);
  EXPECT_FALSE(view.isDragging());
  down({0, 0}, 1);
  move({0, 50}, 1);
  move({0, 60}, 1);
  EXPECT_TRUE(view.isDragging()) << "free for the next one, though the first hasn't lifted";
}

TEST_F(Scrolling, AListThatGlidesStaysWhereAScriptPutsIt) {
  UIScrollView& view = list(30);
  down({0, -140});
  for (float y = -90; y < 100; y += 60) move({0, y});
  up({0, 90});
  frames(2);
  // Has to drop the speed as well as the place, or the list would glide on from 0.
  view.ResetPosition();
  wait(1);
  EXPECT_AT(view, 0, 0);
}

TEST_F(Scrolling, BeyondTheEndItResistsAndComesBack) {
  UIScrollView& view = list(10);
  pull({0, 100}, {0, -10});
  // The finger has gone 110 beyond the top by now, but the content only 30. `at` is changed along
  // with it, so that the finger lifts where it is.
  move(at -= Vec2(0, 100));
  EXPECT_AT(view, 0, -30);
  up(at);
  frames(2);
  tap({0, 0});  // holds the spring up
  wait(2);
  EXPECT_AT(view, 0, 0);

  view.dragEffect = eDragEffect::eNone;
  pull({0, 100}, {0, -80});
  EXPECT_AT(view, 0, -80);
  up(at);
  // Without an effect the content follows the finger fully, and is put back on release with no
  // frame in between.
  EXPECT_AT(view, 0, 0);
}

TEST_F(Scrolling, WhatFitsMayBeKeptStill) {
  UIScrollView& view = list(2);
  view.disableDragIfFits = true;
  // Two rows of 100 fit into 302, so the drag has nothing to reveal.
  view.panel()->setBaseClipRegion({0, 0, 302, 302});
  pull({0, 0}, {0, 80});
  EXPECT_AT(view, 0, 0);
}

TEST_F(Scrolling, TheWheelTurnsIt) {
  UIScrollView& view = list(20);
  view.Scroll(5);
  // Were the 5 still in the sum, the small turn couldn't outweigh it and the list would stay at
  // its top.
  view.Scroll(-0.2f);  // the other way: the first turn is forgotten
  wait(2);
  EXPECT_GT(placeOf(view).y, 5);
  EXPECT_LT(placeOf(view).y, 300);
}

TEST_F(Scrolling, BarAndContentKeepInStep) {
  UIScrollView& view = list(10);
  UIScrollBar& bar = barOf(view);
  // 300 of 1000 are visible. The way to scroll is the other 700, so a move of 350 gives a value of
  // 0.5.
  EXPECT_NEAR(bar.barSize(), 0.3, 0.001);
  view.MoveRelative({0, 350, 0});
  EXPECT_NEAR(bar.Value(), 0.5, 0.001);
  bar.Set(1, true);
  EXPECT_AT(view, 0, 700);
  view.ResetPosition();
  EXPECT_AT(view, 0, 0);
  EXPECT_NEAR(bar.Value(), 0, 0.001);

  view.showScrollBars = eShowCondition::eWhenDragging;
  // Time for the bar to fade out, as nothing is dragged.
  wait(0.4f);
  EXPECT_EQ(bar.alpha(), 0);
  pull({0, 0}, {0, 10});
  EXPECT_EQ(bar.alpha(), 1);
}

TEST_F(Scrolling, TheListsBarStepsRepeatsAndHides) {
  auto& view = list<MyUIScrollView>(13);
  auto& plus = box("plus", {200, -220}, 0, {40, 40}).add<UIButton>();
  auto& bar = box("bar", {200, 0}, 0, {20, 300}).add<MyUIScrollBar>();
  SceneObject& thumb = box("thumb", {}, 1, {20, 300}, bar.owner());
  bar.setForegroundWidget(thumb.get<UIWidget>());
  bar.addBtn = &plus;
  bar.Set(0, false);
  view.verticalScrollBar = &bar;
  view.CheckScrollbars();
  frames(2);
  view.UpdateScrollbars(true);
  EXPECT_TRUE(thumb.active());
  // Its thumb doesn't show the visible share, which would be 300 / 1300, about 0.23.
  EXPECT_EQ(bar.barSize(), 0.1f);
  // One click goes a tenth of the way: 0.1 * (1300 - 300) = 100.
  tap({200, -220});
  EXPECT_AT(view, 0, 100);

  hooks().timerDistance = [] { return 100.0; };
  const auto ticks = [](int count) {
    while (count-- > 0) IntervalTimer::Inst()->SingletonUpdate(0, 0.1f);
  };
  down({200, -220});
  // Seven ticks of 0.1 aren't yet long enough for the held button to repeat. Thirty more take the
  // list to its end at 1000, where it has to stop though the button is still down.
  ticks(7);
  EXPECT_AT(view, 0, 100);
  ticks(30);
  EXPECT_AT(view, 0, 1000);
  up({200, -220});
  // The hook isn't part of the fixture, so it is put back for whatever runs next.
  hooks().timerDistance = nullptr;

  // Two rows are left, 200 in a region of 300: with nothing to scroll, the thumb goes and the
  // button is disabled.
  for (size_t i = 2; i < items.size(); ++i) items[i]->setActive(false);
  view.UpdateScrollbars(true);
  EXPECT_FALSE(thumb.active());
  EXPECT_FALSE(plus.GetIsEnabled());
}

TEST_F(Scrolling, PullingAtTheEndAsksForMore) {
  auto& view = list<MyUIScrollView>(4);
  view.RegiestGetSection(grid, [&](int32_t id) { told += std::to_string(id); }, 4);
  // Four rows end at 100. A pull to 60 stays short of that and asks for nothing; the next one
  // starts at 60 and goes beyond the end.
  pull({0, -100}, {0, 60});
  letGo();
  EXPECT_EQ(told, "");
  pull({0, -100}, {0, 100});
  letGo();
  EXPECT_EQ(told, "4");
}

TEST_F(Scrolling, CentringPicksTheNearestWhereverThePanelLies) {
  UIScrollView& view = list(6, eMovement::eHorizontal);
  view.transform().setLocalPosition({250, 0, 0});
  auto& centring = grid->object().add<UICenterOnChild>();
  int arrivals = 0;
  centring.onFinished = [&](int32_t) { ++arrivals; };
  wait(2);
  // items[1] is in the middle of the region, which has moved with the view to 250. Measured from
  // the middle of the screen, another item would be the nearest.
  EXPECT_EQ(centring.centeredObject(), items[1]);
  items[0]->add<UICenterOnClick>();
  // items[0] lies at 250 - 100 = 150. To bring it to the middle the view goes 100 to the right, to
  // 350.
  tap({150, 0});
  wait(3);
  EXPECT_EQ(centring.centeredObject(), items[0]);
  EXPECT_AT(view, 350, 0);
  EXPECT_EQ(arrivals, 2);
}

TEST_F(Scrolling, ACarouselOpensAtTheItemThatAScriptNames) {
  list(6, eMovement::eHorizontal);
  auto& centring = grid->object().add<UICenterOnChild>();
  std::vector<SceneObject*> told;
  centring.onCenter = [&](SceneObject* item) { told.push_back(item); };
  // Called before the component has had a frame. Its own start must not pick the nearest item
  // afterwards, so only items[4] may be told.
  centring.CenterOnTranform(&items[4]->transform());
  wait(2);
  EXPECT_EQ(centring.centeredObject(), items[4]);
  EXPECT_EQ(told, std::vector{items[4]});
}

TEST_F(Scrolling, AListWithoutABarStaysAtTheTopWhenItsRegionGrows) {
  UIScrollView& view = list(6);
  // The region grows on both sides, so its top edge rises from 150 to 250 and the content has to
  // rise by 100 with it.
  view.panel()->setBaseClipRegion({0, 0, 300, 500});
  frames();
  EXPECT_AT(view, 0, 100);
}

TEST_F(Scrolling, AListThatIsFilteredWhereItIsScrolledToShowsWhatIsLeft) {
  const struct {
    float scrolled;
    size_t left;
    // Five rows end at (5 - 3) * 100 = 200, so 2700 and 300 are brought back to that while 100 may
    // stay. Two rows fit and go to 0. With none left there is nothing to measure, and the list
    // keeps its place.
    float expected;
  } cases[] = {{2700, 5, 200}, {300, 5, 200}, {100, 5, 100}, {100, 2, 0}, {2700, 0, 2700}};
  for (const bool glides : {false, true}) {
    // list() appends to items, and those of the former round were destroyed along with their view.
    items.clear();
    UIScrollView& view = list(30);
    grid->hideInactive = true;
    for (const auto& [scrolled, left, expected] : cases) {
      grid->animateSmoothly = false;
      for (SceneObject* item : items) item->setActive(true);
      grid->Reposition();
      view.ResetPosition();
      view.MoveRelative({0, scrolled, 0});
      // The first ones go, the last of them while it glides to its new cell.
      grid->animateSmoothly = glides;
      // One row more than wanted is kept at first, and the second pass hides it while the others
      // are still on their way. With none to be left, both passes hide everything.
      for (const size_t kept : {left > 0 ? left + 1 : 0, left}) {
        for (size_t i = 0; i + kept < items.size(); ++i) items[i]->setActive(false);
        grid->Reposition();
        // Without gliding no frame is run: the list must be in place as soon as the grid is.
        frames(glides ? 2 : 0);
      }
      wait(glides ? 3 : 0);
      EXPECT_AT(view, 0, expected) << " with " << left << " rows";
    }
    destroyNow(view.owner());
  }
}

TEST_F(Scrolling, NoRoomIsLeftBehindTheEndThoughTheListWasHiddenOrHeldMeanwhile) {
  UIScrollView& view = list(10);
  grid->hideInactive = true;
  const auto show = [&](size_t count) {
    for (size_t i = 0; i < items.size(); ++i) items[i]->setActive(i < count);
    grid->Reposition();
  };
  // At the end of ten rows, 700. Nine rows end at 600, and the change happens while the view can't
  // follow it.
  view.SetDragAmountAndUpdate(0, 1);
  view.object().setActive(false);
  show(9);
  view.object().setActive(true);
  frames(2);
  EXPECT_AT(view, 0, 600);
  show(5);
  // The finger holds the list while it grows from five rows to ten. After the release, losing a
  // row at the end has to be followed again, from 700 to 600.
  pull({0, -100}, {0, 60});
  show(10);
  letGo();
  view.SetDragAmountAndUpdate(0, 1);
  show(9);
  EXPECT_AT(view, 0, 600);
  show(2);
  frames();
  pull({0, 100}, {0, -80});
  letGo();
  EXPECT_AT(view, 0, -80) << "they rest anywhere in their region";
  show(10);
  EXPECT_AT(view, 0, 0) << "nor above the first row";
}

TEST_F(Scrolling, AShortListStaysAtItsTopWhenItsRegionGetsAnotherSize) {
  auto& view = list<MyUIScrollView>(2);
  barOf(view).Set(1, false);
  for (const float height : {400.f, 260.f}) {
    // The centre is chosen so that the top edge stays at 150 for either height: -50 for 400 and 20
    // for 260. The rows therefore have no reason to move, though the bar was set to its end.
    view.panel()->setBaseClipRegion({0, 150 - height / 2, 300, height});
    frames();
    EXPECT_AT(view, 0, 0);
  }
}

TEST_F(Scrolling, AListThatRestsAtItsBottomFollowsWhatIsAdded) {
  UIScrollView& view = list(10);
  view.contentPivot = ePivot::eBottom;
  barOf(view);
  for (size_t count = 2; count <= items.size(); count += 2) {
    for (size_t i = 0; i < items.size(); ++i) items[i]->setActive(i < count);
    view.UpdatePosition();
    // The last row rests on the lower edge: two rows hang 100 lower than at the top, ten are
    // scrolled by 700.
    EXPECT_AT(view, 0, 100 * (float(count) - 3));
  }
}

TEST_F(Scrolling, TheWheelStopsAtTheEndOfWhatIsThere) {
  UIScrollView& view = list(10);
  // Measures the ten rows first, so that a stale result would let the wheel run on to 700 instead
  // of 100.
  view.bounds();
  for (size_t i = 4; i < items.size(); ++i) items[i]->setActive(false);
  view.Scroll(-50);
  wait(3);
  EXPECT_AT(view, 0, 100);
}

TEST_F(Scrolling, AShortSwipeTurnsAPage) {
  list(5, eMovement::eHorizontal);
  items[0]->setActive(false);
  // The first swipe has to pass over this hidden item from 1 to 3; the last one finds nothing
  // after 4 and stays there.
  items[2]->setActive(false);
  auto& centring = grid->object().add<UICenterOnChild>();
  centring.nextPageThreshold = 50;
  wait(2);
  for (const size_t page : {3, 4, 4}) {
    // The finger goes 50 + 10 = 60, more than the threshold of 50, though the content follows for
    // only 10 of them.
    pull({20, 0}, {-10, 0});
    letGo();
    EXPECT_EQ(centring.centeredObject(), items[page]);
  }
}

TEST_F(Scrolling, ACarouselThatIsFilledLaterAnswersTheFirstSwipe) {
  UIScrollView& view = list(6, eMovement::eHorizontal);
  for (SceneObject* item : items) item->setActive(false);
  grid->hideInactive = true;
  auto& centring = grid->object().add<UICenterOnChild>();
  centring.nextPageThreshold = 50;
  // The component starts while there is nothing to centre on, and has to take up its work when the
  // items come.
  wait(1);
  const auto show = [&](std::set<size_t> pages) {
    for (size_t i = 0; i < items.size(); ++i) items[i]->setActive(pages.contains(i));
    grid->Reposition();
    wait(1);
  };
  const auto swipe = [&] {
    pull({20, 0}, {-10, 0});
    letGo();
  };
  show({0, 1, 2, 3, 4});
  EXPECT_EQ(centring.centeredObject(), items[1]);  // that lay in the middle
  swipe();
  swipe();
  EXPECT_EQ(centring.centeredObject(), items[3]);
  // items[3] is now second in the line, at 0 instead of 200, so the view has to go back to 0 to
  // keep it in the middle.
  show({2, 3, 4, 5});  // the same page, elsewhere
  EXPECT_EQ(centring.centeredObject(), items[3]);
  EXPECT_AT(view, 0, 0);
  swipe();
  EXPECT_EQ(centring.centeredObject(), items[4]);
  show({0});
  EXPECT_EQ(centring.centeredObject(), items[0]);
  EXPECT_AT(view, 100, 0);
  show({0, 1, 2, 3});
  view.ResetPosition();
  grid->Reposition();
  EXPECT_AT(view, 0, 0) << "where a script has sent it";
  // A spring is under way to -200 when the other items vanish. It must not carry the view off from
  // the one that is left.
  SpringPanel::Begin(view.object(), {-200, 0, 0}, 8);
  show({0});
  EXPECT_AT(view, 100, 0) << "but not where nothing is left";
}

TEST_F(Scrolling, ASwipeUpwardsGoesOnInAVerticalList) {
  list(5);
  auto& centring = grid->object().add<UICenterOnChild>();
  centring.nextPageThreshold = 50;
  wait(2);
  // In a vertical list the next page lies below, so a swipe upwards counts forwards and one
  // downwards back.
  for (const auto [way, page] : {std::pair{10, 2}, {10, 3}, {-10, 2}}) {
    pull({0, 0}, {0, way});
    letGo();
    EXPECT_EQ(centring.centeredObject(), items[size_t(page)]);
  }
}

TEST_F(Scrolling, AClickedItemComesToTheMiddleOfItsListWhereverThatLies) {
  UIScrollView& view = list(6, eMovement::eHorizontal);
  view.transform().setLocalPosition({150, 0, 0});
  // No centring component is on this grid. The item lies at 100 in the view, so the view goes from
  // 150 to 50.
  items[2]->add<UICenterOnClick>().OnClick();
  wait(2);
  EXPECT_AT(view, 50, 0);
  items[0]->add<UICenterOnClick>().OnClick();
  wait(2);
  items[0]->get<UIWidget>()->setWidth(110);  // as the chosen one
  grid->Reposition();
  EXPECT_AT(view, 250, 0) << "also beyond the end";
  items[5]->add<UICenterOnClick>().OnClick();
  // Hides the item while the view is still on its way to it. items[4], at 300 in the view, takes
  // over: 150 - 300 = -150.
  frames(4);
  items[5]->setActive(false);
  grid->hideInactive = true;
  for (int i = 0; i < 2; ++i) grid->Reposition(), wait(2);
  EXPECT_AT(view, -150, 0) << "the last one that is left takes its place";
}

TEST_F(Scrolling, ASelectedItemComesAsNearTheMiddleAsItCan) {
  UIScrollView& view = list(10);
  for (const float beside : {90, 0}) {
    view.ResetPosition();
    view.transform().setLocalPosition({0, beside, 0});
    // Item 5 can reach the middle, at 400. Item 9 would need 800 and item 0 -100, so they stop at
    // the ends, 700 and 0.
    for (const auto [item, place] : {std::pair{5, 400}, {9, 700}, {0, 0}}) {
      items[size_t(item)]->findOrAdd<UICenterOnSelect>().OnItemSelect();
      wait(1.5f);
      EXPECT_AT(view, 0, float(place) + beside);
    }
  }
  auto& slow = *items[5]->get<UICenterOnSelect>();
  slow.delay = 0.3f;
  slow.OnItemSelect();
  // Still within the delay of 0.3; after another 0.15 the spring is moving and can be stopped
  // halfway.
  wait(0.25f);
  EXPECT_AT(view, 0, 0);
  wait(0.15f);
  UICenterOnSelect::StopSpring(&view);
  const float stopped = placeOf(view).y;
  wait(1);
  EXPECT_GT(stopped, 0);
  EXPECT_AT(view, 0, stopped);
}

TEST_F(Scrolling, WhatIsWishedOnAHiddenPageIsThereWhenThatShows) {
  UIScrollView& view = list(10);
  const auto afterwards = [&](auto wish) {
    // The wish is made while the view is inactive, and only its result after showing is looked at.
    view.object().setActive(false);
    wish();
    view.object().setActive(true);
    wait(1.5f);
    return placeOf(view).y;
  };
  EXPECT_NEAR(afterwards([&] { view.SetDragAmountAndUpdate(0, 1); }), 700, 0.1);
  EXPECT_NEAR(afterwards([&] { items[5]->add<UICenterOnSelect>().OnItemSelect(); }), 400, 0.1);
  EXPECT_NEAR(afterwards([&] { view.ResetPosition(); }), 0, 0.1);
  EXPECT_NEAR(afterwards([&] {
                view.ResetPosition();
                view.SetDragAmountAndUpdate(0, 0.5f);
              }),
              350, 0.1)
      << "the last wish counts";
  view.InvalidateBounds();
  view.object().setActive(false);
  // A hidden list finds nothing to measure. That empty result must not be kept, or the jump to the
  // end below would have no way to go.
  EXPECT_FALSE(view.shouldMoveVertically());
  view.object().setActive(true);
  view.SetDragAmountAndUpdate(0, 1);
  EXPECT_AT(view, 0, 700) << "it is measured when it shows";
}

TEST_F(Scrolling, WrappedItemsInSightAreShownWhereverTheirRegionLies) {
  UIScrollView& view = list(5);
  for (const float centre : {0, 300}) {
    view.panel()->setBaseClipRegion({0, centre, 300, 300});
    // The first row is again 100 above the region's middle, so the same three items must be in
    // sight in both rounds.
    grid->transform().setLocalPosition({0, centre + 100, 0});
    auto& wrap = grid->object().findOrAdd<UIWrapContent>();
    frames(2);
    wrap.WrapContent();
    for (const size_t i : {0, 1, 2}) EXPECT_TRUE(items[i]->active()) << i << " at " << centre;
  }
}

TEST_F(Scrolling, WrappedItemsAreInSightAfterTheyWereSortedAgain) {
  UIScrollView& view = list(5);
  auto& wrap = grid->object().add<UIWrapContent>();
  frames(2);
  view.MoveRelative({0, 3200, 0});
  wrap.SortAlphabetically();
  // Sorting puts the first item back to 0, far from the region, whose middle is now at -3300 for
  // the grid. Seven rounds of five rows bring it to -3500.
  EXPECT_NEAR(placeOf(*items[0]).y, -3500, 0.1);
}

TEST_F(Scrolling, WrappedItemsFollowAJumpOverSeveralRounds) {
  UIScrollView& view = list(5);
  auto& wrap = grid->object().add<UIWrapContent>();
  frames(2);
  const auto indices = [&] {
    std::set<int> all;
    for (const SceneObject* item : items) all.insert(int(std::lround(placeOf(*item).y / 100)));
    return all;
  };
  view.MoveRelative({0, 3200, 0});
  // One jump passes more than six rounds, and the five items must still end on the five rows
  // around -33.
  EXPECT_EQ(indices(), (std::set{-35, -34, -33, -32, -31}));
  wrap.minIndex = -50;
  // The jump goes far beyond this index, so the items have to stop at the last five that are
  // allowed.
  view.MoveRelative({0, 9000, 0});
  EXPECT_EQ(indices(), (std::set{-50, -49, -48, -47, -46}));
}

TEST_F(Scrolling, WrappedItemsComeRoundUntilTheLastIndex) {
  UIScrollView& view = list(5);
  auto& wrap = grid->object().add<UIWrapContent>();
  wrap.minIndex = -6;
  frames(2);
  wrap.onInitializeItem = [&](SceneObject* item, int32_t, int32_t real) {
    told += item->name() + std::to_string(real);
  };
  // 450 in small steps. items[0] and items[1] come round to -5 and -6; items[2] would be -7 and
  // stays where it is.
  for (int i = 0; i < 5; ++i) view.MoveRelative({0, 90, 0});
  EXPECT_EQ(told, "item0-5item1-6");
  EXPECT_TRUE(view.restrictWithinPanel);
  EXPECT_TRUE(view.RestrictWithinBounds(true));
  // Rows 0 to -6 are seven, which end at (7 - 3) * 100 = 400, so the surplus 50 is taken back.
  EXPECT_AT(view, 0, 400);
}

// Their pictures lie so far beside them that each turn brings them back to where they were.
TEST_F(Scrolling, WrappedItemsThatCantFillTheirRegionComeToRest) {
  UIScrollView& view = list(0);
  for (int i = 0; i < 5; ++i) box("picture", {0, 1000}, 0, {100, 100}, &node(grid->owner()));
  auto& wrap = grid->object().add<UIWrapContent>();
  frames(2);
  EXPECT_TRUE(view.RestrictWithinBounds(true));
  // Only now is there a last index; reaching it is what makes the view keep its content within the
  // region again.
  wrap.minIndex = -6;
  view.MoveRelative({0, 1e12f, 0});  // that many rounds back aren't tried one by one
  EXPECT_TRUE(view.restrictWithinPanel);
}

}  // namespace
}  // namespace client
