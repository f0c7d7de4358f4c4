/*
 * Builds small trees of rectangles on a 200 by 100 screen and checks where they lie, in what order
 * they are drawn and which of them a touch reaches. Helpers make a root with a Sheet, hang nodes
 * under it and add buttons whose clicks are written, in order, into one string. Input is fed first
 * and handled when the next frame runs. The roots are remembered and destroyed after the test, and
 * their children go with them. y counts from the lower edge.
 */
#include "platform/startui/widgets.h"

#include "platform/app/input.h"
#include "platform/object/phases.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/startui/rect.h"
#include "tests/picture_test.h"

using namespace platform;
using namespace platform::startui;

namespace {

class StartUiTest : public PictureTest {
 protected:
  void SetUp() override {
    PictureTest::SetUp();
    setResolution(200, 100, false);
  }
  void TearDown() override {
    for (const Ref<SceneObject>& root : roots) destroyNow(root);
    freeDeadMemory();
    PictureTest::TearDown();
  }

  Rectangle& node(const char* name, Rectangle* parent, Vec2 position, Vec2 size) {
    SceneObject* object = SceneObject::make(name);
    if (parent)
      object->transform().setParent(&parent->transform(), Transform::Keep::Local);
    else
      roots.push_back(object);
    auto& rectangle = object->add<Rectangle>();
    rectangle.size = size;
    rectangle.setAnchoredPosition(position);
    return rectangle;
  }
  // A root as large as the screen.
  Rectangle& sheet(const char* name) {
    Rectangle& root = node(name, nullptr, {0, 0}, {0, 0});
    // Anchors at two opposite corners with a size of zero: the size is added to the span of the
    // anchors, so the rectangle is exactly the screen.
    root.anchorMin = {0, 0};
    root.anchorMax = {1, 1};
    root.object().add<Sheet>();
    return root;
  }
  Button& button(const char* name, Rectangle& parent, Vec2 position, Vec2 size, Color color) {
    Rectangle& place = node(name, &parent, position, size);
    place.object().add<Image>().color = color;
    auto& b = place.object().add<Button>();
    // Copies the name, since the click comes after this call has returned, and writes into the
    // fixture's string, so the button must not be clicked once the fixture is gone.
    b.clicked.add([this, text = std::string(name)] { clicks += text + " "; });
    return b;
  }

  void frame() {
    input::beginFrame();
    frameSlots().news();
  }
  void touch(TouchPhase phase, Vec2 at) {
    input::feedTouch(1, phase, at);
    frame();
  }
  void tap(Vec2 at) {
    touch(TouchPhase::Began, at);
    touch(TouchPhase::Ended, at);
    frame();
  }

  std::vector<Ref<SceneObject>> roots;
  std::string clicks;
};

// The width is the anchor span plus the size, and the pivot is the point of the rectangle that the
// position places. The strip spans 200 and adds -20, giving 180; its middle sits at 100, so x =
// 100 - 90 = 10. The corner case gives 200 - 4 - 20 = 176 and 100 - 4 - 10 = 86.
TEST_F(StartUiTest, RectanglesFollowTheirAnchors) {
  Rectangle& root = sheet("root");
  Rectangle& r = node("r", &root, {0, 0}, {20, 10});
  struct Case {
    const char* what;
    Vec2 min, max, pivot, position, size;
    Rect box;
  };
  for (const Case& c : {Case{"centre", {.5, .5}, {.5, .5}, {.5, .5}, {0, 0}, {20, 10}, {90, 45, 20, 10}},
                        Case{"moved", {.5, .5}, {.5, .5}, {.5, .5}, {30, -5}, {20, 10}, {120, 40, 20, 10}},
                        Case{"from its left", {.5, .5}, {.5, .5}, {0, .5}, {0, 0}, {20, 10}, {100, 45, 20, 10}},
                        Case{"upper right corner", {1, 1}, {1, 1}, {1, 1}, {-4, -4}, {20, 10}, {176, 86, 20, 10}},
                        Case{"the whole", {0, 0}, {1, 1}, {.5, .5}, {0, 0}, {0, 0}, {0, 0, 200, 100}},
                        Case{"a strip with margins", {0, 0}, {1, 0}, {.5, 0}, {0, 6}, {-20, 10}, {10, 6, 180, 10}}}) {
    SCOPED_TRACE(c.what);
    r.anchorMin = c.min, r.anchorMax = c.max, r.pivot = c.pivot, r.size = c.size;
    r.setAnchoredPosition(c.position);
    EXPECT_EQ(r.box(), c.box);
    EXPECT_EQ(r.width(), c.box.width);
  }
  // The same strip on another screen.
  setResolution(100, 100, false);
  root.layOut();
  EXPECT_EQ(r.box(), (Rect{10, 6, 80, 10}));
  // Moving the transform moves the rectangle, and scales work.
  r.transform().setLocalPosition(r.transform().localPosition() + Vec3(0, 4, 0));
  root.layOut();
  EXPECT_EQ(r.anchoredPosition(), Vec2(0, 10));
  // Half the scale shrinks around the root's centre (50, 50): the strip at (10, 10) with 80 by 10
  // becomes (30, 30) with 40 by 5.
  root.transform().setLocalScale({0.5f, 0.5f, 1});
  EXPECT_EQ(r.box(), (Rect{30, 30, 40, 5}));
}

TEST_F(StartUiTest, DrawsInTheOrderOfTheTree) {
  Rectangle& older = sheet("older");
  Rectangle& newer = sheet("newer");
  const auto area = [&](Rectangle& parent, Vec2 at, Vec2 size, Color color) -> Image& {
    auto& image = node("area", &parent, at, size).object().add<Image>();
    image.color = color;
    return image;
  };
  area(newer, {0, 0}, {20, 20}, {0, 0, 1, 1});
  Image& back = area(older, {0, 0}, {180, 80}, {1, 0, 0, 1});
  area(back.rectangle(), {-60, 0}, {20, 20}, {0, 1, 0, 1});
  Image& bar = area(older, {60, 0}, {40, 20}, {1, 1, 1, 1});
  auto* stripes = create<Texture2D>(4, 1);
  stripes->setFilterMode(FilterMode::Point);
  stripes->setPixels32(std::vector<Color32>{{9, 9, 9, 255}, {0, 0, 255, 255}, {0, 255, 0, 255}, {9, 9, 9, 255}});
  stripes->apply();
  bar.sprite = Sprite::make(stripes, {1, 0, 2, 1});
  // The bar covers x from 140 to 180, so three quarters end at 170. The fill cuts the sprite and
  // does not squeeze it: blue up to 160, green up to 170, and the red behind it at 175. The sprite
  // takes just the middle two of the four texels.
  bar.fillAmount = 0.75f;
  expectPixels(drawFrame(), {{"the newer sheet", 100, 50, {0, 0, 255}},
                             {"the older one", 100, 70, {255, 0, 0}},
                             {"a child on its parent", 40, 50, {0, 255, 0}},
                             {"the bar's first colour", 145, 50, {0, 0, 255}},
                             {"its second", 165, 50, {0, 255, 0}},
                             {"not filled", 175, 50, {255, 0, 0}}});
  bar.setNativeSize();
  EXPECT_EQ(bar.rectangle().extent(), Vec2(2, 1));
  // Switching off an object hides what is under it, whereas disabling an image hides that image
  // alone and its child is still drawn.
  newer.object().setActive(false);
  back.setEnabled(false);
  expectPixels(drawFrame(), {{"hidden", 100, 50, {0, 0, 0}}, {"its child is seen", 40, 50, {0, 255, 0}}});
  destroyNow(stripes);
}

TEST_F(StartUiTest, TouchesReachTheTopmostOnly) {
  Rectangle& older = sheet("older");
  button("below", older, {0, 0}, {60, 40}, Color::white());
  button("beside", older, {70, 0}, {40, 40}, Color::white());
  tap({100, 50});
  tap({10, 10});
  EXPECT_EQ(clicks, "below ");

  // A dialog inside the older sheet covers it, also what comes later in the tree.
  clicks.clear();
  // The dialog covers x from 50 to 150. "late" comes later in the tree and lies under the tap at
  // (100, 80), yet the dialog's own Sheet puts the dialog above it; "beside" starts at 150 and
  // stays reachable.
  Rectangle& dialog = node("dialog", &older, {0, 0}, {100, 80});
  dialog.object().add<Image>();
  dialog.object().add<Sheet>();
  Button& ok = button("ok", dialog, {0, 0}, {20, 20}, Color::white());
  button("late", older, {0, 30}, {60, 20}, Color::white());
  node("text", &ok.object().findOrAdd<Rectangle>(), {0, 0}, {20, 20}).object().add<Text>().text = "x";
  ok.clicked.add([&] { destroyNow(&dialog.object()); });
  tap({100, 80});
  EXPECT_EQ(clicks, "") << "the dialog's background stops it";
  tap({170, 50});
  // The first tap ends the dialog, and the second at the same place reaches the button that lay
  // under it.
  tap({100, 50});
  tap({100, 50});
  EXPECT_EQ(clicks, "beside ok below ") << "a dialog may end in its own click";
}

TEST_F(StartUiTest, ButtonsAnswerAReleaseOnThem) {
  Rectangle& root = sheet("root");
  Button& b = button("b", root, {0, 0}, {40, 40}, Color::white());
  b.pressed = {1, 0, 0, 1};
  b.disabled = {0, 0, 1, 1};
  touch(TouchPhase::Began, {100, 50});
  expectPixels(drawFrame(), {{"pressed", 100, 50, {255, 0, 0}}});
  touch(TouchPhase::Moved, {10, 50});
  touch(TouchPhase::Ended, {10, 50});
  EXPECT_EQ(clicks, "") << "released elsewhere";
  expectPixels(drawFrame(), {{"normal", 100, 50, {255, 255, 255}}});
  touch(TouchPhase::Began, {100, 50});
  touch(TouchPhase::Cancelled, {100, 50});
  EXPECT_EQ(clicks, "");
  // This callback runs after the one that writes the name, so "b " is there although the click
  // ends in an exception, which does not reach the test.
  b.clicked.add([] { throw Error("a fault in a click"); });
  tap({100, 50});
  EXPECT_EQ(clicks, "b ");
  b.setEnabled(false);
  tap({100, 50});
  EXPECT_EQ(clicks, "b ");
  expectPixels(drawFrame(), {{"disabled", 100, 50, {0, 0, 255}}});
}

TEST_F(StartUiTest, ScrollsByFingerAndByShare) {
  Rectangle& root = sheet("root");
  Rectangle& window = node("window", &root, {0, 0}, {100, 40});
  auto& scroll = window.object().add<ScrollRectangle>();
  Rectangle& content = node("content", &window, {0, 0}, {80, 120});
  scroll.content = &content;
  button("low", content, {0, -50}, {80, 20}, {1, 0, 0, 1});
  button("high", content, {0, 50}, {80, 20}, {0, 1, 0, 1});

  // Position 0 shows the lower end: the content, 120 high, lies from 30 to 150 in a window from 30
  // to 70. "low" then covers 30 to 50, and y = 80 is content outside the window.
  scroll.setNormalizedPosition({0, 0});
  expectPixels(drawFrame(), {{"the lower end", 100, 35, {255, 0, 0}}, {"clipped", 100, 80, {0, 0, 0}}});
  tap({100, 35});
  touch(TouchPhase::Began, {100, 35});
  // 120 - 40 = 80 units of the content were hidden, and the drag brings its upper end into the
  // window. "high" then covers 50 to 70, and y = 35 holds no button.
  for (float y = 35; y > -65; y -= 20) touch(TouchPhase::Moved, {100, y});
  touch(TouchPhase::Ended, {100, -65});
  EXPECT_EQ(clicks, "low ") << "dragging is no click";
  tap({100, 65});
  tap({100, 35});
  EXPECT_EQ(clicks, "low high ");
}

}  // namespace
