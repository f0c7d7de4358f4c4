// EventMgr: named events for parts of the program that must not know each other. The scripts hear all of them, too.
//
//   EventMgr::Inst()->AddEventHandler(eGlobalEvent::SocketError, bind<&Login::onSocketError>(this));
//   EventMgr::Inst()->RaiseEvent(eGlobalEvent::SocketError, errorCode);
//
// Main thread only.
#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "core/frame/Singleton.h"
#include "platform/base/delegate.h"
#include "platform/base/value.h"

namespace client {

// What the program itself raises; the first word behind each is the value that comes along.
struct eGlobalEvent {
  static constexpr const char* SocketConnect = "SocketConnect";
  static constexpr const char* SocketError = "SocketError";  // the error's number
  static constexpr const char* SocketLost = "SocketLost";
  static constexpr const char* CrossServerConnect = "CrossServerConnect";
  static constexpr const char* CrossServerConnectError = "CrossServerConnectError";  // the error's number
  static constexpr const char* ApplicationFocus = "ApplicationFocus";                // bool: gained
  static constexpr const char* ApplicationPause = "ApplicationPause";                // bool: paused
  static constexpr const char* MapLoadFailed = "MapLoadFailed";                      // the map's number
  static constexpr const char* PlayVoiceSuccess = "PlayVoiceSuccess";                // the voice's address
  static constexpr const char* StopPlayVoice = "StopPlayVoice";                      // the voice's address
  static constexpr const char* PreventStart = "PreventStart";
  static constexpr const char* UITweenStateChanged = "UITweenStateChanged";  // bool: opening
};

using NotifyStandardDelegate = Delegate<void(const Value&)>;

// Handlers by event.
class Notifier : public Singleton {
 public:
  Notifier(bool bAutoUpdate, int32_t eType) : Singleton(bAutoUpdate, eType, eType) {}

  // One that is there already stays in its place.
  void AddEventHandler(const std::string& name, NotifyStandardDelegate handler);
  void RemoveEventHandler(const std::string& name, const NotifyStandardDelegate& handler);
  void RemoveAllEventHandler(const std::string& name);
  // Whether the event ever had a handler.
  bool HasEvent(const std::string& name) const { return m_eventMap.count(name) != 0; }

  // Calls each handler once, in order: also those that are added meanwhile, but not those that are removed before their
  // turn. An exception ends it and reaches the caller.
  virtual void RaiseEvent(const std::string& name, const Value& value);

  void InitSingleton() override {}

 private:
  std::unordered_map<std::string, std::vector<NotifyStandardDelegate>> m_eventMap;
};

class EventMgr : public Notifier {
 public:
  // Whoever makes it owns it; none before that.
  static EventMgr* Inst() { return s_Inst; }
  EventMgr() : Notifier(false, 6) { s_Inst = this; }
  ~EventMgr() override {
    if (s_Inst == this) s_Inst = nullptr;
  }

  // The scripts hear the event after the program: its name, with the last three its value, too.
  void RaiseEvent(const std::string& name, const Value& value) override;
  void RaiseEventBool(const std::string& name, bool value);
  void RaiseEventInt(const std::string& name, int32_t value);
  void RaiseEventString(const std::string& name, const std::string& value);

 private:
  static inline EventMgr* s_Inst = nullptr;
};

}  // namespace client
