// What the frame loop and the configuration ask of the layers above. Each is filled by its owner at start; an empty
// one does nothing and answers nothing.
#pragma once

#include <cstdint>
#include <string>

#include "core/Platform.h"
#include "platform/base/delegate.h"

namespace platform {
class LuaState;
}

namespace client {

struct Hooks {
  // The player has chosen to quit: managers that need no cleaning up are left as they are.
  Delegate<bool()> isQuitGame;
  // The scripts' share of the frame, before and after the managers' update. Times in seconds: when the frame began
  // since the program started, engine time, this frame's delta.
  Delegate<void(float realTime, float time, float dTime)> luaUpdatePre, luaUpdate;
  // Tells the scripts a new quality level, 0..2.
  Delegate<void(int32_t level)> luaQualityLevel;
  // Allows or forbids a post effect in a camera world.
  Delegate<void(int32_t world, int32_t postEffect, bool allow)> allowPostEffect;
  // Whole milliseconds between the last two updates of the timer bridge.
  Delegate<double()> timerDistance;
  // A line for the app's log file.
  Delegate<void(const std::string& text)> appLog;
  // Makes the classes that scripts call known to a new machine.
  Delegate<void(LuaState& lua)> bindBridges;
};
inline Hooks& hooks() {
  static Hooks all;
  return all;
}

}  // namespace client
