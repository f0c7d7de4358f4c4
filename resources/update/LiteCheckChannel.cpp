/*
 * Checks the files of the resource table by size on a worker thread, then downloads the bad ones
 * one at a time. The worker fills a Check that it shares with the channel, and its completion
 * moves the state from RESCHECK to RESDOWN. Update drives the download, reports progress and
 * delivers the result once. A file that fails is noted and the rest still go on, so ERROR comes
 * only at the end of the list.
 */
#include "resources/update/LiteCheckChannel.h"

#include "core/LDebug.h"
#include "core/config/BuildConfig.h"
#include "core/config/GlobalConfig.h"
#include "core/workers/ThreadPoolSingleton.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "resources/ResourceSingleton.h"
#include "resources/download/PackageManager.h"
#include "resources/tables/AllResinfo_Csv.h"
#include "resources/types/ResinfoResource.h"

namespace client {

// Tries three times with a short pause between. After the third IoError the file is left where it
// is and the caller isn't told.
static void tryToDelete(const std::string& path, const char* fault) {
  for (int attempt = 1;; ++attempt) try {
      deleteFile(path);
      return;
    } catch (const IoError& e) {
      LDebug::Error(formatText(fault, {path, e.what()}));
      if (attempt == 3) return;
      sleepFor(0.002);
    }
}

void DeleteForRepair(const std::string& path) {
  tryToDelete(path, "DeepCheck 删除旧文件({0})失败，原因:{1}, 重试... ");
}

void LiteCheckChannel::StartCheck(const OnResCheckSuccess& onSuccess, const OnResCheckProgress& onProgress,
                                  const OnResCheckError& onError) {
  m_onSucess = onSuccess;
  m_onProgress = onProgress;
  m_onError = onError;
  m_state = RESCHECK;
  m_curDownIdx = 0;
  m_failed.clear();
  // Each start has a Check of its own, so a worker from an earlier one can't write into the new
  // lists.
  m_check = std::make_shared<Check>();

  ResourceSingleton& resources = *ResourceSingleton::Inst();
  const PackageManager* packages = PackageManager::Inst();
  // Nobody misses what this installation never had, or has packed, or fetches when it is used.
  const auto expected = [&](const ResInfo& row) {
    // Uses m_bIsFirstRes, which the loop below therefore sets before it calls this.
    const bool onDemand = GlobalConfig::s_IsMiniClient ||
                          (!row.m_bIsFirstRes && (BuildConfig::isMicroend || !GlobalConfig::s_bHasExtraPack));
    return !onDemand && resources.HasResource(row.m_ResID) && !(packages && packages->IsPacked(row));
  };
  const bool copies = GlobalConfig::s_UseCache || GlobalConfig::s_NeedUnpackRes;
  if (const auto table = resources.GetResinfoMgr()->GetCsv())
    for (const auto& [id, row] : table->GetAll()) {
      const bool isKnown = !row->m_MD5.empty() && row->m_MD5 != "0";  // what it has to be
      if (!isKnown) logInfo("LiteCheck md5为空, 跳过检查此资源： " + row->m_OrgName);
      row->m_bIsFirstRes = !packages || packages->IsFirstRes(*row);
      // A row without a usable MD5 gets no download path and isn't expected, so run passes over
      // it; it still counts in the total.
      m_check->files.push_back({row, copies && isKnown ? row->GetWritablePath() : "", row->GetFullPath(),
                                isKnown && expected(*row), row->m_Size});
    }
  ThreadPoolSingleton::Inst()->QueueWorkItem(
      [check = m_check] { check->run(); },
      [this, check = m_check](int32_t) {
        // The result of a check that has been replaced is dropped.
        if (check != m_check) return;
        logInfo(formatText("检查结束，总共有 {0} 个资源验证px不通过", {toText(uint64_t(check->bad.size()))}));
        m_state = RESDOWN;
        ServerFile::BeginWithFirstServer();
        download();
      },
      eWorkerThreadType::eWorkerIO, "LiteCheck");
}

// 0 without one; it may vanish at any time.
static int64_t sizeOf(const std::string& path) {
  try {
    return fileSize(path);
  } catch (const IoError&) {
    // Treated like a file of the wrong size, so a vanished file is fetched again.
    return 0;
  }
}

void LiteCheckChannel::Check::run() {
  for (const File& file : files) {
    // Counted before anything is skipped, so that the progress reaches the total.
    ++checked;
    // A downloaded copy goes before the installed file and is checked even if the resource isn't
    // expected.
    const bool downloaded = !file.download.empty() && fileExists(file.download);
    if (!downloaded && !file.expected) continue;
    const std::string& path = downloaded ? file.download : file.installed;
    if (sizeOf(path) == file.size) continue;
    // Only a downloaded copy is deleted; in place of a bad installed file, a new one is downloaded
    // to the writable path.
    if (downloaded) tryToDelete(path, "LiteCheck 删除验证不通过文件({0})失败，原因:{1}, 重试... ");
    bad.push_back(file.row);
  }
}

void LiteCheckChannel::download() {
  if (m_curDownIdx >= m_check->bad.size()) {
    m_state = m_failed.empty() ? END : ERROR;
    return;
  }
  ResInfo& row = *m_check->bad[m_curDownIdx];
  const std::string& md5 = row.m_MD5;
  // The name has the first and last four characters of the MD5: one that begins with 0123 and ends
  // with cdef gives "_0123cdef". The min keeps the start position from wrapping around when the
  // text is shorter than four.
  const std::string name = "StreamingAssets/" + row.m_Url + row.m_OrgName + "_" + md5.substr(0, 4) +
                           md5.substr(md5.size() - std::min<size_t>(4, md5.size())) +
                           ResType::Type2ExtString(row.m_Type);
  constexpr double patience = 10;  // the other files, and the extra package, wait for this one
  m_file.FetchAnew(row.GetWritablePath(), name, row.m_Size, md5, bind<&LiteCheckChannel::onDownloaded>(this), patience);
}

void LiteCheckChannel::onDownloaded(const std::string& md5) {
  const std::string& name = m_check->bad[m_curDownIdx]->m_OrgName;
  if (md5.empty()) {
    LDebug::Error("LiteCheck error: 资源下载失败-", name);
    m_failed.push_back(name);
  } else {
    LDebug::Error("LiteCheck error: 资源下载成功-", name);
  }
  // Moves on after a failure too; a file isn't tried again in this run.
  ++m_curDownIdx;
  download();
}

void LiteCheckChannel::Update() {
  if (m_state == NONE) return;
  m_file.Update();
  const bool checking = m_state == RESCHECK;
  const int32_t total = int32_t(checking ? m_check->files.size() : m_check->bad.size());
  // While downloading, this is the number of the current file counted from 1 and capped at the
  // total: with three bad files it goes 1, 2, 3 and stays at 3 when the index has passed the end.
  const int32_t current =
      checking ? int32_t(m_check->checked) : std::min(int32_t(m_curDownIdx) + 1, std::max(total, 1));
  if (m_state != ERROR) m_onProgress(m_state, total == 0 ? 1 : float(current) / float(total), current, total);
  if (m_state != END && m_state != ERROR) return;
  const bool good = m_state == END;
  // State and Check are cleared before the callbacks, so that either may start a new check.
  m_state = NONE;
  m_check = nullptr;
  if (good)
    m_onSucess();
  else
    m_onError("LiteCheck error: 资源下载失败-" + join(m_failed, ", "));
}

}  // namespace client
