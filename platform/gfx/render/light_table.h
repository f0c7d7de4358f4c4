// LightTable: the lights of one camera's picture, and which of them shine on an object.
#pragma once

#include <vector>

#include "platform/gfx/material/uniform_blocks.h"

namespace platform {

class Camera;

class LightTable {
 public:
  // Directional lights and the nearest lamps, as many as the block has room for. Place 0 is no light.
  LightTable(const Camera& camera, Vec3 eye, CameraBlock& block);

  // For DrawList::Look: the places of the first directional light and of the four nearest lamps in reach that shine
  // on this layer.
  float shiningOn(int layer, const Bounds& box) const;

 private:
  struct Entry {
    uint32_t mask;
    int place;
    Vec3 position;
    float range;
  };
  std::vector<Entry> suns_, lamps_;
};

}  // namespace platform
