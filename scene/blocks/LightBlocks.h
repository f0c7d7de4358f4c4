// The blocks that light a 3D scene. Packed colours are 0xAARRGGBB.
#pragma once

#include "scene/blocks/SceneDataBlock.h"

namespace client {

// What all lamps have.
struct LightData {
  uint32_t m_Color = 0;
  float m_fIntensity = 0;
  int32_t m_uCullMask = 0;  // the layers that it lights

  void Layout(BlockIO& io);
};

// There is one for models and one for the scene. What is read lights no layer.
class DirectionLightData final : public SceneDataBlock, public LightData {
 public:
  explicit DirectionLightData(DBType type);
  Vec3 m_vRot;

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

struct PointLightData : LightData {
  float m_fRance = 10;
  Vec3 m_vPos;
  float t_dis = 0;  // the distance that InRange found last

  bool InRange(Vec3 position);
  void Layout(BlockIO& io);
};

// These shine in development mode only.
class PointLightDataSet final : public SceneDataBlock {
 public:
  PointLightDataSet();
  std::vector<PointLightData> m_vLights;

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

// The baked light. See LightMapTextures.
class LightMapDataBlock final : public SceneDataBlock {
 public:
  LightMapDataBlock();
  std::vector<int32_t> m_vTexIndecies;  // resources, by the number of the lightmap
  std::vector<std::string> m_vTexs;     // their names
  int32_t m_mode = 0;

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

// The light that figures carry in this scene, when the game gives them one.
class SceneLight final : public SceneDataBlock {
 public:
  SceneLight();
  bool m_enable = false, m_useTransformPosition = false;
  Color m_color = Color::white();
  float m_range = 0, m_intensity = 0;
  Vec3 m_position;  // from the figure

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

// Where the shadows of figures fall.
class SceneShadow final : public SceneDataBlock {
 public:
  explicit SceneShadow(float height);
  const float m_height;
  Vec4 m_shadowDirection{0, -1, 0, 0};  // w: the floor's height, which reading takes from the map's row

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

}  // namespace client
