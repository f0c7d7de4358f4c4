// The resources that come with a map: the squares of its ground, their material and weights, its water, its lightmap.
#pragma once

#include "demo/pack/maps/MapSource.h"

namespace client {

// Their names, by that of the map.
inline std::string LightmapName(const std::string& map) { return map + "_light"; }
inline std::string WaterName(const std::string& map) { return map + "_water"; }
inline std::string TileName(const std::string& map, int tile) { return map + "_ground_" + std::to_string(tile); }

// Tiles are counted along x first. Their models lie in the map's space.
Bounds TileBounds(const MapSource& map, int tile);

}  // namespace client
