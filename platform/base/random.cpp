#include "platform/base/random.h"

#include <random>
#include <utility>

namespace platform {

static thread_local uint64_t state = std::random_device{}() * 0x9E3779B97F4A7C15u;

// SplitMix64.
static uint32_t next() {
  uint64_t z = state += 0x9E3779B97F4A7C15u;
  z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9u;
  z = (z ^ z >> 27) * 0x94D049BB133111EBu;
  return uint32_t((z ^ z >> 31) >> 32);
}

void seedRandom(uint64_t seed) { state = seed; }

// 24 bits are what a float between 0 and 1 holds.
float randomFloat() { return float(next() >> 8) / float(0xFFFFFF); }

float randomFloat(float from, float to) { return from + (to - from) * randomFloat(); }

int32_t randomInt(int32_t from, int32_t to) {
  if (to <= from) return from;
  const uint64_t range = uint32_t(to) - uint32_t(from);
  return int32_t(uint32_t(from) + uint32_t(range * next() >> 32));
}

}  // namespace platform
