// VectorCache: lends large lists and arrays of one element type, so that their memory is used again.
//
//   std::vector<Vec3> points;
//   auto& cache = VectorCacheManager::Inst()->vec3Cache;
//   cache.AttainList(count, points);       // empty, with room for as many
//   ...
//   cache.ReleaseList(points);             // and points is empty again
//
// Any thread. Who keeps what was lent does no harm.
#pragma once

#include <algorithm>
#include <cstdint>
#include <mutex>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "core/Errors.h"
#include "core/GF.h"
#include "core/LDebug.h"
#include "platform/base/math.h"
#include "platform/base/number.h"

namespace client {

struct VectorCacheBase {
  static constexpr int32_t GC_SIZE = 1024;     // arrays longer than this
  static constexpr int32_t GC_DURATION = 600;  // are freed when nobody asked for one in so many seconds

  // Lists of nearby sizes share a bucket: the room that a list for `size` elements gets. Up to 1000 a bucket's own size
  // stays, above that even a round size moves up a step.
  static int32_t GetApplicableSize(int32_t size);
};

template <class T>
class VectorCache : public VectorCacheBase {
 public:
  // An empty list; answers its bucket.
  int32_t AttainList(int32_t size, std::vector<T>& outVecList) {
    if (size < 0) throw OutOfRanceError();
    const int32_t bucket = GetApplicableSize(size);
    outVecList = take(m_listLock, m_mapList, bucket);
    outVecList.reserve(size_t(bucket));
    return bucket;
  }
  // Takes a list back, under its bucket or with 0 by its own room. One that fits nowhere is freed.
  void ReleaseList(std::vector<T>& list, int32_t size = 0) {
    std::vector<T> returned = std::exchange(list, {});
    returned.clear();
    give(m_listLock, m_mapList, size == 0 ? int32_t(returned.capacity()) : size, returned);
  }
  // Makes sure that there is one.
  void PreMakeList(int32_t size) {
    std::vector<T> list;
    AttainList(size, list);
    ReleaseList(list);
  }

  // An array of exactly this length, all zero; answers the length.
  int32_t AttainArray(int32_t size, std::vector<T>& outArray) {
    if (size < 0) throw OutOfRanceError();
    outArray = take(m_arrayLock, m_mapArray, size);
    outArray.resize(size_t(size), zero());
    if (size > GC_SIZE) {
      const std::lock_guard lock(m_arrayLock);
      if (m_mapSizeCount.insert_or_assign(size, GF::Seconds()).second) m_bigSizeKeys.push_back(size);
    }
    return size;
  }
  void ReleaseArray(std::vector<T>& array, int32_t size = 0) {
    std::vector<T> returned = std::exchange(array, {});
    std::fill(returned.begin(), returned.end(), zero());
    give(m_arrayLock, m_mapArray, size == 0 ? int32_t(returned.size()) : size, returned);
  }

  // Frees one big array that nobody asked for in a long time; false when there was none.
  bool CheckGC() {
    const std::lock_guard lock(m_arrayLock);
    const double now = GF::Seconds();
    for (const int32_t size : m_bigSizeKeys) {
      if (now - m_mapSizeCount[size] <= GC_DURATION || m_mapArray[size].empty()) continue;
      m_mapArray[size].pop_back();
      LDebug::Error("listArray gc ");
      return true;
    }
    return false;
  }

  // Appends the source. An empty one appends nCopyCount zeros instead, if that is more than 1. A destination without
  // room for the source from dstIdx on is logged, and grows.
  static void CopyList(const std::vector<T>& srcList, std::vector<T>& dstList, int32_t dstIdx, int32_t nCopyCount) {
    const int32_t count = int32_t(srcList.size()), room = int32_t(dstList.capacity());
    if (dstIdx + count > room)
      LDebug::Error(" > nDstCapacity --  " + toText(room) + "  endPos = " + toText(dstIdx + count) +
                    " nSrcCount=" + toText(count) + " dstIdx=" + toText(dstIdx));
    if (count > 0)
      dstList.insert(dstList.end(), srcList.begin(), srcList.end());
    else if (nCopyCount > 1)
      dstList.resize(dstList.size() + size_t(nCopyCount), zero());
  }
  // Without enough room it copies nothing and logs a warning.
  static void CopyListToArray(const std::vector<T>& srcList, std::vector<T>& dstArr, int32_t dstIndex) {
    const int32_t count = int32_t(srcList.size()), left = int32_t(dstArr.size()) - dstIndex;
    if (dstIndex < 0 || left < count) {
      LDebug::Warning("CopyListToArray srcCount " + toText(count) + " < nLeftLen" + toText(left));
      return;
    }
    std::copy(srcList.begin(), srcList.end(), dstArr.begin() + dstIndex);
  }

 private:
  // What was given back, by size. Only sizes that somebody once asked for have a place.
  using Stacks = std::unordered_map<int32_t, std::vector<std::vector<T>>>;

  static T zero() {
    if constexpr (std::is_same_v<T, Mat4>)
      return Mat4(0.f);  // its default is the identity
    else
      return T();
  }
  static std::vector<T> take(std::mutex& mutex, Stacks& stacks, int32_t size) {
    const std::lock_guard lock(mutex);
    auto& stack = stacks[size];
    if (stack.empty()) return {};
    std::vector<T> last = std::move(stack.back());
    stack.pop_back();
    return last;
  }
  static void give(std::mutex& mutex, Stacks& stacks, int32_t size, std::vector<T>& returned) {
    if (returned.capacity() == 0) return;
    const std::lock_guard lock(mutex);
    if (const auto stack = stacks.find(size); stack != stacks.end()) stack->second.push_back(std::move(returned));
  }

  std::mutex m_listLock, m_arrayLock;  // never held together
  Stacks m_mapList, m_mapArray;
  std::vector<int32_t> m_bigSizeKeys;
  std::unordered_map<int32_t, double> m_mapSizeCount;  // when a big array was last asked for
};

}  // namespace client
