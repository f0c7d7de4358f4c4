/*
 * Feeds raw touches, mouse moves, keys and text into the input queue and checks what the program
 * sees frame by frame. Events wait until input::beginFrame() takes them, and those that would hide
 * each other, such as a press and its release, are spread over several frames. The fixture drives
 * the clock by hand, 0.1 seconds a frame, so that tap counting doesn't depend on the machine's
 * speed. An open screen keyboard takes the keys before the game does. Queue, clock, settings and
 * keyboard are global, so each test has to leave them empty.
 */
#include "platform/app/input.h"

#include <gtest/gtest.h>

#include "platform/app/keyboard.h"
#include "platform/app/settings.h"
#include "platform/app/time.h"
#include "platform/base/text.h"

using namespace platform;

namespace {

struct InputTest : testing::Test {
  InputTest() { setManualStep(0.1); }
  // The order matters: the keyboard is closed first so that it takes no more keys, the loss of
  // focus cancels touches that are still down, and four frames play out what is queued. The clock
  // goes back to real time last, since those frames need the manual one.
  ~InputTest() override {
    if (ScreenKeyboard::current()) ScreenKeyboard::current()->close();
    setSetting("input", "");
    input::feedFocusLost();
    for (int i = 0; i < 4; ++i) frame();
    setManualStep(0);
  }
  void frame() {
    beginFrameTime();
    input::beginFrame();
  }
  // "0:Began@10,20x1": finger, phase, place and taps of every touch.
  std::string touches() {
    // The phase's number is the index, so the names must stand in the order of TouchPhase.
    static constexpr const char* phases[] = {"Began", "Moved", "Stationary", "Ended", "Cancelled"};
    std::string out;
    for (int i = 0; i < input::touchCount(); ++i) {
      const Touch& t = input::touch(i);
      out += (out.empty() ? "" : " ") + std::to_string(t.finger) + ":" + phases[int(t.phase)] + "@" +
             std::to_string(int(t.position.x)) + "," + std::to_string(int(t.position.y)) + "x" + std::to_string(t.taps);
    }
    return out;
  }
  std::string nextTouches() {
    frame();
    return touches();
  }
  // Place, press and release come without a frame between them; it is left to the queue to keep
  // them apart.
  void click(Vec2 at) {
    input::feedMouse(at);
    input::feedKey(Key::Mouse0, true);
    input::feedKey(Key::Mouse0, false);
  }
  void tap(Key key) {
    input::feedKey(key, true);
    input::feedKey(key, false);
  }
};

}  // namespace

TEST_F(InputTest, ATapWithinOneFrameIsSpreadOverTwo) {
  input::feedTouch(700, TouchPhase::Began, {10, 20});
  // This move never shows by itself: the first frame still reports the starting place and the
  // second the place of the end.
  input::feedTouch(700, TouchPhase::Moved, {13, 20});
  input::feedTouch(700, TouchPhase::Ended, {13, 25});
  EXPECT_EQ(nextTouches(), "0:Began@10,20x1");
  EXPECT_TRUE(input::pressed(Key::Mouse0)) << "the first finger is the left button as well";
  EXPECT_EQ(nextTouches(), "0:Ended@13,25x1");
  EXPECT_TRUE(input::released(Key::Mouse0));
  EXPECT_EQ(input::mousePosition(), Vec2(13, 25));
  EXPECT_EQ(nextTouches(), "");
}

// The move and the end arrive together. If they were merged, a program that follows moves would
// miss the 180 pixels; so the end waits a frame.
TEST_F(InputTest, TheLastStepOfASwipeIsSeenBeforeItsEnd) {
  input::feedTouch(700, TouchPhase::Began, {10, 20});
  EXPECT_EQ(nextTouches(), "0:Began@10,20x1");
  input::feedTouch(700, TouchPhase::Moved, {10, 200});
  input::feedTouch(700, TouchPhase::Ended, {10, 200});
  EXPECT_EQ(nextTouches(), "0:Moved@10,200x1");
  EXPECT_EQ(nextTouches(), "0:Ended@10,200x1");
}

// The system's ids 5, 9 and 6 become small numbers. Once 5 has ended, its 0 is free and goes to 6,
// while 9 keeps its 1.
TEST_F(InputTest, FingersTakeTheLowestFreeNumberAndKeepIt) {
  input::feedTouch(5, TouchPhase::Began, {1, 1});
  input::feedTouch(9, TouchPhase::Began, {200, 1});
  EXPECT_EQ(nextTouches(), "0:Began@1,1x1 1:Began@200,1x1");
  input::feedTouch(5, TouchPhase::Ended, {1, 1});
  EXPECT_EQ(nextTouches(), "0:Ended@1,1x1 1:Stationary@200,1x1");
  input::feedTouch(6, TouchPhase::Began, {400, 1});
  input::feedTouch(9, TouchPhase::Moved, {210, 1});
  // Touches are listed by their arrival and not by number, so 1 comes before 0.
  EXPECT_EQ(nextTouches(), "1:Moved@210,1x1 0:Began@400,1x1");
  EXPECT_FALSE(input::held(Key::Mouse0)) << "the left button belongs to the finger that came alone";
  // Losing the focus cancels each touch at its last known place.
  input::feedFocusLost();
  EXPECT_EQ(nextTouches(), "1:Cancelled@210,1x1 0:Cancelled@400,1x1");
}

TEST_F(InputTest, QuickTapsAtOnePlaceAreCounted) {
  click({50, 50});
  // Five pixels beside the first click still count as the same place.
  click({55, 50});
  EXPECT_EQ(nextTouches(), "0:Began@50,50x1");
  EXPECT_EQ(nextTouches(), "0:Ended@50,50x1");
  EXPECT_EQ(nextTouches(), "0:Began@55,50x2") << "the second click waits for the first";
  frame();
  // 95 pixels away from the last click, so the count starts again at one.
  click({150, 50});
  EXPECT_EQ(nextTouches(), "0:Began@150,50x1") << "elsewhere";
  // Half a second passes, which is too long for a double tap even at the same place.
  for (int i = 0; i < 5; ++i) frame();
  click({150, 50});
  EXPECT_EQ(nextTouches(), "0:Began@150,50x1") << "later";
}

TEST_F(InputTest, TheMouseIsAFingerAndAMouse) {
  // With this setting the mouse answers as a mouse, and its clicks still show up as touches too.
  setSetting("input", "mouse");
  click({50, 50});
  input::feedWheel(-2);
  EXPECT_EQ(nextTouches(), "0:Began@50,50x1") << "the world and the start-up's dialogs listen to fingers alone";
  EXPECT_TRUE(input::pressed(Key::Mouse0) && input::held(Key::Mouse0));
  // One notch of the wheel is a tenth on the axis. It lasts for a single frame and is 0 in the
  // next.
  EXPECT_FLOAT_EQ(input::axis("Mouse ScrollWheel"), -0.2f);
  frame();
  EXPECT_TRUE(input::released(Key::Mouse0) && !input::held(Key::Mouse0));
  EXPECT_EQ(input::axis("Mouse ScrollWheel"), 0);

  // The last move of the drag and the release share a frame, which delays the release. The mouse
  // then moves with no button down, and its place must not stay where the drag ended.
  input::feedKey(Key::Mouse0, true);
  frame();
  input::feedMouse({150, 50});
  input::feedKey(Key::Mouse0, false);
  frame();
  input::feedMouse({250, 50});
  for (int i = 0; i < 3; ++i) frame();
  EXPECT_EQ(input::mousePosition(), Vec2(250, 50)) << "it goes on after a quick drag";
}

TEST_F(InputTest, KeysAndTextOfAFrame) {
  input::feedKey(Key::Right, true);
  tap(Key::Backspace);
  input::feedText("a中");
  frame();
  EXPECT_TRUE(input::held(Key::Right) && input::pressed(Key::Right) && input::pressed(Key::Backspace));
  EXPECT_EQ(input::axis("Horizontal"), 1);
  // Backspace is part of the typed text as \b, in the order in which it was fed.
  EXPECT_EQ(input::typedText(), u"\ba中");
  frame();
  // A tapped key is released a frame after its press, while one that stays down is held but no
  // longer pressed.
  EXPECT_TRUE(input::released(Key::Backspace) && !input::pressed(Key::Right) && input::held(Key::Right));
  EXPECT_EQ(input::typedText(), u"");
  EXPECT_EQ(keyName(Key(271)), "KeypadEnter");
}

TEST_F(InputTest, TheScreenKeyboardEditsItsLineAndTakesTheKeys) {
  const auto keyboard = ScreenKeyboard::open(u"a𠀀", {});
  // The keyboard opens with the next frame, yet keys fed before that already go to it.
  EXPECT_FALSE(keyboard->active());
  // Backspace takes both halves of the surrogate pair and leaves "a". The text makes it "abcd",
  // Left goes before the d and Delete removes that.
  tap(Key::Backspace);
  input::feedText("bcd");
  tap(Key::Left);
  tap(Key::Delete);
  frame();
  EXPECT_TRUE(keyboard->active());
  EXPECT_EQ(keyboard->text(), u"abc") << "a pair is one character";
  EXPECT_EQ(input::typedText(), u"");
  // The first Escape is used up by the keyboard, its release included. The second finds no
  // keyboard and reaches the game.
  tap(Key::Escape);
  frame();
  EXPECT_TRUE(keyboard->cancelled() && !keyboard->active());
  EXPECT_FALSE(input::pressed(Key::Escape) || input::released(Key::Escape))
      << "leaving the keyboard is not leaving the game";
  tap(Key::Escape);
  frame();
  EXPECT_TRUE(input::pressed(Key::Escape));
}

// With a hidden line the owner does the editing, so it needs keys and text as one ordered list.
// Shift is a mark on the stroke and not a stroke of its own, and Return ends the line without
// being handed on.
TEST_F(InputTest, AHiddenLineHandsOnWhatIsTypedInOrder) {
  const auto keyboard = ScreenKeyboard::open(u"", {.hidden = true});
  input::feedText("x");
  input::feedKey(Key::LeftShift, true);
  tap(Key::Left);
  input::feedKey(Key::LeftShift, false);
  input::feedText("y");
  tap(Key::Return);
  frame();
  std::string seen;
  for (const Stroke& stroke : keyboard->takeStrokes())
    seen += toUtf8(stroke.text) + std::string(keyName(stroke.key)) + (stroke.shift ? "+ " : " ");
  EXPECT_EQ(seen, "xNone Left+ yNone ");
  EXPECT_TRUE(keyboard->done());
  EXPECT_FALSE(input::pressed(Key::Return));
}

TEST_F(InputTest, TheUsualKeysEditAText) {
  // A row is a text with marks, one stroke and the expected text with marks. The rows share the
  // clipboard: the one with V and control pastes the "bc" that the X before it has cut, so their
  // order matters.
  struct {
    const char* before;  // `<` stands where the selection starts, `|` at the caret
    Stroke stroke;
    const char* after;
  } const cases[] = {
      {"ab|c", {.key = Key::Left}, "a|bc"},
      {"a<b|c", {.key = Key::Left}, "a|bc"},
      {"a|b<c", {.key = Key::Right}, "ab|c"},
      {"one two| three", {.key = Key::Left, .control = true}, "one |two three"},
      {"one| two three", {.key = Key::Right, .shift = true, .control = true}, "one< two| three"},
      {"ab\ncd|", {.key = Key::Home, .shift = true}, "ab\n|cd<"},
      {"|", {.key = Key::Home}, "|"},
      {"a|b\ncd", {.key = Key::End}, "ab|\ncd"},
      {"a|b\ncd", {.key = Key::End, .control = true}, "ab\ncd|"},
      {"a|b", {.key = Key::Delete}, "a|"},
      {"one tw|o", {.key = Key::Backspace, .control = true}, "one |o"},
      {"a|b", {.key = Key::A, .control = true}, "<ab|"},
      {"a<bc|d", {.key = Key::X, .control = true}, "a|d"},
      {"<ab|", {.key = Key::V, .control = true}, "bc|"},
      {"a|b", {.key = Key::V}, "a|b"},
  };
  for (const auto& c : cases) {
    std::u16string text = toUtf16(c.before);
    // The places are found while the marks are still in the text. Removing them shifts the later
    // one by one: "a<b|c" has start 1 and caret 3, which becomes 2.
    size_t caret = text.find('|'), start = text.find('<');
    if (start == text.npos) start = caret;
    std::erase_if(text, [](char16_t u) { return u == '|' || u == '<'; });
    if (start < caret) --caret;
    if (start > caret) --start;
    // Without a result the text and both places stay as they are.
    if (const auto edit = editText(c.stroke, {.text = text, .start = start, .caret = caret})) {
      start = edit->start;
      caret = edit->caret;
      if (edit->replacement) {
        // The edit tells the range as well as what goes into it. For "one tw|o" and control
        // Backspace that is 4 to 6 and nothing, which leaves "one o" with the caret at 4.
        text.replace(std::min(start, caret), std::max(start, caret) - std::min(start, caret), *edit->replacement);
        start = caret = std::min(start, caret) + edit->replacement->size();
      }
    }
    text.insert(caret, u"|");
    // The caret's mark is already in the text, so a start behind it moves on by one.
    if (start != caret) text.insert(start + (start > caret), u"<");
    EXPECT_EQ(toUtf8(text), c.after) << c.before;
  }
}
