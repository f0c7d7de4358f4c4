// Printer: the walk that all forms of printing (TextPrint.h) share. It places characters and lines; a subclass says
// what colour they have and of which vertices they are made.
#pragma once

#include <initializer_list>

#include "ui/text/printer/TextAlign.h"
#include "ui/text/printer/TextPrint.h"
#include "ui/text/printer/TextReader.h"

namespace client {

class Printer {
 public:
  Printer(const TextSettings& settings, TextVertices out, const Color& baseColor);
  virtual ~Printer() = default;
  PrintResult run(std::u16string_view text);

 protected:
  static constexpr float offsetUnderLine = 3.4f, lineSizeHeight = 1.5f;
  static constexpr float mBoldAlpha = 2;  // thin lines would look faint without

  struct Vertex {
    Vec2 position, uv;
    Vec4 color;
  };
  // Where a glyph or a line goes: from (left, yA) to (right, yB), like GlyphInfo's v0 and v1.
  struct Box {
    float left, yA, right, yB;
  };

  // After every tag.
  virtual void recolor() = 0;
  virtual void drawGlyph(const GlyphInfo& glyph, const Box& box) = 0;
  // The line under or through the glyph that was drawn last; `box` is as wide as it advances and as high as the dash.
  virtual void drawLine(const GlyphInfo& dash, const Box& box) = 0;
  virtual void drawSymbol(const Rect& uv, const Box& box, const Vec4& color);

  // Four times while the text is bold.
  void emit(std::initializer_list<Vertex> shape);
  void emitOnce(std::initializer_list<Vertex> shape, Vec2 offset = {});
  void emitGlyphQuad(const GlyphInfo& glyph, const Box& box, const Vec4& colorA, const Vec4& colorB);
  void emitLineQuad(const GlyphInfo& dash, const Box& box, const Vec4& colorA, const Vec4& colorB);

  // The innermost open colour: tinted or not, with the alpha tag's alpha.
  Vec4 tagColor(bool multiply) const;
  // The product of the alphas of the colours around that one but the next.
  float outerAlpha() const;
  // 0 at the bottom and 1 at the top of the line, for a y of a glyph.
  float gradientHeight(float y) const;
  // How far an italic glyph's yB edge leans to the right, and its yA edge to the left.
  float slant(const Box& box) const;
  // A packed font's glyph lies in one channel, which the shader reads from the colour.
  static bool isPacked(const GlyphInfo& glyph) { return glyph.channel != 0 && glyph.channel != 15; }
  Vec4 packedColor(const GlyphInfo& glyph) const;

  const TextSettings& settings_;
  const Vec4 tint_;
  MarkupState markup_;
  Vec4 color_;
  ExtStyle forced_;
  float y_ = 0;  // down to the top of the line

 private:
  // These answer whether there is room to go on.
  bool printSymbol(const TextReader& reader, const TextUnit& unit);
  bool printCharacter(const TextReader& reader, const TextUnit& unit);
  bool makeRoom(const TextReader& reader, const TextUnit& unit, float width);
  void beginPart(bool grows = false);
  void endLine();

  TextVertices out_;
  float x_ = 0;
  char32_t previous_ = 0;
  size_t lineStart_;
  std::vector<TextPart> parts_;  // of a justified line
};

}  // namespace client
