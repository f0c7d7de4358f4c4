/*
 * Image filters that make bright parts of a picture spread, and a component that passes its
 * settings on to a LensBloom. The filters work alike: a prefilter writes the first level, blits
 * carry it down through ever smaller targets, and others carry it up again, joining each level
 * with its neighbour, until the last pass joins the result with the picture. Bloom and Glow share
 * Spread for this, and Glow first renders its own light with a second camera; BloomPlus has
 * separate materials.
 */
#include "render/post/Blooms.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

#include "platform/app/system_info.h"
#include "platform/gfx/render/lens_bloom.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

namespace {

// Borrowed targets, each half as large as the one before it; taken when they are first asked for.
class Levels {
 public:
  Levels(int width, int height, TargetFormat format) : m_width(width), m_height(height), m_format(format) {}
  RenderTexture* operator[](int level) {
    std::optional<TemporaryTarget>& target = m_targets.at(size_t(level));
    // From a base of 1024 by 512, level 3 is 128 by 64. A side that the shift brings to 0 becomes
    // 1, and a level beyond 11 throws in at().
    if (!target) target.emplace(std::max(m_width >> level, 1), std::max(m_height >> level, 1), 0, m_format);
    return target->get();
  }

 private:
  const int m_width, m_height;
  const TargetFormat m_format;
  std::array<std::optional<TemporaryTarget>, 12> m_targets;
};

}  // namespace

// --- Bloom and glow

void BloomPyramid::describe(ClassOf<BloomPyramid>& c) {
  using B = BloomPyramid;
  c.name("BloomPyramid").base<PostEffectsBase>();
  c.open("threshold", &B::threshold).open("exposure", &B::exposure).open("intensity", &B::intensity);
}
void Bloom::describe(ClassOf<Bloom>& c) { c.name("Bloom").base<BloomPyramid>(); }
void Glow::describe(ClassOf<Glow>& c) { c.name("Glow").base<BloomPyramid>(); }

void BloomPyramid::Spread(RenderTexture& light, RenderTexture& image, RenderTexture* destination, int radius) {
  // The order counts: these are the pass numbers handed to blit.
  enum Pass { Prefilter, First, Down, Up, Final };
  const int height = std::max(image.height() / 2, 1);
  // An image 1080 high gives 540, whose logarithm is about 9.08; radius 2 takes off 4, so logh is
  // 5.08, with 5 steps and a sample scale of about 0.58. The fraction lets the scale grow between
  // two step counts.
  const float logh = std::log2(float(height)) + float(radius - 6);
  const int steps = std::max(2, int(logh));

  Material* bloom = &material();
  bloom->setFloat("_Threshold", threshold);
  // Exposure 1 leaves the cutoff practically at the threshold, exposure 0 raises it by 20. The
  // lower end of 0.01 keeps the logarithm from 0.
  bloom->setFloat("_Cutoff", threshold - 10 * std::log10(std::lerp(0.01f, 0.99999f, std::clamp(exposure, 0.f, 1.f))));
  bloom->setFloat("_PrefilterOffs", 0);
  bloom->setFloat("_SampleScale", logh + 0.5f - std::trunc(logh));
  bloom->setFloat("_Intensity", intensity);
  bloom->enableKeyword("GAMMA_COLOR");

  const TargetFormat format = isMobile() ? TargetFormat::Default : TargetFormat::DefaultHDR;
  Levels down(image.width() / 2, height, format), up(image.width() / 2, height, format);
  blit(&light, down[0], bloom, Prefilter);
  for (int i = 0; i < steps; ++i) blit(down[i], down[i + 1], bloom, i == 0 ? First : Down);
  RenderTexture* sum = down[steps];
  // With 5 steps this starts from down[5] and fills up[4] to up[1], each with the down level of
  // its own size as _BaseTex. At least two steps are taken, so the final pass gets up[1].
  for (int i = steps - 1; i >= 1; sum = up[i--]) {
    bloom->setTexture("_BaseTex", down[i]);
    blit(sum, up[i], bloom, Up);
  }
  bloom->setTexture("_BaseTex", &image);
  blit(sum, destination, bloom, Final);
}

void Glow::onEnabled() {
  m_GlowShader = Shader::find("Hidden/varnel/3d/normal/glow_sample");
  m_effectObject = SceneObject::make("GlowEffectCamera");
  m_effectObject->keepAcrossScenes();
  m_effectCamera = &m_effectObject->add<Camera>();
  // Disabled, so that it draws only when Filter calls render().
  m_effectCamera->setEnabled(false);
  BloomPyramid::onEnabled();
}

void Glow::onDisabled() {
  BloomPyramid::onDisabled();
  // The object outlives scene changes, so it has to be removed here.
  destroyNow(m_effectObject);
}

void Glow::Filter(RenderTexture& source, RenderTexture* destination) {
  // The camera's copy of the depth: an image that another filter has made has none.
  Ref<Texture> copy;
  globalProperties().get(propertyId("_CamDepth"), copy);
  auto* depth = as<RenderTexture>(copy.get());
  if (!depth || !m_GlowShader) return blit(&source, destination);

  const TemporaryTarget glowing(source.width(), source.height());
  // Cleared by hand, because the camera is set to clear nothing below: its depth buffer is the
  // shared copy, which must keep what the scene wrote.
  clearColor(glowing.get(), {0, 0, 0, 0});
  Camera& camera = *m_effectCamera;
  // Before the settings that follow, since it would overwrite them.
  camera.copyFrom(*object().get<Camera>());
  camera.transform().setPosition(transform().position());
  camera.transform().setRotation(transform().rotation());
  camera.clearMode = ClearMode::Nothing;
  camera.depthTextureMode = 0;
  camera.setBackdrop(nullptr, false);
  camera.setReplacement(m_GlowShader.get(), "RenderType");
  camera.setTargetBuffers(glowing.get(), depth);
  camera.render();
  // Only the glowing objects are spread; the source comes in at the final pass.
  Spread(*glowing.get(), source, destination, 2);
}

// --- Bloom plus

BloomPlus::BloomPlus()
    : PostEffectsBase({"varnel/imageeffect/bloom_plus__prefilter", "varnel/imageeffect/bloom_plus_downsample",
                       "varnel/imageeffect/bloom_plus_upsample", "varnel/imageeffect/bloom_plus_upsample_final"}) {}

void BloomPlus::describe(ClassOf<BloomPlus>& c) {
  c.name("BloomPlus").base<PostEffectsBase>();
  c.open("exposure", &BloomPlus::exposure).open("threshold", &BloomPlus::threshold);
  c.open("radius", &BloomPlus::radius).open("intensity", &BloomPlus::intensity);
}

void BloomPlus::Filter(RenderTexture& source, RenderTexture* destination) {
  constexpr int iteration = 4;
  // By the order of the shader names in the constructor.
  Material &prefilter = material(0), &downsample = material(1), &upsample = material(2), &last = material(3);
  prefilter.setFloat("_Threshold", threshold);
  prefilter.setFloat("_Exposure", exposure);
  prefilter.setFloat("_Hide_MaxValue", 0.98f);
  for (Material* one : {&downsample, &upsample, &last}) one->setFloat("_Radius", radius);
  last.setFloat("_Intensity", intensity);

  // Level 0 has the full size here, so a source of 1920 by 1080 ends at 120 by 67 in down[4].
  Levels down(source.width(), source.height(), source.format()), up(source.width(), source.height(), source.format());
  blit(&source, down[0], &prefilter, 0);
  for (int i = 0; i < iteration; ++i) blit(down[i], down[i + 1], &downsample, 0);
  RenderTexture* sum = down[iteration];
  for (int i = iteration - 1; i >= 1; sum = up[i--]) {
    upsample.setTexture("_Texture2", down[i]);
    blit(sum, up[i], &upsample, 0);
  }
  last.setTexture("_Texture2", &source);
  blit(sum, destination, &last, 0);
}

// --- Spread

void SpreadCamera::describe(ClassOf<SpreadCamera>& c) {
  c.name("SpreadCamera").base<Component>();
  c.open("V_R", &SpreadCamera::V_R).open("V_Delta", &SpreadCamera::V_Delta);
}

void SpreadCamera::onUpdate() {
  // Searched again at each update until the main camera has a LensBloom; after that the one found
  // is kept.
  if (const Camera* camera = m_spread ? nullptr : Camera::main()) m_spread = camera->object().get<LensBloom>();
  if (!m_spread) return;
  m_spread->blurRadius = V_R;
  m_spread->delta = V_Delta;
}

}  // namespace client
