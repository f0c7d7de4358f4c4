// TextEffects: shadows, outlines and glows, which are copies of a printed text that lie under it.
//
//   TextEffects effects(out, start);                       // the text is everything from `start` on
//   effects.copy({1, -1}, {.color = black});
#pragma once

#include "ui/text/printer/TextPrint.h"

namespace client {

class TextEffects {
 public:
  static constexpr int s_LableLightSteps = 3;  // rings of a glow

  struct Ink {
    Color color;
    float alphaFactor = 1;       // only where it follows the glyphs
    bool followsGlyphs = false;  // as transparent as each glyph is
    bool premultiply = false;
  };

  TextEffects(TextVertices out, size_t start)
      : out_(out), count_(out.verts.size() - start), text_(start), lastCopy_(start) {}

  // One copy, over the earlier ones.
  void copy(Vec2 offset, const Ink& ink);
  // Four on the diagonals, and four on the axes.
  void corners(Vec2 distance, const Ink& ink);
  void sides(Vec2 distance, const Ink& ink);
  // Copies over an area around `centre` that is cut into that many parts; an axis of 0 parts has one copy.
  void grid(Vec2 centre, Vec2 area, int partsX, int partsY, const Ink& ink);
  // Rings of eight.
  void glow(float radius, const Ink& ink);

  // The first vertex of the text itself, and of the last copy.
  size_t textStart() const { return text_; }
  size_t lastCopyStart() const { return lastCopy_; }

 private:
  TextVertices out_;
  size_t count_, text_, lastCopy_;
};

}  // namespace client
