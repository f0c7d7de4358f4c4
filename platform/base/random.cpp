/*
 * Draws from one sequence per thread, which starts from random_device unless seedRandom sets it.
 */
#include "platform/base/random.h"

#include <random>

namespace platform {

static thread_local RandomSequence sequence{std::random_device{}() * 0x9E3779B97F4A7C15u};

void seedRandom(uint64_t seed) { sequence.state = seed; }

float randomFloat() { return sequence.nextFloat(); }

float randomFloat(float from, float to) { return sequence.nextFloat(from, to); }

int32_t randomInt(int32_t from, int32_t to) {
  if (to <= from) return from;
  // Unsigned, so even the full span of int32_t fits. The draw scales it: range 10 and draw 2^31
  // give 5.
  const uint64_t range = uint32_t(to) - uint32_t(from);
  return int32_t(uint32_t(from) + uint32_t(range * sequence.next() >> 32));
}

}  // namespace platform
