// DISPLAYCONFIG: one row of the table "displayconfig": what a display is made of, how large it is, and what hangs on
// its bones from the start. All displays of a row share it, also what is changed in it while the game runs.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "objects/engine/BoneOffsets.h"
#include "objects/engine/ObjectEnums.h"
#include "platform/base/math.h"
#include "platform/base/ordered_map.h"

namespace client {

class DISPLAYCONFIG {
 public:
  int32_t _uID = 0, _uResID = 0;
  std::string _sResName, _strInfo, _strClass;
  float _fSize = 1;
  float _fR = 1;  // the scale of attachments that ask for the display's size
  float _fOffHeight = 0, _fNameHeight = 2;
  bool _bNeedShadow = false;
  float _fShadowSize = 1;
  int32_t _nAnimTree = 0, _nLightType = 0, _uBodyMaterial = 0;

  // --- Its first suit; a part named "0" is none

  std::string _strBody, _strHelmet, _strHand, _strLeg, _strShoes;
  int32_t _idxBody = 0, _idxHelmet = 0, _idxHand = 0, _idxLeg = 0, _idxShoes = 0;
  // A cell is "name|resource".
  static std::string StringToEquipName(std::string_view cell);
  static int32_t StringToEquipID(std::string_view cell, std::string_view name);
  static std::string EquipToString(const std::string& name);

  // The model, the attachments and the suit, each once.
  std::vector<int32_t> GetResUsedByDisplay() const;

  // --- The box in which it is seen, and the one that taps meet

  std::string _strBoundingBox;  // both as a cell: min and max of each, joined by "_"
  Vec3 _vBoundMin, _vBoundMax, _vBoundCenter;
  Vec3 _vPhysicBoundMin, _vPhysicBoundMax, _vPhysicBoundCenter;
  float _fBoundRadius = 0.5f, _fPhysicBoundRadius = 0.5f;  // half the width
  // Reads the cell; a box that is missing or flat becomes a cube of one unit.
  void UpdateBoundingBox();
  // Writes the cell.
  void BoundingDataToString();
  bool IsValidBoundingBox() const;
  bool IsValidPhysicBoundingBox() const;
  void UseDefaultBoundingBox();
  void UseDefaultPhysicBoundingBox();
  void SetVisibleSize(Vec3 center, Vec3 size);
  void SetColliderSize(Vec3 center, Vec3 size) { SetColliderMinMax(center - size / 2.f, center + size / 2.f); }
  void SetColliderMinMax(Vec3 min, Vec3 max);

  // --- Its bones

  template <class T>
  using ByBone = OrderedMap<int32_t, T>;
  ByBone<std::vector<int32_t>> _mapDefaultDisplay;       // the resources that hang there
  ByBone<std::vector<std::string>> _mapDefaultDisplayN;  // their names, for tools that know them
  ByBone<BoneOffsets> _mapOffsets;
  // What the items of a bone's cell begin with: the order of drawing and an animation's tree; shown or hidden at first;
  // whether it plays the display's animations.
  static constexpr std::string_view SIGN_SORTINGORDER = "SO", SIGN_ATTACHID = "AID";
  static constexpr int32_t SIGN_ATTACHID_LEN = SIGN_ATTACHID.size();
  static constexpr std::string_view s_strDefaultShow = "DFTSHOW", s_strDefaultHide = "DFTHIDE";
  static constexpr std::string_view s_strDefaultSyn = "DFTSYN", s_strDefaultIndepend = "DFTIND";
  // Reads a bone's cell, like "0_1.2_0#1_1_1#0_90_0|AID1001|DFTSHOW|DFTSYN|SO_3_5". A damaged one throws BadData.
  void MakeShow(eBoneName bone, std::string_view cell);
  // Whether the bone's attachment of that index is shown at first, and whether it plays the display's animations.
  bool GetAttachShow(eBoneName bone, int32_t idx) const;
  bool GetAttachSyn(eBoneName bone, int32_t idx) const;
  // -1 appends.
  void SetAttachShow(eBoneName bone, bool show, int32_t idx);
  void SetAttachSyn(eBoneName bone, bool follow, int32_t idx);
  // 2D games: the order in which the bone's attachments are drawn, by the direction that the figure faces.
  const std::vector<int32_t>* GetSortingOrders(eBoneName bone) const { return _mapSortingOrders.find(bone); }
  bool SetSortingOrderByDir(int32_t dir, const ByBone<int32_t>& orders);

  // --- Pieces of cells, for tools that write the table

  static std::string ListToString(const std::vector<int32_t>& list);
  static std::string toStringEx(const std::vector<int32_t>& ids, const std::vector<bool>* flags);
  static std::string _Vector3ToString(Vec3 v);
  static std::string _OffsetToString(const BoneOffsets& offsets);
  std::string _SortingOrderToString(eBoneName bone) const;

 private:
  ByBone<std::vector<bool>> _mapDefaultShow, _mapDefaultSyn;
  ByBone<std::vector<int32_t>> _mapSortingOrders;
};

}  // namespace client
