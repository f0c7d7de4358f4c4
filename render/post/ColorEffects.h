// The post effects that change each pixel's colour by itself.
#pragma once

#include "render/post/PostEffectsBase.h"

namespace client {

class Gray final : public PostEffectsBase {
 public:
  Vec4 ColorToIlluminance{0.299f, 0.587f, 0.114f, 0};

  Gray() : PostEffectsBase({"varnel/imageeffect/screen_gray"}) {}
  static void describe(ClassOf<Gray>& c);

 private:
  void Filter(RenderTexture& source, RenderTexture* destination) override;
};

// Plays a sheet of pictures over the image.
class SpriteEffect final : public PostEffectsBase {
 public:
  Vec4 SpriteParameter{4, 4, 0, 5};  // columns, rows, the first picture, pictures a second
  Ref<Texture> SpriteTex;

  SpriteEffect() : PostEffectsBase({"varnel/imageeffect/screen_sprite"}) {}
  static void describe(ClassOf<SpriteEffect>& c);

 private:
  void Filter(RenderTexture& source, RenderTexture* destination) override;
};

// Grades the colours of a camera that brings it along; the manager has no type for it. As it begins it changes nothing.
class BrightnessContrastGamma final : public PostEffectsBase {
 public:
  float redCoeff = 0.5f, greenCoeff = 0.5f, blueCoeff = 0.5f;
  float brightness = 0, contrast = 0;  // per cent more
  float gamma = 1;
  Ref<Shader> shader;  // none: the usual one

  BrightnessContrastGamma() : PostEffectsBase({"Custom/Other/BrightnessContrastGamma"}) {}
  static void describe(ClassOf<BrightnessContrastGamma>& c);

 private:
  Shader* FindShader(std::string_view name) override { return shader ? shader.get() : Shader::find(name); }
  void Filter(RenderTexture& source, RenderTexture* destination) override;
};

}  // namespace client
