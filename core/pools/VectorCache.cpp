/*
 * Rounds list sizes up to shared buckets: 49 stays 49, 50 becomes 100, 1200 becomes 1500 and 1500
 * becomes 2000.
 */
#include "core/pools/VectorCache.h"

namespace client {

int32_t VectorCacheBase::GetApplicableSize(int32_t size) {
  if (size < 50) return size;
  for (const int32_t bucket : {100, 200, 500, 1000})
    if (size <= bucket) return bucket;
  const int32_t step = size <= 2500 ? 500 : size <= 5000 ? 1000 : 2000;
  return size - size % step + step;
}

}  // namespace client
