// How much there is that moves, in all worlds, as developers and scripts ask for it.
#pragma once

#include <cstdint>

namespace client {

struct MovingCounts {
  int32_t AnimObjectNums = 0;                        // engine objects that play animations
  int32_t BoneNums = 0, BoneObjectNums = 0;          // of so many skins
  int32_t ParticleNums = 0, ParticleObjectNums = 0;  // of so many systems
  int32_t EmiterNums = 0;                            // those of them that emit

  static MovingCounts now();
};

}  // namespace client
