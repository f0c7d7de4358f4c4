// What scripts reach by name of a display, as if all of it were its own.
//
//   CommonBridge.ReflectCallInstObj(displays.GetDisplayObject(hero), "ChangeDisplayID", 1003)
#include "components/picking/PickResult.h"
#include "core/Describing.h"
#include "core/Records.h"
#include "objects/animation/AnimationObject.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/tables/DISPLAYCONFIG.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/render/camera.h"

namespace client {

namespace {

// These six lead from a display to one of its parts. They capture nothing, so they can be template
// arguments of openOfPart, which joins each to a member of that part. A part that is to be open to
// scripts needs such a function first.
constexpr auto itsMotion = [](DisplayObjectVx& d) -> DisplayMotion& { return d.motion(); };
constexpr auto itsAnimation = [](DisplayObjectVx& d) -> DisplayAnimation& { return d.animation(); };
constexpr auto itsVisibility = [](DisplayObjectVx& d) -> DisplayVisibility& { return d.visibility(); };
constexpr auto itsAttachments = [](DisplayObjectVx& d) -> DisplayAttachments& { return d.attachments(); };
constexpr auto itsLook = [](DisplayObjectVx& d) -> DisplayLook& { return d.look(); };
constexpr auto itsEquipment = [](DisplayObjectVx& d) -> DisplayEquipment& { return d.equipment(); };

// The display that a script calls this on comes first and receives; the second is the one that is
// copied from. The same holds for the two functions below.
void CopyAttachFeature(DisplayObjectVx& to, DisplayObjectVx& from, bool real) {
  to.attachments().CopyAttachFeature(from, real);
}
void CopyAttachFeatureByInfo(DisplayObjectVx& to, DisplayObjectVx& from) {
  to.attachments().CopyAttachFeatureByInfo(from);
}
void CopyChangePart(DisplayObjectVx& to, DisplayObjectVx& from) { to.equipment().CopyChangePart(from); }

}  // namespace

// Opens everything under the one class name: first the display's own members, then those of its
// parts, one macro for each part. A method whose arguments or answer need converting gets a
// function of its own instead of a place in a list.
void DisplayObjectVx::describe(ClassOf<DisplayObjectVx>& c) {
  c.name("DisplayObjectVx");
  // These belong to the display itself, so no part has to be fetched. Fields such as m_dirty stand
  // in the list beside the methods.
  FOR_SCRIPTS(GetDisplayHandle, GetDisplayID, ChangeDisplayID, GetFeatureIDByName, GetObjectHandle, GetEntityHandle,
              IsInited, IsCreated, NeedWaitAnim, GetMVP, GetMergeOver, SetMergeOver, m_bBindDisplay, IsAttachEffectLOD,
              m_dirty, PlayAnim, SetPos, MoveTo, SetAbsoluteSize, SetAbsoluteSizeTo, GetAbsoluteScale, IsInFrustum,
              SetCastOutline, DetachFrom, ChangeDisplayMaterial, SetEquipmentFlash, _GetBoneObject, _GetAttachObject,
              bWillDestroy, DisplayConfig, GetAnimationObject, _GetInnerObject, _GetAttachTransform);
  // The callback is left out: scripts give theirs to PassEvent of their bridge.
  c.msg(
      "FastPassEvent", +[](DisplayObjectVx& display, int32_t event, const Value& extra, const Value&, int32_t useID) {
        // The third argument of a script is taken and dropped, which keeps useID in fourth place:
        // a call with 7, extra, x, 2 passes event 7 and useID 2, with an empty callback in place
        // of x.
        display.animation().FastPassEvent(event, extra, {}, useID);
      });
  // The same method is in the list above with its underscore; scripts can use either name.
  openMember<&DisplayObjectVx::_GetInnerObject>(c, "GetInnerObject");

// The member's own name becomes the script's name: MOTION(GetPos) opens DisplayMotion::GetPos as
// "GetPos". Renaming a C++ member in one of these lists therefore renames it for scripts as well.
#define MOTION(name) openOfPart<itsMotion, &DisplayMotion::name>(c, #name);
  EACH(MOTION, GetPos, GetMapPos, SetPosXYZ, SetHeightOffset, SetMoveSpeed, StopMove, SetDirection, SetEuler,
       SetDirectionXYZ, GetDirection, GetDirectionXYZ, GetRotation, GetVecRotation, RotateTo, RotateByDir,
       RotateByAngle, StopRotate, SetSize, SetSizeXYZ, GetSize, GetAbsoluteSize, GetHeadNameHeight, GetColliderRadius,
       GetColliderPos, GetBoundRadius, GetBoundPos, SetColliderSize, SetVisibleBoundSize);
  // All three answer its way.
  c.msg(
      "Go", +[](DisplayObjectVx& display, Vec3 to, float speed, float rotateTime) {
        return display.motion().Go(to, speed, rotateTime).ToList();
      });
  c.msg(
      "GotoPath", +[](DisplayObjectVx& display, const std::vector<Vec3>& points, float speed, float rotateTime) {
        // Scripts give plain points, so the path is built here, in the order of the list, before
        // the motion gets it.
        DisplayMotion::Path path;
        for (const Vec3& point : points) path.Add(point);
        return display.motion().GotoPath(path, speed, rotateTime).ToList();
      });
  c.msg("GetMovePath", +[](const DisplayObjectVx& display) { return kept::value(display.motion().GetMovePath()); });

// Leading underscores are kept for scripts, as in _UpdateEventToBone.
#define ANIMATION(name) openOfPart<itsAnimation, &DisplayAnimation::name>(c, #name);
  EACH(ANIMATION, SetUseAnimationEventTree, GetAnimationTreeID, SetCurGameState, ReSetEvent, SetRootAnimClip,
       GetAnimationProcess, GetCurAnim, IsPlayAnim, RePlayAnim, StopPlayAnim, GetAnimationLifeByAnimID, GetAnimLifeTime,
       SetAnimationRate, SetAnimationRateByID, SetAnimationRateByName, GetAnimationRate, SetAnimTime, GetAnimTime,
       SetAnimPercent, SetAnimPercentByAnimId, SetAnimPercentByAnimName, SetAnimAutoUpdate, SetAniCullingAlwaysType,
       SetAniCullingBaseType, PassAttach, _UpdateEventToBone, _UpdateBoneAnimTime, _UpdateBoneAnimAutoUpdate,
       _UpdateEventToRef, _UpdateRefAnimTime, _UpdateRefAnimAutoUpdate);

#define VISIBILITY(name) openOfPart<itsVisibility, &DisplayVisibility::name>(c, #name);
  EACH(VISIBILITY, SetShow, IsShow, SetVisible, IsVisibleAndShow, GetDisPlayVisible, IsDisplayReallyShow, IsShowing,
       ResetVisibleCondition, ShieldStrategySetVisible, SetShield, ForceUnShield, SetLayer, SetSortingOrder, ROVMask,
       SetCanPick, SetNeedCollider, EnablePhysicsFeature, SetImprotRenderObjectChild);
  using V = DisplayVisibility;
  // From here on a reader and a writer share one name. Writing bShield ends up in SetShield, which
  // is open as a method too, so both ways have the same effect.
  openOfPart<itsVisibility, &V::bShield, &V::SetShield>(c, "bShield");
  openOfPart<itsVisibility, &V::IsRoot, &V::setIsRoot>(c, "IsRoot");
  openOfPart<itsVisibility, &V::ImportantDisplayObject, &V::setImportantDisplayObject>(c, "ImportantDisplayObject");
  openOfPart<itsVisibility, &V::worldType, &V::setWorldType>(c, "worldType");
  openOfPart<itsVisibility, &V::PickResultObj, &V::setPickResultObj>(c, "PickResultObj");
  openOfPart<itsVisibility, &V::PickWeight, &V::setPickWeight>(c, "PickWeight");
  // The answer has to pass through kept::target before a script gets it, which the macro has no
  // place for.
  c.msg(
      "IsPick",
      +[](DisplayObjectVx& display, const Ray& ray) { return kept::target(display.visibility().IsPick(ray)); });

#define ATTACHMENTS(name) openOfPart<itsAttachments, &DisplayAttachments::name>(c, #name);
  // AttachByInfo and the two copies are not in this list: the first takes a request over and needs
  // one of its own, the others are opened at the end.
  EACH(ATTACHMENTS, DetachObject, DetachObject_Engine, DetachAllObject, SetAttachVisible, SetAttachVisible_Engine,
       SetAttachShow, SetAttachSyn, UpdateAttachSyn, SetPositionOffset, SetScaleOffset, SetRotationOffset,
       SetAttachObjectColor, ResetAttachObjectColor, UpdateAttachObjectColor, AttachTo, AddRefObject, RemoveRefObject,
       DetachAllDis);
  c.msg(
      "AttachByInfo", +[](DisplayObjectVx& display, const Value& info) {
        // Holds the script's request for the length of the call. A value that yields no
        // AttachRequest is answered with false, before anything is made.
        const auto wanted = info.shared<AttachRequest>();
        if (!wanted) return false;
        // AttachByInfo destroys what it gets, so it is given a new request and never the script's,
        // which the script can use again.
        DisplayAttachInfo* request = DisplayAttachInfo::NewEmpty_Engine(wanted->ebone, 0, false, 0);
        // Assigns the AttachRequest part alone, over what NewEmpty_Engine has put there. Whatever
        // DisplayAttachInfo adds to it stays as it was made.
        static_cast<AttachRequest&>(*request) = *wanted;
        return display.attachments().AttachByInfo(request);
      });

#define LOOK(name) openOfPart<itsLook, &DisplayLook::name>(c, #name);
  EACH(LOOK, SetColor, SetVecColor, ResetColor, SetVecColorScale, GetColorScale, UseDefaultColorScale,
       SetSelfFlashLevel, ForceSetAlpha, SetGray, SetXRayView, SetXRayColor, SetCastDistortion, ChangeToRTShader,
       SetPropertyColor, SetPropertyValue, SetPropertyVec, SetMaterialProperty, SetMaterialPropertys, ClearAfterImage,
       DisableShadow, ApplyShadowSetting, RefreshShadow, SetQualityLevel, ForceSetShadowModel, SetFakeShadowSize,
       SetPhotoShadowHeight, GetShadowDirectionAndHeight, SetHeadLightData, SetBillBoardCamera);
  using L = DisplayLook;
  openOfPart<itsLook, &L::CastShadow, &L::setCastShadow>(c, "CastShadow");
  // Reading any of these four does not make an after-image feature, but writing one does; see the
  // getters and setters in DisplayLook.
  openOfPart<itsLook, &L::afterImageEnable, &L::setAfterImageEnable>(c, "afterImageEnable");
  openOfPart<itsLook, &L::afterImageMixColor, &L::setAfterImageMixColor>(c, "afterImageMixColor");
  openOfPart<itsLook, &L::afterImageDuration, &L::setAfterImageDuration>(c, "afterImageDuration");
  openOfPart<itsLook, &L::afterImageInterval, &L::setAfterImageInterval>(c, "afterImageInterval");

#define EQUIPMENT(name) openOfPart<itsEquipment, &DisplayEquipment::name>(c, #name);
  // CheckNeedEquip here and IniteEquip below are private. They can be named because describe is a
  // member of DisplayObjectVx, which DisplayEquipment has as a friend; moved to a free function,
  // this would not compile.
  EACH(EQUIPMENT, ChangeEquipment, ChangeEquipment_Engine, RemoveEquipment, RemoveAllEquipment, SetEquipMaterial,
       SetEquipColor, GetLoadingEquipRes, GetNeededResID, CheckNeedEquip);
  // The equipment answers with a pointer, which is null for a display that was never dressed.
  c.msg(
      "GetLoadedEquipRes",
      +[](DisplayObjectVx& display) { return kept::value(display.equipment().GetLoadedEquipRes()); });
  // Makes the equipment feature if there is none. The reference that IniteEquip returns is
  // dropped, so scripts get no answer.
  c.msg("IniteEquip", +[](DisplayObjectVx& display) { display.equipment().IniteEquip(); });

  c.msg("CopyAttachFeature", &CopyAttachFeature).msg("CopyAttachFeatureByInfo", &CopyAttachFeatureByInfo);
  c.msg("CopyChangePart", &CopyChangePart);
}

}  // namespace client
