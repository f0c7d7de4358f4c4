// How often the garbage of the scripts has been collected, for the developers' overlay. Main thread only.
#pragma once

#include <cstdint>

namespace platform {

// Whole cycles of all Lua machines since the program started.
int64_t luaCollections();

}  // namespace platform
