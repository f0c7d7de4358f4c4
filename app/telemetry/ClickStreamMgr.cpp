#include "app/telemetry/ClickStreamMgr.h"

#include <chrono>

#include "app/phone/PhoneInterface.h"
#include "app/telemetry/ClickStreamType.h"
#include "app/util/HttpUtils.h"
#include "core/config/BuildConfig.h"
#include "core/config/SplitPackageConst.h"
#include "core/config/StartConfig.h"
#include "core/log/CLog.h"
#include "platform/app/prefs.h"
#include "platform/app/settings.h"
#include "platform/app/wall_clock.h"
#include "platform/base/crypto.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/url.h"

namespace client {
namespace {

constexpr std::string_view stamp = "MM-dd HH:mm:ss:ffff";
constexpr std::string_view reportedDevice = "__SendIMEIData";
const WallTime startTime = std::chrono::system_clock::now();

// Kept once the phone has told it.
const std::string& idOf(std::string& kept, std::string (*ask)()) {
  if (kept.empty() || kept == "-1") kept = ask();
  return kept;
}
const std::string& pid() { return idOf(BuildConfig::Pid, &PhoneInterface::GetPid); }
const std::string& gid() { return idOf(BuildConfig::Gid, &PhoneInterface::GetGid); }
std::string channel() { return "pid=" + escapeUrl(pid()) + "&gid=" + escapeUrl(gid()); }

std::string now() {
  const auto time = std::chrono::system_clock::now().time_since_epoch();
  return toText(int64_t(std::chrono::ceil<std::chrono::milliseconds>(time).count()));
}

const char* edition() {
  const auto isOf = [](const char* name) { return BuildConfig::hw_packageName.find(name) != std::string::npos; };
  return isOf("roredo") ? "kr_kestra" : isOf("vietnam") ? "zlt" : "mainland";
}

void onClick(WebRequest& request, const Value&) {
  if (request.failed())
    CLog::Error("http请求错误 url：" + withoutQuery(request.url()) + "\n  error：" + request.error());
}

void onDevice(WebRequest& request, const Value&) {
  if (request.failed())
    return logError("_IMEIResponse Error url:" + withoutQuery(request.url()) + " error:" + request.error());
  prefs::setText(reportedDevice, PhoneInterface::GetIMEI());
  prefs::saveOrLog();
}

}  // namespace

std::string ClickStreamMgr::BSD_URL() { return SplitPackageConst::BSD_URL(); }

void ClickStreamMgr::SendClickData(int32_t id) {
  const std::string step = toText(id);
  try {
    if (BuildConfig::isInnerNet) return CLog::Info("ClickStream3 " + step);
    if (StartConfig::InKaoShiTime()) return;
    AppedClickStream(id);
    if (const std::string server = SplitPackageConst::CLICK_URL(); !server.empty()) {
      const std::string url = server + "?type=" + step + "&time=" + now() + "&plat=" + edition() + "&sid=0&" +
                              channel() + "&account=0&traceId=" + escapeUrl(PhoneInterface::GetIMEI()) +
                              "&appVersionStr=" + escapeUrl(BuildConfig::appVersionStr) +
                              "&codeVersion=" + toText(BuildConfig::codeVersion()) +
                              "&tarvicVersion=" + toText(BuildConfig::tarvicVersion()) +
                              "&resVersion=" + toText(BuildConfig::resVersion());
      CLog::Info("ClickStream Send CS：" + server);  // the query holds the device's id
      HttpUtils::Inst().Get(url, bind<&onClick>());
    }
    CLog::Info("ClickStream " + step);
    SdkReportEvent(id);
  } catch (const std::exception& e) {
    logException("ClickStream " + step, e);
  }
}

void ClickStreamMgr::SdkReportEvent(int32_t id) {
  const auto& ids = ClickStreamType::ToSdkId();
  const auto known = ids.find(id);
  PhoneInterface::ReportEvent("500", toText(known == ids.end() ? id : known->second), "", "");
}

void ClickStreamMgr::SendIMEIData() {
  try {
    const std::string server = SplitPackageConst::IMEI_URL();
    if (StartConfig::InKaoShiTime() || server.empty()) return;
    const std::string device = PhoneInterface::GetIMEI();
    if (prefs::text(reportedDevice) == device) return;
    const std::string time = now();
    const std::string sign =
        md5(ByteView("pomex" + setting("telemetry.makerTag") + device + time + setting("telemetry.signKey")));
    const std::string url = server + "/?game=pomex&plat=mainland&" + channel() + "&imei=" + escapeUrl(device) +
                            "&time=" + time + "&sign=" + sign;
    CLog::Info("SendIMEIData CS：" + server);  // the query holds the device's id and the signature
    HttpUtils::Inst().Get(url, bind<&onDevice>());
  } catch (const std::exception& e) {
    logError(std::string("SendIMEIData Error ") + e.what());
  }
}

void ClickStreamMgr::SendErrorDataToBSD(const std::string& content) {
  const std::string url = BSD_URL();
  if (StartConfig::InKaoShiTime() || url.empty()) return;
  HttpUtils::Inst().PostWebRequestAsync(url, content + "{id:pomex-error," + GetInfoHead() + "}");
}

void ClickStreamMgr::AppedClickStream(int32_t id) {
  if (s_bSend2BSD && id != 0) s_sbBSD += "{id:" + toText(id) + ", time:" + timeText(stamp) + "},";
}
void ClickStreamMgr::AppedClickStreamStr(const std::string& str) {
  if (s_bSend2BSD && !str.empty()) s_sbBSD += "\n{id:" + str + ",time:" + timeText(stamp) + "},";
}

void ClickStreamMgr::SendClickStream2BSD() {
  if (!s_bSend2BSD) return logInfo("BSD标志位为false，不需要上传到BSD");
  const std::string url = BSD_URL();
  if (BuildConfig::isInnerNet || StartConfig::InKaoShiTime() || url.empty()) return;
  // The service expects the steps first, then the head.
  s_sbBSD += "{\nid:pomex," + GetInfoHead() + ",ids:[{id:游戏退出, time:" + timeText(stamp) + "}]\n}";
  logInfo("提交到BSD：" + toText(int64_t(s_sbBSD.size())) + " bytes");
  HttpUtils::PostWebRequest(url, s_sbBSD, 3);  // the player waits for it
}

std::string ClickStreamMgr::GetInfoHead() {
  const std::pair<const char*, std::string> facts[] = {
      {"account", "0"},
      {"pid", pid()},
      {"gid", gid()},
      {"imei", PhoneInterface::GetIMEI()},
      {"device", toLower(deviceModel())},
      {"net", nameOf(PhoneInterface::GetCurNetType())},
      {"serverId", "0"},
      {"appVersionStr", BuildConfig::appVersionStr},
      {"codeVersion", toText(BuildConfig::codeVersion())},
      {"tarvicVersion", toText(BuildConfig::tarvicVersion())},
      {"resVersion", toText(BuildConfig::resVersion())},
      {"systemVersion", operatingSystem()},
      {"packageName", appIdentifier()},
      {"packageVersion", appVersion()},
      {"deviceName", PhoneInterface::GetDeviceName()},
      {"startTime", formatTime(startTime, stamp)},
  };
  std::vector<std::string> pairs;
  for (const auto& [name, value] : facts) pairs.push_back(std::string(name) + ":" + value);
  return join(pairs, ",");
}

}  // namespace client
