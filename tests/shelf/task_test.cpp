/*
 * Runs TaskManager and ParallelProcessing on real threads. Work is held back by atomics that the
 * test releases, and results are awaited by polling with a limit, so a task that never ends shows
 * as a failed check at that point. Some callbacks throw on purpose, to show that the end of their
 * task is still counted.
 */
#include <gtest/gtest.h>

#include <atomic>

#include "shelf/core/ParallelProcessing.h"
#include "shelf/core/TaskManager.h"

using namespace client;

namespace {

// Polls about every millisecond, 5000 times at most, and then asks once more, so that the result
// is the state at the end.
template <class F>
bool waitFor(F done) {
  for (int i = 0; i < 5000 && !done(); ++i) sleepFor(0.001);
  return done();
}

TEST(TaskManager, GivesEachFreeThreadATaskAndListsItsEndOnce) {
  // Work ends once its number is at least mayEnd. The start value of 11 holds back all of the
  // tasks 1 to 10.
  std::atomic<int32_t> mayEnd = 11;
  TaskManager tasks;
  const auto work = [&](const Value& text, int32_t number) -> eTaskErrCode {
    waitFor([&] { return number >= mayEnd; });
    if (text.text() == "bad") throw Error("broken");
    return eTaskErrCode::eEC_Wait;
  };
  EXPECT_FALSE(tasks.AddTask(work, 1));  // not started
  tasks.Start(12);
  for (int32_t i = 1; i <= 10; ++i) EXPECT_TRUE(tasks.AddTask(work, i, 100, i, std::string(i == 2 ? "bad" : "good")));
  EXPECT_FALSE(tasks.AddTask(work, 11));  // never more than ten
  // Slots count from zero and are filled in order, so slot 2 works on handle 3.
  EXPECT_EQ(tasks.GetCurWorkHandle(2), 3);
  EXPECT_EQ(tasks.GetTask(2)->OutofTime(), 60);

  // Each step down releases exactly one task, and its slot must be free before the next step. At
  // 10 task 10 in slot 9 ends, then task 9, which makes the order of the ends certain.
  for (mayEnd = 10; mayEnd > 0; --mayEnd) EXPECT_TRUE(waitFor([&] { return tasks.IsFree(mayEnd - 1); }));
  std::vector<int32_t> finished;
  tasks.GetFinish(finished);
  // The second call adds nothing, because an end is handed out once.
  tasks.GetFinish(finished);
  EXPECT_EQ(finished, (std::vector{10, 9, 8, 7, 6, 5, 4, 3, 2, 1}));
  EXPECT_EQ(tasks.FinishTaskNums(), 10);
  EXPECT_EQ(tasks.GetCurWorkHandle(2), 0);
  EXPECT_EQ(tasks.GetTask(2)->GetErrorCode(), eTaskErrCode::eEC_Wait);
  // Slot 1 had the task with the text "bad". Its exception became an error code, which can still
  // be read when the slot is free.
  EXPECT_EQ(tasks.GetTask(1)->GetErrorCode(), eTaskErrCode::eEC_Stop);
  EXPECT_FALSE(tasks.AddTask(nullptr, 12));
  EXPECT_TRUE(tasks.AddTask(work, 13));
}

TEST(TaskManager, ACancelledTaskIsToldAndEndsBeforeStopReturns) {
  TaskManager tasks;
  tasks.Start(1);
  std::atomic<bool> stop = false, ended = false;
  tasks.AddTask(
      [&](const Value&, int32_t number) -> eTaskErrCode {
        // Cancelling calls the same function again with kCancel, while the first call is still
        // waiting for stop.
        if (number == Task::kCancel)
          stop = true;
        else
          ended = waitFor([&] { return stop.load(); });
        return eTaskErrCode::eEC_OK;
      },
      1);
  EXPECT_TRUE(waitFor([&] { return tasks.GetTask(0)->GetStatus() == eTaskStatus::eTS_Starting; }));
  tasks.CancelAllTask();
  EXPECT_EQ(tasks.GetTask(0)->GetStatus(), eTaskStatus::eTS_Cancel);
  // Stop has to come before the end of the scope: stop and ended are declared after tasks and so
  // destroyed first, while the work refers to them.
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
          // Handle 3 throws before it reports its end, and handle 5 throws in its end callback;
          // both must be among the 70 that are done.
          if (handle == 3) throw Error("broken");
          ParallelProcessing::OnOneWaitEnd(handle);
        },
        [&](int32_t handle) {
          done.push_back(handle);
          if (handle == 5) throw Error("broken");
        });
  parallel.UpdateForDestroy(0, 0);
  // Gives surplus tasks time to start, if they wrongly would, before the count is compared.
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
