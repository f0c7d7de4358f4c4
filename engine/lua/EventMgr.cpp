/*
 * Keeps a list of handlers for each event name and tells them in order when the event is raised;
 * EventMgr then passes the event on to the scripts, unless a handler threw. Lists are emptied but
 * stay in the map, because a running RaiseEvent holds a reference to one.
 */
#include "engine/lua/EventMgr.h"

#include <algorithm>

#include "engine/lua/CsCallLuaMgr.h"

namespace client {

void Notifier::AddEventHandler(const std::string& name, NotifyStandardDelegate handler) {
  auto& handlers = m_eventMap[name];
  if (std::ranges::find(handlers, handler) == handlers.end()) handlers.push_back(std::move(handler));
}

void Notifier::RemoveEventHandler(const std::string& name, const NotifyStandardDelegate& handler) {
  const auto found = m_eventMap.find(name);
  if (found == m_eventMap.end()) return;
  auto& handlers = found->second;
  if (const auto at = std::ranges::find(handlers, handler); at != handlers.end()) handlers.erase(at);
}

void Notifier::RemoveAllEventHandler(const std::string& name) {
  if (const auto found = m_eventMap.find(name); found != m_eventMap.end()) found->second.clear();
}

void Notifier::RaiseEvent(const std::string& name, const Value& value) {
  const auto found = m_eventMap.find(name);
  if (found == m_eventMap.end()) return;
  const std::vector<NotifyStandardDelegate>& handlers = found->second;  // an event once known stays in the map
  // They may change the list in any way.
  std::vector<NotifyStandardDelegate> told;
  const auto waits = [&](const NotifyStandardDelegate& one) { return std::ranges::find(told, one) == told.end(); };
  // Searches from the front after each call, since the call may have moved the list's memory. If A
  // removes B and adds C, told holds A and C comes next. The copy in told is what gets called, so
  // a handler may remove itself.
  for (auto next = handlers.begin(); next != handlers.end(); next = std::ranges::find_if(handlers, waits))
    told.emplace_back (*next)(value);
}

void EventMgr::RaiseEvent(const std::string& name, const Value& value) {
  Notifier::RaiseEvent(name, value);
  CsCallLuaMgr::EventMgrRaiseEvent(name);
}

// Names the base's RaiseEvent, as the override would also send the scripts the event without its
// value.
void EventMgr::RaiseEventBool(const std::string& name, bool value) {
  Notifier::RaiseEvent(name, value);
  CsCallLuaMgr::EventMgrRaiseEventBool(name, value);
}

void EventMgr::RaiseEventInt(const std::string& name, int32_t value) {
  Notifier::RaiseEvent(name, value);
  CsCallLuaMgr::EventMgrRaiseEventInt(name, value);
}

void EventMgr::RaiseEventString(const std::string& name, const std::string& value) {
  Notifier::RaiseEvent(name, value);
  CsCallLuaMgr::EventMgrRaiseEventString(name, value);
}

}  // namespace client
