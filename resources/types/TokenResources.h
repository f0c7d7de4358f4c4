// Resources that object templates are put together from. All holders share their material, mesh or skeleton.
#pragma once

#include "core/config/Enumerations.h"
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
  std::unique_ptr<SplitMaterialLoader> MakeLoader() override {
    auto loader = std::make_unique<SplitMaterialLoader>(GetOrgName(), GetStream());
    for (const ResourcePtr& need : DependResource().m_listNeedResource) loader->SetRelatedResource(need);
    return loader;
  }
};

// Those whose files are read on a worker.
template <class Loader>
class WorkerResource final : public LoadedResource<Loader> {
 public:
  using LoadedResource<Loader>::LoadedResource;
  bool IsSupportParallel() const override { return true; }

 protected:
  std::unique_ptr<Loader> MakeLoader() override {
    return std::make_unique<Loader>(this->GetOrgName(), this->GetStream(), true);
  }
};
using MeshResource = WorkerResource<MeshLoader>;
using JointResource = WorkerResource<JointLoader>;  // hands out a std::shared_ptr<JointConstructor>

}  // namespace client
