/*
 * Passes the app's requests by method name to the phone's plug-in and turns the answers into plain
 * values, with fixed answers on other platforms. The helpers call, text, flag and number go
 * through captured, which changes a thrown Error into an empty value and a message in
 * curCallError. That message belongs to the latest such call, so it must be read before the next
 * one. Answers that stay the same for the whole run are kept in `known`, where "-1" or -1 means
 * not asked yet.
 */
#include "app/phone/PhoneInterface.h"

#include "app/telemetry/ClickStreamMgr.h"
#include "core/log/CLog.h"
#include "platform/app/input.h"
#include "platform/app/lifecycle.h"
#include "platform/app/loop.h"
#include "platform/app/prefs.h"
#include "platform/app/screen.h"
#include "platform/base/crypto.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/phone/plugin.h"
#include "platform/phone/system.h"

namespace client {
namespace {

// The position is the value of cEM_NetType, so both lists must keep the same order. nameOf reads
// it one way, GetCurNetType the other.
constexpr std::string_view netNames[] = {"NONE", "WIFI", "_2G", "_3G", "_4G"};

// The answer, or none and the error.
Value captured(const std::string& method, const ValueList& args, plugin::Result result, std::string& error) {
  // Cleared before each call, so that an empty error means that this call succeeded, not that an
  // earlier one did.
  error.clear();
  try {
    return plugin::call(PhoneInterface::PLUGINPATH, method, args, result);
  } catch (const Error& e) {
    error = "phonehelper " + method + ":" + e.what();
    logInfo(error);
    return {};
  }
}

}  // namespace

std::string nameOf(cEM_NetType type) {
  // As size_t a negative value becomes huge and fails the range check like one that is too large:
  // 1 gives "WIFI", 7 gives "7" and -1 gives "-1".
  const auto i = size_t(type);
  return i < std::size(netNames) ? std::string(netNames[i]) : toText(int32_t(type));
}

// Away from Android no call is made, and curCallError keeps what it held.
void PhoneInterface::call(const std::string& method, const ValueList& args) {
  if (isAndroid()) captured(method, args, plugin::Result::None, curCallError);
}
std::string PhoneInterface::text(const std::string& method) {
  return isAndroid() ? captured(method, {}, plugin::Result::Text, curCallError).text() : "";
}
bool PhoneInterface::flag(const std::string& method, const ValueList& args) {
  return isAndroid() && captured(method, args, plugin::Result::Bool, curCallError).number() != 0;
}
int32_t PhoneInterface::number(const std::string& method, int32_t desktop) {
  // `desktop` is for other platforms only; a call that fails on Android gives 0 instead.
  return isAndroid() ? int32_t(captured(method, {}, plugin::Result::Int32, curCallError).number()) : desktop;
}
int64_t PhoneInterface::large(const std::string& method, int64_t desktop, int64_t divisor) {
  // Goes past captured, so an Error reaches the caller and curCallError stays as it was. Only the
  // plug-in's answer is divided: 3145728 by 1024 gives 3072, while `desktop` is returned as it is.
  return isAndroid() ? *plugin::call(PLUGINPATH, method, {}, plugin::Result::Int64).as<int64_t>() / divisor : desktop;
}

std::string PhoneInterface::ObjToString(const ValueList* args) {
  if (!args) return "null";
  std::string all;
  // The blank follows the last argument too: "a" and a missing one give "a null ".
  for (const Value& each : *args) all += (each.isNone() ? "null" : each.text()) + " ";
  return all;
}

void PhoneInterface::CallStatic(const std::string& methodName, const ValueList& args) {
  logInfo("CallStatic " + methodName);  // arguments may be tokens and receipts
  // The method that is meant to fail is called directly, because captured would swallow its error.
  // Elsewhere the same error is thrown here.
  if (methodName != "ThrowException")
    call(methodName, args);
  else if (isAndroid())
    plugin::call(PLUGINPATH, methodName);
  else
    throw Error(methodName);
}

std::optional<std::string> PhoneInterface::CallStaticParmReturn(const std::string& methodName, const Value& arg) {
  if (!isAndroid()) return {};
  const ValueList args = arg.isNone() ? ValueList() : ValueList{arg};
  const Value answer = captured(methodName, args, plugin::Result::Text, curCallError);
  // An empty answer counts as nothing, just like a failure; CurCallError tells the two apart.
  if (answer.isNone()) return {};
  return answer.text();
}

void PhoneInterface::Login() {
  if (!isAndroid()) return;
  // While the SDK isn't ready, this only notes the wish to log in and starts the SDK; no login is
  // sent. A later call that finds it ready clears the flag and goes on to SDKLogin.
  IsWaitSdkInitSuccLogin = !GetPXSDKInitStatus();
  if (IsWaitSdkInitSuccLogin) return InitPXSDK();
  ClickStreamMgr::SendClickData(260050);
  call("SDKLogin");
}

void PhoneInterface::GetAndroidGid_Pid() {
  if (known._gid != "-1") return;
  const std::string ids = text("getSdkId");
  logInfo("GetAndroidGid_Pid " + ids);
  // "x_GAME_PUBLISHER_OTHER", or the game's id alone.
  const std::vector<std::string> parts = split(ids, "_");
  // "x_12_34_y" gives the ids 12 and 34. A plain "12" is the game's id and leaves _pid at "-1".
  // Two or three parts are logged as an error, but what they hold is kept.
  known._gid = parts.size() > 1 ? parts[1] : ids;
  if (parts.size() > 2) known._pid = parts[2];
  if (parts.size() == 2 || parts.size() == 3) logError("get gid__pid error!!!" + known._gid + "__" + known._pid);
}

std::string PhoneInterface::GetGid() {
  if (!isAndroid()) return "0";
  GetAndroidGid_Pid();
  return known._gid;
}
std::string PhoneInterface::GetPid() {
  if (!isAndroid()) return "0";
  GetAndroidGid_Pid();
  return known._pid;
}

void PhoneInterface::ReportEvent(const std::string& eventParentId, const std::string& eventId,
                                 const std::string& eventName, const std::string& extra) {
  if (!known._hasReportEventMethod || !isAndroid()) return;
  const std::string event = eventParentId + "__" + eventId + "__" + eventName + "__" + extra;
  logInfo(event);
  call("ReportEvent", {event});
  // The first failure turns reporting off for the rest of the run. It has to be read right after
  // the call, before another one replaces the error.
  known._hasReportEventMethod = curCallError.empty();
}

std::string PhoneInterface::GetUICid() {
  const std::string id = text("SDKGetUICid");
  if (!id.empty()) logInfo("phoneinterface getuicid " + id);
  return id;
}

// Tries the phone, then the id in the preferences, then makes a new one. Away from Android text
// gives "", so the kept id is the one used there. If saving fails, the new id is still returned.
std::string PhoneInterface::GetIMEI() {
  constexpr std::string_view key = "__GetIMEI";
  std::string id = text("GetIMEI");
  if (id.empty()) id = prefs::text(key);
  if (id.empty()) {
    id = newGuid();
    prefs::setText(key, id);
    prefs::saveOrLog();
  }
  return id;
}

int32_t PhoneInterface::GetAndroidSDKVersion() {
  if (!isAndroid()) return 0;
  if (known.sdkVersion < 0) {
    known.sdkVersion = number("getSdkVersion");
    CLog::Info("GetSDKVersion, sdkVersion:" + toText(known.sdkVersion));
    logInfo("GetSDKVersion " + toText(known.sdkVersion));
  }
  return known.sdkVersion;
}

std::string PhoneInterface::GetPackageName() {
  const std::string name = appIdentifier();
  logInfo("getpackagename" + name);
  return name;
}
std::string PhoneInterface::GetPackageVersion() {
  logInfo("getpackageversion");
  return appVersion();
}

cEM_NetType PhoneInterface::GetCurNetType() {
  if (!internetReachable()) return cEM_NetType::NONE;
  if (!isAndroid()) return cEM_NetType::WIFI;
  // Names are compared without regard to case, so "wifi" gives WIFI. An answer that is a number is
  // taken as the value itself, even beyond the list: "5" becomes 5, which nameOf writes as "5".
  // Any other text counts as _4G.
  const std::string answer = text("GetCurrentNetType");
  for (size_t i = 0; i < std::size(netNames); ++i)
    if (equalsIgnoringCase(answer, netNames[i])) return cEM_NetType(i);
  // A kind of network that is newer than this list is paid for like the latest of them.
  return cEM_NetType(parseInt32(answer).value_or(int32_t(cEM_NetType::_4G)));
}

int64_t PhoneInterface::GetFreeDiskSpaceCommon() {
  if (!isAndroid()) return 2048000000;
  try {
    // From bytes to MiB, rounded down: 3221225472 gives 3072. The fallback of 512 below is in the
    // same unit.
    const int64_t free = freeStorage() / (1024 * 1024);
    logInfo("android剩余空间freeSpace: " + toText(free));
    return free;
  } catch (const IoError& e) {
    logInfo(std::string("Error: ") + e.what());
    return 512;
  }
}

// The desktop size is worked out before the call, so screenWidth() runs on Android too, though its
// result isn't used there.
int32_t PhoneInterface::GetScreenWidth() { return number("GetScreenWidth", screenWidth()); }
int32_t PhoneInterface::GetScreenHeight() { return number("GetScreenHeight", screenHeight()); }

int32_t PhoneInterface::JudgeCanRequestRecord() {
  if (!isAndroid() || IsHasRecordPermission()) return 0;
  RequestRecordPermission();
  logInfo("JudgeCanRequestRecord RequestRecordPermission");
  // Asked again right after the request; an answer that the player gives later doesn't change this
  // result.
  const bool granted = IsHasRecordPermission();
  logInfo("JudgeCanRequestRecord ret = " + toText(granted));
  return granted ? 1 : 2;
}

void PhoneInterface::CopyTextToClipboard(const std::string& str) {
  if (isAndroid())
    call("CopyTextToClipboard", {str});
  else
    input::setClipboard(str);
}
std::string PhoneInterface::GetTextFromClipboard() {
  return isAndroid() ? text("GetTextFromClipboard") : input::clipboard();
}

void PhoneInterface::OpenUrl(const std::string& url) { openAddress(url); }
void PhoneInterface::OpenMovie(const std::string&) {
  if (isAndroid()) throw Error("this phone plays no movies outside the game");
}
void PhoneInterface::ShareImageByBitMap(const std::string& path, int32_t shareScene, int32_t shareType) {
  // The plug-in gets a single text with its parts parted by "*": "a.png", 1 and 2 become
  // "a.png*1*2". An empty path is ignored without a call.
  if (!path.empty()) call("ShareImageByBitMap", {path + "*" + toText(shareScene) + "*" + toText(shareType)});
}
void PhoneInterface::Exit() { quit(); }

}  // namespace client
