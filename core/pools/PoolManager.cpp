/*
 * Ends waiting records and keeps the pools by type number. Clear takes a record out before it ends
 * it, so the pool is consistent when that end gives back others.
 */
#include "core/pools/PoolManager.h"

#include <algorithm>

namespace client {

ePoolObjectType PoolObjectType::Uint2Type(uint32_t u) {
  const bool known = u <= ePoolObjectType::eLong || u == ePoolObjectType::eElementLocation ||
                     u == ePoolObjectType::eObjectCacheNode || u == ePoolObjectType::eOutPoolObject;
  return known ? ePoolObjectType(u) : ePoolObjectType::eMaxPoolObject;
}

void PoolBase::end(PoolObject* obj) {
  obj->Destroy();
  delete obj;
}

void PoolBase::Clear() {
  std::ranges::reverse(m_vObjectPool);  // who waits longest ends first
  // The end of one may give others back to this pool.
  while (!m_vObjectPool.empty()) {
    PoolObject* obj = m_vObjectPool.back();
    m_vObjectPool.pop_back();
    end(obj);
  }
}

void PoolManager::UnInitSingleton() {
  // reset empties the place before the pool ends, so a record given back meanwhile finds no pool
  // and is ended at once.
  for (auto& pool : m_vObjectpools) pool.reset();
}

void PoolManager::RegObjectPool(int32_t type, std::unique_ptr<PoolBase> pool) {
  // A negative type becomes a huge number here and is refused too.
  if (uint32_t(type) >= m_vObjectpools.size()) throw OutOfRanceError();
  m_vObjectpools[size_t(type)] = std::move(pool);
}

void PoolManager::ClearCache(int32_t type) {
  if (PoolBase* pool = find(type)) pool->Clear();
  // This number is one past the last place, so find returned none above.
  if (type == ePoolObjectType::eMaxPoolObject)
    for (auto& pool : m_vObjectpools)
      if (pool) pool->Clear();
}

}  // namespace client
