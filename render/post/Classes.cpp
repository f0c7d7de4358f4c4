/*
 * Tells the registry of the post effects in this directory, one group of classes a line.
 */
#include "render/post/Classes.h"

#include "platform/registry/registry.h"
#include "render/post/Blooms.h"
#include "render/post/Blurs.h"
#include "render/post/ColorEffects.h"
#include "render/post/CustomDepthTexture.h"
#include "render/post/Distortions.h"
#include "render/post/MapMask.h"

namespace client {

// The fold over the comma registers the classes from left to right. A new effect has to be added
// to one of the lists below, or this function leaves it out.
template <class... T>
static void registerAll() {
  (registerClass<T>(), ...);
}

void registerPostEffectClasses() {
  registerAll<Bloom, BloomPlus, Glow, SpreadCamera>();
  registerAll<GaussianBlur, DepthOfField, MotionBlur, MotionBlurPlus>();
  registerAll<Gray, SpriteEffect, BrightnessContrastGamma>();
  registerAll<Distortion, CameraPerRender, SceneDistortion, DepthDistortionEffect, DepthDistortEffectCamera>();
  registerAll<MapMask, CustomDepthTexture>();
}

}  // namespace client
