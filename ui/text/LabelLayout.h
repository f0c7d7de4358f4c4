// LabelLayout: a label's text once it is wrapped, and the size at which it fits.
//
//   layout.begin(format.defaultFontSize(), 2, 1);
//   layout.fit(format, layout.settings(format, room), text, options);
//   Print(layout.settings(format, room), layout.text, out);
#pragma once

#include "ui/text/LabelFormat.h"
#include "ui/text/printer/TextWrap.h"

namespace client {

// A label's rectangle, and the part of it that is drawn.
struct LabelRoom {
  int rectWidth, regionWidth, regionHeight;
};

struct LabelLayout {
  std::u16string text;
  Vec2 size;         // in which it is printed
  int fontSize = 0;  // that the font is asked for
  float scale = 1;   // from there to the printed size
  float spacingScale = 1;
  float density = 1;

  // Starts over at full size, with glyphs that are drawn `oversampling` times as large as they are shown.
  void begin(int wantedSize, float oversampling, float pixelDensity);
  // Wraps the text, and shrinks it until it fits if the format says so. False when it never did; `size` stays then.
  bool fit(const LabelFormat& format, TextSettings settings, std::u16string_view whole, WrapOptions options);

  TextSettings settings(const LabelFormat& format, const LabelRoom& room) const;

 private:
  void applySize(const LabelFormat& format, TextSettings& settings) const;
};

}  // namespace client
