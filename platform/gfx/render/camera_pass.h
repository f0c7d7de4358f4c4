// CameraPass: one rendering of one camera, from its first callback to the last image filter.
#pragma once

#include <vector>

#include "platform/gfx/render/camera.h"
#include "platform/gfx/render/queue.h"

namespace platform {

class DrawList;
class LightTable;

class CameraPass {
 public:
  static void run(Camera& camera);

  // What blits inside a filter or callback see of the camera that is being drawn; none outside.
  static const Camera* current();

 private:
  explicit CameraPass(Camera& camera);
  ~CameraPass();
  void render();
  struct PixelBox {
    int x, y, width, height;
  };
  PixelBox pixelBox() const;
  void bindImage() const;
  void clear() const;
  void drawObjects(const View& view);
  void addSky(DrawList& list) const;
  void addBackdrop(DrawList& list) const;
  void add(DrawList& list, const std::vector<RenderQueue::Item>& items, const LightTable& lights);
  void copyDepth();
  bool mustKeepPicture() const;
  bool drawsOver() const;
  void drawPicture();
  void runFilters(RenderTexture& first, RenderTexture* last);

  // A component beside the camera that takes part, as long as it is switched on.
  struct Listener {
    Ref<Component> component;
    CameraCallbacks* callbacks;
    bool active() const { return component && component->activeAndEnabled(); }
    std::string title(const char* callback) const;  // for messages
  };
  std::vector<Listener> listeners() const;
  template <class F>
  void tell(const char* what, F&& call) const;

  Camera& camera_;
  CameraPass* outer_;
  int level_;
  RenderTexture* color_ = nullptr;  // what is drawn into
  RenderTexture* depth_ = nullptr;  // whose depth counts
  unsigned samples_ = 0;            // what is drawn into first, for smooth edges
  RenderTexture* depthCopy_ = nullptr;
  Ref<Texture> outerDepthCopy_;
};

}  // namespace platform
