// ModelObject: the engine object of a model with bones; in 3D games the main object of every figure.
#pragma once

#include "objects/animation/AnimationObject.h"
#include "objects/engine/ObjectFactory.h"

namespace client {

class ModelObject final : public AnimationObject {
 public:
  ModelObject(uint32_t handle, ObjectBaseInfo* info, eObjectType type, OnCreated notify);

 protected:
  void RealRevive() override;
  void _StartPlay() override;
  void _StopPlay() override;
  void __PlayAnim(int32_t nameid, float fFade, float offset) override;
  void __PlayAnimQueued(const AnimList& names, float fFade) override;

 private:
  bool m_isPlaying = false;
};

class ModelObjectFactory final : public ObjectFactory {
 public:
  ModelObjectFactory();

 protected:
  ObjectPtr CreateObject(ObjectBaseInfo* info, const OnCreated& notify, uint32_t handle) override;
};

}  // namespace client
