// KerrowLong: a 64-bit whole number as two 32-bit halves, the form in which messages and scripts carry it.
#pragma once

#include <cstdint>
#include <string>

#include "core/Platform.h"

namespace client {

// The halves, with arithmetic in place that wraps at 64 bits.
struct KerrowBinary64 {
  uint32_t low = 0, high = 0;

  uint64_t value() const { return uint64_t(high) << 32 | low; }
  void setValue(uint64_t value) {
    low = uint32_t(value);
    high = uint32_t(value >> 32);
  }
  // Returns the remainder; throws OutOfRanceError for 0.
  uint32_t Div(uint32_t n);
  void Mul(uint32_t n) { setValue(value() * n); }
  void Add(uint32_t n) { setValue(value() + n); }
  void BitwiseNot() { setValue(~value()); }
};

struct KerrowLong : KerrowBinary64 {
  KerrowLong(uint32_t low = 0, uint32_t high = 0) : KerrowBinary64{low, high} {}

  static const KerrowLong ZERO, ONE, SIGN, MARK;  // 0, 1, -1, -128

  // Without its decimals; a number from 2^63 up to 2^64 as an unsigned one.
  static KerrowLong FromNumber(double n);
  static int64_t S_ToLong(uint32_t low, uint32_t high) { return KerrowLong(low, high).ToLong(); }
  int64_t ToLong() const { return int64_t(value()); }
  double ToNum() const { return double(ToLong()); }

  // The unsigned number in a radix from 2 to 36, digits above 9 in upper case. A number below 2^32 is always decimal.
  std::string ToStringByRadix(int32_t radix) const;

  bool operator==(const KerrowLong& o) const { return value() == o.value(); }
  bool Equal(const KerrowLong* val) const { return val && *val == *this; }
  uint32_t ByteValue() const { return low & 0xFF; }

  using KerrowBinary64::Add;
  // The bits that both have: scripts rely on this, whatever the name says.
  KerrowLong Add(const KerrowLong& o) const { return {low & o.low, high & o.high}; }
  KerrowLong Or(const KerrowLong& o) const { return {low | o.low, high | o.high}; }
  KerrowLong Xor(const KerrowLong& o) const { return {low ^ o.low, high ^ o.high}; }
};

inline const KerrowLong KerrowLong::ZERO{0, 0};
inline const KerrowLong KerrowLong::ONE{1, 0};
inline const KerrowLong KerrowLong::SIGN{0xFFFFFFFF, 0xFFFFFFFF};
inline const KerrowLong KerrowLong::MARK{0xFFFFFF80, 0xFFFFFFFF};

}  // namespace client
