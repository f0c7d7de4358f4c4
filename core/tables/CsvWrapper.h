// CsvWrapper: base of the typed tables. One owns a raw table and copies its rows into records of its own in _Load.
//
//   class MapCsv : public CsvWrapper {
//    public:
//     MapCsv() { m_bOnlyLoadCsv = false; }
//     void ClearCsv() override { CsvWrapper::ClearCsv(); m_rows.clear(); }
//     void _Load() override {
//       for (int32_t row = 0, rows = m_csv->GetRows(); row < rows; ++row)
//         m_rows.set(m_csv->GetIntData(row, 0), {m_csv->GetData(row, 1), ...});
//     }
//   };
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "core/LeakTracker.h"
#include "core/tables/CsvEx.h"

namespace client {

class CsvWrapper : public LeakTracker {
 public:
  CsvWrapper() : m_csv(std::make_unique<CsvEx>()) {}
  // The raw table goes, the records stay.
  void Destroy() override;

  // The path that it was opened from.
  std::string OpenPath;

  // A table that is loaded refuses another load (and answers eNone) until ForceReload. A text load builds the records
  // only when m_bOnlyLoadCsv is false or GlobalConfig::s_CsvDataLoadAndInit is set; a binary one always does.
  virtual eCsvErrorInfo LoadByString(std::string_view text);
  virtual eCsvErrorInfo LoadStream(KerrowStream& stream);
  // The same; closes a stream that holds nothing.
  virtual eCsvErrorInfo LoadByByteData(KerrowStream& stream);
  virtual void ForceReload();
  bool IsLoaded() const { return m_bLoaded; }
  bool IsOnlyLoadCsv() const { return m_bOnlyLoadCsv; }

  // For the typed table: its column titles; its records out of the raw rows, back into them, and away.
  virtual void ReCreateCSVTitle() {}
  virtual void _Load() {}
  virtual void _Save(bool bClearOldData) {
    if (bClearOldData) Csv().Clear(false);
  }
  virtual void ClearCsv() { Csv().Clear(false); }

  // The raw table; a new one when it was dropped.
  CsvEx& Csv();
  virtual void SetCsv(std::unique_ptr<CsvEx> csv) { m_csv = std::move(csv); }
  // Frees the raw rows.
  void UnLoadUnuse() {
    if (m_csv) m_csv->UnLoadUnuse();
  }
  // The rows of the raw table, 0 without one.
  virtual int32_t GetFileNums() { return m_csv ? m_csv->GetRows() : 0; }
  virtual void SetTitle(CsvEx::Texts chineseNames, CsvEx::Texts englishNames, std::vector<eCsvValueType> types) {
    Csv().SetTitle(std::move(chineseNames), std::move(englishNames), std::move(types));
  }
  // Chinese names, English names and type words, all joined with ",".
  virtual std::string GetTitle() { return GetChineseName() + "," + GetEnglishName() + "," + GetTypeName(); }
  virtual std::string GetChineseName() { return Csv().GetChineseName(); }
  virtual std::string GetEnglishName() { return Csv().GetEnglishName(); }
  virtual std::string GetTypeName() { return Csv().GetTypeName(); }
  virtual std::string GetAllKeyString() { return Csv().GetAllKeyString(); }
  virtual std::string GetOneKeyString(int32_t row) { return Csv().GetOneKeyString(row); }

  // The key of the row after or before the one with this key, round the ends of the table; 0 when there is none such.
  virtual uint32_t GetNextKey(uint32_t key) { return neighbour(key, 1); }
  virtual uint32_t GetPreKey(uint32_t key) { return neighbour(key, -1); }

  // Texts in the string pool of a table pack. Those of skipped columns stay in the table and aren't read from a pack.
  bool IsCombinStr() { return Csv().m_bCombineStr; }
  void setIsCombinStr(bool on) { Csv().m_bCombineStr = on; }
  const CsvEx::Columns& mapSkipStrPool() const { return m_mapSkipStrPool; }
  bool IsSkipStrPool(int32_t col) const { return m_mapSkipStrPool.count(col); }
  // Adds the texts of this table that aren't there yet: to the end of the list, and their places to the pool.
  void CollectStrPool(std::unordered_map<std::string, int32_t>& pool, CsvEx::Texts& texts);

 protected:
  // Adds a row with these cells, as texts and as values, and answers its number.
  int32_t addRow(const ValueList& cells);

  std::unique_ptr<CsvEx> m_csv;  // always there in _Load and _Save
  bool m_bOnlyLoadCsv = true;
  CsvEx::Columns m_mapSkipStrPool;

 private:
  uint32_t neighbour(uint32_t key, int32_t step);
  bool m_bLoaded = false;
};

}  // namespace client
