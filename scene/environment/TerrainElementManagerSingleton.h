// TerrainElementManagerSingleton: places the terrain elements of a 2D game, and gives those that are fog a picture of
// where the player can see. It is there when the game has the resource "terrainelement". Scripts give the element's
// number, its place, its turn in degrees and its sorting order:
//
//   local reflect = luaBridge.EngineBridge.CommonBridge
//   local bush = reflect.ReflectCall('TerrainElementManagerSingleton', 'CreateTerrainElementObject', 3, 12, 8, 0, 0, 1)
//   reflect.ReflectCall('TerrainElementManagerSingleton', 'DeleteTerrainElementObject', bush)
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
  // None for an unknown handle.
  std::shared_ptr<TerrainElementObject> GetTerrainElementObject(uint32_t handle) const;
  void DeleteTerrainElementObject(uint32_t handle);
  void ClearAllElement();
  // What the main camera would see of the layer eCustomWorld1, on white, in half the screen's size. It is drawn while
  // there is fog.
  RenderTexture* viewMask() const { return m_RenderTarget.get(); }

  void InitSingleton() override;
  void UnInitSingleton() override;
  void PrepareRender() override;
  void OnReSize(float w, float h) override;
  static void describe(ClassOf<TerrainElementManagerSingleton>& c);

 private:
  std::map<uint32_t, std::shared_ptr<TerrainElementObject>> m_MapAllTerrainElementObject;
  uint32_t m_CurrentTerrainElementID = 0;
  std::shared_ptr<TerrainElementResource> m_TerrainElementResource;
  Ref<Camera> m_Camera;
  Ref<RenderTexture> m_RenderTarget;
};

}  // namespace client
