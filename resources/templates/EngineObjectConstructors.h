// The parts of an object template as its file describes them. Each component constructor adds its component to the
// template's master copy, from which all instances are cloned.
//
// Order of calls: the loader fills it; LoadRelativeResource; Instantiate, once; SetDataToInstantiate.
// Main thread only.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/Enum.h"
#include "platform/base/ordered_map.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/gfx/texture/sprite.h"
#include "platform/registry/registry.h"
#include "resources/Resource.h"
#include "resources/loaders/JointLoader.h"
#include "resources/loaders/NeededResources.h"
#include "resources/loaders/ResourceToken.h"

namespace client {

class EffectCombineDataBeta;
class IEngineGameObjectResource;

// What GameObjectOption lists of a node.
CLIENT_ENUM(eGOOComponent, eAnimation, eMeshRenderer, eSkinMeshRenderer, eParticleSystem, eCustomAnimation,
            eUnsupportComponent);

// The objects of a master copy by the numbers that the file gives them: scene objects, transforms and components.
struct InstantiatedObjects {
  OrderedMap<int32_t, Object*> dInstantiatedObjects;
  JointInstanceBundle bJointInst;
};

// A node.
struct GameObjectConstructor {
  int32_t nObjectId = -1, nGameObjId = -1;  // of its transform and of itself
  int32_t nParentId = -1;                   // the parent's nObjectId; -1 for the root
  std::string sName;
  Vec3 vPosition, vScale, vRotation;  // degrees
  bool bIsActive = true;
};

class IEngineObjectConstructor : public ResourceToken {
 public:
  int32_t nObjectId = -1;  // of the component
  int32_t nParentId = -1;  // the nObjectId of its node

  // Finds what it needs of other files; false when it can't do without something that is missing.
  virtual bool LoadRelativeResource(const NeededResources& resources) { return true; }
  // None when there is nothing to add.
  virtual Component* Instantiate(SceneObject& node, InstantiatedObjects& master) = 0;
  // Once all objects of the template are there: sets what refers to them.
  virtual void SetDataToInstantiate(const InstantiatedObjects& master) {}
  virtual eGOOComponent GooCompType() const { return eGOOComponent::eUnsupportComponent; }
  ~IEngineObjectConstructor() override;

 protected:
  // For an asset that only this template uses: it ends with it.
  template <class T>
  T* Own(T* asset) {
    m_own.push_back(asset);
    return asset;
  }

 private:
  std::vector<Ref<Object>> m_own;
};

class AnimationConstructor final : public IEngineObjectConstructor {
 public:
  bool bPlayAutomatically = false;
  AnimationCulling tCullingType = AnimationCulling::ByRenderers;
  std::vector<Ref<AnimationClip>> vAnimationClips;
  void OwnClip(AnimationClip* clip) { vAnimationClips.push_back(Own(clip)); }

  Component* Instantiate(SceneObject& node, InstantiatedObjects& master) override;
  eGOOComponent GooCompType() const override { return eGOOComponent::eAnimation; }
};

// Plays an effect whose parts were merged.
class MergeEffectConstructor final : public IEngineObjectConstructor {
 public:
  std::shared_ptr<EffectCombineDataBeta> dMergeEffectData;

  Component* Instantiate(SceneObject& node, InstantiatedObjects& master) override;
  eGOOComponent GooCompType() const override { return eGOOComponent::eCustomAnimation; }
};

// A component whose class and fields the file names.
class ReflectionConstructor final : public IEngineObjectConstructor {
 public:
  const ClassInfo* tScriptType = nullptr;  // other kinds than KerrowBehaviour are only logged
  std::string sScriptName;                 // "" leaves the node's name
  bool bEnable = true;
  // Throws BadData when the class has no such field.
  void Set(const std::string& field, Value value);

  // Throws BadData for values that their fields can't take.
  Component* Instantiate(SceneObject& node, InstantiatedObjects& master) override;

 private:
  std::vector<std::pair<const Field*, Value>> vScriptValues;
};

class IRendererConstructor : public IEngineObjectConstructor {
 public:
  Ref<Mesh> mesh;
  Ref<Material> mat;
  int32_t matId = -1;  // of a material that is to be found yet

  bool LoadRelativeResource(const NeededResources& resources) override;
};

class MeshRendererConstructor final : public IRendererConstructor {
 public:
  Component* Instantiate(SceneObject& node, InstantiatedObjects& master) override;
  void SetDataToInstantiate(const InstantiatedObjects& master) override;
  eGOOComponent GooCompType() const override { return eGOOComponent::eMeshRenderer; }
};

class SkinMeshRendererConstructor final : public IRendererConstructor {
 public:
  std::vector<int32_t> vBoneIndex;  // for each of the mesh's bones, which one of the skeleton it is
  int32_t iRootBoneIndex = -1;      // in this list
  std::optional<Bounds> LocalBound;

  Component* Instantiate(SceneObject& node, InstantiatedObjects& master) override;
  eGOOComponent GooCompType() const override { return eGOOComponent::eSkinMeshRenderer; }
};

class SpriteRendererConstructor final : public IRendererConstructor {
 public:
  Component* Instantiate(SceneObject& node, InstantiatedObjects& master) override;
};

// Another template that hangs on a node of each instance.
struct SplitReferenceConstructor {
  int32_t nParentId = -1;
  std::shared_ptr<IEngineGameObjectResource> rPrefabRes;
};
// The same on a bone; see JointInstanceBundle::vPaths.
struct SplitReferInJointConstructor {
  std::string sPath;
  std::shared_ptr<IEngineGameObjectResource> rPrefabRes;
};

// A whole template.
struct PrefabDataBundle {
  std::vector<GameObjectConstructor> vTansformsData;  // one tree
  std::vector<std::unique_ptr<IEngineObjectConstructor>> vComponentsData;
  bool bHasComponents = false;                   // the file tells which ones the nodes have, be it none
  int32_t nPrefabRootId = -1, nBoneRootId = -1;  // nodes: the root, and the one that gets the bones
  std::shared_ptr<JointConstructor> jointData;   // may be none
  std::vector<SplitReferenceConstructor> vReferenceConstructor;
  std::vector<SplitReferInJointConstructor> vReferInJointConstructor;
  bool bIsCorvaCombined = false;
};

}  // namespace client
