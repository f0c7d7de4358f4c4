// ColorEx: colours packed into one number 0xAARRGGBB, as the scene files store them.
#pragma once

#include <array>
#include <cstdint>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

struct ColorEx {
  ColorEx() = delete;

  static constexpr uint32_t WHITE = 0xFFFFFFFF, SILVER = 0xFFC0C0C0, GRAY = 0xFF808080, BLACK = 0xFF000000,
                            RED = 0xFFFF0000, MAROON = 0xFF800000, YELLOW = 0xFFFFFF00, OLIVE = 0xFF808000,
                            LIME = 0xFF00FF00, GREEN = 0xFF008000, AQUA = 0xFF00FFFF, TEAL = 0xFF008080,
                            BLUE = 0xFF0000FF, NAVY = 0xFF000080, FUCHSIA = 0xFFFF00FF, PURPLE = 0xFF800080;

  // The parts, 0 to 255.
  static constexpr uint32_t a(uint32_t color) { return color >> 24; }
  static constexpr uint32_t r(uint32_t color) { return color >> 16 & 0xFF; }
  static constexpr uint32_t g(uint32_t color) { return color >> 8 & 0xFF; }
  static constexpr uint32_t b(uint32_t color) { return color & 0xFF; }

  // From parts within 0 to 255; larger ones spill into their neighbours. rgb has no alpha.
  static constexpr uint32_t rgb(uint32_t red, uint32_t green, uint32_t blue) { return red << 16 | green << 8 | blue; }
  static constexpr uint32_t argb(uint32_t alpha, uint32_t red, uint32_t green, uint32_t blue) {
    return alpha << 24 | rgb(red, green, blue);
  }
  // From parts within 0 to 1.
  static uint32_t argbFromFloat(float alpha, float red, float green, float blue);

  // These add the bits to the part; they don't clear it first.
  static constexpr uint32_t SetA(uint32_t color, uint32_t alpha) { return color | alpha << 24; }
  static constexpr uint32_t SetR(uint32_t color, uint32_t red) { return color | red << 16; }
  static constexpr uint32_t SetG(uint32_t color, uint32_t green) { return color | green << 8; }
  static constexpr uint32_t SetB(uint32_t color, uint32_t blue) { return color | blue; }

  // Every part times the factor, at most 255.
  static uint32_t Multiply(uint32_t color, float factor);
  // From the start (0) to the end (1).
  static uint32_t Interpolate(uint32_t startColor, uint32_t endColor, float ratio);

  // Red, green, blue, alpha within 0 to 1.
  using Parts = std::array<float, 4>;
  static constexpr Parts ToVector(uint32_t color) {
    constexpr float unit = 0.003921569f;
    return {float(r(color)) * unit, float(g(color)) * unit, float(b(color)) * unit, float(a(color)) * unit};
  }
  static Vec4 ToVector4D(uint32_t color) {
    const Parts p = ToVector(color);
    return {p[0], p[1], p[2], p[3]};
  }
  static Parts ColorToVector(const Color& col) { return {col.r, col.g, col.b, col.a}; }
  static Color VectorToColor(const Parts& vec) { return {vec[0], vec[1], vec[2], vec[3]}; }
  static Vec4 ColorToVector4D(const Color& col) { return Vec4(col); }
  static Color Vector4DToColor(Vec4 vec) { return {vec.x, vec.y, vec.z, vec.w}; }

  static const Parts NUMBER_WHITE, NUMBER_SILVER, NUMBER_GRAY, NUMBER_BLACK, NUMBER_RED, NUMBER_MAROON, NUMBER_YELLOW,
      NUMBER_OLIVE, NUMBER_LIME, NUMBER_GREEN, NUMBER_AQUA, NUMBER_TEAL, NUMBER_BLUE;
};

inline constexpr ColorEx::Parts ColorEx::NUMBER_WHITE = ToVector(WHITE), ColorEx::NUMBER_SILVER = ToVector(SILVER),
                                ColorEx::NUMBER_GRAY = ToVector(GRAY), ColorEx::NUMBER_BLACK = ToVector(BLACK),
                                ColorEx::NUMBER_RED = ToVector(RED), ColorEx::NUMBER_MAROON = ToVector(MAROON),
                                ColorEx::NUMBER_YELLOW = ToVector(YELLOW), ColorEx::NUMBER_OLIVE = ToVector(OLIVE),
                                ColorEx::NUMBER_LIME = ToVector(LIME), ColorEx::NUMBER_GREEN = ToVector(GREEN),
                                ColorEx::NUMBER_AQUA = ToVector(AQUA), ColorEx::NUMBER_TEAL = ToVector(TEAL),
                                ColorEx::NUMBER_BLUE = ToVector(BLUE);

}  // namespace client
