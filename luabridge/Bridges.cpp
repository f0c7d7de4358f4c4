#include "luabridge/Bridges.h"

#include "luabridge/AppClasses.h"
#include "luabridge/BridgeDebuger.h"
#include "luabridge/FileUtilBridge.h"
#include "luabridge/SettingBridge.h"
#include "luabridge/StringCacheBridge.h"
#include "luabridge/SystemTimerBridge.h"

namespace client {

void bindBridges(LuaState& lua) {
  bindLua<BridgeDebuger>(lua);
  bindLua<CLog>(lua);
  bindLua<ChatCacheUtil>(lua);
  bindLua<CsCallLuaMgr>(lua);
  bindLua<FileUtilBridge>(lua);
  bindLua<FileUtils>(lua);
  bindLua<LoginBridge>(lua);
  bindLua<SettingBridge>(lua);
  bindLua<StringCacheBridge>(lua);
  bindLua<SystemTimerBridge>(lua);
}

}  // namespace client
