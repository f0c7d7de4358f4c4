// InputOverlay: the blinking caret and the highlighted selection over an input field's label.
#pragma once

#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/object/object.h"

namespace client {

class UILabel;
class UITexture;

class InputOverlay {
 public:
  // The caret stands at `end`; both count in the label's text. Its two widgets are made below the label when needed.
  void show(UILabel& label, int32_t start, int32_t end, const Color& caretColor, const Color& selectionColor);
  void hide();
  // Once a frame.
  void blink();
  UITexture* caret() const;
  static void describe(ClassOf<InputOverlay>& c);

 private:
  Ref<UITexture> mCaret, mHighlight;
  double mNextBlink = 0;
};

}  // namespace client
