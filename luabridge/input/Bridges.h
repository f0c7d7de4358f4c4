// The bridges through which scripts hear of the player's input: on the interface, on the world, and as gestures.
#pragma once

#include "luabridge/Bridges.h"

namespace client {

void bindInputBridges(LuaState& lua);

// A line a file.
void bindEventListenerBridge(LuaState& lua);
void bindUICameraBridge(LuaState& lua);
void bindTouchBridges(LuaState& lua);
void bindGestureBridges(LuaState& lua);
void bindJoystickBridge(LuaState& lua);

}  // namespace client
