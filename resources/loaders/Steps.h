// Steps: long work that stops now and then and goes on from there, written as one coroutine.
//
//   Steps Sorter::Run() {
//     for (Item& item : items) {
//       sort(item);
//       co_await Steps::Pause();
//     }
//     co_await Other();                // its pauses are pauses of the whole
//   }
//   m_steps = Run();
//   ...
//   const bool done = m_steps.Go();    // up to the next pause
//
// An error ends the work; Go() throws it. Dropping the steps drops the work where it stands.
#pragma once

#include <coroutine>
#include <exception>
#include <utility>

namespace client {

class [[nodiscard]] Steps {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  // Stops here, or not if it isn't needed.
  struct Pause {
    explicit Pause(bool needed = true) : needed(needed) {}
    bool needed;
    bool await_ready() const noexcept { return !needed; }
    void await_suspend(Handle work) const noexcept { work.promise().whole->paused = true; }
    void await_resume() const noexcept {}
  };

  struct promise_type {
    promise_type* whole = this;  // the work that this is a part of
    Handle caller;               // who waits for this part
    Handle now;                  // of the whole: where it is
    bool paused = false;
    std::exception_ptr error;

    // Goes back to the caller by way of Go(), so that many parts in a row need no deep stack.
    struct Return {
      bool await_ready() const noexcept { return false; }
      void await_suspend(Handle part) const noexcept { part.promise().whole->now = part.promise().caller; }
      void await_resume() const noexcept {}
    };
    Steps get_return_object() { return Steps(now = Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    Return final_suspend() noexcept { return {}; }
    void return_void() noexcept {}
    void unhandled_exception() noexcept { error = std::current_exception(); }
  };

  Steps() = default;
  explicit Steps(Handle work) : m_work(work) {}
  Steps(Steps&& other) noexcept : m_work(std::exchange(other.m_work, nullptr)) {}
  Steps& operator=(Steps&& other) noexcept {
    std::swap(m_work, other.m_work);
    return *this;
  }
  ~Steps() {
    if (m_work) m_work.destroy();
  }

  // There is work, done or not.
  explicit operator bool() const { return m_work != nullptr; }
  // Works until the next pause. True when all is done.
  bool Go() {
    promise_type& whole = m_work.promise();
    whole.paused = false;
    while (!whole.paused && !m_work.done()) whole.now.resume();
    if (whole.error) std::rethrow_exception(std::exchange(whole.error, nullptr));
    return m_work.done();
  }

  // As a part of other work.
  auto operator co_await() && {
    struct Part {
      Handle part;
      bool await_ready() const noexcept { return false; }
      void await_suspend(Handle caller) const noexcept {
        part.promise().caller = caller;
        part.promise().whole = caller.promise().whole;
        part.promise().whole->now = part;
      }
      void await_resume() const {
        if (part.promise().error) std::rethrow_exception(part.promise().error);
      }
    };
    return Part{m_work};
  }

 private:
  Handle m_work;
};

}  // namespace client
