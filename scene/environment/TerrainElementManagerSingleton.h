// TerrainElementManagerSingleton: places the terrain elements of a 2D game, and gives those that are fog a picture of
// where the player can see. The facade doesn't make it; a game that wants it does:
//
//   DataConfig::s_bStopPreLoadTerrainElementRes = false;     // the start loads their file
//   engine.AddSingleton(&elements);
//   const uint32_t bush = elements.CreateTerrainElementObject({.m_TerrainElementId = 3, .m_vPosition = at});
#pragma once

#include <map>

#include "core/frame/Singleton.h"
#include "platform/gfx/render/camera.h"
#include "scene/environment/TerrainElementObject.h"

namespace client {

class TerrainElementManagerSingleton : public SingletonOf<TerrainElementManagerSingleton> {
 public:
  TerrainElementManagerSingleton()
      : SingletonOf(true, eSingletonInitDeclare::eTerrainElementSingleton,
                    eSingletonDeclare::eTerrainElementSingleton) {}

  // Handles count from 1 and never come back; 0, with an error, for a number that the file lacks.
  uint32_t CreateTerrainElementObject(const TerrainElementRuntimeConfig& config);
  TerrainElementObject* GetTerrainElementObject(uint32_t handle);
  void DeleteTerrainElementObject(uint32_t handle) { m_MapAllTerrainElementObject.erase(handle); }
  void ClearAllElement() { m_MapAllTerrainElementObject.clear(); }
  // What the main camera would see of the layer eCustomWorld1, on white, in half the screen's size. It is drawn while
  // there is fog.
  RenderTexture* viewMask() const { return m_RenderTarget.get(); }

  void InitSingleton() override;
  void UnInitSingleton() override;
  void PrepareRender() override;
  void OnReSize(float w, float h) override;

 private:
  std::map<uint32_t, TerrainElementObject> m_MapAllTerrainElementObject;
  uint32_t m_CurrentTerrainElementID = 0;
  std::shared_ptr<TerrainElementResource> m_TerrainElementResource;
  Ref<Camera> m_Camera;
  Ref<RenderTexture> m_RenderTarget;
};

}  // namespace client
