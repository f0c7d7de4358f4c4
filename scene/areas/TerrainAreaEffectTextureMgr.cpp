/*
 * Loads the pictures for the fog and paints the mask that shows where it lies. Loading counts the
 * arrivals and calls back when the last is there; painting shrinks the map's cells to half their
 * number in each direction. Clear gives the pictures back but keeps the mask.
 */
#include "scene/areas/TerrainAreaEffectTextureMgr.h"

#include "core/LDebug.h"
#include "objects/tables/FeatureCsv.h"
#include "platform/registry/registry.h"

namespace client {

void TerrainAreaEffectTextureMgr::LoadDependentTex() {
  // The order must match the indices in NoiseTex, CloudTex and TerrainTex.
  constexpr const char* kNames[] = {"area_noise", "area_cloud1", "area_terrain1"};
  if (std::exchange(m_asked, true)) return;
  const auto OnTextureLoad = [this](Texture*) {
    if (++mLoadedTexCount == m_pictures.size()) m_allTexLoaded();
  };
  for (size_t i = 0; i < m_pictures.size(); ++i) {
    const int32_t id = FeatureCsv::Table()->GetFeatureIdByName(kNames[i]);
    if (id == 0) LDebug::Error("找不到迷雾贴图资源 ：", kNames[i]);
    m_pictures[i].Load(id, OnTextureLoad, 0);
  }
}

void TerrainAreaEffectTextureMgr::Clear() {
  m_asked = false;
  mLoadedTexCount = 0;
  for (HeldTexture& picture : m_pictures) picture.Release();
}

void TerrainAreaEffectTextureMgr::UpdateMapAreaTex(glm::ivec2 mapSize, std::span<const uint32_t> cells,
                                                   const Locked& locked, const Locked& opening) {
  const glm::ivec2 size = glm::clamp(mapSize / 2, 1, kMaxTextureSide);
  m_colors.clear();
  for (int32_t y = 0; y < size.y; ++y)
    for (int32_t x = 0; x < size.x; ++x) {
      int32_t red = 0, green = 0;
      for (int32_t i = 0; i < 4; ++i) {
        // On a map 100 cells wide, pixel (3, 2) covers cells 406, 407, 506 and 507. Three locked
        // ones give 765 / 4 = 191 in red. A cell past the data counts as area 0.
        const size_t cell = size_t(2 * y + i / 2) * size_t(mapSize.x) + size_t(2 * x + i % 2);
        const int32_t area = cell < cells.size() ? int32_t(cells[cell] >> 24) : 0;
        red += locked[size_t(area)] ? 255 : 0;
        green += opening[size_t(area)] ? 255 : 0;
      }
      m_colors.push_back({uint8_t(red / 4), uint8_t(green / 4), 0, 255});
    }

  const TextureFormat format = opening.any() ? TextureFormat::RGB24 : TextureFormat::R8;
  if (!m_texture) {
    m_texture = create<Texture2D>(size.x, size.y, format);
    m_texture->setWrapMode(TextureWrap::Clamp);
  } else if (m_texture->width() != size.x || m_texture->height() != size.y || m_texture->format() != format) {
    // Resized in place, because the fog received this very texture at its Init.
    m_texture->resize(size.x, size.y, format);
  }
  m_texture->setPixels32(m_colors);
  m_texture->apply();
}

}  // namespace client
