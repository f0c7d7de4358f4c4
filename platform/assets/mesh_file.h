// Meshes as programs write them into bundles, NAME.mesh: the lists of a mesh as they lie in memory, each behind its
// length. Unlike .obj files they hold skins.
#pragma once

#include <string>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/gfx/mesh/mesh.h"

namespace platform {

struct MeshFile {
  std::vector<Vec3> positions, normals;
  std::vector<Vec2> uvs;
  std::vector<BoneWeight> weights;
  std::vector<Mat4> bindPoses;
  std::vector<int32_t> triangles;
  std::vector<Color32> colors;  // may be missing in the file

  static Bytes write(const Mesh& mesh);
  // Any thread. Both throw for a damaged file.
  static MeshFile read(ByteView file);
  Mesh* toMesh(const std::string& name) &&;
};

}  // namespace platform
