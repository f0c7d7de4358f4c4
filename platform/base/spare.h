// Spare: a vector for the time of a call that keeps its memory for the next one. Calls may nest. Main thread.
//
//   Spare<Item> items;     // empty
//   items.push_back(...);
#pragma once

#include <vector>

namespace platform {

template <class T>
class Spare : public std::vector<T> {
 public:
  Spare() {
    if (unused().empty()) return;
    this->swap(unused().back());
    unused().pop_back();
  }
  Spare(const Spare&) = delete;
  ~Spare() {
    this->clear();
    if (this->capacity() > 0) unused().emplace_back().swap(*this);
  }

 private:
  static std::vector<std::vector<T>>& unused() {
    static std::vector<std::vector<T>> all;
    return all;
  }
};

}  // namespace platform
