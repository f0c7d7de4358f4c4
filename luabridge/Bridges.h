// The classes of this folder, which scripts call. A new bridge class adds its line to the list in Bridges.cpp.
#pragma once

#include "core/Platform.h"

namespace platform {
class LuaState;
}

namespace client {

// Makes all of them callable in this machine; before any script runs.
void bindBridges(LuaState& lua);

}  // namespace client
