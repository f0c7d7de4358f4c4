/*
 * Takes the messages that the phone sends by name and passes them on, to CsCallLuaMgr or to a
 * callback id that the scripts have set, with a few handled here alone. The describe method ties
 * each message name to its method. Texts that should hold a number are parsed first, and a bad one
 * throws BadData. The answer about the SDK's start can set off a delayed login or a delayed new
 * start, both run as routines on HttpUtils. A change of the display goes through SafeAreaUtils at
 * once and, on Android, again a moment later.
 */
#include "app/phone/PhoneMsgReceiver.h"

#include "app/Global.h"
#include "app/phone/PhoneInterface.h"
#include "app/phone/SafeAreaUtils.h"
#include "app/telemetry/ClickStreamMgr.h"
#include "app/util/HttpUtils.h"
#include "core/Classes.h"
#include "core/ShellHooks.h"
#include "core/config/BuildConfig.h"
#include "core/log/CLog.h"
#include "engine/lua/CallBackManager.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "platform/app/screen.h"
#include "platform/base/error.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/startui/debug_gui.h"

namespace client {
namespace {

// Used for both waits: before a login that was held back, and before another start of the SDK.
constexpr float retrySeconds = 1.5f;

// Throws rather than returning a default, so no caller goes on with a number that the phone didn't
// send. Some callers drop the result and use this only as a check of the text.
int32_t wholeNumber(const std::string& data) {
  const auto number = parseInt32(data);
  if (!number) throw BadData("the phone sent \"" + data + "\" for a whole number");
  return *number;
}

// An id of 0 means that no script listens; the message is then dropped, not kept for a script that
// registers later.
void DoCallBack(int32_t callbackId, const std::string& param) {
  if (callbackId != 0) CallBackManager::CallStringDelegate(callbackId, param);
}
// All common messages share one callback id, so the method's name goes in front, parted by a
// blank: "OnReceiveNetChange" with "1" arrives as "OnReceiveNetChange 1".
void DoCommonCallBack(const std::string& method, const std::string& param) {
  DoCallBack(PhoneMsgReceiver::cbReceiveCommonId, method + " " + param);
}

Routine DelayDoSdkLogin(HttpUtils&) {
  co_await forSeconds(retrySeconds);
  if (PhoneInterface::IsWaitSdkInitSuccLogin) PhoneInterface::Login();  // else another tap has done so
}
// Once, however many have asked for the SDK meanwhile.
Routine DelayInitSdk(HttpUtils& http) {
  // Static, so it is shared by all runs of this routine: while one run waits, a further one finds
  // it set and ends at once.
  static Ref<HttpUtils> waiting;
  if (waiting) co_return;
  waiting = &http;
  logInfo("do DelayInitSdk");
  co_await forSeconds(retrySeconds);
  // Cleared before the SDK is started, not after, so that a failure reported from this attempt can
  // queue the next one. Were it still set then, that retry would be dropped.
  waiting = nullptr;
  PhoneInterface::InitPXSDK();
}
// The display takes a moment to settle.
Routine DelayCallMoveAnchor(PhoneMsgReceiver&, float delay) {
  co_await forSeconds(delay);
  CLog::Info("DelayCallMoveAnchor Do");
  SafeAreaUtils::InitScreenInfoAfterResolutionChanged();
  shellHooks().refitInterface();
}

}  // namespace

// Only the exact text "1" counts as started; anything else, an empty text too, is a failure. After
// a success a login is queued if one was waiting. After a failure a new start is queued, except in
// builds for the inner net, which stay without the SDK. As each new attempt may report here again,
// the retries have no limit of their own.
void PhoneMsgReceiver::OnReceiveSdkInitStatus(const std::string& result) {
  logInfo("OnReceiveSdkInitStatus result = " + result);
  const bool started = result == "1";
  ClickStreamMgr::SendClickData(started ? 200 : 403);
  HttpUtils& http = HttpUtils::Inst();
  if (started && PhoneInterface::IsWaitSdkInitSuccLogin) http.start(DelayDoSdkLogin(http));
  if (!started && !BuildConfig::isInnerNet) http.start(DelayInitSdk(http));
}

void PhoneMsgReceiver::OnReceiveLoginData(const std::string& data) { DoCallBack(cbidReceiveLoginData, data); }
void PhoneMsgReceiver::OnReceiveGeTuiCid(const std::string& cid) { DoCallBack(cbidReceiveGeTuiCid, cid); }
void PhoneMsgReceiver::OnReceiveChangeAccount(const std::string& data) { CsCallLuaMgr::OnReceiveChangeAccount(data); }
void PhoneMsgReceiver::OnPayResult(const std::string& data) { CsCallLuaMgr::OnKeResult(data); }

void PhoneMsgReceiver::OnReceiveCancelLogin() {
  logInfo("OnReceiveCancelLogin");
  CsCallLuaMgr::OnBackToGameLogin();
}

// Dropped until the game has been entered, and not delivered afterwards.
void PhoneMsgReceiver::OnReciveWinSDKEntrustEvent(const std::string& type, const std::string& data) {
  if (Global::isEnterGame) CsCallLuaMgr::OnReciveWinSDKEntrustEvent(type, data);
}

void PhoneMsgReceiver::OnReceiveNetState(const std::string& pstate) {
  if (pstate.empty()) return;
  // Parsed before the check for the entered game, so a malformed state throws even while the
  // scripts aren't told of it. An empty text is no error and ends above.
  const int32_t state = wholeNumber(pstate);
  if (Global::isEnterGame) CsCallLuaMgr::OnReceiveNetState(state);
}
void PhoneMsgReceiver::OnReceiveNetChange(const std::string& data) { DoCommonCallBack("OnReceiveNetChange", data); }
// Just checks the text: the number is thrown away, and the scripts hear of the network through the
// two methods above.
void PhoneMsgReceiver::OnNetChange(const std::string& pstate) { wholeNumber(pstate); }
void PhoneMsgReceiver::OnInputString(const std::string& pInfo) { DoCallBack(cbidInputString, pInfo); }

void PhoneMsgReceiver::OnWebUrl(const std::string& data) {
  // Only the log is cut at the "?"; the scripts get the whole address. Without a "?" find gives
  // npos, and substr then keeps the full text.
  CLog::Info("OnWebUrl：" + data.substr(0, data.find('?')));  // what follows may be a login
  CsCallLuaMgr::OnWebUrl(data);
}

void PhoneMsgReceiver::OnReceiveShareToWXCallBack(const std::string& data) {
  logError("ShareToWXCallBack:" + data);
  // The value isn't used; a text that is no number throws, after it has been logged.
  wholeNumber(data);
}
void PhoneMsgReceiver::OnMovieClose(const std::string&) { logInfo("OnMovieClose"); }

void PhoneMsgReceiver::OnReceiveCameraResult(const std::string& data) {
  // Set before the scripts are called, so the picture is back to the two landscape directions,
  // with both upright ones barred, by the time they react.
  rotationRights() = {.portrait = false, .portraitUpsideDown = false, .landscapeLeft = true, .landscapeRight = true};
  DoCommonCallBack("OnReceiveCameraResult", data);
}

// Splits at the first blank only, so "Save a b" gives the method "Save" and the parameter "a b". A
// blank at the very end gives an empty parameter, which is allowed; no blank at all throws, though
// the name is logged before that.
void PhoneMsgReceiver::OnReceiveCommonCallBack(const std::string& data) {
  const size_t blank = data.find(' ');
  const std::string method = data.substr(0, blank);
  CLog::Info("OnReceiveCommonCallBack：" + method);  // the parameter may be private
  if (blank == data.npos) throw BadData("the phone sent a callback without a parameter");
  DoCommonCallBack(method, data.substr(blank + 1));
}

void PhoneMsgReceiver::OnReceiveCameraPermission(const std::string& data) {
  CLog::Info("动态获取相机权限返回：" + data);
}
void PhoneMsgReceiver::OnReceiveAudioPermission(const std::string& data) {
  CLog::Info("动态获取录音权限返回：" + data);
  CsCallLuaMgr::OnReceiveAudioState(data);
}
void PhoneMsgReceiver::OnReceiveBrightnessPermission(const std::string& data) {
  CLog::Info("动态获取调整亮度权限返回：" + data);
  // Only 1 sets the flag. Other numbers leave it as it was, so a later refusal doesn't clear it,
  // and a text that is no number throws.
  if (wholeNumber(data) == 1) Global::isLowBrightness = true;
}

void PhoneMsgReceiver::OnConfigurationChanged(const std::string&) {
  CLog::Info("OnConfigurationChanged");
  // Must come before ResetResolution, which measures the display only when this has marked the old
  // measurement as outdated. Off Android nothing more happens here; the mark waits for the next
  // ResetResolution.
  SafeAreaUtils::OnDisplayChanged();
  if (!PhoneInterface::isAndroid()) return;
  SafeAreaUtils::ResetResolution();
  shellHooks().refitInterface();  // this frame's picture has the new shape already
  // The second pass, 0.2 seconds later, measures again and refits the interface, but leaves the
  // resolution set above alone. Each change starts its own pass.
  start(DelayCallMoveAnchor(*this, 0.2f));
}

void PhoneMsgReceiver::DrawDeveloperPanel() {
  const auto x = float(screenWidth() / 2);
  if (gui::button({x, 200, 200, 60}, "init")) PhoneInterface::GetUIInit();
  // The text starts as "cid ", so the label shows from the beginning; it vanishes if the service
  // answers with an empty id.
  if (gui::button({x, 300, 200, 60}, "getcid")) cid = PhoneInterface::GetUICurCid();
  if (!cid.empty()) gui::label({x, 400, 300, 100}, cid);
}

// The strings are what the plug-in's messages are matched with, so they must keep their spelling
// even if a C++ method is renamed.
void PhoneMsgReceiver::describe(ClassOf<PhoneMsgReceiver>& c) {
  using R = PhoneMsgReceiver;
  c.name("PhoneMsgReceiver").base<Component>();
  c.msg("OnReceiveSdkInitStatus", &R::OnReceiveSdkInitStatus);
  c.msg("OnReceiveLoginData", &R::OnReceiveLoginData).msg("OnReceiveChangeAccount", &R::OnReceiveChangeAccount);
  c.msg("OnReceiveCancelLogin", &R::OnReceiveCancelLogin);
  // Two message names lead to the same method, so a payment's result is handled alike under
  // either.
  c.msg("OnPayResult", &R::OnPayResult).msg("OnKeResult", &R::OnPayResult);
  c.msg("OnReciveWinSDKEntrustEvent", &R::OnReciveWinSDKEntrustEvent);
  c.msg("OnReceiveNetState", &R::OnReceiveNetState).msg("OnReceiveNetChange", &R::OnReceiveNetChange);
  c.msg("OnReceiveGeTuiCid", &R::OnReceiveGeTuiCid).msg("OnWebUrl", &R::OnWebUrl);
  c.msg("OnReceiveShareToWXCallBack", &R::OnReceiveShareToWXCallBack);
  c.msg("OnReceiveCameraResult", &R::OnReceiveCameraResult).msg("OnMovieClose", &R::OnMovieClose);
  c.msg("OnReceiveCommonCallBack", &R::OnReceiveCommonCallBack);
  c.msg("OnReceiveCameraPermission", &R::OnReceiveCameraPermission);
  c.msg("OnReceiveAudioPermission", &R::OnReceiveAudioPermission);
  c.msg("OnReceiveBrightnessPermission", &R::OnReceiveBrightnessPermission);
  c.msg("OnConfigurationChanged", &R::OnConfigurationChanged);
  c.msg("OnNetChange", &R::OnNetChange).msg("OnInputString", &R::OnInputString);
  c.var("cbidInputString", &R::cbidInputString);
  // News that nobody needs.
  for (const char* name :
       {"OnReceiveScanResult", "CloseAlertView", "OnReceiveOrientChange", "OnReceivePlayRadioSuccess",
        "OnReceivePlayRadioFail", "OnReceiveStopRadioSuccess", "OnReceiveStopRadioFail"})
    c.msg(name, &R::Ignore);
  FOR_SCRIPTS(cbidReceiveGeTuiCid, cbidReceiveLoginData, cbReceiveCommonId);
}

}  // namespace client
