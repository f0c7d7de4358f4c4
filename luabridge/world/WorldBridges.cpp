// The classes of this folder: figures, maps, effects and sounds.
#include "core/Platform.h"

namespace platform {
// Naming the class is enough, as it is only passed on by reference.
class LuaState;
}

namespace client {

// These are declared by hand, so a signature that differs from its definition shows up only when
// linking.
void bindAnchorBridges(LuaState& lua);
void bindCutSceneBridge(LuaState& lua);
void bindDisplayBridge(LuaState& lua);
void bindElementBridges(LuaState& lua);
void bindEngineBridge(LuaState& lua);
void bindFightBridges(LuaState& lua);
void bindPhotoBridge(LuaState& lua);
void bindSceneBridges(LuaState& lua);
void bindSoundBridges(LuaState& lua);
void bindStageBridges(LuaState& lua);

// A new bridge needs a call here besides its declaration; without the call it compiles, but this
// function doesn't register it.
void bindWorldBridges(LuaState& lua) {
  bindAnchorBridges(lua);
  bindCutSceneBridge(lua);
  bindDisplayBridge(lua);
  bindElementBridges(lua);
  bindEngineBridge(lua);
  bindFightBridges(lua);
  bindPhotoBridge(lua);
  bindSceneBridges(lua);
  bindSoundBridges(lua);
  bindStageBridges(lua);
}

}  // namespace client
