/*
 * Runs named threads that can be told to stop, events to wait for, and a pool that shares work
 * among such threads. A started thread keeps its stop token in a thread-local variable, which
 * sleepFor, WaitEvent and the pool watch, so a request wakes them without being passed along.
 * Running lists the stop sources of threads that haven't ended, which is how stopAllThreads
 * reaches detached ones too. The pool keeps its queue, counts and threads under one mutex and runs
 * the work outside it.
 */
#include "platform/io/thread.h"

#include <pthread.h>
#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <deque>
#include <stop_token>
#include <thread>
#include <vector>

#include "platform/base/log.h"

namespace platform {

struct Thread::State {
  std::string name;
  std::function<void()> body;
  std::atomic<ThreadPriority> priority;
  std::atomic<int> systemId = 0;
  std::atomic<bool> ended = false;
  std::stop_source stop;
  std::thread thread;
};

namespace {

// Empty on threads that Thread didn't start, such as the main one: there stopRequested() is false
// and waits last their full time.
thread_local std::stop_token stopOfThisThread;

// All threads that run, for the end of the program. Never destroyed: threads may outlive the statics.
struct Running {
  std::mutex mutex;
  std::condition_variable fewer;
  // Points into each thread's State, which the thread itself holds until it has taken its entry
  // out.
  std::vector<std::stop_source*> stops;
};
Running& running() {
  static Running* all = new Running;
  return *all;
}

std::chrono::milliseconds milliseconds(double seconds) {
  // Rounds up, so that 0.0001 seconds become 1 millisecond and not 0. The bound of 1e9 seconds,
  // some 31 years, keeps deadlines within the clock's 64-bit nanoseconds.
  return std::chrono::milliseconds(int64_t(std::ceil(std::clamp(seconds, 0.0, 1e9) * 1000)));
}

void applyPriority(int systemId, ThreadPriority priority) {
  // The system refuses to raise a thread without the right to do so; then it stays as it is.
  static constexpr int nice[] = {10, 5, 0, -5, -10};
  if (systemId) ::setpriority(PRIO_PROCESS, id_t(systemId), nice[std::clamp(int(priority), 0, 4)]);
}

}  // namespace

bool isMainThread() {
  static thread_local const bool main = ::gettid() == ::getpid();
  return main;
}

bool stopRequested() { return stopOfThisThread.stop_requested(); }
std::stop_token stopToken() { return stopOfThisThread; }

bool sleepFor(double time) {
  std::mutex mutex;
  std::condition_variable_any never;
  std::unique_lock lock(mutex);
  never.wait_for(lock, stopOfThisThread, milliseconds(time), [] { return false; });
  return !stopRequested();
}

Thread::Thread(const std::string& name, std::function<void()> body, ThreadPriority priority)
    : state_(std::make_shared<State>()) {
  state_->name = name;
  state_->body = std::move(body);
  state_->priority = priority;
  std::lock_guard lock(running().mutex);  // so that it is listed before it can end
  state_->thread = std::thread([state = state_] {
    stopOfThisThread = state->stop.get_token();
    ::pthread_setname_np(::pthread_self(), state->name.substr(0, 15).c_str());
    // The number is published before the priority is read, while setPriority stores the priority
    // before it reads the number. So a change made while the thread starts is applied by at least
    // one of them.
    state->systemId = ::gettid();
    if (state->priority != ThreadPriority::Normal) applyPriority(state->systemId, state->priority);
    try {
      state->body();
    } catch (const std::exception& e) {
      logException("thread " + state->name, e);
    }
    state->ended = true;
    std::lock_guard lock(running().mutex);
    std::erase(running().stops, &state->stop);
    running().fewer.notify_all();
  });
  running().stops.push_back(&state_->stop);
}

Thread& Thread::operator=(Thread&& other) {
  std::swap(state_, other.state_);
  return *this;
}

Thread::~Thread() {
  requestStop();
  join();
}

bool Thread::alive() const { return state_ && !state_->ended; }

void Thread::requestStop() {
  if (state_) state_->stop.request_stop();
}

void Thread::join() {
  if (!state_ || !state_->thread.joinable()) return;
  if (state_->thread.get_id() == std::this_thread::get_id())
    state_->thread.detach();  // it drops its own owner, and ends by itself
  else
    state_->thread.join();
}

void Thread::detach() {
  // Must come before the State is let go: destroying a std::thread that is still joinable ends the
  // program.
  if (state_) state_->thread.detach();
  state_ = nullptr;
}

void Thread::setPriority(ThreadPriority priority) {
  if (!state_ || state_->ended) return;
  state_->priority = priority;
  applyPriority(state_->systemId, priority);
}

bool stopAllThreads(double time) {
  const auto until = std::chrono::steady_clock::now() + milliseconds(time);
  std::unique_lock lock(running().mutex);
  while (!running().stops.empty()) {
    // Copies, asked without the lock: their waits end inside the request.
    std::vector<std::stop_source> stops;
    for (std::stop_source* stop : running().stops) stops.push_back(*stop);
    lock.unlock();
    // Runs the stop callbacks on this very thread. A copy shares its stop state, so it stays valid
    // if its thread ends meanwhile.
    for (std::stop_source& stop : stops) stop.request_stop();
    lock.lock();
    // Looks again after a while, for threads that were started meanwhile.
    const auto next = std::min(until, std::chrono::steady_clock::now() + std::chrono::milliseconds(50));
    running().fewer.wait_until(lock, next, [] { return running().stops.empty(); });
    if (std::chrono::steady_clock::now() >= until) break;
  }
  return running().stops.empty();
}

void WaitEvent::set() {
  std::lock_guard lock(mutex_);
  set_ = true;
  if (kind_ == AutoReset)
    changed_.notify_one();
  else
    changed_.notify_all();
}

void WaitEvent::reset() {
  std::lock_guard lock(mutex_);
  set_ = false;
}

bool WaitEvent::wait() { return wait(1e9); }

bool WaitEvent::wait(double time) {
  std::unique_lock lock(mutex_);
  // Answers the flag as it is at the end, so an event already set gives true even to a thread told
  // to stop.
  if (!changed_.wait_for(lock, stopOfThisThread, milliseconds(time), [this] { return set_; })) return false;
  if (kind_ == AutoReset) set_ = false;
  return true;
}

struct ThreadPool::State {
  std::string name;
  int minimum, maximum;
  ThreadPriority priority;
  mutable std::mutex mutex;
  std::condition_variable_any news;
  std::deque<std::function<void()>> waiting;
  std::vector<std::unique_ptr<Thread>> threads;
  std::vector<std::unique_ptr<Thread>> ended;  // to be joined by the next who comes along
  int busy = 0;  // threads that run work
  bool closed = false;

  void work(Thread* self);
};

void ThreadPool::State::work(Thread* self) {
  std::unique_lock lock(mutex);
  while (!closed) {
    // A thread above the minimum gives up after 5 idle seconds; the others wait practically for
    // ever.
    const bool some = news.wait_for(lock, stopOfThisThread, milliseconds(int(threads.size()) > minimum ? 5 : 1e9),
                                    [this] { return closed || !waiting.empty() || int(threads.size()) > maximum; });
    const bool tooMany = int(threads.size()) > maximum;
    if (closed || stopRequested() || tooMany || (!some && int(threads.size()) > minimum)) break;
    // The idle time ran out, but others left meanwhile and this thread now belongs to the minimum,
    // so it stays.
    if (waiting.empty()) continue;
    std::function<void()> next = std::move(waiting.front());
    waiting.pop_front();
    ++busy;
    lock.unlock();
    try {
      next();
    } catch (const std::exception& e) {
      logException(name, e);
    }
    // Without the lock, since what the work holds may call the pool again when it is destroyed.
    next = nullptr;
    lock.lock();
    --busy;
  }
  // A thread can't join itself, so it hands its owner to ended for a later run() or the
  // destructor. Once the destructor has taken the list, nothing is found here and the destructor
  // joins it.
  const auto own = std::find_if(threads.begin(), threads.end(), [&](const auto& t) { return t.get() == self; });
  if (own != threads.end()) {
    ended.push_back(std::move(*own));
    threads.erase(own);
  }
}

ThreadPool::ThreadPool(std::string name, int minimum, int maximum, ThreadPriority priority)
    : state_(std::make_unique<State>()) {
  state_->name = std::move(name);
  state_->priority = priority;
  setLimits(minimum, maximum);
}

ThreadPool::~ThreadPool() {
  // Filled under the lock but destroyed without it, because a thread needs the mutex to leave its
  // loop. All are told to stop before the first is joined, so they end side by side.
  std::vector<std::unique_ptr<Thread>> threads, ended;
  std::deque<std::function<void()>> dropped;
  {
    std::lock_guard lock(state_->mutex);
    state_->closed = true;
    threads.swap(state_->threads);
    ended.swap(state_->ended);
    dropped.swap(state_->waiting);
    state_->news.notify_all();
  }
  for (auto& thread : threads) thread->requestStop();
}  // the threads are joined here, before the state goes

void ThreadPool::run(std::function<void()> work) {
  std::vector<std::unique_ptr<Thread>> ended;
  std::lock_guard lock(state_->mutex);
  ended.swap(state_->ended);
  state_->waiting.push_back(std::move(work));
  const int threads = int(state_->threads.size());
  // Counts the work just added: with 2 threads and 1 busy, 2 < 1 + 1 is false and the idle one
  // takes it; with both busy, 2 < 2 + 1 starts a third if the maximum allows.
  if (threads < state_->busy + int(state_->waiting.size()) && threads < state_->maximum) {
    auto& thread = state_->threads.emplace_back(std::make_unique<Thread>());
    // The empty Thread is listed first, so that its address is known to the body, which later
    // looks itself up by it.
    Thread* self = thread.get();
    *thread = Thread(
        state_->name, [state = state_.get(), self] { state->work(self); }, state_->priority);
  }
  state_->news.notify_one();
}

void ThreadPool::setLimits(int minimum, int maximum) {
  std::lock_guard lock(state_->mutex);
  // A maximum of 0 becomes 1, or work would wait for ever; the minimum is then held between 0 and
  // that.
  state_->maximum = std::max(maximum, 1);
  state_->minimum = std::clamp(minimum, 0, state_->maximum);
  state_->news.notify_all();
}

void ThreadPool::setPriority(ThreadPriority priority) {
  std::lock_guard lock(state_->mutex);
  state_->priority = priority;
  for (auto& thread : state_->threads) thread->setPriority(priority);
}

int ThreadPool::threads() const {
  std::lock_guard lock(state_->mutex);
  return int(state_->threads.size());
}

int ThreadPool::pending() const {
  std::lock_guard lock(state_->mutex);
  return int(state_->waiting.size()) + state_->busy;
}

ThreadPool& backgroundPool() {
  // hardware_concurrency may answer 0 when it can't tell, which gives two threads here.
  static ThreadPool pool("background", 2, std::max(2, int(std::thread::hardware_concurrency())));
  return pool;
}

}  // namespace platform
