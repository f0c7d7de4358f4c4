// MapStrategy3D: turns the file of a 3D map into a running scene. The far entities come at once; when lightmaps and
// grass are there too, the near ones begin to come and go with the view, and the triggers to answer the focus.
#pragma once

#include <optional>

#include "platform/base/ordered_map.h"
#include "scene/grass/GrassManager.h"
#include "scene/lights/SceneLightInnerChecker.h"
#include "scene/lights/SceneLighting.h"
#include "scene/maps/MapStrategy.h"
#include "scene/streaming/SceneQuadTreeCuller.h"

namespace client {

class EngineObject;
class SceneCfg3D;

class MapStrategy3D final : public MapStrategy {
 public:
  using MapStrategy::MapStrategy;

  bool BuildTerrain(SceneCfgBase* sceneConfig) override;
  // True once it streams.
  bool Update(Vec3 focus, float dTime) override;
  // Reaches 1 when the first view is whole; from then on one object is made in a frame. What failed counts as there.
  float GetLoadPercent() override;
  void ExpectLeap() override;
  std::vector<SceneObject*> GetAllActiveObj() const override;
  void Destroy() override;

  GrassManager& grass() { return m_grass; }

 private:
  std::vector<SceneEntity> toEntities(const EntityRecords& records, const std::vector<SceneEntityStaticInfo>& infos,
                                      bool far) const;
  void _UpdateExtendedResource();
  void countLoaded();

  bool _CreateSceneEntity(int32_t index, bool show, SceneEntity& entity);
  bool _DeleteSceneEntity(SceneEntity& entity);
  void _OnModelLoaded(SceneEntity& entity, ObjectWrapper& object);
  void _OnModelDestroy(SceneEntity& entity, ObjectWrapper& object);
  bool isNear(const SceneEntity& entity) const;

  SceneCfg3D* m_scenecfg = nullptr;  // once it is built
  std::vector<SceneEntity> m_listentitys, m_listFarEntitys;
  std::vector<SceneEntity*> m_loading;  // their objects aren't ready yet
  std::optional<SceneQuadTreeCuller> m_culler;
  std::optional<SceneLighting> m_lighting;
  OrderedMap<int32_t, SceneLightInnerChecker> m_lightProcess;  // by the near entities that are shown
  GrassManager m_grass;
  bool m_lightMapLoaded = false, m_planting = false, m_plantLoaded = false;
  int32_t m_unseen = 1;  // looks at the quadtree until the view is known
};

}  // namespace client
