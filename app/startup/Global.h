// Global: what the whole app knows about this run. Main thread.
#pragma once

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

class Global {
 public:
  // The player has entered the game's world.
  static inline bool isEnterGame = false;
  // The screen may be dimmed to save energy.
  static inline bool isLowBrightness = false;
  // The display's long and short side, in pixels.
  static inline Vec2 originalScreenSize{0, 0};
};

}  // namespace client
