/*
 * Changes colours in a single pass: each Filter copies the fields of its effect into the material
 * and draws the source through it. The fields are sent again with every picture, so a script or an
 * animation only has to set them.
 */
#include "render/post/ColorEffects.h"

#include "platform/registry/registry.h"

namespace client {

void Gray::describe(ClassOf<Gray>& c) {
  c.name("Gray").base<PostEffectsBase>().open("ColorToIlluminance", &Gray::ColorToIlluminance);
}

void Gray::Filter(RenderTexture& source, RenderTexture* destination) {
  material().setVector("_hide_ColorToIlluminance", ColorToIlluminance);
  blit(&source, destination, &material());
}

void SpriteEffect::describe(ClassOf<SpriteEffect>& c) {
  c.name("SpriteEffect").base<PostEffectsBase>();
  c.open("SpriteParameter", &SpriteEffect::SpriteParameter).open("SpriteTex", &SpriteEffect::SpriteTex);
}

void SpriteEffect::Filter(RenderTexture& source, RenderTexture* destination) {
  material().setVector("_SpriteParameter", SpriteParameter);
  // The camera's image is bound as _Texture2 besides being the source of the blit, and the sheet
  // of pictures is _Texture1; swapping the two names would swap their parts in the shader.
  material().setTexture("_Texture2", &source);
  material().setTexture("_Texture1", SpriteTex.get());
  blit(&source, destination, &material());
}

void BrightnessContrastGamma::describe(ClassOf<BrightnessContrastGamma>& c) {
  using B = BrightnessContrastGamma;
  c.name("BrightnessContrastGamma").base<PostEffectsBase>();
  c.open("redCoeff", &B::redCoeff).open("greenCoeff", &B::greenCoeff).open("blueCoeff", &B::blueCoeff);
  c.open("brightness", &B::brightness).open("contrast", &B::contrast).open("gamma", &B::gamma);
  c.open("shader", &B::shader);
  // Not a field but a getter: it has the resources checked before it hands out the material, and
  // gives null when that fails.
  c.open("Mat", +[](B& self) { return self.CheckResources() ? &self.material() : nullptr; });
}

void BrightnessContrastGamma::Filter(RenderTexture& source, RenderTexture* destination) {
  Material& grade = material();
  grade.setFloat("_rCoeff", redCoeff);
  grade.setFloat("_gCoeff", greenCoeff);
  grade.setFloat("_bCoeff", blueCoeff);
  grade.setFloat("_brightness", brightness);
  grade.setFloat("_contrast", contrast);
  grade.setFloat("_gamma", gamma);
  blit(&source, destination, &grade);
}

}  // namespace client
