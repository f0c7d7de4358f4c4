// The folder's classes that scripts and tools find by name.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/Platform.h"
#include "platform/base/text.h"
#include "platform/registry/registry.h"

namespace client {

void registerCoreClasses();

// In a class's description: opens many static variables, each under its own name.
#define OPEN_VARIABLES(c, ...) openVariables(c, #__VA_ARGS__, __VA_ARGS__)

template <class T, class... V>
void openVariables(ClassOf<T>& c, std::string_view names, V&... variables) {
  const std::vector<std::string> each = split(names, ", ", Empty::Drop);
  size_t i = 0;
  (c.var(each[i++].c_str(), &variables), ...);
}

}  // namespace client
