/*
 * Animates the fog's material, and if wanted the main camera, for the time that the MapMask sets.
 * StartVanish records the starting values, Update works out each step from the time elapsed, and
 * Clear ends it, also when the time is over or the material is gone. The camera has its own start
 * time, and m_farClip holds a value just while it rises and sinks.
 */
#include "scene/areas/TerrainAreaVanishEffect.h"

#include <algorithm>
#include <cmath>

#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "platform/registry/registry.h"
#include "render/RenderSingleton.h"
#include "render/post/MapMask.h"

namespace client {

static constexpr char kKeyword[] = "Vanish_Effect";

static Camera* mainCamera() { return RenderSingleton::Inst() ? RenderSingleton::Inst()->GetMainCamera() : nullptr; }

void TerrainAreaVanishEffect::StartVanish(MapMask& fog, bool bUseCameraEffect, bool bUseFogVanishSpeedEffect) {
  Material* material = fog.GetMaterial();
  if (!material || !mainCamera()) return;
  mbVanishing = true;
  mMapMask = &fog;
  mVanishBeginTime = GlobalConfig::Time_Ms();
  mVanishDurationMs = fog.vanishDuration * 1000;
  // A camera already on its way keeps its start. With a duration of 3 s and a second vanish after
  // 1 s, it is back at 3 s and the fog ends at 4 s.
  if (bUseCameraEffect && !m_farClip) {
    m_cameraBeginTime = mVanishBeginTime;
    m_farClip = m_farNow = mainCamera()->farPlane;
  }
  mbUseFogVanishSpeedEffect = bUseFogVanishSpeedEffect;
  mvVanishCoeBegin = material->getVector("_Coe");
  mvFogUVPos = {};
  // CalcSpeed reads mMapMask, so that must be set by now.
  mvFogSpeedLast = CalcSpeed(0);
  material->enableKeyword(kKeyword);
  material->setVector("_VanishCoe", mvVanishCoeBegin);
  material->setVector("_FogVanishUVPos", mvFogUVPos);
}

void TerrainAreaVanishEffect::Update(float dTime) {
  if (!IsVanishing()) return;
  const float now = GlobalConfig::Time_Ms(), elapsed = now - mVanishBeginTime, progress = elapsed / mVanishDurationMs;
  Material* material = mMapMask ? mMapMask->GetMaterial() : nullptr;
  // Written as a negation so that NaN, which 0 / 0 gives for a zero duration, ends the effect too.
  if (!material || !(progress >= 0 && progress <= 1)) return Clear();

  const MapMask& fog = *mMapMask;
  if (m_farClip) UpdateCamera(fog, (now - m_cameraBeginTime) / mVanishDurationMs);
  const float ground = std::pow(1 - progress, fog.terrainGroundAttenCoe), air = std::pow(1 - progress, fog.fogAttenCoe);
  material->setVector("_VanishCoe", mvVanishCoeBegin * Vec4(ground, ground, air, air));
  if (!mbUseFogVanishSpeedEffect) return;
  const Vec4 speed = CalcSpeed(elapsed / 1000);
  // Moves by the mean of the last and the present speed: 2 and 4 over a dTime of 0.1 give 0.3.
  mvFogUVPos += (speed + std::exchange(mvFogSpeedLast, speed)) * dTime * 0.5f;
  material->setVector("_FogVanishUVPos", mvFogUVPos);
}

void TerrainAreaVanishEffect::UpdateCamera(const MapMask& fog, float progress) {
  constexpr float kLeastFarClip = 27;
  const float top = fog.cameraAscentPercent;
  Camera* camera = mainCamera();
  if (progress > 1) return EndCamera();
  if (fog.cameraDepthDelta <= 0 || top == 0 || !camera) return;
  // With a top of 0.4 and both exponents 1, the rise is half at progress 0.2 and half again at
  // 0.7, and 0 at 1. A top of 1 never reaches the second branch, so 1 - top is not 0 there.
  const float risen = progress <= top ? std::pow(progress / top, fog.cameraAscentCoe)
                                      : 1 - std::pow((progress - top) / (1 - top), fog.cameraDeclineCoe);
  const float rise = risen * fog.cameraDepthDelta;
  RenderSingleton::Inst()->SetCameraRise(rise);
  const float height = RenderConfig::CameraHeight, preset = RenderConfig::s_fDefaultCameraDis;
  const float usual = preset > 0 ? preset : height - rise;
  // A far plane other than the one set last came from elsewhere, and becomes the one to restore.
  // This has to be checked before the next line overwrites it.
  if (camera->farPlane != m_farNow) m_farClip = camera->farPlane;
  if (usual > 0) camera->farPlane = std::max(RenderConfig::s_farClipPlane * height / usual, kLeastFarClip);
  m_farNow = camera->farPlane;
}

// The first layer's wind is in x and y, the second's in z and w. At 0 seconds the sine is 0 and
// the cosine 1, so only the second layer starts turned by its wave.
Vec4 TerrainAreaVanishEffect::CalcSpeed(float seconds) const {
  const MapMask& f = *mMapMask;
  const auto wind = [seconds](float degrees, float begin, float timeScale, float coe) {
    const float angle = glm::radians(degrees);
    return (begin + timeScale * std::pow(seconds, coe)) * Vec2(std::cos(angle), std::sin(angle));
  };
  const float wave = glm::radians(f.vanishAngleTimeScale * seconds);
  return {wind(f.fog1VanishSpeedAngle + f.fog1VanishSpeedAngleWave * std::sin(wave), f.fog1VanishSpeedValBegin,
               f.fog1SpeedTimeScale, f.fog1VanishSpeedCoe),
          wind(f.fog2VanishSpeedAngle + f.fog2VanishSpeedAngleWave * std::cos(wave), f.fog2VanishSpeedValBegin,
               f.fog2SpeedTimeScale, f.fog2VanishSpeedCoe)};
}

void TerrainAreaVanishEffect::Clear() {
  if (!IsVanishing()) return;
  mbVanishing = false;
  if (Material* material = mMapMask ? mMapMask->GetMaterial() : nullptr) material->disableKeyword(kKeyword);
  EndCamera();
}

void TerrainAreaVanishEffect::EndCamera() {
  const std::optional<float> farClip = std::exchange(m_farClip, std::nullopt);
  if (!farClip || !mainCamera()) return;
  // Restores the far plane only if it is still the one the rise has set, so a value set elsewhere
  // survives.
  if (mainCamera()->farPlane == m_farNow) mainCamera()->farPlane = *farClip;
  RenderSingleton::Inst()->SetCameraRise(0);
  RenderSingleton::Inst()->UpdateMainCameraPos();
}

}  // namespace client
