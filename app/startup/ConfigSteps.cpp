#include "app/startup/ConfigSteps.h"

#include <algorithm>
#include <functional>
#include <map>

#include "app/config/SkinSingleton.h"
#include "app/phone/PhoneInterface.h"
#include "app/startscreens/FirstAlert.h"
#include "app/startscreens/FirstMeet.h"
#include "app/util/HttpUtils.h"
#include "core/config/BuildConfig.h"
#include "core/config/GlobalConfig.h"
#include "core/config/StartConfig.h"
#include "core/log/CLog.h"
#include "platform/app/time.h"
#include "platform/base/error.h"
#include "platform/base/number.h"
#include "platform/base/text.h"

namespace client {

// --- buildconfig.txt

void InitBuildConfigStep::Start() {
  Report(100);
  BuildConfig::clickStreamType = type;
  BuildConfig::LoadConfig(bind<&InitBuildConfigStep::OnLoaded>(me(this)));
}

void InitBuildConfigStep::OnLoaded() {
  FirstMeet::Instance().loadingview().LoadDefaultImgBg();
  Finish();
}

// --- Files of the server

static std::string nameInLog(const ConfigFileStep& step) {
  return dynamic_cast<const VerConfigStep*>(&step) ? "VerConfig" : "StartConfig";
}

void ConfigFileStep::Start() {
  failCount = totalCount = 0;
  startTime = secondsSinceStart();
  CLog::Info(nameInLog(*this) + "Step Start, jinhua:" + toText(BuildConfig::fuhua));
  if (!BuildConfig::fuhua || StartConfig::InKaoShiTime()) {
    OnSkipped();
    return Finish();
  }
  Ahead there = std::exchange(handedOver, {});
  if (there.name != FileName()) {
    ahead = AskOnce(NextFileName());
    if (!quiet) return Load();
    there = AskOnce(FileName());
  }
  HttpUtils::Inst().start(Take(HttpUtils::Inst(), me(this), std::move(there)));
}

std::vector<std::string> ConfigFileStep::Urls(const std::string& name) {
  const auto& sources = GlobalConfigIP::s_sourceAddress;
  std::vector<std::string> all = sources.empty() ? std::vector{BuildConfig::ZLUrl} : sources;
  for (std::string& url : all) url += "/" + name;
  return all;
}

ConfigFileStep::Ahead ConfigFileStep::AskOnce(const std::string& name) {
  Ahead asked{name, {}};
  if (name.empty()) return asked;
  for (const std::string& url : Urls(name)) {
    const auto& request = asked.requests.emplace_back(std::make_shared<WebRequest>(FirstMeet::WithTime(url)));
    request->setTimeout(3);
    request->setMostBytes(FirstMeet::kMostOfAList);
    request->send();
  }
  return asked;
}

void ConfigFileStep::Load() {
  const auto loaded = bind<&ConfigFileStep::OnLoadComplete>(me(this));
  const std::vector<std::string> urls = Urls(FileName());
  if (GlobalConfigIP::s_sourceAddress.empty()) return FirstMeet::Instance().StartLoader(urls[0], loaded, 3, true);
  totalCount = urls.size();
  FirstMeet::Instance().StartLoaderWithMultiRequest(urls, loaded, 3, true);
}

// Without a good answer the servers are asked once more, with all tries.
Routine ConfigFileStep::Take(HttpUtils&, std::shared_ptr<ConfigFileStep> me, Ahead there) {
  for (auto& requests = there.requests; !requests.empty(); co_await nextFrame()) {
    if (me->Forgotten()) co_return;  // the loader is another step's by now
    for (const auto& request : requests)
      if (request->done() && !request->failed() && me->Use(*request)) co_return;
    std::erase_if(requests, [](const auto& request) { return request->done(); });
  }
  if (!me->Forgotten()) me->quiet ? me->End() : me->Load();
}

void ConfigFileStep::OnLoadComplete(WebRequest& request) {
  if (!request.failed() && Use(request)) return;
  if (++failCount < totalCount) return;
  request.failed() ? OnRequestsFailed(request) : OnBadFile();
}

bool ConfigFileStep::Use(const WebRequest& answer) {
  try {
    ParseConfig(answer.text());
  } catch (const BadData& e) {
    CLog::Error(e.what());
    return false;
  }
  FirstMeet::Instance().ClearLoader();
  CLog::Info(nameInLog(*this) + "Step Finish 时间差:" + millisecondsSince(startTime) + "毫秒");
  End();
  return true;
}

void ConfigFileStep::End() {
  handedOver = std::exchange(ahead, {});
  Finish();
  handedOver = {};
}

void ConfigFileStep::Ask(const std::string& loadingText, const std::string& dialog) {
  FirstMeet::Instance().ClearLoader();
  FirstMeet::Instance().ShowLoading(loadingText, true, 6);
  FirstAlert::Retry(dialog, bind<&ConfigFileStep::Start>(me(this)));
}

// --- ver.txt: groups of app versions, and in a second line groups of addresses

namespace {

// "10.0.*.*" matches all addresses that begin with 10.0.
bool matchesAddress(std::string_view pattern, std::string_view address) {
  if (pattern.empty() || address.empty()) return false;
  const auto equal = [](std::string_view a, std::string_view b) { return a == b || a == "*" || b == "*"; };
  return std::ranges::equal(splitViews(pattern, "."), splitViews(address, "."), equal);
}

bool anyEntry(std::string_view group, const std::function<bool(const std::string&)>& matches) {
  return std::ranges::any_of(split(group, "|"), [&](std::string entry) {
    std::erase(entry, ' ');
    return matches(entry);
  });
}

}  // namespace

static std::string named(const char* file) { return BuildConfig::GetSplitPackageUrlAdd() + file; }

std::string VerConfigStep::FileName() const { return named("ver.txt"); }
std::string VerConfigStep::NextFileName() const { return named("start_config.txt"); }

void VerConfigStep::ParseConfig(const std::string& text) {
  BuildConfig::verConfigContent = text;
  CLog::Info("ver:" + forLog(text));
  if (text.empty()) throw BadData("VerConfig ParseConfig Error:ver.txt 内容为null");
  const auto lines = splitViews(text, "\n");
  const auto versions = splitViews(lines[0], ";");
  const auto addresses = lines.size() > 1 ? splitViews(lines[1], ";") : std::vector<std::string_view>();
  if (lines.size() > 1 && addresses.size() < versions.size())
    throw BadData("VerConfig ParseConfig Error:ver.txt has groups without addresses");
  const auto inGroup = [&](size_t i) {
    return i < versions.size() &&
           (anyEntry(versions[i], [](const std::string& v) { return v == BuildConfig::appVersionStr; }) ||
            (!addresses.empty() &&
             anyEntry(addresses[i], [](const std::string& a) { return matchesAddress(a, BuildConfig::LocalIP); })));
  };
  BuildConfig::StartConfigKaoShi = inGroup(0);
  BuildConfig::StartConfigCeshi = inGroup(1);
  CLog::Info("ParseConfig ver.txt \n" + forLog(text) + " \nkaoshi：" + toText(BuildConfig::StartConfigKaoShi));
}

void VerConfigStep::OnRequestsFailed(const WebRequest& request) {
  CLog::Error("下载ver.txt失败！！" + request.error());
  Ask("", FirstAlert::NetworkAdvice(request.badCertificate()) + "\n错误码：1001");
}

void VerConfigStep::OnBadFile() {
  CLog::Error("下载ver.txt失败！！");
  Ask("", "由于网络异常，请检查网络后重试。\n错误码：1001.1");
}

// --- The start configuration

std::string StartConfigStep::FileName() const {
  return named(BuildConfig::StartConfigCeshi    ? "start_config_ceshi.txt"
               : BuildConfig::StartConfigKaoShi ? "start_config_pass.txt"
                                                : "start_config.txt");
}

void StartConfigStep::OnSkipped() { StartConfig::loadedConfig = true; }

void StartConfigStep::ParseConfig(const std::string& text) {
  CLog::Info("startconfig:" + forLog(text));
  if (quiet) ReadLines(text, false);  // nobody would hear that half of it counts
  StartConfig::content = text;
  ReadLines(text, true);
  StartConfig::loadedConfig = true;
  auto& view = FirstMeet::Instance().loadingview();
  StartConfig::IsKaoShiDefault() ? view.ShowLoadingEffect() : view.ShowLoadingBar();
}

void StartConfigStep::ReadLines(const std::string& text, bool applies) const {
  using S = StartConfig;
  static const std::map<std::string_view, int32_t*> lenient{
      {"codeVersion", &S::codeVersion},
      {"csvVersion", &S::csvVersion},
      {"resVersion", &S::resVersion},
      {"download_no_alert_size", &BuildConfig::DOWNLOAD_NO_ALERT_SIZE}};
  static const std::map<std::string_view, int32_t*> numbers{{"luaVersion", &S::luaVersion},
                                                            {"tag", &S::tag},
                                                            {"tarvic_code_v", &S::tarvicVersion},
                                                            {"skinVersion", &S::skinVersion}};
  static const std::map<std::string_view, std::string*> texts{{"serverVersion", &S::serverVersion},
                                                              {"appVersionStr", &S::appVersionStr},
                                                              {"language", &S::language},
                                                              {"minAppVersion", &S::minAppVersion}};
  int32_t line = -1;
  for (const std::string_view each : splitViews(text, "\n")) {
    ++line;
    if (trimmed(each).empty()) continue;
    const auto parts = splitViews(each, "=");
    const std::string value = parts.size() < 2 ? "" : replaceAll(parts[1], "\r", "");
    const auto number = parseInt32(value);
    if (parts.size() < 2 || (numbers.count(parts[0]) && !number))
      throw BadData(FileName() + "格式不正确 行：" + toText(line));
    if (!applies) continue;
    if (const auto to = lenient.find(parts[0]); to != lenient.end()) *to->second = BuildConfig::LenientInt(value);
    if (const auto to = numbers.find(parts[0]); to != numbers.end()) *to->second = *number;
    if (const auto to = texts.find(parts[0]); to != texts.end()) *to->second = value;
  }
}

void StartConfigStep::OnRequestsFailed(const WebRequest& request) {
  CLog::Error("下载" + FileName() + "失败！！" + request.error());
  Ask(FileName() + "下载失败，请您检查一下网络是否顺畅",
      FirstAlert::NetworkAdvice(request.badCertificate()) + "\n错误码：1002");
}

void StartConfigStep::OnBadFile() {
  FirstMeet::Instance().ClearLoader();
  FirstAlert::Retry(FileName() + "格式不正确，请检查网络是否正确。\n错误码：1003",
                    bind<&ConfigFileStep::Start>(me<ConfigFileStep>(this)));
}

// --- Skins

void SkinConfigStep::Start() {
  if (!BuildConfig::IsAndroid()) return Finish();
  auto& skins = SkinSingleton::Instance();
  skins.init(PhoneInterface::GetGid());
  skins.UpdateSkinVersion(StartConfig::skinVersion, bind<&SkinConfigStep::OnUpdated>(me(this)),
                          Again(bind<&SkinConfigStep::Start>(me(this))));
}

void SkinConfigStep::OnUpdated(int32_t) {
  FirstMeet::Instance().loadingview().LoadDefaultImgBg();
  Finish();
}

}  // namespace client
