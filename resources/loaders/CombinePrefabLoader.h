// CombinePrefabLoader: reads an object template whose textures, materials and animations lie in its own file.
#pragma once

#include "resources/loaders/PrefabLoader.h"

namespace client {

class CombinePrefabLoader final : public PrefabLoader {
 public:
  using PrefabLoader::PrefabLoader;

 protected:
  Steps LoadInnerResource(int32_t token) override;
  Steps LoadAnimation(AnimationConstructor& animation) override;
  Steps LoadMaterial(IRendererConstructor& renderer) override;
  void LoadSprite() override { throw AbstractMethodError(); }
  void LoadReferencePrefabs() override;
  void LoadReferencePrefabsInJoint() override { LoadReferencePrefabs(); }

 private:
  Steps LoadTextures();
  Steps LoadMaterials(int32_t count);

  TextureList m_vTextures;
  std::vector<std::unique_ptr<TextureLoader>> m_vTextureLoaders;
  std::vector<std::unique_ptr<CombineMaterialLoader>> m_vMaterialLoaders;
};

}  // namespace client
