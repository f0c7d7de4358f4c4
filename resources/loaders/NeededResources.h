// NeededResources: the other resources that an asset refers to, by number.
#pragma once

#include <utility>
#include <vector>

#include "platform/base/ordered_map.h"
#include "resources/Resource.h"

namespace client {

class NeededResources {
 public:
  NeededResources() = default;
  NeededResources(const NeededResources&) = delete;
  ~NeededResources() {
    for (const auto& [resource, instance] : m_taken) resource->DestroyGameObject(instance);
  }

  void Add(const ResourcePtr& resource) { m_all.set(resource->ResID(), resource); }
  // None when it isn't there.
  ResourcePtr Get(int32_t id) const { return m_all.get(id); }

  // What all holders of the resource share; none when it isn't there, hasn't loaded or is something else. It is given
  // back at the end.
  template <class T>
  T* Share(int32_t id) const {
    const ResourcePtr resource = Get(id);
    if (!resource) return nullptr;
    m_taken.emplace_back(resource, resource->InstantiateGameObjectAndCombine(0));
    return InstanceAs<T>(m_taken.back().second);
  }

 private:
  OrderedMap<int32_t, ResourcePtr> m_all;
  mutable std::vector<std::pair<ResourcePtr, Value>> m_taken;
};

}  // namespace client
