// EquipData: the cache of suits. It keeps one hidden instance of each suit that was worn lately, and all displays take
// their parts from that. ObjectSingleton has the one that they share.
//
//   SuitResource suit(id);                            // begins to load
//   ...
//   if (suit->IsLoaded()) dressFrom(cache.GetOrStore(suit));
//
// Main thread only.
#pragma once

#include <memory>

#include "core/Platform.h"
#include "platform/base/ordered_map.h"
#include "platform/object/scene_object.h"

namespace client {

class Resource;

// A reference to a suit's resource, which is given back with the last copy.
class SuitResource {
 public:
  SuitResource() = default;
  // Stays empty when there is no such resource.
  explicit SuitResource(int32_t id);

  explicit operator bool() const { return bool(m_res); }
  Resource& operator*() const { return *m_res; }
  Resource* operator->() const { return m_res.get(); }
  int32_t id() const;  // 0 when it is empty

 private:
  std::shared_ptr<Resource> m_res;
};

// An inactive instance of a loaded suit, which ends with this.
class SuitInstance {
 public:
  explicit SuitInstance(SuitResource res);
  ~SuitInstance();
  SuitInstance(const SuitInstance&) = delete;

  const SuitResource& res() const { return m_res; }
  SceneObject* obj() const { return m_obj.get(); }  // none when the resource gave none

 private:
  const SuitResource m_res;
  Ref<SceneObject> m_obj;
};

class EquipData {
 public:
  bool HasRes(int32_t id) const;
  // None when it isn't here. Each answer counts as a use.
  const SuitInstance* TryGetObj(int32_t id);
  // The same, made when it isn't here; beyond GlobalConfig::s_SuitModelNum the least used one goes first.
  const SuitInstance* GetOrStore(const SuitResource& res);
  int32_t count() const { return int32_t(m_resCache.size()); }

  // The least used one goes, or the oldest, or all.
  void _RemoveUselestRes();
  void _RemoveFarthestRes();
  void ReleaseAllResource() { m_resCache.clear(); }

 private:
  struct EquipResourceData {
    std::unique_ptr<SuitInstance> instance;
    int32_t m_callTimes = 0;
  };
  OrderedMap<int32_t, EquipResourceData> m_resCache;  // the oldest first
};

}  // namespace client
