/*
 * Keeps one entry for each effect that is switched on, and that entry is the on state. Creating
 * asks for the resource and stores the entry; OnEffectLoaded later fills in the node; deleting
 * undoes both.
 */
#include "shelf/objects/CameraEffect.h"

#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "resources/ResourceSingleton.h"

namespace client {

void CameraEffect::ActiveCameraEffect(bool bIsActive, int32_t nResourceID) {
  if (bIsActive == m_listCameraEffectNodes.contains(nResourceID)) return;
  bIsActive ? _CreateCameraEffect(nResourceID) : _DeleteCameraEffect(nResourceID);
}

void CameraEffect::_CreateCameraEffect(int32_t nResourceID) {
  const ResourcePtr res =
      ResourceSingleton::Inst()->LoadResourceByID(nResourceID, bind<&CameraEffect::OnEffectLoaded>(this), 2);
  if (!res) return;
  m_listCameraEffectNodes.set(nResourceID, {res});
  // Follows the set above because OnEffectLoaded looks the entry up and does nothing without it.
  if (res->IsLoaded()) OnEffectLoaded(res);
}

void CameraEffect::OnEffectLoaded(const ResourcePtr& res) {
  Shown* shown = m_listCameraEffectNodes.find(res->ResID());
  // The effect may have been switched off while it loaded, or already have its node from an
  // earlier call.
  if (!shown || shown->node || !m_camRoot) return;
  shown->node = InstanceAs<SceneObject>(res->InstantiateGameObjectAndCombine(0));
  const Transform& camera = m_camRoot->transform();
  if (shown->node) shown->node->transform().setPosition(camera.position() + camera.forward() * 10.f);
}

void CameraEffect::_DeleteCameraEffect(int32_t nResourceID) {
  // A copy, since erasing the entry would otherwise take away the resource and node needed below.
  const Shown shown = m_listCameraEffectNodes.get(nResourceID);
  m_listCameraEffectNodes.erase(nResourceID);
  if (shown.node.everSet()) shown.res->DestroyGameObject(shown.node);
  destroyNow(shown.node);
  if (ResourceSingleton* resources = ResourceSingleton::Inst())
    resources->UnLoadResource(shown.res, bind<&CameraEffect::OnEffectLoaded>(this));
}

void CameraEffect::Destroy() {
  while (!m_listCameraEffectNodes.empty()) _DeleteCameraEffect(m_listCameraEffectNodes.back().first);
}

}  // namespace client
