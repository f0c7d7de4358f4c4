// PlantBlockData: the grass of a 3D map: its kinds, how many blades grow where, the ground under it, and the wind.
// GrassManager plants it.
#pragma once

#include "scene/blocks/SceneDataBlock.h"
#include "scene/maps/HeldResource.h"

namespace client {

// A kind of grass. Size and colour drift from one blade to the next.
class SceneDetailPrototype {
 public:
  std::string m_textureName;
  int32_t m_textureId = 0;
  float m_minWidth = 0, m_maxWidth = 0, m_minHeight = 0, m_maxHeight = 0;
  float m_noiseSpread = 0;  // the largest step of the drift
  Color m_cHealthyColor, m_cDryColor;

  // Starts the drift at a random place.
  void Init();
  // Each takes a step.
  float GetWidth() { return step(m_lastWidth, m_minWidth, m_maxWidth); }
  float GetHeight() { return step(m_lastHeight, m_minHeight, m_maxHeight); }
  Color GetColor();

  // Reading asks for the texture, when there is an engine to ask. None until it has come.
  HeldResource m_rTexResource;
  Texture2D* GrassTexture() { return m_rTexResource.texture(); }
  std::string GrassTextureName();
  void Unload() { m_rTexResource = {}; }

  void Layout(BlockIO& io, int32_t version);  // the texture's number is there from version 4 on

 protected:
  void begin(const BlockIO& io);

 private:
  float step(float& last, float min, float max) const;
  float m_lastWidth = 0, m_lastHeight = 0, m_colorAlpha = 0;
};

// The same as the plant block has it.
class DetailPrototypeVx : public SceneDetailPrototype {
 public:
  float m_bendFactor = 0;  // these two are without effect
  int32_t m_renderMode = 0;
  void Layout(BlockIO& io);
};

// How many blades of a kind grow in each cell.
struct DetailLayerMapVx {
  int32_t m_width = 0, m_height = 0;
  std::vector<int32_t> m_vDetailMap;  // cell (x, y) is element x * m_height + y

  int32_t GetGrassNum(int32_t x, int32_t y) const;  // 0 outside
  void Layout(BlockIO& io);
};

struct TerrainDataVx {
  int32_t detailWidth = 0, detailHeight = 0;  // cells across the map
  float wavingGrassAmount = 0, wavingGrassSpeed = 0;
  std::vector<DetailPrototypeVx> detailPrototypesVx;
  // Without effect.
  int32_t heightmapWidth = 0, heightmapHeight = 0, heightmapResolution = 0;
  Vec3 heightmapScale, size;
  float wavingGrassStrength = 0;
  Color wavingGrassTint = Color::black();

  void Layout(BlockIO& io);
};

struct PlantData {
  static constexpr int32_t kMaxBlades = 1 << 20;  // of all layers together; of more, an even share grows

  bool m_enable = true;
  int32_t m_distance = 80;  // from the focus; beyond it none is drawn

  // The ground, on a square grid with a sample a unit: its height, and the way from a blade's tip to its foot.
  std::vector<float> m_landLevel;
  std::vector<Vec3> m_meshvertices;
  float m_grassLevel = 0;  // added to all heights

  bool m_bFixedGrass = false;  // blades stand in the middle of their cells
  bool m_bRandomDirection = false;
  Vec2 m_vDirection{0, 0.01f};  // or else along this

  std::string m_sLightMapName;
  int32_t m_nLightMapId = 0;  // 0: none
  Vec2 m_vLightMapTiling{1, 1}, m_vLightMapOffset;
  HeldResource m_rLightMapResource;

  int32_t detailObjectDistance = 80;  // these two are without effect
  float detailObjectDensity = 1;
  TerrainDataVx m_dTerrainDataVx;
  std::vector<DetailLayerMapVx> m_vDetailMap;  // a layer each; every one has its prototype

  std::vector<DetailPrototypeVx>& VDetails() { return m_dTerrainDataVx.detailPrototypesVx; }
  void Layout(BlockIO& io);
};

class PlantBlockData final : public SceneDataBlock {
 public:
  PlantBlockData();
  PlantData m_dInnerData;
  int32_t m_plantVersion = 0;

  // No texture is on its way any more: they have come, or failed.
  bool IsPrepared();

  // Whatever the version is.
  bool ReadBlockData(KerrowStream& stream) override;

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

}  // namespace client
