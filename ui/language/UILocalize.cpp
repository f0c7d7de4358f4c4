/*
 * Looks its key up in UILocalization and hands the text to the object's widget: at the start, when
 * enabled again, and at each OnLocalize message.
 */
#include "ui/language/UILocalize.h"

#include "platform/registry/registry.h"
#include "ui/controls/UIButton.h"
#include "ui/language/UILocalization.h"
#include "ui/sprites/UISprite.h"
#include "ui/text/UILabel.h"
#include "ui/text/input/UIInput.h"

namespace client {

void UILocalize::setValue(const std::string& text) {
  if (text.empty()) return;
  UIWidget* widget = object().get<UIWidget>();
  if (UILabel* label = as<UILabel>(widget)) {
    UIInput* input = object().getInParent<UIInput>(true);
    // Only the label the input itself uses is treated as a placeholder; another label below the
    // input gets its text directly.
    if (input && input->label == label)
      input->setDefaultText(text);
    else
      label->setText(text);
  } else if (UISprite* sprite = as<UISprite>(widget)) {
    UIButton* button = object().getInParent<UIButton>(true);
    // The button holds a normal sprite of its own, so it must learn the new name too.
    if (button && button->tweenTarget == owner()) button->setNormalSprite(text);
    sprite->setSpriteName(text);
    sprite->MakePixelPerfect();
  }
}

void UILocalize::OnLocalize() {
  // The label's text is kept as the key before a translation overwrites it; later language changes
  // need the key.
  if (const UILabel* label = object().get<UILabel>(); label && key.empty()) key = label->text();
  setValue(UILocalization::Get(key).value_or(""));
}

void UILocalize::onStarted() {
  mStarted = true;
  OnLocalize();
}

void UILocalize::onEnabled() {
  // Does nothing before the start, which localizes by itself.
  if (mStarted) OnLocalize();
}

void UILocalize::describe(ClassOf<UILocalize>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.UILocalize").base<StreamDataBehaviour>();
  c.open("key", &UILocalize::key).msg("OnLocalize", &UILocalize::OnLocalize).msg("Value", &UILocalize::setValue);
}

}  // namespace client
