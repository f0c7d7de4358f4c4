/*
 * Reads the rows of the cutscene table into two maps, by resource and by name, so that either can
 * be found from the other. Each map has its own copy of a row, so a change in one doesn't reach
 * the other. A failed lookup is logged and returns a fixed value instead of throwing.
 */
#include "objects/tables/CutSceneCsv.h"

#include "core/LDebug.h"
#include "platform/base/log.h"
#include "platform/base/text.h"

namespace client {

void CutSceneCsv::ClearCsv() {
  CsvWrapper::ClearCsv();
  mapResID2Csv.clear();
  mapName2Csv.clear();
}

void CutSceneCsv::_Load() {
  for (int32_t row = 0, rows = m_csv->GetRows(); row < rows; ++row) {
    const CUTSCENEINFO info{m_csv->GetData(row, idx_CutScene_Name), m_csv->GetIntData(row, idx_ResID),
                            m_csv->GetFloatData(row, idx_TotalResSize), m_csv->GetFloatData(row, idx_TotalTime)};
    // A repeated name is reported but not skipped: the row still goes to both maps.
    if (mapName2Csv.contains(info.cutSceneName)) logError("CutSceneCsv._Load 重复的剧情名称 = " + info.cutSceneName);
    mapResID2Csv.set(info.resID, info);
    mapName2Csv.set(info.cutSceneName, info);
  }
}

int32_t CutSceneCsv::GetResIdByName(std::string_view name) const {
  // Only the query is lowered, so "Intro" is looked up as "intro"; the map's keys stay as the
  // table writes them.
  const std::string lower = toLower(name);
  if (name.empty())
    LDebug::Error("CutSceneCSV.GetResIdByName empty name");
  else if (const CUTSCENEINFO* info = mapName2Csv.find(lower))
    return info->resID;
  else
    LDebug::Error("CutSceneCSV.GetResIdByName invalid name = ", lower);
  return 0;
}

std::string CutSceneCsv::GetCutNameByResID(int32_t id) const {
  if (const CUTSCENEINFO* info = mapResID2Csv.find(id)) return info->cutSceneName;
  LDebug::Warning("CutSceneCSV.GetCutNameByResID invalid resID = ", id);
  return "nullres";
}

}  // namespace client
