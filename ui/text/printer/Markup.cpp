#include "ui/text/printer/Markup.h"

#include <algorithm>

#include "ui/text/printer/PlumeText.h"

namespace client {
namespace {

// Written all in lower or all in upper case; "/" before the name closes.
constexpr struct {
  std::u16string_view lower, upper;
  Tag::Kind kind;
} kNamedTags[] = {
    {u"b]", u"B]", Tag::Bold},    {u"i]", u"I]", Tag::Italic},      {u"u]", u"U]", Tag::Underline},
    {u"s]", u"S]", Tag::Strike},  {u"c]", u"C]", Tag::IgnoreColor}, {u"g]", u"G]", Tag::IgnoreGradient},
    {u"sub]", u"SUB]", Tag::Sub}, {u"sup]", u"SUP]", Tag::Sup},     {u"url]", u"URL]", Tag::Link},
};

bool isHexTag(std::u16string_view text, size_t digits) {
  return text.size() >= digits + 2 && text[digits + 1] == ']' &&
         std::ranges::all_of(text.substr(1, digits), PlumeText::IsHex);
}

}  // namespace

Tag ParseSymbol(std::u16string_view text, size_t index, bool withGradientTags) {
  if (index + 3 > text.size() || text[index] != '[') return {};
  text.remove_prefix(index);
  if (text.starts_with(u"[-]")) return {Tag::Rgb, 3, true};

  const bool closes = text[1] == '/';
  const std::u16string_view name = text.substr(1 + closes);
  for (const auto& [lower, upper, kind] : kNamedTags) {
    if (!name.starts_with(lower) && !name.starts_with(upper)) continue;
    if ((kind == Tag::IgnoreGradient && !withGradientTags) || (kind == Tag::Link && !closes)) return {};
    return {kind, 1 + closes + lower.size(), closes};
  }

  if (text.size() >= 6 && text.starts_with(u"[url=")) return {Tag::Link, std::min(text.find(']'), text.size() - 1) + 1};
  if (isHexTag(text, 2)) return {Tag::Alpha, 4, false, {0, 0, 0, PlumeText::ParseAlpha(text, 0)}};
  if (isHexTag(text, 6)) return {Tag::Rgb, 8, false, PlumeText::ParseColor24(text, 1)};
  if (isHexTag(text, 8)) return {Tag::Rgba, 10, false, PlumeText::ParseColor32(text, 1)};
  return {};
}

void MarkupState::apply(const Tag& tag) {
  const bool on = !tag.closes;
  switch (tag.kind) {
    case Tag::None:
    case Tag::Sub:
    case Tag::Sup:  // TextReader follows these, as they change the width
      break;
    case Tag::Bold:
      bold = on;
      break;
    case Tag::Italic:
      italic = on;
      break;
    case Tag::Underline:
      underline = on;
      break;
    case Tag::Strike:
      strike = on;
      break;
    case Tag::IgnoreColor:
      ignoreColor = on;
      break;
    case Tag::IgnoreGradient:
      ignoreGradient = on;
      break;
    case Tag::Link:
      hasLink |= tag.closes;
      break;
    case Tag::Alpha:
      alpha = tag.color.a;
      break;
    case Tag::Rgb:
    case Tag::Rgba:
      if (on) {
        Color c = tag.color;
        if (tag.kind == Tag::Rgb && !colors.empty()) c.a = colors.back().a;
        if (premultiply) c = {c.r * c.a, c.g * c.a, c.b * c.a, c.a * c.a};
        colors.push_back(c);
      } else if (colors.size() > 1) {
        colors.pop_back();
      }
      break;
  }
}

}  // namespace client
