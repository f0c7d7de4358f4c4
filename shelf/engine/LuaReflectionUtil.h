// LuaReflectionUtil: asks the scripts about their classes and objects, for tools that look into a running game. The
// answers come from the scripts' module GameSystem.Util.LuaReflectionUtil.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/Platform.h"
#include "platform/lua/ref.h"

namespace client {

class LuaReflectionUtil {
 public:
  // Loads the module; before any other call. Later calls do nothing.
  static void TestLuaInit();

  // Classes by their full names.
  static LuaTable CreateInstance(std::string_view className);
  static LuaTable GetType(std::string_view className);
  static std::string GetObjTypeName(const LuaTable& object, bool allClasses);
  static std::vector<std::string> GetTableKeys(const LuaTable& table, bool tables, bool functions, bool others);
  // Nothing when it is no 64-bit number.
  static std::optional<int64_t> ToLong(const LuaTable& value);

 private:
  static inline LuaTable s_module;
};

}  // namespace client
