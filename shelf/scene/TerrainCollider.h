// Where rays meet uneven ground, and whether places lie in a four-cornered patch of it. Maps, whose floor is level,
// need neither; these are for games and tools that have heights.
//
//   const TerrainColliderProxy ground(*file.m_terrainHeightData);
//   if (Vec3 place; ground.GetMatchedPosition(finger, place)) ...
#pragma once

#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

class BlockIO;
class TerrainHeightData;

// Each cell of the ground is a box from 0 to its height.
class TerrainColliderProxy {
 public:
  static constexpr float kMaxDistance = 1024;
  explicit TerrainColliderProxy(const TerrainHeightData& heights);

  // How far the ray gets; below 0 when it meets nothing.
  float RayCast(const Ray& ray) const;
  // For the main camera's ray through that point of the screen. The position is 0 when it meets nothing.
  bool GetMatchedPosition(Vec3 screen, Vec3& position) const;

 private:
  // Each level has a box around every four of the one before; the last has one.
  struct Level {
    glm::ivec2 size;
    std::vector<Vec2> spans;  // the bottom and top of each
  };
  void descend(const Ray& ray, size_t level, glm::ivec2 at, float& nearest) const;

  std::vector<Level> m_levels;
};

struct Quadangle {
  // Also takes the rectangle around them, which LoadCrashBuffer replaces.
  void LoadVertex(Vec2 upperLeft, Vec2 upperRight, Vec2 bottomLeft, Vec2 bottomRight);
  void LoadCrashBuffer(float left, float right, float top, float bottom);
  // It lies above both the rectangle and the corners' patch; their edges count.
  bool Crashed(Vec3 position) const;
  void Layout(BlockIO& io);
  // Twice the area of that triangle.
  static float CrossAreaDouble(Vec2 a, Vec2 b, Vec2 c);

 private:
  Vec2 upperLeft, upperRight, bottomLeft, bottomRight;
  float _left = 0, _right = 0, _top = 0, _bottom = 0;
};

}  // namespace client
