/*
 * Measures the time since its construction in whole milliseconds, keeps the total and the step of
 * the latest update, and then calls the scripts' timers.
 */
#include "engine/lua/SystemTimerBridge.h"

#include "core/Hooks.h"
#include "platform/app/time.h"

namespace client {

SystemTimerBridge::SystemTimerBridge()
    : SingletonOf(true, eGameSingletonDeclare::eTimerBridge, eGameSingletonDeclare::eTimerBridge),
      m_start(secondsSinceStart()) {
  hooks().timerDistance = bind<&SystemTimerBridge::distance>(this);
}

// The hook is bound to this object, so it must not outlive it.
SystemTimerBridge::~SystemTimerBridge() { hooks().timerDistance = nullptr; }

int64_t SystemTimerBridge::elapsed() const { return int64_t((secondsSinceStart() - m_start) * 1000); }

SystemTimerBridge& SystemTimerBridge::timer() {
  if (!Inst()) throw NullReference("the system timer has not been made yet");
  return *Inst();
}

int64_t SystemTimerBridge::getTotalTime() { return timer().m_totalTime; }
int64_t SystemTimerBridge::getDistanceTime() { return timer().m_distanceTime; }
int64_t SystemTimerBridge::getRunTime() { return timer().elapsed(); }

void SystemTimerBridge::SingletonUpdate(float fTime, float fDTime) {
  const int64_t now = elapsed();
  // Needs the old total, so it comes before the assignment. From 1000 to 1033 the step is 33; as
  // steps are differences of whole totals, cut-off fractions don't add up.
  m_distanceTime = now - m_totalTime;
  m_totalTime = now;
  s_callTimer(fTime, fDTime);
}

void describe(LuaClass<SystemTimerBridge>& c) {
  c.name("luaBridge.EngineBridge.SystemTimerBridge");
  c.fn("getTotalTime", &SystemTimerBridge::getTotalTime);
  c.fn("getDistanceTime", &SystemTimerBridge::getDistanceTime);
  c.fn("getRunTime", &SystemTimerBridge::getRunTime);
  // Calls from scripts to this and the next one do nothing.
  c.fn("InitSingleton", [](Self) {});
  c.fn("UnInitSingleton", [](Self) {});
  c.fn("SingletonUpdate", [](Self, float time, float delta) {
    if (auto* timer = SystemTimerBridge::Inst()) timer->SingletonUpdate(time, delta);
  });
}

}  // namespace client
