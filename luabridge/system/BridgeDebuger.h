// BridgeDebuger: the scripts' lines in the console. Information lines appear only while EnableLog is on.
#pragma once

#include <string_view>

#include "core/Platform.h"
#include "platform/lua/bind.h"

namespace client {

class BridgeDebuger {
 public:
  static inline bool EnableLog = false;
  static inline bool LOG_MESSAGE = false;  // the scripts' own switch

  static void Log(std::string_view str, bool needLog);
  // An information line that consoles with colours show in red.
  static void LogWarning(std::string_view str);
  static void LogError(std::string_view str);
  // Silences the whole console, for every part of the program.
  static void SetCorvaLoggerEnable(bool enable);
};

void describe(LuaClass<BridgeDebuger>& c);

}  // namespace client
