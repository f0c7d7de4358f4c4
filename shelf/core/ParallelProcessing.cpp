/*
 * Runs queued work on pool threads and brings its completion back to the main thread.
 * AddParallelTask files both callbacks under one handle, UpdateForDestroy starts work while slots
 * are free, OnOneWaitEnd notes finished handles, and UpdateForCreate frees their slots and calls
 * the done callbacks. The lock guards only the list of finished handles; the maps and counters
 * must stay on the main thread. A slot stays taken until its handle is reported.
 */
#include "shelf/core/ParallelProcessing.h"

#include <algorithm>
#include <mutex>
#include <vector>

#include "platform/app/system_info.h"
#include "platform/base/log.h"
#include "platform/base/number.h"

namespace client {

namespace {
std::mutex lock;                // guards the next one
std::vector<int32_t> reported;  // done, and not yet told on the main thread
}  // namespace

void ParallelProcessing::InitSingleton() {
  m_nMaxThread = std::max(processorCount(), 2);
  m_threads = std::make_unique<ThreadPool>("parallel", 2, m_nMaxThread);
}

void ParallelProcessing::UnInitSingleton() {
  m_threads.reset();
  // Done callbacks still waiting here are dropped without being called.
  if (!m_dicWaitCallBack.empty()) logError(toText(int32_t(m_dicWaitCallBack.size())) + "个并行任务没有执行完成");
  m_dicWaitToDo.clear();
  m_dicWaitCallBack.clear();
  m_nCurUseThread = 0;
  const std::lock_guard hold(lock);
  reported.clear();
}

int32_t ParallelProcessing::AddParallelTask(std::function<void(int32_t)> work, Delegate<void(int32_t)> done) {
  const int32_t handle = ++m_nTaskHandle;
  m_dicWaitToDo[handle] = std::move(work);
  m_dicWaitCallBack[handle] = std::move(done);
  return handle;
}

void ParallelProcessing::OnOneWaitEnd(int32_t handle) {
  const std::lock_guard hold(lock);
  reported.push_back(handle);
}

void ParallelProcessing::UpdateForDestroy(float, float) {
  while (m_threads && m_nCurUseThread < m_nMaxThread && !m_dicWaitToDo.empty()) {
    auto& [handle, work] = m_dicWaitToDo.front();
    // The handle is copied and the work moved out, because both references end with the erase
    // below.
    m_threads->run([handle = handle, work = std::move(work)] {
      try {
        work(handle);
      } catch (const std::exception& e) {
        logException("parallel work", e);
        // Work that throws may not have reached its own report, and without one its slot would
        // stay taken.
        OnOneWaitEnd(handle);
      }
    });
    ++m_nCurUseThread;
    m_dicWaitToDo.erase(m_dicWaitToDo.begin());
  }
}

void ParallelProcessing::UpdateForCreate(float, float) {
  std::vector<int32_t> told;
  {
    const std::lock_guard hold(lock);
    // Swapping keeps the lock short and out of the callbacks: a done callback that called
    // OnOneWaitEnd under it would lock the same mutex twice.
    told.swap(reported);
  }
  m_nCurUseThread = std::max(m_nCurUseThread - int32_t(told.size()), 0);
  for (const int32_t handle : told)
    if (const auto* waiting = m_dicWaitCallBack.find(handle)) {
      // Copied and erased before the call, since the callback may add tasks and so change the map
      // that waiting points into.
      const Delegate<void(int32_t)> done = *waiting;
      m_dicWaitCallBack.erase(handle);
      try {
        done(handle);
      } catch (const std::exception& e) {
        logException("the end of parallel work", e);
      }
    }
}

}  // namespace client
