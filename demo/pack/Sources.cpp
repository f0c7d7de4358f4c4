/*
 * Looks up source files in a list of folders, where the first hit wins, and reads configuration
 * tables with strict checks. A SourceTable is made in one go by its constructor: it finds the
 * titles, takes the width from the head, checks the shape of each row, lets CsvEx parse the whole
 * and then checks the cells. The first fault throws, with its line where one is known.
 */
#include "demo/pack/Sources.h"

#include <algorithm>
#include <map>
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

// Cuts the folder off the path and looks the rest up again: with folders a and b that both have
// x.csv, a/x.csv gives true and b/x.csv false. A path outside of the folders, or one that find()
// doesn't know, gives true.
bool Sources::gives(const std::string& path) const {
  for (const std::string& folder : folders_)
    if (const std::string root = joinPath(folder, ""); path.starts_with(root)) {
      const std::string found = find(path.substr(root.size()));
      return found.empty() || found == path;
    }
  return true;
}

std::vector<std::string> Sources::list(const std::string& folder) const {
  // The set both sorts the names and makes one of a path that several folders have.
  std::set<std::string> names;
  for (const std::string& root : folders_) {
    const std::string below = joinPath(root, folder);
    if (!folderExists(below)) continue;
    for (const std::string& path : listFiles(below, "*", true)) {
      // Spreadsheets and editors keep files of their own beside an open one: ".~lock.map.csv#", "News.lua~".
      const std::string name = path.substr(joinPath(root, "").size());
      if (name.find("/.") == name.npos && !name.ends_with('~')) names.insert(name);
    }
  }
  return {names.begin(), names.end()};
}

// What keeps a cell from being of its column's type; "" when nothing does. An empty one is 0.
static std::string fault(eCsvValueType type, const std::string& cell) {
  if (cell.empty()) return "";
  const auto unless = [](bool good, const char* fault) { return good ? "" : fault; };
  switch (type) {
    case eCsvValueType::eTypeInt:
      return unless(parseInt32(cell).has_value(), " is no number");
    case eCsvValueType::eTypeUint:
      return unless(parseUInt32(cell).has_value(), " is no number");
    case eCsvValueType::eTypeNumber:
    case eCsvValueType::eTypeDouble:  // "1,5" of a spreadsheet with decimal commas would be read as 15
      return unless(parseDouble(cell, Groups::Refuse).has_value(), " is no number");
    case eCsvValueType::eTypeBool:
      return unless(cell == "0" || cell == "1" || equalsIgnoringCase(cell, "true") || equalsIgnoringCase(cell, "false"),
                    " is neither 1 nor 0");
    default:
      return "";
  }
}

// The cells behind the first one, of a line that has only empty ones none.
static CsvEx::Texts cellsOf(std::string_view line) {
  CsvEx::Texts cells;
  return CsvEx::ParseLine2(line, {}, cells) ? cells : CsvEx::Texts();
}

SourceTable::SourceTable(const std::string& file) : file(file) {
  const std::string whole = decodeText(readFile(file));
  std::vector<std::string_view> all = splitViews(whole, "\n");
  for (std::string_view& one : all)
    if (one.ends_with('\r')) one.remove_suffix(1);
  // Gives an empty line past the end, so the head can be asked for even in a file that stops
  // early.
  const auto line = [&](size_t i) { return i < all.size() ? all[i] : std::string_view(); };
  const auto wrongLine = [&](size_t i, const std::string& what) { return SourceError(file, int(i) + 1, what); };

  size_t titles = 0;
  while (titles < all.size() && !all[titles].starts_with("控制列")) ++titles;
  if (titles == all.size())
    throw SourceError(file, 0, "no line begins with 控制列, as that of the columns' titles does in every table");
  if (!line(titles).starts_with("控制列,")) throw wrongLine(titles, "the cells must have commas between them");
  const CsvEx::Texts names = cellsOf(line(titles + 1)), types = cellsOf(line(titles + 2));
  if (names.empty() || types.empty())
    throw wrongLine(titles, "below the columns' titles there must be their names, and below these their types");
  // Counted up to the last cell that is filled in any of the three lines, so commas left over at
  // the end don't widen the table.
  size_t width = 0;
  for (const CsvEx::Texts& cells : {cellsOf(line(titles)), names, types})
    for (size_t i = 0; i < cells.size(); ++i)
      if (!cells[i].empty()) width = std::max(width, i + 1);
  for (const std::string& type : types)
    if (!type.empty() && CsvValueType::String2Type(type) == eCsvValueType::eTypeUnknown)
      throw wrongLine(titles + 2,
                      "there is no type \"" + type + "\"; columns are int, uint, float, double, bool or string");

  // Rows follow the titles without a gap. Spreadsheets leave empty ones at the end.
  const size_t first = titles + (line(titles + 2).starts_with("CLIENTTYPE") ? 6 : 4);
  size_t end = all.size();
  while (end > first && cellsOf(all[end - 1]).empty()) --end;
  for (size_t i = first; i < end; ++i) {
    CsvEx::Texts cells = cellsOf(all[i]);
    if (cells.empty()) throw wrongLine(i, "the row is empty");
    // A quote within a quoted cell is written twice, so a finished line has an even number of
    // them.
    if (std::ranges::count(all[i], '"') % 2) throw wrongLine(i, "a quote has no end; a cell is a single line");
    while (cells.size() > width && cells.back().empty()) cells.pop_back();
    if (cells.size() != width)
      throw wrongLine(i, "the row has " + std::to_string(cells.size()) +
                             " cells behind the first one, the titles have " + std::to_string(width));
    // Grows by one for each row, in step with the rows of csv; wrong() looks the line up by the
    // row's index.
    lines.push_back(int(i) + 1);
  }

  // Without rows the head is still kept in full, with empty lines where the file has none.
  for (size_t i = 0; i < std::max(end, first); ++i) text += std::string(line(i)) + "\n";

  csv.FileName = file;
  const eCsvErrorInfo result = csv.LoadStreamByString(whole);
  if (result == eCsvErrorInfo::eEnglishNameRepeat || result == eCsvErrorInfo::eChineseNameRepeat)
    throw wrongLine(titles, "two columns are called the same");
  // From here on lines is indexed by csv's rows, so both must have found the same number of them.
  if (csv.GetRows() != int32_t(lines.size())) throw wrongLine(titles, CsvErrorInfo::ErrorMessage(result));

  std::map<int32_t, int32_t> rows;  // by number
  for (int32_t row = 0; row < csv.GetRows(); ++row) {
    for (int32_t col = 0; col < csv.GetCols(); ++col)
      if (const std::string cell = csv.GetData(row, col), what = fault(csv.GetCsvType(col), cell); !what.empty())
        throw wrong(row, csv.GetEnglishNameByIndex(col) + what + ": \"" + cell + "\"");
    // Numbers must be unique just where the first column is an int.
    if (csv.GetCsvType(0) != eCsvValueType::eTypeInt) continue;
    const auto [before, added] = rows.emplace(csv.GetIntData(row, 0), row);
    if (added) continue;
    std::set<int32_t> taken;
    for (int32_t other = 0; other < csv.GetRows(); ++other) taken.insert(csv.GetIntData(other, 0));
    // Tries upward from the doubled number: with rows 7, 8, 7 the third one is refused and 9
    // offered.
    int32_t free = before->first;
    while (taken.contains(free)) ++free;
    throw wrong(row, "the number " + toText(before->first) + " is taken by line " +
                         std::to_string(lines[size_t(before->second)]) + "; " + toText(free) + " is free");
  }
}

}  // namespace client
