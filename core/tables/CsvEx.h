// CsvEx: one configuration table as it is stored: the names and types of its columns, and its rows.
//
// Typed tables (CsvWrapper) read it row by row. The accessors give the same whatever form the table came in; when it
// is read fast, its cells come straight from the stream, so rows and the cells of a row are asked for once, in order:
//
//   for (int32_t row = 0, rows = m_csv->GetRows(); row < rows; ++row) {
//     const int32_t id = m_csv->GetIntData(row, 0);
//     const std::string name = m_csv->GetData(row, 1);
//   }
#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "core/Enum.h"
#include "core/streams/KerrowStream.h"
#include "platform/base/value.h"

namespace client {

// What a column holds. The numbers stand in the binary form, which has only those up to eTypeDouble; a "number" is a
// float, arrays and objects are texts.
CLIENT_ENUM(eCsvValueType, eTypeUnknown, eTypeNumber, eTypeInt, eTypeUint, eTypeBool, eTypeString, eTypeArray,
            eTypeObject, eTypeDouble, eTypeJsonLua, eTypeLua, eTypeArrayGen);
struct CsvValueType {
  static eCsvValueType String2Type(std::string_view word);
  static std::string Type2String(eCsvValueType type);
};

// How a load went: eNone is well. eRowColNumError: the data ends before the table does.
CLIENT_ENUM(eCsvErrorInfo, eNullStream, eChineseNameRepeat, eCSVRuleError, eEnglishNameRepeat, eValueTypeError,
            eRowColNumError, eNone);
struct CsvErrorInfo {
  static std::string ErrorMessage(eCsvErrorInfo code);
};

class CsvEx {
 public:
  using Texts = std::vector<std::string>;
  using Columns = std::set<int32_t>;

  // The name for messages.
  std::string FileName;
  // True: the rows hold typed cells; false: texts, or the table is read fast.
  bool IsBytes = false;
  // Texts are stored as places in the string pool.
  bool m_bCombineStr = false;
  // Texts of skipped columns are read although they aren't in the pool.
  bool m_bReadSkipped = false;

  virtual ~CsvEx() = default;

  // The text form: lines of cells as a spreadsheet exports them. Titles are added to those that are there.
  virtual eCsvErrorInfo LoadStreamByString(std::string_view text);
  // The binary form; with GlobalConfig::s_bOpenFastCsvRead only its titles. The texts of skipped columns read as "".
  // Damaged data throws OutOfRanceError.
  eCsvErrorInfo LoadStream(KerrowStream& stream, const Columns& skipColumns = {});
  // From now on the cells come from this stream; none ends that.
  void SetFaseRead(KerrowStream* stream, const Columns& skipColumns = {});

  // Texts that all tables of a pack share, and where each stands when tables are written. Not locked: they are set
  // before a pack is read or written and cleared after it.
  // SetStringPool gives back the texts that were there.
  static Texts SetStringPool(Texts pool) { return std::exchange(s_strPool.texts, std::move(pool)); }
  static void SetStringDic(std::unordered_map<std::string, int32_t> dic) { s_strPool.places = std::move(dic); }
  static void ClearStringPool() { s_strPool = {}; }
  // The texts at the beginning of a pack: an int32 count, then each of them.
  static Texts ReadStringPool(KerrowStream& stream);

  int32_t GetRows();
  int32_t GetCols() const;
  eCsvValueType GetCsvType(int32_t col) const;
  // The last column of that English name.
  eCsvValueType GetCsvTypeByName(std::string_view name) const;
  // "" past the end.
  std::string GetChineseNameByIndex(int32_t i) const { return at(m_strArrCName, i); }
  std::string GetEnglishNameByIndex(int32_t i) const { return at(m_strArrEName, i); }
  std::string GetFunctionByIndex(int32_t i) const { return at(m_strFunction, i); }
  // All of them, joined with ",".
  std::string GetChineseName() const;
  std::string GetEnglishName() const;
  std::string GetTypeName() const;
  // The first cell of every row, each with ";" behind it.
  std::string GetAllKeyString() const;
  // "column_cell;" for every cell of the row.
  std::string GetOneKeyString(int32_t row) const;
  void SetTitle(Texts chineseNames, Texts englishNames, std::vector<eCsvValueType> types);
  void ClearTitle();

  // Cells. Outside the table "", 0 or false; a text that is no number throws BadData (for whole numbers it is 0).
  std::string GetData(int32_t row, int32_t col);
  int32_t GetIntData(int32_t row, int32_t col);
  uint32_t GetUIntData(int32_t row, int32_t col) { return uint32_t(GetIntData(row, col)); }
  float GetFloatData(int32_t row, int32_t col);
  double GetDoubleData(int32_t row, int32_t col);
  bool GetBoolData(int32_t row, int32_t col);
  // The typed cell; only of a table with IsBytes.
  Value GetObjectData(int32_t row, int32_t col) const;

  // A row of empty cells; returns its number.
  int32_t AddRow();
  // Ignored outside the table. True and false become 1 and 0; no value becomes the zero of the column's type.
  void SetData(int32_t row, int32_t col, std::string_view text);
  void SetObjectData(int32_t row, int32_t col, Value value);

  // Drops the rows, deeply the titles too.
  void Clear(bool bDeep);
  void UnLoadUnuse() { Clear(false); }
  // Makes it ready for another load.
  void ForceReload() { ClearTitle(); }

  // The binary form. A column type that it cannot hold throws Error.
  void SaveStreamBytes(KerrowStream& stream, const Columns& skipColumns = {});
  // The text form, a line an entry. The other one marks the last row with "END".
  virtual void SaveStreamToString(Texts& lines) { saveText(lines, {}); }
  virtual void SaveStreamToEndString(Texts& lines) { saveText(lines, {.last = "END"}); }
  // By the whole number in the first cell of each text row; one that isn't throws BadData and changes nothing.
  void SortByIndex();

  // Tells whether the text rows have the same number of cells, row i as the i-th from the end, the last one left out.
  bool CheckCSV() const;
  // Compares the first half of the names with the second; logs the first that stands in both.
  bool NoSame(const Texts& names) const;

  // The cells of a line of text behind its first one, without the passed columns. A cell may stand in double quotes;
  // false when all of them are empty.
  static bool ParseLine2(std::string_view line, const Columns& passed, Texts& cells);
  // The same for lines whose arrays and objects stand in brackets without quotes. A bracket that doesn't close is
  // logged, and false.
  bool ParseLine(int32_t row, const Columns& passed, const std::vector<eCsvValueType>& types, std::string_view line,
                 Texts& cells);

 protected:
  std::vector<Texts> m_dt;                     // rows of texts
  std::vector<std::vector<Value>> m_dtObject;  // rows of typed cells
  Texts m_dtCol1;                              // the first cells of the lines that ParseLine read
  std::vector<eCsvValueType> m_IndexType;
  Texts m_strArrCName, m_strArrEName, m_strFunction;
  std::string m_strLine1, m_strLine5;  // free lines before and after the titles

  static std::string at(const Texts& texts, int32_t i) {
    return uint32_t(i) < texts.size() ? texts[size_t(i)] : std::string();
  }

  struct StringPool {
    Texts texts;
    std::unordered_map<std::string, int32_t> places;
  };
  StringPool* m_pool = &s_strPool;

  // Lines of the text form: the first cell, that of the line with the Chinese names, and what follows it.
  static constexpr std::string_view kControlLine = "控制列";
  static std::string_view controlCell(std::string_view line) { return line.substr(0, line.find(',')); }
  static std::string_view afterControlCell(std::string_view line) {
    const size_t comma = line.find(',');
    return comma == line.npos ? line : line.substr(comma + 1);
  }
  static std::string withoutReturn(std::string_view line);
  struct TextMarks {
    std::string english;  // first cell of the English names
    std::string line5;    // in place of the stored one
    std::string last;     // first cell of the last row
  };
  void saveText(Texts& lines, const TextMarks& marks);
  // The beginning of the message about two rows of different lengths; "" when there are none.
  std::string unequalRows() const;

 private:
  // Reading fast: where the stream stands in the table.
  struct Place {
    KerrowStream* stream = nullptr;
    Columns skip;
    int32_t rows = -1, row = 0, col = 0;
  };
  bool nextCell(int32_t row);
  template <class T, class FromText>
  T fastNumber(int32_t row, FromText fromText);
  template <class T, class FromText>
  T number(int32_t row, int32_t col, FromText fromText);
  int32_t readRowCount(KerrowStream& stream) const;
  bool combined() const;
  std::string readText(KerrowStream& stream, int32_t col, const Columns& skipColumns) const;
  Value readCell(KerrowStream& stream, int32_t col, const Columns& skipColumns) const;

  Place m_fast;
  static inline StringPool s_strPool;
};

}  // namespace client
