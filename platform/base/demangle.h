// Names of symbols and of `typeid`s as people write them.
//
//   demangled(typeid(Mesh).name())      // "platform::Mesh"
#pragma once

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <string>

namespace platform {

// Any other text stays as it is.
inline std::string demangled(const char* name) {
  const std::unique_ptr<char, void (*)(void*)> text(abi::__cxa_demangle(name, nullptr, nullptr, nullptr), &std::free);
  return text ? text.get() : name;
}

}  // namespace platform
