#include "luabridge/Bridges.h"

#include "luabridge/BridgeDebuger.h"
#include "luabridge/StringCacheBridge.h"
#include "luabridge/SystemTimerBridge.h"

namespace client {

void bindBridges(LuaState& lua) {
  bindLua<BridgeDebuger>(lua);
  bindLua<StringCacheBridge>(lua);
  bindLua<SystemTimerBridge>(lua);
}

}  // namespace client
