/*
 * Works out where each blade stands and gathers the quads into vertex lists of limited size.
 * ScatterGrass walks the cells of a layer and plants as many blades as each one counts; Ground
 * gives the height and the slope's direction, and Meadow takes the four corners and splits them
 * into meshes. MakeGrassMesh later turns one such list into a mesh.
 */
#include "scene/grass/GrassMeshes.h"

#include <algorithm>
#include <cmath>

#include "core/LDebug.h"
#include "platform/base/geometry.h"
#include "platform/base/random.h"
#include "platform/base/rounding.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/registry/registry.h"
#include "scene/blocks/PlantBlockData.h"

namespace client {

namespace {

// The samples under the grass. Without any it is level.
class Ground {
 public:
  // Both lists are read as squares of the same side, so the shorter one decides: 4096 levels and
  // 4225 vertices give a side of 64.
  explicit Ground(const PlantData& plants)
      : m_plants(plants),
        m_side(truncate(std::sqrt(std::min(plants.m_landLevel.size(), plants.m_meshvertices.size())))) {
    if (m_side == 0) LDebug::Warning("Grass level and vertice data is empty! please check data!");
  }
  float level(float x, float z) const { return m_plants.m_grassLevel + (m_side ? m_plants.m_landLevel[at(x, z)] : 0); }
  // Read as a direction and not as a place. The caller subtracts it times the height, so (0, -1,
  // 0) makes a blade stand straight up.
  Vec3 down(Vec3 foot) const { return m_side ? m_plants.m_meshvertices[at(foot.x, foot.z)] : Vec3(0, -1, 0); }

 private:
  // Ends of blades can lie outside the map and then take the sample at its edge. With a side of
  // 64, (3.7, 2.1) reads 3 + 2 * 64 = 131, and an x of 64.2 reads column 63.
  size_t at(float x, float z) const {
    return size_t(std::clamp(truncate(x), 0, m_side - 1) + std::clamp(truncate(z), 0, m_side - 1) * m_side);
  }
  const PlantData& m_plants;
  const int32_t m_side;
};

// Collects blades, and begins a new mesh whenever one is full.
class Meadow {
 public:
  explicit Meadow(Vec2 mapSize) : m_mapSize(mapSize) {}

  // Upper left, upper right, lower right, lower left.
  void add(const Vec3 (&corners)[4], const Color& color) {
    constexpr Vec2 kUv[] = {{1, 1}, {0, 1}, {0, 0}, {1, 0}};
    // The test for equality works because vertices come in fours and the limit is a multiple of
    // four, here 2500 blades. Another limit has to be one too.
    if (m_meshes.empty() || m_meshes.back().positions.size() == kMaxGrassVertices) m_meshes.emplace_back();
    GrassBlades& mesh = m_meshes.back();
    // Must run before the corners are added, as it counts from the vertices already there: the
    // second blade gets 4, 5, 6, 4, 6, 7.
    for (const int32_t corner : {0, 1, 2, 0, 2, 3}) mesh.triangles.push_back(int32_t(mesh.positions.size()) + corner);
    for (int i = 0; i < 4; ++i) {
      mesh.positions.push_back(corners[i]);
      mesh.uv.push_back(kUv[i]);
      mesh.onMap.push_back(Vec2(corners[i].x, corners[i].z) / m_mapSize);
      // The two upper corners get 1 and the feet 0, so the feet stay on the ground.
      mesh.loose.emplace_back(i < 2 ? 1 : 0, 0);
      mesh.colors.push_back(color);
    }
  }
  std::vector<GrassBlades> finish() { return std::move(m_meshes); }

 private:
  const Vec2 m_mapSize;
  std::vector<GrassBlades> m_meshes;
};

}  // namespace

std::vector<GrassBlades> ScatterGrass(PlantData& plants, size_t layer, Vec2 mapSize) {
  const Ground ground(plants);
  const TerrainDataVx& terrain = plants.m_dTerrainDataVx;
  const DetailLayerMapVx& counts = plants.m_vDetailMap.at(layer);
  DetailPrototypeVx& kind = plants.VDetails().at(layer);
  // A map 64 wide with 128 details across has cells of 0.5.
  const Vec2 cell = mapSize / Vec2(terrain.detailWidth, terrain.detailHeight);
  Meadow meadow(mapSize);

  const auto plant = [&](Vec2 corner) {
    const Vec2 at = corner + (plants.m_bFixedGrass ? cell / 2.f : Vec2(randomFloat(0, cell.x), randomFloat(0, cell.y)));
    const float width = kind.GetWidth(), height = kind.GetHeight();
    const Vec2 facing = plants.m_bRandomDirection ? Vec2(randomFloat(-1, 1), randomFloat(-1, 1)) : plants.m_vDirection;
    const Vec2 half = normalized(facing) * (width / 2);
    // Its foot lies on the slope between the ground under its two ends.
    const float rise = ground.level(at.x + half.x, at.y + half.y) - ground.level(at.x - half.x, at.y - half.y);
    const Vec3 middle(at.x, ground.level(corner.x, corner.y), at.y);
    // Normalized again with the rise, so a slope tilts the blade without widening it. With a width
    // of 2, facing x and a rise of 2, this is about (0.71, 0.71, 0), still of length 1.
    const Vec3 along = normalized(Vec3(2 * half.x, rise, 2 * half.y)) * (width / 2);
    const Vec3 left = middle - along, right = middle + along;
    meadow.add({left - ground.down(left) * height, right - ground.down(right) * height, right, left}, kind.GetColor());
  };
  // The terrain and the layer each state a size; the smaller one keeps the loops inside both.
  const int32_t rows = std::min(terrain.detailHeight, counts.m_height);
  for (int32_t i = 0; rows > 0 && i < std::min(terrain.detailWidth, counts.m_width); ++i)
    for (int32_t j = 0; j < rows; ++j)
      for (int32_t n = counts.GetGrassNum(i, j); n > 0; --n) plant(Vec2(i, j) * cell);
  return meadow.finish();
}

// Takes the blades by value and moves each list on, so a caller that is done with them should move
// them in.
Mesh* MakeGrassMesh(GrassBlades blades) {
  auto* mesh = create<Mesh>();
  mesh->setPositions(std::move(blades.positions));
  mesh->setTriangles(std::move(blades.triangles));
  mesh->setUVs(0, std::move(blades.uv));
  mesh->setUVs(1, std::move(blades.onMap));
  mesh->setUVs(2, std::move(blades.loose));
  mesh->setColors(std::move(blades.colors));
  return mesh;
}

}  // namespace client
