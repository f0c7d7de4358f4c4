// What scripts see of the records and objects of this folder that they are given.
#include "core/Records.h"
#include "effects/combines/ElementCombine.h"
#include "effects/keys/FrameKeyElementData.h"
#include "effects/records/BindingRecords.h"
#include "effects/records/DisplayRecords.h"
#include "effects/records/ELEMENTCOMBINE_DATA.h"
#include "effects/records/ELEMENTDATA.h"
#include "effects/records/ELEMENTSTREAMDATA.h"
#include "effects/records/ElementCombineResource.h"
#include "effects/records/ElementEnums.h"
#include "effects/records/FlightRecords.h"
#include "effects/records/ScreenRecords.h"

namespace client {

// RECORD_FOR_SCRIPTS takes a type and then the members that scripts may use; the _OF form further
// down takes the base record as its second argument. ElementType stands without a base and brings
// its conversions, such as IntToType and StringToInt, its Contains checks and the arrays. The
// names are the members' own identifiers, so a member renamed in its class has to be renamed here
// as well.
RECORD_FOR_SCRIPTS(ElementType, IntToType, Type2String, StringToInt, GetAllTypeString, DevelopActionContains,
                   Action3DContains, Action2DContains, DEVELOP_ACTION, ACTION2D, ACTION3D, VALUE_CN_STRING_ARR,
                   VALUE_DESC_STRING_ARR, VALUE_STRING_ARR)

RECORD_FOR_SCRIPTS(ELEMENTSTREAMDATA)

DESCRIBE_RECORD(FrameKeyVector_3DValueData, ELEMENTSTREAMDATA) {
  // The description is spelled out because SetValue goes through a function of its own, for which
  // the one-line macros, which list only member names, have no place. The name is therefore given
  // by hand, while the base still stands in the head of the description.
  c.name("FrameKeyVector_3DValueData");
  // GetValue, _frame and _value are taken straight from the class, but SetValue is wrapped. The
  // wrapper fixes the signature that scripts meet: a list of texts in, nothing back. It takes the
  // key by non-const reference, so the call changes the very key it is sent to and not a copy. The
  // lambda must not capture anything, as the plus sign before it turns it into a plain function
  // pointer, which only a lambda without captures allows.
  FOR_SCRIPTS(GetValue, _frame, _value)
  c.msg(
      "SetValue", +[](FrameKeyVector_3DValueData& key, const std::vector<std::string>& texts) { key.SetValue(texts); });
}

// Besides the key list and its settings, scripts get SortKeyFrames as a call of its own. Nothing
// in this description sorts by itself, so code that changes the order of _keyFrames has to make
// that call where it relies on sorted keys.
RECORD_FOR_SCRIPTS_OF(FrameKeyVector_3DTypeData, ELEMENTSTREAMDATA, SortKeyFrames, _defalutData, _id, _keyFrames, _loop,
                      _maxTime, _name)

DESCRIBE_RECORD(FrameKeyElementData, ELEMENTSTREAMDATA) {
  // Three separate sets of keys, for offset, rotation and scale, are listed by name. Only Clone
  // needs more than a name, hence the long form again.
  c.name("FrameKeyElementData");
  // Clone copy-constructs a new object and returns it in a shared pointer, so the copy lives as
  // long as someone holds it, whatever becomes of the source. The source is taken as const and
  // stays as it was. How deep the copy goes is decided by the copy constructor of
  // FrameKeyElementData alone. ELEMENTCOMBINE_DATA and ELEMENTDATA need no such wrapper, as they
  // list a Clone member of their own.
  FOR_SCRIPTS(IsNeedSave, offsetFrame, rotationFrame, scaleFrame)
  c.msg("Clone", +[](const FrameKeyElementData& keys) { return std::make_shared<FrameKeyElementData>(keys); });
}

// From here on, each record lists what it adds, and its second argument leads to the rest.
// FLIGHT_LINER_ELEMENTDATA, for example, lists _fSpeed, but _pos stands three steps up: through
// FLIGHT_BASE_ELEMENTDATA and BIND_DOUBLE_OBJECT_ELEMENTDATA to BIND_OBJECT_ELEMENTDATA. An empty
// list, as for SPRITE_ELEMENTDATA, therefore still names a base with members. _bAutoDisplayScale
// appears twice because BIND_OBJECT_ELEMENTDATA and BIND_POSITION_ELEMENTDATA are siblings below
// RESOURCE_ELEMENTDATA, and neither reaches the other's members. The base named here must agree
// with the class declaration.
RECORD_FOR_SCRIPTS_OF(ELEMENTCOMBINE_SUB_DATA, ELEMENTSTREAMDATA, _bNeedDestHandle, _bNeedDestPosition, _bNeedSrcHandle,
                      _bNeedSrcPosition, _fMinBlankTime)

RECORD_FOR_SCRIPTS_OF(ELEMENTCOMBINE_DATA, ELEMENTSTREAMDATA, Clone, _bForeverAlive, _bHasDisplayAnim, _bRepeat,
                      _creatNumWeight, _fLifeTime, _listElement, _listKeys, _strClass, _strDesc, _subData, _uID)

RECORD_FOR_SCRIPTS(ElementCombine, GetElementCombineName, IsBegin, IsEnd, IsForeverAlive, IsRepeat, SetVisible)

RECORD_FOR_SCRIPTS_OF(ELEMENTDATA, ELEMENTSTREAMDATA, Clone, EndTimeIsInvalid, GetLoopEnable, UnitizationAddFrame,
                      _bClamp, _bEnable, _bPosBindSource, _bRotBindSource, _bUpdateScaleEnable, _eType, _fBeingTime,
                      _fEndTime, _nBeAttackTime, _nLinkFlag, _nMemberNums, _nParentIndex, _nSelfIndex, duration)

RECORD_FOR_SCRIPTS_OF(RESOURCE_ELEMENTDATA, ELEMENTDATA, _bCanReplaceByClinet, _bInnerScale, _sResName, _uResID)

RECORD_FOR_SCRIPTS_OF(AFTERIMAGE_ELEMENTDATA, ELEMENTDATA, _imgDuration, _imgInterval, _imgMixColor)

RECORD_FOR_SCRIPTS_OF(ANIMATION_ELEMENTDATA, ELEMENTDATA, _fSpeed, _uAnim, _uAnimEndTime, _uAnimEvent)

RECORD_FOR_SCRIPTS_OF(ATTACKED_SHAKE_ELEMENTDATA, ELEMENTDATA, _bFaceTo, _fShakeDistance, _fShakeTime)

RECORD_FOR_SCRIPTS_OF(BIND_OBJECT_ELEMENTDATA, RESOURCE_ELEMENTDATA, _bAutoDisplayScale, _bFollowAbsoluteSize,
                      _bInnerRotate, _bIsScaleOffset, _bNeedRotation, _fScaleDelta, _iSortingOrder, _object1Bone, _pos)

RECORD_FOR_SCRIPTS_OF(BIND_DOUBLE_OBJECT_ELEMENTDATA, BIND_OBJECT_ELEMENTDATA, _eFlightType, _targetBone, srcBone,
                      targetBone)

RECORD_FOR_SCRIPTS_OF(BIND_POSITION_ELEMENTDATA, RESOURCE_ELEMENTDATA, _bAutoDisplayScale, _bRandomRadius,
                      _bUseCustomRotate, _vOffsetCenter, _vOffsetCenterR1, _vOffsetCenterR2)

RECORD_FOR_SCRIPTS_OF(CAMERA_EFFECT_ELEMENTDATA, ELEMENTDATA, _bIsShakeFocus, _fXDecay, _fXSpeed, _fYDecay, _fYSpeed,
                      _fZDecay, _fZSpeed)

RECORD_FOR_SCRIPTS_OF(CHARGE_ELEMENTDATA, ELEMENTDATA, _bAutoRotate, _eTargetType, _fAcceSpeed, _fSpeed, _fightedRound,
                      _vOffset)

RECORD_FOR_SCRIPTS_OF(COLOR_ELEMENTDATA, ELEMENTDATA, _light, _lightValue)

RECORD_FOR_SCRIPTS_OF(DISPLAY_DEAD_ELEMENTDATA, ELEMENTDATA, _fDropSpeed, _fTargetAlpha, _vDropDir)

RECORD_FOR_SCRIPTS_OF(DISSOLVE_BIND_OBJECT_ELEMENTDATA, BIND_OBJECT_ELEMENTDATA)

RECORD_FOR_SCRIPTS_OF(DISSOLVE_BIND_POSTION_ELEMENTDATA, BIND_POSITION_ELEMENTDATA)

RECORD_FOR_SCRIPTS_OF(DROP_FLY_ELEMENTDATA, BIND_OBJECT_ELEMENTDATA, _bAutoRotate, _fAccSpeed, _fEndRandomRadiusMax,
                      _fEndRandomRadiusMin, _fSpeed)

RECORD_FOR_SCRIPTS_OF(DROP_ITEM_ELEMENTDATA, BIND_OBJECT_ELEMENTDATA, _fAmplitude, _fDropTime, _fRotateUnitDis,
                      _fStartHeightMax, _fStartHeightMin, _fStartRandomRadiusMax, _fStartRandomRadiusMin, _insertToLand,
                      _bUseSrcPosition, _vRotateNum)

RECORD_FOR_SCRIPTS_OF(FLIGHT_BASE_ELEMENTDATA, BIND_DOUBLE_OBJECT_ELEMENTDATA, _bAutoRotate, _delayDestory)

RECORD_FOR_SCRIPTS_OF(FLIGHT_LINER3D_ELEMENTDATA, FLIGHT_BASE_ELEMENTDATA, _bRandomDest, _bRandomSrc,
                      _bUseDefalutRotate, _fAccSpeed, _fSpeed, _vDefalutRotate, _vOffsetDest, _vOffsetRandDest1,
                      _vOffsetRandDest2, _vOffsetRandSrc1, _vOffsetRandSrc2, _vOffsetSrc)

RECORD_FOR_SCRIPTS_OF(FLIGHT_LINER_ELEMENTDATA, FLIGHT_BASE_ELEMENTDATA, _bFollowDst, _bRotateY, _eLerpType, _fAccSpeed,
                      _fSpeed, _srcDest, _srcPos, _vOffsetTarget)

RECORD_FOR_SCRIPTS_OF(FLIGHT_LINER_VARY_SPEED_ELEMENTDATA, FLIGHT_LINER_ELEMENTDATA)

RECORD_FOR_SCRIPTS_OF(FLIGHT_SPECIAL_ELEMENTDATA, FLIGHT_BASE_ELEMENTDATA, _eSpecialFlyType, _fLinerAccSpeed,
                      _fLinerSpeed, _fSinAccRadius, _fSinAccSpeed, _fSinRadius, _fSinSpeed, _fSinTime, _vRandomStartMax,
                      _vRandomStartMin)

RECORD_FOR_SCRIPTS_OF(FLIGHT_THROUGH_ELEMENTDATA, FLIGHT_LINER3D_ELEMENTDATA)

RECORD_FOR_SCRIPTS_OF(FOLLOW_OBJECT_ELEMENTDATA, BIND_POSITION_ELEMENTDATA, _bFollowObjDestory, _bForceToGround,
                      _eFollowBone)

RECORD_FOR_SCRIPTS_OF(FOOT_PRINT_ELEMENTDATA, RESOURCE_ELEMENTDATA, _fEndAlpha, _fEndScale, _fGridHeight, _fGridWidth,
                      _fPrintTime, _fRotateSpeed, _fRoundDrawMaxTime, _fRoundDrawMinTime, _fRoundSizeH, _fRoundSizeW,
                      _fStartAlpha, _fStartScale, _uSegmentHNum, _uSegmentWNum)

RECORD_FOR_SCRIPTS_OF(HEAD_TITLE_ELEMENTDATA, RESOURCE_ELEMENTDATA)

RECORD_FOR_SCRIPTS_OF(INVERSE_VISIBLE_ELEMENTDATA, ELEMENTDATA, s_DEFAULT_NAME)

RECORD_FOR_SCRIPTS_OF(KNOCK_BACK_ELEMENTDATA, ELEMENTDATA, _bFaceToSrc, _fAcceSpeed, _fBackDistence, _fSpeed)

RECORD_FOR_SCRIPTS_OF(LIGHTING_BLOT_ELEMENTDATA, BIND_DOUBLE_OBJECT_ELEMENTDATA)

RECORD_FOR_SCRIPTS_OF(LINK_OBJECT_ELEMENTDATA, BIND_DOUBLE_OBJECT_ELEMENTDATA)

RECORD_FOR_SCRIPTS_OF(MOVE_ELEMENTDATA, ELEMENTDATA, GetMoveDistence, _fAcceSpeed, _fStartSpeed, _vMoveDir)

RECORD_FOR_SCRIPTS_OF(OBJECT_ROTATE_ELEMENTDATA, ELEMENTDATA, _fRotateAcc, _fRotateSpeed)

RECORD_FOR_SCRIPTS_OF(OBJECT_SCALE_ELEMENTDATA, ELEMENTDATA, _bUseInOut, _fInScaleTime, _fOutScaleTime, _fTargetScale)

RECORD_FOR_SCRIPTS_OF(OBJECT_TO_OBJECT_ELEMENTDATA, BIND_OBJECT_ELEMENTDATA, _boneName, _boneOffset)

RECORD_FOR_SCRIPTS_OF(OBJECT_TO_POSITION_ELEMENTDATA, BIND_OBJECT_ELEMENTDATA, _targetpos)

RECORD_FOR_SCRIPTS_OF(POST_EFFECT_ELEMENTDATA, RESOURCE_ELEMENTDATA, _ePostEffectType)

RECORD_FOR_SCRIPTS_OF(RANDOM_FLY_ELEMENTDATA, BIND_OBJECT_ELEMENTDATA, _fDelay, _fMaxRadius, _fSpeed, _uCreatNum)

RECORD_FOR_SCRIPTS_OF(SCENE_LIGHTING_ELEMENTDATA, RESOURCE_ELEMENTDATA)

RECORD_FOR_SCRIPTS_OF(SLOWMOTION_ELEMENTDATA, ELEMENTDATA, _fFadeIn, _fFadeOut, _fSpeed)

RECORD_FOR_SCRIPTS_OF(SOUND_ELEMENTDATA, BIND_OBJECT_ELEMENTDATA, _bIs3DSound, _eSoundType)

RECORD_FOR_SCRIPTS_OF(SPIRAL_ELEMENTDATA, BIND_OBJECT_ELEMENTDATA, _eSpiralType, _fAngelSpeed, _fAngleDefault,
                      _fRadiusDefault, _fRadiusSpeed, _fYUpDefault, _fYUpSpeed)

RECORD_FOR_SCRIPTS_OF(SPRITE_ELEMENTDATA, RESOURCE_ELEMENTDATA)

RECORD_FOR_SCRIPTS_OF(TELEPORT_ELEMENTDATA, ELEMENTDATA, _bAutoRotate, _bHideVisible, _eTeleportTarType, _fightedRound,
                      _vOffset)

RECORD_FOR_SCRIPTS_OF(VISIBLE_ELEMENTDATA, ELEMENTDATA, _bShow)

RECORD_FOR_SCRIPTS_OF(WEAPON_ROTATE_ELEMENTDATA, BIND_POSITION_ELEMENTDATA, _fsAutoRotZ, _fsObjectScale,
                      _fsRevolutionAcc, _fsRevolutionRadius, _fsRevolutionSpeed, _fsRotateAcc, _fsRotateSpeed)

RECORD_FOR_SCRIPTS_OF(FLIGHT_SPLINE3D_ELEMLENTDATA, FLIGHT_LINER_ELEMENTDATA)

RECORD_FOR_SCRIPTS_OF(FLIGHT_SPLINE_ELEMLENTDATA, FLIGHT_LINER_ELEMENTDATA, _fAnmplitude, _fCenterPos, _fCricle,
                      _fRotate)

RECORD_FOR_SCRIPTS(ELEMENT_ANIMATION_INFO_DATA, _fAttackTime, _fBegainTime, _uAnim, _uAnimEvent)

RECORD_FOR_SCRIPTS_OF(ElementCombineResource, Resource, GetElementCombineData, GetElementRefResID, RemoveAllCombine,
                      RemoveCombine, RestBindEC, TryCreateEC)

void registerEffectRecords() {
  // The order follows the descriptions above, and each base from this folder comes before the
  // records built on it: ELEMENTSTREAMDATA, then ELEMENTDATA, RESOURCE_ELEMENTDATA,
  // BIND_OBJECT_ELEMENTDATA, and after them the flights. Keep to that when adding a type, and put
  // it both here and among the descriptions. Resource, the base of ElementCombineResource, is not
  // in this list.
  registerRecords<
      ElementType, ELEMENTSTREAMDATA, FrameKeyVector_3DValueData, FrameKeyVector_3DTypeData, FrameKeyElementData,
      ELEMENTCOMBINE_SUB_DATA, ELEMENTCOMBINE_DATA, ElementCombine, ELEMENTDATA, RESOURCE_ELEMENTDATA,
      AFTERIMAGE_ELEMENTDATA, ANIMATION_ELEMENTDATA, ATTACKED_SHAKE_ELEMENTDATA, BIND_OBJECT_ELEMENTDATA,
      BIND_DOUBLE_OBJECT_ELEMENTDATA, BIND_POSITION_ELEMENTDATA, CAMERA_EFFECT_ELEMENTDATA, CHARGE_ELEMENTDATA,
      COLOR_ELEMENTDATA, DISPLAY_DEAD_ELEMENTDATA, DISSOLVE_BIND_OBJECT_ELEMENTDATA, DISSOLVE_BIND_POSTION_ELEMENTDATA,
      DROP_FLY_ELEMENTDATA, DROP_ITEM_ELEMENTDATA, FLIGHT_BASE_ELEMENTDATA, FLIGHT_LINER3D_ELEMENTDATA,
      FLIGHT_LINER_ELEMENTDATA, FLIGHT_LINER_VARY_SPEED_ELEMENTDATA, FLIGHT_SPECIAL_ELEMENTDATA,
      FLIGHT_THROUGH_ELEMENTDATA, FOLLOW_OBJECT_ELEMENTDATA, FOOT_PRINT_ELEMENTDATA, HEAD_TITLE_ELEMENTDATA,
      INVERSE_VISIBLE_ELEMENTDATA, KNOCK_BACK_ELEMENTDATA, LIGHTING_BLOT_ELEMENTDATA, LINK_OBJECT_ELEMENTDATA,
      MOVE_ELEMENTDATA, OBJECT_ROTATE_ELEMENTDATA, OBJECT_SCALE_ELEMENTDATA, OBJECT_TO_OBJECT_ELEMENTDATA,
      OBJECT_TO_POSITION_ELEMENTDATA, POST_EFFECT_ELEMENTDATA, RANDOM_FLY_ELEMENTDATA, SCENE_LIGHTING_ELEMENTDATA,
      SLOWMOTION_ELEMENTDATA, SOUND_ELEMENTDATA, SPIRAL_ELEMENTDATA, SPRITE_ELEMENTDATA, TELEPORT_ELEMENTDATA,
      VISIBLE_ELEMENTDATA, WEAPON_ROTATE_ELEMENTDATA, FLIGHT_SPLINE3D_ELEMLENTDATA, FLIGHT_SPLINE_ELEMLENTDATA,
      ELEMENT_ANIMATION_INFO_DATA, ElementCombineResource>();
}

}  // namespace client
