/*
 * Runs functions on a pool with one worker slot per thread. AddTask fills a free slot, a pool
 * thread runs the task, lists its handle and frees the slot, and GetFinish hands the handles over.
 * Each task guards its own status with its own lock, while the manager's lock covers the slots'
 * flags and the list.
 */
#include "shelf/core/TaskManager.h"

#include <algorithm>

#include "platform/base/log.h"

namespace client {

Task::Task(WantToDo wdo, int32_t handle, float timeOut, int32_t uExr, Value oExr)
    : m_taskfunc(std::move(wdo)),
      m_oExtData(std::move(oExr)),
      m_uExtData(uExr),
      m_uHandle(handle),
      m_fOutofTime(std::min(timeOut, 60.0f)) {}

int32_t Task::Gethandle() const { return GetStatus() < eTaskStatus::eTS_Complete ? m_uHandle : 0; }
eTaskStatus Task::GetStatus() const {
  const std::lock_guard hold(m_lock);
  return m_kStatus;
}
eTaskErrCode Task::GetErrorCode() const {
  const std::lock_guard hold(m_lock);
  return m_uiErrorCode;
}

eTaskErrCode Task::call(const Value& oExr, int32_t uExr) const {
  try {
    return m_taskfunc(oExr, uExr);
  } catch (const std::exception& e) {
    logException("a task", e);
    return eTaskErrCode::eEC_Stop;
  }
}

void Task::DoTask() {
  std::unique_lock hold(m_lock);
  if (m_kStatus == eTaskStatus::eTS_Cancel) return;
  m_kStatus = eTaskStatus::eTS_Starting;
  // Unlocked while the function runs, so that Cancel and GetStatus don't wait for it. A cancel in
  // that time sets status and error code, and the second check keeps the result from replacing
  // them.
  hold.unlock();
  const eTaskErrCode result = call(m_oExtData, m_uExtData);
  hold.lock();
  if (m_kStatus == eTaskStatus::eTS_Cancel) return;
  m_kStatus = eTaskStatus::eTS_Complete;
  m_uiErrorCode = result;
}

void Task::Cancel() {
  std::unique_lock hold(m_lock);
  if (m_kStatus >= eTaskStatus::eTS_Complete) return;
  // Only a task that has started gets the second call, which is made without the lock and may
  // overlap the first one.
  const bool runs = std::exchange(m_kStatus, eTaskStatus::eTS_Cancel) == eTaskStatus::eTS_Starting;
  m_uiErrorCode = eTaskErrCode::eEC_Stop;
  hold.unlock();
  if (runs) call({}, kCancel);
}

void TaskManager::Start(int32_t maxThread) {
  Stop();
  const int32_t threads = std::clamp(maxThread, 0, 10);
  m_workers.resize(size_t(threads));
  m_threads = std::make_unique<ThreadPool>("work", threads, threads);
}

void TaskManager::Stop() {
  CancelAllTask();
  // Goes before the workers are cleared, because the jobs hold iterators into m_workers.
  m_threads.reset();
  m_workers.clear();
  m_EndlistTask.clear();
}

bool TaskManager::AddTask(WantToDo wdo, int32_t handle, float timeOut, int32_t uExr, Value oExr) {
  const std::lock_guard hold(m_lock);
  const auto worker = std::ranges::find(m_workers, false, &Worker::busy);
  if (!wdo || worker == m_workers.end()) return false;
  *worker = {std::make_unique<Task>(std::move(wdo), handle, timeOut, uExr, std::move(oExr)), true};
  m_threads->run([this, worker, handle] {
    worker->task->DoTask();
    const std::lock_guard hold(m_lock);
    m_EndlistTask.push_back(handle);
    // Freed only after DoTask has returned, since the next AddTask destroys the old task in the
    // slot.
    worker->busy = false;
  });
  return true;
}

void TaskManager::CancelAllTask() {
  for (const Worker& worker : m_workers)
    if (worker.task) worker.task->Cancel();
}

void TaskManager::GetFinish(std::vector<int32_t>& list) {
  const std::lock_guard hold(m_lock);
  list.insert(list.end(), m_EndlistTask.begin(), m_EndlistTask.end());
  m_uFinishTaskNums += int32_t(m_EndlistTask.size());
  m_EndlistTask.clear();
}

bool TaskManager::IsFree(int32_t thread) const {
  const std::lock_guard hold(m_lock);
  return !m_workers.at(size_t(thread)).busy;
}

}  // namespace client
