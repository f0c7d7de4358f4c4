/*
 * Takes a typed table from stored data to records: the raw table is filled from text or a binary
 * stream, then _Load of the derived class copies its rows. With GlobalConfig::s_bOpenFastCsvRead
 * the cells come from the stream while _Load runs, so the stream is attached before the load and
 * let go after it.
 */
#include "core/tables/CsvWrapper.h"

#include <algorithm>

#include "core/config/GlobalConfig.h"
#include "core/text/StringProxy.h"
#include "platform/base/log.h"
#include "platform/base/text.h"

namespace client {

// A table that is read fast may have more rows or columns than its reader asked for. The stream must stand at its end
// nevertheless, where the next one begins.
static void passRest(CsvEx& csv) {
  const int32_t last = csv.GetRows() - 1;
  for (int32_t col = 0; col < csv.GetCols(); ++col) csv.GetData(last, col);
}

CsvEx& CsvWrapper::Csv() {
  if (!m_csv) m_csv = std::make_unique<CsvEx>();
  return *m_csv;
}

int32_t CsvWrapper::addRow(const ValueList& cells) {
  const int32_t row = Csv().AddRow();
  for (int32_t col = 0; col < std::ssize(cells); ++col) {
    m_csv->SetData(row, col, cells[size_t(col)].text());
    m_csv->SetObjectData(row, col, cells[size_t(col)]);
  }
  return row;
}

void CsvWrapper::Destroy() {
  LeakTracker::Destroy();
  // m_bLoaded stays as it is, so a table that was loaded goes on refusing loads after this.
  m_csv = nullptr;
}

void CsvWrapper::ForceReload() {
  m_bLoaded = false;
  Csv().ForceReload();
}

eCsvErrorInfo CsvWrapper::LoadByString(std::string_view text) {
  if (m_bLoaded) return eCsvErrorInfo::eNone;
  if (text.empty()) return eCsvErrorInfo::eNullStream;
  ClearCsv();
  const eCsvErrorInfo result = Csv().LoadStreamByString(text);
  if (result == eCsvErrorInfo::eNone && (!m_bOnlyLoadCsv || GlobalConfig::s_CsvDataLoadAndInit)) _Load();
  m_bLoaded = result == eCsvErrorInfo::eNone;
  return result;
}

eCsvErrorInfo CsvWrapper::LoadByByteData(KerrowStream& stream) {
  if (!stream.IsInvalild()) return LoadStream(stream);
  stream.Close();
  return eCsvErrorInfo::eNullStream;
}

eCsvErrorInfo CsvWrapper::LoadStream(KerrowStream& stream) {
  if (m_bLoaded) {
    logError("m_bLoaded is true");
    return eCsvErrorInfo::eNone;
  }
  ClearCsv();
  // The raw table must forget the stream, also when the data is damaged.
  struct FastRead {
    // A reference to the pointer, not to the table: _Load may drop or replace the raw table, and
    // the destructor must see what is there then.
    std::unique_ptr<CsvEx>& csv;
    ~FastRead() {
      if (!csv || !GlobalConfig::s_bOpenFastCsvRead) return;
      csv->SetFaseRead(nullptr);
      csv->IsBytes = true;
    }
  } fastRead{m_csv};
  CsvEx& csv = Csv();
  if (GlobalConfig::s_bOpenFastCsvRead) {
    csv.SetFaseRead(&stream, m_mapSkipStrPool);
    csv.IsBytes = false;
  }
  eCsvErrorInfo result = csv.LoadStream(stream, m_mapSkipStrPool);
  if (result == eCsvErrorInfo::eNone) {
    _Load();
    if (m_csv && GlobalConfig::s_bOpenFastCsvRead) passRest(*m_csv);
  }
  // Asked after _Load, since a fast read uses up the stream there; records may thus exist although
  // the answer is an error.
  if (stream.Overrun()) result = eCsvErrorInfo::eRowColNumError;
  m_bLoaded = result == eCsvErrorInfo::eNone;
  return result;
}

uint32_t CsvWrapper::neighbour(uint32_t key, int32_t step) {
  const auto keys = split(GetAllKeyString(), ";", Empty::Drop);
  const auto at = std::find(keys.begin(), keys.end(), std::to_string(key));
  if (at == keys.end()) return 0;
  const size_t n = keys.size();
  // Adding n lets a step of -1 wrap: with 3 keys, place 0 gives (0 + 3 - 1) % 3 = 2, and a step of
  // 1 from place 2 gives 6 % 3 = 0.
  return StringProxy::String2UInt(keys[(size_t(at - keys.begin()) + n + size_t(step)) % n]);
}

void CsvWrapper::CollectStrPool(std::unordered_map<std::string, int32_t>& pool, CsvEx::Texts& texts) {
  CsvEx& csv = Csv();
  for (int32_t col = 0; col < csv.GetCols(); ++col) {
    const eCsvValueType type = csv.GetCsvType(col);
    if (type < eCsvValueType::eTypeString || type > eCsvValueType::eTypeObject || IsSkipStrPool(col)) continue;
    for (int32_t row = 0; row < csv.GetRows(); ++row) {
      const std::string text = csv.GetData(row, col);
      // The place is the length of the list before the text is added, so both must grow together:
      // with 2 texts there, a new one gets place 2 and becomes texts[2].
      if (pool.emplace(text, int32_t(texts.size())).second) texts.push_back(text);
    }
  }
}

}  // namespace client
