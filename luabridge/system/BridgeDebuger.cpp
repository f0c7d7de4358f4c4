#include "luabridge/system/BridgeDebuger.h"

#include "platform/base/console.h"
#include "platform/base/log.h"

namespace client {

void BridgeDebuger::Log(std::string_view str, bool needLog) {
  const LogAs answer(LogOrigin::Answer);
  if (needLog && EnableLog) logInfo(str);
}

void BridgeDebuger::LogWarning(std::string_view str) {
  Log("<color=red>WARNING:" + std::string(str) + "</color>", true);
}

void BridgeDebuger::LogError(std::string_view str) { logError(str); }

void BridgeDebuger::SetCorvaLoggerEnable(bool enable) { setLogEnabled(enable); }

void describe(LuaClass<BridgeDebuger>& c) {
  c.name("luaBridge.log.BridgeDebuger");
  c.fn("Log", &BridgeDebuger::Log);
  c.fn("LogWarning", &BridgeDebuger::LogWarning);
  c.fn("LogEditWarning", [](std::string_view) {});  // speaks only in the editor
  c.fn("LogError", &BridgeDebuger::LogError);
  c.fn("SetCorvaLoggerEnable", &BridgeDebuger::SetCorvaLoggerEnable);
  c.var("EnableLog", &BridgeDebuger::EnableLog).var("LOG_MESSAGE", &BridgeDebuger::LOG_MESSAGE);
}

}  // namespace client
