// MapManager: holds the maps by their numbers, and knows the current one. 3D and 2D games each have their own kind.
#pragma once

#include "platform/base/ordered_map.h"
#include "scene/maps/Map.h"

namespace client {

class MapManager {
 public:
  virtual ~MapManager() { UnloadAllScene(); }

  // None when there is no such map. The current one may still be loading.
  Map* GetCurMap() const { return m_baseRef.get(); }
  Map* GetMap(int32_t mapId) const { return m_mapMap.get(mapId).get(); }
  int32_t GetCurTerrainID() const { return m_baseRef ? m_baseRef->GetMapID() : 0; }
  bool IsLoaded(int32_t mapId) const;

  // Begins to load it, unless it is there, and makes it the current one. False when the map refuses its row.
  bool LoadScene(const MapRow& row, LoadProcess* loadProcess, Vec3 position);
  // The same for one that is there; the main camera gets the values of RenderConfig.
  void SetActiveMap(int32_t mapId);
  // False when there was none.
  bool UnloadScene(int32_t mapId);
  bool UnloadCurrentScene() { return m_baseRef && UnloadScene(GetCurTerrainID()); }
  void UnloadAllScene();

  // For maps that are loaded from now on.
  void SetLogicCheck(LogicCheck check) { m_check = std::move(check); }
  void SetHalfWH(float w, float h);

 protected:
  virtual std::shared_ptr<Map> _CreateMap() = 0;

 private:
  std::shared_ptr<Map> m_baseRef;
  OrderedMap<int32_t, std::shared_ptr<Map>> m_mapMap;
  LogicCheck m_check;
};

}  // namespace client
