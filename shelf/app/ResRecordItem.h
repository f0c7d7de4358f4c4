// ResRecordItem: how often a resource was loaded, as a line of the developers' records: "ID TYPE PATH COUNT", with
// tabs.
#pragma once

#include <cstdint>
#include <string>

#include "resources/tables/ResType.h"

namespace client {

struct ResRecordItem {
  ResRecordItem(int32_t id, std::string sortPath, eResType type)
      : resId(id), sortPath(std::move(sortPath)), type(type) {}
  explicit ResRecordItem(const std::string& line);  // throws BadData
  std::string ToString() const;

  int32_t resId;
  std::string sortPath;
  eResType type;
  int32_t loadCount = 1;
};

}  // namespace client
