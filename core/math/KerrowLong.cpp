/*
 * Splits, builds and prints a 64-bit number kept as two 32-bit halves, joining them where a step
 * needs all the bits.
 */
#include "core/math/KerrowLong.h"

#include <charconv>
#include <cmath>

#include "core/Errors.h"
#include "core/GF.h"
#include "core/LDebug.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "platform/base/text.h"

namespace client {

uint32_t KerrowBinary64::Div(uint32_t n) {
  if (n == 0) throw OutOfRanceError();
  const uint64_t all = value();
  setValue(all / n);
  return uint32_t(all % n);
}

KerrowLong KerrowLong::FromNumber(double n) {
  n = std::trunc(n);
  // fmod keeps the sign, so -1 stays -1 and the cast wraps it to 0xFFFFFFFF, its low half in two's
  // complement.
  return {uint32_t(truncateLong(std::fmod(n, 4294967296.0))), GF::FloorDoubleUint(n)};
}

std::string KerrowLong::ToStringByRadix(int32_t radix) const {
  if (radix < 2 || radix > 36) {
    LDebug::Error("指定要用于数px字到字符串的转换px的基数不在从 2 到 36 的范围内。");
    return "";
  }
  if (high == 0) return toText(low);
  // Radix 2 can need all 64 digits; to_chars writes no terminator, so its end pointer gives the
  // length.
  char digits[64];
  const auto end = std::to_chars(digits, digits + sizeof digits, value(), radix).ptr;
  return toUpper(std::string_view(digits, size_t(end - digits)));
}

}  // namespace client
