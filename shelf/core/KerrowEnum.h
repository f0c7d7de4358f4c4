// KerrowEnum: base of an enumeration whose members are objects. In debug mode a number that its class has given to
// another member is logged.
//
//   struct Weather : KerrowEnum {
//     explicit Weather(int32_t val) : KerrowEnum("Weather", val) {}
//   };
//
// Main thread only.
#pragma once

#include <set>
#include <string>
#include <utility>

#include "core/config/GlobalConfig.h"
#include "platform/base/log.h"

namespace client {

struct KerrowEnum {
  const int32_t Val;

 protected:
  KerrowEnum(const std::string& className, int32_t val) : Val(val) {
    static std::set<std::pair<std::string, int32_t>> seen;
    if (GlobalConfig::UseDebug() && !seen.emplace(className, val).second) logError("枚举有重复的数据定义" + className);
  }
};

}  // namespace client
