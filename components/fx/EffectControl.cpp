/*
 * Gathers the effects of an object tree and plays them by one clock. F_Init walks down from the
 * controller's object and fills v_EffectList; F_Play starts what is listed and notes the game
 * time, from which onUpdate tells each effect the seconds passed. Speed goes out separately:
 * creation ends with speed 0, and switching on plays again and restores m_fSpeed.
 */
#include "components/fx/EffectControl.h"

#include <algorithm>

#include "components/fx/ControlledEffects.h"
#include "components/fx/Spawners.h"
#include "core/Classes.h"
#include "platform/app/time.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/anim/animator.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

// NaN fails the comparison as well and becomes 0.0001.
void BaseEffect::F_SetSpeedZoom(float fZoom) { m_fSpeedZoom = fZoom > 0 ? fZoom : 0.0001f; }

void BaseEffect::describe(ClassOf<BaseEffect>& c) {
  c.name("FX.EffectMake.BaseEffect").base<Component>().open("m_fSpeedZoom", &BaseEffect::m_fSpeedZoom);
  c.msg("F_SetSpeedZoom", &BaseEffect::F_SetSpeedZoom).msg("F_Play", &BaseEffect::F_Play);
  FOR_SCRIPTS(F_Update);
}

// By index: an effect that wakes its object may add others.
template <class Call>
void EffectControl::each(const Call& call) {
  // The size is read anew in each round, so an effect that is added meanwhile gets the call too.
  for (size_t i = 0; i < v_EffectList.size(); ++i)
    if (BaseEffect* effect = v_EffectList[i].get()) call(*effect);
}

void EffectControl::F_Init() {
  // RandTransforms and DelayEffects are added without a check for duplicates, so a new search has
  // to begin with an empty list.
  v_EffectList.clear();
  FindEffect(object());
}

void EffectControl::FindEffect(SceneObject& Obj) {
  const auto attach = [&](auto& effect) {
    // Runs also for an effect that is already listed, so that it finds its component again.
    effect.F_Init();
    if (std::ranges::none_of(v_EffectList, [&](const Ref<BaseEffect>& one) { return one.get() == &effect; }))
      AddBaseEffect(&effect);
  };
  if (auto* spawner = Obj.get<RandTransform>()) AddBaseEffect(spawner);
  if (auto* delay = Obj.get<DelayEffect>()) AddBaseEffect(delay);
  if (Obj.get<Animation>() || Obj.get<Animator>()) attach(Obj.findOrAdd<AniEffect>());
  if (Obj.get<ParticleSystem>()) attach(Obj.findOrAdd<ParticleEffect>());
  for (const Transform* child : Obj.transform().children()) FindEffect(child->object());
}

void EffectControl::F_ClearNull() {
  std::erase_if(v_EffectList, [](const Ref<BaseEffect>& one) { return !one; });
}

void EffectControl::F_Play() {
  // What begins later is hidden at once, and then keeps the clip that it is told to play.
  if (m_bStarted)
    each([](BaseEffect& effect) {
      // At time 0, one with a v_ShowTime of 0.5 goes inactive and one with 0 is shown.
      if (effect.is<DelayEffect>()) effect.F_Update(0);
    });
  each([](BaseEffect& effect) { effect.F_Play(); });
  m_fTime = gameTime();
}

void EffectControl::F_SetSpeed(float fSpeed) {
  m_fSpeed = fSpeed;
  each([&](BaseEffect& effect) { effect.F_SetSpeedZoom(m_fSpeed); });
}

// One that is made switched off stands still at its beginning.
void EffectControl::onCreated() {
  F_Play();
  // Sent straight to the effects and not through F_SetSpeed, which would overwrite the m_fSpeed
  // that onEnabled needs.
  each([](BaseEffect& effect) { effect.F_SetSpeedZoom(0); });
}

void EffectControl::onEnabled() {
  F_Play();
  F_SetSpeed(m_fSpeed);
}

void EffectControl::onStarted() {
  // Must be set before onEnabled, whose F_Play hides the delayed parts only when it is true.
  m_bStarted = true;
  onEnabled();
}

void EffectControl::onUpdate() {
  // Subtracted as double and only then narrowed, so a long game time costs the small difference no
  // precision.
  each([time = float(gameTime() - m_fTime)](BaseEffect& effect) { effect.F_Update(time); });
}

void EffectControl::describe(ClassOf<EffectControl>& c) {
  using C = EffectControl;
  c.name("FX.EffectMake.EffectControl").base<Component>();
  c.open("V_BeLongId", &C::V_BeLongId).open("V_EffRoot", &C::V_EffRoot);
  c.save("m_fSpeed", &C::m_fSpeed).open("v_EffectList", &C::v_EffectList);
  c.msg("F_Init", &C::F_Init).msg("F_ClearNull", &C::F_ClearNull);
  c.msg("F_Play", &C::F_Play).msg("F_SetSpeed", &C::F_SetSpeed);
  FOR_SCRIPTS(FindEffect, AddBaseEffect);
}

}  // namespace client
