// LightSingleton: all lights of 3D games: one or two directional ones for each camera world, and 128 point lights. They
// are made at start and sleep until a scene uses them.
#pragma once

#include <array>

#include "core/frame/Singleton.h"
#include "platform/gfx/render/light.h"
#include "platform/object/scene_object.h"

namespace client {

class LightSingleton : public SingletonOf<LightSingleton> {
 public:
  static constexpr int32_t kPointLights = 128;

  LightSingleton();

  // Of the main world: for figures, and for the scene. Whoever uses one makes it directional.
  Light* GetModelDLight() const { return m_DLights[0].get(); }
  Light* GetSceneDLight() const { return m_DLights[1].get(); }
  // None has one of its own.
  Light* GetDLightByCullLayer(int32_t ecull) const { return nullptr; }
  // Lights one of the eight worlds: in the order of their lights, from the two above on.
  void SetUseCustomWorldDLight(int32_t nIndex, Vec3 vDir, const Color& col, float fInt, int32_t uWorldCullMask);

  // Numbers outside 0 to 127 mean the nearest one.
  Light* GetPointLight(int32_t idx) const;
  bool ActivePointLight(int32_t idx, bool bActive);
  // Of one that is switched on; false for others.
  bool SetPointLightInfo(int32_t idx, Vec3 vPos, float fRange, float fInt, const Color& col);
  static void CloseAllPoints();

  void InitSingleton() override;
  void UnInitSingleton() override;
  bool IsNeedCleanup() override { return false; }

 private:
  std::array<Ref<Light>, 8> m_DLights;
  std::array<Ref<Light>, kPointLights> m_PLights;
  Ref<SceneObject> m_LightRoot, m_LightDRoot, m_LightPRoot;
};

}  // namespace client
