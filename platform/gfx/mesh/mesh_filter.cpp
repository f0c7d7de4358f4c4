#include "platform/gfx/mesh/mesh_filter.h"

#include "platform/gfx/private_copy.h"
#include "platform/object/clone.h"
#include "platform/registry/registry.h"

namespace platform {

void MeshFilter::setSharedMesh(Mesh* mesh) {
  mesh_ = mesh;
  own_ = copied_ = false;
}

void MeshFilter::setMesh(Mesh* mesh) {
  mesh_ = mesh;
  own_ = true;
  copied_ = false;
}

Mesh* MeshFilter::mesh() {
  if (!own_ && mesh_) {
    mesh_ = static_cast<Mesh*>(cloneAsset(*mesh_));
    own_ = copied_ = true;
  }
  return mesh_.get();
}

void MeshFilter::onDestroyed() {
  if (copied_) endPrivateCopy(mesh_);
}

void MeshFilter::describe(ClassOf<MeshFilter>& c) {
  c.name("MeshFilter").base<Component>().save("mesh", &MeshFilter::mesh_);
}

}  // namespace platform
