#include "luabridge/system/PhoneBridges.h"

#include <algorithm>
#include <limits>

#include "app/phone/PhoneInterface.h"
#include "app/phone/PhoneMsgReceiver.h"
#include "app/util/CommonUtil.h"
#include "core/log/CLog.h"
#include "platform/base/log.h"
#include "platform/base/number.h"

namespace client {
namespace {

// Scripts take disk space as 32 bits.
int32_t clamped(int64_t v) { return int32_t(std::clamp<int64_t>(v, 0, std::numeric_limits<int32_t>::max())); }

int32_t noted(const char* what, int64_t space) {
  const int32_t v = clamped(space);
  logInfo(what + toText(v));
  return v;
}

}  // namespace

void PhoneHelperBridge::RestartApplication() {
  CLog::SInfo("RestartApplication");
  PhoneInterface::RestartApplication();
}

void describe(LuaClass<PhoneHelperBridge>& c) {
  using P = PhoneInterface;
  c.name("luaBridge.phonebridge.PhoneHelperBridge");
  c.var("isFocus", &PhoneHelperBridge::isFocus);

  c.fn("isIos", &P::isIos).fn("isAndroid", &P::isAndroid).fn("isWindows", &P::isWindows).fn("IsEditor", &P::isEditor);
  c.fn("CurCallError", [] { return P::CurCallError(); });
  c.fn("CallStatic", [](const std::string& methodName) { P::CallStatic(methodName); });
  c.fn("CallStaticParm", &P::CallStaticParm).fn("CallStaticParmReturn", &P::CallStaticParmReturn);

  c.fn("GetPXSDKInitStatus", &P::GetPXSDKInitStatus);
  c.fn("Login", &P::Login).fn("SDKLogout", &P::SDKLogout);
  c.fn("GetUIInit", &P::GetUIInit).fn("GetGetUICid", &P::GetUICid).fn("GetGetUICurCid", &P::GetUICurCid);
  c.fn("ReportEvent", &P::ReportEvent);
  c.fn("SDKKe", [](const std::string&, const std::string&, float, const std::string&, const std::string&,
                   const std::string&, const std::string&) {});

  c.fn("GetDeviceId", &P::GetDeviceId).fn("GetIMEI", &P::GetIMEI);
  c.fn("GetAndroidID", &P::GetAndroidID).fn("GetMSAInfo", &P::GetMSAInfo);
  c.fn("GetDeviceName", &P::GetDeviceName).fn("GetPhoneName", &P::GetDeviceName);
  c.fn("GetPhoneBrandVersion", &P::GetPhoneBrandVersion).fn("GetVersion", &P::GetVersion);
  c.fn("GetAndroidSdkVersion", &P::GetAndroidSDKVersion);
  c.fn("GetPackageName", &P::GetPackageName).fn("GetPackageVersion", &P::GetPackageVersion);
  c.fn("GetCurNetType", &P::GetCurNetType).fn("GetSignalStr", &P::GetSignalIntendity);
  c.fn("GetBattery", &P::GetBattery);
  c.fn("GetSubMemoryLine", [] { return toText(P::GetSubMemoryLine()); });
  c.fn("GetCurUseMemorySize", [] { return toText(P::GetCurUseMemorySize()); });
  c.fn("GetFreeDiskSpace", [] { return clamped(P::GetFreeDiskSpace()); });
  c.fn("GetFreeDiskSpaceCommon", [] { return noted("剩余空间freeSpace: ", P::GetFreeDiskSpaceCommon()); });
  c.fn("GetToltalDiskSpace", [] { return noted("ios总空间Space: ", P::GetToltalDiskSpace()); });

  c.fn("GetScreenWidth", [](Self) { return P::GetScreenWidth(); });
  c.fn("GetScreenHeight", [](Self) { return P::GetScreenHeight(); });
  c.fn("GetScreenAdapationHeight", [](Self) { return P::GetScreenAdapationHeight(); });
  c.fn("GetScreenAdapationHeightFromSDK", [](Self) { return P::GetScreenAdapationHeightFromSDK(); });
  c.fn("GetSafeAreaBottom", &P::GetSafeAreaBottom);
  c.fn("getScreenBrightness", &P::getScreenBrightness).fn("setBrightness", &P::setBrightness);
  c.fn("saveBrightness", &P::saveBrightness).fn("isAutoBrightness", &P::isAutoBrightness);
  c.fn("startAutoBrightness", &P::startAutoBrightness).fn("stopAutoBrightness", &P::stopAutoBrightness);

  c.fn("RequestPermission", &CommonUtil::RequestPermission).fn("IsHasSomePermission", &P::IsHasSomePermission);
  c.fn("IsHasWriteSettingsPermission", &P::IsHasWriteSettingsPermission);
  c.fn("IsHasRecordPermission", &P::IsHasRecordPermission).fn("RequestRecordPermission", &P::RequestRecordPermission);
  c.fn("RequestCameraPermission", &P::RequestCameraPermission);
  c.fn("HasCamera", &P::HasCamera).fn("IsCameraCanUse", &P::IsCameraCanUse);
  c.fn("OpenPhoneCamrea", &P::OpenPhoneCamrea).fn("OpenCamera", &P::OpenCamera);

  c.fn("CopyTextToClipboard", &P::CopyTextToClipboard).fn("GetTextFromClipboard", &P::GetTextFromClipboard);
  c.fn("showKvWebDialog", &P::showKvWebDialog).fn("ShowKvWebDialogByUrl", &P::ShowKvWebDialogByUrl);
  c.fn("OpenUrl", &P::OpenUrl).fn("OpenMovie", &P::OpenMovie).fn("ShareImageByBitMap", &P::ShareImageByBitMap);
  c.fn("InstallApk", &P::InstallApk).fn("RestartApplication", &PhoneHelperBridge::RestartApplication);
  c.fn("Exit", &P::Exit);
  c.fn("IsFeatureSupported", &P::IsFeatureSupported);
  c.fn("PerformFeatureColloctPersonal", &P::PerformFeatureColloctPersonal);
  c.fn("PerformFeatureColloctThird", &P::PerformFeatureColloctThird);
  c.fn("GetSDKAttributeStrValue", &P::GetSDKAttributeStrValue).fn("CallWinSDKInfoValue", &P::CallWinSDKInfoValue);
}

void describe(LuaClass<PhoneReceiverBridge>& c) {
  using R = PhoneMsgReceiver;
  c.name("luaBridge.phonebridge.PhoneReceiverBridge");
  c.fn("setOnReceiveGeTuiCid", [](int32_t callbackId) { R::cbidReceiveGeTuiCid = callbackId; });
  c.fn("setOnReceiveLoginData", [](int32_t callbackId) { R::cbidReceiveLoginData = callbackId; });
  c.fn("setReceiveCommon", [](int32_t callbackId) { R::cbReceiveCommonId = callbackId; });
}

}  // namespace client
