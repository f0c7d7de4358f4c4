// ContainerProxy: the few container operations that registries and queues share, with one fixed meaning.
// Maps are OrderedMap or standard ones, lists std::vector or BetterList.
#pragma once

#include <algorithm>
#include <cstdint>
#include <span>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "core/containers/BetterList.h"

namespace client {

struct ContainerProxy {
  // Adds the key or replaces its value. Always true.
  template <class Map, class K, class V>
  static bool DictionaryAdd(Map& dic, const K& key, V&& value) {
    dic[key] = std::forward<V>(value);
    return true;
  }
  // Does nothing when the key isn't there.
  template <class Map, class K>
  static void DictionaryRemove(Map& dic, const K& key) {
    dic.erase(key);
  }
  // True when the key is there and holds this value.
  template <class Map, class K, class V>
  static bool DictionaryValueIs(const Map& dic, const K& key, const V& value) {
    const auto found = dic.find(key);
    if constexpr (std::is_pointer_v<decltype(found)>)
      return found && *found == value;
    else
      return found != dic.end() && found->second == value;
  }
  template <class Map>
  static bool DictionaryHasAny(const Map& dic) {
    return !dic.empty();
  }

  // Both return the new count.
  template <class T>
  static int32_t PushFront(std::vector<T>& list, T item) {
    list.insert(list.begin(), std::move(item));
    return int32_t(list.size());
  }
  template <class T>
  static int32_t PushFront_Better(BetterList<T>& list, T item) {
    list.Insert(0, std::move(item));
    return list.Count;
  }
  // An empty list throws OutOfRange.
  template <class T>
  static T PopFront(std::vector<T>& list) {
    check(list, 0);
    T item = std::move(list.front());
    list.erase(list.begin());
    return item;
  }
  // An empty list gives what its first slot holds.
  template <class T>
  static T PopFront_Better(BetterList<T>& list) {
    T item = list[0];
    list.RemoveAt(0);
    return item;
  }
  template <class T>
  static T PopBack(std::vector<T>& list) {
    check(list, 0);
    T item = std::move(list.back());
    list.pop_back();
    return item;
  }

  // These keep the order of the others. A BetterList ignores a position without an element, a vector throws OutOfRange.
  template <class T>
  static void SortRemoveIndex(BetterList<T>& list, int32_t index) {
    list.RemoveAt(index);
  }
  template <class T>
  static void SortRemoveIndexEx(std::vector<T>& list, int32_t index) {
    check(list, index);
    list.erase(list.begin() + index);
  }
  // The first equal one; false when there is none.
  template <class T>
  static bool SortRemoveItem(BetterList<T>& list, const T& item) {
    return list.Remove(item);
  }
  template <class T>
  static bool SortRemoveItemEx(std::vector<T>& list, const T& item) {
    const int32_t at = ArrayIndexOf(std::span<const T>(list), item);
    if (at >= 0) list.erase(list.begin() + at);
    return at >= 0;
  }

  // Sets `length` elements to T(). A range outside the array throws OutOfRange and changes nothing.
  template <class T>
  static void ArrayClear(std::span<T> array, int32_t begin, int32_t length) {
    if (begin < 0 || length < 0 || size_t(begin) + size_t(length) > array.size())
      throw OutOfRange("a range outside the array");
    std::fill_n(array.begin() + begin, length, T());
  }
  // The first equal element, or -1.
  template <class T>
  static int32_t ArrayIndexOf(std::span<const T> array, const std::type_identity_t<T>& item) {
    for (size_t i = 0; i < array.size(); ++i)
      if (SameElement(array[i], item)) return int32_t(i);
    return -1;
  }

 private:
  template <class T>
  static void check(const std::vector<T>& list, int32_t index) {
    if (index < 0 || size_t(index) >= list.size())
      throw OutOfRange("position " + std::to_string(index) + " of a list of " + std::to_string(list.size()));
  }
};

}  // namespace client
