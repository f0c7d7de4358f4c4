/*
 * Checks what a mesh accepts, derives and drops as its data changes, and how a filter hands out
 * its own copy of a shared mesh. The fixture makes a fresh mesh for each test and destroys it
 * afterwards. Positions are set first, because the other streams, the indices and the bounds are
 * measured against them.
 */
#include "platform/gfx/mesh/mesh.h"

#include <gtest/gtest.h>

#include "platform/base/error.h"
#include "platform/gfx/device/gl.h"
#include "platform/gfx/mesh/mesh_buffers.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/object/clone.h"
#include "platform/object/phases.h"
#include "platform/registry/registry.h"

namespace platform {
namespace {

struct MeshTest : testing::Test {
  Ref<Mesh> mesh = create<Mesh>();
  static std::vector<Vec3> row(int count) {
    std::vector<Vec3> out;
    for (int i = 0; i < count; ++i) out.emplace_back(float(i), 0, 0);
    return out;
  }
  ~MeshTest() override { destroyNow(mesh); }
};

TEST_F(MeshTest, StreamsFitThePositions) {
  mesh->setPositions(row(4));
  // Four positions call for exactly four normals or UVs, for indices from 0 to 3 and for index
  // counts that divide by three. The UVs for channel 3 have the right length and fail by their
  // channel alone.
  EXPECT_THROW(mesh->setNormals(row(3)), OutOfRange);
  EXPECT_THROW(mesh->setUVs(0, std::vector<Vec2>(5)), OutOfRange);
  EXPECT_THROW(mesh->setUVs(3, std::vector<Vec2>(4)), std::out_of_range);
  EXPECT_THROW(mesh->setTriangles(std::vector<int32_t>{0, 1, 4}), OutOfRange);
  EXPECT_THROW(mesh->setTriangles(std::vector<int32_t>{0, 1, -1}), OutOfRange);
  EXPECT_THROW(mesh->setTriangles(std::vector<int32_t>{0, 1}), OutOfRange);

  const std::vector<int32_t> longer{0, 1, 2, 1, 2, 3, 9, 9, 9};
  mesh->setTriangles({longer.data(), 6});  // a view of a longer list
  mesh->setUVs(1, std::vector<Vec3>(4, {1, 2, 3}));
  EXPECT_EQ(mesh->uvSize(1), 3);
  EXPECT_EQ(mesh->uvs(1)[3], Vec2(1, 2));
  EXPECT_EQ(mesh->uvs4(1)[3], Vec4(1, 2, 3, 0));
  mesh->setColors32(std::vector<Color32>(4, {255, 0, 0, 255}));

  // Fewer positions: what would reach beyond them goes.
  mesh->setPositions(row(3));
  // Index 3 has lost its vertex, and four UVs or colours no longer match three positions.
  EXPECT_TRUE(mesh->triangles().empty());
  EXPECT_EQ(mesh->uvSize(1), 0);
  EXPECT_TRUE(mesh->colors().empty());
}

TEST_F(MeshTest, BoundsFollowThePositionsUntilTheyAreSet) {
  mesh->setPositions({{-1, 0, 0}, {3, 2, 0}});
  // From -1 to 3 along x gives centre 1 and extent 2.
  EXPECT_EQ(mesh->bounds(), (Bounds{{1, 1, 0}, {2, 1, 0}}));
  // Bounds without any size still count as set, so new positions leave them alone until
  // recalculateBounds().
  mesh->setBounds({{0, 0, 0}, {0, 0, 0}});
  mesh->setPositions({{-9, 0, 0}, {9, 0, 0}});
  EXPECT_EQ(mesh->bounds(), (Bounds{{0, 0, 0}, {0, 0, 0}}));
  mesh->recalculateBounds();
  EXPECT_EQ(mesh->bounds().extents, Vec3(9, 0, 0));
}

TEST_F(MeshTest, IndicesAreAsWideAsTheVerticesNeed) {
  // Index 65535 would still fit into 16 bits, yet 65536 vertices already call for 32.
  for (const auto& [count, type] : {std::pair(65535, GL_UNSIGNED_SHORT), std::pair(65536, GL_UNSIGNED_INT)}) {
    mesh->setPositions(row(count));
    mesh->setTriangles(std::vector<int32_t>{0, 1, count - 1});
    EXPECT_EQ(mesh->buffers().indexType, unsigned(type)) << count;
    EXPECT_EQ(mesh->buffers().indexCount, 3);
  }
}

TEST_F(MeshTest, AFilterCopiesTheSharedMeshWhenItIsToBeChanged) {
  mesh->setPositions(row(3));
  mesh->setColors(std::vector<Color>(3, {2, 0, 0, 1}));  // brighter than a byte can say
  SceneObject* object = SceneObject::make("shape");
  MeshFilter& filter = object->add<MeshFilter>();
  EXPECT_EQ(filter.mesh(), nullptr);
  filter.setSharedMesh(mesh.get());
  // The first call copies the shared mesh and puts the copy in its place, so the next call finds
  // the same one.
  const Ref<Mesh> own = filter.mesh();
  ASSERT_NE(own, mesh);
  EXPECT_EQ(filter.mesh(), own.get());
  EXPECT_EQ(filter.sharedMesh(), own.get());
  EXPECT_EQ(own->colors()[2].r, 2);
  own->setPositions(row(2));
  EXPECT_EQ(mesh->vertexCount(), 3);

  // The copy ends with its filter.
  const int32_t id = own.instanceId();
  // The test's own reference goes first, so that nothing here holds on to the copy when the filter
  // dies.
  const_cast<Ref<Mesh>&>(own) = nullptr;
  destroyNow(object);
  freeDeadMemory();
  EXPECT_EQ(findObject(id), nullptr);
}

}  // namespace
}  // namespace platform
