// Map2D: a map of a 2D game: pictures in the xy plane, free or blocked cell by cell. It has no straight or limited
// ways and tells nothing of the terrain; asking for these throws. Its ways are in Map2DPaths.cpp.
#pragma once

#include "scene/maps/Map.h"

namespace client {

class MapStrategy2D;
class Path2D;
class SceneCfg2D;
class SceneLayer2D;

class Map2D final : public Map {
 public:
  // False for a row without a terrain or a scene file. The quality isn't lowered by itself while it loads.
  bool LoadScene(MapRow row, LoadProcess* loadProcess, Vec3 position, LogicCheck logicCheck) override;
  void Update(float time, float dTime) override;
  void LateUpdate();
  bool UnloadScene() override;
  // There from the beginning of its load.
  std::shared_ptr<SceneLayer2D> layer() const;

  // --- The ground

  bool CanArriveInt(int32_t cellX, int32_t cellY) override;  // cells outside are free
  bool CanArriveFloat(float x, float y) override;            // places outside count as the nearest one on the edge
  // By its place in the file's list; one at a time.
  void SetDynamicBlock(int32_t blockId) override;
  void ClearDynamicBlock() override;
  bool GetTransparency(float x, float y) const;
  void SetTransparency(float x, float y, bool trans);
  Vec3 TransPositionToGrid(float x, float y) const {
    return Vec3(_TransPositionToGridX(x), _TransPositionToGridY(y), 0);
  }
  Vec3 TransGridToPosition(int32_t cellX, int32_t cellY) const;

  // --- Ways, from the frame after its load on. They have no limit of steps.

  // A goal on which one can't stand is replaced by GetNearGrid's; the way then begins with the start's cell.
  bool FindPath(float x0, float y0, float x1, float y1, MapPath& path, int32_t maxSteps) override;
  bool FindRoadPath(float x0, float y0, float x1, float y1, MapPath& path) override;
  Vec3 GetNearGrid(Map& map, float x0, float y0, float x1, float y1) override;
  // Those of the current map, if that is a loaded 2D one. Who asks holds them, for the veto may unload the map.
  static std::shared_ptr<Path2D> CurrentPaths();

  // --- The view: see MapFocusHandler2D

  void SetFocus(float x, float y, float z) override;
  void SetFocusOffset(float x, float y, float z) override;
  void GetFocusLimit(float x, float y, Vec3& limited) const override;
  bool RayMap(float x, float y, Vec3& worldPos, Rect& worldRect) override;

 private:
  void _CalLoadProcess() override;
  SceneCfg2D* file() const;
  MapStrategy2D* content() const;
  bool isFree(int32_t cellX, int32_t cellY) const;
  bool mayLookFor(Vec2 from, Vec2 to) const;

  bool m_loaded = false;  // it runs
  std::shared_ptr<Path2D> m_path2d;
};

}  // namespace client
