// What scripts reach by name of the helpers and managers of this folder that have no description of their own.
#include "app/capture/ScreenshotLists.h"
#include "app/capture/Screenshots.h"
#include "app/config/SkinSingleton.h"
#include "app/login/OriginSceneManager.h"
#include "app/sdk/SyloSDKInterface.h"
#include "app/sdk/SyloxConst.h"
#include "app/sdk/SyloxResults.h"
#include "app/startup/CodeSteps.h"
#include "app/startup/EngineSteps.h"
#include "app/startup/InitCommandQueue.h"
#include "app/util/GameStringProxy.h"
#include "app/voice/VoiceSingleton.h"
#include "core/Classes.h"
#include "core/frame/SingletonNumbers.h"
#include "platform/base/json.h"
#include "platform/base/text.h"
#include "platform/base/value.h"

namespace client {

// The first name is the type, the others are the members that scripts may reach. A description has
// effect only once registerAppHelpers below lists its type.
HELPER_FOR_SCRIPTS(CorvaConstExtension, ToPartnerId, ToStoreTypeName, ParseLoginProviderType,
                   ParseGetPlayGameServiceType)

HELPER_FOR_SCRIPTS(DllJinHuaStep, CheckPCBuildMode)

#define NUMBER(name) c.open(#name, +[] { return int32_t(client::eGameSingletonDeclare::name); });
DESCRIBE(eGameSingletonDeclare) {
  // The name is given as text, so renaming the C++ type would leave the name that scripts use as
  // it is.
  c.name("eGameSingletonDeclare");
  // NUMBER opens each of these under its own spelling, with a getter that casts the constant to
  // int32_t: scripts see plain numbers. The getters capture nothing, so the plus sign can turn
  // them into function pointers.
  EACH(NUMBER, eByteSocket, eSocketManager, eCallTimer, eCfgManager, eCharacterMgr, eRoleData, eCursor, eSceneMgr,
       eLuaCallbackMgr, eCallbackMgr, eSkillShow, eJoystick, eDisplayCallTimer, eTimerBridge, eIntervalTimer, eVoice)
}
#undef NUMBER

// Scripts look these up by spelling, InitLoaclIpStep included. Correcting one means changing its
// declaration and the scripts along with it.
HELPER_FOR_SCRIPTS(eInitStep, NONE, CenterDataStep, InitGameStep, InitBuildConfigStep, LuaFirstUnPackStep,
                   VerConfigStep, StartConfigStep, DllFuHuaStep, TarvicDiffFuHuaStep, LuaDiffFuHuaStep, InitEngineStep,
                   InitLuaStep, ResFuHuaStep, CheckExtraPackageStep, InitShaderStep, InitLazyCSVStep, InitLogoMovieStep,
                   LuaDiffFuHuaExStep, SkinConfigStep, InitLoaclIpStep)

DESCRIBE(GameStringProxy) {
  using M = client::GameStringProxy;
  c.name("GameStringProxy");
  // A character is a text of one for scripts.
  c.fn("GetChar", +[](std::string_view text, int32_t at) { return toUtf8(std::u16string(1, M::GetChar(text, at))); });
  // Built from a count and a character, so the text has a length of exactly one whatever the
  // character is.
  c.open("EMPYT", +[] { return std::string(1, M::EMPYT); });
  FOR_SCRIPTS(NumToString, NumToString2, NumDigit, Split, s_Arr_UNDER_CHAR_DOT, s_Arr_UNDER_CHAR_DOLL,
              s_Arr_UNDER_CHAR_DOU, s_Arr_UNDER_COLON, s_Arr_UNDER_LINE, tempToString, tempToString2, s_UNDER_CHAR,
              s_F_SLASH_ONE, s_ADD_STR, s_UNDER_LINE, s_MID_CHAR, s_BLANK_CHAR, s_STAR_CHAR, s_UNDER_COLON,
              s_UNDER_PERCENT, s_UNDER_CHAR_DOLL, s_AND_CHAR, s_W_CHAR, s_E_CHAR, s_RIGHTARCHER_CHAR,
              s_EXCLAMATORY_CHAR, s_SHARP_CHAR, s_BIG_COLON, s_SPAN_CHAR, s_LEFT_NAME_CHAR, s_RIGHT_NAME_CHAR,
              s_RIGHT_ARROW, s_RIGHT_DOT_CHAR, s_NEXT_LINE, s_NEXT_ONELINE, undefined);
  // The letters' two lists differ in nothing but case: A and a are separate members, and a lookup
  // that ignored case would mix them up.
  FOR_SCRIPTS(A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z);
  FOR_SCRIPTS(a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r, s, t, u, v, w, x, y, z);
}

HELPER_FOR_SCRIPTS(GameStringUtils, GetNameLength)

HELPER_FOR_SCRIPTS(JsonHelper, parseJsonObjectWithFix, parseJsonObjectWithFix2)

HELPER_FOR_SCRIPTS(OriginSceneConst, CreateRole, ChoseRole, PlayStateAttack, PlayStateBack)

HELPER_FOR_SCRIPTS(ReBootLuaStep, IsLuaInitOk)

DESCRIBE(ScreenCacheMgr) {
  // These two calls go to the free functions in screenshots, which take parallel lists of numbers
  // and build the targets and watermarks from them. The manager's own versions expect those
  // ready-made.
  c.name("ScreenCacheMgr").fn("ExecuteScreenCache", &screenshots::ExecuteScreenCache);
  c.fn("ExecuteSetScreenCacheTex", &screenshots::ExecuteSetScreenCacheTex);
  // A number or no argument at all: these need no conversion, so the manager's own methods serve.
  FOR_SCRIPTS(ExecuteDestoryScreenCacheById, ExecuteDestoryScreenCache);
}

DESCRIBE(ScreenCaptureMgr) {
  // Only the capture has targets and watermarks to convert. The four methods below take no
  // arguments and work on the photo or the view that a capture has left behind.
  c.name("ScreenCaptureMgr").fn("ExecuteCapture", &screenshots::ExecuteCapture);
  FOR_SCRIPTS(SaveFile, SendIosSaveFile, JudgeIsCameraPermission, DestroyCaptureView);
}

// ExecuteShareScreenCache or its variant with a rectangle has to come first. GetShareBitmapData
// gives the new picture only after the callback of that request, because the file is made on
// another thread.
HELPER_FOR_SCRIPTS(ShareScreenCacheMgr, ExecuteShareScreenCache, ExecuteShareScreenCache2, GetShareBitmapData,
                   SendIosSaveFile, ExecuteDestoryShareScreenCache)

DESCRIBE(SkinSingleton) {
  c.name("SkinSingleton").open("Instance", &Inst);
  // The folder without its first and last character: "/abc/" has five, so substr(1, 3) gives
  // "abc". The folder must not be empty, since substr throws when it starts beyond the end.
  // DIR_NAME2 gives the same text whole.
  c.open(
      "DIR_NAME",
      +[] { return std::string(client::SkinSingleton::folder.substr(1, client::SkinSingleton::folder.size() - 2)); });
  c.open("DIR_NAME2", +[] { return std::string(client::SkinSingleton::folder); });
  FOR_SCRIPTS(init, GetSkinName, GetResSkinPath, GetResVersion, GetResSkinPathLocalOrUrl);
}

// Any method of the plug-in, with its arguments as a list.
template <plugin::Result result>
Value callSylo(const std::string& methodName, const ValueList& args) {
  // The kind of result is a template parameter, not an argument, so each kind is a function of its
  // own whose address can be registered. The method's name serves twice, as the call's name and as
  // its method.
  return SyloSDKInterface::Call({.name = methodName, .result = result, .method = methodName}, args);
}

DESCRIBE(SyloSDKInterface) {
  using enum plugin::Result;
  // Each read makes a new StandIn, so two reads of inst are not the same object.
  c.name("SyloSDKInterface").open("inst", +[] { return std::make_shared<StandIn>(); });
  FOR_SCRIPTS(IsKorea, KoreaType, CallStaticParm, ShowWebView, InitializeBilingStore, DisplayLeaderboard,
              SetAchievement, SendAdjustEvent, RequestTransactionID);
  // Four script names share one template. The name a script picks settles the kind of result:
  // none, a truth value, a 32-bit number or a text.
  c.fn("CallStatic", &callSylo<None>).fn("CallStaticRetBool", &callSylo<Bool>);
  c.fn("CallStaticRetInt", &callSylo<Int32>).fn("CallStaticRetString", &callSylo<Text>);
}

// The four kSTORETYPE names stand both here and in SyloxConstValue, so a script has to name the
// right class as well as the member.
HELPER_FOR_SCRIPTS(SyloxConstKey, kCLIENT_ID, kCLIENT_SECRET, kSERVICE_CODE, kSERVER_MODE, kKESTRA_SSO_USE,
                   kKESTRA_THIRDPARTY, kSYLOX_REGION, kMAINTENANCE_WEBVIEW_OPEN, kWEBVIEW_ORIENTATION,
                   kDEFAULT_CUSTOM_PUSH_LAYOUT, kAPP_VERSION, kPUSH_SENDER_ID, kNAVER_CLIENT_ID, kNAVER_CLIENT_SECRET,
                   kNAVER_CLIENT_NAME, kNAVER_CLIENT_CALLBACK_URL, kKESTRA_CLIENT_ID, kKESTRA_CLIENT_SECRET,
                   kKESTRA_CLIENT_CALLBACK_URL, kKESTRA_GLOBAL_CLIENT_ID, kKESTRA_GLOBAL_CLIENT_SECRET,
                   kKESTRA_GLOBAL_CLIENT_CALLBACK_URL, kKESTRA_CBT_CLIENT_ID, kKESTRA_CBT_CLIENT_SECRET,
                   kKESTRA_CBT_CLIENT_CALLBACK_URL, kGOOGLE_CLINET_ID, kTSTORE_APP_ID, kLOGIN_KESTRA, kLOGIN_NAVER,
                   kLOGIN_GOOGLE, kLOGIN_FACEBOOK, kLOGIN_KAKAO, kLOGIN_TWITTER, kLOGIN_KESTRA_GLOBAL,
                   kLOGIN_KESTRA_CBT, kLOGIN_KESTRA_GUEST, kLOGIN_APPLE_GAMECENTER, kLOGIN_GOOGLE_PLAY_GAME_SERVICES,
                   kLOGIN_LINE, kLOGIN_KESTRA_JP, kLOGIN_NINTENDO_DEV, kLOGIN_NINTENDO, kLOGIN_APPLE,
                   kSTORETYPE_GOOGLEPLAY, kSTORETYPE_TSTORE, kSTORETYPE_ONESTORE, kSTORETYPE_APPSTORE, kSTORE_TYPE,
                   kServicePolicy, kPrivacyPolicy)

HELPER_FOR_SCRIPTS(SyloxConstValue, kSERVERMODE_ALPHA, kSERVERMODE_LIVE, kWEBVIEW_ORIENTATION_ALL,
                   kWEBVIEW_ORIENTATION_PORTRAIT, kWEBVIEW_ORIENTATION_LANDSCAPE, kSTORETYPE_GOOGLEPLAY,
                   kSTORETYPE_TSTORE, kSTORETYPE_ONESTORE, kSTORETYPE_APPSTORE, kSTORE_NAME, kPARTNER_CODE_KESTRA,
                   kPARTNER_CODE_FACEBOOK, kPARTNER_CODE_NAVER, kPARTNER_CODE_GOOGLE, kPARTNER_CODE_TWITTER,
                   kPARTNER_CODE_KAKAOTALK, kPARTNER_CODE_KESTRA_GUEST, kPARTNER_CODE_KESTRA_GLOBAL,
                   kPARTNER_CODE_KESTRA_CBT, kPARTNER_CODE_APPLE_GAMECENTER, kPARTNER_CODE_GOOGLE_PLAY_GAME_SERVICES,
                   kPARTNER_CODE_LINE, kPARTNER_CODE_KESTRA_JP, kPARTNER_CODE_NINTENDO_DEV, kPARTNER_CODE_NINTENDO,
                   kPARTNER_CODE_APPLE, kSYLOX_REGION_KR, kSYLOX_REGION_GLOBAL)

DESCRIBE(SyloxError) {
  c.name("SyloxError");
// Turns each RESULT entry of the included list into a getter: an entry with the name Sample and
// the code 5 would open "Sample" as 5. The macro must exist before the include, and it is removed
// afterwards so that another user of the list can define its own.
#define RESULT(name, code) c.open(#name, +[] { return int32_t(code); });
#include "app/sdk/SyloxErrors.inc"
#undef RESULT
}

HELPER_FOR_SCRIPTS(SyloxParamUtils, AsInt, AsDouble, AsBool, AsString)

MANAGER_FOR_SCRIPTS(VoiceSingleton, InitSDK, StartRecord, StopRecord)

void registerAppHelpers() {
  // Descriptions and this list have to be kept in step by hand. A type that is described above but
  // absent here compiles and still stays unregistered by this call.
  registerStandIns<CorvaConstExtension, DllJinHuaStep, eGameSingletonDeclare, eInitStep, GameStringProxy,
                   GameStringUtils, JsonHelper, OriginSceneConst, ReBootLuaStep, ScreenCacheMgr, ScreenCaptureMgr,
                   ShareScreenCacheMgr, SkinSingleton, SyloSDKInterface, SyloxConstKey, SyloxConstValue, SyloxError,
                   SyloxParamUtils, VoiceSingleton>();
}

}  // namespace client
