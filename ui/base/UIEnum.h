// The enumerations of the interface toolkit. Stored views name their members; scripts give their numbers.
//
//   const ePivot pivot = UIEnum::IntToType<ePivot>(number);   // eTopLeft for a number that is no member
#pragma once

#include <cstdint>
#include <type_traits>

#include "core/Enum.h"
#include "core/Platform.h"
#include "platform/registry/types.h"

namespace platform {
// The fixed underlying type lets IntToStyle cast to FontStyle without its members being known
// here.
enum class FontStyle : int32_t;
}

namespace client {

// --- Rectangles, widgets and their places

CLIENT_ENUM(AnchorType, None, Unified, Advanced);
CLIENT_ENUM(eAnchorUpdate, eOnEnable, eOnUpdate, eOnStart);
CLIENT_ENUM(eAspectRatioSource, eFree, eBasedOnWidth, eBasedOnHeight);
// Row by row from the top, so number % 3 is the column and number / 3 the row: eRight is 5, column
// 2 of row 1.
CLIENT_ENUM(ePivot, eTopLeft, eTop, eTopRight, eLeft, eCenter, eRight, eBottomLeft, eBottom, eBottomRight);
// Runs round the edge from the bottom left, with the center last. eTopLeft is 2 here but 0 in
// ePivot, so the numbers of the two can't be exchanged.
CLIENT_ENUM(eSide, eBottomLeft, eLeft, eTopLeft, eTop, eTopRight, eRight, eBottomRight, eBottom, eCenter);
// Up to eBoth the numbers combine as bits, 1 and 2 making 3; from 4 on they don't.
CLIENT_ENUM(eUIStretchStyle, eNone, eHorizontal, eVertical, eBoth, eBasedOnHeight, eFillKeepingRatio,
            eFitInternalKeepingRatio);
CLIENT_ENUM(eScaling, eFlexible, eConstrained, eConstrainedOnMobiles);
CLIENT_ENUM(eRootConstraint, eFit, eFill, eFitWidth, eFitHeight);

// --- Panels

CLIENT_ENUM(eClipping, eNone, eTextureMask, eSoftClip = 3, eConstrainButDontClip);
CLIENT_ENUM(eShadowMode, eNone, eReceive, eCastAndReceive);
CLIENT_ENUM(eUIPanelRenderQueue, eAutomatic, eStartAt, eExplicit);

// --- Sprites

CLIENT_ENUM(eUISpriteType, eSimple, eSliced, eTiled, eFilled, eAdvanced, eMirror, eMirrorSliced);
CLIENT_ENUM(eUISpriteFillDirection, eHorizontal, eVertical, eRadial90, eRadial180, eRadial360);
// eBoth is 3, the bits of eHorizontally (1) and eVertically (2) together.
CLIENT_ENUM(eUISpriteFlip, eNothing, eHorizontally, eVertically, eBoth);
CLIENT_ENUM(eAdvancedType, eAT_Invisible, eAT_Sliced, eAT_Tiled);
CLIENT_ENUM(eCoordinates, ePixels, eTexCoords);

// --- Texts

CLIENT_ENUM(eAlignment, eA_Automatic, eA_Left, eA_Center, eA_Right, eA_Justified);
CLIENT_ENUM(eCrispness, eNever, eOnDesktop, eAlways);
CLIENT_ENUM(eEffect, eNone, eShadow, eOutline, eOutline8, eOutlight);
// Nothing lies between 2 and 255, so IntToType gives eNone for 3 to 254.
CLIENT_ENUM(eLabelModifier, eNone, eToUppercase, eToLowercase, eCustom = 255);
CLIENT_ENUM(eOverflow, eShrinkContent, eClampContent, eResizeFreely, eResizeHeight);
CLIENT_ENUM(eSymbolStyle, eNone, eNormal, eColored);
CLIENT_ENUM(eUITextListStyle, eText, eChat);
CLIENT_ENUM(eInputType, eStandard, eAutoCorrect, ePassword);
CLIENT_ENUM(eKeyboardType, eDefault, eASCIICapable, eNumbersAndPunctuation, eURL, eNumberPad, ePhonePad, eNamePhonePad,
            eEmailAddress);
CLIENT_ENUM(eOnReturnKey, eDefault, eSubmit, eNewLine);
CLIENT_ENUM(eValidation, eNone, eInteger, eFloat, eAlphanumeric, eUsername, eName, eFilename);

// --- Input

CLIENT_ENUM(eUICameraEventType, eWorld_3D, eUI_3D, eWorld_2D, eUI_2D);
CLIENT_ENUM(eProcessEventsIn, eUpdate, eLateUpdate);
CLIENT_ENUM(eControlScheme, eMouse, eTouch, eController);
CLIENT_ENUM(eClickNotification, eNone, eAlways, eBasedOnDelta);
CLIENT_ENUM(eAction, ePressAndClick, eSelect, eAll);
// 0 is eAny and eNone is 4, so an unknown number falls back to eAny.
CLIENT_ENUM(eModifier, eAny, eShift, eControl, eAlt, eNone);
// 1 is vertical and 2 horizontal here, the other way round than in eRestriction.
CLIENT_ENUM(eConstraint, eNone, eVertical, eHorizontal, eExplicit);

// --- Controls

CLIENT_ENUM(eState, eNormal, eHover, ePressed, eDisabled);
CLIENT_ENUM(eUIButtonMessageTrigger, eOnClick, eOnMouseOver, eOnMouseOut, eOnPress, eOnRelease, eOnDoubleClick);
// Agrees with eUIButtonMessageTrigger from 0 to 4 and parts at 5, which is eCustom here and
// eOnDoubleClick there.
CLIENT_ENUM(eUIPlaySoundTrigger, eOnClick, eOnMouseOver, eOnMouseOut, eOnPress, eOnRelease, eCustom, eOnEnable,
            eOnDisable);
CLIENT_ENUM(eFillDirection, eLeftToRight, eRightToLeft, eBottomToTop, eTopToBottom);
CLIENT_ENUM(eUIScrollBarDirection, eHorizontal, eVertical, eUpgraded);
CLIENT_ENUM(eUISliderDirection, eHorizontal, eVertical, eUpgraded);
CLIENT_ENUM(eOpenOn, eClickOrTap, eRightClick, eDoubleClick, eManual);
CLIENT_ENUM(ePositionType, eAuto, eAbove, eBelow);

// --- Lists, scrolling and dragging

CLIENT_ENUM(eArrangement, eHorizontal, eVertical, eCellSnap);
CLIENT_ENUM(eSorting, eNone, eAlphabetic, eHorizontal, eVertical, eCustom);
CLIENT_ENUM(eUITableDirection, eDown, eUp);
CLIENT_ENUM(eMovement, eHorizontal, eVertical, eUnrestricted, eCustom);
CLIENT_ENUM(eDragEffect, eNone, eMomentum, eMomentumAndSpring);
CLIENT_ENUM(eShowCondition, eAlways, eOnlyIfNeeded, eWhenDragging);
CLIENT_ENUM(eRestriction, eNone, eHorizontal, eVertical, ePressAndHold);

// --- Tweens and animations

CLIENT_ENUM(eUITweenerMethod, eLinear, eEaseIn, eEaseOut, eEaseInOut, eBounceIn, eBounceOut);
CLIENT_ENUM(eUITweenerStyle, eOnce, eLoop, ePingPong);
// Numbered apart from the other triggers: eOnPress is 2 and eOnDoubleClick 10, against 3 and 5 in
// eUIButtonMessageTrigger.
CLIENT_ENUM(eTrigger, eOnClick, eOnHover, eOnPress, eOnHoverTrue, eOnHoverFalse, eOnPressTrue, eOnPressFalse,
            eOnActivate, eOnActivateTrue, eOnActivateFalse, eOnDoubleClick, eOnSelect, eOnSelectTrue, eOnSelectFalse,
            eNonAuto);
// Counts on from -1, so eToggle is 0 and eForward 1; an unknown number becomes eToggle.
CLIENT_ENUM(eDirection, eReverse = -1, eToggle, eForward);
CLIENT_ENUM(eEnableCondition, eDoNothing, eEnableThenPlay, eIgnoreDisabledState);
// Shares its numbers with eDirection: -1 goes with reverse and 1 with forward.
CLIENT_ENUM(eDisableCondition, eDisableAfterReverse = -1, eDoNotDisable, eDisableAfterForward);
CLIENT_ENUM(eAnimationLetterOrder, eALO_Forward, eALO_Reverse, eALO_Random);

// --- Bound properties

CLIENT_ENUM(ePropertyBindingDirection, eSourceUpdatesTarget, eTargetUpdatesSource, eBiDirectional);
// eOnStart is 0 here but 2 in eAnchorUpdate. An unknown number becomes eOnStart, with which a
// PropertyBinding copies once and disables itself.
CLIENT_ENUM(eUpdateCondition, eOnStart, eOnUpdate, eOnLateUpdate, eOnFixedUpdate);

namespace UIEnum {

// The member of that number; for every other number the member 0, but eDisableAfterForward for a disable condition.
template <class E>
E IntToType(int32_t value) {
  // A number without a text is no member: 2 for eClipping, which skips from 1 to 3, goes on to the
  // fallback and becomes eNone.
  if (!enumOf<E>().text(value).empty()) return E(value);
  // 0 is a member of eDisableCondition and was returned above as eDoNotDisable; a number such as 5
  // gets here and becomes 1.
  return E(std::is_same_v<E, eDisableCondition> ? int32_t(eDisableCondition::eDisableAfterForward) : 0);
}
template <class E>
int32_t TypeToInt(E member) {
  // Goes through IntToType so that a value outside the members leaves as the fallback's number.
  return IntToType<E>(member);
}
// Normal for a number that is no style.
constexpr FontStyle IntToStyle(int32_t value) { return FontStyle(value >= 0 && value <= 3 ? value : 0); }

}  // namespace UIEnum
}  // namespace client
