// ClickStreamType: the numbered steps that a start of the app reports. A start-up step has a base number; + 1 says that
// it began, + 9999 that it ended, + 100, + 200 and so on what happened between.
#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>

#include "core/Platform.h"

namespace client {

struct ClickStreamType {
  // Those that have a name for scripts: "Step_000200".
  static std::span<const int32_t> Steps();
  static std::string NameOf(int32_t step);
  // The platform's SDK counts its events otherwise; steps that it doesn't know are not in here.
  static const std::map<int32_t, int32_t>& ToSdkId();
};

}  // namespace client
