/*
 * Ties an entity's record to the engine object that its handle names. What has to outlast the
 * object, such as whether it shows, is kept here and given to the next one.
 */
#include "scene/flat/SceneEntity2D.h"

#include "objects/ObjectSingleton.h"

namespace client {

SceneEntity2D::SceneEntity2D(int32_t index, std::shared_ptr<ObjectBaseInfo> record, const StaticInfo2D& staticInfo)
    : m_index(index), m_info(std::move(record)) {
  m_info->m_sortingLayer = staticInfo.m_layer;
  m_info->m_bStatic = staticInfo.m_static;
}

ObjectWrapper* SceneEntity2D::Object() const {
  // The handle is looked up together with m_bStatic, so that flag must not change while there is
  // an object.
  return m_handle ? ObjectSingleton::Inst()->_GetObject(m_handle, m_info->m_bStatic) : nullptr;
}

void SceneEntity2D::SetNeedShow(bool visible) {
  m_needShow = visible;
  if (ObjectWrapper* object = Object()) object->SetNeedShow(visible);
}

void SceneEntity2D::ResetObjectWrapper() const {
  ObjectWrapper* object = Object();
  if (!object) return;
  if (m_info->m_bNeedDelay) object->SetDelay(float(m_info->m_nDelayMin), float(m_info->m_nDelayMax));
  object->SetNeedShow(m_needShow);
}

}  // namespace client
