// NameTable: names as small numbers, counted up from 0 as they come, so that code which asks often compares numbers.
#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <unordered_map>

#include "platform/base/error.h"

namespace platform {

class NameTable {
 public:
  // The same number for the same name; a new name gets the next one.
  int id(std::string_view name) {
    if (const auto found = ids_.find(name); found != ids_.end()) return found->second;
    const int id = int(names_.size());
    ids_.emplace(names_.emplace_back(name), id);
    return id;
  }
  const std::string& name(int id) const {
    if (id < 0 || size_t(id) >= names_.size()) throw OutOfRange("no name has the number " + std::to_string(id));
    return names_[size_t(id)];
  }

 private:
  std::deque<std::string> names_;  // never moves its texts: the keys point to them
  std::unordered_map<std::string_view, int> ids_;
};

}  // namespace platform
