/*
 * Blends up to four bone matrices per vertex by weight and moves positions and normals with the
 * result, on the processor. bake wraps this for a renderer: it copies the source mesh's look, has
 * the renderer build matrices for a place without scale, then fills the target's streams through
 * skin. Scale and mirroring thus end up in the vertices, and a mirrored result gets its triangles
 * turned.
 */
#include "platform/gfx/skin/bake.h"

#include "platform/base/error.h"
#include "platform/base/geometry.h"
#include "platform/gfx/skin/skinned_renderer.h"

namespace platform {

namespace {

// The columns of a matrix, or of several mixed by weight.
struct Columns {
  Four x, y, z, w;
};
Columns scaled(const Mat4& m, float by) { return {load(m[0]) * by, load(m[1]) * by, load(m[2]) * by, load(m[3]) * by}; }
void add(Columns& to, const Columns& c) { to.x += c.x, to.y += c.y, to.z += c.z, to.w += c.w; }

}  // namespace

void skin(const Mesh& mesh, std::span<const Mat4> pose, std::span<Vec3> positions, std::span<Vec3> normals) {
  const size_t count = mesh.positions().size();
  // One matrix more than the mesh has bones is required: with 3 bones, pose needs at least 4, the
  // last being for vertices without weight.
  if (positions.size() != count || normals.size() != mesh.normals().size() || pose.size() <= size_t(mesh.boneCount()))
    throw OutOfRange("mesh " + mesh.name() + " is skinned into other streams, or with too few bones");
  const BoneWeight none;
  const BoneWeight* const weights = mesh.boneWeights().empty() ? nullptr : mesh.boneWeights().data();
  const Vec3* const from = mesh.positions().data();
  const Vec3* const fromNormals = normals.empty() ? nullptr : mesh.normals().data();
  const Mat4* const bones = pose.data();

  for (size_t i = 0; i < count; ++i) {
    const BoneWeight& w = weights ? weights[i] : none;
    Columns m = scaled(bones[w.bone[0]], w.weight[0]);
    add(m, scaled(bones[w.bone[1]], w.weight[1]));
    // Nearly all vertices hang on one or two bones.
    if (w.weight[2] != 0 || w.weight[3] != 0) [[unlikely]] {
      add(m, scaled(bones[w.bone[2]], w.weight[2]));
      add(m, scaled(bones[w.bone[3]], w.weight[3]));
    } else if (w.weight[0] == 0 && w.weight[1] == 0) [[unlikely]] {
      m = scaled(pose.back(), 1);
    }
    // The source must not be the output buffer: the four-float store for vertex i also overwrites
    // x of vertex i + 1, which is read here one round later.
    const Vec3 p = from[i];
    // Positions take the translation in column w; normals below leave it out.
    const Four point = m.x * p.x + m.y * p.y + (m.z * p.z + m.w);
    Four direction{};
    if (fromNormals) {
      const Vec3 n = fromNormals[i];
      direction = m.x * n.x + m.y * n.y + m.z * n.z;
    }
    // Four floats at once are written fastest; the fourth lands in the next vertex, which follows.
    if (i + 1 < count) [[likely]] {
      store(&positions[i].x, point);
      if (fromNormals) store(&normals[i].x, direction);
    } else {
      positions[i] = {point[0], point[1], point[2]};
      if (fromNormals) normals[i] = {direction[0], direction[1], direction[2]};
    }
  }
}

void bake(const SkinnedMeshRenderer& renderer, Mesh& into) {
  const Mesh* mesh = renderer.sharedMesh();
  if (!mesh) return into.clear();
  into.copyLook(*mesh);
  std::vector<Mat4> pose;
  const Transform& place = renderer.transform();
  renderer.pose(transformMatrix(place.position(), place.rotation(), Vec3(1.0f)), pose);
  skin(*mesh, pose, into.rewritePositions(), into.rewriteNormals());
  if (renderer.mirrored()) {
    std::vector<int32_t> turned = mesh->triangles();
    // Triangle 0 1 2 becomes 0 2 1. The indices come from the source mesh, so baking twice doesn't
    // turn them back.
    for (size_t i = 0; i + 2 < turned.size(); i += 3) std::swap(turned[i + 1], turned[i + 2]);
    into.setTriangles(turned);
  }
}

}  // namespace platform
