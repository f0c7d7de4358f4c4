/*
 * Turns the rows of the limit table into items that the effect code looks up by number and counts
 * on, and writes them back as rows.
 */
#include "effects/combines/ElementLimitConfigCsv.h"

namespace client {

void ElementLimitConfigCsv::ReCreateCSVTitle() {
  using enum eCsvValueType;
  // The order of the columns must agree with the idx_ constants and with the rows written in
  // _Save.
  SetTitle({"元素ID", "元素名", "上限", "分组"}, {"ElementID", "ElementName", "Limit", "Group"},
           {eTypeInt, eTypeString, eTypeInt, eTypeInt});
}

void ElementLimitConfigCsv::ClearCsv() {
  CsvWrapper::ClearCsv();
  // Items that living requests still hold survive this and can be counted down.
  m_itemInfo.clear();
}

void ElementLimitConfigCsv::_Load() {
  // Only the text form's names are kept. A table that is read fast holds no cells yet.
  const bool isText = !m_csv->IsBytes && !m_csv->GetOneKeyString(0).empty();
  for (int32_t row = 0, rows = m_csv->GetRows(); row < rows; ++row) {
    const auto item = std::make_shared<ELEMENTITEMLIMITDATA>();
    item->_elementID = m_csv->GetIntData(row, idx_ElementID);
    std::string name = m_csv->GetData(row, idx_ElementName);
    if (isText) item->_elementName = std::move(name);
    item->_limitNum = m_csv->GetIntData(row, idx_Limit);
    item->_group = m_csv->GetIntData(row, idx_Group);
    m_itemInfo.set(item->_elementID, item);
  }
}

void ElementLimitConfigCsv::_Save(bool bClearOldData) {
  CsvWrapper::_Save(bClearOldData);
  // Limits changed at run time are written too, the running counts are not.
  for (const auto& [id, item] : m_itemInfo) addRow({id, item->_elementName, item->_limitNum, item->_group});
}

}  // namespace client
