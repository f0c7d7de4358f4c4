/*
 * Registers the animation classes one after another and then adds the material tracks, so that
 * clips can drive materials too.
 */
#include "platform/gfx/anim/classes.h"

#include "platform/gfx/anim/animation.h"
#include "platform/gfx/anim/animator.h"
#include "platform/gfx/anim/material_track.h"
#include "platform/registry/registry.h"

namespace platform {

void registerAnimClasses() {
  registerClass<AnimationClip>();
  registerClass<Animation>();
  registerClass<AnimatorController>();
  registerClass<AnimatorOverride>();
  registerClass<Animator>();
  addMaterialTracks();
}

}  // namespace platform
