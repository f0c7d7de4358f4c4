// CacheHelper: lends four large buffers for work that needs one for a moment.
//
//   const int32_t index = CacheHelper::GetValidByteCacheIndex(size);
//   if (index >= 0) {
//     use(CacheHelper::GetByteCache(index));
//     CacheHelper::UnLockByteCache(index);
//   }
//
// Main thread only.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

namespace client {

class CacheHelper {
 public:
  static constexpr int32_t m_iByteLocks = 4, m_cacheSize = 512000;

  // The first free one, which is taken now; -1 when all are, or when they are too small.
  static int32_t GetValidByteCacheIndex(int32_t cacheSize) {
    for (size_t i = 0; i < m_iByteLocks && cacheSize <= m_cacheSize; ++i) {
      if (m_bByteCacheLocks[i]) continue;
      m_bByteCacheLocks[i] = true;
      m_byteCaches[i].resize(m_cacheSize);
      return int32_t(i);
    }
    return -1;
  }
  // These throw for a number that no buffer has.
  static std::span<uint8_t> GetByteCache(int32_t index) { return m_byteCaches.at(size_t(index)); }
  static void UnLockByteCache(int32_t index) { m_bByteCacheLocks.at(size_t(index)) = false; }

 private:
  static inline std::array<bool, m_iByteLocks> m_bByteCacheLocks;
  static inline std::array<std::vector<uint8_t>, m_iByteLocks> m_byteCaches;
};

}  // namespace client
