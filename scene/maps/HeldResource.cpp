/*
 * Loads a texture or material by its number and makes an instance of it when first asked. Owners
 * poll its state, as the load gets no callback. Copies of a holder share one Held, and the last of
 * them gives everything back.
 */
#include "scene/maps/HeldResource.h"

#include "core/LDebug.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"
#include "resources/ResourceSingleton.h"

namespace client {

struct HeldResource::Held {
  ResourcePtr resource;
  Value instance;

  const Value& get() {
    // Made once and kept, so later calls return the same instance.
    if (instance.isNone() && resource->IsLoaded()) instance = resource->InstantiateGameObjectAndCombine(0);
    return instance;
  }
  ~Held() {
    ResourceSingleton* resources = ResourceSingleton::Inst();
    if (!resources || resource->IsDestroyed()) return;
    // The instance goes before the resource from which it was made.
    resource->DestroyGameObject(instance);
    resources->UnLoadResource(resource);
  }
};

HeldResource::HeldResource(int32_t id) {
  constexpr int32_t kWeight = 1;
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  const eResType type = resources.GetResourceType(id);
  const bool usable = type == eResType::eTex || type == eResType::eUITex || type == eResType::eMaterial;
  // For any other type nothing is loaded and m_held stays empty: over() is true and awaited()
  // false, so no owner waits for it.
  if (ResourcePtr resource = usable ? resources.LoadResourceByID(id, {}, kWeight) : nullptr)
    m_held = std::make_shared<Held>(std::move(resource));
  else
    LDebug::Error("the scene lacks the texture or material ", id);
}

bool HeldResource::over() const { return !m_held || m_held->resource->IsLoadEnd(); }
bool HeldResource::awaited() const { return m_held && !m_held->resource->IsLoaded(); }
bool HeldResource::standsIn() const { return m_held && m_held->resource->IsStandIn(); }
Texture2D* HeldResource::texture() { return m_held ? InstanceAs<Texture2D>(m_held->get()) : nullptr; }
Material* HeldResource::material() { return m_held ? InstanceAs<Material>(m_held->get()) : nullptr; }

}  // namespace client
