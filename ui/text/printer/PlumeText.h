// PlumeText: what can be done to a text with markup (Markup.h) without a font.
//
//   label.setText(PlumeText::EncodeColorText(name, red));
//   const std::string plain = PlumeText::StripSymbols(message);
//
// With a font, the jobs beside this file take a TextSettings: TextMeasure.h, TextWrap.h, TextPrint.h, TextPositions.h.
#pragma once

#include <string>
#include <string_view>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

class UIFont;

struct PlumeText {
  PlumeText() = delete;

  // The text without its tags.
  static std::u16string StripSymbols(std::u16string_view text, bool withGradientTags = false);
  static std::string StripSymbols(std::string_view text);
  // `length` visible characters from the `start`th on, and every tag of the whole text. That font's symbols aren't cut.
  static std::u16string SubstringLinkCalculateOffset(std::u16string_view text, int start, int length,
                                                     const UIFont* symbols = nullptr);
  // Makes a link of every "http://" and "https://" address, which shows its domain.
  static std::string ReplaceLinks(std::string text);
  // The first address from `index` on that begins so, and moves on behind it; false when there is none. One without a
  // domain, or that ends with it, stays as it is.
  static bool ReplaceLink(std::string& text, size_t& index, std::string_view prefix);

  // The blank, and the thin, the hair and the zero-width space.
  static bool IsSpace(char32_t c) { return c == ' ' || (c >= 0x2009 && c <= 0x200B); }

  // --- Colours as hexadecimal digits

  static bool IsHex(char16_t c) { return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'f') || (c >= 'A' && c <= 'F'); }
  // Digits beyond the end of the text count as F, like everything that is no digit.
  static Color ParseColor24(std::u16string_view text, size_t offset);
  static Color ParseColor32(std::u16string_view text, size_t offset);
  // Of the tag whose bracket stands at `index`.
  static float ParseAlpha(std::u16string_view text, size_t index);
  static std::string EncodeColor24(const Color& color);
  static std::string EncodeColor32(const Color& color);
  static std::string EncodeAlpha(float alpha);
  // The text in exactly this colour, whatever the label's.
  static std::string EncodeColorText(std::string_view text, const Color& color);

  // --- Editing. Tags stick to the character before them; alpha tags and link openers count as characters here.
  // A character of two UTF-16 units is never cut.

  // The length of the tag that starts at `index`, or that ends just before it; 0 for none.
  static size_t CalculateIgnoreLength(std::u16string_view text, size_t index, bool includeURL = false);
  static size_t CalculateIgnoreReverseLength(std::u16string_view text, size_t index);
  // How many units stand outside tags and link openers.
  static size_t CalculateTextValidLength(std::u16string_view text);
  // The index behind the `count`th unit outside tags; the text's length when there are fewer.
  static size_t CalculateTextValidIndex(std::u16string_view text, size_t count);
  // The caret one visible character further left or right.
  static size_t FindPreChar(std::u16string_view text, size_t caret);
  static size_t FindNextChar(std::u16string_view text, size_t caret);

  // What a backspace at the caret removes, and what a forward delete does.
  struct Range {
    size_t start, end;
    bool operator==(const Range&) const = default;
  };
  static Range BackTextValue(std::u16string_view text, size_t caret) { return {FindPreChar(text, caret), caret}; }
  static Range DeleteTextValue(std::u16string_view text, size_t caret) { return {caret, FindNextChar(text, caret)}; }
  // Whether the index lies between the two units of one character.
  static bool splitsPair(std::u16string_view text, size_t index);
};

}  // namespace client
