// OpenList: what growable lists with open storage and count have in common, and the array that such a list shares with
// those who ask for it. Use BetterList, or BufferedList where consumers need arrays.
#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "core/Platform.h"
#include "platform/base/error.h"
#include "platform/base/math.h"

namespace client {

// The equality by which lists find elements: exact, but one NaN equals another. Records bring their own ==.
template <class T>
bool SameElement(const T& a, const T& b) {
  return a == b;
}
inline bool SameElement(float a, float b) { return a == b || (a != a && b != b); }
inline bool SameElement(Vec3 a, Vec3 b) {
  return SameElement(a.x, b.x) && SameElement(a.y, b.y) && SameElement(a.z, b.z);
}
inline bool SameElement(const Color& a, const Color& b) {
  return SameElement(a.r, b.r) && SameElement(a.g, b.g) && SameElement(a.b, b.b) && SameElement(a.a, b.a);
}

// An array of fixed length that all its copies share. Positions outside it throw OutOfRange.
template <class T>
class SharedArray {
 public:
  SharedArray() = default;
  explicit SharedArray(int32_t length) : items_(std::make_shared<T[]>(size_t(length))), length_(length) {}

  int32_t size() const { return length_; }
  bool empty() const { return length_ == 0; }
  T& operator[](int32_t i) const {
    if (uint32_t(i) >= uint32_t(length_)) outside(i);
    return items_[i];
  }
  T* begin() const { return items_.get(); }
  T* end() const { return items_.get() + length_; }
  bool operator==(const SharedArray& other) const { return items_ == other.items_; }  // the same storage
  bool shared() const { return items_.use_count() > 1; }

 private:
  [[noreturn]] void outside(int32_t i) const {
    throw OutOfRange("position " + std::to_string(i) + " of an array of " + std::to_string(length_));
  }
  std::shared_ptr<T[]> items_;
  int32_t length_ = 0;
};

// The storage grows to twice its size, at first to kSmallest slots.
template <class T, int32_t SMALLEST>
class OpenList {
 public:
  // Its length is the capacity, none until the first element comes. The elements are the slots below Count.
  SharedArray<T> buffer;
  int32_t Count = 0;

  OpenList() = default;
  OpenList(const OpenList& other) {
    for (int32_t i = 0; i < other.Count; ++i) Add(other[i]);
  }
  OpenList(OpenList&& other) noexcept : buffer(std::exchange(other.buffer, {})), Count(std::exchange(other.Count, 0)) {}
  OpenList& operator=(OpenList other) noexcept {
    std::swap(buffer, other.buffer);
    std::swap(Count, other.Count);
    return *this;
  }

  // Reaches every slot of the storage, also those from Count on; beyond it throws OutOfRange.
  T& operator[](int32_t i) { return buffer[i]; }
  const T& operator[](int32_t i) const { return buffer[i]; }

  void Add(T item) {
    if (Count >= buffer.size()) grow(std::max(buffer.size() * 2, kSmallest));
    buffer[Count] = std::move(item);
    ++Count;
  }
  // Before the position, or at the end when there is none such.
  void Insert(int32_t index, T item) {
    if (index < 0 || index >= Count) return Add(std::move(item));
    Add(T());
    std::move_backward(buffer.begin() + index, buffer.begin() + Count - 1, buffer.begin() + Count);
    buffer[index] = std::move(item);
  }
  // Lets go of the storage too.
  void Release() {
    Count = 0;
    buffer = {};
  }

  bool Contains(const T& item) const { return IndexOf(item) >= 0; }
  // The first equal element at or after `from`, or -1.
  int32_t IndexOf(const T& item, int32_t from = 0) const {
    if (buffer.empty()) return -1;
    for (int32_t i = from; i < Count; ++i)
      if (SameElement(buffer[i], item)) return i;
    return -1;
  }
  // The first equal one; false when there is none.
  bool Remove(const T& item) {
    const int32_t at = IndexOf(item);
    RemoveAt(at);
    return at >= 0;
  }
  // Positions without an element are ignored.
  void RemoveAt(int32_t index) {
    if (index < 0 || index >= Count) return;
    std::move(buffer.begin() + index + 1, buffer.begin() + Count, buffer.begin() + index);
    buffer[--Count] = T();
  }
  // Takes the last one out; T() when the list is empty.
  T Pop() { return Count > 0 ? std::exchange(buffer[--Count], T()) : T(); }

  // Follows the list as it changes: what is added is visited, and where one is removed before the next step, its
  // successor is left out. The element stays readable when the list grows.
  template <class List>
  class Iterator {
   public:
    explicit Iterator(List& list) : list_(list), items_(list.buffer) {}
    auto& operator*() const { return const_cast<std::conditional_t<std::is_const_v<List>, const T&, T&>>(items_[at_]); }
    Iterator& operator++() {
      ++at_;
      if (!(items_ == list_.buffer)) items_ = list_.buffer;
      return *this;
    }
    bool operator==(std::default_sentinel_t) const { return at_ >= list_.Count; }

   private:
    List& list_;
    SharedArray<T> items_;
    int32_t at_ = 0;
  };
  auto begin() { return Iterator<OpenList>(*this); }
  auto begin() const { return Iterator<const OpenList>(*this); }
  std::default_sentinel_t end() const { return {}; }

 protected:
  static constexpr int32_t kSmallest = SMALLEST;

  void grow(int32_t capacity) {
    SharedArray<T> larger(capacity);
    if (Count > 0) {
      const int32_t n = std::min(capacity, buffer.size());
      if (buffer.shared())
        std::copy(buffer.begin(), buffer.begin() + n, larger.begin());
      else
        std::move(buffer.begin(), buffer.begin() + n, larger.begin());
    }
    buffer = std::move(larger);
  }
};

}  // namespace client
