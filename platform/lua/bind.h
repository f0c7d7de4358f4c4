// Classes that scripts call. One function describes a class; its folder's list calls bindLua<ChestBridge>(lua).
//
//   void describe(LuaClass<ChestBridge>& c) {
//     c.name("luaBridge.UIBridge.ChestBridge").base<BoxBridge>();   // what it lacks is looked up in the base
//     c.fn("open", [](int chest, std::string_view key) { return chests().open(chest, key); });
//     c.fn("paint", &Chests::paint);                                // ChestBridge.paint(chest, packedColour)
//     c.fn("paint", [](int chest, int r, int g, int b) { ... });    // one name: the number of arguments decides
//     c.fn("close", [](Self, int chest) { ... });                   // ChestBridge.new():close(chest)
//     c.var("limit", &Chests::limit);                               // ChestBridge.limit = 3
//     c.value("count", [] { return chests().count(); });            // a variable behind functions
//   }
//
// The signature is the contract. Scripts must give exactly these arguments, each of its kind (table in convert.h); what
// the function returns is the result, and what it throws becomes an error in the script. More kinds of parameters:
//
//   std::optional<T>       nil is allowed            Opt<bool, true>   may be left out at the end
//   std::array<float, 3>   an array of 3 or more     Skip              must be there, is ignored
//   ColorArray             the same as a colour      Rest              all further arguments
//   InOut<Vec3>&           is written back           Self              an object that the class's `new` made
//   T&, T*                 an object; T& refuses nil and dead ones
//   Handle<&findChest>     a number that findChest turns into a pointer; without one the call ends quietly
//
// Order of a call: the number of arguments, their conversion, the objects they name, the function, its result. Other
// kinds of parameters, like objects that scripts name by numbers, are a specialisation of LuaArg.
//
// With c.whole() scripts see a whole program class, its static members and its objects: everything that its description
// in the class registry lists.
#pragma once

#include <unordered_map>

#include "platform/lua/call.h"

namespace platform {

template <class T, T otherwise>
struct Opt {
  T value = otherwise;
  operator T() const { return value; }
};
struct Skip {};
struct Self {};
struct Rest {
  ValueList values;
};
struct ColorArray : Color {};
template <auto find>
struct Handle {
  decltype(find(0)) target;
  auto* operator->() const { return &*target; }
  auto& operator*() const { return *target; }
};
template <class T>
struct InOut {
  T value;
  T& operator*() { return value; }
  T* operator->() { return &value; }
};

// One parameter of type A: how many Lua arguments it takes and how they become the parameter. `at` is the first of
// them.
template <class A>
struct LuaArg {
  static constexpr int least = 1, most = 1;
  std::remove_cvref_t<A> value;
  LuaArg(const detail::LuaContext& c, int at) : value(readLua<std::remove_cvref_t<A>>(c, at)) {}
  // Looks up what the arguments name, once all are converted. False ends the call quietly: no result, or a zero one.
  bool find() { return true; }
  A get() {
    if constexpr (std::is_reference_v<A>)
      return static_cast<A>(value);
    else
      return std::move(value);
  }
  void done() {}  // after the function has returned
};

template <class T>
  requires(detail::EngineObject<std::remove_const_t<T>> || detail::Described<std::remove_const_t<T>>)
struct LuaArg<T&> : LuaArg<std::remove_const_t<T>*> {
  using LuaArg<std::remove_const_t<T>*>::LuaArg;
  bool find() {
    if (!this->value) detail::throwNullReference();
    return true;
  }
  T& get() { return *this->value; }
};

template <class T, T otherwise>
struct LuaArg<Opt<T, otherwise>> {
  static constexpr int least = 0, most = 1;
  Opt<T, otherwise> value;
  LuaArg(const detail::LuaContext& c, int at) {
    if (lua_type(c.L, at) != LUA_TNONE) value.value = readLua<T>(c, at);
  }
  bool find() { return true; }
  Opt<T, otherwise> get() { return value; }
  void done() {}
};

template <auto lookUp>
struct LuaArg<Handle<lookUp>> : LuaArg<uint32_t> {
  using LuaArg<uint32_t>::LuaArg;
  Handle<lookUp> found{};
  bool find() { return bool(found.target = lookUp(value)); }
  Handle<lookUp> get() { return std::move(found); }
};

template <>
struct LuaArg<Skip> {
  static constexpr int least = 1, most = 1;
  LuaArg(const detail::LuaContext&, int) {}
  bool find() { return true; }
  Skip get() { return {}; }
  void done() {}
};

template <>
struct LuaArg<Self> : LuaArg<Skip> {
  LuaArg(const detail::LuaContext& c, int at);
  Self get() { return {}; }
};

template <>
struct LuaArg<ColorArray> : LuaArg<std::array<float, 4>> {
  using LuaArg<std::array<float, 4>>::LuaArg;
  ColorArray get() { return {{value[0], value[1], value[2], value[3]}}; }
};

template <>
struct LuaArg<Rest> {
  static constexpr int least = 0, most = 250;
  Rest value;
  LuaArg(const detail::LuaContext& c, int at) {
    for (int n = lua_gettop(c.L); at <= n; ++at) value.values.push_back(readLua<Value>(c, at));
  }
  bool find() { return true; }
  Rest get() { return std::move(value); }
  void done() {}
};

template <class T>
struct LuaArg<InOut<T>&> {
  static constexpr int least = 1, most = 1;
  const detail::LuaContext& context;
  int at;
  InOut<T> value;
  LuaArg(const detail::LuaContext& c, int at) : context(c), at(at), value{readLua<T>(c, at)} {}
  bool find() { return true; }
  InOut<T>& get() { return value; }
  void done() {
    detail::writeLuaFields(context, at, detail::LuaVector<T>::kind, reinterpret_cast<const float*>(&value.value));
  }
};

namespace detail {

// A function as scripts call it. `run` is made per signature, so that a thousand functions share some hundred of them.
struct LuaFunctionInfo {
  std::string name;
  int least, most;                                            // arguments
  int (*run)(const LuaContext& c, const LuaFunctionInfo& f);  // returns the number of results
  AnyFunction function = nullptr;
  std::shared_ptr<const void> code;  // what else `run` needs
  const LuaBinding* owner = nullptr;
  LuaFunctionInfo* next = nullptr;  // of the same name, with another number of arguments

  // For the catalogue (catalogue.h).
  const std::type_info* parameters = nullptr;  // of void(A...)
  const ClassInfo* subject = nullptr;          // of a widget's function: the class that it demands
  const Method* described = nullptr;           // in place of both, when it comes from the class registry
  mutable uint32_t entered = 0;                // calls that got past the checks of their arguments
};

struct LuaVariableInfo {
  void (*get)(const LuaContext& c, const LuaVariableInfo& v);
  void (*set)(const LuaContext& c, int at, const LuaVariableInfo& v);  // none: can only be read
  void* address = nullptr;
  AnyFunction getter = nullptr, setter = nullptr;
  const void* described = nullptr;  // the registry's entry
};

// A bound class in one machine.
struct LuaBinding {
  LuaCore& core;
  std::string name;
  const LuaBinding* base = nullptr;
  const ClassInfo* type = nullptr;  // when its objects reach scripts
  bool whole = false;
  int table = 0, metatable = 0;  // of the class; of its objects
  std::deque<LuaFunctionInfo> functions;
  std::unordered_map<std::string_view, LuaVariableInfo> variables;
  std::deque<std::string> names;  // of the variables

  explicit LuaBinding(LuaCore& core) : core(core) {}
  void setName(const char* path);
  void setBase(std::type_index type);
  void add(LuaFunctionInfo f);
  void add(const char* name, LuaVariableInfo v);
};

LuaBinding& newLuaBinding(LuaCore& core, std::type_index type);
void openLuaBinding(LuaBinding& binding);  // makes its tables

template <class... A>
constexpr int luaPlace(size_t parameter) {
  constexpr int taken[] = {LuaArg<A>::most..., 0};
  int at = 1;
  for (size_t i = 0; i < parameter; ++i) at += taken[i];
  return at;
}

template <class R>
int pushLuaResult(const LuaContext& c, R&& r) {
  using T = std::remove_cvref_t<R>;
  if constexpr (LuaTuple<T>::value) {
    pushLua<T>(c, r);
    return std::tuple_size_v<T>;
  } else {
    // An object given by reference is that object, a struct given by value a copy.
    if constexpr (std::is_lvalue_reference_v<R> && !std::is_same_v<StoredAs<R>, T>)
      pushLuaObject(c, boxResult<R>(r));
    else
      pushLua<T>(c, r);
    return 1;
  }
}

// 0, false or a zero vector; nil for everything else.
template <class R>
int pushQuietResult(const LuaContext& c) {
  using T = std::remove_cvref_t<R>;
  if constexpr (std::is_void_v<R>)
    return 0;
  else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T> || LuaVector<T>::value || LuaTuple<T>::value ||
                     std::is_same_v<T, Quat> || std::is_same_v<T, Color32>)
    return pushLuaResult<T>(c, T());
  else
    return lua_pushnil(c.L), 1;
}

// A brace-initialised object, because only there the arguments are read in order.
template <class R, class... A>
struct LuaInvocation {
  int results = 0;
  template <class F>
  LuaInvocation(const LuaContext& c, const F& function, LuaArg<A>... arguments) {
    if (!(arguments.find() && ...)) {
      results = pushQuietResult<R>(c);
      return;
    }
    ++c.function->entered;
    if constexpr (std::is_void_v<R>)
      function(arguments.get()...);
    else
      results = pushLuaResult<R>(c, function(arguments.get()...));
    (arguments.done(), ...);
  }
};

template <class R, class... A, size_t... I>
[[gnu::always_inline]] inline int runLuaFunction(const LuaContext& c, R (*function)(A...), std::index_sequence<I...>) {
  return LuaInvocation<R, A...>{c, function, LuaArg<A>(c, luaPlace<A...>(I))...}.results;
}
template <class R, class... A>
int runLuaFunction(const LuaContext& c, const LuaFunctionInfo& f) {
  return runLuaFunction(c, reinterpret_cast<R (*)(A...)>(f.function), std::index_sequence_for<A...>());
}

}  // namespace detail

template <class T>
class LuaClass {
 public:
  explicit LuaClass(detail::LuaBinding& binding) : binding(binding) {}

  // The full path: "luaBridge.UIBridge.UISpriteBridge", or "StringCacheBridge" for a global one.
  LuaClass& name(const char* path) {
    binding.setName(path);
    return *this;
  }
  // A class that is bound already.
  template <class B>
  LuaClass& base() {
    binding.setBase(typeid(B));
    return *this;
  }

  // A function, or a lambda that captures nothing.
  template <class F>
    requires(!std::is_member_function_pointer_v<F>)
  LuaClass& fn(const char* name, F function) {
    return add(name, +function);
  }

  // A static variable; a const one can only be read.
  template <class V>
  LuaClass& var(const char* name, V* variable) {
    using Type = std::remove_const_t<V>;
    detail::LuaVariableInfo v{
        .get = [](const auto& c, const auto& v) { pushLua<Type>(c, *static_cast<Type*>(v.address)); },
        .address = const_cast<Type*>(variable)};
    if constexpr (!std::is_const_v<V>)
      v.set = [](const auto& c, int at, const auto& v) { *static_cast<Type*>(v.address) = readLua<Type>(c, at); };
    binding.add(name, v);
    return *this;
  }
  // The same behind functions; without `set` it can only be read.
  template <class G>
  LuaClass& value(const char* name, G get) {
    return addValue(name, +get, nullptr);
  }
  template <class G, class S>
  LuaClass& value(const char* name, G get, S set) {
    return addValue(name, +get, +set);
  }

  // Everything that the class registry knows of T and that is not listed here.
  LuaClass& whole() {
    binding.whole = true;
    return *this;
  }

  // For registrars of other kinds of functions.
  detail::LuaBinding& binding;

 private:
  template <class R, class... A>
  LuaClass& add(const char* name, R (*function)(A...)) {
    binding.add({.name = name,
                 .least = (LuaArg<A>::least + ... + 0),
                 .most = (LuaArg<A>::most + ... + 0),
                 .run = &detail::runLuaFunction<R, A...>,
                 .function = reinterpret_cast<AnyFunction>(function),
                 .parameters = &typeid(void(A...))});
    return *this;
  }
  template <class R, class S>
  LuaClass& addValue(const char* name, R (*get)(), S set) {
    detail::LuaVariableInfo v{
        .get = [](const auto& c, const auto& v) { detail::pushLuaResult<R>(c, reinterpret_cast<R (*)()>(v.getter)()); },
        .getter = reinterpret_cast<AnyFunction>(get)};
    if constexpr (!std::is_null_pointer_v<S>) {
      v.set = [](const auto& c, int at, const auto& v) { write(c, at, reinterpret_cast<S>(v.setter)); };
      v.setter = reinterpret_cast<AnyFunction>(set);
    }
    binding.add(name, v);
    return *this;
  }
  template <class A>
  static void write(const detail::LuaContext& c, int at, void (*set)(A)) {
    LuaArg<A> argument(c, at);
    if (argument.find()) set(argument.get());
  }
};

// Makes the class callable in this machine, as its describe() says.
template <class T>
void bindLua(LuaState& lua) {
  LuaClass<T> c(detail::newLuaBinding(lua.core(), typeid(T)));
  if constexpr (detail::Described<T>) c.binding.type = &classOf<T>();
  describe(c);
  detail::openLuaBinding(c.binding);
}

// Calls a function of a bound class, or reads or writes a variable, by names, as a script would; for reflection.
// Nothing when there is no such class or member.
std::optional<Value> accessBound(LuaState& lua, std::string_view className, std::string_view member,
                                 const ValueList& arguments = {});

}  // namespace platform
