/*
 * Holds a table with titles and column types, loaded from CSV text or a binary stream, and writes
 * it in both forms. Text tables keep their cells as strings in m_dt; binary ones set IsBytes and
 * keep typed Values in m_dtObject. The getters look for a fast stream first, then at IsBytes.
 * Under s_bOpenFastCsvRead, LoadStream takes in just the column types; SetFaseRead must then hand
 * over the stream, and the getters read its cells one after the other, so rows and columns have to
 * be asked for in stored order.
 */
#include "core/tables/CsvEx.h"

#include <algorithm>

#include "core/config/GlobalConfig.h"
#include "core/text/StringProxy.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "platform/base/text.h"

namespace client {

using Type = eCsvValueType;

// Column types and load results by name

namespace {

// In the order in which they are tried.
constexpr std::pair<std::string_view, Type> kWords[] = {
    {"number", Type::eTypeNumber}, {"float", Type::eTypeNumber},    {"uint", Type::eTypeUint},
    {"int", Type::eTypeInt},       {"bool", Type::eTypeBool},       {"boolean", Type::eTypeBool},
    {"string", Type::eTypeString}, {"array", Type::eTypeArray},     {"object", Type::eTypeObject},
    {"double", Type::eTypeDouble}, {"jsonlua", Type::eTypeJsonLua}, {"luajson", Type::eTypeJsonLua},
    {"lua", Type::eTypeLua},
};
// Indexed by the number of the type, so the order must follow the enum. "array_" is no word of
// kWords, but String2Type still reads it back as eTypeArrayGen by its beginning.
constexpr std::string_view kWritten[] = {"",      "float",  "int",    "uint",    "boolean", "string",
                                         "array", "object", "double", "jsonlua", "lua",     "array_"};
// Indexed by the number of the error code; a new code needs its text at the same place.
constexpr std::string_view kErrors[] = {
    "无效的文件", "中文名字重复", "CSV语法规则错误", "英文名字重复", "无法识别的变量类型", "行列数据不对称", "None"};

// The cells of a title line; none for a line without any.
CsvEx::Texts titleCells(std::string_view line) {
  // What stands before the first comma is the control cell and is dropped: "x,id,name" gives {id,
  // name}. Quotes mean nothing here, so a title can't hold a comma.
  const size_t comma = line.find(',');
  return comma == line.npos ? CsvEx::Texts() : split(line.substr(comma + 1), ",");
}
bool isTrue(std::string_view text) { return text == "1" || equalsIgnoringCase(text, "true"); }
bool isText(Type type) { return type == Type::eTypeString || type == Type::eTypeArray || type == Type::eTypeObject; }
// Relies on the enum keeping the types that have a binary form in one run, from eTypeNumber to
// eTypeDouble. The Lua types have none.
bool isStored(Type type) { return type >= Type::eTypeNumber && type <= Type::eTypeDouble; }

// A cell as a line of text can hold it.
std::string quoted(const std::string& cell) {
  // The loader splits the text at newlines before it looks at quotes, so a newline within a cell
  // has to become a space. Quotes are doubled: a"b is written as "a""b".
  if (cell.find_first_of(",\"\n") == cell.npos) return cell;
  return "\"" + replaceAll(replaceAll(cell, "\"", "\"\""), "\n", " ") + "\"";
}

// The cell, or nullptr outside the table.
template <class Rows>
auto* cellOf(Rows& rows, int32_t row, int32_t col) {
  // A negative index turns into a huge unsigned one, so one comparison covers both ends. The width
  // is taken from the row itself, as rows may differ in length.
  const bool inside = uint32_t(row) < rows.size() && uint32_t(col) < rows[size_t(row)].size();
  return inside ? &rows[size_t(row)][size_t(col)] : nullptr;
}

template <class T>
T as(double number) {
  // An int getter may meet a uint column: 4294967295 is above INT32_MAX, goes through the unsigned
  // conversion and comes out as -1.
  if constexpr (std::is_same_v<T, int32_t>)
    return number > INT32_MAX ? int32_t(truncateUnsigned(number)) : truncate(number);  // an unsigned one keeps its bits
  else if constexpr (std::is_same_v<T, bool>)
    return number != 0;
  else
    return T(number);
}

}  // namespace

// Case and outer blanks don't matter. Exact words go first, so "array" is eTypeArray, while a
// longer word such as "array_x" falls through to the prefix and becomes eTypeArrayGen.
Type CsvValueType::String2Type(std::string_view word) {
  const std::string name = toLower(trimmed(word));
  for (const auto& [known, type] : kWords)
    if (name == known) return type;
  return name.starts_with("array") ? Type::eTypeArrayGen : Type::eTypeUnknown;
}
std::string CsvValueType::Type2String(Type type) {
  return size_t(type) < std::size(kWritten) ? std::string(kWritten[size_t(type)]) : "";
}
std::string CsvErrorInfo::ErrorMessage(eCsvErrorInfo code) {
  return size_t(code) < std::size(kErrors) ? std::string(kErrors[size_t(code)]) : "未知错误";
}

// Titles

int32_t CsvEx::GetCols() const { return int32_t(m_fast.stream ? m_IndexType.size() : m_strArrCName.size()); }
// Outside the columns the type is eTypeUnknown, which makes readCell and SetObjectData throw.
Type CsvEx::GetCsvType(int32_t col) const {
  return uint32_t(col) < m_IndexType.size() ? m_IndexType[size_t(col)] : Type::eTypeUnknown;
}
// Searched from the back, so the last of several columns with the same name wins.
Type CsvEx::GetCsvTypeByName(std::string_view name) const {
  for (size_t i = m_strArrEName.size(); i-- > 0;)
    if (m_strArrEName[i] == name) return GetCsvType(int32_t(i));
  return Type::eTypeUnknown;
}
std::string CsvEx::GetChineseName() const { return join(m_strArrCName, ","); }
std::string CsvEx::GetEnglishName() const { return join(m_strArrEName, ","); }
std::string CsvEx::GetTypeName() const {
  Texts words;
  for (const Type type : m_IndexType) words.push_back(CsvValueType::Type2String(type));
  return join(words, ",");
}
// The three lists belong together by index and should be equally long. m_strFunction stays as it
// is; ClearTitle is what empties it.
void CsvEx::SetTitle(Texts chineseNames, Texts englishNames, std::vector<Type> types) {
  m_strArrCName = std::move(chineseNames);
  m_strArrEName = std::move(englishNames);
  m_IndexType = std::move(types);
}
void CsvEx::ClearTitle() {
  SetTitle({}, {}, {});
  m_strFunction.clear();
}
void CsvEx::Clear(bool bDeep) {
  m_dt = {};
  m_dtObject = {};
  // Makes the next GetRows read a row count from the fast stream again. The stream itself and the
  // place in it are kept.
  m_fast.rows = -1;
  if (!bDeep) return;
  m_dtCol1.clear();
  SetTitle({}, {}, {});
}
bool CsvEx::NoSame(const Texts& names) const {
  // Name i is compared with name half + i. For {id, x, id, y} half is 2, names 0 and 2 match, and
  // the result is false. Empty names are passed over.
  const size_t half = names.size() / 2;
  for (size_t i = 0; i < half; ++i) {
    if (names[i].empty() || names[i] != names[half + i]) continue;
    logError(FileName + "--第" + std::to_string(i) + "列和第" + std::to_string(half + i) + "列重复，重复的内容为：" +
             names[i]);
    return false;
  }
  return true;
}

// Cells

template <class T, class FromText>
T CsvEx::number(int32_t row, int32_t col, FromText fromText) {
  // In a fast stream the place decides which cell comes next, so `col` isn't looked at.
  if (m_fast.stream) return fastNumber<T>(row, fromText);
  if (IsBytes) {
    const Value* cell = cellOf(m_dtObject, row, col);
    // A typed cell may still hold text; that is parsed, while other values are converted from
    // their number. A cell outside the table gives T(), which is 0 or false.
    const std::string* text = cell ? cell->as<std::string>() : nullptr;
    return text ? T(fromText(*text)) : cell ? as<T>(cell->number()) : T();
  }
  const std::string* text = cellOf(m_dt, row, col);
  return text ? T(fromText(*text)) : T();
}
int32_t CsvEx::GetIntData(int32_t row, int32_t col) { return number<int32_t>(row, col, StringProxy::String2Int); }
float CsvEx::GetFloatData(int32_t row, int32_t col) { return number<float>(row, col, StringProxy::String2Float); }
double CsvEx::GetDoubleData(int32_t row, int32_t col) { return number<double>(row, col, StringProxy::String2Double); }
bool CsvEx::GetBoolData(int32_t row, int32_t col) { return number<bool>(row, col, isTrue); }

std::string CsvEx::GetData(int32_t row, int32_t col) {
  if (m_fast.stream) {
    if (!nextCell(row)) return "";
    // nextCell has already moved the place behind the cell, so the one to read now is one less.
    const int32_t stored = m_fast.col - 1;
    return isText(GetCsvType(stored)) ? readText(*m_fast.stream, stored, m_fast.skip)
                                      : readCell(*m_fast.stream, stored, m_fast.skip).text();
  }
  if (IsBytes) {
    const Value* cell = cellOf(m_dtObject, row, col);
    return cell ? cell->text() : "";
  }
  const std::string* text = cellOf(m_dt, row, col);
  return text ? *text : "";
}
Value CsvEx::GetObjectData(int32_t row, int32_t col) const {
  // Just a message: the lookup goes on, and a cell that isn't there gives an empty Value.
  if (!IsBytes) logError("不是字节流读取的不能调用");
  const Value* cell = cellOf(m_dtObject, row, col);
  return cell ? *cell : Value();
}

// The new row has as many empty cells as there are English names, so the titles must be set
// before. Returns the index of the new row.
int32_t CsvEx::AddRow() {
  if (IsBytes) {
    m_dtObject.emplace_back(m_strArrEName.size());
    return int32_t(m_dtObject.size()) - 1;
  }
  m_dt.emplace_back(m_strArrEName.size());
  return int32_t(m_dt.size()) - 1;
}
void CsvEx::SetData(int32_t row, int32_t col, std::string_view text) {
  // These spellings are replaced in whatever column they stand, text columns included. Works on
  // the text rows; a cell that doesn't exist even after widening the row is silently ignored.
  if (text == "False" || text == "FALSE") text = "0";
  if (text == "True" || text == "TRUE") text = "1";
  // A row may lack its last cells.
  if (uint32_t(row) < m_dt.size() && uint32_t(col) < m_strArrEName.size() && !cellOf(m_dt, row, col))
    m_dt[size_t(row)].resize(m_strArrEName.size());
  if (std::string* cell = cellOf(m_dt, row, col)) *cell = text;
}
void CsvEx::SetObjectData(int32_t row, int32_t col, Value value) {
  Value* cell = cellOf(m_dtObject, row, col);
  if (!cell) return;
  // The type check comes after the lookup, so a cell outside the table is ignored and doesn't
  // throw, whatever its column.
  const Type type = GetCsvType(col);
  if (!isStored(type)) throw OutOfRanceError();
  // An empty value becomes the zero of the column's type. Others are stored as they come, without
  // a check that they fit the column.
  if (value.isNone()) {
    if (isText(type)) value = "";
    if (type == Type::eTypeNumber) value = 0.f;
    if (type == Type::eTypeInt) value = 0;
    if (type == Type::eTypeUint) value = 0u;
    if (type == Type::eTypeBool) value = false;
    if (type == Type::eTypeDouble) value = 0.0;
  }
  *cell = std::move(value);
}

// Joins the first cells of the rows: keys 1 and 2 give "1;2;".
std::string CsvEx::GetAllKeyString() const {
  std::string keys;
  if (IsBytes)
    for (const auto& row : m_dtObject) keys += (row.empty() ? "" : row[0].text()) + ";";
  else
    for (const auto& row : m_dt) keys += at(row, 0) + ";";
  return keys;
}
std::string CsvEx::GetOneKeyString(int32_t row) const {
  std::string cells;
  // Runs until the first cell that is missing, so a row that doesn't exist gives "". Cells 5 and
  // abc give "0_5;1_abc;".
  for (int32_t col = 0;; ++col) {
    const std::string* text = cellOf(m_dt, row, col);
    const Value* cell = cellOf(m_dtObject, row, col);
    if (!(IsBytes ? bool(cell) : bool(text))) return cells;
    cells += std::to_string(col) + "_" + (IsBytes ? cell->text() : *text) + ";";
  }
}

void CsvEx::SortByIndex() {
  std::vector<std::pair<int32_t, size_t>> order;
  for (size_t i = 0; i < m_dt.size(); ++i) {
    // Every key is parsed before a row is moved, so a bad one throws with the table still in its
    // old order.
    const auto key = parseInt32(at(m_dt[i], 0));
    if (!key) throw BadData(FileName + ": the first cell of row " + std::to_string(i) + " is no whole number");
    order.emplace_back(*key, i);
  }
  // The pairs compare by key and then by old index, so rows with equal keys keep their order.
  std::sort(order.begin(), order.end());
  std::vector<Texts> sorted;
  for (const auto& [key, i] : order) sorted.push_back(std::move(m_dt[i]));
  m_dt = std::move(sorted);
}

std::string CsvEx::unequalRows() const {
  if (m_dt.empty()) return "";
  const size_t n = m_dt.size() - 1;
  // Rows are compared in pairs from the outside to the middle. With 5 rows n is 4, and the pairs
  // are 0 with 3 and 1 with 2; the message counts them from 1.
  for (size_t i = 0; i < n / 2 + n % 2; ++i) {
    if (m_dt[i].size() == m_dt[n - 1 - i].size()) continue;
    return FileName + "Csv文件有问题" + std::to_string(i + 1) + "与" + std::to_string(n - i) +
           "行的列数不相等 这两行里某行可能使用了";
  }
  return "";
}
bool CsvEx::CheckCSV() const {
  // The text breaks off in mid-sentence on purpose of its caller: here the suspected character is
  // added to finish it.
  const std::string fault = unequalRows();
  if (!fault.empty()) logWarning(fault + "英文逗号(,)</color>");
  return fault.empty();
}

// The text form

eCsvErrorInfo CsvEx::LoadStreamByString(std::string_view text) {
  if (text.empty()) return eCsvErrorInfo::eNullStream;
  IsBytes = false;
  // The pieces are views into `text`. Splitting comes before quotes are understood, so a quoted
  // cell can't reach over several lines.
  std::vector<std::string_view> lines = splitViews(text, "\n");
  const auto control =
      std::find_if(lines.begin(), lines.end(), [](std::string_view line) { return controlCell(line) == kControlLine; });
  // Whatever stands before the control line is kept as one text without its newlines; saveText
  // writes it back as the first line.
  for (auto line = lines.begin(); line != control; ++line) m_strLine1 += *line;
  if (control == lines.end()) return eCsvErrorInfo::eCSVRuleError;
  // A newline at the end of the text leaves an empty piece, which would otherwise be parsed as a
  // row without content and fail the load.
  if (lines.back().empty()) lines.pop_back();
  if (lines.size() <= 2) {
    logError("无法打开表格请检查");
    return eCsvErrorInfo::eNullStream;
  }

  // Places count from the control line k: Chinese names at k, English ones at k + 1, types at k +
  // 2 and m_strLine5 at k + 3. Rows begin at k + 4, or at k + 6 when the type line starts with
  // CLIENTTYPE and k + 3 holds functions.
  const size_t k = size_t(control - lines.begin());
  // Lines past the end read as "", so a file that stops among its titles ends in eCSVRuleError
  // below.
  const auto line = [&](size_t i) { return i < lines.size() ? withoutReturn(lines[i]) : std::string(); };
  m_strLine5 = line(k + 3);
  const bool hasFunctions = controlCell(line(k + 2)) == "CLIENTTYPE";
  const Texts chinese = titleCells(line(k)), english = titleCells(line(k + 1)), types = titleCells(line(k + 2));
  const Texts functions = hasFunctions ? titleCells(m_strLine5) : Texts();
  const auto isEmpty = [](const Texts& cells) { return join(cells, ",").empty(); };
  if (isEmpty(chinese) || isEmpty(english) || isEmpty(types) || (hasFunctions && isEmpty(functions)))
    return eCsvErrorInfo::eCSVRuleError;

  // The types start afresh, but names and functions are appended to what is there, so those lists
  // must be empty before loading.
  m_IndexType.clear();
  Columns passed;
  for (int32_t i = 0; i < int32_t(english.size()); ++i) {
    const Type type = CsvValueType::String2Type(at(types, i));
    // A column without both names or a known type is left out. Its index goes into `passed`, so
    // that ParseLine2 drops the same cells and rows stay in line with the titles.
    if (at(english, i).empty() || at(chinese, i).empty() || type == Type::eTypeUnknown) {
      passed.insert(i);
      continue;
    }
    m_strArrEName.push_back(at(english, i));
    m_strArrCName.push_back(at(chinese, i));
    if (hasFunctions) m_strFunction.push_back(at(functions, i));
    m_IndexType.push_back(type);
  }
  if (!NoSame(m_strArrEName)) return eCsvErrorInfo::eEnglishNameRepeat;
  if (!NoSame(m_strArrCName)) return eCsvErrorInfo::eChineseNameRepeat;

  for (size_t i = k + (hasFunctions ? 6 : 4); i < lines.size(); ++i) {
    Texts cells;
    // A line with nothing but empty cells fails the load; the rows before it stay in m_dt.
    if (!ParseLine2(lines[i], passed, cells)) return eCsvErrorInfo::eValueTypeError;
    m_dt.push_back(std::move(cells));
  }
  return eCsvErrorInfo::eNone;
}

// Splits a row one character at a time, with quotes, and returns false when no cell holds text.
// With the control cell gone, "a,b",c gives two cells, a,b and c, and "a""b" gives a"b.
bool CsvEx::ParseLine2(std::string_view line, const Columns& passed, Texts& cells) {
  line = afterControlCell(line);
  if (line.ends_with('\r')) line.remove_suffix(1);  // behind an empty last cell it would count as one
  std::string cell;
  bool inQuotes = false;
  bool quotePending = false;  // a quote within quotes: the end of them, or the first half of a quote that is meant
  int32_t col = 0;
  const auto endCell = [&] {
    // The count goes on for dropped cells too, since `passed` holds indexes of the columns in the
    // file.
    if (!passed.count(col++)) cells.push_back(cell);
    cell.clear();
  };
  for (const char c : line) {
    if (c == '\r') continue;
    if (inQuotes && !quotePending) {
      if (c == '"')
        quotePending = true;
      else
        cell += c;
      continue;
    }
    if (inQuotes && c == '"') {
      cell += c;
      quotePending = false;
      continue;
    }
    // After a pending quote another character means that the quotes are closed; it is then handled
    // as plain, so "ab"c gives abc.
    inQuotes = quotePending = false;
    // A quote opens quoted text while the cell is empty or holds nothing but quotes. Later in a
    // cell it is an ordinary character: 5"x stays 5"x.
    if (c == ',' || c == '\n')
      endCell();
    else if (c == '"' && cell.find_first_not_of('"') == cell.npos)
      inQuotes = true;
    else
      cell += c;
  }
  // The last cell has no comma behind it. A comma at the end announces one more, empty cell: 1,2,
  // gives three.
  if (!cell.empty() || line.ends_with(',')) endCell();
  return std::any_of(cells.begin(), cells.end(), [](const std::string& text) { return !text.empty(); });
}

// The row parser that goes by column types instead of quotes: commas within the brackets of an
// array or object belong to the cell. `types` must cover the dropped columns too, as it is indexed
// by the column in the file; `row` just serves the message.
bool CsvEx::ParseLine(int32_t row, const Columns& passed, const std::vector<Type>& types, std::string_view line,
                      Texts& cells) {
  m_dtCol1.emplace_back(controlCell(line));
  std::string rest = withoutReturn(afterControlCell(line));
  size_t from = 0;
  // `from` may equal the size: that is the empty cell behind a comma at the end of the line.
  for (int32_t col = 0; from <= rest.size() && col < int32_t(types.size()); ++col) {
    const Type type = types[size_t(col)];
    size_t end = std::min(rest.find(',', from), rest.size());
    if ((type == Type::eTypeArray || type == Type::eTypeObject) && end > from) {
      const char open = type == Type::eTypeArray ? '[' : '{', close = type == Type::eTypeArray ? ']' : '}';
      int depth = 0;
      // Counts brackets until the depth is 0 again. In [1,[2,3]],x it goes 1, 2, 1, 0 and stops at
      // index 8, so the cell ends at the comma at 9. A cell that doesn't begin with its bracket
      // starts at the end of the line and is reported like an unclosed one.
      size_t i = rest[from] == open ? from : rest.size();
      for (; i < rest.size(); ++i) {
        depth += rest[i] == open;
        depth -= rest[i] == close;
        if (depth == 0) break;
      }
      if (i == rest.size()) {
        logError("配置表" + FileName + "有错误" + std::to_string(row) + "行" + std::to_string(col) + "列配置错误");
        return false;
      }
      // Text between the closing bracket and the next comma stays part of the cell.
      end = std::min(rest.find(',', i), rest.size());
    }
    if (!passed.count(col)) cells.push_back(rest.substr(from, end - from));
    from = end + 1;
  }
  return true;
}

std::string CsvEx::withoutReturn(std::string_view line) {
  std::string text(line);
  if (const size_t at = text.find('\r'); at != text.npos) text.erase(at, 1);
  return text;
}

// Writes the lines in the order in which LoadStreamByString expects them, rows fourth after the
// control line. Missing first and fifth lines are filled in, and the members keep those texts
// afterwards.
void CsvEx::saveText(Texts& lines, const TextMarks& marks) {
  if (m_strLine1.empty()) m_strLine1 = "c" + std::string(m_strArrCName.size(), ',');
  if (m_strLine1.ends_with('\r')) m_strLine1.pop_back();
  if (m_strLine5.empty()) m_strLine5 = m_strLine1;
  lines.push_back(m_strLine1);
  lines.push_back(std::string(kControlLine) + "," + GetChineseName());
  lines.push_back(marks.english + "," + GetEnglishName());
  lines.push_back("," + GetTypeName());
  lines.push_back(marks.line5.empty() ? m_strLine5 : marks.line5);
  size_t width = m_strArrEName.size();  // rows may lack their last cells, and may have more than the titles
  for (const Texts& row : m_dt) width = std::max(width, row.size());
  for (const Texts& row : m_dt) {
    // The last row is recognized by its address, so an equal row further up doesn't get the mark.
    // The mark takes the place of the control cell, which is why a comma goes before each cell.
    std::string line = &row == &m_dt.back() ? marks.last : "";
    for (int32_t col = 0; col < int32_t(width); ++col) line += "," + quoted(at(row, col));
    lines.push_back(line);
  }
}

// The binary form

CsvEx::Texts CsvEx::ReadStringPool(KerrowStream& stream) {
  // A text takes at least the two bytes of its length, so a count that can't be true throws before
  // memory is reserved for it.
  const int32_t n = stream.ReadCount(2);
  Texts texts;
  texts.reserve(size_t(n));
  for (int32_t i = 0; i < n; ++i) texts.push_back(stream.ReadString());
  return texts;
}

// When this holds, text cells are stored as int32 places in the shared pool, except in the skip
// columns.
bool CsvEx::combined() const { return GlobalConfig::s_nEngineVersion > 1 && m_bCombineStr; }

std::string CsvEx::readText(KerrowStream& stream, int32_t col, const Columns& skipColumns) const {
  if (!combined()) return stream.ReadString();
  if (!skipColumns.empty() && skipColumns.count(col)) {
    // Skip columns carry their own text even in a combined table. When it isn't wanted its bytes
    // still have to be consumed, or the next cell would be read from the middle of it.
    const uint32_t size = stream.ReadUShort();
    if (m_bReadSkipped) return stream.ReadNumString(size);
    stream.ReadView(size);
    return "";
  }
  return at(m_pool->texts, stream.ReadInt());
}

// The column type alone tells how many bytes a cell has. A type without a binary form throws, as
// the position of the next cell would be unknown.
Value CsvEx::readCell(KerrowStream& stream, int32_t col, const Columns& skipColumns) const {
  switch (GetCsvType(col)) {
    case Type::eTypeNumber:
      return stream.ReadFloat();
    case Type::eTypeInt:
      return stream.ReadInt();
    case Type::eTypeUint:
      return stream.ReadUInt();
    case Type::eTypeBool:
      return stream.ReadBool();
    case Type::eTypeDouble:
      return stream.ReadDouble();
    case Type::eTypeString:
    case Type::eTypeArray:
    case Type::eTypeObject:
      return readText(stream, col, skipColumns);
    default:
      throw OutOfRanceError();
  }
}

// More rows than the bytes that are left can hold are none that were written.
int32_t CsvEx::readRowCount(KerrowStream& stream) const {
  const int32_t rows = stream.ReadInt();
  // Sums the least bytes of a row: int, string and bool make 4 + 2 + 1 = 7, so 100 rows need at
  // least 700 bytes. The 64-bit product can't overflow.
  uint64_t smallest = 0;
  for (const Type type : m_IndexType)
    smallest += isText(type) ? 2 : type == Type::eTypeBool ? 1 : type == Type::eTypeDouble ? 8 : 4;
  if (rows < 0 || uint64_t(rows) * smallest > stream.GetRest()) throw OutOfRanceError(FileName + " 行数");
  // Without columns a row takes no bytes and the check above lets any count pass that isn't
  // negative, so the table then counts as empty.
  return smallest ? rows : 0;
}

eCsvErrorInfo CsvEx::LoadStream(KerrowStream& stream, const Columns& skipColumns) {
  if (stream.GetRest() == 0) return eCsvErrorInfo::eNullStream;
  // The short form: a column count and the types as numbers. The stream is left standing at the
  // row count, where GetRows goes on after SetFaseRead.
  if (GlobalConfig::s_bOpenFastCsvRead) {
    const int32_t columns = stream.ReadInt();
    if (columns < 0 || uint64_t(columns) * 4 > stream.GetRest()) throw OutOfRanceError(FileName + " 列数");
    m_IndexType.clear();
    for (int32_t i = 0; i < columns; ++i) m_IndexType.push_back(Type(stream.ReadInt()));
    return eCsvErrorInfo::eNone;
  }

  IsBytes = true;
  const auto readNames = [&](Texts& names) {
    const std::string line = stream.ReadString();
    names = titleCells(line);
    return !line.empty();
  };
  m_strLine1 = stream.ReadString();
  // Read now because it comes before the English names in the stream, though it is judged after
  // them.
  const std::string chinese = stream.ReadString();
  if (!readNames(m_strArrEName)) return eCsvErrorInfo::eCSVRuleError;
  if (!NoSame(m_strArrEName)) return eCsvErrorInfo::eEnglishNameRepeat;
  if (chinese.empty()) return eCsvErrorInfo::eCSVRuleError;
  m_strArrCName = titleCells(chinese);
  if (!NoSame(m_strArrCName)) return eCsvErrorInfo::eChineseNameRepeat;
  Texts words;
  if (!readNames(words)) return eCsvErrorInfo::eCSVRuleError;
  m_IndexType.clear();
  for (const std::string& word : words) m_IndexType.push_back(CsvValueType::String2Type(word));
  m_strLine5 = stream.ReadString();

  // The types must be complete by now, as they give the least size of a row and the form of its
  // cells.
  const int32_t rows = readRowCount(stream);
  for (int32_t row = 0; row < rows; ++row) {
    std::vector<Value>& cells = m_dtObject.emplace_back();
    cells.reserve(m_IndexType.size());
    for (int32_t col = 0; col < int32_t(m_IndexType.size()); ++col) cells.push_back(readCell(stream, col, skipColumns));
  }
  return eCsvErrorInfo::eNone;
}

// Starts with a new Place, so the row count is read again. The stream is kept as a pointer and
// must outlive the reading; nullptr sends the getters back to the loaded rows.
void CsvEx::SetFaseRead(KerrowStream* stream, const Columns& skipColumns) {
  m_fast = Place();
  m_fast.stream = stream;
  m_fast.skip = skipColumns;
}

int32_t CsvEx::GetRows() {
  if (!m_fast.stream) return int32_t(IsBytes ? m_dtObject.size() : m_dt.size());
  // The count stands before the first cell and is read once, when first asked for. nextCell comes
  // through here, so it can't be taken for a cell.
  if (m_fast.rows < 0) m_fast.rows = readRowCount(*m_fast.stream);
  return m_fast.rows;
}

// Goes to the next cell of the row; false when the row has no more. Cells that nobody asked for are passed, so a reader
// of fewer columns than the table has stays in step.
bool CsvEx::nextCell(int32_t row) {
  // The stream isn't wound back, so a row that was already left gives nothing.
  if (row < m_fast.row || row >= GetRows()) return false;
  const int32_t cols = int32_t(m_IndexType.size());
  // With 5 columns and the place at column 2 of row 0, asking for row 1 reads cells 2 to 4 of row
  // 0 and drops them.
  for (; m_fast.row < row; ++m_fast.row, m_fast.col = 0)
    while (m_fast.col < cols) readCell(*m_fast.stream, m_fast.col++, m_fast.skip);
  // Moves the place behind the cell before it is read, so the caller must read exactly that one.
  // The increment comes first because the old value, 0 for the first column, would count as false.
  return m_fast.col < cols && ++m_fast.col;
}

template <class T, class FromText>
T CsvEx::fastNumber(int32_t row, FromText fromText) {
  if (!nextCell(row)) return T();
  KerrowStream& stream = *m_fast.stream;
  // The stored type decides how many bytes are read, not T; the value is converted afterwards.
  switch (m_IndexType[size_t(m_fast.col - 1)]) {
    case Type::eTypeNumber:
      return as<T>(stream.ReadFloat());
    case Type::eTypeInt:
      return T(stream.ReadInt());
    case Type::eTypeUint:
      return T(stream.ReadUInt());
    case Type::eTypeBool:
      return T(stream.ReadBool());
    case Type::eTypeDouble:
      return as<T>(stream.ReadDouble());
    default: {
      const std::string text = readCell(stream, m_fast.col - 1, m_fast.skip).text();
      // A fraction that is none is 0 here: a player had better lose a cell than the table.
      if constexpr (std::is_floating_point_v<T>) return T(parseDouble(text).value_or(0));
      return T(fromText(text));
    }
  }
}

void CsvEx::SaveStreamBytes(KerrowStream& stream, const Columns& skipColumns) {
  // LoadStream reads this short header under s_bOpenFastCsvRead and the longer one below without
  // it. Text tables get the short one whatever the setting.
  if (!IsBytes || GlobalConfig::s_bOpenFastCsvRead) {
    stream.WriteInt(int32_t(m_IndexType.size()));
    for (const Type type : m_IndexType) stream.WriteInt(int32_t(type));
  } else {
    // The two empty texts hold the places of the first and fifth line, which LoadStream reads in
    // this order. The lines are dropped from this table as well.
    m_strLine1 = m_strLine5 = "";
    stream.WriteString("");
    stream.WriteString(std::string(kControlLine) + "," + GetChineseName());
    stream.WriteString("," + GetEnglishName());
    stream.WriteString("," + GetTypeName());
    stream.WriteString("");
  }
  const int32_t rows = GetRows();
  stream.WriteInt(rows);
  for (int32_t row = 0; row < rows; ++row)
    for (int32_t col = 0; col < GetCols(); ++col) {
      // A cell that a typed row lacks falls back to "" and is written as zero or empty text, so
      // that rows come out with their full number of columns.
      const Value* typed = IsBytes ? cellOf(m_dtObject, row, col) : nullptr;
      const std::string text = typed ? "" : GetData(row, col);
      const double number = typed ? typed->number() : parseDouble(text).value_or(0);
      switch (GetCsvType(col)) {
        case Type::eTypeNumber:
          stream.WriteFloat(float(number));
          break;
        case Type::eTypeInt:
          // Text that is no number is written as 0, unlike in SortByIndex, where it throws.
          stream.WriteInt(typed ? truncate(number) : parseInt32(text).value_or(0));
          break;
        case Type::eTypeUint:
          stream.WriteUInt(typed ? truncateUnsigned(number) : parseUInt32(text).value_or(0));
          break;
        case Type::eTypeBool:
          stream.WriteBool(typed ? number != 0 : isTrue(text));
          break;
        case Type::eTypeDouble:
          stream.WriteDouble(number);
          break;
        case Type::eTypeString:
        case Type::eTypeArray:
        case Type::eTypeObject: {
          const std::string cell = typed ? typed->text() : text;
          // Skip columns get their text in place, as readText expects of them.
          if (skipColumns.count(col) || m_pool->places.empty() || !combined()) {
            stream.WriteString(cell);
          } else {
            const auto place = m_pool->places.find(cell);
            // A text that the pool lacks is written as place 0, so the pool should be built from
            // these cells beforehand.
            stream.WriteInt(place == m_pool->places.end() ? 0 : place->second);
          }
          break;
        }
        default:
          // By now the header and the cells before this one are already in the stream.
          throw Error("无法认知的数据格式导致csv保存失败在" + FileName + "第" + std::to_string(row) + "行" +
                      std::to_string(col) + "列");
      }
    }
}

}  // namespace client
