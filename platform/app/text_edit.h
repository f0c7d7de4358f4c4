// What the usual keys do in a field of text: Left, Right, Home and End move the caret, by words with Control, and
// select with Shift; Backspace and Delete; Control+A, +C, +X and +V.
//
//   if (const auto edit = editText(stroke, {.text = text, .start = start, .caret = caret})) {
//     start = edit->start, caret = edit->caret;             // what is selected now ...
//     if (edit->replacement) replaceSelection(*edit->replacement);  // ... and what takes its place
//   }
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/app/key.h"

namespace platform {

// One thing that the player typed: a text, or a key with what was held beside it.
struct Stroke {
  std::u16string text;
  Key key = Key::None;
  bool shift = false, control = false;
};

// One character back or on; a character of two units is never cut.
size_t characterBefore(std::u16string_view text, size_t place);
size_t characterAfter(std::u16string_view text, size_t place);

struct EditedText {
  std::u16string_view text;
  size_t start = 0, caret = 0;  // the selection; the caret is at its end, which may lie in front
  bool multiline = false;
  bool secret = false;  // is never copied and has no words
  // Steps of a text with markup.
  size_t (*before)(std::u16string_view, size_t) = &characterBefore;
  size_t (*after)(std::u16string_view, size_t) = &characterAfter;
};

struct TextEdit {
  size_t start, caret;
  std::optional<std::u16string> replacement = {};
};

// Nothing for a key that does nothing there.
std::optional<TextEdit> editText(const Stroke& stroke, const EditedText& edited);
// The word around the caret, as a double click selects it.
TextEdit selectWord(const EditedText& edited);

}  // namespace platform
