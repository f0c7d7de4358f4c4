/*
 * Makes and drops the managers that scripts need, and keeps a few facts about the run. Init needs
 * m_Engine to be set already; Exit lets go of everything again.
 */
#include "app/Global.h"

#include "core/config/BuildConfig.h"
#include "core/frame/IntervalTimer.h"
#include "core/log/CLog.h"
#include "engine/EngineBridge.h"
#include "engine/lua/EventMgr.h"
#include "engine/lua/SystemTimerBridge.h"
#include "net/ByteSocketManager.h"
#include "platform/app/time.h"

namespace client {
namespace {

// What Init makes.
struct Managers {
  SystemTimerBridge timer;
  EventMgr events;
  ByteSocketManager sockets;
  const double start = secondsSinceStart();
};
std::unique_ptr<Managers> managers;

}  // namespace

void Global::Init() {
  if (!m_Engine) throw NullReference("the engine is not there yet");
  if (managers) return;  // a second try after a script's error
  managers = std::make_unique<Managers>();
  timerBridge = &managers->timer;
  m_Engine->AddSingleton(timerBridge);
  m_Engine->AddSingleton(IntervalTimer::Inst());
  m_Engine->AddSingleton(&managers->sockets);
}

void Global::Exit() {
  // The engine was given bare pointers to the timer and the sockets, which the managers own. So
  // the hold on it goes first and the managers last.
  m_Engine = nullptr;
  timerBridge = nullptr;
  managers = nullptr;
}

// Started at 2.5 s and asked at 4 s, it gives 1500.
double Global::stopWatch() { return managers ? (secondsSinceStart() - managers->start) * 1000 : 0; }

bool Global::LowMemMode() { return BuildConfig::IsEditor() || BuildConfig::IsInnerNetWindowsUseLocalLua(); }

void Global::setHasEnterSelectServer(bool has) {
  s_hasEnterSelectServer = has;
  CLog::setKeepCopy(!has);
}

}  // namespace client
