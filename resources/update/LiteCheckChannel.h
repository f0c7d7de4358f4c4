// LiteCheckChannel: the light repair: finds files whose size isn't the one of the resource table, and downloads them.
#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <vector>

#include "resources/update/ServerFile.h"

namespace client {

using OnResCheckSuccess = Delegate<void()>;
// The type is the channel's state; the progress goes from 0 to 1.
using OnResCheckProgress =
    Delegate<void(int32_t type, float total_progress, int32_t cur_file_num, int32_t total_file_num)>;
using OnResCheckError = Delegate<void(const std::string& error)>;

class LiteCheckChannel {
 public:
  enum State : int32_t { NONE, RESCHECK, RESDOWN, ERROR, END };

  // Files of which this installation has none yet aren't missed: packed ones, those of the extra package, and those
  // that are fetched when they are used.
  void StartCheck(const OnResCheckSuccess& onSuccess, const OnResCheckProgress& onProgress,
                  const OnResCheckError& onError);
  void Update();
  bool IsRunning() const { return m_state != NONE; }

 private:
  struct File {
    ResInfoPtr row;
    std::string download;   // where one would lie; "": there are none
    std::string installed;  // the installation's own, which isn't touched
    bool expected;          // one of the two has to be there
    int32_t size;
  };
  struct Check {
    std::vector<File> files;
    std::atomic<int32_t> checked = 0;
    std::vector<ResInfoPtr> bad;
    void run();
  };
  void download();
  void onDownloaded(const std::string& md5);

  State m_state = NONE;
  std::shared_ptr<Check> m_check;
  size_t m_curDownIdx = 0;  // of the bad ones
  std::vector<std::string> m_failed;
  ServerFile m_file;
  OnResCheckSuccess m_onSucess;
  OnResCheckProgress m_onProgress;
  OnResCheckError m_onError;
};

// Deletes a file, trying a few times, with an error for each that fails.
void DeleteForRepair(const std::string& path);

}  // namespace client
