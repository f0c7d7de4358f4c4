// WarpFeature: a ball that rushes is drawn out behind. This eases how far and which way, and tells its main object.
#pragma once

#include "objects/features/Feature.h"
#include "platform/base/math.h"

namespace client {

class WarpFeature final : public Feature {
 public:
  static constexpr eFeatureType kSlot = eFeatureType::eFT_Warp;
  using Feature::Feature;

  // Where it goes and how fast, and the seconds that a change takes. Doesn't switch it on.
  void SetWarpParams(Vec2 dir, float speed, float accTime);
  void ChangeWarpState(bool enable);
  // The direction, the speed and 1, as they were handed out last.
  Vec4 params() const { return m_state.m_vParams; }

  void Update(float fTime, float fDTime) override;
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;

 private:
  struct State {
    bool m_bEnable = false;
    float m_fSrcSpeed = 0, m_fCurrentSpeed = 0, m_fDstSpeed = 0, m_fCustomSpeed = 0;
    Vec2 m_vSrcDir, m_vCurrentDir, m_vDstDir;
    float m_fAccTime = 0.5f, m_fCurrentTime = 0;
    Vec4 m_vParams;
  } m_state;
};

}  // namespace client
