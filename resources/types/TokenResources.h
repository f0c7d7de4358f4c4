// Resources that object templates are put together from. All holders share their material, mesh or skeleton.
#pragma once

#include "core/config/Enumerations.h"
#include "core/config/GlobalConfig.h"
#include "resources/DependResources.h"
#include "resources/loaders/JointLoader.h"
#include "resources/loaders/MaterialLoader.h"
#include "resources/loaders/MeshLoader.h"
#include "resources/types/LoadedResource.h"

namespace client {

class MaterialResource final : public LoadedResource<SplitMaterialLoader> {
 public:
  using LoadedResource::LoadedResource;
  bool Compress() const override { return PlatformDefine::EngineRuntimePlatform() == eEnginePlatform::eFlash; }

 protected:
  std::string EmptyText() const override { return "资源不px存在 资源"; }
  std::unique_ptr<SplitMaterialLoader> MakeLoader() override {
    auto loader = std::make_unique<SplitMaterialLoader>(GetOrgName(), GetStream());
    for (const ResourcePtr& need : DependResource().m_listNeedResource) loader->SetRelatedResource(need);
    return loader;
  }
};

// Those whose files are read on a worker, where there are any.
template <class Loader>
class WorkerResource : public LoadedResource<Loader> {
 public:
  using LoadedResource<Loader>::LoadedResource;
  bool IsSupportParallel() const override { return !GlobalConfig::s_PlatformFlash; }
  bool IsSupportTimeOutLoad() const override { return true; }

 protected:
  std::unique_ptr<Loader> MakeLoader() override {
    return std::make_unique<Loader>(this->GetOrgName(), this->GetStream(), true);
  }
  bool _LoadByCustomByTimeOut(float, float) override { return this->LoadCustomByParallel(), true; }
};
using MeshResource = WorkerResource<MeshLoader>;

// Hands out a std::shared_ptr<JointConstructor>, which nobody has to give back.
class JointResource final : public WorkerResource<JointLoader> {
 public:
  using WorkerResource::WorkerResource;

 protected:
  Value InstantiateGameObject(int32_t) override { return m_result; }
};

}  // namespace client
