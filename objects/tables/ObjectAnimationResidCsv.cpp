/*
 * Holds for each model a list of clip resources by animation number, and moves it between memory
 * and the csv. Animation n stands in column n + 2, because idx_AnimBegin is 3 and the animations
 * count from 1; loading, saving and the title all keep to this shift. _Load fills the map that
 * _Save writes out.
 */
#include "objects/tables/ObjectAnimationResidCsv.h"

#include "platform/base/number.h"
#include "resources/tables/AnimationCsv.h"

namespace client {

std::string OBJECTANIMTION::ToString() const {
  std::string text = "0_" + toText(_uID) + ";1_" + (_strDesc.empty() ? "autocreate" : _strDesc) + ";";
  // The number before each value is the column, two past the animation: animation 1 with 5001
  // becomes "3_5001".
  for (size_t i = 0; i < _listID.size(); ++i) text += (i > 0 ? ";" : "") + toText(i + 2) + "_" + toText(_listID[i]);
  return text;
}

void ObjectAnimationResidCsv::ReCreateCSVTitle() {
  CsvEx::Texts names{"id", "desc", "error"};
  for (int32_t id = 1; id < AnimationCsv::GetAnimationCount(); ++id)
    names.push_back(AnimationCsv::GetAnimNameByIndex(id));
  std::vector<eCsvValueType> types(names.size(), eCsvValueType::eTypeInt);
  types[idx_desc] = types[idx_error] = eCsvValueType::eTypeString;
  SetTitle(names, names, std::move(types));
}

void ObjectAnimationResidCsv::ClearCsv() {
  CsvWrapper::ClearCsv();
  m_mapObjectAnim.clear();
}

void ObjectAnimationResidCsv::_Load() {
  const int32_t cols = m_csv->GetCols();
  for (int32_t row = 0, rows = m_csv->GetRows(); row < rows; ++row) {
    OBJECTANIMTION record{m_csv->GetIntData(row, idx_id), m_csv->GetData(row, idx_desc)};
    m_csv->GetData(row, idx_error);  // no cell may be passed over
    record._listID.resize(size_t(cols));
    for (int32_t col = idx_AnimBegin; col < cols; ++col) record._listID[col - 2] = m_csv->GetIntData(row, col);
    AddObjectAnimResIDCSV(record);
  }
}

void ObjectAnimationResidCsv::_Save(bool bClearOldData) {
  CsvWrapper::_Save(bClearOldData);
  for (const auto& [id, record] : m_mapObjectAnim) {
    ValueList cells = {id, record._strDesc, toText(record.ResIdOf(0))};
    // ResIdOf gives 0 past the end of a record's list, so a short record still fills each column.
    for (int32_t col = idx_AnimBegin; col < m_csv->GetCols(); ++col) cells.emplace_back(record.ResIdOf(col - 2));
    addRow(cells);
  }
}

}  // namespace client
