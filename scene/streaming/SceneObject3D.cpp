/*
 * Makes and retires the objects behind scene entities. The factory picks the class by whether the
 * record has merge data. A plain model shows its resource's own node, while a merged one loads a
 * texture, asks the scene's DynamicMergeManager for a mesh with it, and becomes ready in onMerged.
 * Plain models can sleep in the factory's cache; the nodes of merged ones go back to the merge
 * pool instead.
 */
#include "scene/streaming/SceneObject3D.h"

#include "core/LDebug.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "resources/Resource.h"
#include "scene/merging/DynamicMergeManager.h"

namespace client {

// A model

bool SceneObject3D::_GetGameObjectByRes(const ResourcePtr& res) {
  if (!StaticObject::_GetGameObjectByRes(res)) return false;
  m_goo = nullptr;
  m_Object->setName(m_ObjectInfo->m_strName);
  return true;
}

void SceneObject3D::_ReSetResInfo(const ResourcePtr& res) {
  StaticObject::_ReSetResInfo(res);
  if (m_Object) m_Object->setName(m_ObjectInfo->m_strName);  // not that of the entity which it served before
}

void SceneObject3D::__InnerSetPos() {
  if (Transform* place = readyTransform()) place->setLocalPosition(GetPos());
}

void SceneObject3D::_SetActive() {
  if (IsInited() && m_Object) m_Object->setActive(IsActive() && IsNeedShow());
}

void SceneObject3D::_SetSleep() {
  if (m_Object) m_Object->setActive(false);
}

// A merged mesh

SceneMergedObject::SceneMergedObject(uint32_t handle, OnCreated notify, ObjectBaseInfo* info)
    : SceneObject3D(handle, std::move(notify), info) {
  constexpr const char* kSuffixes[] = {"_msm", "_ngm", "_fgm"};
  // A group outside the table leaves the name as it is. Entity 12 in group 1 is called "12_ngm".
  if (const auto kind = size_t(info->m_mergeData->m_mergedGroup); kind < std::size(kSuffixes))
    setName(std::to_string(info->m_nUseID) + kSuffixes[kind]);
  // Held weakly, as an object may outlast the scene's merger; each use has to lock it.
  if (DynamicMergeManager* merger = DynamicMergeManager::Inst()) m_merger = merger->weak_from_this();
}

void SceneMergedObject::ResourceLoaded(const ResourcePtr& res) {
  if (state() != ObjectState::Loading) return LDebug::Error("can not be here!");
  m_texture = res->InstantiateGameObjectAndCombine(eCullLayerDefine::eCL_Default);
  const auto merger = m_merger.lock();
  if (!merger) return onMerged(nullptr);
  // The captured pointer keeps this object alive until the answer comes, even if it is deleted
  // meanwhile. onMerged then passes the node on to the pool and shows nothing.
  merger->Request(*m_ObjectInfo->m_mergeData, InstanceAs<Texture2D>(m_texture),
                  [this, alive = shared_from_this()](MergeRefrencesPtr reference) { onMerged(std::move(reference)); });
}

void SceneMergedObject::onMerged(MergeRefrencesPtr reference) {
  if (IsDestroyed()) {
    if (reference) m_merger.lock()->pool().Push(std::move(reference));
    return;
  }
  if (!reference) return enter(ObjectState::Failed);
  reference->m_gameobject->setName(name());
  m_refrence = std::move(reference);
  m_Object = m_refrence->m_gameobject;
  m_strOrigName = name();
  m_fObjectInitProcess = 0.7f;
  enter(ObjectState::Ready);
  SetCullLayer(eCullLayerDefine::eCL_SceneModel);
  _SetActive();
  OnInited();
}

void SceneMergedObject::_DestroyInnerObject() {
  // The node belongs to m_refrence, so it is let go before the base class cleans up. The texture
  // is destroyed only after the mesh that uses it has been handed back.
  m_Object = nullptr;
  if (const auto merger = m_merger.lock(); merger && m_refrence) merger->pool().Push(std::move(m_refrence));
  m_refrence = nullptr;
  if (m_res) m_res->DestroyGameObject(std::exchange(m_texture, {}));
  SceneObject3D::_DestroyInnerObject();
}

// Their factory

ObjectPtr SceneObjectFactory3D::CreateObject(ObjectBaseInfo* info, const OnCreated& notify, uint32_t handle) {
  if (info->m_mergeData) return std::make_shared<SceneMergedObject>(handle, notify, info);
  return std::make_shared<SceneObject3D>(handle, notify, info);
}

bool SceneObjectFactory3D::PushToPool(const ObjectPtr& object) {
  const ObjectBaseInfo& record = *object->GetObjectBaseInfo();
  // What never got ready isn't worth keeping, and a merged object has already its own pool for the
  // node.
  if (!object->IsInited() || record.m_mergeData || !HasRoomFor(record.m_uResID)) return false;
  PutToSleep(object);
  return true;
}

void SceneObjectFactory3D::LateUpdateObjects(float fTime, float fDTime) {
  if (DynamicMergeManager* merger = DynamicMergeManager::Inst()) merger->pool().Update();
  ObjectFactory::LateUpdateObjects(fTime, fDTime);
}

}  // namespace client
