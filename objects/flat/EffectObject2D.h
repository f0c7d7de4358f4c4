// EffectObject2D: the effect of 2D games. It moves and follows like their figures, but takes no animations from
// anybody: its particles and clips run by themselves, at the speed that setUpdateScale gives them.
#pragma once

#include "objects/flat/AnimationObject2D.h"

namespace client {

class EffectObject2D final : public AnimationObject2D {
 public:
  using AnimationObject2D::AnimationObject2D;

  void setUpdateScale(float scale) override;

  void PlayAnimationFade(int32_t, float, bool, float) override {}
  bool PassFullEvent(int32_t, UseEventData*) override { return false; }
  int32_t HasAnimationByID(int32_t) override { return 0; }
  float GetAnimationLifeByAnimID(int32_t) override { return 0; }
  float GetAnimationClipLifeByAnimID(int32_t) override { return 0; }

 private:
  void __PlayAnim(int32_t, float, float) override {}
  void OnInited() override;
  void RealRevive() override;
  void applySpeed();
};

}  // namespace client
