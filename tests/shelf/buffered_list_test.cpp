/*
 * Checks how the growing lists deal out slots, clear what is removed and lend their storage as
 * arrays. The helper counted fills a list with 1 to n and elements copies a range into a vector,
 * so the tests compare plain numbers. Slots past Count are compared too, because callers see them
 * in the arrays they get.
 */
#include <gtest/gtest.h>

#include <numeric>

#include "shelf/core/BufferedList.h"

using namespace client;

namespace {

template <class List = VaryingIntList>
List counted(int32_t n) {
  List list;
  for (int32_t i = 1; i <= n; ++i) list.Add(i);
  return list;
}
using Ints = std::vector<int32_t>;
Ints elements(const auto& list) { return Ints(list.begin(), list.end()); }

}  // namespace

TEST(BufferedList, KeepsAPowerOfTwoOfSlots) {
  struct Case {
    int32_t held, wanted, capacity;
  };
  // What is held counts as well as what is wanted: 65 elements need 128 slots even if 3 are asked
  // for, and 32 is the least.
  for (auto [held, wanted, capacity] : {Case{1, 0, 32}, {33, 0, 64}, {0, 100, 128}, {0, 10, 32}, {65, 3, 128}}) {
    VaryingIntList list = counted(held);
    list.MakeLargerThan(wanted);
    EXPECT_EQ(list.ToArray().size(), capacity) << held << " " << wanted;
  }
  VaryingIntList list = counted(3);
  // An index past the end appends: 9 comes fourth, not sixth.
  list.Insert(5, 9);
  list.Insert(0, 8);
  EXPECT_THROW(list.Insert(-1, 0), OutOfRange);
  EXPECT_EQ(list.Count, 5);
  Ints all{8, 1, 2, 3, 9};
  all.resize(32);
  EXPECT_EQ(elements(list.ToArray()), all);
}

TEST(BufferedList, ForgetsWhatIsTakenOut) {
  VaryingIntList list = counted(6);
  EXPECT_EQ(list.RemoveAll([](int32_t i) { return i % 2 == 0; }), 3);
  // Three are left, and the array has the next power of two, 4, with its spare slot zeroed.
  EXPECT_EQ(elements(list.ToApproximateArray()), (Ints{1, 3, 5, 0}));
  EXPECT_EQ(list[3], 0);
  EXPECT_EQ(list.RemoveAll([](int32_t) { return false; }), 0);
  list.Clear();
  EXPECT_EQ(list[0], 0);
}

TEST(BufferedList, HandsOutArraysOfFewLengths) {
  EXPECT_TRUE(VaryingIntList().ToApproximateArray().empty());
  EXPECT_EQ(counted(1).ToApproximateArray().size(), 2);
  VaryingIntList list = counted(5);
  const SharedArray<int32_t> array = list.ToApproximateArray();
  EXPECT_EQ(elements(array), (Ints{1, 2, 3, 4, 5, 0, 0, 0}));
  // Six still fit into eight, so the list fills the array handed out before, and its holder sees
  // the 6.
  list.Add(6);
  EXPECT_EQ(list.ToApproximateArray(), array);
  EXPECT_EQ(array[5], 6);
  VaryingIntList large = counted(65537);
  EXPECT_EQ(large.ToApproximateArray(), large.ToArray());
}

TEST(VaryingList, LendsItsStorageInTheExactLength) {
  VaryingIntList list = counted(4);
  Ints lengths;
  // A wish for 10 is cut to the 4 held, and for 0 and -1 the callback does not run. Both calls
  // write to the list itself: 1 + 10 + 10 = 21.
  for (const int32_t wanted : {10, 3, 0, -1})
    list.AsArrayOfLength(wanted, [&](std::span<int32_t> lent) {
      lengths.push_back(int32_t(lent.size()));
      lent[0] += 10;
    });
  EXPECT_EQ(lengths, (Ints{4, 3}));
  EXPECT_EQ(list[0], 21);
  VaryingIntList().TrimBuffer([](auto) { FAIL(); });
}
