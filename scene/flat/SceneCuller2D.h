// SceneCuller2D: tells which near entities of a 2D map are in a window, and which have just left it.
//
//   culler.Update(SceneCuller2D::WindowOf(camera));
//   for (const uint16_t index : culler.gone()) ...
//
// A pass costs what is seen, however large the map is, and allocates nothing.
#pragma once

#include <span>

#include "scene/flat/QuadTree2D.h"

namespace platform {
class Camera;
}

namespace client {

class SceneCuller2D {
 public:
  // The tree stays the caller's, and names only so many.
  SceneCuller2D(const QuadTree2D& root, size_t entities);

  // Well beyond what the camera shows, so that things are made before they are seen.
  static Rect WindowOf(const Camera& camera);
  void Update(const Rect& window);

  // Each entity once.
  std::span<const uint16_t> seen() const { return m_currentQueue; }
  std::span<const uint16_t> gone() const { return m_lastQueue; }

 private:
  const QuadTree2D& m_root;
  std::vector<uint16_t> m_currentQueue, m_lastQueue;
  std::vector<bool> m_queued;  // by entity: it is in the current one
};

}  // namespace client
