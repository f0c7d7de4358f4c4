// Spread, beside a camera: smears its picture outwards and corrects its colours, by "varnel/filter/spread" or a shader
// with the same properties. It switches itself off when it has none that works.
#pragma once

#include "core/Platform.h"
#include "platform/gfx/render/camera.h"

namespace client {

class Spread : public Component, public CameraCallbacks {
 public:
  Ref<Shader> shader;
  Vec4 m_intensity{0.02f, 0.02f, 0.4f, 0};
  float V_R = 1, V_Delta = 0.7f;
  float redCoeff = 0.5f, greenCoeff = 0.5f, blueCoeff = 0.5f;
  float brightness = 0, contrast = 0;  // per cent more
  float gamma = 1;

  // Made at its first use; it ends when this is switched off.
  Material& material();

  void onStarted() override;
  void onDisabled() override;
  bool filtersImage() const override { return bool(shader); }
  void onFilterImage(RenderTexture& source, RenderTexture* destination) override;
  static void describe(ClassOf<Spread>& c);

 private:
  Ref<Material> _material;
};

}  // namespace client
