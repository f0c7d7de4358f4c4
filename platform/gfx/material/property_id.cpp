#include "platform/gfx/material/property_id.h"

#include <deque>
#include <unordered_map>
#include <vector>

#include "platform/base/error.h"

namespace platform {

namespace {

struct Names {
  std::deque<std::string> byId;  // never moves its texts: the map's keys point to them
  std::unordered_map<std::string_view, int> ids;
};
Names& names() {
  static Names all;
  return all;
}

}  // namespace

int propertyId(std::string_view name) {
  Names& all = names();
  if (auto found = all.ids.find(name); found != all.ids.end()) return found->second;
  const int id = int(all.byId.size());
  all.ids.emplace(all.byId.emplace_back(name), id);
  return id;
}

const std::string& propertyName(int id) {
  const auto& all = names().byId;
  if (id < 0 || size_t(id) >= all.size()) throw OutOfRange("there is no shader property " + std::to_string(id));
  return all[size_t(id)];
}

int scaleOffsetId(int texture) {
  static std::vector<int> known;
  if (texture < 0) throw OutOfRange("there is no shader property " + std::to_string(texture));
  if (size_t(texture) >= known.size()) known.resize(size_t(texture) + 1, -1);
  if (known[size_t(texture)] < 0) {
    const int id = propertyId(propertyName(texture) + "_ST");
    known[size_t(texture)] = id;
  }
  return known[size_t(texture)];
}

}  // namespace platform
