/*
 * Passes animated fields on to the widget or panel of the same object. onEnabled() runs the same
 * step as onLate(), so the value is already applied when the component is switched on.
 */
#include "ui/tweens/AnimatedValues.h"

#include "platform/base/rounding.h"
#include "platform/registry/registry.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIWidget.h"

namespace client {

void AnimatedAlpha::describe(ClassOf<AnimatedAlpha>& c) {
  c.name("Varnel.CommonSystem.UICommon.Tweening.AnimatedAlpha").base<StreamDataBehaviour>();
  c.open("alpha", &AnimatedAlpha::alpha);
}

void AnimatedAlpha::onLate() {
  // An object with both gets the alpha on both, and one with neither is left alone.
  if (auto* widget = object().get<UIWidget>()) widget->SetAlpha(alpha);
  if (auto* panel = object().get<UIPanel>()) panel->SetAlpha(alpha);
}

void AnimatedColor::describe(ClassOf<AnimatedColor>& c) {
  c.name("Varnel.CommonSystem.UICommon.Tweening.AnimatedColor").base<StreamDataBehaviour>();
  c.open("color", &AnimatedColor::color);
}

void AnimatedColor::onLate() {
  // Written on every pass, so a colour set elsewhere lasts only until the next one.
  if (auto* widget = object().get<UIWidget>()) widget->setColor(color);
}

void AnimatedWidget::describe(ClassOf<AnimatedWidget>& c) {
  c.name("Varnel.CommonSystem.UICommon.Tweening.AnimatedWidget").base<StreamDataBehaviour>();
  c.open("width", &AnimatedWidget::width).open("height", &AnimatedWidget::height);
}

void AnimatedWidget::onLate() {
  auto* widget = object().get<UIWidget>();
  if (!widget) return;
  // The fields are fractional but the size is whole; halves go to the even number, 100.5 to 100
  // and 101.5 to 102.
  widget->setWidth(roundHalfEven(width));
  widget->setHeight(roundHalfEven(height));
}

}  // namespace client
