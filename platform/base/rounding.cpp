#include "platform/base/rounding.h"

#include <cmath>
#include <limits>

#include "platform/base/error.h"

namespace platform {

// Expects a whole value. Both ends of T's range and what lies beyond them are taken care of before the conversion,
// which would be undefined there.
template <class T>
static T fitted(double whole) {
  if (std::isnan(whole)) return 0;
  if (whole <= double(std::numeric_limits<T>::min())) return std::numeric_limits<T>::min();
  if (whole >= double(std::numeric_limits<T>::max())) return std::numeric_limits<T>::max();
  return T(whole);
}

int32_t truncate(double v) { return fitted<int32_t>(std::trunc(v)); }
int32_t floorToInt(double v) { return fitted<int32_t>(std::floor(v)); }
int32_t roundHalfEven(double v) { return fitted<int32_t>(std::nearbyint(v)); }
int32_t roundHalfUp(double v) { return fitted<int32_t>(std::floor(v + 0.5)); }
int32_t roundHalfAway(double v) { return fitted<int32_t>(std::round(v)); }
uint32_t truncateUnsigned(double v) { return fitted<uint32_t>(std::trunc(v)); }
int64_t truncateLong(double v) { return fitted<int64_t>(std::trunc(v)); }

int32_t checkedInt(double v) {
  const double whole = std::nearbyint(v);
  if (!(whole >= std::numeric_limits<int32_t>::min() && whole <= std::numeric_limits<int32_t>::max()))
    throw OutOfRange("a number does not fit a whole number of 32 bits");
  return int32_t(whole);
}

}  // namespace platform
