// TaskManager: long tasks on threads of their own, whose ends are asked for. For work that reports back by itself there
// is ThreadPoolSingleton.
//
//   TaskManager tasks;
//   tasks.Start(2);
//   if (!tasks.AddTask([] { while (!TaskManager::IsCancelled() && step()) {} }, 7)) ...   // every thread is busy
//   std::vector<int32_t> finished;
//   tasks.GetFinish(finished);
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "core/Platform.h"
#include "platform/io/thread.h"

namespace client {

using WantToDo = std::function<void()>;

// All but IsCancelled belongs to one thread.
class TaskManager {
 public:
  TaskManager();
  ~TaskManager();

  // At most 10 threads take tasks.
  void Start(int32_t maxThread);
  // Cancels all tasks and waits for their ends.
  void Stop();

  // False, and it is not queued, without a function or a free thread. An error in the task is logged and ends it.
  bool AddTask(WantToDo wdo, int32_t handle);
  // Asks all running tasks to end. They count as finished once they have.
  void CancelAllTask();
  // Inside a task: whether it was asked to end.
  static bool IsCancelled();

  // Appends the handles of the tasks that ended since the last call.
  void GetFinish(std::vector<int32_t>& list);
  int32_t FinishTaskNums() const { return m_uFinishTaskNums; }  // that it has listed so far

 private:
  struct Task;
  std::vector<std::unique_ptr<Task>> m_tasks;  // running, or ended and not yet listed
  int32_t m_iWorkSize = 0;
  int32_t m_uFinishTaskNums = 0;
  std::unique_ptr<ThreadPool> m_threads;
};

}  // namespace client
