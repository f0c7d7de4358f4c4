// SocketBridge: the scripts' connections to the game server, which belong to ByteSocketManager.
#pragma once

#include "core/Platform.h"
#include "platform/lua/bind.h"

namespace client {

struct SocketBridge {};
void describe(LuaClass<SocketBridge>& c);

}  // namespace client
