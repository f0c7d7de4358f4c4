/*
 * Reads a mesh block by block into plain vectors and turns them into an engine mesh later, when
 * GetResult first asks for it. The flags block must precede the vertices, because it decides which
 * lists follow the positions. After the end token ParseFinish checks the indices across all
 * blocks. FinishProcess then moves the vectors into the mesh, so it can run once.
 */
#include "resources/loaders/MeshLoader.h"

#include <algorithm>
#include <cstring>
#include <glm/matrix.hpp>

#include "platform/base/geometry.h"
#include "platform/registry/registry.h"

namespace client {

Steps MeshLoader::_Parse(int32_t token) {
  switch (token) {
    case FLAG_MESH_NAME_TOKEN:
      m_sMeshName = m_stream->ReadString();
      break;
    case FLAG_STATIC_BOUNDINGBOX: {
      const Vec3 high = m_stream->ReadVector3();
      m_bound = boundsBetween(m_stream->ReadVector3(), high);
      break;
    }
    case FLAG_MESH_DEFINE_TOKEN:
      // The list is in file order. A flag that is wrongly false leaves its list unread, and those
      // bytes would then be taken for a token.
      for (bool* has : {&m_bUpdateMesh, &m_bHasNor, &m_bHasUV, &m_bHasUV2, &m_bHasUV3, &m_bHasWeight, &m_bHasColor})
        *has = m_stream->ReadBool();
      m_stream->ReadShort();  // two more that mean nothing
      break;
    case FLAG_MESH_NUM_VERTS_TOKEN:
      co_await LoadVertices();
      break;
    case FLAG_MESH_NUM_TRIS_TOKEN:
      co_await LoadList(m_triangles, m_stream->ReadCount(sizeof(uint16_t)));
      break;
    case FLAG_MESH_NUM_BONE_TOKEN:
      // A matrix counts as 16 elements, so from a count of 0 the pause comes after 63 of them: 63
      // * 16 = 1008.
      co_await LoadList(m_bindPose, m_stream->ReadCount(sizeof(Mat4)), 16);
      break;
    default:
      UnknownToken(token);
  }
}

Steps MeshLoader::LoadVertices() {
  const int32_t count = m_stream->ReadCount(sizeof(Vec3));
  co_await LoadList(m_vertices, count);
  if (m_bHasNor) co_await LoadList(m_normals, count);
  if (m_bHasUV) co_await LoadList(m_uv, count);
  if (m_bHasUV2) co_await LoadList(m_uv2, count);
  if (m_bHasUV3) co_await LoadList(m_uv3, count);
  if (m_bHasWeight) co_await LoadList(m_boneWeight, count);
  if (m_bHasColor) co_await LoadList(m_colors, count);
}

// Reads in portions, with a count that runs on from list to list. From 0, a list of 2500 is read
// as 1000, 1000 and 500; the next list then pauses after another 500. The count is below
// s_uTimeOut at each turn, so the rounded-up room is at least 1 and the loop moves on.
template <class T>
Steps MeshLoader::LoadList(std::vector<T>& list, int32_t count, int32_t weight) {
  list.resize(size_t(count));
  for (int32_t from = 0; from < count;) {
    const int32_t room = (s_uTimeOut - m_uTimeOutCount + weight - 1) / weight;
    const int32_t some = m_bParseAtOnce ? count : std::min(count - from, room);
    read(list, size_t(from), size_t(some));
    from += some;
    m_uTimeOutCount += some * weight;
    if (m_uTimeOutCount < s_uTimeOut) continue;
    m_uTimeOutCount = 0;
    co_await Pause();
  }
}

// Lists lie in the file as they do in memory.
template <class T>
void MeshLoader::read(std::vector<T>& list, size_t from, size_t count) {
  const ByteView bytes = m_stream->ReadView(uint32_t(count * sizeof(T)));
  std::memcpy(static_cast<void*>(&list[from]), bytes.data(), bytes.size());
}

// One or two bones a vertex.
void MeshLoader::read(std::vector<BoneWeight>& list, size_t from, size_t count) {
  for (BoneWeight& weight : std::span(list).subspan(from, count)) {
    // Entries differ in length, so they can't be copied as a block. A byte of 0 or 1 means one
    // bone, anything higher two.
    const int bones = m_stream->ReadOneByte() < 2 ? 1 : 2;
    for (int i = 0; i < bones; ++i) {
      weight.bone[i] = m_stream->ReadShort();
      weight.weight[i] = m_stream->ReadFloat();
    }
  }
}

void MeshLoader::ParseFinish() {
  const auto fail = [this](const char* what) { Fail("Mesh " + m_sMeshName + " of " + m_sResourceName + ": " + what); };
  if (m_triangles.size() % 3 != 0) fail("a triangle is incomplete");
  for (const uint16_t index : m_triangles)
    if (index >= m_vertices.size()) fail("a triangle names a vertex that isn't there");
  // Both slots are checked, used or not, so weights without bind poses fail.
  for (const BoneWeight& weight : m_boneWeight)
    for (const int32_t bone : weight.bone)
      if (bone < 0 || size_t(bone) >= m_bindPose.size()) fail("a vertex names a bone that isn't there");
  // glm keeps matrices by columns.
  for (Mat4& pose : m_bindPose) pose = glm::transpose(pose);  // stored by rows
}

Mesh* MeshLoader::GetResult() {
  if (!m_resultMesh && IsFinifshed()) FinishProcess();
  return m_resultMesh.get();
}

void MeshLoader::FinishProcess() {
  auto* mesh = create<Mesh>();
  m_resultMesh = mesh;
  mesh->setName(m_sMeshName);
  mesh->setPositions(std::move(m_vertices));
  mesh->setNormals(std::move(m_normals));
  mesh->setUVs(0, std::move(m_uv));
  mesh->setUVs(1, std::move(m_uv2));
  mesh->setUVs(2, std::move(m_uv3));
  mesh->setColors(std::move(m_colors));
  mesh->setBoneWeights(std::move(m_boneWeight));
  mesh->setBindPoses(std::move(m_bindPose));
  mesh->setTriangles(std::vector<int32_t>(m_triangles.begin(), m_triangles.end()));
  mesh->setBounds(m_bound);
  // Must follow the setters, whose data it uploads.
  if (m_bUpdateMesh) mesh->uploadAndDropCopy();
  m_triangles = {};
}

}  // namespace client
