// The packages that lead to a version of the scripts or of the code, as the content server lists them: a line each,
// "START END SIZE MD5".
#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <string>

namespace client {

struct ListedPackage {
  int32_t size = 0;  // bytes
  std::string md5;   // in small letters

  // What a download of it may bring at most. Nothing ever read the size, so lists may tell it in other units.
  int64_t mostBytes() const { return std::max<int64_t>(size, 64 << 20); }
};

// By start version. A line that makes no sense, or that repeats a start version, is logged under the list's name and
// skipped.
std::map<int32_t, ListedPackage> readVersionList(const std::string& text, const std::string& name);

}  // namespace client
