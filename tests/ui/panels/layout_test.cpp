/*
 * Checks where widgets, panels, cameras and anchored objects end up when they are tied to each
 * other, to the screen or to objects in the world, and when sizes, pivots or the resolution
 * change. Most tests build boxes on a stage of 400 x 300, tie or size them, and compare their
 * edges as text, measured from the middle of the screen. Some do so right after a call, to show
 * that it works at once; others run a frame first, since anchors that were only stored are applied
 * there. The order of these steps is often the very thing under test.
 */
#include <gtest/gtest.h>

#include "components/picking/Collider2DQuick.h"
#include "tests/ui/stage.h"
#include "ui/panels/UIAnchor.h"
#include "ui/panels/UICameraFitting.h"

namespace client {
namespace {

class Layout : public testing::Test {
 protected:
  UIStage stage{400, 300};

  // Without arguments this is a square from -50 to 50 on both axes, from which the expected edges
  // below are counted.
  UIWidget& box(Vec2 at = {}, glm::ivec2 size = {100, 100}, const Component* parent = nullptr) {
    return stage.widget<UIWidget>(at, size, parent);
  }
  // Left, bottom, right, top from the middle of the screen, to a hundredth.
  std::string edges(UIRect& rect) const {
    const Corners c = toLocal(&stage.panel->transform(), rect.GetWorldCorners());
    std::ostringstream text;
    // Corner 0 is the lower left and corner 2 the upper right. Adding 0.0f turns a negative zero
    // into a plain one, so that "-0" never spoils a comparison.
    for (float v : {c[0].x, c[0].y, c[2].x, c[2].y})
      text << (text.tellp() ? " " : "") << std::round(v * 100) / 100 + 0.0f;
    return text.str();
  }
  // Relative to the object's own parent, unlike edges().
  static Vec2 placeOf(const Component& c) { return glm::round(c.transform().localPosition() * 100.0f) / 100.0f; }
};

TEST_F(Layout, AnchorsFollowInOrderAndWhenAsked) {
  // The follower updates first; its target must be placed before it all the same.
  UIWidget &follower = box(), &target = box();
  // Pairs of a share of the target and an offset, for left, bottom, right and top: from the
  // target's right edge to 20 beyond it, and from its bottom to its middle. With the target at
  // -190 -140 0 140 that gives 0 -140 20 0.
  follower.SetAnchorGoAbsRel(target.owner(), 1, 0, 0, 0, 1, 20, 0.5f, 0);
  target.SetAnchorAbsRel(0, 10, 0, 10, 0.5f, 0, 1, -10);
  follower.updateAnchors = target.updateAnchors = eAnchorUpdate::eOnUpdate;
  UIWidget& once = box();
  // Counted from the upper left corner of the screen: 10 from the left is -190, and 20 from the
  // top is 130, with 50 of height below it.
  once.SetScreenRect(10, 20, 100, 50);
  runFrame();
  EXPECT_EQ(edges(target), "-190 -140 0 140");
  EXPECT_EQ(edges(follower), "0 -140 20 0");
  EXPECT_EQ(edges(once), "-190 80 -90 130");

  // The two that update in each frame follow the new screen. The third keeps its place until it is
  // switched off and on, and then is at 10 - 300 = -290.
  setResolution(600, 200, false);
  runFrame();
  EXPECT_EQ(edges(follower), "0 -90 20 0");
  EXPECT_EQ(edges(once), "-190 80 -90 130");
  once.object().setActive(false);
  once.object().setActive(true);
  EXPECT_EQ(edges(once), "-290 30 -190 80");
}

TEST_F(Layout, WhatIsTiedToALaterOneHasItsNewSizeWhenBothComeBack) {
  UIWidget& group = box();
  // The back comes before the frame it is tied to, so when the group is shown it must not take the
  // size the frame had while hidden.
  UIWidget &back = box({}, {100, 100}, &group), &frame = box({}, {100, 100}, &group), &note = box();
  frame.SetAnchorGoAbs(stage.panel->owner(), 10, 10, -10, -10);
  for (UIWidget* follower : {&back, &note}) follower->SetAnchorGoAbs(frame.owner(), -5, -5, 5, 5);
  runFrame();
  group.object().setActive(false);
  for (const int width : {500, 600}) {
    setResolution(width, 300, false);
    runFrame();
    // The note stays visible while its target is hidden. At a width of 500 the frame would be 480
    // wide and the note, 5 more on either side, 490.
    note.UpdateAnchors();
    EXPECT_EQ(note.width(), width - 10) << "it is tied to a hidden one";
  }
  group.object().setActive(true);
  EXPECT_EQ(edges(back), "-295 -145 295 145");
}

TEST_F(Layout, FreeEdgesStayAndPointsAreTargetsToo) {
  UIWidget &target = box({50, 0}), &half = box({-100, 30}, {40, 20});
  half.UpdateAnchorPoint(AnchorType::Advanced);
  // Only the right edge gets a target, whose left edge is at 0. The offset of -2.5 ends up at -2,
  // and the other three edges stay where they were.
  half.rightAnchor->SetRelative(&target.transform(), 0, -2.5f);
  half.ResetAndUpdateAnchors();
  EXPECT_EQ(edges(half), "-120 20 -2 40");

  SceneObject& point = PlumeTools::AddChildStepLayer(stage.panel->owner());
  point.transform().setLocalPosition({70, -30, 0});
  // A bare object has no size, so all four offsets count from its position: 70 - 10 = 60 and 70 +
  // 10 = 80.
  target.SetAnchorGoAbs(&point, -10, -5, 10, 5);
  EXPECT_EQ(edges(target), "60 -35 80 -25");
  // Giving up the anchors must clear targets and offsets as well, so that nothing is left to tie
  // the widget again.
  target.UpdateAnchorPoint(AnchorType::None);
  EXPECT_FALSE(target.isAnchored() || target.topAnchor->target || target.topAnchor->absolute);
}

TEST_F(Layout, AnAnchoredWidgetGrowsAwayFromWhatHoldsIt) {
  // The widget first covers the target, from -50 to 50. With both sides held the pivot decides:
  // about the centre 120 grows by 10 on each side, and an odd width loses one, so 99 lies from -49
  // to 49. With one side held that edge stays, whatever the pivot. A width of 1 is raised to 2.
  const struct {
    ePivot pivot;
    bool left, right;
    int32_t width;
    const char* edges;
  } cases[] = {
      {ePivot::eCenter, true, true, 101, "-50 -50 50 50"}, {ePivot::eCenter, true, true, 120, "-60 -50 60 50"},
      {ePivot::eCenter, true, true, 99, "-49 -50 49 50"},  {ePivot::eLeft, true, true, 121, "-50 -50 71 50"},
      {ePivot::eRight, true, true, 1, "48 -50 50 50"},     {ePivot::eCenter, true, false, 120, "-50 -50 70 50"},
      {ePivot::eLeft, false, true, 120, "-70 -50 50 50"}};
  UIWidget& target = box();
  for (const auto& c : cases) {
    UIWidget& widget = box();
    widget.setPivot(c.pivot);
    widget.SetAnchorGoAbs(target.owner(), 0, 0, 0, 0);
    if (!c.left) widget.leftAnchor->target = nullptr;
    if (!c.right) widget.rightAnchor->target = nullptr;
    widget.setWidth(c.width);
    EXPECT_EQ(edges(widget), c.edges);
    // The new width must have gone into the anchors' offsets, or this would pull the widget back
    // over its target.
    widget.UpdateAnchors();
    EXPECT_EQ(edges(widget), c.edges) << "the anchors have followed";
  }
}

TEST_F(Layout, ASizeThatIsSetAsTheViewOpensIsLikeOneThatIsSetLater) {
  // These also serve as indices into found, which holds one result for each moment of the change.
  enum { kLater, kAsItOpens, kWhileHidden };
  const std::pair<const char*, std::function<void(UIWidget&)>> cases[] = {
      {"sized", [](UIWidget& title) { title.setHeight(30); }},
      {"turned about another point", [](UIWidget& title) { title.setPivot(ePivot::eTopLeft), title.setHeight(30); }},
      {"moved", [](UIWidget& title) { title.transform().setLocalPosition({7, 5, 0}), title.setHeight(30); }},
      {"tied anew", [](UIWidget& title) { title.setHeight(30), title.SetScreenRect(5, 6, 50, 20); }},
  };
  // Used as bits: 1 ties the left edge, 2 the right one. The window always has both.
  for (const int held : {1, 2, 3})  // the left edge, the right one, both
    for (const auto& [name, change] : cases) {
      std::string found[3];
      for (const int when : {kLater, kAsItOpens, kWhileHidden}) {
        UIPanel& page = stage.subPanel();
        // For the last case the page is hidden before its widgets are made, so they are tied and
        // changed without having been shown.
        page.object().setActive(when != kWhileHidden);
        UIWidget &window = box({}, {100, 100}, &page), &title = box({4, 6}, {60, 40}, &window);
        for (auto [widget, target] : {std::pair(&window, stage.panel->owner()), std::pair(&title, window.owner())}) {
          widget->UpdateAnchorPoint(AnchorType::Advanced);  // as a view stores it: they aren't applied yet
          const auto tie = [&](AnchorPoint& anchor, int32_t absolute) {
            anchor.target = &target->transform(), anchor.absolute = absolute;
          };
          tie(*widget->topAnchor, -10);
          if (widget == &window || held & 1) tie(*widget->leftAnchor, 20);
          if (widget == &window || held & 2) tie(*widget->rightAnchor, -20);
        }
        // This is what tells the moments apart: for the later change the anchors are applied
        // before it, otherwise only afterwards.
        if (when == kLater) runFrame();
        change(title);
        title.setWidth(60);
        page.object().setActive(true);
        if (when != kLater) runFrame();
        // The window is recorded too, since a change to the title must not shift what it is tied
        // to.
        found[when] = edges(window) + ", " + edges(title);
      }
      EXPECT_EQ(found[kAsItOpens], found[kLater]) << name << " " << held;
      if (name == std::string("moved")) continue;  // as its page is shown, the anchors place it
      EXPECT_EQ(found[kWhileHidden], found[kLater]) << name << " " << held << ", while hidden";
    }
}

TEST_F(Layout, WhatIsTiedOrSizedAndThenMovedAsTheViewOpensStaysThere) {
  UIWidget& bar = box();
  bar.SetAnchorGoAbs(stage.panel->owner(), 20, 20, -20, -20);
  // The width and then the place are set after tying but before the first frame. The last word
  // counts, so the frame must not drag the bar back to the middle.
  bar.setWidth(60);
  bar.transform().setLocalPosition({7, 5, 0});
  runFrame();
  EXPECT_EQ(bar.transform().localPosition(), Vec3(7, 5, 0));
}

TEST_F(Layout, WhatLiesBetweenTwoThatAreSizedAsTheViewOpensFollows) {
  UIWidget &window = box(), &frame = box({}, {80, 80}, &window), &title = box({}, {60, 20}, &frame);
  for (auto [widget, target] : {std::pair(&frame, &window), std::pair(&title, &frame)}) {
    widget->UpdateAnchorPoint(AnchorType::Advanced);  // as a view stores it
    // The frame is tied to the window and the title to the frame, on both sides. Only the outer
    // and the inner one get a size below, so the frame between them has to follow by itself, from
    // 80 to 300.
    widget->leftAnchor->target = widget->rightAnchor->target = &target->transform();
  }
  UIWidget& beside = box({}, {20, 20}, &window);
  beside.UpdateAnchorPoint(AnchorType::Advanced);
  // A share of 1 is the window's right edge. At a window width of 300 that is 150, and half of its
  // own 10 puts the centre at 155.
  beside.leftAnchor->target = &window.transform(), beside.leftAnchor->relative = 1;
  title.setWidth(40);
  beside.setWidth(10);
  window.setWidth(300);
  runFrame();
  EXPECT_EQ(frame.width(), 300);
  EXPECT_EQ(beside.transform().localPosition().x, 155);
}

TEST_F(Layout, WhatIsTiedAsTheViewOpensFollowsATargetWhoseParentMovesThen) {
  UIWidget &corner = box(), &sign = box({}, {20, 20}, &corner), &badge = box();
  corner.UpdateAnchorPoint(AnchorType::Advanced);  // as a view stores it
  corner.leftAnchor->target = &stage.panel->transform();
  // At this moment the corner hasn't been moved to its own anchor yet. The sign moves along with
  // it later, and the badge must end where the sign does, not where it was when tied.
  badge.SetAnchorGoAbs(sign.owner(), 0, 0, 0, 0);
  runFrame();
  EXPECT_EQ(edges(badge), edges(sign));
}

TEST_F(Layout, AFreeEdgeNeitherWandersNorPushesTheHeldOne) {
  // Odd and even sizes are mixed on purpose: their middles lie half a pixel apart, so rounding
  // could shift a free edge a little with each update.
  UIWidget &odd = box({0, 0}, {101, 101}), &wide = box({0, 0}, {300, 40});
  for (const ePivot pivot : {ePivot::eBottomLeft, ePivot::eCenter, ePivot::eTopRight}) {
    UIWidget& widget = box({0, 0}, {92, 92});
    widget.setRawPivot(pivot);
    // Frees the left and bottom edges first, then the right and top ones, so each edge is once
    // free and once held.
    for (const bool low : {false, true}) {
      widget.SetAnchorGoAbs(odd.owner(), 0, 0, 0, 0);
      (low ? widget.rightAnchor : widget.leftAnchor)->target = nullptr;
      (low ? widget.topAnchor : widget.bottomAnchor)->target = nullptr;
      widget.UpdateAnchors();
      const std::string before = edges(widget);
      // The first update may still settle the place; five more must change nothing.
      for (int i = 0; i < 5; ++i) widget.UpdateAnchors();
      EXPECT_EQ(edges(widget), before);
    }

    // As wide as the other; its height follows, and its lower edge stays 10 above that one's.
    UIWidget& picture = box({0, 0}, {100, 50});
    picture.setRawPivot(pivot);
    // At 100 x 50 the ratio is 2, so a width of 300 gives a height of 150. The bottom is held at
    // -20 + 10 = -10, which puts the top at 140.
    picture.keepAspectRatio = eAspectRatioSource::eBasedOnWidth;
    picture.SetAnchorGoAbs(wide.owner(), 0, 10, 0, 0);
    picture.topAnchor->target = nullptr;
    picture.UpdateAnchors();
    EXPECT_EQ(edges(picture), "-150 -10 150 140");
  }
}

TEST_F(Layout, SizesPivotsAndDrags) {
  UIWidget& widget = box();
  widget.autoResizeBoxCollider = true;
  PlumeTools::AddWidgetCollider(widget.owner());
  // Sizes are brought down to even numbers, 100 x 50, and the edges show the spare pixel at the
  // left and at the bottom.
  widget.SetRect(0, 0, 101, 51);
  EXPECT_EQ(edges(widget), "1 1 101 51");
  widget.setPivot(ePivot::eTopRight);
  EXPECT_EQ(edges(widget), "1 1 101 51");
  const BoxCollider2DQuick& collider = *widget.object().get<BoxCollider2DQuick>();
  // The collider is measured from the pivot, which now is the upper right corner, so its middle
  // lies at minus half the size.
  EXPECT_EQ(Vec4(collider.offset, collider.size), Vec4(-50, -25, 100, 50));
  widget.keepAspectRatio = eAspectRatioSource::eBasedOnWidth;
  // The height set here doesn't last: the ratio is kept by the width, so 40 wide makes 20 high.
  widget.setHeight(10);
  widget.setWidth(40);
  EXPECT_EQ(widget.height(), 20);

  UIWidget& dragged = box();
  // Only the dragged corner moves: left from -50 to -40, top from 50 to 44.
  PlumeMath::ResizeWidgetMin(dragged, ePivot::eTopLeft, 10, -6, 2, 2);
  EXPECT_EQ(edges(dragged), "-40 -50 50 44");
  // The drag goes far beyond the limits. The right edge at 50 and the top at 44 stay, so the left
  // stops at 50 - 30 and the bottom at 44 - 200.
  PlumeMath::ResizeWidgetMinMax(dragged, ePivot::eBottomLeft, 500, -500, 30, 30, 200, 200);
  EXPECT_EQ(edges(dragged), "20 -156 50 44");
}

TEST_F(Layout, APanelsRegionFollowsItsAnchorsWhileItScrolls) {
  UIWidget& target = box({20, 0}, {200, 100});
  UIPanel& panel = stage.subPanel({40, 10}, {50, 60});
  panel.UpdateAnchorPoint(AnchorType::Advanced);
  panel.leftAnchor->target = panel.rightAnchor->target = &target.transform();
  panel.updateAnchors = eAnchorUpdate::eOnUpdate;
  for (float scrolled : {0, 15, 30}) {
    // Scrolling moves the panel one way and its clip offset the other by the same amount, so the
    // region must stay in place on the screen.
    panel.transform().setLocalPosition({40 + scrolled, 10, 0});
    panel.setClipOffset({-scrolled, 0});
    runFrame();
    EXPECT_EQ(edges(panel), "-80 -20 120 40");
  }
  panel.rightAnchor->target = panel.leftAnchor->target;
  panel.bottomAnchor->target = panel.topAnchor->target = panel.leftAnchor->target;
  // Takes over the present place as offsets from the new targets, so that the panel doesn't jump.
  panel.ResetAnchors();
  for (int twice = 0; twice < 2; ++twice) {
    // First the rect is set on the anchored panel, then the anchors are taken and applied anew.
    // The edges stay the same only if they fit the rect that was set.
    twice ? panel.ResetAndUpdateAnchors() : panel.SetRect(-20, 30, 100, 60);
    EXPECT_EQ(edges(panel), "-20 30 80 90");
  }
  panel.UpdateAnchorPoint(AnchorType::None);
  // Without anchors the place is rounded, to 10 and 21, and the sizes go down to even numbers, 100
  // and 2.
  panel.SetRect(10.4f, 20.6f, 101, 3);
  EXPECT_EQ(panel.baseClipRegion(), Vec4(10, 21, 100, 2));
}

TEST_F(Layout, TheRootFitsTheScreen) {
  // Flexible follows the screen's own height, within limits: 240 is raised to 320. Constrained
  // picks between a height of 720 and the one that a fixed width needs, 960 at 4:3 and 640 at 2:1.
  // Fitting both takes the larger, fitting neither the smaller, and fitting one takes that one.
  const struct {
    glm::ivec2 screen;
    eScaling style;
    bool fitWidth, fitHeight;
    int32_t height;
  } cases[] = {{{1920, 1080}, eScaling::eFlexible, false, true, 1080},
               {{1080, 1920}, eScaling::eFlexible, false, true, 2731},
               {{480, 240}, eScaling::eFlexible, false, true, 320},
               {{400, 300}, eScaling::eConstrained, true, true, 960},
               {{600, 300}, eScaling::eConstrained, true, true, 720},
               {{400, 300}, eScaling::eConstrained, false, false, 720},
               {{600, 300}, eScaling::eConstrainedOnMobiles, false, false, 640},
               {{600, 300}, eScaling::eConstrained, true, false, 640},
               {{400, 300}, eScaling::eConstrained, false, true, 720}};
  UIRoot& root = *stage.root;
  root.minimumHeight = 320;
  root.shrinkPortraitUI = true;
  for (const auto& c : cases) {
    setResolution(c.screen.x, c.screen.y, false);
    root.scalingStyle = c.style, root.fitWidth = c.fitWidth, root.fitHeight = c.fitHeight;
    EXPECT_EQ(root.activeHeight(), c.height) << c.screen.x << " x " << c.screen.y;
  }
  // Belongs to the last case of the loop, whose settings are still in force: 720 units on 300
  // pixels.
  EXPECT_FLOAT_EQ(root.pixelSizeAdjustment(), 2.4f);
}

TEST_F(Layout, ObjectsStickToAreas) {
  stage.root->scalingStyle = eScaling::eConstrained;
  stage.root->manualHeight = 600;
  // The offset counts in pixels for an anchor without a container and in units for one with a
  // container, as the expected places show.
  const auto stick = [&](SceneObject* container, eSide side) -> UIAnchor& {
    auto& anchor = PlumeTools::AddChild_Plume<UIAnchor>(stage.panel->owner());
    anchor.container = container, anchor.side = side, anchor.pixelOffset = {-10, -10};
    return anchor;
  };
  UIAnchor &toScreen = stick(nullptr, eSide::eTopRight), &toPanel = stick(stage.panel->owner(), eSide::eTopRight);
  UIAnchor& toWidget = stick(box({30, 0}).owner(), eSide::eBottom);
  toWidget.relativeOffset = {0.25f, 0};
  runFrame();
  // 600 units on 300 pixels make two for each pixel, so the corner at 400, 300 is drawn in by 20.
  EXPECT_EQ(placeOf(toScreen), Vec2(380, 280));
  EXPECT_EQ(placeOf(toPanel), Vec2(390, 290));
  // The box's bottom is at 30, -50. A quarter of its width adds 25, and the offset takes 10 off
  // both.
  EXPECT_EQ(placeOf(toWidget), Vec2(45, -60));
  // It switches itself off once it is placed, but must still follow a new resolution: at half a
  // unit for each pixel the offset takes 5 off 640 and 360.
  EXPECT_FALSE(toScreen.enabled());

  stage.root->manualHeight = 720;
  setResolution(2560, 1440, false);
  runFrame();
  EXPECT_EQ(placeOf(toScreen), Vec2(635, 355));
}

TEST_F(Layout, WhatIsTiedToAFigureLiesWhereTheWorldShowsIt) {
  constexpr int layer = 3;
  SceneObject& figure = stage.keep(SceneObject::make("figure"));
  figure.setLayer(layer);
  figure.transform().setPosition({3, 1, 0});
  Camera& eye = stage.keep(SceneObject::make("eye")).add<Camera>();
  eye.transform().setPosition({0, 0, -10});
  // The calls below aren't given a camera. This one shows the figure's layer and no other.
  eye.cullingMask = 1 << layer;
  eye.orthographic = true;
  eye.orthographicSize = 5;  // 30 pixels for a unit
  UIWidget &mark = box(), &frame = box();
  runFrame();
  // The figure is 3 right and 1 up from the middle of the view, which makes 90 and 30 pixels.
  PlumeMath::OverlayPosition(mark.transform(), figure.transform());
  EXPECT_EQ(placeOf(mark), Vec2(90, 30));
  frame.SetAnchorGoAbs(&figure, -10, -5, 10, 5);
  EXPECT_EQ(edges(frame), "80 25 100 35");
}

TEST_F(Layout, APanelWithoutARegionEndsWhereTheScreenDoes) {
  stage.root->scalingStyle = eScaling::eConstrained;
  stage.root->manualHeight = 300;
  // The same 400 x 300 units on twice the pixels, so a mix-up of pixels and units shows in the
  // second pass.
  for (const int pixels : {1, 2}) {
    setResolution(400 * pixels, 300 * pixels, false);
    UIPanel& window = stage.subPanel({100, 0});
    // Relative to a window that is 100 right of the middle: this one lies at -180, on the screen,
    // and the other at 220, beyond the edge at 200.
    UISprite& near = stage.sprite("white", {-280, 0}, {10, 10}, &window);
    UISprite& far = stage.sprite("white", {120, 0}, {10, 10}, &window);
    near.hideIfOffScreen = far.hideIfOffScreen = true;
    auto& anchor = PlumeTools::AddChild_Plume<UIAnchor>(window.owner());
    anchor.container = window.owner(), anchor.side = eSide::eRight;
    runFrame();
    EXPECT_TRUE(near.isVisible());
    EXPECT_FALSE(far.isVisible());
    EXPECT_EQ(placeOf(anchor), Vec2(100, 0));
    // Brings the sprite back inside: its right edge goes to 200, so its centre is at 195 on the
    // screen and 95 in the window.
    EXPECT_TRUE(window.ConstrainTargetToBoundsTransform(far.transform(), true));
    EXPECT_EQ(placeOf(far), Vec2(95, 0));
  }
}

TEST_F(Layout, StretchingFollowsTheScreen) {
  using Style = eUIStretchStyle;
  // The keeping styles use the ratio of 1024 to 512. On 400 x 300, filling needs 600 x 300, and
  // fitting inside leaves 400 x 200.
  const struct {
    Style style;
    const char *before, *after;
  } cases[] = {{Style::eHorizontal, "-200 -50 200 50", "-400 -50 400 50"},
               {Style::eBasedOnHeight, "-150 -150 150 150", "-150 -150 150 150"},
               {Style::eFillKeepingRatio, "-300 -150 300 150", "-400 -200 400 200"},
               {Style::eFitInternalKeepingRatio, "-200 -100 200 100", "-300 -150 300 150"}};
  for (const auto& c : cases) {
    setResolution(400, 300, false);
    UIWidget& widget = box();
    auto& stretch = widget.object().add<UIStretch>();
    stretch.style = c.style, stretch.initialSize = {1024, 512};
    runFrame();
    EXPECT_EQ(edges(widget), c.before);
    // The screen changes while the widget is hidden, so it must catch up when it comes back.
    widget.object().setActive(false);
    setResolution(800, 300, false);
    runFrame();
    widget.object().setActive(true);
    runFrame();
    EXPECT_EQ(edges(widget), c.after);
  }
}

TEST_F(Layout, WhatGrowsWhileItIsHiddenIsTappedWhereItIsSeen) {
  UIWidget& button = box();
  button.autoResizeBoxCollider = true;
  auto& area = button.object().add<BoxCollider2DQuick>();
  button.object().setActive(false);
  // No frame runs after this, so the collider has to take the new width at once, though the button
  // is inactive.
  button.setWidth(260);
  EXPECT_EQ(area.size.x, 260);
}

TEST_F(Layout, AViewportLiesBetweenItsMarkers) {
  auto& viewport = stage.keep(SceneObject::make("map")).add<UIViewport>();
  const Camera& camera = viewport.object().add<Camera>();
  viewport.sourceCamera = stage.camera;
  // The markers are 300 of 400 apart across, starting 100 from the left edge, which gives 0.75 and
  // 0.25. Down they span 150 of 300, which gives a size of 0.5.
  viewport.topLeft = &box({-100, 75}).transform();
  viewport.bottomRight = &box({200, -75}).transform();
  runFrame();
  EXPECT_NEAR(camera.viewport().x, 0.25f, 1e-4f);
  EXPECT_NEAR(camera.viewport().width, 0.75f, 1e-4f);
  EXPECT_NEAR(camera.orthographicSize, 0.5f, 1e-4f);
  // Without one of its markers the viewport has no area, so the camera is switched off.
  viewport.topLeft->object().setActive(false);
  runFrame();
  EXPECT_FALSE(camera.enabled());
}

TEST_F(Layout, BoundsStopAtClippingPanels) {
  UIWidget& group = box({}, {20, 20});
  // Far larger than its panel, so it counts only as far as the region reaches: 80 to 120 across
  // and -30 to 30 up.
  box({}, {900, 900}, &stage.subPanel({100, 0}, {40, 60}, &group));
  box({0, 200}, {10, 10}, &group).needCalculateBound = false;
  UIWidget& hidden = box({-100, 0}, {10, 10}, &group);
  hidden.object().setActive(false);
  // Left, bottom, right and top, rounded.
  const auto extent = [](const Bounds& b) { return glm::round(Vec4(Vec2(b.min()), Vec2(b.max()))); };
  const Transform* t = &group.transform();
  EXPECT_EQ(extent(PlumeMath::CalculateRelativeWidgetBoundsTransform(t)), Vec4(-10, -30, 120, 30));
  // The flag makes inactive widgets count, which stretches the left side to the hidden one at
  // -105.
  EXPECT_EQ(extent(PlumeMath::CalculateRelativeWidgetBoundConsider(t, true)), Vec4(-105, -30, 120, 30));
  EXPECT_EQ(extent(PlumeMath::CalculateRelativeWidgetBounds(t, t, false, false)), Vec4(-10, -10, 10, 10));
  // Leaves out the group's own widget, so the left side starts at the panel's region.
  EXPECT_EQ(extent(MyPlumeMath::CalculateRelativeWidgetBounds(t, t, true)), Vec4(80, -30, 120, 30));
  // This name makes the widget count in the next call although it is inactive, so it mustn't be
  // changed.
  hidden.setName("_leftBomSign");
  EXPECT_EQ(extent(MyPlumeMath::CalculateRelativeWidgetBounds(t, t, true)), Vec4(-105, -30, 120, 30));
  EXPECT_EQ(extent(MyPlumeMath::CalculateRelativeWidgetBoundsWithTimes(t, t, false, true, 0)), Vec4(-10, -10, 10, 10));
}

TEST_F(Layout, ATooltipStaysOnTheScreen) {
  UIWidget& tip = box({}, {100, 60});
  tip.setRawPivot(ePivot::eTopLeft);
  // With and without a camera the result must be the same.
  for (const Camera* camera : {stage.camera.get(), static_cast<Camera*>(nullptr)}) {
    // The place is in pixels from the lower left: 390, 10 is 190, -140 from the middle. The tip
    // would reach 290 and -200 from there, so it is pushed back to the right and bottom edges.
    PlumeTools::FitOnScreenPos(camera, tip.transform(), {390, 10, 0});
    EXPECT_EQ(edges(tip), "100 -150 200 -90");
  }
  stage.root->scalingStyle = eScaling::eConstrained;
  stage.root->manualHeight = 300;
  for (const int pixels : {1, 2}) {
    setResolution(400 * pixels, 300 * pixels, false);
    runFrame();
    // Beyond the left and top edges, so both have to be corrected: -230 becomes -200, and 170
    // becomes 150.
    tip.transform().setLocalPosition({-230, 170, 0});
    PlumeTools::FitOnScreen(*stage.camera, tip.transform());
    EXPECT_EQ(edges(tip), "-200 90 -100 150");
  }
}

}  // namespace
}  // namespace client
