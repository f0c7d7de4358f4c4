// The groups of objects that EngineBridge::OpenOrCloseObjectMask shows and hides: for each kind of figure a bit for its
// model, its effects and its skills.
#pragma once

#include <cstdint>

namespace client {

struct GameObjectViviableMask {
  static constexpr uint32_t s_MainRoleModel = 1 << 1, s_MainRoleEffect = 1 << 2, s_MainRoleSkill = 1 << 3;
  static constexpr uint32_t s_MainRoleFriendModel = 1 << 4, s_MainRoleFriendEffect = 1 << 5,
                            s_MainRoleFriendSkill = 1 << 6;
  static constexpr uint32_t s_TeamRoleModel = 1 << 7, s_TeamRoleEffect = 1 << 8, s_TeamRoleSkill = 1 << 9;
  static constexpr uint32_t s_RoleModel = 1 << 10, s_RoleEffect = 1 << 11, s_RoleSkill = 1 << 12;
  static constexpr uint32_t s_MainMonsterModel = 1 << 13, s_MainMonsterEffect = 1 << 14, s_MainMonsterSkill = 1 << 15;
  static constexpr uint32_t s_MonsterModel = 1 << 16, s_MonsterEffect = 1 << 17, s_MonsterSkill = 1 << 18;
};

}  // namespace client
