#include "core/frame/IntervalTimer.h"

#include "core/Hooks.h"
#include "core/frame/CallTimer.h"

namespace client {

IntervalTimer* IntervalTimer::Inst() {
  static IntervalTimer* timer = new IntervalTimer();  // never destroyed: it outlives all that it calls
  return timer;
}

void IntervalTimer::SingletonUpdate(float fTime, float fDTime) {
  takeNew();
  update(hooks().timerDistance());
  runLater();
  m_laterLocked.run();
  CallTimer::SingletonUpdate(fTime, fDTime);
}

}  // namespace client
