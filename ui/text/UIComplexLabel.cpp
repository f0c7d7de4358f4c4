#include "ui/text/UIComplexLabel.h"

#include "platform/base/math.h"
#include "platform/registry/registry.h"

namespace client {

void UIComplexLabel::OnStart() {
  isRectRender = false;
  UILabel::OnStart();
}

void UIComplexLabel::adjust(TextSettings& settings) const {
  UILabel::adjust(settings);
  settings.gradientMiddle = mGradientMiddle;
}

PrintResult UIComplexLabel::printGlyphs(TextSettings settings, std::u16string_view text, TextVertices out) {
  isRectRender = false;
  return PrintForGradient3(settings, text, out, mMultiplyColor);
}

void UIComplexLabel::describe(ClassOf<UIComplexLabel>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.UIComplexLabel").base<UILabel>();
  c.save("mGradientMiddle", &UIComplexLabel::mGradientMiddle);
  c.open("gradientMiddle", &UIComplexLabel::gradientMiddle, &UIComplexLabel::setGradientMiddle);
}

}  // namespace client
