// The numbers that cutscene files hold. A conversion logs a number without a member and answers the default.
#pragma once

#include <string>

#include "core/Enum.h"

namespace client {

// Each is the first version of the file that has what it names.
CLIENT_ENUM(eCutSceneVersion, eCutVer0, eCutVer1_ScreenID, eCutVer2_CamAnimClip, eCutVer3_DynBindMVP,
            eCutVer4_UIUserDefID, eCutVer5_StopTime, eCutVer6_TranstionMode, eCutVer7_FogConfig, eCutVer8_OnlyCutScene,
            eCutVer9_ClonseUse, eCutVer10_AnimPlayLength, eCutVer11_DynBindMVP3, eCutVer12_TerrainAreaEffect,
            eCutVerMax);
// Knows only the two ends.
struct CutSceneVersion {
  static eCutSceneVersion ToType(int32_t v);
  static std::string TypeToString(int32_t t);
};

CLIENT_ENUM(eCutSceneItemsType, eCSI_Camera, eCSI_Object, eCSI_Element, eCSI_UI, eCSI_Env, eCSI_Sound, eCSI_Shake,
            eCSI_NONE);
struct CutSceneItemsType {
  static eCutSceneItemsType IntToType(int32_t v);  // eCSI_NONE
};

CLIENT_ENUM(eCutSceneKeyType, ePosition = 1, eScale, eRotation, eColor, eAnim, eEquip, eCamClip, eUIText1, eUIText2,
            eMax);
struct CutSceneKeyType {
  static eCutSceneKeyType ToType(int32_t v);  // ePosition
  static std::string TypeToString(int32_t t);
};

// How a rotation key turns its object: to angles, along its way, along its way but level, or to a role.
CLIENT_ENUM(eCutSceneDirectionType, eEulerKey, eTangent, eLevelTangent, eTargetObject);
struct CutSceneDirectionType {
  static eCutSceneDirectionType IntToType(int32_t v);
};

// Between two keys: blends, takes the next one's value at once, or keeps its own.
CLIENT_ENUM(eCutSceneTransitionMode, eSmooth, eImmediately, eLazy);
struct CutSceneTransitionMode {
  static eCutSceneTransitionMode ToType(int32_t v);
  static std::string TypeToString(int32_t t);
};

CLIENT_ENUM(eCutSceneEquipType, eNone, eAttachRes, eDetachRes, eAttachDisplay, eDetachDisplay, eChangePart);
struct CutSceneEquipType {
  static eCutSceneEquipType ToType(int32_t v);  // logs nothing
};

// Which of the camera's settings an item has.
CLIENT_ENUM(eCameraProperty, eNone = 0, ebOrthographic = 1, ebFOV = 2, ebOrthSize = 4, eFarClip = 8, eNearClip = 16,
            eColor = 32, eUseAnimation = 64);

}  // namespace client
