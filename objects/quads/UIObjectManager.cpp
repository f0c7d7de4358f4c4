/*
 * Keeps the quads in a map by id. Callers change a quad's m_data, and Update copies it into the
 * material, so several changes in a frame cost one copy. Ids that are given back wait in a queue
 * and are used up before m_iMaxId grows.
 */
#include "objects/quads/UIObjectManager.h"

#include "core/LDebug.h"
#include "core/config/ShaderIds.h"
#include "graphics/ScreenQuads.h"

namespace client {

UIQuadObject::UIQuadObject(Texture* texture, bool isUI)
    : m_isUI(isUI), m_object("ui_quad_object", MeshEx::Make<ScreenQuad>(), ShaderIds::UI_QUAD_TEXTURE) {
  m_object.material().setMainTexture(texture);
  Update();
}

void UIQuadObject::Update() {
  Material& material = m_object.material();
  material.setVector(ScreenQuad::s_POSOFFSET, m_data.vertex);
  material.setVector(ScreenQuad::s_UVOFFSET, m_data.uv);
  material.setVector(ScreenQuad::S_COLOR, m_data.color);
}

int32_t UIObjectManager::CreateNewObject(Texture* texture, bool isUI) {
  // After 0, 1 and 2 were made and 1 was destroyed, the next quad gets 1, and the one after it 3.
  if (m_vWaitId.empty()) m_vWaitId.push_back(m_iMaxId++);
  const int32_t id = m_vWaitId.front();
  m_vWaitId.pop_front();
  m_listObject.try_emplace(id, texture, isUI);
  return id;
}

UIQuadObject* UIObjectManager::Find(int32_t id) {
  const auto found = m_listObject.find(id);
  // A map's entries stay where they are, so the pointer holds until this id is destroyed.
  if (found != m_listObject.end()) return &found->second;
  LDebug::Warning("ui对象不存在，", id);
  return nullptr;
}

void UIObjectManager::DestroyByID(int32_t id) {
  // Only an id that was in use is queued; queued twice, it would be handed to two callers.
  if (m_listObject.erase(id)) m_vWaitId.push_back(id);
}

void UIObjectManager::SetAllVisible(bool isShow) {
  for (auto& [id, quad] : m_listObject)
    if (!quad.m_isUI) quad.SetVisible(isShow);
}

void UIObjectManager::Update() {
  for (auto& [id, quad] : m_listObject) quad.Update();
}

}  // namespace client
