// ByteUtil: numbers as they lie in the bytes of the game connection. Small whole numbers take few bytes: the sign moves
// to the lowest bit (zigzag), then seven bits a byte follow, the lowest first, each byte but the last with its top bit
// set.
//
// Readers move `at` behind what they read; bytes that aren't there before `end` throw OutOfRanceError.
#pragma once

#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstring>

#include "core/Errors.h"

namespace client {

struct ByteUtil {
  static int32_t revertSign32(uint32_t n) { return int32_t((n >> 1) ^ -(n & 1)); }
  static int64_t revertSign64(uint64_t n) { return int64_t((n >> 1) ^ -(n & 1)); }
  static uint32_t shiftSign32(int32_t n) { return (uint32_t(n) << 1) ^ uint32_t(n >> 31); }
  static uint64_t encodeZigZag64(int64_t n) { return (uint64_t(n) << 1) ^ uint64_t(n >> 63); }

  static int32_t ReadIntCompress(const uint8_t*& at, const uint8_t* end) {
    return revertSign32(uint32_t(readVarint<5>(at, end)));
  }
  static uint64_t readRawVarint64(const uint8_t*& at, const uint8_t* end) { return readVarint<10>(at, end); }

  // A number or float of fixed width.
  template <class T>
  static T ReadFixed(const uint8_t*& at, const uint8_t* end, bool IsLittleEndian) {
    if (end - at < ptrdiff_t(sizeof(T))) [[unlikely]]
      fail();
    uint8_t bytes[sizeof(T)];
    std::memcpy(bytes, at, sizeof(T));
    if (!IsLittleEndian) std::reverse(bytes, bytes + sizeof(T));
    at += sizeof(T);
    return std::bit_cast<T>(bytes);
  }

 private:
  // The last of so many bytes ends the number whatever its top bit.
  template <int kMost>
  [[gnu::always_inline]] static uint64_t readVarint(const uint8_t*& at, const uint8_t* end) {
    uint64_t value = 0;
    for (int shift = 0; shift < 7 * kMost; shift += 7) {
      if (at >= end) [[unlikely]]
        fail();
      const uint8_t byte = *at++;
      value |= uint64_t(byte & 0x7F) << shift;
      if (byte < 0x80) break;
    }
    return value;
  }
  // Apart, so that readers stay small enough to be inlined.
  [[noreturn, gnu::noinline, gnu::cold]] static void fail() { throw OutOfRanceError(); }
};

}  // namespace client
