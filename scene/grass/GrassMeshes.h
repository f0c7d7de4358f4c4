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

// The blades of one mesh. Their second UVs are the place on the map, from 0 to 1; the third ones tell how freely a
// corner moves.
struct GrassBlades {
  std::vector<Vec3> positions;
  std::vector<int32_t> triangles;
  std::vector<Vec2> uv, onMap, loose;
  std::vector<Color> colors;
};

// Any thread.
std::vector<GrassBlades> ScatterGrass(PlantData& plants, size_t layer, Vec2 mapSize);
// The caller owns the mesh.
Mesh* MakeGrassMesh(GrassBlades blades);

}  // namespace client
