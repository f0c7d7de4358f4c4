// Lets scripts look into the program objects that they are given: records, rows of tables, resources, cameras ...
//
//   RECORD_FOR_SCRIPTS(Resource, ResID, GetResInfo, IsLoaded)
//   RECORD_FOR_SCRIPTS_OF(TextureResource, Resource, GetTexture)   // and all that Resource has
//   registerRecords<Resource, TextureResource>();                  // bases first
//
// The members are named as for FOR_SCRIPTS. What they give may be kept by a script for as long as it likes: an object
// that is shared stays so, any other record is copied, arrays become lists, and maps tables.
#pragma once

#include <span>

#include "core/Classes.h"
#include "platform/base/keyed_values.h"
#include "platform/base/text.h"
#include "platform/registry/outside.h"

namespace client {

// Those of core, the bases of others.
void registerCoreRecords();

template <class T>
struct Record;

// With more than a list of names:  DESCRIBE_RECORD(Resource, LeakTracker) { c.name("Resource"); ... }
#define DESCRIBE_RECORD(T, B)            \
  template <>                            \
  struct Record<T> {                     \
    using Base = B;                      \
    static void describe(ClassOf<T>& c); \
  };                                     \
  inline void Record<T>::describe(ClassOf<T>& c)
#define RECORD_FOR_SCRIPTS_OF(T, B, ...) \
  DESCRIBE_RECORD(T, B) {                \
    c.name(#T);                          \
    KEPT_FOR_SCRIPTS(__VA_ARGS__)        \
  }
#define RECORD_FOR_SCRIPTS(T, ...) RECORD_FOR_SCRIPTS_OF(T, void, __VA_ARGS__)

// Takes classes that describe themselves, too: then their names are known.
template <class... T>
void registerRecords() {
  const auto add = []<class R>(std::type_identity<R>) {
    if constexpr (platform::detail::Described<R>)
      registerClass<R>();
    else
      describeOutside<R, typename Record<R>::Base>(&Record<R>::describe);
  };
  (add(std::type_identity<T>()), ...);
}

// In the description of any class: members whose results have to be made fit to be kept.
#define KEPT_FOR_SCRIPTS(...) EACH(KEPT_FOR_SCRIPT, __VA_ARGS__)
#define KEPT_FOR_SCRIPT(name) openKept<&decltype(describedBy(c))::type::name>(c, #name);

namespace kept {

using platform::detail::In;
using platform::detail::kindOf;

template <class T>
concept ListOf = requires(const T& list) { list.begin(), list.end(); } && !requires { typename T::mapped_type; };
// By number or text.
template <class T>
concept MapOf = requires { typename T::mapped_type; } &&
                (std::is_integral_v<typename T::key_type> || std::is_enum_v<typename T::key_type> ||
                 std::is_same_v<typename T::key_type, std::string>);

// A number, a text, a vector ..., or a reference.
template <class T>
constexpr bool isPlain = !std::is_class_v<T> || kindOf<T>() <= Kind::Ref || kindOf<T>() == Kind::Value;
// Whoever points to it can share it.
template <class T>
constexpr bool isShared =
    std::is_base_of_v<Object, T> || platform::detail::LivesOn<T> || requires(T& t) { t.shared_from_this(); };

template <class T>
auto value(const T& v);

template <class T>
auto target(const T* t) {
  T* const object = const_cast<T*>(t);
  if constexpr (std::is_base_of_v<Object, T>) {
    return Ref<T>(object);
  } else if constexpr (requires { object->shared_from_this(); }) {
    return object ? std::static_pointer_cast<T>(object->shared_from_this()) : nullptr;
  } else if constexpr (platform::detail::LivesOn<T>) {
    return object;
  } else {
    static_assert(!std::is_polymorphic_v<T> || std::is_final_v<T>, "a copy would lose what a derived class adds");
    using Kept = decltype(value(*t));
    using Maybe = std::conditional_t<std::is_void_v<In<std::shared_ptr, Kept>>, std::optional<Kept>, Kept>;
    return t ? Maybe(value(*t)) : Maybe();
  }
}

template <class T>
auto value(const T& v) {
  if constexpr (std::is_array_v<T>) {
    return value(std::span(v));
  } else if constexpr (std::is_same_v<T, const char*>) {
    return std::string(v);
  } else if constexpr (std::is_pointer_v<T>) {
    return target(v);
  } else if constexpr (std::is_same_v<T, char16_t> || std::is_same_v<T, std::u16string>) {
    return toUtf8(std::u16string{v});
  } else if constexpr (std::is_same_v<T, size_t>) {
    return int32_t(v);                                            // -1 for none
  } else if constexpr (requires { typename T::deleter_type; }) {  // std::unique_ptr
    return target(v.get());
  } else if constexpr (isPlain<T>) {
    return v;
  } else if constexpr (std::is_same_v<T, std::string_view>) {
    return std::string(v);
  } else if constexpr (!std::is_void_v<In<std::shared_ptr, T>>) {
    using Target = In<std::shared_ptr, T>;
    if constexpr (std::is_const_v<Target>)
      return target(v.get());
    else
      return v;
  } else if constexpr (requires { v.lock(); }) {
    return v.lock();
  } else if constexpr (!std::is_void_v<In<std::optional, T>>) {
    return v ? std::optional(value(*v)) : std::nullopt;
  } else if constexpr (isShared<T>) {
    return target(&v);
  } else if constexpr (ListOf<T>) {
    using Element = std::remove_cvref_t<decltype(*v.begin())>;
    using Kept = decltype(value(std::declval<const Element&>()));
    std::vector<std::conditional_t<std::is_same_v<Kept, bool>, uint8_t, Kept>> all;
    for (const Element& e : v) all.push_back(value(e));
    return all;
  } else if constexpr (MapOf<T>) {
    const auto all = std::make_shared<KeyedValues>();
    for (const auto& [key, each] : v) all->emplace_back(boxed(key), boxed(value(each)));
    return all;
  } else {
    return std::make_shared<T>(v);
  }
}

// What a script gives for a parameter of type A, and that parameter made of it.
template <class A>
struct Given {
  using type = A;
  static A&& take(A& given) { return std::forward<A>(given); }
};
template <>
struct Given<size_t> {
  using type = uint32_t;
  static size_t take(uint32_t given) { return given; }
};
template <>
struct Given<std::u16string_view> {
  using type = std::string;
  static std::u16string take(const std::string& given) { return toUtf16(given); }
};

template <class R>
auto result(R&& r) {
  using T = std::remove_cvref_t<R>;
  if constexpr (std::is_lvalue_reference_v<R> && std::is_polymorphic_v<T>)
    return target(&r);
  else
    return value<T>(r);
}

template <auto method, class C, class R, class... A>
constexpr auto call = +[](C& self, typename Given<A>::type... given) {
  if constexpr (std::is_void_v<R>)
    (self.*method)(Given<A>::take(given)...);
  else
    return result<R>((self.*method)(Given<A>::take(given)...));
};
template <auto method, class C, class R, class... A>
constexpr auto callOf(R (C::*)(A...)) {
  return call<method, C, R, A...>;
}
template <auto method, class C, class R, class... A>
constexpr auto callOf(R (C::*)(A...) const) {
  return call<method, const C, R, A...>;
}
template <auto function, class R, class... A>
constexpr auto callOf(R (*)(A...)) {
  return +[](typename Given<A>::type... given) {
    if constexpr (std::is_void_v<R>)
      function(Given<A>::take(given)...);
    else
      return result<R>(function(Given<A>::take(given)...));
  };
}

// A manager's method as a function.
template <auto method, class C, class R, class... A>
constexpr auto callOnInst(R (C::*)(A...)) {
  return +[](typename Given<A>::type... given) { return call<method, C, R, A...>(theInst<C>(), std::move(given)...); };
}
template <auto method, class C, class R, class... A>
constexpr auto callOnInst(R (C::*)(A...) const) {
  return +[](typename Given<A>::type... given) {
    return call<method, const C, R, A...>(theInst<C>(), std::move(given)...);
  };
}

}  // namespace kept

template <auto member, class T>
void openKept(ClassOf<T>& c, const char* name) {
  using Member = decltype(member);
  if constexpr (std::is_member_function_pointer_v<Member>) {
    if constexpr (standsIn<T>)
      c.fn(name, kept::callOnInst<member>(member));
    else
      c.msg(name, kept::callOf<member>(member));
  } else if constexpr (std::is_member_object_pointer_v<Member>) {
    using Field = std::remove_reference_t<decltype(std::declval<T&>().*member)>;
    constexpr auto get = +[](const T& object) { return kept::value<std::remove_const_t<Field>>(object.*member); };
    if constexpr (std::is_same_v<decltype(get(std::declval<T&>())), Field> && std::is_copy_assignable_v<Field>) {
      if (!isInner(name)) {
        c.open(name, get, +[](T& object, const Field& value) { object.*member = value; });
        return;
      }
    }
    c.open(name, get);
  } else if constexpr (std::is_function_v<std::remove_pointer_t<Member>>) {
    c.fn(name, kept::callOf<member>(member));
  } else {
    using Variable = std::remove_cv_t<std::remove_pointer_t<Member>>;
    if constexpr (std::is_array_v<Variable> || std::is_pointer_v<Variable> || !kept::isPlain<Variable>)
      c.open(name, +[] { return kept::value<Variable>(*member); });
    else
      c.var(name, member);
  }
}

}  // namespace client
