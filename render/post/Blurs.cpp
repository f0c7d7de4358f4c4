/*
 * Blurs the camera's image in four ways, each a Filter that loads materials with the fields of its
 * effect and blits through them. Where an effect takes more than one pass, the steps between lie
 * in temporary targets, and the last blit goes to `destination`. material(0) and material(1)
 * follow the order in which the constructor names the shaders.
 */
#include "render/post/Blurs.h"

#include <algorithm>

#include "core/Classes.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

void GaussianBlur::describe(ClassOf<GaussianBlur>& c) {
  c.name("GaussianBlur").base<PostEffectsBase>().open("Times", &GaussianBlur::Times);
}

// Each round blurs along x into the half-sized target, then along y out of it. With Times 3 the
// image goes source, half, full, half, full, half, destination, so no pass reads the target that
// it writes.
void GaussianBlur::Filter(RenderTexture& source, RenderTexture* destination) {
  const TemporaryTarget half = temporaryLike(source, 2), full = temporaryLike(source);
  RenderTexture* image = &source;
  // Times of 0 or less still makes one round, because without one nothing would be drawn into
  // `destination`.
  for (int32_t left = std::max(Times, 1); left > 0; --left) {
    material().setVector("_Offsets", {1, 0, 0, 0});
    blit(image, half.get(), &material());
    material().setVector("_Offsets", {0, 1, 0, 0});
    image = left > 1 ? full.get() : destination;
    blit(half.get(), image, &material());
  }
}

void DepthOfField::describe(ClassOf<DepthOfField>& c) {
  c.name("DepthOfField").base<PostEffectsBase>();
  c.open("offset", &DepthOfField::offset).open("depth", &DepthOfField::depth);
  FOR_SCRIPTS(Linear01FromFocalDepth);
}

float DepthOfField::Linear01FromFocalDepth(float distance) const {
  const Camera* camera = object().get<Camera>();
  // Planes that are equal or swapped end here too, which keeps the division below from a zero.
  // With planes at 1 and 101, a distance of 51 gives 0.5, and one of 200 is held at 1.
  if (!camera || camera->farPlane <= camera->nearPlane) return 0;
  return std::clamp((distance - camera->nearPlane) / (camera->farPlane - camera->nearPlane), 0.f, 1.f);
}

void DepthOfField::Filter(RenderTexture& source, RenderTexture* destination) {
  Material &downsample = material(0), &lerp = material(1);
  const TemporaryTarget half = temporaryLike(source, 2);
  downsample.setVector("_Offsets", {offset, offset, 0, 0});
  blit(&source, half.get(), &downsample);
  // Worked out with each picture, so a change of the camera's planes counts at once.
  lerp.setFloat("_FocalDistance", Linear01FromFocalDepth(depth));
  lerp.setTexture("_BlurTex", half.get());
  blit(&source, destination, &lerp);
}

void MotionBlur::describe(ClassOf<MotionBlur>& c) {
  using M = MotionBlur;
  c.name("MotionBlur").base<PostEffectsBase>();
  c.open("UvCenter", &M::UvCenter).open("UvDir", &M::UvDir).open("SampleNum", &M::SampleNum);
  c.open("VelocityScale", &M::VelocityScale).open("BaseTexture", &M::BaseTexture);
}

void MotionBlur::Filter(RenderTexture& source, RenderTexture* destination) {
  Material &camera = material(0), &blur = material(1);
  const TemporaryTarget velocity = temporaryLike(source);
  camera.setVector("_UvCenter", UvCenter);
  camera.setVector("_UvDir", UvDir);
  blit(&source, velocity.get(), &camera);
  blur.setVector("_SampleNum", SampleNum);
  blur.setVector("_VelocityScale", VelocityScale);
  blur.setTexture("_Texture1", &source);
  blur.setTexture("_Texture2", BaseTexture.get());
  // The velocities are the source of this pass, and the picture itself comes in as _Texture1.
  blit(velocity.get(), destination, &blur);
}

void MotionBlurPlus::describe(ClassOf<MotionBlurPlus>& c) {
  c.name("MotionBlurPlus").base<PostEffectsBase>();
  c.open("density", &MotionBlurPlus::density).open("range", &MotionBlurPlus::range);
}

void MotionBlurPlus::Filter(RenderTexture& source, RenderTexture* destination) {
  material().setFloat("_fSampleDist", density);
  material().setFloat("_fSampleStrength", range);
  blit(&source, destination, &material());
}

}  // namespace client
