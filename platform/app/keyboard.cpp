#include "platform/app/keyboard.h"

#include <algorithm>
#include <cmath>

#include "platform/app/screen.h"
#include "platform/app/time.h"
#include "platform/base/text.h"
#include "platform/gfx/services.h"

namespace platform {

namespace {

std::shared_ptr<ScreenKeyboard> openOne;
bool hideLine = false;

bool isSecondHalf(char16_t unit) { return unit >= 0xDC00 && unit < 0xE000; }

}  // namespace

std::shared_ptr<ScreenKeyboard> ScreenKeyboard::open(std::u16string text, Options options) {
  if (openOne) openOne->close();
  std::shared_ptr<ScreenKeyboard> keyboard(new ScreenKeyboard);
  keyboard->options_ = std::move(options);
  keyboard->openedIn_ = frameCount();
  keyboard->setText(std::move(text));
  openOne = keyboard;
  return keyboard;
}

const std::shared_ptr<ScreenKeyboard>& ScreenKeyboard::current() { return openOne; }
void ScreenKeyboard::setLineHidden(bool hidden) { hideLine = hidden; }
bool ScreenKeyboard::lineHidden() { return hideLine; }

void ScreenKeyboard::setText(std::u16string text) {
  text_ = std::move(text);
  caret_ = text_.size();
}

bool ScreenKeyboard::active() const { return state_ == State::Open && frameCount() > openedIn_; }

void ScreenKeyboard::end(State how) {
  if (state_ != State::Open) return;
  state_ = how;
  composition_.clear();
  if (openOne.get() == this) openOne = nullptr;
}

void ScreenKeyboard::type(std::u16string_view text) {
  composition_.clear();
  text_.insert(caret_, text);
  caret_ += text.size();
}

void ScreenKeyboard::paste(std::u16string text) {
  std::erase(text, u'\r');
  if (!options_.multiline) std::replace(text.begin(), text.end(), u'\n', u' ');
  type(text);
}

size_t ScreenKeyboard::before(size_t place) const {
  if (place > 0) --place;
  if (place > 0 && isSecondHalf(text_[place])) --place;
  return place;
}

size_t ScreenKeyboard::after(size_t place) const {
  if (place < text_.size()) ++place;
  if (place < text_.size() && isSecondHalf(text_[place])) ++place;
  return place;
}

void ScreenKeyboard::press(Key key, bool shift) {
  // While an input method is composing, the keys are its own.
  if (!composition_.empty()) return;
  switch (key) {
    case Key::Return:
    case Key::KeypadEnter:
      if (options_.multiline && shift)
        type(u"\n");
      else
        end(State::Done);
      break;
    case Key::Escape:
      end(State::Cancelled);
      break;
    case Key::Backspace: {
      const size_t from = before(caret_);
      text_.erase(from, caret_ - from);
      caret_ = from;
      break;
    }
    default:
      break;
  }
  // With a hidden line its owner sees only what is added at the end or taken away there.
  if (hideLine) return;
  switch (key) {
    case Key::Delete:
      text_.erase(caret_, after(caret_) - caret_);
      break;
    case Key::Left:
      caret_ = before(caret_);
      break;
    case Key::Right:
      caret_ = after(caret_);
      break;
    case Key::Home:
      caret_ = 0;
      break;
    case Key::End:
      caret_ = text_.size();
      break;
    default:
      break;
  }
}

void ScreenKeyboard::draw() {
  if (openOne && !hideLine) openOne->drawLine();
}

void ScreenKeyboard::drawLine() const {
  const float width = float(screenWidth()), height = float(screenHeight()) / 12, margin = height / 4;
  const overlay::TextStyle style{.size = height / 2, .alignX = -1, .wrap = false};
  const auto shown = [&](std::u16string_view part) {
    if (options_.secure) return std::string(part.size(), '*');
    return replaceAll(toUtf8(part), "\n", " ");
  };
  const std::string before = shown(std::u16string_view(text_).substr(0, caret_)), composing = toUtf8(composition_);
  const float from = overlay::textSize(before, style).x, to = from + overlay::textSize(composing, style).x;
  const float room = width - 2 * margin, shift = std::max(0.f, to - room);  // the caret stays in sight

  overlay::quad({0, 0, width, height}, {0.2f, 0.22f, 0.27f, 1});
  overlay::pushClip({margin / 2, 0, width - margin, height});
  const Rect line{margin - shift, 0, width + shift, height};
  if (text_.empty() && composing.empty()) {
    overlay::TextStyle faint = style;
    faint.color = {1, 1, 1, 0.4f};
    overlay::text(line, options_.placeholder, faint);
  }
  overlay::text(line, before + composing + shown(std::u16string_view(text_).substr(caret_)), style);
  overlay::quad({line.x + from, margin, to - from, 2}, Color::white());
  if (std::fmod(unscaledTime(), 1.0) < 0.5)
    overlay::quad({line.x + to, margin, 2, height - 2 * margin}, Color::white());
  overlay::popClip();
}

}  // namespace platform
