// The trees that only tools use.
#include <gtest/gtest.h>

#include "core/streams/KerrowStream.h"
#include "platform/base/geometry.h"
#include "scene/blocks/TerrainBlocks.h"
#include "scene/streaming/Old_QuadTree.h"
#include "shelf/scene/TerrainCollider.h"

namespace client {
namespace {

TEST(OldQuadTree, SortsBoxesInAndSurvivesItsFile) {
  // Two levels below the root halve 64 to 32 and then 16, which makes 1 + 4 + 16 = 21 trees.
  const auto tree = Old_QuadTree::Generate(2, {0, 0, 64, 64}, "map");
  EXPECT_EQ(tree->AddObject(1, {2, 50, 4, 4})->m_name, "map-lt-lt");
  // From 20 to 44 it crosses the middle, 32, both ways and stays in the root.
  EXPECT_EQ(tree->AddObject(2, {20, 20, 24, 24})->m_name, "map");
  // From 31 to 35, three quarters of its width lie right of 32.
  EXPECT_EQ(tree->AddObject(3, {31, 2, 4, 1})->m_name, "map-rb-lb");  // small: where most of it lies
  EXPECT_FALSE(tree->AddObject(4, {70, 0, 4, 4}));

  KerrowStream out;
  tree->Save(out);
  Bytes bytes = out.PopBuffer();
  KerrowStream in(bytes);
  const auto read = Old_QuadTree::LoadQuadTree(in);
  EXPECT_EQ(in.GetRest(), 0u);
  EXPECT_EQ(read->GetAllTrees().size(), 21u);
  // A tree's own objects come before those of its children, so the root's 2 is first.
  EXPECT_EQ(read->GetObjectList(), (std::vector{2, 1, 3}));
  EXPECT_EQ(read->m_vTrees[1]->m_min, Vec2(32, 32));
  bytes.resize(bytes.size() - 3);
  KerrowStream cut(bytes);
  EXPECT_THROW(Old_QuadTree::LoadQuadTree(cut), Error);
}

// Every cell is tried as a box of its own, and the collider must find the same nearest distance,
// or -1 when the ray meets none.
TEST(TerrainCollider, MeetsTheNearestCellOfAnyMap) {
  TerrainHeightData heights(7, 5);
  for (size_t i = 0; i < heights.Cells(); ++i) heights.m_fHeight[i] = float(i * 7 % 5) * 0.7f;
  const TerrainColliderProxy ground(heights);
  for (int i = 0; i < 60; ++i) {
    // Rays start at height 5, above the highest cell (4 * 0.7 = 2.8), some of them beside the map,
    // and all go down.
    const Ray ray{{i % 9 - 0.7f, 5, i % 7 - 0.6f}, normalized(Vec3(i % 5 - 2.1f, -2, i % 3 - 0.9f))};
    float nearest = -1;
    for (int z = 0; z < 5; ++z)
      for (int x = 0; x < 7; ++x)
        if (float d; raycast(boundsBetween(Vec3(x, 0, z), Vec3(x + 1, heights.GetTerrainHeight(x, z), z + 1)), ray, d))
          nearest = nearest < 0 ? d : std::min(nearest, d);
    EXPECT_FLOAT_EQ(ground.RayCast(ray), nearest) << i;
  }

  Quadangle patch;
  // The patch narrows from 9 wide at z 0 to 3 at z 4. It is 7.5 wide at z 1 and 4.5 at z 3, so x 7
  // is inside only at the first. Height doesn't matter.
  patch.LoadVertex({0, 0}, {9, 0}, {0, 4}, {3, 4});
  EXPECT_TRUE(patch.Crashed({1, 7, 3}) && patch.Crashed({7, 0, 1}));
  EXPECT_FALSE(patch.Crashed({7, 0, 3}));
}

}  // namespace
}  // namespace client
