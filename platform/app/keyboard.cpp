/*
 * Edits and draws the line of text of the one open keyboard. Strokes arrive in take(), which ends
 * the keyboard, queues the stroke for a hidden one's owner, or changes the text through
 * replaceSelection(). Opening another closes the first, and a keyboard that has ended never opens
 * again, though whoever holds it can still read its text and how it ended.
 */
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

}  // namespace

std::shared_ptr<ScreenKeyboard> ScreenKeyboard::open(std::u16string text, Options options) {
  if (openOne) openOne->close();
  std::shared_ptr<ScreenKeyboard> keyboard(new ScreenKeyboard);
  keyboard->options_ = std::move(options);
  // active() wants a later frame than this: opened in frame 100, it is active from 101.
  keyboard->openedIn_ = frameCount();
  keyboard->setText(std::move(text));
  openOne = keyboard;
  return keyboard;
}

const std::shared_ptr<ScreenKeyboard>& ScreenKeyboard::current() { return openOne; }

void ScreenKeyboard::setText(std::u16string text) {
  text_ = std::move(text);
  start_ = caret_ = text_.size();
}

bool ScreenKeyboard::active() const { return state_ == State::Open && frameCount() > openedIn_; }

void ScreenKeyboard::end(State how) {
  // The first ending counts: close() after Return leaves done() true.
  if (state_ != State::Open) return;
  state_ = how;
  composition_.clear();
  // This may drop the last reference and destroy the object, so nothing may touch members
  // afterwards.
  if (openOne.get() == this) openOne = nullptr;
}

void ScreenKeyboard::take(Stroke stroke) {
  // While an input method is composing, the keys are its own.
  if (stroke.text.empty() && !composition_.empty()) return;
  const bool isReturn = stroke.key == Key::Return || stroke.key == Key::KeypadEnter;
  // In a single-line keyboard Shift+Return ends it like plain Return.
  const bool breaksLine = isReturn && stroke.shift && options_.multiline;
  if (isReturn && !breaksLine) return end(State::Done);
  if (stroke.key == Key::Escape) return end(State::Cancelled);
  // Arriving text takes the place of what was being composed; otherwise both would be drawn.
  if (!stroke.text.empty()) composition_.clear();

  if (options_.hidden) {
    strokes_.push_back(std::move(stroke));
  } else if (breaksLine || !stroke.text.empty()) {
    replaceSelection(breaksLine ? u"\n" : stroke.text);
  } else if (const auto edit = editText(stroke, {.text = text_,
                                                 .start = start_,
                                                 .caret = caret_,
                                                 .multiline = options_.multiline,
                                                 .secret = options_.secure})) {
    // The selection is set first because it is the range that the replacement overwrites.
    start_ = edit->start;
    caret_ = edit->caret;
    if (edit->replacement) replaceSelection(*edit->replacement);
  }
}

void ScreenKeyboard::replaceSelection(std::u16string_view text) {
  // The caret may lie before the start. In "hello" with start 4 and caret 1, "a" replaces "ell":
  // the text becomes "hao" and both ends 2. Both names refer to the members themselves, so use
  // them before assigning.
  const auto [from, to] = std::minmax(start_, caret_);
  text_.replace(from, to - from, text);
  start_ = caret_ = from + text.size();
}

void ScreenKeyboard::draw() {
  if (openOne && !openOne->options_.hidden) openOne->drawLine();
}

void ScreenKeyboard::drawLine() const {
  const float width = float(screenWidth()), height = float(screenHeight()) / 12, margin = height / 4;
  const overlay::TextStyle style{.size = height / 2, .alignX = -1, .wrap = false};
  const auto shown = [&](std::u16string_view part) {
    // One star for each UTF-16 unit, so a character made of two shows two.
    if (options_.secure) return std::string(part.size(), '*');
    return replaceAll(toUtf8(part), "\n", " ");
  };
  const std::string before = shown(std::u16string_view(text_).substr(0, caret_)), composing = toUtf8(composition_);
  const auto widthTo = [&](size_t place) {
    return overlay::textSize(shown(std::u16string_view(text_).substr(0, place)), style).x;
  };
  const float from = widthTo(caret_), to = from + overlay::textSize(composing, style).x;
  // On a 1280 by 720 screen the margin is 15 and the room 1250. A caret at 1400 shifts the line by
  // 150, which puts it at 1265, the right margin.
  const float room = width - 2 * margin, shift = std::max(0.f, to - room);  // the caret stays in sight

  overlay::quad({0, 0, width, height}, {0.2f, 0.22f, 0.27f, 1});
  overlay::pushClip({margin / 2, 0, width - margin, height});
  const Rect line{margin - shift, 0, width + shift, height};
  if (text_.empty() && composing.empty()) {
    overlay::TextStyle faint = style;
    faint.color = {1, 1, 1, 0.4f};
    overlay::text(line, options_.placeholder, faint);
  }
  const float selected = widthTo(start_);
  overlay::quad({line.x + std::min(selected, from), margin, std::abs(selected - from), height - 2 * margin},
                {0.35f, 0.5f, 0.75f, 1});
  overlay::text(line, before + composing + shown(std::u16string_view(text_).substr(caret_)), style);
  overlay::quad({line.x + from, margin, to - from, 2}, Color::white());
  if (std::fmod(unscaledTime(), 1.0) < 0.5)
    overlay::quad({line.x + to, margin, 2, height - 2 * margin}, Color::white());
  overlay::popClip();
}

}  // namespace platform
