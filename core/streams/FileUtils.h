// FileUtils: files and paths as the app and its scripts use them, over platform/io/file.h. Any thread.
//
// Functions that answer a bool log what went wrong; all others throw IoError. A file that is written, copied or renamed
// replaces the old one in one step, so that neither a crash nor a full disk leaves half of it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/bytes.h"

namespace client {

struct FileUtils {
  // The file is path + fileName as they stand: a folder with "/" and a name, or a whole path and "". Missing folders
  // are made.
  static bool CreateFile(const std::string& path, const std::string& fileName, ByteView bytes);
  static bool AppendFile(const std::string& path, const std::string& fileName, ByteView bytes);

  // Nothing when there is no such file.
  static std::optional<Bytes> ReadFile(const std::string& filePath);
  static std::optional<std::string> ReadFileToBase64(const std::string& filePath);
  static Bytes Base64StringToBytes(const std::string& str);  // throws BadData
  static std::string BytesToBase64String(const Bytes& data);

  // Makes the folder before the last "/", if something above it exists.
  static bool EnsureDirectory(const std::string& path);
  static bool CopyFile(const std::string& srcFile, const std::string& targetFile, bool overWrite);
  // Copies a file, or all that a folder holds, into the folder dstPath.
  static void CopyFileOrDirectory(const std::string& srcPath, const std::string& dstPath);
  // A missing source is fine, and so is a missing file to delete.
  static void ReName(const std::string& srcPath, const std::string& targetPath);
  static void DeleteFile(const std::string& file);

  // Empties a folder: with all below it, only its own files, or with all below and the folder itself.
  static void DeletePath(const std::string& path);
  static void DeletePathFiles(const std::string& path);
  static void DeletePathAndCurr(const std::string& path);
  static void CreateEmptyPath(const std::string& path);

  // Full paths of all files below the folder whose names match ("*" and "?"), those of subfolders first.
  static std::vector<std::string> FindFile(const std::string& FoldPath, const std::string& filter);

  // With "/" between them, and for every "\".
  static std::string CombinePath(const std::string& path1, const std::string& path2);
  // The address with the time in its query, so that no cache answers.
  static std::string GetTimeUrl(const std::string& url);
  // The program's folders, to the log.
  static void LogUnitPath();
};

}  // namespace client
