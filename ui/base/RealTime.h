// RealTime: the clock of the interface, which runs on while the game's time is slowed or stands still.
#pragma once

#include "platform/app/time.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

class RealTime : public StreamDataBehaviour {
 public:
  static float time() { return float(unscaledTime()); }
  static float deltaTime() { return unscaledDeltaTime(); }

  static void describe(ClassOf<RealTime>& c);
};

}  // namespace client
