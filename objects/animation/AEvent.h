// AEvent: what the program itself knows of animation events: which are skills, and which choose their animation by what
// the request brings along.
#pragma once

#include <map>
#include <string>

#include "core/Platform.h"
#include "platform/base/delegate.h"
#include "platform/base/value.h"

namespace client {

// The animation to play in place of the event's own, or 0.
using OnAEventSpecialEvent = Delegate<int32_t(int32_t eventId, const Value& extra)>;

struct AEvent {
  // The phases of a skill.
  static constexpr int32_t s_SkillEvent1 = 10, s_SkillEvent2 = 11, s_SkillEvent3 = 12;
  static bool IsSkillEvent(int32_t id) { return id >= s_SkillEvent1 && id <= s_SkillEvent3; }
  static bool IsReleasetionEvent(int32_t a, int32_t b) { return IsSkillEvent(a) || IsSkillEvent(b); }

  // False, and logged, for one that is known already.
  static bool RegNewEvent(int32_t eventId, int32_t breakLevel, const std::string& debugText);
  static bool IsVaildEvent(int32_t eventId) { return s_AllEvent.contains(eventId); }

  // The first handler of an event stays.
  static bool RegSpecialEvent(int32_t eventId, OnAEventSpecialEvent handler) {
    return s_AllEventHandle.emplace(eventId, std::move(handler)).second;
  }
  static int32_t SpecialEvent(int32_t eventId, const Value& obj);

  static inline std::map<int32_t, std::string> s_AllEvent;
  static inline std::map<int32_t, OnAEventSpecialEvent> s_AllEventHandle;
};

}  // namespace client
