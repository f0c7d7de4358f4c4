// Scene2DCsv: the table "scene2dinfo": the resources of 2D scenes by name. Of two rows that fit, the first counts.
#pragma once

#include "objects/tables/ObjectTable.h"

namespace client {

struct SCENE2DINFOCSV {
  std::string resName;
  int32_t resId = 0;
};

class Scene2DCsv final : public ObjectTable<Scene2DCsv, eAllCSV::eScene2DInfo> {
 public:
  static constexpr int32_t idx_ResName = 0, idx_ResID = 1;

  Scene2DCsv() { m_bOnlyLoadCsv = true; }

  // None, "nullres" and 0 when there is no such row.
  const SCENE2DINFOCSV* FindInfoByName(std::string_view name) const;
  const SCENE2DINFOCSV* FindInfoById(int32_t id) const;
  std::string GetResNameById(int32_t id) const;
  int32_t GetResIdByName(std::string_view name) const;
  // The same of the game's table.
  static std::string GetResourceNameById(int32_t id) { return Table()->GetResNameById(id); }
  static int32_t GetResourceIdByName(std::string_view name) { return Table()->GetResIdByName(name); }

  void ClearCsv() override;
  void _Load() override;

 private:
  std::vector<SCENE2DINFOCSV> m_allResInfo;
};

}  // namespace client
