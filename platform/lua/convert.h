// How values cross between the program and scripts: pushLua<T> and readLua<T>, used by call.h and bind.h alike.
//
//   C++                                   Lua
//   whole numbers, enumerations           number, cut towards zero and wrapped; 64-bit ones also as LuaJIT's own int64
//   float, double                         number
//   bool                                  boolean only
//   std::string, std::string_view,        string; nil reads as an absent text: "" or, with std::optional, nothing
//     Bytes, ByteView                       (views are good while the call lasts)
//   Vec2, Vec3, Vec4, Quat                plain table with x y z w; as an argument also a list, {1, 2, 3}
//   Color, Color32                        plain table with r g b a, each 0..1; or a list
//   Rect                                  plain table with x y width height; or a list
//   std::vector                           table from 1; when an element is nil, `n` tells how many there are
//   std::array<float, 4>                  table with at least so many numbers
//   maps                                  table
//   LuaTable, LuaFunction                 itself, by reference
//   T*, Ref<T>, std::shared_ptr<T>        object or nil; the same one is equal every time, a dead one reads as none.
//                                           A result T* or T& is an engine object or a manager
//   Value                                 anything: numbers as double, tables as LuaTable
//   std::optional                         nil for nothing
//   std::tuple (results only)             several values
//
// Enumerations arrive unchecked: never index a table with one.
#pragma once

#include <array>
#include <lua.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/lua/state.h"
#include "platform/registry/registry.h"

namespace platform {

// A result that scripts get as LuaJIT's own int64, exact beyond 2^53.
struct LuaInt64 {
  int64_t value;
};

namespace detail {

struct LuaFunctionInfo;

struct LuaContext {
  lua_State* L;
  LuaCore& core;
  const LuaFunctionInfo* function = nullptr;  // the bound function that is called; none while a script is called
};

[[noreturn]] void throwLuaKind(const LuaContext& c, int at, const char* expected);
void pushLuaValue(const LuaContext& c, const Value& v);
Value readLuaValue(const LuaContext& c, int at);
void pushLuaObject(const LuaContext& c, const Value& object);  // an engine or program object; none gives nil
const Value& readLuaObject(const LuaContext& c, int at);       // the same; throws for what is neither object nor nil
enum class LuaFields { Vec2, Vec3, Vec4, Color, Rect };
void pushLuaFields(const LuaContext& c, LuaFields kind, const float* parts);
void readLuaFields(const LuaContext& c, int at, LuaFields kind, float* parts);
void writeLuaFields(const LuaContext& c, int at, LuaFields kind, const float* parts);
void pushLuaInt64(const LuaContext& c, int64_t v);
int64_t readLuaInt64(const LuaContext& c, int at);
// How many elements a table has: its `n` when that is more than it can tell by itself.
int luaCount(const LuaContext& c, int at);
void growLuaStack(lua_State* L);  // for a few more values; throws when scripts nest too deep

inline int luaAbsolute(lua_State* L, int at) { return at > 0 || at <= LUA_REGISTRYINDEX ? at : lua_gettop(L) + at + 1; }

// Towards zero through 64 bits, so that 4294967295 and -1 both survive as uint32; 0 for what no number can hold.
inline int64_t wholeFromLua(lua_Number v) { return v > -9.2e18 && v < 9.2e18 ? int64_t(v) : 0; }

template <class T>
concept LuaMap = requires { typename T::value_type::second_type; };
template <class T>
concept LuaBytes = std::is_same_v<T, Bytes> || std::is_same_v<T, ByteView>;
template <class T>
concept LuaText = std::is_same_v<T, std::string> || std::is_same_v<T, std::string_view>;
template <class T>
concept LuaReference = std::is_base_of_v<LuaRef, T>;

template <class T>
struct LuaVector {
  static constexpr bool value = false;
};
template <LuaFields fields>
struct LuaVectorOf {
  static constexpr bool value = true;
  static constexpr LuaFields kind = fields;
};
template <>
struct LuaVector<Vec2> : LuaVectorOf<LuaFields::Vec2> {};
template <>
struct LuaVector<Vec3> : LuaVectorOf<LuaFields::Vec3> {};
template <>
struct LuaVector<Vec4> : LuaVectorOf<LuaFields::Vec4> {};
template <>
struct LuaVector<Color> : LuaVectorOf<LuaFields::Color> {};
template <>
struct LuaVector<Rect> : LuaVectorOf<LuaFields::Rect> {};

// What scripts get as an object.
template <class T>
concept LuaObjectType = std::is_pointer_v<T> || std::is_null_pointer_v<T> || !std::is_void_v<In<Ref, T>> ||
                        !std::is_void_v<In<std::shared_ptr, T>> || EngineObject<T> || Described<T>;

template <class T>
struct LuaArray : std::false_type {};
template <class T, size_t n>
struct LuaArray<std::array<T, n>> : std::true_type {};
template <class T>
struct LuaTuple : std::false_type {};
template <class... T>
struct LuaTuple<std::tuple<T...>> : std::true_type {};

}  // namespace detail

// Chains of cases read best one a line.
// clang-format off

// Puts v on the stack as one value; a tuple as several.
template <class T>
void pushLua(const detail::LuaContext& c, const T& v) {
  using namespace detail;
  lua_State* L = c.L;
  if constexpr (std::is_same_v<T, bool>) lua_pushboolean(L, v);
  else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) lua_pushinteger(L, lua_Integer(v));
  else if constexpr (std::is_floating_point_v<T>) lua_pushnumber(L, v);
  else if constexpr (LuaText<T>) lua_pushlstring(L, v.data(), v.size());
  else if constexpr (std::is_convertible_v<T, const char*>) lua_pushstring(L, v);
  else if constexpr (LuaBytes<T>) lua_pushlstring(L, reinterpret_cast<const char*>(v.data()), v.size());
  else if constexpr (std::is_same_v<T, LuaInt64>) pushLuaInt64(c, v.value);
  else if constexpr (LuaVector<T>::value) pushLuaFields(c, LuaVector<T>::kind, reinterpret_cast<const float*>(&v));
  else if constexpr (std::is_same_v<T, Quat>) pushLua(c, Vec4(v.x, v.y, v.z, v.w));
  else if constexpr (std::is_same_v<T, Color32>) pushLua(c, toFloats(v));
  else if constexpr (LuaReference<T>) { if (v) v.push(L); else lua_pushnil(L); }
  else if constexpr (std::is_same_v<T, Value>) pushLuaValue(c, v);
  else if constexpr (!std::is_void_v<In<std::optional, T>>) { if (v) pushLua(c, *v); else lua_pushnil(L); }
  else if constexpr (LuaTuple<T>::value) std::apply([&](const auto&... part) { (pushLua(c, part), ...); }, v);
  else if constexpr (!std::is_void_v<In<std::vector, T>> || LuaArray<T>::value) {
    growLuaStack(L);
    lua_createtable(L, int(v.size()), 0);
    int i = 0;
    bool holes = false;
    for (const auto& element : v) { pushLua(c, element); holes |= lua_isnil(L, -1); lua_rawseti(L, -2, ++i); }
    if (holes) { lua_pushinteger(L, i); lua_setfield(L, -2, "n"); }
  } else if constexpr (LuaMap<T>) {
    lua_createtable(L, 0, int(v.size()));
    for (const auto& [key, value] : v) { pushLua(c, key); pushLua(c, value); lua_rawset(L, -3); }
  } else {
    static_assert(LuaObjectType<T>, "scripts have no form for this type");
    pushLuaObject(c, boxResult<const T&>(v));
  }
}

// The value at a place of the stack as T; throws InvalidCast when it is of another kind.
template <class T>
T readLua(const detail::LuaContext& c, int at) {
  using namespace detail;
  lua_State* L = c.L;
  if constexpr (std::is_same_v<T, bool>) {
    if (lua_type(L, at) != LUA_TBOOLEAN) throwLuaKind(c, at, "a boolean");
    return lua_toboolean(L, at);
  } else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
    if (lua_type(L, at) != LUA_TNUMBER) {
      if constexpr (std::is_integral_v<T> && sizeof(T) == 8) return T(readLuaInt64(c, at));
      throwLuaKind(c, at, "a number");
    }
    if constexpr (std::is_floating_point_v<T>) return T(lua_tonumber(L, at));
    else return T(wholeFromLua(lua_tonumber(L, at)));
  } else if constexpr (LuaText<T> || LuaBytes<T>) {
    if (lua_type(L, at) != LUA_TSTRING) {
      if (lua_isnoneornil(L, at)) return T();
      throwLuaKind(c, at, "a string");
    }
    size_t size;
    const char* text = lua_tolstring(L, at, &size);
    if constexpr (std::is_same_v<T, Bytes>) return Bytes(text, text + size);
    else return T(text, size);
  } else if constexpr (LuaVector<T>::value) {
    T v;
    readLuaFields(c, at, LuaVector<T>::kind, reinterpret_cast<float*>(&v));
    return v;
  } else if constexpr (std::is_same_v<T, Quat>) {
    const Vec4 v = readLua<Vec4>(c, at);
    return Quat(v.w, v.x, v.y, v.z);
  } else if constexpr (std::is_same_v<T, Color32>) {
    return toBytes(readLua<Color>(c, at));
  } else if constexpr (std::is_same_v<T, LuaTable>) {
    if (lua_isnoneornil(L, at)) return T();
    if (lua_type(L, at) != LUA_TTABLE) throwLuaKind(c, at, "a table");
    return T(c.core, L, at);
  } else if constexpr (std::is_same_v<T, LuaFunction>) {
    if (lua_isnoneornil(L, at)) return T();
    if (lua_type(L, at) != LUA_TFUNCTION) throwLuaKind(c, at, "a function");
    return T(c.core, L, at);
  } else if constexpr (std::is_same_v<T, Value>) return readLuaValue(c, at);
  else if constexpr (!std::is_void_v<In<std::optional, T>>) {
    if (lua_isnoneornil(L, at)) return T();
    return readLua<In<std::optional, T>>(c, at);
  } else if constexpr (!std::is_void_v<In<std::vector, T>> || LuaArray<T>::value) {
    if (lua_type(L, at) != LUA_TTABLE) throwLuaKind(c, at, "an array");
    growLuaStack(L);
    at = luaAbsolute(L, at);
    const int count = luaCount(c, at);
    T list{};
    if constexpr (LuaArray<T>::value) {
      if (count < int(list.size())) throwLuaKind(c, at, ("an array of " + std::to_string(list.size())).c_str());
    } else list.reserve(size_t(count));
    for (int i = 0; i < (LuaArray<T>::value ? int(list.size()) : count); ++i) {
      lua_rawgeti(L, at, i + 1);
      if constexpr (LuaArray<T>::value) list[size_t(i)] = readLua<typename T::value_type>(c, -1);
      else list.push_back(readLua<typename T::value_type>(c, -1));
      lua_pop(L, 1);
    }
    return list;
  } else if constexpr (LuaMap<T>) {
    if (lua_type(L, at) != LUA_TTABLE) throwLuaKind(c, at, "a table");
    at = luaAbsolute(L, at);
    T map;
    using Key = std::remove_const_t<typename T::value_type::first_type>;
    for (lua_pushnil(L); lua_next(L, at); lua_pop(L, 1))
      map[readLua<Key>(c, -2)] = readLua<typename T::value_type::second_type>(c, -1);
    return map;
  } else return pass<T>(readLuaObject(c, at));
}
// clang-format on

}  // namespace platform
