// CustomDepthTexture: has the camera beside it draw into a colour and a depth texture of its own, so that shaders can
// read the depth as _LastDepthTexture on devices whose cameras have no depth textures. That takes a copy of the
// whole picture in every frame; while it is disabled it takes nothing, and has no textures.
#pragma once

#include "core/Platform.h"
#include "platform/base/delegate.h"
#include "platform/gfx/render/camera.h"

namespace client {

class CustomDepthTexture final : public Component, public CameraCallbacks {
 public:
  Ref<RenderTexture> colorRT;
  // Both are made for the first picture, and anew when the size of the screen has changed.
  Event<void(RenderTexture*)> onColorRTChanged;

  void onDisabled() override;
  void onBeforeCull(Camera& camera) override;
  void onAfterRender(Camera& camera) override;
  static void describe(ClassOf<CustomDepthTexture>& c);

 private:
  void Refresh();
  void Release();

  Ref<RenderTexture> depthRT;
};

}  // namespace client
