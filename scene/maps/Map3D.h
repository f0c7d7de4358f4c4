// Map3D: a map of a 3D game. Its floor is one level plane, free or blocked cell by cell; what rises above it or lies
// below is scenery. The ways across it are in Map3DPaths.cpp.
#pragma once

#include "scene/maps/Map.h"

namespace platform {
class Texture2D;
}

namespace client {

class Path3D;
struct PathNode;
class SceneCfg3D;
class TerrainObject;
class TerrainTypeData;

class Map3D final : public Map {
 public:
  // False for a row without a scene file. The quality isn't lowered by itself while it loads.
  bool LoadScene(MapRow row, LoadProcess* loadProcess, Vec3 position, LogicCheck logicCheck) override;
  bool UnloadScene() override;

  bool CanArriveInt(int32_t cellX, int32_t cellZ) override;
  bool CanArriveFloat(float x, float z) override;  // see Path3D::CanArrive
  void SetDynamicBlock(int32_t blockId) override;
  void ClearDynamicBlock() override;
  eTerrainType GetTerrainTypeFast(float x, float z) const override;
  int32_t GetTerrainAreaIndex(float x, float z) const override;
  int32_t GetTerrainAreaCount() const override;
  std::span<const uint32_t> GetTerrainTypeDataBlock() const override;
  bool GetTerrainExtendInt(int32_t x, int32_t z, int32_t extendType) const override;
  uint32_t GetTerrainExtendType(int32_t x, int32_t z) const override;
  Texture2D* GetHeightMap() const;

  // A goal on which one can't stand is replaced by the nearest place on which one can.
  bool FindLinePath(float x0, float z0, float x1, float z1, Vec3& lastPoint) override;
  bool FindPath(float x0, float z0, float x1, float z1, MapPath& path, int32_t maxSteps) override;
  bool FindLimitedPath(float x0, float z0, float x1, float z1, MapPath& path, int32_t maxSteps) override;
  bool FindRoadPath(float x0, float z0, float x1, float z1, MapPath& path) override;
  std::span<const PathNode> GetMapRoadPoint() const;
  // None until it is loaded. Who asks holds it, for the scripts' veto may unload the map.
  std::shared_ptr<Path3D> paths() const { return m_AStart; }
  static std::shared_ptr<Path3D> CurrentPaths();  // those of the current map, if that is a 3D one

  void GetFocusLimit(float x, float y, Vec3& limited) const override { limited = {x, limited.y, y}; }
  void SetHalfWH(float w, float h) override;
  // Meets the floor, not the scenery; false for a level ray.
  bool RayMap(float x, float y, Vec3& worldPos, Rect& worldRect) override;
  bool StagePosToWorldPos(float, float, Vec3, Rect) override { return terrain(); }
  bool WorldPosToStagePos(float, float, Vec3, Rect) override { return terrain(); }
  void QLevelChange() override;

  // Gives a display the light of this scene, if the scene has one, or takes it away.
  void SetDisplayObjectHeadLight(uint32_t handle, bool on) const;
  // The handle of a TerrainObject that somebody made for it; it follows the focus and ends with the map.
  uint32_t m_TerrainObject = 0;

 protected:
  void _CalLoadProcess() override;
  void _UpdateMapEntity() override;

 private:
  SceneCfg3D* file() const;
  const TerrainTypeData* types() const;
  TerrainObject* terrain() const;  // none unless it is ready, and the map too
  void makePaths();

  struct Goal {
    Vec3 position;
    bool exact;  // as it was asked for
  };
  // None when the start is the nearest place.
  std::optional<Goal> goalNear(float x0, float z0, float x1, float z1);
  bool findGridPath(float x0, float z0, float x1, float z1, MapPath& path, int32_t maxSteps, bool limited);
  void addWay(Vec2 start, MapPath way, MapPath& path) const;

  std::shared_ptr<Path3D> m_AStart;
};

}  // namespace client
