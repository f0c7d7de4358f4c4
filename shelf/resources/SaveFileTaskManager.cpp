/*
 * Hands a downloaded file to an IO worker, which removes the old file, checks the MD5 of the bytes
 * and writes them if it fits.
 */
#include "shelf/resources/SaveFileTaskManager.h"

#include "core/workers/ThreadPoolSingleton.h"
#include "resources/download/MD5Checker.h"

namespace client {

void SaveFileTaskManager::SaveFile(const std::string& savePath, Bytes rawBytes, const std::string& originalMD5) {
  // Nothing is queued then, so a file that is already there stays.
  if (rawBytes.empty()) return LDebug::Error("字节数组为空 请检查下文件是否存在 ", savePath);
  // Has its own copies of all it needs, as it may run after SaveFile has returned.
  auto save = [savePath, bytes = std::move(rawBytes), originalMD5] {
    try {
      // Comes before the check, so a wrong checksum leaves no old file either.
      deleteFile(savePath);
      const std::string digest = MD5Checker::CountMD5ByByteArray(bytes);
      if (digest == originalMD5 || originalMD5 == "0") replaceFile(savePath, bytes, false);
      LDebug::Log("download file write to disk done", savePath, " oriMD5: " + originalMD5 + " bytesMD5: " + digest, 0);
    } catch (const std::exception& e) {
      LDebug::Error("save download file fail " + savePath + " ", e.what());
      try {
        deleteFile(savePath);
      } catch (const std::exception& again) {
        LDebug::Error("cannot save download file then try to delete unused file error.  ", again.what());
      }
    }
  };
  ThreadPoolSingleton::Inst()->QueueWorkItem(std::move(save), {}, eWorkerThreadType::eWorkerIO, "SaveFileTask");
}

}  // namespace client
