// TaskManager: long tasks on threads of their own, whose ends are asked for. For work that reports back by itself there
// is ThreadPoolSingleton.
//
//   TaskManager tasks;
//   tasks.Start(2);
//   const auto work = [&](const Value& oExr, int32_t uExr) -> eTaskErrCode {
//     if (uExr == Task::kCancel) stop = true;        // on the thread that cancels
//     while (!stop && step(oExr)) {}
//     return eTaskErrCode::eEC_OK;
//   };
//   if (!tasks.AddTask(work, 7)) ...                 // every thread is busy
//   std::vector<int32_t> finished;
//   tasks.GetFinish(finished);
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "core/config/Enumerations.h"
#include "platform/base/value.h"
#include "platform/io/thread.h"

namespace client {

using WantToDo = std::function<eTaskErrCode(const Value& oExr, int32_t uExr)>;

// What a thread does, or did last. Any thread may look at it.
class Task {
 public:
  // A running task hears that it is cancelled by a second call of its function, with no object and this number.
  static constexpr int32_t kCancel = -1;

  Task(WantToDo wdo, int32_t handle, float timeOut, int32_t uExr, Value oExr);

  int32_t Gethandle() const;  // 0 once it is complete or cancelled
  eTaskStatus GetStatus() const;
  eTaskErrCode GetErrorCode() const;  // the function's answer; eEC_Stop when it was cancelled or threw
  int32_t GetExtData() const { return m_uExtData; }
  float OutofTime() const { return m_fOutofTime; }  // seconds, 60 at most; for its owner to watch

 private:
  friend class TaskManager;
  void DoTask();
  void Cancel();
  eTaskErrCode call(const Value& oExr, int32_t uExr) const;

  const WantToDo m_taskfunc;
  const Value m_oExtData;
  const int32_t m_uExtData, m_uHandle;
  const float m_fOutofTime;
  mutable std::mutex m_lock;  // guards the next two
  eTaskStatus m_kStatus = eTaskStatus::eTS_Unstart;
  eTaskErrCode m_uiErrorCode = eTaskErrCode::eEC_OK;
};

// Belongs to one thread.
class TaskManager {
 public:
  ~TaskManager() { Stop(); }

  // At most 10 threads take tasks.
  void Start(int32_t maxThread);
  // Cancels all tasks and waits for their ends.
  void Stop();

  // To the first free thread. False, and it is not queued, without one or without a function. An error in the task is
  // logged and ends it.
  bool AddTask(WantToDo wdo, int32_t handle, float timeOut = 15, int32_t uExr = 0, Value oExr = {});
  // They count as finished once their functions have returned.
  void CancelAllTask();

  // Appends the handles of the tasks that ended since the last call, in the order of their ends.
  void GetFinish(std::vector<int32_t>& list);
  int32_t FinishTaskNums() const { return m_uFinishTaskNums; }  // that it has listed so far

  // Of a thread, by its number from 0; another number throws.
  bool IsFree(int32_t thread) const;
  const Task* GetTask(int32_t thread) const { return m_workers.at(size_t(thread)).task.get(); }  // none at first
  int32_t GetCurWorkHandle(int32_t thread) const { return GetTask(thread) ? GetTask(thread)->Gethandle() : 0; }

 private:
  struct Worker {
    std::unique_ptr<Task> task;
    bool busy = false;
  };
  mutable std::mutex m_lock;  // guards `busy` and the list
  std::vector<Worker> m_workers;
  std::vector<int32_t> m_EndlistTask;
  int32_t m_uFinishTaskNums = 0;
  std::unique_ptr<ThreadPool> m_threads;
};

}  // namespace client
