// The blocks that tell how a 3D scene is looked at: camera, fog and ambient light, sky, post effects.
#pragma once

#include "scene/blocks/SceneDataBlock.h"

namespace client {

class CamBlendSkyBoxData final : public SceneDataBlock {
 public:
  CamBlendSkyBoxData();

  float m_fFov = 45, m_fNear = 60, m_fFar = 60;
  bool m_bUseOrtho = false;
  float m_fOrthoSize = 6;
  uint32_t m_colBGColor = 0xFF000000;
  Vec3 m_pos, m_angle;
  // Gives them to the main camera, and makes them the defaults of RenderConfig.
  void Apply() const;

  // What the scene was made with; without effect.
  bool m_bBlendMode = false, m_allowHDR = false, m_allowMSAA = false;
  float m_fBloomIntensity = 1, m_fBloomThreshhold = 0.5f, m_fBlurSepred = 1.5f, m_fUseAlphaMask = 0.5f;
  int32_t m_nBlurInterations = 2, m_nCullingMask = 0;
  bool m_distanceFog = true, m_excludeFarPixels = true, m_heightFog = true, m_useRadialDistance = false;
  float m_height = 1, m_heightDensity = 2, m_startDistance = 0;

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

class RenderSettingData final : public SceneDataBlock {
 public:
  RenderSettingData();

  bool m_bFog = false;
  int32_t m_fogMode = 1;  // a FogMode
  Color m_FogColor;
  float m_fFogDensity = 0.02f, m_fFogBegin = 0.1f, m_fFogEnd = 300;
  int32_t m_AmbientMode = 3;  // an AmbientMode
  Color m_SkyColor, m_EqColor, m_GRoundColor;
  float m_fAmbIntensity = 0.6f;
  int32_t m_nLightingmappingIndex = 0;  // without effect
  // Gives them to all cameras.
  void Apply() const;

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

class SkyboxDataBlock final : public SceneDataBlock {
 public:
  // The names for no sky, and for the one that is there.
  static constexpr char s_None[] = "none", s_DefaultSkyMat[] = "Default-Skybox";
  SkyboxDataBlock();

  std::string m_mat = s_DefaultSkyMat;
  int32_t m_matID = 0;      // the resource of any other material
  int32_t m_clearFlag = 1;  // the main camera's ClearMode

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

struct PostEffectValuePair {
  std::string m_key;
  float m_value = 0;
};

// Parameters of one post effect in one camera world.
struct PostEffectPackage {
  int32_t m_worldType = 0, m_effectType = 1;
  std::vector<PostEffectValuePair> m_data;

  void ApplySetting() const;
  void Layout(BlockIO& io);
};

class PostEffectBlock final : public SceneDataBlock {
 public:
  PostEffectBlock();
  std::vector<PostEffectPackage> m_list;
  void ApplyPostEffectSetting() const;

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

}  // namespace client
