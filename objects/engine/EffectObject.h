// EffectObject: the engine object of an effect: particles and animated meshes under one node, which run at the speed
// that setUpdateScale gives them, and from the beginning when it is revived.
#pragma once

#include "objects/engine/DynamicObject.h"
#include "objects/engine/ObjectFactory.h"

namespace client {

class EffectObject : public DynamicObject {
 public:
  using DynamicObject::DynamicObject;

  void setUpdateScale(float scale) override;

  // Lets everything under the option run at that speed.
  static void UpdateAnimatorSpeed(GameObjectOption& option, float speed);

 protected:
  void _UpdateObjectInfo(const ResourcePtr& res) override;
  void _ReSetResInfo(const ResourcePtr& res) override;
  void RealRevive() override;

 private:
  void applySpeed();
};

// Hides and stops the effects whose category is switched off or has shown enough in this frame.
class EffectObjectFactory : public ObjectFactory {
 public:
  EffectObjectFactory();
  // Whether it may be shown; shows or hides it accordingly, and counts it.
  static bool CheckROV(ObjectWrapper& object);

 protected:
  ObjectPtr CreateObject(ObjectBaseInfo* info, const OnCreated& notify, uint32_t handle) override;
  bool MayUpdate(ObjectWrapper& object) override { return !object.IsInited() || CheckROV(object); }
  // One whose parts end by themselves wouldn't be whole the next time.
  bool PushToPool(const ObjectPtr& object) override;
};

}  // namespace client
