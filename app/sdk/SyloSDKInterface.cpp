/*
 * Forwards calls for the publisher's SDK to the Android plug-in. Most operations are rows of one
 * table, which Call turns into a method name and an expected kind of result; a few with their own
 * handling have methods here. All of these go through one helper, which answers with an empty
 * value off Android or when the plug-in fails. Only the request for a transaction id takes another
 * way, straight to the billing server over HTTP.
 */
#include "app/sdk/SyloSDKInterface.h"

#include <algorithm>

#include "app/phone/PhoneInterface.h"
#include "app/sdk/SyloxConst.h"
#include "app/sdk/SyloxResults.h"
#include "core/config/BuildConfig.h"
#include "core/log/CLog.h"
#include "platform/app/settings.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/io/http.h"

namespace client {
namespace {

using enum plugin::Result;

// clang-format off
constexpr SyloSDKInterface::Operation operations[] = {
    // Login
    {"Initialize", "t"}, {"PersistLogin"}, {"Login", "t"}, {"Logout", "it"}, {"GetAccountInfo", "i"},
    {"Disconnect", "i"},
    // Accounts at partners
    {"ChangePartner", "t"}, {"AddPartner", "t"}, {"OverwritePartner"}, {"LoadPartner", "i"}, {"CancelPartner"},
    // Push messages
    {"RegistDevice"}, {"DeleteDevice"}, {"RegistTag", "t"}, {"DeleteTag", "t"}, {"SetPushNotification", "bbbb"},
    {"UpdatePushNotification", "t"}, {"GetPushNotification", "t"}, {"SetLocalPushNotification", "tttit"},
    {"CancelLocalPushNotification", "t"}, {"LocalPushIDList"}, {"SetPushWakeUpDurationTime", "i"},
    // Purchases
    {"SetBillingStore", "t"}, {"GetBillingProducts"}, {"PurcaseProduct", "ttt"}, {"ConsumeProduct", "t"},
    {"UnconsumedProducts"}, {"ForceConsumeAllProducts"},
    // Web views beside those of ShowWebView
    {"ShowEventWithOpenOptions", "bbb"}, {"ShowBanner", "b"}, {"ShowOverlayCommunity", "t"},
    // Links, maintenance, the publisher's log
    {"RegisterDeepLinkHandler"}, {"CheckMaintenanceInfo"}, {"GetPolicyUrl", "t", Text}, {"WriteGameLog", "ttt"},
    {"UploadBinary", "tt"},
    // The device
    {"GetSDKVersion", "", Text}, {"GetAppVersion", "", Text}, {"GetOSType", "", Text}, {"GetOSVersion", "", Text},
    {"GetUUID", "", Text}, {"GetADID", "", Text}, {"GetCountryCode", "", Text}, {"GetLanguageCode", "", Text},
    {"GetTimezone", "", Text}, {"GetLocalTime", "", Text}, {"GetClientIP", "", Text}, {"GetDeviceToken", "", Text},
    {"GetLastLoginProvider", "", Text}, {"GetModelName", "", Text},
    // Game services
    {"RegisterGameCenterUserStatusChangeHandler"}, {"ConnectPlayGameService"}, {"DisconnectPlayGameService"},
    {"IsConnectedPlayGameService", "", Bool}, {"GetPlayGameService", "", Int32}, {"DisplayAchievements"},
    {"UnlockAchievement", "t"}, {"IncrementAchievement", "ti"}, {"SubmitLeaderboardScore", "tl"},
    {"LoadAchievements"},
    // Reports of crashes and of the network
    {"InitInCitrel", "t", None, "InitInCitrel"},
    {"ForceCrashExceptionInCitrel", "", None, "ForceCrashExceptionInCitrel"},
    {"SetUsernameInCitrel", "t", None, "SetUserNameInCitrel"},
    {"NetworkReportInCitrel", "ttil", None, "NetworkReportInCitrel"},
    {"SetAttributeInCitrel", "tt", None, "SetAttributeInCitrel"},
    {"RemoveAttributeInCitrel", "t", None, "RemoveAttributeInCitrel"},
};
// Their calls are noted on the console.
constexpr std::string_view noted[] = {"Initialize",     "PersistLogin",   "Login",              "SetBillingStore",
                                      "PurcaseProduct", "ConsumeProduct", "UnconsumedProducts", "ForceConsumeAllProducts"};
// clang-format on

Value emptyOf(plugin::Result kind) {
  // Gives an empty value of the kind that the caller expects, so that it can be read as text,
  // truth value or number without a check for failure first.
  switch (kind) {
    case Text:
      return "";
    case Bool:
      return false;
    case Int32:
      return 0;
    default:
      return {};
  }
}

// An Error from the plug-in ends here in the log, so callers go on as if the answer were empty.
// They can't tell a failed call from one that really answered "", false or 0.
Value call(const std::string& method, const ValueList& args = {}, plugin::Result result = None) {
  if (!PhoneInterface::isAndroid()) return emptyOf(result);
  try {
    return plugin::call(PhoneInterface::PLUGINPATH, method, args, result);
  } catch (const Error& e) {
    logInfo((result == None ? "android phonehelper " : "phonehelper ") + method + ":" + e.what());
    return emptyOf(result);
  }
}

}  // namespace

// Without an SDK the answer is 0, whatever the edition. Otherwise "roredo" gives 1, the three
// names in the last line give 2, and any other name gives 0.
int32_t SyloSDKInterface::KoreaType() {
  const std::string& edition = BuildConfig::hw_packageName;
  if (BuildConfig::sdkType == 0) return 0;
  if (edition == "roredo") return 1;
  return edition == "roredo_cbt" || edition == "wox" || edition == "wox_3rd" ? 2 : 0;
}

// The table is a constant that lasts as long as the program, so the span stays valid for whoever
// keeps it.
std::span<const SyloSDKInterface::Operation> SyloSDKInterface::Operations() { return operations; }

Value SyloSDKInterface::Call(const Operation& o, const ValueList& args) {
  // A row without a method of its own gets "Sylox" added to its name: "Login" calls "LoginSylox".
  // Rows that name a method use it unchanged, as "SetUsernameInCitrel" does with
  // "SetUserNameInCitrel".
  const std::string method(o.method.empty() ? std::string(o.name) + "Sylox" : std::string(o.method));
  // Looks for the row's name, not the method's, so the entries in the list go without "Sylox".
  // Only the method is logged, not its arguments.
  if (std::ranges::find(noted, o.name) != std::end(noted)) logInfo(method);
  return call(method, args, o.result);
}

// The method's name is used as given, with nothing added, and the plug-in's answer is dropped.
void SyloSDKInterface::CallStaticParm(const std::string& methodName, const Value& arg) { call(methodName, {arg}); }

void SyloSDKInterface::ShowWebView(const std::string& type, const std::string& propertyJsonText) {
  // The SDK's own notation, not JSON.
  const std::string language = "'language':'en'}";
  // The language brings its own closing brace. "{}" becomes "{'language':'en'}", without a leading
  // semicolon, and "{'a':'b'}" becomes "{'a':'b';'language':'en'}". The text must hold just one
  // "}", its last character, as the replacement applies to each of them.
  const std::string properties =
      propertyJsonText == "{}" ? "{" + language : replaceAll(propertyJsonText, "}", ";" + language);
  CLog::Info("propertyJsonText:" + properties);
  call("ShowWebViewSylox", {type, properties});
}

// Only leaves a line in the log; the plug-in isn't called.
void SyloSDKInterface::InitializeBilingStore() { logInfo("InitializeBilingStore"); }
void SyloSDKInterface::DisplayLeaderboard(const Value& leaderboardId) {
  call("DisplayLeaderboardSylox", {leaderboardId});
}
void SyloSDKInterface::SetAchievement() { call("SetAchievementSylox"); }
void SyloSDKInterface::SendAdjustEvent(const Value& code) {
  logInfo("Sylox OnSendAdjustEvent code : " + code.text());
  call("SendAdjustEvent", {code});
}

// Works on every platform, as it doesn't use the plug-in, and the caller waits until the server
// has answered. An empty result means a status other than 200 or a refusal by the server.
// Exceptions from the connection or from reading the answer aren't caught here.
std::string SyloSDKInterface::RequestTransactionID(const std::string& jsonStr) {
  HttpStream answer({.url = setting("sylo.billing") + "/v2/billing/tid",
                     .method = "POST",
                     .body = ByteView(jsonStr).copy(),
                     .contentType = "application/json; charset=UTF-8"});
  answer.open();
  if (answer.status() != 200) return "";
  const SyloxBillingResult granted(std::string(ByteView(answer.readAll()).text()));
  // A status of 200 only shows that the server answered; whether it granted an id stands in the
  // return code.
  return granted["return_code"].whole() == SyloxError::NO_ERROR ? granted.TransactionId() : "";
}

}  // namespace client
