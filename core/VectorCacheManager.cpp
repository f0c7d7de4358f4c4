/*
 * Rounds list sizes up to common steps, fills the caches at start and checks some of them for
 * memory to free at intervals.
 */
#include "core/VectorCacheManager.h"

namespace client {

int32_t VectorCacheBase::GetApplicableSize(int32_t size) {
  if (size < 50) return size;
  for (const int32_t bucket : {100, 200, 500, 1000})
    if (size <= bucket) return bucket;
  const int32_t step = size <= 2500 ? 500 : size <= 5000 ? 1000 : 2000;
  // Goes to the next step even from an exact multiple: 1200 gives 1500, but 1500 gives 2000.
  return size - size % step + step;
}

void VectorCacheManager::InitSingleton() {
  for (const int32_t size : {500, 5000}) intCache.PreMakeList(size);
  for (const int32_t size : {500, 1000, 2000}) {
    vec2Cache.PreMakeList(size);
    vec3Cache.PreMakeList(size);
  }
  weightCache.PreMakeList(500);
  matrixCache.PreMakeList(100);
}

void VectorCacheManager::SingletonUpdate(float, float fDTime) {
  m_fDeltaTime += fDTime;
  if (m_fDeltaTime < m_fDurationTime) return;
  // Subtracting keeps the surplus time for the next interval.
  m_fDeltaTime -= m_fDurationTime;
  // Each only when the one before had something to free.
  if (matrixCache.CheckGC() && floatCache.CheckGC()) weightCache.CheckGC();
}

}  // namespace client
