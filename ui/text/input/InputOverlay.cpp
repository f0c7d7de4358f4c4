#include "ui/text/input/InputOverlay.h"

#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"
#include "ui/base/PlumeTools.h"
#include "ui/sprites/UITexture.h"
#include "ui/text/UILabel.h"

namespace client {
namespace {

constexpr double kBlinkSeconds = 0.5;

UIGeometry& prepare(Ref<UITexture>& widget, UILabel& label, const char* name) {
  if (!widget) {
    widget = &PlumeTools::AddWidget<UITexture>(&label.object());
    widget->setName(name);
    widget->fillGeometry = false;
    widget->SetTexture(&Texture2D::white(), &Texture2D::white());
  }
  widget->setRawPivot(label.pivot());
  widget->SetDimensions(label.width(), label.height());
  widget->setEnabled(true);
  widget->MarkAsChanged();
  return widget->geometry;
}

}  // namespace

void InputOverlay::show(UILabel& label, int32_t start, int32_t end, const Color& caretColor,
                        const Color& selectionColor) {
  UIGeometry* highlight = start != end ? &prepare(mHighlight, label, "Input Highlight") : nullptr;
  label.PrintOverlay(start, end, prepare(mCaret, label, "Input Caret"), highlight, caretColor, selectionColor);
  if (mHighlight) mHighlight->setEnabled(highlight && highlight->hasVertices());
  mCaret->transform().setLocalScale(Vec3(1));
  mNextBlink = unscaledTime() + kBlinkSeconds;
}

void InputOverlay::hide() {
  if (mHighlight) mHighlight->setEnabled(false);
  if (mCaret) mCaret->setEnabled(false);
}

void InputOverlay::blink() {
  if (!mCaret || unscaledTime() <= mNextBlink) return;
  mNextBlink = unscaledTime() + kBlinkSeconds;
  mCaret->transform().setLocalScale(Vec3(mCaret->transform().localScale().x < 0.01f ? 1 : 0));
}

UITexture* InputOverlay::caret() const { return mCaret.get(); }

void InputOverlay::describe(ClassOf<InputOverlay>& c) {
  c.name("InputOverlay").save("mCaret", &InputOverlay::mCaret).save("mHighlight", &InputOverlay::mHighlight);
}

}  // namespace client
