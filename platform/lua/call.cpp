/*
 * Carries calls from the program into Lua and keeps hold of Lua values between calls. A LuaCall
 * notes the height of the stack and puts the traceback function on top, the caller pushes a
 * function with its arguments, and run() turns a failure into LuaError. Field access stays raw
 * while no metatable can interfere and otherwise goes through run() too. LuaRef keeps its value in
 * the registry, so the value outlives the stack it came from.
 */
#include "platform/lua/call.h"

namespace platform {

namespace detail {

// Script in program in script ...: far more than a game needs, and less than the stack has room for.
constexpr int deepestCalls = 100;

static lua_State* runningState(const LuaCore& core) {
  if (!core.main) throw NullReference("the Lua machine is closed");
  return core.running;
}

LuaCall::LuaCall(LuaCore& core, int arguments) : L(runningState(core)), core_(core), top_(lua_gettop(L)) {
  // With 100 runs nested the next LuaCall is refused, even one that would only read a field. This
  // comes before the first push, because the destructor does not run when the constructor throws.
  if (core.depth >= deepestCalls || !lua_checkstack(L, arguments + 8))
    throw Error("scripts and the program call each other too deeply");
  lua_rawgeti(L, LUA_REGISTRYINDEX, core.traceback);
}

void LuaCall::run(int arguments, int results) {
  ++core_.depth;
  const int status = lua_pcall(L, arguments, results, top_ + 1);
  --core_.depth;
  core_.running = L;  // a coroutine that the call ended in is no longer running
  if (status) {
    size_t size = 0;
    const char* text = lua_tolstring(L, -1, &size);
    // The error value can be a table or nil, for which lua_tolstring gives null.
    throw LuaError(text ? std::string(text, size) : "a script failed without a message");
  }
}

static bool hasMetatable(lua_State* L, int at) {
  if (!lua_getmetatable(L, at)) return false;
  lua_pop(L, 1);
  return true;
}

void pushLuaField(LuaCall& call, const LuaTable& table, std::string_view name) {
  lua_State* L = call.L;
  table.push(L);
  lua_pushlstring(L, name.data(), name.size());
  lua_rawget(L, -2);
  if (!lua_isnil(L, -1) || !hasMetatable(L, -2)) return lua_remove(L, -2);
  // The metatable may run scripts.
  lua_pop(L, 2);
  lua_rawgeti(L, LUA_REGISTRYINDEX, table.core().getField);
  table.push(L);
  lua_pushlstring(L, name.data(), name.size());
  call.run(2, 1);
}

void setLuaField(LuaCall& call, const LuaTable& table, std::string_view name) {
  lua_State* L = call.L;
  table.push(L);
  const bool mayRunScripts = hasMetatable(L, -1);
  if (mayRunScripts) {
    lua_rawgeti(L, LUA_REGISTRYINDEX, table.core().setField);
    lua_insert(L, -2);
  }
  lua_pushlstring(L, name.data(), name.size());
  // The value still lies below what was pushed since: under function, table and name it is at -4,
  // under table and name at -3.
  lua_pushvalue(L, mayRunScripts ? -4 : -3);
  if (mayRunScripts)
    call.run(3, 0);
  else
    lua_rawset(L, -3);
}

void pushLuaFunction(LuaCall& call, const LuaTable& table, std::string_view name) {
  pushLuaField(call, table, name);
  if (lua_isnil(call.L, -1)) throw NullReference("there is no Lua function \"" + std::string(name) + "\"");
  if (!lua_isfunction(call.L, -1))
    throw InvalidCast("\"" + std::string(name) + "\" is a " + luaL_typename(call.L, -1) + ", no function");
}

}  // namespace detail

LuaRef::LuaRef(detail::LuaCore& core, lua_State* L, int at) {
  lua_pushvalue(L, at);
  const int ref = luaL_ref(L, LUA_REGISTRYINDEX);
  held_ = std::make_shared<detail::LuaHeld>(core.shared_from_this(), ref);
}

// False for a reference that holds nothing and also once the machine is closed: held_ keeps the
// core itself alive, but its main is null then.
LuaRef::operator bool() const { return held_ && held_->core->main; }

const void* LuaRef::id() const {
  if (!*this) return nullptr;
  lua_State* L = held_->core->running;
  push(L);
  const void* id = lua_topointer(L, -1);
  lua_pop(L, 1);
  return id;
}

void LuaRef::push(lua_State* L) const {
  if (!*this) throw NullReference("there is no such Lua table or function");
  lua_rawgeti(L, LUA_REGISTRYINDEX, held_->ref);
}

detail::LuaCore& LuaRef::core() const {
  if (!*this) throw NullReference("there is no such Lua table or function");
  return *held_->core;
}

}  // namespace platform
