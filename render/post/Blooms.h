// The post effects that let light spill over its edges.
#pragma once

#include "render/post/PostEffectsBase.h"

namespace platform {
class LensBloom;
}

namespace client {

// Base of those that make light smaller step by step and add the steps up again.
class BloomPyramid : public PostEffectsBase {
 public:
  float threshold = 0.5f;  // from this brightness on
  float exposure = 0.3f;   // 0 to 1: how soon above it all of the light counts
  float intensity = 1;

  static void describe(ClassOf<BloomPyramid>& c);

 protected:
  BloomPyramid() : PostEffectsBase({"Hidden/Image Effects/Cinematic/Bloom"}) {}
  // Draws the image with what is bright in `light` spread over it; each step of the radius doubles how far.
  void Spread(RenderTexture& light, RenderTexture& image, RenderTexture* destination, int radius);
};

// All that is bright.
class Bloom final : public BloomPyramid {
 public:
  static void describe(ClassOf<Bloom>& c);

 private:
  void Filter(RenderTexture& source, RenderTexture* destination) override { Spread(source, source, destination, 1); }
};

// Only the objects whose shader's RenderType is Glow, as far as they are seen. It runs also when it is forbidden.
class Glow final : public BloomPyramid {
 public:
  bool filtersImage() const override { return isSupported; }
  void onEnabled() override;
  void onDisabled() override;
  static void describe(ClassOf<Glow>& c);

 private:
  bool NeedsDepth() const override { return true; }
  void Filter(RenderTexture& source, RenderTexture* destination) override;

  Ref<SceneObject> m_effectObject;
  Ref<Camera> m_effectCamera;  // draws them when it is told to
  Ref<Shader> m_GlowShader;
};

// A softer bloom, which begins at the full size.
class BloomPlus final : public PostEffectsBase {
 public:
  float exposure = 0.74f, threshold = 0.33f, radius = 0.1f, intensity = 0.8f;

  BloomPlus();
  static void describe(ClassOf<BloomPlus>& c);

 private:
  void Filter(RenderTexture& source, RenderTexture* destination) override;
};

// Lets an effect's animation drive the LensBloom of the main camera.
class SpreadCamera final : public Component {
 public:
  float V_R = 1, V_Delta = 1;

  void onUpdate() override;
  static void describe(ClassOf<SpreadCamera>& c);

 private:
  Ref<LensBloom> m_spread;
};

}  // namespace client
