/*
 * Stores callback ids by an object's instance id, not by the object, so an entry can outlast it
 * until size() sweeps it out. raise also leaves the id in s_UserID, or 0 if there is none.
 */
#include "ui/base/StreamDataBehaviour.h"

#include <algorithm>

#include "platform/registry/registry.h"

namespace client {

void CallbackIds::set(const SceneObject& object, int32_t callbackId) {
  // With 50 survivors the next sweep comes at 100 entries, with 10 at 64, so sweeps grow rarer as
  // the map grows.
  if (ids_.size() >= sweepAt_) sweepAt_ = std::max<size_t>(64, 2 * size());
  ids_[object.instanceId()] = callbackId;
}

bool CallbackIds::add(const SceneObject& object, int32_t callbackId) {
  if (contains(object)) return false;
  set(object, callbackId);
  return true;
}

int32_t CallbackIds::get(const SceneObject& object) const {
  const auto found = ids_.find(object.instanceId());
  return found == ids_.end() ? 0 : found->second;
}

int32_t CallbackIds::raise(const SceneObject& object) const { return StreamDataBehaviour::s_UserID = get(object); }

size_t CallbackIds::size() {
  std::erase_if(ids_, [](const auto& entry) { return !findObject(entry.first); });
  return ids_.size();
}

void StreamDataBehaviour::describe(ClassOf<StreamDataBehaviour>& c) {
  c.name("Varnel.CommonSystem.UICommon.StreamDataBehaviour").base<Component>();
  c.var("s_UserID", &s_UserID);
}

}  // namespace client
