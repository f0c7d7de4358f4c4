#include "platform/lua/state.h"

#include <cstdio>
#include <cstdlib>

#include "platform/base/console.h"
#include "platform/lua/call.h"
#include "platform/lua/collections.h"
#include "platform/lua/core.h"
#include "platform/registry/invoke.h"
#include "platform/registry/types.h"

extern "C" {
int luaopen_cjson(lua_State* L);
int luaopen_cjson_safe(lua_State* L);
}

namespace platform {

using detail::LuaCore;

namespace {

// Runs in a fresh machine. Modules come from the program alone: neither files nor native libraries are searched.
constexpr char prepare[] = R"(
local ffi, findModule = require 'ffi', ...
package.path, package.cpath = '', ''
package.loaders = { package.loaders[1], findModule }
package.preload.ffi, package.loaded.ffi = nil, nil
os.is64 = ffi.abi '64bit'

local int64, uint64, pointer = ffi.typeof 'int64_t', ffi.typeof 'uint64_t', ffi.typeof 'int64_t*'
local array = ffi.typeof 'int64_t[1]'
return function(bytes) return ffi.cast(pointer, bytes)[0] end,
       function(v) if ffi.istype(int64, v) or ffi.istype(uint64, v) then return ffi.string(array(v), 8) end end
)";

// The message handler of all calls: adds the trace to the message, which is made a text first.
int addTrace(lua_State* L) {
  const char* message = lua_tostring(L, 1);
  if (!message) {
    if (luaL_callmeta(L, 1, "__tostring") && lua_isstring(L, -1))
      message = lua_tostring(L, -1);
    else
      message = lua_pushfstring(L, "(an error that is a %s)", luaL_typename(L, 1));
  }
  luaL_traceback(L, L, message, 1);
  return 1;
}

// A searcher of package.loaders: returns the compiled module, or why there is none.
int findModule(lua_State* L) {
  auto& core = *static_cast<LuaCore*>(lua_touserdata(L, lua_upvalueindex(1)));
  const char* module = luaL_checkstring(L, 1);
  bool failed = true;
  try {
    std::string path = module;
    for (char& c : path)
      if (c == '.') c = '/';
    if (const auto code = core.loader(path))
      failed = luaL_loadbuffer(L, reinterpret_cast<const char*>(code->data()), code->size(), ("@" + path).c_str()) != 0;
    else {
      lua_pushfstring(L, "\n\tno module '%s'", path.c_str());
      failed = false;
    }
  } catch (const std::exception& e) {
    lua_pushstring(L, e.what());
  }
  if (failed) return lua_error(L);
  return 1;
}

int getField(lua_State* L) {
  lua_gettable(L, 1);
  return 1;
}
int setField(lua_State* L) {
  lua_settable(L, 1);
  return 0;
}

// os.exit: at once. The usual way out would destroy the program's statics under its running threads.
int exitNow(lua_State* L) {
  const int code = lua_isboolean(L, 1) ? !lua_toboolean(L, 1) : int(luaL_optinteger(L, 1, 0));
  std::fflush(nullptr);
  std::_Exit(code);
}

int64_t collections = 0;

// Makes an object that nothing holds, with the metatable on top of the stack. The next cycle of the collector finds it.
void leaveGarbage(lua_State* L) {
  lua_newuserdata(L, 0);
  lua_insert(L, -2);
  lua_setmetatable(L, -2);
  lua_pop(L, 1);
}

// The end of such an object, which leaves the next one unless the machine is closing.
int countCollection(lua_State* L) {
  if (!static_cast<LuaCore*>(lua_touserdata(L, lua_upvalueindex(1)))->main) return 0;
  ++collections;
  if (lua_getmetatable(L, 1)) leaveGarbage(L);
  return 0;
}

void countCollections(LuaCore& core) {
  lua_State* L = core.main;
  lua_newtable(L);
  lua_pushlightuserdata(L, &core);
  lua_pushcclosure(L, &countCollection, 1);
  lua_setfield(L, -2, "__gc");
  leaveGarbage(L);
}

}  // namespace

int64_t luaCollections() { return collections; }

// A vector, a colour, a box, a list ..., as the type wants it; the value itself when it is no table.
static Value valueOf(const TypeInfo& type, const Value& v) {
  const std::shared_ptr<LuaTable> table = v.shared<LuaTable>();
  if (!table || !*table) return v;
  detail::LuaCall call(table->core(), 0);
  table->push(call.L);
  const auto as = [&]<class T>(std::type_identity<T>) { return boxed(readLua<T>(call.context(), -1)); };
  switch (type.kind) {
    case Kind::Vec2:
      return as(std::type_identity<Vec2>());
    case Kind::Vec3:
      return as(std::type_identity<Vec3>());
    case Kind::Vec4:
    case Kind::Quat:
      return as(std::type_identity<Vec4>());
    case Kind::Rect:
      return as(std::type_identity<Rect>());
    case Kind::Color:
    case Kind::Color32:
      return as(std::type_identity<Color>());
    case Kind::List: {
      ValueList list = readLua<ValueList>(call.context(), -1);
      for (Value& each : list) each = valueOf(*type.element, each);
      return list;
    }
    default:
      if (&type == &typeOf<Bounds>()) return boxed(Bounds{table->get<Vec3>("center"), table->get<Vec3>("extents")});
      if (&type == &typeOf<Ray>()) return boxed(Ray{table->get<Vec3>("origin"), table->get<Vec3>("direction")});
      if (&type == &typeOf<Plane>()) return boxed(Plane{table->get<Vec3>("normal"), table->get<float>("distance")});
      return v;
  }
}

LuaState::LuaState() : core_(std::make_shared<LuaCore>()) {
  valueOfTable = &valueOf;
  lua_State* L = luaL_newstate();
  if (!L) throw Error("there is no memory for a Lua machine");
  core_->main = core_->running = L;
  luaL_openlibs(L);
  lua_getglobal(L, "os");
  lua_pushcfunction(L, &exitNow);
  lua_setfield(L, -2, "exit");
  lua_pop(L, 1);
  for (auto [name, open] : {std::pair("cjson", &luaopen_cjson), std::pair("cjson.safe", &luaopen_cjson_safe)}) {
    lua_getfield(L, LUA_REGISTRYINDEX, "_LOADED");
    lua_pushcfunction(L, open);
    lua_call(L, 0, 1);
    lua_setfield(L, -2, name);
    lua_pop(L, 1);
  }

  lua_pushcfunction(L, &addTrace);
  core_->traceback = luaL_ref(L, LUA_REGISTRYINDEX);
  luaL_loadbuffer(L, prepare, sizeof prepare - 1, "=prepare");
  lua_pushlightuserdata(L, core_.get());
  lua_pushcclosure(L, &findModule, 1);
  lua_call(L, 1, 2);
  core_->packInt64 = luaL_ref(L, LUA_REGISTRYINDEX);
  core_->unpackInt64 = luaL_ref(L, LUA_REGISTRYINDEX);
  lua_pushcfunction(L, &getField);
  core_->getField = luaL_ref(L, LUA_REGISTRYINDEX);
  lua_pushcfunction(L, &setField);
  core_->setField = luaL_ref(L, LUA_REGISTRYINDEX);
  detail::openLuaObjects(*core_);
  countCollections(*core_);
  setScripts(&detail::callersStack);
}

LuaState::~LuaState() {
  // Scripts still running would go on in freed memory; their machine is rather lost than freed.
  if (core_->depth == 0) close();
}

void LuaState::close() {
  if (!core_->main) return;
  if (core_->depth) throw Error("a Lua machine cannot close while its scripts run");
  lua_State* L = core_->main;
  core_->main = core_->running = nullptr;  // what the collected objects drop is gone anyway
  lua_close(L);
  core_->loader = nullptr;
  core_->bindings.clear();
}

void LuaState::setLoader(Loader loader) { core_->loader = std::move(loader); }

void LuaState::run(ByteView code, const std::string& name) {
  detail::LuaCall call(*core_, 0);
  // Lua shows a name as it is only behind one of these.
  const std::string shown = name.starts_with('=') || name.starts_with('@') ? name : "=" + name;
  if (luaL_loadbuffer(call.L, reinterpret_cast<const char*>(code.data()), code.size(), shown.c_str()))
    throw LuaError(lua_tostring(call.L, -1));
  call.run(0, 0);
}

void LuaState::require(const std::string& module) { globals().call("require", module); }

LuaTable LuaState::globals() const {
  detail::LuaCall call(*core_, 0);
  lua_pushvalue(call.L, LUA_GLOBALSINDEX);
  return LuaTable(*core_, call.L, -1);
}

LuaTable LuaState::newTable() const {
  detail::LuaCall call(*core_, 0);
  lua_newtable(call.L);
  return LuaTable(*core_, call.L, -1);
}

void LuaState::endFrame() {
  lua_State* L = core_->main;
  if (!L || core_->depth) return;
  for (int ref : core_->dropped) luaL_unref(L, LUA_REGISTRYINDEX, ref);
  core_->dropped.clear();
  if (const int left = lua_gettop(L)) {
    logError("a call into Lua left " + std::to_string(left) + " values on its stack");
    lua_settop(L, 0);
  }
}

}  // namespace platform
