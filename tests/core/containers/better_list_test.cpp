/*
 * Pins down how BetterList handles its storage and its edge cases, then does the same for the
 * ContainerProxy helpers on standard containers. The list keeps a buffer that may be longer than
 * Count, and much follows from that: what an index can reach, when ToArray shares memory, and when
 * growth cuts that tie. Several tests build on the state left by the lines before, so their steps
 * cannot be reordered.
 */
#include <gtest/gtest.h>

#include <limits>
#include <string>

#include "core/containers/BetterList.h"
#include "platform/base/ordered_map.h"
#include "shelf/core/ContainerProxy.h"

using namespace client;

namespace {

// Each value equals its index, which lets a test check a place by its number.
BetterList<int32_t> numbers(int32_t n) {
  BetterList<int32_t> list;
  for (int32_t i = 0; i < n; ++i) list.Add(i);
  return list;
}
using Ints = std::vector<int32_t>;

}  // namespace

TEST(BetterList, GrowsItsStorageInSteps) {
  BetterList<int32_t> list;
  EXPECT_TRUE(list.buffer.empty());
  EXPECT_EQ(list.Pop(), 0);
  EXPECT_TRUE(list.ToArray().empty());
  EXPECT_THROW(list[0], OutOfRange);
  list = numbers(65);
  EXPECT_EQ(list.buffer.size(), 128);
  EXPECT_EQ(list[63], 63);

  struct Case {
    int32_t held, asked, capacity;
  };
  // A request below 64 takes one growth step: from empty to 64, or from 64 to 128. The requests of
  // 64 and more are taken as they are.
  for (auto [held, asked, capacity] : {Case{0, 128, 128}, {0, 10, 64}, {1, 10, 128}, {1, 64, 64}, {1, 500, 500}}) {
    BetterList<int32_t> l = numbers(held);
    l.SetCapacity(asked);
    EXPECT_EQ(l.buffer.size(), capacity) << held << " " << asked;
  }
  // 60 and 10 make 70, more than the 64 slots, so the buffer doubles.
  list = numbers(60);
  list.AddRange(numbers(10));
  EXPECT_EQ(list.buffer.size(), 128);
  BetterList<int32_t> few;
  few.SetCapacity(200);
  few.Add(5);
  BetterList<int32_t> fresh;
  fresh.AddRange(few);
  // An empty list takes over the capacity of its source, 200, although only one item is copied.
  EXPECT_EQ(fresh.buffer.size(), 200);
  // Adding a list to itself must stop at the count it began with.
  fresh.AddRange(fresh);
  EXPECT_EQ(fresh.ToList(), (Ints{5, 5}));
}

TEST(BetterList, SharesItsStorageUntilItGrows) {
  BetterList<int32_t> list = numbers(5);
  const SharedArray<int32_t> array = list.ToArray();
  // ToArray cuts the buffer to the five items and hands out the buffer itself, so later writes
  // show in the array. The next Add finds it full and moves the list to 64 new slots, and the
  // array keeps the 7.
  EXPECT_EQ(array.size(), 5);
  EXPECT_EQ(array, list.ToArray());
  list[1] = 7;
  EXPECT_EQ(array[1], 7);
  list.Add(5);
  list[1] = 8;
  EXPECT_EQ(list.buffer.size(), 64);
  EXPECT_EQ(array[1], 7);
}

TEST(BetterList, InsertsAndRemovesInOrder) {
  BetterList<std::string> list{"a", "b"};
  list.Insert(0, "x");
  // An index outside the list appends for Insert, while RemoveAt below ignores it.
  list.Insert(-1, "y");
  list.Insert(9, list[0]);
  EXPECT_EQ(list.ToList(), (std::vector<std::string>{"x", "a", "b", "y", "x"}));
  EXPECT_TRUE(list.Remove("x"));
  EXPECT_FALSE(list.Remove("none"));
  list.RemoveAt(-1);
  list.RemoveAt(list.Count);
  list.RemoveAt(0);
  EXPECT_EQ(list.ToList(), (std::vector<std::string>{"b", "y", "x"}));
  // An index is checked against the buffer and not against Count. The slot behind the last item is
  // therefore readable, and removing has reset it to an empty string.
  EXPECT_EQ(list[3], "");
  EXPECT_EQ(list.Pop(), "x");
  EXPECT_EQ(list[2], "");
  list.Clear();
  // Clear only sets the count back: the old item can still be reached by index but no longer
  // counts as contained. Release drops the buffer as well.
  EXPECT_EQ(list[0], "b");
  EXPECT_FALSE(list.Contains("b"));
  list.Release();
  EXPECT_THROW(list[0], OutOfRange);
}

TEST(BetterList, FindsByExactValue) {
  const float nan = std::numeric_limits<float>::quiet_NaN();
  // NaN is not equal to itself under ==, yet it has to be found.
  EXPECT_TRUE((BetterList<float>{1, nan}.Contains(nan)));
  BetterList<Vec3> places{Vec3(1, 2, 3)};
  EXPECT_TRUE(places.Contains(Vec3(1, 2, 3)));
  EXPECT_FALSE(places.Contains(Vec3(1, 2, 3.000001f)));
}

TEST(BetterList, SortsStably) {
  BetterList<std::pair<int, char>> list{{2, 'a'}, {1, 'b'}, {2, 'c'}, {1, 'd'}, {0, 'e'}};
  int compared = 0;
  const auto byNumber = [&](auto& a, auto& b) {
    ++compared;
    return a.first < b.first ? -1 : a.first > b.first;
  };
  list.Sort(byNumber);
  std::string order;
  for (auto& item : list) order += item.second;
  EXPECT_EQ(order, "ebdac");
  compared = 0;
  list.Sort(byNumber);
  // A sorted list of five takes one comparison for each pair of neighbours, 4 in all.
  EXPECT_EQ(compared, 4);
}

TEST(BetterList, IsWalkedAsItChanges) {
  BetterList<int32_t> list = numbers(64);
  int32_t seen = 0, sum = 0;
  for (int32_t& n : list) {
    // The 64 slots are full at this point, so the Add needs a new buffer, and the reference must
    // stay readable for the next line. The added item is visited too, which makes 65.
    if (n == 3) list.Add(100);  // moves the storage away while `n` is in use
    sum += n == 3 ? 1000 : 0;
    ++seen;
  }
  EXPECT_EQ(seen, 65);
  EXPECT_EQ(sum, 1000);
  list = {1, 2, 3, 4};
  Ints visited;
  for (int32_t n : list) {
    visited.push_back(n);
    // The walk goes by index: 3 moves into the place of 2, the next step goes on to 4, and 3 is
    // never seen.
    if (n == 2) list.Remove(2);
  }
  EXPECT_EQ(visited, (Ints{1, 2, 4}));
}

TEST(ContainerProxy, PushesPopsAndRemoves) {
  Ints list{2, 3};
  EXPECT_EQ(ContainerProxy::PushFront(list, 1), 3);
  EXPECT_EQ(ContainerProxy::PopBack(list), 3);
  EXPECT_EQ(ContainerProxy::PopFront(list), 1);
  ContainerProxy::PopFront(list);
  EXPECT_THROW(ContainerProxy::PopFront(list), OutOfRange);
  EXPECT_THROW(ContainerProxy::SortRemoveIndexEx(list, 0), OutOfRange);
  list = {1, 2, 1};
  // Takes out the first match only and keeps the order; filling the gap with the last item would
  // give {1, 2}.
  EXPECT_TRUE(ContainerProxy::SortRemoveItemEx(list, 1));
  EXPECT_EQ(list, (Ints{2, 1}));
  // Start 1 and length 2 would end at 3, past the two items.
  EXPECT_THROW(ContainerProxy::ArrayClear(std::span(list), 1, 2), OutOfRange);
  ContainerProxy::ArrayClear(std::span(list), 1, 1);
  EXPECT_EQ(list, (Ints{2, 0}));

  OrderedMap<std::string, int> map;
  EXPECT_TRUE(ContainerProxy::DictionaryAdd(map, "a", 1));
  // Adding a key again replaces its value. A missing key matches nothing, not even the default 0,
  // and removing it does nothing.
  ContainerProxy::DictionaryAdd(map, "a", 2);
  EXPECT_TRUE(ContainerProxy::DictionaryValueIs(map, "a", 2));
  EXPECT_FALSE(ContainerProxy::DictionaryValueIs(map, "b", 0));
  ContainerProxy::DictionaryRemove(map, "b");
  ContainerProxy::DictionaryRemove(map, "a");
  EXPECT_FALSE(ContainerProxy::DictionaryHasAny(map));
}
