/*
 * Loads suits by id and keeps hidden instances of them as sources to copy from. A SuitResource
 * shares one load among its copies, a SuitInstance holds such a handle with the object made from
 * it, and EquipData keeps the instances by id and counts how often each is handed out.
 */
#include "objects/equipment/EquipData.h"

#include <algorithm>

#include "core/config/Enumerations.h"
#include "core/config/GlobalConfig.h"
#include "platform/registry/registry.h"
#include "resources/ResourceSingleton.h"

namespace client {

SuitResource::SuitResource(int32_t id) {
  constexpr int32_t kWeight = 3;
  const ResourcePtr res = ResourceSingleton::Inst()->LoadResourceByID(id, {}, kWeight);
  if (!res) return;
  // The deleter runs when the last copy goes. It keeps the resource alive until then, and skips
  // unloading when the manager is gone or the resource destroyed.
  m_res = {res.get(), [res](Resource*) {
             if (ResourceSingleton::Inst() && !res->IsDestroyed()) ResourceSingleton::Inst()->UnLoadResource(res);
           }};
}

int32_t SuitResource::id() const { return m_res ? m_res->ResID() : 0; }

// Needs a resource that isn't empty, as it is used at once.
SuitInstance::SuitInstance(SuitResource res) : m_res(std::move(res)) {
  m_obj = InstanceAs<SceneObject>(m_res->InstantiateGameObjectAndCombine(eCullLayerDefine::eCL_Default));
  if (m_obj) m_obj->setActive(false);
}

SuitInstance::~SuitInstance() {
  if (m_obj.everSet()) m_res->DestroyGameObject(m_obj);
}

bool EquipData::HasRes(int32_t id) const {
  const EquipResourceData* entry = m_resCache.find(id);
  return entry && entry->instance->obj() && !entry->instance->res()->IsOutdated();
}

const SuitInstance* EquipData::TryGetObj(int32_t id) {
  if (!HasRes(id)) return nullptr;
  EquipResourceData& entry = m_resCache[id];
  ++entry.m_callTimes;
  return entry.instance.get();
}

// The pointer is valid only until its entry is removed, which a later call may do.
const SuitInstance* EquipData::GetOrStore(const SuitResource& res) {
  if (const SuitInstance* known = TryGetObj(res.id())) return known;
  auto instance = std::make_unique<SuitInstance>(res);
  if (!instance->obj()) return nullptr;
  // A stale entry goes only after its replacement was made, and its call count goes with it.
  m_resCache.erase(res.id());
  // With a limit of 10, a count of 10 removes nothing and a count of 11 removes one entry. The new
  // one isn't in yet, so it can't be chosen.
  if (count() > GlobalConfig::s_SuitModelNum) _RemoveUselestRes();
  EquipResourceData& entry = m_resCache[res.id()];
  entry.instance = std::move(instance);
  ++entry.m_callTimes;
  return entry.instance.get();
}

void EquipData::_RemoveUselestRes() {
  const auto least = std::min_element(m_resCache.begin(), m_resCache.end(), [](const auto& a, const auto& b) {
    return a.second.m_callTimes < b.second.m_callTimes;
  });
  if (least != m_resCache.end()) m_resCache.erase(least);
}

void EquipData::_RemoveFarthestRes() {
  if (!m_resCache.empty()) m_resCache.erase(m_resCache.begin());
}

}  // namespace client
