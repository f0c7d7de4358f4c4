/*
 * Keeps a bit for each area of the map and has a post effect draw fog over the locked ones. A
 * change to the bits leads to Start, which waits until the scene has areas and then until the
 * textures are loaded; InitMapMaskEffect does the rest. The main and the cutscenes' world have
 * their own script state but share the bits, the mask and the parameters. SingletonUpdate runs the
 * vanishing and retries a main fog that could not begin. Clear ends both fogs and sets all areas
 * open.
 */
#include "scene/areas/TerrainAreaEffectManager.h"

#include <algorithm>

#include "core/config/GlobalConfig.h"
#include "core/log/CLog.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "platform/base/log.h"
#include "platform/gfx/device/capabilities.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"
#include "render/RenderSingleton.h"
#include "render/post/CustomDepthTexture.h"
#include "render/post/MapMask.h"
#include "render/post/PostEffectSingleton.h"
#include "scene/SceneSingleton.h"
#include "scene/areas/TerrainAreaEffectTextureMgr.h"
#include "scene/areas/TerrainAreaVanishEffect.h"

namespace client {

static constexpr ePostEffectType kFog = ePostEffectType::eMapMask;

TerrainAreaEffectManager::TerrainAreaEffectManager()
    : SingletonOf(true, eSingletonInitDeclare::eTerrainAreaEffectManager, eSingletonDeclare::eTerrainAreaEffectManager),
      mMapMaskParams(std::make_unique<TerrainAreaEffectParam>()),
      mTextureMgr(std::make_unique<TerrainAreaEffectTextureMgr>([this] { OnAllNeededTexLoaded(); })),
      mAreaVanishEffect(std::make_unique<TerrainAreaVanishEffect>()) {}
// Defined here because the unique_ptrs need complete types, which the header only declares.
TerrainAreaEffectManager::~TerrainAreaEffectManager() = default;

void TerrainAreaEffectManager::InitSingleton() { mbSupport = CheckSupport() && GlobalConfig::Is3DGame(); }
void TerrainAreaEffectManager::UnInitSingleton() { Clear(); }
void TerrainAreaEffectManager::SingletonUpdate(float, float fDTime) {
  // SetAreaState fills this between two updates. The green already painted stays in the mask until
  // the next UpdateMask, so a running vanish keeps its shape.
  m_opening.reset();
  mAreaVanishEffect->Update(fDTime);
  // What is locked may be known before the map is there.
  if (m_main.awaitsMap && mAreaStates != std::array{~0u, ~0u, ~0u, ~0u}) Start(m_main);
  // A script that has closed the effect may open it again.
  if (m_main.started && !m_main.mCurPostEffect && mTextureMgr->AllTexLoaded() &&
      PostEffectSingleton::Inst()->GetPostEffect(m_main.world, kFog))
    InitMapMaskEffect(m_main);
}

// Without image effects or a depth target there is no fog at all, since Start then refuses.
// Without DefaultHDR only the custom depth texture is given up.
bool TerrainAreaEffectManager::CheckSupport() {
  const bool filters = graphicsCapability("supportsImageEffects") == "True";
  if (!filters || !supports(TargetFormat::Depth)) {
    CLog::Info(filters ? "Not support DepthTex" : "Not support ImageEffects");
    return mbSupportCustomDepthTex = false;
  }
  mbSupportCustomDepthTex = supports(TargetFormat::DefaultHDR);
  CLog::Info(mbSupportCustomDepthTex ? "Support CustomDepthTexture" : "Not Support CustomDepthTexture , DefaultHDR");
  return true;
}

// The areas

void TerrainAreaEffectManager::SetAreaStates(uint32_t state0, uint32_t state1, uint32_t state2, uint32_t state3) {
  const std::array states{state0, state1, state2, state3};
  // The exchange stores the new bits and yields the old ones, so giving the same states again
  // neither repaints the mask nor begins the fog.
  if (std::exchange(mAreaStates, states) == states) return;
  Start(m_main);
  UpdateMask();
}

void TerrainAreaEffectManager::SetAreaState(int32_t areaIdx, bool bOpen, bool bUseFogVanishCameraEffect,
                                            bool bUseFogVaniseSpeedEffect) {
  // The cast makes a negative index huge, so it fails the range test. Opening changes something
  // only if the area is locked, and locking only if it is open.
  const bool changes = uint32_t(areaIdx) < cMaxAreaCount && bOpen == GetAreaIsLock(areaIdx);
  // Area 37 is bit 5 of word 1, as 37 >> 5 is 1 and 37 & 31 is 5.
  if (changes) mAreaStates[size_t(areaIdx >> 5)] ^= 1u << (areaIdx & 31);
  Start(m_main);
  if (!changes) return;
  if (!bOpen || areaIdx == 0 || !m_main.mCurPostEffect) return UpdateMask();
  // Marked before the mask is painted, since UpdateMask puts these areas into green, which has to
  // be there when the vanishing starts.
  m_opening.set(size_t(areaIdx));
  UpdateMask();
  mAreaVanishEffect->StartVanish(*m_main.mCurPostEffect, bUseFogVanishCameraEffect, bUseFogVaniseSpeedEffect);
}

std::optional<float> TerrainAreaEffectManager::GetUsualFar() const { return mAreaVanishEffect->UsualFar(); }

void TerrainAreaEffectManager::Clear() {
  mAreaStates.fill(~0u);
  // The vanishing ends first, while its MapMask is still in place and the keyword can be switched
  // off.
  mAreaVanishEffect->Clear();
  ClearWorld(m_main);
  ClearWorld(m_cutScene);
  mTextureMgr->Clear();
}

// The fog

void TerrainAreaEffectManager::setEnable(bool on) {
  mbEnable = on;
  for (const eWorldType world : {m_main.world, m_cutScene.world})
    PostEffectSingleton::Inst()->SetAllowPostEffect(world, kFog, on);
  // Clear also forgets which areas are locked, so the states must be given again after the effect
  // was off.
  if (!on || !mbSupport) return Clear();
  Start(m_main);
}

void TerrainAreaEffectManager::setUseTerrainAreaEffect(bool on) {
  mbUse = on;
  if (!on) Clear();
}

void TerrainAreaEffectManager::SetEffectParams(const TerrainAreaEffectParam& param) {
  *mMapMaskParams = param;
  if (m_main.mCurPostEffect) m_main.mCurPostEffect->SetParams(param);
}
void TerrainAreaEffectManager::ResetEffectParams() { SetEffectParams({}); }

MapMask* TerrainAreaEffectManager::GetWorldMapMaskScript(eWorldType world) const {
  if (world == m_cutScene.world) return m_cutScene.mCurPostEffect.get();
  return world == m_main.world ? m_main.mCurPostEffect.get() : nullptr;
}

void TerrainAreaEffectManager::StartAreaEffect_CutScene() {
  m_cutScene.started = false;  // it may have another camera by now
  Start(m_cutScene);
}

void TerrainAreaEffectManager::Start(TerrainAreaEffectScript& script) {
  if (script.started || !mbSupport || !mbEnable || !mbUse) return;
  // With no areas yet, this mark lets SingletonUpdate try the main world again, once some area is
  // locked.
  script.awaitsMap = SceneSingleton::Inst()->GetTerrainAreaCount() <= 0;
  if (script.awaitsMap) return;
  // Set before loading, because OnAllNeededTexLoaded begins only scripts marked as started. A
  // second world that starts meanwhile joins the load in progress.
  script.started = true;
  mTextureMgr->AllTexLoaded() ? InitMapMaskEffect(script) : mTextureMgr->LoadDependentTex();
}

void TerrainAreaEffectManager::OnAllNeededTexLoaded() {
  // After an exception the fog begins all the same, with no map counted as transparent, and the
  // scripts are asked again after the next load. A list once received outlives Clear.
  try {
    if (!mTransparentMapID) mTransparentMapID = CsCallLuaMgr::Get_MapMask_TransparentMapID();
  } catch (const std::exception& e) {
    logException("asking for the maps with transparent ground", e);
  }
  for (TerrainAreaEffectScript* script : {&m_main, &m_cutScene})
    if (script->started) InitMapMaskEffect(*script);
}

void TerrainAreaEffectManager::InitMapMaskEffect(TerrainAreaEffectScript& script) {
  script.mCurPostEffect =
      as<MapMask>(PostEffectSingleton::Inst()->AddPostEffect(script.world, kFog).PostEffectScript());
  if (!script.mCurPostEffect) return;
  script.mCustomDepth = TryCreateWorldCustomDepthTex(script.world);
  if (script.mCustomDepth) script.mCustomDepth->setEnabled(true);
  // Painted before Init, since the mask texture doesn't exist until the first painting and AreaTex
  // would give null.
  UpdateMask();
  const SceneSingleton& scene = *SceneSingleton::Inst();
  script.mCurPostEffect->Init({.customDepth = IsSupportCustomDepthTex(),
                               .transparentTerrain = IsTransparentMap(scene.GetCurTerrainID()),
                               .area = mTextureMgr->AreaTex(),
                               .noise = mTextureMgr->NoiseTex(),
                               .cloud = mTextureMgr->CloudTex(),
                               .terrain = mTextureMgr->TerrainTex(),
                               .mapSize = Vec2(std::max(scene.GetMapSizeW(), 1), std::max(scene.GetMapSizeH(), 1)),
                               .ground = scene.GetHeight(eWorldType::eTrueWorld, 0, 0)},
                              *mMapMaskParams);
}

// Both worlds draw with the one texture.
void TerrainAreaEffectManager::UpdateMask() {
  if (!mTextureMgr->AllTexLoaded()) return;
  const SceneSingleton& scene = *SceneSingleton::Inst();
  TerrainAreaEffectTextureMgr::Locked locked;
  // Starting at 1 leaves bit 0 clear, so area 0 gets no fog. Areas 128 to 255, which a cell can
  // also name, stay clear too.
  for (int32_t area = 1; area < int32_t(cMaxAreaCount); ++area) locked[size_t(area)] = GetAreaIsLock(area);
  mTextureMgr->UpdateMapAreaTex({scene.GetMapSizeW(), scene.GetMapSizeH()}, scene.GetTerrainTypeDataBlock(), locked,
                                m_opening);
}

// With started false, textures that come late don't begin this fog again.
void TerrainAreaEffectManager::ClearWorld(TerrainAreaEffectScript& script) {
  script.started = script.awaitsMap = false;
  if (const Ref<MapMask> fog = std::exchange(script.mCurPostEffect, nullptr)) fog->Clear();
  if (const Ref<CustomDepthTexture> depth = std::exchange(script.mCustomDepth, nullptr)) depth->setEnabled(false);
  if (PostEffectSingleton* post = PostEffectSingleton::Inst()) post->RemovePostEffect(script.world, kFog);
}

CustomDepthTexture* TerrainAreaEffectManager::TryCreateWorldCustomDepthTex(eWorldType world) const {
  Camera* camera = RenderSingleton::Inst()->GetCamera(world);
  if (!camera || !IsSupportCustomDepthTex()) return nullptr;
  if (auto* known = camera->object().get<CustomDepthTexture>()) return known;
  auto& made = camera->object().add<CustomDepthTexture>();
  made.setEnabled(false);
  return &made;
}

bool TerrainAreaEffectManager::IsTransparentMap(int32_t mapId) const {
  return mTransparentMapID && std::ranges::count(*mTransparentMapID, mapId) > 0;
}

void TerrainAreaEffectManager::Debug_TestDepthOnly(bool on) const {
  if (Material* material = m_main.mCurPostEffect ? m_main.mCurPostEffect->GetMaterial() : nullptr)
    on ? material->enableKeyword("TestDepthOnly") : material->disableKeyword("TestDepthOnly");
}

void TerrainAreaEffectManager::Debug_EnableCustomDepth(bool on) {
  // InitMapMaskEffect reads the flag, so it is changed between a full stop and a new start. All
  // areas are open afterwards.
  setEnable(false);
  mbEnableCustomDepthTex = on;
  setEnable(true);
}

}  // namespace client
