/*
 * Holds an index of resources, each with its versions, their sizes and the second of their last
 * use, and picks from it what may be deleted. Workers read and write the list's file and share the
 * index through a shared_ptr, so a job that ends late still has it. Update comes each frame: it
 * starts the reading, then passes changes on as finished images, one at a time. What a caller gets
 * for deletion has left the index and its total by then.
 */
#include "resources/download/FileLruDataManager.h"

#include <cmath>
#include <ctime>

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "core/streams/KerrowStream.h"
#include "core/workers/ThreadPoolSingleton.h"
#include "platform/io/file.h"
#include "resources/download/DiskChecker.h"
#include "resources/tables/ResInfo.h"

namespace client {

namespace {

constexpr std::string_view LRU_HEADER_TAG = "LRU";

uint32_t engineSeconds() { return uint32_t(std::lround(GlobalConfig::Time())); }

}  // namespace

// Start second plus engineSeconds() gives the present second: created at 1005 with the engine at
// 5, it keeps 1000, and a use at engine time 65 is stamped 1065.
FileLruDataManager::FileLruDataManager(std::string path)
    : m_strFilePath(std::move(path)), m_uStartSecond(uint32_t(std::time(nullptr)) - engineSeconds()) {
  DiskChecker::CheckCreateDir(m_strFilePath);
}

// The file: "LRU", total size, count, then each resource with its int16 count of versions.

void FileLruDataManager::Load() {
  if (m_asked) return;
  m_asked = ThreadPoolSingleton::Inst()->QueueWorkItem([path = m_strFilePath, index = m_index] { read(path, *index); },
                                                       [index = m_index](int32_t) { index->ready = true; },
                                                       eWorkerThreadType::eWorkerIO);
}

void FileLruDataManager::read(const std::string& path, Index& index) {
  if (!fileExists(path)) return;
  try {
    KerrowStream in(readFile(path));
    if (in.ReadString() != LRU_HEADER_TAG) return LDebug::Error("lru_file illegal not LRU header");
    const int32_t total = in.ReadInt(), count = in.ReadInt();
    if (count > MAX_COUNT) return LDebug::Error("lru_file error beyond MAX_COUNT ", count);
    for (int32_t i = 0; i < count; ++i) {
      const int32_t resid = in.ReadInt();
      Versions versions;
      for (int32_t n = in.ReadShort(); n > 0; --n) {
        // One declaration keeps the order of its reads, version before size; as arguments of one
        // call they could run in either order.
        const int32_t version = in.ReadInt(), fileSize = in.ReadInt();
        versions.add(version, Version{fileSize, in.ReadUInt()});
      }
      // Asked before the resource is added; the throw gives up the whole list, not just this
      // entry.
      if (in.Overrun()) throw OutOfRanceError();
      // A resource that is listed twice counts once, with its first entry.
      if (const auto [place, isNew] = index.used.add(resid, std::move(versions)); isNew)
        for (const auto& [version, file] : *place) index.totalSize += file.fileSize;
    }
    // The sum of the entries counts, not the header's total, which takeImage() caps: 3000000000
    // bytes are written as 2147483647, and the difference logged here is 852516353.
    if (index.totalSize != total) LDebug::Log("totalsize diff ", index.totalSize - total);
  } catch (const std::exception& e) {
    LDebug::Error("read lru_file error ", e.what());
    index.used.clear();
    index.totalSize = 0;
  }
}

void FileLruDataManager::takeImage() {
  m_changed = false;
  KerrowStream out;
  out.WriteString(LRU_HEADER_TAG);
  out.WriteInt(int32_t(std::min<int64_t>(GetTotalSize(), INT32_MAX)));
  out.WriteInt(int32_t(m_index->used.size()));
  for (const auto& [resid, versions] : m_index->used) {
    out.WriteInt(resid);
    out.WriteShortByInt(int32_t(versions.size()));
    for (const auto& [version, file] : versions) {
      out.WriteInt(version);
      out.WriteInt(file.fileSize);
      out.WriteUInt(file.utcSecond);
    }
  }
  // Only the handover needs the lock. An image that no worker has taken yet is replaced by this
  // newer one.
  const std::lock_guard lock(m_index->file);
  m_index->unsaved = out.PopBuffer();
}

void FileLruDataManager::write(const std::string& path, Index& index) {
  const std::lock_guard lock(index.file);
  // Taking the image out under the lock lets a job that runs after Save() find nothing, so an
  // older image can't overwrite a newer one.
  const Bytes image = std::exchange(index.unsaved, {});
  if (image.empty()) return;
  try {
    replaceFile(path, image);
  } catch (const std::exception&) {  // the next one is whole again
  }
}

void FileLruDataManager::Update() {
  Load();  // again while the workers, which start last, aren't there
  // The order matters: saving is set only when there is a change to write. While a job runs,
  // changes gather for the next image.
  if (!m_changed || std::exchange(m_index->saving, true)) return;
  takeImage();
  ThreadPoolSingleton::Inst()->QueueWorkItem([path = m_strFilePath, index = m_index] { write(path, *index); },
                                             [index = m_index](int32_t) { index->saving = false; },
                                             eWorkerThreadType::eWorkerIO);
}

void FileLruDataManager::Save() {
  // Before the list is read, an image of the index would replace the file with an incomplete one.
  if (IsLoadReady()) takeImage();
  write(m_strFilePath, *m_index);
}

// What is used

void FileLruDataManager::AddOrUpdate(const ResInfo& row) {
  m_changed = true;
  const auto [file, isNew] = m_index->used[row.m_ResID].add(row.m_Version, Version{row.m_Size, 0});
  // Set for known versions too, while the size below is added just for new ones.
  file->utcSecond = m_uStartSecond + engineSeconds();
  if (isNew) m_index->totalSize += row.m_Size;
}

// What goes

std::vector<FileVersionData> FileLruDataManager::GetOldVersionFile(const ResInfo& row) {
  Versions* versions = IsLoadReady() ? m_index->used.find(row.m_ResID) : nullptr;
  if (!versions || int32_t(versions->size()) <= GlobalConfig::s_MiniCoexistVersionNum) return {};
  const std::pair<const int32_t, Version>* oldest = nullptr;
  // Starts above the present, so that a version stamped this very second can still be the oldest.
  uint32_t before = m_uStartSecond + engineSeconds() + 10000;
  for (const auto& file : *versions)
    if (file.first != row.m_Version && file.second.utcSecond < before) {
      oldest = &file;
      before = file.second.utcSecond;
    }
  // When version 0 is the oldest, nothing goes, even if others could.
  if (!oldest || oldest->first == 0) return {};
  const FileVersionData out{row.m_ResID, oldest->first, oldest->second.fileSize};
  versions->erase(out.version);
  m_index->totalSize -= out.fileSize;
  m_changed = true;
  return {out};
}

std::vector<FileVersionData> FileLruDataManager::GetUnusedFilesByUsedTime(int64_t needSpaceSize,
                                                                          int32_t execlued_resid) {
  std::vector<FileVersionData> out;
  int64_t sum = 0;
  if (!IsLoadReady()) return out;
  Files& files = m_index->used;
  // Goes in the map's order, not by age, and may exceed the need: for 100 bytes, files of 60, 30
  // and 50 all go, 140 together.
  for (auto resource = files.begin(); resource != files.end() && sum < needSpaceSize;) {
    auto& [resid, versions] = *resource;
    for (auto file = versions.begin(); file != versions.end() && sum < needSpaceSize && resid != execlued_resid;) {
      if (file->second.utcSecond >= m_uStartSecond) {
        ++file;
        continue;
      }
      sum += file->second.fileSize;
      out.push_back({resid, file->first, file->second.fileSize});
      file = versions.erase(file);
    }
    // A resource without versions goes as well, so the saved count covers only those that have
    // files.
    versions.empty() ? resource = files.erase(resource) : ++resource;
  }
  m_index->totalSize -= sum;
  m_changed |= !out.empty();
  return out;
}

bool FileLruDataManager::AskForClearCache() {
  if (!IsLoadReady() || m_bIsClearCache) return false;
  m_mapClearCache = std::exchange(m_index->used, {});
  m_index->totalSize = 0;
  return m_changed = m_bIsClearCache = true;
}

std::vector<FileVersionData> FileLruDataManager::GetClearCacheList(int32_t limit) {
  // Asked before handing out, so the request ends one call after the last files: with 5 resources
  // and a limit of 2, calls give 2, 2, 1 and none, and the fourth allows a new request.
  m_bIsClearCache = !m_mapClearCache.empty();
  std::vector<FileVersionData> out;
  for (; limit > 0 && !m_mapClearCache.empty(); --limit) {
    const auto& [resid, versions] = m_mapClearCache.front();
    for (const auto& [version, file] : versions) out.push_back({resid, version, file.fileSize});
    m_mapClearCache.erase(m_mapClearCache.begin());
  }
  return out;
}

}  // namespace client
