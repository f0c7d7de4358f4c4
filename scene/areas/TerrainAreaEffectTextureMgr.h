// TerrainAreaEffectTextureMgr: what the fog over locked areas is drawn with: three pictures, which are the features
// "area_noise", "area_cloud1" and "area_terrain1", and a mask that tells where it lies.
#pragma once

#include <array>
#include <bitset>
#include <span>

#include "platform/gfx/texture/texture.h"
#include "render/HeldTexture.h"

namespace client {

class TerrainAreaEffectTextureMgr {
 public:
  // It is called when the pictures are there; never when one is missing.
  explicit TerrainAreaEffectTextureMgr(std::function<void()> allTexLoaded) : m_allTexLoaded(std::move(allTexLoaded)) {}
  ~TerrainAreaEffectTextureMgr() { destroy(m_texture); }

  // Asks for the pictures, unless it has; and gives them back.
  void LoadDependentTex();
  void Clear();
  bool AllTexLoaded() const { return mLoadedTexCount == m_pictures.size(); }
  Texture* NoiseTex() const { return m_pictures[0].GetTexture(); }
  Texture* CloudTex() const { return m_pictures[1].GetTexture(); }
  Texture* TerrainTex() const { return m_pictures[2].GetTexture(); }

  // Paints the mask from the cells of a TerrainTypeData, a pixel for four: red is how many of them are locked, green
  // how many belong to areas that open. It stays the same texture.
  using Locked = std::bitset<256>;
  void UpdateMapAreaTex(glm::ivec2 mapSize, std::span<const uint32_t> cells, const Locked& locked,
                        const Locked& opening);
  Texture2D* AreaTex() const { return m_texture.get(); }

 private:
  const std::function<void()> m_allTexLoaded;
  std::array<HeldTexture, 3> m_pictures;
  bool m_asked = false;
  size_t mLoadedTexCount = 0;
  Ref<Texture2D> m_texture;
  std::vector<Color32> m_colors;
};

}  // namespace client
