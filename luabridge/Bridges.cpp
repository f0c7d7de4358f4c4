#include "luabridge/Bridges.h"

#include "luabridge/AppClasses.h"
#include "luabridge/BridgeDebuger.h"
#include "luabridge/CommonBridge.h"
#include "luabridge/FileUtilBridge.h"
#include "luabridge/HttpBridge.h"
#include "luabridge/PhoneBridges.h"
#include "luabridge/SettingBridge.h"
#include "luabridge/SocketBridge.h"
#include "luabridge/StringCacheBridge.h"
#include "luabridge/SyloSDKBridge.h"
#include "luabridge/SystemTimerBridge.h"
#include "net/ProtoBridge.h"

namespace client {

void bindBridges(LuaState& lua) {
  bindLua<BridgeDebuger>(lua);
  bindLua<BuildConfig>(lua);
  bindLua<CLog>(lua);
  bindLua<ChatCacheUtil>(lua);
  bindLua<CsCallLuaMgr>(lua);
  bindLua<ClickStreamType>(lua);
  bindLua<CommonBridge>(lua);
  bindLua<FileUtilBridge>(lua);
  bindLua<FileUtils>(lua);
  bindLua<HttpBridge>(lua);
  bindLua<LogCatch>(lua);
  bindLua<LoginBridge>(lua);
  bindLua<LuaArrAccessAPI>(lua);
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
}

}  // namespace client
