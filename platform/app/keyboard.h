// ScreenKeyboard: the phone's on-screen keyboard with its own line of text. Here the player's real keyboard types into
// it, and the line is drawn at the bottom of the screen.
//
// While one is open it takes all keys and typed text; input.h reports none. Return ends it, Shift+Return is a line
// break if it is multi-line, Escape cancels it, Control+V pastes.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "platform/app/key.h"

namespace platform {

class ScreenKeyboard {
 public:
  // `kind` (0..7: any, ASCII, numbers and punctuation, URL, digits, phone, name and phone, e-mail) and `autocorrect`
  // would change a phone's keys; a real keyboard has them all.
  struct Options {
    int kind = 0;
    bool autocorrect = false, multiline = false, secure = false, alert = false;
    std::string placeholder;  // shown while the text is empty
  };
  // Closes the one that was open.
  static std::shared_ptr<ScreenKeyboard> open(std::u16string text, Options options);
  // The open one, or nullptr.
  static const std::shared_ptr<ScreenKeyboard>& current();

  // Hides the line: its owner shows the text itself.
  static void setLineHidden(bool hidden);
  static bool lineHidden();

  const std::u16string& text() const { return text_; }
  void setText(std::u16string text);  // the caret goes to its end
  // What an input method is still composing.
  const std::u16string& composition() const { return composition_; }
  // True from the frame after opening until it ends.
  bool active() const;
  void close() { end(State::Closed); }  // neither done nor cancelled
  bool done() const { return state_ == State::Done; }
  bool cancelled() const { return state_ == State::Cancelled; }

  // input.h hands over what is typed.
  void type(std::u16string_view text);
  void press(Key key, bool shift);
  void paste(std::u16string text);  // line breaks become blanks in a single line
  void compose(std::u16string text) { composition_ = std::move(text); }

  // Draws the open one's line over the whole screen; the frame loop calls it.
  static void draw();

 private:
  enum class State { Open, Done, Cancelled, Closed };
  ScreenKeyboard() = default;
  void end(State how);
  void drawLine() const;
  // One character further, whole pairs at a time.
  size_t before(size_t place) const;
  size_t after(size_t place) const;

  State state_ = State::Open;
  std::u16string text_, composition_;
  size_t caret_ = 0;  // in front of this unit of the text
  Options options_;
  int64_t openedIn_ = 0;  // frame
};

}  // namespace platform
