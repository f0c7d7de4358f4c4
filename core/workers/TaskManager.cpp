/*
 * Runs at most m_iWorkSize tasks at once and refuses more instead of queueing them. Each Task is
 * shared between the owner's thread, which sets `cancelled` and collects it, and a worker, which
 * sets `ended` as its last act. Cancelling only raises a flag, so a task has to poll IsCancelled
 * to end early.
 */
#include "core/workers/TaskManager.h"

#include <algorithm>
#include <atomic>

#include "platform/base/log.h"

namespace client {

struct TaskManager::Task {
  WantToDo work;
  int32_t handle;
  std::atomic<bool> cancelled = false, ended = false;
};

namespace {
// Points at the flag of the task that runs on this thread; null outside a task, where IsCancelled
// is false.
thread_local const std::atomic<bool>* cancelledHere = nullptr;
}

TaskManager::TaskManager() = default;
TaskManager::~TaskManager() { Stop(); }

void TaskManager::Start(int32_t maxThread) {
  Stop();
  m_iWorkSize = std::clamp(maxThread, 0, 10);
  m_threads = std::make_unique<ThreadPool>("work", m_iWorkSize, m_iWorkSize);
}

void TaskManager::Stop() {
  CancelAllTask();
  // The threads must be gone before the tasks are cleared, since they hold plain pointers to them.
  // Ended tasks that weren't listed yet are dropped uncounted.
  m_threads.reset();
  m_tasks.clear();
}

bool TaskManager::AddTask(WantToDo wdo, int32_t handle) {
  if (!wdo || !m_threads) return false;
  // Ended tasks that still wait for GetFinish take up no place.
  const auto running = std::count_if(m_tasks.begin(), m_tasks.end(), [](const auto& task) { return !task->ended; });
  if (running >= m_iWorkSize) return false;
  Task* task = m_tasks.emplace_back(new Task{std::move(wdo), handle}).get();
  m_threads->run([task] {
    cancelledHere = &task->cancelled;
    try {
      task->work();
    } catch (const std::exception& e) {
      logException("a task", e);
    }
    cancelledHere = nullptr;
    // This has to stay last: once it is set, GetFinish may destroy the task.
    task->ended = true;
  });
  return true;
}

void TaskManager::CancelAllTask() {
  for (const auto& task : m_tasks) task->cancelled = true;
}

bool TaskManager::IsCancelled() { return cancelledHere && *cancelledHere; }

void TaskManager::GetFinish(std::vector<int32_t>& list) {
  std::erase_if(m_tasks, [&](const auto& task) {
    if (!task->ended) return false;
    list.push_back(task->handle);
    ++m_uFinishTaskNums;
    return true;
  });
}

}  // namespace client
