// Floats to whole numbers. Each function says how it rounds; none of them overflows: beyond the range the nearest end
// is the answer, and 0 for not-a-number.
#pragma once

#include <cstdint>

namespace platform {

int32_t truncate(double v);       // towards zero
int32_t floorToInt(double v);     // down
int32_t roundHalfEven(double v);  // 0.5 -> 0, 1.5 -> 2, 2.5 -> 2
int32_t roundHalfUp(double v);    // floor(v + 0.5): -0.5 -> 0, 0.5 -> 1
int32_t roundHalfAway(double v);  // -0.5 -> -1, 0.5 -> 1

uint32_t truncateUnsigned(double v);
int64_t truncateLong(double v);

// Throws OutOfRange for a value that does not fit after rounding half to even.
int32_t checkedInt(double v);

// Shifts whose count is taken modulo 32.
constexpr int32_t shiftLeft(int32_t v, int32_t count) { return int32_t(uint32_t(v) << (count & 31)); }
constexpr int32_t shiftRight(int32_t v, int32_t count) { return v >> (count & 31); }
constexpr uint32_t shiftLeft(uint32_t v, int32_t count) { return v << (count & 31); }
constexpr uint32_t shiftRight(uint32_t v, int32_t count) { return v >> (count & 31); }

}  // namespace platform
