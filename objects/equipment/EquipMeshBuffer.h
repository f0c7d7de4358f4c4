// The meshes of equipment as plain data, and how five of them become one. That touches no engine object, so a worker
// can do it.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/gfx/mesh/mesh.h"

namespace client {

// Each stream has an entry for every vertex; what a mesh lacks is zero.
struct EquipMeshBuffer {
  std::vector<Vec3> vertices, normals;
  std::vector<Vec2> uv, uv2;
  std::vector<BoneWeight> boneWeight;
  std::vector<Mat4> binePoses;
  std::vector<int32_t> triangles;
};

// A mesh that many wear is read once. Main thread only.
struct EquipMeshBufferManager {
  static constexpr size_t s_nMaxCount = 25;  // further ones are read for each wearer
  static std::shared_ptr<const EquipMeshBuffer> GetBuffer(const Mesh& mesh);
  // Those that somebody holds.
  static size_t Count();
};

// One part.
struct EquipmentCombineData {
  std::shared_ptr<const EquipMeshBuffer> mesh;
  std::vector<std::string> boneNames;
};

struct MergedEquipMesh : EquipMeshBuffer {
  std::vector<Vec2> uv3;      // the number of each vertex's part, twice
  std::vector<size_t> bones;  // for each bind pose its place in the skeleton

  // Throws Error for a part whose bones aren't the skeleton's, or don't fit its mesh.
  static MergedEquipMesh Of(std::span<const EquipmentCombineData> parts, std::span<const std::string> skeleton);
};

}  // namespace client
