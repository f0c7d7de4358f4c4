/*
 * Brings the game's scripts up to date during the start-up. A first step copies the installation's
 * pack to the writable folder and, in low memory mode, unpacks it to files. An update step then
 * fetches the server's version list, picks the package that leads from the own version to the
 * announced one and hands it to its subclass: one merges it into the pack and loads that, the
 * other unpacks it to files. An update notes the new version in BuildConfig only after unpacking
 * went well, so one that broke off is tried again at the next start.
 */
#include "app/startup/LuaSteps.h"

#include "app/Global.h"
#include "app/startscreens/FirstAlert.h"
#include "app/startscreens/FirstMeet.h"
#include "app/startup/VersionList.h"
#include "app/telemetry/ClickStreamMgr.h"
#include "app/util/HttpUtils.h"
#include "core/config/BuildConfig.h"
#include "core/config/StartConfig.h"
#include "core/log/CLog.h"
#include "core/storage/SettingBridge.h"
#include "core/streams/FileUtils.h"
#include "engine/lua/LuaLZ4Helper.h"
#include "platform/app/paths.h"
#include "platform/app/system_info.h"
#include "platform/app/time.h"
#include "platform/base/crypto.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "resources/tables/EncryptResInfo.h"

namespace client {
namespace {

// Part of the names of the server's files, the installation's pack and the script folder, so that
// 32-bit and 64-bit builds each ask for their own scripts.
const std::string width = sizeof(void*) == 8 ? "64" : "32";
constexpr const char* pack = "origin_lua.zip";

std::string inWritePath(const std::string& name) { return BuildConfig::GetWritePath() + "/" + name; }
std::string treePath() { return inWritePath(width); }
std::string versionListPath() { return inWritePath("version_list_lua.txt"); }

// False when it can't be saved; the player has been told then.
bool savePack(const std::string& name, const Bytes& content) {
  const std::string folder = BuildConfig::GetWritePath();
  if (FileUtils::CreateFile(inWritePath(name), "", content)) {
    CLog::Info("save lua succ _luaFileName = " + name + " Path = " + folder);
    return true;
  }
  CLog::Error("save lua failed _luaFileName = " + name + " persistentDataPath = " + folder);
  FirstAlert::SaveError("4003");
  return false;
}

// The old pack with the changed scripts in place of its own, and without those that the new version lacks.
Bytes merge(const Bytes& old, const Bytes& diff, const std::set<std::string>& all) {
  // emplace keeps the first item of a path, so the changed scripts must be read before the old
  // ones. With /a and /b in the old pack, /b in the diff and /a, /b in the list, the result is the
  // old /a and the new /b. The map also hands the items on in the order of their paths, whichever
  // pack they came from, which matters because the MD5 of the result is compared with the
  // server's.
  std::map<std::string, DiffItem> merged;
  for (const Bytes* each : {&diff, &old})
    for (DiffItem& item : ReadPack(*each)) {
      const std::string path = item.path();
      if (all.count(path))
        merged.emplace(path, std::move(item));
      else
        CLog::Info("no :" + path);
    }
  std::vector<DiffItem> items;
  for (auto& [path, item] : merged) items.push_back(std::move(item));
  return WritePack(std::move(items));
}

void logUnpacked(const std::string& path, double begin) {
  CLog::Info("unpackLuaFile = " + path);
  CLog::Info((Global::LowMemMode() ? "多线程解压耗时:" : "单线程解压耗时:") + millisecondsSince(begin) +
             "ms, cpu:" + toText(processorCount()));
}

}  // namespace

std::string LuaDiffHelper::PackPath() { return inWritePath(pack); }
std::string LuaDiffHelper::InstalledPath() {
  return assetsFolder() + EncryptResInfo::GetEncodeUrl("/origin_lua" + width + ".zip");
}

void LuaDiffHelper::CopyInstalled(const Delegate<void(const std::string& error)>& copied) {
  const std::string from = InstalledPath(), to = PackPath();
  // A plain file is copied at once, and the callback runs before this method returns. What can't
  // be reached as a file goes through a download, whose callback comes later, so callers must not
  // rely on either order.
  if (fileExists(from)) {
    CLog::Info("FirstUnPack FileCopy " + to + " " + from);
    return copied(FileUtils::CopyFile(from, to, true) ? "" : "the pack can't be copied");
  }
  CLog::Info((BuildConfig::isMicroend ? "FirstUnPack PC " : "FirstUnPack DownloadFile ") + to + " " + from);
  HttpUtils::Inst().DownloadFile(from, to, [copied](WebRequest& request) { copied(request.error()); });
}

bool LuaDiffHelper::UnPackDiff(const std::string& name, int32_t version) {
  const double begin = secondsSinceStart();
  const std::string path = inWritePath(name);
  const bool ok = Global::LowMemMode() ? LuaLZ4Helper::UnLz4File(name, path, treePath())
                                       : LuaLZ4Helper::UnLz4LuaFile(name, path, "");
  if (!ok) {
    CLog::Error("UnPackDiff is failed！origin_lua");
    return false;
  }
  // Noted only after success: a failed unpacking leaves the former number, and the update is still
  // due.
  BuildConfig::CacheNewLuaCodeViersion(version);
  logUnpacked(path, begin);
  return true;
}

void LuaDiffHelper::ClearLuaCache() {
  deleteFolder(treePath());
  deleteFile(PackPath());
  // Version and status describe the files deleted above, so they are reset together with them.
  BuildConfig::CacheNewLuaCodeViersion(0);
  BuildConfig::SetLuaCodeUnPackStatus("0");
  FirstAlert::Show("修复完毕，请重新启动游戏。（确定后将关闭游戏）", [] { FirstMeet::Restart(); });
}

// --- The installation's pack

void LuaFirstUnPackStep::Start() {
  if (!BuildConfig::isMicroend) {
    if (BuildConfig::IsInnerNetWindowsUseLocalLua()) return Finish();
    FirstMeet::Instance().ShowLoading("正在整理行囊，冒险即将开始...", false, 12);
    Report(100);
  }
  FileUtils::LogUnitPath();
  const std::string from = LuaDiffHelper::InstalledPath(), to = LuaDiffHelper::PackPath();
  if (BuildConfig::IsLuaCodeUnpack()) {
    const bool compares = BuildConfig::IsInnerNetWindows();
    // Normally one copy is enough. On an internal Windows build the two packs are compared, so
    // that a rebuilt installation pack replaces the writable one.
    if (!compares || (fileExists(to) && md5OfFile(from) == md5OfFile(to))) {
      CLog::Info(compares ? "FirstUnPack origin_lua.zip not change" : "FirstUnPack IsLuaCodeUnpack " + to);
      return Finish();
    }
  }
  Report(200);
  // Such a client may come without a pack, and the update downloads it then. For others a missing
  // plain file proves nothing yet, since CopyInstalled can still fetch it by a request.
  if (!fileExists(from) && BuildConfig::isMicroend && !BuildConfig::IsWindows()) {
    CLog::Info("FirstUnPack Micro " + to + " " + from);
    return Finish();
  }
  LuaDiffHelper::CopyInstalled(bind<&LuaFirstUnPackStep::LoadComplete>(me(this)));
}

void LuaFirstUnPackStep::LoadComplete(const std::string& error) {
  Report(300);
  if (!error.empty()) {
    // The update gets the scripts from the server then.
    const std::string text = "lua firstUnPack error: = " + error + "  url = " + LuaDiffHelper::InstalledPath();
    BuildConfig::IsWindows() || BuildConfig::isMicroend ? CLog::Info("PC " + text) : logError(text);
    // With 0 noted, an announced version of 1 or more counts as newer, whatever number was noted
    // before.
    BuildConfig::CacheNewLuaCodeViersion(0);
    return Finish();
  }
  if (Global::LowMemMode()) {
    // The callback holds the step until the unpacking ends, and UnpackFinish finishes it from
    // there. The time is taken here, before the work begins, so that the log covers all of it.
    const auto unpacked = [self = me(this), begin = secondsSinceStart()](bool ok) {
      if (ok) logUnpacked(LuaDiffHelper::PackPath(), begin);
      self->UnpackFinish(ok);
    };
    LuaLZ4Helper::UnpackBeside(LuaDiffHelper::PackPath(), treePath(), unpacked);
    return Pass();
  }
  // Lower, where the server has gone back: it counts on from there.
  const int32_t known = BuildConfig::luaVersion();
  // With 5 as the installation's version, a known 0 or 7 becomes 5, the version of the pack just
  // copied, while a known 3 stays.
  if (known < 1 || known >= BuildConfig::_luaVersion) BuildConfig::CacheNewLuaCodeViersion(BuildConfig::_luaVersion);
  BuildConfig::SetLuaCodeUnPackStatus("1");
  Finish();
}

void LuaFirstUnPackStep::UnpackFinish(bool ok) {
  if (!ok) {
    CLog::Error("FirstUnPackLua is failed！origin_lua");
    ClickStreamMgr::SendErrorDataToBSD("first unpack lua fail:");
  }
  Report(ok ? 400 : 500);
  // The step doesn't finish after a failure, and neither version nor status is noted, so the next
  // start unpacks again.
  if (!ok) return FirstMeet::UnPackErrorAlert();
  BuildConfig::CacheNewLuaCodeViersion(BuildConfig::_luaVersion);
  BuildConfig::SetLuaCodeUnPackStatus("1");
  Finish();
}

// --- Updates

std::string LuaUpdateStep::Url(const std::string& file) const { return BuildConfig::CdnUrl + "/" + file; }

// Depends on startVersion, which DownloadLua has to set first. From 3 to 8 on a 64-bit build this
// gives LuaDiff64_3to8.zip.
std::string LuaUpdateStep::PackageName() const {
  return "LuaDiff" + width + "_" + toText(startVersion) + "to" + toText(StartConfig::luaVersion) + ".zip";
}

void LuaUpdateStep::DownloadVersionList() {
  FirstMeet& screen = FirstMeet::Instance();
  screen.ShowLoading("正在打听最新的江湖传闻...", false, 2);
  screen.StartLoader(Url("version_list_" + width + "_" + toText(StartConfig::luaVersion) + ".txt"),
                     bind<&LuaUpdateStep::OnVersionListDownloadComplete>(me(this)), 3, false);
  Pass();
}

void LuaUpdateStep::OnVersionListDownloadComplete(WebRequest& request) {
  const std::string text = request.text(), error = request.error();
  FirstMeet::Instance().ClearLoader();
  // A list that arrived but has no whole pack counts as a failed download too, and the retry
  // fetches it again.
  if (!error.empty() || !ParseVersionList(text)) {
    CLog::Error("下载" + request.url() + "失败！！" + error);
    Report(700);
    return FirstAlert::NetworkError("4001", Again(bind<&LuaUpdateStep::DownloadVersionList>(me(this))),
                                    request.badCertificate());
  }
  Report(800);
  CLog::Info("OnVersionListDownloadComplete" + toText(StartConfig::luaVersion));
  OnVersionList(text);
}

// Replaces the packages of any earlier list. The result is true only if there is an entry for 0,
// because the whole pack is what DownloadLua falls back on when no package starts at the own
// version.
bool LuaUpdateStep::ParseVersionList(const std::string& text) {
  if (!Global::LowMemMode()) CLog::Info("version_list_lua \n" + versionListPath());
  CLog::Info((Global::LowMemMode() ? "version_list_lua \n" : "version_list_lua data \n") + forLog(text));
  versionConfigDic = readVersionList(text, "lua version list");
  return HasPackage(0);
}

void LuaUpdateStep::DownloadLua(int32_t from) {
  // If the list has packages from 0, 5 and 7, version 7 gets the one from 7, while version 6 gets
  // the whole pack. The choice is kept in the field, as the file name, the check and OnPackage all
  // go by it.
  startVersion = HasPackage(from) ? from : 0;
  Report(1200);
  FirstMeet& screen = FirstMeet::Instance();
  screen.ShowLoading("正在搬运新的卷轴...", false, 2);
  screen.StartLoader(Url(PackageName()), bind<&LuaUpdateStep::OnDownloadLuaComplete>(me(this)), 0, false);
}

void LuaUpdateStep::OnDownloadLuaComplete(WebRequest& request) {
  const Bytes package = request.bytes();
  std::string error = request.error();
  Delegate<void()> again = [self = me(this)] { self->DownloadLua(self->startVersion); };
  FirstMeet::Instance().ClearLoader();
  // What is merged is checked afterwards.
  const bool isChecked = startVersion == 0 || Global::LowMemMode();
  if (error.empty() && isChecked && md5(package) != versionConfigDic[startVersion]) {
    // A wrong partial package gives way to the whole pack. This can't go round in circles, because
    // the second download has startVersion 0 and a mismatch then becomes an error.
    if (startVersion != 0) return DownloadLua(0);
    error = "the package is not the listed one";
    again = bind<&LuaUpdateStep::DownloadVersionList>(me(this));  // the list may be what is wrong
  }
  if (!error.empty()) {
    CLog::Error("下载" + request.url() + "失败！！" + error);
    Report(1300);
    return FirstAlert::NetworkError("4002", Again(again), request.badCertificate());
  }
  CLog::Info("OnDownloadLuaComplete" + toText(StartConfig::luaVersion));
  Report(1400);
  // What can't be saved must not leave the player waiting.
  Try([&] { OnPackage(package); }, again);
}

// --- Scripts in memory

void LuaDiffJinHuaExStep::Start() {
  const int32_t own = BuildConfig::luaVersion(), announced = StartConfig::luaVersion;
  // Without updates the pack at hand is loaded under its own number, with no question to the
  // server.
  if (!BuildConfig::fuhua || StartConfig::InKaoShiTime()) {
    if (BuildConfig::IsInnerNetWindowsUseLocalLua()) return Finish();
    Report(2000);
    const bool ok = LuaDiffHelper::UnPackDiff(pack, own);
    Report(ok ? 2100 : 2200);
    return ok ? Finish() : RestorePack();
  }
  if (own >= announced && fileExists(LuaDiffHelper::PackPath())) {
    // A pack without a saved list is accepted unchecked, as is the case after a fresh copy from
    // the installation. With a list, the pack must have the MD5 given there for 0.
    bool listed = false, good = true;
    if (fileExists(versionListPath())) {
      Report(200);
      versionList = readText(versionListPath());
      listed = ParseVersionList(versionList);
      good = listed && IsListedPack(md5OfFile(LuaDiffHelper::PackPath()).value_or(""));
    }
    if (good) {
      Report(400);
      if (announced < 1) return LoadLuaFromZip(own);
      // A server that has gone back counts on from its own number. The pack stays until there is a later one.
      if (announced < own) SettingBridge::SetValue(BuildConfig::luaInstalledKey, toText(BuildConfig::_luaVersion));
      // The pack may be newer than the number noted for it. With own 7 and announced 5, the pack
      // of 7 is loaded as 5, and once the server announces 6, 5 < 6 starts an update. If the
      // merged pack then doesn't match the list, OnPackage asks for the whole one.
      return LoadLuaFromZip(announced);
    }
    Report(300);
    deleteFile(LuaDiffHelper::PackPath());
    // The saved list is still the one for the announced version, so the whole pack can be fetched
    // without asking for the list again. In other cases the list goes as well, and the update
    // begins from scratch below.
    if (listed && own == announced) return DownloadLua(0);
    deleteFile(versionListPath());
  }
  // This server has no scripts.
  if (announced < 1 && fileExists(LuaDiffHelper::InstalledPath())) return RestorePack();
  CLog::Info("LuaDiffJinHuaExStep: BuildConfig.luaVersion < StartConfig.luaVersion delete local lua zip");
  Report(100);
  DownloadVersionList();
}

bool LuaDiffJinHuaExStep::IsListedPack(const std::string& md5) {
  // The index operator would add an empty entry if 0 were absent, so this may be called only after
  // ParseVersionList has returned true.
  const std::string& listed = versionConfigDic[0];
  CLog::Debug("lua zip md5 校验 local:" + md5 + " server:" + listed);
  return md5 == listed;
}

void LuaDiffJinHuaExStep::OnVersionList(const std::string& text) {
  // Kept in memory until OnPackage has saved the pack, so that the list on the disk isn't replaced
  // before the pack it describes.
  versionList = text;
  DownloadDiffVer();
}

void LuaDiffJinHuaExStep::DownloadDiffVer() {
  Report(1000);
  FirstMeet& screen = FirstMeet::Instance();
  screen.ShowLoading("正在清点卷轴...", false, 2);
  screen.StartLoader(Url("LuaDiff" + width + "_0to" + toText(StartConfig::luaVersion) + ".txt"),
                     bind<&LuaDiffJinHuaExStep::OnDiffVerDownloadComplete>(me(this)), 3, false);
}

void LuaDiffJinHuaExStep::OnDiffVerDownloadComplete(WebRequest& request) {
  const std::string text = request.text(), error = request.error();
  FirstMeet::Instance().ClearLoader();
  if (!error.empty()) {
    CLog::Error("下载" + request.url() + "失败！！" + error);
    Report(1100);
    return FirstAlert::NetworkError("4003", Again(bind<&LuaDiffJinHuaExStep::DownloadDiffVer>(me(this))),
                                    request.badCertificate());
  }
  difflistDic.clear();
  // The server's paths lack the leading slash that merge finds in the items: ui/a.lua is stored as
  // /ui/a.lua. Without it no item would match and the merged pack would be empty.
  for (const std::string_view line : splitViews(text, "\n", Empty::Drop)) difflistDic.insert("/" + std::string(line));
  // Without a pack there is nothing to merge into, so the noted version is ignored and the whole
  // pack is fetched.
  DownloadLua(fileExists(LuaDiffHelper::PackPath()) ? BuildConfig::luaVersion() : 0);
}

void LuaDiffJinHuaExStep::OnPackage(const Bytes& package) {
  Bytes merged;
  if (startVersion != 0) {
    try {
      merged = merge(readFile(LuaDiffHelper::PackPath()), package, difflistDic);
    } catch (const std::exception& e) {
      logException("The scripts' update", e);
    }
    // The own pack was not what the server takes it for.
    if (!IsListedPack(md5(merged))) return DownloadLua(0);
  }
  if (!savePack(pack, startVersion ? merged : package)) return;
  // Written after the pack, since the next start checks the pack against this list. The version
  // follows last, inside UnPackDiff.
  FileUtils::CreateFile(versionListPath(), "", versionList);
  LoadLuaFromZip(StartConfig::luaVersion);
}

void LuaDiffJinHuaExStep::LoadLuaFromZip(int32_t version) {
  const bool ok = LuaDiffHelper::UnPackDiff(pack, version);
  Report(ok ? 1500 : 1600);
  ok ? Finish() : RestorePack();
}

// A damaged or lost pack gives way to the installation's, once.
void LuaDiffJinHuaExStep::RestorePack() {
  // The flag stays set for the life of the step, so a second failure ends in the alert instead of
  // copying the same pack again.
  if (std::exchange(restored, true)) return FirstMeet::UnPackErrorAlert();
  LuaDiffHelper::CopyInstalled([self = me(this)](const std::string& error) {
    if (!error.empty()) return FirstMeet::UnPackErrorAlert();
    // The saved list belongs to the pack that was replaced. If it stayed, Start could reject the
    // installation's pack for its different MD5.
    deleteFile(versionListPath());
    BuildConfig::CacheNewLuaCodeViersion(BuildConfig::_luaVersion);
    const auto start = bind<&LuaDiffJinHuaExStep::Start>(self);
    // Start decides anew with the installation's version noted: it loads the pack just copied, or
    // updates it if the server announces a later one.
    self->Try(start, start);
  });
}

// --- Scripts in files

void LuaDiffJinHuaStep::Start() {
  if (!BuildConfig::fuhua || BuildConfig::luaVersion() >= StartConfig::luaVersion) return Finish();
  Report(100);
  DownloadVersionList();
}

// The files have no pack to merge into, so no list of script paths is needed and the package is
// fetched straight away.
void LuaDiffJinHuaStep::OnVersionList(const std::string&) { DownloadLua(BuildConfig::luaVersion()); }

void LuaDiffJinHuaStep::OnPackage(const Bytes& package) {
  const std::string name = PackageName();
  if (!savePack(name, package)) return;
  const bool ok = LuaDiffHelper::UnPackDiff(name, StartConfig::luaVersion);
  // The package is only a carrier for the files, so it goes whether unpacking worked or not.
  deleteFile(inWritePath(name));
  if (!ok) return FirstMeet::UnPackErrorAlert();
  // A whole pack makes the scripts complete even where the first step ended with an error and left
  // the status unset.
  if (startVersion == 0) BuildConfig::SetLuaCodeUnPackStatus("1");
  Finish();
}

}  // namespace client
