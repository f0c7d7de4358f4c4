// BridgeDebuger: the scripts' lines in the console. Information lines appear only while EnableLog is on.
#pragma once

#include "core/Platform.h"
#include "platform/lua/bind.h"

namespace client {

struct BridgeDebuger {
  static inline bool EnableLog = false;
  static inline bool LOG_MESSAGE = false;  // the scripts' own switch
};

void describe(LuaClass<BridgeDebuger>& c);

}  // namespace client
