// SkinnedMeshRenderer: draws a mesh that follows bones, other scene objects that it may share with further renderers.
#pragma once

#include <vector>

#include "platform/gfx/mesh/mesh.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/transform.h"

namespace platform {

class SkinnedMeshRenderer final : public Renderer {
 public:
  Mesh* sharedMesh() const { return mesh_.get(); }
  void setSharedMesh(Mesh* mesh) { mesh_ = mesh; }

  // In the order that the mesh's weights name them. What a missing one would hold follows the renderer itself.
  const std::vector<Ref<Transform>>& bones() const { return bones_; }
  void setBones(std::vector<Ref<Transform>> bones) { bones_ = std::move(bones); }

  // The box that must be in view, in the space of the root bone; without one in the renderer's own. Until it is set, it
  // is the mesh's.
  Ref<Transform> rootBone;
  Bounds localBounds() const;
  void setLocalBounds(const Bounds& bounds);

  int quality = 2;  // bones a vertex; stored, all that have weight count

  Bounds bounds() const override;
  bool submit(Camera& camera, DrawItem& item) override;

  // For skin(): a matrix a bone into the space of `frame`.
  void pose(const Mat4& frame, std::vector<Mat4>& out) const;
  // Whether the renderer turns the inside out.
  bool mirrored() const;

  void onDestroyed() override;
  static void describe(ClassOf<SkinnedMeshRenderer>& c);

 private:
  uint64_t stamp() const;

  Ref<Mesh> mesh_;
  std::vector<Ref<Transform>> bones_;
  Bounds localBounds_;
  bool boundsSet_ = false;

  Ref<Mesh> posed_;   // what is drawn
  int32_t look_ = 0;  // the mesh whose streams it has
  uint32_t lookRevision_ = 0;
  uint64_t stamp_ = 0;  // of its pose
};

}  // namespace platform
