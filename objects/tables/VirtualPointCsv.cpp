/*
 * Reads up to six points for a display from text cells and answers by bone where a point lies and
 * what it follows. Column c of a row fills slot c - 1, and kBones says which bone that slot stands
 * for. The getters go through pointOf, which turns the bone back into a slot.
 */
#include "objects/tables/VirtualPointCsv.h"

#include <algorithm>

#include "core/LDebug.h"
#include "platform/base/number.h"
#include "platform/base/text.h"

namespace client {

// In the order of the table's columns 1 to 6, so moving an entry gives the cells to other bones.
static constexpr eBoneName kBones[VIRTUALPOINT::kSlots] = {eBoneName::eClavicle_l, eBoneName::eClavicle_r,
                                                           eBoneName::eBuff,       eBoneName::eEffect1,
                                                           eBoneName::eEffect2,    eBoneName::eRide_link};

eBoneName VIRTUALPOINT::Index2BoneName(int32_t slot) {
  if (slot >= 0 && slot < kSlots) return kBones[slot];
  LDebug::Error("超出索px引范围!!");
  return eBoneName::eBody;
}

int32_t VIRTUALPOINT::BoneName2Index(eBoneName bone) {
  const auto* found = std::ranges::find(kBones, bone);
  return found == std::end(kBones) ? 8 : int32_t(found - kBones);
}

VIRTUALPOINT::Point VIRTUALPOINT::pointOf(eBoneName bone) const {
  const int32_t slot = BoneName2Index(bone);
  // The 8 of an unlisted bone lies past kSlots and gets a default Point, which is not valid and
  // follows nothing.
  return slot < kSlots ? m_points[slot] : Point();
}

void VIRTUALPOINT::FromString(int32_t slot, std::string_view cell) {
  Point& point = m_points.at(size_t(slot));
  // Set first, so each early return below leaves the slot without a point.
  point.valid = false;
  if (cell.empty() || cell == "0") return;
  const std::vector<std::string_view> parts = splitViews(cell, "_");
  float n[6];
  for (size_t i = 0; i < 6; ++i) {
    const std::optional<float> number = parts.size() >= 7 ? parseFloat(parts[i]) : std::nullopt;
    if (!number) return LDebug::Error("the display " + toText(_uID) + " has a damaged virtual point: ", cell);
    n[i] = *number;
  }
  const std::string_view mode = parts[6];
  // "1_0_2_0_90_0_3" gives offset (1, 0, 2), euler (0, 90, 0) and follows both. A mode other than
  // 1, 2 or 3 still makes a valid point, which follows nothing.
  point = {true, mode == "1" || mode == "3", mode == "2" || mode == "3", {n[0], n[1], n[2]}, {n[3], n[4], n[5]}};
}

int32_t VIRTUALPOINT::GetValidCount() const { return int32_t(std::ranges::count_if(m_points, &Point::valid)); }

void VirtualPointCsv::ClearCsv() {
  CsvWrapper::ClearCsv();
  m_mapVirtualPoint.clear();
}

void VirtualPointCsv::_Load() {
  for (int32_t row = 0, rows = m_csv->GetRows(); row < rows; ++row) {
    const auto record = std::make_shared<VIRTUALPOINT>();
    record->_uID = m_csv->GetIntData(row, idx_ID);
    for (int32_t col = 1; col < idx_max; ++col) record->FromString(col - 1, m_csv->GetData(row, col));
    AddVirtualPoint(record);
  }
}

}  // namespace client
