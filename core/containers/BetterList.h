// BetterList: the growable list of the engine layer and the UI toolkit, with open storage and count.
//
//   BetterList<int32_t> ids;
//   ids.Add(7);
//   for (int32_t id : ids) ...             // sees what is added or removed meanwhile
//   for (int i = 0; i < ids.Count; ++i) use(ids[i]);
//
// Where several hold the same list they share a std::shared_ptr<BetterList<T>>; copying a list copies its elements.
#pragma once

#include "core/containers/OpenList.h"

namespace client {

// Slots from Count on hold T() or what Clear left behind.
template <class T>
class BetterList : public OpenList<T, 64> {
  using Base = OpenList<T, 64>;
  using Base::grow, Base::kSmallest;

 public:
  using Base::buffer, Base::Count, Base::Add;

  BetterList() = default;
  BetterList(std::initializer_list<T> items) {
    for (const T& item : items) Add(item);
  }

  // The elements of the other list, which may be this one.
  void AddRange(const BetterList& other) {
    if (other.buffer.empty()) return;
    const int32_t n = other.Count;
    if (buffer.empty()) {
      SetCapacity(other.buffer.size());
    } else {
      int32_t wanted = buffer.size();
      while (wanted < Count + n) wanted *= 2;
      if (wanted > buffer.size()) SetCapacity(wanted);
    }
    for (int32_t i = 0; i < n; ++i) Add(other[i]);
  }
  // Never shrinks; grows to at least twice the storage.
  void SetCapacity(int32_t capacity) {
    if (buffer.empty())
      grow(std::max(capacity, kSmallest));
    else if (capacity != buffer.size())
      grow(std::max({buffer.size() * 2, kSmallest, capacity}));
  }

  // Stable, by exchanging neighbours: for short lists. `compare(a, b)` is above 0 when a belongs after b.
  template <class Compare>
  void Sort(Compare&& compare) {
    int32_t start = 0;
    for (bool changed = true; changed;) {
      changed = false;
      for (int32_t i = start; i < Count - 1; ++i) {
        if (compare(std::as_const(buffer[i]), std::as_const(buffer[i + 1])) > 0) {
          std::swap(buffer[i], buffer[i + 1]);
          changed = true;
        } else if (!changed) {
          start = std::max(i - 1, 0);
        }
      }
    }
  }

  // Forgets the elements but keeps storage and contents: cheap, and what they hold lives on until overwritten.
  void Clear() { Count = 0; }

  // The storage itself, cut to the elements. It is shared with the list until the list grows.
  SharedArray<T> ToArray() {
    if (Count < 1)
      buffer = {};
    else if (Count < buffer.size())
      grow(Count);
    return buffer;
  }
  std::vector<T> ToList() const { return std::vector<T>(buffer.begin(), buffer.begin() + Count); }
};

}  // namespace client
