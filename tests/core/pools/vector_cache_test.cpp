/*
 * Tests a cache that lends vectors by size bucket and takes their memory back for the next
 * borrower. The tests compare `data()` pointers to see that memory is really reused, and move a
 * manual clock to see when idle memory is freed. The copy helpers need no cache object.
 */
#include <gtest/gtest.h>

#include "core/pools/VectorCacheManager.h"
#include "platform/app/time.h"

using namespace client;

namespace {

TEST(VectorCache, ListsShareBucketsOfNearbySizes) {
  // A size on a step may keep it or go up: 1000 stays 1000, but 1500 gives 2000.
  const std::pair<int, int> buckets[] = {{0, 0},       {49, 49},     {50, 100},    {100, 100},
                                         {1000, 1000}, {1001, 1500}, {1500, 2000}, {2500, 3000},
                                         {5000, 6000}, {5001, 6000}, {6000, 8000}};
  VectorCache<int> cache;
  for (const auto& [size, bucket] : buckets) {
    std::vector<int> list;
    EXPECT_EQ(cache.AttainList(size, list), bucket);
    EXPECT_EQ(list.capacity(), size_t(bucket));
  }
  std::vector<int> list, again;
  cache.AttainList(300, list);
  const int* memory = list.data();
  // 400 values still fit, so the memory stays the same and the request for 450 finds it.
  list.assign(400, 7);
  cache.ReleaseList(list);
  EXPECT_EQ(list.capacity(), 0u);
  cache.AttainList(450, again);
  EXPECT_EQ(again.data(), memory);
  EXPECT_TRUE(again.empty());
  EXPECT_THROW(cache.AttainList(-1, list), OutOfRanceError);
}

TEST(VectorCache, ArraysComeBackZeroAndBigOnesAreFreedWhenIdle) {
  VectorCache<Mat4> cache;
  std::vector<Mat4> array;
  setManualStep(1);
  cache.AttainArray(2048, array);
  EXPECT_EQ(array[2047], Mat4(0.f));
  array[5] = Mat4(3.f);
  const Mat4* memory = array.data();
  cache.ReleaseArray(array);
  cache.AttainArray(2048, array);
  EXPECT_EQ(array.data(), memory);
  EXPECT_EQ(array[5], Mat4(0.f));
  cache.ReleaseArray(array);

  setManualStep(600);
  beginFrameTime();
  EXPECT_FALSE(cache.CheckGC());
  // Exactly 600 since the release was not yet enough; 601 is.
  setManualStep(1);
  beginFrameTime();
  EXPECT_TRUE(cache.CheckGC());
  EXPECT_FALSE(cache.CheckGC());
  setManualStep(0);
}

TEST(VectorCache, CopiesListsWithinTheirRoom) {
  using Cache = VectorCache<int>;
  std::vector<int> to;
  Cache::CopyList({}, to, 0, 1);
  EXPECT_TRUE(to.empty());
  Cache::CopyList({}, to, 0, 3);
  Cache::CopyList({1, 2}, to, 0, 9);
  EXPECT_EQ(to, (std::vector<int>{0, 0, 0, 1, 2}));
  // Three values from index 3 would need six places; the list has five and does not grow.
  Cache::CopyListToArray({7, 8, 9}, to, 3);  // no room
  Cache::CopyListToArray({7, 8}, to, 3);
  EXPECT_EQ(to, (std::vector<int>{0, 0, 0, 7, 8}));
}

}  // namespace
