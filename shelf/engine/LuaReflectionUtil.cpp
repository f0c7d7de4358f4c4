/*
 * Forwards questions to functions of the same names in a Lua table, which TestLuaInit gets from
 * the scripts' own require. The other methods call through that table without checking that it is
 * there.
 */
#include "shelf/engine/LuaReflectionUtil.h"

#include "engine/lua/LuaSingleton.h"
#include "platform/lua/call.h"

namespace client {

void LuaReflectionUtil::TestLuaInit() {
  if (s_module) return;
  LuaSingleton* host = LuaSingleton::Inst();
  if (!host || !host->lua()) throw NullReference("the scripts are not loaded");
  s_module = host->lua()->globals().call<LuaTable>("require", "GameSystem.Util.LuaReflectionUtil");
}

LuaTable LuaReflectionUtil::CreateInstance(std::string_view className) {
  return s_module.call<LuaTable>("CreateInstance", className);
}
LuaTable LuaReflectionUtil::GetType(std::string_view className) {
  return s_module.call<LuaTable>("GetType", className);
}
std::string LuaReflectionUtil::GetObjTypeName(const LuaTable& object, bool allClasses) {
  return s_module.call<std::string>("GetObjTypeName", object, allClasses);
}
std::vector<std::string> LuaReflectionUtil::GetTableKeys(const LuaTable& table, bool tables, bool functions,
                                                         bool others) {
  return s_module.call<std::vector<std::string>>("GetTableKeys", table, tables, functions, others);
}

std::optional<int64_t> LuaReflectionUtil::ToLong(const LuaTable& value) {
  // Whether it is one, its high and its low half.
  const auto parts = s_module.call<std::vector<uint32_t>>("ToLong", value);
  // The flag is looked at before the count, so a lone 0 is a valid answer for "no number".
  if (parts.empty() || !parts[0]) return {};
  if (parts.size() < 3) throw OutOfRange("ToLong gives 3 numbers");
  // Both halves are unsigned, so a low half with its top bit set leaves the high one alone: 1 and
  // 2 give 4294967298.
  return int64_t(uint64_t(parts[1]) << 32 | parts[2]);
}

}  // namespace client
