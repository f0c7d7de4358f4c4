// What scripts reach by name of the managers that don't describe themselves:
//
//   CommonBridge.ReflectCallInst("LuaSingleton", "Inst", nil, "LuaZaiDone")
#include "core/Classes.h"
#include "core/records/DISPLAYCAMERADATA.h"
#include "core/tables/CsvWrapper.h"
#include "core/tables/CsvWrapperManager.h"
#include "engine/Classes.h"
#include "engine/GameObjectViviableMask.h"
#include "engine/PerformanceProfile.h"
#include "engine/lua/LuaSingleton.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/photo/PhotoSingleton.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/texture/render_texture.h"
#include "platform/io/file.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "render/CameraWorld.h"
#include "render/RenderSingleton.h"
#include "resources/LoadProcess.h"
#include "resources/Resource.h"
#include "resources/ResourceSingleton.h"
#include "resources/download/DownLoadHelperManager.h"
#include "resources/download/PackageManager.h"
#include "resources/tables/AllResinfo_Csv.h"
#include "resources/tables/AnimationCsv.h"
#include "resources/tables/ResInfo.h"
#include "resources/types/AnimationResource.h"
#include "resources/types/ErrorTex.h"
#include "resources/update/VersionManager.h"

namespace client {

// Of the manager that is named M there.
#define METHOD(name) fn(#name, onInst<&M::name>)

DESCRIBE(CsvWrapperManager) {
  c.name("CsvWrapperManager").open("Inst", &Inst);
  // One name for scripts stands for two overloads, and the length of the list chooses between
  // them. An empty list therefore doesn't mean that nothing is loaded.
  c.fn(
      "LoadCsvByNames", +[](const std::vector<std::string>& names) {  // without any, all that wait
        auto& tables = theInst<CsvWrapperManager>();
        return names.empty() ? tables.LoadCsvByNames() : tables.LoadCsvByNames(names);
      });
  c.fn("GetOrCreateCsv", +[](int32_t id) { return theInst<CsvWrapperManager>().GetOrCreateCsv(id); });
  FOR_SCRIPTS(eCoreEnd, s_CheckCsvData, GetorCreateCsvByString, GetorCsvTypeByString, CreateCSV, ClearUnUsedData);
}

DESCRIBE(DownLoadHelperManager) {
  c.name("DownLoadHelperManager").open("Inst", &Inst);
  FOR_SCRIPTS(s_bStopHttps, AdjustDownloadHelper);
  // Asks the file system through fileExists and doesn't touch the manager, though scripts find it
  // under the manager's name.
  c.fn("IsFileExist", +[](const std::string& path) { return fileExists(path); });
}

DESCRIBE(LuaSingleton) {
  using M = LuaSingleton;
  // METHOD builds its pointer from M, so the alias above has to name the class of this block; with
  // another one the functions would go to another manager. LuaZaiDone is given with open and not
  // with fn, as scripts read it like a value and don't call it.
  c.name("LuaSingleton").open("Inst", &Inst).open("LuaZaiDone", onInst<&M::LuaZaiDone>).METHOD(DoFile);
  FOR_SCRIPTS(IsAutoUpdate, IsNeedCleanup);
}

DESCRIBE(PackageManager) {
  using M = PackageManager;
  c.name("PackageManager").open("Inst", &Inst).METHOD(IsFirstResId);
  FOR_SCRIPTS(LocalFileError, LocalFileErrorMes, CheckParsePackDescConfig, IsAutoUpdate);
}

DESCRIBE(PhotoSingleton) {
  using M = PhotoSingleton;
  c.name("PhotoSingleton").open("Inst", &Inst).METHOD(ActiveStage).METHOD(DeactiveStage);
  c.METHOD(UseBackground).METHOD(GetWidth).METHOD(GetHeight);
  FOR_SCRIPTS(c_iPhotoWorldTypeStart, c_iPhotoWorldTypeEnd, c_nPhotoWorldTypeLength, SwitchStage, SetDisplayObject,
              ResetDisplay, SetDirection, SetWorldRotation, SetWorldRotation_IgnoreDefaultYRot, SetStageCameraPosition,
              SetStageCameraRotate, GetStageCameraPosition, GetStageCameraRotate, GetStageWorldType, GetDisplayHeight,
              GetTarget, SetLayer, SetStagePosition);
}

DESCRIBE(RenderSingleton) {
  using M = RenderSingleton;
  c.name("RenderSingleton").open("Inst", &Inst).METHOD(GetMainCamera).METHOD(UpdateConfig).METHOD(RestoreCamera);
  c.METHOD(OpenRender).METHOD(CloseRender).METHOD(OnlyRenderScene);
  FOR_SCRIPTS(m_bRender3D, GetCameraWorld, GetCamera, GetMainWorldScene, GetCameraRotationByType, GetRayOrg,
              AppendRenderObject, InsertRenderObject, SetWorldUIRoot, SetShadowColor, SetShadowSize,
              GetCurActiveSceneCamera, SetCurActiveSceneCamera, GetRenderTexture, BlurTexture, UpdateMainCameraPos,
              SetLookAtPos, SetLookAtPosXZ, SetLookAtPosBias, SetLookAtHeightBias, GetLookAtPosBias,
              GetLookAtHeightBias, SetCameraBias, GetCameraBias, SetCameraShakeBias, GetCameraShakeBias,
              SetCameraEffectPosOffset, SetCameraEffectPosOffsetXYZ, GetCameraEffectPosOffset, FocusPosOffset,
              SetCameraBiasAndDis, SetCameraDistance, _GetCameraWorldMatByWorldType, AddScene);
  // Both belong to ErrorTex and need no RenderSingleton; they are only reached under its name.
  c.fn("GetErrorTex", &ErrorTex::GetErrorTex).fn("SetErrorTex", &ErrorTex::SetErrorTex);
  c.fn(
      "ImpAddRenderObjectToWorld", +[](int32_t world, int32_t layer, SceneObject* object) {
        // The order changes on the way: scripts give world, layer, object, while
        // AppendRenderObject takes the object first. World and layer are both int32_t, so the
        // compiler wouldn't notice if they were swapped.
        return theInst<M>().AppendRenderObject(object, world, layer);
      });
  // Takes three plain numbers and builds the vector here, for scripts that have no vector at hand.
  c.fn("SetCameraShakeBiasXYZ", +[](float x, float y, float z) { theInst<M>().SetCameraShakeBias({x, y, z}); });
  // These have no effect, as SetWorldUIRoot.
  c.fn("SetSceneRoot", +[](int32_t, SceneObject*) {});
  c.fn("SetLightDirection", +[](float, float, float) {});
  // The answer is (0, 0) at every call, wherever the pointer is.
  c.fn("GetMousePos", +[] { return Vec2(0); });
}

DESCRIBE(ResourceSingleton) {
  using M = ResourceSingleton;
  c.name("ResourceSingleton").open("Inst", &Inst).METHOD(IsUIDataLoaded).METHOD(GetUIDataLoadProgress);
  c.METHOD(GetResourceName).METHOD(GetResourceSize).METHOD(GetResourceType).METHOD(GetResourceID);
  c.METHOD(GetResourceExr);
  c.fn(
      "GetResourceExrString", +[](int32_t id) {
        // A resource without a row gives an empty Value, while a row whose m_ExtString is empty
        // gives a Value that holds an empty string.
        const ResInfoPtr row = theInst<M>().GetResInfo(id);
        return row ? Value(row->m_ExtString) : Value();
      });
  c.fn("HasResource", +[](int32_t id) { return theInst<M>().HasResource(id); });
  // Scripts have no way to give its reference back.
  c.fn(
      "GetResource", +[](int32_t id) {
        const ResourcePtr resource = theInst<M>().GetResource(id);
        // Gives back at once the reference that the line above took, so a script's call leaves the
        // manager's count as it was. The result is kept in a local first because it is still
        // needed for the return.
        theInst<M>().UnLoadResource(resource);
        return resource;
      });
  c.fn("UnLockResource", +[](int32_t id) { theInst<M>().UnLockResource(id); });
  c.fn("OnLowMemoryCallback", +[] { theInst<M>().OnLowMemoryCallback(); });
  FOR_SCRIPTS(GetResInfo, GetHttpDyRes, GetDefaultModelRes, SetToughLoadUI, s_gResourceRootGameObject,
              s_gUIAtlasRootTransform, s_gUIFontRootTransform, s_nTextureId, UnLoadUnRefResource, RealTimerCache);
}

DESCRIBE(AnimationCsv) {
  using M = AnimationCsv;
  c.name("AnimationCsv").fn("GetAnimationCount", &M::GetAnimationCount).fn("GetAnimIndex", &M::GetAnimIndex);
  c.fn("GetStandAnimIndex", &M::GetStandAnimIndex);
  c.fn(
      "GetAnimNameByIndex", +[](int32_t index) {
        const std::string name = M::GetAnimNameByIndex(index);
        // An empty name is how GetAnimNameByIndex says that it found none. Scripts get nullopt for
        // it and needn't compare with an empty string.
        return name.empty() ? std::nullopt : std::optional(name);
      });
  c.fn(
      "IsLoop", +[](const Value& which) {
        // The type of the argument picks the overload: text is looked up as a name, and everything
        // else is converted to int32_t and taken as an index. So the string "3" asks for an
        // animation of that name, but the number 3 asks for index 3.
        const std::string* name = which.as<std::string>();
        return name ? M::IsLoop(*name) : M::IsLoop(argumentFrom<int32_t>(which));
      });
  c.fn("SetMinAnimationTime", &M::SetMinAnimationTime).fn("SetAnimationStartTime", &M::SetAnimationStartTime);
  c.fn("GetAnimationStartTime", &M::GetAnimationStartTime);
  c.open("s_MaxAnimationNums", +[] { return M::s_MaxAnimationNums; });  // only to be read: figures' lists are as long
  FOR_SCRIPTS(idx_AnimID, idx_AniName, idx_Loop, GetAniCSV);
}

DESCRIBE(AnimationResource) {
  using M = AnimationResource;
  c.name("AnimationResource").fn("GetAnimationLife", &M::GetAnimationLife);
  c.fn("GetAnimationClipLife", &M::GetAnimationClipLife);
}

DESCRIBE(VersionManager) {
  using M = VersionManager;
  // State is read from the instance at each access, so scripts that poll it see the current value.
  c.name("VersionManager").open("Inst", &Inst).open("State", onInst<&M::State>);
  c.METHOD(LoadVersion).METHOD(AddPreLoadResId);
  c.fn(
      "ResetDiffABChannel", +[] {
        // While the manager is busy the call does nothing and the script gets no sign of it, so a
        // script that needs the reset has to ask again later. The check is made only here; native
        // code that calls the method directly has to make it itself.
        if (!theInst<M>().isBusy()) theInst<M>().ResetDiffABChannel();
      });
  FOR_SCRIPTS(TYPE_DOWN, TYPE_UNZIP, TYPE_RELOAD, IsAutoUpdate);
}

// Single bits, meant to be joined with "or". Each kind of figure has three neighbours in the order
// model, effect, skill: for the main role they are 2, 4 and 8, so 14 covers all of it. Bit 0
// belongs to no group.
HELPER_FOR_SCRIPTS(GameObjectViviableMask, s_MainRoleModel, s_MainRoleEffect, s_MainRoleSkill, s_MainRoleFriendModel,
                   s_MainRoleFriendEffect, s_MainRoleFriendSkill, s_TeamRoleModel, s_TeamRoleEffect, s_TeamRoleSkill,
                   s_RoleModel, s_RoleEffect, s_RoleSkill, s_MainMonsterModel, s_MainMonsterEffect, s_MainMonsterSkill,
                   s_MonsterModel, s_MonsterEffect, s_MonsterSkill)

DESCRIBE(PerformanceProfile) {
  using M = PerformanceProfile;
  // Sets the eight counters of one frame to zero, so whoever measures calls it before the frame's
  // first count. The others keep their values, even some whose names begin with CurFrame, such as
  // CurFrameRenderObjectNodeNums; they tell what exists and must be corrected by whoever counts
  // them.
  c.name("PerformanceProfile").fn("OnFrameBegin", &M::OnFrameBegin);
  // The sizes at the end are unsigned for the sake of s_2G: 1u << 31 is 2147483648, one more than
  // an int32_t can hold.
  FOR_SCRIPTS(CurFrameDrawTrisNum, CurFrameDrawCallNum, CurFrameRenderStateChangeNum, CurFrameDrawParticlesAnimatorNums,
              CurFrameDrawParticlesNums, CurSkeletonNum, CurSkeletonObjectNum, CurAnimationObjectNum,
              CurFrameRenderObjectNodeNums, CurFloatStringObjectNodeNums, CurFrameObjectWrapperNums,
              CurFrameObjectCacheNums, CurFrameDisplayObjectVxNums, CurResourceNums, CurResourceInternalMemory,
              CurResourceVideoMemory, s_128MB, s_256MB, s_512MB, s_1G, s_2G);
}

void registerManagerClasses() {
  // The list holds every type that this file describes, the two plain ones without an instance,
  // GameObjectViviableMask and PerformanceProfile, included. A new description above needs an
  // entry here.
  registerStandIns<CsvWrapperManager, DownLoadHelperManager, LuaSingleton, PackageManager, PhotoSingleton,
                   RenderSingleton, ResourceSingleton, AnimationCsv, AnimationResource, VersionManager,
                   GameObjectViviableMask, PerformanceProfile>();
}

}  // namespace client
