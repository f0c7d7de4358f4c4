/*
 * Copies meshes into buffers that can be joined, and joins the parts of an equipment into one
 * mesh. GetBuffer shares a buffer for as long as somebody holds it, since the table has only weak
 * references. MergedEquipMesh::Of appends the buffers and shifts their indices to fit.
 */
#include "objects/equipment/EquipMeshBuffer.h"

#include <algorithm>
#include <map>

#include "platform/base/log.h"
#include "platform/base/number.h"

namespace client {

// By instance and revision: the parts of different suits have the same names, and often the same texture.
static std::map<std::pair<int32_t, uint32_t>, std::weak_ptr<const EquipMeshBuffer>> s_dicEquipMeshBuffers;

size_t EquipMeshBufferManager::Count() {
  std::erase_if(s_dicEquipMeshBuffers, [](const auto& entry) { return entry.second.expired(); });
  return s_dicEquipMeshBuffers.size();
}

std::shared_ptr<const EquipMeshBuffer> EquipMeshBufferManager::GetBuffer(const Mesh& mesh) {
  // Count also clears out ended buffers, so an entry found below can still be locked. When the
  // table is full, a new buffer is made all the same but isn't shared.
  const bool room = Count() < s_nMaxCount;
  const std::pair key(mesh.instanceId(), mesh.revision());
  const auto known = s_dicEquipMeshBuffers.find(key);
  const bool shared = known != s_dicEquipMeshBuffers.end();
  // It is merged all the same, but won't be lit or painted as it should.
  if (mesh.normals().size() != mesh.positions().size() || mesh.uvs(0).size() != mesh.positions().size())
    logError((shared ? "error get " : "error set ") + mesh.name() + " lacks normals or texture coordinates");
  if (shared) return known->second.lock();

  // Each stream gets one element per vertex, with defaults for what is missing. A shorter one
  // would shift the data of all parts behind it.
  const auto whole = [&](auto stream) {
    stream.resize(mesh.positions().size());
    return stream;
  };
  const auto buffer = std::make_shared<const EquipMeshBuffer>(
      EquipMeshBuffer{mesh.positions(), whole(mesh.normals()), whole(mesh.uvs(0)), whole(mesh.uvs(1)),
                      whole(mesh.boneWeights()), mesh.bindPoses(), mesh.triangles()});
  if (room) s_dicEquipMeshBuffers[key] = buffer;
  return buffer;
}

MergedEquipMesh MergedEquipMesh::Of(std::span<const EquipmentCombineData> parts,
                                    std::span<const std::string> skeleton) {
  const auto append = [](auto& to, const auto& from) { to.insert(to.end(), from.begin(), from.end()); };
  MergedEquipMesh all;
  for (size_t n = 0; n < parts.size(); ++n) {
    const EquipMeshBuffer& part = *parts[n].mesh;
    // Bones and bind poses are joined side by side, so a different count would give later parts
    // the wrong bones.
    if (parts[n].boneNames.size() != part.binePoses.size())
      throw Error("the part " + toText(n) + " of the equipment hasn't a bone for each bind pose");
    for (const std::string& name : parts[n].boneNames) {
      all.bones.push_back(size_t(std::ranges::find(skeleton, name) - skeleton.begin()));
      if (all.bones.back() == skeleton.size()) throw Error("Can not find bone: " + name);
    }
    // Must come before the vertices are appended: after a part with 100 vertices, index 3 becomes
    // 103. Bone numbers are shifted likewise by the bind poses so far, so 2 becomes 22 after 20 of
    // them.
    for (const int32_t index : part.triangles) all.triangles.push_back(index + int32_t(all.vertices.size()));
    for (BoneWeight weight : part.boneWeight) {
      for (int32_t& bone : weight.bone) bone += int32_t(all.binePoses.size());
      all.boneWeight.push_back(weight);
    }
    append(all.vertices, part.vertices);
    append(all.normals, part.normals);
    append(all.uv, part.uv);
    append(all.uv2, part.uv2);
    append(all.binePoses, part.binePoses);
    // Only the new elements are filled, so each vertex keeps the number of its part.
    all.uv3.resize(all.vertices.size(), Vec2(float(n)));
  }
  return all;
}

}  // namespace client
