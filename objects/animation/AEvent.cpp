/*
 * Fills and queries shared maps keyed by event id, one of known events and one of handlers that
 * choose an animation.
 */
#include "objects/animation/AEvent.h"

#include "core/LDebug.h"
#include "platform/base/number.h"

namespace client {

bool AEvent::RegNewEvent(int32_t eventId, int32_t breakLevel, const std::string& debugText) {
  // A duplicate id keeps its first text.
  if (s_AllEvent.emplace(eventId, debugText).second) return true;
  LDebug::Error("Exist event id---" + toText(eventId) + "--Debuginfo--", debugText);
  return false;
}

int32_t AEvent::SpecialEvent(int32_t eventId, const Value& obj) {
  const auto found = s_AllEventHandle.find(eventId);
  return found == s_AllEventHandle.end() ? 0 : found->second(eventId, obj);
}

}  // namespace client
