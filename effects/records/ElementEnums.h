// The enumerations of effect elements, and how stored numbers become their members. ElementTypes.inc tells what each
// type of element does.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/Enum.h"

namespace client {

CLIENT_ENUM(eElementType, eNone, eAttachBone, eAttachPos, eSound, eFly, eLinkObject, eKnockBack, eAniamtion,
            eSlowMotion, eColorEx, eAfterImage, eHide, eCameraEffect, eSplineFly, eMove, eSpiral, eBlur, eDistortion,
            eFootPrint, ePostSprite, eSceneLight, eHeadTitle, eLinerFly3D, eInverseVisible, eObjectRotate, eRandomFly,
            eCharge, eTeleport, eLightingBolt, eDisplayDead, eDropFly, eWeaponRot, eSpecialFly, eAttackedShake,
            eDropItem, eObjectScale, eThroughFly, eKnockBack2D, eRandomFly2D, ePostEffect, eFollowObject, eFlyVarySpeed,
            eDissolveAttachBone, eDissolveAttachPostion, eSplineFly3D);

// The names of the types, and which of them an editor offers.
struct ElementType {
  static constexpr int32_t kCount = 1  // eNone
#define ELEMENT(type, record, track, name, chinese, description) +1
#include "effects/records/ElementTypes.inc"
#undef ELEMENT
      ;
  static const std::string_view VALUE_STRING_ARR[kCount], VALUE_CN_STRING_ARR[kCount], VALUE_DESC_STRING_ARR[kCount];

  static eElementType IntToType(int32_t val) { return eElementType(val > 0 && val < kCount ? val : 0); }
  static std::string_view Type2String(int32_t val) { return VALUE_STRING_ARR[IntToType(val)]; }
  // -1 for an unknown name. Four types are read by another name than they are written.
  static int32_t StringToInt(std::string_view str);
  // Each with a comma behind it.
  static std::string GetAllTypeString();

  // Those that are still being developed count for neither kind of game.
  static const std::vector<int32_t> DEVELOP_ACTION, ACTION3D, ACTION2D;
  static bool DevelopActionContains(int32_t typeId);
  static bool Action3DContains(int32_t typeId);
  static bool Action2DContains(int32_t typeId);
};

// When an element with a parent starts: never, once the parent has ended, or together with it.
CLIENT_ENUM(eEleDataLinkType, eNone = -1, eLinkStart, eLinkEnd);
struct EleDataLinkType {
  static eEleDataLinkType IntToType(int32_t val) { return eEleDataLinkType(val == -1 || val == 1 ? val : 0); }
};

// Where a flight or a beam begins and ends: at a position of the request, or on its source or destination display.
CLIENT_ENUM(eFlightType, ePos2Pos, ePos2Dest, eSrc2Pos, eSrc2Dest, eDest2Src, eSrc2Src, eDest2Dest);
struct FlightType {
  static eFlightType IntToType(int32_t val);  // others are logged and become eSrc2Dest
};

CLIENT_ENUM(eLinkTargetType, eLink2Pos, eLink2Obj);
struct LinkTargetType {
  static eLinkTargetType IntToType(int32_t val) { return eLinkTargetType(val != 0); }
};

// Circles first and then flies, or the other way round.
CLIENT_ENUM(eSpecialFlyType, eSinToLiner, eLinerToSin);
struct SpecialFlyType {
  static eSpecialFlyType IntToType(int32_t val) { return eSpecialFlyType(val == 1); }
};

CLIENT_ENUM(eLinkExtType, eOneScale, eNumScale, eGridRepeat);
struct LinkExtType {
  static eLinkExtType IntToType(int32_t val) { return eLinkExtType(val == 1 || val == 2 ? val : 0); }
};

CLIENT_ENUM(eElementKeyType, eNone, eRotation, eScale, eOffset);
struct ElementKeyType {
  static eElementKeyType IntToType(int32_t val) { return eElementKeyType(val >= 1 && val <= 3 ? val : 0); }
};

CLIENT_ENUM(eElementKeyValueType, eFloat, eVector2, eVector3, eVector4);
struct ElementKeyValueType {
  static eElementKeyValueType IntToType(int32_t val);  // others are logged and become eFloat
};

// What a track reports: it has reached its target, or its hit frame has come.
CLIENT_ENUM(eTrackCollideType, eCollideTarObj, eCollideConfigTime);

}  // namespace client
