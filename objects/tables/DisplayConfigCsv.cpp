/*
 * Builds a record for each usable row of the display table and files it by display and by model
 * resource. A row is handled in two steps: its cells are copied in column order, with those of the
 * bones kept aside, and then the bones and boxes are parsed. If the parsing throws BadData, the
 * row is logged and left out of both maps, and loading goes on with the next.
 */
#include "objects/tables/DisplayConfigCsv.h"

#include <array>

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "platform/base/number.h"

namespace client {
namespace {

// By column.
constexpr std::array kBones{eBoneName::eWeapon_l,   eBoneName::eWeapon_r, eBoneName::eHead,   eBoneName::eClavicle_l,
                            eBoneName::eClavicle_r, eBoneName::eBuff,     eBoneName::eBack,   eBoneName::eEffect,
                            eBoneName::eEffect1,    eBoneName::eEffect2,  eBoneName::eEffect3};
using BoneCells = std::array<std::string, kBones.size()>;

// Every cell once and in order, as a table that is read fast needs it.
void readCells(CsvEx& csv, int32_t row, DISPLAYCONFIG& to, BoneCells& boneCells) {
  // Each read moves this on, so the order of the statements below is the table's layout. Adding,
  // removing or swapping one shifts every column after it.
  int32_t column = 0;
  const auto whole = [&] { return csv.GetIntData(row, column++); };
  const auto number = [&] { return csv.GetFloatData(row, column++); };
  const auto text = [&] { return csv.GetData(row, column++); };
  const auto remark = [&] {
    // Read even when the text is then dropped, because the column must still move on.
    const std::string cell = text();
    return csv.IsBytes && !GlobalConfig::UseDebug() ? "" : cell;
  };
  const auto suitPart = [&](std::string& name, int32_t& id) {
    const std::string cell = text();
    // The name comes first, since StringToEquipID needs it to tell whether there is a part at all.
    name = DISPLAYCONFIG::StringToEquipName(cell);
    id = DISPLAYCONFIG::StringToEquipID(cell, name);
  };

  to._uID = whole();
  to._uResID = whole();
  to._strInfo = remark();
  to._strClass = remark();
  to._fSize = number();
  to._fR = number();
  to._fOffHeight = number();
  to._fNameHeight = number();
  to._bNeedShadow = csv.GetBoolData(row, column++);
  to._nAnimTree = whole();
  to._nLightType = whole();
  // Eleven cells in a row, columns 11 to 21 counted from 0, in the order of kBones.
  for (std::string& cell : boneCells) cell = text();
  to._strBoundingBox = text();
  to._uBodyMaterial = whole();
  to._sResName = text();
  suitPart(to._strBody, to._idxBody);
  suitPart(to._strHelmet, to._idxHelmet);
  suitPart(to._strHand, to._idxHand);
  suitPart(to._strLeg, to._idxLeg);
  suitPart(to._strShoes, to._idxShoes);
  to._fShadowSize = number();
}

}  // namespace

std::string DisplayConfigCsv::GetBoneName(int32_t column) {
  // Keeps the subtraction below from going negative before the cast. The range must not be longer
  // than kBones, whose first bone belongs to the begin index.
  if (column < GetBeginIndex() || column >= GetEndIndex()) return "nullres";
  return std::string(BoneName::GetBoneName(kBones[size_t(column - GetBeginIndex())]));
}

void DisplayConfigCsv::ClearCsv() {
  CsvWrapper::ClearCsv();
  m_mapDisplayCSV.clear();
  m_mapDisplay2ResID.clear();
}

void DisplayConfigCsv::_Load() {
  for (int32_t row = 0, rows = m_csv->GetRows(); row < rows; ++row) {
    const auto record = std::make_shared<DISPLAYCONFIG>();
    BoneCells boneCells;
    // Done before the parsing, so the id is already known if the row has to be reported.
    readCells(*m_csv, row, *record, boneCells);
    try {
      for (size_t i = 0; i < kBones.size(); ++i) record->MakeShow(kBones[i], boneCells[i]);
      record->UpdateBoundingBox();
    } catch (const BadData& e) {
      LDebug::Error("displayconfig: display " + toText(record->_uID) + " is left out: ", e.what());
      continue;
    }
    // Reached only when every bone and the boxes have been parsed, so no half-filled record is
    // filed.
    AddDisplayCSV(record);
    // Several displays may use the same model, so a resource leads to a list of displays.
    m_mapDisplay2ResID[record->_uResID].push_back(record->_uID);
  }
}

}  // namespace client
