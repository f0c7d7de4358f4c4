// ParticleSystemProxy: makes it rain or snow more, or less.
#pragma once

#include "core/Platform.h"

namespace platform {
class ParticleSystem;
}

namespace client {

struct ParticleSystemProxy {
  // So many particles a second, 0 to 110. False, with an error, for other numbers and for a rate that is no constant.
  static bool SetROTConst(ParticleSystem* ps, float val);
};

}  // namespace client
