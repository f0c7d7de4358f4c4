// UIComplexLabel: a label whose gradient has a third colour, in the middle of each line. Its glyphs have six vertices,
// so it shares no draw call with other kinds of widget.
#pragma once

#include "ui/text/UILabel.h"

namespace client {

class UIComplexLabel : public UILabel {
 public:
  Color gradientMiddle() const { return mGradientMiddle; }
  void setGradientMiddle(Color color) { change(mGradientMiddle, color); }

  static void describe(ClassOf<UIComplexLabel>& c);

 protected:
  void OnStart() override;
  void adjust(TextSettings& settings) const override;
  PrintResult printGlyphs(TextSettings settings, std::u16string_view text, TextVertices out) override;

 private:
  Color mGradientMiddle{0.35f, 0.35f, 0.35f, 1};
};

}  // namespace client
