#include "core/frame/CallTimer.h"

#include "core/Hooks.h"

namespace client {

CallTimer* CallTimer::Inst() {
  if (!_Inst) _Inst = new CallTimer();  // never destroyed: it outlives all that it calls
  return _Inst;
}

double CallTimer::TriggerLeftTime(int32_t key) const {
  const Handler* h = find(key);
  return h && !h->isCleared ? std::max(0.0, h->delayTime - h->calcTime) : -1;
}

Value CallTimer::GetTriggerParam(int32_t key) const {
  const Handler* h = find(key);
  return h ? h->param : Value();
}

void CallTimer::SingletonUpdate(float, float) {
  if (!_Inst) return;
  _Inst->update(hooks().timerDistance());
  _Inst->runLater();
  _Inst->takeNew();
}

void DelayAction::Invoke(LuaDelayVoidDelegate playFun, int32_t delayTime) {
  Stop();
  playFunId = CallTimer::Inst()->SetInterval(std::move(playFun), delayTime, 1);
}

void DelayAction::Stop() {
  if (playFunId != -1) CallTimer::Inst()->ClearInterval(playFunId);
  playFunId = -1;
}

void DelayExecutor::Stop(const LuaDelayVoidDelegate& fun) {
  if (DelayAction* action = funMap.find(fun)) {
    action->Stop();
    funMap.erase(fun);
  }
}

void DelayExecutor::Clear() {
  for (auto& [fun, action] : funMap) action.Stop();
  funMap.clear();
}

}  // namespace client
