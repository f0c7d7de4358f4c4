/*
 * Decides at each look which entities need an object, from the quadtree nodes in the camera's
 * view. Update marks what the last look saw as unloadable, lets see() mark anew what is seen now,
 * then deletes what kept the old mark and creates what is missing. The two lists swap at the end,
 * so m_destroyMap holds the last look.
 */
#include "scene/streaming/SceneQuadTreeCuller.h"

#include <algorithm>

#include "core/config/GlobalConfig.h"
#include "render/CameraFrustumCuller.h"
#include "scene/blocks/QuadTreeDataBlock.h"

namespace client {

SceneQuadTreeCuller::SceneQuadTreeCuller(const QuadTreeNode& root, std::span<SceneEntity> entities,
                                         CreateSceneObject create, DestroySceneObject destroy)
    : m_root(root),
      m_entities(entities),
      m_creator(std::move(create)),
      m_destroier(std::move(destroy)),
      m_cullQuality(GlobalConfig::GetDeviceLevel()) {
  m_createMap.reserve(entities.size());
  m_destroyMap.reserve(entities.size());
}

void SceneQuadTreeCuller::Update(bool away) {
  DynamicLoadControl::Update();
  // What was seen on leaving is remembered and counts as seen while away, so its objects are still
  // there on return.
  if (away && !m_away) m_home = m_destroyMap;
  m_away = away;
  for (SceneEntity* entity : m_destroyMap) entity->m_gridFlag = eStaticEntiyFlag::eDSEF_UNLOAD;
  _Culling();
  for (SceneEntity* entity : m_home) see(*entity);
  if (!away) m_home.clear();  // the next look is that of home
  _UpdateObject();
  m_destroyMap.swap(m_createMap);
  m_createMap.clear();
}

void SceneQuadTreeCuller::see(SceneEntity& entity) {
  // The mark also keeps out duplicates, when several nodes list an entity.
  if (entity.m_gridFlag == eStaticEntiyFlag::eDSEF_CREATE || entity.m_qualityLevel > m_cullQuality) return;
  entity.m_gridFlag = eStaticEntiyFlag::eDSEF_CREATE;
  m_createMap.push_back(&entity);
}

void SceneQuadTreeCuller::_Culling() {
  const auto visit = [this](const QuadTreeNode& node) {
    if (CameraFrustumCuller::IsInFrustumAABB(node.m_center, node.m_extends)) _queue.push_back(&node);
  };
  _queue.clear();
  visit(m_root);
  // The queue grows during the walk, so it is read by index.
  for (size_t next = 0; next < _queue.size(); ++next) {
    const QuadTreeNode& node = *_queue[next];
    if (!node.m_minNode) {
      for (const QuadTreeNode& child : node.m_childs) visit(child);
      continue;
    }
    for (const uint16_t index : node.m_indecies) see(m_entities[index]);
  }
}

void SceneQuadTreeCuller::_UpdateObject() {
  for (SceneEntity* entity : m_destroyMap)
    if (entity->m_handle && entity->m_gridFlag == eStaticEntiyFlag::eDSEF_UNLOAD) m_destroier(*entity);
  const auto isMissing = [](const SceneEntity* one) { return !one->m_handle && !one->m_refused && one->NeedShow(); };
  if (std::ranges::count_if(m_createMap, isMissing) > DynamicLoadControl::s_leap) DynamicLoadControl::Initialization();
  for (SceneEntity* entity : m_createMap) {
    // What is left over stays in the list without a handle and is tried again at the next look, if
    // still seen.
    if (!DynamicLoadControl::allowCreate()) return;
    if (isMissing(entity)) m_creator(entity->m_index, true, *entity);
  }
}

}  // namespace client
