/*
 * Gives scripts a userdata that points at a container of the program without owning it, and routes
 * their indexing, assignment, length and calls to the functions in LuaShared.
 */
#include "platform/lua/shared.h"

namespace platform::detail {
namespace {

constexpr const char* metatableName = "shared list";

template <auto LuaShared::* operation, int results>
int run(lua_State* L) {
  const auto& shared = *static_cast<const LuaShared*>(luaL_checkudata(L, 1, metatableName));
  try {
    (shared.*operation)({L, *static_cast<LuaCore*>(lua_touserdata(L, lua_upvalueindex(1)))}, shared.container);
    return results;
  } catch (const std::exception& e) {
    luaL_where(L, 1);
    lua_pushstring(L, e.what());
    lua_concat(L, 2);
  }
  // Raised out here because lua_error doesn't return: the handler has ended and e is destroyed by
  // now.
  return lua_error(L);
}

}  // namespace

void pushLuaShared(const LuaContext& c, const LuaShared& shared) {
  static constexpr luaL_Reg operations[] = {{"__index", &run<&LuaShared::index, 1>},
                                            {"__newindex", &run<&LuaShared::assign, 0>},
                                            {"__len", &run<&LuaShared::length, 1>},
                                            {"__call", &run<&LuaShared::copy, 1>},
                                            {}};
  growLuaStack(c.L);
  new (lua_newuserdata(c.L, sizeof shared)) LuaShared(shared);
  // True only the first time in a machine; later userdata share this metatable.
  if (luaL_newmetatable(c.L, metatableName)) {
    lua_pushlightuserdata(c.L, &c.core);
    luaL_setfuncs(c.L, operations, 1);
  }
  lua_setmetatable(c.L, -2);
}

void copyLuaShared(const LuaContext& c, int at) {
  const auto* shared = static_cast<const LuaShared*>(luaL_testudata(c.L, at, metatableName));
  if (!shared) return;
  shared->copy(c, shared->container);
  // Needs `at` counted from the bottom: -1 would now mean the copy itself, and the shared list
  // would stay.
  lua_replace(c.L, at);
}

}  // namespace platform::detail
