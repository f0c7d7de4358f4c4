#include "ui/text/printer/Printer.h"

#include "ui/text/fonts/BMSymbol.h"
#include "ui/text/printer/PlumeText.h"

namespace client {
namespace {

constexpr Vec2 mBoldOffset[] = {{-0.15f, 0}, {0.15f, 0}, {0, -0.15f}, {0, 0.15f}};
constexpr float kSubShift = -0.4f, kSupShift = 0.05f;  // of the height of a line

}  // namespace

Printer::Printer(const TextSettings& settings, TextVertices out, const Color& baseColor)
    : settings_(settings),
      tint_(settings.tint),
      markup_{.colors = {baseColor}},
      color_(tint_),
      out_(out),
      lineStart_(out.verts.size()) {}

PrintResult Printer::run(std::u16string_view text) {
  const TextReader reader(settings_, text);
  for (TextUnit unit; reader.next(unit);) {
    bool room = true;
    switch (unit.kind) {
      case TextUnit::LineFeed:
        endLine();
        previous_ = 0;
        break;
      case TextUnit::Control:
        previous_ = unit.character;
        break;
      case TextUnit::Markup:
        markup_.apply(unit.tag);
        recolor();
        break;
      case TextUnit::Symbol:
        room = printSymbol(reader, unit);
        break;
      case TextUnit::Character:
        room = printCharacter(reader, unit);
        break;
    }
    if (!room) break;
  }
  endLine();
  return {markup_.hasLink};
}

bool Printer::printSymbol(const TextReader& reader, const TextUnit& unit) {
  const BMSymbol& symbol = *unit.symbol;
  const float scale = settings_.fontScale, width = reader.width(unit, 0);
  if (!makeRoom(reader, unit, width)) return false;
  const float left = x_ + scale * float(symbol.offsetX()), top = -(y_ + scale * float(symbol.offsetY()));
  beginPart();
  drawSymbol(symbol.uvRect(), {left, top - scale * float(symbol.height()), left + scale * float(symbol.width()), top},
             settings_.symbolStyle == eSymbolStyle::eColored ? color_ : Vec4(1, 1, 1, color_.a));
  x_ = reader.behind(x_, unit, width);
  previous_ = 0;
  return true;
}

bool Printer::printCharacter(const TextReader& reader, const TextUnit& unit) {
  const char32_t character = unit.character;
  std::optional<GlyphInfo> glyph = reader.GetGlyph(character, previous_, true);
  if (!glyph) return true;
  if (!makeRoom(reader, unit, glyph->advance)) return false;

  if (unit.script != Tag::None) {
    const Vec2 shift(0, settings_.glyphHeight() * (unit.script == Tag::Sub ? kSubShift : kSupShift));
    glyph->v0 = glyph->v0 * TextReader::kScriptScale + shift;
    glyph->v1 = glyph->v1 * TextReader::kScriptScale + shift;
  }
  const float nextX = reader.behind(x_, unit, glyph->advance);

  const bool lined = markup_.underline || markup_.strike;
  if (lined || !PlumeText::IsSpace(character)) {
    beginPart();
    drawGlyph(*glyph, {x_ + glyph->v0.x, glyph->v0.y - y_, x_ + glyph->v1.x, glyph->v1.y - y_});
  }
  if (lined)
    if (const auto dash = reader.GetGlyph(markup_.strike ? '-' : '_', character)) {
      beginPart(true);
      drawLine(*dash, {x_, dash->v0.y - y_, nextX, dash->v1.y - y_});
    }
  x_ = nextX;
  previous_ = character;
  return true;
}

bool Printer::makeRoom(const TextReader& reader, const TextUnit& unit, float width) {
  if (!reader.overflows(x_, unit, width)) return true;
  if (x_ == 0) return false;
  endLine();
  return true;
}

void Printer::beginPart(bool grows) {
  if (settings_.alignment == eAlignment::eA_Justified) parts_.push_back({out_.verts.size() - lineStart_, grows});
}

void Printer::endLine() {
  Align(settings_, std::span(out_.verts).subspan(lineStart_), x_ - settings_.finalSpacingX(), parts_);
  parts_.clear();
  lineStart_ = out_.verts.size();
  y_ += settings_.finalLineHeight();
  x_ = 0;
}

void Printer::drawSymbol(const Rect& uv, const Box& box, const Vec4& color) {
  emitOnce({{{box.left, box.yA}, {uv.x, uv.y}, color},
            {{box.left, box.yB}, {uv.x, uv.yMax()}, color},
            {{box.right, box.yB}, {uv.xMax(), uv.yMax()}, color},
            {{box.right, box.yA}, {uv.xMax(), uv.y}, color}});
}

void Printer::emit(std::initializer_list<Vertex> shape) {
  if (!markup_.bold && !forced_.bold) return emitOnce(shape);
  for (const Vec2& offset : mBoldOffset) emitOnce(shape, offset);
}

void Printer::emitOnce(std::initializer_list<Vertex> shape, Vec2 offset) {
  for (const Vertex& v : shape) {
    out_.verts.emplace_back(v.position + offset, 0);
    out_.uvs.push_back(v.uv);
    out_.cols.push_back({v.color.r, v.color.g, v.color.b, v.color.a});
  }
}

void Printer::emitGlyphQuad(const GlyphInfo& glyph, const Box& box, const Vec4& colorA, const Vec4& colorB) {
  const float e = slant(box);
  emit({{{box.left - e, box.yA}, glyph.u0, colorA},
        {{box.left + e, box.yB}, glyph.u1, colorB},
        {{box.right + e, box.yB}, glyph.u2, colorB},
        {{box.right - e, box.yA}, glyph.u3, colorA}});
}

void Printer::emitLineQuad(const GlyphInfo& dash, const Box& box, const Vec4& colorA, const Vec4& colorB) {
  const float middle = (dash.u0.x + dash.u2.x) * 0.5f;
  emit({{{box.left, box.yA}, {middle, dash.u0.y}, colorA},
        {{box.left, box.yB}, {middle, dash.u2.y}, colorB},
        {{box.right, box.yB}, {middle, dash.u2.y}, colorB},
        {{box.right, box.yA}, {middle, dash.u0.y}, colorA}});
}

Vec4 Printer::tagColor(bool multiply) const {
  Vec4 color(markup_.colors.back());
  if (markup_.ignoreColor)
    color.a *= tint_.a;
  else if (multiply)
    color *= tint_;
  color.a *= markup_.alpha;
  return color;
}

float Printer::outerAlpha() const {
  float alpha = 1;
  for (size_t i = 0; i + 2 < markup_.colors.size(); ++i) alpha *= markup_.colors[i].a;
  return alpha;
}

float Printer::gradientHeight(float y) const {
  const float size = float(settings_.finalSize()) * settings_.pixelDensity;
  return (size + y / settings_.fontScale) / size;
}

float Printer::slant(const Box& box) const {
  if (!markup_.italic && !forced_.italic) return 0;
  return (forced_.reverseItalic ? -0.1f : 0.1f) * (box.yB - box.yA);
}

Vec4 Printer::packedColor(const GlyphInfo& glyph) const {
  const int c = glyph.channel;
  return color_ * 0.49f + Vec4(c == 4, c == 2, c == 1, c == 8) * 0.51f;
}

}  // namespace client
