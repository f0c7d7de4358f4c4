#include "core/IntervalTimer.h"

#include "core/CallTimer.h"
#include "core/Hooks.h"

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
