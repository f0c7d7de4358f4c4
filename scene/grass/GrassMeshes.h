// Scatters the blades of one layer of grass over a map, as upright quads on its ground.
#pragma once

#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace platform {
class Mesh;
}

namespace client {

struct PlantData;

inline constexpr int32_t kMaxGrassVertices = 10000;  // in one mesh

// The caller owns the meshes. Their second UVs are the place on the map, from 0 to 1; the third ones tell how freely a
// corner moves.
std::vector<Mesh*> FillGrassMeshes(PlantData& plants, size_t layer, Vec2 mapSize);

}  // namespace client
