// Threads, events to wait for, a general pool.
//
// Engine objects belong to the main thread: a worker may move a Ref or a Delegate on, but never copy or drop one. What
// a worker has to tell the game goes through runOnMain (main_queue.h).
#pragma once

#include <condition_variable>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <stop_token>
#include <string>

namespace platform {

bool isMainThread();

// A hint to the system.
enum class ThreadPriority { Lowest, BelowNormal, Normal, AboveNormal, Highest };

// A lock that its holder may take again: std::lock_guard hold(lock);
using Lock = std::recursive_mutex;

// A named thread that ends with its owner, or with the process. Its body looks at stopRequested(), or waits with the
// functions below, which return early once it is told to stop.
class Thread {
 public:
  Thread() = default;
  Thread(const std::string& name, std::function<void()> body, ThreadPriority priority = ThreadPriority::Normal);
  Thread(Thread&&) = default;
  Thread& operator=(Thread&& other);
  ~Thread();  // tells it to stop and waits for its end

  bool alive() const;
  void requestStop();
  void join();
  void detach();  // it goes on without an owner, and ends by itself or with the program
  void setPriority(ThreadPriority priority);

 private:
  struct State;
  std::shared_ptr<State> state_;
};

// True once the calling thread is told to stop, by its owner or because the program ends.
bool stopRequested();
// The same for whoever must be woken from a wait of another kind: std::stop_callback wake(stopToken(), ...).
std::stop_token stopToken();
// Waits; false when the thread is told to stop meanwhile.
bool sleepFor(double seconds);

// Something to wait for. An auto-reset event lets one waiting thread go on for each set(), a manual one all of them
// until reset().
class WaitEvent {
 public:
  enum Kind { AutoReset, ManualReset };
  explicit WaitEvent(Kind kind = AutoReset, bool set = false) : kind_(kind), set_(set) {}

  void set();
  void reset();
  // False when the time is over, or the thread is told to stop. Without a time it waits for ever.
  bool wait();
  bool wait(double seconds);

 private:
  const Kind kind_;
  bool set_;
  std::mutex mutex_;
  std::condition_variable_any changed_;
};

// Runs work on as many threads as it needs between a minimum, which are kept, and a maximum; work beyond that waits its
// turn. An exception that leaves a piece of work is logged.
class ThreadPool {
 public:
  ThreadPool(std::string name, int minimum, int maximum, ThreadPriority priority = ThreadPriority::Normal);
  ~ThreadPool();  // work that hasn't begun is dropped, running work is waited for

  void run(std::function<void()> work);
  void setLimits(int minimum, int maximum);
  void setPriority(ThreadPriority priority);
  int threads() const;
  int pending() const;  // waiting and running

 private:
  struct State;
  std::unique_ptr<State> state_;
};

// The pool for work without a home of its own.
ThreadPool& backgroundPool();

// At the end of the program: tells all threads to stop and waits for them; false when some still run after that time.
// The process then ends with _exit, so that they never see destroyed statics.
bool stopAllThreads(double seconds);

}  // namespace platform
