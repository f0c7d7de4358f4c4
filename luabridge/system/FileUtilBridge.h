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
  // Makes the folder and returns it. A path with a "." anywhere names a file in it.
  static std::string EnsureDir(const std::string& p);
  // The files of the folder alone (0), or of all below it too (1).
  static std::vector<std::string> FindFileLua(const std::string& FoldPath, const std::string& filter,
                                              int32_t searchOption);
  static std::string CommonPathSpliter(const std::string& p);  // "/" for every "\"
  // 32 upper-case digits; "" when the file can't be read.
  static std::string GetFileMd5(const std::string& path);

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
