/*
 * Ties the shared record of an entity to the object that stands for it, which is looked up by
 * handle at each use and may be missing.
 */
#include "scene/streaming/SceneEntity.h"

#include "core/LDebug.h"
#include "objects/ObjectSingleton.h"
#include "scene/merging/DynamicMergeManager.h"

namespace client {

SceneEntity::SceneEntity(int32_t index, std::shared_ptr<ObjectBaseInfo> record, const SceneEntityStaticInfo& staticInfo)
    : m_index(index), m_qualityLevel(staticInfo.m_qualityLevel), m_info(std::move(record)) {
  if (!staticInfo.m_merged) return;
  m_mergeData = std::make_shared<MergeObjectData>(staticInfo.m_mergedIndex, true, staticInfo.m_mergedGroup);
  // The record is shared, so its other holders see this resource too. An ID of 0 means no mesh,
  // and m_refused then keeps the culler from asking for an object at every look.
  m_info->m_uResID = DynamicMergeManager::GetResourceID(*m_mergeData);
  m_refused = m_info->m_uResID == 0;
  if (m_refused) LDebug::Error("an object is left out, as its merged mesh isn't there or is damaged: ", index);
}

ObjectBaseInfo* SceneEntity::GetCloneInfo() const {
  ObjectBaseInfo* clone = m_info->Clone();
  clone->m_mergeData = m_mergeData;
  clone->m_bVisbile = true;  // whether it is shown is told to the object
  clone->m_bNeedShow = m_needShow;
  clone->m_nUseID = m_index;
  clone->m_bFullObject = clone->m_eObjectType == eObjectType::eModelObject;
  return clone;
}

ObjectWrapper* SceneEntity::Object() const {
  return m_handle ? ObjectSingleton::Inst()->_GetObject(m_handle, m_info->m_bStatic) : nullptr;
}

void SceneEntity::SetNeedShow(bool visible) {
  m_needShow = visible;
  // Without an object the wish is just kept, and GetCloneInfo hands it to the next one.
  if (ObjectWrapper* object = Object()) object->SetNeedShow(visible);
}

}  // namespace client
