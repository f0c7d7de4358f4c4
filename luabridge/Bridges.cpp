/*
 * Registers the script-callable classes in one LuaState, first group by group through other bind
 * functions and then class by class through bindLua. Nothing is remembered between calls, so each
 * machine needs its own call of bindBridges.
 */
#include "luabridge/Bridges.h"

#include "core/storage/SettingBridge.h"
#include "engine/lua/SystemTimerBridge.h"
#include "luabridge/input/Bridges.h"
#include "luabridge/system/AppClasses.h"
#include "luabridge/system/BridgeDebuger.h"
#include "luabridge/system/CommonBridge.h"
#include "luabridge/system/FileUtilBridge.h"
#include "luabridge/system/HttpBridge.h"
#include "luabridge/system/PhoneBridges.h"
#include "luabridge/system/SocketBridge.h"
#include "luabridge/system/StringCacheBridge.h"
#include "luabridge/system/SyloSDKBridge.h"
#include "luabridge/widgets/Bridges.h"
#include "net/ProtoBridge.h"
#include "platform/lua/catalogue.h"

namespace client {

// Defined elsewhere in this namespace. A definition with a different signature would be another
// overload, and the call below would then fail to link.
void bindControlBridges(LuaState& lua);
void bindNodeBridges(LuaState& lua);
void bindListBridges(LuaState& lua);
void bindWorldBridges(LuaState& lua);

void bindBridges(LuaState& lua) {
  bindInputBridges(lua);
  bindWidgetBridges(lua);
  bindControlBridges(lua);
  bindNodeBridges(lua);
  bindListBridges(lua);
  bindWorldBridges(lua);
  // A class that is missing from this list causes no compile error here; scripts just don't get it
  // from this function. The type must be declared by one of the includes above.
  bindLua<BridgeDebuger>(lua);
  bindLua<BuildConfig>(lua);
  bindLua<CLog>(lua);
  bindLua<ChatCacheUtil>(lua);
  bindLua<CsCallLuaMgr>(lua);
  bindLua<ClickStreamType>(lua);
  bindLua<CommonBridge>(lua);
  bindLua<CustomSingleton>(lua);
  bindLua<FileUtilBridge>(lua);
  bindLua<FileUtils>(lua);
  bindLua<HttpBridge>(lua);
  bindLua<LogCatch>(lua);
  bindLua<LoginBridge>(lua);
  bindLua<LuaArrAccess>(lua);
  bindLua<LuaArrAccessAPI>(lua);
  bindLua<MonoParams>(lua);
  bindLua<PhoneHelperBridge>(lua);
  bindLua<PhoneReceiverBridge>(lua);
  bindLua<ProtoBridge>(lua);
  bindLua<SettingBridge>(lua);
  bindLua<SocketBridge>(lua);
  bindLua<SplitPackageConst>(lua);
  bindLua<StartConfig>(lua);
  bindLua<StringCacheBridge>(lua);
  bindLua<SyloSDKBridge>(lua);
  bindLua<SystemTimerBridge>(lua);
  // Only whether the variable is set counts, not its value: even "0" binds the catalogue.
  if (std::getenv("CLIENT_TOUR")) bindCatalogue(lua);
}

}  // namespace client
