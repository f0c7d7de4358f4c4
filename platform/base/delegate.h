// Delegate: a function with its target, comparable by identity. Event: an ordered list of delegates.
//
//   Delegate<void(int)> d = bind<&Door::onKnock>(door);   // a method; does nothing once an engine object `door` is dead
//   Delegate<void(int)> f = bind<&countKnocks>();         // a free function
//   Delegate<void(int)> l = [this](int n) { ... };        // equal only to copies of itself
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "platform/object/ref.h"

namespace platform {

namespace detail {
// The address of a function's tag is its identity. (The address of the thunk is not: linkers fold equal ones.)
template <auto F>
inline char functionTag = 0;

template <class T>
struct IsSharedPtr : std::false_type {};
template <class T>
struct IsSharedPtr<std::shared_ptr<T>> : std::true_type {};
}  // namespace detail

template <class Signature>
class Delegate;

template <class R, class... A>
class Delegate<R(A...)> {
 public:
  Delegate() = default;
  Delegate(std::nullptr_t) {}

  template <class F>
    requires(!std::is_same_v<std::remove_cvref_t<F>, Delegate> && std::is_invocable_r_v<R, F&, A...>)
  Delegate(F&& f) {
    auto closure = std::make_shared<std::remove_cvref_t<F>>(std::forward<F>(f));
    target_ = closure.get();
    function_ = closure.get();
    call_ = [](const Delegate& d, A... args) -> R {
      return (*static_cast<std::remove_cvref_t<F>*>(d.target_))(std::forward<A>(args)...);
    };
    owner_ = std::move(closure);
  }

  // Calls it. A dead engine object as target, or no function at all, does nothing and returns R().
  R operator()(A... args) const {
    if (!call_ || (isObject_ && !object_)) return R();
    return call_(*this, std::forward<A>(args)...);
  }

  explicit operator bool() const { return call_ != nullptr; }
  // False once an engine object as target is destroyed.
  bool alive() const { return call_ && (!isObject_ || object_); }

  // Same target and same function, also after the target's death.
  bool operator==(const Delegate& o) const {
    return function_ == o.function_ && target_ == o.target_ && objectId() == o.objectId();
  }
  size_t hash() const {
    return std::hash<const void*>()(function_) * 31 + std::hash<const void*>()(target_) + size_t(objectId());
  }

  template <auto F, class T>
  static Delegate method(T* target) {
    Delegate d;
    d.function_ = &detail::functionTag<F>;
    d.target_ = const_cast<std::remove_const_t<T>*>(target);
    if constexpr (std::is_convertible_v<T*, Object*>) {
      d.isObject_ = true;
      d.object_ = Ref<Object>(target);
    }
    d.call_ = [](const Delegate& self, A... args) -> R {
      return (static_cast<T*>(self.target_)->*F)(std::forward<A>(args)...);
    };
    return d;
  }
  template <auto F, class T>
  static Delegate method(std::shared_ptr<T> target) {
    Delegate d = method<F>(target.get());
    d.owner_ = std::move(target);
    return d;
  }
  template <auto F>
  static Delegate function() {
    Delegate d;
    d.function_ = &detail::functionTag<F>;
    d.call_ = [](const Delegate&, A... args) -> R { return F(std::forward<A>(args)...); };
    return d;
  }

 private:
  int32_t objectId() const { return isObject_ ? object_.instanceId() : 0; }

  R (*call_)(const Delegate&, A...) = nullptr;
  const void* function_ = nullptr;
  void* target_ = nullptr;
  std::shared_ptr<void> owner_;  // keeps a lambda or a shared target alive
  Ref<Object> object_;
  bool isObject_ = false;
};

namespace detail {
// What bind() returns: becomes a Delegate of whatever signature the receiver wants.
template <auto F, class T>
struct BoundMethod {
  T target;
  template <class R, class... A>
  operator Delegate<R(A...)>() const {
    return Delegate<R(A...)>::template method<F>(target);
  }
};
template <auto F>
struct BoundFunction {
  template <class R, class... A>
  operator Delegate<R(A...)>() const {
    return Delegate<R(A...)>::template function<F>();
  }
};
}  // namespace detail

// Method of a plain or engine object; the caller keeps a plain one alive.
template <auto F, class T>
detail::BoundMethod<F, T*> bind(T* target) {
  return {target};
}
// Method of a shared object, which the delegate keeps alive.
template <auto F, class T>
detail::BoundMethod<F, std::shared_ptr<T>> bind(std::shared_ptr<T> target) {
  return {std::move(target)};
}
template <auto F>
detail::BoundFunction<F> bind() {
  return {};
}

template <class Signature>
class Event;

template <class R, class... A>
class Event<R(A...)> {
 public:
  using Handler = Delegate<R(A...)>;

  void add(Handler handler) { edit().push_back(std::move(handler)); }
  // Adds it unless an equal one is there.
  void addOnce(Handler handler) {
    if (!contains(handler)) add(std::move(handler));
  }
  // Removes the last one that is equal; false when there is none.
  bool remove(const Handler& handler) {
    if (!contains(handler)) return false;
    auto& list = edit();
    for (size_t i = list.size(); i-- > 0;)
      if (list[i] == handler) {
        list.erase(list.begin() + ptrdiff_t(i));
        return true;
      }
    return false;
  }
  void clear() { handlers_ = nullptr; }
  bool contains(const Handler& handler) const {
    if (handlers_)
      for (const Handler& h : *handlers_)
        if (h == handler) return true;
    return false;
  }
  size_t size() const { return handlers_ ? handlers_->size() : 0; }
  bool empty() const { return size() == 0; }
  // A copy, for a caller that must go on when one of them throws.
  std::vector<Handler> handlers() const { return handlers_ ? *handlers_ : std::vector<Handler>(); }

  // Calls all in order; changes made meanwhile count from the next firing. The last result counts.
  R operator()(A... args) const {
    const auto snapshot = handlers_;
    if constexpr (std::is_void_v<R>) {
      if (snapshot)
        for (const Handler& h : *snapshot) h(args...);
    } else {
      R result{};
      if (snapshot)
        for (const Handler& h : *snapshot) result = h(args...);
      return result;
    }
  }

 private:
  // The list is copied before a change while a firing still reads it.
  std::vector<Handler>& edit() {
    if (!handlers_)
      handlers_ = std::make_shared<std::vector<Handler>>();
    else if (handlers_.use_count() > 1)
      handlers_ = std::make_shared<std::vector<Handler>>(*handlers_);
    return *handlers_;
  }
  std::shared_ptr<std::vector<Handler>> handlers_;
};

}  // namespace platform

template <class S>
struct std::hash<platform::Delegate<S>> {
  size_t operator()(const platform::Delegate<S>& d) const { return d.hash(); }
};
