#include "app/startup/CodeSteps.h"

#include "app/config/CodeLoader.h"
#include "app/startscreens/FirstAlert.h"
#include "app/startscreens/FirstMeet.h"
#include "app/startup/VersionList.h"
#include "core/config/BuildConfig.h"
#include "core/config/StartConfig.h"
#include "core/log/CLog.h"
#include "core/storage/SettingBridge.h"
#include "core/streams/FileUtils.h"
#include "engine/lua/LuaLZ4Helper.h"
#include "platform/app/paths.h"
#include "platform/app/program.h"
#include "platform/base/crypto.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "platform/io/http.h"

namespace client {
namespace {

std::string inWritePath(const std::string& name) { return BuildConfig::GetWritePath() + "/" + name; }

// Whether announced code can be had; the log tells why not.
bool canUpdate(bool hasLoader, int32_t version) {
  const char* why = !hasLoader                                 ? "the setting \"codeUpdates\" is off"
                    : !CodeLoader::Trusts(BuildConfig::CdnUrl) ? "code is only taken over https"
                    : failedVersion() == toText(version)       ? "it failed to start here"
                                                               : nullptr;
  if (!why) return true;
  const std::string text = "the server has version " + toText(version) + " of the program's code, but " + why;
  logWarning(text);
  return false;
}

// Why it can't be used, or "". A retry may have asked another host than the first, and over plain http anybody can
// send the request on to an https server of his own.
std::string faultOf(const WebRequest& request) {
  if (request.failed()) return request.error();
  const CorvaWebRequestDecorator* asked = FirstMeet::Instance().webRequest();
  const bool trusted = asked && CodeLoader::Trusts(asked->url()) && CodeLoader::Trusts(request.url());
  return trusted ? "" : "code is only taken over https";
}
std::string faultOf(const WebRequest& request, const std::string& digest) {
  const std::string fault = faultOf(request);
  return fault.empty() && md5(request.bytes()) != toLower(digest) ? "it is not the listed file" : fault;
}

void downloadFailed(const WebRequest& request, const std::string& fault, const char* code, Delegate<void()> again) {
  CLog::Error("下载" + request.url() + "失败！！" + fault);
  FirstAlert::NetworkError(code, std::move(again), request.badCertificate());
}

bool isModuleDue() {
  return BuildConfig::fuhua && BuildConfig::codeVersion() < StartConfig::codeVersion &&
         canUpdate(bool(codeLoader().useModule), StartConfig::codeVersion);
}

// The server's file of the announced version: NAME_V.dll for NAME.dll.
std::string versionUrl(const std::string& path) {
  std::string name = fileName(path);
  return BuildConfig::CdnUrl + "/" + name.insert(name.rfind('.'), "_" + toText(StartConfig::codeVersion));
}
std::string moduleUrl(const char* extension) { return versionUrl(BuildConfig::ModuleName + extension); }

// Where a file that was replaced waits for the next start.
std::string aside(const std::string& path) { return path + "_0"; }

void restartWithCode(const std::string& path, int32_t report) {
  CLog::Info("保存DLL成功：" + path);
  BuildConfig::CacheNewCodeViersion(StartConfig::codeVersion);
  CLog::Info("DllFuHuaStep Finish");
  FirstMeet::Restart(report);
}

// Stores it where the next start looks for it (on a phone in the program's own folder, too), and starts anew.
void startModule(ByteView module, int32_t report) {
  const std::string path = BuildConfig::GetDllPath(), second = BuildConfig::GetDllPath2();
  try {
    replaceFile(path, module);
    if (folderExists(parentFolder(second))) replaceFile(second, module);
    codeLoader().useModule(path);
  } catch (const IoError& e) {
    CLog::Error(std::string("保存DLL失败 ") + e.what());
    return FirstAlert::SaveError("1003");
  }
  restartWithCode(path, report);
}

// The old file is kept aside. False, and it stays, when that fails.
bool replaceKeeping(const std::string& path, ByteView bytes) {
  try {
    if (fileExists(path)) copyFile(path, aside(path));
    replaceFile(path, bytes);
    return true;
  } catch (const IoError& e) {
    CLog::Error(std::string("保存DLL失败 ") + e.what());
    return false;
  }
}

void revert(const std::string& path) {
  try {
    moveFile(aside(path), path);
  } catch (const IoError& e) {
    CLog::Error(e.what());
  }
}

}  // namespace

// --- A patch of the compiled code

bool TarvicDiffJinHuaStep::IsDue() {
  return BuildConfig::isTarvic && BuildConfig::fuhua && StartConfig::tarvicVersion > 0 &&
         BuildConfig::tarvicVersion() < StartConfig::tarvicVersion &&
         canUpdate(codeLoader().patches(), StartConfig::tarvicVersion);
}

void TarvicDiffJinHuaStep::Start() {
  CLog::Info("TarvicDiffJinHuaStep start ver local:" + toText(BuildConfig::tarvicVersion()) +
             " server:" + toText(StartConfig::tarvicVersion));
  if (IsTakenBack()) return DropPatch();
  if (!IsDue()) return Finish();
  Report(100);
  DownloadVersionList();
}

bool TarvicDiffJinHuaStep::IsTakenBack() {
  return BuildConfig::isTarvic && BuildConfig::fuhua && !StartConfig::Value("tarvic_code_v").empty() &&
         StartConfig::tarvicVersion < BuildConfig::tarvicVersion() && codeLoader().patches() &&
         codeLoader().isPatchComplete();
}

// The installed program runs again; if the announced version is newer than that one, it fetches it.
void TarvicDiffJinHuaStep::DropPatch() {
  CLog::Warn("version " + toText(BuildConfig::tarvicVersion()) + " of the program's code is taken back");
  codeLoader().reset();
  deleteFolder(BuildConfig::PatchFolder());
  SettingBridge::SetValue(BuildConfig::tarvicVersionPrefsKey, "");
  FirstMeet::Restart();
}

void TarvicDiffJinHuaStep::DownloadVersionList() {
  FirstMeet& screen = FirstMeet::Instance();
  screen.ShowLoading("铁匠正在打磨您的武器...", false, 2);
  const std::string name = "version_list_" + toText(StartConfig::tarvicVersion) + "_" + CodeLoader::abi() + ".txt";
  screen.StartLoader(BuildConfig::CdnUrl + "/" + name,
                     bind<&TarvicDiffJinHuaStep::OnVersionListDownloadComplete>(me(this)), 3, false);
}

void TarvicDiffJinHuaStep::OnVersionListDownloadComplete(WebRequest& request) {
  if (const std::string fault = faultOf(request); !fault.empty())
    return downloadFailed(request, fault, "4001", Again(bind<&TarvicDiffJinHuaStep::DownloadVersionList>(me(this))));
  const std::string text = request.text();
  CLog::Info(forLog(text));
  packages = readVersionList(text, "version list");
  FirstMeet::Instance().ClearLoader();
  DownloadTarvic();
}

void TarvicDiffJinHuaStep::DownloadTarvic() {
  Report(200);
  const int32_t own = BuildConfig::tarvicVersion();
  _startVersion = packages.count(own) && folderExists(BuildConfig::PatchFolder()) ? own : 0;
  FirstMeet& screen = FirstMeet::Instance();
  screen.ShowLoading("老板娘正在为您酿造美酒", false, 2);
  _tarvicDiffFileName = "tarvicDiff_" + toText(_startVersion) + "to" + toText(StartConfig::tarvicVersion) + "_" +
                        CodeLoader::abi() + ".zip";
  screen.StartLoader(BuildConfig::CdnUrl + "/" + _tarvicDiffFileName,
                     bind<&TarvicDiffJinHuaStep::OnDownloadTarvicComplete>(me(this)), 0, false);
}

void TarvicDiffJinHuaStep::OnDownloadTarvicComplete(WebRequest& request) {
  if (const std::string fault = faultOf(request, packages[_startVersion]); !fault.empty())
    return downloadFailed(request, fault, "4002", Again(bind<&TarvicDiffJinHuaStep::DownloadTarvic>(me(this))));
  const std::string package = inWritePath(_tarvicDiffFileName);
  if (!FileUtils::CreateFile(package, "", request.bytes())) return FirstAlert::SaveError("4003");
  FirstMeet::Instance().ClearLoader();
  if (!Apply(package)) return;
  deleteFile(package);
  BuildConfig::CacheNewTarvicViersion(StartConfig::tarvicVersion);
  Report(300);
  FirstMeet::Restart();
}

bool TarvicDiffJinHuaStep::Apply(const std::string& package) {
  if (!LuaLZ4Helper::UnLz4File(fileName(package), package, BuildConfig::PatchFolder())) {
    FirstMeet::UnPackErrorAlert();
    return false;
  }
  const std::string error = codeLoader().usePatchFolder(BuildConfig::PatchFolder(), "");
  if (error.empty()) {
    deleteFolder(inWritePath("tarvic"));  // where older versions kept it
    return true;
  }
  CLog::Error("patch error " + error);
  FirstAlert::Show(
      "patch失败，请重启游戏！" + error,
      [self = me(this)] {
        self->Report(400);
        FirstMeet::Restart();
      },
      nullptr, "提示", "重启");
  return false;
}

// --- A module of managed code

bool DllJinHuaStep::IsDue() { return !BuildConfig::isTarvic && isModuleDue(); }

bool DllJinHuaStep::CheckPCBuildMode() { return fileExists(CodeLoader::LibraryPath()); }

void DllJinHuaStep::Start() {
  const bool library = CheckPCBuildMode();
  if (library) DeleteOldPCDll();
  if (!IsDue()) return Finish();
  dllUrl = library ? versionUrl(CodeLoader::LibraryPath()) : moduleUrl(".dll");
  metaDataUrl = library ? versionUrl(CodeLoader::MetaDataPath()) : "";
  Report(100);
  FirstMeet::Instance().ShowLoading("法师正在重新誊写咒语...", false, 2);
  ReqDllHeadInfo();
}

// Three tries of a second each, which hold the game.
void DllJinHuaStep::ReqDllHeadInfo() {
  for (int32_t attempt = 0; attempt < 3; ++attempt) {
    CLog::Info("第" + toText(attempt) + "次请求DLL头信息");
    if (attempt > 0) dllUrl = BuildConfig::ReplaceNextResUrl(dllUrl);
    try {
      HttpStream answer({.url = dllUrl, .method = "HEAD", .answerTimeout = 1000, .readTimeout = 1000});
      answer.open();
      return OnHeadInfo(answer.length());
    } catch (const HttpError& e) {
      CLog::Error("请求DLL文件头信息失败！ url:" + dllUrl + "  StatusCode:" + toText(e.status));
      break;
    } catch (const IoError& e) {
      CLog::Error("请求DLL文件头信息失败！ url:" + dllUrl + "  error:" + e.what());
    }
  }
  FirstAlert::NetworkError("1001", Again(bind<&DllJinHuaStep::ReqDllHeadInfo>(me(this))));
}

void DllJinHuaStep::OnHeadInfo(int64_t size) {
  if (!BuildConfig::IsAlertJinHua(size)) return OnOk();
  FirstMeet::AskForDownload(double(size) / 1024 / 1024, bind<&DllJinHuaStep::OnOk>(me(this)));
}

void DllJinHuaStep::OnOk() {
  if (downloadTimes++ == 0) Report(200);
  FirstMeet& screen = FirstMeet::Instance();
  screen.ShowLoading("学徒正在搬运魔法书...", false, 4);
  screen.StartLoader(dllUrl, bind<&DllJinHuaStep::LoadDll>(me(this)), 0, false);
}

void DllJinHuaStep::LoadDll(WebRequest& request) {
  if (const std::string fault = faultOf(request, StartConfig::Value("codeMd5")); !fault.empty()) {
    CLog::Error("下载DLL失败！！" + fault);
    return FirstAlert::NetworkError("1002", Again(bind<&DllJinHuaStep::OnOk>(me(this))), request.badCertificate());
  }
  if (!metaDataUrl.empty()) {
    tempDllBytes = request.bytes();
    return DownloadMetaData();
  }
  startModule(request.bytes(), type + 300);
  FirstMeet::Instance().ClearLoader();
}

void DllJinHuaStep::DownloadMetaData() {
  FirstMeet& screen = FirstMeet::Instance();
  screen.ClearLoader();
  screen.StartLoader(metaDataUrl, bind<&DllJinHuaStep::LoadMetaData>(me(this)), 0, false);
}

void DllJinHuaStep::LoadMetaData(WebRequest& request) {
  if (const std::string fault = faultOf(request, StartConfig::Value("codeMetaMd5")); !fault.empty())
    return downloadFailed(request, fault, "1004", Again(bind<&DllJinHuaStep::DownloadMetaData>(me(this))));
  const std::string library = CodeLoader::LibraryPath();
  if (!replaceKeeping(library, std::exchange(tempDllBytes, {}))) return FirstAlert::SaveError("1003");
  if (!replaceKeeping(CodeLoader::MetaDataPath(), request.bytes())) {
    revert(library);
    return FirstAlert::SaveError("1005");
  }
  FirstMeet::Instance().ClearLoader();
  restartWithCode(library, type + 300);
}

void DllJinHuaStep::DeleteOldPCDll() {
  const auto remove = [](const std::string& path, const char* failure) {
    try {
      if (deleteFile(path)) return;
    } catch (const IoError& e) {
      CLog::Warn(e.what());
    }
    CLog::Info(failure + path);
  };
  remove(aside(CodeLoader::LibraryPath()), "删除旧dll文件失败：");
  remove(aside(CodeLoader::MetaDataPath()), "删除旧metaData文件失败：");
}

// --- The same in a pack

void DllZipHotLoaderStep::Start() {
  if (!isModuleDue()) return Finish();
  Report(100);
  Download();
}

void DllZipHotLoaderStep::Download() {
  FirstMeet& screen = FirstMeet::Instance();
  screen.ShowLoading("学徒正在搬运魔法书...", false, 2);
  screen.StartLoader(moduleUrl(".zip"), bind<&DllZipHotLoaderStep::OnDownloadDllZipComplete>(me(this)), 0, false);
}

void DllZipHotLoaderStep::OnDownloadDllZipComplete(WebRequest& request) {
  if (const std::string fault = faultOf(request, StartConfig::Value("codeZipMd5")); !fault.empty())
    return downloadFailed(request, fault, "1002", Again(bind<&DllZipHotLoaderStep::Download>(me(this))));
  const std::string archive = inWritePath(fileName(moduleUrl(".zip"))), folder = dataFolder() + "/Managed/";
  const bool stored = FileUtils::CreateFile(archive, "", request.bytes());
  FirstMeet::Instance().ClearLoader();
  if (!stored) return FirstAlert::SaveError("1003");
  const std::string module = folder + fileName(BuildConfig::GetDllPath());
  const bool unpacked = LuaLZ4Helper::UnLz4File(fileName(archive), archive, folder) && fileExists(module);
  deleteFile(archive);
  unpacked ? startModule(readFile(module), type + 300) : FirstMeet::UnPackErrorAlert();
}

}  // namespace client
