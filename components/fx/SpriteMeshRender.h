// SpriteMeshRender_o: the points of all rewritten sprite meshes of one effect, each only once, and for each mesh which
// ones it has. Points that differ by no more than 0.001 in any part are one.
#pragma once

#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/object/component.h"

namespace client {

// Indices of points, in the mesh's own order.
struct SpriteMeshData_o {
  std::vector<int32_t> v_vVertex, v_vUv, v_vColor;
  static void describe(ClassOf<SpriteMeshData_o>& c);
};

class SpriteMeshRender_o final : public Component {
 public:
  std::vector<Vec3> v_VertexPoint;
  std::vector<Vec2> v_UvPoint;
  std::vector<Vec4> v_ColorPoint;
  std::vector<SpriteMeshData_o> v_MeshDataList;

  // The index of this mesh's record, which may have been there before.
  int32_t F_AddMeshData(const std::vector<Vec3>& vVertexList, const std::vector<Vec2>& vUvList,
                        const std::vector<Vec4>& vColorList);

  // These throw BadData for an index that leads nowhere. A mesh has no points of a kind of which the pool has none.
  const SpriteMeshData_o& F_GetMeshData(int32_t iIndex) const;
  std::vector<Vec3> vertices(int32_t mesh) const;
  std::vector<Vec2> uvs(int32_t mesh) const;
  std::vector<Vec4> colors(int32_t mesh) const;

  static void describe(ClassOf<SpriteMeshRender_o>& c);
};

}  // namespace client
