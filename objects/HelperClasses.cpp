// What scripts reach by name of the helpers and managers of this folder that have no description of their own.
#include <numeric>

#include "core/Classes.h"
#include "core/math/CusVec.h"
#include "objects/animation/AEvent.h"
#include "objects/animation/AnimationEventGroup.h"
#include "objects/animation/AnimationEventResouce.h"
#include "objects/animation/ConcomitantEffect.h"
#include "objects/drops/DPBackground.h"
#include "objects/engine/GameObjectHelper.h"
#include "objects/engine/ObjectEnums.h"
#include "objects/equipment/CombineEquipFeature.h"
#include "objects/equipment/DisplayEquipmentMerge.h"
#include "objects/equipment/EquipFlashFeature.h"
#include "objects/equipment/MergeEquipFeature.h"
#include "objects/features/ShadowFeature.h"
#include "objects/floating/Image3DFloatStringEffect.h"
#include "objects/quads/BottomShadowObjectList.h"
#include "objects/quads/CombinePlanePools.h"
#include "objects/quads/UICombineSpriteList.h"
#include "objects/quads/UICombineWordList.h"
#include "objects/sound/SoundParam.h"
#include "objects/video/VideoSingleton.h"
#include "platform/base/value.h"
#include "platform/gfx/render/renderer.h"
#include "platform/lua/call.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"

namespace client {

// The plus before a lambda turns it into a plain function pointer, which works only without
// captures. The inner lambda does capture, since it has to carry the script's function along to
// the event.
DESCRIBE(AEvent) {
  c.name("AEvent");
  FOR_SCRIPTS(s_SkillEvent1, s_SkillEvent2, s_SkillEvent3, s_AllEvent, IsReleasetionEvent, RegNewEvent, IsVaildEvent,
              SpecialEvent)
  c.fn(
      "RegSpecialEvent", +[](int32_t eventId, const Value& handler) {
        // The callback shares ownership of the function, so it can still be called after the
        // script has dropped its own reference. A value that is no function is refused here, at
        // registration, and not when the event comes.
        const auto function = handler.shared<LuaFunction>();
        if (!function) throw InvalidCast("a function expected");
        return client::AEvent::RegSpecialEvent(eventId, [function](int32_t id, const Value& extra) {
          return *function ? function->call<int32_t>(id, extra) : 0;  // its machine may have closed
        });
      });
}

DESCRIBE(AnimationEventGroup) {
  using M = AnimationEventGroup;
  // UseFadeTime comes with a getter and a setter, while entries such as s_AllBoneName below have a
  // getter alone.
  c.name("AnimationEventGroup").open("UseFadeTime", &M::UseFadeTime, &M::setUseFadeTime);
  FOR_SCRIPTS(GetFadeTime, SetFadeTime, RemoveFadeTime);
}

// This short form suits a type whose members are opened under their own names. What needs a
// lambda, a getter or another name is written out as a DESCRIBE block.
HELPER_FOR_SCRIPTS(AnimationEventResouce, s_Version)

DESCRIBE(BoneName) {
  c.name("BoneName");
  FOR_SCRIPTS(StringToType, IntToType, GetBoneName, IsSkeleton, GetEquipmentStart, GetEquipmentEnd,
              GetEquipmentStartIndex, GetEquipmentEndIndex);
  // The list is built anew at each read and leaves out ePart_end itself. Names are added by rising
  // number from 0, so in the vector bone 3 stands at index 3.
  c.open(
      "s_AllBoneName", +[] {
        std::vector<std::string> names;
        for (int32_t bone = 0; bone < int32_t(eBoneName::ePart_end); ++bone)
          names.emplace_back(client::BoneName::GetBoneName(bone));
        return names;
      });
}

HELPER_FOR_SCRIPTS(BottomShadowObjectList, S_MAX_COUNT_PER_OBJECT)

DESCRIBE(CombineEquipFeature) {
  c.name("CombineEquipFeature");
  FOR_SCRIPTS(CombineCase, COMBINE_NODE_NAME);
  // iota writes rising numbers from kFirstPart on: a first part of 4 and a count of 3 would give
  // 4, 5, 6. This holds only as long as the parts are numbered without gaps.
  c.open(
      "partsIndexArr", +[] {
        std::vector<int32_t> parts(EquipFeature::kParts);
        std::iota(parts.begin(), parts.end(), EquipFeature::kFirstPart);
        return parts;
      });
}

HELPER_FOR_SCRIPTS(CombinePlaneInfoBasePool, S_MAX_ID_LIMIT)

HELPER_FOR_SCRIPTS(CombineType, eCombineTypeToValue, Value2eCombineType)

MANAGER_FOR_SCRIPTS(ConcomitantEffectManager, ConComitantCurState, ConComitantCurModelID, ConComitantCurAnimID,
                    ClearAllConcomitantEffect)

HELPER_FOR_SCRIPTS(DisplayEquipmentMerge, s_bUseParallel, PART_COUNT)

HELPER_FOR_SCRIPTS(DPGrounp, s_max)

DESCRIBE(EquipFlashFeature) {
  using M = EquipFlashFeature;
  c.name("EquipFlashFeature");
  FOR_SCRIPTS(s_fSpendTime, UpdateEquipFlash);
  // A second name for the variable that is already open as s_fSpendTime; both lead to the same
  // static.
  c.var("SpendTime", &M::s_fSpendTime);
}

HELPER_FOR_SCRIPTS(EquipmentConfig, s_min_equipment_part_index, s_max_equipment_part_index,
                   s_change_equipment_waiting_time)

DESCRIBE(GameObjectHelper) {
  c.name("GameObjectHelper");
  FOR_SCRIPTS(CreateGameObject, CheckPrefab, UpdateActive, SetVisible, SetGameObjectToLayer, GetSoloRenderer,
              AddUIChild, RemoveUIChild, SetCastDistortion, SetColliderSize, CameraRayDirty, GetAnimationResId,
              GetEffectTimeLen, TextureName2ID, TextureID2Name, ShowVisibleBound, ShowPhysicalBound, ShowBound,
              s_MainTexName, s_NameTexTwo, s_NameTexThree, s_NameTexFour, s_NameTexFive, s_NameTexSix, s_NameTexSeven,
              s_NameTexEight);
  // With the same arguments as CreateGameObject; the name is not used.
  c.fn(
      "InitGameObject", +[](SceneObject& object, const std::string&, uint32_t mask, eWorldType world, int32_t render,
                            int32_t animation, bool shown, int32_t bounds) {
        client::GameObjectHelper::InitGameObject(object, mask, world, render, animation, shown, bounds);
      });
  c.fn("GetScenePosition", +[](const SceneObject& object) { return object.transform().position(); });
  c.fn(
      "AddChild", +[](Transform* parent, Transform& child, bool worldPositionStays) {
        // With true the child keeps its place in the world, with false its values relative to the
        // parent. Take a child without a parent at (1, 0, 0) and a parent at (5, 0, 0), neither
        // turned nor scaled: true leaves the child at (1, 0, 0), and false moves it to (6, 0, 0).
        child.setParent(parent, worldPositionStays ? Transform::Keep::World : Transform::Keep::Local);
      });
  // The empty function has to stay, because a script that calls a missing one stops with an error.
  c.fn("InvalidateTransform", +[](Transform&) {});  // they never go stale
}

HELPER_FOR_SCRIPTS(Image3DFloatStringEffect, s_maxPlayTime, s_PropNames)

HELPER_FOR_SCRIPTS(MergeEquipFeature, GetModeUVByName)

HELPER_FOR_SCRIPTS(ObjectType, IntToObjectType)

DESCRIBE(PoolManager) {
  c.name("PoolManager").open("Inst", &Inst);
  // Scripts take requests for sounds alone, and each ends when nobody holds it.
  c.fn(
      "New", +[](int32_t type) {
        // Any other type gives a null pointer instead of an exception. Each call makes a request
        // of its own, which is initialized before the script gets it.
        const auto request = type == ePoolObjectType::eSoundParam ? std::make_shared<SoundParam>() : nullptr;
        if (request) request->Initialize();
        return request;
      });
  // Does nothing, since the shared pointer decides how long a request lasts. One that a script
  // still holds stays usable after this call.
  c.fn("Delete", +[](const Value&) {});
  FOR_SCRIPTS(ClearCache);
}

DESCRIBE(ShadowFeature) {
  using M = client::ShadowFeature;
  c.name("ShadowFeature");
  FOR_SCRIPTS(s_allowCreateTrueworldShadow);
  // The address is that of the val inside the static, not of the object around it, so scripts work
  // on the value itself and on no copy.
  c.var("s_panelShadowDirection", &M::s_panelShadowDirection.val);
}

HELPER_FOR_SCRIPTS(SortingLayerConvert, IntToType)

HELPER_FOR_SCRIPTS(UICombineSpriteList, S_MAX_COUNT_PER_TRANS_OBJECT, S_MAX_COUNT_PER_UNTRANS_OBJECT)

HELPER_FOR_SCRIPTS(UICombineWordList, sDeep, S_MAX_COLOR_COUNT_PER_OBJECT, S_MAX_VUVPOS_COUNT_PER_OBJECT)

DESCRIBE(VideoSingleton) {
  using M = client::VideoSingleton;
  c.name("VideoSingleton").open("Inst", &Inst);
  c.fn(
      "VideoCreate", +[](int32_t resource, const Value&, bool autoPlay, bool loop) {
        // The script's second argument is dropped and an empty one passed on. Its parameter has to
        // stay in the list, or autoPlay and loop would be taken from the wrong places.
        return theInst<M>().VideoCreate(resource, {}, autoPlay, loop);
      });
  FOR_SCRIPTS(VideoDestroy, VideoPlay, VideoResume, VideoPause, VideoStop, VideoIsPlaying, VideoIsLooping,
              VideoSetLooping, VideoGetMute, VideoSetMute, VideoGetVolume, VideoSetVolume);
}

// Names each type described above, in the same order. A new description needs its entry here too,
// as this call is what passes them on for registration.
void registerObjectHelpers() {
  registerStandIns<AEvent, AnimationEventGroup, AnimationEventResouce, BoneName, BottomShadowObjectList,
                   CombineEquipFeature, CombinePlaneInfoBasePool, CombineType, ConcomitantEffectManager,
                   DisplayEquipmentMerge, DPGrounp, EquipFlashFeature, EquipmentConfig, GameObjectHelper,
                   Image3DFloatStringEffect, MergeEquipFeature, ObjectType, PoolManager, ShadowFeature,
                   SortingLayerConvert, UICombineSpriteList, UICombineWordList, VideoSingleton>();
}

}  // namespace client
