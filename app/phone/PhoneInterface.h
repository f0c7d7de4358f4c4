// PhoneInterface: everything the app asks of the phone and has it do, through static methods of the phone's plug-in.
// Main thread.
//
//   PhoneInterface::setBrightness(50);
//   if (!PhoneInterface::CurCallError().empty()) ...    // this phone can't
//
// Calls never fail: a method that the phone lacks answers "", 0 or false and leaves its error. Only the three that
// answer 64 bits throw. Where isAndroid() is false (it is true on Linux) nothing happens and the answers are fixed.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "core/Platform.h"
#include "platform/app/system_info.h"
#include "platform/base/value.h"

namespace client {

enum class cEM_NetType : int32_t { NONE, WIFI, _2G, _3G, _4G };
// "WIFI"; the number for a value without a name.
std::string nameOf(cEM_NetType type);

// What the phone has told and is not asked again.
struct PhoneFacts {
  std::string _gid = "-1", _pid = "-1";
  int32_t sdkVersion = -1;
  bool _hasReportEventMethod = true;
};

class PhoneInterface {
 public:
  // The plug-in's class; other services of the phone are methods of it too.
  static constexpr std::string_view PLUGINPATH = "com.pomex.pomex.newplugin.CorvaInterface";
  static constexpr const char* androidRecordPermission = "android.permission.RECORD_AUDIO";
  static constexpr const char* androidCameraPermission = "android.permission.CAMERA";

  static bool isEditor() { return false; }
  static bool isAndroid() { return runtimePlatform() == RuntimePlatform::Android; }
  static bool isIos() { return runtimePlatform() == RuntimePlatform::IPhone; }
  static bool isWindows() { return runtimePlatform() == RuntimePlatform::Windows; }

  // --- Any method by its name

  // Why the last call failed; empty when it didn't.
  static const std::string& CurCallError() { return curCallError; }
  // The method "ThrowException" is there to fail: its error goes up to the caller.
  static void CallStatic(const std::string& methodName, const ValueList& args = {});
  // Each argument and a blank; "null" for one that is missing, and for no list.
  static std::string ObjToString(const ValueList* args);
  static void CallStaticParm(const std::string& methodName, const Value& arg) { CallStatic(methodName, {arg}); }
  // Nothing when the call failed; no argument is given for none.
  static std::optional<std::string> CallStaticParmReturn(const std::string& methodName, const Value& arg);

  // --- The platform's SDK

  static bool GetPXSDKInitStatus() { return !isAndroid() || number("GetPXSDKInitStatus") == 1; }
  // The outcome reaches PhoneMsgReceiver.
  static void InitPXSDK() { call("initPXSDK"); }
  // Waits for the SDK's start if need be; see PhoneMsgReceiver.
  static void Login();
  static inline bool IsWaitSdkInitSuccLogin = false;
  static void SDKLogout() { call("SDKLogout"); }
  // The game's and the publisher's id.
  static std::string GetGid();
  static std::string GetPid();
  // The same without asking the phone.
  static std::string GetCGameId() { return isAndroid() ? known._gid : "0"; }
  static void ReportEvent(const std::string& eventParentId, const std::string& eventId, const std::string& eventName,
                          const std::string& extra);
  // Push messages.
  static void GetUIInit() { call("SDKGetUIInit"); }
  static std::string GetUICid();
  static std::string GetUICurCid() { return ""; }

  // --- The device

  // The device's id: the phone's, else one that is made once and kept.
  static std::string GetIMEI();
  static std::string GetAndroidID() { return text("GetAndroidID"); }
  static std::string GetMSAInfo() { return text("GetMSAInfo"); }
  static std::string GetDeviceId() { return deviceId(); }
  static std::string GetDeviceName() { return deviceName(); }
  static std::string GetPhoneBrandVersion() { return text("GetPhoneMsg"); }
  static std::string GetVersion() { return text("GetVersion"); }
  static int32_t GetAndroidSDKVersion();
  static std::string GetPackageName();
  static std::string GetPackageVersion();
  static cEM_NetType GetCurNetType();
  static int32_t GetSignalIntendity() { return number("GetSignalStr", 3); }
  static int32_t GetBattery() { return int32_t(batteryLevel() * 100); }  // percent, -100 when unknown
  // Memory in the plug-in's unit by 1024, disk space in its own; the last one in MiB.
  static int64_t GetSubMemoryLine() { return large("GetSubMemoryLine", 2048, 1024); }
  static int64_t GetCurUseMemorySize() { return large("GetCurUseMemorySize", 2048000000, 1024); }
  static int64_t GetFreeDiskSpace() { return large("GetFreeDiskSpace", 2048000000, 1); }
  static int64_t GetToltalDiskSpace() { return isAndroid() ? 512 : 2048000000; }
  static int64_t GetFreeDiskSpaceCommon();

  // --- The screen, in pixels of the display

  static int32_t GetScreenWidth();
  static int32_t GetScreenHeight();
  static int32_t GetScreenAdapationHeight() { return number("GetScreenAdapationHeight"); }  // of the notch
  static int32_t GetScreenAdapationHeightFromSDK() { return number("GetScreenAdapationHeightFromSDK"); }
  static int32_t GetSafeAreaBottom() { return number("GetSafeAreaBottom"); }
  static int32_t getScreenBrightness() { return number("getScreenBrightness"); }
  static void setBrightness(int32_t brightness) { call("setBrightness", {brightness}); }
  static void LowBrightness() { setBrightness(-2); }
  static void saveBrightness(int32_t) { call("saveBrightness"); }  // the plug-in saves what is set
  static bool isAutoBrightness() { return flag("isAutoBrightness"); }
  static void stopAutoBrightness() { call("stopAutoBrightness"); }
  static void startAutoBrightness() { call("startAutoBrightness"); }

  // --- Permissions, camera and microphone

  static bool IsHasSomePermission(const std::string& type) { return flag("IsHasSomePermission", {type}); }
  static bool IsHasRecordPermission() { return IsHasSomePermission(androidRecordPermission); }
  static bool IsHasWriteSettingsPermission() { return isAndroid(); }
  // The player's answer reaches PhoneMsgReceiver.
  static void RequestRecordPermission() { call("RequestRecordPermission"); }
  // 0: was granted before, 1: is now, 2: isn't.
  static int32_t JudgeCanRequestRecord();
  static void RequestCameraPermission() {}
  static bool HasCamera() { return number("GetCameraNum") > 0; }
  static bool IsCameraCanUse() { return flag("IsCameraCanUse"); }
  static void OpenPhoneCamrea() {}
  static void OpenCamera() {}
  static void SavePictureFile(const std::string& path) {}

  // --- What the phone opens, shares and installs

  static void CopyTextToClipboard(const std::string& str);
  static std::string GetTextFromClipboard();
  static void showKvWebDialog(const std::string& url) { call("showKvWebDialog", {url}); }
  static void ShowKvWebDialogByUrl(const std::string& url) { showKvWebDialog(url); }
  static void OpenUrl(const std::string& url);
  static void OpenMovie(const std::string& relapath);  // throws on Android
  static void ShareImageByBitMap(const std::string& path, int32_t shareScene, int32_t shareType);
  static void InstallApk(const std::string& path) { call("InstallApk", {path}); }
  static void RestartApplication() { call("RestartApplication"); }
  static void Exit();

  static bool IsFeatureSupported(int32_t id) { return flag("IsFeatureSupported", {id}); }
  static void PerformFeatureColloctPersonal() { call("performFeatureColloctPersonal"); }
  static void PerformFeatureColloctThird() { call("performFeatureColloctThird"); }
  // For the SDK of desktop stores, which this build has not.
  static std::string GetSDKAttributeStrValue(const std::string&) { return ""; }
  static std::string CallWinSDKInfoValue(const std::string&, const std::string&, bool, const std::string&) {
    return "Fail";
  }

  static inline PhoneFacts known;

 private:
  // One call of the plug-in each, whose failure is kept. On a desktop: nothing, "", false, and `desktop`.
  static void call(const std::string& method, const ValueList& args = {});
  static std::string text(const std::string& method);
  static bool flag(const std::string& method, const ValueList& args = {});
  static int32_t number(const std::string& method, int32_t desktop = 0);
  // Its failure goes up to the caller.
  static int64_t large(const std::string& method, int64_t desktop, int64_t divisor);
  static void GetAndroidGid_Pid();

  static inline std::string curCallError;
};

}  // namespace client
