// GlobalConfig: the frame's time, and the switches and settings that everything above the engine layer reads. The app
// sets those that differ from their defaults before the managers start. Main thread only.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/base/ordered_map.h"

namespace platform {
template <class T>
class ClassOf;
}

namespace client {

class Stage3DProxy;

class GlobalConfig {
 public:
  // --- The frame clock. SingletonManager advances it at the beginning of each frame; seconds, or milliseconds where
  // the name says so.

  static void _UpdateTime();
  // Engine time and this frame's share of it.
  static float Time() { return float(s_tTime); }
  static float DTime() { return s_dTime; }
  static float Time_Ms() { return s_tTime_ms; }
  static float DTime_Ms() { return s_dTime_ms; }
  // When the frame began, and its length before TimeScale.
  static float unscaledTime() { return s_unscaledTime; }
  static float unscaledDeltaTime() { return s_unscaledDeltaTime; }
  static float TimeScale() { return s_EngineUpdateSpeed; }
  static float FrameCount() { return float(s_frameCount); }
  // Sine and cosine of these times; effects read them, and may set them.
  static inline float SinTime = 0, CosTime = 0, DSinTime = 0, DCosTime = 0;
  static inline float SinTime_ms = 0, CosTime_ms = 0, DSinTime_ms = 0, DCosTime_ms = 0;

  // Frames a second: of the last frame, running average, extremes.
  static float GetFps() { return m_FPS; }
  static float GetAvgFps() { return m_avgFPS; }
  static float GetMinFPS() { return m_MinFPS; }
  static float GetMaxFPS() { return m_MaxFPS; }
  // At least 30.
  static int32_t TargetFPS() { return m_TargetFPS; }
  static void setTargetFPS(int32_t framesPerSecond);
  // The length of a frame at that rate; 0 until the rate is set once.
  static float OneFrameTime() { return m_OneFrameTime; }
  // How much of it this frame has left; below 0 when it took too long.
  static float OneFrameRestTime();

  // Logic managers run on about every second frame, at most once in this time.
  static inline bool s_bUseHalfLogicFrame = true;
  static inline float s_fMinFrameTime = 0.066f;
  // Seconds spent on instantiating objects in this frame.
  static inline float s_fInstGameObjectElsp = 0;

  // --- What kind of game

  // 0: 2D, 1: 2.5D, 2 and 3: 3D, 4: the ball game, which is 2D.
  static constexpr int32_t s_GamePelqPelq = 4;
  static inline int32_t s_GameType = 2;
  static int32_t GameType() { return s_GameType; }
  static bool Is2DGame() { return s_GameType == 0 || s_GameType == s_GamePelqPelq; }
  static bool Is25DGame() { return s_GameType == 1; }
  static bool Is3DGame() { return s_GameType == 2 || s_GameType == 3; }
  static bool Is2DTerrain() { return Is2DGame() || Is25DGame(); }

  // --- The device

  // 0 low, 1 middle, 2 high.
  static int32_t GetDeviceLevel();
  // Device model and graphics device, for reports.
  static const std::string& GetSystemInfo();
  // Desktop: the folder beside the program's data that takes updates.
  static const std::string& GetWinWriteRootPath();
  // Lets go of assets that nobody uses.
  static void AutoGC();
  // The part of the screen that no notch covers, in pixels.
  static const Rect& PhoneSafeArea() { return s_PhoneSafeArea; }
  static void setPhoneSafeArea(const Rect& area);
  static inline bool s_bHasPhoneSafeArea = false;
  static inline bool s_bPhoneSafeAreaChange = false;

  // --- Platform and mode

  static inline bool s_PlatformFlash = false;
  static inline bool s_PlatformWebGL = false;
  static inline int32_t s_EngineMode = 0;  // 0: the game; others are tools
  static inline bool s_IsDisplayEditor = false;
  static inline bool s_IsMiniClient = false;  // fetches resources when they are needed
  static inline int32_t s_MiniMaxDiskSize = 1073741824;
  static inline int32_t s_MiniCoexistVersionNum = 1;
  static inline bool s_ClearMiniCache = false;
  static inline int32_t s_MainThreadID = 0;
  static inline bool s_EngineIsRuning = false;
  static inline bool s_EngineInited = false;
  static inline Stage3DProxy* s_Stage = nullptr;
  // Resources come from a file server instead of the installation.
  static void setUseRemoteFileServer(bool use);

  // --- Debug and development

  // Debug output: also sets what LDebug lets through.
  static bool UseDebug() { return s_UseDebug; }
  static void setUseDebug(bool use);
  static void OpenDebug() { setUseDebug(true); }
  // Resources come from the developers' asset folder.
  static bool UseDevelop() { return s_UseDevelop; }
  static void setUseDevelop(bool use) { s_UseDevelop = use; }
  static inline bool s_UseTestKey = false;
  static inline bool s_OpenPerformanceCollect = false;
  static inline bool s_OpenPerformanceHelper = true;
  static inline std::string s_DebugOtherDataPath;
  static inline bool s_UseErrorResource = true;  // foot shadow and default textures are loaded at start
  static inline bool s_bErrorResourceCompatibility = false;
  static inline bool s_bDelayLoadErrorTex = false;

  // --- Quality and frame

  static inline int32_t s_DefaultEngineQuality = 2;  // set once the engine has started
  static inline bool s_AutoUpdateQuality = true;     // a slow device gets a lower quality
  static inline float s_fAnimFPS = 1 / 30.f;         // seconds of one animation frame
  static inline int32_t s_ComplexObjectFPS = 24;
  static inline float s_TimeOutLevel = 2;
  static inline int32_t s_AntiAlias = 4;

  // --- Resources, versions and caches

  static inline bool s_UseABResource = false;
  static inline bool s_UseCache = true;
  static inline bool s_ResParallelDownLoad = true;
  static inline bool s_CacheEffect = true, s_CacheModel = true, s_CacheTexture = true;
  static inline bool s_CacheAnimation = true, s_CacheMaterial = true, s_CacheMerger = true;
  static inline bool s_AutoReleaseStaticMaterial = true;
  static inline float s_MemorySizeThreshold = 2048;
  static inline int32_t s_nModelCacheMax = 128;
  static inline int32_t s_nEffectCacheMax = 64;
  static inline int32_t s_MaxLockResSize = 0;  // set by GetDeviceLevel
  static inline bool s_bSplitABRes = true;
  static inline int32_t s_nEngineVersion = 2;  // of the table formats
  // The versions of the main and the extra package, and of resources that were patched one by one; see FileHelper.
  static inline int32_t s_nResVersion = 1;
  static inline int32_t s_nResVersionB = 1;
  static inline std::optional<OrderedMap<int32_t, int32_t>> s_mapResID2Version;
  static inline bool s_bHasExtraPack = false;
  static inline bool s_bNeedDiffExtraPackDownloaded = false;
  static inline bool s_bExtraPackDownloaded = false;
  static inline std::string s_branchTag;
  static bool IsBranch() { return !s_branchTag.empty(); }
  static inline bool s_NeedUnpackRes = true;
  static inline bool s_NeedUpdateResVersion = false;
  static inline int32_t s_TargetResVersion = 8;
  static inline bool s_UseFirstResPackage = false;
  static inline bool s_bNoUseAssetBundle = true;
  static inline bool s_bDelayLoadShader = true;
  static inline bool s_bUseDeflateStream = true;
  static inline int32_t s_nDownloadSpeed = 0;  // bytes a second, 0: no limit
  static inline bool s_bOpenMD5VerifyB = true;
  static inline int32_t s_nSleepVerifyB = 8;
  static inline bool s_UseMinMemeroy = true;

  // --- Tables, fonts and scripts

  static inline bool s_CsvDataLoadByMainThread = false;
  static inline bool s_CsvDataLoadAndInit = true;
  static inline bool s_bOpenFastCsvRead = false;
  static inline bool s_FontLoadABForWebGl = true;
  static inline bool s_ExportFontConfig = true;
  static inline bool s_UseLuaScript = false;

  // --- Scene, objects and effects

  static inline bool s_OpenFollowerScene = false;
  static inline bool s_bPlayingSimpleCutScene = false;
  static inline bool s_UseDirctionLight = true;
  static inline bool s_PhotoStageUseRenderTarget = true;
  static inline bool s_OptimizePath = true;
  static inline int32_t s_RenderOrder = 0;
  static inline int32_t s_SuitModelNum = 20;
  static inline bool s_OfflineEffectState = false;
  static inline uint32_t s_uLookObjectHandle = 0;
  static inline float s_DefaultShadowHeight = 0;
  static inline int32_t s_RenderObjectNums = 0;  // living render objects, counted by their owners
  static inline int32_t s_ComponentNums = 0;
  static inline float s_PointMaxDis = 16;
  static inline int32_t s_FloatStringMaxRenderCount = 120;
  static inline bool s_UseCombineEquipment = false;
  static inline float s_fBreakModelYOffset = 3;
  static inline float s_fBreakModelRRance = 3;
  static inline float s_fBreakModelSubModelOffset = 0.5f;
  static inline float SCALE_FACTOR = 0.01f;
  static inline float s_fSmallestNumber = 1e-22f;
  static inline Vec3 v_gravity{0, -9.8f, 0};
  static inline int32_t s_animationType = 1;
  static inline int32_t CurrentCreateObjType = -1;
  static inline bool s_bAutoPick = false;
  static inline bool s_bElementAutoAddResNameToCsv = true;
  static inline bool s_bElementLoadJudgeResID = true;
  static inline bool s_bElementOpenGroupLimit = true;
  static inline bool s_bElementCheckResIsExits = true;
  static inline bool s_bElementCheckResLogError = true;
  static inline int32_t s_MaxElementAllocate = 256;

  // --- Interface

  static inline bool s_UseVrnInput = false;
  static inline bool s_bUIUseSelfBoxCollider = true;
  static inline bool s_bUILabelBoldNotUseSystem = true;
  static inline bool s_bOpenSpeCamreaRay = true;
  static inline bool s_bHDUILable = true;
  static inline bool s_bMergerUIDrawCall = false;
  static inline bool s_bUIDrawCallUseT2 = true;
  static inline bool s_bMergerUIDrawCallUseZWrite = false;
  static inline bool s_bMergerUIAlpha = false;
  static inline bool s_bUseAstc = true;
  static inline bool s_bJudgeUISafeT2 = false;

  // --- Touch: squared pixels and seconds

  static inline float s_touchMoveThreshold = 400;
  static inline float s_touchClickThreshold = 0.3f;
  static inline float s_touchDoubleClickThreshold = 0.4f;
  static inline float s_touchStationaryThreshold = 0.5f;
  static inline float s_touchLogMoveDistance = 4;
  static constexpr int32_t c_maxSupportFingerNum = 10;

  // --- Sound

  static inline bool s_UseFMOD = true;  // the others here are only stored
  static inline int32_t s_FMODSampleRate = 48000;
  static inline int32_t s_FMODRealChannel = 64;
  static inline int32_t s_FMODVirtualChannel = 128;
  static inline int32_t s_FMODSpeakerMode = 0;  // the device's own
  static inline int32_t s_FMODOutputMode = 0;   // found by itself
  static inline bool s_FMODLogEnable = true;
  static inline bool s_FMODLiveUpdateEnable = true;
  static inline uint16_t s_FMODLiveUpdatePort = 9264;

  // --- Constants

  // A resource id from one of these up to the next belongs to that kind.
  static constexpr int32_t s_FontResBeing = 61;
  static constexpr int32_t s_CustomResBeing = 261;
  static constexpr int32_t s_GameResBeing = 1000;
  static constexpr int32_t s_VideoResBeing = 10000000;
  static constexpr int32_t s_MovieResBeing = 11000000;
  static constexpr int32_t s_ModelResBeing = 20000000;
  static constexpr int32_t s_EffectResBeing = 30000000;
  static constexpr int32_t s_ExtEffectResBeing = 35000000;
  static constexpr int32_t s_TexResBeing = 40000000;
  static constexpr int32_t s_AnimResBeing = 50000000;
  static constexpr int32_t s_MaterialResBeing = 60000000;
  static constexpr int32_t s_SceneCfgResBeing = 70000000;
  static constexpr int32_t s_EnvironmentResBeing = 72500000;
  static constexpr int32_t s_BoneResBeing = 75000000;
  static constexpr int32_t s_StroyResBeing = 80000000;
  static constexpr int32_t s_UVAnimResBeing = 89000000;
  static constexpr int32_t s_SoundResBeing = 90000000;
  static constexpr int32_t s_Sprite2DBeing = 95000000;
  static constexpr int32_t s_UIAtlasResBeing = 100000000;
  static constexpr int32_t s_UIFontResBeing = 105000000;
  static constexpr int32_t s_UITextureResBeing = 110000000;
  static constexpr int32_t s_PlumeResBeing = 115000000;
  static constexpr int32_t s_MeshBeing = 120000000;
  static constexpr int32_t s_MergerBeing = 130000000;
  static constexpr int32_t s_TerrainResBeing = 135000000;
  static constexpr int32_t s_SpriteResBeing = 140000000;
  static constexpr int32_t s_Skeleton2DResBeing = 141000000;
  static constexpr int32_t s_CutSceneResBeing = 145000000;

  static constexpr std::string_view s_UTF8 = "utf-8";
  static constexpr std::string_view s_DefaultChineseFormat = "gb2312";
  static constexpr std::string_view s_ResInfoName = "resinfo";
  static constexpr std::string_view s_ResInfoPath = "bytes/";
  static constexpr std::string_view s_CompressFunctionName = "zlib";
  static constexpr std::string_view s_PINKERROR = "pink";
  static constexpr std::string_view s_DEFAULTWHITE = "white";
  static constexpr std::string_view s_BLOCKTEX = "block";
  static constexpr std::string_view s_TRANSPARENTERROR = "transparent";
  // Shader properties.
  static constexpr std::string_view s_COLOR = "_Color";
  static constexpr std::string_view s_FlashLevel = "_FlashCol";
  static constexpr std::string_view s_EffectSymbol = "_EffectSymbol";
  static constexpr std::string_view s_MAINTEX = "_MainTex";
  static constexpr std::string_view s_SPLIT_TEXURE_RGB = "_rgb";
  static constexpr std::string_view s_SPLIT_TEXURE_ALPHA = "_alpha";
  static constexpr std::string_view s_SPLIT_MAIN_ALPHA_NAME = "_MainTex_Alpha";
  static constexpr std::string_view s_XRayCOLOR = "_alphacolor";
  static constexpr std::string_view s_TextureOffest = "_ST";

  static constexpr int32_t INVALILD_VALUE = 0;
  static constexpr float s_DefaultFadeTime = 0.2f;
  static constexpr int32_t s_CurMapWorldSizeX = 64, s_CurMapWorldSizeY = 64;
  static constexpr int32_t ROTATE_X = 0, ROTATE_Y = 1, ROTATE_Z = 2, ROTATE_ALL = 3, ROTATE_MAX = 4;
  static constexpr bool s_UpdateBoundsTRS = true, s_UpdateColliderTRS = true;

  static void describe(ClassOf<GlobalConfig>& c);

 private:
  static inline double s_tTime = 0;
  static inline float s_dTime = 0, s_tTime_ms = 0, s_dTime_ms = 0;
  static inline float s_unscaledTime = 0, s_unscaledDeltaTime = 0, s_EngineUpdateSpeed = 1;
  static inline int32_t s_frameCount = 0;
  static inline float m_FPS = 0, m_avgFPS = 0, m_MinFPS = 3.40282347e38f, m_MaxFPS = -3.40282347e38f;
  static inline int32_t m_TargetFPS = 60;
  static inline float m_OneFrameTime = 0;
  static inline bool s_UseDebug = true, s_UseDevelop = true;
  static inline Rect s_PhoneSafeArea{0, 0, 512, 512};
};

// Where the resource server is.
struct GlobalConfigIP {
  static inline std::string s_IPScheme = "https";
  static inline std::string s_IPAddress = "127.0.0.1";
  static inline std::string s_IPPort = "80";
  // Servers that offer the same, in order; the build configuration fills them.
  static inline std::vector<std::string> s_vIPAddress, s_vIPPort;
  static inline std::string s_ResCatalog;  // path segment below the server's root
  static inline std::vector<std::string> s_sourceAddress;

  // The text is an IPv4 or IPv6 address.
  static bool IsIP(const std::string& url);
  static int32_t GetHttpPort() { return 80; }
  static int32_t GetHttpsPort() { return 443; }
};

// The project whose resources are used; empty for the trunk.
class ProjectVx {
 public:
  static inline std::vector<std::string> s_AllProject;
  // "/project/NAME", or "".
  static std::string Project() { return s_Project.empty() ? "" : "/project/" + s_Project; }
  static void setProject(const std::string& name);
  static bool IsTrunk() { return s_Project.empty(); }

 private:
  static inline std::string s_Project;
};

}  // namespace client
