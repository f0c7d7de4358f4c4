/*
 * Hands a mesh to drawing together with its bone matrices, or as a copy already posed on the
 * processor. submit chooses: a weighted mesh with few enough bones goes out with the result of
 * pose, any other through skin into posed_, which is redone only when stamp changes. Both ways use
 * a frame without scale, so the object's scale sits in the matrices.
 */
#include "platform/gfx/skin/skinned_renderer.h"

#include <algorithm>

#include "platform/base/geometry.h"
#include "platform/gfx/material/uniform_blocks.h"
#include "platform/gfx/skin/bake.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace platform {

void SkinnedMeshRenderer::pose(const Mat4& frame, std::vector<Mat4>& out) const {
  const Mat4 toFrame = inverse(frame), own = affineProduct(toFrame, transform().localToWorld());
  const std::vector<Mat4>& bindPoses = mesh_->bindPoses();
  // Each entry starts as the renderer's own matrix, and a missing bone or the extra last entry
  // keeps it. For 3 bones there are 4 entries and the loop ends at index 2. Needs a mesh.
  out.assign(size_t(mesh_->boneCount()) + 1, own);
  for (size_t i = 0; i + 1 < out.size() && i < bones_.size(); ++i) {
    const Transform* bone = bones_[i].get();
    if (!bone) continue;
    out[i] = affineProduct(toFrame, bone->localToWorld());
    if (i < bindPoses.size()) out[i] = affineProduct(out[i], bindPoses[i]);
  }
}

bool SkinnedMeshRenderer::mirrored() const { return glm::determinant(Mat3(transform().localToWorld())) < 0; }

// Changes with the mesh, the bones and the place of any of them.
uint64_t SkinnedMeshRenderer::stamp() const {
  uint64_t stamp = uint64_t(mesh_.instanceId()) << 32 | mesh_->revision();
  // The multiplication between two values makes their order count, so that two swapped bones give
  // another stamp.
  const auto add = [&](uint64_t v) { stamp = (stamp ^ v) * 0x9E3779B97F4A7C15u; };
  add(transform().version());
  for (const Ref<Transform>& bone : bones_) {
    const Transform* b = bone.get();
    add(b ? uint64_t(bone.instanceId()) << 32 | b->version() : 0);
  }
  return stamp;
}

bool SkinnedMeshRenderer::submit(Camera&, DrawItem& item) {
  const Mesh* mesh = mesh_.get();
  if (!mesh) return false;
  const Transform& place = transform();
  // The frame has no scale, so that normals keep their length, but it is mirrored when the object is.
  const Mat4 frame = transformMatrix(place.position(), place.rotation(), Vec3(mirrored() ? -1 : 1, 1, 1));
  // Shared by all renderers and overwritten by the next one, so submits must not overlap.
  static std::vector<Mat4> matrices;
  item.matrix = frame;
  item.material = sharedMaterial();
  // Strictly less, because pose adds one matrix: if kMostBones were 64, 63 bones would fit.
  if (!mesh->boneWeights().empty() && size_t(mesh->boneCount()) < kMostBones) {
    pose(frame, matrices);
    item.mesh = mesh_.get();
    item.pose = matrices;
    return true;
  }

  // With more bones than a shader takes, a copy of the mesh is posed.
  if (const uint64_t now = stamp(); !posed_ || now != stamp_) {
    if (!posed_) {
      posed_ = create<Mesh>();
      posed_->markDynamic();
    }
    if (look_ != mesh->instanceId() || lookRevision_ != mesh->revision()) {
      posed_->copyLook(*mesh);
      look_ = mesh->instanceId();
      lookRevision_ = mesh->revision();
    }
    pose(frame, matrices);
    skin(*mesh, matrices, posed_->rewritePositions(), posed_->rewriteNormals());
    // Set last: if skin throws, the next submit tries again.
    stamp_ = now;
  }
  item.mesh = posed_.get();
  return true;
}

Bounds SkinnedMeshRenderer::localBounds() const {
  if (boundsSet_ || !mesh_) return localBounds_;
  const auto root = std::find(bones_.begin(), bones_.end(), rootBone.get());
  const size_t index = size_t(root - bones_.begin());
  // An empty root may equal an empty entry of bones_, so it is tested apart from the index.
  if (!rootBone || index >= mesh_->bindPoses().size()) return mesh_->bounds();
  return transformed(mesh_->bindPoses()[index], mesh_->bounds());
}

void SkinnedMeshRenderer::setLocalBounds(const Bounds& bounds) {
  localBounds_ = bounds;
  boundsSet_ = true;
}

Bounds SkinnedMeshRenderer::bounds() const {
  const Transform* root = rootBone.get();
  return transformed((root ? *root : transform()).localToWorld(), localBounds());
}

void SkinnedMeshRenderer::onDestroyed() {
  // posed_ was created by this renderer; the shared mesh is left alone.
  if (posed_) destroyNow(posed_);
}

void SkinnedMeshRenderer::describe(ClassOf<SkinnedMeshRenderer>& c) {
  c.name("SkinnedMeshRenderer").base<Renderer>();
  c.open("sharedMesh", &SkinnedMeshRenderer::mesh_).open("bones", &SkinnedMeshRenderer::bones_);
  c.open("rootBone", &SkinnedMeshRenderer::rootBone).open("quality", &SkinnedMeshRenderer::quality);
  c.save("localBounds", &SkinnedMeshRenderer::localBounds_).save("boundsSet", &SkinnedMeshRenderer::boundsSet_);
}

}  // namespace platform
