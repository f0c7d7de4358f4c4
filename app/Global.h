// Global: what the whole app knows about this run. Main thread.
#pragma once

#include <memory>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

class EngineBridge;
class SystemTimerBridge;

class Global {
 public:
  // The engine facade: none before the engine starts.
  static inline std::shared_ptr<EngineBridge> m_Engine;

  // The managers that the scripts need, just before they start: timers, global events, the game connection.
  static void Init();
  static void Exit();
  static inline SystemTimerBridge* timerBridge = nullptr;
  // Milliseconds since Init; 0 before it.
  static double stopWatch();

  // Scripts lie unpacked in files instead of memory.
  static bool LowMemMode();

  // The interface's last click: pixels of its camera.
  static inline Vec3 lastClickPosition{0, 0, 0};
  // The player has come as far as choosing a server.
  static bool HasEnterSelectServer() { return s_hasEnterSelectServer; }
  static void setHasEnterSelectServer(bool has);
  // The player has entered the game's world.
  static inline bool isEnterGame = false;
  // The screen may be dimmed to save energy.
  static inline bool isLowBrightness = false;
  // The display's long and short side, in pixels.
  static inline Vec2 originalScreenSize{0, 0};
  // The player is leaving.
  static inline bool isQuitGame = false;

 private:
  static inline bool s_hasEnterSelectServer = false;
};

}  // namespace client
