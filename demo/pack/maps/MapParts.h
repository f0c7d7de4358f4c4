// What the writers of 3D and of 2D scene files have in common.
#pragma once

#include "demo/pack/PackJob.h"
#include "demo/pack/maps/MapSource.h"
#include "scene/blocks/TerrainBlocks.h"
#include "scene/paths/PathGrid.h"
#include "scene/paths/RoadNetwork.h"

namespace client {

class SceneCfgBase;

// Adds the row to the table "map", and gives the bytes of the file.
Bytes FinishMap(PackJob& job, const MAPCSV_STRUCT& row, SceneCfgBase& file);
// The texture of this job's row.
Bytes PackMapPicture(const PackJob& job, const Picture& picture);

// The cells of a blocking grid that lie so near a place, with their middles.
void EachCell(const TerrainGrid& grid, Vec2 around, float reach,
              const std::function<void(size_t cell, Vec2 middle)>& visit);
BlockPackage DoorOver(const TerrainGrid& grid, const MapPatch& patch, int32_t id);
// Linked both ways, and joined where they share a place. Throws SourceError for one that is blocked.
std::vector<PathNode> RoadPointsOf(const PackJob& job, const std::vector<std::vector<Vec2>>& roads,
                                   const std::function<bool(Cell)>& isFree);

// A folder with a map2d.json holds a 2D map. Its tiles and the pictures of its entities come as further resources.
bool IsFlatMap(const std::string& folder);
Bytes PackFlatMap(PackJob& job);
std::vector<SourceRow> PicturesOfFlatMap(const SourceRow& one);

}  // namespace client
