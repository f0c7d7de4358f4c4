// MapStrategy: builds what a map shows from its scene file, keeps it up with the view, and tells how far that is.
#pragma once

#include <vector>

#include "core/Errors.h"
#include "platform/base/math.h"
#include "scene/maps/MAPCSV_STRUCT.h"

namespace platform {
class SceneObject;
}

namespace client {

class SceneCfgBase;

class MapStrategy {
 public:
  explicit MapStrategy(MapRow row) : m_mapcsv(std::move(row)) {}
  virtual ~MapStrategy() = default;

  // The file must outlive it. False when nothing could be built.
  virtual bool BuildTerrain(SceneCfgBase* sceneConfig) { throw AbstractMethodError(); }
  virtual bool Update(Vec3 focus, float dTime) { return true; }
  // Takes all of it out of the world, for good.
  virtual void Destroy();

  virtual float GetHeight(float x, float z) const { return m_mapcsv->fDefaultLevelHeight; }
  // 0 to 1. While there is nothing to show it stays 0, and after a while the log tells where the player stands.
  virtual float GetLoadPercent();
  // The player goes to another place of the map, whose view is to be loaded.
  virtual void ExpectLeap() {}
  virtual std::vector<SceneObject*> GetAllActiveObj() const { return {}; }

 protected:
  const MapRow m_mapcsv;
  // Entities whose objects were asked for, and whatever else it waits for: all, and those that are there.
  int32_t m_nTotalEntity = 0, m_nLoadedEntity = 0, m_extendTotalEntity = 0, m_extendLoadedEntity = 0;
  bool m_released = false;

 private:
  void reportEmptyView() const;
  int32_t m_frameCount = 0;  // calls of GetLoadPercent without entities
};

}  // namespace client
