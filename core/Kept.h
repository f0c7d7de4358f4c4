// What scripts may keep for as long as they like: an object that is shared stays so, any other record is copied, arrays
// become lists, and maps tables.
#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/Platform.h"
#include "platform/base/bytes.h"
#include "platform/base/keyed_values.h"
#include "platform/base/text.h"
#include "platform/registry/registry.h"

namespace client {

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
struct Given<ByteView> {
  using type = std::string_view;
  static ByteView take(std::string_view given) { return given; }
};
template <>
struct Given<std::optional<ByteView>> {
  using type = std::optional<std::string>;
  static std::optional<ByteView> take(const std::optional<std::string>& given) { return given; }
};
template <>
struct Given<std::u16string_view> {
  using type = std::string;
  static std::u16string take(const std::string& given) { return toUtf16(given); }
};

// Scripts hold bytes as texts, so that is what functions give them.
template <class R>
auto result(R&& r) {
  using T = std::remove_cvref_t<R>;
  if constexpr (std::is_same_v<T, Bytes>)
    return std::string(ByteView(r).text());
  else if constexpr (std::is_same_v<T, std::optional<Bytes>>)
    return r ? std::optional(result(*r)) : std::nullopt;
  else if constexpr (std::is_lvalue_reference_v<R> && std::is_polymorphic_v<T>)
    return target(&r);
  else
    return value<T>(r);
}

// Whether a script can be given a value as it is.
template <class T>
constexpr bool isAsIs =
    std::is_same_v<decltype(value<std::remove_cv_t<T>>(std::declval<const T&>())), std::remove_cv_t<T>>;
template <class R>
constexpr bool givesAsIs() {
  using T = std::remove_cvref_t<R>;
  if constexpr (std::is_void_v<R> || platform::detail::EngineObject<std::remove_cv_t<std::remove_pointer_t<T>>>)
    return true;
  else
    return std::is_same_v<decltype(result<R>(std::declval<R>())), T>;
}
template <class R, class... A>
constexpr bool isFit = givesAsIs<R>() && (std::is_same_v<typename Given<A>::type, A> && ...);

template <auto method, class C, class R, class... A>
constexpr auto call = +[](C& self, typename Given<A>::type... given) {
  if constexpr (std::is_void_v<R>)
    (self.*method)(Given<A>::take(given)...);
  else
    return result<R>((self.*method)(Given<A>::take(given)...));
};
template <auto method, class C, class R, class... A>
constexpr auto callOf(R (C::*)(A...)) {
  if constexpr (isFit<R, A...>)
    return method;
  else
    return call<method, C, R, A...>;
}
template <auto method, class C, class R, class... A>
constexpr auto callOf(R (C::*)(A...) const) {
  if constexpr (isFit<R, A...>)
    return method;
  else
    return call<method, const C, R, A...>;
}
template <auto function, class R, class... A>
constexpr auto callOf(R (*)(A...)) {
  if constexpr (isFit<R, A...>)
    return function;
  else
    return +[](typename Given<A>::type... given) {
      if constexpr (std::is_void_v<R>)
        function(Given<A>::take(given)...);
      else
        return result<R>(function(Given<A>::take(given)...));
    };
}

}  // namespace kept

}  // namespace client
