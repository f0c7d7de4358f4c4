// TerrainAreaVanishEffect: lets the fog over an area that opens fade and blow away, while the camera rises and sinks
// again. How it does so stands in the fields of the MapMask.
#pragma once

#include <optional>

#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/object/ref.h"

namespace client {

class MapMask;

class TerrainAreaVanishEffect {
 public:
  // For what is green in the fog's mask. It takes the place of one that runs, but a camera that rises goes on.
  void StartVanish(MapMask& fog, bool bUseCameraEffect, bool bUseFogVanishSpeedEffect);
  void Update(float dTime);
  // Ends it, and lets the camera sink at once. Where that looks is never changed.
  void Clear();
  bool IsVanishing() const { return mbVanishing; }
  // How far the main camera sees when it doesn't rise; none while it doesn't.
  std::optional<float> UsualFar() const { return m_farClip; }

 private:
  void UpdateCamera(const MapMask& fog, float progress);
  void EndCamera();
  Vec4 CalcSpeed(float seconds) const;

  bool mbVanishing = false;
  Ref<MapMask> mMapMask;
  float mVanishBeginTime = 0, mVanishDurationMs = 3000;
  bool mbUseFogVanishSpeedEffect = true;
  Vec4 mvVanishCoeBegin, mvFogUVPos, mvFogSpeedLast;  // the last two of both layers

  float m_cameraBeginTime = 0;
  std::optional<float> m_farClip;  // the camera's, before it rose, or as somebody has set it since
  float m_farNow = 0;              // as the rise has set it
};

}  // namespace client
