/*
 * Exercises the two ways of running tasks on threads: TaskManager, which refuses a task when no
 * thread is free, and ParallelProcessing, which holds surplus tasks back until later updates.
 * Atomic flags keep tasks busy until the test lets them go, so the limits can be seen without
 * exact timing.
 */
#include <gtest/gtest.h>

#include <atomic>

#include "core/workers/ParallelProcessing.h"
#include "core/workers/TaskManager.h"

using namespace client;

namespace {

template <class F>
bool waitFor(F done) {
  // Gives up after 5000 sleeps of a millisecond, so a fault fails the test instead of hanging it.
  // The condition is asked again at the end and must bear repeated calls.
  for (int i = 0; i < 5000 && !done(); ++i) sleepFor(0.001);
  return done();
}

TEST(TaskManager, GivesEachFreeThreadATaskAndListsItsEndOnce) {
  TaskManager tasks;
  EXPECT_FALSE(tasks.AddTask([] {}, 1));  // not started
  tasks.Start(12);
  std::atomic<bool> go = false;
  for (int i = 1; i <= 10; ++i)
    EXPECT_TRUE(tasks.AddTask([&] { waitFor([&] { return go || TaskManager::IsCancelled(); }); }, i));
  EXPECT_FALSE(tasks.AddTask([] {}, 11));  // never more than ten
  go = true;
  std::vector<int32_t> finished;
  EXPECT_TRUE(waitFor([&] {
    tasks.GetFinish(finished);
    return finished.size() == 10;
  }));
  // A task that throws must still be listed as finished, which makes eleven ends with the ten
  // before.
  EXPECT_TRUE(tasks.AddTask([] { throw Error("broken"); }, 12));
  EXPECT_TRUE(waitFor([&] {
    tasks.GetFinish(finished);
    return finished.back() == 12;
  }));
  EXPECT_EQ(tasks.FinishTaskNums(), 11);
  EXPECT_FALSE(tasks.AddTask(nullptr, 13));
}

TEST(TaskManager, ACancelledTaskEndsBeforeStopReturns) {
  TaskManager tasks;
  tasks.Start(1);
  std::atomic<bool> ended = false;
  tasks.AddTask(
      [&] {
        while (!TaskManager::IsCancelled()) sleepFor(0.001);
        ended = true;
      },
      1);
  // Gives the task time to start. It ends just on cancelling, so Stop has to cancel first and then
  // wait.
  sleepFor(0.01);
  tasks.Stop();
  EXPECT_TRUE(ended);
}

TEST(ParallelProcessing, StartsAsManyAsThereAreThreads) {
  ParallelProcessing parallel;
  parallel.InitSingleton();
  const int count = 70;  // more than any machine has processors
  std::atomic<int> started = 0;
  std::atomic<bool> go = false;
  std::vector<int32_t> done;
  for (int i = 0; i < count; ++i)
    parallel.AddParallelTask(
        [&](int32_t handle) {
          ++started;
          waitFor([&] { return go.load(); });
          // Leaves before OnOneWaitEnd, yet this handle must reach the second callback too, or the
          // count would stop at 69.
          if (handle == 3) throw Error("broken");
          ParallelProcessing::OnOneWaitEnd(handle);
        },
        [&](int32_t handle) {
          done.push_back(handle);
          if (handle == 5) throw Error("broken");
        });
  parallel.UpdateForDestroy(0, 0);
  sleepFor(0.02);
  EXPECT_LT(started, count);
  go = true;
  EXPECT_TRUE(waitFor([&] {
    parallel.UpdateForCreate(0, 0);
    parallel.UpdateForDestroy(0, 0);
    return int(done.size()) == count;
  }));
  parallel.UnInitSingleton();
}

}  // namespace
