/*
 * Keeps the rows of a table in a plain list and finds names and ids by walking it from the front.
 * The two getters build on the Find methods and put "nullres" or 0 in place of a null.
 */
#include "objects/tables/Scene2DCsv.h"

#include <algorithm>

namespace client {

void Scene2DCsv::ClearCsv() {
  CsvWrapper::ClearCsv();
  m_allResInfo.clear();
}

// Appends, so ClearCsv has to come before a second load, or the rows are there twice.
void Scene2DCsv::_Load() {
  for (int32_t row = 0, rows = m_csv->GetRows(); row < rows; ++row)
    m_allResInfo.push_back({m_csv->GetData(row, idx_ResName), m_csv->GetIntData(row, idx_ResID)});
}

// The pointer leads into m_allResInfo, so it ends when the table is loaded again or cleared.
const SCENE2DINFOCSV* Scene2DCsv::FindInfoByName(std::string_view name) const {
  const auto found = std::ranges::find(m_allResInfo, name, &SCENE2DINFOCSV::resName);
  return found == m_allResInfo.end() ? nullptr : &*found;
}

const SCENE2DINFOCSV* Scene2DCsv::FindInfoById(int32_t id) const {
  const auto found = std::ranges::find(m_allResInfo, id, &SCENE2DINFOCSV::resId);
  return found == m_allResInfo.end() ? nullptr : &*found;
}

std::string Scene2DCsv::GetResNameById(int32_t id) const {
  const SCENE2DINFOCSV* info = FindInfoById(id);
  return info ? info->resName : "nullres";
}

int32_t Scene2DCsv::GetResIdByName(std::string_view name) const {
  const SCENE2DINFOCSV* info = FindInfoByName(name);
  return info ? info->resId : 0;
}

}  // namespace client
