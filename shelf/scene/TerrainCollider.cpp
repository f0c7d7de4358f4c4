/*
 * Finds where a ray first meets a height grid, and tests whether points lie in a four-cornered
 * patch. The grid becomes a pyramid of boxes, from single cells up to one box around everything; a
 * ray starts at the top and skips each box that it misses or that is no nearer than the best hit
 * so far. The pyramid is built once in the constructor and then only read.
 */
#include "shelf/scene/TerrainCollider.h"

#include <algorithm>
#include <cmath>

#include "platform/base/geometry.h"
#include "platform/gfx/render/camera.h"
#include "render/RenderSingleton.h"
#include "scene/blocks/BlockIO.h"
#include "scene/blocks/TerrainBlocks.h"

namespace client {

TerrainColliderProxy::TerrainColliderProxy(const TerrainHeightData& heights) {
  if (heights.Cells() == 0) return;
  Level level{{heights.m_nW, heights.m_nH}};
  // Heights below 0 give a box that hangs down from 0, so each span contains 0.
  for (const float height : heights.m_fHeight) level.spans.emplace_back(std::min(height, 0.f), std::max(height, 0.f));
  while (level.size != glm::ivec2(1)) {
    // Rounded up, so that odd edges keep a box: 5 x 3 cells give 3 x 2, then 2 x 1, then 1 x 1.
    Level above{(level.size + 1) / 2};
    // The spans start as 0 to 0, which widens no box because each span below contains 0.
    above.spans.resize(size_t(above.size.x * above.size.y));
    for (int32_t z = 0; z < level.size.y; ++z)
      for (int32_t x = 0; x < level.size.x; ++x) {
        const Vec2 span = level.spans[size_t(z * level.size.x + x)];
        Vec2& around = above.spans[size_t(z / 2 * above.size.x + x / 2)];
        around = {std::min(around.x, span.x), std::max(around.y, span.y)};
      }
    m_levels.push_back(std::exchange(level, std::move(above)));
  }
  m_levels.push_back(std::move(level));
}

void TerrainColliderProxy::descend(const Ray& ray, size_t level, glm::ivec2 at, float& nearest) const {
  const auto& [size, spans] = m_levels[level];
  // Boxes at an odd edge have fewer than four below them: with 5 columns, box 2 covers columns 4
  // and 5, and 5 isn't there.
  if (at.x >= size.x || at.y >= size.y) return;
  // A box is 2^level units wide: at level 2, box (1, 0) covers x from 4 to 8 and z from 0 to 4.
  const Vec2 span = spans[size_t(at.y * size.x + at.x)], from(at << int32_t(level)), to((at + 1) << int32_t(level));
  float distance;
  if (!raycast(boundsBetween({from.x, span.x, from.y}, {to.x, span.y, to.y}), ray, distance) || distance >= nearest)
    return;
  if (level == 0) return void(nearest = distance);
  // The near quarter first: a hit there spares the others.
  const int32_t first = (ray.direction.x < 0) + 2 * (ray.direction.z < 0);
  // The XOR flips the order but still visits all four. For a ray towards negative x and positive
  // z, first is 1 and the order is 1, 0, 3, 2.
  for (int32_t i = 0; i < 4; ++i)
    descend(ray, level - 1, 2 * at + glm::ivec2((i ^ first) % 2, (i ^ first) / 2), nearest);
}

float TerrainColliderProxy::RayCast(const Ray& ray) const {
  // Starting at the limit makes descend drop hits at or beyond it.
  float nearest = kMaxDistance;
  if (!m_levels.empty()) descend(ray, m_levels.size() - 1, {0, 0}, nearest);
  return nearest < kMaxDistance ? nearest : -1;
}

bool TerrainColliderProxy::GetMatchedPosition(Vec3 screen, Vec3& position) const {
  const Ray ray = Ref<Camera>(RenderSingleton::Inst()->GetMainCamera())->rayThrough(screen);
  const float distance = RayCast(ray);
  position = distance < 0 ? Vec3() : ray.origin + ray.direction * distance;
  return distance >= 0;
}

// Four corners

float Quadangle::CrossAreaDouble(Vec2 a, Vec2 b, Vec2 c) {
  return std::abs((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x));
}

void Quadangle::LoadVertex(Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
  upperLeft = a, upperRight = b, bottomLeft = c, bottomRight = d;
  const Vec2 least = glm::min(glm::min(a, b), glm::min(c, d)), most = glm::max(glm::max(a, b), glm::max(c, d));
  LoadCrashBuffer(least.x, most.x, least.y, most.y);
}

void Quadangle::LoadCrashBuffer(float left, float right, float top, float bottom) {
  _left = left, _right = right, _top = top, _bottom = bottom;
}

bool Quadangle::Crashed(Vec3 position) const {
  const Vec2 p(position.x, position.z);
  // The three triangles from the point to the sides add up to the whole one when it lies inside,
  // and to more outside. For (0, 0), (1, 1) and (0, 1), the point (1, 0) gives 3 against 1. The
  // tolerance lets edges count despite rounding.
  const auto inTriangleWith = [&](Vec2 corner) {
    constexpr float eps = 1e-5f;
    const Vec2 a = upperLeft, b = bottomRight;
    const float parts = CrossAreaDouble(p, a, b) + CrossAreaDouble(p, b, corner) + CrossAreaDouble(p, corner, a);
    return parts - CrossAreaDouble(a, b, corner) <= eps * std::max(parts, 1.f);
  };
  // The patch is split along the line from upper left to bottom right, and either half will do.
  return p.x >= _left && p.x <= _right && p.y >= _top && p.y <= _bottom &&
         (inTriangleWith(bottomLeft) || inTriangleWith(upperRight));
}

void Quadangle::Layout(BlockIO& io) {
  // Worked out for io each time and not a member, so a value that io writes into it is dropped.
  float area = CrossAreaDouble(upperLeft, bottomLeft, bottomRight);
  io(upperLeft, upperRight, bottomLeft, bottomRight, area, _left, _right, _top, _bottom);
}

}  // namespace client
