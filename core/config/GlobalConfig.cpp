/*
 * Keeps the engine's clock, applies settings that need more than a plain assignment, and publishes
 * the configuration to scripts. Once a frame _UpdateTime reads the frame's beginning from GF and
 * derives engine time, frame rates and sine values from it, in static members that the inline
 * getters of the class hand out. OneFrameRestTime relies on that same beginning and on the frame
 * length that setTargetFPS stored. The setters keep dependent switches in step, so callers should
 * go through them and not write the variables. describe binds getters, setters and the variables
 * themselves to script names.
 */
#include "core/config/GlobalConfig.h"

#include <arpa/inet.h>

#include <algorithm>
#include <cmath>

#include "core/Classes.h"
#include "core/GF.h"
#include "core/LDebug.h"
#include "core/config/HardwareConfig.h"
#include "platform/app/loop.h"
#include "platform/app/paths.h"
#include "platform/app/screen.h"
#include "platform/app/system_info.h"
#include "platform/base/log.h"
#include "platform/gfx/device/capabilities.h"
#include "platform/io/file.h"

namespace client {

// The steps are ordered: the rate needs the previous frame's s_dTime, and the new delta must be
// taken before s_tTime moves on.
void GlobalConfig::_UpdateTime() {
  GF::NewFrame();
  const double now = GF::FrameBegin();
  // s_dTime still holds the previous frame here. The floor of 0.001 prevents a division by zero
  // and limits the rate to about 1000, which is also the result while s_dTime is 0.
  m_FPS = 1 / std::max(s_dTime, 0.001f);
  // On the first call engine time starts at the current clock, so the first delta is 0 and not the
  // whole time since the clock's origin.
  if (s_tTime == 0) {
    s_tTime = now;
    m_avgFPS = m_FPS;
  }
  ++s_frameCount;
  // Against engine time, not the last frame's beginning: so no rounding error adds up.
  s_unscaledDeltaTime = float(now - s_tTime);
  s_dTime = s_unscaledDeltaTime * s_EngineUpdateSpeed;
  // At speed 1 this lands on now: from 10.00 with now at 10.02, the delta is 0.02 and s_tTime
  // becomes 10.02.
  s_tTime += (now - s_tTime) * s_EngineUpdateSpeed;
  s_unscaledTime = float(now);
  // Multiplied as a double and narrowed last, which keeps more of the milliseconds than scaling
  // the float would.
  s_tTime_ms = float(s_tTime * 1000);
  s_dTime_ms = s_dTime * 1000;

  // The arguments count as radians, so the _ms values are sines of the millisecond figure, not the
  // same waves in another unit. Values that effects or scripts put here last until the next frame.
  DSinTime = std::sin(s_dTime);
  DCosTime = std::cos(s_dTime);
  SinTime = std::sin(Time());
  CosTime = std::cos(Time());
  SinTime_ms = std::sin(s_tTime_ms);
  CosTime_ms = std::cos(s_tTime_ms);
  DSinTime_ms = std::sin(s_dTime_ms);
  DCosTime_ms = std::cos(s_dTime_ms);

  // The newest frame weighs one half, the one before a quarter and so on: an average of 60
  // followed by two frames at 30 gives 45, then 37.5.
  m_avgFPS = (m_avgFPS + m_FPS) / 2;
  m_MaxFPS = std::max(m_MaxFPS, m_FPS);
  m_MinFPS = std::min(m_MinFPS, m_FPS);
  // Starts the sum afresh, so that it covers one frame only.
  s_fInstGameObjectElsp = 0;
}

void GlobalConfig::setTargetFPS(int32_t framesPerSecond) {
  // A request for 20 becomes 30, with a frame time of about 0.033 seconds; zero and negative
  // numbers end at 30 too.
  m_TargetFPS = std::max(framesPerSecond, 30);
  m_OneFrameTime = 1 / float(m_TargetFPS);
  setTargetFrameRate(m_TargetFPS);
}

// At 60 frames a second, 0.010 seconds after the frame began, about 0.0067 are left. Until
// setTargetFPS has run the length is 0, so the result is not positive.
float GlobalConfig::OneFrameRestTime() { return float(m_OneFrameTime - (GF::Seconds() - GF::FrameBegin())); }

int32_t GlobalConfig::GetDeviceLevel() {
  const int32_t memory = systemMemoryMegabytes();
  // Filled in only while it is 0, so a limit set earlier stays. 2000 megabytes get the larger
  // limit, 1999 the smaller.
  if (s_MaxLockResSize == 0) s_MaxLockResSize = memory >= 2000 ? 60000000 : 30000000;
  return HardwareConfig::Level(HardwareConfig::GetPhoneLevel(), processorMegahertz(), memory);
}

const std::string& GlobalConfig::GetSystemInfo() {
  // Put together at the first call and kept, so the returned reference stays valid and later calls
  // cost nothing.
  static const std::string info =
      "\nDeviceModel:" + deviceModel() + ",\nGraphicsDevice:" + graphicsCapability("graphicsDeviceName") + ",";
  return info;
}

const std::string& GlobalConfig::GetWinWriteRootPath() {
  // The folder is made once, at the first call; for data in /app/data it is /app/update. Later
  // calls don't create it again.
  static const std::string root = [] {
    const std::string folder = parentFolder(dataFolder()) + "/update";
    makeFolders(folder);
    return folder;
  }();
  return root;
}

void GlobalConfig::AutoGC() { unloadUnused(); }

void GlobalConfig::setPhoneSafeArea(const Rect& area) {
  // An area that starts at 0, 0 and has the screen's full size counts as none. The comparison uses
  // the screen size at the time of the call, so a later change of resolution is not noticed here.
  s_bHasPhoneSafeArea =
      area.x != 0 || area.y != 0 || area.width != float(screenWidth()) || area.height != float(screenHeight());
  // Raised even when the same area is passed again.
  s_bPhoneSafeAreaChange = true;
  s_PhoneSafeArea = area;
}

void GlobalConfig::setUseRemoteFileServer(bool use) {
  s_IsMiniClient = use;
  // Switching off changes nothing else: the three switches below keep the values they have and are
  // not restored.
  if (!use) return;
  s_UseCache = false;
  s_NeedUnpackRes = false;
  s_UseDevelop = false;
}

void GlobalConfig::setUseDebug(bool use) {
  s_UseDebug = use;
  // On lets level 0 through. Off raises the level to at least 1 but keeps a stricter one: 3 stays
  // 3, though switching on and off again leaves 1.
  LDebug::setLogPassLevel(use ? 0 : std::max(LDebug::LogPassLevel(), 1));
}

bool GlobalConfigIP::IsIP(const std::string& url) {
  // Large enough for both families; the parsed bytes are not used, only the return value is.
  in6_addr address;
  return inet_pton(AF_INET, url.c_str(), &address) == 1 || inet_pton(AF_INET6, url.c_str(), &address) == 1;
}

void ProjectVx::setProject(const std::string& name) {
  // An empty name leads back to the trunk; "abc" makes Project() return "/project/abc".
  s_Project = name;
  logInfo("project--" + name);
}

// What scripts may read and set by name.
void GlobalConfig::describe(ClassOf<GlobalConfig>& c) {
  c.name("GlobalConfig")
      .open("Time", &Time)
      .open("Time_Ms", &Time_Ms)
      .open("DTime", &DTime)
      .open("DTime_Ms", &DTime_Ms)
      .open("unscaledTime", &unscaledTime)
      .open("unscaledDeltaTime", &unscaledDeltaTime)
      .open("FrameCount", &FrameCount)
      .open("TimeScale", &TimeScale)
      .open("TargetFPS", &TargetFPS, &setTargetFPS)
      .open("OneFrameRestTime", &OneFrameRestTime)
      .fn("GetFps", &GetFps)
      .fn("GetAvgFps", &GetAvgFps)
      .fn("GetMinFPS", &GetMinFPS)
      .fn("GetMaxFPS", &GetMaxFPS)
      .open("GameType", &GameType)
      .open("Is2DGame", &Is2DGame)
      .open("Is25DGame", &Is25DGame)
      .open("Is3DGame", &Is3DGame)
      .open("Is2DTerrain", &Is2DTerrain)
      .open("UseDebug", &UseDebug, &setUseDebug)
      .open("UseDevelop", &UseDevelop, &setUseDevelop)
      .open("IsBranch", &IsBranch)
      .fn("OpenDebug", &OpenDebug)
      .fn("GetDeviceLevel", &GetDeviceLevel)
      .fn("GetSystemInfo", &GetSystemInfo)
      .fn("AutoGC", &AutoGC);
  // Second names for the public members: they share the storage, so a value written under one name
  // is read under the other.
  c.var("s_tSinTime", &SinTime).var("s_tCosTime", &CosTime).var("s_dSinTime", &DSinTime).var("s_dCosTime", &DCosTime);
  c.var("s_tSinTime_ms", &SinTime_ms).var("s_tCosTime_ms", &CosTime_ms);
  c.var("s_dSinTime_ms", &DSinTime_ms).var("s_dCosTime_ms", &DCosTime_ms);
  FOR_SCRIPTS(
      SinTime, CosTime, DSinTime, DCosTime, SinTime_ms, CosTime_ms, DSinTime_ms, DCosTime_ms, s_bUseHalfLogicFrame,
      s_fMinFrameTime, s_fInstGameObjectElsp, s_GamePelqPelq, s_GameType, s_bHasPhoneSafeArea, s_bPhoneSafeAreaChange,
      s_PlatformFlash, s_PlatformWebGL, s_EngineMode, s_IsDisplayEditor, s_IsMiniClient, s_MiniMaxDiskSize,
      s_MiniCoexistVersionNum, s_ClearMiniCache, s_MainThreadID, s_EngineIsRuning, s_EngineInited, s_UseTestKey,
      s_OpenPerformanceCollect, s_OpenPerformanceHelper, s_DebugOtherDataPath, s_UseErrorResource,
      s_bErrorResourceCompatibility, s_bDelayLoadErrorTex, s_DefaultEngineQuality, s_AutoUpdateQuality, s_fAnimFPS,
      s_ComplexObjectFPS, s_TimeOutLevel, s_AntiAlias, s_UseABResource, s_UseCache, s_ResParallelDownLoad,
      s_CacheEffect, s_CacheModel, s_CacheTexture, s_CacheAnimation, s_CacheMaterial, s_CacheMerger,
      s_AutoReleaseStaticMaterial, s_MemorySizeThreshold, s_nModelCacheMax, s_nEffectCacheMax, s_MaxLockResSize,
      s_bSplitABRes, s_nEngineVersion, s_nResVersion, s_nResVersionB, s_bHasExtraPack, s_bNeedDiffExtraPackDownloaded,
      s_bExtraPackDownloaded, s_branchTag, s_NeedUnpackRes, s_NeedUpdateResVersion, s_TargetResVersion,
      s_UseFirstResPackage, s_bNoUseAssetBundle, s_bDelayLoadShader, s_bUseDeflateStream, s_nDownloadSpeed,
      s_bOpenMD5VerifyB, s_nSleepVerifyB, s_UseMinMemeroy, s_CsvDataLoadByMainThread, s_CsvDataLoadAndInit,
      s_bOpenFastCsvRead, s_FontLoadABForWebGl, s_ExportFontConfig, s_UseLuaScript, s_OpenFollowerScene,
      s_bPlayingSimpleCutScene, s_UseDirctionLight, s_PhotoStageUseRenderTarget, s_OptimizePath, s_RenderOrder,
      s_SuitModelNum, s_OfflineEffectState, s_uLookObjectHandle, s_DefaultShadowHeight, s_RenderObjectNums,
      s_ComponentNums, s_PointMaxDis, s_FloatStringMaxRenderCount, s_UseCombineEquipment, s_fBreakModelYOffset,
      s_fBreakModelRRance, s_fBreakModelSubModelOffset, SCALE_FACTOR, s_fSmallestNumber, v_gravity, s_animationType,
      CurrentCreateObjType, s_bAutoPick, s_bElementAutoAddResNameToCsv, s_bElementLoadJudgeResID,
      s_bElementOpenGroupLimit, s_bElementCheckResIsExits, s_bElementCheckResLogError, s_MaxElementAllocate,
      s_UseVrnInput, s_bUIUseSelfBoxCollider, s_bUILabelBoldNotUseSystem, s_bOpenSpeCamreaRay, s_bHDUILable,
      s_bMergerUIDrawCall, s_bUIDrawCallUseT2, s_bMergerUIDrawCallUseZWrite, s_bMergerUIAlpha, s_bUseAstc,
      s_bJudgeUISafeT2, s_touchMoveThreshold, s_touchClickThreshold, s_touchDoubleClickThreshold,
      s_touchStationaryThreshold, s_touchLogMoveDistance, c_maxSupportFingerNum, s_UseFMOD, s_FMODSampleRate,
      s_FMODRealChannel, s_FMODVirtualChannel, s_FMODSpeakerMode, s_FMODOutputMode, s_FMODLogEnable,
      s_FMODLiveUpdateEnable, s_FontResBeing, s_CustomResBeing, s_GameResBeing, s_VideoResBeing, s_MovieResBeing,
      s_ModelResBeing, s_EffectResBeing, s_ExtEffectResBeing, s_TexResBeing, s_AnimResBeing, s_MaterialResBeing,
      s_SceneCfgResBeing, s_EnvironmentResBeing, s_BoneResBeing, s_StroyResBeing, s_UVAnimResBeing, s_SoundResBeing,
      s_Sprite2DBeing, s_UIAtlasResBeing, s_UIFontResBeing, s_UITextureResBeing, s_PlumeResBeing, s_MeshBeing,
      s_MergerBeing, s_TerrainResBeing, s_SpriteResBeing, s_Skeleton2DResBeing, s_CutSceneResBeing, INVALILD_VALUE,
      s_DefaultFadeTime, s_CurMapWorldSizeX, s_CurMapWorldSizeY, ROTATE_X, ROTATE_Y, ROTATE_Z, ROTATE_ALL, ROTATE_MAX,
      s_UpdateBoundsTRS, s_UpdateColliderTRS);
  c.open("PhoneSafeArea", &PhoneSafeArea, &setPhoneSafeArea).fn("GetWinWriteRootPath", &GetWinWriteRootPath);
  // Bound to the setter so that a script's assignment also turns off the switches that don't go
  // with it. The plus turns the lambda into a plain function pointer.
  c.open("UseRemoteFileServer", +[] { return s_IsMiniClient; }, &setUseRemoteFileServer);
  // Scripts see the port as an int32_t. The cast back keeps the low 16 bits, so 70000 would be
  // stored as 4464.
  c.open(
      "s_FMODLiveUpdatePort", +[] { return int32_t(s_FMODLiveUpdatePort); },
      +[](int32_t port) { s_FMODLiveUpdatePort = uint16_t(port); });
  FOR_SCRIPTS(s_UTF8, s_DefaultChineseFormat, s_ResInfoName, s_ResInfoPath, s_CompressFunctionName, s_PINKERROR,
              s_DEFAULTWHITE, s_BLOCKTEX, s_TRANSPARENTERROR, s_COLOR, s_FlashLevel, s_EffectSymbol, s_MAINTEX,
              s_SPLIT_TEXURE_RGB, s_SPLIT_TEXURE_ALPHA, s_SPLIT_MAIN_ALPHA_NAME, s_XRayCOLOR, s_TextureOffest,
              s_mapResID2Version);
  // These are the bare variables: writing s_UseDebug leaves the level of LDebug as it is, whereas
  // UseDebug adjusts it.
  c.var("s_UseDebug", &s_UseDebug).var("s_UseDevelop", &s_UseDevelop).var("s_PhoneSafeArea", &s_PhoneSafeArea);

  // Only scripts know these.
  static bool s_UseLeakTraker = false;
  c.var("s_UseLeakTraker", &s_UseLeakTraker);
  // Static, because their addresses are handed out and must outlive this call.
  static constexpr int32_t s_DashN = '\n', s_DashR = '\r', s_DashT = '\t';
  c.var("s_DashN", &s_DashN).var("s_DashR", &s_DashR).var("s_DashT", &s_DashT);
  static constexpr uint32_t s_0 = 0, s_1 = 1;
  c.var("s_0", &s_0).var("s_1", &s_1);
  // s_32_0 is 1 and s_32_31 is 2147483648, which is why the shifted 1 is unsigned. The vector is
  // complete before an element's address is taken and const afterwards, so the addresses stay
  // valid.
  static const std::vector<uint32_t> bits = [] {
    std::vector<uint32_t> all;
    for (int i = 0; i < 32; ++i) all.push_back(1u << i);
    return all;
  }();
  for (size_t i = 0; i < bits.size(); ++i) c.var(("s_32_" + std::to_string(i)).c_str(), &bits[i]);
}

}  // namespace client
