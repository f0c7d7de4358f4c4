// ThreadPoolSingleton: work off the main thread, in two pools, so that long file work never holds up the rest.
//
//   ThreadPoolSingleton::Inst()->QueueWorkItem(
//       [data] { data->parse(); },                  // on a worker
//       [this, data](int32_t) { use(*data); },      // later, on the main thread, in a frame's create phase
//       eWorkerThreadType::eWorkerLogic, "map");
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_set>
#include <utility>
#include <vector>

#include "core/Enum.h"
#include "core/frame/Singleton.h"
#include "platform/base/delegate.h"
#include "platform/io/thread.h"

namespace client {

CLIENT_ENUM(eWorkerThreadType, eWorkerNone, eWorkerIO, eWorkerLogic);

using OnWaitTaskDone = Delegate<void(int32_t)>;
class WorkItem;

// One pool with a fixed number of threads. Work starts in the order in which it was queued. Everything but the work
// itself happens on the main thread.
class WorkerThreadPool {
 public:
  WorkerThreadPool(int32_t threads, eWorkerThreadType threadType);
  // Waits for work that runs and drops the rest; nothing is reported any more.
  ~WorkerThreadPool();

  // False without a callback. An error in one of the two is logged, with `tips` in front; work that failed is reported
  // like any other. What the callbacks hold is let go on the main thread.
  bool QueueWorkItem(std::function<void()> callback, OnWaitTaskDone endCallback, const std::string& tips = {});
  // Reports what was finished before this call.
  void CheckWaitNotify();

  void SetPriority(ThreadPriority priority) { m_workers->setPriority(priority); }
  int32_t GetWorkCount() const { return m_workers->pending(); }  // waiting and running
  int32_t GetAvailableThreads() const;

 private:
  const int32_t m_threads;
  std::mutex m_lock;                            // guards the next one
  std::vector<WorkItem*> m_waitNotify;          // finished
  std::deque<WorkItem*> m_tempNotify;           // being reported
  std::unordered_set<WorkItem*> m_outstanding;  // queued and not yet reported
  std::unique_ptr<ThreadPool> m_workers;
};

class ThreadPoolSingleton : public SingletonOf<ThreadPoolSingleton> {
 public:
  ThreadPoolSingleton() : SingletonOf(true, eSingletonInitDeclare::eThreadPool, eSingletonDeclare::eThreadPool) {}

  // False, and nothing happens, without a callback or after the end. Any type but eWorkerLogic is file work.
  bool QueueWorkItem(std::function<void()> callback, OnWaitTaskDone end, eWorkerThreadType threadType,
                     const std::string& tips = {});
  void SetThreadPoolPriority(eWorkerThreadType poolType, ThreadPriority priority);

  void InitSingleton() override;
  void UnInitSingleton() override;
  void UpdateForCreate(float fTime, float fDTime) override;

  // Threads of the logic and the file pool on a machine with this many processors.
  static std::pair<int32_t, int32_t> Threads(int32_t processors);

 private:
  std::unique_ptr<WorkerThreadPool> m_logicPool, m_ioPool;
};

}  // namespace client
