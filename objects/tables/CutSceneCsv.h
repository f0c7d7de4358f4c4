// CutSceneCsv: the table "cutsceneinfo": the cutscenes by name, with their resources, sizes and lengths.
#pragma once

#include "objects/tables/ObjectTable.h"

namespace client {

struct CUTSCENEINFO {
  std::string cutSceneName;
  int32_t resID = 0;
  float totalResSize = 0, totalTime = 0;
};

class CutSceneCsv final : public ObjectTable<CutSceneCsv, eAllCSV::eCutSceneInfo> {
 public:
  static constexpr int32_t idx_CutScene_Name = 0, idx_ResID = 1, idx_TotalResSize = 2, idx_TotalTime = 3;

  // Asked in any case, it finds the names that the table writes in lower case. 0, with an error, for others.
  int32_t GetResIdByName(std::string_view name) const;
  // "nullres", with a warning, for a resource that isn't there.
  std::string GetCutNameByResID(int32_t id) const;

  OrderedMap<int32_t, CUTSCENEINFO> mapResID2Csv;
  OrderedMap<std::string, CUTSCENEINFO> mapName2Csv;

  void ClearCsv() override;
  void _Load() override;
};

}  // namespace client
