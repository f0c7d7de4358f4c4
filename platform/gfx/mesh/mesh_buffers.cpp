/*
 * Copies a mesh's streams into GL buffers and records in a vertex array how they are read.
 * Mesh::buffers() creates the buffers at its first call, then uploads just the streams whose bit
 * is set in changed_ and clears the bits. A stream's number is its place in Buffers::streams and,
 * but for the indices, its attribute location. Where normals, colours, UVs or tangents are empty,
 * their attribute is disabled and the constants of setAbsentStreams() are read instead.
 */
#include "platform/gfx/mesh/mesh_buffers.h"

#include "platform/gfx/device/context.h"
#include "platform/gfx/device/gl.h"

namespace platform {

Mesh::Buffers::Buffers() {
  openGraphics();
  glGenVertexArrays(1, &vertexArray);
  glGenBuffers(9, streams);
}

Mesh::Buffers::~Buffers() {
  glDeleteVertexArrays(1, &vertexArray);
  glDeleteBuffers(9, streams);
}

// Numbers and weights are two attributes, from `first` on. Gives how many bones a vertex has at most.
static int uploadSkin(const Mesh& mesh, unsigned first, unsigned buffer) {
  struct Vertex {
    uint8_t bones[4];
    float weights[4];
  };
  std::vector<Vertex> all;
  int most = 2;
  for (const BoneWeight& w : mesh.boneWeights()) {
    Vertex& v = all.emplace_back();
    for (int i = 0; i < 4; ++i) v.bones[i] = uint8_t(w.bone[i]), v.weights[i] = w.weight[i];
    // One vertex with a third or fourth weight makes the whole mesh use 4 bones. A vertex without
    // weight goes to matrix number boneCount(): with 20 bones, index 20 at weight 1.
    if (w.weight[2] != 0 || w.weight[3] != 0)
      most = 4;
    else if (w.weight[0] == 0 && w.weight[1] == 0)
      v = {{uint8_t(mesh.boneCount())}, {1}};  // a pose's last matrix is for those that no bone holds
  }
  // Comes before the return for an empty skin, so that a mesh that lost its weights stops reading
  // the old buffer.
  for (const unsigned attribute : {first, first + 1})
    all.empty() ? glDisableVertexAttribArray(attribute) : glEnableVertexAttribArray(attribute);
  if (all.empty()) return 0;
  glBindBuffer(GL_ARRAY_BUFFER, buffer);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(all.size() * sizeof(Vertex)), all.data(), GL_STATIC_DRAW);
  glVertexAttribPointer(first, 4, GL_UNSIGNED_BYTE, false, sizeof(Vertex), nullptr);
  glVertexAttribPointer(first + 1, 4, GL_FLOAT, false, sizeof(Vertex),
                        reinterpret_cast<void*>(offsetof(Vertex, weights)));
  return most;
}

Mesh::Buffers& Mesh::buffers() {
  if (!buffers_) {
    buffers_ = std::make_unique<Buffers>();
    // New buffers hold nothing, so every stream counts as changed.
    changed_ = ~0u;
  }
  if (!changed_) return *buffers_;
  Buffers& b = *buffers_;
  const unsigned usage = dynamic_ ? GL_DYNAMIC_DRAW : GL_STATIC_DRAW;
  // Has to precede the uploads: the bound vertex array keeps the attribute pointers and the index
  // buffer binding.
  glBindVertexArray(b.vertexArray);

  const auto upload = [&](Stream stream, const void* data, size_t count, int parts, unsigned type) {
    const uint32_t bit = 1u << stream;
    if (!(changed_ & bit)) return;
    if (!count) {
      glDisableVertexAttribArray(stream);
      b.present &= ~bit;
      return;
    }
    const size_t size = size_t(parts) * (type == GL_FLOAT ? 4 : 1);
    glBindBuffer(GL_ARRAY_BUFFER, b.streams[stream]);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(count * size), data, usage);
    // Bytes are normalised, so 255 reads as 1.0; floats pass unchanged and may exceed 1.
    glVertexAttribPointer(stream, parts, type, type != GL_FLOAT, 0, nullptr);
    glEnableVertexAttribArray(stream);
    b.present |= bit;
  };
  upload(Positions, positions_.data(), positions_.size(), 3, GL_FLOAT);
  upload(Normals, normals_.data(), normals_.size(), 3, GL_FLOAT);
  upload(Tangents, tangents_.data(), tangents_.size(), 4, GL_FLOAT);
  if (floatColors_.empty())
    upload(Colors, colors_.data(), colors_.size(), 4, GL_UNSIGNED_BYTE);
  else
    upload(Colors, floatColors_.data(), floatColors_.size(), 4, GL_FLOAT);
  for (int i = 0; i < 3; ++i) upload(Stream(UV0 + i), uvs_[size_t(i)].data(), uvs_[size_t(i)].size(), 4, GL_FLOAT);
  if (changed_ & 1u << Skin || (b.bonesAVertex && weights_.empty()))
    b.bonesAVertex = uploadSkin(*this, Skin, b.streams[Skin]);

  if (changed_ & 1u << Triangles) {
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, b.streams[Triangles]);
    b.indexCount = int(triangles_.size());
    // By the number of vertices, not the highest index: 65,535 stands for no vertex in some drivers.
    if (vertexCount() < 65536) {
      // At most 65,535 vertices get here, so indices end at 65,534 and fit 16 bits. The vector
      // keeps its memory between uploads and serves all meshes, so two threads must not run this
      // at once.
      static std::vector<uint16_t> narrow;
      narrow.assign(triangles_.begin(), triangles_.end());
      glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(narrow.size() * 2), narrow.data(), usage);
      b.indexType = GL_UNSIGNED_SHORT;
    } else {
      glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(triangles_.size() * 4), triangles_.data(), usage);
      b.indexType = GL_UNSIGNED_INT;
    }
  }
  glBindVertexArray(0);
  changed_ = 0;
  return b;
}

void setAbsentStreams() {
  // Locations follow Mesh::Stream: 1 normals, 2 colours, 3 to 5 UVs, 6 tangents.
  glVertexAttrib3f(1, 0, 0, -1);
  glVertexAttrib4f(2, 1, 1, 1, 1);
  for (unsigned uv : {3u, 4u, 5u}) glVertexAttrib4f(uv, 0, 0, 0, 0);
  glVertexAttrib4f(6, 0, 0, 0, 0);
}

}  // namespace platform
