// The folder's classes that scripts and tools find by name.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/Platform.h"
#include "platform/base/bytes.h"
#include "platform/base/text.h"
#include "platform/registry/registry.h"

namespace client {

void registerCoreClasses();
// The helpers among them, which that calls.
void registerHelperClasses();

// In a class's description: opens many static variables, each under its own name.
#define OPEN_VARIABLES(c, ...) openVariables(c, #__VA_ARGS__, __VA_ARGS__)

template <class V>
V* asVariable(V& variable) {
  return &variable;
}
// The registry has no type for views, so it gets a copy of the constant.
const std::string* asVariable(const std::string_view& constant);

template <class T, class... V>
void openVariables(ClassOf<T>& c, std::string_view names, V&... variables) {
  const std::vector<std::string> each = split(names, ", ", Empty::Drop);
  size_t i = 0;
  ((c.var(each[i].c_str() + (each[i].rfind(':') + 1), asVariable(variables)), ++i), ...);
}

template <class T>
T* instOf() {
  if constexpr (requires { T::Instance(); })
    return &T::Instance();
  else if constexpr (std::is_reference_v<decltype(T::Inst())>)
    return &T::Inst();
  else
    return T::Inst();
}

// Stands in the registry for a class that has no description of its own: one of static members only, or a manager.
//
//   DESCRIBE(VideoSingleton) {
//     c.name("VideoSingleton").open("Inst", &Inst).fn("VideoStop", onInst<&VideoSingleton::VideoStop>);
//   }
//   registerStandIns<VideoSingleton>();
template <class T>
struct StandIn {
  static void describe(ClassOf<StandIn>& c);
  // What scripts hold for the manager; it never dangles. None while there is no manager.
  static std::shared_ptr<StandIn> Inst() { return instOf<T>() ? std::make_shared<StandIn>() : nullptr; }
};

#define DESCRIBE(T) \
  template <>       \
  void StandIn<T>::describe(ClassOf<StandIn>& c)

template <class... T>
void registerStandIns() {
  (registerClass<StandIn<T>>(), ...);
}

template <class T>
T& theInst() {
  T* const inst = instOf<T>();
  if (!inst) throw NullReference("the manager is not there");
  return *inst;
}
template <auto method, class R, class T, class... A>
constexpr auto callOnInst(R (T::*)(A...)) {
  return +[](A... arguments) -> R { return (theInst<T>().*method)(arguments...); };
}
template <auto method, class R, class T, class... A>
constexpr auto callOnInst(R (T::*)(A...) const) {
  return +[](A... arguments) -> R { return (theInst<T>().*method)(arguments...); };
}
// A manager's method as a function.
template <auto method>
constexpr auto onInst = callOnInst<method>(method);

// In a description: members that only scripts call by name.
//
//   FOR_SCRIPTS(GetShader, SetShader, s_names)
//
// Functions, static variables and fields, which are neither stored nor cloned for it. One of several functions of a
// name is told by its signature: c.fn("Get", +[](int32_t id) { return Shaders::Get(id); }).
#define FOR_SCRIPTS(...) EACH(FOR_SCRIPT, __VA_ARGS__)
#define FOR_SCRIPT(name) openMember<&decltype(describedBy(c))::type::name>(c, #name);

// All that scripts reach of a class with static members, and of a manager.
#define HELPER_FOR_SCRIPTS(T, ...) \
  DESCRIBE(T) {                    \
    c.name(#T);                    \
    FOR_SCRIPTS(__VA_ARGS__)       \
  }
#define MANAGER_FOR_SCRIPTS(T, ...) \
  DESCRIBE(T) {                     \
    c.name(#T).open("Inst", &Inst); \
    FOR_SCRIPTS(__VA_ARGS__)        \
  }

// what(a) what(b) ..., for up to 80 of them.
#define EACH(what, ...) __VA_OPT__(EACH_D(EACH_ONE(what, __VA_ARGS__)))
#define EACH_D(...) EACH_C(EACH_C(EACH_C(EACH_C(__VA_ARGS__))))
#define EACH_C(...) EACH_B(EACH_B(EACH_B(EACH_B(__VA_ARGS__))))
#define EACH_B(...) EACH_A(EACH_A(EACH_A(EACH_A(__VA_ARGS__))))
#define EACH_A(...) __VA_ARGS__
#define EACH_ONE(what, first, ...) what(first) __VA_OPT__(EACH_AGAIN EACH_LATER(what, __VA_ARGS__))
#define EACH_LATER ()
#define EACH_AGAIN() EACH_ONE

template <class T>
std::type_identity<T> describedBy(const ClassOf<T>&);
template <class T>
std::type_identity<T> describedBy(const ClassOf<StandIn<T>>&);

// A field as such, and as the manager's.
template <auto field>
struct FieldAccess;
template <class T, class V, V T::* field>
struct FieldAccess<field> {
  static const V& get(const T& object) { return object.*field; }
  static void set(T& object, const V& value) { object.*field = value; }
  static V getOfInst() { return theInst<T>().*field; }
  static void setOfInst(V value) { theInst<T>().*field = std::move(value); }
};

// Scripts hold bytes as texts, so that is what a function takes from them and gives them.
template <class T>
using HeldAs =
    std::conditional_t<std::is_same_v<T, ByteView>, std::string_view,
                       std::conditional_t<std::is_same_v<T, std::optional<ByteView>>, std::optional<std::string>, T>>;
inline std::string held(const Bytes& bytes) { return std::string(ByteView(bytes).text()); }
inline std::optional<std::string> held(const std::optional<Bytes>& bytes) {
  return bytes ? std::optional(held(*bytes)) : std::nullopt;
}
template <auto function, class R, class... A>
constexpr auto withTexts(R (*)(A...)) {
  if constexpr (std::is_same_v<R, Bytes> || std::is_same_v<R, std::optional<Bytes>>)
    return +[](HeldAs<A>... arguments) { return held(function(arguments...)); };
  else if constexpr (!(std::is_same_v<A, HeldAs<A>> && ...))
    return +[](HeldAs<A>... arguments) { return function(arguments...); };
  else
    return function;
}

template <class T>
constexpr bool standsIn = false;
template <class T>
constexpr bool standsIn<StandIn<T>> = true;

// What an object keeps for itself, like _next and m_list: scripts may read it, but it only fits as the object left it.
inline bool isInner(std::string_view name) {
  return name.starts_with('_') || name.starts_with("m_") || (name.size() > 1 && name[0] == 'm' && name[1] <= 'Z');
}

template <auto member, class T>
void openMember(ClassOf<T>& c, const char* name) {
  using Member = decltype(member);
  if constexpr (std::is_member_function_pointer_v<Member>) {
    if constexpr (standsIn<T>)
      c.fn(name, onInst<member>);
    else
      c.msg(name, member);
  } else if constexpr (std::is_member_object_pointer_v<Member>) {
    using Field = FieldAccess<member>;
    if constexpr (standsIn<T>)
      c.open(name, &Field::getOfInst, &Field::setOfInst);
    else if (isInner(name))
      c.open(name, &Field::get);
    else
      c.open(name, &Field::get, &Field::set);
  } else if constexpr (std::is_function_v<std::remove_pointer_t<Member>>) {
    c.fn(name, withTexts<member>(member));
  } else if constexpr (std::is_convertible_v<decltype(*member), const Object*>) {
    c.open(name, +[] { return *member; });
  } else {
    c.var(name, asVariable(*member));
  }
}

}  // namespace client
