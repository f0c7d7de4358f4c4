// What an EffectControl makes of windows of time, animations and particle systems.
#pragma once

#include <string>

#include "components/fx/EffectControl.h"

namespace platform {
class Animation;
class AnimationState;
class Animator;
class ParticleSystem;
}  // namespace platform

namespace client {

// Its object is active only for a while after the controller played.
class DelayEffect final : public BaseEffect {
 public:
  float v_ShowTime = 0, v_ShowTimeLen = 5;  // seconds at speed 1

  void F_Update(float fTime) override;
  static void describe(ClassOf<DelayEffect>& c);
};

// Plays the Animation of its object, else the Animator, at the controller's speed. That may be 0 or less.
class AniEffect final : public BaseEffect {
 public:
  void F_Init();
  void F_SetAnimation(Animation* Ani);
  // The clip or state; "" is the default one.
  void F_SetAniName(const std::string& strName) { m_AniName = strName; }
  Animator* V_Ani() const;
  Animation* V_Anim() const;

  void F_SetSpeedZoom(float fZoom) override;
  void F_Play() override;
  void onStarted() override { F_Init(); }
  static void describe(ClassOf<AniEffect>& c);

 private:
  AnimationState* chosenClip() const;

  Ref<Animator> m_Ani;
  Ref<Animation> m_Anim;
  std::string m_AniName;
};

// Plays the particle system of its object; the speed changes its delay and its particles' lifetime and speed.
class ParticleEffect final : public BaseEffect {
 public:
  // Finds the system, and takes its values for those at speed 1. Until then it does nothing.
  void F_Init();

  void F_SetSpeedZoom(float fZoom) override;
  void F_Play() override;
  static void describe(ClassOf<ParticleEffect>& c);

 private:
  Ref<ParticleSystem> m_Particle;
  float m_StartDelay = 0, m_StartLifeTime = 0, m_StartSpeed = 0;
};

}  // namespace client
