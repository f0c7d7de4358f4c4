// RealTime: the clock of the interface, which runs on while the game's time is slowed or stands still.
#pragma once

#include <algorithm>

#include "platform/app/time.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

class RealTime : public StreamDataBehaviour {
 public:
  static float time() { return float(unscaledTime()); }
  static float deltaTime() { return unscaledDeltaTime(); }
  // What the last frame took beyond a tenth of a second. A finger that is found lifted after it isn't charged with
  // that.
  static float stall() { return std::max(deltaTime() - 0.1f, 0.f); }

  static void describe(ClassOf<RealTime>& c);
};

}  // namespace client
