/*
 * Runs resource updates as a state machine that UpdateForCreate moves on, frame by frame. A check
 * resets the channels, asks for version lists and counts the answers in listed(); the last one
 * fills m_updates and m_totalSize and calls back. A start then works through single patches, the
 * queued channels, the new table, the preloaded resources and the load processes, with next()
 * choosing what follows a finished download. The extra package takes the same road from its packet
 * channel on. While a start runs, success and failure end in a state whose next frame fires the
 * one final callback.
 */
#include "resources/update/VersionManager.h"

#include <algorithm>
#include <unordered_map>

#include "core/LDebug.h"
#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"
#include "core/streams/FileHelper.h"
#include "core/workers/ThreadPoolSingleton.h"
#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/io/file.h"
#include "platform/registry/types.h"
#include "resources/LoadProcess.h"
#include "resources/ResourceSingleton.h"
#include "resources/download/PackageManager.h"
#include "resources/download/URLLoaders.h"
#include "resources/tables/AllResinfo_Csv.h"
#include "resources/types/ResinfoResource.h"

namespace client {

namespace {

std::string nameOf(eUpdateState state) { return std::string(enumOf<eUpdateState>().text(state)); }

std::string versionPath() { return ResInfo::s_writablePath + "res_version.px"; }

// Builds a temporary row for the table only to ask it for the writable path of that version, so
// the naming scheme stays in ResInfo.
std::string tablePath(int32_t version) {
  return ResInfo(std::string(GlobalConfig::s_ResInfoName), std::string(GlobalConfig::s_ResInfoPath), version,
                 eResType::eResInfo, 0, DataConfig::s_Resinfo)
      .WritablePath(version);
}

// What the table in use says of itself.
int32_t installedVersion() {
  const ResInfoPtr row = ResourceSingleton::Inst()->GetResInfo(DataConfig::s_Resinfo);
  // Without a row for the table the number in GlobalConfig has to do.
  return row ? row->m_Version : GlobalConfig::s_nResVersion;
}

// Parses a loaded resource once more, from another file. Throws when it is damaged.
void reload(Resource& res, const std::string& path) {
  // A scope guard: the flag is taken back also when Load or LoadCustom throws, so a failed attempt
  // doesn't leave the resource in forced mode.
  struct Force {
    Resource& res;
    explicit Force(Resource& res) : res(res) { res.SetForceReload(true); }
    ~Force() { res.SetForceReload(false); }
  } force(res);
  URLLoaderFile::Load(path, res);
  if (!res.LoadCustom()) throw BadData("the file is damaged: " + path);
}

// A downloaded file, "ui/a_v3.px", or what an interrupted download or update has left of it, "ui/a_v3.px.part".
struct Copy {
  std::string name;     // "ui/a.px"
  int32_t version = 0;  // 3; 0: it is something else
  bool isRest = false;

  explicit Copy(const std::string& file) {
    // For "ui/a_v3.px.part" mark is 4, type 7 and rest 10, which gives the name "ui/a" + ".px",
    // the version "3" and isRest. Without a second dot rest is npos, and the name takes everything
    // from the first dot to the end.
    const size_t mark = file.rfind("_v"), type = file.find('.', mark), rest = file.find('.', type + 1);
    // Leaves version at 0, which deleteOldCopies takes as a sign to keep the file.
    if (mark == file.npos || type == file.npos) return;
    name = file.substr(0, mark) + file.substr(type, rest - type);
    version = parseInt32(file.substr(mark + 2, type - mark - 2)).value_or(0);
    isRest = rest != file.npos;
  }
};

// The files of older versions go: what an update has replaced, and what was left of those that an earlier end of the
// game has interrupted. Built-in resources stay.
void deleteOldCopies(FileTime start) {
  const auto table = ResourceSingleton::Inst()->GetResinfoMgr()->GetCsv();
  if (!table || GlobalConfig::s_IsMiniClient) return;  // such a client's disk has its own keeper
  std::unordered_map<std::string, int32_t> latest;
  // Ids up to s_CustomDataEnd are left out, so their files aren't found in the map below and stay
  // on the disk.
  for (const auto& [id, row] : table->GetAll())
    if (id > DataConfig::s_CustomDataEnd) latest[row->GetShortPath()] = row->m_Version;
  // The worker gets its own copies of the folder, the versions and the time, and so never reads
  // the table, which the main thread may be replacing meanwhile.
  const auto work = [folder = ResInfo::s_writablePath, latest = std::move(latest), start] {
    // The try is the body of the loop: a file that can't be examined or deleted costs a warning,
    // and the others still get their turn.
    for (const std::string& path : listFiles(folder, "*_v*", true)) try {
        const Copy copy(path.substr(folder.size()));
        const auto found = latest.find(copy.name);
        if (found == latest.end() || copy.version <= 0) continue;
        // With version 5 in the table, ui/a_v3.px goes while ui/a_v5.px and ui/a_v6.px stay. A
        // rest is judged by its age instead: one written before this manager was created is left
        // over, a later one may belong to a download that still runs.
        if (copy.isRest ? lastWriteTime(path) < start : copy.version < found->second) deleteFile(path);
      } catch (const IoError& e) {
        LDebug::Warning("清理无用px文件 ", e.what());
      }
  };
  ThreadPoolSingleton::Inst()->QueueWorkItem(work, {}, eWorkerThreadType::eWorkerIO);
}

}  // namespace

VersionManager::VersionManager()
    : SingletonOf(true, eSingletonInitDeclare::eVersionManager, eSingletonDeclare::eVersionManager) {}

// Has to run before any check, because the checks use the A and B channels without a test for
// null. The branch channel may be missing, so loops over the three test each pointer.
void VersionManager::InitSingleton() {
  m_adiffChannel =
      std::make_unique<UpdateChannel>(GlobalConfig::s_bSplitABRes ? eUpdateType::eUpdateA : eUpdateType::eAll);
  m_bdiffChannel = std::make_unique<UpdateChannel>(eUpdateType::eUpdateB);
  if (GlobalConfig::IsBranch())
    m_branchChannel = std::make_unique<UpdateChannel>(eUpdateType::eBranch, GlobalConfig::s_branchTag);
}

void VersionManager::UnInitSingleton() {
  // With eNone a later frame touches none of the diff channels that are freed below.
  m_state = eUpdateState::eNone;
  m_jinhuaChannel.Clear();
  m_packetChannel.Reset();
  for (auto* channel : {&m_adiffChannel, &m_bdiffChannel, &m_branchChannel}) channel->reset();
  m_lstPreLoadPro.clear();
}

// True in eNone as well, before anything was asked for: it takes eDone and two idle repair
// channels to get false.
bool VersionManager::IsAutoUpdate(bool) {
  return m_state != eUpdateState::eDone || m_liteCheckChannel.IsRunning() || m_deepCheckChannel.IsRunning();
}

// Relies on the order of eUpdateState: whatever stands from eDownloadJinHua to eError counts as
// busy, a paused package included. The two eReady states lie outside, so a check is busy only
// while lists are missing, not while its result waits for a start.
bool VersionManager::isBusy() const {
  return m_lists > 0 || m_liteCheckChannel.IsRunning() || m_deepCheckChannel.IsRunning() ||
         (m_state >= eUpdateState::eDownloadJinHua && m_state <= eUpdateState::eError);
}

// Leaves m_state and the patch channel alone; the two callers here set those themselves. The raw
// pointers in m_updates and m_current are dropped together with the work they stood for, and
// m_lists starts again at 0 for the requests that follow.
void VersionManager::ResetDiffABChannel() {
  for (const auto& channel : {m_adiffChannel.get(), m_bdiffChannel.get(), m_branchChannel.get()})
    if (channel) channel->Reset();
  m_packetChannel.Reset();
  m_updates.clear();
  m_current = nullptr;
  m_newTable = false;
  m_lists = 0;
}

// Versions

int32_t VersionManager::LoadVersion() { return FileHelper::LoadVersion(versionPath()); }

// Merges the patches into the global map rather than replacing it, so those of earlier updates are
// kept when the file is written.
void VersionManager::_SaveVersion() {
  auto& patches = GlobalConfig::s_mapResID2Version;
  if (!patches) patches.emplace();
  for (const auto& [id, version] : m_jinhuaChannel.GetMapResID2Version()) patches->set(id, version);
  FileHelper::SaveVersion(versionPath(), &*patches);
}

// Checks

// For a list that is on its way: when all have come, the check goes on.
UpdateChannel::OnVersionLoaded VersionManager::listed(const char* error, void (VersionManager::*all)()) {
  // Counted at the request: three lists make 3, and the answers take it to 2, 1 and 0. All
  // requests of a check must therefore be made before the first answer arrives, or the count would
  // reach 0 too early.
  ++m_lists;
  return [this, error, all](bool good) {
    // A failed list still counts as an answer. The error is only noted here, a later one replacing
    // an earlier one; onResChecked reports it at the end, while the checks of the extra package go
    // on without that list.
    if (!good) {
      m_strError = ServerFile::Blame(error);
      logError(m_strError);
    }
    // Nothing is touched after this call, since its callback may begin another check.
    if (--m_lists == 0) return (this->*all)();
    if (m_state == eUpdateState::eReadyUpdate)
      LDebug::Log(m_lists == 1 && m_branchChannel ? "translate版本配px置尚未下载下载,请稍等!"
                                                  : "weibao版本配px置尚未下载下px来,请稍等!");
  };
}

void VersionManager::CheckResUpdate(const OnCheckResUpdate& callback, const std::vector<std::string>& vResIDAndVersion,
                                    int32_t cdnTopVersion, bool forceDownLoadResA,
                                    const OnResUpdateError& onCheckError) {
  ResetDiffABChannel();
  m_state = eUpdateState::eReadyUpdate;
  m_strError.clear();
  m_onCheckResUpdate = callback;
  m_onCheckError = onCheckError;
  m_jinhuaChannel.ParseResNames(vResIDAndVersion);

  // Zero pretends that nothing is installed, which is how a forced download comes to the whole
  // package.
  const int32_t installed = forceDownLoadResA ? 0 : installedVersion();
  constexpr auto all = &VersionManager::onResChecked;
  constexpr double patience = ServerFile::kPatience;
  m_adiffChannel->DownloadVersionList(installed, cdnTopVersion,
                                      listed("整包的version_list下载失败，请检查cdn配置", all), patience);
  // Only a complete extra package is updated here. One that is missing gets its updates along with
  // the package, by way of countExtra.
  if (GlobalConfig::s_bExtraPackDownloaded)
    m_bdiffChannel->DownloadVersionList(GlobalConfig::s_nResVersionB, cdnTopVersion,
                                        listed("weibao的version_list下载失败，请检查cdn配置", all), patience);
  if (m_branchChannel)
    m_branchChannel->DownloadVersionList(installed, cdnTopVersion,
                                         listed("translate的version_list下载失败，请检查cdn配置", all), patience);
}

// Runs once, after the last list. An error of any list ends the check here, before anything is
// queued.
void VersionManager::onResChecked() {
  if (!m_strError.empty()) {
    if (!m_onCheckError) LDebug::Warning("下载配px置有异常,没有设置异常px回调函数，异常原因:", m_strError);
    return m_onCheckError(m_strError);
  }
  m_nDestVersion = installedVersion();
  m_totalSize = m_jinhuaChannel.GetJinHuaKb();
  // The order here is also the order in which next() will run them. A later channel overrides the
  // target version: from 5, with A leading to 7 and the branch to 8, the result is 8.
  for (UpdateChannel* channel : {m_bdiffChannel.get(), m_adiffChannel.get(), m_branchChannel.get()}) {
    if (!channel || !channel->NeedUpdate()) continue;
    m_updates.push_back(channel);
    m_totalSize += channel->GetZaiKb();
    // The extra package counts its versions separately in s_nResVersionB, so its update adds to
    // the size but not to the main version.
    if (channel != m_bdiffChannel.get()) m_nDestVersion = channel->GetDestVersion();
  }
  const bool need = !m_updates.empty() || m_jinhuaChannel.NeedJinhua();
  if (!m_onCheckResUpdate) return LDebug::Log("m_onCheckResUpdate is null");
  LDebug::Log("check res need_update ", need, " " + toText(m_nDestVersion) + " " + toText(secondsSinceStart()), 2);
  // The member is emptied before the call, so that a callback which starts a new check doesn't
  // have its own delegate wiped afterwards.
  std::exchange(m_onCheckResUpdate, {})(need, m_nDestVersion, m_totalSize);
}

void VersionManager::CheckExtraUpdate(int32_t v, const OnCheckExtraResUpdate& callback, int32_t cdnTopVersion) {
  // A package that is there already is answered within this call, without asking a server, and
  // leaves the stored versions as they were.
  if (GlobalConfig::s_bExtraPackDownloaded) {
    LDebug::Warning("已下载过px资源扩展包");
    return callback(false, v, 0, 0);
  }
  if (!GlobalConfig::s_bHasExtraPack) LDebug::Warning("引擎没有资源px扩展包信息");
  m_onCheckExtraUpdate = callback;
  // Both versions are kept because DownloadExtra may have to ask for the lists a second time.
  m_nExtraVersion = v;
  m_nExtraTopVersion = cdnTopVersion;
  fetchExtraLists(&VersionManager::onExtraChecked);
}

// The player waits for them, though nothing needs the package yet: a server that can't answer isn't asked for long.
void VersionManager::fetchExtraLists(void (VersionManager::*all)()) {
  constexpr double patience = 5;
  constexpr const char* error = "weibao的version_list下载失败，请检查cdn配置";
  // Must come before the calls of listed(), as it sets their counter to zero.
  ResetDiffABChannel();
  // Patches found by an earlier resource check are dropped, since finish() would save what this
  // channel holds.
  m_jinhuaChannel.Clear();
  m_state = eUpdateState::eReadyExtra;
  m_packetChannel.DownloadVersionList(m_nExtraVersion, listed(error, all), patience);
  // When the package is already the latest version there can be no update for it, and a single
  // answer completes the check.
  if (m_nExtraVersion != m_nExtraTopVersion)
    m_bdiffChannel->DownloadVersionList(m_nExtraVersion, m_nExtraTopVersion, listed(error, all), patience);
}

// What the lists say: its size, and the version that its updates lead to.
int32_t VersionManager::countExtra() {
  // A package of 8000 KB in version 3 with an update of 500 KB to version 5 gives 8500 and returns
  // 5. The update is queued to follow the package, so this may run only once per fetch, or the
  // channel would be queued twice.
  m_totalSize = m_packetChannel.GetZaiKb();
  if (!m_bdiffChannel->NeedUpdate()) return m_nExtraVersion;
  m_updates.push_back(m_bdiffChannel.get());
  m_totalSize += m_bdiffChannel->GetZaiKb();
  return m_bdiffChannel->GetDestVersion();
}

void VersionManager::onExtraChecked() {
  const int32_t version = countExtra();
  if (!m_onCheckExtraUpdate) return LDebug::Log("m_onCheckEtraUpdate is null");
  std::exchange(m_onCheckExtraUpdate, {})(true, version, m_totalSize, m_packetChannel.GetCacheFileSizeKb());
}

void VersionManager::CheckJiZai(const OnCheckJiZai& callback) {
  LDebug::Warning("引擎不支持JiZai");
  callback(false, 0);
}

// Updates

void VersionManager::begin(const OnResUpdateSuccess& onSuccess, const OnResUpdateProgress& onProgress,
                           const OnResUpdateError& onError) {
  m_onResUpdateSuccess = onSuccess;
  m_onResUpdateProgress = onProgress;
  m_onResUpdateError = onError;
  // drive() adds the finished channels to this, so every start counts from zero.
  m_downloadedSize = 0;
}

void VersionManager::StartResUpdate(const OnResUpdateSuccess& onSuccess, const OnResUpdateProgress& onProgress,
                                    const OnResUpdateError& onError) {
  // m_newTable alone is reason enough: when the downloads succeeded but reading the table failed,
  // a second start repeats just the reload.
  if (m_updates.empty() && !m_newTable && !m_jinhuaChannel.NeedJinhua())
    return onError("最新版本,无需更新! the newest version! ");
  if (!onSuccess) LDebug::Error("StartResUpdate接口传入的回调函px数为空, 请检查参数是否正常");
  begin(onSuccess, onProgress, onError);
  // Patches go first; when they are done, drive() calls next(), which is where a start without
  // patches begins.
  if (!m_jinhuaChannel.NeedJinhua()) return next();
  m_jinhuaChannel.StartUpdate();
  m_state = eUpdateState::eDownloadJinHua;
}

void VersionManager::StartExtraUpdate(const OnResUpdateSuccess& onSuccess, const OnResUpdateProgress& onProgress,
                                      const OnResUpdateError& onError) {
  // A running deep repair fetches the package itself through DownloadExtra, so a second download
  // beside it is refused.
  if (!m_deepCheckChannel.IsRunning()) {
    if (m_nExtraVersion != 0 && GlobalConfig::s_bExtraPackDownloaded) return onSuccess();  // such a repair was faster
    return DownloadExtra(onSuccess, onProgress, onError);
  }
  const std::string error = "正在进行修复，扩展包会随修复一起下载";
  LDebug::Warning(error);
  onError(error);
}

void VersionManager::DownloadExtra(const OnResUpdateSuccess& onSuccess, const OnResUpdateProgress& onProgress,
                                   const OnResUpdateError& onError) {
  // The version comes from CheckExtraUpdate, so without an earlier check there is nothing to
  // download.
  if (m_nExtraVersion == 0) {
    const std::string error = "jinhua模px块传入的扩展包版本号是0,请检查jinhua参数和px配置是否正确";
    LDebug::Error(error);
    return onError(error);
  }
  if (!GlobalConfig::s_bHasExtraPack) LDebug::Warning("引擎没px有资源扩展包px的信息");
  begin(onSuccess, onProgress, onError);
  // Packets known from the check are used at once; otherwise the lists are fetched again and
  // onExtraListed carries on.
  if (m_packetChannel.GetPacketN() > 0) return downloadExtra();
  // No server had the list when it was asked for.
  fetchExtraLists(&VersionManager::onExtraListed);
}

void VersionManager::onExtraListed() {
  // The second fetch has emptied m_updates, so the size and the queue are built anew before the
  // download.
  countExtra();
  downloadExtra();
}

void VersionManager::downloadExtra() {
  if (m_current) {  // an update of the package, in a second start
    m_current->Stop();
    // Put back at the front, so that next() takes it up again as soon as the package is complete.
    m_updates.push_front(std::exchange(m_current, nullptr));
  }
  m_packetChannel.StartUpdate();
  m_state = eUpdateState::eDownloadExtra;
}

// Works for the package alone, not for the updates that follow it. In ePauseExtra the frame no
// longer drives the channel, yet isBusy() stays true, so repairs are refused during a pause.
bool VersionManager::PauseExtraUpdate(std::string& errorStr) {
  errorStr.clear();
  if (m_state != eUpdateState::eDownloadExtra)
    errorStr = "暂停失败,资源扩展包不在下载中, state=" + nameOf(m_state);
  else if (!m_packetChannel.PauseUpdate())
    errorStr = "暂停失败,资源扩展包可能已经下载完毕!";
  else
    m_state = eUpdateState::ePauseExtra;
  if (!errorStr.empty()) LDebug::Error(errorStr);
  return errorStr.empty();
}

bool VersionManager::RestartExtraUpdate(std::string& errorStr) {
  errorStr.clear();
  if (m_state != eUpdateState::ePauseExtra) {
    errorStr = "恢复下载失败,资源扩展包不在暂停下载中, state=" + nameOf(m_state);
    return false;
  }
  // begin() is deliberately not involved: the callbacks and the size counted so far carry over
  // from before the pause.
  m_packetChannel.StartUpdate();
  m_state = eUpdateState::eDownloadExtra;
  return true;
}

void VersionManager::report(int32_t type, float progress, int32_t size, float speed) {
  m_onResUpdateProgress(type, std::clamp(progress, 0.f, 1.f), size, speed);
}

// One frame of a channel's work.
template <class Channel>
void VersionManager::drive(Channel& channel, void (VersionManager::*done)()) {
  channel.Update();
  // Looked at before IsDone, so a channel that stopped with an error is never taken for a finished
  // one.
  if (!channel.GetError().empty()) return fail(ServerFile::Blame(channel.GetError()));
  // With 600 KB from finished channels and 150 KB from this one, out of 1000 KB, the progress is
  // 0.75.
  const float kb = channel.GetDownloaded() + float(m_downloadedSize);
  if (channel.IsDone()) {
    // The sum becomes the base for the next channel, which keeps the bar from falling back to zero
    // between them.
    m_downloadedSize = int32_t(kb);
    return (this->*done)();
  }
  bool unpacking = false;
  // Not every channel type has IsParsing; the test at compile time lets one template serve them
  // all.
  if constexpr (requires { channel.IsParsing(); }) unpacking = channel.IsParsing();
  // The lower bound of 1 avoids a division by zero when no size is known, and 0.99 keeps the full
  // bar for a later step.
  const float progress = std::min(kb / float(std::max(m_totalSize, 1)), 0.99f);
  report(unpacking ? TYPE_UNZIP : TYPE_DOWN, unpacking && m_state != eUpdateState::eDownloadExtra ? 1 : progress,
         m_totalSize, channel.GetSpeed());
}

void VersionManager::onExtraUnpacked() {
  GlobalConfig::s_nResVersionB = m_nExtraVersion;
  // It is complete once its own updates are there too.
  GlobalConfig::s_bExtraPackDownloaded = m_updates.empty();
  // For a package of version 3 with an update to 5 queued, version B is 3 for now and this flag is
  // set; onUpdated then raises the version to 5 and turns both flags round.
  GlobalConfig::s_bNeedDiffExtraPackDownloaded = !m_updates.empty();
  next();
}

void VersionManager::onUpdated() {
  // An update of the extra package brings no new main table, so m_newTable is set only for the
  // other channels.
  if (m_current == m_bdiffChannel.get()) {
    GlobalConfig::s_nResVersionB = m_current->GetDestVersion();
    // Only a package that was waiting for its updates becomes complete here; for an ordinary
    // update the flag is false already and nothing changes.
    if (std::exchange(GlobalConfig::s_bNeedDiffExtraPackDownloaded, false)) GlobalConfig::s_bExtraPackDownloaded = true;
  } else {
    m_newTable = true;
  }
  next();
}

// Called after each finished download. Once the queue is empty, a new table leads to the reload,
// while patches or a package alone go straight to finish().
void VersionManager::next() {
  m_current = nullptr;
  if (m_updates.empty()) {
    if (!m_newTable) return finish();
    m_reloaded = 0;
    m_parseProgress = 0;
    m_state = eUpdateState::eUpdateResinfo;
    return;
  }
  m_current = m_updates.front();
  // The channel leaves the queue while it works; fail() puts it back.
  m_updates.pop_front();
  m_current->StartUpdate();
  m_state = m_current == m_bdiffChannel.get()   ? eUpdateState::eDownloadDiffB
            : m_current == m_adiffChannel.get() ? eUpdateState::eDownloadDiffA
                                                : eUpdateState::eDownloadDiffBranch;
}

// Calls nobody: the callback follows in the next frame, from eError. m_newTable keeps its value,
// so a table that was already fetched isn't forgotten by another start.
void VersionManager::fail(const std::string& error) {
  if (m_current) m_updates.push_front(m_current);  // for another start
  m_current = nullptr;
  m_strError = error;
  m_state = eUpdateState::eError;
}

void VersionManager::finish() {
  // Before the channels are cleared, because the patch versions are read from m_jinhuaChannel.
  _SaveVersion();
  for (const auto& channel : {m_adiffChannel.get(), m_bdiffChannel.get(), m_branchChannel.get()})
    if (channel) channel->Clear();
  m_packetChannel.Clear();
  m_jinhuaChannel.Clear();
  m_newTable = false;
  m_state = eUpdateState::eUpdated;
  // Comes last, when the table in use names the new versions; with the old table the wrong files
  // would count as outdated.
  deleteOldCopies(m_start);
}

// The new resource table, and what had been loaded by the old one. All of it between frames, so that nobody ever sees
// half a table, and a piece a frame.

void VersionManager::ReloadTable(std::string path) {
  const auto table = ResourceSingleton::Inst()->GetResinfoMgr()->GetBaseResource();
  if (!table) throw NullReference("there is no resource table yet");
  // Both paths are worked out before the reload, since installedVersion() asks the table that is
  // about to change.
  const std::string installed = table->GetResInfo()->GetFullPath(), downloaded = tablePath(installedVersion());
  const std::string old = fileExists(downloaded) ? downloaded : installed;
  try {
    reload(*table, path.empty() ? installed : path);
  } catch (const std::exception&) {
    // The failed attempt may have left the table half read, so the former file is parsed again
    // before the error goes on to the caller.
    reload(*table, old);
    throw;
  }
}

// Does one step per call: the table first, then a changed resource each time, and at last the
// start of the load processes. Any exception that gets this far ends the update through fail().
void VersionManager::reloadNext() {
  try {
    if (m_reloaded == 0) {
      const std::string path = tablePath(m_nDestVersion);
      if (!fileExists(path)) {
        LDebug::Error("更新异常,找不到resinfo配置,请重新更新:", path);
        return fail("更新异常,找不到resinfo配置,请重新更新");
      }
      ReloadTable(path);
      m_reloaded = 1;
      return;
    }
    // m_reloaded is one ahead of the index: with three resources it runs through 1, 2 and 3 for
    // the entries 0, 1 and 2, and 4 ends the loop. Unchanged resources are passed over in the same
    // frame; a changed one ends it.
    while (m_reloaded <= m_vPreLoadRes.size())
      if (reloadResource(m_vPreLoadRes[m_reloaded++ - 1])) return;

    if (PackageManager::Inst())
      PackageManager::Inst()->CheckParsePackDescConfig(ResInfo::s_writablePath + "pack_desc_v" +
                                                       toText(m_nDestVersion) + ".px");
    // The number moves on only when the table and the resources are through, so a failure further
    // up leaves the old one in place.
    GlobalConfig::s_nResVersion = m_nDestVersion;
    _SaveVersion();
    for (const auto& process : m_lstPreLoadPro) process->ReStart();
    m_state = eUpdateState::eUpdatePreloadProcess;
  } catch (const std::exception& e) {
    logException("更新配px置失败!", e);
    fail(std::string("刷新配置异常：") + e.what());
  }
}

bool VersionManager::reloadResource(int32_t id) {
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  const ResourcePtr res = resources.GetResource(id);
  const ResInfoPtr row = resources.GetResInfo(id);
  const std::string path = row ? row->GetWritablePath() : "";
  // A resource read from a_v3.px is parsed again when its new row points to a_v5.px and that file
  // is on the disk. With the same path, or without the file, it stays as it is.
  const bool changed = res && row && path != res->GetResInfo()->GetWritablePath() && fileExists(path);
  if (changed) try {
      reload(*res, path);
      LDebug::Log("eleRes is ok", id);
    } catch (const std::exception& e) {
      // One damaged resource is logged and doesn't stop the update. The result is still true, as
      // this frame has had its share of work.
      LDebug::Error("更新配置失败:" + path + " ", e.what());
    }
  // The counterpart of GetResource above, reached also after a failed parse.
  resources.UnLoadResource(res);
  return changed;
}

void VersionManager::AddPreLoadResId(int32_t resId) {
  // A repeated id is ignored; the order of adding is the order of reloading.
  if (std::find(m_vPreLoadRes.begin(), m_vPreLoadRes.end(), resId) == m_vPreLoadRes.end())
    m_vPreLoadRes.push_back(resId);
}

// The frame

void VersionManager::UpdateForCreate(float, float) {
  // Repairs advance in every state, as they don't depend on m_state.
  m_liteCheckChannel.Update();
  m_deepCheckChannel.Update();
  switch (m_state) {
    case eUpdateState::eReadyUpdate:
    case eUpdateState::eReadyExtra:
      for (const auto& channel : {m_adiffChannel.get(), m_bdiffChannel.get(), m_branchChannel.get()})
        if (channel) channel->Update();
      return m_packetChannel.Update();
    case eUpdateState::eDownloadJinHua:
      return drive(m_jinhuaChannel, &VersionManager::next);
    case eUpdateState::eDownloadDiffA:
    case eUpdateState::eDownloadDiffB:
    case eUpdateState::eDownloadDiffBranch:
      // In these three states m_current is set: next() sets both together, and whatever clears the
      // pointer changes the state as well.
      return drive(*m_current, &VersionManager::onUpdated);
    case eUpdateState::eDownloadExtra:
      return drive(m_packetChannel, &VersionManager::onExtraUnpacked);
    case eUpdateState::eUpdateResinfo:
      reloadNext();
      // The number of frames isn't known beforehand, so the bar creeps by 0.01 up to 0.5, about 50
      // frames, and leaves the second half to the load processes.
      m_parseProgress = std::min(m_parseProgress + 0.01f, 0.5f);
      return report(TYPE_RELOAD, m_parseProgress);
    case eUpdateState::eUpdatePreloadProcess: {
      float sum = 0;
      bool done = true;
      for (const auto& process : m_lstPreLoadPro) {
        sum += process->GetPercent();
        done = done && process->IsDone();
      }
      // finish() keeps the callbacks until the next frame, so the full bar is still reported. An
      // empty list counts as done, which also avoids the division by zero below; two processes at
      // 0.5 and 1 give 0.875.
      if (done) finish();
      return report(TYPE_RELOAD, done ? 1 : 0.5f + 0.5f * sum / float(m_lstPreLoadPro.size()));
    }
    case eUpdateState::eUpdated:
    case eUpdateState::eError: {
      const bool good = m_state == eUpdateState::eUpdated;
      // Set ahead of the callbacks, so that the state of anything they start isn't overwritten.
      m_state = eUpdateState::eDone;
      // They may begin something new.
      const auto success = std::exchange(m_onResUpdateSuccess, {});
      const auto error = std::exchange(m_onResUpdateError, {});
      m_onResUpdateProgress = {};
      if (good && !success) LDebug::Warning("jinhua结束px回调函数为空");
      if (good) LDebug::Log("jinhuapx结束 ", secondsSinceStart());
      return good ? success() : error(m_strError);
    }
    default:
      return;
  }
}

// Repairs

void VersionManager::LiteCheck(const OnResCheckSuccess& onSuccess, const OnResCheckProgress& onProgress,
                               const OnResCheckError& onError) {
  // isBusy() covers both repair channels, so the two kinds of repair exclude each other as well as
  // the updates.
  if (isBusy()) {
    logError("正在进行更新或者下载weibao，此时不px能进行修复");
    return onError("正在进行更px新或者下载weibao，此时不能进行修复");
  }
  m_liteCheckChannel.StartCheck(onSuccess, onProgress, onError);
}

void VersionManager::DeepCheck(const OnResCheckSuccess& onSuccess, const OnResCheckProgress& onProgress,
                               const OnResCheckError& onError) {
  if (isBusy()) {
    logError("正在进行更新或px者下载weibao，此时不能进行px修复");
    return onError("正在进行更新px或者下载weibao，此时不能进行修复");
  }
  m_deepCheckChannel.StartDeepCheck(onSuccess, onProgress, onError);
}

}  // namespace client
