/*
 * Feeds a dissolve value to the shader through the custom stream of each particle. The start step
 * turns the stream on and sets PS only if both the system and its material are there; until then
 * the late update does nothing.
 */
#include "components/ParticleDissolutionBehaviour.h"

#include "core/LDebug.h"
#include "platform/gfx/particles/particle_renderer.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

void ParticleDissolutionBehaviour::onStarted() {
  auto* particles = object().get<ParticleSystem>();
  if (!particles) return LDebug::Error("ParticleDissolution Behaviour 找不到 ParticleSystem！");
  particles->renderer().customStream = true;
  if (!particles->renderer().sharedMaterial())
    return LDebug::Error("ParticleDissolution Behaviour ParticleSystem 还没有设置材质！");
  PS = particles;
}

void ParticleDissolutionBehaviour::onLate() {
  if (!PS || uint32_t(mConrtolMode) > ControlMode::eLifeTimeMultiAlpha) return;
  for (Particle& particle : PS->particles()) {
    float left = 1;
    if (mConrtolMode != ControlMode::eAlpha)
      left *= particle.lifetime > 0 ? particle.remaining() / particle.lifetime : 0;
    if (mConrtolMode != ControlMode::eLifeTime) left *= float(particle.color.a) / 255;
    // What is written is the share already gone: in eLifeTimeMultiAlpha, half the life left and an
    // alpha of 51 give 0.5 * 0.2 = 0.1, so the shader gets 0.9.
    particle.custom = {1 - left, 0, 0, 0};
  }
}

void ParticleDissolutionBehaviour::describe(ClassOf<ParticleDissolutionBehaviour>& c) {
  c.name("ParticleDissolutionBehaviour").base<KerrowBehaviour>();
  c.open("mConrtolMode", &ParticleDissolutionBehaviour::mConrtolMode);
}

}  // namespace client
