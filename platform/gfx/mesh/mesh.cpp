/*
 * Keeps the vertex streams, triangles, skin and bounds of a mesh in step with each other. The
 * positions decide the vertex count, and setters refuse another stream unless it is empty or has
 * that length, so positions are set first. Triangles are checked against the vertex count when
 * they are set, and highestIndex_ is remembered so that a later change of the count can tell
 * without a search whether they still fit. Changes to streams are marked as they happen, while
 * bounds are worked out only when somebody reads them.
 */
#include "platform/gfx/mesh/mesh.h"

#include <algorithm>

#include "platform/base/geometry.h"
#include "platform/gfx/mesh/mesh_buffers.h"
#include "platform/registry/registry.h"

namespace platform {

Mesh::Mesh() = default;
Mesh::~Mesh() = default;

void Mesh::onDestroy() { buffers_.reset(); }

void Mesh::clear() {
  positions_.clear();
  normals_.clear();
  tangents_.clear();
  colors_.clear();
  floatColors_.clear();
  for (auto& uv : uvs_) uv.clear();
  uvSize_ = {};
  weights_.clear();
  bindPoses_.clear();
  triangles_.clear();
  // -1 means that there are no triangles, and so passes the checks against any vertex count.
  highestIndex_ = -1;
  boneCount_ = 0;
  // boundsSet_ is left alone: bounds set by hand outlive clear().
  boundsOld_ = true;
  changed_ = ~0u;
  ++revision_;
}

// An empty stream always passes, which is how a caller removes one.
void Mesh::checkLength(size_t count, const char* what) const {
  if (count && count != positions_.size())
    throw OutOfRange("mesh " + name() + ": " + std::to_string(count) + " " + what + " for " +
                     std::to_string(positions_.size()) + " positions");
}

// With an unchanged count the other streams stay, so animated positions can be set again and
// again. With another count, streams of the old length are dropped, but triangles stay if they
// still fit: with a highest index of 3, going from 4 to 6 positions keeps them and going to 3
// drops them.
void Mesh::setPositions(std::vector<Vec3> v) {
  if (v.size() != positions_.size()) {
    const size_t n = v.size();
    const auto drop = [n](auto& stream) {
      if (stream.size() != n) stream.clear();
    };
    drop(normals_);
    drop(tangents_);
    drop(colors_);
    drop(floatColors_);
    drop(weights_);
    for (size_t i = 0; i < uvs_.size(); ++i) {
      drop(uvs_[i]);
      if (uvs_[i].empty()) uvSize_[i] = 0;
    }
    if (highestIndex_ >= int32_t(n)) {
      triangles_.clear();
      highestIndex_ = -1;
    }
    changed_ = ~0u;
  }
  positions_ = std::move(v);
  boundsOld_ = true;
  touch(Positions);
}

void Mesh::setNormals(std::vector<Vec3> v) {
  checkLength(v.size(), "normals");
  normals_ = std::move(v);
  touch(Normals);
}

void Mesh::setTangents(std::vector<Vec4> v) {
  checkLength(v.size(), "tangents");
  tangents_ = std::move(v);
  touch(Tangents);
}

// Bytes are kept in any case. The floats are kept beside them only if a part lies outside 0 to 1,
// such as 1.5, which a byte can't hold.
void Mesh::setColors(std::vector<Color> v) {
  checkLength(v.size(), "colours");
  colors_.resize(v.size());
  const auto inside = [](float part) { return part >= 0 && part <= 1; };
  bool bytes = true;
  for (size_t i = 0; i < v.size(); ++i) {
    colors_[i] = toBytes(v[i]);
    bytes &= inside(v[i].r) && inside(v[i].g) && inside(v[i].b) && inside(v[i].a);
  }
  floatColors_.clear();
  if (!bytes) floatColors_ = std::move(v);
  touch(Colors);
}

void Mesh::setColors32(std::vector<Color32> v) {
  checkLength(v.size(), "colours");
  colors_ = std::move(v);
  // Floats left from an earlier setColors would otherwise win in colors().
  floatColors_.clear();
  touch(Colors);
}

// Exact only while the floats are kept; otherwise the values have been through bytes.
std::vector<Color> Mesh::colors() const {
  if (!floatColors_.empty()) return floatColors_;
  std::vector<Color> out(colors_.size());
  std::transform(colors_.begin(), colors_.end(), out.begin(), toFloats);
  return out;
}

// Each channel is stored as Vec4 with missing parts 0, and uvSize_ remembers how many parts were
// given: Vec2 (3, 5) becomes (3, 5, 0, 0) with size 2. The cast to Stream needs the UV streams to
// follow each other in the enum.
template <class V>
void Mesh::storeUVs(int channel, const std::vector<V>& v) {
  auto& uv = uvs_.at(size_t(channel));
  checkLength(v.size(), "texture coordinates");
  uv.assign(v.size(), Vec4(0.0f));
  for (size_t i = 0; i < v.size(); ++i)
    for (glm::length_t part = 0; part < V::length(); ++part) uv[i][part] = v[i][part];
  uvSize_[size_t(channel)] = v.empty() ? 0 : int(V::length());
  touch(Stream(UV0 + channel));
}

void Mesh::setUVs(int channel, std::vector<Vec2> v) { storeUVs(channel, v); }
void Mesh::setUVs(int channel, std::vector<Vec3> v) { storeUVs(channel, v); }
void Mesh::setUVs(int channel, std::vector<Vec4> v) { storeUVs(channel, v); }

std::vector<Vec2> Mesh::uvs(int channel) const {
  const auto& uv = uvs_.at(size_t(channel));
  return {uv.begin(), uv.end()};
}

void Mesh::setBoneWeights(std::vector<BoneWeight> v) {
  checkLength(v.size(), "bone weights");
  // These starting values make an empty list pass and give a bone count of 0. Every index counts,
  // whatever its weight: a highest bone of 11 makes 12.
  int32_t lowest = 0, highest = -1;
  for (const BoneWeight& w : v)
    for (int32_t bone : w.bone) {
      lowest = std::min(lowest, bone);
      highest = std::max(highest, bone);
    }
  // Thrown before anything is stored, so the mesh keeps its old skin.
  if (lowest < 0) throw OutOfRange("mesh " + name() + ": bone " + std::to_string(lowest));
  weights_ = std::move(v);
  boneCount_ = highest + 1;
  touch(Skin);
}

void Mesh::setBindPoses(std::vector<Mat4> v) {
  bindPoses_ = std::move(v);
  // Bind poses are not a vertex stream, so only the revision moves.
  ++revision_;
}

// The change is marked when the span is handed out, not when it is written. Finish writing before
// bounds() is read, and ask for a new span for each later change; one kept from before goes
// unnoticed, and dangles once the positions are resized.
std::span<Vec3> Mesh::rewritePositions() {
  boundsOld_ = true;
  touch(Positions);
  return positions_;
}

std::span<Vec3> Mesh::rewriteNormals() {
  touch(Normals);
  return normals_;
}

std::span<Vec4> Mesh::rewriteTangents() {
  touch(Tangents);
  return tangents_;
}

std::span<Color32> Mesh::rewriteColors() {
  touch(Colors);
  return colors_;
}

std::span<Vec4> Mesh::rewriteUVs(int channel) {
  touch(Stream(UV0 + channel));
  return uvs_.at(size_t(channel));
}

// Prepares a mesh to be filled through the rewrite spans. Positions and colours are resized, and
// the first `uvChannels` channels get four parts each; normals, tangents and weights are dropped.
// A negative count is taken as 0.
void Mesh::reshape(int vertices, int uvChannels) {
  const size_t n = size_t(std::max(0, vertices));
  if (n != positions_.size()) touch(Triangles);  // more vertices may need wider indices
  positions_.resize(n);
  colors_.resize(n);
  floatColors_.clear();
  weights_.clear();
  normals_.clear();
  tangents_.clear();
  for (int i = 0; i < int(uvs_.size()); ++i) {
    uvs_[size_t(i)].resize(i < uvChannels ? n : 0);
    uvSize_[size_t(i)] = i < uvChannels && n ? 4 : 0;
  }
  if (highestIndex_ >= int32_t(n)) {
    triangles_.clear();
    highestIndex_ = -1;
  }
  boundsOld_ = true;
  for (const Stream stream : {Positions, Normals, Colors, UV0, UV1, UV2, Tangents}) touch(stream);
}

// Copies what is drawn without the skin. Bounds set by hand on `from` are not taken over; this
// mesh keeps its own, or works them out anew.
void Mesh::copyLook(const Mesh& from) {
  positions_ = from.positions_;
  normals_ = from.normals_;
  tangents_ = from.tangents_;
  colors_ = from.colors_;
  floatColors_ = from.floatColors_;
  uvs_ = from.uvs_;
  uvSize_ = from.uvSize_;
  triangles_ = from.triangles_;
  highestIndex_ = from.highestIndex_;
  weights_.clear();
  bindPoses_.clear();
  boneCount_ = 0;
  boundsOld_ = true;
  changed_ = ~0u;
  ++revision_;
}

void Mesh::setTriangles(std::span<const int32_t> indices) {
  if (indices.size() % 3) throw OutOfRange("mesh " + name() + ": " + std::to_string(indices.size()) + " indices");
  // An empty list leaves highest at -1 and is accepted even without vertices. If both ends are
  // wrong, the message names the negative index.
  int32_t lowest = 0, highest = -1;
  for (int32_t index : indices) {
    lowest = std::min(lowest, index);
    highest = std::max(highest, index);
  }
  if (lowest < 0 || highest >= vertexCount())
    throw OutOfRange("mesh " + name() + ": the index " + std::to_string(lowest < 0 ? lowest : highest) + " for " +
                     std::to_string(vertexCount()) + " positions");
  triangles_.assign(indices.begin(), indices.end());
  highestIndex_ = highest;
  touch(Triangles);
}

const Bounds& Mesh::bounds() const {
  if (boundsOld_ && !boundsSet_) bounds_ = boundsOf(positions_);
  // Cleared for bounds set by hand too, which loses nothing: recalculateBounds() raises the flag
  // again when it gives them up.
  boundsOld_ = false;
  return bounds_;
}

void Mesh::setBounds(const Bounds& bounds) {
  bounds_ = bounds;
  boundsSet_ = true;
}

// Only marks; the next bounds() does the work from the positions of that moment.
void Mesh::recalculateBounds() {
  boundsSet_ = false;
  boundsOld_ = true;
}

// Vertices shared by triangles get a smoothed normal. Where a seam has doubled a vertex, each copy
// sums only its own triangles, so an edge can show there.
void Mesh::recalculateNormals() {
  std::vector<Vec3> sums(positions_.size(), Vec3(0.0f));
  for (size_t i = 0; i + 2 < triangles_.size(); i += 3) {
    const auto a = size_t(triangles_[i]), b = size_t(triangles_[i + 1]), c = size_t(triangles_[i + 2]);
    // Clockwise seen from outside: in a left-handed world the product of the sides points there. Its length is the
    // area, so large triangles count for more.
    const Vec3 normal = glm::cross(positions_[b] - positions_[a], positions_[c] - positions_[a]);
    sums[a] += normal;
    sums[b] += normal;
    sums[c] += normal;
  }
  for (Vec3& n : sums) n = normalized(n);
  setNormals(std::move(sums));
}

// changed_, revision_ and buffers_ are not among the saved members. boundsOld_ and boundsSet_ go
// with the bounds, as these can't be judged without them.
void Mesh::describe(ClassOf<Mesh>& c) {
  c.name("Mesh").base<Object>();
  c.save("positions", &Mesh::positions_).save("normals", &Mesh::normals_).save("tangents", &Mesh::tangents_);
  c.save("colors", &Mesh::colors_).save("floatColors", &Mesh::floatColors_);
  c.save("uvs", &Mesh::uvs_).save("uvSize", &Mesh::uvSize_);
  c.save("boneWeights", &Mesh::weights_).save("bindPoses", &Mesh::bindPoses_);
  c.save("triangles", &Mesh::triangles_).save("highestIndex", &Mesh::highestIndex_);
  c.save("boneCount", &Mesh::boneCount_);
  c.save("bounds", &Mesh::bounds_).save("boundsOld", &Mesh::boundsOld_).save("boundsSet", &Mesh::boundsSet_);
  c.save("dynamic", &Mesh::dynamic_);
}

}  // namespace platform
