/*
 * Keeps one type's objects in two places: the living by handle, the sleeping in queues by
 * resource. A request looks for a sleeper first and makes a new object only when none can be
 * revived; a removal puts the object to sleep if it may, else destroys it. While a pass walks over
 * the living, changes to that map are held back, and the pass carries them out at its end. The
 * number of sleepers is kept by hand, so code here that pushes, pops or ends one must change it
 * too.
 */
#include "objects/engine/ObjectFactory.h"

#include <algorithm>
#include <utility>

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "platform/app/system_info.h"
#include "platform/base/log.h"

namespace client {

// --- The living ones

ObjectPtr ObjectFactory::GetOrCreateObject(ObjectBaseInfo* info, const OnCreated& notify, uint32_t handle) {
  if (!info || handle == 0) return nullptr;
  ObjectPtr object = TryGetObjectFromCache(info, handle, notify);
  if (!object) object = CreateObject(info, notify, handle);
  if (object)
    (m_inMapLoop ? m_mapFastFindObjectAdd : m_mapFastFindObject).set(handle, object);
  else
    LDebug::Error("object1 createfaild", info->m_strName);
  return object;
}

void ObjectFactory::RemoveObject(uint32_t handle, bool bCache) {
  ObjectPtr object = m_mapFastFindObjectAdd.get(handle);
  if (object) {
    m_mapFastFindObjectAdd.erase(handle);
  } else if (ObjectPtr* living = m_mapFastFindObject.find(handle); living && *living) {
    // The entry stays with an empty pointer, so the running pass keeps its place in the map, and a
    // second removal of the handle finds nothing to end.
    object = std::exchange(*living, nullptr);
    if (m_inMapLoop)
      m_vFastFindObjectDelete.emplace_back(handle, object);  // it may be the one whose update runs
    else
      m_mapFastFindObject.erase(handle);
  } else {
    return;
  }
  object->OnDestroy();
  if (!bCache || !PushToPool(object)) object->Destroy();
}

template <class Step>
void ObjectFactory::pass(Step step) {
  m_inMapLoop = true;
  for (const auto& [handle, object] : m_mapFastFindObject) {
    try {
      if (object) step(*object);
    } catch (const std::exception& e) {
      logException(m_strType, e);
    }
  }
  m_inMapLoop = false;
  // Removals come first: a handle that was removed and made again in the same pass is in both
  // lists, and the other order would erase the new object.
  for (const auto& [handle, object] : m_vFastFindObjectDelete) m_mapFastFindObject.erase(handle);
  m_vFastFindObjectDelete.clear();
  if (m_mapFastFindObjectAdd.empty()) return;
  for (auto& [handle, object] : m_mapFastFindObjectAdd) m_mapFastFindObject.set(handle, std::move(object));
  m_mapFastFindObjectAdd.clear();
}

void ObjectFactory::UpdateObjects(float fTime, float fDTime) {
  pass([&](ObjectWrapper& object) {
    if (MayUpdate(object) && object.NeedAutoUpdate()) object.Update(fTime, fDTime);
  });
}

void ObjectFactory::LateUpdateObjects(float fTime, float fDTime) {
  pass([&](ObjectWrapper& object) {
    if (object.NeedAutoUpdate()) object.LateUpdate(fTime, fDTime);
  });
}

// --- The sleeping ones

void ObjectFactory::setcacheMax(int32_t count) {
  m_uCacheMax = std::max(count, 0);
  if (GlobalConfig::s_MemorySizeThreshold <= float(systemMemoryMegabytes())) m_uCacheMax *= 2;
  // A count of 20 lets one reduction end int(20 * 0.15 + 1) = 4 sleepers; doubled to 40 it lets 7
  // go.
  cMaxReductionNum = m_uCacheMax == 0 ? 0 : int32_t(float(m_uCacheMax) * 0.15f + 1);
}

ObjectPtr ObjectFactory::TryGetObjectFromCache(ObjectBaseInfo* info, uint32_t handle, const OnCreated& notify) {
  ObjectCacheQueue* queue = m_uCacheMax > 0 ? m_mapCache.find(info->m_uResID) : nullptr;
  while (const ObjectPtr object = queue ? queue->pop() : nullptr) {
    --m_uCurCacheNums;
    if (object->CanRevive()) {
      object->Revive(handle, info, notify);
      return object;
    }
    object->Destroy();
  }
  return nullptr;
}

bool ObjectFactory::PushToPool(const ObjectPtr& object) {
  if (!GlobalConfig::s_EngineIsRuning || !object->IsInited() || !object->CanRevive()) return false;
  // Asked after the plain tests, because making room may end other sleepers.
  if (!HasRoomFor(object->GetObjectBaseInfo()->m_uResID)) return false;
  object->SetActive(false);
  PutToSleep(object);
  return true;
}

void ObjectFactory::PutToSleep(const ObjectPtr& object) {
  object->SetDeepSleep();
  object->GetObjectBaseInfo()->Destroy();  // what its owner left there
  m_mapCache[object->GetObjectBaseInfo()->m_uResID].push(object);
  ++m_uCurCacheNums;
}

bool ObjectFactory::Reduction(int32_t resId) {
  const float now = GlobalConfig::Time_Ms();
  if (now <= mLastReductionTime + cReductionFreq) return false;
  // Noted even if nothing ends, so that a full cache isn't searched at each removal. With 50000
  // noted, 70000 is refused and 70001 isn't.
  mLastReductionTime = now;
  int32_t ended = 0;
  for (auto it = m_mapCache.begin(); it != m_mapCache.end() && ended < cMaxReductionNum;) {
    if (it->first != resId && it->second.delOne(now - cReductionTime)) ++ended;
    it = it->second.Count() == 0 ? m_mapCache.erase(it) : ++it;
  }
  m_uCurCacheNums -= ended;
  return ended > 0;
}

void ObjectFactory::ReleaseCache() {
  // Moved out first, so that nothing that runs while they end finds them here.
  auto sleeping = std::exchange(m_mapCache, {});
  m_uCurCacheNums = 0;
  for (auto& [resId, queue] : sleeping) queue.clear();
}

}  // namespace client
