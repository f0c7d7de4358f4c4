// Four floats that are computed with at once; the compiler knows how on every processor.
#pragma once

#include <cstring>

#include "platform/base/math.h"

namespace platform {

using Four = float __attribute__((vector_size(16)));

// Copies that compile to one instruction, wherever the floats lie.
inline Four load(const Vec4& v) {
  Four out;
  std::memcpy(&out, &v, sizeof out);
  return out;
}
inline void store(float* to, Four v) { std::memcpy(to, &v, sizeof v); }

}  // namespace platform
