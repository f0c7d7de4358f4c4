// What scripts reach by name of the helpers and managers of this folder that have no description of their own.
#include "components/picking/Collider2DQuick.h"
#include "core/Records.h"
#include "platform/base/math.h"
#include "platform/base/text.h"
#include "platform/gfx/material/shader.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/collider.h"
#include "platform/object/component.h"
#include "platform/object/object.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "ui/base/PlumeHelper.h"
#include "ui/base/PlumeMath.h"
#include "ui/base/PlumeTools.h"
#include "ui/controls/MyUISlider.h"
#include "ui/controls/PageComponent.h"
#include "ui/controls/UIButton.h"
#include "ui/events/TouchManager.h"
#include "ui/events/UIGlobaleEventManager.h"
#include "ui/language/UILabelStyleData.h"
#include "ui/language/UILabelStyleManager.h"
#include "ui/lists/items/UIGridPostionTween.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIWidget.h"
#include "ui/sprites/UISprite.h"
#include "ui/text/printer/PlumeText.h"
#include "ui/views/AutoFit.h"
#include "ui/views/PrefabBinder.h"
#include "ui/views/UIUtilsFacade.h"

namespace client {

namespace {

// The four corners that a script gives.
template <class V>
std::array<V, 4> four(const std::vector<V>& points) {
  // Points beyond the fourth are ignored, but fewer are refused, since the next line indexes the
  // vector without a check: 3 points throw, and of 5 the last is dropped.
  if (points.size() < 4) throw OutOfRange("a rectangle has four corners");
  return {points[0], points[1], points[2], points[3]};
}

// What turns a number into a member: Pivot for ePivot.
template <class E>
struct MemberOf {
  MemberOf() = delete;
  static void describe(ClassOf<MemberOf>& c) {
    const std::string& name = enumOf<E>().name;
    const bool nameIsTaken = name == "eAction" || name == "eKeyboardType";
    // Dropping the first letter turns ePivot into Pivot. The two enums flagged above also get a
    // suffix, so eAction becomes ActionFunc and eKeyboardType becomes KeyboardTypeFunc.
    c.name((name.substr(1) + (nameIsTaken ? "Func" : "")).c_str());
    c.fn("IntToType", &UIEnum::IntToType<E>);
    // These two enums also offer the way back from member to number. With if constexpr, TypeToInt
    // is not even instantiated for the others.
    if constexpr (std::is_same_v<E, eDirection> || std::is_same_v<E, eDisableCondition>)
      c.fn("TypeToInt", &UIEnum::TypeToInt<E>);
  }
};
// The fold registers one MemberOf for each enum of the pack, from left to right, so an enum added
// to the list in registerUIHelpers gets its IntToType.
template <class... E>
void registerMembersOf() {
  (registerClass<MemberOf<E>>(), ...);
}

// The members themselves, as numbers.
template <class E>
struct NumbersOf {
  NumbersOf() = delete;
  static void describe(ClassOf<NumbersOf>& c) {
    // The name stays whole here: eUISlideGrowDir keeps its first letter, which MemberOf would cut
    // off.
    c.name(enumOf<E>().name.c_str());
    // Binding by reference matters, because var is given the address of the number in the enum's
    // own list. The address of a loop copy would be dead after its step.
    for (const auto& [name, number] : enumOf<E>().members) c.var(name.c_str(), &number);
  }
};

// IntToStyle is not an instance of the IntToType template, so MemberOf cannot describe it and it
// has a carrier of its own.
struct FontStyleFunc {
  FontStyleFunc() = delete;
  static void describe(ClassOf<FontStyleFunc>& c) { c.name("FontStyleFunc").fn("IntToStyle", &UIEnum::IntToStyle); }
};

}  // namespace

// Gives scripts a short variable for each component type in the array below; its value is the
// type's full name, so a script need not spell out the path.
DESCRIBE(ComponentType) {
  c.name("ComponentType");
  FOR_SCRIPTS(GameObject, Transform, PrefabBinder);
#define UI "Varnel.CommonSystem.UICommon."
#define EXTEND "PlumeExtend."
  // The macros paste a prefix onto the literal that follows, so EXTEND with List.MyUIGrid makes
  // PlumeExtend.List.MyUIGrid. The array is static because var is given addresses into it, which
  // must outlast this call.
  static const std::string types[] = {
      UI "Interaction.UIButton", UI "Internal.UIEventListener", EXTEND "List.MyUIButton", EXTEND "List.MyUIGrid",
      UI "Interaction.UIGrid", UI "UI.UILabel", UI "UI.UISprite", UI "Internal.UIWidget", EXTEND "Label.ChatFaceLabel",
      UI "UI.UIPanel", UI "UI.UITexture", UI "Interaction.UIPlayAnimation", EXTEND "List.MyUISlider",
      "Varnel.CommonSystem.Proxy.UPhysics.BoxCollider2DQuick", EXTEND "List.MyUITable", UI "Tweening.TweenAlpha",
      UI "Tweening.TweenScale", UI "Tweening.TweenPosition", UI "UI.UIInput", EXTEND "List.MyUITab",
      EXTEND "List.MyUIScrollView", UI "UI.UISpriteAnimation", UI "Interaction.UIToggle", EXTEND "List.MyUIScrollBar",
      UI "Interaction.UIButtonScale", EXTEND "List.MyMenuList", EXTEND "Tree.MyTree", "CCore.UI.UIMaterial",
      EXTEND "Guide.FilterScript", UI "Tweening.TweenColor", "CCore.UI.UICenterOnSelect", EXTEND "List.MyUIGridEx",
      EXTEND "Tween.TweenCallback"};
  // The variable's name is the tail of the same string, after its last dot. In
  // PlumeExtend.Tree.MyTree that dot is at index 16, so the name starts at 17 and is MyTree, while
  // the value is the whole string. The tails must differ from one another, as they do now.
  for (const std::string& type : types) c.var(type.data() + type.rfind('.') + 1, &type);
}

// This short form is for helpers whose members can be listed by name alone. Where an argument
// needs converting, an overload must be picked or a member gets a second name, the class has a
// DESCRIBE written out by hand.
HELPER_FOR_SCRIPTS(MyPlumeMath, CalculateRelativeWidgetBounds, CalculateRelativeWidgetBoundsWithTimes)

HELPER_FOR_SCRIPTS(PlumeHelper, s_DefaultShaderID, s_DefaultShaderT2ID, s_DefaultPhotoShaderID, IS_DEBUG, Plume_FINISH,
                   Plume_TYPE_GAMEOBJECT, Plume_TYPE_SCRIPT, Plume_TYPE_TRANSFORM, Plume_TYPE_BOXCOLLIDER,
                   Plume_TYPE_AUDIOSOURCE, Plume_TYPE_CAMERA, Plume_TYPE_ANIMATOR, Plume_TYPE_ANIMATION,
                   Plume_TYPE_PARTICLESYSTEM, Plume_TYPE_MES33201HFILTER, Plume_TYPE_MESHRENDER, DefaultShader,
                   DefaultPhotoShader, GetShaderByName)

DESCRIBE(PlumeMath) {
  using M = client::PlumeMath;
  c.name("PlumeMath");
  // A script passes the character as a string. Only a string of exactly one byte is used; an empty
  // or longer one, and so also a character beyond ASCII in UTF-8, goes in as character 0.
  c.fn(
      "HexToDecimal", +[](const std::string& character) {
        return M::HexToDecimal(character.size() == 1 ? char32_t(character[0]) : 0);
      });
  // Scripts have lists of any length where the calculation takes an array of four, so four
  // converts the points here and in the next function, and throws when there are too few.
  c.fn(
      "DistanceToRectangle",
      +[](const std::vector<Vec2>& points, Vec2 at) { return M::DistanceToRectangle(four<Vec2>(points), at); });
  c.fn(
      "DistanceToRectangleCam", +[](const std::vector<Vec3>& points, Vec2 at, const Camera& camera) {
        return M::DistanceToRectangleCam(four<Vec3>(points), at, camera);
      });
  FOR_SCRIPTS(Lerp, ClampIndex, RepeatIndex, WrapAngle, Wrap01, RotateTowards, DecimalToHex8, DecimalToHex24,
              DecimalToHex32, ColorToInt, IntToColor, HexToColor, IntToBinary, ConvertToPixels, ConvertToTexCoords,
              MakePixelPerfect, MakePixelPerfectWH, ConstrainRect, CalculateAbsoluteWidgetBounds,
              CalculateRelativeWidgetBounds, CalculateRelativeWidgetBoundConsider,
              CalculateRelativeWidgetBoundsTransform, SpringLerpStrength, SpringLerpFloat, SpringLerpVec2,
              SpringLerpVec3, SpringLerpQua, DistancePointToLineSegment, GetPivotOffset, GetPivot, MoveRect, MoveWidget,
              ResizeWidgetMinMax, ResizeWidgetMin, AdjustWidgetMinMax, AdjustWidgetMin, AdjustWidget, AdjustByDPI,
              ScreenToPixels, ScreenToParentPixels, WorldToLocalPointAllCamRelative, OverlayPositionAllCam,
              OverlayPositionWorldCam, OverlayPosition);
}

DESCRIBE(PlumeTools) {
  using M = client::PlumeTools;
  // The clipboard is opened with a getter and a setter, fileAccess with a getter alone that
  // answers true. The plus sign turns the lambda into a plain function pointer.
  c.name("PlumeTools").open("clipboard", &M::clipboard, &M::setClipboard).open("fileAccess", +[] { return true; });
  c.fn("EncodeColor", &PlumeText::EncodeColor24);
  // The text becomes UTF-16 before it is parsed while the offset is passed on as it is, so the
  // offset counts UTF-16 units and not bytes. After a single é the next character is at 1,
  // although it is the third byte of the UTF-8 text.
  c.fn(
      "ParseColor",
      +[](const std::string& text, uint32_t offset) { return PlumeText::ParseColor24(toUtf16(text), offset); });
  // StripSymbols is overloaded, so the cast picks the form that takes a string_view and returns a
  // string.
  c.fn("StripSymbols", static_cast<std::string (*)(std::string_view)>(&PlumeText::StripSymbols));
  c.fn("GammaToLinearSpace", +[](const Color& color) { return color; });  // colours are drawn as they are
  c.fn(
      "NormalizeWidgetDepthsList", +[](const std::vector<Ref<UIWidget>>& widgets) {
        std::vector<UIWidget*> all;
        // Empty references are left out and the order is kept, so a list of a, none, b is handed
        // on as a, b and the function gets no null pointers from here.
        for (const Ref<UIWidget>& widget : widgets)
          if (widget) all.push_back(widget.get());
        M::NormalizeWidgetDepthsList(std::move(all));
      });
  FOR_SCRIPTS(AddChildStepLayer, AddChildPrefab, AddSprite, DestroyChildren, DestroyImmediate, GetRoot, IsChild,
              SetLayer, SetChildLayer, Destroy, ActivateCompatibility, Activate, Deactivate, SetActiveSelf,
              SetActiveCompatiblity, SetActive, SetActiveChildren, CallCreatePanel, GetActiveBehaviour, IsActive,
              GetActiveGameObject, MarkParentAsChanged, CalculateRaycastDepth, CalculateNextDepth,
              CalculateNextDepthIgnoreCollider, AdjustDepth, BringForward, PushBack, NormalizeDepths,
              NormalizeWidgetDepths, NormalizeWidgetDepthsGo, NormalizePanelDepths, AddWidgetColliderConsider,
              AddWidgetCollider, UpdateWidgetColliderConsider, UpdateWidgetCollider, UpdateWidgetBoxCollider2DQuick,
              UpdateWidgetColliderBox, UpdateWidgetColliderBox2D, FindCameraForLayer, GetScreenSize, FitOnScreen,
              FitOnScreenCenter, FitOnScreenPos, Round, MakePixelPerfect, CreateUI, CreateUIRoot, ApplyPMA, Save, Load,
              GetHierarchy, GetTypeNameByObj, GetFuncName, GetSides, GetSidesDepth, GetSidesRelative,
              GetSidesDepthRelative, GetWorldCorners, GetWorldCornersDepth, GetWorldCornersRelative,
              GetWorldCornersDepthRelative);
}

DESCRIBE(PrefabBinderGlobal) {
  using M = client::PrefabBinderGlobal;
  c.name("PrefabBinderGlobal");
  FOR_SCRIPTS(GetResNameByFatherId, GetGameObject, GetBinderByFindId, IsComponentExist, CheckPrefabExist,
              s_fatherIdToName);
  // The cast picks the overload that takes a SceneObject; a bare name in the list above could not
  // tell the overloads apart.
  c.fn("GetParentBinderRoot", static_cast<PrefabBinder* (*)(const SceneObject&)>(&M::GetParentBinderRoot));
}

DESCRIBE(TouchManager) {
  c.name("TouchManager").open("Inst", &Inst);
  FOR_SCRIPTS(UnRegTouchState, AddMutilTouchHandler, RemoveMutilTouchHandler, ClearMutilTouchHandler,
              AddMutilTouchMoveHandler, RemoveMutilTouchMoveHandler, ClearMutilTouchMoveHandler,
              AddMutilTouchStationaryHandler, RemoveMutilTouchStationaryHandler, ClearMutilTouchStationaryHandler,
              AddMutilTouchOneEndHandler, RemoveMutilTouchOneEndHandler, ClearMutilTouchOneEndHandler,
              AddMutilTouchEndHandler, RemoveMutilTouchEndHandler, ClearMutilTouchEndHandler, GetFingerPos,
              GetFingerPrecessPos, GetFingerFrameDelta, GetFingerTotalDelta, GetFingerTotalDPrecessTime, IsTouched,
              IsAnyTouched, GetTouchCount, GetLastClickPos, PassTouchMessage, SetLastHitUI, IsLastHitUI,
              GetFingerIDkPathPots, GetAllFingerSteps, GetFingerIDSteps);
  // A second name for GetFingerPos, which is in the list above too. A change to that method
  // therefore shows under both names.
  c.fn("GetFingerCurrentPos", onInst<&client::TouchManager::GetFingerPos>);
}

HELPER_FOR_SCRIPTS(UIGlobaleEventManager, CallOnButtonItemPress)

HELPER_FOR_SCRIPTS(UIGridPostionTween, MAX_COUNT)

HELPER_FOR_SCRIPTS(UILabelStyleMainData, s_curVersion)

DESCRIBE(UILabelStyleManager) {
  c.name("UILabelStyleManager");
  FOR_SCRIPTS(ContainsStyle, ApplyUILabelStyle, GetNodePath, GetStringHashCode, GetNewLabelHashCode, GetLabelHashCode,
              IsNeedCollectNode, AddStyleDataToSysData, EnabelSaveToStyleData, RemoveStyleDataToSysData,
              GetJsonLanguagePath, ReadDataFromJsonPath, ReadDataFromJson, SaveDataToJson);
  // Likewise a second name, here for ContainsStyle.
  c.fn("ContainsStyleDataToSysData", &client::UILabelStyleManager::ContainsStyle);
}

HELPER_FOR_SCRIPTS(UILabelStyleSysData, ReadFromJson)

HELPER_FOR_SCRIPTS(UIToolUtil, GetTransformBounds)

HELPER_FOR_SCRIPTS(ePageComponentEvent, PageUpdateEvent)

void registerUIHelpers() {
  // Each name described above with DESCRIBE or HELPER_FOR_SCRIPTS stands in this list once. A new
  // description needs its entry here too, for this is where they are registered.
  registerStandIns<ComponentType, MyPlumeMath, PlumeHelper, PlumeMath, PlumeTools, PrefabBinderGlobal, TouchManager,
                   UIGlobaleEventManager, UIGridPostionTween, UILabelStyleMainData, UILabelStyleManager,
                   UILabelStyleSysData, UIToolUtil, ePageComponentEvent>();
  registerClass<FontStyleFunc>();
  // These three enums are offered as named numbers, so a script reads a member directly instead of
  // turning a number into one.
  registerClass<NumbersOf<eUIPositionFacadeType>>();
  registerClass<NumbersOf<eUISlideGrowDir>>();
  registerClass<NumbersOf<eUISlideShowType>>();
  // For these enums a script calls IntToType on the shortened name, such as Pivot. None of the
  // three enums above is in this list, so each is registered in one form only.
  registerMembersOf<eAction, eAdvancedType, eAlignment, eAnchorUpdate, eAnimationLetterOrder, eArrangement,
                    eAspectRatioSource, eClickNotification, eClipping, eConstraint, eControlScheme, eCoordinates,
                    eCrispness, eDirection, eDisableCondition, eDragEffect, eEffect, eEnableCondition, eFillDirection,
                    eInputType, eKeyboardType, eLabelModifier, eModifier, eMovement, eOnReturnKey, eOpenOn, eOverflow,
                    ePivot, ePositionType, eProcessEventsIn, ePropertyBindingDirection, eRestriction, eRootConstraint,
                    eScaling, eShadowMode, eShowCondition, eSide, eSorting, eState, eSymbolStyle, eTrigger,
                    eUIButtonMessageTrigger, eUICameraEventType, eUIPanelRenderQueue, eUIPlaySoundTrigger,
                    eUIScrollBarDirection, eUISliderDirection, eUISpriteFillDirection, eUISpriteFlip, eUISpriteType,
                    eUIStretchStyle, eUITableDirection, eUITextListStyle, eUITweenerMethod, eUITweenerStyle,
                    eUpdateCondition, eValidation>();
}

}  // namespace client
