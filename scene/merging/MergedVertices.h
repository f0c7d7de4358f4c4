// Joins the copies in a group of the merge block into the streams of one mesh. Any thread.
#pragma once

#include "scene/blocks/SceneMergeBlock.h"

namespace client {

struct MergedVertices {
  std::vector<Vec3> m_vertices, m_normals;  // no normals when the group counts none
  std::vector<Vec2> m_uv, m_uv2;
  std::vector<int32_t> m_triangles;
};

// The second UVs of a plain group lie in its lightmap; those of a flash group are the number of the copy. Throws
// BadData when the copies are more than the group says.
MergedVertices MergeVertices(const MergeDataManager& data, const MergeGroup& group, bool flash);

}  // namespace client
