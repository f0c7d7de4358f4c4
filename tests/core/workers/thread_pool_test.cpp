/*
 * Follows work items from the queue through a worker thread to their report, which runs on the
 * main thread during a frame. The fixture registers the pool with a SingletonManager, and reports
 * arrive only while OnFrame is called, so tests wait by running frames. Errors, the order of
 * starting, shutdown and the split of processors are covered as well.
 */
#include <gtest/gtest.h>

#include <atomic>

#include "core/frame/SingletonManager.h"
#include "core/pools/PoolManager.h"
#include "core/workers/ThreadPoolSingleton.h"

using namespace client;

namespace {

constexpr auto logic = eWorkerThreadType::eWorkerLogic, io = eWorkerThreadType::eWorkerIO;

class ThreadPoolTest : public testing::Test {
 protected:
  ThreadPoolTest() {
    // Registered before InitSingleton, so that the manager starts the pool along with itself.
    manager.RegSingleton(&pool);
    manager.InitSingleton();
  }
  ~ThreadPoolTest() override { manager.UnInitSingleton(); }
  // Runs frames until it is true.
  template <class F>
  bool framesUntil(F done) {
    for (int i = 0; i < 2000 && !done(); ++i) {
      sleepFor(0.001);
      manager.OnFrame();
    }
    return done();
  }
  SingletonManager manager;
  ThreadPoolSingleton pool;
};

TEST_F(ThreadPoolTest, ReportsBackOnTheMainThreadInTheCreatePhase) {
  std::atomic<bool> onWorker = false;
  // Needs no lock, because reports are expected on the main thread.
  std::vector<int> reports;
  EXPECT_TRUE(pool.QueueWorkItem([&] { onWorker = !isMainThread(); },
                                 [&](int32_t) {
                                   EXPECT_TRUE(isMainThread());
                                   EXPECT_EQ(Singleton::s_CurFrameState, 0);
                                   reports.push_back(1);
                                   // A report may queue more work, even for the other kind of
                                   // worker, so the pool must not be locked while it calls back.
                                   pool.QueueWorkItem([] {}, [&](int32_t) { reports.push_back(2); }, io);
                                 },
                                 logic));
  EXPECT_FALSE(pool.QueueWorkItem(nullptr, nullptr, logic));
  EXPECT_TRUE(framesUntil([&] { return reports.size() == 2; }));
  EXPECT_TRUE(onWorker);
}

TEST_F(ThreadPoolTest, ErrorsStopNeitherReportsNorOthers) {
  int reports = 0;
  for (int i = 0; i < 20; ++i)
    pool.QueueWorkItem([] { throw Error("work"); },
                       [&](int32_t) {
                         // Counted before throwing, so reaching 20 shows that neither kind of
                         // error lost a report or ended a worker.
                         ++reports;
                         throw Error("report");
                       },
                       logic, "job");
  EXPECT_TRUE(framesUntil([&] { return reports == 20; }));
}

TEST_F(ThreadPoolTest, WorkStartsInOrderAndNothingIsReportedAfterTheEnd) {
  // With a single thread, the order of starting is also the order in which the numbers are added.
  WorkerThreadPool one(1, io);
  std::vector<int> order;
  for (int i = 0; i < 5; ++i) one.QueueWorkItem([&order, i] { order.push_back(i); }, nullptr);
  while (one.GetWorkCount() > 0) sleepFor(0.001);
  EXPECT_EQ(order, (std::vector<int>{0, 1, 2, 3, 4}));
  EXPECT_EQ(one.GetAvailableThreads(), 1);

  bool reported = false;
  // Each queued item holds a copy. A count of 1 after unregistering shows that all fifty were
  // released, whether they ran or not.
  const auto held = std::make_shared<int>(1);
  for (int i = 0; i < 50; ++i) pool.QueueWorkItem([held] {}, [&](int32_t) { reported = true; }, logic);
  manager.UnRegSingleton(&pool);
  manager.OnFrame();
  EXPECT_FALSE(reported);
  EXPECT_EQ(held.use_count(), 1);
  EXPECT_FALSE(pool.QueueWorkItem([] {}, nullptr, logic));
  // Puts the pool back, so the fixture's destructor finds what the constructor set up.
  manager.RegSingleton(&pool);
}

TEST(ThreadPoolSingleton, SharesTheProcessorsOut) {
  // From six processors on, two are left free: 7 gives 3 + 2 and 10 gives 4 + 4. Below that each
  // kind still gets two threads, even on one processor.
  const std::tuple<int, int, int> cases[] = {{1, 2, 2}, {4, 2, 2}, {5, 2, 2}, {6, 2, 2},
                                             {7, 3, 2}, {9, 4, 3}, {10, 4, 4}};
  for (const auto& [processors, logicThreads, ioThreads] : cases)
    EXPECT_EQ(ThreadPoolSingleton::Threads(processors), std::pair(logicThreads, ioThreads)) << processors;
}

}  // namespace
