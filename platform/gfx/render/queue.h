// RenderQueue: what one camera sees, in drawing order.
//
// First the opaque part, queues up to 2500: by queue, sorting layer, sorting order, then shader, main
// texture and mesh, because changing those costs most, then near to far. Then the transparent part: by sorting layer,
// sorting order, queue, then far to near, then creation. Sorting groups count in the second.
#pragma once

#include <vector>

#include "platform/base/spare.h"
#include "platform/gfx/render/renderer.h"

namespace platform {

struct View;

// A mesh for one frame, from drawMesh().
struct LooseMesh {
  Ref<Mesh> mesh;
  Mat4 matrix;
  Ref<Material> material;
  int layer;
  PropertySet block;
};
std::vector<LooseMesh>& looseMeshes();

class RenderQueue {
 public:
  // Renderers that are enabled on active objects.
  static void add(Renderer& renderer);
  static void remove(Renderer& renderer);

  struct Item {
    Renderer* renderer;  // none: a loose mesh
    int loose;           // which one
    int layer, order, queue;
    float distance;
    int creation;
    uint64_t look = 0;  // of opaque ones: shader and main texture
    int mesh = 0;
  };
  RenderQueue(const Camera& camera, const View& view);
  Spare<Item> opaque, transparent;

  // False once the renderer was switched off or destroyed: hooks of earlier ones may do that.
  static bool present(const Renderer& renderer) { return renderer.place_ >= 0; }
  static void markDrawn(Renderer& renderer);

 private:
  void sortTransparent();
};

}  // namespace platform
