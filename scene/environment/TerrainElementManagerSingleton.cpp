/*
 * Keeps the terrain elements under running handles and, while some of them are fog, draws the mask
 * that they need. CreateTerrainElementObject looks the number up in the resource, which it fetches
 * on first use, and stores the new element in the map that the other methods work on.
 * PrepareRender gives each fog element the mask and then draws it with a second camera that
 * follows the main one. InitSingleton has to come first, as it registers the resource's manager
 * and makes the camera and the texture.
 */
#include "scene/environment/TerrainElementManagerSingleton.h"

#include <algorithm>

#include "core/Classes.h"
#include "core/LDebug.h"
#include "core/config/DataConfig.h"
#include "platform/app/screen.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "render/RenderSingleton.h"
#include "resources/ResourceSingleton.h"

namespace client {

// Scripts pass plain numbers; the fields left out here keep their defaults, so the element is
// shown and active from the start.
static uint32_t place(int32_t id, float x, float y, float z, float dir, int32_t sortOrder) {
  return theInst<TerrainElementManagerSingleton>().CreateTerrainElementObject(
      {.m_TerrainElementId = id, .m_vPosition = {x, y, z}, .m_fDir = dir, .m_iSortOrder = sortOrder});
}

void TerrainElementManagerSingleton::describe(ClassOf<TerrainElementManagerSingleton>& c) {
  using T = TerrainElementManagerSingleton;
  c.name("TerrainElementManagerSingleton").open("Inst", &T::Inst);
  c.fn("CreateTerrainElementObject", &place).fn("ClearAllElement", onInst<&T::ClearAllElement>);
  c.fn("GetTerrainElementObject", onInst<&T::GetTerrainElementObject>);
  c.fn("DeleteTerrainElementObject", onInst<&T::DeleteTerrainElementObject>);
}

void TerrainElementManagerSingleton::InitSingleton() {
  ResourceSingleton::Inst()->RegManager<TerrainElementResource>(eResType::eTerrainElement, "npc",
                                                                ResourceManager::kKeep);
  if (!m_Camera) m_Camera = &SceneObject::make("viewCamera")->add<Camera>();
  // It draws only when PrepareRender tells it to.
  m_Camera->setEnabled(false);
  OnReSize(0, 0);
}

void TerrainElementManagerSingleton::UnInitSingleton() {
  if (const auto file = std::exchange(m_TerrainElementResource, nullptr); file && ResourceSingleton::Inst())
    ResourceSingleton::Inst()->UnLoadResource(file);
  ClearAllElement();
  if (m_Camera) destroyNow(&m_Camera->object());
  destroyNow(m_RenderTarget);
}

void TerrainElementManagerSingleton::OnReSize(float, float) {
  destroy(m_RenderTarget);
  // A screen of 1920 by 1080 gives 960 by 540; without the lower bound a side of 1 would give 0.
  m_RenderTarget = create<RenderTexture>(std::max(screenWidth() / 2, 1), std::max(screenHeight() / 2, 1));
}

uint32_t TerrainElementManagerSingleton::CreateTerrainElementObject(const TerrainElementRuntimeConfig& config) {
  // A file that isn't there yet is asked for again at the next call, and a failed call uses up no
  // handle.
  auto& file = m_TerrainElementResource;
  if (!file)
    file = std::dynamic_pointer_cast<TerrainElementResource>(
        ResourceSingleton::Inst()->GetResource(DataConfig::s_TerrainElementID));
  const auto data = file && file->IsLoaded() ? file->GetTerrainElementData(config.m_TerrainElementId) : nullptr;
  if (!data) {
    LDebug::Error("找不到对应ID的TerrainElement数据");
    return 0;
  }
  const uint32_t handle = ++m_CurrentTerrainElementID;
  m_MapAllTerrainElementObject.emplace(handle, std::make_shared<TerrainElementObject>(handle, *data, config));
  return handle;
}

std::shared_ptr<TerrainElementObject> TerrainElementManagerSingleton::GetTerrainElementObject(uint32_t handle) const {
  const auto found = m_MapAllTerrainElementObject.find(handle);
  return found == m_MapAllTerrainElementObject.end() ? nullptr : found->second;
}

// Scripts may still hold them.
void TerrainElementManagerSingleton::DeleteTerrainElementObject(uint32_t handle) {
  if (const auto element = GetTerrainElementObject(handle)) element->Destroy();
  m_MapAllTerrainElementObject.erase(handle);
}

// Takes the first entry anew each time, since the delete removes it from the map.
void TerrainElementManagerSingleton::ClearAllElement() {
  while (!m_MapAllTerrainElementObject.empty()) DeleteTerrainElementObject(m_MapAllTerrainElementObject.begin()->first);
}

void TerrainElementManagerSingleton::PrepareRender() {
  bool wanted = false;
  for (const auto& [handle, element] : m_MapAllTerrainElementObject) {
    if (element->type() != eTerrainElementType::eTET_Fog) continue;
    // Given anew each time, because OnReSize replaces the texture and an element takes none before
    // it is inited.
    element->setViewMaskTexture(viewMask());
    wanted = true;
  }
  const Camera* main = RenderSingleton::Inst()->GetMainCamera();
  if (!wanted || !main || !m_Camera) return;
  // The copy comes first, as the lines below replace some of what it brings.
  m_Camera->copyFrom(*main);
  m_Camera->transform().setPosition(main->transform().position());
  m_Camera->transform().setRotation(main->transform().rotation());
  m_Camera->clearMode = ClearMode::Color;
  m_Camera->background = Color::white();
  m_Camera->cullingMask = eWorldMask::eCustomWorld1;
  m_Camera->setTargetBuffers(nullptr, nullptr);
  m_Camera->setTarget(viewMask());
  m_Camera->render();
}

}  // namespace client
