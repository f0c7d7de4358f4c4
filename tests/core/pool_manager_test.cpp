/*
 * Checks, with a record type that counts its living and initialised instances, how a pool of
 * capacity 5 hands records out, takes them back and is finally emptied.
 */
#include <gtest/gtest.h>

#include "core/PoolManager.h"

using namespace client;

namespace {

int living = 0, initialised = 0;
struct Record : PoolObject {
  Record() : PoolObject(ePoolObjectType::eSoundParam) { ++living; }
  ~Record() override { --living; }
  void Initialize() override { ++initialised; }
};

}  // namespace

TEST(PoolManager, UsesRecordsAgain) {
  living = initialised = 0;
  PoolManager pools;
  EXPECT_EQ(PoolManager::Inst(), &pools);
  auto owned = std::make_unique<Pool<Record>>(5);
  Pool<Record>& pool = *owned;
  pools.RegObjectPool(ePoolObjectType::eSoundParam, std::move(owned));
  EXPECT_EQ(pool.Count(), 1);
  std::vector<Record*> taken;
  for (int i = 0; i < 7; ++i) taken.push_back(pools.New<Record>(ePoolObjectType::eSoundParam));
  // The pool began with one record, which is initialised when it is used again; the other six are
  // made new without that.
  EXPECT_EQ(initialised, 1);
  EXPECT_EQ(living, 7);
  for (Record* record : taken) pools.Delete(record);
  EXPECT_EQ(living, 5);
  EXPECT_EQ(pools.New(ePoolObjectType::eSoundParam), taken[4]);
  pools.ClearCache(ePoolObjectType::eMaxPoolObject);
  // Four records wait in the pool and go; `taken[4]` is out at the moment and lives on.
  EXPECT_EQ(living, 1);
  pools.Delete(taken[4]);
  pools.Delete(nullptr);
  // Without a pool records are simply made and ended.
  EXPECT_EQ(pools.New(ePoolObjectType::eBounds), nullptr);
  pools.Delete(pools.New<Record>(ePoolObjectType::eBounds));
  pools.UnInitSingleton();
  EXPECT_EQ(living, 0);
  EXPECT_THROW(PoolObject().Initialize(), AbstractMethodError);
}
