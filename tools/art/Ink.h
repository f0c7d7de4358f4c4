// Ink: how much of each pixel a line of text covers.
//
//   const Ink ink(font, u"云山行", 150);
//   canvas.paint([&](float x, float y) { return faded(gold, ink.at(int(x) - 36, int(y) - 62)); });
#pragma once

#include <map>

#include "platform/gfx/text/font.h"
#include "platform/gfx/texture/texture.h"
#include "tools/art/Canvas.h"

namespace art {

class Ink {
 public:
  Ink(Font& font, const std::u16string& text, int size, float spacing = 0) {
    font.requestCharacters(text, size);
    const Texture2D& glyphs = *font.glyphTexture();
    const auto pixels = glyphs.getPixels32();
    const int side = glyphs.width();
    for (char16_t character : text) {
      CharacterInfo info;
      font.characterInfo(character, info, size);
      const int left = int(width_ + info.minX), bottom = int(info.minY);
      const int u = int(std::lround(info.uvBottomLeft.x * float(side))),
                v = int(std::lround(info.uvBottomLeft.y * float(side)));
      for (int y = 0; y < int(info.maxY - info.minY); ++y)
        for (int x = 0; x < int(info.maxX - info.minX); ++x)
          covered_[{left + x, bottom + y}] = float(pixels[size_t((v + y) * side + u + x)].r) / 255;
      width_ += info.advance + spacing;
    }
  }
  int width() const { return int(width_); }

  // Counted from where the text begins on its base line.
  float at(int x, int y) const {
    const auto found = covered_.find({x, y});
    return found == covered_.end() ? 0 : found->second;
  }
  // The same for letters that are thicker by so much on each side.
  float grown(int x, int y, float by) const {
    float most = 0;
    for (int reach = int(by) + 1, dy = -reach; dy <= reach; ++dy)
      for (int dx = -reach; dx <= reach; ++dx)
        most = std::max(most, at(x + dx, y + dy) * cover(glm::length(Vec2(dx, dy)) - by - 0.5f));
    return most;
  }

 private:
  std::map<std::pair<int, int>, float> covered_;
  float width_ = 0;
};

}  // namespace art
