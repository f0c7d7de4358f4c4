/*
 * Keeps engine objects in two maps, static and dynamic, while one factory per object type makes,
 * updates and removes them. Create draws a new handle, lets the factory of the record's type build
 * the object and files the result; Delete takes the same way back. While Update runs, deletions
 * are only noted, and DeleteWaiting has to follow it to carry them out.
 */
#include "objects/manager/EngineObjectRegistry.h"

#include <utility>

#include "core/config/GlobalConfig.h"

namespace client {

// Each may take others along.
void EngineObjectRegistry::deleteWhere(auto condition) {
  for (const bool bStatic : {true, false}) {
    // Handles are gathered first, since Delete erases from the map that is being walked. A handle
    // that has vanished by its turn is ignored by Delete.
    std::vector<uint32_t> handles;
    for (const auto& [handle, object] : m_maps[bStatic])
      if (condition(*object)) handles.push_back(handle);
    for (const uint32_t handle : handles) Delete(handle, bStatic, false);
  }
}

void EngineObjectRegistry::AddFactory(eObjectType type, std::unique_ptr<ObjectFactory> factory) {
  if (ObjectFactory* old = Factory(type)) {
    // The objects go while the old factory is still in its place, because Delete looks it up by
    // type to hand them back.
    deleteWhere([&](const ObjectWrapper& object) { return object.GetObjectType() == type; });
    old->ReleaseCache();
  }
  m_arrObjectFactory.at(size_t(type)) = std::move(factory);
}

uint32_t EngineObjectRegistry::Create(const OnCreated& notify, ObjectBaseInfo* info) {
  if (!info) return 0;
  GlobalConfig::CurrentCreateObjType = info->m_eObjectType;
  ObjectFactory* factory = Factory(info->m_eObjectType);
  // The number is used up even if the factory then makes nothing. 0 is left to mean failure.
  const uint32_t handle = factory ? ++s_uHandle : 0;
  ObjectPtr object = factory ? factory->GetOrCreateObject(info, notify, handle) : nullptr;
  if (!object) {
    ObjectBaseInfo::GiveBack(info);
    return 0;
  }
  // The record is read once more here, so a factory that returns an object must not have given the
  // record back yet.
  m_maps[info->m_bStatic].set(handle, std::move(object));
  return handle;
}

void EngineObjectRegistry::Delete(uint32_t handle, bool bStatic, bool bCache) {
  const ObjectWrapper* object = Find(handle, bStatic);
  if (!object) return;
  // Only the handle is noted, so the later deletion runs with bCache false whatever was asked for.
  // One noted twice is not found the second time.
  if (m_bInOWUpdating) return m_waiting[bStatic].push_back(handle);
  // Looked up before erasing, as the object may die with its entry in the map.
  ObjectFactory* factory = Factory(object->GetObjectType());
  m_maps[bStatic].erase(handle);
  if (factory) factory->RemoveObject(handle, bCache);
}

void EngineObjectRegistry::DeleteWaiting() {
  for (const bool bStatic : {true, false}) {
    for (const uint32_t handle : m_waiting[bStatic]) Delete(handle, bStatic, false);
    m_waiting[bStatic].clear();
  }
}

void EngineObjectRegistry::DeleteAll() {
  deleteWhere([](const ObjectWrapper&) { return true; });
  ReleaseCaches();
}

void EngineObjectRegistry::Update(float fTime, float fDTime) {
  // The destructor clears the flag even when a factory throws; otherwise later deletions would go
  // on waiting.
  const struct Mark {
    bool& set;
    ~Mark() { set = false; }
  } mark{m_bInOWUpdating = true};
  for (const auto& factory : m_arrObjectFactory)
    if (factory) factory->UpdateObjects(fTime, fDTime);
}

void EngineObjectRegistry::LateUpdate(float fTime, float fDTime) {
  for (const auto& factory : m_arrObjectFactory)
    if (factory) factory->LateUpdateObjects(fTime, fDTime);
}

int32_t EngineObjectRegistry::CacheCount() const {
  int32_t count = 0;
  for (const auto& factory : m_arrObjectFactory) count += factory ? factory->GetCacheObjectNums() : 0;
  return count;
}

void EngineObjectRegistry::ReleaseCaches() {
  for (const auto& factory : m_arrObjectFactory)
    if (factory) factory->ReleaseCache();
}

}  // namespace client
