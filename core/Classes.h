// The folder's classes that scripts and tools find by name.
#pragma once

#include <string_view>

#include "core/Kept.h"
#include "core/Platform.h"

namespace client {

void registerCoreClasses();
// The helpers among them, which that calls.
void registerHelperClasses();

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
template <auto method, class T, class R, class... A>
constexpr auto callOnInst(R (T::*)(A...)) {
  return +[](typename kept::Given<A>::type... given) {
    return kept::call<method, T, R, A...>(theInst<T>(), std::move(given)...);
  };
}
template <auto method, class T, class R, class... A>
constexpr auto callOnInst(R (T::*)(A...) const) {
  return +[](typename kept::Given<A>::type... given) {
    return kept::call<method, const T, R, A...>(theInst<T>(), std::move(given)...);
  };
}
// A manager's method as a function.
template <auto method>
constexpr auto onInst = callOnInst<method>(method);

// In a description: members that only scripts call by name.
//
//   FOR_SCRIPTS(GetShader, SetShader, s_names)
//
// Functions, static variables and fields, which are neither stored nor cloned for it. What they give may be kept by a
// script for as long as it likes. One of several functions of a name is told by its signature:
// c.fn("Get", +[](int32_t id) { return Shaders::Get(id); }).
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

// what(a) what(b) ..., for up to 340 of them.
#define EACH(what, ...) __VA_OPT__(EACH_E(EACH_ONE(what, __VA_ARGS__)))
#define EACH_E(...) EACH_D(EACH_D(EACH_D(EACH_D(__VA_ARGS__))))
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

template <class T>
constexpr bool standsIn = false;
template <class T>
constexpr bool standsIn<StandIn<T>> = true;

// What an object keeps for itself, like _next and m_list: scripts may read it, but it only fits as the object left it.
inline bool isInner(std::string_view name) {
  return name.starts_with('_') || name.starts_with("m_") || (name.size() > 1 && name[0] == 'm' && name[1] <= 'Z');
}

template <auto field, class T, class C, class V>
void openField(ClassOf<T>& c, const char* name, V C::*) {
  constexpr auto get = +[](const T& object) { return kept::value<std::remove_const_t<V>>(object.*field); };
  if constexpr (kept::isAsIs<V> && std::is_copy_assignable_v<V>) {
    if (!isInner(name)) {
      c.open(name, get, +[](T& object, const V& value) { object.*field = value; });
      return;
    }
  }
  c.open(name, get);
}
template <auto field, class T, class C, class V>
void openField(ClassOf<StandIn<T>>& c, const char* name, V C::*) {
  c.open(
      name, +[] { return kept::value<V>(theInst<T>().*field); },
      +[](V value) { theInst<T>().*field = std::move(value); });
}

template <auto member, class T>
void openMember(ClassOf<T>& c, const char* name) {
  using Member = decltype(member);
  if constexpr (std::is_member_function_pointer_v<Member>) {
    if constexpr (standsIn<T>)
      c.fn(name, onInst<member>);
    else
      c.msg(name, kept::callOf<member>(member));
  } else if constexpr (std::is_member_object_pointer_v<Member>) {
    openField<member>(c, name, member);
  } else if constexpr (std::is_function_v<std::remove_pointer_t<Member>>) {
    c.fn(name, kept::callOf<member>(member));
  } else {
    using Variable = std::remove_pointer_t<Member>;
    if constexpr (kept::isAsIs<Variable> && !std::is_convertible_v<Variable, const Object*>)
      c.var(name, member);
    else
      c.open(name, +[] { return kept::value<std::remove_cv_t<Variable>>(*member); });
  }
}

}  // namespace client
