/*
 * Follows records through a pool of capacity 5 with counters for living and destroyed ones: reuse
 * with the last one first, the limit on what is kept, clearing, and types that have no pool.
 */
#include <gtest/gtest.h>

#include "core/pools/PoolManager.h"

using namespace client;

namespace {

int living = 0;

struct Record : PoolObject {
  Record() : PoolObject(ePoolObjectType::eSoundParam) { ++living; }
  ~Record() override { --living; }
  void Initialize() override { value = 0; }
  void Destroy() override { ++destroyed; }
  int value = 1;
  static inline int destroyed = 0;
};
constexpr auto kind = ePoolObjectType::eSoundParam;

TEST(PoolManager, RecordsAreUsedAgainUpToTheCapacity) {
  {
    PoolManager pools;
    pools.RegObjectPool(kind, std::make_unique<Pool<Record>>(5));
    EXPECT_EQ(living, 1);

    Record* a = pools.New<Record>(kind);
    EXPECT_EQ(a->value, 0);  // a used one, initialised
    Record* b = pools.New<Record>(kind);
    EXPECT_EQ(b->value, 1);  // a new one
    pools.Delete(a);
    pools.Delete(b);
    EXPECT_EQ(pools.New<Record>(kind), b);  // the last one first
    pools.Delete(b);
    // `b` already lies in the pool; giving it back twice must fail, or two callers could later get
    // the same record.
    EXPECT_THROW(pools.Delete(b), Error);

    std::vector<Record*> many;
    for (int i = 0; i < 7; ++i) many.push_back(pools.New<Record>(kind));
    Record::destroyed = 0;
    for (Record* r : many) pools.Delete(r);
    // Two came from the pool and five were new; giving seven back fills the five places and
    // destroys two.
    EXPECT_EQ(Record::destroyed, 2);
    EXPECT_EQ(living, 5);

    pools.ClearCache(ePoolObjectType::eMaxPoolObject);
    EXPECT_EQ(living, 0);
    pools.Delete(pools.New<Record>(kind));
    pools.Delete(nullptr);
  }
  EXPECT_EQ(living, 0);
}

TEST(PoolManager, ATypeWithoutAPoolStillWorks) {
  PoolManager pools;
  EXPECT_EQ(pools.New(ePoolObjectType::eBounds), nullptr);
  pools.Delete(pools.New<Record>(ePoolObjectType::eBounds));
  EXPECT_EQ(living, 0);
}

}  // namespace
