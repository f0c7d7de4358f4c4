// SystemTimerBridge: the millisecond clock of the scripts' timers and of IntervalTimer. It moves on logic frames.
#pragma once

#include <cstdint>

#include "core/frame/Singleton.h"
#include "platform/lua/bind.h"

namespace client {

class SystemTimerBridge : public SingletonOf<SystemTimerBridge> {
 public:
  SystemTimerBridge();
  ~SystemTimerBridge() override;

  // Milliseconds from the start to the latest update, of that update's step, and from the start until now. All throw
  // while there is no timer.
  static int64_t getTotalTime();
  static int64_t getDistanceTime();
  static int64_t getRunTime();

  void InitSingleton() override {}
  void UnInitSingleton() override {}
  // Measures the step and moves the scripts' timers.
  void SingletonUpdate(float fTime, float fDTime) override;

  // The scripts' timers; the calls into Lua set it once the scripts are loaded.
  static inline Delegate<void(float fTime, float fDTime)> s_callTimer;

 private:
  static SystemTimerBridge& timer();
  int64_t elapsed() const;
  double distance() const { return double(m_distanceTime); }

  const double m_start;
  int64_t m_totalTime = 0, m_distanceTime = 0;
};

void describe(LuaClass<SystemTimerBridge>& c);

}  // namespace client
