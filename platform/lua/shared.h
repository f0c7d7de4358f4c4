// Lists and maps of the program that scripts change in place. As a plain variable they would get a copy.
//
//   shareVariable(c, "hosts", &Config::hosts);
//
//   Config.hosts[1] = 'a'     Config.hosts[#Config.hosts + 1] = 'b'     Config.hosts[#Config.hosts] = nil
//   Config.hosts = {'a', 'b'}
//   for i, host in ipairs(Config.hosts()) do ... end       -- called, it gives a plain table of what it holds now
#pragma once

#include "platform/lua/bind.h"

namespace platform {
namespace detail {

// What scripts get is a userdata; its functions find the key at place 2 and the value at place 3.
struct LuaShared {
  void* container;
  void (*index)(const LuaContext& c, void* container);
  void (*assign)(const LuaContext& c, void* container);
  void (*length)(const LuaContext& c, void* container);
  void (*copy)(const LuaContext& c, void* container);
};
void pushLuaShared(const LuaContext& c, const LuaShared& shared);
// Puts a plain table in the place of a shared list at `at`: what scripts read can be written back.
void copyLuaShared(const LuaContext& c, int at);

template <class V>
void indexShared(const LuaContext& c, V& all) {
  if constexpr (LuaMap<V>) {
    const auto key = readLua<std::remove_const_t<typename V::value_type::first_type>>(c, 2);
    all.contains(key) ? pushLua(c, all[key]) : lua_pushnil(c.L);
  } else {
    const size_t i = lua_type(c.L, 2) == LUA_TNUMBER ? readLua<size_t>(c, 2) - 1 : all.size();
    i < all.size() ? pushLua(c, all[i]) : lua_pushnil(c.L);
  }
}

template <class V>
void assignShared(const LuaContext& c, V& all) {
  const bool removes = lua_isnil(c.L, 3);
  if constexpr (LuaMap<V>) {
    const auto key = readLua<std::remove_const_t<typename V::value_type::first_type>>(c, 2);
    if (removes) return void(all.erase(key));
    auto value = readLua<typename V::value_type::second_type>(c, 3);
    all[key] = std::move(value);
  } else {
    using Element = typename V::value_type;
    const size_t i = readLua<size_t>(c, 2) - 1;
    if (i > all.size()) throw OutOfRange("the list has " + std::to_string(all.size()) + " elements");
    if (removes && std::is_void_v<In<std::optional, Element>>) {
      if (i + 1 < all.size()) throw OutOfRange("only the last element of the list can be removed");
      return all.resize(i);
    }
    Element value = readLua<Element>(c, 3);
    if (i == all.size()) all.emplace_back();
    all[i] = std::move(value);
  }
}

}  // namespace detail

template <class T, class V>
void shareVariable(LuaClass<T>& c, const char* name, V* variable) {
  using namespace detail;
  const auto get = [](const LuaContext& c, const LuaVariableInfo& v) {
    pushLuaShared(c, {v.address, [](const LuaContext& c, void* all) { indexShared(c, *static_cast<V*>(all)); },
                      [](const LuaContext& c, void* all) { assignShared(c, *static_cast<V*>(all)); },
                      [](const LuaContext& c, void* all) { pushLua(c, static_cast<V*>(all)->size()); },
                      [](const LuaContext& c, void* all) { pushLua(c, *static_cast<V*>(all)); }});
  };
  const auto set = [](const LuaContext& c, int at, const LuaVariableInfo& v) {
    copyLuaShared(c, at);
    *static_cast<V*>(v.address) = readLua<V>(c, at);
  };
  c.binding.add(name, {.get = get, .set = set, .address = variable});
}

}  // namespace platform
