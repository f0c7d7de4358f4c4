/*
 * Turns the text cells of one display's row into boxes and settings by bone, and writes such
 * values back as text. MakeShow and UpdateBoundingBox do the parsing, and a malformed vector
 * leaves them as BadData for the caller to catch. A box exists both as text and as vectors with a
 * derived radius and center; SetVisibleSize and SetColliderMinMax keep these in step. In the maps
 * by bone, a missing entry has a meaning of its own, which the getters supply.
 */
#include "objects/tables/DISPLAYCONFIG.h"

#include <algorithm>

#include "core/LDebug.h"
#include "core/tables/CsvWrapperManager.h"
#include "core/text/StringProxy.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "resources/tables/AllResinfo_Csv.h"
#include "resources/tables/AnimationCsv.h"

namespace client {
namespace {

using Texts = std::vector<std::string_view>;
// Limits how far setFlag grows a list for a given index.
constexpr int32_t kMostAttachments = 1024;  // on one bone

bool isNone(std::string_view cell) { return cell.empty() || cell == "0"; }

Vec3 vectorAt(const Texts& numbers, size_t first) {
  // With first = 6 the list must have at least 9 numbers.
  if (numbers.size() < first + 3) throw BadData("a vector needs three numbers");
  const auto at = [&](size_t i) { return StringProxy::String2Float(numbers[first + i]); };
  return {at(0), at(1), at(2)};
}

BoneOffsets parseOffsets(std::string_view item) {
  const Texts vectors = splitViews(item, "#");
  if (vectors.size() < 3) throw BadData("offsets need a position, a scale and a rotation");
  const auto at = [&](size_t i) { return vectorAt(splitViews(vectors[i], "_"), 0); };
  // Position, scale, rotation is also the order in which _OffsetToString writes them.
  // "0_1.2_0#1_1_1#0_90_0" gives the position (0, 1.2, 0), the scale (1, 1, 1) and the rotation
  // (0, 90, 0).
  return {at(0), at(1), at(2)};
}

// The comparison is strict, so a box that is flat along one axis fails, and so does one with a
// NaN.
bool hasVolume(Vec3 min, Vec3 max) { return max.x > min.x && max.y > min.y && max.z > min.z; }

void measure(Vec3 min, Vec3 max, float& radius, Vec3& center) {
  // Only the width along x counts: from (-1, 0, -2) to (1, 4, 2) the radius is 1 and the center
  // (0, 2, 0).
  radius = (max.x - min.x) * 0.5f;
  center = (max + min) * 0.5f;
}

void setFlag(std::vector<bool>& flags, bool flag, int32_t idx, bool between) {
  if (idx == -1) return flags.push_back(flag);
  if (idx < 0 || idx >= kMostAttachments) return LDebug::Error("no attachment can have the index ", idx);
  // Slots between the old end and idx take the value of between: with one flag and the index 3,
  // slots 1 and 2 get it.
  if (flags.size() <= size_t(idx)) flags.resize(size_t(idx) + 1, between);
  flags[size_t(idx)] = flag;
}

}  // namespace

// Its first suit

std::string DISPLAYCONFIG::StringToEquipName(std::string_view cell) {
  // Without a "|" find returns npos, and substr then takes the whole cell.
  const std::string_view name = cell.substr(0, cell.find('|'));
  return isNone(name) ? "0" : std::string(name);
}

int32_t DISPLAYCONFIG::StringToEquipID(std::string_view cell, std::string_view name) {
  const Texts parts = splitViews(cell, "|");
  // Expects the name that StringToEquipName made of the same cell. "sword|1001" gives 1001, while
  // "0|55" gives 0, since a part without a name has no resource.
  return name != "0" && parts.size() > 1 ? StringProxy::String2Int(parts[1]) : 0;
}

std::string DISPLAYCONFIG::EquipToString(const std::string& name) {
  // Reads back as the name "0" and the resource 0.
  if (isNone(name)) return "0|0";
  const auto resources = CsvWrapperManager::Inst()->GetOrCreateCsv<AllResinfo_Csv>(eAllCSV::eResinfo);
  return name + "|" + toText(resources ? resources->GetIdByName(name) : 0);
}

std::vector<int32_t> DISPLAYCONFIG::GetResUsedByDisplay() const {
  std::vector<int32_t> used;
  const auto AddResId = [&](int32_t id) {
    // Zero stands for no resource. The order of first use is kept: a model 10, attachments 20 and
    // 20, and a body 10 give 10, 20.
    if (id != 0 && std::ranges::find(used, id) == used.end()) used.push_back(id);
  };
  AddResId(_uResID);
  for (const auto& [bone, ids] : _mapDefaultDisplay) std::ranges::for_each(ids, AddResId);
  for (const int32_t id : {_idxBody, _idxHelmet, _idxHand, _idxLeg, _idxShoes}) AddResId(id);
  return used;
}

// Its boxes

void DISPLAYCONFIG::UpdateBoundingBox() {
  const Texts numbers = splitViews(_strBoundingBox, "_");
  if (numbers.size() >= 6) {
    _vBoundMin = vectorAt(numbers, 0);
    _vBoundMax = vectorAt(numbers, 3);
  }
  // The second box needs all twelve numbers; with nine, none of its three extra ones are used.
  if (numbers.size() >= 12) {
    _vPhysicBoundMin = vectorAt(numbers, 6);
    _vPhysicBoundMax = vectorAt(numbers, 9);
  }
  // Defaults must be in place before measure, which derives the radius and center from the final
  // corners. They don't change _strBoundingBox, which keeps its text until BoundingDataToString is
  // called.
  if (!IsValidBoundingBox()) UseDefaultBoundingBox();
  if (!IsValidPhysicBoundingBox()) UseDefaultPhysicBoundingBox();
  measure(_vBoundMin, _vBoundMax, _fBoundRadius, _vBoundCenter);
  measure(_vPhysicBoundMin, _vPhysicBoundMax, _fPhysicBoundRadius, _vPhysicBoundCenter);
}

void DISPLAYCONFIG::BoundingDataToString() {
  // The same order of twelve numbers that UpdateBoundingBox reads.
  _strBoundingBox = join({_Vector3ToString(_vBoundMin), _Vector3ToString(_vBoundMax),
                          _Vector3ToString(_vPhysicBoundMin), _Vector3ToString(_vPhysicBoundMax)},
                         "_");
}

bool DISPLAYCONFIG::IsValidBoundingBox() const { return hasVolume(_vBoundMin, _vBoundMax); }
bool DISPLAYCONFIG::IsValidPhysicBoundingBox() const { return hasVolume(_vPhysicBoundMin, _vPhysicBoundMax); }

void DISPLAYCONFIG::UseDefaultBoundingBox() {
  _vBoundMin = Vec3(-0.5f);
  _vBoundMax = Vec3(0.5f);
}
void DISPLAYCONFIG::UseDefaultPhysicBoundingBox() {
  _vPhysicBoundMin = Vec3(-0.5f);
  _vPhysicBoundMax = Vec3(0.5f);
}

void DISPLAYCONFIG::SetVisibleSize(Vec3 center, Vec3 size) {
  // The center (0, 1, 0) with the size (2, 2, 2) gives the corners (-1, 0, -1) and (1, 2, 1).
  _vBoundMin = center - size / 2.f;
  _vBoundMax = center + size / 2.f;
  measure(_vBoundMin, _vBoundMax, _fBoundRadius, _vBoundCenter);
  BoundingDataToString();
}

void DISPLAYCONFIG::SetColliderMinMax(Vec3 min, Vec3 max) {
  _vPhysicBoundMin = min;
  _vPhysicBoundMax = max;
  measure(min, max, _fPhysicBoundRadius, _vPhysicBoundCenter);
  BoundingDataToString();
}

// Its bones

void DISPLAYCONFIG::MakeShow(eBoneName bone, std::string_view cell) {
  // The bone gets no entries at all, so the getters answer with their defaults.
  if (isNone(cell)) return;
  const Texts items = splitViews(cell, "|");
  // Offsets are recognized by their "#", and only as the first item. The flag then serves as the
  // loop's first index: 1 skips the offsets, 0 starts at an ordinary item.
  const bool hasOffsets = items[0].find('#') != std::string_view::npos;
  _mapOffsets.set(bone, hasOffsets ? parseOffsets(items[0]) : BoneOffsets());

  for (size_t i = hasOffsets; i < items.size(); ++i) {
    const std::string_view item = items[i];
    if (item.starts_with(SIGN_SORTINGORDER)) {
      const Texts parts = splitViews(item, "_");
      std::vector<int32_t> orders;
      // Starts at 1 to pass over the sign: "SO_3_5" gives 3 for direction 0 and 5 for direction 1.
      for (size_t k = 1; k < parts.size(); ++k) orders.push_back(StringProxy::String2Int(parts[k]));
      _mapSortingOrders.set(bone, std::move(orders));
    } else if (item.starts_with(s_strDefaultShow) || item.starts_with(s_strDefaultHide)) {
      // Appending makes the flags follow the order of the items: "DFTSHOW|DFTHIDE" shows
      // attachment 0 and hides attachment 1.
      SetAttachShow(bone, item.starts_with(s_strDefaultShow), -1);
    } else if (item.starts_with(s_strDefaultSyn) || item.starts_with(s_strDefaultIndepend)) {
      SetAttachSyn(bone, item.starts_with(s_strDefaultSyn), -1);
    } else if (item.starts_with(SIGN_ATTACHID)) {
      // "AID1001" gives 1001; an id of 0 is no attachment and isn't added.
      if (const int32_t id = StringProxy::String2Int(item.substr(SIGN_ATTACHID_LEN)))
        _mapDefaultDisplay[bone].push_back(id);
    }
  }
}

bool DISPLAYCONFIG::GetAttachShow(eBoneName bone, int32_t idx) const {
  const std::vector<bool>* flags = _mapDefaultShow.find(bone);
  // Shown unless a flag says otherwise. An index of -1 becomes a huge size_t and so counts as past
  // the end.
  return !flags || size_t(idx) >= flags->size() || (*flags)[size_t(idx)];
}
bool DISPLAYCONFIG::GetAttachSyn(eBoneName bone, int32_t idx) const {
  const std::vector<bool>* flags = _mapDefaultSyn.find(bone);
  // Unlike GetAttachShow, a bone without a list answers false, while an index past the end of an
  // existing list answers true.
  return flags && (size_t(idx) >= flags->size() || (*flags)[size_t(idx)]);
}

void DISPLAYCONFIG::SetAttachShow(eBoneName bone, bool show, int32_t idx) {
  // True for the gaps agrees with GetAttachShow, which treats an index without a flag as shown.
  setFlag(_mapDefaultShow[bone], show, idx, true);
}
void DISPLAYCONFIG::SetAttachSyn(eBoneName bone, bool follow, int32_t idx) {
  setFlag(_mapDefaultSyn[bone], follow, idx, false);
}

bool DISPLAYCONFIG::SetSortingOrderByDir(int32_t dir, const ByBone<int32_t>& orders) {
  // Checked before any list is touched, so a refused direction changes nothing. The upper limit
  // itself is allowed.
  if (dir < 0 || dir > AnimationCsv::s_MaxAnimationNums) {
    LDebug::Error("动作ID超出最大允px许值!!");
    return false;
  }
  for (const auto& [bone, order] : orders) {
    std::vector<int32_t>& list = _mapSortingOrders[bone];
    // The max keeps a longer list from being cut. Setting direction 2 in a list {3} first makes it
    // {3, 0, 0}, then writes the last slot.
    list.resize(std::max(list.size(), size_t(dir) + 1));
    list[size_t(dir)] = order;
  }
  return true;
}

// Pieces of cells

std::string DISPLAYCONFIG::ListToString(const std::vector<int32_t>& list) { return toStringEx(list, nullptr); }

std::string DISPLAYCONFIG::toStringEx(const std::vector<int32_t>& ids, const std::vector<bool>* flags) {
  std::vector<std::string> pieces;
  for (size_t i = 0; i < ids.size(); ++i) {
    pieces.push_back(toText(ids[i]));
    // Capitals mark an id that has no flag: ids 7 and 8 with the one flag false give
    // "7_False_8_TRUE". With null flags they give "7_8".
    if (flags) pieces.push_back(i >= flags->size() ? "TRUE" : (*flags)[i] ? "True" : "False");
  }
  return pieces.empty() ? "0" : join(pieces, "_");
}

std::string DISPLAYCONFIG::_Vector3ToString(Vec3 v) { return join({toText(v.x), toText(v.y), toText(v.z)}, "_"); }

std::string DISPLAYCONFIG::_OffsetToString(const BoneOffsets& offsets) {
  return join({_Vector3ToString(offsets.position), _Vector3ToString(offsets.scale), _Vector3ToString(offsets.rotation)},
              "#");
}

std::string DISPLAYCONFIG::_SortingOrderToString(eBoneName bone) const {
  const std::vector<int32_t>* orders = GetSortingOrders(bone);
  if (!orders) return "";
  // A bone with an empty list gives the bare sign, which MakeShow reads back as an empty list; a
  // bone without a list gives no text at all.
  return std::string(SIGN_SORTINGORDER) + (orders->empty() ? "" : "_" + ListToString(*orders));
}

}  // namespace client
