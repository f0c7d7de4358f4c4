/*
 * The 3D kind of map. LoadScene asks for the files and makes the strategy, and _CalLoadProcess,
 * called each frame by Map::Update, builds the scene once they are there. The questions about the
 * ground are answered from the terrain data in the scene file, or with a neutral value while there
 * is none. The rest turns screen points into places on the floor and passes focus, quality and
 * head light on to the objects that show them.
 */
#include "scene/maps/Map3D.h"

#include "core/config/EngineQualitySet.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayLook.h"
#include "objects/displays/DisplayObjectVx.h"
#include "platform/base/rounding.h"
#include "render/RenderSingleton.h"
#include "resources/LoadProcess.h"
#include "resources/ResourceSingleton.h"
#include "scene/SceneSingleton.h"
#include "scene/areas/TerrainAreaEffectManager.h"
#include "scene/blocks/LightBlocks.h"
#include "scene/blocks/LookBlocks.h"
#include "scene/blocks/SceneCfg3D.h"
#include "scene/blocks/TerrainBlocks.h"
#include "scene/streaming/MapStrategy3D.h"
#include "scene/streaming/ScreenSceneObject.h"

namespace client {

// LoadScene puts a SceneCfg3D there, so the cast holds. Null before a load and after UnloadScene.
SceneCfg3D* Map3D::file() const { return static_cast<SceneCfg3D*>(m_cfgBase.get()); }

// Its life

bool Map3D::LoadScene(MapRow row, LoadProcess* loadProcess, Vec3 position, LogicCheck logicCheck) {
  // Taken before the early returns, so a call on a loaded map still exchanges the check.
  m_logicCheck = std::move(logicCheck);
  if (IsLoaded()) return true;
  if (!row || row->uSceneCfgResID == 0) return false;
  // A load that is still under way is ended first, which also drops its process; so the new one is
  // set only below.
  if (m_cfgBase) UnloadScene();
  ResourceSingleton::UnLoadUnRefResource();
  // Off during the load. _CalLoadProcess turns it on again at the end, or UnloadScene if the load
  // is broken off.
  EngineQualitySet::setEnableAutoQLevel(false);

  // The row and the process must be set before _LoadSceneConfig and _AddPreloads, which read them.
  m_mapCsv = std::move(row);
  m_loadProcess = loadProcess;
  m_iLoadedDelay = 0;
  m_focus = position;
  _LoadSceneConfig(std::make_unique<SceneCfg3D>(*m_mapCsv));
  _AddPreloads();
  SetFocus(s_fHalfW, 0, s_fHalfH);
  m_mapStrategy = std::make_unique<MapStrategy3D>(m_mapCsv);
  // After the strategy is made, as it sets the visibility of that one's grass.
  QLevelChange();
  return true;
}

void Map3D::_CalLoadProcess() {
  if (!_HasFiles()) return;
  if (file()->m_renderData->IsRead()) file()->m_renderData->Apply();
  if (file()->m_cameraBlendSkyboxData->IsRead()) file()->m_cameraBlendSkyboxData->Apply();
  m_mapStrategy->BuildTerrain(file());
  makePaths();
  // Only after terrain and paths are built: from here on IsLoaded is true and Map::Update runs the
  // scene.
  m_bSceneCfgLoaded = true;
  if (m_loadProcess) m_loadProcess->UnLoadResource();
  ObjectSingleton::Inst()->DisplayObjectPosDirty();
  EngineQualitySet::setEnableAutoQLevel(true);
  SceneSingleton::Inst()->RunSceneOninitCallback();  // last: a listener may unload the map
}

bool Map3D::UnloadScene() {
  // Must come before Map::UnloadScene, which clears both values that are tested here.
  if (m_cfgBase && !m_bSceneCfgLoaded) EngineQualitySet::setEnableAutoQLevel(true);
  m_AStart = nullptr;
  if (TerrainAreaEffectManager* areas = TerrainAreaEffectManager::Inst()) areas->Clear();
  SceneObjectMaskBridge::m_terrainRes.reset();
  // The handle is 0 before the object is deleted, so terrain() no longer looks for it.
  if (m_TerrainObject) ObjectSingleton::Inst()->_DeleteObject(std::exchange(m_TerrainObject, 0), true, true);
  return Map::UnloadScene();
}

// The ground

const TerrainTypeData* Map3D::types() const { return file() ? file()->m_terrainTypeData.get() : nullptr; }

eTerrainType Map3D::GetTerrainTypeFast(float x, float z) const {
  // Places are cut to whole units: x 12.7 asks for column 12.
  return types() ? types()->GetTerrainType(truncate(x), truncate(z)) : eTerrainType::eTT_None;
}
int32_t Map3D::GetTerrainAreaIndex(float x, float z) const {
  return types() ? types()->GetTerrainAreaIndex(truncate(x), truncate(z)) : 0;
}
int32_t Map3D::GetTerrainAreaCount() const { return types() ? types()->GetTerrainAreaCount() : 0; }
std::span<const uint32_t> Map3D::GetTerrainTypeDataBlock() const {
  return types() ? types()->m_uBlock : std::span<const uint32_t>();
}
bool Map3D::GetTerrainExtendInt(int32_t x, int32_t z, int32_t extendType) const {
  return types() && types()->GetTerrainExtendInfo(x, z, extendType) != 0;
}
uint32_t Map3D::GetTerrainExtendType(int32_t x, int32_t z) const {
  return types() ? types()->GetTerrainExtendType(x, z) : 0;
}

Texture2D* Map3D::GetHeightMap() const {
  return file() && file()->m_terrainHeightMap ? file()->m_terrainHeightMap->GetTexture() : nullptr;
}

// The view

bool Map3D::RayMap(float x, float y, Vec3& worldPos, Rect&) {
  const Camera* camera = RenderSingleton::Inst()->GetMainCamera();
  if (!camera || !m_mapCsv) return false;
  const Ray ray = camera->rayThrough({x, y});
  // A ray level with the floor never meets it, and dividing by its y would give a huge or infinite
  // distance. NaN is refused here too.
  if (!(std::abs(ray.direction.y) > 1e-8f)) return false;
  const float level = m_mapCsv->fDefaultLevelHeight;
  // From a height of 10 with a direction y of -0.5 and the floor at 0, this is -10 / -0.5 = 20.
  // The floor is taken as flat, so hills don't count.
  const float distance = (level - ray.origin.y) / ray.direction.y;
  if (distance < 0) return false;  // it leads away from the floor, as from a point in the sky
  worldPos = ray.origin + ray.direction * distance;
  // Set exactly, without the rounding of the line above.
  worldPos.y = level;
  return true;
}

TerrainObject* Map3D::terrain() const {
  auto* object = m_TerrainObject ? ObjectSingleton::Inst()->_GetObject<TerrainObject>(m_TerrainObject, true) : nullptr;
  // Null until the map is loaded and the object is ready, so callers needn't test either.
  return IsLoaded() && object && object->IsInited() ? object : nullptr;
}

void Map3D::SetHalfWH(float w, float h) {
  // Static, so these hold for every map and outlast this one.
  s_fHalfW = w;
  s_fHalfH = h;
  if (TerrainObject* object = terrain()) object->SetHalfWH(w, h);
  m_bFoucsChange = true;
}

void Map3D::_UpdateMapEntity() {
  // The offset is added only for the terrain object; GetFocus returns the focus without it.
  if (TerrainObject* object = terrain(); object && m_bFoucsChange)
    object->OnFoucsChange(m_focus.x + m_focusOffset.x, m_focus.z + m_focusOffset.z);
}

void Map3D::QLevelChange() {
  // There is no strategy before LoadScene has made one. Grass needs both the wish for it and a
  // quality level above 0.
  if (auto* scene = static_cast<MapStrategy3D*>(strategy()))
    scene->grass().SetGrassVisible(GrassManager::s_bWanted && EngineQualitySet::QLevel() > 0);
}

void Map3D::SetDisplayObjectHeadLight(uint32_t handle, bool on) const {
  DisplayObjectVx* display = ObjectSingleton::Inst()->GetDisplayObject(handle);
  if (!display || !file()) return;
  const SceneLight& light = *file()->m_sceneLightData;
  // The values are passed on even when the light is off. It is on only if both the caller and the
  // scene file say so.
  display->look().SetHeadLightData(light.m_position, light.m_color, light.m_range, light.m_intensity,
                                   on && light.m_enable);
}

}  // namespace client
