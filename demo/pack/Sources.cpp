#include "demo/pack/Sources.h"

#include <set>

#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/file.h"

namespace client {

std::string Sources::find(const std::string& name) const {
  for (const std::string& folder : folders_)
    if (const std::string path = joinPath(folder, name); fileExists(path) || folderExists(path)) return path;
  return "";
}

std::vector<std::string> Sources::list(const std::string& folder) const {
  std::set<std::string> names;
  for (const std::string& root : folders_) {
    const std::string below = joinPath(root, folder);
    if (!folderExists(below)) continue;
    for (const std::string& path : listFiles(below, "*", true)) names.insert(path.substr(joinPath(root, "").size()));
  }
  return {names.begin(), names.end()};
}

static bool isNumber(eCsvValueType type, const std::string& cell) {
  if (cell.empty()) return true;
  switch (type) {
    case eCsvValueType::eTypeInt:
      return parseInt32(cell).has_value();
    case eCsvValueType::eTypeUint:
      return parseUInt32(cell).has_value();
    case eCsvValueType::eTypeNumber:
    case eCsvValueType::eTypeDouble:
      return parseDouble(cell).has_value();
    default:
      return true;
  }
}

SourceTable::SourceTable(const std::string& file) : file(file) {
  const std::string text = decodeText(readFile(file));
  csv.FileName = file;
  const eCsvErrorInfo result = csv.LoadStreamByString(text);

  // Rows follow the titles without a gap, and the first empty one ends the load.
  int line = 1;
  for (const std::string_view one : splitViews(text, "\n")) {
    if (one.starts_with("控制列")) break;
    ++line;
  }
  for (int32_t row = 0; row <= csv.GetRows(); ++row) lines.push_back(line + 4 + row);
  if (result == eCsvErrorInfo::eValueTypeError) throw wrong(csv.GetRows(), "the row is empty");
  if (result != eCsvErrorInfo::eNone)
    throw SourceError(file, std::min(line, int(lines.back())), CsvErrorInfo::ErrorMessage(result));

  for (int32_t row = 0; row < csv.GetRows(); ++row)
    for (int32_t col = 0; col < csv.GetCols(); ++col)
      if (const std::string cell = csv.GetData(row, col); !isNumber(csv.GetCsvType(col), cell))
        throw wrong(row, csv.GetEnglishNameByIndex(col) + " is no number: \"" + cell + "\"");
}

}  // namespace client
