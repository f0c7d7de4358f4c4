// TextSettings: the font and the room with which a text is measured, wrapped and printed. Labels fill one for each job.
//
//   const TextSettings settings{.dynamicFont = &font, .fontSize = 20, .regionWidth = 300, .encoding = true};
//   const WrappedText wrapped = WrapText(settings, u"Hello [FF0000]world[-]");
//   Print(settings, wrapped.text, {verts, uvs, cols});
//
// Positions are pixels: x from the start of the line to the right, y up, with the first line hanging below 0.
#pragma once

#include "platform/base/rounding.h"
#include "platform/gfx/text/font.h"
#include "ui/base/UIEnum.h"

namespace client {

class UIFont;

struct TextSettings {
  static constexpr int kUnlimited = 1000000;

  UIFont* bitmapFont = nullptr;
  Font* dynamicFont = nullptr;  // used without a bitmap font
  int fontSize = 16;
  FontStyle fontStyle = FontStyle::Normal;
  float fontScale = 1;         // of the glyphs and their advances
  float defalutfontScale = 1;  // of the spacing
  float pixelDensity = 1;      // glyphs of a dynamic font are drawn this much smaller and scaled back
  float spacingX = 0, spacingY = 0;

  int rectWidth = kUnlimited;  // lines are aligned within this
  int regionWidth = kUnlimited, regionHeight = kUnlimited;
  int maxLines = 0;  // 0: any number
  eAlignment alignment = eAlignment::eA_Left;

  bool encoding = false;      // tags are read
  bool gradientTags = false;  // "[g]" is one of them
  bool snapScripts = true;    // sub- and superscript end on whole pixels
  eSymbolStyle symbolStyle = eSymbolStyle::eNone;

  Color tint = Color::white();
  bool premultiply = false;
  bool gradient = false;
  Color gradientBottom = Color::white(), gradientMiddle = Color::white(), gradientTop = Color::white();

  bool operator==(const TextSettings&) const = default;
  int finalSize() const { return roundHalfEven(float(fontSize) / pixelDensity); }
  float finalSpacingX() const { return spacingX * defalutfontScale; }
  float glyphHeight() const { return fontScale * float(fontSize); }
  float finalLineHeight() const { return glyphHeight() + spacingY * defalutfontScale; }
  bool useSymbols() const { return (bitmapFont || dynamicFont) && encoding && symbolStyle != eSymbolStyle::eNone; }
  // Whether something that ends at x is beyond the end of the line.
  bool overflows(float x) const { return roundHalfEven(x) > regionWidth; }
};

}  // namespace client
