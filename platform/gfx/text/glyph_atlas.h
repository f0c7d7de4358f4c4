// GlyphAtlas: where a font's glyphs lie in their texture. Glyphs stand on shelves, and a shelf holds glyphs of one
// pixel size: when there is no room left for one size, all others give their shelves back without moving it.
#pragma once

#include <vector>

#include "platform/gfx/texture/texture.h"

namespace platform {

class GlyphAtlas {
 public:
  static constexpr int kFirstSide = 2048, kLastSide = 4096;

  GlyphAtlas();
  ~GlyphAtlas();
  GlyphAtlas(const GlyphAtlas&) = delete;

  Texture2D& texture() const { return *texture_; }
  int side() const { return side_; }
  bool isHalfFull() const;

  // Room for a glyph of this pixel size; false when there is none left.
  bool place(int width, int height, int pixelSize, int& x, int& y);
  // Twice as wide and high; glyphs stay at their pixels. False at the largest size. Seen when the texture is applied.
  bool grow();
  void dropAllBut(int pixelSize);

  // The middle of a spot that is always white, in pixels: plain areas are drawn from the same texture as the text on
  // them.
  static constexpr float kWhite = 2;

 private:
  struct Shelf {
    int y, height;
    int pixelSize;  // 0: free
    int used;       // pixels from the left
  };
  // nullptr: there is none with room for so many pixels, or no height left for a new one.
  Shelf* lowestShelf(int width, int from, int to, int pixelSize);
  Shelf* newShelf(int height, int pixelSize);
  std::vector<Shelf> shelves_;  // from the bottom up, without gaps
  int side_ = kFirstSide;
  Ref<Texture2D> texture_;
};

}  // namespace platform
