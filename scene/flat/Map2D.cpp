/*
 * Takes a 2D map from its load through its frames to its unload, and answers questions about its
 * cells and view. LoadScene starts the files; Update calls _CalLoadProcess until they are there,
 * which builds the terrain and the paths. The next frame builds the extended data, and those after
 * it run the content. The focus is kept by MapFocusHandler2D, not by the map.
 */
#include "scene/flat/Map2D.h"

#include "core/config/EngineQualitySet.h"
#include "render/RenderSingleton.h"
#include "resources/LoadProcess.h"
#include "scene/SceneSingleton.h"
#include "scene/flat/MapFocusHandler2D.h"
#include "scene/flat/MapStrategy2D.h"
#include "scene/flat/SceneCfg2D.h"
#include "scene/flat/path/Path2D.h"

namespace client {

// The casts hold because LoadScene puts just these types there. Before a load both give null.
SceneCfg2D* Map2D::file() const { return static_cast<SceneCfg2D*>(m_cfgBase.get()); }
MapStrategy2D* Map2D::content() const { return static_cast<MapStrategy2D*>(strategy()); }
std::shared_ptr<SceneLayer2D> Map2D::layer() const { return content() ? content()->Layer() : nullptr; }

// Its life

bool Map2D::LoadScene(MapRow row, LoadProcess* loadProcess, Vec3, LogicCheck logicCheck) {
  m_logicCheck = std::move(logicCheck);
  if (IsLoaded()) return true;
  if (!row || row->uTerrainResID == 0 || row->uSceneCfgResID == 0) return false;
  // A load that hasn't finished is dropped first. That turns the automatic quality on again, so it
  // is turned off after this.
  if (m_cfgBase) UnloadScene();
  EngineQualitySet::setEnableAutoQLevel(false);

  m_mapCsv = std::move(row);
  m_loadProcess = loadProcess;
  m_iLoadedDelay = 0;
  _LoadSceneConfig(std::make_unique<SceneCfg2D>(*m_mapCsv));
  _AddPreloads();
  m_mapStrategy = std::make_unique<MapStrategy2D>(m_mapCsv);
  SetFocus(s_fHalfW, 0, s_fHalfH);
  MapFocusHandler2D::OnSceneChange(float(GetMapSizeW()), float(GetMapSizeH()));
  return true;
}

void Map2D::_CalLoadProcess() {
  if (!_HasFiles()) return;
  content()->BuildTerrain(file());
  MapFocusHandler2D::OnWindowResize();  // the camera has its size by now
  m_bSceneCfgLoaded = true;
  m_path2d = std::make_shared<Path2D>(*file(), m_logicCheck);
  if (m_loadProcess) m_loadProcess->UnLoadResource();
  EngineQualitySet::setEnableAutoQLevel(true);
  SceneSingleton::Inst()->RunSceneOninitCallback();  // last: a listener may unload the map
}

void Map2D::Update(float, float dTime) {
  if (!IsLoaded()) return _CalLoadProcess();
  // A frame of its own, in which the camera goes from the file's place to the player's.
  if (std::exchange(m_loaded, true))
    content()->Update(m_focusPoint, dTime);
  else
    content()->BuildExtentedData();
  _UpdateMapSound();
}

// Starts in the frame that builds the extended data, since Update has set m_loaded by then.
void Map2D::LateUpdate() {
  if (m_loaded) content()->LateUpdate();
}

bool Map2D::UnloadScene() {
  // LoadScene turned this off and _CalLoadProcess would turn it on again; a load that is broken
  // off has to do so here, while m_cfgBase still tells of it.
  if (m_cfgBase && !m_bSceneCfgLoaded) EngineQualitySet::setEnableAutoQLevel(true);
  m_loaded = false;
  m_path2d = nullptr;
  return Map::UnloadScene();
}

// The ground

Vec3 Map2D::TransGridToPosition(int32_t cellX, int32_t cellY) const {
  // The result is the cell's lower corner: cell 3 with blocks of 20 begins at 60.
  if (!m_mapCsv) return {};  // it isn't loaded
  return {float(cellX) * m_mapCsv->iBlockSize_X, float(cellY) * m_mapCsv->iBlockSize_Y, 0};
}

bool Map2D::GetTransparency(float x, float y) const {
  return file() && file()->m_transparentLayer->GetTransparency(_TransPositionToGridX(x), _TransPositionToGridY(y));
}

void Map2D::SetTransparency(float x, float y, bool trans) {
  if (file()) file()->m_transparentLayer->SetTransparency(_TransPositionToGridX(x), _TransPositionToGridY(y), trans);
}

// The view

void Map2D::SetFocus(float x, float y, float z) { MapFocusHandler2D::SetFocus(x, y, z); }
void Map2D::SetFocusOffset(float x, float y, float z) { MapFocusHandler2D::SetFocusOffset(x, y, z); }
void Map2D::GetFocusLimit(float x, float y, Vec3& limited) const {
  MapFocusHandler2D::GetFocusLimit(x, y, limited);
  // On a map that is smaller than the view the limits have changed places, and it would leap from one to the other.
  Vec3 least, most;
  // Infinite points yield the limits themselves. If the lower one is 10 and the upper one 2, the
  // focus is held at 6 on that axis, whatever was asked.
  MapFocusHandler2D::GetFocusLimit(-INFINITY, -INFINITY, least);
  MapFocusHandler2D::GetFocusLimit(INFINITY, INFINITY, most);
  for (int axis : {0, 1})
    if (least[axis] > most[axis]) limited[axis] = (least[axis] + most[axis]) / 2;
}

// The point is put on the map's plane, z = 0. Without a camera the answer is false and worldPos
// stays as it was.
bool Map2D::RayMap(float x, float y, Vec3& worldPos, Rect&) {
  const Camera* camera = RenderSingleton::Inst()->GetMainCamera();
  if (camera) worldPos = {Vec2(camera->screenToWorld({x, y, 0})), 0};
  return camera;
}

}  // namespace client
