/*
 * Runs the repair as a chain of callbacks in which each step starts the next: ask the servers,
 * delete, reload the table, update, then fetch the extra package. The steps just record state,
 * progress and error text; Update turns these into the caller's callbacks, so it has to be called
 * until the check is over. The steps hold a plain `this`, so the channel must outlive a running
 * check.
 */
#include "resources/update/DeepCheckChannel.h"

#include "core/LDebug.h"
#include "core/config/BuildConfig.h"
#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"
#include "core/config/StartConfig.h"
#include "core/storage/SettingBridge.h"
#include "core/workers/ThreadPoolSingleton.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "resources/ResourceSingleton.h"
#include "resources/download/PackageManager.h"
#include "resources/tables/AllResinfo_Csv.h"
#include "resources/types/ResinfoResource.h"
#include "resources/update/VersionManager.h"

namespace client {

void DeepCheckChannel::StartDeepCheck(const OnResCheckSuccess& onSuccess, const OnResCheckProgress& onProgress,
                                      const OnResCheckError& onError) {
  m_onSucess = onSuccess;
  m_onProgress = onProgress;
  m_onError = onError;
  // Set while the question is still open, so IsRunning is true and Update reports from here on.
  m_state = DELETE_OLD_FILE;
  *m_progress = 0;
  // Whoever gets no answer now would get nothing back either, and keeps what he has.
  askForUpdate([this](bool, int32_t, int32_t) { deleteDownloads(); });
}

// Asked twice: before the deletion only to learn that an answer comes, its content being ignored,
// and after it for the real decision.
void DeepCheckChannel::askForUpdate(const OnCheckResUpdate& answered) {
  // An installation that came without the main package gets it anew.
  VersionManager::Inst()->CheckResUpdate(answered, {}, StartConfig::resVersion, BuildConfig::fujiaResA,
                                         [this](const std::string& error) { fail("检查资源更新失败， " + error); });
}

void DeepCheckChannel::deleteDownloads() {
  VersionManager::Inst()->ResetDiffABChannel();
  // First what says that resources are there, should the rest be interrupted. On a full disk the file makes room.
  DeleteForRepair(ResInfo::s_writablePath + "res_version.px");
  // Stays "False" until the update in onDeleted has succeeded, so an interruption in between
  // leaves it that way.
  if (BuildConfig::fujiaResA) SettingBridge::SetValue(BuildConfig::fujiaResAKey, "False");
  // The paths are copied out here, so the worker needs neither the table nor its rows.
  std::vector<std::string> paths;
  if (const auto table = ResourceSingleton::Inst()->GetResinfoMgr()->GetCsv())
    for (const auto& [id, row] : table->GetAll()) paths.push_back(row->GetWritablePath());
  // Captures the shared progress and not the channel. With four files the first one brings it to
  // 0.25; with none the loop is skipped and nothing is divided by zero.
  const auto work = [paths = std::move(paths), progress = m_progress] {
    for (size_t i = 0; i < paths.size(); ++i) {
      DeleteForRepair(paths[i]);
      *progress = float(i + 1) / float(paths.size());
    }
  };
  ThreadPoolSingleton::Inst()->QueueWorkItem(
      work, [this](int32_t) { onDeleted(); }, eWorkerThreadType::eWorkerIO, "DeepCheck");
}

// The remembered versions describe files that are gone now, so they are reset before the table is
// read again and the servers are asked.
void DeepCheckChannel::onDeleted() {
  GlobalConfig::s_nResVersion = GlobalConfig::s_nResVersionB = 0;
  GlobalConfig::s_bExtraPackDownloaded = false;
  GlobalConfig::s_mapResID2Version.reset();
  if (PackageManager::Inst()) PackageManager::Inst()->ForgetUnpacked();

  try {
    VersionManager::Inst()->ReloadTable();
  } catch (const std::exception& e) {
    return fail(std::string("刷新配置异常：") + e.what());
  }
  // Without this row the version stays at the 0 set above.
  if (const ResInfoPtr row = ResourceSingleton::Inst()->GetResInfo(DataConfig::s_Resinfo))
    GlobalConfig::s_nResVersion = row->m_Version;

  m_state = UPDATE_DIFFA;
  *m_progress = 0;
  askForUpdate([this](bool need, int32_t version, int32_t) {
    if (!need) return onFirstPackage(version);
    // The version is captured by value because the update ends long after this answer has
    // returned.
    const auto updated = [this, version] {
      if (BuildConfig::fujiaResA) SettingBridge::SetValue(BuildConfig::fujiaResAKey, "True");
      onFirstPackage(version);
    };
    VersionManager::Inst()->StartResUpdate(
        updated, [this](int32_t, float progress, int32_t, float) { *m_progress = progress; },
        [this](const std::string& error) { fail("更新首包失败， " + error); });
  });
}

// Reached with or without an update of the first package. The table version is cached only if it
// is higher than the present one; the resource version is always cached.
void DeepCheckChannel::onFirstPackage(int32_t version) {
  if (BuildConfig::csv() < StartConfig::csvVersion) BuildConfig::CacheNewCSVViersion(StartConfig::csvVersion);
  BuildConfig::CacheNewResVersion(version);
  LDebug::Log("DeepCheck ", "更新首px包完成，开始检查是否需px要下载或px更新weibao", {}, 2);
  if (!GlobalConfig::s_bHasExtraPack) {  // no server has a list of it, and the repair would fail for that
    m_state = DONE;
    return;
  }
  m_state = DOWNLOAD_B;
  *m_progress = 0;
  const auto checked = [this](bool need, int32_t version, int32_t size, int32_t) {
    logInfo("检测weibao信息返回：" + toText(need) + " _ " + toText(version) + " _ " + toText(size));
    if (!need) {
      m_state = DONE;
      return;
    }
    // The flag is looked at on each progress report, since the download may turn into the patching
    // stage on its way; the state then stays UPDATE_DIFFB until the end.
    VersionManager::Inst()->DownloadExtra([this] { m_state = DONE; },
                                          [this](int32_t, float progress, int32_t, float) {
                                            if (GlobalConfig::s_bNeedDiffExtraPackDownloaded) m_state = UPDATE_DIFFB;
                                            *m_progress = progress;
                                          },
                                          [this](const std::string& error) { fail("更新扩展包失败， " + error); });
  };
  // A version that can't be parsed counts as 0.
  VersionManager::Inst()->CheckExtraUpdate(parseInt32(BuildConfig::oriResVersion).value_or(0), checked,
                                           StartConfig::resVersion);
}

// Only recorded here; the next Update hands it to the caller.
void DeepCheckChannel::fail(const std::string& error) {
  m_errorMsg = error;
  m_state = ERROR;
}

void DeepCheckChannel::Update() {
  if (m_state == NONE) return;
  if (m_state != ERROR && m_state != DONE) return m_onProgress(m_state, *m_progress, 0, 0);
  const bool good = m_state == DONE;
  // Reset before the callback, so that a new check started from within it isn't overwritten.
  m_state = NONE;
  if (good)
    m_onSucess();
  else
    m_onError(m_errorMsg);
}

}  // namespace client
