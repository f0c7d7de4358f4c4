/*
 * Passes work to worker threads and brings its end back to the main thread. A WorkItem comes from
 * the object pool, runs on a worker, is put into m_waitNotify under the lock, and is reported and
 * given back by CheckWaitNotify. UpdateForCreate drives this for both pools, so without it no end
 * callback runs. Only m_waitNotify is touched by both sides; the other containers belong to the
 * main thread and need no lock.
 */
#include "core/workers/ThreadPoolSingleton.h"

#include <algorithm>

#include "core/LDebug.h"
#include "core/pools/PoolManager.h"
#include "platform/app/system_info.h"
#include "platform/base/log.h"

namespace client {

class WorkItem : public PoolObject {
 public:
  WorkItem() : PoolObject(ePoolObjectType::eThreadWorkItem) {}
  void Initialize() override {}

  std::function<void()> callback;
  OnWaitTaskDone endCallback;
  std::string tips;

  // Runs one of the two; an error ends here.
  void run(std::string_view what, const std::function<void()>& f) const {
    try {
      f();
    } catch (const std::exception& e) {
      LDebug::Error((tips.empty() ? "" : tips + " ") + std::string(what) + " " + e.what() + " ", stackTrace());
    }
  }
  // Clearing the functions lets go of what they captured now; otherwise the item would hold it
  // while it lies in the pool.
  void giveBack() {
    callback = nullptr;
    endCallback = nullptr;
    PoolManager::Inst()->Delete(this);
  }
};

WorkerThreadPool::WorkerThreadPool(int32_t threads, eWorkerThreadType threadType) : m_threads(threads) {
  if (threads < 1) throw Error("threads 小于 1");
  m_workers = std::make_unique<ThreadPool>(threadType == eWorkerThreadType::eWorkerLogic ? "logic" : "io", threads,
                                           threads, ThreadPriority::BelowNormal);
}

WorkerThreadPool::~WorkerThreadPool() {
  // Workers have to stop first, as they still use their items. After that m_outstanding holds both
  // the work that never ran and the work that finished unreported, and all of it goes back to the
  // pool.
  m_workers.reset();
  for (WorkItem* item : m_outstanding) item->giveBack();
}

bool WorkerThreadPool::QueueWorkItem(std::function<void()> callback, OnWaitTaskDone endCallback,
                                     const std::string& tips) {
  if (!callback) return false;
  auto* item = PoolManager::Inst()->New<WorkItem>(ePoolObjectType::eThreadWorkItem);
  item->callback = std::move(callback);
  item->endCallback = std::move(endCallback);
  item->tips = tips;
  m_outstanding.insert(item);
  m_workers->run([this, item] {
    item->run("Execute", item->callback);
    // Taken only after the work is done, so that long work never blocks CheckWaitNotify. Since
    // `run` catches the error of failed work, that item arrives here as well.
    const std::lock_guard lock(m_lock);
    m_waitNotify.push_back(item);
  });
  return true;
}

void WorkerThreadPool::CheckWaitNotify() {
  {
    // The lock is released before any callback runs, so workers can hand in results meanwhile.
    // Those wait for the next call.
    const std::lock_guard lock(m_lock);
    m_tempNotify.insert(m_tempNotify.end(), m_waitNotify.begin(), m_waitNotify.end());
    m_waitNotify.clear();
  }
  while (!m_tempNotify.empty()) {
    WorkItem* item = m_tempNotify.front();
    // The item leaves both containers before its callback runs, so a nested call of
    // CheckWaitNotify would go on with the next one and not report it twice.
    m_tempNotify.pop_front();
    m_outstanding.erase(item);
    item->run("OnExecuteEnd", [item] { item->endCallback(0); });
    item->giveBack();
  }
}

// Waiting work counts too, so the difference can be negative: 2 threads with 5 items pending give
// 0.
int32_t WorkerThreadPool::GetAvailableThreads() const { return std::max(0, m_threads - GetWorkCount()); }

std::pair<int32_t, int32_t> ThreadPoolSingleton::Threads(int32_t processors) {
  const int32_t n = processors - 2;  // one for the main thread, one for the system
  // Up to 5 processors each pool still gets 2 threads. Beyond that the logic pool takes the odd
  // one: 9 processors leave 7, split into 4 and 3.
  if (n <= 3) return {2, 2};
  return {n - n / 2, n / 2};
}

void ThreadPoolSingleton::InitSingleton() {
  const auto [logic, io] = Threads(processorCount());
  // Registered before the worker pools exist, because QueueWorkItem takes its items from here.
  PoolManager::Inst()->RegObjectPool(ePoolObjectType::eThreadWorkItem, std::make_unique<Pool<WorkItem>>(5));
  m_logicPool = std::make_unique<WorkerThreadPool>(logic, eWorkerThreadType::eWorkerLogic);
  m_ioPool = std::make_unique<WorkerThreadPool>(io, eWorkerThreadType::eWorkerIO);
}

void ThreadPoolSingleton::UnInitSingleton() {
  // Both pools give their items back while they are destroyed, so the cache is cleared only
  // afterwards.
  m_logicPool.reset();
  m_ioPool.reset();
  PoolManager::Inst()->ClearCache(ePoolObjectType::eThreadWorkItem);
}

bool ThreadPoolSingleton::QueueWorkItem(std::function<void()> callback, OnWaitTaskDone end,
                                        eWorkerThreadType threadType, const std::string& tips) {
  WorkerThreadPool* pool = (threadType == eWorkerThreadType::eWorkerLogic ? m_logicPool : m_ioPool).get();
  return pool && pool->QueueWorkItem(std::move(callback), std::move(end), tips);
}

void ThreadPoolSingleton::SetThreadPoolPriority(eWorkerThreadType poolType, ThreadPriority priority) {
  // Unlike in QueueWorkItem, the type must match exactly: eWorkerNone changes neither pool.
  if (poolType == eWorkerThreadType::eWorkerLogic && m_logicPool) m_logicPool->SetPriority(priority);
  if (poolType == eWorkerThreadType::eWorkerIO && m_ioPool) m_ioPool->SetPriority(priority);
}

void ThreadPoolSingleton::UpdateForCreate(float, float) {
  if (m_logicPool) m_logicPool->CheckWaitNotify();
  if (m_ioPool) m_ioPool->CheckWaitNotify();
}

}  // namespace client
