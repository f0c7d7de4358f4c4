// What the files of the Lua layer share; callers need only state.h, call.h and bind.h.
#pragma once

#include <deque>
#include <lua.hpp>
#include <typeindex>
#include <unordered_map>

#include "platform/base/value.h"
#include "platform/lua/state.h"

namespace platform {

class ClassInfo;

namespace detail {

struct LuaBinding;

// The machine behind a LuaState; references keep it, so that they can ask whether it is still open.
struct LuaCore : std::enable_shared_from_this<LuaCore> {
  lua_State* main = nullptr;  // none once closed
  // Where nested calls go on: the coroutine that called into the program last.
  lua_State* running = nullptr;
  int depth = 0;  // calls into scripts that have not returned
  std::vector<int> dropped;
  LuaState::Loader loader;
  std::vector<std::shared_ptr<LuaBinding>> bindings;
  std::unordered_map<std::type_index, const LuaBinding*> bindingOf;
  std::unordered_map<const ClassInfo*, const LuaBinding*> objectsOf;  // classes whose objects scripts may look into

  // What the machine keeps for us, by luaL_ref.
  int traceback = 0, getField = 0, setField = 0;
  int objects = 0;         // weak: an object's id or address -> its userdata
  int plainMetatable = 0;  // of objects whose class is not bound
  int packInt64 = 0, unpackInt64 = 0;
};

struct LuaHeld {
  std::shared_ptr<LuaCore> core;
  int ref;
  LuaHeld(std::shared_ptr<LuaCore> core, int ref) : core(std::move(core)), ref(ref) {}
  LuaHeld(const LuaHeld&) = delete;
  ~LuaHeld() {
    if (core->main) core->dropped.push_back(ref);
  }
};

// The userdata of a program object, or of an instance that `new` of a bound class made, which holds none.
struct LuaObject {
  const void* tag;  // &luaObjectTag: other libraries' userdata must not pass for one
  const LuaBinding* madeBy;
  Value value;
};
extern const char luaObjectTag;
// nullptr when the value there is something else.
LuaObject* luaObjectAt(lua_State* L, int at);
LuaObject& newLuaObject(lua_State* L);  // leaves it on the stack, without a metatable
int dropLuaObject(lua_State* L);        // __gc
void openLuaObjects(LuaCore& core);
// Of the script that has called a bound function, which hasn't returned; "" when none has.
std::string callersStack();

}  // namespace detail
}  // namespace platform
