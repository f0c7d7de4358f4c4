// Map: one map from the beginning of its load until it is left: its row, its scene file, what it shows, and its focus.
// 3D and 2D maps derive from it; what a kind of map doesn't offer throws AbstractMethodError.
//
// On the ground the second coordinate is z in 3D maps and y in 2D ones.
#pragma once

#include <memory>
#include <span>

#include "core/LeakTracker.h"
#include "core/containers/BetterList.h"
#include "platform/base/delegate.h"
#include "scene/maps/MapSoundWrapper.h"
#include "scene/maps/MapStrategy.h"

namespace client {

class LoadProcess;
class Resource;
class SceneCfgResource;

// Whether the scripts allow standing there.
using LogicCheck = Delegate<bool(float x, float z)>;
using MapPath = BetterList<Vec3>;

class Map : public LeakTracker, public std::enable_shared_from_this<Map> {
 public:
  // Half of what the screen shows, in units.
  static inline float s_fHalfW = 0, s_fHalfH = 0;

  Map();
  ~Map() override;

  // --- Its life

  // Begins the load, which Update carries on. The process, if there is one, stays the caller's.
  virtual bool LoadScene(MapRow row, LoadProcess* loadProcess, Vec3 position, LogicCheck logicCheck) { abstract(); }
  bool IsLoaded() const { return m_bSceneCfgLoaded; }
  // Its scene file is missing or damaged: it will never be loaded.
  bool IsFailed() const;
  // 0 to 1: of all that it shows, or only of the files that it needs to begin.
  float LoadPercentage(bool needResourcesLoadComplete);
  void ExpectLeap() {
    if (m_mapStrategy) m_mapStrategy->ExpectLeap();
  }
  float GetMapResourcePercent() { return m_mapStrategy ? m_mapStrategy->GetLoadPercent() : 0; }
  virtual void Update(float time, float dTime);
  virtual bool UnloadScene();
  void Destroy() override { UnloadScene(); }

  // --- What it is

  const MapRow& GetMapCsv() const { return m_mapCsv; }
  int32_t GetMapID() const { return m_mapCsv ? m_mapCsv->nMapID : 0; }
  int32_t GetMapSizeW() const { return m_mapCsv ? m_mapCsv->iSize_W : 0; }
  int32_t GetMapSizeH() const { return m_mapCsv ? m_mapCsv->iSize_H : 0; }
  int32_t GetMapShadowState() const { return m_mapCsv ? m_mapCsv->iMapShadowState : 0; }
  bool IsOpenBloom() const { return m_mapCsv && m_mapCsv->uOpenBloom == 1; }
  bool IsOpenSSAO() const { return m_mapCsv && m_mapCsv->uOpenSSAO == 1; }
  SceneCfgBase* sceneConfig() const { return m_cfgBase.get(); }
  MapStrategy* strategy() const { return m_mapStrategy.get(); }
  // The objects of its entities that are there now.
  std::vector<SceneObject*> GetAllActiveObj() const {
    return m_mapStrategy ? m_mapStrategy->GetAllActiveObj() : std::vector<SceneObject*>();
  }
  int32_t GetActiveObjectCount() const { return int32_t(GetAllActiveObj().size()); }
  bool IsContainsObject() const { return GetActiveObjectCount() > 0; }

  // --- The ground

  float GetHeight(float x, float z) const { return m_mapStrategy ? m_mapStrategy->GetHeight(x, z) : 0; }
  virtual bool CanArriveInt(int32_t cellX, int32_t cellZ) { abstract(); }
  virtual bool CanArriveFloat(float x, float z) { abstract(); }
  virtual void SetDynamicBlock(int32_t blockId) { abstract(); }
  virtual void ClearDynamicBlock() { abstract(); }
  virtual eTerrainType GetTerrainTypeFast(float x, float z) const { abstract(); }
  virtual int32_t GetTerrainAreaIndex(float x, float z) const { abstract(); }
  virtual int32_t GetTerrainAreaCount() const { abstract(); }
  virtual std::span<const uint32_t> GetTerrainTypeDataBlock() const { abstract(); }
  virtual bool GetTerrainExtendInt(int32_t x, int32_t z, int32_t extendType) const { abstract(); }
  virtual uint32_t GetTerrainExtendType(int32_t x, int32_t z) const { return 0; }

  // --- Ways; their points are appended

  virtual bool FindLinePath(float x0, float z0, float x1, float z1, Vec3& lastPoint) { abstract(); }
  virtual bool FindPath(float x0, float z0, float x1, float z1, MapPath& path, int32_t maxSteps) { abstract(); }
  virtual bool FindLimitedPath(float x0, float z0, float x1, float z1, MapPath& path, int32_t maxSteps) { abstract(); }
  virtual bool FindRoadPath(float x0, float z0, float x1, float z1, MapPath& path) { abstract(); }
  // A point near the goal on which one can stand, as that map says; the start when there is none.
  virtual Vec3 GetNearGrid(Map& map, float x0, float z0, float x1, float z1);

  // --- The view

  // Kept half a screen within the map.
  virtual void SetFocus(float x, float y, float z);
  virtual void SetFocusOffset(float x, float y, float z);
  Vec3 GetFocus() const { return m_focus; }
  // As it was told, also at the map's edge: grass, triggers and weather follow it.
  Vec3 GetFocusPoint() const { return m_focusPoint; }
  virtual void GetFocusLimit(float x, float y, Vec3& limited) const;
  virtual void SetHalfWH(float w, float h) { abstract(); }
  // From a point of the screen.
  virtual bool RayMap(float x, float y, Vec3& worldPos, Rect& worldRect) { abstract(); }
  virtual bool StagePosToWorldPos(float x, float y, Vec3 worldPos, Rect rect) { abstract(); }
  virtual bool WorldPosToStagePos(float x, float y, Vec3 stagePos, Rect rect) { abstract(); }
  virtual void QLevelChange() {}

  // --- Its music

  void InCutScene(bool in);
  void StopCurMusic() { m_curMapSound.reset(); }

 protected:
  // Each frame while it loads, and once it is loaded.
  virtual void _CalLoadProcess() { abstract(); }
  virtual void _UpdateMapEntity() { abstract(); }
  void _UpdateMapSound();

  // Asks for the row's scene file, which is read into this one when it has come, and for the row's preloads.
  void _LoadSceneConfig(std::unique_ptr<SceneCfgBase> cfg);
  void _AddPreloads();
  // The file is read, and no preload is on its way.
  bool _HasFiles();

  // The first point on which one can stand, going back from the goal in units. Never the start, nor the map's corner.
  std::optional<Vec2> _LastFreePoint(Map& map, Vec2 start, Vec2 goal);
  int32_t _TransPositionToGridX(float x) const;
  int32_t _TransPositionToGridY(float z) const;

  MapRow m_mapCsv;
  LoadProcess* m_loadProcess = nullptr;
  LogicCheck m_logicCheck;
  std::unique_ptr<SceneCfgBase> m_cfgBase;
  std::unique_ptr<MapStrategy> m_mapStrategy;
  std::optional<MapSoundWrapper> m_curMapSound;
  bool m_bSceneCfgLoaded = false;  // and its scene is built
  bool m_bFoucsChange = false;
  int32_t m_iLoadedDelay = 0;
  Vec3 m_focus, m_focusPoint, m_focusOffset;

 private:
  [[noreturn]] static void abstract() { throw AbstractMethodError(); }
  void _OnSceneConfigLoaded(const std::shared_ptr<Resource>& resource);
  Vec2 withinMap(float x, float z) const;

  std::shared_ptr<SceneCfgResource> m_rescfg;
};

}  // namespace client
