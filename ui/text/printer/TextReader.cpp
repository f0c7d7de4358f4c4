/*
 * Splits a text into units (line feeds, control characters, tags, symbols and characters) and
 * answers how wide each is and what its glyph looks like. A bitmap font takes precedence over a
 * dynamic one, and both end in the same GlyphInfo. The constructor has to request the characters
 * of a dynamic font before any are looked up. After that the reader does not change: the position
 * and the script live in the caller's TextUnit, which must be passed to next() again and again.
 */
#include "ui/text/printer/TextReader.h"

#include <algorithm>

#include "platform/base/text.h"
#include "ui/text/fonts/UIFont.h"

namespace client {
namespace {

constexpr char32_t kNoBreakSpace = 0xA0, kThinSpace = 0x2009, kHairSpace = 0x200A;
constexpr char16_t kBox = 0x53E3;
// What the printer may need besides the text: the baseline, lines under and through it, the ellipsis, substitutes.
constexpr std::u16string_view kOwnCharacters = u")A_-. \u53E3";

// Widens a glyph by half a pixel on each side, and its part of the texture in proportion. A glyph
// 10 wide that covers 0.1 of the texture gains 0.005 on either side. The offsets are vectors along
// the glyph's own edges, so this also holds for one that lies turned in the texture.
void addMargin(CharacterInfo& info) {
  constexpr float kMargin = 0.5f;
  // An empty glyph, such as a blank, has no size to divide by.
  if (info.maxX <= info.minX || info.maxY <= info.minY) return;
  const Vec2 right = (info.uvTopRight - info.uvTopLeft) * (kMargin / (info.maxX - info.minX));
  const Vec2 up = (info.uvTopLeft - info.uvBottomLeft) * (kMargin / (info.maxY - info.minY));
  info.minX -= kMargin, info.maxX += kMargin, info.minY -= kMargin, info.maxY += kMargin;
  info.uvTopLeft += up - right, info.uvTopRight += up + right;
  info.uvBottomLeft -= up + right, info.uvBottomRight -= up - right;
}

}  // namespace

TextReader::TextReader(const TextSettings& settings, std::u16string_view text)
    : settings_(settings),
      text_(text),
      size_(settings.finalSize()),
      symbols_(settings.bitmapFont && settings.useSymbols() && settings.bitmapFont->hasSymbols()) {
  if (settings.bitmapFont) {
    bitmapArea_ = settings.bitmapFont->uvRect();
    bitmap_ = settings.bitmapFont->bmFont().get();
  } else if ((dynamic_ = settings.dynamicFont)) {
    // Size and style must be the same here as in the later look-ups, or those would ask for other
    // glyphs.
    dynamic_->requestCharacters(kOwnCharacters, size_, settings.fontStyle);
    dynamic_->requestCharacters(text, size_, settings.fontStyle);
    // The tallest glyph stands in the middle of the line.
    CharacterInfo tall;
    // With size 20 and a bracket from -3 to 15 the baseline is 15 + (20 - 15 - 3) / 2 = 16. The
    // glyph then lies from -1 to -19, with 1 free on either side.
    if ((dynamic_->characterInfo(')', tall, size_, settings.fontStyle) && tall.maxY != 0) ||
        dynamic_->characterInfo('A', tall, size_, settings.fontStyle))
      baseline_ = float(roundHalfEven(tall.maxY + (float(size_) - tall.maxY + tall.minY) * 0.5f));
  }
}

bool TextReader::next(TextUnit& unit) const {
  // The old end is the new start, so a caller can move `end` to make the reader go on elsewhere.
  unit.begin = unit.end;
  if (unit.begin >= text_.size()) return false;
  unit.character = nextCodePoint(text_, unit.end);
  if (unit.character < ' ') {
    unit.kind = unit.character == '\n' ? TextUnit::LineFeed : TextUnit::Control;
  } else if (unit.character == '[' && settings_.encoding &&
             (unit.tag = ParseSymbol(text_, unit.begin, settings_.gradientTags))) {
    // The tag's length replaces the one character read so far. The script stays in the unit until
    // the next such tag, and closing an inner one ends the outer one, too.
    unit.kind = TextUnit::Markup;
    unit.end = unit.begin + unit.tag.length;
    if (unit.tag.kind == Tag::Sub || unit.tag.kind == Tag::Sup)
      unit.script = unit.tag.closes ? Tag::None : unit.tag.kind;
  } else if (symbols_ && (unit.symbol = settings_.bitmapFont->MatchSymbol(text_, unit.begin))) {
    unit.kind = TextUnit::Symbol;
    unit.end = unit.begin + unit.symbol->length();
  } else {
    unit.kind = TextUnit::Character;
  }
  return true;
}

bool TextReader::dynamicGlyph(char32_t character, CharacterInfo& info) const {
  if (!dynamic_ || character < ' ' || isInvisible(character)) return false;
  if (character == kNoBreakSpace) character = ' ';  // fonts may lack it
  const auto find = [&](char32_t c) { return dynamic_->characterInfo(c, info, size_, settings_.fontStyle); };
  if (find(character)) return true;
  // Other missing characters show as a box. The narrow spaces become half a blank instead: an
  // advance of 6 gives 3.
  if (character != kThinSpace && character != kHairSpace) return find(kBox);
  if (!find(' ')) return false;
  info.advance /= 2;
  return true;
}

const BMGlyph* TextReader::bitmapGlyph(char32_t character, int& advance) const {
  const bool thin = character == kThinSpace;
  const BMGlyph* glyph = bitmap_->GetGlyph(thin || character == kNoBreakSpace ? ' ' : int(character));
  // The glyph belongs to the font and is also the plain blank, so the halved advance is returned
  // apart from it; 7 gives 3.
  if (glyph) advance = thin ? glyph->advance >> 1 : glyph->advance;
  return glyph;
}

float TextReader::GetGlyphWidth(char32_t character, char32_t previous) const {
  if (bitmap_) {
    int advance = 0;
    const BMGlyph* glyph = bitmapGlyph(character, advance);
    // Only bitmap fonts have kerning here. A width of 0 tells callers that there is nothing to
    // place.
    return glyph ? float(advance + glyph->GetKerning(int(previous))) * settings_.fontScale : 0;
  }
  CharacterInfo info;
  return dynamicGlyph(character, info) ? info.advance * (settings_.fontScale * settings_.pixelDensity) : 0;
}

float TextReader::width(const TextUnit& unit, char32_t previous) const {
  if (unit.kind == TextUnit::Symbol) return settings_.fontScale * float(unit.symbol->advance());
  return unit.kind == TextUnit::Character ? GetGlyphWidth(unit.character, previous) : 0;
}

float TextReader::behind(float x, const TextUnit& unit, float width) const {
  const float advance = width + settings_.finalSpacingX();
  // Symbols keep their full size in sub- and superscript; for characters the spacing shrinks along
  // with the glyph.
  if (unit.script == Tag::None || unit.kind == TextUnit::Symbol) return x + advance;
  const float end = x + advance * kScriptScale;
  return settings_.snapScripts ? float(roundHalfEven(end)) : end;
}

bool TextReader::overflows(float x, const TextUnit& unit, float width) const {
  // Only negative spacing counts: at x = 90 a character of 10 ends at 98 with a spacing of -2, but
  // at 100 with 2, as the gap behind it may hang over.
  const float closer = unit.kind == TextUnit::Character ? std::min(settings_.finalSpacingX(), 0.f) : 0;
  return settings_.overflows(x + width + closer);
}

std::optional<GlyphInfo> TextReader::GetGlyph(char32_t character, char32_t previous, bool withMargin) const {
  if (!bitmap_) {
    CharacterInfo info;
    if (!dynamicGlyph(character, info)) return {};
    if (withMargin && dynamic_->dynamic()) addMargin(info);
    const float scale = settings_.fontScale * settings_.pixelDensity;
    // v0 is the upper left corner here, but the lower left one for bitmap fonts below. The texture
    // corners follow the same order, so u0 belongs to v0 and u2 to v1 in both.
    return GlyphInfo{Vec2(info.minX, info.maxY - baseline_) * scale,
                     Vec2(info.maxX, info.minY - baseline_) * scale,
                     info.uvTopLeft,
                     info.uvBottomLeft,
                     info.uvBottomRight,
                     info.uvTopRight,
                     info.advance * scale};
  }
  int advance = 0;
  const BMGlyph* g = bitmapGlyph(character, advance);
  if (!g) return {};
  // Kerning moves the glyph itself and also its advance, so the next character follows along.
  const int kerning = g->GetKerning(int(previous));
  const Vec2 size(g->width, g->height), topLeft(g->offsetX + kerning, -g->offsetY);
  // One texel in texture coordinates; the 1 guards against a font without a texture size.
  const Vec2 pixel(bitmapArea_.width / float(std::max(bitmap_->texWidth(), 1)),
                   bitmapArea_.height / float(std::max(bitmap_->texHeight(), 1)));
  const float left = bitmapArea_.x + pixel.x * float(g->x), right = left + pixel.x * size.x;
  // Rows count from the top in the font but from the bottom in the texture. In a full area with
  // 256 rows, y = 64 and a height of 32 give 0.75 and 0.625.
  const float top = bitmapArea_.yMax() - pixel.y * float(g->y), bottom = top - pixel.y * size.y;
  const float scale = settings_.fontScale;
  return GlyphInfo{Vec2(topLeft.x, topLeft.y - size.y) * scale,
                   Vec2(topLeft.x + size.x, topLeft.y) * scale,
                   {left, bottom},
                   {left, top},
                   {right, top},
                   {right, bottom},
                   float(advance + kerning) * scale,
                   g->channel};
}

}  // namespace client
