// SceneSingleton: the door to the world. It changes the map, and answers all that is asked about the current one.
//
//   SceneSingleton& scene = *SceneSingleton::Inst();
//   scene.Go(mapId, &process, position);            // happens in its next update
//   ...each frame:
//   bar.setProgress(scene.LoadPercentage(true));
//   if (scene.CanArrive(x, z)) stand(x, scene.GetHeightWorld(x, z), z);
//
// Without a map queries answer 0, false or nothing. On the ground the second coordinate is z in 3D games and y in 2D
// ones. Main thread only.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "core/config/Enumerations.h"
#include "core/containers/BetterList.h"
#include "core/frame/Singleton.h"
#include "platform/base/delegate.h"
#include "scene/maps/SceneEnums.h"

namespace platform {
template <class T>
class ClassOf;
class SceneObject;
}  // namespace platform

namespace client {

class LoadProcess;
class Map;
class MapManager;
using OnSceneInitializated = Delegate<void()>;

class SceneSingleton : public SingletonOf<SceneSingleton> {
 public:
  using Path = BetterList<Vec3>;
  ~SceneSingleton() override;

  // --- Changing the map

  // False for the map that is the current one, or is about to be; its view counts as loaded when that of the new place
  // is there. The process, if any, must outlive the map.
  bool Go(int32_t mapId, LoadProcess* loadProcess, Vec3 position);
  // Begins a load now, beside the maps that are there. False when the table has no usable row of that number.
  bool LoadScene(int32_t mapId, LoadProcess* loadProcess, Vec3 position);
  bool UnloadSceneByID(int32_t mapId);
  bool UnloadCurrentScene();
  void ClearSceneState() { m_iCurSceneID = m_iLastSceneID = 0; }

  // A map's scene was built; its objects are on their way.
  Event<void()> m_onSceneInit;
  void RunSceneOninitCallback() const;
  // A map has no row, or its file is missing or damaged. There is no map then, and Go may try it again.
  Event<void(int32_t mapId)> m_onSceneFailed;

  int32_t GetCurTerrainID() const { return m_iCurSceneID; }  // also of one that is about to be loaded
  bool IsLoaded(int32_t mapId) const;
  bool IsCurActiveSceneLoaded() const { return m_iCurSceneID != 0 && IsLoaded(m_iCurSceneID); }
  // 0 to 1: of all that the first view shows, or up to 0.97 of the files that the map needs to begin.
  float LoadPercentage(bool needResourcesLoadComplete) const;
  float GetMapResourcePercent() const;
  MapManager* GetCurMapManager() const { return m_mapMgr.get(); }
  Map* GetCurMap() const;

  // --- The map

  int32_t GetMapSizeW() const;
  int32_t GetMapSizeH() const;
  int32_t GetMapShadowState() const;
  std::vector<SceneObject*> GetAllActiveObj() const;
  int32_t GetActiveObjectCount() const { return int32_t(GetAllActiveObj().size()); }
  bool IsContainsObject() const { return GetActiveObjectCount() > 0; }
  void InCutScene(bool in) const;

  // --- The ground

  float GetHeight(eWorldType world, float x, float z) const;  // 0 in any but the main world
  float GetHeightWorld(float x, float z) const;
  eTerrainType GetTerrainTypeFast(float x, float z) const;
  int32_t GetTerrainAreaIndex(float x, float z) const;
  int32_t GetTerrainAreaCount() const;
  std::span<const uint32_t> GetTerrainTypeDataBlock() const;  // see TerrainTypeData
  // One of the game's seven flags, or all of them.
  bool GetTerrainExtendXZ(float x, float z, int32_t extendType) const;
  uint32_t GetTerrainExtendType(float x, float z) const;

  // --- Walking

  bool CanArrive(float x, float z) const;
  bool CanArriveByPos(Vec3 position) const { return CanArrive(position.x, position.z); }
  bool CanArriveByPosXYZ(float x, float y, float z) const { return CanArrive(x, z); }
  // The scripts' veto, for maps that are loaded from now on; with useLogicCheck their searches ask it too.
  void SetLogicCheck(Delegate<bool(float x, float z)> check) const;
  bool useLogicCheck = true;
  // Blocks the cells of a door, or frees those of all.
  void SetDynamicBlock(int32_t blockId) const;
  void ClearDynamicBlock() const;

  // These append the points of the way. In 2D games it may begin at the corner of the start's cell.
  bool FindPath(float x0, float z0, float x1, float z1, Path& path) const;
  bool FindRoadPath(float x0, float z0, float x1, float z1, Path& path) const;
  // Whether one gets there straight; the last point tells how far.
  bool FindLinePath(float x0, float z0, float x1, float z1, Vec3& lastPoint) const;
  // These share one list, which the next call overwrites.
  const Path& GetPath(float x0, float z0, float x1, float z1);
  const Path& GetLimitedAStarPath(float x0, float z0, float x1, float z1, int32_t steps);
  // Whether ways avoid locked areas.
  bool DuWuAstartCase = true;
  // Whether they avoid this place, which is given in half units.
  bool CheckIsDuWu(float x, float y) const;

  // --- The view

  // It is kept half a screen within the map; its point is where it was set, which grass, triggers and weather follow.
  // Ignored until the map is loaded.
  void SetFocus(float x, float y, float z);
  void SetFocusXZ(float x, float z) { SetFocus(x, 0, z); }
  void SetFocusXY(float x, float y) { SetFocus(x, y, 0); }
  Vec3 GetFocus() const;
  Vec3 GetFocusPoint() const;
  void GetFocusLimit(float x, float y, Vec3& limited) const;
  void SetFocusOffset(float x, float y, float z) const;
  void SetFocusOffsetXZ(float x, float z) const { SetFocusOffset(x, 0, z); }
  void SetFocusOffsetXY(float x, float y) const { SetFocusOffset(x, y, 0); }

  // Where the ray through a point of the screen meets the floor.
  bool RayMap(float x, float y, Vec3& worldPos, Rect& worldRect) const;
  // What it gave for the screen's corner when the focus was last set.
  Vec3 GetCurMouseMapPos() const { return m_vMouse2WorldMapPos; }
  Rect GetCurScreenRect() const { return m_vCurScene2WorldRect; }
  bool ClipPosToWorldPos(float x, float y, Vec3 worldPos, Rect rect) const;
  bool WorldPosToClipPos(float x, float y, Vec3 stagePos, Rect rect) const;

  void InitSingleton() override;
  void UnInitSingleton() override;
  void SingletonUpdate(float fTime, float fDTime) override;
  void OnEngineQualityLevelChange(int32_t uNewLevel) override;
  void OnReSize(float w, float h) override;
  static void describe(ClassOf<SceneSingleton>& c);

 protected:
  SceneSingleton();

  // What 3D and 2D games do in their own ways, at the start.
  virtual std::unique_ptr<MapManager> _CreateMapManager() = 0;
  virtual void InitObjectFactroy() = 0;
  // Lets PhysicsWorld ask this.
  virtual void InitPhysicsWorld();

 private:
  void _GoOhterScene();
  void fail(int32_t mapId);

  std::unique_ptr<MapManager> m_mapMgr;
  int32_t m_iCurSceneID = 0;
  // The change that was asked for: the map to leave, and what the next one gets.
  bool m_bNeedChangeMap = false;
  int32_t m_iLastSceneID = 0;
  LoadProcess* m_vTempLoadProcess = nullptr;
  Vec3 m_vPosition;

  Vec3 m_vMouse2WorldMapPos;
  Rect m_vCurScene2WorldRect;
  Path m_pathBuffer;
};

struct SceneSingletonLoader {
  // The one for this kind of game.
  static std::unique_ptr<SceneSingleton> CreateSceneSingleton();
};

}  // namespace client
