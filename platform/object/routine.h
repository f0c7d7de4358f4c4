// Routines: C++20 coroutines that live over several frames.
//
//   Routine Door::openSlowly(Door& door, float seconds) {   // a named function; the first argument is its component,
//     co_await forSeconds(seconds);                         // all others are taken by value
//     door.open();
//   }
//   RoutineHandle h = door.start(Door::openSlowly(door, 2));
//
// The first step runs inside start(). A routine ends with its component, but not when that is disabled or inactive. An
// exception is logged and ends it. A wait for frames or seconds never ends in the frame in which it began; whoever
// waits for another routine goes on in the same pass in which that one ends.
#pragma once

#include <coroutine>
#include <cstdint>
#include <memory>
#include <type_traits>

#include "platform/base/delegate.h"
#include "platform/object/component.h"

namespace platform {

namespace detail {
struct RoutineState;  // shared by the scheduler, the handle and whoever waits
}

class RoutineHandle {
 public:
  bool running() const;
  // Ends it. A routine may end itself so: it runs on to its next wait, and not beyond.
  void stop();

 private:
  friend class Routine;
  friend class RoutineScheduler;
  friend struct RoutineWait;
  std::shared_ptr<detail::RoutineState> state_;
};

// What a routine can wait for.
struct RoutineWait {
  enum class For { Frame, Seconds, EndOfFrame, Condition, Other } what;
  float seconds = 0;
  Delegate<bool()> done = nullptr;
  RoutineHandle other = {};

  bool await_ready() const noexcept { return false; }
  template <class Promise>
  bool await_suspend(std::coroutine_handle<Promise> routine) {
    return begin(*routine.promise().state);
  }
  void await_resume() const noexcept {}

 private:
  bool begin(detail::RoutineState& routine) const;  // false: there is nothing to wait for
};
inline RoutineWait nextFrame() { return {RoutineWait::For::Frame}; }
inline RoutineWait forSeconds(float gameTime) { return {RoutineWait::For::Seconds, gameTime}; }
// After everything is drawn; the frame's picture can still be read.
inline RoutineWait endOfFrame() { return {RoutineWait::For::EndOfFrame}; }
// Asked once a frame until it answers true, or the object that it asks is destroyed.
inline RoutineWait until(Delegate<bool()> done) { return {RoutineWait::For::Condition, 0, std::move(done)}; }
inline RoutineWait ended(RoutineHandle other) { return {RoutineWait::For::Other, 0, nullptr, std::move(other)}; }

class Routine {
 public:
  struct promise_type {
    Routine get_return_object();
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() noexcept {}
    void unhandled_exception();  // logs it
    detail::RoutineState* state = nullptr;
  };
  explicit Routine(std::coroutine_handle<promise_type> code) : code_(code) {}
  Routine(Routine&& o) noexcept : code_(std::exchange(o.code_, nullptr)) {}
  ~Routine() {
    if (code_) code_.destroy();
  }

 private:
  friend class RoutineScheduler;
  std::coroutine_handle<promise_type> code_;
};

namespace detail {
// A lambda is an incomplete type inside its own body, which is how capturing ones are refused.
template <class F>
concept Complete = requires {
  sizeof(std::remove_reference_t<F>);
};
template <class F>
constexpr bool goodFirstArgument() {
  if constexpr (!Complete<F>)
    return false;
  else
    return !std::is_reference_v<F> || std::is_base_of_v<Component, std::remove_cvref_t<F>>;
}
}  // namespace detail

}  // namespace platform

template <class F, class... A>
struct std::coroutine_traits<platform::Routine, F, A...> {
  static_assert(platform::detail::goodFirstArgument<F>() && (!std::is_reference_v<A> && ...),
                "a routine is a named function with its arguments by value");
  using promise_type = platform::Routine::promise_type;
};
