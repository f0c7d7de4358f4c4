// The folder's classes that scripts and tools find by name.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/Platform.h"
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
  static std::shared_ptr<StandIn> Inst() { return T::Inst() ? std::make_shared<StandIn>() : nullptr; }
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
  T* const inst = T::Inst();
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

}  // namespace client
