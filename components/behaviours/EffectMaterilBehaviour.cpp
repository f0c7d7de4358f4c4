/*
 * Gives derived effects two steps: finding a camera and putting their own mesh on the object.
 * m_mesh must be made before Show is called, as Show hands over whatever it holds then.
 */
#include "components/behaviours/EffectMaterilBehaviour.h"

#include "components/GameObjectOption.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"
#include "render/RenderSingleton.h"

namespace client {

void EffectMaterilBehaviour::describe(ClassOf<EffectMaterilBehaviour>& c) {
  c.name("Varnel.RenderSystem.SpeEffect.EffectMaterilBehaviour").base<KerrowBehaviour>();
  c.open("material", &EffectMaterilBehaviour::material);
}

// Camera::main comes first, the camera of RenderSingleton second. When both are missing m_cameraTf
// is cleared, so no former camera lingers.
bool EffectMaterilBehaviour::GetCamera() {
  const RenderSingleton* render = RenderSingleton::Inst();
  Camera* camera = Camera::main();
  if (!camera && render) camera = render->GetMainCamera();
  m_cameraTf = camera ? &camera->transform() : nullptr;
  return camera;
}

void EffectMaterilBehaviour::Show(Material* with) {
  // Components already there are used again, so Show may be called at each new start.
  object().findOrAdd<MeshFilter>().setSharedMesh(m_mesh.get());
  auto& renderer = object().findOrAdd<MeshRenderer>();
  renderer.setSharedMaterial(with);
  GameObjectOption::ShowWithWhole(object(), renderer);
}

}  // namespace client
