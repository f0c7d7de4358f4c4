// MeshFilter: gives the mesh renderer beside it its mesh.
#pragma once

#include "platform/gfx/mesh/mesh.h"
#include "platform/object/component.h"

namespace platform {

class MeshFilter final : public Component {
 public:
  // The asset itself; may be none.
  Mesh* sharedMesh() const { return shared_.get(); }
  void setSharedMesh(Mesh* mesh);
  // Its own copy, made at the first read.
  Mesh* mesh();
  void setMesh(Mesh* mesh) { setSharedMesh(mesh); }

  static void describe(ClassOf<MeshFilter>& c);

 private:
  Ref<Mesh> shared_;
  bool own_ = false;
};

}  // namespace platform
