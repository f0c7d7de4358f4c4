/*
 * Holds the program's version numbers and works out file paths and server addresses. The version
 * getters prefer a number stored in SettingBridge to the field; the functions that cache a new
 * version set both, so the two agree. UpdateVersionStr puts the getters' results into versionStr,
 * which stays as it is until the next call. For downloads, ReplaceNextResUrl moves an address on
 * to the next host of cdnIpAddressList.
 */
#include "core/config/BuildConfig.h"

#include <algorithm>

#include "core/config/GlobalConfig.h"
#include "core/log/CLog.h"
#include "core/storage/SettingBridge.h"
#include "core/streams/FileHelper.h"
#include "platform/app/settings.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/file.h"

namespace client {
namespace {

// What an update stored, else the installed version. A stored text that is no number doesn't count.
int32_t cached(const std::string& key, int32_t installed) {
  return parseInt32(SettingBridge::ReadValue(key)).value_or(installed);
}

void cache(const std::string& key, int32_t& field, int32_t v) {
  field = v;
  SettingBridge::SetValue(key, toText(v));
}

}  // namespace

// --- Versions

int32_t BuildConfig::LenientInt(const std::string& value) {
  return value == "TRUE" ? 1 : parseInt32(value).value_or(0);
}

int32_t BuildConfig::csv() {
  const auto stored = parseInt32(SettingBridge::ReadValue(csvVersionPrefsKey));
  if (!stored) return _csv;
  // A stored number older than _oriCsv is replaced, so this getter can write. With _oriCsv at 15,
  // a stored 12 becomes 15, while 18 stands.
  if (*stored >= _oriCsv) return *stored;
  SettingBridge::SetValue(csvVersionPrefsKey, toText(_oriCsv));
  return _oriCsv;
}
int32_t BuildConfig::codeVersion() { return cached(codeVersionPrefsKey, _codeVersion); }
int32_t BuildConfig::tarvicVersion() { return cached(tarvicVersionPrefsKey, _tarvicVersion); }
int32_t BuildConfig::luaVersion() { return cached(luacodeVersionPrefsKey, _luaVersion); }
int32_t BuildConfig::skinVersion() { return cached(cachSkinVerKey, _skinVersion); }
int32_t BuildConfig::cacheResBVersion() { return cached(cachResBKey, _cacheResBVersion); }

void BuildConfig::CacheNewCSVViersion(int32_t v) { cache(csvVersionPrefsKey, _csv, v); }
void BuildConfig::CacheNewCodeViersion(int32_t v) { cache(codeVersionPrefsKey, _codeVersion, v); }
void BuildConfig::CacheNewTarvicViersion(int32_t v) { cache(tarvicVersionPrefsKey, _tarvicVersion, v); }
void BuildConfig::CacheNewLuaCodeViersion(int32_t v) {
  cache(luacodeVersionPrefsKey, _luaVersion, v);
  CLog::Info("CacheNewLuaCodeViersion " + toText(v));
}
void BuildConfig::CacheNewSkinViersion(int32_t v) {
  cache(cachSkinVerKey, _skinVersion, v);
  CLog::Info("CacheNewSkinViersion " + toText(v));
}
void BuildConfig::CacheCacheResBVersion(int32_t v) { cache(cachResBKey, _cacheResBVersion, v); }

void BuildConfig::SetLuaCodeUnPackStatus(const std::string& status) {
  SettingBridge::SetValue(luacodeVersionUnpackPrefsKey, status);
  CLog::Info("SetLuaCodeUnPackStatus " + status);
}
// Only the exact text "1" counts; any other status reads as not unpacked.
bool BuildConfig::IsLuaCodeUnpack() { return SettingBridge::ReadValue(luacodeVersionUnpackPrefsKey) == "1"; }

std::string BuildConfig::Is64Cache() { return SettingBridge::ReadValue("Is64Cache"); }

std::vector<int32_t> BuildConfig::ReadVersionConf() {
  const auto [a, b, downloadedB] = FileHelper::ReadVersionConf();
  CLog::Info("resVersion cache = " + toText(a) + "_" + toText(b) + "_" + toText(downloadedB));
  // Callers get the three numbers, but DoneB changes as well, and is true only for 1.
  DoneB = downloadedB == 1;
  return {a, b, downloadedB};
}

void BuildConfig::UpdateVersionStr() {
  versionStr = join({appVersionStr, toText(tarvicVersion()), toText(luaVersion()), toText(resVersion())}, "_");
}

// --- Servers and files

std::string BuildConfig::GetDllPath() { return GetWritePath() + "/" + ModuleName + ".dll"; }

bool BuildConfig::IsAlertJinHua(int64_t size) {
  // A size equal to the limit raises no alert. For a package name with this text in it, Wi-Fi
  // makes no difference; for others it prevents the alert.
  return size > DOWNLOAD_NO_ALERT_SIZE && (hw_packageName.find("roredo") != std::string::npos || !IsWifi());
}

std::string BuildConfig::PathToAssetsFile() { return replaceAll(GetWritePath(), "/update", "") + "/PathToAssets.txt"; }

bool BuildConfig::IsInnerNetWindowsUseLocalLua() {
  if (!IsInnerNetWindows()) return false;
  // Below 0 means not looked up yet. The answer, 0 or 1, is then kept, so a later change of the
  // file goes unnoticed.
  if (pcUseLocalLua < 0) {
    CLog::Info("IsInnerNetWindowsUseLocalLua init");
    const std::string path = PathToAssetsFile();
    // A file of 5 characters or fewer counts as none.
    pcUseLocalLua = fileExists(path) && readText(path).size() > 5;
    if (pcUseLocalLua) CLog::Info("IsInnerNetWindowsUseLocalLua useLocalLua");
  }
  return pcUseLocalLua == 1;
}

std::string BuildConfig::ReplaceNextResUrl(const std::string& url) {
  const auto& hosts = cdnIpAddressList;
  const size_t scheme = url.find("://"), begin = scheme == url.npos ? 0 : scheme + 3;
  // When nothing follows the host, the search gives npos, which min cuts down to the length.
  const size_t end = std::min(url.find_first_of(":/?", begin), url.size());
  const auto at = std::ranges::find(hosts, url.substr(begin, end - begin));
  if (at == hosts.end() || at->empty()) return url;
  // Those that are listed twice would be their own successors.
  auto after = std::find_if(at, hosts.end(), [&](const std::string& host) { return host != *at; });
  // Behind the last host the list starts over. With a, a, b, host a leads to b and b back to a; a
  // list with a single distinct host leads to itself.
  const std::string& next = after == hosts.end() ? hosts.front() : *after;
  // Names are asked in another way than IP addresses.
  const std::string server = ServerUrl(*at);
  // When the address starts just as ServerUrl builds it, scheme and port are exchanged along with
  // the host, since a name and an IP address differ in both. Otherwise the last line replaces the
  // host alone.
  if (url.starts_with(server + "/")) return ServerUrl(next) + url.substr(server.size());
  return url.substr(0, begin) + next + url.substr(end);
}

std::string BuildConfig::ServerUrl(const std::string& host) {
  return GlobalConfigIP::IsIP(host) ? "http://" + host + ":80" : "https://" + host + ":443";
}

std::string BuildConfig::ToUrlPath(const std::string& path) {
  return path.starts_with("http") || path.starts_with("file://") ? path : "file://" + path;
}
std::string BuildConfig::ToFilePath(const std::string& path) {
  return path.starts_with("file://") ? path.substr(7) : path;
}

std::string BuildConfig::GetCurPackResKey() { return setting("packResKey"); }

std::optional<std::string> BuildConfig::GetArgsValue(const std::string& key) {
  const auto found = BuildArgs.find(key);
  // An empty optional means that the key is missing, which differs from a key with an empty value.
  return found == BuildArgs.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace client
