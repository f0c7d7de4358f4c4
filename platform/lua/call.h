// Calling scripts:
//
//   LuaTable login = lua.globals().table("LoginManager");       // kept as long as you like
//   login.call("SendLogin", account, 3);                        // a function of the table
//   int level = login.call<int>("GetLevel", "Lin");             // with a result
//   auto [x, y] = login.call<std::tuple<float, float>>("GetPlace");
//   LuaFunction update = login.function("Update");              // empty when there is none
//   if (update) update.call(time, delta);
//
// Types cross as convert.h lists them. A script error is thrown as LuaError; a missing table or function as
// NullReference, a result of another kind as InvalidCast. Errors travel through any nesting of program and script
// whole, each with its trace.
#pragma once

#include "platform/lua/convert.h"
#include "platform/lua/core.h"

namespace platform {

namespace detail {

// One call into the machine: leaves its stack as it was, however the call ends.
class LuaCall {
 public:
  // Throws NullReference when the machine is closed.
  LuaCall(LuaCore& core, int arguments);
  ~LuaCall() {
    if (core_.main) lua_settop(L, top_);
  }
  LuaCall(const LuaCall&) = delete;

  // The function lies below its arguments. Results start at first().
  void run(int arguments, int results);
  int first() const { return top_ + 2; }
  LuaContext context() const { return {L, core_}; }

  lua_State* const L;

 private:
  LuaCore& core_;
  const int top_;
};

void pushLuaField(LuaCall& call, const LuaTable& table, std::string_view name);     // metatables are honoured
void setLuaField(LuaCall& call, const LuaTable& table, std::string_view name);      // from the top of the stack
void pushLuaFunction(LuaCall& call, const LuaTable& table, std::string_view name);  // throws when there is none

template <class R, class... A>
R callLua(LuaCall& call, const A&... arguments) {
  const LuaContext c = call.context();
  (pushLua(c, arguments), ...);
  if constexpr (std::is_void_v<R>) {
    call.run(sizeof...(A), 0);
  } else if constexpr (LuaTuple<R>::value) {
    call.run(sizeof...(A), std::tuple_size_v<R>);
    return [&]<size_t... I>(std::index_sequence<I...>) {
      return R{readLua<std::tuple_element_t<I, R>>(c, call.first() + int(I))...};
    }
    (std::make_index_sequence<std::tuple_size_v<R>>());
  } else {
    static_assert(!std::is_same_v<R, std::string_view> && !std::is_same_v<R, ByteView>, "the text ends with the call");
    call.run(sizeof...(A), 1);
    return readLua<R>(c, call.first());
  }
}

}  // namespace detail

template <class R, class... A>
R LuaFunction::call(const A&... arguments) const {
  detail::LuaCall call(core(), sizeof...(A));
  push(call.L);
  return detail::callLua<R>(call, arguments...);
}

template <class R, class... A>
R LuaTable::call(std::string_view name, const A&... arguments) const {
  detail::LuaCall call(core(), sizeof...(A));
  detail::pushLuaFunction(call, *this, name);
  return detail::callLua<R>(call, arguments...);
}

template <class T>
T LuaTable::get(std::string_view name) const {
  detail::LuaCall call(core(), 0);
  detail::pushLuaField(call, *this, name);
  return readLua<T>(call.context(), -1);
}
inline LuaTable LuaTable::table(std::string_view name) const { return get<LuaTable>(name); }
inline LuaFunction LuaTable::function(std::string_view name) const { return get<LuaFunction>(name); }

template <class T>
void LuaTable::set(std::string_view name, const T& value) const {
  detail::LuaCall call(core(), 0);
  pushLua(call.context(), value);
  detail::setLuaField(call, *this, name);
}

template <class T>
T LuaTable::at(int index) const {
  detail::LuaCall call(core(), 0);
  push(call.L);
  lua_rawgeti(call.L, -1, index);
  return readLua<T>(call.context(), -1);
}

template <class T>
void LuaTable::setAt(int index, const T& value) const {
  detail::LuaCall call(core(), 0);
  push(call.L);
  pushLua(call.context(), value);
  lua_rawseti(call.L, -2, index);
}

template <class List>
void LuaTable::fill(const List& values, size_t count, int firstIndex) const {
  detail::LuaCall call(core(), 0);
  push(call.L);
  const detail::LuaContext c = call.context();
  count = std::min(count, values.size());
  for (size_t i = 0; i < count; ++i) {
    pushLua(c, values[i]);
    lua_rawseti(call.L, -2, firstIndex + int(i));
  }
}

}  // namespace platform
