// PlanarObject: an animated object that moves in the xy plane and turns about z, and plays the clips that its model
// brings along. Its angle is the yaw of its record: 0 faces +y, and more turns it towards -x.
#pragma once

#include "objects/animation/AnimationObject.h"

namespace client {

class PlanarObject : public AnimationObject {
 public:
  PlanarObject(uint32_t handle, ObjectBaseInfo* info, eObjectType type, OnCreated notify);

  // Straight to (x, y, 0); false while another such move runs.
  bool MoveTo(float x, float y, float speed) override;
  void RotateToPos(Vec3 point, float time) override { RotateByDir(point - GetPos(), time); }
  void SetDirection(float x, float y, float z) override;

 protected:
  virtual const char* alreadyMoving() const = 0;  // the warning for a move that is refused
  // The clip of that name. It has a fade of its own, and always begins at its start.
  void __PlayAnim(int32_t nameid, float fFade, float offset) override;
  void _StartPlay() override;
  void RealRevive() override;
  // Turns a node about z, and leaves its tilt.
  static void turnAboutZ(Transform* node, float angle);
};

// One without followers, which may have an event tree. Its node turns the other way round than those of all others.
class MinDynamicObject2D final : public PlanarObject {
 public:
  using PlanarObject::PlanarObject;

 private:
  const char* alreadyMoving() const override { return "对象px已经在移动"; }
  void __InnerSetRot() override { turnAboutZ(readyTransform(), -nodeTurn().y); }
  void __InnerSetEuler() override { __InnerSetRot(); }
};

}  // namespace client
