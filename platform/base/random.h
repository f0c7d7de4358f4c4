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

// A sequence of its own, for what has to come out the same whatever else draws numbers. Small enough to be made for a
// single number: neighbouring states give unrelated ones.
struct RandomSequence {
  uint64_t state = 0;

  // SplitMix64.
  uint32_t next() {
    uint64_t z = state += 0x9E3779B97F4A7C15u;
    z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9u;
    z = (z ^ z >> 27) * 0x94D049BB133111EBu;
    return uint32_t((z ^ z >> 31) >> 32);
  }
  // Uniform in 0..1, both ends included; 24 bits are what a float between them holds.
  float nextFloat() { return float(next() >> 8) / float(0xFFFFFF); }
  float nextFloat(float from, float to) { return from + (to - from) * nextFloat(); }
};

}  // namespace platform
