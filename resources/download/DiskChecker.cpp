/*
 * Decides which downloaded files go, and deletes them on an IO worker. Check does so when a
 * resource is used, OnUpdate bit by bit while the cache is being cleared; both take their lists
 * from m_LruDataMgr and pass them to remove.
 */
#include "resources/download/DiskChecker.h"

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "core/workers/ThreadPoolSingleton.h"
#include "platform/io/file.h"
#include "platform/io/thread.h"
#include "resources/ResourceSingleton.h"

namespace client {

namespace {
constexpr int32_t kClearedPerFrame = 5;  // resources
}

DiskChecker::DiskChecker()
    : m_LruDataMgr(ResInfo::s_writablePath + "download/lru_file.bytes"),
      m_MaxDiskSize(GlobalConfig::s_MiniMaxDiskSize) {}

void DiskChecker::Check(const ResInfo& row) {
  if (!m_LruDataMgr.IsLoadReady()) return;
  remove(m_LruDataMgr.GetOldVersionFile(row));
  // With a limit of 500 and a total of 620, files for 120 are asked for.
  const int64_t excess = m_LruDataMgr.GetTotalSize() - m_MaxDiskSize;
  if (excess > 0) remove(m_LruDataMgr.GetUnusedFilesByUsedTime(excess, row.m_ResID));
  m_LruDataMgr.AddOrUpdate(row);
}

void DiskChecker::OnUpdate() {
  // The flag stays set until the request is accepted, so it is made again in the next frame.
  if (GlobalConfig::s_ClearMiniCache && m_LruDataMgr.AskForClearCache()) GlobalConfig::s_ClearMiniCache = false;
  const std::vector<FileVersionData> cleared = m_LruDataMgr.GetClearCacheList(kClearedPerFrame);
  if (!cleared.empty()) LDebug::Log("delete cache file list ");
  remove(cleared);
  m_LruDataMgr.Update();
}

void DiskChecker::remove(const std::vector<FileVersionData>& files) {
  std::vector<std::string> paths;
  // The path is built with the file's own version, not the row's; a file whose number has no row
  // is skipped.
  for (const FileVersionData& file : files)
    if (const ResInfoPtr row = ResourceSingleton::Inst()->GetResInfo(file.resid))
      paths.push_back(row->WritablePath(file.version));
  if (paths.empty()) return;
  // The worker gets its own copy of the paths, as this function returns before it runs. Each file
  // has its own try, so one failure doesn't keep the others.
  const auto work = [paths] {
    for (const std::string& path : paths) try {
        if (deleteFile(path)) LDebug::Log("delete outdated file ok ", path);
      } catch (const std::exception& e) {
        LDebug::Error("delete outdated file fail ", e.what());
      }
  };
  ThreadPoolSingleton::Inst()->QueueWorkItem(work, {}, eWorkerThreadType::eWorkerIO);
}

void DiskChecker::CheckCreateDir(const std::string& filePath) {
  // Up to four tries, with left from 3 down to 0, and a pause of 1 ms between them.
  for (int32_t left = 3;; --left) try {
      return makeFoldersFor(filePath);
    } catch (const std::exception& e) {
      LDebug::Error("time 0 create dir : ", e.what());
      if (left == 0) return;
      sleepFor(0.001);
      LDebug::Error("dir create failed. try again" + parentFolder(filePath) + ", times=", left);
    }
}

}  // namespace client
