// ElementLimitConfigCsv: the table "elementinfo": how many plays of a combine are shown at once in the main world, and
// the group that it belongs to. Scripts set the limits of the groups.
#pragma once

#include <memory>
#include <string>

#include "core/tables/CsvWrapper.h"
#include "platform/base/ordered_map.h"

namespace client {

struct ELEMENTITEMLIMITDATA {
  int32_t _elementID = 0;
  std::string _elementName;
  int32_t _limitNum = INT32_MAX;
  int32_t _group = 0;  // none unless above 0
  int32_t _hasCreatNum = 0;
};

struct ELEMENTGROUPDATA {
  int32_t _group = 0, _limitNum = INT32_MAX, _hasCreatNum = 0;
};

using ElementItemLimits = OrderedMap<int32_t, std::shared_ptr<ELEMENTITEMLIMITDATA>>;
using ElementGroupLimits = OrderedMap<int32_t, std::shared_ptr<ELEMENTGROUPDATA>>;

// How many combines play, for developers. Its maps are those that go on counting.
struct ELEMENT_PLAY_INFO {
  int32_t creatTotalCount = 0;
  int32_t CreatWeightCount = 0;  // those that count against the limit of the quality level
  std::shared_ptr<const ElementGroupLimits> groupInfo = std::make_shared<ElementGroupLimits>();
  std::shared_ptr<const ElementItemLimits> itemInfo = std::make_shared<ElementItemLimits>();
};

class ElementLimitConfigCsv final : public CsvWrapper {
 public:
  static constexpr int32_t idx_ElementID = 0, idx_ElementName = 1, idx_Limit = 2, idx_Group = 3;

  ElementLimitConfigCsv() { m_bOnlyLoadCsv = false; }
  static std::shared_ptr<CsvWrapper> CreateCSV() { return std::make_shared<ElementLimitConfigCsv>(); }

  ElementItemLimits m_itemInfo;

  void ReCreateCSVTitle() override;
  void ClearCsv() override;
  void _Load() override;
  void _Save(bool bClearOldData) override;
};

}  // namespace client
