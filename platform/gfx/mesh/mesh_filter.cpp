/*
 * Replaces the shared mesh with a clone at the first mesh() call and returns that clone from then
 * on; setSharedMesh() clears own_, so the next mesh() clones again.
 */
#include "platform/gfx/mesh/mesh_filter.h"

#include "platform/object/clone.h"
#include "platform/registry/registry.h"

namespace platform {

void MeshFilter::setSharedMesh(Mesh* mesh) {
  mesh_ = mesh;
  own_ = false;
  copy_ = {};
}

Mesh* MeshFilter::mesh() {
  if (!own_ && mesh_) {
    mesh_ = static_cast<Mesh*>(cloneAsset(*mesh_));
    copy_ = PrivateCopy(mesh_.get());
    own_ = true;
  }
  return mesh_.get();
}

void MeshFilter::describe(ClassOf<MeshFilter>& c) {
  c.name("MeshFilter").base<Component>().save("mesh", &MeshFilter::mesh_);
}

}  // namespace platform
