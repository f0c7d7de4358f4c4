// Mesh: vertices and triangles. Clockwise triangles, seen from outside, are fronts.
// Positions come first: a stream of another length throws OutOfRange, and an empty one removes the stream. When the
// number of positions changes, what no longer fits is dropped. Absent streams are drawn as white, UV 0, normal (0, 0,
// -1) and tangent 0.
#pragma once

#include <array>
#include <memory>
#include <span>
#include <vector>

#include "platform/base/math.h"
#include "platform/object/object.h"

namespace platform {

struct BoneWeight {
  int32_t bone[4] = {0, 0, 0, 0};
  float weight[4] = {0, 0, 0, 0};
};

class Mesh final : public Object {
 public:
  Mesh();
  ~Mesh() override;
  void clear();
  int vertexCount() const { return int(positions_.size()); }

  void setPositions(std::vector<Vec3> v);
  void setNormals(std::vector<Vec3> v);
  void setTangents(std::vector<Vec4> v);
  void setColors(std::vector<Color> v);
  void setColors32(std::vector<Color32> v);
  // Channels 0 to 2, with 2, 3 or 4 floats.
  void setUVs(int channel, std::vector<Vec2> v);
  void setUVs(int channel, std::vector<Vec3> v);
  void setUVs(int channel, std::vector<Vec4> v);
  // Bones below 0 throw OutOfRange.
  void setBoneWeights(std::vector<BoneWeight> v);
  void setBindPoses(std::vector<Mat4> v);
  // Indices outside the vertices throw OutOfRange, as does a count that is no multiple of 3. The span is read, not
  // kept.
  void setTriangles(std::span<const int32_t> indices);

  const std::vector<Vec3>& positions() const { return positions_; }
  const std::vector<Vec3>& normals() const { return normals_; }
  const std::vector<Vec4>& tangents() const { return tangents_; }
  std::vector<Color> colors() const;
  const std::vector<Color32>& colors32() const { return colors_; }
  std::vector<Vec2> uvs(int channel) const;
  const std::vector<Vec4>& uvs4(int channel) const { return uvs_.at(size_t(channel)); }
  int uvSize(int channel) const { return uvSize_.at(size_t(channel)); }  // floats a vertex; 0 when absent
  const std::vector<BoneWeight>& boneWeights() const { return weights_; }
  int boneCount() const { return boneCount_; }  // as many as the weights name
  const std::vector<Mat4>& bindPoses() const { return bindPoses_; }
  const std::vector<int32_t>& triangles() const { return triangles_; }

  // Around the positions until set explicitly; set ones stay until recalculated.
  const Bounds& bounds() const;
  void setBounds(const Bounds& bounds);
  void recalculateBounds();
  void recalculateNormals();

  // For writers that change every vertex again and again: the stream itself, which is uploaded anew.
  std::span<Vec3> rewritePositions();
  std::span<Vec3> rewriteNormals();
  std::span<Vec4> rewriteTangents();
  std::span<Color32> rewriteColors();
  std::span<Vec4> rewriteUVs(int channel);
  // Leaves so many vertices with positions, colours and the first UV channels, all to be rewritten. Allocates nothing
  // once the mesh has been as large.
  void reshape(int vertices, int uvChannels);
  // Takes over everything but bone weights and bind poses.
  void copyLook(const Mesh& from);
  // Changes with every stream.
  uint32_t revision() const { return revision_; }

  void markDynamic() { dynamic_ = true; }  // changes often
  void uploadAndDropCopy() {}              // the copy is kept: merging reads meshes back

  // The renderer's side: the driver's buffers, uploaded when something changed. See mesh_buffers.h.
  struct Buffers;
  Buffers& buffers();

  static void describe(ClassOf<Mesh>& c);

 protected:
  void onDestroy() override;

 private:
  std::vector<Vec3> positions_, normals_;
  std::vector<Vec4> tangents_;
  std::vector<Color32> colors_;
  std::vector<Color> floatColors_;  // only when colours beyond 0..1 were set
  std::array<std::vector<Vec4>, 3> uvs_;
  std::array<int, 3> uvSize_{};
  std::vector<BoneWeight> weights_;
  std::vector<Mat4> bindPoses_;
  std::vector<int32_t> triangles_;
  int32_t highestIndex_ = -1, boneCount_ = 0;
  mutable Bounds bounds_;
  mutable bool boundsOld_ = true;
  bool boundsSet_ = false, dynamic_ = false;
  uint32_t changed_ = ~0u;  // streams to upload, a bit each
  uint32_t revision_ = 0;
  std::unique_ptr<Buffers> buffers_;

  // Streams by their place in vertices: see mesh_buffers.h.
  enum Stream : uint32_t { Positions, Normals, Colors, UV0, UV1, UV2, Tangents, Skin, Triangles };
  void touch(Stream stream) {
    changed_ |= 1u << stream;
    ++revision_;
  }
  void checkLength(size_t count, const char* what) const;
  template <class V>
  void storeUVs(int channel, const std::vector<V>& v);
};

}  // namespace platform
