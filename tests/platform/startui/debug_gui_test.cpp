/*
 * Draws a debug interface frame by frame, feeds it touches and typed text, and checks pixels and
 * results. The controls exist only while their calls run, so the drawing code is called anew in
 * each frame, and a click, a switch or a changed text comes back as the result of a call. The
 * interface counts y from the top, whereas touches and pixels count from the bottom, hence the
 * many 400 - y.
 */
#include "platform/startui/debug_gui.h"

#include "platform/app/input.h"
#include "platform/app/loop.h"
#include "tests/picture_test.h"

using namespace platform;

namespace {

class DebugGuiTest : public PictureTest {
 protected:
  void SetUp() override {
    PictureTest::SetUp();
    setResolution(700, 400, false);
  }
  // Draws the interface in each frame of a tap, as a component's onGui() would.
  template <class Gui>
  void tap(Vec2 at, const Gui& drawGui) {
    // A touch counts after beginFrame() has taken it up, and the controls can answer it while
    // drawGui() runs, so the order within a frame matters.
    for (TouchPhase phase : {TouchPhase::Began, TouchPhase::Moved, TouchPhase::Ended, TouchPhase::Ended}) {
      input::feedTouch(1, phase, at);
      input::beginFrame();
      frameSlots().news();
      drawGui();
      drawFrame();
    }
  }
};

// 600 labels of 30 letters with 4 corners each give 72000 corners, more than a 16-bit index can
// reach. The box comes after them, so its pixel shows that the drawing went on.
TEST_F(DebugGuiTest, AFrameMayHaveMoreThan65536Corners) {
  for (int i = 0; i < 600; ++i) gui::label({0, 0, 400, 30}, std::string(30, 'x'));
  gui::box({0, 100, 60, 40});
  EXPECT_GT(pixel(drawFrame(), 30, 280).r, 15);
}

TEST_F(DebugGuiTest, OneTextMayHaveMoreThan65536Corners) {
  const std::string endless(70'000, 'x');
  gui::box({0, 100, 60, 40});
  gui::label({0, 150, 400, 30}, endless + "\n\n" + endless, {.size = 1});
  EXPECT_GT(pixel(drawFrame(), 30, 280).r, 15);
}

TEST_F(DebugGuiTest, PlacesCountFromTheTop) {
  int clicks = 0;
  const auto show = [&] {
    gui::setTint({1, 0, 0, 1});
    gui::box({0, 0, 60, 40});
    gui::setTint(Color::white());
    gui::label({100, 10, 200, 30}, "分辨率：1280", {.size = 20, .color = {0, 1, 0, 1}});
    if (gui::button({300, 200, 100, 30}, "Next")) ++clicks;
  };
  show();
  drawFrame();
  show();
  const Picture picture = drawFrame();
  expectPixels(picture, {{"nothing below", 30, 300, {0, 0, 0}}});
  EXPECT_GT(pixel(picture, 30, 380).r, 15);
  EXPECT_EQ(pixel(picture, 30, 380).g, 0) << "tinted";
  int green = 0;
  for (int y = 360; y < 395; ++y)
    for (int x = 100; x < 200; ++x) green += pixel(picture, x, y).g > 100;
  EXPECT_GT(green, 150) << "Chinese is written from the second frame on";
  tap({350, 400 - 215}, show);
  EXPECT_EQ(clicks, 1);
  tap({350, 215}, show);
  EXPECT_EQ(clicks, 1);

  for (const auto& [y, isOnButton] : {std::pair(185.f, true), {50.f, false}}) {
    input::feedTouch(1, TouchPhase::Began, {350, y});
    input::beginFrame();
    show();
    drawFrame();
    EXPECT_EQ(input::guiInUse(), isOnButton);
    frameSlots().news();
    EXPECT_EQ(gui::isTouched(), isOnButton);
    // Ends the touch begun above, so that the next round starts afresh.
    tap({350, y}, show);
  }
}

TEST_F(DebugGuiTest, RowsAndColumns) {
  int view = 1;
  bool on = false;
  std::string clicked;
  const std::string views[] = {"None", "Pre", "Display", "Log", "X"};
  const auto show = [&] {
    gui::beginRow();
    gui::space(30);
    view = gui::toolbar(view, views, 30, 200);
    gui::endRow();
    gui::beginRow();
    gui::beginColumn();
    on = gui::toggle(on, "Error");
    gui::space(10);
    if (gui::button("Clear")) clicked += "Clear ";
    gui::endColumn();
    gui::beginScroll({300, 200});
    for (int i = 0; i < 40; ++i)
      if (gui::button("message " + std::to_string(i), {.color = {1, 1, 0, 1}})) clicked += std::to_string(i) + " ";
    gui::endScroll();
    gui::beginScroll({200, 200});
    gui::box("a long text that breaks its lines because the box is narrow", {}, {150});
    gui::endScroll();
    gui::endRow();
    gui::beginRow();  // left open, as by a callback that failed
  };
  show();
  expectPixels(drawFrame(), {});
  // The bar begins at x = 30 and spreads five names over 200, 40 for each; x = 140 gives (140 -
  // 30) / 40 = 2.75, which is index 2.
  tap({140, 400 - 15}, show);
  EXPECT_EQ(view, 2);
  tap({20, 400 - 50}, show);
  EXPECT_TRUE(on);
  tap({20, 400 - 92}, show);
  tap({85, 400 - 82}, show);
  EXPECT_EQ(clicked, "Clear 1 ");
  expectPixels(drawFrame(), {{"gone when nobody calls it", 140, 385, {0, 0, 0}}});
  EXPECT_FALSE(input::guiInUse());
}

}  // namespace

// Typing goes nowhere until a tap gives the field the focus. Edits are then held back: "\b分"
// leaves "12" as it is, and the newline turns it into "1分5". A tap elsewhere also hands over the
// edit, so changes ends at 2.
TEST_F(DebugGuiTest, ATextFieldChangesItsTextAtTheEnd) {
  std::string text = "12";
  int changes = 0;
  const auto show = [&] { changes += gui::textField(text, 100); };
  const auto type = [&](const char* typed) {
    input::feedText(typed);
    input::beginFrame();
    show();
    drawFrame();
  };
  type("x");
  tap({50, 390}, show);
  type("\b分");
  EXPECT_EQ(text, "12");
  EXPECT_TRUE(input::guiInUse());
  type("5\n");
  EXPECT_EQ(text, "1分5");
  tap({50, 390}, show);
  type("0");
  tap({300, 100}, show);
  type("x");
  EXPECT_EQ(text, "1分50");
  EXPECT_EQ(changes, 2);
  EXPECT_FALSE(input::guiInUse());
}
