// References to Lua's tables and functions. They can be copied, kept anywhere and dropped at any time, also from
// destructors and after the machine has closed; a closed machine's are empty. What they offer is written in call.h.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct lua_State;

namespace platform {

namespace detail {
struct LuaCore;
struct LuaHeld;
}  // namespace detail

class LuaRef {
 public:
  LuaRef() = default;
  // The value at this place of the machine's stack.
  LuaRef(detail::LuaCore& core, lua_State* L, int at);

  explicit operator bool() const;
  // The same table or function.
  bool operator==(const LuaRef& other) const { return id() == other.id(); }
  // For maps; different for all living tables and functions, nullptr when empty.
  const void* id() const;

  // Puts the value on the stack; throws NullReference when this is empty.
  void push(lua_State* L) const;
  detail::LuaCore& core() const;

 private:
  std::shared_ptr<const detail::LuaHeld> held_;
};

class LuaFunction : public LuaRef {
 public:
  using LuaRef::LuaRef;
  template <class R = void, class... A>
  R call(const A&... arguments) const;
};

class LuaTable : public LuaRef {
 public:
  using LuaRef::LuaRef;

  // A field as T, by the rules of arguments; metatables are honoured. Missing functions and tables are empty
  // references.
  template <class T>
  T get(std::string_view name) const;
  LuaTable table(std::string_view name) const;
  LuaFunction function(std::string_view name) const;
  template <class T>
  void set(std::string_view name, const T& value) const;

  // Calls the function of this name; throws NullReference when there is none.
  template <class R = void, class... A>
  R call(std::string_view name, const A&... arguments) const;

  // Elements, without metatables; what lies beyond stays.
  template <class T>
  T at(int index) const;
  template <class T>
  void setAt(int index, const T& value) const;
  template <class List>
  void fill(const List& values, size_t count, int firstIndex = 1) const;
};

}  // namespace platform
