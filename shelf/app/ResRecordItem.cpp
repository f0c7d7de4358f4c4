/*
 * Turns a record into a line of text and back, with the type written as its member's name.
 */
#include "shelf/app/ResRecordItem.h"

#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/registry/registry.h"

namespace client {

ResRecordItem::ResRecordItem(const std::string& line) {
  // Line ends become tabs and empty parts are dropped, so a trailing "\r\n" adds no part.
  std::vector<std::string> parts = split(replaceAll(replaceAll(line, "\r", "\t"), "\n", "\t"), "\t", Empty::Drop);
  // Short lines can then be indexed up to parts[3]; anything after the fourth part is ignored.
  parts.resize(4);
  const auto id = parseInt32(parts[0]), count = parseInt32(parts[3]);
  const int64_t* const kind = enumOf<eResType>().find(parts[1]);
  if (!id || !kind || !count) throw BadData("this is no record of a resource: " + line);
  resId = *id;
  type = eResType(*kind);
  sortPath = parts[2];
  loadCount = *count;
}

std::string ResRecordItem::ToString() const {
  return join({toText(resId), ResType::MemberName(type), sortPath, toText(loadCount)}, "\t");
}

}  // namespace client
