// AnimationObject2D: base of the animated objects of 2D games. They have no event tree. One may lead others, which
// take its animation and its angle when they join, and turn in its place unless it turns itself:
//
//   shield.SetManager(&ball);
//   ball.RotateTo(90, 0.2f);      // the shield turns
//
// Deleting either ends the link.
#pragma once

#include <vector>

#include "objects/flat/PlanarObject.h"

namespace client {

class AnimationObject2D : public PlanarObject {
 public:
  AnimationObject2D(uint32_t handle, ObjectBaseInfo* info, eObjectType type, OnCreated notify);

  // --- Leading and following

  // None sets it free. One that follows it, directly or not, can't lead it.
  void SetManager(AnimationObject2D* leader);
  AnimationObject2D* GetManager() const { return m_managerObj; }
  void AddFollower(AnimationObject2D& other) { other.SetManager(this); }
  void RemoveFollower(AnimationObject2D& other);
  void RemoveAllFollower();
  // In the order in which they joined.
  const std::vector<AnimationObject2D*>& GetFollowers() const { return m_vFollower; }

  // --- Turning and showing

  bool NeedRotation() const { return m_bNeedRotation; }
  void setNeedRotation(bool itself) { m_bNeedRotation = itself; }
  void RotateTo(float yaw, float time) override;
  // Where it is drawn among its carrier's parts, by the direction that it faces; none: where it is now.
  virtual void SetSortingOrders(const std::vector<int32_t>* orders) {}
  // It has something to show; until then it stays hidden on a bone.
  virtual bool IsPlaying() const { return true; }

  // Only makes standing its default animation.
  void SetUseAnimationEventTree(bool use, int32_t treeId) override;
  void SetDeepSleep() override;
  void Revive(uint32_t handle, ObjectBaseInfo* info, OnCreated notify) override;
  void Destroy() override;

 protected:
  virtual void onManagerChanged() {}
  // They may leave meanwhile.
  void eachFollower(auto call) const {
    for (size_t i = 0; i < m_vFollower.size(); ++i) call(*m_vFollower[i]);
  }

  const char* alreadyMoving() const override { return "对象已px经在移动"; }
  void __InnerSetRot() override { turnAboutZ(readyTransform(), nodeTurn().y); }
  void __InnerSetEuler() override;

 private:
  void unlink();

  AnimationObject2D* m_managerObj = nullptr;
  std::vector<AnimationObject2D*> m_vFollower;
  bool m_bNeedRotation = false;
};

}  // namespace client
