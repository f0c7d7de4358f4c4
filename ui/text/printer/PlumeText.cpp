#include "ui/text/printer/PlumeText.h"

#include <algorithm>

#include "platform/base/text.h"
#include "ui/base/PlumeMath.h"
#include "ui/text/fonts/UIFont.h"
#include "ui/text/printer/Markup.h"

namespace client {
namespace {

float parseByte(std::u16string_view text, size_t at) {
  const auto digit = [&](size_t i) { return i < text.size() ? PlumeMath::HexToDecimal(text[i]) : 15; };
  return float(digit(at) << 4 | digit(at + 1)) / 255;
}

std::string encodeBytes(const Color& color, size_t count) {
  return PlumeMath::DecimalToHex32(PlumeMath::ColorToInt(color)).substr(0, 2 * count);
}

}  // namespace

std::u16string PlumeText::StripSymbols(std::u16string_view text, bool withGradientTags) {
  std::u16string plain;
  plain.reserve(text.size());
  for (size_t i = 0; i < text.size();)
    if (const Tag tag = ParseSymbol(text, i, withGradientTags))
      i += tag.length;
    else
      plain += text[i++];
  return plain;
}

std::string PlumeText::StripSymbols(std::string_view text) { return toUtf8(StripSymbols(toUtf16(text))); }

std::u16string PlumeText::SubstringLinkCalculateOffset(std::u16string_view text, int start, int length,
                                                       const UIFont* symbols) {
  std::u16string result;
  int64_t seen = 0;
  for (size_t i = 0, unit; i < text.size(); i += unit) {
    const Tag tag = ParseSymbol(text, i);
    const BMSymbol* symbol = !tag && symbols ? symbols->MatchSymbol(text, i) : nullptr;
    unit = tag ? tag.length : symbol ? symbol->length() : 1 + splitsPair(text, i + 1);
    const int64_t before = seen;
    if (!tag) seen += int64_t(unit);
    const bool begun = (symbol ? seen : before + 1) > start;
    if (tag || (begun && before < int64_t(start) + length)) result += text.substr(i, unit);
  }
  return result;
}

bool PlumeText::ReplaceLink(std::string& text, size_t& index, std::string_view prefix) {
  const size_t at = text.find(prefix, index);
  if (at == text.npos) return false;
  const size_t domain = index = at + prefix.size(), domainEnd = text.find_first_of("/ ", domain);
  if (domainEnd == text.npos || domainEnd == domain) return true;
  const size_t length = std::min(text.find(' ', at), text.size()) - at;
  const std::string link =
      "[url=" + text.substr(at, length) + "][u]" + text.substr(domain, domainEnd - domain) + "[/u][/url]";
  text.replace(at, length, link);
  index = at + link.size();
  return true;
}

std::string PlumeText::ReplaceLinks(std::string text) {
  // From left to right, as an address may hold another one of either kind.
  for (size_t index = 0;
       ReplaceLink(text, index, text.find("https://", index) < text.find("http://", index) ? "https://" : "http://");) {
  }
  return text;
}

Color PlumeText::ParseColor24(std::u16string_view text, size_t offset) {
  return {parseByte(text, offset), parseByte(text, offset + 2), parseByte(text, offset + 4), 1};
}

Color PlumeText::ParseColor32(std::u16string_view text, size_t offset) {
  Color color = ParseColor24(text, offset);
  color.a = parseByte(text, offset + 6);
  return color;
}

float PlumeText::ParseAlpha(std::u16string_view text, size_t index) { return parseByte(text, index + 1); }

std::string PlumeText::EncodeColor24(const Color& color) { return encodeBytes(color, 3); }
std::string PlumeText::EncodeColor32(const Color& color) { return encodeBytes(color, 4); }
std::string PlumeText::EncodeAlpha(float alpha) { return encodeBytes({std::clamp(alpha, 0.f, 1.f)}, 1); }

std::string PlumeText::EncodeColorText(std::string_view text, const Color& color) {
  return "[c][" + EncodeColor24(color) + "]" + std::string(text) + "[-][/c]";
}

size_t PlumeText::CalculateIgnoreLength(std::u16string_view text, size_t index, bool includeURL) {
  const Tag tag = ParseSymbol(text, index);
  if (tag.kind == Tag::Alpha) return 0;
  if (tag.kind == Tag::Link && !tag.closes && (!includeURL || text[index + tag.length - 1] != ']')) return 0;
  return tag.length;
}

size_t PlumeText::CalculateIgnoreReverseLength(std::u16string_view text, size_t index) {
  for (const size_t length : {3, 4, 5, 6, 8, 10})
    if (index >= length && CalculateIgnoreLength(text, index - length) == length) return length;
  return 0;
}

size_t PlumeText::CalculateTextValidLength(std::u16string_view text) {
  size_t count = 0;
  for (size_t i = 0; i < text.size();)
    if (const size_t tag = CalculateIgnoreLength(text, i, true))
      i += tag;
    else
      ++count, ++i;
  return count;
}

size_t PlumeText::CalculateTextValidIndex(std::u16string_view text, size_t count) {
  size_t i = 0;
  while (i < text.size() && count > 0)
    if (const size_t tag = CalculateIgnoreLength(text, i))
      i += tag;
    else
      --count, ++i;
  return i - splitsPair(text, i);
}

size_t PlumeText::FindPreChar(std::u16string_view text, size_t caret) {
  caret = std::min(caret, text.size());
  while (const size_t tag = CalculateIgnoreReverseLength(text, caret)) caret -= tag;
  if (caret > 0) --caret;
  return caret - splitsPair(text, caret);
}

size_t PlumeText::FindNextChar(std::u16string_view text, size_t caret) {
  while (const size_t tag = CalculateIgnoreLength(text, caret)) caret += tag;
  if (caret >= text.size()) return text.size();
  return caret + 1 + splitsPair(text, caret + 1);
}

bool PlumeText::splitsPair(std::u16string_view text, size_t index) {
  return index > 0 && index < text.size() && (text[index - 1] & 0xFC00) == 0xD800 && (text[index] & 0xFC00) == 0xDC00;
}

}  // namespace client
