/*
 * Appends the copies of a group one after another to common streams, moving positions by each
 * copy's placement and shifting its triangle indices to match.
 */
#include "scene/merging/MergedVertices.h"

#include "platform/base/geometry.h"

namespace client {

// Scale in x and y, offset in z and w: (0.5, 0.5, 0.5, 0) takes (1, 1) to (1, 0.5).
static Vec2 within(Vec4 scaleOffset, Vec2 uv) { return Vec2(scaleOffset) * uv + Vec2(scaleOffset.z, scaleOffset.w); }

MergedVertices MergeVertices(const MergeDataManager& data, const MergeGroup& group, bool flash) {
  MergedVertices out;
  out.m_vertices.reserve(size_t(group.m_verticesCount));
  out.m_triangles.reserve(size_t(group.m_trianglesCount));
  float number = 0;
  for (const MergeDynamicMesh& copies : group.m_meshes) {
    const StaticMeshData& source = data.m_meshes.at(size_t(copies.m_meshIndex));
    for (const MergeDynamicMesh::Instance& copy : copies.m_instances) {
      const auto first = int32_t(out.m_vertices.size());
      // Checked before the copy is written, so the streams never outgrow what was reserved.
      if (first + std::ssize(source.m_vertices) > group.m_verticesCount ||
          std::ssize(out.m_triangles) + std::ssize(source.m_triangles) > group.m_trianglesCount)
        throw BadData("a merged group holds more than it says");
      const Mat4 place = transformMatrix(copy.m_position, copy.m_rotation, copy.m_scale);
      for (size_t i = 0; i < source.m_vertices.size(); ++i) {
        // Source meshes may have fewer second UVs than vertices; the rest count as zero.
        const Vec2 uv2 = i < source.m_uv2.size() ? source.m_uv2[i] : Vec2();
        out.m_vertices.emplace_back(place * Vec4(source.m_vertices[i], 1));
        if (group.m_normalsCount > 0)
          out.m_normals.push_back(flash ? Vec3(place * Vec4(source.m_normals[i], 0)) : source.m_normals[i]);
        out.m_uv.push_back(flash ? source.m_uv[i] : within(copy.m_materialData, source.m_uv[i]));
        out.m_uv2.push_back(flash ? Vec2(number) : within(copy.m_lightmapScaleOffset, uv2));
      }
      // Indices count from the copy's first vertex: after a copy of 4 vertices, index 2 becomes 6.
      for (const int32_t index : source.m_triangles) out.m_triangles.push_back(first + index);
      ++number;
    }
  }
  return out;
}

}  // namespace client
