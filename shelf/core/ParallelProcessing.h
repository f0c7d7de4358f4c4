// ParallelProcessing: callbacks on as many threads as there are processors, which say themselves when they are done.
//
//   ParallelProcessing::Inst()->AddParallelTask(
//       [](int32_t handle) { compute(); ParallelProcessing::OnOneWaitEnd(handle); },
//       [](int32_t handle) { show(); });                                           // on the main thread
#pragma once

#include <functional>
#include <memory>

#include "core/frame/Singleton.h"
#include "platform/base/delegate.h"
#include "platform/base/ordered_map.h"
#include "platform/io/thread.h"

namespace client {

class ParallelProcessing : public SingletonOf<ParallelProcessing> {
 public:
  ParallelProcessing() : SingletonOf(true, eSingletonInitDeclare::eParallel, eSingletonDeclare::eParallel) {}

  // Answers the handle that both callbacks get. The work starts at the end of a frame in which a thread is free; it
  // must hold no engine objects, because it is let go of on its thread.
  int32_t AddParallelTask(std::function<void(int32_t handle)> work, Delegate<void(int32_t handle)> done);
  // The work is done; any thread. A callback that fails counts as done too.
  static void OnOneWaitEnd(int32_t handle);

  void InitSingleton() override;
  void UnInitSingleton() override;
  void UpdateForCreate(float fTime, float fDTime) override;
  void UpdateForDestroy(float fTime, float fDTime) override;

 private:
  OrderedMap<int32_t, std::function<void(int32_t)>> m_dicWaitToDo;  // not yet started
  OrderedMap<int32_t, Delegate<void(int32_t)>> m_dicWaitCallBack;
  int32_t m_nMaxThread = 4, m_nCurUseThread = 0;
  int32_t m_nTaskHandle = 0;  // the last one given out
  std::unique_ptr<ThreadPool> m_threads;
};

}  // namespace client
