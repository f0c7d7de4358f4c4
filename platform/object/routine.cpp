/*
 * Runs coroutines that belong to components. RoutineWait::begin() notes in a routine's state what
 * it waits for, and each run of the scheduler resumes those whose wait is over. One that waits for
 * another routine is not asked but stands in that routine's list, and is freed when it ends. The
 * coroutine is destroyed as soon as it is over, while its state lives on for handles and for the
 * walk that may be under way.
 */
#include "platform/object/routine.h"

#include <algorithm>
#include <vector>

#include "platform/app/time.h"
#include "platform/base/error.h"
#include "platform/object/internal.h"
#include "platform/object/phases.h"

namespace platform {

namespace detail {
struct RoutineState {
  std::coroutine_handle<Routine::promise_type> code;  // none once it is over
  Component* component;
  // Gone together with the frame, so `code` has to be checked before this is read.
  const RoutineWait* wait = nullptr;  // stands in the routine's own frame
  int64_t waitFrame = 0;
  double waitUntil = 0;
  bool inside = false;   // its code runs just now
  bool stopped = false;  // from inside: ends at the next wait
  std::vector<std::shared_ptr<RoutineState>> waiters;
};
}  // namespace detail

using State = detail::RoutineState;

class RoutineScheduler {
 public:
  static RoutineScheduler& it() {
    static auto* scheduler = new RoutineScheduler;
    return *scheduler;
  }

  RoutineHandle start(Component& component, Routine&& routine) {
    RoutineHandle handle;
    handle.state_ = std::make_shared<State>(State{std::exchange(routine.code_, nullptr), &component});
    handle.state_->code.promise().state = handle.state_.get();
    // Listed before it first runs, because begin() may look it up through shared(). The code up to
    // the first wait runs inside this call.
    routines_.push_back(handle.state_);
    goOn(handle.state_);
    return handle;
  }

  // A coroutine must not be destroyed while it runs, so one that stops itself is only marked;
  // goOn() finishes it once it suspends.
  void stop(const std::shared_ptr<State>& r) {
    if (r->inside)
      r->stopped = true;
    else
      finish(*r);
  }

  void stopAll(const Component& component) {
    // By index and with a copied pointer: finishing runs destructors of locals, which may start
    // routines and make the row grow.
    for (size_t i = 0; i < routines_.size(); ++i)
      if (auto r = routines_[i]; r->component == &component) stop(r);
  }

  std::shared_ptr<State> shared(const State& routine) const {
    // The routine must be in the row. One whose code is running is, since run() removes only those
    // without code.
    return *std::find_if(routines_.begin(), routines_.end(), [&](const auto& r) { return r.get() == &routine; });
  }

  // Every routine has its turn at most once, in the order of their starts; then those that waited for one that ended.
  void run(bool atEndOfFrame) {
    // Those started during the run lie behind `count`; they have already run to their first wait.
    const size_t count = routines_.size();
    for (size_t i = 0; i < count; ++i)
      if (auto r = routines_[i]; r->code && !r->inside && isDue(r, atEndOfFrame)) goOn(r);
    // A freed routine may end at once and free its own waiters, so this repeats until none is
    // left. One that was stopped in between has no code and is passed over.
    while (!freed_.empty())
      for (const auto& r : std::exchange(freed_, {}))
        if (r->code) goOn(r);
    std::erase_if(routines_, [](const auto& r) { return !r->code; });
  }

 private:
  bool isDue(const std::shared_ptr<State>& r, bool atEndOfFrame) {
    using For = RoutineWait::For;
    if (atEndOfFrame || r->wait->what == For::EndOfFrame) return atEndOfFrame && r->wait->what == For::EndOfFrame;
    switch (r->wait->what) {
      case For::Frame:
        return frameCount() > r->waitFrame;
      case For::Seconds:
        // A wait of 0.5 begun in frame 7 at time 10 is over from frame 8 on, once time reaches
        // 10.5. A wait of 0 still lets one frame pass.
        return frameCount() > r->waitFrame && gameTime() >= r->waitUntil;
      case For::Condition:
        break;
      default:
        return false;
    }
    try {
      return !r->wait->done.alive() || r->wait->done();
    } catch (const std::exception& e) {
      logException("the condition of a routine", e);
      stop(r);
      return false;
    }
  }

  void goOn(const std::shared_ptr<State>& r) {
    r->inside = true;
    r->code.resume();
    r->inside = false;
    if (r->stopped || r->code.done()) finish(*r);
  }

  void finish(State& r) {
    if (!r.code) return;
    // The handle is emptied before the destruction, so a stop() from a local's destructor finds
    // the routine over and does not destroy it twice.
    std::exchange(r.code, nullptr).destroy();  // its locals may call anything
    // Only listed here and resumed by run(), also when the stop came from outside a run.
    for (auto& waiter : r.waiters) freed_.push_back(std::move(waiter));
    r.waiters.clear();
  }

  std::vector<std::shared_ptr<State>> routines_;
  std::vector<std::shared_ptr<State>> freed_;
};

bool RoutineHandle::running() const { return state_ && state_->code; }
void RoutineHandle::stop() {
  if (running()) RoutineScheduler::it().stop(state_);
}

bool RoutineWait::begin(State& routine) const {
  // It has to suspend, so that goOn() gets control back and can finish it.
  if (routine.stopped) return true;
  routine.wait = this;
  routine.waitFrame = frameCount();
  routine.waitUntil = gameTime() + seconds;
  if (what != For::Other) return true;
  // Nothing to wait for: the routine goes on without suspending.
  if (!other.running()) return false;
  // If A waits for B and B now asks for A, the walk goes from A to B, meets the asker and throws.
  // It ends at a routine that is running, whose `wait` is an old one.
  for (const State* r = other.state_.get(); r && r->code; r = r->inside ? nullptr : r->wait->other.state_.get())
    if (r == &routine) throw Error("it waits for itself");
  other.state_->waiters.push_back(RoutineScheduler::it().shared(routine));
  return true;
}

Routine Routine::promise_type::get_return_object() {
  return Routine(std::coroutine_handle<promise_type>::from_promise(*this));
}

void Routine::promise_type::unhandled_exception() {
  try {
    throw;
  } catch (const std::exception& e) {
    // Once this returns, the coroutine comes to its final suspend, as after a normal end.
    logException("a routine of " + state->component->classInfo().name(), e);
  }
}

RoutineHandle Component::start(Routine routine) {
  if (ObjectAccess::ending(*this)) {
    logError(classInfo().name() + " is destroyed and starts no routine");
    return {};
  }
  state_ |= ObjectAccess::HasRoutines;
  return RoutineScheduler::it().start(*this, std::move(routine));
}

void Component::stopAll() { RoutineScheduler::it().stopAll(*this); }

void ObjectAccess::endRoutines(Component& c) { RoutineScheduler::it().stopAll(c); }

void runDueWork() {
  // Before the routines, so that those see in the same frame what the invokes did.
  ObjectAccess::runInvokes();
  RoutineScheduler::it().run(false);
}

void runEndOfFrameRoutines() { RoutineScheduler::it().run(true); }

}  // namespace platform
