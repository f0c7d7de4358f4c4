// Whatever players and scripts have done to a log, a field or a typed line, it shows what a new one would.
#include "platform/app/keyboard.h"
#include "tests/rounds.h"
#include "tests/ui/text/text_stage.h"
#include "ui/controls/UIScrollBar.h"
#include "ui/text/UITextList.h"
#include "ui/text/input/UIInput.h"
#include "ui/tweens/TypewriterEffect.h"

using namespace client;

namespace {

class FreshTexts : public TextStage {
 protected:
  static std::string anyText(Round& round) {
    static const std::vector<std::string> words{"one ", "three ", "seventeen ", "你好", "[FF0000]red[-] ",
                                                "\n",   "a  b "};
    std::string text;
    for (int left = round.below(6); left > 0; --left) text += round.oneOf(words);
    return text;
  }
};

}  // namespace

TEST_F(FreshTexts, LogsShowTheirParagraphs) {
  int made = 0;
  forRounds(60, [&](Round& round) {
    const eUITextListStyle style = round.maybe() ? eUITextListStyle::eChat : eUITextListStyle::eText;
    const auto addLog = [&](int width, int height) -> UITextList& {
      UILabel& label = addBlockLabel("", width, height);
      label.setName("log " + std::to_string(made++));
      UITextList& list = label.object().add<UITextList>();
      list.style = style, list.paragraphHistory = 6;
      UIScrollBar& bar = addWidget<UISprite>({900, 0}, 20, 300).object().add<UIScrollBar>();
      list.scrollBar = &bar;
      frames();
      return list;
    };
    UITextList& log = addLog(100, 60);
    for (int left = 3 + round.below(15); left > 0; --left)
      round.step({
          {"add", [&] { log.Add(anyText(round)); }},
          {"add", [&] { log.Add(anyText(round)); }},
          {"add", [&] { log.Add(anyText(round)); }},
          {"clear",
           [&] {
             if (round.below(4) == 0) log.Clear();
           }},
          {"drag", [&] { log.OnDrag({0, float(round.below(80) - 40)}); }},
          {"wheel", [&] { log.OnScroll(float(round.below(3) - 1)); }},
          {"scroll", [&] { log.setScrollValue(float(round.below(5)) / 4); }},
          {"by the bar", [&] { log.scrollBar->setValue(float(round.below(5)) / 4); }},
          {"width", [&] { log.textLabel->setWidth(80 + 20 * round.below(4)); }},
          {"height", [&] { log.textLabel->setHeight(40 + 20 * round.below(4)); }},
          {"page", [&] { log.object().setActive(!log.object().active()); }},
          {"wait", [&] { frames(round.below(4)); }},
      });
    log.object().setActive(true);
    frames(2);
    UITextList& fresh = addLog(log.textLabel->width(), log.textLabel->height());
    for (const std::string& paragraph : log.paragraphs()) fresh.Add(paragraph);
    fresh.setScrollValue(log.scrollValue());
    frames(2);
    EXPECT_EQ(log.textLabel->text(), fresh.textLabel->text());
    EXPECT_NEAR(log.scrollBar->Value(), fresh.scrollBar->Value(), 0.001);
    for (UITextList* list : {&log, &fresh}) {
      destroyNow(list->scrollBar->owner());
      destroyNow(list->owner());
    }
  });
}

TEST_F(FreshTexts, FieldsShowTheirValue) {
  forRounds(40, [&](Round& round) {
    const bool hideInput = round.maybe();
    const eInputType type = round.below(4) == 0 ? eInputType::ePassword : eInputType::eStandard;
    const auto addField = [&]() -> UIInput& {
      UILabel& label = addLabel("Your name", {20, 20}, 150, 40, 28);
      label.setColor({0.6f, 0.6f, 0.6f, 1});
      label.setOverflowMethod(eOverflow::eClampContent);
      label.setMultiLine(false);
      PlumeTools::AddWidgetCollider(&label.object());
      UIInput& field = label.object().add<UIInput>();
      field.label = &label;
      field.hideInput = hideInput, field.inputType = type;
      field.characterLimit = 12;
      frames(2);
      return field;
    };
    const auto tap = [](Vec2 at) {
      for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
        input::feedTouch(1, phase, {at.x, kHeight - at.y});
        frames();
      }
    };
    UIInput& field = addField();
    std::string placeholder = "Your name";
    for (int left = 3 + round.below(15); left > 0; --left)
      round.step({
          {"tap it", [&] { tap({float(30 + round.below(100)), 35}); }},
          {"tap it", [&] { tap({float(30 + round.below(100)), 35}); }},
          {"tap elsewhere", [&] { tap({500, 500}); }},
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
          {"placeholder", [&] { field.setDefaultText(placeholder = round.maybe() ? "Name" : "Who?"); }},
          {"page", [&] { field.object().setActive(!field.object().active()); }},
          {"focus", [&] { field.setIsSelected(round.maybe()); }},
          {"focus is lost", [&] { input::feedFocusLost(); }},
          {"wait", [&] { frames(round.below(4)); }},
      });
    input::feedComposition("");
    field.object().setActive(true);
    frames(2);
    field.RemoveFocus();
    frames(3);
    const std::string shown = field.label->processedText(), value = field.Value();
    const Color colour = field.label->color();
    destroyNow(field.owner());

    UIInput& fresh = addField();
    fresh.setDefaultText(placeholder);
    fresh.setValue(value);
    frames(3);
    EXPECT_EQ(shown, fresh.label->processedText());
    EXPECT_EQ(colour, fresh.label->color()) << value;
    destroyNow(fresh.owner());
    frames();
  });
}

TEST_F(FreshTexts, TypedLinesEndAsTheyWereWritten) {
  forRounds(40, [&](Round& round) {
    UILabel& label = addLabel("", {}, 150, 200);
    auto& typing = label.object().add<TypewriterEffect>();
    typing.charsPerSecond = 40;
    typing.keepFullDimensions = round.maybe();
    typing.fadeInTime = round.maybe() ? 0.1f : 0;
    std::string last;
    const auto write = [&] { label.setText(last = anyText(round)); };
    write();
    for (int left = 2 + round.below(10); left > 0; --left)
      round.step({
          {"next text", write},
          {"next text, from its beginning", [&] { write(), typing.ResetToBeginning(); }},
          {"again", [&] { typing.ResetToBeginning(); }},
          {"finish", [&] { typing.Finish(); }},
          {"page", [&] { label.object().setActive(!label.object().active()); }},
          {"off and on", [&] { typing.setEnabled(!typing.enabled()); }},
          {"wait", [&] { frames(round.below(20)); }},
          {"wait", [&] { frames(round.below(20)); }},
      });
    label.object().setActive(true);
    typing.setEnabled(true);
    frames(200);
    EXPECT_TRUE(!typing.isActive() || last.empty());
    UILabel& fresh = addLabel(last, {}, 150, 200);
    EXPECT_EQ(label.processedText(), fresh.processedText());
    destroyNow(label.owner());
    destroyNow(fresh.owner());
  });
}
