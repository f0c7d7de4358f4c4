/*
 * Turns one loaded resource into the background for drop items, kept in file-wide state.
 * Initialization starts the load, _OnCreated builds the background from the first mesh and
 * material found in an instance, and End undoes both and resets the state so that Initialization
 * can run again.
 */
#include "objects/drops/DropItemHandler.h"

#include "core/LDebug.h"
#include "core/config/DataConfig.h"
#include "objects/ObjectSingleton.h"
#include "objects/drops/DPBackground.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/registry/registry.h"
#include "resources/ResourceSingleton.h"

namespace client {

namespace {

ResourcePtr s_resource;
Value s_template;
bool s_loaded = false;
std::unique_ptr<DPBackground> s_background;

void addPicks(PickResultCollection& picks) {
  // End drops the background but not this registration, so the test is needed.
  if (s_background) s_background->AddPickResults(picks);
}

void _OnCreated(const ResourcePtr& resource) {
  // Reached both from the load callback and directly from Initialization. s_loaded lets one call
  // through, and is not touched while the resource is still loading.
  if (!resource->IsLoaded() || std::exchange(s_loaded, true)) return;
  s_template = resource->InstantiateGameObjectAndCombine(0);
  auto* object = InstanceAs<SceneObject>(s_template);
  const auto* filter = object ? object->getInChildren<MeshFilter>(true) : nullptr;
  const auto* renderer = object ? object->getInChildren<Renderer>(true) : nullptr;
  if (!filter || !filter->sharedMesh() || !renderer || !renderer->sharedMaterial())
    return LDebug::Error("the model of drop items needs a mesh and a material");
  s_background = std::make_unique<DPBackground>(*filter->sharedMesh(), *renderer->sharedMaterial());
  ObjectSingleton::Inst()->picking().AddPickFunction(bind<&addPicks>());
}

}  // namespace

void DropItemHandler::Initialization() {
  if (s_resource) return;
  s_resource = ResourceSingleton::Inst()->LoadResourceByID(DataConfig::s_DropItemID, bind<&_OnCreated>(), 2);
  if (s_resource) _OnCreated(s_resource);
}

DPBackground* DropItemHandler::background() { return s_background.get(); }

void DropItemHandler::Update() {
  if (s_background) s_background->Update();
}

void DropItemHandler::End() {
  s_background = nullptr;
  if (s_resource && !s_resource->IsDestroyed()) {
    // s_loaded tells that an instance was asked for, even if it had no usable mesh and no
    // background came of it.
    if (s_loaded) s_resource->DestroyGameObject(s_template);
    ResourceSingleton::Inst()->UnLoadResource(s_resource, bind<&_OnCreated>());
  }
  s_resource = nullptr;
  s_template = {};
  s_loaded = false;
}

}  // namespace client
