// Whatever players and scripts have done to a log, a field or a typed line, it shows what a new one would.
#include "platform/app/keyboard.h"
#include "platform/app/settings.h"
#include "tests/rounds.h"
#include "tests/ui/text/text_stage.h"
#include "ui/controls/UIScrollBar.h"
#include "ui/sprites/UITexture.h"
#include "ui/text/UITextList.h"
#include "ui/tweens/TypewriterEffect.h"

using namespace client;

namespace {

class FreshTexts : public TextStage {
 protected:
  // Up to five pieces, or none, so the empty text is tried too. The pieces bring wide characters,
  // colour tags, line breaks and double spaces, which wrapping treats differently.
  static std::string anyText(Round& round) {
    static const std::vector<std::string> words{"one ", "three ", "seventeen ", "你好", "[FF0000]red[-] ",
                                                "\n",   "a  b "};
    std::string text;
    for (int left = round.below(6); left > 0; --left) text += round.oneOf(words);
    return text;
  }
};

}  // namespace

// A log goes through random additions, scrolling and changes of size. A new one then gets what is
// left of its paragraphs and the same size and scroll value, and both must show the same.
TEST_F(FreshTexts, LogsShowTheirParagraphs) {
  // Counts across the rounds, so no two logs share a name.
  int made = 0;
  forRounds(60, [&](Round& round) {
    const eUITextListStyle style = round.maybe() ? eUITextListStyle::eChat : eUITextListStyle::eText;
    // The scroll bar and the settings are in place before the first frame, so the list starts with
    // them. Both logs of a round take the same style from here.
    const auto addLog = [&](int width, int height, int letters) -> UITextList& {
      UILabel& label = addBlockLabel("", width, height);
      label.setFontSize(letters);
      label.setName("log " + std::to_string(made++));
      UITextList& list = label.object().add<UITextList>();
      // A round has 3 to 17 steps, so the short history can overflow and drop its oldest
      // paragraphs.
      list.style = style, list.paragraphHistory = 6;
      UIScrollBar& bar = addWidget<UISprite>({900, 0}, 20, 300).object().add<UIScrollBar>();
      list.scrollBar = &bar;
      frames();
      return list;
    };
    UITextList& log = addLog(100, 60, 20);
    for (int left = 3 + round.below(15); left > 0; --left)
      round.step({
          {"add", [&] { log.Add(anyText(round)); }},
          {"add", [&] { log.Add(anyText(round)); }},
          {"add", [&] { log.Add(anyText(round)); }},
          {"clear",
           [&] {
             // Three times out of four nothing happens, so that logs live long enough to fill up.
             if (round.below(4) == 0) log.Clear();
           }},
          {"drag", [&] { log.OnDrag({0, float(round.below(80) - 40)}); }},
          {"wheel", [&] { log.OnScroll(float(round.below(3) - 1)); }},
          {"scroll", [&] { log.setScrollValue(float(round.below(5)) / 4); }},
          {"by the bar", [&] { log.scrollBar->setValue(float(round.below(5)) / 4); }},
          {"width", [&] { log.textLabel->setWidth(80 + 20 * round.below(4)); }},
          {"height", [&] { log.textLabel->setHeight(40 + 20 * round.below(4)); }},
          {"size of the letters", [&] { log.textLabel->setFontSize(12 + 4 * round.below(4)); }},
          {"page", [&] { log.object().setActive(!log.object().active()); }},
          {"wait", [&] { frames(round.below(4)); }},
      });
    // The page step may have left the log hidden. It must be shown and laid out again before its
    // state is read.
    log.object().setActive(true);
    frames();
    // The steps change the label's size and letters, so the new log copies the present values and
    // not those of the start.
    UITextList& fresh = addLog(log.textLabel->width(), log.textLabel->height(), log.textLabel->fontSize());
    for (const std::string& paragraph : log.paragraphs()) fresh.Add(paragraph);
    // Comes after the paragraphs, so that it applies to the complete text.
    fresh.setScrollValue(log.scrollValue());
    frames(2);
    EXPECT_EQ(log.textLabel->text(), fresh.textLabel->text());
    EXPECT_NEAR(log.scrollBar->Value(), fresh.scrollBar->Value(), 0.001);
    for (UITextList* list : {&log, &fresh}) {
      // The bar is an object of its own and wouldn't go with the list. It goes first, while the
      // list can still lead to it.
      destroyNow(list->scrollBar->owner());
      destroyNow(list->owner());
    }
  });
}

// Two fields are tapped, typed into, switched off and robbed of their focus at random. Once they
// have lost the focus, each must look like a new field with the same value and placeholder.
TEST_F(FreshTexts, FieldsShowTheirValue) {
  forRounds(40, [&](Round& round) {
    const bool hideInput = round.maybe(), isChat = round.maybe();
    setSetting("platform", round.maybe() ? "windows" : "");  // without a keyboard on the screen
    const auto addInput = [&](float top, eInputType type) -> UIInput& {
      UIInput& field = addField({20, top}, hideInput, 150);
      field.inputType = type;
      // The value "a long value" used below has exactly 12 characters, so it fills the field and
      // leaves no room for typing.
      field.characterLimit = 12;
      frames(2);
      return field;
    };
    struct Entry {
      float top;
      UIInput* field;
      // The value as the callbacks last reported it. It has to match the field's own at the end,
      // or a change went untold.
      std::string placeholder = "Your name", told;
    };
    std::vector<Entry> entries;
    for (const float top : {20.f, 80.f})
      entries.push_back({top, &addInput(top, round.maybe() ? eInputType::ePassword : eInputType::eStandard)});
    // The callbacks keep references to the entries, so they are added after the vector is
    // complete: growing it later would leave them dangling.
    for (Entry& entry : entries) {
      EventDelegate::AddCallShot(entry.field->onChange, [&](int32_t) { entry.told = entry.field->Value(); });
      // Like a chat line, the field empties itself on submit. The told value is emptied in the
      // same step, so the later comparison doesn't depend on setValue reporting the change.
      if (isChat)
        EventDelegate::AddCallShot(entry.field->onSubmit, [&](int32_t) { entry.field->setValue(entry.told = ""); });
    }
    // The field starts at 20 and is 150 wide, so an x from 30 to 129 lies inside it.
    const auto anyPlace = [&](const Entry& entry) { return Vec2(30 + round.below(100), entry.top + 15); };
    // No frame runs between the touches, so several steps can pile up in one frame until a wait
    // comes.
    const auto tap = [](Vec2 at) {
      touch(TouchPhase::Began, at);
      touch(TouchPhase::Ended, at);
    };
    // The caret step asks for places from -3 to 16, beyond both ends of what a field of 12
    // characters can hold.
    for (int left = 3 + round.below(20); left > 0; --left) {
      Entry& entry = entries[size_t(round.below(2))];
      UIInput& field = *entry.field;
      round.step({
          {"tap one", [&] { tap(anyPlace(entry)); }},
          {"tap one", [&] { tap(anyPlace(entry)); }},
          {"tap elsewhere", [&] { tap({500, 500}); }},
          {"drag over it",
           [&] {
             // Each call draws another place, so the drag may run either way or hardly move.
             touch(TouchPhase::Began, anyPlace(entry));
             touch(TouchPhase::Moved, anyPlace(entry));
             touch(TouchPhase::Ended, anyPlace(entry));
           }},
          {"type", [&] { input::feedText(round.maybe() ? "ab c" : "你"); }},
          {"type", [&] { input::feedText("WWWWW"); }},
          {"compose", [&] { input::feedComposition(round.maybe() ? "ni" : ""); }},
          {"strike",
           [&] {
             const Key key =
                 round.oneOf<Key>({Key::Backspace, Key::Left, Key::Home, Key::End, Key::Return, Key::Escape});
             input::feedKey(key, true);
             input::feedKey(key, false);
           }},
          {"value", [&] { field.setValue(round.below(3) ? "a long value" : ""); }},
          {"placeholder", [&] { field.setDefaultText(entry.placeholder = round.maybe() ? "Name" : "Who?"); }},
          {"caret", [&] { field.setCursorPosition(round.below(20) - 3); }},
          {"show or hide the letters",
           [&] {
             field.inputType = field.inputType == eInputType::ePassword ? eInputType::eStandard : eInputType::ePassword;
             // The type is a plain member and assigning it redraws nothing, so the label is asked
             // to update.
             field.UpdateLabel();
           }},
          {"page", [&] { field.object().setActive(!field.object().active()); }},
          {"focus", [&] { field.setIsSelected(round.maybe()); }},
          {"focus is lost", [&] { input::feedFocusLost(); }},
          {"wait", [&] { frames(round.below(4)); }},
      });
    }
    // Ends a composition a step may have left open. The fields are then shown again and get their
    // frames before the focus is taken, so that a hidden field is settled as well.
    input::feedComposition("");
    for (const Entry& entry : entries) entry.field->object().setActive(true);
    frames(2);
    for (const Entry& entry : entries) entry.field->RemoveFocus();
    frames();
    EXPECT_FALSE(ScreenKeyboard::current());
    EXPECT_FALSE(UICamera::inputHasFocus());
    for (const Entry& entry : entries) {
      UIInput& fresh = addInput(entry.top, entry.field->inputType);
      fresh.setDefaultText(entry.placeholder);
      fresh.setValue(entry.field->Value());
      frames();
      EXPECT_EQ(entry.told, entry.field->Value());
      // A field that was never edited may have no caret at all.
      EXPECT_FALSE(entry.field->caret() && entry.field->caret()->enabled());
      EXPECT_EQ(entry.field->label->processedText(), fresh.label->processedText());
      // Colour and alignment are compared too, since placeholder and value are coloured
      // differently and a scrolled field changes its alignment.
      EXPECT_EQ(entry.field->label->color(), fresh.label->color()) << entry.told;
      EXPECT_EQ(entry.field->label->alignment(), fresh.label->alignment()) << entry.told;
      destroyNow(fresh.owner());
      destroyNow(entry.field->owner());
    }
    frames();
  });
  // The setting outlasts the rounds, so later tests would inherit the last choice.
  setSetting("platform", "");
}

// Whatever interrupts the typing, the label must end with the text last written to it, laid out as
// in a new label.
TEST_F(FreshTexts, TypedLinesEndAsTheyWereWritten) {
  forRounds(40, [&](Round& round) {
    UILabel& label = addLabel("", {}, 150, 200);
    auto& typing = label.object().add<TypewriterEffect>();
    typing.charsPerSecond = 40;
    typing.keepFullDimensions = round.maybe();
    typing.fadeInTime = round.maybe() ? 0.1f : 0;
    std::string last;
    // Keeps the full text aside, because the label may show just a part of it while the effect
    // runs.
    const auto write = [&] { label.setText(last = anyText(round)); };
    write();
    for (int left = 2 + round.below(10); left > 0; --left)
      round.step({
          {"next text", write},
          {"next text, from its beginning", [&] { write(), typing.ResetToBeginning(); }},
          {"again", [&] { typing.ResetToBeginning(); }},
          {"finish", [&] { typing.Finish(); }},
          {"page", [&] { label.object().setActive(!label.object().active()); }},
          {"width", [&] { label.setWidth(100 + 50 * round.below(4)); }},
          {"off and on", [&] { typing.setEnabled(!typing.enabled()); }},
          {"wait", [&] { frames(round.below(20)); }},
          {"wait", [&] { frames(round.below(20)); }},
      });
    // The steps may have switched off the label or the effect, and neither could then finish.
    label.object().setActive(true);
    typing.setEnabled(true);
    // The limit turns an effect that never ends into a failed check below instead of an endless
    // loop.
    for (int left = 200; left > 0 && typing.isActive(); --left) frames();
    // With an empty text there is nothing to type, so the effect may still count as active.
    EXPECT_TRUE(!typing.isActive() || last.empty());
    UILabel& fresh = addLabel(last, {}, label.width(), 200);
    EXPECT_EQ(label.text(), last);
    EXPECT_EQ(label.processedText(), fresh.processedText());
    destroyNow(label.owner());
    destroyNow(fresh.owner());
  });
}
