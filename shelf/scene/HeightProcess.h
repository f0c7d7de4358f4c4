// HeightProcess: the ground between the samples of a height grid, two triangles a cell. Maps are level and don't ask
// it.
#pragma once

#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

class HeightProcess {
 public:
  // A sample a unit, row after row; the default height stands for those outside.
  HeightProcess(int32_t width, float defaultHeight, std::vector<float> heightMap)
      : m_width(width), m_defaultHeight(defaultHeight), m_heightMap(std::move(heightMap)) {}

  // Where a ray from the height 128 doesn't find the ground, they log that and answer the default height, and up.
  float GetHeight(float x, float z) const;
  Vec3 GetNormal(float x, float z) const;  // its y is 1

 private:
  struct Hit {
    float height;
    Vec3 normal;
  };
  Hit cast(float x, float z) const;
  float sample(int64_t x, int64_t z) const;

  const int32_t m_width;
  const float m_defaultHeight;
  const std::vector<float> m_heightMap;
};

}  // namespace client
