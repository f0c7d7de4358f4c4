/*
 * Holds one texture resource at a time and hands its texture to a callback. Load gives up the
 * previous resource first, OnLoaded makes the instance, and Release undoes both.
 */
#include "render/HeldTexture.h"

#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"
#include "resources/ResourceSingleton.h"

namespace client {

bool HeldTexture::Load(int32_t resId, std::function<void(Texture*)> use, int32_t uLoadWeigth) {
  Release();
  m_use = std::move(use);
  m_resource = ResourceSingleton::Inst()->LoadResourceByID(resId, bind<&HeldTexture::OnLoaded>(this), uLoadWeigth);
  // A callback that comes while LoadResourceByID still runs finds m_resource empty and returns, so
  // a resource that is loaded already is used here.
  if (m_resource && m_resource->IsLoaded()) OnLoaded(m_resource);
  return m_resource != nullptr;
}

void HeldTexture::OnLoaded(const ResourcePtr&) {
  if (!m_resource || !m_instance.isNone()) return;
  m_instance = m_resource->InstantiateGameObjectAndCombine(0);
  m_use(GetTexture());
}

Texture* HeldTexture::GetTexture() const { return InstanceAs<Texture>(m_instance); }

void HeldTexture::Release() {
  // Emptied before the calls below, so a nested Release returns at once.
  const ResourcePtr resource = std::exchange(m_resource, nullptr);
  if (!resource) return;
  if (!m_instance.isNone()) resource->DestroyGameObject(std::exchange(m_instance, {}));
  if (ResourceSingleton* resources = ResourceSingleton::Inst())
    resources->UnLoadResource(resource, bind<&HeldTexture::OnLoaded>(this));
}

}  // namespace client
