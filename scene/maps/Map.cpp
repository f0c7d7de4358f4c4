/*
 * Holds what all kinds of maps share: the load of the scene file, its progress and end, the focus,
 * and the search for a place to stand. _LoadSceneConfig asks for the file and _OnSceneConfigLoaded
 * reads it into m_cfgBase. Until m_bSceneCfgLoaded is set, Update only calls _CalLoadProcess of
 * the derived map; after that it runs the strategy, the entities and the music.
 */
#include "scene/maps/Map.h"

#include <cmath>

#include "core/LDebug.h"
#include "core/math/MathEx.h"
#include "platform/base/number.h"
#include "platform/gfx/render/warm_up.h"
#include "resources/LoadProcess.h"
#include "resources/ResourceSingleton.h"
#include "scene/blocks/SceneCfgBase.h"
#include "scene/maps/SceneCfgResource.h"

namespace client {

Map::Map() = default;
Map::~Map() = default;

// Loading

void Map::_LoadSceneConfig(std::unique_ptr<SceneCfgBase> cfg) {
  constexpr int32_t kWeight = 2;
  // Stored before the request, as _OnSceneConfigLoaded reads the file into it.
  m_cfgBase = std::move(cfg);
  const int32_t id = m_mapCsv->uSceneCfgResID;
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  if (resources.GetResourceType(id) == eResType::eSceneCfg) {
    resources.GetManager(eResType::eSceneCfg)->DropFailed(id);  // each journey is a new try
    if (m_loadProcess) m_loadProcess->AddNeedDownLoadResources(id, kWeight, false, "加载地图配置信息");
    m_rescfg = std::static_pointer_cast<SceneCfgResource>(
        resources.LoadResourceByID(id, bind<&Map::_OnSceneConfigLoaded>(this), kWeight));
  }
  if (!m_rescfg) return LDebug::Error("_LoadSceneConfig Error m_rescfg is null " + toText(id) + " ");
  // A resource that is loaded by now is read right here.
  if (m_rescfg->IsLoaded()) _OnSceneConfigLoaded(m_rescfg);
}

// Damage is only logged here. _HasFiles and IsFailed ask m_cfgBase itself how the reading went.
void Map::_OnSceneConfigLoaded(const ResourcePtr& resource) {
  if (!static_cast<SceneCfgResource&>(*resource).LoadSceneConfig(*m_cfgBase))
    LDebug::Error("a scene file is damaged: ", resource->GetOrgName());
}

void Map::_AddPreloads() {
  if (!m_loadProcess) return;
  // The shorter list counts: three numbers with two names load two resources. Numbers of 0 or
  // below are skipped.
  const size_t count = std::min(m_mapCsv->listPreLoadName.size(), m_mapCsv->listPreLoadId.size());
  for (const int32_t id : std::span(m_mapCsv->listPreLoadId).first(count))
    if (id > 0) m_loadProcess->AddNeedDownLoadResources(id, 1, false, "进去场景预加载资源");
}

bool Map::_HasFiles() {
  if (m_loadProcess) m_loadProcess->GetPercent();
  if (!m_cfgBase || !m_cfgBase->IsGood() || (m_loadProcess && !m_loadProcess->IsOver())) return false;
  // Reached only when the files are there. While anything is left to warm up, the map waits for
  // another frame.
  return warmUp(0.05) == 0;  // what the log-in left of the shaders' programs, as nobody plays yet
}

bool Map::IsFailed() const {
  // Without m_cfgBase no load has begun, which is no failure. A load that has ended without the
  // resource being loaded is one.
  return m_cfgBase && (m_cfgBase->m_loadError || !m_rescfg || (m_rescfg->IsLoadEnd() && !m_rescfg->IsLoaded()));
}

float Map::LoadPercentage(bool needResourcesLoadComplete) {
  constexpr int32_t s_iLoadedDelayCount = 3;
  if (needResourcesLoadComplete) return GetMapResourcePercent();
  // A file that can't be had holds the process up, but not the map.
  if (m_loadProcess) return (IsLoaded() ? 1 : m_loadProcess->m_Percent) * 0.97f;
  // Asking counts here: without a process the first three calls give 0.97, 0.98 and 0.99, later
  // ones 1.
  return m_iLoadedDelay < s_iLoadedDelayCount ? 0.97f + 0.01f * float(m_iLoadedDelay++) : 1;
}

bool Map::UnloadScene() {
  StopCurMusic();
  m_bFoucsChange = false;
  // The strategy ends before the scene file with which it works.
  if (m_mapStrategy) m_mapStrategy->Destroy();
  m_mapStrategy = nullptr;
  if (m_cfgBase) m_cfgBase->Destroy();
  m_cfgBase = nullptr;
  // _OnSceneConfigLoaded would write through m_cfgBase, which is gone by now, so the callback
  // given at the load is handed in along with the resource.
  if (m_rescfg)
    ResourceSingleton::Inst()->UnLoadResource(std::exchange(m_rescfg, nullptr), bind<&Map::_OnSceneConfigLoaded>(this));
  // Only a load that was broken off resets the process. It belongs to the caller, so here just the
  // pointer is dropped.
  if (m_loadProcess && !m_bSceneCfgLoaded) m_loadProcess->ResetLoadProcess();
  m_loadProcess = nullptr;
  m_bSceneCfgLoaded = false;
  return true;
}

// A frame

void Map::Update(float time, float dTime) {
  if (!IsLoaded()) return _CalLoadProcess();
  m_mapStrategy->Update(m_focusPoint, dTime);
  _UpdateMapEntity();
  _UpdateMapSound();
}

void Map::_UpdateMapSound() {
  // Starts the music in the first frame after the load, and anew in the frame after StopCurMusic.
  if (!m_curMapSound && IsLoaded())
    m_curMapSound.emplace(m_mapCsv->listSounds, m_mapCsv->fSoundIntelVal, m_mapCsv->fSoundBeingDelay);
}

void Map::InCutScene(bool in) {
  if (in && m_curMapSound) m_curMapSound->OnStop();
}

// The focus

Vec2 Map::withinMap(float x, float z) const {
  // On a map 512 wide with s_fHalfW at 16, x stays between 16 and 496, so 3 becomes 16.
  return {MathEx::ClampNumber(x, s_fHalfW, float(GetMapSizeW()) - s_fHalfW),
          MathEx::ClampNumber(z, s_fHalfH, float(GetMapSizeH()) - s_fHalfH)};
}

void Map::SetFocus(float x, float y, float z) {
  // Kept before the test below, since it must follow also where the clamped focus stands still: on
  // a map with s_fHalfW at 16, going from x 10 to 5 leaves m_focus at 16.
  m_focusPoint = {x, y, z};
  const Vec2 at = withinMap(x, z);
  if (MathConsts::NumberEqual(at.x, m_focus.x) && MathConsts::NumberEqual(at.y, m_focus.z)) return;
  m_focus = {at.x, y, at.y};
  m_bFoucsChange = true;
}

void Map::SetFocusOffset(float x, float y, float z) {
  m_focusOffset = {x, y, z};
  m_bFoucsChange = true;
}

void Map::GetFocusLimit(float x, float y, Vec3& limited) const { limited = {withinMap(x, y), limited.z}; }

// The ground

int32_t Map::_TransPositionToGridX(float x) const { return m_mapCsv ? truncate(x / m_mapCsv->iBlockSize_X) : 0; }
// With cells of 0.25, a z of 10.3 lies in cell 41.
int32_t Map::_TransPositionToGridY(float z) const { return m_mapCsv ? truncate(z / m_mapCsv->iBlockSize_Y) : 0; }

// Scripts may name any place; what lies that far out has no neighbour on the map.
static bool isFarOut(Vec2 start, Vec2 goal, Vec2 size) {
  // On a map of 512 by 512 the limit is 4096. The comparison is negated so that NaN counts as far
  // out too.
  return !(glm::distance(start, goal) + glm::length(goal) < 4 * (size.x + size.y));
}

std::optional<Vec2> Map::_LastFreePoint(Map& map, Vec2 start, Vec2 goal) {
  if (isFarOut(start, goal, Vec2(GetMapSizeW(), GetMapSizeH()))) return std::nullopt;
  const float length = glm::distance(start, goal);
  // From 0 to 10 this tries 10, 9 and so on down to 1. If start and goal are the same, the loop
  // doesn't run and nothing is divided by 0.
  for (float back = 0; back < length; ++back) {
    const Vec2 point = start + (goal - start) * (1 - back / length);
    if (!map.CanArriveFloat(point.x, point.y)) continue;
    return MathConsts::IsZero(point.x) && MathConsts::IsZero(point.y) ? std::nullopt : std::optional(point);
  }
  return std::nullopt;
}

Vec3 Map::GetNearGrid(Map& map, float x0, float z0, float x1, float z1) {
  const Vec2 start(x0, z0), goal(x1, z1), size(GetMapSizeW(), GetMapSizeH());
  if (isFarOut(start, goal, size)) return {x0, 0, z0};
  Vec2 near = _LastFreePoint(map, start, goal).value_or(start);

  // Then all around the goal, as far out as that point lies.
  const float reach = glm::distance(near, goal);
  // A square around the goal. Near the lower edge it begins at the goal itself, and at the upper
  // edge it is cut: with size 512, goal 510 and reach 8, dx ends before 2. If the goal is free,
  // reach is 0 and nothing is searched.
  const Vec2 from(x1 < reach ? 0 : -reach, z1 < reach ? 0 : -reach), to = glm::min(Vec2(reach), size - goal);
  float best = 2147483648.f;
  // Distances are compared squared and before the map is asked, which saves calls. Among equally
  // near points the first one found stays.
  for (float dx = from.x; dx < to.x; ++dx)
    for (float dz = from.y; dz < to.y; ++dz)
      if (dx * dx + dz * dz < best && map.CanArriveFloat(x1 + dx, z1 + dz)) {
        best = dx * dx + dz * dz;
        near = goal + Vec2(dx, dz);
      }
  return {near.x, 0, near.y};
}

}  // namespace client
