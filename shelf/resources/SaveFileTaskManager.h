// SaveFileTaskManager: writes a downloaded file beside the game, if it is the one that was expected.
#pragma once

#include <string>

#include "core/Platform.h"
#include "platform/base/bytes.h"

namespace client {

struct SaveFileTaskManager {
  // In place of the file that is there. With another checksum than `originalMD5`, in upper case, no file is left; "0"
  // takes any. Faults are logged. Main thread.
  static void SaveFile(const std::string& savePath, Bytes rawBytes, const std::string& originalMD5);
};

}  // namespace client
