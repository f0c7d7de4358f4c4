// TerrainAreaEffectManager: which areas of the current map are open to the player. The locked ones lie under fog, and
// ways avoid them.
//
//   TerrainAreaEffectManager& areas = *TerrainAreaEffectManager::Inst();
//   areas.SetAreaStates(0b0111, 0, 0, 0);          // once the map is loaded: all from 3 on are locked
//   areas.SetAreaState(3, true, true, true);       // its fog vanishes
//
// The fog begins with the first of these calls on a map that has areas, as soon as its textures have come. Area 0 never
// has any. Main thread only.
#pragma once

#include <array>
#include <bitset>
#include <memory>
#include <optional>
#include <vector>

#include "core/config/Enumerations.h"
#include "core/frame/Singleton.h"
#include "platform/object/ref.h"

namespace client {

class CustomDepthTexture;
class MapMask;
struct TerrainAreaEffectParam;
class TerrainAreaEffectTextureMgr;
class TerrainAreaVanishEffect;

class TerrainAreaEffectManager : public SingletonOf<TerrainAreaEffectManager> {
 public:
  static constexpr uint32_t cMaxAreaCount = 128;
  TerrainAreaEffectManager();
  ~TerrainAreaEffectManager() override;

  // --- The areas. Those from 128 on are always open.

  // A bit for each, set when it is open.
  void SetAreaStates(uint32_t state0, uint32_t state1, uint32_t state2, uint32_t state3);
  // While the fog of one that opens vanishes the camera may rise, and the fog may blow away.
  void SetAreaState(int32_t areaIdx, bool bOpen, bool bUseFogVanishCameraEffect, bool bUseFogVaniseSpeedEffect);
  bool GetAreaIsLock(int32_t areaIdx) const {
    return uint32_t(areaIdx) < cMaxAreaCount && !(mAreaStates[size_t(areaIdx >> 5)] >> (areaIdx & 31) & 1);
  }
  // What the main camera's far plane is when the rise is over; none while it doesn't rise.
  std::optional<float> GetUsualFar() const;
  // Opens all and ends the fog, as leaving the map does.
  void Clear();

  // --- The fog. Either switch clears all when it is turned off; the first also begins the fog when turned on.

  bool Enable() const { return mbEnable; }
  void setEnable(bool on);
  bool UseTerrainAreaEffect() const { return mbUse; }
  void setUseTerrainAreaEffect(bool on);
  void SetEffectParams(const TerrainAreaEffectParam& param);
  void ResetEffectParams();
  // What draws it in the main or the cutscenes' world; none while nothing does.
  MapMask* GetWorldMapMaskScript(eWorldType world) const;

  // For cutscenes that show it too.
  void StartAreaEffect_CutScene();
  void ClearForCutScene() { ClearWorld(m_cutScene); }

  // What keeps the depth of that world's camera in a texture, where the device can. It works only while there is fog.
  CustomDepthTexture* TryCreateWorldCustomDepthTex(eWorldType world) const;
  bool IsSupportCustomDepthTex() const { return mbEnableCustomDepthTex && mbSupportCustomDepthTex; }
  // The scripts name the maps whose ground leaves no depth, when the fog first begins.
  bool IsTransparentMap(int32_t mapId) const;

  // Shows the depth in place of the picture; starts anew with the camera's own depth, or ours.
  void Debug_TestDepthOnly(bool on) const;
  void Debug_EnableCustomDepth(bool on);

  void InitSingleton() override;
  void UnInitSingleton() override;
  void SingletonUpdate(float fTime, float fDTime) override;

 private:
  struct TerrainAreaEffectScript {
    const eWorldType world;
    bool started = false;
    bool awaitsMap = false;       // it was to start, but there are no areas yet
    Ref<MapMask> mCurPostEffect;  // none until the textures are there
    Ref<CustomDepthTexture> mCustomDepth;
  };
  bool CheckSupport();
  void Start(TerrainAreaEffectScript& script);
  void OnAllNeededTexLoaded();
  void InitMapMaskEffect(TerrainAreaEffectScript& script);
  void UpdateMask();
  void ClearWorld(TerrainAreaEffectScript& script);

  std::array<uint32_t, 4> mAreaStates{~0u, ~0u, ~0u, ~0u};
  std::bitset<256> m_opening;  // those of this frame: their fog vanishes together
  bool mbSupport = false, mbUse = true, mbEnable = true;
  bool mbEnableCustomDepthTex = true, mbSupportCustomDepthTex = true;
  TerrainAreaEffectScript m_main{eWorldType::eTrueWorld}, m_cutScene{eWorldType::eCutSceneWorld};
  std::optional<std::vector<int32_t>> mTransparentMapID;
  const std::unique_ptr<TerrainAreaEffectParam> mMapMaskParams;
  const std::unique_ptr<TerrainAreaEffectTextureMgr> mTextureMgr;
  const std::unique_ptr<TerrainAreaVanishEffect> mAreaVanishEffect;
};

}  // namespace client
