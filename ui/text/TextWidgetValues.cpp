// Labels that show the value of a control.
#include "core/text/StringProxy.h"
#include "ui/controls/UIPopupList.h"
#include "ui/controls/UIProgressBar.h"
#include "ui/language/UILocalization.h"
#include "ui/text/TextWidget.h"

namespace client {

void TextWidget::SetCurrentProgress() {
  if (UIProgressBar::current) setText(StringProxy::ToFixed(UIProgressBar::current->Value(), 2));
}

void TextWidget::SetCurrentPercent() {
  if (UIProgressBar::current) setText(std::to_string(roundHalfEven(UIProgressBar::current->Value() * 100)) + "%");
}

void TextWidget::SetCurrentSelection(int32_t) {
  if (!UIPopupList::current) return;
  const std::string item = UIPopupList::current->value().value_or("");
  setText(UIPopupList::current->isLocalized ? UILocalization::Get(item).value_or(item) : item);
}

}  // namespace client
