// Loaders of materials. A material of its own (split) has its textures from other resources; one within an object
// template (combined) has them from that template. What can't be had is "pink". Main thread only.
#pragma once

#include <memory>
#include <vector>

#include "platform/gfx/material/material.h"
#include "platform/gfx/texture/texture.h"
#include "resources/loaders/NeededResources.h"
#include "resources/loaders/ResourceLoaderBase.h"
#include "resources/loaders/TextureLoader.h"

namespace client {

class MaterialLoaderBase : public ResourceLoaderBase {
 public:
  using ResourceLoaderBase::ResourceLoaderBase;
  ~MaterialLoaderBase() override { destroyNow(m_resultMaterial); }

  // Ends with the loader.
  Material* GetResult() const { return m_resultMaterial.get(); }

 protected:
  int32_t EndToken() const override { return FLAG_MATERIAL_END_TOKEN; }
  Steps _Parse(int32_t token) override;
  // Reads which texture it is.
  virtual Texture* LoadSingleTexture() = 0;

 private:
  Ref<Material> m_resultMaterial;
};

class SplitMaterialLoader final : public MaterialLoaderBase {
 public:
  SplitMaterialLoader(std::string name, StreamPtr stream)
      : MaterialLoaderBase(std::move(name), std::move(stream), true) {}
  // Before parsing: what it may need.
  void SetRelatedResource(const ResourcePtr& resource) { m_dResourcesNeeded.Add(resource); }

 protected:
  Texture* LoadSingleTexture() override;

 private:
  NeededResources m_dResourcesNeeded;
};

using TextureList = std::vector<Ref<Texture2D>>;

class CombineMaterialLoader final : public MaterialLoaderBase {
 public:
  CombineMaterialLoader(std::string name, StreamPtr stream, bool bParseAtOnce, const TextureList& allTextures)
      : MaterialLoaderBase(std::move(name), std::move(stream), bParseAtOnce), m_vAllTextures(allTextures) {}

 protected:
  Texture* LoadSingleTexture() override;

 private:
  const TextureList& m_vAllTextures;                              // of the template
  std::vector<std::unique_ptr<TextureLoader>> m_vTextureLoaders;  // older files have them in the material
};

}  // namespace client
