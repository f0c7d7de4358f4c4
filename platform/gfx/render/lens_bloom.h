// LensBloom: the stock glow: lays a blurred copy of the image over that of the camera beside it.
#pragma once

#include "platform/gfx/render/camera.h"

namespace platform {

class Material;

class LensBloom final : public Component, public CameraCallbacks {
 public:
  float blurRadius = 1;
  float delta = 1;  // how much of the copy is added

  bool filtersImage() const override { return delta > 0; }
  void onFilterImage(RenderTexture& source, RenderTexture* destination) override;
  void onDisabled() override;
  static void describe(ClassOf<LensBloom>& c);

 private:
  Ref<Material> blur_, add_;
};

}  // namespace platform
