// BuildConfig: what kind of build this is, its versions, and the services it talks to. The start-up fills it from the
// file buildconfig.txt of the installation, in app/config/BuildConfigFile.cpp; scripts read and write all of it by
// these names. Main thread.
//
//   BuildConfig::LoadConfig([] { ... });      // once, at the start
//   BuildConfig::GetWritePath() + "/skins"    // the root of everything that is downloaded, cached or saved
//   BuildConfig::CdnUrl + "/list.txt"         // the first content server
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/app/paths.h"
#include "platform/app/system_info.h"
#include "platform/base/delegate.h"

namespace platform {
template <class T>
class ClassOf;
class WebRequest;
}  // namespace platform

namespace client {

class BuildConfig {
 public:
  // Reads the configuration, then calls back; never if the program has to start anew because its code was reset.
  static void LoadConfig(Delegate<void()> callback);
  static inline Delegate<void()> OnLoadComplete;  // that callback, until it is called
  // A value of buildconfig.txt as it stands there; nothing when the key is missing.
  static std::optional<std::string> GetArgsValue(const std::string& key);
  // "TRUE" is 1, and 0 whatever is no number.
  static int32_t LenientInt(const std::string& value);

  // --- Platform

  static bool IsAndroid() { return runtimePlatform() == RuntimePlatform::Android; }
  static bool IsIos() { return runtimePlatform() == RuntimePlatform::IPhone; }
  static bool IsWindows() { return runtimePlatform() == RuntimePlatform::Windows; }
  static bool IsEditor() { return false; }
  static int32_t platform() { return int32_t(runtimePlatform()); }
  static bool Is64() { return sizeof(void*) == 8; }
  static bool IsWifi();
  static bool UseSysdk() { return false; }
  static bool IsOrvix() { return IsWindows(); }
  static bool IsInnerNetWindows() { return IsWindows() && isInnerNet; }
  // The developers' own scripts are used instead of the pack. Decided at the first question.
  static bool IsInnerNetWindowsUseLocalLua();
  static std::string PathToAssetsFile();  // names their project's folder

  // --- Folders and files

  // Keeps the writable root for the whole run.
  static void StaticInit() { CachePersistentDataPath = persistentFolder(); }
  // The writable root, without a closing slash.
  static std::string GetWritePath() {
    return CachePersistentDataPath.empty() ? persistentFolder() : CachePersistentDataPath;
  }
  static inline std::string CachePersistentDataPath, c_temporaryCachePath;
  static inline std::string streamingAssetPath, cachePath;  // the configuration, as installed and as copied
  // The layout of the server's messages as it was cached last, below the writable root, and the version in force.
  static inline std::string MESSAGE_VER = "messagever.txt", MESSAGE_DATA = "messageLua.json";
  static std::string GetMSGFileName() { return MESSAGE_DATA; }
  static inline std::string messageVersion;
  // Where a downloaded code module lies: two places on Android.
  static inline const std::string ModuleName = "client_code";
  static std::string GetDllPath();
  static std::string GetDllPath2();
  // Where a patched copy of the compiled code lies.
  static std::string PatchFolder() { return GetWritePath() + "/tarvic_raw/"; }
  // "file://" before a path, and away from it; web addresses stay.
  static std::string ToUrlPath(const std::string& path);
  static std::string ToFilePath(const std::string& path);

  // --- Versions: the installed ones, unless an update stored a newer one

  static int32_t resVersion() { return _resVersion; }
  static int32_t csv();  // tables
  static int32_t codeVersion();
  static int32_t tarvicVersion();  // patch of the compiled code
  static int32_t luaVersion();     // scripts
  static int32_t skinVersion();
  static int32_t cacheResBVersion();  // resource pack B
  // After an update. Only the resources' version has its own file.
  static void CacheNewResVersion(int32_t v) { _resVersion = v; }
  static void CacheNewCSVViersion(int32_t v);
  static void CacheNewCodeViersion(int32_t v);
  static void CacheNewTarvicViersion(int32_t v);
  static void CacheNewLuaCodeViersion(int32_t v);
  static void CacheNewSkinViersion(int32_t v);
  static void CacheCacheResBVersion(int32_t v);
  // "1": the scripts of the installation are unpacked, "0": they aren't.
  static void SetLuaCodeUnPackStatus(const std::string& status);
  static bool IsLuaCodeUnpack();
  // Whether the last run had 32 or 64 bits: "64", "32", or "" before the first one.
  static std::string Is64Cache();
  // The resources' version file: A, B, and 1 when B was downloaded.
  static std::vector<int32_t> ReadVersionConf();
  // The versions as players see them.
  static void UpdateVersionStr();
  static inline std::string versionStr;

  static inline int32_t _resVersion = 0, _csv = 0, _oriCsv = 0, _codeVersion = 0, _tarvicVersion = 0, _luaVersion = 0,
                        _skinVersion = 0, _cacheResBVersion = 0;
  static inline std::string oriResVersion = "0";
  static inline bool DoneB = false;        // resource pack B was downloaded
  static inline bool Is64Changed = false;  // Android: the last run had another width of pointers
  static inline int32_t CSVersion = 33;
  static inline std::string appVersion = "1", appVersionStr = "1";

  // The names under which SettingBridge keeps them.
  static inline std::string csvVersionPrefsKey = "_csvVersion_", codeVersionPrefsKey = "_codeVersion_",
                            tarvicVersionPrefsKey = "_tarvicVersion_", luacodeVersionPrefsKey = "_luacodeVersion_",
                            luacodeVersionUnpackPrefsKey = "_luacodeVersion_unpack_", cachResBKey = "_cachResBKey_",
                            cachSkinVerKey = "_skinVersion_", fujiaResAKey = "downloadaressuccess";
  // The installation's version of the scripts when a server went back behind it.
  static constexpr const char* luaInstalledKey = "_luacodeVersion_installed_";

  // --- Servers

  // The hosts that serve the game's files, and their ports; the last one serves the configuration.
  static inline std::vector<std::string> cdnIpAddressList{"127.0.0.1"}, cdnIpPortList{"8039"};
  static inline std::string cdnIpResCatalog;  // a folder on all of them
  static inline std::string resZLUrl;         // the host of the configuration
  static inline std::string CdnUrl, ZLUrl;    // addresses of the first host and of the configuration's
  // The same address on the next of these hosts, after the last on the first. Others stay as they are.
  static std::string ReplaceNextResUrl(const std::string& url);
  // "http://HOST:80" for an IP address, "https://HOST:443" for a name.
  static std::string ServerUrl(const std::string& host);

  // Where players' log files go.
  static inline std::string uploadLogUrl;
  // For scripts.
  static inline std::string importServerUrl, serversUrl, loginCheckUrl, noticeUrl, rolesUrl, recommendServer, zones,
      serverVersion;
  static inline std::string internalImportServerUrl, internalServersUrl, internalLoginCheckUrl, internalNoticeUrl,
      internalRolesUrl;
  static inline std::string Korea_PayTidReq, Korea_PayOrder, Korea_Push;
  static inline std::string verConfigContent;  // the last version file
  static inline std::string LocalIP;           // this device's address as the version file names it

  // --- Kind of build

  // Looks for newer versions at the start.
  static inline bool fuhua = false;
  // The compiled code is patched; else a whole module of code is replaced.
  static inline bool isTarvic = true;
  // Only what the start needs is installed; everything else is fetched when it is used.
  static inline bool isMicroend = false;
  // Installed without resource pack A.
  static inline bool fujiaResA = false;
  static inline bool is_split_res = false;
  // A build for the developers' own network: telemetry is only logged.
  static inline bool isInnerNet = false;
  // A store reviews this build: no telemetry, and the log stays off the console.
  static inline bool InKaoShiTime = false;
  // What the version file says of this device: it belongs to the review group, to the test group.
  static inline bool StartConfigKaoShi = false, StartConfigCeshi = false;
  // Which publisher's services the build uses; 0: none.
  static inline int32_t sdkType = 1;
  // The publisher's and the game's id, once the phone told them.
  static inline std::string Pid, Gid;
  // The edition: "roredo" and its like are Korean.
  static inline std::string hw_packageName, hw_serviceCode;
  // Larger downloads ask first, unless the device is on Wi-Fi; Korean editions always ask.
  static inline int32_t DOWNLOAD_NO_ALERT_SIZE = 20 * 1024 * 1024;
  static bool IsAlertJinHua(int64_t size);

  // Builds for other shops have another key.
  static inline std::string splitePackKey = "pomex";
  static bool IsMainPackage() { return splitePackKey.empty() || splitePackKey == "pomex"; }
  static std::string GetSplitPackageUrlAdd() { return IsMainPackage() ? "" : "pomex_"; }
  static std::string GetCurPackKey() { return splitePackKey; }
  static std::string GetCurPackResKey();  // for EncryptResInfo; the setting "packResKey"

  // How scripts get lists, texts and 64-bit numbers: straight into the table's array, from one buffer, as 8 bytes.
  static inline bool UseLuaCSArr = false, UseProtoStringByteBuff = false, UseLongByte = false;
  // For scripts.
  static inline bool isInnerServer = false, showLog = false, is_gm = false, isShowCommunityIcon = false,
                     isShowCommunityQuestionnaire = true, isCloud = false, ios_unpack = false, Korea_IsAlpha = false,
                     is3rdParty = false, IsMyMiniGame = false, IosUseCopyAbFile = true, ClearLuaChacheCase = true,
                     IOSKaoShi17 = false;
  static inline int32_t pcUseLocalLua = -1;  // not asked yet
  static inline int32_t clickStreamType = 0;
  // Every line of buildconfig.txt.
  static inline std::map<std::string, std::string> BuildArgs;

  static void describe(ClassOf<BuildConfig>& c);

 private:
  static void OnDownloaded(WebRequest& request);
  static void LoadComplete(bool ok);
  // These two: false when the program starts anew.
  static bool Parse(const std::string& text);
  static bool Apply(const std::string& key, const std::string& value);
  static void ApplyResVersion(const std::string& value);
  static void ApplyCodeVersion(int32_t packaged);
  static bool ApplyTarvicVersion(int32_t packaged);
  static void ApplyLuaVersion(int32_t packaged);
  static void CheckScriptTree();
  static void SetServers();
};

}  // namespace client
