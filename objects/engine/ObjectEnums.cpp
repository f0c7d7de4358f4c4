/*
 * Translates between bone numbers, node names and eBoneName through one table whose order must
 * match the enumeration, and tells which bones belong to the skeleton.
 */
#include "objects/engine/ObjectEnums.h"

namespace client {

static constexpr std::string_view s_AllBoneName[eBoneName::ePart_end] = {
    "body",     "v_shoulder_l", "v_shoulder_r", "v_buff",      "v_back",   "v_weapon_l", "v_weapon_r", "v_head",
    "v_effect", "v_effect1",    "v_effect2",    "v_head_buff", "v_photo1", "v_photo2",   "v_weapon",   "v_ride_link",
    "",         "mod_chest",    "mod_helmet",   "mod_glove",   "mod_leg",  "mod_shoes"};

eBoneName BoneName::StringToType(std::string_view name) {
  // The search stops before the suit parts, so "mod_chest" gives eMax_Bone although the table has
  // it.
  int32_t bone = 0;
  while (bone < eBoneName::eMax_Bone && s_AllBoneName[bone] != name) ++bone;
  return eBoneName(bone);
}

eBoneName BoneName::IntToType(int32_t value) {
  // Zero needs no case of its own, as the fallback is eBody anyway. ePart_end and eBoneCount count
  // as members here.
  const bool member = value > 0 && value <= eBoneName::eBoneCount && value != eBoneName::eMax_Bone;
  return member ? eBoneName(value) : eBoneName::eBody;
}

std::string_view BoneName::GetBoneName(int32_t bone) {
  return bone >= 0 && bone < eBoneName::ePart_end ? s_AllBoneName[bone] : "none";
}

bool BoneName::IsSkeleton(eBoneName bone) {
  using enum eBoneName;
  return bone == eBody || (bone >= eBack && bone <= eEffect) || bone == eWeapon || bone == eRide_link;
}

}  // namespace client
