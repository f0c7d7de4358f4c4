/*
 * Holds the name tables of the element types, the lists of types for each kind of game, and the
 * conversions of stored numbers that log what they don't know. The tables come from including
 * ElementTypes.inc with a different ELEMENT each time; the values of eElementType index them, so
 * both must keep the same order.
 */
#include "effects/records/ElementEnums.h"

#include <algorithm>

#include "core/LDebug.h"

namespace client {

// The first entry stands for eNone, which the list doesn't supply; kCount adds 1 for it.
const std::string_view ElementType::VALUE_STRING_ARR[] = {
    "nullres",
#define ELEMENT(type, record, track, name, chinese, description) name,
#include "effects/records/ElementTypes.inc"
#undef ELEMENT
};
const std::string_view ElementType::VALUE_CN_STRING_ARR[] = {
    "未知",
#define ELEMENT(type, record, track, name, chinese, description) chinese,
#include "effects/records/ElementTypes.inc"
#undef ELEMENT
};
const std::string_view ElementType::VALUE_DESC_STRING_ARR[] = {
    "未知",
#define ELEMENT(type, record, track, name, chinese, description) description,
#include "effects/records/ElementTypes.inc"
#undef ELEMENT
};

using enum eElementType;

// StringToInt compares with these names. Type2String still gives the table's names for the four
// types singled out here.
static std::string_view nameWhenRead(int32_t type) {
  switch (type) {
    case eInverseVisible:
      return "eInverseVisible";
    case eObjectRotate:
      return "eObjectRotate";
    case ePostEffect:
      return "ePostEffect";
    case eFlyVarySpeed:
      return "FlyVarySpeed";
    default:
      return ElementType::Type2String(type);
  }
}

int32_t ElementType::StringToInt(std::string_view str) {
  // Begins behind eNone, so a match can't give 0.
  for (int32_t type = 1; type < kCount; ++type)
    if (nameWhenRead(type) == str) return type;
  return -1;
}

std::string ElementType::GetAllTypeString() {
  std::string all;
  for (int32_t type = 1; type < kCount; ++type) all.append(Type2String(type)).append(",");
  return all;
}

const std::vector<int32_t> ElementType::DEVELOP_ACTION = {eSlowMotion, eDistortion,   eBlur,       eFootPrint,
                                                          eHeadTitle,  eSpiral,       eSceneLight, eThroughFly,
                                                          eDropFly,    eAttackedShake};
// Starts with eAfterImage, then follows the enumeration without the two 2D types and with
// eSplineFly3D right behind eSplineFly. The loop stops before eSplineFly3D, so it isn't listed
// twice.
const std::vector<int32_t> ElementType::ACTION3D = [] {
  std::vector<int32_t> types{eAfterImage};
  for (int32_t type = 1; type < eSplineFly3D; ++type) {
    if (type != eAfterImage && type != eKnockBack2D && type != eRandomFly2D) types.push_back(type);
    if (type == eSplineFly) types.push_back(eSplineFly3D);
  }
  return types;
}();
const std::vector<int32_t> ElementType::ACTION2D = {
    eAttachBone, eAttachPos,  eKnockBack2D,  eAniamtion,   eColorEx, eHide,       eCameraEffect,
    eMove,       ePostSprite, eObjectRotate, eRandomFly2D, eFly,     eLinkObject, eFlyVarySpeed};

bool ElementType::DevelopActionContains(int32_t typeId) { return std::ranges::count(DEVELOP_ACTION, typeId); }

// ACTION3D holds the types in development too, so they are taken out here: eBlur is in the list
// and still gives false.
bool ElementType::Action3DContains(int32_t typeId) {
  return std::ranges::count(ACTION3D, typeId) && !DevelopActionContains(typeId);
}

// Needs no such step, as ACTION2D shares no type with DEVELOP_ACTION.
bool ElementType::Action2DContains(int32_t typeId) { return std::ranges::count(ACTION2D, typeId); }

// The range is checked before the cast: 7 lies behind eDest2Dest and becomes eSrc2Dest.
eFlightType FlightType::IntToType(int32_t val) {
  if (val >= eFlightType::ePos2Pos && val <= eFlightType::eDest2Dest) return eFlightType(val);
  LDebug::Error("未知的飞行px轨迹枚举类型！", val);
  return eFlightType::eSrc2Dest;
}

eElementKeyValueType ElementKeyValueType::IntToType(int32_t val) {
  if (val >= eElementKeyValueType::eFloat && val <= eElementKeyValueType::eVector4) return eElementKeyValueType(val);
  LDebug::Error("未知关px键帧类型");
  return eElementKeyValueType::eFloat;
}

}  // namespace client
