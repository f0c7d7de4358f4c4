/*
 * Keeps the loaded maps by number and moves the reference to the current one as they come and go.
 * A map enters the list only after it has accepted its row, and leaves it before it is destroyed,
 * so a lookup made during destruction doesn't find it.
 */
#include "scene/maps/MapManager.h"

#include "core/config/GlobalConfig.h"
#include "render/RenderSingleton.h"

namespace client {

bool MapManager::IsLoaded(int32_t mapId) const {
  const Map* map = GetMap(mapId);
  return map && map->IsLoaded();
}

bool MapManager::LoadScene(const MapRow& row, LoadProcess* loadProcess, Vec3 position) {
  std::shared_ptr<Map> map = m_mapMap.get(row->nMapID);
  if (!map) {
    map = _CreateMap();
    if (!map->LoadScene(row, loadProcess, position, m_check)) {
      // The refused map was never listed, and the map that was current stays so.
      map->Destroy();
      return false;
    }
    m_mapMap.set(row->nMapID, map);
  }
  // For a map already listed, loadProcess and position go unused.
  m_baseRef = map;
  return true;
}

void MapManager::SetActiveMap(int32_t mapId) {
  if (!GetMap(mapId)) return;
  m_baseRef = m_mapMap.get(mapId);
  RenderSingleton::Inst()->UpdateConfig();
}

bool MapManager::UnloadScene(int32_t mapId) {
  GlobalConfig::AutoGC();
  // This copy keeps the map alive until Destroy has run, after the list has let go of it.
  const std::shared_ptr<Map> map = m_mapMap.get(mapId);
  if (!map) return false;
  if (map == m_baseRef) m_baseRef = nullptr;
  m_mapMap.erase(mapId);
  map->Destroy();
  return true;
}

void MapManager::UnloadAllScene() {
  m_baseRef = nullptr;
  for (const auto& [id, map] : std::exchange(m_mapMap, {})) map->Destroy();
}

void MapManager::SetHalfWH(float w, float h) {
  Map::s_fHalfW = w;
  Map::s_fHalfH = h;
  if (m_baseRef) m_baseRef->SetHalfWH(w, h);
}

}  // namespace client
