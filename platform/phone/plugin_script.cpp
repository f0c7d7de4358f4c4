// What a phone with all services of the product would answer.
#include "platform/phone/plugin.h"

namespace platform::plugin {

namespace {

// The raw string leaves backslashes to the JSON parser, so the text of "SDKLogin" arrives as an
// object with "uid" and "token". An empty entry such as "SDKLogout" still matters: the method
// exists and answers none, whereas a name that is left out makes the call fail. The kind of answer
// counts too: "getSdkVersion" is an "int" and "GetVersion" a "text", and a caller that asks for
// the other kind gets a CallError.
constexpr std::string_view phone = R"({
  "GetPXSDKInitStatus": {"int": 1},
  "initPXSDK": {"send": [{"method": "OnReceiveSdkInitStatus", "text": "1"}]},
  "getSdkId": {"text": "x_1001_2002_3003"},
  "SDKLogin": {"send": [{"method": "OnReceiveLoginData", "text": "{\"uid\":\"1\",\"token\":\"t\"}", "after": 0.1}]},
  "SDKLogout": {},
  "SDKGetUIInit": {},
  "SDKGetUICid": {"text": ""},
  "ReportEvent": {},
  "ShareImageByBitMap": {"do": "log"},
  "InstallApk": {"do": "log"},
  "performFeatureColloctPersonal": {"do": "log"},
  "performFeatureColloctThird": {"do": "log"},
  "IsFeatureSupported": {"bool": false},

  "GetCurrentNetType": {"text": "WIFI"},
  "GetSignalStr": {"int": 3},
  "GetIMEI": {"text": ""},
  "GetAndroidID": {"text": ""},
  "GetMSAInfo": {"text": ""},
  "GetPhoneMsg": {"text": "Linux PC"},
  "GetVersion": {"text": "11"},
  "getSdkVersion": {"int": 30},
  "GetSubMemoryLine": {"do": "freeMemory"},
  "GetCurUseMemorySize": {"do": "usedMemory"},
  "GetFreeDiskSpace": {"do": "freeDisk"},

  "GetScreenWidth": {"do": "screenWidth"},
  "GetScreenHeight": {"do": "screenHeight"},
  "GetScreenAdapationHeight": {"int": 0},
  "GetScreenAdapationHeightFromSDK": {"int": 0},
  "GetSafeAreaBottom": {"int": 0},
  "setBrightness": {"do": "setBrightness"},
  "getScreenBrightness": {"do": "brightness"},
  "getSystemBrightness": {"float": 0.5},
  "setScreenBrightness": {"do": "setBrightness"},
  "saveBrightness": {},
  "isAutoBrightness": {"do": "automaticBrightness"},
  "startAutoBrightness": {"do": "startAutomaticBrightness"},
  "stopAutoBrightness": {"do": "stopAutomaticBrightness"},
  "registerBrightnessChange": {"do": "watchBrightness"},
  "unRegisterBirghtnessChange": {"do": "unwatchBrightness"},

  "GetCameraNum": {"int": 0},
  "IsCameraCanUse": {"bool": false},
  "IsHasSomePermission": {"bool": true},
  "RequestRecordPermission": {"send": [{"method": "OnReceiveAudioPermission", "text": "1"}]},
  "CopyTextToClipboard": {"do": "copy"},
  "GetTextFromClipboard": {"do": "paste"},
  "showKvWebDialog": {"do": "openAddress"},
  "RestartApplication": {"do": "restart"}
})";

// One answer serves many services, so it carries the fields of several at once: login, account and
// product list. The two literals are joined by the compiler, so the comma at the end of the first
// piece is part of the JSON. It has to stand above Service, which uses it as a default.
constexpr std::string_view general =
    R"({"ResultCode":1,"ErrorDescription":null,"Response":{"return_code":1,"game_account_no":1,"login_token":"t",)"
    R"("auth_block":false,"total_count":2,"items":[{"product_id":"p1"},{"product_id":"p2"}]}})";
// Shared by the purchase and the consumption of a product; both report the same transaction "t1"
// of product "p1", which is also the first item in `general`.
constexpr std::string_view bill =
    R"({"result_code":1,"transaction_id":"t1","product_id":"p1","developer_payload":"","purchase_data":{},)"
    R"("error_description":"","store_data":{}})";
// The list is empty, so a client that looks for purchases left over from an earlier run finds
// nothing to consume.
constexpr std::string_view bills = R"({"result_code":1,"error_description":"","unconsumed_list":[]})";

// The publisher's services: "LoginSylox" is answered by "ReceivedCallBackLogin".
struct Service {
  // Without the ending "Sylox", which defaultScript() adds to the request but not to the callback.
  std::string_view name;
  // Members are filled in order, so an entry that needs its own callback must spell out the text
  // as well, even when it is `general`, as "GetBillingProducts" does.
  std::string_view text = general;
  std::string_view callback = {};  // where it is not named like the request
};
// clang-format off
constexpr Service services[] = {
    {"Initialize"}, {"PersistLogin"}, {"Login"}, {"Logout"}, {"GetAccountInfo"}, {"Disconnect"},
    {"ChangePartner"}, {"AddPartner"}, {"OverwritePartner"}, {"LoadPartner"}, {"CancelPartner"},
    {"RegistDevice"}, {"DeleteDevice"}, {"RegistTag"}, {"DeleteTag"},
    {"SetPushNotification"}, {"UpdatePushNotification"}, {"GetPushNotification"},
    {"SetLocalPushNotification"}, {"CancelLocalPushNotification"}, {"LocalPushIDList"},
    {"SetBillingStore"}, {"GetBillingProducts", general, "GetBillingProduct"},
    {"PurcaseProduct", bill}, {"ConsumeProduct", bill}, {"UnconsumedProducts", bills}, {"ForceConsumeAllProducts"},
    {"ShowBanner"}, {"ShowOverlayCommunity"},
    {"RegisterDeepLinkHandler", "", "DeepLink"}, {"CheckMaintenanceInfo", general, "CheckMaintenance"},
    {"UploadBinary"}, {"ConnectPlayGameService"}, {"DisconnectPlayGameService"}, {"LoadAchievements"},
    {"RegisterGameCenterUserStatusChangeHandler", R"({"is_logout":false})", "GameCenterUserStatusChange"},
};
// Methods that exist and answer none, with no message afterwards. The names are complete here,
// because some of them do not end in "Sylox"; nothing is added to them, unlike those in `services`
// and `facts`.
constexpr std::string_view silent[] = {
    "SetPushWakeUpDurationTimeSylox", "ShowWebViewSylox", "ShowEventWithOpenOptionsSylox", "WriteGameLogSylox",
    "DisplayLeaderboardSylox", "SetAchievementSylox", "DisplayAchievementsSylox", "UnlockAchievementSylox",
    "IncrementAchievementSylox", "SubmitLeaderboardScoreSylox", "InitInCitrel", "ForceCrashExceptionInCitrel",
    "SetUserNameInCitrel", "NetworkReportInCitrel", "SetAttributeInCitrel", "RemoveAttributeInCitrel",
    "SendAdjustEvent",
};
// Answered at once as the result of the call, not by a message. The names lack "Sylox", which is
// added later: "GetOSType" is called as "GetOSTypeSylox". Each of these answers is a "text", even
// where it looks like a number, so another kind of answer needs its own line in defaultScript().
constexpr std::pair<std::string_view, std::string_view> facts[] = {
    {"GetSDKVersion", "1.0"}, {"GetAppVersion", "1.0.0"}, {"GetOSType", "Android"}, {"GetOSVersion", "11"},
    {"GetUUID", ""}, {"GetADID", ""}, {"GetCountryCode", "KR"}, {"GetLanguageCode", "ko"}, {"GetTimezone", "UTC"},
    {"GetLocalTime", ""}, {"GetClientIP", ""}, {"GetDeviceToken", ""}, {"GetLastLoginProvider", ""},
    {"GetModelName", "Linux PC"}, {"GetPolicyUrl", ""},
};
// clang-format on

}  // namespace

// Builds a fresh script on each call, so a caller may change the result freely. The tables are
// turned into the same form of entries as those written out in `phone`; a new method can therefore
// go to whichever place is shortest.
Json defaultScript() {
  Json script = parseJson(phone);
  for (const Service& s : services) {
    Json message, entry;
    // "Login" has no callback of its own and yields "ReceivedCallBackLogin"; "GetBillingProducts"
    // names one and yields "ReceivedCallBackGetBillingProduct", without the "s".
    message.set("method", "ReceivedCallBack" + std::string(s.callback.empty() ? s.name : s.callback))
        .set("text", s.text);
    // "send" takes a list even for a single message. With neither "to" nor "after", the message
    // goes to "Game" in a later frame, so the request has returned before its answer comes.
    entry.set("send", Json(Json::Array{message}));
    script.set(std::string(s.name) + "Sylox", entry);
  }
  // An empty object and not `null`, which would take the method away.
  for (const std::string_view name : silent) script.set(name, Json::Object());
  for (const auto& [name, text] : facts) {
    Json entry;
    entry.set("text", text);
    script.set(std::string(name) + "Sylox", entry);
  }
  // These two answer with a bool and an int, which the tables cannot express, and give their full
  // names.
  script.set("IsConnectedPlayGameServiceSylox", parseJson(R"({"bool":false})"));
  script.set("GetPlayGameServiceSylox", parseJson(R"({"int":0})"));
  return script;
}

}  // namespace platform::plugin
