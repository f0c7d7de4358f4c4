/*
 * Turns one stroke into a TextEdit: the selection that holds next and, for deleting and pasting,
 * the text to put in its place. The edited text itself isn't changed here; the caller applies the
 * result, and only the clipboard is written. Moves go through the stepping functions of EditedText
 * or, by word, over blanks and then to the edge of a word.
 */
#include "platform/app/text_edit.h"

#include <algorithm>

#include "platform/app/input.h"
#include "platform/base/text.h"

namespace platform {

namespace {

bool isSecondHalf(char16_t unit) { return unit >= 0xDC00 && unit < 0xE000; }
bool isBlank(char16_t unit) { return unit == ' ' || unit == '\n' || unit == '\t' || unit == 0x3000; }

size_t wordStart(const EditedText& e, size_t place) {
  // A secret counts as one word, so steps by word don't show where its blanks are.
  if (e.secret) return 0;
  while (place > 0 && !isBlank(e.text[place - 1])) --place;
  return place;
}
size_t wordEnd(const EditedText& e, size_t place) {
  if (e.secret) return e.text.size();
  while (place < e.text.size() && !isBlank(e.text[place])) ++place;
  return place;
}

size_t back(const EditedText& e, bool byWord) {
  if (!byWord) return e.before(e.text, e.caret);
  size_t place = e.caret;
  while (place > 0 && isBlank(e.text[place - 1])) --place;
  // With the caret at the end of "ab cd " the blank is skipped first, then the word: 6, 5, 3.
  return wordStart(e, place);
}
size_t on(const EditedText& e, bool byWord) {
  if (!byWord) return e.after(e.text, e.caret);
  size_t place = e.caret;
  while (place < e.text.size() && isBlank(e.text[place])) ++place;
  return wordEnd(e, place);
}

std::u16string pasted(bool multiline) {
  std::u16string text = toUtf16(input::clipboard());
  std::erase(text, u'\r');
  if (!multiline) std::replace(text.begin(), text.end(), u'\n', u' ');
  return text;
}

}  // namespace

size_t characterBefore(std::u16string_view text, size_t place) {
  if (place > 0) --place;
  // Landing between the halves of a pair steps once more: from 2 to 1 to 0.
  if (place > 0 && isSecondHalf(text[place])) --place;
  return place;
}

size_t characterAfter(std::u16string_view text, size_t place) {
  if (place < text.size()) ++place;
  if (place < text.size() && isSecondHalf(text[place])) ++place;
  return place;
}

std::optional<TextEdit> editText(const Stroke& stroke, const EditedText& e) {
  const auto [from, to] = std::minmax(e.start, e.caret);
  const bool selected = from != to, word = stroke.control;
  const auto remove = [](size_t begin, size_t end) {
    // An empty range is no edit, so Backspace at the front does nothing.
    return begin != end ? std::optional(TextEdit{begin, end, u""}) : std::nullopt;
  };
  const auto moveTo = [&](size_t place) { return TextEdit{stroke.shift ? e.start : place, place}; };
  switch (stroke.key) {
    case Key::Left:
      // Without Shift or Control an arrow only drops the selection, at the edge it points to: 2 to
      // 5 gives 2 here and 5 for Right.
      return moveTo(selected && !stroke.shift && !word ? from : back(e, word));
    case Key::Right:
      return moveTo(selected && !stroke.shift && !word ? to : on(e, word));
    case Key::Home:
      // Caret 0 is taken out first because caret - 1 would wrap around.
      return moveTo(word || e.caret == 0 ? 0 : e.text.rfind('\n', e.caret - 1) + 1);  // npos + 1 is 0
    case Key::End:
      return moveTo(word ? e.text.size() : std::min(e.text.find('\n', e.caret), e.text.size()));
    case Key::Backspace:
      return remove(selected ? from : back(e, word), to);
    case Key::Delete:
      return remove(from, selected ? to : on(e, word));
    default:
      break;
  }
  if (!stroke.control) return {};
  switch (stroke.key) {
    case Key::A:
      return TextEdit{0, e.text.size()};
    case Key::C:
    case Key::X:
      if (!selected || e.secret) return {};
      input::setClipboard(toUtf8(e.text.substr(from, to - from)));
      return stroke.key == Key::X ? remove(from, to) : std::nullopt;
    case Key::V:
      return TextEdit{from, to, pasted(e.multiline)};
    default:
      return {};
  }
}

// Blanks aren't skipped here, so between two blanks the selection is empty.
TextEdit selectWord(const EditedText& e) { return {wordStart(e, e.caret), wordEnd(e, e.caret)}; }

}  // namespace platform
