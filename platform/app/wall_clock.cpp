/*
 * Writes a moment as text by a pattern in one pass, run by run of equal letters, and gives the
 * current time as such text or as a plain count of milliseconds.
 */
#include "platform/app/wall_clock.h"

#include <ctime>

#include "platform/base/number.h"

namespace platform {

std::string formatTime(WallTime time, std::string_view pattern, TimeZone zone) {
  // Rounds down, also before 1970, so that the fraction is never negative: 0.3 s before 1970
  // becomes second -1 and 700,000,000 ns.
  const WallTime second = std::chrono::floor<std::chrono::seconds>(time);
  const time_t seconds = std::chrono::system_clock::to_time_t(second);
  const int64_t nanoseconds = std::chrono::duration_cast<std::chrono::nanoseconds>(time - second).count();
  tm parts{};
  zone == TimeZone::Utc ? gmtime_r(&seconds, &parts) : localtime_r(&seconds, &parts);

  std::string out;
  for (size_t at = 0; at < pattern.size();) {
    const char c = pattern[at];
    // The end of a run of equal letters, whose length is the number of digits.
    const size_t next = std::min(pattern.find_first_not_of(c, at), pattern.size());
    const int count = int(next - at);
    at = next;
    switch (c) {
      case 'y':
        out += count > 2 ? padded(parts.tm_year + 1900, count) : padded(parts.tm_year % 100, count);
        break;
      case 'M':
        out += padded(parts.tm_mon + 1, count);
        break;
      case 'd':
        out += padded(parts.tm_mday, count);
        break;
      case 'H':
        out += padded(parts.tm_hour, count);
        break;
      case 'h':
        // Hour 0 gives 11 % 12 + 1 = 12, hour 13 gives 24 % 12 + 1 = 1.
        out += padded((parts.tm_hour + 11) % 12 + 1, count);
        break;
      case 'm':
        out += padded(parts.tm_min, count);
        break;
      case 's':
        out += padded(parts.tm_sec, count);
        break;
      case 'f':
        // Cut, not rounded: 42 ms is 042000000, of which fff takes 042.
        out += padded(nanoseconds, 9).substr(0, size_t(count));
        break;
      default:
        out.append(size_t(count), c);
    }
  }
  return out;
}

std::string timeText(std::string_view pattern, TimeZone zone) {
  return formatTime(std::chrono::system_clock::now(), pattern, zone);
}

int64_t unixMilliseconds() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

}  // namespace platform
