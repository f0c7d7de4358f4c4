/*
 * Dresses a display by way of its EquipFeature, and collects the resources that the display needs.
 * What puts something on goes through IniteEquip, which makes the feature at first need; what
 * takes off, colours or reports uses find and leaves a display that was never dressed alone.
 * ePart_end stands for all five parts, and partsOf spreads it out where pieces are changed,
 * removed or lent. The resource lists join the display's row, its attachments, its pieces and the
 * clip table.
 */
#include "objects/displays/DisplayEquipment.h"

#include <algorithm>

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/equipment/CombineEquipFeature.h"
#include "objects/equipment/MergeEquipFeature.h"
#include "objects/features/AttachFeature.h"
#include "objects/tables/DisplayConfigCsv.h"
#include "objects/tables/ObjectAnimationResidCsv.h"

namespace client {

bool DisplayEquipment::CheckNeedEquip() const {
  // One named piece is enough: with "0" for the body and "suit_guard" for the helmet the answer is
  // true. Both "" and "0" stand for no suit.
  const DISPLAYCONFIG& row = m_display.DisplayConfig();
  return std::ranges::any_of(std::array{&row._strBody, &row._strHelmet, &row._strHand, &row._strLeg, &row._strShoes},
                             [](const std::string* name) { return !name->empty() && *name != "0"; });
}

EquipFeature* DisplayEquipment::find() const { return m_display.findFeature<EquipFeature>(); }

EquipFeature& DisplayEquipment::IniteEquip() {
  // The setting below counts only when the feature is made. Changing it later does not replace a
  // feature that is there.
  if (find()) return *find();
  if (GlobalConfig::s_UseCombineEquipment)
    m_display.feature<MergeEquipFeature>();
  else
    m_display.feature<CombineEquipFeature>();
  // A feature that is made after its display was created has to be told here that the base is
  // there. Before that, the call is left out.
  if (m_display.IsCreated()) find()->OnDisplayBaseInited();
  return *find();
}

// Pieces

// That part, or all for ePart_end.
static std::vector<eBoneName> partsOf(eBoneName e) {
  using enum eBoneName;
  if (e == ePart_end) return {ePart_body, ePart_helmet, ePart_hand, ePart_leg, ePart_shoes};
  return {e};
}

bool DisplayEquipment::ChangeEquipment(const std::string& strSuitName, eBoneName e, bool bNeedFlash) {
  const bool none = strSuitName.empty() || strSuitName == "0";
  // The lookup gives 0 for an unknown name, and 0 also means taking the piece off. Keeping "none"
  // apart stops a misspelt name from undressing the display: "" goes on with 0, an unknown name
  // ends with false.
  const int32_t id = none ? 0 : DisplayObjectVx::GetFeatureIDByName(strSuitName);
  return (none || id != 0) && ChangeEquipment_Engine(id, e, bNeedFlash);
}

bool DisplayEquipment::ChangeEquipment_Engine(int32_t idxSuitID, eBoneName e, bool bNeedFlash) {
  // Tested before IniteEquip, so no feature is made for a display that is about to go.
  if (m_display.bWillDestroy()) return false;
  OnEquipChanged onChanged;
  // Without a flash the callback stays empty, and the display's OnEquipmentChanged is not passed
  // along.
  if (bNeedFlash) onChanged = bind<&DisplayObjectVx::OnEquipmentChanged>(&m_display);
  bool taken = false;
  for (const eBoneName part : partsOf(e)) taken = IniteEquip().ChangeEquipment_Engine(idxSuitID, part, onChanged);
  return taken;
}

void DisplayEquipment::RemoveEquipment(eBoneName key) {
  if (find())
    for (const eBoneName part : partsOf(key)) find()->RemoveEquipment(part);
}

void DisplayEquipment::RemoveAllEquipment() {
  if (find()) find()->RemoveAllEquipment();
}

void DisplayEquipment::Lend(eBoneName e, int32_t suit) {
  // Makes the feature if need be, so a figure that was never dressed can be lent a suit, too.
  for (const eBoneName part : partsOf(e)) IniteEquip().Lend(part, suit);
}
void DisplayEquipment::TakeBack() {
  if (find()) find()->TakeBack();
}

void DisplayEquipment::CopyChangePart(const DisplayObjectVx& tempObj) {
  // Looks at the source first: if that was never dressed, the pieces worn here stay on.
  if (const auto* other = tempObj.findFeature<EquipFeature>()) IniteEquip().PostChangePartForCopy(*other);
}

void DisplayEquipment::SetEquipMaterial(eBoneName e, Material* mat) {
  if (find()) find()->ChangeEquipMaterial(e, mat);
}

void DisplayEquipment::SetEquipColor(eBoneName e, int32_t nColorNum, const Color& color1, const Color& color2,
                                     const Color& color3) {
  if (find()) find()->ChangeEquipColor(e, nColorNum, color1, color2, color3);
}

// Resources

std::optional<std::vector<int32_t>> DisplayEquipment::GetLoadingEquipRes() const {
  // No value means no feature at all; an empty list means that there is one with nothing loading.
  return find() ? std::optional(find()->GetLoadingRes()) : std::nullopt;
}

const std::map<int32_t, int32_t>* DisplayEquipment::GetLoadedEquipRes() const {
  // Points into the feature's own map, so it must not be kept longer than the feature.
  return find() ? &find()->GetLoadedRes() : nullptr;
}

std::vector<int32_t> DisplayEquipment::wornSuits() const {
  return find() ? find()->wornSuits() : std::vector<int32_t>();
}

std::vector<int32_t> DisplayEquipment::GetNeededResID() const {
  std::vector<int32_t> ids{m_display.DisplayConfig()._uResID};
  const auto add = [&](const DisplayObjectInfo* rider, const AttachFeature::Parts& parts) {
    if (rider) {
      // A rider counts with the model of its own row, not with its display id. If the row is
      // missing, a warning is logged and the work for this bone ends.
      const auto row = DisplayConfigCsv::Table()->GetDisplayCSV(rider->_displayID);
      if (!row)
        return LDebug::Warning("DisplayObjectVx.GetNeededResID 角色挂接px形象信息没找到 displayID = ",
                               rider->_displayID);
      ids.push_back(row->_uResID);
    }
    for (const AttachFeature::Part& part : parts) ids.push_back(part->m_uResId);
  };
  if (const auto* attach = m_display.findFeature<AttachFeature>()) attach->ForeachBone(add);
  if (find()) std::ranges::copy(find()->GetPartResIDs(), std::back_inserter(ids));
  std::ranges::copy(FirstClipsOf(m_display.DisplayConfig()), std::back_inserter(ids));
  return ids;
}

std::vector<int32_t> DisplayEquipment::FirstClipsOf(const DISPLAYCONFIG& row) {
  using Row = OBJECTANIMTION;
  const auto table = ObjectAnimationResidCsv::Table();
  // With UseDevelop on, or without a row for this model, clips is null and the list stays empty.
  const Row* clips = GlobalConfig::UseDevelop() ? nullptr : table->GetObjectAnimResIDCSV(row._uResID);
  std::vector<int32_t> ids;
  for (const int32_t animation :
       {Row::IDX_OBJECT_ANIMATION_STAND, Row::IDX_OBJECT_ANIMATION_RUN, Row::IDX_OBJECT_ANIMATION_FLYIDLE,
        Row::IDX_OBJECT_ANIMATION_FLYRUN, Row::IDX_OBJECT_ANIMATION_EMPTYHANDRUN})
    if (clips && clips->ResIdOf(animation) > 0) ids.push_back(clips->ResIdOf(animation));
  return ids;
}

void DisplayEquipment::GetInitialEquip(std::vector<int32_t>* recordEquip, std::vector<std::vector<int32_t>>* recordRes,
                                       std::vector<int32_t>* recordDis) const {
  constexpr size_t kBones = eBoneName::ePart_end;
  const DISPLAYCONFIG& row = m_display.DisplayConfig();
  if (recordEquip) *recordEquip = {row._idxBody, row._idxHelmet, row._idxHand, row._idxLeg, row._idxShoes};
  if (recordDis) recordDis->assign(kBones, 0);
  // The caller's size decides how many bones are filled, as the outer list is never resized: with
  // three lists, bones 0 to 2 are written. The pointer is tested before its size is read.
  for (size_t bone = 0; recordRes && bone < std::min(kBones, recordRes->size()); ++bone) {
    (*recordRes)[bone] = row._mapDefaultDisplay.get(int32_t(bone));
    // A 0 in the row names no object, so {12, 0, 7} becomes {12, 7}.
    std::erase((*recordRes)[bone], 0);
  }
}

}  // namespace client
