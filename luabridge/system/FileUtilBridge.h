// FileUtilBridge: what scripts can do with files beyond FileUtils, and which of their sources changed while a developer
// works on them. Main thread.
#pragma once

#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/io/file.h"
#include "platform/lua/bind.h"

namespace client {

class FileUtilBridge {
 public:
  static void WriteAllText(const std::string& path, const std::string& content);  // the folder must exist

  // Of all script sources: module, digest, module, digest ...
  static std::vector<std::string> GetAllLuaMD5();
  // The modules whose sources were saved since the last of these two calls.
  static std::vector<std::string> GetChangedLuaFile();
  static void InitAllLuaMD5();

 private:
  static inline FileTime _lastCheckLuaFile;
};

void describe(LuaClass<FileUtilBridge>& c);

}  // namespace client
