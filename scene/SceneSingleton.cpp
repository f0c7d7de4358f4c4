/*
 * Carries out map changes in two steps and passes questions about the ground, ways and view on to
 * the current map. Go only notes what is wanted; the next SingletonUpdate unloads the old map,
 * begins the new load and makes that map active. A load that fails ends in fail, which forgets the
 * map before it tells the listeners. Most queries run through ask, which copes with a missing map.
 * InitSingleton has to come first, since it makes the map manager and hooks this object into
 * PhysicsWorld, and UnInitSingleton undoes both.
 */
#include "scene/SceneSingleton.h"

#include "components/picking/PhysicsWorld.h"
#include "core/LDebug.h"
#include "core/Records.h"
#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "core/tables/CsvWrapperManager.h"
#include "platform/base/log.h"
#include "platform/base/math.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"
#include "resources/LoadProcess.h"
#include "scene/areas/TerrainAreaEffectManager.h"
#include "scene/flat/SceneSingleton2D.h"
#include "scene/maps/MapCsv.h"
#include "scene/maps/MapManager.h"
#include "scene/maps/SceneSingleton3D.h"

namespace client {

// What a map answers; without one 0, false or nothing.
template <class Query, class... A>
static auto ask(Map* map, Query query, A&&... arguments) {
  using Answer = decltype((map->*query)(arguments...));
  // Answer() is a zero, false, null or empty value, and is also valid when the method returns
  // void, so one helper serves questions and commands alike.
  if (!map) return Answer();
  const std::shared_ptr<Map> held = map->shared_from_this();  // scripts that it calls may unload it
  // The arguments go on as lvalues, so methods that fill in a path or a point write to the
  // caller's own object.
  return (map->*query)(arguments...);
}

std::unique_ptr<SceneSingleton> SceneSingletonLoader::CreateSceneSingleton() {
  if (GlobalConfig::Is3DGame()) return std::make_unique<SceneSingleton3D>();
  return std::make_unique<SceneSingleton2D>();
}

SceneSingleton::SceneSingleton()
    : SingletonOf(true, eSingletonInitDeclare::eSceneSingleton, eSingletonDeclare::eSceneSingleton) {}
SceneSingleton::~SceneSingleton() = default;

void SceneSingleton::describe(ClassOf<SceneSingleton>& c) {
  c.name("SceneSingleton").open("Inst", &Inst);
  c.open("DuWuAstartCase", &SceneSingleton::DuWuAstartCase).open("useLogicCheck", &SceneSingleton::useLogicCheck);
  FOR_SCRIPTS(UnloadSceneByID, UnloadCurrentScene, ClearSceneState, RunSceneOninitCallback, GetCurTerrainID, IsLoaded,
              IsCurActiveSceneLoaded, LoadPercentage, GetMapResourcePercent, GetMapSizeW, GetMapSizeH,
              GetMapShadowState, GetActiveObjectCount, IsContainsObject, InCutScene, GetHeight, GetHeightWorld,
              GetTerrainTypeFast, GetTerrainAreaIndex, GetTerrainAreaCount, GetTerrainExtendXZ, GetTerrainExtendType,
              CanArrive, CanArriveByPos, CanArriveByPosXYZ, SetDynamicBlock, ClearDynamicBlock, CheckIsDuWu, SetFocus,
              SetFocusXZ, SetFocusXY, GetFocus, SetFocusOffset, SetFocusOffsetXZ, SetFocusOffsetXY, GetCurMouseMapPos,
              GetCurScreenRect, ClipPosToWorldPos, WorldPosToClipPos, GetCurMap, GetPath, GetLimitedAStarPath,
              GetTerrainTypeDataBlock, GetAllActiveObj);
  // The XY names lead to the same methods as the XZ ones, with the second coordinate passed on
  // unchanged.
  c.msg("CanArriveXY", &SceneSingleton::CanArrive).msg("GetTerrainExtendXY", &SceneSingleton::GetTerrainExtendXZ);
}

void SceneSingleton::InitSingleton() {
  // This and InitObjectFactroy are pure virtual, so they are called here and not in the
  // constructor, where the derived class doesn't exist yet.
  m_mapMgr = _CreateMapManager();
  if (GlobalConfig::s_EngineMode == 0) CsvWrapperManager::Inst()->AddCSVCreate(eAllCSV::eMap, "map", MapCsv::CreateCSV);
  InitPhysicsWorld();
  InitObjectFactroy();
}

void SceneSingleton::InitPhysicsWorld() {
  using S = SceneSingleton;
  // The hooks call back into this object, so they must not outlive it; UnInitSingleton empties
  // them.
  PhysicsWorld::s_GetHeight = bind<&S::GetHeight>(this);
  PhysicsWorld::s_GetPath = bind<&S::FindPath>(this);
  PhysicsWorld::s_GetPathExtended = nullptr;
  PhysicsWorld::s_GetRoadPath = bind<&S::FindRoadPath>(this);
  PhysicsWorld::s_GetLinePath = bind<&S::FindLinePath>(this);
  // In spite of its name this hook answers whether a place can be reached, and CanArriveByPosXYZ
  // leaves y out of it.
  PhysicsWorld::s_is3D = bind<&S::CanArriveByPosXYZ>(this);
  PhysicsWorld::s_GetFocusLimit = bind<&S::GetFocusLimit>(this);
  PhysicsWorld::s_SetFocus2D = bind<&S::SetFocusXZ>(this);
  PhysicsWorld::s_SetFocusOffset = bind<&S::SetFocusOffset>(this);
  PhysicsWorld::s_IsActiveWorldInited = bind<&S::IsCurActiveSceneLoaded>(this);
  PhysicsWorld::s_RayMap = bind<&S::RayMap>(this);
  PhysicsWorld::s_GetHeightMap = nullptr;
}

void SceneSingleton::UnInitSingleton() {
  // The maps go first, while the map table and the PhysicsWorld hooks are still in place.
  m_mapMgr = nullptr;
  m_bNeedChangeMap = false;
  ClearSceneState();
  if (CsvWrapperManager* tables = CsvWrapperManager::Inst()) tables->RemoveCSV(eAllCSV::eMap);
  const auto clear = [](auto&... hooks) { ((hooks = nullptr), ...); };
  using P = PhysicsWorld;
  clear(P::s_GetHeight, P::s_GetPath, P::s_GetRoadPath, P::s_GetLinePath, P::s_is3D, P::s_isOneCell, P::s_GetFocusLimit,
        P::s_SetFocus2D, P::s_SetFocusOffset, P::s_IsActiveWorldInited, P::s_RayMap, P::s_GetHeightMap);
}

// Changing the map

bool SceneSingleton::Go(int32_t mapId, LoadProcess* loadProcess, Vec3 position) {
  // The map that is on its way would wait for ever for a process that was reset.
  const bool same = mapId == m_iCurSceneID;
  // So the process is reset for another map, or for the current one once it is loaded, but not
  // while that is still loading.
  if (loadProcess && (!same || IsCurActiveSceneLoaded())) loadProcess->ResetLoadProcess();
  // This also holds for a change that hasn't begun: a second Go to map 5 before the next update
  // returns false, and its position and process are not stored.
  if (same) {
    ask(GetCurMap(), &Map::ExpectLeap);
    return false;
  }
  if (m_bNeedChangeMap) LDebug::Warning("change map so fast, please hold on!");
  // The map to leave is asked of the manager, because m_iCurSceneID may name one that never began.
  // On map 3, Go(5) and then Go(7) before an update leave 3 here and 7 as the target, and 5 is
  // never loaded.
  m_iLastSceneID = ask(GetCurMap(), &Map::GetMapID);
  m_iCurSceneID = mapId;
  m_vTempLoadProcess = loadProcess;
  m_vPosition = position;
  m_bNeedChangeMap = true;
  return true;
}

void SceneSingleton::SingletonUpdate(float fTime, float fDTime) {
  if (!m_mapMgr) return;
  ask(GetCurMap(), &Map::Update, fTime, fDTime);
  // The change comes after the update, so the old map gets a last one, and the new map gets its
  // first in the next call.
  if (m_bNeedChangeMap) _GoOhterScene();
  // The flag is tested again because a listener to a failure may have called Go meanwhile. The
  // change then comes first, in the next update.
  if (!m_bNeedChangeMap && ask(GetCurMap(), &Map::IsFailed)) fail(GetCurMap()->GetMapID());
}

void SceneSingleton::_GoOhterScene() {
  // Cleared before anything else, so that a Go from within the load or the failure event stays
  // noted for the next update.
  m_bNeedChangeMap = false;
  m_mapMgr->UnloadScene(m_iLastSceneID);
  // UnloadSceneByID and ClearSceneState set the id to 0 but leave the flag, so the old map is
  // still unloaded and nothing takes its place.
  if (m_iCurSceneID == 0) return;  // it was given up before it began
  if (!LoadScene(m_iCurSceneID, m_vTempLoadProcess, m_vPosition)) return fail(m_iCurSceneID);
  m_mapMgr->SetActiveMap(m_iCurSceneID);
}

void SceneSingleton::fail(int32_t mapId) {
  LDebug::Error("LoadScene--" + toText(mapId) + " fail!");
  // This has to come before the event: it sets m_iCurSceneID back to 0, without which a listener's
  // Go to the same map would count as no change and return false.
  UnloadSceneByID(mapId);
  m_onSceneFailed(mapId);
}

bool SceneSingleton::LoadScene(int32_t mapId, LoadProcess* loadProcess, Vec3 position) {
  const MapRow row = MapCsv::Find(mapId);
  // m_iCurSceneID and the active map are not set here; _GoOhterScene does that for a change asked
  // for through Go.
  return row && m_mapMgr && m_mapMgr->LoadScene(row, loadProcess, position);
}

bool SceneSingleton::UnloadSceneByID(int32_t mapId) {
  if (m_mapMgr) m_mapMgr->UnloadScene(mapId);
  if (mapId == m_iCurSceneID) m_iCurSceneID = 0;
  return true;
}

bool SceneSingleton::UnloadCurrentScene() {
  m_iCurSceneID = 0;
  // A change that Go has noted is dropped too, or the next update would still carry it out.
  m_bNeedChangeMap = false;
  return m_mapMgr && m_mapMgr->UnloadCurrentScene();
}

void SceneSingleton::RunSceneOninitCallback() const { fireAll("after a scene was built", m_onSceneInit); }

bool SceneSingleton::IsLoaded(int32_t mapId) const { return m_mapMgr && m_mapMgr->IsLoaded(mapId); }
// Until a change is carried out this is still the old map, though m_iCurSceneID already names the
// new one.
Map* SceneSingleton::GetCurMap() const { return m_mapMgr ? m_mapMgr->GetCurMap() : nullptr; }
float SceneSingleton::GetMapResourcePercent() const { return ask(GetCurMap(), &Map::GetMapResourcePercent); }

float SceneSingleton::LoadPercentage(bool needResourcesLoadComplete) const {
  Map* map = GetCurMap();
  // Without these tests a progress bar would show the old map's finished value between Go and the
  // next update.
  const bool wanted = map && map->GetMapID() == m_iCurSceneID && !m_bNeedChangeMap;
  return wanted ? map->LoadPercentage(needResourcesLoadComplete) : 0;
}

// The map

int32_t SceneSingleton::GetMapSizeW() const { return ask(GetCurMap(), &Map::GetMapSizeW); }
int32_t SceneSingleton::GetMapSizeH() const { return ask(GetCurMap(), &Map::GetMapSizeH); }
int32_t SceneSingleton::GetMapShadowState() const { return ask(GetCurMap(), &Map::GetMapShadowState); }

std::vector<SceneObject*> SceneSingleton::GetAllActiveObj() const { return ask(GetCurMap(), &Map::GetAllActiveObj); }

void SceneSingleton::InCutScene(bool in) const {
  if (IsCurActiveSceneLoaded()) m_mapMgr->GetMap(m_iCurSceneID)->InCutScene(in);
}

void SceneSingleton::OnEngineQualityLevelChange(int32_t) {
  if (m_mapMgr) ask(m_mapMgr->GetMap(m_iCurSceneID), &Map::QLevelChange);
}

// The ground

float SceneSingleton::GetHeight(eWorldType world, float x, float z) const {
  return world == eWorldType::eTrueWorld ? GetHeightWorld(x, z) : 0;
}
float SceneSingleton::GetHeightWorld(float x, float z) const { return ask(GetCurMap(), &Map::GetHeight, x, z); }
eTerrainType SceneSingleton::GetTerrainTypeFast(float x, float z) const {
  return ask(GetCurMap(), &Map::GetTerrainTypeFast, x, z);
}
int32_t SceneSingleton::GetTerrainAreaIndex(float x, float z) const {
  return ask(GetCurMap(), &Map::GetTerrainAreaIndex, x, z);
}
int32_t SceneSingleton::GetTerrainAreaCount() const { return ask(GetCurMap(), &Map::GetTerrainAreaCount); }
std::span<const uint32_t> SceneSingleton::GetTerrainTypeDataBlock() const {
  return ask(GetCurMap(), &Map::GetTerrainTypeDataBlock);
}
bool SceneSingleton::GetTerrainExtendXZ(float x, float z, int32_t extendType) const {
  return ask(GetCurMap(), &Map::GetTerrainExtendInt, truncate(x), truncate(z), extendType);
}
uint32_t SceneSingleton::GetTerrainExtendType(float x, float z) const {
  return ask(GetCurMap(), &Map::GetTerrainExtendType, truncate(x), truncate(z));
}

// Walking

bool SceneSingleton::CanArrive(float x, float z) const { return ask(GetCurMap(), &Map::CanArriveFloat, x, z); }
void SceneSingleton::SetDynamicBlock(int32_t blockId) const { ask(GetCurMap(), &Map::SetDynamicBlock, blockId); }
void SceneSingleton::ClearDynamicBlock() const { ask(GetCurMap(), &Map::ClearDynamicBlock); }

bool SceneSingleton::CheckIsDuWu(float x, float y) const {
  const TerrainAreaEffectManager* areas = TerrainAreaEffectManager::Inst();
  const Map* map = GetCurMap();
  // An area count of 0 ends the check early, as do a missing map or area manager and a
  // DuWuAstartCase that is off.
  if (!DuWuAstartCase || !areas || !map || map->GetTerrainAreaCount() == 0) return false;
  // Half units are turned into whole ones, so 10 and 6 ask about 5 and 3. Area 0 never counts as
  // locked.
  const int32_t area = map->GetTerrainAreaIndex(x * 0.5f, y * 0.5f);
  return area != 0 && areas->GetAreaIsLock(area);
}

void SceneSingleton::SetLogicCheck(LogicCheck check) const {
  if (m_mapMgr) m_mapMgr->SetLogicCheck(std::move(check));
}

bool SceneSingleton::FindPath(float x0, float z0, float x1, float z1, Path& path) const {
  // The test looks at m_iCurSceneID, so while a change waits no way is sought on the old map,
  // unless the new one is already loaded.
  return IsCurActiveSceneLoaded() && ask(GetCurMap(), &Map::FindPath, x0, z0, x1, z1, path, INT32_MAX);
}

bool SceneSingleton::FindRoadPath(float x0, float z0, float x1, float z1, Path& path) const {
  return IsCurActiveSceneLoaded() && ask(GetCurMap(), &Map::FindRoadPath, x0, z0, x1, z1, path);
}

bool SceneSingleton::FindLinePath(float x0, float z0, float x1, float z1, Vec3& lastPoint) const {
  if (!m_mapMgr || !ask(m_mapMgr->GetMap(m_iCurSceneID), &Map::FindLinePath, x0, z0, x1, z1, lastPoint)) return false;
  // On success the point becomes the exact target and keeps only the height that the map gave. On
  // failure it is left as the map set it.
  lastPoint = {x1, lastPoint.y, z1};
  return true;
}

const SceneSingleton::Path& SceneSingleton::GetPath(float x0, float z0, float x1, float z1) {
  // FindPath appends, so points of the last answer would otherwise stand before the new ones.
  m_pathBuffer.Clear();
  FindPath(x0, z0, x1, z1, m_pathBuffer);
  return m_pathBuffer;
}

const SceneSingleton::Path& SceneSingleton::GetLimitedAStarPath(float x0, float z0, float x1, float z1, int32_t steps) {
  m_pathBuffer.Clear();
  ask(GetCurMap(), &Map::FindLimitedPath, x0, z0, x1, z1, m_pathBuffer, steps);
  return m_pathBuffer;
}

// The view

void SceneSingleton::SetFocus(float x, float y, float z) {
  if (!IsCurActiveSceneLoaded()) return;
  ask(GetCurMap(), &Map::SetFocus, x, y, z);
  // This comes after the focus is set, so that the values kept for GetCurMouseMapPos and
  // GetCurScreenRect belong to the new view.
  if (!RayMap(0, 0, m_vMouse2WorldMapPos, m_vCurScene2WorldRect))
    LDebug::Warning("当前地图px没有加载完成无法得px到对应范围");
}

Vec3 SceneSingleton::GetFocus() const { return ask(GetCurMap(), &Map::GetFocus); }
Vec3 SceneSingleton::GetFocusPoint() const { return ask(GetCurMap(), &Map::GetFocusPoint); }

void SceneSingleton::GetFocusLimit(float x, float y, Vec3& limited) const {
  if (IsCurActiveSceneLoaded())
    ask(GetCurMap(), &Map::GetFocusLimit, x, y, limited);
  else
    limited = {x, y, 0};
}

void SceneSingleton::SetFocusOffset(float x, float y, float z) const {
  const float scale = RenderConfig::ValildVisibleWidthtScale;
  // Only x and y are scaled: with a scale of 2, an offset of 4, 6, 1 becomes 2, 3, 1.
  ask(GetCurMap(), &Map::SetFocusOffset, x / scale, y / scale, z);
}

void SceneSingleton::OnReSize(float w, float h) {
  // Pixels become map units and are then halved: at 100 pixels a unit, a width of 1000 gives 5.
  if (m_mapMgr) m_mapMgr->SetHalfWH(w / RenderConfig::MapWidthPixel * 0.5f, h / RenderConfig::MapHeightPixel * 0.5f);
}

bool SceneSingleton::RayMap(float x, float y, Vec3& worldPos, Rect& worldRect) const {
  return ask(GetCurMap(), &Map::RayMap, x, y, worldPos, worldRect);
}
bool SceneSingleton::ClipPosToWorldPos(float x, float y, Vec3 worldPos, Rect rect) const {
  return ask(GetCurMap(), &Map::StagePosToWorldPos, x, y, worldPos, rect);
}
bool SceneSingleton::WorldPosToClipPos(float x, float y, Vec3 stagePos, Rect rect) const {
  return ask(GetCurMap(), &Map::WorldPosToStagePos, x, y, stagePos, rect);
}

}  // namespace client
