/*
 * Drives input fields as a player would, with touches, typed text, compositions and keys fed into
 * the input layer. The fixture's helpers feed an event and run the frames in which the fields act
 * on it, and submitted values collect in a list. The tests then read the value, the selection, the
 * label or the pixels drawn.
 */
#include "platform/app/keyboard.h"
#include "platform/app/prefs.h"
#include "platform/app/settings.h"
#include "tests/ui/text/text_stage.h"
#include "ui/events/UIKeyBinding.h"

using namespace client;

namespace {

class Fields : public TextStage {
 protected:
  // Hides the base version to record each submit. The field is reached through UIInput::current,
  // which is set while its callbacks run.
  UIInput& addField(Vec2 corner, bool hideInput, int width = 300) {
    UIInput& field = TextStage::addField(corner, hideInput, width);
    EventDelegate::AddCallShot(field.onSubmit, [this](int32_t) { submitted.push_back(UIInput::current->Value()); });
    return field;
  }
  static void tap(Vec2 at) {
    // A field added just before gets its first frames here, so the touch finds it ready.
    frames(2);
    touch(TouchPhase::Began, at);
    touch(TouchPhase::Ended, at);
    frames(2);
  }
  static void type(const char* text) {
    input::feedText(text);
    frames();
  }
  // Down and up arrive in the same frame, so even the shortest stroke has to count.
  static void press(Key key) {
    input::feedKey(key, true);
    input::feedKey(key, false);
    frames(2);
  }

  std::vector<std::string> submitted;
};

}  // namespace

TEST_F(Fields, TakeTypedChineseAtTheirCaret) {
  UIInput& field = addField({20, 20}, true);
  field.caretColor = {1, 0, 0, 1};
  field.selectionColor = {0, 1, 0, 1};
  UILabel& label = *field.label;
  frames();
  EXPECT_EQ(label.text(), "Your name");
  tap({100, 35});
  EXPECT_EQ(label.text(), "");
  EXPECT_EQ(label.color(), Color::white());

  type("Lin");
  input::feedComposition("ni");
  frames();
  // The composition shows in the label, but the committed text replaces it: "ni" is gone from the
  // value below.
  EXPECT_EQ(label.text(), "Linni");
  type("你好");
  press(Key::Backspace);
  EXPECT_EQ(field.Value(), "Lin你");
  // The caret is 2 wide and 28 high, and nothing else in the label is red.
  EXPECT_EQ(countIn(look(), label, {255, 0, 0}), 2 * 28);
  // Long enough for the blinking caret to be in its dark half.
  frames(26);
  EXPECT_EQ(countIn(look(), label, {255, 0, 0}), 0);

  tap({36, 35});
  EXPECT_EQ(field.cursorPosition(), 1);
  type("-");
  EXPECT_EQ(field.Value(), "L-in你");

  touch(TouchPhase::Began, {21, 35});
  touch(TouchPhase::Moved, {68, 35});
  touch(TouchPhase::Ended, {68, 35});
  // The drag covers "L-in" and leaves 你, so the character typed next replaces four and gives 林你.
  EXPECT_EQ(std::pair(field.selectionStart(), field.selectionEnd()), std::pair(0, 4));
  EXPECT_GT(countIn(look(), label, {0, 255, 0}), 800);

  // What is typed in the frame of the Return counts.
  input::feedText("林");
  press(Key::Return);
  EXPECT_EQ(submitted, std::vector<std::string>{"林你"});
  EXPECT_FALSE(field.isSelected());
  EXPECT_EQ(countIn(look(), label, {255, 0, 0}), 0);
}

TEST_F(Fields, KnowTheUsualKeys) {
  UIInput& field = addField({20, 20}, true);
  const auto with = [](Key held, Key key) {
    // The modifier stays down through the frames of the press and is let go afterwards.
    input::feedKey(held, true);
    press(key);
    input::feedKey(held, false);
    frames();
  };
  tap({100, 35});
  type("one two");
  press(Key::Home);
  press(Key::Delete);
  EXPECT_EQ(field.Value(), "ne two");
  with(Key::LeftShift, Key::End);
  EXPECT_EQ(std::pair(field.selectionStart(), field.selectionEnd()), std::pair(0, 6));
  with(Key::LeftControl, Key::X);
  with(Key::LeftControl, Key::V);
  with(Key::LeftControl, Key::V);
  // Cutting empties the field, and each paste leaves the caret behind its text, so "ne two" stands
  // there twice.
  EXPECT_EQ(field.Value(), "ne twone two");

  tap({40, 35});
  tap({40, 35});
  EXPECT_EQ(std::pair(field.selectionStart(), field.selectionEnd()), std::pair(0, 2)) << "two taps select a word";

  input::setClipboard("before");
  field.inputType = eInputType::ePassword;
  with(Key::LeftControl, Key::A);
  with(Key::LeftControl, Key::C);
  EXPECT_EQ(input::clipboard(), "before") << "a password isn't copied";
  // The selection covers all 12 characters, so the copy was refused and not merely empty.
  EXPECT_EQ(field.selectionEnd(), 12);
}

TEST_F(Fields, ScrollToKeepTheCaretInSight) {
  UIInput& field = addField({20, 20}, true, 120);
  tap({50, 35});
  field.setValue("0123456789");
  type("abc");
  EXPECT_EQ(field.Value(), "0123456789abc");
  // The last seven characters fit. The text is set to the right so that the caret at its end stays
  // visible.
  EXPECT_EQ(field.label->text(), "6789abc");
  EXPECT_EQ(field.label->alignment(), eAlignment::eA_Right);
  field.setSelectionStart(0);
  field.setCursorPosition(0);
  EXPECT_TRUE(field.label->processedText().starts_with("0123"));
  // Both ends lie outside the text and are limited to it, so the Backspace removes everything.
  field.setSelectionStart(-7);
  field.setCursorPosition(99);
  press(Key::Backspace);
  EXPECT_EQ(field.Value(), "");
}

TEST_F(Fields, KeepNamesButNeverPasswords) {
  prefs::setText("name", "Lin");
  UIInput &name = addField({20, 20}, false), &password = addField({20, 80}, true);
  // Set before the first frame, in which the field reads its stored value. The typed letters
  // therefore follow "Lin", and the validation drops the "!".
  name.savedAs = "name";
  name.validation = eValidation::eAlphanumeric;
  password.savedAs = "password";
  password.inputType = eInputType::ePassword;
  tap({100, 35});
  type("d!a");
  EXPECT_EQ(ScreenKeyboard::current()->text(), u"Linda");
  press(Key::Return);
  EXPECT_EQ(prefs::text("name"), "Linda");

  tap({100, 95});
  type("密码12");
  look();
  press(Key::Return);
  // One star for each of the four characters, while the submit still carries the real text.
  EXPECT_EQ(password.label->text(), "****");
  EXPECT_EQ(submitted, (std::vector<std::string>{"Linda", "密码12"}));
  EXPECT_FALSE(prefs::has("password"));
  name.setValue("");
  EXPECT_FALSE(prefs::has("name"));
}

TEST_F(Fields, GiveTheKeyboardBack) {
  UIInput &first = addField({20, 20}, false), &second = addField({20, 80}, true);
  tap({100, 35});
  press(Key::Escape);
  EXPECT_FALSE(first.isSelected());

  tap({100, 35});
  tap({100, 95});
  type("x");
  EXPECT_EQ(std::pair(first.Value(), second.Value()), std::pair(std::string(), std::string("x")));
  destroy(&second.object());
  frames();
  EXPECT_EQ(ScreenKeyboard::current(), nullptr);
  // Neither Escape, nor a change of field, nor destroying one counts as a submit.
  EXPECT_TRUE(submitted.empty());
}

TEST_F(Fields, OpenByTheSameKeyAfterEachMessage) {
  auto& binding = addField({20, 20}, true).object().add<UIKeyBinding>();
  binding.keyCode = Key::Return;
  binding.action = eAction::eSelect;
  frames(2);
  for (const char* text : {"on", "off"}) {
    // The Return that submits also opens the field. It mustn't do both at once, or the Return of
    // the second round would submit an empty line.
    press(Key::Up);  // he walks by keys
    press(Key::Return);
    frames();
    type(text);
    press(Key::Return);
  }
  EXPECT_EQ(submitted, (std::vector<std::string>{"on", "off"}));
}

TEST_F(Fields, ReadTheKeysThemselvesWithoutAScreenKeyboard) {
  setSetting("platform", "windows");
  UIInput &first = addField({20, 20}, false), &second = addField({20, 80}, false);
  UICamera::first()->useKeyboard = false;  // Tab is the fields' then
  first.selectOnTab = &second.object();
  second.label->setMultiLine(true);
  tap({100, 35});
  EXPECT_EQ(ScreenKeyboard::current(), nullptr);
  type("a😀😀");
  // The emoji takes two units in UTF-16, and the Backspace has to remove both.
  press(Key::Backspace);
  press(Key::Return);
  EXPECT_EQ(submitted, std::vector<std::string>{"a😀"});

  press(Key::Tab);
  frames(2);
  ASSERT_TRUE(second.isSelected());
  tap({100, 95});
  type("b");
  press(Key::Return);
  // In a field of several lines the Return adds a line break and the field stays selected.
  EXPECT_EQ(second.Value(), "b\n");
  second.OnKey(Key::Escape);
  EXPECT_FALSE(second.isSelected());
  setSetting("platform", "");
}
