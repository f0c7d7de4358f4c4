// StartConfig: what the server announced at the start, above all the versions that the start-up updates to. Scripts
// read and write all of it. Main thread.
#pragma once

#include <chrono>
#include <cstdint>
#include <string>

#include "core/Platform.h"

namespace platform {
template <class T>
class ClassOf;
}

namespace client {

class StartConfig {
 public:
  static inline int32_t codeVersion = 0, tarvicVersion = 0, csvVersion = 0, resVersion = 0, luaVersion = 0,
                        skinVersion = 0;
  static inline std::string appVersionStr = "0", minAppVersion, serverVersion;
  static inline std::string content;  // as it came
  // A line of it, by its key; "" when it is missing.
  static std::string Value(const std::string& key);
  static inline int32_t tag = 0;
  static inline std::string language;  // those to choose from, "zh|中文;english|English"; empty: nothing is translated
  static inline bool loadedConfig = false;
  static inline int32_t _isInKaoShiTime = -1;  // not asked yet

  // A store reviews this build.
  static bool InKaoShiTime();
  // By this clock. One that is earlier than the build itself is wrong, and must not keep updates away.
  static bool InKaoShiTimeAt(std::chrono::system_clock::time_point now);
  // The same, or not known yet: the loading screen shows no bar.
  static bool IsKaoShiDefault() { return InKaoShiTime() || !loadedConfig; }
  static bool IsKaoShi() { return false; }
  // Equal but for blanks, tabs and line ends.
  static bool CompareServerVersion(const std::string& a, const std::string& b);

  static void describe(ClassOf<StartConfig>& c);
};

}  // namespace client
