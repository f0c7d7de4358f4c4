// Trials of the path search on the current map, which must be loaded: a hundred ways from one place to others.
#pragma once

#include <optional>
#include <span>
#include <string>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

// None on a map that is blocked all over.
std::optional<Vec3> RandomReachableCell();

// Tells the ways that lead through something.
std::string ReportBlockedPaths(Vec3 start);

struct TimedSearch {
  bool byRoad, found;
  int64_t milliseconds;
};
// Tells how many searches were slow, or failed.
std::string ReportSlowPaths(Vec3 start);
std::string ReportOf(std::span<const TimedSearch> searches);

}  // namespace client
