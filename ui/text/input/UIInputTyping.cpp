// How text reaches a UIInput: the focus, the screen's keyboard, typed characters, input methods and keys.
#include "platform/app/keyboard.h"
#include "platform/app/screen.h"
#include "platform/app/system_info.h"
#include "platform/base/text.h"
#include "platform/gfx/render/camera.h"
#include "platform/registry/registry.h"
#include "ui/events/UICamera.h"
#include "ui/events/UIKeyNavigation.h"
#include "ui/text/UILabel.h"
#include "ui/text/input/UIInput.h"

namespace client {
namespace {

// Some systems report the arrow keys and Delete as characters.
bool isNoText(char16_t c) { return c < ' ' || (c >= 0xF700 && c <= 0xF703) || c == 0xF728; }

bool wentDown(Key key) {
  return UICamera::GetKeyDown(key) || (key == Key::Return && UICamera::GetKeyDown(Key::KeypadEnter));
}

}  // namespace

void UIInput::OnSelect(bool selected) {
  Init();
  if (!selected) return loseFocus();
  if (selection && !isSelected()) selection->loseFocus();
  if (label) {
    if (needSelRestEncodeState) label->setSupportEncoding(false);
    if (!isSelected()) mEllipsis = label->overflowEllipsis();
    label->setOverflowEllipsis(false);
  }
  selection = this;
  mSelectTime = frameCount();
  mSelectMe = activeAndEnabled();
}

void UIInput::loseFocus() {
  if (isSelected()) {
    selection = nullptr;
    input::setComposition(input::Composition::Automatic);
  }
  if (label) label->setOverflowEllipsis(mEllipsis);
  if (mKeyboard) std::exchange(mKeyboard, nullptr)->close();
  mLastIME.clear();
  UpdateLabel();
}

void UIInput::takeFocus() {
  mSelectionEnd = length();
  mSelectionStart = selectAllTextOnFocus ? 0 : mSelectionEnd;
  mDrawStart = 0;
  if (isMobile())
    openKeyboard();
  else
    input::setComposition(input::Composition::On);
  if (label) {
    Vec3 corner = label->GetWorldCorners()[0];
    if (const Camera* camera = label->anchorCamera()) corner = camera->worldToScreen(corner);
    input::setCompositionPlace({corner.x, float(screenHeight()) - corner.y});
  }
  UpdateLabel();
}

void UIInput::openKeyboard() {
  const bool password = inputType == eInputType::ePassword;
  keyboardHidden_ = hideInput && label && !label->multiLine();
  mCached = toUtf16(mValue);
  if (!keyboardHidden_) mSelectionStart = mSelectionEnd;
  mKeyboard = ScreenKeyboard::open(mCached, {.kind = keyboardType,
                                             .autocorrect = !keyboardHidden_ && inputType == eInputType::eAutoCorrect,
                                             .multiline = !password && !hideInput && label && label->multiLine(),
                                             .secure = password,
                                             .hidden = keyboardHidden_,
                                             .placeholder = password ? "" : mDefaultText});
}

void UIInput::onUpdate() {
  if (!isSelected() || mSelectTime == frameCount()) return;
  Init();
  if (std::exchange(mSelectMe, false)) {
    takeFocus();
    if (mKeyboard || input::strokes().empty()) return;
  }
  if (mKeyboard) {
    readKeyboard();
  } else {
    take(input::strokes());
    if (isSelected()) followComposition(input::compositionText());
  }
  if (!isSelected()) return;

  overlay_.blink();
  if (label && label->finalAlpha != mLastAlpha) UpdateLabel();
  if (const UICamera* camera = UICamera::FindCameraForLayer(object().layer())) readKeys(*camera);
}

void UIInput::readKeyboard() {
  const std::shared_ptr<ScreenKeyboard> keyboard = mKeyboard;  // callbacks may take the focus away
  if (!keyboard->cancelled()) {
    take(keyboard->takeStrokes());
    if (!keyboardHidden_ && keyboard->text() != mCached) Set(toUtf8(mCached = keyboard->text()), true);
  }
  if (keyboard != mKeyboard) return;
  if (keyboard == ScreenKeyboard::current()) {
    if (keyboardHidden_) followComposition(keyboard->composition());
    return;
  }
  mKeyboard = nullptr;
  if (!keyboard->cancelled()) Submit();
  setIsSelected(false);
  if (isSelected()) loseFocus();
}

void UIInput::take(const std::vector<Stroke>& strokes) {
  for (const Stroke& stroke : strokes) {
    if (!isSelected()) return;  // a callback has taken the focus away
    std::u16string text = stroke.text;
    std::erase_if(text, isNoText);
    if (text.empty()) press(stroke);
    // Typed characters come one by one, also when an input method gives several; those of a phone's keyboard together.
    for (size_t i = 0, next = 0; i < text.size(); i = next) {
      if (mKeyboard)
        next = text.size();
      else
        nextCodePoint(text, next);
      Insert(std::u16string_view(text).substr(i, next - i));
    }
  }
}

void UIInput::followComposition(const std::u16string& composing) {
  if (composing == mLastIME) return;
  if (composing.empty()) mSelectionEnd = mSelectionStart;
  mLastIME = composing;
  UpdateLabel();
  ExecuteOnChange();
}

void UIInput::readKeys(const UICamera& camera) {
  const bool control = UICamera::GetKey(Key::LeftControl) || UICamera::GetKey(Key::RightControl);
  const bool newLine = label && label->multiLine() && control == (onReturnKey == eOnReturnKey::eSubmit);
  const auto enter = [&](Key key) {
    if (newLine) return Insert(u"\n");
    // The same key would also click it.
    if (UICamera::controller.current) UICamera::controller.clickNotification = eClickNotification::eNone;
    UICamera::setCurrentKey(key);
    Submit();
  };
  if (wentDown(camera.submitKey0)) {
    if (OnSpeKeyDown)
      OnSpeKeyDown(Key::KeypadEnter);
    else
      enter(camera.submitKey0);
  }
  if (wentDown(camera.submitKey1)) enter(camera.submitKey1);
  if (!camera.useKeyboard && UICamera::GetKeyUp(Key::Tab)) OnKey(Key::Tab);
}

void UIInput::OnKey(Key key) {
  const UICamera* camera = UICamera::FindCameraForLayer(object().layer());
  const bool cancels = camera && (key == camera->cancelKey0 || key == camera->cancelKey1);
  if (mIgnoreKey == frameCount() || (!cancels && key != Key::Tab)) return;
  mIgnoreKey = frameCount();
  setIsSelected(false);
  if (UIKeyNavigation* navigation = object().get<UIKeyNavigation>(); navigation && !cancels)
    navigation->OnKey(Key::Tab);
}

}  // namespace client
