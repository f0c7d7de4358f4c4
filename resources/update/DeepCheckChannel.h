// DeepCheckChannel: the deep repair: once the servers answer, it deletes all downloads, goes back to the resource table
// of the installation and updates from there, the extra package included.
#pragma once

#include <atomic>
#include <memory>
#include <string>

#include "resources/update/LiteCheckChannel.h"

namespace client {

class DeepCheckChannel {
 public:
  enum State : int32_t {
    NONE,
    DELETE_OLD_FILE,
    UPDATE_DIFFA,
    DOWNLOAD_B,
    UPDATE_DIFFB,
    eUpdateResinfo,
    eWaitResinfo,
    ERROR,
    DONE
  };

  void StartDeepCheck(const OnResCheckSuccess& onSuccess, const OnResCheckProgress& onProgress,
                      const OnResCheckError& onError);
  void Update();
  bool IsRunning() const { return m_state != NONE; }

 private:
  void askForUpdate(const Delegate<void(bool need, int32_t res_version, int32_t packet_size)>& answered);
  void deleteDownloads();
  void onDeleted();
  void onFirstPackage(int32_t version);
  void fail(const std::string& error);

  State m_state = NONE;
  std::shared_ptr<std::atomic<float>> m_progress = std::make_shared<std::atomic<float>>(0);
  std::string m_errorMsg;
  OnResCheckSuccess m_onSucess;
  OnResCheckProgress m_onProgress;
  OnResCheckError m_onError;
};

}  // namespace client
