// CallTimer: callbacks after a time, like IntervalTimer, for callbacks that want to know their key. A timer begins to
// count one update later than there.
//
// DelayExecutor: runs a callback once, so long after it was last asked for.
#pragma once

#include "core/frame/DelayTimers.h"

namespace client {

using LuaDelayVoidDelegate = Delegate<void()>;
using LuaDelayDelegate = Delegate<void(int32_t key, const Value& param)>;

class CallTimer : public DelayTimers<LuaDelayDelegate> {
 public:
  // Made when it is first asked for; lives until the program ends.
  static CallTimer* Inst();

  // What is left until it is due, in milliseconds or updates; -1 for a key without a timer.
  double TriggerLeftTime(int32_t key) const;
  // Its parameter; none for a key without a timer.
  Value GetTriggerParam(int32_t key) const;

  // IntervalTimer calls it with each of its own updates; does nothing until somebody uses this timer.
  static void SingletonUpdate(float time, float dTime);

 private:
  CallTimer() = default;
  static inline CallTimer* _Inst = nullptr;
};

// One callback that waits for its time.
class DelayAction {
 public:
  // Starts the delay, or starts it anew.
  void Invoke(LuaDelayVoidDelegate playFun, int32_t delayTime);
  void Stop();

 private:
  int32_t playFunId = -1;
};

class DelayExecutor {
 public:
  static constexpr int32_t SPAN_FRAME = 33;  // milliseconds

  ~DelayExecutor() { Clear(); }
  // Runs it once after that time; asked again for an equal callback before, the delay starts anew.
  void Invoke(const LuaDelayVoidDelegate& fun, int32_t delayMilliSecond) { funMap[fun].Invoke(fun, delayMilliSecond); }
  void InvokeFrame(const LuaDelayVoidDelegate& fun, int32_t frameCount) { Invoke(fun, frameCount * SPAN_FRAME); }
  void Stop(const LuaDelayVoidDelegate& fun);
  void Clear();

 private:
  OrderedMap<LuaDelayVoidDelegate, DelayAction> funMap;
};

}  // namespace client
