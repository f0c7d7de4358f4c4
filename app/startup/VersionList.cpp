/*
 * Reads a version list into a map from start version to lower-case MD5, so "3 8 5120 ABCD" gives 3
 * and "abcd".
 */
#include "app/startup/VersionList.h"

#include "core/log/CLog.h"
#include "platform/base/number.h"
#include "platform/base/text.h"

namespace client {

std::map<int32_t, std::string> readVersionList(const std::string& text, const std::string& name) {
  std::map<int32_t, std::string> packages;
  int32_t index = -1;
  for (const std::string_view line : splitViews(text, "\n")) {
    ++index;
    if (line.empty()) continue;
    const auto fields = splitViews(line, " ");
    const auto from = parseInt32(fields[0]);
    const bool good = from && fields.size() == 4 && parseInt32(fields[2]);
    // Bad lines are logged and skipped, and of two with the same start version the first one
    // stays.
    if (!good || !packages.emplace(*from, toLower(trimmed(fields[3]))).second)
      CLog::Error(name + " bad format, line = " + toText(index) + " text=" + std::string(line));
  }
  return packages;
}

}  // namespace client
