// DisplayEquipment: the suit that a display wears: `display.equipment()`. Its parts are the bones ePart_body to
// ePart_shoes; suits are named as in the feature table, or by their resources in the operations that end in _Engine.
//
//   hero.equipment().ChangeEquipment("suit_guard", eBoneName::ePart_helmet, true);   // with a flash
//   hero.equipment().ChangeEquipment("suit_guard", eBoneName::ePart_end, false);     // all five
//
// objects/equipment/EquipFeature.h tells more.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "objects/engine/ObjectEnums.h"
#include "platform/base/math.h"

namespace platform {
class Material;
}

namespace client {

class DISPLAYCONFIG;
class DisplayObjectVx;
class EquipFeature;

class DisplayEquipment {
 public:
  explicit DisplayEquipment(DisplayObjectVx& display) : m_display(display) {}

  // --- Pieces

  // False when it waits for the model, for a name that is unknown, and for "", "0" and 0, which take the piece off.
  bool ChangeEquipment(const std::string& strSuitName, eBoneName e, bool bNeedFlash);
  bool ChangeEquipment_Engine(int32_t idxSuitID, eBoneName e, bool bNeedFlash);
  void RemoveEquipment(eBoneName key);
  void RemoveAllEquipment();
  // A story dresses it, with 0 in the model's own piece. What it is told meanwhile counts from TakeBack on.
  void Lend(eBoneName e, int32_t suit);
  void TakeBack();
  // Puts on what that one wears.
  void CopyChangePart(const DisplayObjectVx& tempObj);

  // --- Their look; nothing for a display that was never dressed

  void SetEquipMaterial(eBoneName e, Material* mat);
  void SetEquipColor(eBoneName e, int32_t nColorNum, const Color& color1, const Color& color2, const Color& color3);

  // --- Resources

  // Of the pieces that load, and how often each suit was loaded for it; none for one that was never dressed.
  std::optional<std::vector<int32_t>> GetLoadingEquipRes() const;
  const std::map<int32_t, int32_t>* GetLoadedEquipRes() const;
  // Of the pieces that it wears.
  std::vector<int32_t> wornSuits() const;
  // Its model, what hangs on it, the pieces that it waits for, and its first clips; some may be there twice.
  std::vector<int32_t> GetNeededResID() const;
  // The clips that a figure of that row needs at once.
  static std::vector<int32_t> FirstClipsOf(const DISPLAYCONFIG& row);
  // What its row begins with: the five pieces, and by bone the objects and the displays, of which there are none. Each
  // may be none; bones for which the second has no list are left out.
  void GetInitialEquip(std::vector<int32_t>* recordEquip, std::vector<std::vector<int32_t>>* recordRes,
                       std::vector<int32_t>* recordDis) const;

 private:
  friend class DisplayObjectVx;
  // Its row names a suit.
  bool CheckNeedEquip() const;
  // Its feature, made when there is none.
  EquipFeature& IniteEquip();
  EquipFeature* find() const;

  DisplayObjectVx& m_display;
};

}  // namespace client
