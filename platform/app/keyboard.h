// ScreenKeyboard: the phone's on-screen keyboard with its own line of text. Here the player's real keyboard types into
// it, and the line is drawn at the bottom of the screen.
//
// While one is open it takes all typed text and all keys but Tab, Shift, Control and the like; input.h reports none.
// Return ends it, Shift+Return is a line break if it is multi-line, Escape cancels it; text_edit.h tells the others.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "platform/app/text_edit.h"

namespace platform {

class ScreenKeyboard {
 public:
  // `kind` (0..7: any, ASCII, numbers and punctuation, URL, digits, phone, name and phone, e-mail) and `autocorrect`
  // would change a phone's keys; a real keyboard has them all.
  struct Options {
    int kind = 0;
    bool autocorrect = false, multiline = false, secure = false, alert = false;
    bool hidden = false;      // it has no line: its owner shows and edits the text, by takeStrokes()
    std::string placeholder;  // shown while the text is empty
  };
  // Closes the one that was open.
  static std::shared_ptr<ScreenKeyboard> open(std::u16string text, Options options);
  // The open one, or nullptr.
  static const std::shared_ptr<ScreenKeyboard>& current();

  const std::u16string& text() const { return text_; }
  void setText(std::u16string text);  // the caret goes to its end
  // What was typed on a hidden one since the last call, in order.
  std::vector<Stroke> takeStrokes() { return std::exchange(strokes_, {}); }
  // What an input method is still composing.
  const std::u16string& composition() const { return composition_; }
  // True from the frame after opening until it ends.
  bool active() const;
  void close() { end(State::Closed); }  // neither done nor cancelled
  bool done() const { return state_ == State::Done; }
  bool cancelled() const { return state_ == State::Cancelled; }

  // input.h hands over what is typed.
  void take(Stroke stroke);
  void compose(std::u16string text) { composition_ = std::move(text); }

  // Draws the open one's line over the whole screen; the frame loop calls it.
  static void draw();

 private:
  enum class State { Open, Done, Cancelled, Closed };
  ScreenKeyboard() = default;
  void end(State how);
  void replaceSelection(std::u16string_view text);
  void drawLine() const;

  State state_ = State::Open;
  std::u16string text_, composition_;
  size_t start_ = 0, caret_ = 0;  // the selection, in units of the text
  std::vector<Stroke> strokes_;
  Options options_;
  int64_t openedIn_ = 0;  // frame
};

}  // namespace platform
