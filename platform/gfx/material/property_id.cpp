/*
 * Turns property names into numbers and back through one shared table, and remembers for each
 * texture property the number of its scale and offset vector.
 */
#include "platform/gfx/material/property_id.h"

#include <vector>

#include "platform/base/name_table.h"

namespace platform {

namespace {

NameTable& names() {
  static NameTable all;
  return all;
}

}  // namespace

int propertyId(std::string_view name) { return names().id(name); }
const std::string& propertyName(int id) { return names().name(id); }

int scaleOffsetId(int texture) {
  static std::vector<int> known;
  if (texture < 0) throw OutOfRange("there is no shader property " + std::to_string(texture));
  if (size_t(texture) >= known.size()) known.resize(size_t(texture) + 1, -1);
  // -1 marks a texture not asked for yet, so its _ST name is built once.
  if (known[size_t(texture)] < 0) {
    const int id = propertyId(propertyName(texture) + "_ST");
    known[size_t(texture)] = id;
  }
  return known[size_t(texture)];
}

}  // namespace platform
