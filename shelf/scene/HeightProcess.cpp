/*
 * Finds the ground under a point from a grid of heights, with two triangles to each cell;
 * GetHeight and GetNormal both take their answer from cast.
 */
#include "shelf/scene/HeightProcess.h"

#include "core/LDebug.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"

namespace client {

float HeightProcess::GetHeight(float x, float z) const { return cast(x, z).height; }
Vec3 HeightProcess::GetNormal(float x, float z) const { return cast(x, z).normal; }

float HeightProcess::sample(int64_t x, int64_t z) const {
  // The upper end of z is checked through the size of the map.
  const auto at = size_t(x + z * m_width);
  return x >= 0 && x < m_width && z >= 0 && at < m_heightMap.size() ? m_heightMap[at] : m_defaultHeight;
}

HeightProcess::Hit HeightProcess::cast(float x, float z) const {
  constexpr float m_rayTop = 128;
  const int64_t cellX = truncate(x), cellZ = truncate(z);
  const float u = x - float(cellX), v = z - float(cellZ);
  const float first = sample(cellX, cellZ), last = sample(cellX + 1, cellZ + 1);
  // The triangles share the diagonal from the first corner to the last.
  const float third = u >= v ? sample(cellX + 1, cellZ) : sample(cellX, cellZ + 1);
  // The rise per cell along x and z. With first 10, third 12, last 13, u 0.5 and v 0.25 it is (2,
  // 1), which gives height 11.25 and normal (-2, 1, -1).
  const Vec2 slope = u >= v ? Vec2(third - first, last - third) : Vec2(last - third, third - first);
  const float height = first + slope.x * u + slope.y * v;
  // A height of 128 or more counts as no ground.
  if (u >= 0 && u <= 1 && v >= 0 && v <= 1 && height < m_rayTop) return {height, {-slope.x, 1, -slope.y}};
  LDebug::Error("there is no ground at " + toText(x) + ", " + toText(z));
  return {m_defaultHeight, {0, 1, 0}};
}

}  // namespace client
