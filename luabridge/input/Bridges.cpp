/*
 * Registers the input bridges with a Lua state by calling each one's binder.
 */
#include "luabridge/input/Bridges.h"

namespace client {

void bindInputBridges(LuaState& lua) {
  bindEventListenerBridge(lua);
  bindUICameraBridge(lua);
  bindTouchBridges(lua);
  bindGestureBridges(lua);
  bindJoystickBridge(lua);
}

}  // namespace client
