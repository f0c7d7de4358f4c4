// TextReader: a text as the printer sees it, a run of tags, symbols and characters, with the glyphs of its font.
//
//   const TextReader reader(settings, text);
//   for (TextUnit unit; reader.next(unit);)
//     if (unit.kind == TextUnit::Character) x += reader.GetGlyphWidth(unit.character, previous);
#pragma once

#include <optional>

#include "ui/text/printer/Markup.h"
#include "ui/text/printer/TextSettings.h"

namespace client {

class BMFont;
class BMGlyph;
class BMSymbol;

struct TextUnit {
  enum Kind { Character, Symbol, Markup, LineFeed, Control };
  Kind kind = Character;
  size_t begin = 0, end = 0;
  char32_t character = 0;  // the first one of a symbol
  const BMSymbol* symbol = nullptr;
  Tag tag;
  Tag::Kind script = Tag::None;  // or Sub, Sup: the one that is open
};

struct GlyphInfo {
  Vec2 v0, v1;          // opposite corners, from the pen at the top of the line
  Vec2 u0, u1, u2, u3;  // texture coordinates at (v0.x, v0.y), (v0.x, v1.y), (v1.x, v1.y), (v1.x, v0.y)
  float advance = 0;
  int channel = 0;  // see BMGlyph
};

class TextReader {
 public:
  static constexpr float kScriptScale = 0.75f;  // of sub- and superscript

  // Has a dynamic font draw the text's characters. Both arguments must outlive the reader.
  TextReader(const TextSettings& settings, std::u16string_view text);

  // Reads the unit that begins at `unit.end`, in the script of `unit`; false at the end of the text.
  bool next(TextUnit& unit) const;

  // The advance in normal script, without spacing; 0 without a glyph. `previous` is for kerning and may be 0.
  float GetGlyphWidth(char32_t character, char32_t previous) const;
  float width(const TextUnit& unit, char32_t previous) const;
  // Where the pen stands behind a unit of this width that begins at x.
  float behind(float x, const TextUnit& unit, float width) const;
  // Whether a unit of this width is beyond the end of the line when it begins at x, so that the printer breaks the
  // line. The space behind it doesn't count, unless it draws letters closer.
  bool overflows(float x, const TextUnit& unit, float width) const;
  // By how much the glyphs of a dynamic font are moved down, so that they hang from the top of the line.
  float baseline() const { return baseline_; }
  // What a dynamic font lacks is drawn as a box. `withMargin` takes half a texel of the clear space around its glyph
  // too: scaled, the glyph's edge may lie between two pixels, and its outermost stroke would else be lost.
  std::optional<GlyphInfo> GetGlyph(char32_t character, char32_t previous, bool withMargin = false) const;

 private:
  bool dynamicGlyph(char32_t character, CharacterInfo& info) const;
  const BMGlyph* bitmapGlyph(char32_t character, int& advance) const;

  const TextSettings& settings_;
  std::u16string_view text_;
  BMFont* bitmap_ = nullptr;
  Font* dynamic_ = nullptr;
  Rect bitmapArea_;  // in texture coordinates
  int size_;
  float baseline_ = 0;
  bool symbols_;
};

}  // namespace client
