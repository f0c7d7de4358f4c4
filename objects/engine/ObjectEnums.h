// The enumerations of the object system, and how numbers and names from files become their members.
#pragma once

#include <string_view>

#include "core/Enum.h"

namespace client {

// Where things hang on a figure: its nodes up to eMax_Bone, then the five parts of a suit.
CLIENT_ENUM(eBoneName, eBody, eClavicle_l, eClavicle_r, eBuff, eBack, eWeapon_l, eWeapon_r, eHead, eEffect, eEffect1,
            eEffect2, eEffect3, ePhoto1, ePhoto2, eWeapon, eRide_link, eMax_Bone, ePart_body, ePart_helmet, ePart_hand,
            ePart_leg, ePart_shoes, ePart_end, eBoneCount);

struct BoneName {
  // By the name of one of the sixteen nodes; eMax_Bone for every other name.
  static eBoneName StringToType(std::string_view name);
  // eBody for eMax_Bone and for numbers without a member.
  static eBoneName IntToType(int32_t value);
  // The name of its node: "v_head". "" for eMax_Bone, "none" beyond the parts.
  static std::string_view GetBoneName(int32_t bone);
  // It moves with the skeleton.
  static bool IsSkeleton(eBoneName bone);
  static constexpr eBoneName GetEquipmentStart() { return eBoneName::ePart_body; }
  static constexpr eBoneName GetEquipmentEnd() { return eBoneName::ePart_end; }  // one past the last
  static constexpr int32_t GetEquipmentStartIndex() { return GetEquipmentStart(); }
  static constexpr int32_t GetEquipmentEndIndex() { return GetEquipmentEnd(); }
};

struct EquipmentConfig {
  static constexpr int32_t s_min_equipment_part_index = eBoneName::ePart_body;
  static constexpr int32_t s_max_equipment_part_index = eBoneName::ePart_end;
  static constexpr float s_change_equipment_waiting_time = 0.01f;  // seconds before a piece is changed
};

// The kinds of engine objects; each has a factory of its own.
CLIENT_ENUM(eObjectType, eSceneObject = 1, eMultilayerMapObject, eTerrainObject, eSoundObject, eEffectObject,
            eModelObject, eSceneObject3D, eSceneEffect3D, eSpriteObject2D, eTerrainObject2D, eSceneObject2D,
            eSceneBackground2D, eBallObject2D, ePelqpelqBackground, eSkeletonObject2D, eEffectObject2D,
            eMinDynamicObject2D, eVideoObject, eMaxObjectTypeNums);

struct ObjectType {
  // Files may name 1 and 4 to 15; every other number is eModelObject.
  static eObjectType IntToObjectType(int32_t value) {
    return value == 1 || (value >= 4 && value <= 15) ? eObjectType(value) : eObjectType::eModelObject;
  }
};

// The kinds of quads that are drawn as one.
CLIENT_ENUM(eCombineType, eCT_Shadow = 1, eCT_ImageTrans, eCT_ImageUnTrans, eCT_Object, eCT_Error);

struct CombineType {
  static int32_t eCombineTypeToValue(eCombineType type) { return type >= 1 && type <= 4 ? type : 0; }
  static eCombineType Value2eCombineType(int32_t value) {
    return value >= 1 && value <= 4 ? eCombineType(value) : eCombineType::eCT_Error;
  }
};

// In which order the things of a 2D world are drawn.
CLIENT_ENUM(eSortingLayer, eFarEntity, eTerrain, eSceneEntity, eDefault, eTopMost);

struct SortingLayerConvert {
  static eSortingLayer IntToType(int32_t value) {
    return value >= 0 && value <= 4 ? eSortingLayer(value) : eSortingLayer::eDefault;
  }
};

}  // namespace client
