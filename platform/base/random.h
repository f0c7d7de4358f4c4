// Random numbers of the game. Any thread; each thread has its own sequence.
#pragma once

#include <cstdint>

#include "platform/base/math.h"

namespace platform {

// Starts the calling thread's sequence anew: the same seed gives the same numbers.
void seedRandom(uint64_t seed);

// Uniform in 0..1, both ends included.
float randomFloat();
// Uniform between the two, both included, in either order.
float randomFloat(float from, float to);
// From `from` up to but not including `to`; `from` when the range is empty.
int32_t randomInt(int32_t from, int32_t to);

}  // namespace platform
