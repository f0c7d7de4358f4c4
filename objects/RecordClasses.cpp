// What scripts see of the records and objects of this folder that they are given.
#include "components/GameObjectOption.h"
#include "components/picking/ColliderShapeParams.h"
#include "core/Describing.h"
#include "core/Records.h"
#include "objects/animation/AnimationEventNode.h"
#include "objects/animation/AnimationObject.h"
#include "objects/animation/ConcomitantEffect.h"
#include "objects/animation/ConcomitantEffectData.h"
#include "objects/animation/ModelObject.h"
#include "objects/animation/VrnAnimationEvent.h"
#include "objects/displays/DisplayAttachInfo.h"
#include "objects/displays/EmptyDisplayObject.h"
#include "objects/drops/DPBackground.h"
#include "objects/engine/DynamicObject.h"
#include "objects/engine/EffectObject.h"
#include "objects/engine/EngineObject.h"
#include "objects/engine/ObjectBaseInfo.h"
#include "objects/engine/ObjectWrapper.h"
#include "objects/engine/StaticObject.h"
#include "objects/equipment/DisplayEquipmentMerge.h"
#include "objects/equipment/PlayerColorScript.h"
#include "objects/flat/AnimationObject2D.h"
#include "objects/flat/BallObject2D.h"
#include "objects/flat/EffectObject2D.h"
#include "objects/flat/PlanarObject.h"
#include "objects/flat/SpriteObject2D.h"
#include "objects/flat/SpriteResource.h"
#include "objects/floating/FloatStringResource.h"
#include "objects/floating/Image3DElements.h"
#include "objects/floating/Image3DPanel.h"
#include "objects/floating/Image3DText.h"
#include "objects/photo/PhotoStageBase.h"
#include "objects/photo/PhotoStageCsv.h"
#include "objects/photo/PhotoStages.h"
#include "objects/sound/EngineSound.h"
#include "objects/sound/SoundCollection.h"
#include "objects/sound/SoundObject.h"
#include "objects/sound/SoundParam.h"
#include "objects/sound/VarnelAudioSourceBase.h"
#include "objects/tables/CutSceneCsv.h"
#include "objects/tables/DISPLAYCONFIG.h"
#include "objects/tables/DisplayConfigCsv.h"
#include "objects/tables/FeatureCsv.h"
#include "objects/tables/ObjectAnimationResidCsv.h"
#include "objects/tables/Scene2DCsv.h"
#include "objects/tables/VirtualPointCsv.h"
#include "objects/video/VideoObject.h"

namespace client {

// Tells scripts which members of the object, table, sound and animation records they may use. A
// description names a class, its base or none, and the members by name. Where the C++ form doesn't
// suit a script, a small function stands between: it turns an out-parameter into an optional
// result, copies a list, or answers for a part that isn't there. Descriptions build on their base,
// so what stands under ObjectWrapper serves the moving, animated and flat objects too.
// registerObjectRecords at the end hands the classes over and has to name each new one.
RECORD_FOR_SCRIPTS_OF(EngineObject, LeakTracker, GetObjectBaseInfo, GetObjectHandle, GetObjectType, GetResType,
                      GetWorldType, IsDestroyed, IsInited, IsNeedShowShadow, IsShow, IsStaticObject, NeedAutoUpdate,
                      PositionDirty, SetHeightOffset, SetPos, SetPosXY, SetPosXZ)

DESCRIBE_RECORD(ObjectWrapper, EngineObject) {
  using O = ObjectWrapper;
  // The base of the engine objects below, static and dynamic. What is added here reaches all of
  // them, so a name that fits only one kind belongs in that kind's own description.
  c.name("ObjectWrapper");
  // Members that can be handed on as they are. m_bDeepPick is among them, and is the same flag
  // that DeepPick and DeelPick reach further down.
  FOR_SCRIPTS(ResetInitNum, CanInst, ForceSetAlpha, GetBone, GetBoneMap, GetCastDistortion, GetCastGray, GetCastShadow,
              GetColorScale, GetDirectionXYZ, GetFaceNum, GetLogicSize, GetName, GetObject, GetPick, GetPickResult,
              GetPos, GetProcess, GetResID, GetRotate, GetScale, GetVecRotate, GetVertexNum, GetYDirection,
              ImportObjectWrapper, IsActive, IsCopyObject, IsNeedShow, IsShield, IsShowing, IsVisible, RemoveBone,
              ResetColor, SetActive, SetCastDistortion, SetCastGray, SetCastOutline, SetCastShadow, SetCollider,
              SetColliderSize, SetCullLayer, SetDelay, SetDirection, SetEuler, SetFlashLevel, SetImportObjectWrapper,
              SetLayer, SetLogicSize, SetLogicSizeXYZ, SetMaterialProperty, SetNeedShow, SetPick, SetRot, SetScale,
              SetScaleXYZ, SetShield, SetSortingOrder, SetVecColor, SetVecColorScale, SetVisible, SetWorldType,
              SetXRayColor, UpdateAngle, UpdateHeight, UpdateShowState, UseDefaultColorScale, UseDefaultResource,
              m_bDeepPick)
  c.msg("IsSleep", +[](const O& object) { return object.state() == ObjectState::Sleeping; });
  // It wakes up for its next owner only.
  c.msg(
      "SetDeepSleep", +[](O& object, bool sleep) {
        // False is let through without an error and changes nothing, so a script can't wake an
        // object this way.
        if (sleep) object.SetDeepSleep();
      });
  // GetPosValue is a second name for GetPos, which stands in the list above. The world position
  // has only the name given here.
  c.msg("GetPosValue", &O::GetPos).msg("GetWorldPosValue", &O::GetWorldPos);
  c.msg(
      "GetBonePos", +[](const O& object, eBoneName bone, bool world) {
        // The method fills `pos` and tells by its result whether it could. Scripts get the
        // position itself or none, so an unfilled one can't be taken for a real place.
        Vec3 pos;
        return object.GetBonePos(bone, world, pos) ? std::optional(pos) : std::nullopt;
      });
  c.msg(
      "GetModelWorldBonePos", +[](O& object, eBoneName bone, bool world) {
        // Turned into a position or none in the same way. The object isn't const here, unlike in
        // GetBonePos.
        Vec3 pos;
        return object.GetModelWorldBonePos(bone, world, pos) ? std::optional(pos) : std::nullopt;
      });
  // The last are its position, size and turn, or none.
  c.msg(
      "AddBone", +[](O& object, eBoneName bone, Transform* parent, const std::vector<Vec3>& offsets) {
        // It takes all three or none: with two vectors given, both are dropped and the default
        // BoneOffsets is used; with four, the last is ignored. The order is fixed, as they are
        // told apart by their place alone.
        return object.AddBone(bone, parent,
                              offsets.size() < 3 ? BoneOffsets() : BoneOffsets{offsets[0], offsets[1], offsets[2]});
      });
  // Each of these has a getter and a setter, so scripts use them like fields while the object
  // still learns of a change through its setter.
  c.open("UpdateScale", &O::UpdateScale, &O::setUpdateScale).open("ROVMask", &O::ROVMask, &O::setROVMask);
  c.open("PickWeight", &O::PickWeight, &O::setPickWeight);
  c.open("PickResultObj", &O::PickResultObj, &O::setPickResultObj);
  // One flag: the first name is for reading it, the second for setting it.
  for (const char* name : {"DeepPick", "DeelPick"})
    c.open(
        name, +[](O& object) { return object.m_bDeepPick; }, +[](O& object, bool deep) { object.m_bDeepPick = deep; });
}

DESCRIBE_RECORD(DynamicObject, ObjectWrapper) {
  // Adds moving, turning, scaling and parenting to what every ObjectWrapper offers.
  c.name("DynamicObject");
  // The STATE_ names are values, not calls; they stand beside SetMoveTransformState, so scripts
  // needn't write bare numbers.
  FOR_SCRIPTS(STATE_MOVING, STATE_SCALING, STATE_ROTATING, STATE_MULPOINTMOVING, calcAngle, GetAnimPercent, GetAnimTime,
              GetMovePath, GetRes, HasParent, MoveTo, Ray, RemoveListener, RotateByDir, RotateTo, RotateToPos, SacleTo,
              SetAnimPercent, SetAnimTime, SetMoveSpeed, SetMoveTransformState, SetParent, SetParentEntityHandle,
              StopImp, StopMove, UpdateWarpData)
  c.msg(
      "Go", +[](DynamicObject& object, const std::vector<Vec3>& path, float speed, float rotateTime) {
        // The span only looks at the script's list and owns nothing. What the walk needs after
        // this call has to be the object's own copy.
        object.Go(std::span(path), speed, rotateTime);
      });
}

DESCRIBE_RECORD(AnimationObject, DynamicObject) {
  using A = AnimationObject;
  // The figures with animations. ModelObject, AnimationObject2D and MinDynamicObject2D build on
  // this one and get its names as well.
  c.name("AnimationObject");
  // Many calls come in two forms, by the animation's name or by its number, such as HasAnimation
  // and HasAnimationByID. The two that need their arguments or result adapted follow below.
  FOR_SCRIPTS(AddAnimation, AddSkeletonAnimation, AnimLoaded, GetAnimationCSV, GetAnimTimeByAnimId,
              GetAnimationClipLifeByAnimID, GetAnimationEventTree, GetAnimationID, GetAnimationLifeByAnimID,
              GetAnimationProcess, GetAnimationResID, GetAnimationResourceState, GetCurAni, GetCurAniRate,
              GetCurGameState, GetCurrentAnimId, GetDefaultAnim, HasAnimation, HasAnimationByID, IsAnimStarted,
              IsAnimationProtected, IsPlayAnimation, LastAminEventPlayed, NeedSetTree, QuestAnimation,
              QuestAnimationByAnimID, ReSetEvent, ReplayCurrentAnimId, ResetAnim, ResetAnimation,
              SetAniCullingAlwaysType, SetAniCullingBaseType, SetAnimAutoUpdate, SetAnimPercentByAnimId,
              SetAnimPercentByAnimName, SetAnimationRate, SetAnimationRateByID, SetAnimationTree, SetCurGameState,
              SetDefaultAnimName, SetRootAnimClip, SetUseAnimationEventTree, StopAnim)
  // These two always answer false.
  c.msg(
      "PlayAnimationFade", +[](A& object, int32_t id, float fade, bool force, float offset) {
        // The answer is fixed here, so a script can't learn from it whether the animation started;
        // it has to ask, for instance, IsPlayAnimation.
        object.PlayAnimationFade(id, fade, force, offset);
        return false;
      });
  c.msg(
      "PlayAnimationQueued", +[](A& object, const std::vector<int32_t>& list, float fade, bool force) {
        // The queue is handed over as a shared copy. The object may hold it after this call, and a
        // later change to the script's own list doesn't reach it.
        object.PlayAnimationQueued(std::make_shared<std::vector<int32_t>>(list), fade, force);
        return false;
      });
  // A script that keeps the walk keeps its figure, too.
  c.open(
      "AnimEvent", +[](A& object) -> std::shared_ptr<VrnAnimationEvent> {
        // None when the object has no such walk; without this check the script would be given a
        // pointer to nothing that looks like a valid one.
        if (!object.AnimEvent()) return nullptr;
        // The pair holds one share of the figure and one of the walk, so both live as long as the
        // pair does.
        const auto both =
            std::make_shared<std::pair<std::shared_ptr<EngineObject>, std::shared_ptr<VrnAnimationEvent>>>(
                object.shared_from_this(), object.AnimEvent());
        // This shared pointer points at the walk but counts for the pair. While the script holds
        // it neither part is deleted; when it lets go, the pair ends and gives back both shares.
        return {both, both->second.get()};
      });
}

DESCRIBE_RECORD(AnimationObject2D, AnimationObject) {
  using A = AnimationObject2D;
  // Adds the tie between a leader and its followers. All ways to make it go through `link`, so the
  // same rules hold whichever side the script starts from.
  c.name("AnimationObject2D").open("NeedRotation", &A::NeedRotation, &A::setNeedRotation);
  FOR_SCRIPTS(IsPlaying, RemoveAllFollower)
  // What a script holds, or none.
  static constexpr auto held = [](const Value& value) {
    // The cast itself checks nothing; it relies on the class info given to programObjectFrom. The
    // result is a bare pointer that keeps nothing alive, so it is used within the call, while the
    // script's value is still there.
    return static_cast<A*>(
        platform::detail::programObjectFrom(value, platform::ClassOf<platform::Outside<A>>::info).get());
  };
  // It may have been deleted meanwhile.
  static constexpr auto link = [](A* follower, A* leader) {
    // Only the follower is required. This comes first because the next line already asks it
    // whether it is destroyed.
    if (!follower) throw NullReference("there is no follower");
    // If either of them is destroyed, the tie stays as it was and no error is raised. A leader of
    // none is allowed and passed on, which leaves the follower without a manager.
    if (!follower->IsDestroyed() && !(leader && leader->IsDestroyed())) follower->SetManager(leader);
  };
  // The object is the follower here, so none for the leader sets it free. `link` and `held` are
  // static constexpr because a function with a plus sign before it becomes a plain function
  // pointer and can't capture anything.
  c.msg("SetManager", +[](A& object, const Value& leader) { link(&object, held(leader)); });
  // The same tie from the other side: here the object leads. None for the follower raises
  // NullReference, while SetManager accepts none for its leader.
  c.msg("AddFollower", +[](A& object, const Value& follower) { link(held(follower), &object); });
  c.msg(
      "RemoveFollower", +[](A& object, const Value& follower) {
        // None is passed over without an error, unlike in AddFollower. Whether the follower is
        // destroyed isn't asked, so one that is can still be taken off the list.
        if (A* one = held(follower)) object.RemoveFollower(*one);
      });
  c.msg(
      "SetSortingOrders", +[](A& object, const std::optional<std::vector<int32_t>>& orders) {
        // No list and an empty list are different things: the first arrives as a null pointer, the
        // second as a pointer to a vector without entries.
        object.SetSortingOrders(orders ? &*orders : nullptr);
      });
}

// Has no names of its own. It is still described, so that scripts given such an object find the
// members of ObjectWrapper on it; the same goes for the other records here that list only a class
// and its base.
RECORD_FOR_SCRIPTS_OF(StaticObject, ObjectWrapper)

RECORD_FOR_SCRIPTS_OF(ModelObject, AnimationObject)

DESCRIBE_RECORD(EffectObject, DynamicObject) {
  c.name("EffectObject");
  // Of all its parts; the node and the last aren't used.
  c.msg(
      "UpdateAnimatorSpeed", +[](EffectObject& effect, SceneObject*, float speed, bool) {
        // An effect without options is left as it is. The node and the flag stay in the signature
        // so that calls which pass all of them still fit.
        if (GameObjectOption* option = effect.GetOption()) EffectObject::UpdateAnimatorSpeed(*option, speed);
      });
}

RECORD_FOR_SCRIPTS_OF(EffectObject2D, AnimationObject2D)

RECORD_FOR_SCRIPTS_OF(SoundObject, DynamicObject, SetVolumeScale, Start)

DESCRIBE_RECORD(VideoObject, DynamicObject) {
  using V = VideoObject;
  // Every call asks for the player again, as it may be missing at one moment and there at the
  // next.
  c.name("VideoObject");
  // Without its player it answers false and 0, and what it is told does nothing.
  c.msg("Play", +[](V& v) { v.Player() ? v.Player()->play() : void(); });
  // Both sides of the choice must have the same type, so the side without a player is an empty
  // void expression.
  c.msg("Pause", +[](V& v) { v.Player() ? v.Player()->pause() : void(); });
  c.msg("Stop", +[](V& v) { v.Player() ? v.Player()->stop() : void(); });
  // The player is asked only when there is one; the order of the two halves matters.
  c.open("IsPlaying", +[](V& v) { return v.Player() && v.Player()->playing(); });
// Makes a property from a field of the player. Without a player, reading gives the empty value of
// the field's own type, false for a flag and 0 for a number, and writing is dropped.
#define OF_PLAYER(name, member)                                                                      \
  c.open(                                                                                            \
      name, +[](V& v) { return v.Player() ? v.Player()->member : decltype(VideoPlayer::member)(); }, \
      +[](V& v, decltype(VideoPlayer::member) value) {                                               \
        if (v.Player()) v.Player()->member = value;                                                  \
      });
  // Nothing is remembered for later: a Volume of 0.5 set while there is no player isn't given to
  // the one that comes afterwards, so scripts have to set it again.
  OF_PLAYER("IsLooping", looping) OF_PLAYER("IsMute", mute) OF_PLAYER("Volume", volume)
}

RECORD_FOR_SCRIPTS_OF(SpriteObject2D, AnimationObject2D, GetFootTransform, s_DirNames, s_footNodeName)

RECORD_FOR_SCRIPTS_OF(BallObject2D, AnimationObject2D)

RECORD_FOR_SCRIPTS_OF(SkeletonObject2D, BallObject2D)

RECORD_FOR_SCRIPTS_OF(MinDynamicObject2D, AnimationObject)

RECORD_FOR_SCRIPTS_OF(EmptyDisplayObject, LeakTracker, AttachDisplayObject, AttachObject, DetachObject, GetHandle,
                      IsShow, RemoveAttachedDisplayObject, SetDir, SetFirstAttachTransform, SetPosition, SetShow,
                      SetSize, SetWorld)

RECORD_FOR_SCRIPTS_OF(ObjectBaseInfo, LeakTracker, m_ColliderParams, m_UserObject, m_UserObject1, m_XRayColor,
                      m_bActive, m_bAutoStart, m_bAutoUpdate, m_bCanPick, m_bCastGray, m_bCastShadow, m_bEquiped,
                      m_bFullObject, m_bIsSwitchMesh, m_bNeedCollider, m_bNeedDelay, m_bNeedShow, m_bNeedWaitAnim,
                      m_bReceShadow, m_bShield, m_bStatic, m_bTransparent, m_bUseAnimTree, m_bUseDefaultModel,
                      m_bVisbile, m_eCulllayer, m_eObjectType, m_eResType, m_elayer, m_fAlpha, m_mergeData, m_nAnimTree,
                      m_nDelayMax, m_nDelayMin, m_nLightIndex0, m_nLightIndex1, m_nSortingOrder, m_nUseID, m_nVersion,
                      m_physicBoundMax, m_physicBoundMin, m_sortingLayer, m_soundGroup, m_strName, m_strResName,
                      m_uDownWeigth, m_uMatId, m_uROV, m_uResID, m_uShaderID, m_uUserData, m_uUserData1, m_userData,
                      m_vColor, m_vColorScale, m_vLightMapInfos, m_vPos, m_vRotate, m_vScale, m_vScaledColor,
                      m_vWorldPos, m_visibleBoundMax, m_visibleBoundMin, m_worldType)

DESCRIBE_RECORD(DISPLAYCONFIG, void) {
  // One row of the display table. The base is void, so it has just the members listed here.
  c.name("DISPLAYCONFIG");
  // Constants and helper functions first, then the fields of the row, which begin with an
  // underscore. Only toStringEx is left out of the list, since its flags need changing first.
  FOR_SCRIPTS(SIGN_SORTINGORDER, SIGN_ATTACHID, SIGN_ATTACHID_LEN, s_strDefaultShow, s_strDefaultHide, s_strDefaultSyn,
              s_strDefaultIndepend, UseDefaultBoundingBox, UseDefaultPhysicBoundingBox, StringToEquipName,
              StringToEquipID, EquipToString, ListToString, _Vector3ToString, _OffsetToString, BoundingDataToString,
              GetAttachShow, GetAttachSyn, GetResUsedByDisplay, GetSortingOrders, IsValidBoundingBox,
              IsValidPhysicBoundingBox, MakeShow, SetAttachShow, SetAttachSyn, SetColliderMinMax, SetColliderSize,
              SetSortingOrderByDir, SetVisibleSize, UpdateBoundingBox, _SortingOrderToString, _bNeedShadow,
              _fBoundRadius, _fNameHeight, _fOffHeight, _fPhysicBoundRadius, _fR, _fShadowSize, _fSize, _idxBody,
              _idxHand, _idxHelmet, _idxLeg, _idxShoes, _mapDefaultDisplay, _mapDefaultDisplayN, _mapOffsets,
              _nAnimTree, _nLightType, _sResName, _strBody, _strBoundingBox, _strClass, _strHand, _strHelmet, _strInfo,
              _strLeg, _strShoes, _uBodyMaterial, _uID, _uResID, _vBoundCenter, _vBoundMax, _vBoundMin,
              _vPhysicBoundCenter, _vPhysicBoundMax, _vPhysicBoundMin)
  c.fn(
      "toStringEx", +[](const std::vector<int32_t>& ids, const std::optional<ValueList>& flags) {
        // The vector is built here because scripts send a list of loose values, and the function
        // wants a pointer to bools.
        std::vector<bool> all;
        // Any number but 0 counts as true: 1, 0, 2 become true, false, true. Without flags the
        // loop walks an empty list and adds nothing.
        for (const Value& flag : flags.value_or(ValueList())) all.push_back(flag.number() != 0);
        // Null says that no flags were given, which an empty list doesn't. The number of flags
        // isn't compared with that of the ids here.
        return DISPLAYCONFIG::toStringEx(ids, flags ? &all : nullptr);
      });
}

// RECORD_FOR_SCRIPTS is for a record without a base; the form ending in _OF takes the base as its
// second name, and gets the members of that one too.
RECORD_FOR_SCRIPTS(VIRTUALPOINT, Index2BoneName, BoneName2Index, FromString, GetOriginEuler, GetOriginPosition,
                   GetValidCount, IsPositionEnabled, IsRotationEnabled, IsValid, _uID)

RECORD_FOR_SCRIPTS(OBJECTANIMTION, IDX_OBJECT_ANIMATION_STAND, IDX_OBJECT_ANIMATION_RUN, IDX_OBJECT_ANIMATION_FLYIDLE,
                   IDX_OBJECT_ANIMATION_FLYRUN, IDX_OBJECT_ANIMATION_EMPTYHANDRUN, ToString, _listID, _strDesc, _uID)

RECORD_FOR_SCRIPTS(CUTSCENEINFO, cutSceneName, resID, totalResSize, totalTime)

RECORD_FOR_SCRIPTS(SCENE2DINFOCSV, resId, resName)

RECORD_FOR_SCRIPTS(FLOATSTRING_STRUCT, strEffectName, strResName)

RECORD_FOR_SCRIPTS(PhotoStageBase, IsActive, ResetDisplay, SetRotate, SetRotate_IgnoreDefaultYRot, TargetHeight,
                   TargetWidth, UseBackground)

RECORD_FOR_SCRIPTS_OF(RenderTargetPhotoStage, PhotoStageBase, Target)

RECORD_FOR_SCRIPTS_OF(BackRenderPhotoStage, PhotoStageBase)

RECORD_FOR_SCRIPTS(SoundCollection, GetEvent, m_soundDataList)

RECORD_FOR_SCRIPTS(SoundData, m_name, m_resID, m_resName, SetName)

DESCRIBE_RECORD(SoundEvent, LeakTracker) {
  // GetSoundData and m_data give the same thing; the first is a call, the second a field.
  c.name("SoundEvent").msg("GetSoundData", +[](SoundEvent& event) { return event.m_data; });
  FOR_SCRIPTS(AcquireEvent, AudioIsLoaded, m_data, PreloadSoundData, ReleaseEvent, UnpreloadSoundData)
}

DESCRIBE_RECORD(EngineSound, LeakTracker) {
  using S = EngineSound;
  // Handle, exr and Loop have no setter here, so scripts can read them but not change them.
  c.name("EngineSound").open("Handle", &S::Handle).open("exr", &S::exr).open("Loop", &S::Loop);
  // _bPause can only be read; to change it a script calls Pause or Resume. Mute and the time line
  // can be set directly.
  c.open("_bPause", &S::_bPause)
      .open("Mute", &S::Mute, &S::setMute)
      .open("SoundTimeLine", &S::SoundTimeLine, &S::setSoundTimeLine);
  // Origin and scale are kept apart, so a script can change one of them without having to know or
  // restore the other.
  c.open("VolumeOrigin", &S::VolumeOrigin, &S::setVolumeOrigin)
      .open("VolumeScale", &S::VolumeScale, &S::setVolumeScale);
  FOR_SCRIPTS(AutoFadeInValue, BindSound, Group, Pause, Resume, Start, Stop)
}

DESCRIBE_RECORD(EngineSound3D, EngineSound) {
  // Only the vector is new; volume, pause and the rest come with EngineSound.
  c.name("EngineSound3D").open("SoundVector", &EngineSound3D::SoundVector, &EngineSound3D::setSoundVector);
}

DESCRIBE_RECORD(SoundParam, LeakTracker) {
  // What a sound is to be started with. The names come in two groups, and only those of the first
  // are members of the class.
  c.name("SoundParam");
  FOR_SCRIPTS(autoDestroy, bAutoPlay, fFadeIn, fVolumeOrigin, group, loop, spatalBlend, uResId, uResName, useID)
  openIdle<std::string>(c, {"soundName"});
  // For these names, as for soundName and iLoopCount, just a type is given and no member, so a
  // value set under them doesn't reach the fields listed above.
  openIdle<float>(c, {"fFadeOut", "fRealVolume", "fVolumeScale"});
  openIdle<int32_t>(c, {"iLoopCount"});
}

// Scripts may keep theirs, so it isn't the pool's. Its callbacks are left out.
DESCRIBE_RECORD(AttachRequest, void) {
  // Scripts know the class under another name than C++ does: AttachRequest is their
  // DisplayAttachInfo. Either name may turn up when searching for its uses.
  c.name("DisplayAttachInfo");
  FOR_SCRIPTS(ebone, uResID, strResName, bIsDisplay, fScale, bDefaultShow, vpos, world, bUseDisplaySize, fScaleDelta,
              uRov, bNeedFlash, fPlaySpeed, bNeedRotation, bAutoPlay, bSyncAnimation, eObject, iSortingOrder, bIsUI,
              bIsSound, bIsScaleOffset, bFollowAbsoluteSize, fAbsMin, fAbsMax)
  static constexpr auto copyOf = [](DisplayAttachInfo* pooled) {
    // The copy has to be made before Destroy, after which the pooled one must not be read again.
    // The script's copy is shared and ends when its last holder lets go.
    const auto request = std::make_shared<AttachRequest>(*pooled);
    pooled->Destroy();
    return request;
  };
  // The two makers differ in how the resource is given and in the order of arguments. This one
  // takes a name second and a number last; NewEmpty_Engine takes only the number, and takes it
  // second.
  c.fn(
      "NewEmpty", +[](eBoneName bone, const std::string& name, bool display, uint32_t rov, int32_t id) {
        return copyOf(DisplayAttachInfo::NewEmpty(bone, name, display, rov, id));
      });
  c.fn(
      "NewEmpty_Engine", +[](eBoneName bone, int32_t id, bool display, uint32_t rov) {
        return copyOf(DisplayAttachInfo::NewEmpty_Engine(bone, id, display, rov));
      });
  // The clone is a record of its own: setting a field such as fScale on it leaves the first one as
  // it was. It doesn't come from the pool, so there is nothing to give back.
  c.msg("Clone", +[](AttachRequest& request) { return std::make_shared<AttachRequest>(request); });
}

// The fields of one step in an animation event tree. s_AllAnimationNodes belongs to the class and
// not to a single node, so a change to it is seen by everyone.
RECORD_FOR_SCRIPTS(AnimationEventNode, SetMinAnimationTime, m_AnimEventID, m_endReturn, m_fAnimationFade, m_fLife,
                   m_fProtectedTime, m_nGroup, m_sameBreak, m_strName, m_uAnimationID, m_uBreakLevel, m_uConcomitantID,
                   s_AllAnimationNodes)

RECORD_FOR_SCRIPTS_OF(VrnAnimationEvent, LeakTracker, s_fEndFadeRatio, SetEndFadeRatio, ChangeAnimationState,
                      GetAnimTime, GetAnimationProcess, GetCurAnimId, IsAnimEventEnd, IsPlaying, IsProtected, OnReLoad,
                      Reset, ReturnRootState, SetAnimationTree, SetDelayShow, SetRootAnimClip)

RECORD_FOR_SCRIPTS_OF(ConcomitantEffect, LeakTracker, m_bConEffectPlay, AnimationChange)

RECORD_FOR_SCRIPTS(ConcomitantEffectData, m_AudioID, m_bDependObject, m_bFollower, m_cedID, m_fADestroyTime,
                   m_fAudioDelayTime, m_fEDestroyTime, m_fEffectDelayTime, m_fMaterialDelayDestroyTime, m_fShakeEndTime,
                   m_strAudioName, m_strEffectName, m_strMaterialName, m_strName, m_uEffectID, m_uMatID, m_uShake,
                   s_AllAnimConcomitant, s_AlldicConcomitant)

RECORD_FOR_SCRIPTS(ConDataExt, Anim, Pos)

DESCRIBE_RECORD(DPItem, void) {
  using I = DPItem;
  // The setters are methods that C++ calls SetPosition and SetScale; scripts simply assign to
  // Position and Scale.
  c.name("DPItem").open("Position", &I::Position, &I::SetPosition).open("Scale", &I::Scale, &I::SetScale);
  FOR_SCRIPTS(Enable, ID, Index, Release, Sender)
}

RECORD_FOR_SCRIPTS(EQUIPMENTEFFECT, fSpeed, listColor, nColorNumber)

RECORD_FOR_SCRIPTS(SPRITEFOOTINFO, DataListToString, x, y)

RECORD_FOR_SCRIPTS_OF(CutSceneCsv, CsvWrapper, idx_CutScene_Name, idx_ResID, idx_TotalResSize, idx_TotalTime,
                      GetCutNameByResID, GetResIdByName, mapName2Csv, mapResID2Csv)

RECORD_FOR_SCRIPTS_OF(DisplayConfigCsv, CsvWrapper, GetBeginIndex, GetEndIndex, GetBoneName, AddDisplayCSV,
                      GetDisplayCSV, GetDisplayIDByResIDCSV, RemoveDisplayCSV)

RECORD_FOR_SCRIPTS_OF(FeatureCsv, CsvWrapper, idx_ResName, idx_ResID, idx_Color, GetFeatureIdByName,
                      GetModelColorByName)

RECORD_FOR_SCRIPTS_OF(ObjectAnimationResidCsv, CsvWrapper, idx_id, idx_desc, idx_error, idx_AnimBegin,
                      GetObjectAnimResIDCSV)

RECORD_FOR_SCRIPTS_OF(Scene2DCsv, CsvWrapper, idx_ResName, idx_ResID, GetResourceNameById, GetResourceIdByName,
                      FindInfoById, FindInfoByName, GetResIdByName, GetResNameById)

RECORD_FOR_SCRIPTS_OF(VirtualPointCsv, CsvWrapper, idx_ID, idx_max, AddVirtualPoint, GetVirtualPoint,
                      RemoveVirtualPoint)

RECORD_FOR_SCRIPTS_OF(FloatStringCsv, CsvWrapper, idx_strEffectName, idx_strResName, GetInfoByResName, m_MapCsv)

RECORD_FOR_SCRIPTS_OF(PhotoStageCsv, CsvWrapper, idx_ID, idx_Name, idx_StageHeight, idx_StageWidth, idx_UseOrtho,
                      idx_BackgroundNames, idx_BackgroundIds, idx_PhotoPositions, idx_OtherParamerter,
                      idx_CameraParamerter, GetPhotoStage, CreateCSV)

RECORD_FOR_SCRIPTS(CustomMatDataSet, s_strShaderName, m_texMain, m_texThree, m_texTwo)

void registerObjectRecords() {
  // Each record described above has its place in this list, and a base stands before the classes
  // built on it, as EngineSound does before EngineSound3D. Keep that order when adding one: a
  // description alone doesn't hand the class to registerRecords.
  registerRecords<EngineObject, ObjectWrapper, DynamicObject, AnimationObject, AnimationObject2D, StaticObject,
                  ModelObject, EffectObject, EffectObject2D, SoundObject, VideoObject, SpriteObject2D, BallObject2D,
                  SkeletonObject2D, MinDynamicObject2D, EmptyDisplayObject, ObjectBaseInfo, DISPLAYCONFIG, VIRTUALPOINT,
                  OBJECTANIMTION, CUTSCENEINFO, SCENE2DINFOCSV, FLOATSTRING_STRUCT, PhotoStageBase,
                  RenderTargetPhotoStage, BackRenderPhotoStage, SoundCollection, SoundData, SoundEvent, EngineSound,
                  EngineSound3D, SoundParam, AttachRequest, AnimationEventNode, VrnAnimationEvent, ConcomitantEffect,
                  ConcomitantEffectData, ConDataExt, DPItem, EQUIPMENTEFFECT, SPRITEFOOTINFO, CutSceneCsv,
                  DisplayConfigCsv, FeatureCsv, ObjectAnimationResidCsv, Scene2DCsv, VirtualPointCsv, FloatStringCsv,
                  PhotoStageCsv, CustomMatDataSet, Image3DText, Image3DSprite, Image3D9GridSprite, Image3DProgress,
                  Image3DFrameEffect, Image3DPanel, VarnelAudioSourceBase>();
}

}  // namespace client
