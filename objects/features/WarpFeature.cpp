/*
 * Eases a speed and a direction from where they stand towards a goal, and hands the result to the
 * main object. SetWarpParams and ChangeWarpState only set the goal and restart the clock; Update
 * does the easing, and returns at once while the state is disabled.
 */
#include "objects/features/WarpFeature.h"

#include "core/math/MathEx.h"
#include "objects/engine/DynamicObject.h"

namespace client {

void WarpFeature::SetWarpParams(Vec2 dir, float speed, float accTime) {
  State& s = m_state;
  s.m_fCustomSpeed = s.m_fDstSpeed = speed;
  s.m_fSrcSpeed = s.m_fCurrentSpeed;
  s.m_vDstDir = -dir;
  // Below 0.01 there is no rush to bend round, so it starts in the new direction instead of
  // swinging over from an old one.
  s.m_vSrcDir = s.m_fCurrentSpeed < 0.01f ? s.m_vDstDir : s.m_vCurrentDir;
  s.m_fCurrentTime = 0;
  s.m_fAccTime = accTime;
}

void WarpFeature::ChangeWarpState(bool enable) {
  State& s = m_state;
  s.m_bEnable |= enable;  // it switches itself off once it has slowed down
  // Switching off only aims at 0: from 0.4 with a time of 0.2, the speed is 0.3 after 0.05
  // seconds.
  s.m_fDstSpeed = enable ? s.m_fCustomSpeed : 0;
  s.m_fSrcSpeed = s.m_fCurrentSpeed;
  s.m_fCurrentTime = 0;
}

void WarpFeature::Update(float fTime, float fDTime) {
  State& s = m_state;
  if (!s.m_bEnable) return;
  s.m_fCurrentTime += fDTime;
  // A time of 0 goes straight to the goal, so the division below never meets a zero.
  if (s.m_fCurrentTime < s.m_fAccTime) {
    const float share = s.m_fCurrentTime / s.m_fAccTime;
    s.m_fCurrentSpeed = MathEx::LerpNumber(s.m_fSrcSpeed, s.m_fDstSpeed, share);
    s.m_vCurrentDir = Vec2(MathEx::SlerpVector3D(Vec3(s.m_vSrcDir, 0), Vec3(s.m_vDstDir, 0), share));
  } else {
    s.m_fCurrentSpeed = s.m_fDstSpeed;
    s.m_vCurrentDir = s.m_vDstDir;
  }
  // The goal is tested too, because a rush that has just begun is also still near 0.
  if (s.m_fCurrentSpeed < 0.001f && s.m_fDstSpeed < 0.001f) s.m_bEnable = false;
  s.m_vParams = {s.m_vCurrentDir, s.m_fCurrentSpeed, 1};
  if (m_object) m_object->UpdateWarpData(s.m_vParams);
}

void WarpFeature::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  Feature::CloneTo(other, bShallowCopy);
  if (auto* copy = dynamic_cast<WarpFeature*>(other)) copy->m_state = m_state;
}

}  // namespace client
