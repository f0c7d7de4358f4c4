// PrefabLoader: reads an object template: a tree of nodes with their components, the meshes that belong to it, maybe a
// skeleton. What else it needs comes in one of two forms:
//
//   CombinePrefabLoader   textures, materials and animations lie in the file
//   SplitPrefabLoader     they are resources of their own, which the file names by number; so are further templates
//                         that hang on its nodes
//
//   auto loader = std::make_unique<SplitPrefabLoader>(name, stream, false, false);
//   for (...) loader->SetRelatedResource(need);
//   ...each frame until true:
//   loader->ProceedParsing(frameTime, 0.01f);
//   if (loader->IsVaild()) bundle = loader->GetResult();
//
// What was read refers to meshes and materials of the loader, so it must stay as long. Main thread only.
#pragma once

#include "resources/loaders/MaterialLoader.h"
#include "resources/loaders/MeshLoader.h"
#include "resources/loaders/ResourceLoaderBase.h"
#include "resources/templates/EngineObjectConstructors.h"

namespace client {

class IOutterConstructor;

class PrefabLoader : public ResourceLoaderBase {
 public:
  using ResourceLoaderBase::ResourceLoaderBase;

  // Before parsing: what the template may need.
  void SetRelatedResource(const ResourcePtr& resource) { m_dResourcesNeeded.Add(resource); }
  const std::shared_ptr<PrefabDataBundle>& GetResult() const { return m_prefabDatas; }

 protected:
  int32_t EndToken() const override { return FLAG_PREFAB_END_TOKEN; }
  Steps _Parse(int32_t token) override;

  // The two forms differ in these.
  virtual Steps LoadInnerResource(int32_t token);
  virtual Steps LoadAnimation(AnimationConstructor& animation) = 0;
  virtual Steps LoadMaterial(IRendererConstructor& renderer) = 0;
  virtual void LoadSprite() = 0;
  virtual void LoadReferencePrefabs() = 0;
  virtual void LoadReferencePrefabsInJoint() = 0;
  // Whether needs are looked for while reading.
  virtual bool SetRelatResourceInTime() const { return true; }

  // Reads an asset that lies within the file.
  Steps LoadWithin(ResourceLoaderBase& loader, const char* failure);
  ResourcePtr GetResourceFromList(int32_t resId) const;
  [[noreturn]] void UnknownToken(int32_t token) const {
    Fail("未知Token " + toText(token) + " 资源" + m_sResourceName);
  }
  [[noreturn]] void FailWith(const std::string& what) const { Fail(what + " in prefab(" + m_sResourceName + ")"); }

  NeededResources m_dResourcesNeeded;
  const std::shared_ptr<PrefabDataBundle> m_prefabDatas = std::make_shared<PrefabDataBundle>();

 private:
  Steps LoadJoint();
  Steps LoadTransform();
  void CheckTree() const;
  Steps LoadComponent();
  Steps LoadComponent(int32_t token);
  Steps LoadRenderer();
  bool LoadMesh(IRendererConstructor& renderer, bool withType);
  Mesh* GetMesh(int32_t meshId) const;
  Steps LoadCustomScripts();
  void LoadCustomScript(ReflectionConstructor& script);
  void LoadSpecialScript();
  void LoadBlock(IOutterConstructor& script);
  // Takes the component for the present node, and reads its number.
  template <class T>
  T& AddComponent(std::unique_ptr<T> component);

  OrderedMap<int32_t, int32_t> m_dNodes;  // places of the nodes by their numbers
  int32_t m_nRecentObjectId = -1;         // whose components are read
  std::vector<std::unique_ptr<MeshLoader>> m_vMeshLoaders;
  std::shared_ptr<EffectCombineDataBeta> m_dMergeEffectData;
};

}  // namespace client
