/*
 * Derives the frame's time and the present time from one clock, and looks classes up by name.
 */
#include "core/GF.h"

#include <cmath>

#include "platform/app/time.h"
#include "platform/base/rounding.h"
#include "platform/registry/registry.h"

namespace client {

// The 1e-6 keeps a product just below a whole number, such as 1000.9999999999, from being cut to
// 1000.
int64_t GF::Milliseconds() { return int64_t(secondsSinceStart() * 1000 + 1e-6); }

int32_t GF::MTimer() { return truncate(m_fCurFrameBeginTime * 1000 + 1e-6); }

uint32_t GF::FloorDoubleUint(double d) {
  // 3 * 4294967296 + 5 gives 3; -1 floors to -1 and becomes 4294967295.
  const double high = std::floor(d / 4294967296.0);
  return high < 0 ? uint32_t(truncate(high)) : truncateUnsigned(high);
}

const ClassInfo* GF::GetType(std::string_view typeName, bool throwOnError, bool ignoreCase) {
  const ClassInfo* type = ignoreCase ? findClassAnyCase(typeName) : findClass(typeName);
  if (!type && throwOnError) throw Error("there is no class \"" + std::string(typeName) + "\"");
  return type;
}

}  // namespace client
