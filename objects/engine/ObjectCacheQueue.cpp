/*
 * Keeps sleeping objects in order of arrival, each stamped with the engine time, so that reuse
 * takes from the back while expiry needs to look only at the front.
 */
#include "objects/engine/ObjectCacheQueue.h"

#include "core/config/GlobalConfig.h"
#include "objects/engine/ObjectWrapper.h"

namespace client {

// The object must not be null: delOne calls it unchecked, and clear would take it for the end of
// the queue.
void ObjectCacheQueue::push(std::shared_ptr<ObjectWrapper> obj) {
  m_nodes.push_back({GlobalConfig::Time_Ms(), std::move(obj)});
}

std::shared_ptr<ObjectWrapper> ObjectCacheQueue::pop() {
  if (m_nodes.empty()) return nullptr;
  std::shared_ptr<ObjectWrapper> newest = std::move(m_nodes.back().mObj);
  m_nodes.pop_back();
  return newest;
}

bool ObjectCacheQueue::delOne(float timeStamp) {
  if (m_nodes.empty() || m_nodes.front().mTimeStamp > timeStamp) return false;
  const std::shared_ptr<ObjectWrapper> oldest = std::move(m_nodes.front().mObj);
  m_nodes.pop_front();
  oldest->Destroy();
  return true;
}

void ObjectCacheQueue::clear() {
  while (const std::shared_ptr<ObjectWrapper> obj = pop()) {
    obj->OnDestroy();
    obj->Destroy();
  }
}

}  // namespace client
