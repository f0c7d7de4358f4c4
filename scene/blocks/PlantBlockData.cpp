/*
 * Reads and writes the grass of a scene: its kinds, the grids that tell how many blades grow in
 * each cell, and the light map over it. PlantBlockData stores a flag and, if that is set, the
 * whole of PlantData, which lays out its terrain and kinds before the grids. Reading also requests
 * the textures, and IsPrepared tells when they are over. Too many blades are thinned out right
 * after reading, so later code sees the reduced counts.
 */
#include "scene/blocks/PlantBlockData.h"

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "core/math/MathEx.h"
#include "platform/base/geometry.h"
#include "platform/base/number.h"
#include "platform/gfx/texture/texture.h"
#include "scene/blocks/BlockIO.h"
#include "scene/blocks/SceneDBType3D.h"

namespace client {

// Requests a texture only when reading, for a number other than 0, and once the engine is up;
// otherwise the held resource stays as it is.
static void request(const BlockIO& io, HeldResource& texture, int32_t id) {
  if (io.reading() && id != 0 && GlobalConfig::s_EngineInited) texture = HeldResource(id);
}

// Kinds of grass

void SceneDetailPrototype::Init() {
  m_lastWidth = randomFloat(m_minWidth, m_maxWidth);
  m_lastHeight = randomFloat(m_minHeight, m_maxHeight);
  m_colorAlpha = randomFloat();
}

// Walks at random from the last value, so blades made one after another differ by m_noiseSpread at
// most. From 0.95 a step of 0.1 ends at the limit 1. With equal limits there is no walk and last
// isn't touched.
float SceneDetailPrototype::step(float& last, float min, float max) const {
  if (MathConsts::NumberEqual(min, max)) return max;
  return last = MathEx::ClampNumber(last + randomFloat(-m_noiseSpread, m_noiseSpread), min, max);
}

Color SceneDetailPrototype::GetColor() { return lerp(m_cHealthyColor, m_cDryColor, step(m_colorAlpha, 0, 1)); }

std::string SceneDetailPrototype::GrassTextureName() { return GrassTexture() ? GrassTexture()->name() : m_textureName; }

void SceneDetailPrototype::begin(const BlockIO& io) {
  request(io, m_rTexResource, m_textureId);
  Init();
}

void SceneDetailPrototype::Layout(BlockIO& io, int32_t version) {
  io(m_textureName);
  if (version >= 4) io(m_textureId);
  io(m_minWidth, m_maxWidth, m_minHeight, m_maxHeight, m_noiseSpread, m_cHealthyColor, m_cDryColor);
  begin(io);
}

void DetailPrototypeVx::Layout(BlockIO& io) {
  io(m_textureName, m_textureId, m_minWidth, m_maxWidth, m_minHeight, m_maxHeight, m_noiseSpread, m_bendFactor,
     m_cHealthyColor, m_cDryColor, m_renderMode);
  begin(io);
}

// Where it grows

int32_t DetailLayerMapVx::GetGrassNum(int32_t x, int32_t y) const {
  if (x < 0 || y < 0 || x >= m_width || y >= m_height) return 0;
  // Cells with the same x lie together: with a height of 4, cell (2, 1) is at 2 * 4 + 1 = 9.
  return m_vDetailMap[size_t(x) * size_t(m_height) + size_t(y)];
}

void DetailLayerMapVx::Layout(BlockIO& io) {
  io(m_width, m_height);
  // Must come before the casts below, which would turn a negative side into a huge one.
  BlockIO::Require(m_width >= 0 && m_height >= 0, "a grid has an impossible size");
  io.array(m_vDetailMap, uint64_t(m_width) * uint64_t(m_height));
}

void TerrainDataVx::Layout(BlockIO& io) {
  io(heightmapWidth, heightmapHeight, heightmapResolution, heightmapScale, size, detailHeight, detailWidth,
     wavingGrassAmount, wavingGrassSpeed, wavingGrassStrength, wavingGrassTint);
  io.list(detailPrototypesVx, 66);
}

void PlantData::Layout(BlockIO& io) {
  io(m_distance);
  // Only the number of grids stands here; the grids follow at the end of the block. Each takes at
  // least 8 bytes, its width and height.
  m_vDetailMap.resize(io.count(m_vDetailMap.size(), 8));
  io(m_grassLevel, m_bFixedGrass, m_bRandomDirection, m_vDirection, m_sLightMapName, m_nLightMapId);
  request(io, m_rLightMapResource, m_nLightMapId);
  io(m_vLightMapTiling, m_vLightMapOffset);
  m_landLevel.resize(io.count(m_landLevel.size(), 16));
  m_meshvertices.resize(m_landLevel.size());
  for (size_t i = 0; i < m_landLevel.size(); ++i) io(m_landLevel[i], m_meshvertices[i]);
  io(detailObjectDistance, detailObjectDensity);
  m_dTerrainDataVx.Layout(io);
  // A grid belongs to the kind at the same place, so there may be more kinds than grids but not
  // fewer.
  BlockIO::Require(m_vDetailMap.size() <= VDetails().size(), "a layer of grass has no prototype");
  int64_t blades = 0;
  for (DetailLayerMapVx& layer : m_vDetailMap) {
    layer.Layout(io);
    for (const int32_t count : layer.m_vDetailMap) blades += std::max(count, 0);
  }
  if (!io.reading() || blades <= kMaxBlades) return;
  LDebug::Warning("there is too much grass, it grows thinner: ", toText(blades));
  // Scales each count by kMaxBlades / blades and carries the remainder into the next cell and
  // layer, so the sum is exactly kMaxBlades. With twice too many blades, cells of 1, 1, 1, 1
  // become 0, 1, 0, 1; rounding each cell down by itself would leave none.
  for (int64_t rest = 0; DetailLayerMapVx& layer : m_vDetailMap)
    for (int32_t& count : layer.m_vDetailMap) {
      rest += int64_t(std::max(count, 0)) * kMaxBlades;
      count = int32_t(rest / blades);
      rest %= blades;
    }
}

// The block

PlantBlockData::PlantBlockData() : SceneDataBlock(SceneDBType3D::s_Plant, "植被数据配置", {.first = 4, .last = 4}) {}

bool PlantBlockData::ReadBlockData(KerrowStream& stream) {
  // Set before the base class reads, so that it doesn't start with the version of an earlier read.
  GetVersion().ReadVersion = GetVersion().WriteVersion;
  return SceneDataBlock::ReadBlockData(stream);
}

void PlantBlockData::Layout(BlockIO& io, int32_t) {
  io(m_dInnerData.m_enable);
  // A block that is switched off ends after its flag, in the file as well.
  if (!m_dInnerData.m_enable) return;
  io(m_plantVersion);
  m_dInnerData.Layout(io);
}

bool PlantBlockData::IsPrepared() {
  // With no kinds of grass the light map alone decides.
  return m_dInnerData.m_rLightMapResource.over() &&
         std::ranges::all_of(m_dInnerData.VDetails(), [](const auto& kind) { return kind.m_rTexResource.over(); });
}

}  // namespace client
