// DiskChecker: keeps the downloads of a client that fetches what it needs below GlobalConfig::s_MiniMaxDiskSize: old
// versions and what wasn't used for long go. It also empties the folder when GlobalConfig::s_ClearMiniCache asks for
// it.
#pragma once

#include "resources/download/FileLruDataManager.h"

namespace client {

class DiskChecker {
 public:
  DiskChecker();

  // The resource is being used.
  void Check(const ResInfo& row);
  void OnUpdate();
  // What is known of the disk, for the next run.
  void Save() { m_LruDataMgr.Save(); }

  // Makes the folder of a file that is about to be written. Never throws: then the file can't be made either.
  static void CheckCreateDir(const std::string& filePath);

 private:
  static void remove(const std::vector<FileVersionData>& files);

  FileLruDataManager m_LruDataMgr;
  const int64_t m_MaxDiskSize;  // as it is set when the game starts
};

}  // namespace client
