// GameImpl: the shell. It shows the loading screen and starts the start-up, then drives the engine facade and tells the
// scripts of focus, pause and the screen's size.
#pragma once

#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/object/component.h"

namespace client {

class GameImpl final : public Component {
 public:
  static GameImpl* Instance() { return s_Instance.get(); }
  // The interface's anchors move in the next frame in which that is possible.
  bool NeedMoveAnchor = false;
  // Runs the script DynamicMagic.lua.
  void LuaDynamicMagic();

  void onCreated() override;
  void onUpdate() override;
  void onLate() override;
  void onFocus(bool focused) override;
  void onPause(bool paused) override;
  void onQuit() override;
  void onDestroyed() override;
  static void describe(ClassOf<GameImpl>& c);

 private:
  static inline Ref<GameImpl> s_Instance;
  Vec2 lastScreen{0, 0};
  bool needUpdateAnchors = false;
};

}  // namespace client
