// EngineObjectRegistry: all engine objects by their handles, and the factories that make them. See ObjectSingleton.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "objects/engine/ObjectFactory.h"

namespace client {

class EngineObjectRegistry {
 public:
  using Map = OrderedMap<uint32_t, ObjectPtr>;

  // A factory that leaves, or gives way to another, takes its objects along.
  void AddFactory(eObjectType type, std::unique_ptr<ObjectFactory> factory);
  void RemoveFactory(eObjectType type) { AddFactory(type, nullptr); }
  ObjectFactory* Factory(int32_t type) const {
    return uint32_t(type) < m_arrObjectFactory.size() ? m_arrObjectFactory[size_t(type)].get() : nullptr;
  }

  uint32_t Create(const OnCreated& notify, ObjectBaseInfo* info);
  ObjectWrapper* Find(uint32_t handle, bool bStatic) const {
    const ObjectPtr* found = Objects(bStatic).find(handle);
    return found ? found->get() : nullptr;
  }
  const Map& Objects(bool bStatic) const { return m_maps[bStatic]; }
  void Delete(uint32_t handle, bool bStatic, bool bCache);
  // Those whose deletion had to wait for the end of Update.
  void DeleteWaiting();
  void DeleteAll();

  void Update(float fTime, float fDTime);
  void LateUpdate(float fTime, float fDTime);

  int32_t CacheCount() const;
  void ReleaseCaches();

 private:
  void deleteWhere(auto condition);

  static inline uint32_t s_uHandle = 0;  // the last one given
  std::array<std::unique_ptr<ObjectFactory>, eObjectType::eMaxObjectTypeNums> m_arrObjectFactory;
  Map m_maps[2];  // the dynamic ones, the static ones
  std::vector<uint32_t> m_waiting[2];
  bool m_bInOWUpdating = false;
};

}  // namespace client
