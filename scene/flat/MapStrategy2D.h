// MapStrategy2D: turns the file of a 2D map into a running scene. The near entities come and go with the view, each
// below the node of its layer, and the background stays with the camera.
#pragma once

#include <optional>

#include "scene/flat/SceneCuller2D.h"
#include "scene/flat/SceneEntity2D.h"
#include "scene/flat/SceneLayer2D.h"
#include "scene/maps/MapStrategy.h"

namespace client {

class MapStrategy2D final : public MapStrategy {
 public:
  using MapStrategy::MapStrategy;

  // Makes no object yet.
  bool BuildTerrain(SceneCfgBase* sceneConfig) override;
  // Makes the background.
  void BuildExtentedData();
  // False until it is built.
  bool Update(Vec3 focus, float dTime) override;
  void LateUpdate();
  // Of the entities in view; what failed counts as there. 0 until it is known which those are.
  float GetLoadPercent() override;
  void ExpectLeap() override { m_streamed = false; }
  std::vector<SceneObject*> GetAllActiveObj() const override;
  void Destroy() override;

  const std::shared_ptr<SceneLayer2D>& Layer() const { return m_layer; }
  std::span<SceneEntity2D> entities() { return m_Entitys; }

 private:
  void CreateSceneEntity(SceneEntity2D& entity);
  static void DestroySceneEntity(SceneEntity2D& entity);
  void eachObject(auto visit) const;

  const std::shared_ptr<SceneLayer2D> m_layer = std::make_shared<SceneLayer2D>();
  Ref<Camera> m_camera;
  std::vector<SceneEntity2D> m_Entitys;
  std::optional<SceneEntity2D> m_backgroundEntity;
  std::optional<SceneCuller2D> m_culler;  // once it is built
  bool m_streamed = false;
};

}  // namespace client
