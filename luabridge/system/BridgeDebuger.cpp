#include "luabridge/system/BridgeDebuger.h"

#include "platform/base/console.h"
#include "platform/base/log.h"

namespace client {

static void Log(std::string_view str, bool needLog) {
  const LogAs answer(LogOrigin::Answer);
  if (needLog && BridgeDebuger::EnableLog) logInfo(str);
}

void describe(LuaClass<BridgeDebuger>& c) {
  c.name("luaBridge.log.BridgeDebuger");
  c.fn("Log", &Log);
  // An information line that consoles with colours show in red.
  c.fn("LogWarning", [](std::string_view str) { Log("<color=red>WARNING:" + std::string(str) + "</color>", true); });
  c.fn("LogEditWarning", [](std::string_view) {});  // speaks only in the editor
  c.fn("LogError", &logError);
  c.fn("SetCorvaLoggerEnable", &setLogEnabled);  // for every part of the program
  c.var("EnableLog", &BridgeDebuger::EnableLog).var("LOG_MESSAGE", &BridgeDebuger::LOG_MESSAGE);
}

}  // namespace client
