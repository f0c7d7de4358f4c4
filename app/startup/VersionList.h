// The packages that lead to a version of the scripts or of the code, as the content server lists them: a line each,
// "START END SIZE MD5".
#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace client {

// Their MD5s in small letters, by start version. A line that makes no sense, or that repeats a start version, is logged
// under the list's name and skipped.
std::map<int32_t, std::string> readVersionList(const std::string& text, const std::string& name);

}  // namespace client
