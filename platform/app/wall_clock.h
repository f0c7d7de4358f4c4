// Date and time of day, for texts and addresses only: the player may set the clock back. Everything that measures uses
// time.h.
#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

namespace platform {

using WallTime = std::chrono::system_clock::time_point;

enum class TimeZone { Local, Utc };

// By a pattern: yyyy MM dd, HH (0..23) hh (1..12) mm ss, and as many f as digits of the second's fraction; all else
// stands for itself. "MM-dd HH:mm:ss:fff" gives "03-09 17:05:00:042".
std::string formatTime(WallTime time, std::string_view pattern, TimeZone zone = TimeZone::Local);
// The same for this moment.
std::string timeText(std::string_view pattern, TimeZone zone = TimeZone::Local);
inline constexpr std::string_view longTime = "HH:mm:ss";

// Since 1970, as servers count.
int64_t unixMilliseconds();

}  // namespace platform
