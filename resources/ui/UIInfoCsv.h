// UIInfoCsv: the table "uiinfo": the resource id for each name by which scripts ask for a view, an atlas, an effect or
// a picture of the interface. Names are in lower case.
#pragma once

#include "core/tables/CsvWrapper.h"
#include "platform/base/ordered_map.h"

namespace client {

struct UIINFO_STRUCT {
  std::string strUIName;
  int32_t iResId = 0;
};

class UIInfoCsv final : public CsvWrapper {
 public:
  static constexpr int32_t idx_uiName = 0, idx_uiResId = 1;

  UIInfoCsv() { m_bOnlyLoadCsv = false; }
  static std::shared_ptr<CsvWrapper> CreateCSV() { return std::make_shared<UIInfoCsv>(); }

  // By exactly this name; nullptr when there is none.
  const UIINFO_STRUCT* GetUICSV(std::string_view name) const { return m_uiMapCsv.find(name); }
  void AddUICSV(const UIINFO_STRUCT& row) { m_uiMapCsv.set(row.strUIName, row); }
  void RemoveUICSV(std::string_view name) { m_uiMapCsv.erase(name); }

  void ReCreateCSVTitle() override;
  void ClearCsv() override;
  void _Load() override;
  void _Save(bool bClearOldData) override;

 private:
  OrderedMap<std::string, UIINFO_STRUCT> m_uiMapCsv;
};

}  // namespace client
