// EffectMaterilBehaviour: base of effects that draw a mesh of their own making with the material that the template
// gives them.
#pragma once

#include "components/KerrowBehaviour.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/object/transform.h"

namespace client {

class EffectMaterilBehaviour : public KerrowBehaviour {
 public:
  Ref<Material> material;

  static void describe(ClassOf<EffectMaterilBehaviour>& c);

 protected:
  // Looks for the camera that the player looks through; false when there is none yet.
  bool GetCamera();
  // Draws m_mesh on its object, with this material.
  void Show(Material* with);

  Ref<Mesh> m_mesh;
  Ref<Transform> m_cameraTf;
};

}  // namespace client
