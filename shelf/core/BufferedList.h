// BufferedList: a growable list for consumers that need arrays: it hands out arrays of few different lengths without
// allocating each time. VaryingList also lends its own storage as an array of exactly the length wanted.
//
//   VaryingIntList indices;
//   indices.AsArrayOfLength(6 * quads, [&](std::span<int32_t> exact) { mesh.setTriangles(exact); });
#pragma once

#include <bit>
#include <span>
#include <vector>

#include "core/containers/OpenList.h"

namespace client {

// The storage has a power of two of slots, at least 32; those from Count on hold T(), whatever was taken out.
template <class T>
class BufferedList : public OpenList<T, 32> {
  using Base = OpenList<T, 32>;

 public:
  static constexpr int32_t MinimumBufferSize = Base::kSmallest;
  static constexpr int32_t ApproximateBufferLevels = 17;

  using Base::buffer, Base::Count;

  BufferedList() = default;
  BufferedList(BufferedList&&) = default;  // no copies: their arrays would be the same
  BufferedList& operator=(BufferedList&&) = default;

  // Before the position, or at the end when it lies beyond. A negative one throws OutOfRange.
  void Insert(int32_t index, T item) {
    if (index < 0) throw OutOfRange("a negative position");
    Base::Insert(index, std::move(item));
  }
  // Room for that many elements; never shrinks.
  void MakeLargerThan(int32_t numberOfElements) {
    const int32_t wanted = std::max({Count, MinimumBufferSize, numberOfElements});
    if (buffer.size() < wanted) Base::grow(int32_t(std::bit_ceil(uint32_t(wanted))));
  }

  // Removes every element that matches and tells how many. `match` is called once for each, in order.
  template <class Match>
  int32_t RemoveAll(Match&& match) {
    int32_t removed = 0;
    for (int32_t i = 0; i < Count; ++i) {
      if (match(std::as_const(buffer[i])))
        ++removed;
      else if (removed > 0)
        buffer[i - removed] = buffer[i];
    }
    std::fill(buffer.begin() + Count - removed, buffer.begin() + Count, T());
    Count -= removed;
    return removed;
  }
  // Stable, by exchanging neighbours: for short lists. `compare(a, b)` is above 0 when a belongs after b.
  template <class Compare>
  void Sort(Compare&& compare) {
    for (bool changed = true; changed;) {
      changed = false;
      for (int32_t i = 1; i < Count; ++i) {
        if (compare(std::as_const(buffer[i - 1]), std::as_const(buffer[i])) <= 0) continue;
        std::swap(buffer[i - 1], buffer[i]);
        changed = true;
      }
    }
  }
  void Clear() {
    std::fill(buffer.begin(), buffer.begin() + Count, T());
    Count = 0;
  }

  // The storage itself: as long as the capacity.
  SharedArray<T> ToArray() const { return buffer; }
  // The elements and T() behind them, in an array with the next power of two of places, at least 2. The list fills the
  // same array again when it is asked next; above 65536 elements it is the storage.
  SharedArray<T> ToApproximateArray() {
    if (Count < 1) return {};
    const int32_t level = std::max(1, int32_t(std::bit_width(uint32_t(Count - 1))));
    if (level >= ApproximateBufferLevels) return buffer;
    approximateBuffers_.resize(ApproximateBufferLevels);
    SharedArray<T>& array = approximateBuffers_[size_t(level)];
    if (array.empty()) array = SharedArray<T>(1 << level);
    std::fill(std::copy_n(buffer.begin(), Count, array.begin()), array.end(), T());
    return array;
  }

 private:
  std::vector<SharedArray<T>> approximateBuffers_;  // by the power of two
};

template <class T>
class VaryingList : public BufferedList<T> {
 public:
  // Calls `action` with the first `length` elements, or with all when there are fewer: the storage itself, for the time
  // of the call. Not for a length of 0.
  template <class Action>
  void AsArrayOfLength(int32_t length, Action&& action) {
    if (length <= 0) return;
    const SharedArray<T> lent = this->buffer;  // stays while the action runs, whatever it does to the list
    action(std::span<T>(lent.begin(), size_t(std::min(this->Count, length))));
  }
  template <class Action>
  void TrimBuffer(Action&& action) {
    AsArrayOfLength(this->Count, std::forward<Action>(action));
  }
  // The first element's place; nullptr without storage.
  T* GetBufferPointer() const { return this->buffer.begin(); }
};

using VaryingIntList = VaryingList<int32_t>;
using VaryingColor32List = VaryingList<Color32>;
using VaryingColorList = VaryingList<Color>;
using VaryingVector2List = VaryingList<Vec2>;
using VaryingVector3List = VaryingList<Vec3>;
using VaryingVector4List = VaryingList<Vec4>;

}  // namespace client
