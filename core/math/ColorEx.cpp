#include "core/math/ColorEx.h"

#include <algorithm>

#include "platform/base/rounding.h"

namespace client {

namespace {

template <class F>
uint32_t eachPart(F part) {
  uint32_t color = 0;
  for (int shift = 0; shift < 32; shift += 8) color |= std::min(truncateUnsigned(part(shift)), 255u) << shift;
  return color;
}
float partOf(uint32_t color, int shift) { return float(color >> shift & 0xFF); }

}  // namespace

uint32_t ColorEx::argbFromFloat(float alpha, float red, float green, float blue) {
  return argb(truncateUnsigned(alpha * 255), truncateUnsigned(red * 255), truncateUnsigned(green * 255),
              truncateUnsigned(blue * 255));
}

uint32_t ColorEx::Multiply(uint32_t color, float factor) {
  return eachPart([&](int shift) { return partOf(color, shift) * factor; });
}

uint32_t ColorEx::Interpolate(uint32_t startColor, uint32_t endColor, float ratio) {
  return eachPart([&](int shift) {
    const float start = partOf(startColor, shift);
    return start + (partOf(endColor, shift) - start) * ratio;
  });
}

}  // namespace client
