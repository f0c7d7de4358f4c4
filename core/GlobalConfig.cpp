/*
 * Keeps program-wide settings and the frame's clock, and opens both to scripts by name.
 * _UpdateTime begins a frame: it has GF stamp the time, then derives steps, engine time, sines and
 * frame rates from that one stamp, which OneFrameRestTime later measures against. Several setters
 * do more than store a value, since they clamp it or change settings that depend on it. The device
 * and path queries ask the platform, and two of them keep their first answer.
 */
#include "core/GlobalConfig.h"

#include <arpa/inet.h>

#include <algorithm>
#include <cmath>

#include "core/GF.h"
#include "core/HardwareConfig.h"
#include "core/LDebug.h"
#include "platform/app/loop.h"
#include "platform/app/paths.h"
#include "platform/app/screen.h"
#include "platform/app/system_info.h"
#include "platform/base/log.h"
#include "platform/gfx/device/capabilities.h"
#include "platform/io/file.h"
#include "platform/registry/registry.h"

namespace client {

void GlobalConfig::_UpdateTime() {
  // Has to come first: FrameBegin answers with the stamp that NewFrame sets, in whole
  // milliseconds, and the rest of the method builds on it.
  GF::NewFrame();
  const double now = GF::FrameBegin();
  // s_dTime still holds the previous frame's step here, as it is renewed only further down. The
  // lower bound of 0.001 prevents a division by zero and caps the rate at 1000; a step of 0.02
  // gives 50.
  m_FPS = 1 / std::max(s_dTime, 0.001f);
  // Zero stands for a clock that hasn't started. Engine time then begins at now, so the first step
  // is 0 instead of the whole time since the program started, and the average begins at the
  // current rate.
  if (s_tTime == 0) {
    s_tTime = now;
    m_avgFPS = m_FPS;
  }
  ++s_frameCount;
  // Against engine time, not the last frame's beginning: so no rounding error adds up.
  s_unscaledDeltaTime = float(now - s_tTime);
  s_dTime = s_unscaledDeltaTime * s_EngineUpdateSpeed;
  // Has to follow the difference taken above. At speed 1 engine time lands on now, so the next
  // difference is one frame long.
  s_tTime += (now - s_tTime) * s_EngineUpdateSpeed;
  s_unscaledTime = float(now);
  s_tTime_ms = float(s_tTime * 1000);
  s_dTime_ms = s_dTime * 1000;

  // These read the times set above, so they come after them. The arguments are radians: a step of
  // 0.02 s gives a DSinTime of about 0.02 and a DCosTime of about 0.9998, while the _ms pair takes
  // the same step as 20.
  DSinTime = std::sin(s_dTime);
  DCosTime = std::cos(s_dTime);
  SinTime = std::sin(Time());
  CosTime = std::cos(Time());
  SinTime_ms = std::sin(s_tTime_ms);
  CosTime_ms = std::cos(s_tTime_ms);
  DSinTime_ms = std::sin(s_dTime_ms);
  DCosTime_ms = std::cos(s_dTime_ms);

  // Half the weight goes to the newest rate: an average of 60 becomes 45 after a frame at 30, and
  // 37.5 after another.
  m_avgFPS = (m_avgFPS + m_FPS) / 2;
  m_MaxFPS = std::max(m_MaxFPS, m_FPS);
  m_MinFPS = std::min(m_MinFPS, m_FPS);
  s_fInstGameObjectElsp = 0;
}

void GlobalConfig::setTargetFPS(int32_t framesPerSecond) {
  // Requests below 30, zero and negative ones included, become 30, so the division below is never
  // by zero. The frame length and the platform's frame rate both follow the raised value.
  m_TargetFPS = std::max(framesPerSecond, 30);
  m_OneFrameTime = 1 / float(m_TargetFPS);
  setTargetFrameRate(m_TargetFPS);
}

// At 50 frames a second and 15 ms into the frame, 0.02 - 0.015 leaves 0.005 s. A frame that has
// overrun gives a negative number.
float GlobalConfig::OneFrameRestTime() { return float(m_OneFrameTime - (GF::Seconds() - GF::FrameBegin())); }

int32_t GlobalConfig::GetDeviceLevel() {
  const int32_t memory = systemMemoryMegabytes();
  // Asking for the level also settles this limit, but only while it is 0: 2000 MB gives 60000000,
  // 1999 MB gives 30000000. A value set earlier stays.
  if (s_MaxLockResSize == 0) s_MaxLockResSize = memory >= 2000 ? 60000000 : 30000000;
  return HardwareConfig::Level(HardwareConfig::GetPhoneLevel(), processorMegahertz(), memory);
}

const std::string& GlobalConfig::GetSystemInfo() {
  // Built at the first call and kept, so later calls neither ask the platform again nor notice a
  // change.
  static const std::string info =
      "\nDeviceModel:" + deviceModel() + ",\nGraphicsDevice:" + graphicsCapability("graphicsDeviceName") + ",";
  return info;
}

const std::string& GlobalConfig::GetWinWriteRootPath() {
  // The lambda runs once: a data folder /a/data leads to /a/update beside it. If the folder is
  // removed while the program runs, later calls don't make it again.
  static const std::string root = [] {
    const std::string folder = parentFolder(dataFolder()) + "/update";
    makeFolders(folder);
    return folder;
  }();
  return root;
}

void GlobalConfig::AutoGC() { unloadUnused(); }

void GlobalConfig::setPhoneSafeArea(const Rect& area) {
  // True unless the area is exactly the whole screen. On 2400 x 1080, an area from x = 80 with
  // width 2240 sets it. The screen size at the time of the call decides, so a new size needs a new
  // call.
  s_bHasPhoneSafeArea =
      area.x != 0 || area.y != 0 || area.width != float(screenWidth()) || area.height != float(screenHeight());
  // Raised even when the area is the same as before; this method never lowers it.
  s_bPhoneSafeAreaChange = true;
  s_PhoneSafeArea = area;
}

void GlobalConfig::setUseRemoteFileServer(bool use) {
  s_IsMiniClient = use;
  // Switching on forces the three settings below to false. Switching off doesn't bring them back,
  // so a caller who wants them has to set them again.
  if (!use) return;
  s_UseCache = false;
  s_NeedUnpackRes = false;
  s_UseDevelop = false;
}

void GlobalConfig::setUseDebug(bool use) {
  s_UseDebug = use;
  // Switching on sets the level to 0. Switching off raises it to at least 1 and keeps a higher
  // one: 0 becomes 1, 3 stays 3. The level from before switching on isn't remembered.
  LDebug::setLogPassLevel(use ? 0 : std::max(LDebug::LogPassLevel(), 1));
}

bool GlobalConfigIP::IsIP(const std::string& url) {
  // The IPv6 type has room for both kinds, as inet_pton writes 4 bytes for IPv4 and 16 for IPv6.
  // Only a bare numeric address passes; a host name, or an address with a scheme or port, doesn't.
  in6_addr address;
  return inet_pton(AF_INET, url.c_str(), &address) == 1 || inet_pton(AF_INET6, url.c_str(), &address) == 1;
}

void ProjectVx::setProject(const std::string& name) {
  s_Project = name;
  logInfo("project--" + name);
}

// What scripts may read and set by name.
void GlobalConfig::describe(ClassOf<GlobalConfig>& c) {
  // An entry with a getter alone is read-only. TargetFPS and UseDebug name their setters, so a
  // script's assignment gets the same lower bound of 30, or the same change of log level, as one
  // from C++.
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
// Hands the registry the variable's own address under its C++ name, so renaming a variable renames
// it for scripts. The setters above don't run on this path: a script that changes s_IsMiniClient
// leaves s_UseCache as it was.
#define OPEN(variable) c.var(#variable, &variable);
  // _UpdateTime writes the sines and cosines anew, so a value stored in one of them lasts until
  // its next call at most.
  OPEN(SinTime)
  OPEN(CosTime)
  OPEN(DSinTime) OPEN(DCosTime) OPEN(SinTime_ms) OPEN(CosTime_ms) OPEN(DSinTime_ms) OPEN(DCosTime_ms) OPEN(
      s_bUseHalfLogicFrame) OPEN(s_fMinFrameTime) OPEN(s_fInstGameObjectElsp) OPEN(s_GamePelqPelq) OPEN(s_GameType)
      OPEN(s_bHasPhoneSafeArea) OPEN(s_bPhoneSafeAreaChange) OPEN(s_PlatformFlash) OPEN(s_PlatformWebGL) OPEN(
          s_EngineMode) OPEN(s_IsDisplayEditor) OPEN(s_IsMiniClient) OPEN(s_MiniMaxDiskSize) OPEN(s_MiniCoexistVersionNum)
          OPEN(s_ClearMiniCache) OPEN(s_MainThreadID) OPEN(s_EngineIsRuning) OPEN(s_EngineInited) OPEN(s_UseTestKey) OPEN(
              s_OpenPerformanceCollect) OPEN(s_OpenPerformanceHelper) OPEN(s_DebugOtherDataPath) OPEN(s_UseErrorResource)
              OPEN(s_bErrorResourceCompatibility) OPEN(s_bDelayLoadErrorTex) OPEN(s_DefaultEngineQuality) OPEN(
                  s_AutoUpdateQuality) OPEN(s_fAnimFPS) OPEN(s_ComplexObjectFPS) OPEN(s_TimeOutLevel) OPEN(s_AntiAlias)
                  OPEN(s_UseABResource) OPEN(s_UseCache) OPEN(s_ResParallelDownLoad) OPEN(s_CacheEffect) OPEN(
                      s_CacheModel) OPEN(s_CacheTexture) OPEN(s_CacheAnimation) OPEN(s_CacheMaterial) OPEN(s_CacheMerger)
                      OPEN(s_AutoReleaseStaticMaterial) OPEN(s_MemorySizeThreshold) OPEN(s_nModelCacheMax) OPEN(s_nEffectCacheMax) OPEN(
                          s_MaxLockResSize) OPEN(s_bSplitABRes) OPEN(s_nEngineVersion) OPEN(s_nResVersion) OPEN(s_nResVersionB)
                          OPEN(s_bHasExtraPack) OPEN(s_bNeedDiffExtraPackDownloaded) OPEN(s_bExtraPackDownloaded) OPEN(s_branchTag) OPEN(
                              s_NeedUnpackRes) OPEN(s_NeedUpdateResVersion) OPEN(s_TargetResVersion)
                              OPEN(s_UseFirstResPackage) OPEN(s_bNoUseAssetBundle) OPEN(s_bDelayLoadShader) OPEN(
                                  s_bUseDeflateStream) OPEN(s_nDownloadSpeed) OPEN(s_bOpenMD5VerifyB) OPEN(s_nSleepVerifyB)
                                  OPEN(s_UseMinMemeroy) OPEN(s_CsvDataLoadByMainThread) OPEN(s_CsvDataLoadAndInit) OPEN(
                                      s_bOpenFastCsvRead) OPEN(s_FontLoadABForWebGl) OPEN(s_ExportFontConfig)
                                      OPEN(s_UseLuaScript) OPEN(s_OpenFollowerScene) OPEN(s_bPlayingSimpleCutScene) OPEN(s_UseDirctionLight) OPEN(
                                          s_PhotoStageUseRenderTarget) OPEN(s_OptimizePath) OPEN(s_RenderOrder) OPEN(s_SuitModelNum) OPEN(s_OfflineEffectState)
                                          OPEN(s_uLookObjectHandle) OPEN(s_DefaultShadowHeight) OPEN(s_RenderObjectNums) OPEN(
                                              s_ComponentNums) OPEN(s_PointMaxDis) OPEN(s_FloatStringMaxRenderCount) OPEN(s_UseCombineEquipment)
                                              OPEN(s_fBreakModelYOffset) OPEN(s_fBreakModelRRance) OPEN(s_fBreakModelSubModelOffset) OPEN(
                                                  SCALE_FACTOR) OPEN(s_fSmallestNumber) OPEN(v_gravity) OPEN(s_animationType) OPEN(CurrentCreateObjType)
                                                  OPEN(s_bAutoPick) OPEN(s_bElementAutoAddResNameToCsv) OPEN(s_bElementLoadJudgeResID) OPEN(
                                                      s_bElementOpenGroupLimit) OPEN(s_bElementCheckResIsExits) OPEN(s_bElementCheckResLogError)
                                                      OPEN(s_MaxElementAllocate) OPEN(s_UseVrnInput) OPEN(s_bUIUseSelfBoxCollider) OPEN(
                                                          s_bUILabelBoldNotUseSystem) OPEN(s_bOpenSpeCamreaRay) OPEN(s_bHDUILable)
                                                          OPEN(s_bMergerUIDrawCall) OPEN(s_bUIDrawCallUseT2) OPEN(s_bMergerUIDrawCallUseZWrite) OPEN(
                                                              s_bMergerUIAlpha) OPEN(s_bUseAstc) OPEN(s_bJudgeUISafeT2)
                                                              OPEN(s_touchMoveThreshold) OPEN(s_touchClickThreshold) OPEN(
                                                                  s_touchDoubleClickThreshold) OPEN(s_touchStationaryThreshold)
                                                                  OPEN(s_touchLogMoveDistance) OPEN(c_maxSupportFingerNum) OPEN(s_UseFMOD) OPEN(
                                                                      s_FMODSampleRate) OPEN(s_FMODRealChannel) OPEN(s_FMODVirtualChannel) OPEN(s_FMODSpeakerMode)
                                                                      OPEN(s_FMODOutputMode) OPEN(s_FMODLogEnable) OPEN(
                                                                          s_FMODLiveUpdateEnable) OPEN(s_FontResBeing) OPEN(s_CustomResBeing)
                                                                          OPEN(s_GameResBeing) OPEN(s_VideoResBeing) OPEN(
                                                                              s_MovieResBeing) OPEN(s_ModelResBeing) OPEN(s_EffectResBeing)
                                                                              OPEN(s_ExtEffectResBeing) OPEN(s_TexResBeing) OPEN(
                                                                                  s_AnimResBeing) OPEN(s_MaterialResBeing)
                                                                                  OPEN(s_SceneCfgResBeing) OPEN(s_EnvironmentResBeing) OPEN(
                                                                                      s_BoneResBeing) OPEN(s_StroyResBeing)
                                                                                      OPEN(s_UVAnimResBeing) OPEN(s_SoundResBeing) OPEN(
                                                                                          s_Sprite2DBeing) OPEN(s_UIAtlasResBeing)
                                                                                          OPEN(s_UIFontResBeing) OPEN(
                                                                                              s_UITextureResBeing) OPEN(s_PlumeResBeing)
                                                                                              OPEN(s_MeshBeing) OPEN(
                                                                                                  s_MergerBeing) OPEN(s_TerrainResBeing)
                                                                                                  OPEN(s_SpriteResBeing) OPEN(
                                                                                                      s_Skeleton2DResBeing) OPEN(s_CutSceneResBeing)
                                                                                                      OPEN(INVALILD_VALUE) OPEN(
                                                                                                          s_DefaultFadeTime) OPEN(s_CurMapWorldSizeX)
                                                                                                          OPEN(s_CurMapWorldSizeY) OPEN(
                                                                                                              ROTATE_X) OPEN(ROTATE_Y)
                                                                                                              OPEN(ROTATE_Z) OPEN(
                                                                                                                  ROTATE_ALL)
                                                                                                                  OPEN(
                                                                                                                      ROTATE_MAX)
                                                                                                                      OPEN(
                                                                                                                          s_UpdateBoundsTRS)
                                                                                                                          OPEN(
                                                                                                                              s_UpdateColliderTRS)
#undef OPEN
}

}  // namespace client
