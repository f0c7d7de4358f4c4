// The stage as the older rendering interface names it. The engine facade has one of each.
#pragma once

#include <cstdint>

#include "core/config/GlobalConfig.h"

namespace client::flash::display {

struct Stage {
  // What the engine aims at now.
  int32_t frameRate() const { return GlobalConfig::TargetFPS(); }
};

// Where the world would be drawn; the cameras do that themselves.
struct Stage3D {
  bool visible = false;
  float x = 0, y = 0;
};

}  // namespace client::flash::display
