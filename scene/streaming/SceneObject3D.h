// The engine objects of a 3D scene's entities: a model that stands still, or an item of the merge block.
#pragma once

#include "objects/engine/ObjectFactory.h"
#include "objects/engine/StaticObject.h"
#include "scene/merging/MergePool.h"

namespace client {

class DynamicMergeManager;

// It does without the option on its node: it has no colour, fading or picking of its own.
class SceneObject3D : public StaticObject {
 public:
  SceneObject3D(uint32_t handle, OnCreated notify, ObjectBaseInfo* info)
      : StaticObject(handle, std::move(notify), eObjectType::eSceneObject3D, info) {}

 protected:
  bool _GetGameObjectByRes(const ResourcePtr& res) override;
  void _ReSetResInfo(const ResourcePtr& res) override;
  void __InnerSetPos() override;
  void _Show() override { _SetActive(); }
  void _SetActive() override;
  void _SetSleep() override;
};

// Its resource is the texture. Deleted, its node goes to the MergePool.
class SceneMergedObject final : public SceneObject3D {
 public:
  SceneMergedObject(uint32_t handle, OnCreated notify, ObjectBaseInfo* info);
  const MergeRefrences* refrence() const { return m_refrence.get(); }

 protected:
  void ResourceLoaded(const ResourcePtr& res) override;
  void __InnerSetPos() override {}  // the merge block has placed it
  void _DestroyInnerObject() override;

 private:
  void onMerged(MergeRefrencesPtr reference);

  std::weak_ptr<DynamicMergeManager> m_merger;  // of its scene
  Value m_texture;
  MergeRefrencesPtr m_refrence;
};

class SceneObjectFactory3D final : public ObjectFactory {
 public:
  SceneObjectFactory3D() : ObjectFactory(eObjectType::eSceneObject3D, "sceneobj3d") { setcacheMax(128); }
  void LateUpdateObjects(float fTime, float fDTime) override;

 protected:
  ObjectPtr CreateObject(ObjectBaseInfo* info, const OnCreated& notify, uint32_t handle) override;
  bool PushToPool(const ObjectPtr& object) override;
};

}  // namespace client
