/*
 * Turns the lines of a version list into items and picks the one for the installed version. A line
 * is split at spaces into source version, target version, bytes and packet count, then a checksum
 * and bytes for each packet: "1 3 4096 1 ab 4096" has 4 + 2 * 1 = 6 parts. A damaged line is
 * logged and yields no item, so Choose can pass over it.
 */
#include "resources/update/VersionItem.h"

#include "core/LDebug.h"
#include "platform/base/console.h"
#include "platform/base/error.h"
#include "platform/base/number.h"
#include "platform/base/text.h"

namespace client {

namespace {

constexpr size_t MIN_PART_SIZE = 4;

template <class T>
T required(std::optional<T> number, std::string_view text) {
  if (!number) throw BadData("\"" + std::string(text) + "\" is no number");
  return *number;
}
int32_t version(std::string_view text) { return required(parseInt32(text), text); }
// Read as 64 bits, since a size in bytes can exceed an int32_t; the remainder is cut off, so 1500
// gives 1.
int32_t kilobytes(std::string_view text) { return int32_t(required(parseInt64(text), text) / 1024); }

}  // namespace

std::optional<VersionItem> VersionItem::Parse(std::string_view line, bool mayHaveMore) {
  const auto parts = splitViews(line, " ");
  const std::string warning = "parse version line " + std::string(line);
  if (parts.size() < MIN_PART_SIZE) {
    LDebug::Warning(warning + " len_part only ", uint64_t(parts.size()));
    return {};
  }
  try {
    VersionItem item{version(parts[0]), version(parts[1]), kilobytes(parts[2]), {}};
    // In 64 bits, as a large count would overflow when doubled; a negative one gives less than 4
    // and is refused.
    const int64_t need = int64_t(MIN_PART_SIZE) + 2 * int64_t(version(parts[3]));
    if (need < int64_t(MIN_PART_SIZE) || (mayHaveMore ? need > int64_t(parts.size()) : need != int64_t(parts.size())))
      throw BadData("need_part_len (" + toText(need) + ") > real_part_len (" + toText(uint64_t(parts.size())) + ")");
    for (size_t i = MIN_PART_SIZE; i < size_t(need); i += 2)
      item.packets.push_back({std::string(parts[i]), kilobytes(parts[i + 1])});
    return item;
  } catch (const BadData& e) {
    LDebug::Warning(warning + ", ", e.what());
    return {};
  }
}

std::optional<VersionItem> VersionItem::Choose(std::string_view list, int32_t installed) {
  std::optional<VersionItem> best, lowest;
  std::string_view lowestLine;
  for (const std::string_view line : splitViews(list, "\n")) {
    const LogAs origin(line.empty() ? LogOrigin::Routine : LogOrigin::Program);  // an empty one ends the file
    const auto item = Parse(line);
    if (!item) continue;
    if (!lowest || item->src_v < lowest->src_v) {
      lowest = item;
      lowestLine = line;
    }
    // With 2 installed, a line from 2 to 5 wins over one from 2 to 4; with equal targets the first
    // stays.
    if (item->src_v == installed && (!best || item->dest_v > best->dest_v)) best = item;
  }
  // Without a line for the installed version the one with the lowest source is taken, even if its
  // target isn't newer; UpdateChannel compares that itself.
  if (best || !lowest) return best;
  const LogAs routine(LogOrigin::Routine);  // also when it is up to date
  LDebug::Warning("找不到px原版本diff信息 采用最小版本号的来diff: ");
  if (installed < lowest->dest_v)
    LDebug::Warning("Diff配置找不到源版本" + toText(installed) + ",采用当前最小版本", lowestLine,
                    "到最新版本的Diff包更新");
  return lowest;
}

}  // namespace client
