// KeyedValues: values by key, a table for scripts. A Value holds them by shared_ptr.
#pragma once

#include <utility>
#include <vector>

#include "platform/base/value.h"

namespace platform {

// In the order of the map that they come from.
struct KeyedValues : std::vector<std::pair<Value, Value>> {};

}  // namespace platform
