// MeshFilter: gives the mesh renderer beside it its mesh.
#pragma once

#include "platform/gfx/mesh/mesh.h"
#include "platform/gfx/private_copy.h"
#include "platform/object/component.h"

namespace platform {

class MeshFilter final : public Component {
 public:
  // The mesh that is drawn; setting it gives an asset that others may show too. May be none.
  Mesh* sharedMesh() const { return mesh_.get(); }
  void setSharedMesh(Mesh* mesh);
  // For changing it here alone: a copy is made at the first read, and ends with the filter.
  Mesh* mesh();

  static void describe(ClassOf<MeshFilter>& c);

 private:
  PrivateCopy<Mesh> copy_;
  Ref<Mesh> mesh_;
  bool own_ = false;  // a clone shares the mesh
};

}  // namespace platform
