/*
 * Checks threads, events, a pool and the main queue by what their work leaves in counters and
 * lists. A Thread is stopped and joined when it goes out of scope, and the stop wakes sleepFor()
 * and WaitEvent::wait(), which then return false. Counters and events are therefore declared
 * before the Thread objects that use them. Since the moment of an effect is open, soon() polls for
 * it.
 */
#include "platform/io/thread.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <vector>

#include "platform/io/main_queue.h"

using namespace platform;

namespace {

double secondsOf(const std::function<void()>& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

template <class F>
bool soon(F done) {
  for (int i = 0; i < 1000 && !done(); ++i) sleepFor(0.005);
  return done();
}

TEST(Thread, StopsAWaitingThread) {
  EXPECT_TRUE(isMainThread());
  std::atomic<int> ended = 0;
  WaitEvent never;
  const double time = secondsOf([&] {
    Thread sleeps("sleeps", [&] { ended += !sleepFor(60) && !isMainThread(); });
    Thread waits("waits", [&] { ended += !never.wait() && stopRequested(); });
    Thread fails("fails", [&] { throw IoError("this text belongs into the log"); });
    EXPECT_TRUE(sleeps.alive());
    EXPECT_TRUE(soon([&] { return !fails.alive(); }));
  });
  // Both waits were ended by the stop and not by running out, and the exception in fails ended
  // just that thread.
  EXPECT_EQ(ended, 2);
  EXPECT_LT(time, 5);
}

TEST(Thread, EventsWakeOneOrAll) {
  for (const auto kind : {WaitEvent::AutoReset, WaitEvent::ManualReset}) {
    WaitEvent event(kind);
    EXPECT_FALSE(event.wait(0.01));
    std::atomic<int> woken = 0;
    std::vector<Thread> threads;
    for (int i = 0; i < 3; ++i) threads.emplace_back("waiter", [&] { woken += event.wait(); });
    event.set();
    const int wanted = kind == WaitEvent::AutoReset ? 1 : 3;
    EXPECT_TRUE(soon([&] { return woken >= wanted; }));
    // Leaves time for a waiter that wrongly wakes as well to be counted.
    sleepFor(0.05);
    EXPECT_EQ(woken, wanted);
  }
}

TEST(Thread, PoolGrowsToItsMaximumAndShrinks) {
  ThreadPool pool("test", 1, 3);
  std::atomic<int> running = 0, most = 0, done = 0;
  // Stays set, so one set() lets the ten pieces through, also those that start later.
  WaitEvent goOn(WaitEvent::ManualReset);
  for (int i = 0; i < 10; ++i)
    pool.run([&, i] {
      most = std::max(most.load(), ++running);
      goOn.wait();
      --running;
      ++done;
      if (i == 5) throw IoError("one piece of work fails, the others go on");
    });
  // Pieces that run and pieces that wait both count; none can end before goOn is set.
  EXPECT_EQ(pool.pending(), 10);
  EXPECT_TRUE(soon([&] { return running == 3; }));
  EXPECT_EQ(pool.threads(), 3);
  goOn.set();
  EXPECT_TRUE(soon([&] { return pool.pending() == 0; }));
  EXPECT_EQ(done, 10);
  EXPECT_LE(most, 3);
  pool.setLimits(1, 1);
  EXPECT_TRUE(soon([&] { return pool.threads() == 1; }));
  pool.run([&] { ++done; });
  EXPECT_TRUE(soon([&] { return pool.pending() == 0; }));
  EXPECT_EQ(done, 11);
}

TEST(Thread, EndOfTheProgramStopsAll) {
  std::atomic<bool> release = false;
  Thread good("good", [] { sleepFor(60); });
  Thread deaf("deaf", [&] {
    while (!release) std::this_thread::yield();
  });
  // The thread deaf doesn't look for the stop, so the time runs out, but good has ended all the
  // same.
  EXPECT_FALSE(stopAllThreads(0.1));
  EXPECT_FALSE(good.alive());
  EXPECT_TRUE(deaf.alive());
  release = true;
  EXPECT_TRUE(stopAllThreads(5));
}

struct Order {
  std::vector<int> calls;
  void one() { calls.push_back(1); }
  void two() { calls.push_back(2); }
  void again() {
    calls.push_back(3);
    // Queued during a run, so it waits for the next frame.
    runOnMain(bind<&Order::again>(this));
    runMainQueue();  // does nothing inside its own run
  }
  void removesTwo() { removeFromMain(bind<&Order::two>(this)); }
};

TEST(MainQueue, RunsInOrderOnceAFrame) {
  Order order;
  Thread("worker", [&] {
    runOnMain(bind<&Order::one>(&order));
    runOnMain(bind<&Order::two>(&order));
    runOnMain(bind<&Order::one>(&order));
    runOnMain([] { throw IoError("logged, and the next one runs"); });
    runOnMain(bind<&Order::again>(&order));
  }).join();
  EXPECT_TRUE(order.calls.empty());
  runMainQueue();
  // The second one() is dropped because an equal call is already waiting, and the exception
  // doesn't keep again() from running.
  EXPECT_EQ(order.calls, (std::vector{1, 2, 3}));
  runMainQueue();
  EXPECT_EQ(order.calls, (std::vector{1, 2, 3, 3}));

  // By now again() has queued itself once more and would add another 3.
  removeFromMain(bind<&Order::again>(&order));
  runOnMain(bind<&Order::removesTwo>(&order));
  runOnMain(bind<&Order::two>(&order));
  runOnMain(bind<&Order::one>(&order));
  runMainQueue();
  // The call of two() was taken out although the run it was queued for had already begun.
  EXPECT_EQ(order.calls, (std::vector{1, 2, 3, 3, 1}));
}

}  // namespace
