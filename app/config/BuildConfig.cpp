#include "app/config/BuildConfig.h"

#include "app/config/StartConfig.h"
#include "app/log/CLog.h"
#include "core/FileHelper.h"
#include "core/GlobalConfig.h"
#include "luabridge/SettingBridge.h"
#include "platform/app/settings.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "platform/registry/registry.h"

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

int32_t BuildConfig::csv() {
  const auto stored = parseInt32(SettingBridge::ReadValue(csvVersionPrefsKey));
  if (!stored) return _csv;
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
bool BuildConfig::IsLuaCodeUnpack() { return SettingBridge::ReadValue(luacodeVersionUnpackPrefsKey) == "1"; }

std::string BuildConfig::Is64Cache() { return SettingBridge::ReadValue("Is64Cache"); }

std::vector<int32_t> BuildConfig::ReadVersionConf() {
  const auto [a, b, downloadedB] = FileHelper::ReadVersionConf();
  CLog::Info("resVersion cache = " + toText(a) + "_" + toText(b) + "_" + toText(downloadedB));
  DoneB = downloadedB == 1;
  return {a, b, downloadedB};
}

void BuildConfig::UpdateVersionStr() {
  versionStr = join({appVersionStr, toText(tarvicVersion()), toText(luaVersion()), toText(resVersion())}, "_");
}

// --- Servers and files

std::string BuildConfig::ReplaceNextResUrl(const std::string& url) {
  const auto& hosts = cdnIpAddressList;
  for (size_t i = 0; i < hosts.size(); ++i)
    if (!hosts[i].empty() && url.find(hosts[i]) != url.npos)
      return replaceAll(url, hosts[i], hosts[(i + 1) % hosts.size()]);
  return url;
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
  return found == BuildArgs.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace client
