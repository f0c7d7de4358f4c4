/*
 * Carries out what an EffectControl orders. DelayEffect compares the time it is given with its
 * window and switches its object, while AniEffect and ParticleEffect pass play and speed on to the
 * platform's components, which then run by themselves. Their F_Init finds the component on the
 * same object; a ParticleEffect ignores play until that has happened, whereas an AniEffect without
 * an Animation searches again at each play.
 */
#include "components/fx/ControlledEffects.h"

#include "core/Classes.h"
#include "core/math/MathSafe.h"
#include "platform/base/log.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/anim/animator.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

void DelayEffect::F_Update(float fTime) {
  // Dividing by the speed shortens the window: 0.5 s with a length of 0.2 s at speed 2 is shown
  // from 0.25 to 0.35 s, both ends included. F_SetSpeedZoom keeps the divisor above 0.
  const bool shown = fTime >= v_ShowTime / m_fSpeedZoom && fTime <= (v_ShowTime + v_ShowTimeLen) / m_fSpeedZoom;
  if (object().active() != shown) object().setActive(shown);
}

void DelayEffect::describe(ClassOf<DelayEffect>& c) {
  c.name("FX.EffectMake.DelayEffect").base<BaseEffect>();
  c.open("v_ShowTime", &DelayEffect::v_ShowTime).open("v_ShowTimeLen", &DelayEffect::v_ShowTimeLen);
}

// --- AniEffect

Animator* AniEffect::V_Ani() const { return m_Ani.get(); }
Animation* AniEffect::V_Anim() const { return m_Anim.get(); }

void AniEffect::F_Init() {
  m_Anim = object().get<Animation>();
  m_Ani = m_Anim ? nullptr : object().get<Animator>();
  // A speed that was set before the component was found is applied now.
  F_SetSpeedZoom(m_fSpeedZoom);
}

void AniEffect::F_SetAnimation(Animation* Ani) {
  m_Ani = nullptr;
  m_Anim = Ani;
  F_SetSpeedZoom(m_fSpeedZoom);
}

AnimationState* AniEffect::chosenClip() const {
  const AnimationClip* usual = m_Anim ? m_Anim->defaultClip() : nullptr;
  // An Animation without a default clip yields nothing here, even when m_AniName is set.
  return usual ? m_Anim->state(m_AniName.empty() ? usual->name() : m_AniName).get() : nullptr;
}

void AniEffect::F_SetSpeedZoom(float fZoom) {
  if (MathSafe::IsNaN(fZoom)) {
    logError("fZoom is NaN");
    fZoom = 1;
  }
  if (MathSafe::IsNaN(m_fSpeedZoom)) logError("m_fAnimationRate is NaN");
  // The base class is not called, so 0 stays 0 and holds the clip where it is, instead of becoming
  // 0.0001.
  m_fSpeedZoom = fZoom;
  if (AnimationState* clip = chosenClip())
    clip->speed = fZoom;
  else if (m_Ani)
    m_Ani->speed = fZoom;
}

void AniEffect::F_Play() {
  if (!m_Anim) F_Init();
  if (const AnimationState* clip = chosenClip()) {
    m_Anim->play(clip->name);
  } else if (m_Ani) {
    if (!m_AniName.empty()) m_Ani->play(m_AniName);
    // A step of no length: the Animator is brought up to date without its time moving on.
    m_Ani->advance(0);
  }
}

void AniEffect::describe(ClassOf<AniEffect>& c) {
  c.name("FX.EffectMake.AniEffect").base<BaseEffect>();
  c.save("m_Ani", &AniEffect::m_Ani).save("m_Anim", &AniEffect::m_Anim).save("m_AniName", &AniEffect::m_AniName);
  c.msg("F_Init", &AniEffect::F_Init).msg("F_SetAniName", &AniEffect::F_SetAniName);
  FOR_SCRIPTS(F_SetAnimation, V_Ani, V_Anim);
}

// --- ParticleEffect

void ParticleEffect::F_Init() {
  m_Particle = object().get<ParticleSystem>();
  if (!m_Particle) return;
  const MainModule& main = m_Particle->main;
  m_StartDelay = main.startDelay.scale();
  m_StartLifeTime = main.startLifetime.scale();
  m_StartSpeed = main.startSpeed.scale();
}

void ParticleEffect::F_SetSpeedZoom(float fZoom) {
  BaseEffect::F_SetSpeedZoom(fZoom);
  if (!m_Particle) return;
  MainModule& main = m_Particle->main;
  // Worked out from the stored values, so repeated calls do not add up. At speed 2 a lifetime of 4
  // becomes 2 and a particle speed of 3 becomes 6, so a particle still flies 12 units.
  main.startDelay.setScale(m_StartDelay / m_fSpeedZoom);
  main.startLifetime.setScale(m_StartLifeTime / m_fSpeedZoom);
  main.startSpeed.setScale(m_StartSpeed * m_fSpeedZoom);
}

void ParticleEffect::F_Play() {
  if (m_Particle) m_Particle->play();
}

void ParticleEffect::describe(ClassOf<ParticleEffect>& c) {
  using C = ParticleEffect;
  c.name("FX.EffectMake.ParticleEffect").base<BaseEffect>().msg("F_Init", &C::F_Init);
  c.save("m_Particle", &C::m_Particle).save("m_StartDelay", &C::m_StartDelay);
  c.save("m_StartLifeTime", &C::m_StartLifeTime).save("m_StartSpeed", &C::m_StartSpeed);
}

}  // namespace client
