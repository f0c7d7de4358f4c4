/*
 * Gives the glyphs that Printer places their colours and shapes. The base class calls recolor()
 * after tags, which refreshes the colour state, and the draw methods then work out a shade for
 * each edge from its height in the line. The label printers let a tag's colour replace or multiply
 * the gradient, the extended ones always multiply. Two of the printers cut each glyph in height to
 * fit in a middle colour. The functions at the end each run a temporary printer that appends to
 * the caller's lists.
 */
#include "ui/text/printer/TextPrint.h"

#include <algorithm>

#include "platform/base/geometry.h"
#include "ui/text/printer/Printer.h"

namespace client {
namespace {

Vec4 withAlpha(Vec4 color, float alpha) { return {color.r, color.g, color.b, alpha}; }
// Rounds each channel to what a colour of bytes can hold.
Vec4 inBytes(Vec4 color) { return Vec4(toFloats(toBytes({color.r, color.g, color.b, color.a}))); }
// The bounds may come in either order, as yA is above yB for dynamic fonts and below it for bitmap
// fonts.
float between(float value, float a, float b) { return std::max(std::min(a, b), std::min(value, std::max(a, b))); }
// How far `value` is on the way from a to b.
float fraction(float value, float a, float b) { return a == b ? 0 : (value - a) / (b - a); }

// The forms of UILabel and UIComplexLabel: a tag's colour takes the place of the gradient, or is multiplied into it.
// The tint's transparency counts once in each of their colours.
class LabelPrinter : public Printer {
 public:
  LabelPrinter(const TextSettings& settings, TextVertices out, bool multiply)
      : Printer(settings, out, multiply ? Color::white() : settings.tint), multiply_(multiply) {
    markup_.colors.front().a = 1;  // or tags would take it over, too
  }

 protected:
  void recolor() override {
    color_ = tagColor(multiply_);
    // The base colour's alpha was set to 1, so the tint's has to come back in here: with a tint
    // alpha of 0.5, an opaque tag's colour ends at 0.5.
    if (!multiply_ && !markup_.ignoreColor) color_.a *= tint_.a;
    color_.a *= outerAlpha();
  }
  Vec4 gradientColor(const Color& own) const {
    if (multiply_) return Vec4(own) * color_;
    // One colour on the stack means that no tag is open, and the gradient shows; otherwise the
    // tag's colour covers it.
    return markup_.colors.size() == 1 ? withAlpha(Vec4(own), own.a * tint_.a) : color_;
  }
  static Vec4 lineColor(const Vec4& text) { return withAlpha(text, text.a * mBoldAlpha); }

  const bool multiply_;
};

class PlainPrinter : public LabelPrinter {
 public:
  using LabelPrinter::LabelPrinter;

 private:
  Vec4 shade(float y) const {
    if (!settings_.gradient) return color_;
    return lerp(gradientColor(settings_.gradientBottom), gradientColor(settings_.gradientTop), gradientHeight(y));
  }

  void drawGlyph(const GlyphInfo& glyph, const Box& box) override {
    // The colour of a packed glyph names its channel for the shader, so it must be the same at
    // both edges and cannot carry a gradient.
    if (isPacked(glyph))
      emitGlyphQuad(glyph, box, packedColor(glyph), packedColor(glyph));
    else
      emitGlyphQuad(glyph, box, shade(glyph.v0.y), shade(glyph.v1.y));
  }
  void drawLine(const GlyphInfo& dash, const Box& box) override {
    // The higher edge is taken, whichever of the two it is. An underline from a top of -20 runs
    // from -23.4 to -24.9.
    const float top = markup_.strike ? box.yA : std::max(box.yA, box.yB) - offsetUnderLine;
    emitLineQuad(dash, {box.left, top, box.right, top - lineSizeHeight}, lineColor(shade(dash.v0.y)),
                 lineColor(shade(dash.v1.y)));
  }
};

class Gradient3Printer : public LabelPrinter {
 public:
  using LabelPrinter::LabelPrinter;

 private:
  Vec4 shade(float t) const {
    if (!settings_.gradient) return color_;
    const Vec4 middle = gradientColor(settings_.gradientMiddle);
    // Each half uses its own full range: t = 0.25 is halfway from bottom to middle, and t = 0.75
    // halfway from middle to top.
    return t <= 0.5f ? lerp(gradientColor(settings_.gradientBottom), middle, 2 * t)
                     : lerp(middle, gradientColor(settings_.gradientTop), 2 * t - 1);
  }

  void drawGlyph(const GlyphInfo& glyph, const Box& box) override {
    // The cut lies at the middle of the line, not of the glyph. A glyph wholly on one side of it
    // is cut at its own nearer edge, and one part has no height.
    const float y = between(-y_ - settings_.glyphHeight() * 0.5f, box.yA, box.yB);
    // With yA = -4, yB = -20 and the cut at -10 this is 10 / 16 = 0.625. It is kept for the line
    // under or through the glyph, so drawGlyph must come before drawLine.
    split_ = fraction(y, box.yB, box.yA);
    const float tA = gradientHeight(glyph.v0.y), tB = gradientHeight(glyph.v1.y);
    const auto color = [&](float t) { return isPacked(glyph) ? packedColor(glyph) : shade(t); };
    const Vec4 a = color(tA), middle = color(lerp(tB, tA, split_)), b = color(tB);
    // The lean changes evenly from e at yB to -e at yA, so that the slanted sides stay straight:
    // at 0.625 it is -0.25 e.
    const float e = slant(box), eMiddle = e * (1 - 2 * split_);
    emit({{{box.left - e, box.yA}, glyph.u0, a},
          {{box.left + eMiddle, y}, lerp(glyph.u1, glyph.u0, split_), middle},
          {{box.right + eMiddle, y}, lerp(glyph.u2, glyph.u3, split_), middle},
          {{box.right - e, box.yA}, glyph.u3, a},
          {{box.left + e, box.yB}, glyph.u1, b},
          {{box.right + e, box.yB}, glyph.u2, b}});
  }

  void drawLine(const GlyphInfo& dash, const Box& box) override {
    const float top = box.yA - (markup_.strike ? 0 : offsetUnderLine), bottom = top - lineSizeHeight;
    // All vertices take the same u, from the middle of the dash, so that its soft ends do not show
    // where lines meet.
    const float y = lerp(bottom, top, split_), u = (dash.u0.x + dash.u2.x) * 0.5f;
    const float tA = gradientHeight(dash.v0.y), tB = gradientHeight(dash.v1.y);
    const auto color = [&](float t) { return lineColor(shade(t)); };
    // A dash that spans less than half the gradient gets the shade of its own middle; a higher one
    // gets the middle colour itself.
    const Vec4 a = color(tA), middle = color(std::abs(tB - tA) < 0.5f ? tA + (tB - tA) / 2 : 0.5f), b = color(tB);
    const Vec2 uvMiddle(u, lerp(dash.u2.y, dash.u0.y, split_));
    emit({{{box.left, top}, {u, dash.u0.y}, a},
          {{box.left, y}, uvMiddle, middle},
          {{box.right, y}, uvMiddle, middle},
          {{box.right, top}, {u, dash.u0.y}, a},
          {{box.left, bottom}, {u, dash.u2.y}, b},
          {{box.right, bottom}, {u, dash.u2.y}, b}});
  }

  // Symbols are cut as well, to have six vertices like glyphs, but they keep one colour and are
  // not repeated for bold text.
  void drawSymbol(const Rect& uv, const Box& box, const Vec4& color) override {
    const float y = between((box.yA - box.yB) * 0.5f, box.yA, box.yB);
    const float v = uv.yMax() - fraction(y, box.yB, box.yA) * uv.height;
    emitOnce({{{box.left, box.yA}, {uv.x, uv.y}, color},
              {{box.left, y}, {uv.x, v}, color},
              {{box.right, y}, {uv.xMax(), v}, color},
              {{box.right, box.yA}, {uv.xMax(), uv.y}, color},
              {{box.left, box.yB}, {uv.x, uv.yMax()}, color},
              {{box.right, box.yB}, {uv.xMax(), uv.yMax()}, color}});
  }

  float split_ = 0;  // of the last glyph, from its yB edge
};

class TwoExtPrinter : public Printer {
 public:
  TwoExtPrinter(const TextSettings& settings, TextVertices out, ExtStyle style)
      : Printer(settings, out, Color::white()), gradientTint_(tint_) {
    forced_ = style;
    markup_.premultiply = settings.premultiply;
    // Text before the first tag needs its colour already, as recolor() only runs after tags.
    color_ = inBytes(tint_);
  }

 protected:
  bool graded() const { return settings_.gradient && !markup_.ignoreGradient; }
  Vec4 tinted(const Color& own) const { return Vec4(own) * gradientTint_; }
  Vec4 flat(const GlyphInfo& glyph) const { return isPacked(glyph) ? inBytes(packedColor(glyph)) : color_; }

 private:
  void recolor() override {
    gradientTint_ = tagColor(true);
    // The order matters: the flat colour is rounded before the outer alphas are multiplied in, so
    // only gradients carry them.
    color_ = inBytes(gradientTint_);
    gradientTint_.a *= outerAlpha();
  }
  Vec4 shade(float y) const {
    return graded() ? lerp(tinted(settings_.gradientBottom), tinted(settings_.gradientTop), gradientHeight(y)) : color_;
  }
  void drawGlyph(const GlyphInfo& glyph, const Box& box) override {
    if (isPacked(glyph))
      emitGlyphQuad(glyph, box, flat(glyph), flat(glyph));
    else
      emitGlyphQuad(glyph, box, shade(glyph.v0.y), shade(glyph.v1.y));
  }
  void drawLine(const GlyphInfo& dash, const Box& box) override {
    // Unlike in the label printers, the box is used as it comes, neither lowered nor given more
    // alpha here.
    emitLineQuad(dash, box, shade(dash.v0.y), shade(dash.v1.y));
  }

  Vec4 gradientTint_;
};

class ThreeExtPrinter : public TwoExtPrinter {
 public:
  ThreeExtPrinter(const TextSettings& settings, TextVertices out, float colorPos, ExtStyle style)
      : TwoExtPrinter(settings, out, style), colorPos_(colorPos) {}

 private:
  // Hides the shade() of the base class but does not override it, so lines, which the base class
  // draws, have only the bottom and top colours.
  Vec4 shade(const GlyphInfo& glyph, float t) const {
    if (isPacked(glyph) || !graded()) return flat(glyph);
    const Vec4 center = tinted(settings_.gradientMiddle);
    // Both branches run towards the middle colour. With colorPos_ = 0.25, t = 0.125 and t = 0.625
    // are both halfway to it.
    return t <= colorPos_ ? lerp(tinted(settings_.gradientBottom), center, t / colorPos_)
                          : lerp(tinted(settings_.gradientTop), center, (1 - t) / (1 - colorPos_));
  }
  void drawGlyph(const GlyphInfo& glyph, const Box& box) override {
    const float tA = gradientHeight(glyph.v0.y), tB = gradientHeight(glyph.v1.y);
    const Vec4 a = shade(glyph, tA), middle = inBytes(shade(glyph, (tA + tB) / 2)), b = shade(glyph, tB);
    // Here the cut is the glyph's own middle, where the leans of e and -e cancel out; the two
    // middle vertices need no slant.
    const float y = (box.yA + box.yB) / 2, e = slant(box);
    const Vertex left{{box.left, y}, (glyph.u0 + glyph.u1) / 2.f, middle};
    const Vertex right{{box.right, y}, (glyph.u3 + glyph.u2) / 2.f, middle};
    // Two whole quads, so the vertices at the cut appear in both.
    emit({left,
          {{box.left + e, box.yB}, glyph.u1, b},
          {{box.right + e, box.yB}, glyph.u2, b},
          right,
          {{box.left - e, box.yA}, glyph.u0, a},
          left,
          right,
          {{box.right - e, box.yA}, glyph.u3, a}});
  }

  const float colorPos_;
};

}  // namespace

PrintResult Print(const TextSettings& settings, std::u16string_view text, TextVertices out, bool multiplyColor) {
  return PlainPrinter(settings, out, multiplyColor).run(text);
}

PrintResult PrintForGradient3(const TextSettings& settings, std::u16string_view text, TextVertices out,
                              bool multiplyColor) {
  return Gradient3Printer(settings, out, multiplyColor).run(text);
}

void PrintTwoExt(const TextSettings& settings, std::u16string_view text, TextVertices out, ExtStyle style) {
  TwoExtPrinter(settings, out, style).run(text);
}

void PrintThreeExt(const TextSettings& settings, std::u16string_view text, TextVertices out, float colorPos,
                   ExtStyle style) {
  ThreeExtPrinter(settings, out, colorPos, style).run(text);
}

}  // namespace client
