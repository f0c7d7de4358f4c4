/*
 * Measures text with the same TextReader that printing uses, without making vertices. One half
 * breaks lines as it goes and returns the size of the whole block. The other walks forward too,
 * since tags and kerning need that order, but notes each unit's width and then adds the widths up
 * from the end until the line is full.
 */
#include "ui/text/printer/TextMeasure.h"

#include <algorithm>

#include "ui/text/printer/TextReader.h"

namespace client {
namespace {

size_t offsetToFit(const TextSettings& settings, std::u16string_view text, bool skipTags) {
  if (text.empty() || settings.regionWidth < 1) return 0;
  struct Step {
    size_t offset;
    float width;
  };
  std::vector<Step> steps;
  const TextReader reader(settings, text);
  size_t offset = 0;
  char32_t previous = 0;
  for (TextUnit unit; reader.next(unit);) {
    if (unit.kind == TextUnit::Markup) {
      if (skipTags) continue;
      // The tag is read again as plain text: only its bracket is taken now, and next() goes on
      // right behind it. The script is reset, or a tag that is shown as text would still shrink
      // what follows.
      unit.kind = TextUnit::Character;
      unit.end = unit.begin + 1;
      unit.script = Tag::None;
    }
    const float width = reader.width(unit, previous);
    steps.push_back({offset, width != 0 ? reader.behind(0, unit, width) : 0});
    offset += unit.end - unit.begin;
    previous = unit.kind == TextUnit::Symbol ? 0 : unit.character;
  }
  // Three characters of 10 with a spacing of 2 need 34, not 36. If not even the last one fits, the
  // offset stays behind the whole text.
  float used = -std::max(settings.finalSpacingX(), 0.f);  // the last one's doesn't count
  for (auto step = steps.rbegin(); step != steps.rend() && !settings.overflows(used += step->width); ++step)
    offset = step->offset;
  return offset;
}

}  // namespace

Vec2 CalculatePrintedSize(const TextSettings& settings, std::u16string_view text) {
  if (text.empty()) return {};
  const TextReader reader(settings, text);
  float x = 0, y = 0, widest = 0;
  char32_t previous = 0;
  const auto endLine = [&] {
    x = 0;
    y += settings.finalLineHeight();
  };
  for (TextUnit unit; reader.next(unit);) {
    if (unit.kind == TextUnit::LineFeed) {
      endLine();
      previous = 0;
      continue;
    }
    const float width = reader.width(unit, previous);
    if (width == 0 && unit.kind != TextUnit::Symbol) continue;
    if (reader.overflows(x, unit, width)) endLine();
    widest = std::max(widest, x + width);  // a small last one wants as much room as a large one
    x = reader.behind(x, unit, width);
    previous = unit.kind == TextUnit::Symbol ? 0 : unit.character;
  }
  // The last line has no line feed of its own. A text that ends in one therefore counts an empty
  // line more.
  endLine();
  return {widest, y};
}

size_t CalculateOffsetToFit(const TextSettings& settings, std::u16string_view text) {
  return offsetToFit(settings, text, false);
}

size_t CalculateOffsetToFitUrl(const TextSettings& settings, std::u16string_view text) {
  return offsetToFit(settings, text, true);
}

}  // namespace client
