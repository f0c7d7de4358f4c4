/*
 * Loads the baked light of a scene and puts it into the render settings once every texture has
 * come or failed. Until then Bind only queues its materials. A set m_lightmapLoaded is what marks
 * the waiting, so Initialization needs a callback that isn't empty, and Update has to be called
 * until it has run.
 */
#include "scene/lights/LightMapTextures.h"

#include <algorithm>

#include "core/LDebug.h"
#include "platform/gfx/render/render_settings.h"
#include "platform/gfx/render/renderer.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"
#include "scene/blocks/LightBlocks.h"

namespace client {

void LightMapTextures::Initialization(const LightMapDataBlock& block, OnLightMapLoaded loaded) {
  Release();
  // Without textures there is nothing to wait for, so it calls back before anything is stored.
  if (block.m_vTexIndecies.empty()) return loaded();
  for (const int32_t id : block.m_vTexIndecies) m_lightmapResources.emplace_back(id);
  m_mode = block.m_mode;
  m_lightmapLoaded = std::move(loaded);
  Update();
}

// Without its lightmap the scene is lit evenly, and not in the colour of what is missing.
static void showEvenLight(Texture2D& lightmap) {
  // Bind sets a _DecodeConst of 2, and 128 / 255 doubled is about 1, so this grey neither darkens
  // nor brightens.
  Texture2D* const even = Texture2D::fromPicture({1, 1, {128, 128, 128, 255}});
  lightmap.showLike(*even);
  destroy(even);
}

void LightMapTextures::Update() {
  if (!m_lightmapLoaded || !std::ranges::all_of(m_lightmapResources, &HeldResource::over)) return;
  RenderSettings& settings = renderSettings();
  settings.lightmapMode = m_mode;
  settings.lightmaps.clear();
  for (HeldResource& held : m_lightmapResources) {
    if (held.standsIn() && held.texture()) showEvenLight(*held.texture());
    if (!held.texture()) LDebug::Error("the scene goes without its lightmap ", uint64_t(settings.lightmaps.size()));
    // A missing lightmap still takes its place in the list, or the numbers of those after it would
    // shift.
    settings.lightmaps.push_back({held.texture()});
  }
  // Emptied before the queue is worked off, or Bind would queue the materials again. The callback
  // runs last, from this local copy, so it can start another Initialization.
  const OnLightMapLoaded loaded = std::exchange(m_lightmapLoaded, nullptr);
  for (const auto& [material, index] : std::exchange(m_toBind, {}))
    if (material) Bind(*material, index);
  loaded();
}

void LightMapTextures::Release() {
  // Without resources nobody waits and nothing is queued, and the render settings are left alone.
  if (m_lightmapResources.empty()) return;
  m_lightmapLoaded = nullptr;
  m_toBind.clear();
  m_lightmapResources.clear();
  renderSettings().lightmaps.clear();
}

Texture2D* LightMapTextures::Get(int32_t index) {
  // A negative index becomes a huge size_t and so gives none.
  return size_t(index) < m_lightmapResources.size() ? m_lightmapResources[size_t(index)].texture() : nullptr;
}

void LightMapTextures::Bind(Material& material, int32_t index) {
  if (m_lightmapLoaded) return void(m_toBind.emplace_back(&material, index));
  Texture2D* lightmap = Get(index);
  if (!lightmap) return;
  material.setTexture("_LightMap", lightmap);
  material.setFloat("_DecodeConst", 2);  // the textures hold half of the light, so that it can be brighter than white
}

void LightMapTextures::Unbind(SceneObject& model) {
  for (Renderer* renderer : model.getAllInChildren<Renderer>(true)) {
    const Material* shown = renderer->sharedMaterial();
    if (!shown || !shown->hasProperty("_LightMap") || !shown->getTexture("_LightMap")) continue;
    // Asked for only where a lightmap is set, so the other renderers keep the material they have.
    Material& material = *renderer->material();
    material.setTexture("_LightMap", nullptr);
    material.setFloat("_DecodeConst", 1);
    material.setVector("_LightMapOffset", {1, 1, 0, 0});
  }
}

}  // namespace client
