// DisplayConfigCsv: the table "displayconfig", a row for each kind of display.
//
//   if (const auto row = DisplayConfigCsv::Table()->GetDisplayCSV(displayId)) use(row->_uResID);
#pragma once

#include <memory>

#include "objects/tables/DISPLAYCONFIG.h"
#include "objects/tables/ObjectTable.h"

namespace client {

class DisplayConfigCsv final : public ObjectTable<DisplayConfigCsv, eAllCSV::eDisplay> {
 public:
  using Row = std::shared_ptr<DISPLAYCONFIG>;
  enum Column : int32_t {
    idx_Display_ID,
    idx_Display_ResID,
    idx_Display_Remarks,
    idx_Display_Class,
    idx_Display_Size,
    idx_Display_Radius,
    idx_Display_offheight,
    idx_Display_nameheight,
    idx_Display_needshadow,
    idx_DisPlay_AnimTree,
    idx_Display_UseLight,
    idx_Display_Weapon_l,
    idx_Display_Weapon_r,
    idx_Display_head,
    idx_Display_up,
    idx_Display_middle,
    idx_Display_bottom,
    idx_Display_back,
    idx_Display_effect,
    idx_Display_effect1,
    idx_Display_effect2,
    idx_Display_effect3,
    idx_Display_BoundingBox,
    idx_Display_Material,
    idx_Display_ResName,
    idx_Display_body,
    idx_Display_helmet,
    idx_Display_hand,
    idx_Display_leg,
    idx_Display_shoes,
    idx_Display_ShadowSize,
    idx_Display_end
  };

  // None when there is no such row.
  Row GetDisplayCSV(int32_t id) const { return m_mapDisplayCSV.get(id); }
  // The displays that were loaded with that model, or none.
  const std::vector<int32_t>* GetDisplayIDByResIDCSV(int32_t resId) const { return m_mapDisplay2ResID.find(resId); }
  void AddDisplayCSV(const Row& row) {
    if (row) m_mapDisplayCSV.set(row->_uID, row);
  }
  void RemoveDisplayCSV(int32_t id) { m_mapDisplayCSV.erase(id); }

  // The columns of the bones, and the name of each one's node; "nullres" for other columns.
  static int32_t GetBeginIndex() { return idx_Display_Weapon_l; }
  static int32_t GetEndIndex() { return idx_Display_BoundingBox; }
  static std::string GetBoneName(int32_t column);

  void ClearCsv() override;
  // A row with a damaged cell is logged and left out.
  void _Load() override;

 private:
  OrderedMap<int32_t, Row> m_mapDisplayCSV;
  OrderedMap<int32_t, std::vector<int32_t>> m_mapDisplay2ResID;
};

}  // namespace client
