/*
 * Turns table rows into a map from interface names to resource ids, and back into rows on saving.
 */
#include "resources/ui/UIInfoCsv.h"

#include "platform/base/text.h"

namespace client {

void UIInfoCsv::ReCreateCSVTitle() {
  SetTitle({"名字", "资源ID"}, {"uiName", "uiResId"}, {eCsvValueType::eTypeString, eCsvValueType::eTypeInt});
}

void UIInfoCsv::ClearCsv() {
  CsvWrapper::ClearCsv();
  // The map is separate from the base's cells and has to be emptied too.
  m_uiMapCsv.clear();
}

void UIInfoCsv::_Load() {
  for (int32_t row = 0, rows = m_csv->GetRows(); row < rows; ++row) {
    // Names are put in lower case: "MainUI" becomes "mainui". Rows without a name are skipped.
    const UIINFO_STRUCT record{toLower(m_csv->GetData(row, idx_uiName)), m_csv->GetIntData(row, idx_uiResId)};
    if (!record.strUIName.empty()) AddUICSV(record);
  }
}

void UIInfoCsv::_Save(bool bClearOldData) {
  CsvWrapper::_Save(bClearOldData);
  for (const auto& [name, record] : m_uiMapCsv) addRow({name, record.iResId});
}

}  // namespace client
