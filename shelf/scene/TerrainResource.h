// TerrainResource: stands for a terrain that needs no data, and so is loaded from the start. Scenes don't register its
// manager by themselves.
#pragma once

#include "resources/ResourceManager.h"

namespace client {

class TerrainResource final : public Resource {
 public:
  using Resource::Resource;
  bool IsLoaded() const override { return true; }

 protected:
  void _DestoryRes() override {}
};

class TerrainResourceManager final : public ResourceManager {
 public:
  TerrainResourceManager() : ResourceManager(eResType::eTex, "terr") { m_fCacheTime = 60; }

 protected:
  ResourcePtr CreateResource(const ResInfoPtr& resInfo) override { return std::make_shared<TerrainResource>(resInfo); }
};

}  // namespace client
