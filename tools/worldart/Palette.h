// The one picture that all models take their colours from: a colour across, from shadow to light upwards.
#pragma once

#include "tools/art/Canvas.h"

namespace art {

// clang-format off
#define WORLD_PAINTS(PAINT)                                                                                            \
  PAINT(Skin, 0xf2c7a5) PAINT(Tan, 0xd9a07a) PAINT(Ink, 0x22202c) PAINT(White, 0xf1ece0) PAINT(Silver, 0xb9c4d2)       \
  PAINT(Gold, 0xe8b550) PAINT(Jade, 0x2f8f8a) PAINT(Night, 0x2b3f73) PAINT(Red, 0xc23b30) PAINT(Plum, 0xb9668f)        \
  PAINT(Ochre, 0xb98a48) PAINT(Straw, 0xe2c983) PAINT(Leather, 0x5d4030) PAINT(Slate, 0x4d5568) PAINT(Fur, 0x8791a3)   \
  PAINT(Chestnut, 0xa0623a) PAINT(Bark, 0x6b4d3a) PAINT(Wood, 0xa3784e) PAINT(Fir, 0x2f6b58) PAINT(Pine, 0x42856a)     \
  PAINT(Leaf, 0x5f9a55) PAINT(Lime, 0x8db45c) PAINT(Blossom, 0xf2b4c0) PAINT(Stone, 0x99a0ab) PAINT(Tile, 0x44608a)    \
  PAINT(Plaster, 0xeadfc6) PAINT(Lamp, 0xffd98a) PAINT(Water, 0x3f7fa8) PAINT(Ice, 0x86e4f0) PAINT(Violet, 0x9a8cf0)
// clang-format on

enum class Paint {
#define PAINT(name, rgb) name,
  WORLD_PAINTS(PAINT)
#undef PAINT
};

inline constexpr int kPaletteColumns = 32, kPaletteCell = 4, kPaletteRows = 32;

// `light` goes from 0 to 1.
inline Vec2 paletteSpot(Paint paint, float light) {
  return {(float(paint) + 0.5f) / kPaletteColumns,
          (1 + std::clamp(light, 0.0f, 1.0f) * (kPaletteRows - 2)) / kPaletteRows};
}

// Shadows are blue, as in the evening; the brightest is a little golden.
inline Picture palette() {
#define PAINT(name, rgb) rgb,
  static constexpr uint32_t colors[kPaletteColumns] = {WORLD_PAINTS(PAINT)};
#undef PAINT
  Canvas canvas(kPaletteColumns * kPaletteCell, kPaletteRows);
  canvas.paint([](float x, float y) {
    const Color c = hex(colors[int(x) / kPaletteCell]);
    const float light = y / kPaletteRows;
    const Color shaded = mixed({c.r * 0.44f, c.g * 0.47f, c.b * 0.62f + 0.03f, 1}, c, light / 0.8f);
    return mixed(shaded, hex(0xfff2cc), (light - 0.8f) * 0.7f);
  });
  return canvas.picture();
}

}  // namespace art
