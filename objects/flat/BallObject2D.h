// The figures of the ball game. A ball's node turns only when it is told to turn itself, but its bone eBody always
// does, and with it all that hangs there.
#pragma once

#include "objects/flat/AnimationObject2D.h"

namespace platform {
class MeshRenderer;
class SkeletonAnimation;
struct SkeletonTrack;
}  // namespace platform

namespace client {

// Plays the clips of its model.
class BallObject2D : public AnimationObject2D {
 public:
  using AnimationObject2D::AnimationObject2D;
  void SetDirection(float x, float y, float z) override;

 protected:
  void __InnerSetRot() override;
  void __InnerSetEuler() override;
  void OnInited() override;
};

// Has a 2D skeleton, which brings all its animations along, and can be warped.
class SkeletonObject2D final : public BallObject2D {
 public:
  SkeletonObject2D(uint32_t handle, ObjectBaseInfo* info, eObjectType type, OnCreated notify);

  void UpdateWarpData(Vec4 data) override { m_WarpData = data; }
  bool HasAnimation(int32_t) override { return true; }
  float GetAnimationLifeByAnimID(int32_t id) override;
  float GetAnimationClipLifeByAnimID(int32_t id) override;
  void Destroy() override;

 private:
  bool _CheckAnimation() override { return bool(m_skAnim); }
  void _GetAnimation() override;
  bool _QuestAnimationByAnimID(int32_t) override { return _CheckAnimation(); }
  // With a fade it waits for the end of the round that plays.
  void __PlayAnim(int32_t id, float fade, float offset) override;
  // Also before it has its model.
  void InnerSetAnimationRate(float rate) override;
  void OnInited() override;
  void _UpdateWarpData(MeshRenderer& renderer);

  Ref<SkeletonAnimation> m_skAnim;
  std::shared_ptr<SkeletonTrack> m_lastTE;
  Vec4 m_WarpData;
};

}  // namespace client
