// More short forms for descriptions, beside those of core/Classes.h.
#pragma once

#include <initializer_list>
#include <utility>

#include "platform/registry/registry.h"

namespace client {

// Opens what a part of an object can do as if it were the object's own:
//
//   constexpr auto itsMotion = [](DisplayObjectVx& d) -> DisplayMotion& { return d.motion(); };
//   openOfPart<itsMotion, &DisplayMotion::StopMove>(c, "StopMove");
//   openOfPart<itsMotion, &DisplayMotion::speed, &DisplayMotion::setSpeed>(c, "speed");   // a value
template <class T, auto part, auto method>
struct OfPart;
template <class T, auto part, class P, class R, class... A, R (P::*method)(A...)>
struct OfPart<T, part, method> {
  static R call(T& object, A... arguments) { return (part(object).*method)(std::forward<A>(arguments)...); }
};
template <class T, auto part, class P, class R, class... A, R (P::*method)(A...) const>
struct OfPart<T, part, method> {
  static R call(T& object, A... arguments) { return (part(object).*method)(std::forward<A>(arguments)...); }
};

template <auto part, auto method, class T>
void openOfPart(ClassOf<T>& c, const char* name) {
  c.msg(name, &OfPart<T, part, method>::call);
}
template <auto part, auto get, auto set, class T>
void openOfPart(ClassOf<T>& c, const char* name) {
  c.open(name, &OfPart<T, part, get>::call, &OfPart<T, part, set>::call);
}

// Values that scripts may ask for and set, and that are always 0, false or none here.
template <class V, class T>
void openIdle(ClassOf<T>& c, std::initializer_list<const char*> names) {
  for (const char* name : names) c.open(name, +[](T&) { return V(); }, +[](T&, V) {});
}

// Methods that take whatever they are given and always answer 0, false or none.
template <class V, class T>
void openMute(ClassOf<T>& c, std::initializer_list<const char*> names) {
  for (const char* name : names) c.msg(name, +[](T&) { return V(); });
}

}  // namespace client
