/*
 * Tests bit sets that are stored as 32-bit words and come back through the pool manager. The
 * fixture remembers the sets that `get` hands out and returns them before the manager is shut
 * down. The tests go from widths and fields to refused ranges, pattern matching and the reuse of a
 * returned set.
 */
#include <gtest/gtest.h>

#include "core/pools/BitFactory.h"

using namespace client;

namespace {

struct BitSets : testing::Test {
  PoolManager pools;
  BitFactory factory;
  std::vector<Bit*> taken;

  Bit& get(int32_t length) {
    taken.push_back(factory.GetBit(length));
    return *taken.back();
  }
  void TearDown() override {
    for (Bit* set : taken) pools.Delete(set);
    pools.UnInitSingleton();
  }
};

}  // namespace

TEST_F(BitSets, HaveTheWidthAskedFor) {
  const std::pair<int32_t, std::pair<int32_t, size_t>> cases[] = {{32, {31, 1}}, {64, {63, 2}}, {128, {127, 4}},
                                                                  {40, {40, 2}}, {31, {31, 1}}, {0, {0, 1}}};
  // 40 and 31 keep their own number as the highest bit, while 32, 64 and 128 end one below; so 40
  // has bits 0 to 40 and needs two words.
  for (auto [length, expected] : cases) {
    EXPECT_EQ(get(length).HighestBit(), expected.first);
    EXPECT_EQ(get(length).AllValue().size(), expected.second);
  }
  EXPECT_THROW(factory.GetBit(-1), OutOfRanceError);
  EXPECT_EQ(Bit::GetLength(0), 0);
  EXPECT_EQ(Bit::GetLength(4), 3);
  EXPECT_EQ(Bit::GetLength(-1), 32);
}

TEST_F(BitSets, KeepFieldsAcrossWords) {
  Bit& set = get(64);
  // 5 is 101 in binary, so bits 30 and 32 are set: one in each word.
  set.SetValue(5, 30, 4);
  EXPECT_EQ(set.GetValue(30, 4), 5u);
  EXPECT_EQ(set.GetValue(0, 32), 0x40000000u);
  EXPECT_EQ(set.GetValue(32, 32), 1u);
  // Fields are added by OR, not replaced: 5 | 2 = 7.
  set.SetValue(2, 30, 4);
  EXPECT_EQ(set.GetValue(30, 4), 7u);
  set.SetValue(UINT32_MAX, 32, 32);
  EXPECT_EQ(set.GetValue(31, 32), UINT32_MAX);
  set.SetBitByBool(63, false);
  EXPECT_FALSE(set.IsActive(63));

  Bit& small = get(32);
  small.SetValue(3, 0, 1);
  EXPECT_EQ(small.GetValue(0, 32), 1u);
}

TEST_F(BitSets, RefuseWhatLiesOutside) {
  for (const int32_t length : {32, 64, 40}) {
    Bit& set = get(length);
    const int32_t last = set.HighestBit();
    // Eight bits from `last - 3` would pass the end by four, so nothing is written, not even the
    // part that fits.
    set.SetValue(1, last - 3, 8);
    set.SetBitByBool(last + 1, true);
    set.SetValue(1, -1, 1);
    set.SetValue(1, 0, 33);
    set.SetValue(1, INT32_MAX, 32);
    EXPECT_EQ(set.GetValue(last, 2), 0u);
    EXPECT_FALSE(set.IsActive(last + 1));
    EXPECT_FALSE(set.IsActive(-1));
    for (const uint32_t word : set.AllValue()) EXPECT_EQ(word, 0u);
  }
}

TEST_F(BitSets, CompareAndMatch) {
  Bit &set = get(32), &pattern = get(32), &wide = get(64), &widest = get(128);
  set.SetBitByBool(1, true);
  set.SetBitByBool(4, true);
  pattern.SetBitByBool(4, true);
  EXPECT_TRUE(set.MatchPatten(&pattern));
  pattern.SetBitByBool(2, true);
  EXPECT_FALSE(set.MatchPatten(&pattern));
  EXPECT_FALSE(set.MatchPatten(&wide));
  EXPECT_FALSE(set.MatchPatten(nullptr));
  widest.SetValue(6 | 16, 0, 5);
  EXPECT_TRUE(widest.MatchPatten(&set));
  // Both have two words and no bits set, yet the longer pattern does not match.
  EXPECT_FALSE(get(40).MatchPatten(&get(41)));
  EXPECT_TRUE(wide.Equal(get(64)));
  EXPECT_FALSE(wide.Equal(get(32)));
}

TEST_F(BitSets, ComeBackEmpty) {
  Bit* set = factory.GetBit(32);
  set->SetValue(7, 0, 3);
  pools.Delete(set);
  EXPECT_EQ(&get(32), set);
  EXPECT_EQ(set->GetValue(0, 32), 0u);
}
