// BridgeDebuger: the scripts' lines for the console. Information appears only while EnableLog is set, errors always.
#pragma once

#include <string>

#include "core/Platform.h"
#include "platform/base/log.h"

namespace client {

struct BridgeDebuger {
  static inline bool EnableLog = false;
  static inline bool LOG_MESSAGE = false;  // a switch of the scripts' own

  static void Log(const std::string& str, bool needLog) {
    if (needLog && EnableLog) logInfo(str);
  }
  // An information line too, which consoles that know colours show in red.
  static void LogWarning(const std::string& str) { Log("<color=red>WARNING:" + str + "</color>", true); }
  static void LogError(const std::string& str) { logError(str); }
  // The whole program's console.
  static void SetCorvaLoggerEnable(bool enable) { setLogEnabled(enable); }
};

}  // namespace client
