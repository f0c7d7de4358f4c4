/*
 * Finds the entities in a window by walking the quadtree, and compares them with those of the pass
 * before. Two queues trade places at each pass, and a flag for each entity keeps out the doubles.
 */
#include "scene/flat/SceneCuller2D.h"

#include "core/config/RenderConfig.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/transform.h"

namespace client {

// No queue holds an entity twice, so room for them all is enough for good.
SceneCuller2D::SceneCuller2D(const QuadTree2D& root, size_t entities) : m_root(root), m_queued(entities) {
  m_currentQueue.reserve(entities);
  m_lastQueue.reserve(entities);
}

Rect SceneCuller2D::WindowOf(const Camera& camera) {
  const Vec2 pixels(camera.pixelWidth(), camera.pixelHeight());
  // With orthographicSize 5, WidthPixel 100 and 1920 by 1080 pixels this is 19.2 by 10.8; the
  // window then reaches 15.36 and 8.64 before the camera, 18.432 and 10.368 after it.
  const Vec2 size = 0.2f * camera.orthographicSize / RenderConfig::WidthPixel * pixels;
  // On a small screen that would be less than it shows.
  const Vec2 shown = camera.orthographicSize * pixels / std::max(pixels.y, 1.f);
  const Vec2 before = glm::max(0.8f * size, shown), after = glm::max(0.96f * size, shown);
  const Vec2 corner = Vec2(camera.transform().position()) - before;
  return {corner.x, corner.y, before.x + after.x, before.y + after.y};
}

void SceneCuller2D::Update(const Rect& window) {
  m_lastQueue.swap(m_currentQueue);
  m_currentQueue.clear();
  for (const uint16_t index : m_lastQueue) m_queued[index] = false;
  m_root.Culling({window.x, window.y}, {window.xMax(), window.yMax()}, [this](const QuadTree2D& node) {
    for (const uint16_t index : node.m_indecies) {
      if (!m_queued[index]) m_currentQueue.push_back(index);
      m_queued[index] = true;
    }
  });
  // What is flagged again has stayed: after {1, 2} a pass that finds {2, 3} leaves {1} as gone.
  std::erase_if(m_lastQueue, [this](uint16_t index) { return bool(m_queued[index]); });
}

}  // namespace client
