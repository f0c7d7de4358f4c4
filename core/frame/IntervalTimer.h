// IntervalTimer: callbacks after a time, for the interface and the scripts. It moves on logic frames.
//
//   const int32_t key = IntervalTimer::Inst()->SetInterval(bind<&View::blink>(this), 500, -1);   // every half second
//   IntervalTimer::Inst()->ClearInterval(key);
//   IntervalTimer::Inst()->CallLater([this] { layout(); });                                      // once, next update
//
// SetInterval, SetFrameLoop, ClearInterval, CallLater and the others stand in DelayTimers.h.
#pragma once

#include "core/frame/DelayTimers.h"
#include "core/frame/Singleton.h"

namespace client {

using DelayVoidDelegate = Delegate<void()>;
using DelayDelegate = Delegate<void(const Value& param)>;

class IntervalTimer : public Singleton, public DelayTimers<DelayDelegate> {
 public:
  // Made when it is first asked for; lives until the program ends.
  static IntervalTimer* Inst();

  // CallLater and Remove for other threads.
  void CallLaterLock(DelayVoidDelegate action) { m_laterLocked.add(std::move(action)); }
  void RemoveCallLaterLock(const DelayVoidDelegate& action) { m_laterLocked.remove(action); }

  void InitSingleton() override {}
  void UnInitSingleton() override {}
  // Also moves CallTimer.
  void SingletonUpdate(float fTime, float fDTime) override;

 private:
  IntervalTimer() : Singleton(true, eGameSingletonDeclare::eIntervalTimer, eGameSingletonDeclare::eIntervalTimer) {}
  CallLaterList m_laterLocked;
};

}  // namespace client
