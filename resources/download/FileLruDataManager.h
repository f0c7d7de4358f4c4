// FileLruDataManager: which downloaded resources lie on the disk, how large they are and when they were used last, for
// a client whose downloads may only take so much room. DiskChecker asks it what to delete, and deletes it: what it
// hands out it has forgotten.
//
// It is read from and written to download/lru_file.bytes beside the game. Main thread only.
#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/bytes.h"
#include "platform/base/ordered_map.h"

namespace client {

class ResInfo;

struct FileVersionData {
  int32_t resid, version, fileSize;
};

class FileLruDataManager {
 public:
  static constexpr int32_t MAX_COUNT = 8000000;           // resources in a file
  static constexpr float MAX_SAVE_INTERVAL_SECOND = 120;  // scripts may know it; changes are written at once

  explicit FileLruDataManager(std::string path);

  // Reads its file, once. Until then it knows nothing, and hands out nothing.
  void Load();
  bool IsLoadReady() const { return m_index->ready; }
  int64_t GetTotalSize() const { return m_index->totalSize; }

  // The resource's present version is being used.
  void AddOrUpdate(const ResInfo& row);
  // The version of the resource that was used longest ago, when there are more than may be kept beside each other.
  // Never the present one, nor version 0.
  std::vector<FileVersionData> GetOldVersionFile(const ResInfo& row);
  // Files that weren't used since the engine started, the first ones, until they make up the size.
  std::vector<FileVersionData> GetUnusedFilesByUsedTime(int64_t needSpaceSize, int32_t execlued_resid);
  // Everything, a few resources a call. False while an earlier request isn't over.
  bool AskForClearCache();
  std::vector<FileVersionData> GetClearCacheList(int32_t limit);

  // Each frame: loads it, and then writes changes, beside the game.
  void Update();
  // Writes them in this call.
  void Save();

 private:
  struct Version {
    int32_t fileSize;
    uint32_t utcSecond;
  };
  using Versions = OrderedMap<int32_t, Version>;
  using Files = OrderedMap<int32_t, Versions>;  // by resource
  struct Index {
    Files used;
    int64_t totalSize = 0;
    bool ready = false, saving = false;
    std::mutex file;
    Bytes unsaved;  // what the file is to hold; empty once it does
  };
  static void read(const std::string& path, Index& index);
  static void write(const std::string& path, Index& index);
  void takeImage();

  const std::string m_strFilePath;
  const uint32_t m_uStartSecond;                               // since 1970, when the engine's time was 0
  std::shared_ptr<Index> m_index = std::make_shared<Index>();  // a worker fills it until it is ready
  Files m_mapClearCache;
  bool m_bIsClearCache = false, m_changed = false, m_asked = false;
};

}  // namespace client
