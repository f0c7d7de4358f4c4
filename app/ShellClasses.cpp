// What scripts reach by name of the shell, the facade and the app's services:
//
//   CommonBridge.ReflectCallInst("Global", "m_Engine", nil, "SetEnegineQuality", 1)
#include "app/Classes.h"
#include "app/Global.h"
#include "app/GlobalData.h"
#include "app/phone/PhoneInterface.h"
#include "app/phone/SafeAreaUtils.h"
#include "app/startscreens/ExtraPackageLoaderController.h"
#include "app/telemetry/ClickStreamMgr.h"
#include "app/util/CommonUtil.h"
#include "core/Records.h"
#include "core/log/CLog.h"
#include "cutscenes/CutSceneContext.h"
#include "engine/EngineBridge.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/sound/SoundParam.h"
#include "platform/base/math.h"
#include "platform/base/value.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/texture/render_texture.h"
#include "platform/object/scene_object.h"
#include "platform/registry/invoke.h"

namespace client {
namespace {

// The engine for the functions below that need the object itself. It is looked up at each call
// because Global::Exit clears the pointer: a script that calls too early or too late gets a
// NullReference instead of a crash. Don't keep the reference beyond the call, since it doesn't
// hold the engine alive.
EngineBridge& engine() {
  if (!Global::m_Engine) throw NullReference("the engine is not there");
  return *Global::m_Engine;
}

}  // namespace

// Of the class that is named M there.
#define FUNCTION(name) fn(#name, &M::name)

// Entries come in three forms. FUNCTION registers a method's address as it stands, lambdas adapt
// the arguments or fetch the engine first, and FOR_SCRIPTS takes a list of names. A method that
// must run on the engine object belongs with the lambdas that go through engine().
DESCRIBE(EngineBridge) {
  using M = EngineBridge;
  c.name("EngineBridge");
  // FUNCTION makes the script's name out of the method's own, so renaming a method also changes
  // what scripts must ask for, and the compiler can't tell. An overloaded method doesn't fit here,
  // because its bare name wouldn't say which version is meant; it needs a lambda with a fixed list
  // of parameters.
  c.FUNCTION(GetCameraRotation).FUNCTION(SetCameraBias).FUNCTION(GetCameraBias).FUNCTION(SetCameraDistance);
  c.FUNCTION(RestoreCamera).FUNCTION(GetCameraLookAtDistance).FUNCTION(GetCameraLookAtAngle);
  c.FUNCTION(GetCameraRotateAngle).FUNCTION(SetCameraLookAtDistance).FUNCTION(SetCameraLookAtAngle);
  c.FUNCTION(SetCameraRotateAngle).FUNCTION(CameraIsFollow).FUNCTION(CameraLookAt).FUNCTION(DeleteDisplayObject);
  c.FUNCTION(SetDisplayAutoUnShield).FUNCTION(SetDisplayUseShieldStrategy).FUNCTION(SetVIPObject);
  c.FUNCTION(GetPickResult).FUNCTION(RayCastPick).FUNCTION(SetMousePos).FUNCTION(RayCastGround);
  c.FUNCTION(GetResIDByAttachName).FUNCTION(CloseRender).FUNCTION(OpenRender).FUNCTION(DisableMonsterRendering);
  c.FUNCTION(EnableMonsterRendering).FUNCTION(OpenOrCloseObjectMask).FUNCTION(SetROVCount).FUNCTION(DelROVCount);
  c.FUNCTION(SetDefaultShadowHeight).FUNCTION(SetShadow).FUNCTION(Set2DShadowSize).FUNCTION(ToggleShowOverDrawView);
  c.FUNCTION(ToggleShowPerformance).FUNCTION(DebugPrintDisplayInfo).FUNCTION(ToggleShowDebugInfo);
  c.FUNCTION(ActivePhotoStage).FUNCTION(DeactivePhotoStage).FUNCTION(PhotoUseBackground);
  c.FUNCTION(PhotoSetObjectDirection).FUNCTION(PhotoResetDisplay).FUNCTION(PhotoSetLayer);
  c.FUNCTION(PhotoSetStagePosition).FUNCTION(SetPhotoStageCameraTransform).FUNCTION(GetPhotoStageWorldType);
  c.FUNCTION(GetPhotoHeight).FUNCTION(GetPhotoWidth).FUNCTION(DeleteElementCombine).FUNCTION(ClearAllElementCombine);
  c.FUNCTION(SetElementGroupLimit).FUNCTION(ClearElementGroupLimit).FUNCTION(SetElementItemLimit).FUNCTION(HasResource);
  c.FUNCTION(IsUIDataLoaded).FUNCTION(GetUIDataLoadProgress).FUNCTION(SetToughLoadUI).FUNCTION(SetMinAnimationTime);
  c.FUNCTION(SetMinAnimationTimeByEvent).FUNCTION(SetAnimationEndFadeRatio).FUNCTION(SetStartAnimationPercentage);
  c.FUNCTION(SetFileServerIP).FUNCTION(SetStopUseHttpDownLoad).FUNCTION(GetDeviceLevel);
  c.FUNCTION(MaxShowComplexObjectNums).FUNCTION(SetMaxAStarDis).FUNCTION(SetThreadPoolPriority).FUNCTION(SoundStop);
  c.FUNCTION(SoundSetGroupMute).FUNCTION(SoundSetGroupVolume).FUNCTION(SoundGetGroupVolume);
  c.FUNCTION(SetSoundGroupVCAPath).FUNCTION(ActiveSnapshot).FUNCTION(DeactiveSnapshot).FUNCTION(RecordVoice);
  // Pause, resume and stop begin with "Vide", the mute and volume calls with "Video". Scripts have
  // to follow both spellings.
  c.FUNCTION(GetVoiceVolume).FUNCTION(StopRecordVoice).FUNCTION(StopVoice).FUNCTION(VidePause).FUNCTION(VideResume);
  c.FUNCTION(VideStop).FUNCTION(VideoGetMute).FUNCTION(VideoSetMute).FUNCTION(VideoGetVolume).FUNCTION(VideoSetVolume);
  c.FUNCTION(UnloadCurrentScene).FUNCTION(IsLoaded).FUNCTION(GetLoadProgress).FUNCTION(GetMapResourcePercent);
  c.FUNCTION(GetTerrainHeight).FUNCTION(UseLogicCheck).FUNCTION(UseDynamicBlock).FUNCTION(ClearDynamicBlock);
  c.FUNCTION(SwitchSceneGroup).FUNCTION(ClearSceneGroup).FUNCTION(UseCustomCamera).FUNCTION(OnResize);
  c.FUNCTION(OnCreateRenderObject).FUNCTION(OnDestroyRenderObject).FUNCTION(OnAttachRenderObject);
  c.FUNCTION(OnDetachRenderObject).FUNCTION(SwitchGameInput).FUNCTION(SetListenerView).FUNCTION(SetListenerFrameEnd);
  c.FUNCTION(_PerformanceInfo).FUNCTION(GetEngineView).FUNCTION(ActiveCutSceneResult).FUNCTION(StopCutScene);
  c.FUNCTION(PauseCutScene).FUNCTION(ResumeCutScene).FUNCTION(IsInCutSceneMode).FUNCTION(DestoryCutSceneResource);
  c.FUNCTION(SetFov).FUNCTION(GetCameraFar).FUNCTION(SetCameraFar).FUNCTION(ScaleViewPort).FUNCTION(CheckSound);
  c.FUNCTION(HasResourceByDisplayId).FUNCTION(HasResourceBySceneId).FUNCTION(ToggleDrawBlock);
  c.FUNCTION(Debug_SetCacheModel).FUNCTION(Debug_SetCacheEffect).FUNCTION(SetInstObjectLimit);
  c.FUNCTION(Debug_SetMaxShowComplexObjectNum).FUNCTION(Debug_SetMaxShowElementNums);
  c.FUNCTION(SetMaxShowComplexObjectNum).FUNCTION(SetMaxSameTimeElementCombineNums);
  c.FUNCTION(SetMaxSameTimeCreatedEleNums).FUNCTION(SetMaxTrailBehaviour);
  // Scripts give four arguments, and the lambda adds an empty fifth. Registered directly, the
  // method would expect scripts to supply that one too.
  c.fn(
      "PlayVoice", +[](const std::vector<float>& samples, int32_t channels, int32_t frequency, float volume) {
        return M::PlayVoice(samples, channels, frequency, volume, {});
      });
  // Scripts have no callbacks to give here: nil stands in their places.
  c.fn("VideoPlay", +[](int32_t resource, const Value&, bool atOnce) { return M::VideoPlay(resource, {}, atOnce); });
  // From here on the lambdas go through engine(), so each of them throws NullReference while there
  // is no engine.
  c.fn("GetGameState", +[] { return engine().GetGameState(); });
  c.fn("GetPreLoadProgress", +[] { return engine().GetPreLoadProgress(); });
  c.fn("SetEnegineQuality", +[](int32_t level) { engine().SetEnegineQuality(level); });
  c.fn("SetGameQuality", +[](eEngineQuality quality) { engine().SetGameQuality(quality); });
  c.fn("OnQLevelChange", +[](int32_t level) { engine().OnQLevelChange(level); });
  c.fn("LazyInitCsv", +[] { engine().LazyInitCsv(); });
  // Go hands the engine's answer back to the script; GoToMap also takes a position and returns
  // nothing.
  c.fn("Go", +[](int32_t map) { return engine().Go(map); });
  c.fn("GoToMap", +[](int32_t map, Vec3 position) { engine().GoToMap(map, position); });
  FOR_SCRIPTS(GetDisplayObject, GetAllDisplayObjectVx, GetPath, GetLimitedAStarPath);
  using Ids = std::vector<int32_t>;
  using Names = std::vector<std::string>;
  // The first argument is accepted and ignored, but scripts must still fill its place or the
  // others would shift. A call with nil, {1, 2}, {7}, true and {} preloads displays 1 and 2 and
  // effect 7, locked, with no sounds.
  c.fn(
      "PreLoadResource", +[](const Value&, const Ids& displays, const Ids& effects, bool lock, const Names& sounds) {
        engine().PreLoadResource(displays, effects, lock, sounds);
      });
  // The engine's method takes two more arguments than scripts give. They are passed empty, here
  // and in PreLoadElementsResource.
  c.fn("PreLoadResources", +[](const Ids& ids, bool lock) { engine().PreLoadResources(ids, lock, {}, {}); });
  c.fn(
      "PreLoadElementsResource",
      +[](const Ids& effects, bool lock) { engine().PreLoadElementsResource(effects, lock, {}, {}); });
  c.fn("UnLockPreLoadElementsResource", +[](const Ids& ids) { engine().UnLockPreLoadElementsResource(ids); });
  c.fn("LoadCsvByNames", +[](const Names& names) { return engine().LoadCsvByNames(names); });
  // Figures are unsigned numbers, displays and effects signed ones. A figure above 2147483647
  // therefore fits, while a display or an effect of that size doesn't.
  c.fn(
      "UnLockResource", +[](const std::vector<uint32_t>& figures, const Ids& displays, const Ids& effects) {
        engine().UnLockResource(figures, displays, effects);
      });
  c.fn("UnPreLoadResources", +[](const Ids& resources) { engine().UnPreLoadResources(resources); });
  FOR_SCRIPTS(PreloadSounds, UnloadSounds, ForceShowDisplay, IsDisplayReallyShow, SetShadowInfo, SetHeadLight,
              OpenPostEffect, ClosePostEffect, DeletePostEffect, GetMainCamera, GetRenderTexture, BlurTexture,
              Add3DUIObject, SetTrueWorldUIRoot, PhotoSetDisplayObject, GetPhotoTarget, SetPhoneSafeArea,
              SoundPlay2DNew, ActiveCutScenes, JumpToCut, SetSucceedingCut, DestoryCutSceneListResource);
}

DESCRIBE(Global) {
  using M = Global;
  // What is opened is read like a variable, though a function answers: stopWatch is worked out
  // anew at each read and gives 0 before Init.
  c.name("Global").open("LowMemMode", &M::LowMemMode).open("stopWatch", &M::stopWatch);
  c.open("m_Engine", +[] { return M::m_Engine ? std::make_shared<StandIn<EngineBridge>>() : nullptr; });
  // Writing goes through the setter, which does more than store the value: true also tells CLog to
  // stop keeping its copy, false to keep it again.
  c.open("HasEnterSelectServer", &M::HasEnterSelectServer, &M::setHasEnterSelectServer);
  c.open("ClientLog", &CLog::ClientLog);
  // Plain variables of Global, without a setter that would act on a change. Code that depends on
  // them has to look at them itself.
  FOR_SCRIPTS(lastClickPosition, isEnterGame, isLowBrightness, originalScreenSize, isQuitGame);
}

// The scratch vectors exist once for the whole program. A value left in calVec0 lasts only until
// the next user writes there, so scripts should copy what they want to keep.
HELPER_FOR_SCRIPTS(GlobalData, calVec0, calVec1, calVec2, calVec3, cal2Vec0, cal2Vec1, cal2Vec2, cal2Vec3, zeroLong,
                   zero2, s_NN_DOUBLECHAR)

DESCRIBE(ClickStreamMgr) {
  using M = ClickStreamMgr;
  c.name("ClickStreamMgr").FUNCTION(SendIMEIData).FUNCTION(SendErrorDataToBSD).FUNCTION(GetInfoHead);
  c.FUNCTION(SetIsSend2BSD).FUNCTION(AppedClickStream).FUNCTION(AppedClickStreamStr).FUNCTION(SendClickStream2BSD);
  // The lambda fixes the parameters to the id alone and returns nothing to the script.
  c.fn("SendClickData", +[](int32_t id) { M::SendClickData(id); });
  FOR_SCRIPTS(SdkReportEvent, BSD_URL);
}

DESCRIBE(CommonUtil) {
  using M = CommonUtil;
  c.name("CommonUtil").FUNCTION(StanderPath).FUNCTION(GetRuleDecimalVal).FUNCTION(MathRound);
  c.FUNCTION(ReqStoragePermission).FUNCTION(RequestPermission);
  c.FUNCTION(GetOpenGLVer).FUNCTION(GetSupportFormat).FUNCTION(GetSupportsRenderTextureFormat);
  // The list arrives as a general Value, because a script may pass something that is no ready
  // ValueList, or nothing.
  c.fn(
      "StringJoin", +[](const Value& list, bool includeNull) {
        // Kept in a variable because the next line tests it and then passes a pointer into it,
        // which must stay good during the call. With nothing held, StringJoin gets nullptr; an
        // empty list arrives as a pointer to an empty list, so the two cases stay apart.
        const Value items = asHeld(typeOf<ValueList>(), list);
        return M::StringJoin(items.isNone() ? nullptr : &items.list(), includeNull);
      });
  FOR_SCRIPTS(CombimePath, StrFormat);
}

HELPER_FOR_SCRIPTS(ExtraPackageLoaderController, IsExtraPackage, res_version, packet_size, curr_down_size, isDone,
                   StartExtraUpdate)

DESCRIBE(PhoneInterface) {
  using M = PhoneInterface;
  // Lets scripts that ask for an instance first work as well. Each read makes a new StandIn, so
  // nothing should depend on its identity.
  c.name("PhoneInterface").open("inst", +[] { return std::make_shared<StandIn>(); });
  c.FUNCTION(isEditor).FUNCTION(isAndroid).FUNCTION(isIos).FUNCTION(isWindows).FUNCTION(GetPXSDKInitStatus);
  c.FUNCTION(InitPXSDK).FUNCTION(Login).FUNCTION(SDKLogout).FUNCTION(GetGid).FUNCTION(GetPid).FUNCTION(GetCGameId);
  c.FUNCTION(ReportEvent).FUNCTION(GetUIInit).FUNCTION(GetUICid).FUNCTION(GetUICurCid).FUNCTION(GetIMEI);
  c.FUNCTION(GetAndroidID).FUNCTION(GetMSAInfo).FUNCTION(GetDeviceId).FUNCTION(GetDeviceName);
  c.FUNCTION(GetPhoneBrandVersion).FUNCTION(GetVersion).FUNCTION(GetAndroidSDKVersion).FUNCTION(GetPackageName);
  c.FUNCTION(GetPackageVersion).FUNCTION(GetSignalIntendity).FUNCTION(GetBattery).FUNCTION(GetSubMemoryLine);
  // Names such as GetToltalDiskSpace are spelled as in the C++ class, and scripts must spell them
  // the same way.
  c.FUNCTION(GetCurUseMemorySize).FUNCTION(GetFreeDiskSpace).FUNCTION(GetToltalDiskSpace);
  c.FUNCTION(GetFreeDiskSpaceCommon).FUNCTION(GetScreenWidth).FUNCTION(GetScreenHeight);
  c.FUNCTION(GetScreenAdapationHeight).FUNCTION(GetScreenAdapationHeightFromSDK).FUNCTION(GetSafeAreaBottom);
  c.FUNCTION(getScreenBrightness).FUNCTION(setBrightness).FUNCTION(LowBrightness).FUNCTION(saveBrightness);
  c.FUNCTION(isAutoBrightness).FUNCTION(stopAutoBrightness).FUNCTION(startAutoBrightness);
  c.FUNCTION(IsHasSomePermission).FUNCTION(IsHasRecordPermission).FUNCTION(IsHasWriteSettingsPermission);
  c.FUNCTION(RequestRecordPermission).FUNCTION(JudgeCanRequestRecord).FUNCTION(RequestCameraPermission);
  c.FUNCTION(HasCamera).FUNCTION(IsCameraCanUse).FUNCTION(OpenPhoneCamrea).FUNCTION(OpenCamera);
  c.FUNCTION(SavePictureFile).FUNCTION(CopyTextToClipboard).FUNCTION(GetTextFromClipboard).FUNCTION(showKvWebDialog);
  c.FUNCTION(ShowKvWebDialogByUrl).FUNCTION(OpenUrl).FUNCTION(OpenMovie).FUNCTION(ShareImageByBitMap);
  c.FUNCTION(InstallApk).FUNCTION(RestartApplication).FUNCTION(Exit).FUNCTION(IsFeatureSupported);
  c.FUNCTION(PerformFeatureColloctPersonal).FUNCTION(PerformFeatureColloctThird).FUNCTION(GetSDKAttributeStrValue);
  c.FUNCTION(CallWinSDKInfoValue);
  // Works as StringJoin does above: the arguments are seen as a list, and when there is none,
  // ObjToString gets nullptr and not an empty list.
  c.fn(
      "ObjToString", +[](const Value& args) {
        const Value items = asHeld(typeOf<ValueList>(), args);
        return M::ObjToString(items.isNone() ? nullptr : &items.list());
      });
  // The two permission names are open so that scripts can pass them to IsHasSomePermission, as the
  // screenshot code does with the camera's.
  FOR_SCRIPTS(PLUGINPATH, CurCallError, CallStatic, CallStaticParm, CallStaticParmReturn, IsWaitSdkInitSuccLogin,
              GetCurNetType, androidCameraPermission, androidRecordPermission);
}

DESCRIBE(SafeAreaUtils) {
  using M = SafeAreaUtils;
  c.name("SafeAreaUtils").FUNCTION(Get).FUNCTION(ResetResolution).FUNCTION(InitScreenInfoAfterResolutionChanged);
  c.FUNCTION(GetDeviceScreenWidth).FUNCTION(GetDeviceScreenHeight).open("LiuHaiWidthRate", &M::LiuHaiWidthRate);
  // A pair of getter and setter: scripts can read and assign it. Its name starts with a small
  // letter, unlike the C++ functions, so FUNCTION couldn't have made it.
  c.open("notchHeight", &M::NotchHeight, &M::SetNotchHeight);
  c.open("Simulate_X", &M::Simulate_X).open("Simulate_iPhoneXScale", &M::Simulate_iPhoneXScale);
  // The same function as Get, here to be read as a value. Both names give the same answer.
  c.open("safeArea", &M::Get);
  // SetNotchHeight appears here as well, so scripts can either call it or assign to notchHeight,
  // with the same effect.
  FOR_SCRIPTS(UI_Fit_Scale, TargetFitWidth, TargetFitHeight, isUIFitWidth, UI_Fit_Width, UI_Fit_Height, SetNotchHeight,
              hasGetDeviceScreen);
}

// Lists the types described above and has to grow with them. registerAppClasses calls it before
// its own registrations.
void registerShellClasses() {
  registerStandIns<ClickStreamMgr, CommonUtil, EngineBridge, ExtraPackageLoaderController, Global, GlobalData,
                   PhoneInterface, SafeAreaUtils>();
}

}  // namespace client
