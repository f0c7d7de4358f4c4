// FileHelper: unpacks script packages, and keeps the versions of the local resources in a file.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "core/Platform.h"
#include "platform/base/bytes.h"
#include "platform/base/ordered_map.h"

namespace client {

class FileHelper {
 public:
  // Unpacks a script package into a folder. False, with a log line, when it is damaged or names a file outside the
  // folder; what was unpacked before that stays.
  static bool UnpackLuaFile(const std::string& luaZipPath, const std::string& outputDir);
  static bool UnpackLuaStream(ByteView bytes, const std::string& outputDir);

  // The version file: versions of the main package (A) and the extra one (B), whether B was downloaded, and the
  // versions of resources that were patched one by one.

  // Reads it into GlobalConfig and returns A. A missing one, and one that is damaged, gives versions 1 and 1 and leaves
  // the patches as they are.
  static int32_t LoadVersion(const std::string& loadPath);
  // Writes it from GlobalConfig, with these patches if there are any. False when that fails, with a log line.
  static bool SaveVersion(const std::string& savePath, const OrderedMap<int32_t, int32_t>* mapResID2Version);

  // The same file at its place, VersionPath: the scripts set its versions and read A, B and 1 or 0 for downloaded.
  static std::string VersionPath();
  static int32_t WriteVersionConf(int32_t va, int32_t vb, bool bDownloadedB);  // 1 written, 0 no file, -1 error
  static std::array<int32_t, 3> ReadVersionConf();                             // -1, -1, 0 without a good file

  // The folders of a file path; a failure is logged.
  static void CheckCreateDir(const std::string& filePath);
  // Deletes the files directly in the folder whose names begin and end so; an empty argument deletes nothing.
  static void ClearFilesByPreSuffix(const std::string& dirPath, const std::string& prefix, const std::string& suffix);
  // Deletes all that the folder holds, but not the folder.
  static void DeleteFolder(const std::string& dir);
};

}  // namespace client
