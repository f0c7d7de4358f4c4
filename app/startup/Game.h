// Game: the first component of the start scene, on the object "Game". It waits for the platform's SDK, then adds the
// shell, which starts everything else.
#pragma once

#include <chrono>
#include <string>

#include "core/Platform.h"
#include "platform/object/component.h"

namespace client {

class Game final : public Component {
 public:
  static Game* Instance() { return s_Instance.get(); }
  // The whole start-up is done: from now on the scripts hear of the focus.
  static inline bool EngineStart = false;

  // Whether there are scripts at all.
  bool UseLuaScript = true;
  // The team's latest tables, for CenterDataStep, which switches this off.
  bool UseCenterData = false;
  std::string CenterDataUrl;

  // Repairs of the downloaded resources; the outcome is logged.
  static void LiteCheck();
  static void DeepCheck();

  void onCreated() override;
  void onUpdate() override;
  static void describe(ClassOf<Game>& c);

 private:
  static inline Ref<Game> s_Instance;
  std::chrono::system_clock::time_point startTime;
  bool sdkReady = false;
};

}  // namespace client
