/*
 * Builds shadows, outlines and glows by adding shifted, recoloured copies of a text's vertices;
 * each shape is a series of copy() calls. The text must be the last block in the three lists
 * whenever copy() runs, and textStart() moves on with it.
 */
#include "ui/text/TextEffects.h"

#include <algorithm>
#include <cmath>

#include "ui/base/PlumeTools.h"

namespace client {

void TextEffects::copy(Vec2 offset, const Ink& ink) {
  // The text moves behind, and what it leaves becomes the copy.
  const auto repeat = [this](auto& list) {
    // With 4 vertices from 0 on, 0 to 3 become the copy and 4 to 7 the text.
    list.resize(list.size() + count_);
    std::copy_n(list.begin() + ptrdiff_t(text_), count_, list.end() - ptrdiff_t(count_));
  };
  repeat(out_.verts), repeat(out_.uvs), repeat(out_.cols);
  for (size_t i = text_; i < text_ + count_; ++i) {
    out_.verts[i] += Vec3(offset, 0);
    Color color = ink.color;
    // The glyph's alpha is still in this slot, and is read before the copy's colour replaces it.
    if (ink.followsGlyphs) color.a *= out_.cols[i].a * ink.alphaFactor;
    out_.cols[i] = ink.premultiply ? PlumeTools::ApplyPMA(color) : color;
  }
  lastCopy_ = text_;
  text_ += count_;
}

void TextEffects::corners(Vec2 d, const Ink& ink) {
  for (const Vec2& offset : {Vec2(d.x, -d.y), Vec2(-d.x, d.y), d, -d}) copy(offset, ink);
}

void TextEffects::sides(Vec2 d, const Ink& ink) {
  for (const Vec2& offset : {Vec2(-d.x, 0), Vec2(d.x, 0), Vec2(0, d.y), Vec2(0, -d.y)}) copy(offset, ink);
}

void TextEffects::grid(Vec2 centre, Vec2 area, int partsX, int partsY, const Ink& ink) {
  // A size of 4 in 2 parts gives -2, 0 and 2.
  const auto place = [](float size, int parts, int i) { return parts ? size / float(parts) * float(i) - size / 2 : 0; };
  for (int x = 0; x <= partsX; ++x)
    for (int y = 0; y <= partsY; ++y) copy(centre + Vec2(place(area.x, partsX, x), place(area.y, partsY, y)), ink);
}

void TextEffects::glow(float radius, const Ink& ink) {
  static constexpr Vec2 around[] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}, {1, 0}, {-1, 0}, {0, 1}, {0, -1}};
  // A radius of 6 puts rings at 2, 4 and 6.
  for (int ring = 1; ring <= s_LableLightSteps; ++ring)
    for (const Vec2& direction : around) copy(direction * (std::abs(radius) / s_LableLightSteps * float(ring)), ink);
}

}  // namespace client
