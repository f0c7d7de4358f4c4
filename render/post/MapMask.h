// MapMask: the post effect that lays drifting fog and clouds over the locked areas of the map. The manager of the
// areas adds it and tells it what to draw with:
//
//   auto* fog = as<MapMask>(PostEffectSingleton::Inst()->AddPostEffect(world, ePostEffectType::eMapMask).PostEffectScript());
//   fog->Init({.customDepth = true, .area = mask, .noise = noise, .cloud = cloud, .terrain = ground}, params);
//
// It follows its camera by itself, and runs also when it is forbidden.
#pragma once

#include "render/post/PostEffectsBase.h"

namespace client {

// How the fog looks. Angles are degrees, speeds textures a second, scales repeats over 256 units.
struct FogLook {
  static constexpr float cColorCoe = 1.f / 255;

  Color forColor{149 * cColorCoe, 202 * cColorCoe, 108 * cColorCoe, 1};
  float fogStart = -0.2f, fogEnd = 1.5f, fogDensity = 0.6f, colAttenuate = 0.8f, fogHeightCoe = 1.6f;
  float fog12MixCoe = 0.36f;
  float fog1SpeedVal = 0.02f, fog1SpeedAngle = -80, fog1ScaleX = 13.6f, fog1ScaleY = 13.6f, fog1Distortion = 0.05f;
  float fog2SpeedVal = 0.025f, fog2SpeedAngle = 65, fog2ScaleX = 16, fog2ScaleY = 12, fog2Distortion = 0.05f;
  Color CloudColor{74 * cColorCoe, 141 * cColorCoe, 200 * cColorCoe, 1};
  float cloud1Coe = 0.25f, cloud1SpeedVal = 0.05f, cloud1SpeedAngle = 90, cloud1ScaleX = 16, cloud1ScaleY = 12;
};

// What scripts say of it.
struct TerrainAreaEffectParam : FogLook {
  float fog1DistSpeed = -0.02f, fog2DistSpeed = 0.02f;
  float cloud1Distortion = 0;  // is not used

  void Reset() { *this = {.cloud1Distortion = cloud1Distortion}; }
};

class MapMask final : public PostEffectsBase, public FogLook {
 public:
  static constexpr float kReference = 256;  // the size of map for which the fog's scales are meant
  struct Setup {
    bool customDepth = false;         // the camera has a CustomDepthTexture
    bool transparentTerrain = false;  // the ground leaves no depth
    Texture* area = nullptr;          // over the whole map: red is locked, green opens
    Texture *noise = nullptr, *cloud = nullptr, *terrain = nullptr;
    Vec2 mapSize{kReference};  // in units
    float ground = 0;          // its height at the map's corner
  };

  MapMask() : PostEffectsBase({"varnel/imageeffect/map_mask"}) {}

  // For the map that is loaded. It draws from now on, until Clear.
  void Init(const Setup& setup, const TerrainAreaEffectParam& param);
  void Clear();
  void SetParams(const TerrainAreaEffectParam& param);
  void UpdateAreaTex(Texture* tex);
  // Gives the material the fields as they are now.
  void UpdateParam();
  // None unless it draws. For its keywords "Vanish_Effect" and "TestDepthOnly", and the values of a vanishing.
  Material* GetMaterial() const { return HasMaterials() ? &material() : nullptr; }

  float fog1DistSpeedX = -0.02f, fog1DistSpeedY = 0.02f, fog2DistSpeedX = 0.02f, fog2DistSpeedY = 0.02f;
  float testEdgeCoe = 1;
  Color GroudColor{1, 0, 0, 1};
  float groudSpeedAngle = -120, groudSpeedVal = 0.04f, groudScaleX = 45, groudScaleY = 45, groudCoe = 0;
  Ref<Texture> texMapMask, texNoise, texCloud, texGroud;

  // How the fog of an area vanishes, and how the camera rises meanwhile: for whoever plays that.
  float vanishDuration = 3, fogAttenCoe = 1.2f, terrainGroundAttenCoe = 1.2f, vanishAngleTimeScale = 60;
  float fog1VanishSpeedAngle = -41, fog1VanishSpeedAngleWave = 29, fog1VanishSpeedValBegin = 0.24f;
  float fog1SpeedTimeScale = 0, fog1VanishSpeedCoe = 0.01f;
  float fog2VanishSpeedAngle = 0, fog2VanishSpeedAngleWave = 0, fog2VanishSpeedValBegin = 0;
  float fog2SpeedTimeScale = 0, fog2VanishSpeedCoe = 0.01f;
  float cameraDepthDelta = 4.2f, cameraAscentPercent = 0.315f, cameraAscentCoe = 0.55f, cameraDeclineCoe = 2;

  bool filtersImage() const override { return isSupported && m_bInited; }
  void onEnabled() override;
  static void describe(ClassOf<MapMask>& c);

 private:
  bool NeedsDepth() const override { return !mbSupportCustomDepthTex; }
  void Filter(RenderTexture& source, RenderTexture* destination) override;
  void MakeMaterial();
  void UpdateCamere();
  void UpdateAllTexture();

  bool m_bInited = false, mbSupportCustomDepthTex = false, m_bTransparentTerrain = false;
  Vec2 m_mapSize;
  float m_ground = 0;
};

}  // namespace client
