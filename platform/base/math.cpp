/*
 * Converts colours between floats and bytes part by part: 0.5 becomes 128, which comes back as
 * about 0.502.
 */
#include "platform/base/math.h"

#include <cmath>

namespace platform {

static uint8_t toByte(float part) {
  // Written so that not-a-number becomes 0.
  return part > 0 ? uint8_t(std::fmin(part, 1.f) * 255 + 0.5f) : 0;
}

Color32 toBytes(const Color& c) { return {toByte(c.r), toByte(c.g), toByte(c.b), toByte(c.a)}; }

Color toFloats(Color32 c) { return {c.r / 255.f, c.g / 255.f, c.b / 255.f, c.a / 255.f}; }

}  // namespace platform
