/*
 * Collects error reports and posts them, sends the client's log, deletes downloaded data for a
 * repair, and registers these services for scripts. Reports pile up in VeyraGlobalStr, and a post
 * carries the whole string, so a later one repeats the earlier reports. Both repairs put up a
 * loading message before they delete anything. The description ends by handing the same LuaClass
 * to the group functions, which add the rest of the bridge.
 */
#include "luabridge/system/CommonBridge.h"

#include <ctime>

#include "app/startscreens/FirstAlert.h"
#include "app/startscreens/FirstMeet.h"
#include "app/startup/LuaSteps.h"
#include "app/telemetry/ClickStreamMgr.h"
#include "app/util/HttpUtils.h"
#include "core/config/BuildConfig.h"
#include "core/config/StartConfig.h"
#include "core/log/CLog.h"
#include "core/storage/SettingBridge.h"
#include "core/streams/FileUtils.h"
#include "luabridge/system/PhoneBridges.h"
#include "net/PoolTxtData.h"
#include "platform/app/loop.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/io/file.h"
#include "resources/download/PackageManager.h"

namespace client {
namespace {

// "5/7 9:5:3"
std::string shortTime() {
  const std::time_t now = std::time(nullptr);
  std::tm t = {};
  localtime_r(&now, &t);
  // tm_mon counts from 0, so May is 4 and needs the 1 added. Numbers aren't padded with zeros.
  return toText(t.tm_mon + 1) + "/" + toText(t.tm_mday) + " " + toText(t.tm_hour) + ":" + toText(t.tm_min) + ":" +
         toText(t.tm_sec);
}

// A head that can't be built mustn't cost the report: the exception ends here, and the report then
// carries "{}".
std::string infoHead() {
  try {
    return ClickStreamMgr::GetInfoHead();
  } catch (const std::exception&) {
    return "";
  }
}

}  // namespace

void CommonBridge::ReportFirstErrorVeyra(const std::string& content, int32_t errorNum) {
  // A number other than 2 or 3 counts as the first, so 0 and 7 also give "FirstError".
  const char* const label = errorNum == 2 ? "SecondError" : errorNum == 3 ? "ThirdError" : "FirstError";
  // Added before the checks below, so a report that can't be posted now is kept and goes out with
  // the next one that can.
  VeyraGlobalStr += std::string(label) + ":" + shortTime() + "\n{" + infoHead() + "}\n" + content + ";";
  const std::string url = ClickStreamMgr::BSD_URL();
  if (!url.empty() && !StartConfig::InKaoShiTime()) HttpUtils::Inst().PostWebRequestAsync(url, VeyraGlobalStr);
}

void CommonBridge::ReportErrorInFocus(const std::string& content, int32_t errorNum) {
  // Without focus the error is dropped; it isn't added to VeyraGlobalStr for later either.
  if (PhoneHelperBridge::isFocus) ReportFirstErrorVeyra(content, errorNum);
}

void CommonBridge::UpdateLoadClientCLog() {
  const std::string url = ClickStreamMgr::BSD_URL();
  // Set while a log is on its way, which makes a second call return at once. It is static, so the
  // callback can clear it without a capture.
  static Ref<HttpUtils> sender;
  if (url.empty() || sender) return;
  logInfo("UpdateLoadClientCLog");
  // Set before the post starts. Were it set afterwards, a callback that had already run would
  // leave it set, and no later call would send.
  sender = &HttpUtils::Inst();
  HttpUtils::PostInBackground(url, CLog::ClientLog(), [] { sender = nullptr; });
}

void CommonBridge::ClearLuaCache() {
  FirstMeet::Instance().ShowLoading("星垣之境出现异常，我们正在紧张处理中...", true, 6);
  LuaDiffHelper::ClearLuaCache();
}

void CommonBridge::ClearGameRes() {
  CLog::Info("ClearGameRes");
  FirstMeet::Instance().ShowLoading("星垣之境出现异常，我们正在紧张处理中，请您耐心等候", true, 6);
  const std::string folder = BuildConfig::GetWritePath();
  CLog::Info("writePath = " + folder);
  // First what says that resources are there, should the rest be interrupted.
  const std::string version = folder + "/res_version.px";
  if (fileExists(version)) {
    FileUtils::DeleteFile(version);
    CLog::Info("Delete = " + version);
  }
  if (BuildConfig::fujiaResA) SettingBridge::SetValue(BuildConfig::fujiaResAKey, "False");  // a full disk has room now
  CLog::Dispose();  // its files lie there, too
  FileUtils::DeletePath(folder);
  CLog::Info("delete persistentDataPath finish");
  // The restart waits for the alert to call back, so the program goes on running after the
  // deletion until then.
  FirstAlert::Show("修复完毕，请重新启动游戏。（确定后将关闭游戏）", [] { FirstMeet::Restart(); });
}

void describe(LuaClass<CommonBridge>& c) {
  c.name("luaBridge.EngineBridge.CommonBridge");
  c.var("VeyraGlobalStr", &CommonBridge::VeyraGlobalStr);
  c.fn("ReportFirstErrorVeyra", &CommonBridge::ReportFirstErrorVeyra);
  // Scripts can call it, but nothing is reported.
  c.fn("ReportKaoShiVeyra", [](const std::string&) {});
  c.fn("UpdateLoadClientCLog", &CommonBridge::UpdateLoadClientCLog);
  c.fn("SetIsSend2BSD", &ClickStreamMgr::SetIsSend2BSD);
  c.fn("AppedClickStream", &ClickStreamMgr::AppedClickStream);
  c.fn("AppedClickStreamStr", &ClickStreamMgr::AppedClickStreamStr);
  // The layout of the server's messages that an earlier run has stored.
  c.fn("InitData", [] { PoolTxtData::Inst().InitData(); });
  c.fn("ApplicationQuit", [] { quit(); });

  c.fn("GetLocalFileError", [] { return PackageManager::LocalFileError; });
  c.fn("GetLocalFileErrorMes", [] { return PackageManager::LocalFileErrorMes; });
  c.fn("ReCheckJinHua", [] { FirstMeet::Instance().ReCheckJinHua(); });
  c.fn("ClearLuaCache", &CommonBridge::ClearLuaCache).fn("ClearGameRes", &CommonBridge::ClearGameRes);

  // The groups add to the same class, so a name used in one of them shouldn't be used again in
  // another or above.
  describeStartScreens(c);
  describeReflection(c);
  describeHttp(c);
  describeValues(c);
  describeDeviceAndSwitches(c);
}

}  // namespace client
