/*
 * Fills some caches at the start and later frees idle big arrays on a timer.
 */
#include "core/pools/VectorCacheManager.h"

namespace client {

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
  // The rest is kept instead of set to 0: after a step of 12 seconds 7 remain, so the next update
  // cleans again.
  m_fDeltaTime -= m_fDurationTime;
  // Each only when the one before had something to free.
  if (matrixCache.CheckGC() && floatCache.CheckGC()) weightCache.CheckGC();
}

}  // namespace client
