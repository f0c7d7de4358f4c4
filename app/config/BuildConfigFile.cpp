// BuildConfig, the part that starts the program: reads buildconfig.txt, and opens everything to scripts.
#include <algorithm>
#include <set>
#include <variant>

#include "app/Global.h"
#include "app/config/CodeLoader.h"
#include "app/phone/PhoneInterface.h"
#include "app/telemetry/ClickStreamMgr.h"
#include "app/util/HttpUtils.h"
#include "core/Classes.h"
#include "core/config/BuildConfig.h"
#include "core/config/GlobalConfig.h"
#include "core/config/SplitPackageConst.h"
#include "core/config/StartConfig.h"
#include "core/log/CLog.h"
#include "core/storage/SettingBridge.h"
#include "core/streams/FileHelper.h"
#include "core/streams/FileUtils.h"
#include "engine/lua/LuaFileUtils.h"
#include "platform/assets/resources.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "platform/registry/registry.h"
#include "resources/tables/EncryptResInfo.h"

namespace client {
namespace {

using B = BuildConfig;

// The lines of buildconfig.txt that fill a field of the same name. Scripts see these fields, too.
struct Key {
  const char* name;
  std::variant<bool*, std::string*, std::vector<std::string>*> field;
};
const Key keys[] = {
    {"isTarvic", &B::isTarvic},
    {"isMicroend", &B::isMicroend},
    {"isInnerNet", &B::isInnerNet},
    {"isInnerServer", &B::isInnerServer},
    {"showLog", &B::showLog},
    {"is_split_res", &B::is_split_res},
    {"is_gm", &B::is_gm},
    {"isShowCommunityIcon", &B::isShowCommunityIcon},
    {"ios_unpack", &B::ios_unpack},
    {"isCloud", &B::isCloud},
    {"Korea_IsAlpha", &B::Korea_IsAlpha},
    {"is3rdParty", &B::is3rdParty},
    {"uploadLogUrl", &B::uploadLogUrl},
    {"appVersion", &B::appVersion},
    {"resZLUrl", &B::resZLUrl},
    {"cdnIpResCatalog", &B::cdnIpResCatalog},
    {"importServerUrl", &B::importServerUrl},
    {"serversUrl", &B::serversUrl},
    {"loginCheckUrl", &B::loginCheckUrl},
    {"noticeUrl", &B::noticeUrl},
    {"rolesUrl", &B::rolesUrl},
    {"recommendServer", &B::recommendServer},
    {"zones", &B::zones},
    {"serverVersion", &B::serverVersion},
    {"internalImportServerUrl", &B::internalImportServerUrl},
    {"internalServersUrl", &B::internalServersUrl},
    {"internalLoginCheckUrl", &B::internalLoginCheckUrl},
    {"internalNoticeUrl", &B::internalNoticeUrl},
    {"internalRolesUrl", &B::internalRolesUrl},
    {"hw_packageName", &B::hw_packageName},
    {"hw_serviceCode", &B::hw_serviceCode},
    {"Korea_PayTidReq", &B::Korea_PayTidReq},
    {"Korea_PayOrder", &B::Korea_PayOrder},
    {"Korea_Push", &B::Korea_Push},
};
// Those that fill a field of another name.
const Key otherKeys[] = {
    {"hotload", &B::fuhua},           {"jinhua", &B::fuhua},
    {"app_str_v", &B::appVersionStr}, {"cdnIpAddress", &B::cdnIpAddressList},
    {"cdnIpPort", &B::cdnIpPortList},
};
// Those that mean nothing any more, and downloadARes, which is read before all others.
const std::set<std::string_view> oldKeys{"lua_bundle_paths", "lua_bundle_names", "lua_bundle_versions",
                                         "lua_bundle_sizes", "splite_packKey",   "splite_packreskey",
                                         "downloadARes",     "tarvic_code_v"};
// The start-up asks for these by their names.
const std::set<std::string_view> askedKeys{"useCompanions", "gameType"};

bool isTrue(const std::string& value) { return toLower(value) == "true"; }

void fill(const Key& key, const std::string& value) {
  if (const auto flag = std::get_if<bool*>(&key.field)) **flag = isTrue(value);
  if (const auto text = std::get_if<std::string*>(&key.field)) **text = value;
  if (const auto list = std::get_if<std::vector<std::string>*>(&key.field)) **list = split(value, "|");
}

}  // namespace

// --- Loading

void BuildConfig::LoadConfig(Delegate<void()> callback) {
  StaticInit();
  c_temporaryCachePath = temporaryFolder();
  OnLoadComplete = std::move(callback);
  EncryptResInfo::s_PackResKey = GetCurPackResKey();
  const std::string name = "/" + EncryptResInfo::GetEncodeStr("buildconfig.txt");
  cachePath = GetWritePath() + name;
  streamingAssetPath = assetsFolder() + name;

  const std::string width = Is64() ? "64" : "32", before = Is64Cache();
  // The first version to store the width was a 32-bit one.
  const bool same = before.empty() ? !fileExists(cachePath) || width == "32" : before == width;
  Is64Changed = IsAndroid() && !same;
  if (before != width) SettingBridge::SetValue("Is64Cache", width);

  InKaoShiTime = StartConfig::InKaoShiTime();
  if (InKaoShiTime) StartConfigKaoShi = true;
  CLog::setEcho(!InKaoShiTime);
  CLog::Info("buildconfig " + streamingAssetPath + " " + cachePath);

  // Inside an installed package it is no plain file.
  if (!fileExists(streamingAssetPath))
    return HttpUtils::Inst().DownloadFile(streamingAssetPath, cachePath, bind<&BuildConfig::OnDownloaded>(), false);
  copyFile(streamingAssetPath, cachePath);
  LoadComplete(true);
}

void BuildConfig::OnDownloaded(WebRequest& request) { LoadComplete(!request.failed()); }

void BuildConfig::LoadComplete(bool ok) {
  ClickStreamMgr::SendClickData(120200);
  std::string text;
  if (auto bytes = ok ? FileUtils::ReadFile(cachePath) : std::nullopt) {
    if (IsIos() && !IsMainPackage()) EncryptStrGlobal::PackXorBytes(*bytes);
    text = withoutMark(ByteView(*bytes).text());
    ClickStreamMgr::SendClickData(120300);
  } else if (const auto* builtInText = builtIn().load<TextAsset>("buildconfig")) {
    text = builtInText->text();
  }
  if (!Parse(text)) return;
  CheckScriptTree();
  SetServers();
  const auto callback = std::exchange(OnLoadComplete, nullptr);
  callback();
}

bool BuildConfig::Parse(const std::string& text) {
  CLog::Info("buildconfig:\n" + text);
  BuildArgs.clear();
  GlobalConfigIP::s_sourceAddress.clear();
  std::vector<std::pair<std::string, std::string>> pairs;
  int32_t line = -1;
  for (const std::string_view each : splitViews(text, "\n")) {
    ++line;
    if (each.empty()) continue;
    const auto parts = splitViews(each, "=");
    if (parts.size() < 2) {
      CLog::Error("buildconfig格式不正确 行：" + toText(line));
      continue;
    }
    const std::string key(parts[0]), value = replaceAll(parts[1], "\r", "");
    BuildArgs[key] = value;
    // Others depend on it.
    if (key == "downloadARes") fujiaResA = isTrue(value);
    pairs.emplace_back(key, value);
  }
  // Downloaded code is looked after also where the installation names no version of its own.
  for (const char* key : {"codeVersion", "tarvic_code_v"})
    if (!BuildArgs.contains(key)) pairs.emplace_back(key, "0");
  return std::ranges::all_of(pairs, [](const auto& pair) { return Apply(pair.first, pair.second); });
}

bool BuildConfig::Apply(const std::string& key, const std::string& value) {
  const auto named = [&](const Key& each) { return key == each.name; };
  if (const auto found = std::ranges::find_if(keys, named); found != std::end(keys)) {
    fill(*found, value);
  } else if (const auto other = std::ranges::find_if(otherKeys, named); other != std::end(otherKeys)) {
    fill(*other, value);
  } else if (key == "sourceAddress") {
    GlobalConfigIP::s_sourceAddress = split(value, "|", Empty::Drop);
  } else if (key == "downlaodNoAlertSize") {
    DOWNLOAD_NO_ALERT_SIZE = parseInt32(value).value_or(DOWNLOAD_NO_ALERT_SIZE);
  } else if (key == "sdkType") {
    sdkType = parseInt32(value).value_or(sdkType);
  } else if (key == "csv") {
    _oriCsv = _csv = LenientInt(value);
  } else if (key == "resVersion") {
    ApplyResVersion(value);
  } else if (key == "codeVersion") {
    ApplyCodeVersion(LenientInt(value));
  } else if (key == "tarvic_code_v" && (IsAndroid() || codeLoader().patches())) {
    return ApplyTarvicVersion(LenientInt(value));
  } else if (key == "luaVersion") {
    ApplyLuaVersion(LenientInt(value));
  } else if (!oldKeys.count(key) && !askedKeys.count(key)) {
    CLog::Error("buildconfig配置中存在，但未处理到的字段：" + key);
  }
  return true;
}

void BuildConfig::ApplyResVersion(const std::string& value) {
  oriResVersion = value;
  const int32_t packaged = LenientInt(value);
  const auto stored = ReadVersionConf();
  _resVersion = packaged;
  if (stored[0] == -1 || stored[1] == -1 || packaged == stored[0]) return;
  _resVersion = stored[0];
  if (packaged < stored[0]) return;
  CLog::Info("app > cache | " + toText(packaged) + ">" + toText(stored[0]));
  // Pack A comes from the server, so the installation's version says nothing about it.
  if (fujiaResA) return CLog::Info("100m package, don't WriteVersionConf");
  _resVersion = packaged;
  const int32_t written = FileHelper::WriteVersionConf(packaged, stored[1], DoneB);
  CLog::Info(written < 0   ? "WriteVersionConf 写入异常"
             : written > 0 ? "WriteVersionConf 写入成功"
                           : "WriteVersionConf 文件不存在");
}

// The installation may be newer than a module of code that was downloaded before.
void BuildConfig::ApplyCodeVersion(int32_t packaged) {
  _codeVersion = packaged;
  const auto stored = parseInt32(SettingBridge::ReadValue(codeVersionPrefsKey));
  const bool runs = fileExists(CodeLoader::LibraryPath()) || (codeLoader().useModule && fileExists(GetDllPath()));
  if (!stored || *stored == packaged || (*stored > packaged && runs)) return;
  const bool isOld = *stored < packaged;
  SettingBridge::SetValue(codeVersionPrefsKey, toText(packaged));
  CLog::Info(isOld ? "originCodeVersion>cacheCodeVersion" : "the cache dll is can not found");
  if (isOld && deleteFile(GetDllPath())) CLog::Info("delete dllFile:" + GetDllPath());
  if (deleteFile(GetDllPath2())) CLog::Info("delete dllFile2:" + GetDllPath2());
  if (isOld) PhoneInterface::RestartApplication();
}

// The patched copy of the compiled code counts only while it is whole, newer than the installation, and made for
// pointers of this width.
bool BuildConfig::ApplyTarvicVersion(int32_t packaged) {
  const std::string folder = PatchFolder();
  const int32_t stored = parseInt32(SettingBridge::ReadValue(tarvicVersionPrefsKey)).value_or(0);
  const CodeLoader& loader = codeLoader();
  const bool patched = folderExists(folder);
  const bool good = stored == 0 ? !patched : patched && stored >= packaged && loader.isPatchComplete();
  _tarvicVersion = packaged;
  if ((good && !Is64Changed) || (!loader.patches() && stored == 0)) return true;
  SettingBridge::SetValue(tarvicVersionPrefsKey, "");
  CLog::Info("the patch of the code is cleared");
  deleteFolder(folder);
  if (!loader.patches()) return true;  // it isn't running
  loader.reset();
  PhoneInterface::RestartApplication();
  return false;
}

// A server that has gone back makes the stored version lower than that of the installation, which is no newer for it.
void BuildConfig::ApplyLuaVersion(int32_t packaged) {
  const int32_t stored = parseInt32(SettingBridge::ReadValue(luacodeVersionPrefsKey)).value_or(0);
  CLog::Info("luacacheCodeVer = " + toText(stored) + "  pack_luaversion = " + toText(packaged) +
             " Is64Changed=" + toText(Is64Changed));
  _luaVersion = packaged;
  const bool wentBack = stored > 0 && SettingBridge::ReadValue(luaInstalledKey) == toText(packaged);
  if (!Is64Changed && (stored >= packaged || stored == -1 || fujiaResA || wentBack)) return;
  CacheNewLuaCodeViersion(packaged);
  SetLuaCodeUnPackStatus("0");
  CLog::Info("originLuaVersion > cacheLuaversion");
  for (const char* name : {"/origin_lua.zip", "/version_list_lua.txt"})
    if (deleteFile(GetWritePath() + name)) CLog::Info("delete lua file:" + GetWritePath() + name);
}

// Scripts that were unpacked to files may have been cleaned away.
void BuildConfig::CheckScriptTree() {
  const std::string script = LuaConst::luaResDir() + "/Varnel/LuaEngineBridge.lua";
  if (!Global::LowMemMode() || !IsLuaCodeUnpack() || fileExists(script)) return;
  CLog::Info("the unpacked scripts are gone");
  SetLuaCodeUnPackStatus("0");
}

void BuildConfig::SetServers() {
  const std::string catalog = cdnIpResCatalog.empty() ? "" : "/" + cdnIpResCatalog;
  if (!cdnIpAddressList.empty()) CdnUrl = ServerUrl(cdnIpAddressList[0]) + catalog;
  ZLUrl = ServerUrl(resZLUrl) + catalog;
  if (!resZLUrl.empty()) cdnIpAddressList.push_back(resZLUrl);
  if (!isInnerNet) cdnIpPortList.clear();
  for (size_t i = cdnIpPortList.size(); i < cdnIpAddressList.size(); ++i) {
    const bool isIP = GlobalConfigIP::IsIP(cdnIpAddressList[i]);
    cdnIpPortList.push_back(isIP ? "80" : "443");
    if (!isIP) CLog::Info("port change to 443");
  }

  auto& sources = GlobalConfigIP::s_sourceAddress;
  for (std::string& source : sources) {
    source = ServerUrl(source) + catalog;
    CLog::Info("s_sourceAddress = " + source);
  }
  if (sources.empty()) sources = {ZLUrl};

  GlobalConfig::s_bSplitABRes = is_split_res;
  GlobalConfig::s_bElementCheckResLogError = isInnerNet;
  GlobalConfigIP::s_vIPAddress = cdnIpAddressList;
  GlobalConfigIP::s_vIPPort = cdnIpPortList;
  if (!cdnIpAddressList.empty()) GlobalConfigIP::s_IPAddress = cdnIpAddressList[0];
  if (!cdnIpPortList.empty()) GlobalConfigIP::s_IPPort = cdnIpPortList[0];
  GlobalConfigIP::s_ResCatalog = cdnIpResCatalog;
}

// --- What the phone knows

std::string BuildConfig::GetDllPath2() {
  return "/data/data/" + PhoneInterface::GetPackageName() + "/files/" + ModuleName + ".dll";
}
bool BuildConfig::IsWifi() { return PhoneInterface::GetCurNetType() == cEM_NetType::WIFI; }

// --- For scripts

void BuildConfig::describe(ClassOf<BuildConfig>& c) {
  c.name("CCore.Config.BuildConfig");
  for (const Key& key : keys) std::visit([&](auto* field) { c.var(key.name, field); }, key.field);
  FOR_SCRIPTS(CachePersistentDataPath, c_temporaryCachePath, streamingAssetPath, cachePath, MESSAGE_VER, MESSAGE_DATA,
              messageVersion, versionStr, _resVersion, _csv, _oriCsv, _codeVersion, _tarvicVersion, _luaVersion,
              _skinVersion, _cacheResBVersion, oriResVersion, DoneB, Is64Changed, CSVersion, appVersionStr,
              csvVersionPrefsKey, codeVersionPrefsKey, tarvicVersionPrefsKey, luacodeVersionPrefsKey,
              luacodeVersionUnpackPrefsKey, cachResBKey, cachSkinVerKey, fujiaResAKey, cdnIpAddressList, cdnIpPortList,
              CdnUrl, ZLUrl, verConfigContent, LocalIP, fuhua, fujiaResA, InKaoShiTime, StartConfigKaoShi,
              StartConfigCeshi, sdkType, Pid, Gid, DOWNLOAD_NO_ALERT_SIZE, splitePackKey, UseLuaCSArr,
              UseProtoStringByteBuff, UseLongByte, isShowCommunityQuestionnaire, IsMyMiniGame, IosUseCopyAbFile,
              ClearLuaChacheCase, IOSKaoShi17, pcUseLocalLua, clickStreamType);

  c.fn("IsAndroid", &B::IsAndroid).fn("IsIos", &B::IsIos).fn("IsWindows", &B::IsWindows).fn("IsEditor", &B::IsEditor);
  c.fn("platform", &B::platform).fn("Is64", &B::Is64).fn("IsWifi", &B::IsWifi).fn("UseSysdk", &B::UseSysdk);
  c.fn("IsOrvix", &B::IsOrvix).fn("IsInnerNetWindows", &B::IsInnerNetWindows);
  c.fn("IsInnerNetWindowsUseLocalLua", &B::IsInnerNetWindowsUseLocalLua);
  c.fn("GetWritePath", &B::GetWritePath).fn("StaticInit", &B::StaticInit).fn("GetMSGFileName", &B::GetMSGFileName);
  c.fn("GetDllPath", &B::GetDllPath).fn("GetDllPath2", &B::GetDllPath2);
  c.fn("ToUrlPath", &B::ToUrlPath).fn("ToFilePath", &B::ToFilePath).fn("ReplaceNextResUrl", &B::ReplaceNextResUrl);
  c.fn("GetArgsValue", &B::GetArgsValue).fn("IsAlertJinHua", &B::IsAlertJinHua);
  c.open("resVersion", &B::resVersion).open("csv", &B::csv).open("codeVersion", &B::codeVersion);
  c.open("tarvicVersion", &B::tarvicVersion).open("luaVersion", &B::luaVersion).open("skinVersion", &B::skinVersion);
  c.open("cacheResBVersion", &B::cacheResBVersion).open("IsMainPackage", &B::IsMainPackage);
  c.open("Is64Cache", &B::Is64Cache);
  c.fn("CacheNewResVersion", &B::CacheNewResVersion).fn("CacheNewCSVViersion", &B::CacheNewCSVViersion);
  c.fn("CacheNewCodeViersion", &B::CacheNewCodeViersion).fn("CacheNewTarvicViersion", &B::CacheNewTarvicViersion);
  c.fn("CacheNewLuaCodeViersion", &B::CacheNewLuaCodeViersion).fn("CacheNewSkinViersion", &B::CacheNewSkinViersion);
  c.fn("CacheCacheResBVersion", &B::CacheCacheResBVersion);
  c.fn("SetLuaCodeUnPackStatus", &B::SetLuaCodeUnPackStatus).fn("IsLuaCodeUnpack", &B::IsLuaCodeUnpack);
  c.fn("ReadVersionConf", &B::ReadVersionConf).fn("UpdateVersionStr", &B::UpdateVersionStr);
  c.fn("GetSplitPackageUrlAdd", &B::GetSplitPackageUrlAdd).fn("GetCurPackKey", &B::GetCurPackKey);
  c.fn("GetCurPackResKey", &B::GetCurPackResKey);
}

}  // namespace client
