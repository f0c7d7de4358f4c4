/*
 * Wraps the platform's file functions for whole files, folders, Base64 and path texts. The
 * functions that answer a bool run their work through succeeds, which turns an IoError into a log
 * line and false; the others let exceptions through to the caller. The folder functions build on
 * each other: DeletePathAndCurr and CreateEmptyPath use DeletePath, while FindFile and
 * CopyFileOrDirectory call themselves for each subfolder. No state is kept between calls.
 */
#include "core/streams/FileUtils.h"

#include "core/log/CLog.h"
#include "platform/app/paths.h"
#include "platform/app/wall_clock.h"
#include "platform/base/crypto.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/file.h"

namespace client {
namespace {

// Only IoError is turned into false; an exception of another type still leaves the function.
template <class F>
bool succeeds(F work) {
  try {
    work();
    return true;
  } catch (const IoError& e) {
    logError(e.what());
    return false;
  }
}

}  // namespace

bool FileUtils::CreateFile(const std::string& path, const std::string& fileName, ByteView bytes) {
  const std::string target = path + fileName;
  if (target.empty()) {
    logError("CreateFile path is null ");
    return false;
  }
  return succeeds([&] {
    try {
      makeFoldersFor(target);
    } catch (const IoError& e) {
      // Thrown on to succeeds, which logs it, so that the log names the folder as well as the
      // cause.
      throw IoError("创建目录失败 dir = " + parentFolder(target) + "   message = " + e.what());
    }
    replaceFile(target, bytes);
  });
}

bool FileUtils::AppendFile(const std::string& path, const std::string& fileName, ByteView bytes) {
  return succeeds([&] {
    makeFolders(path);
    appendFile(path + fileName, bytes);
  });
}

std::optional<Bytes> FileUtils::ReadFile(const std::string& filePath) {
  if (!fileExists(filePath)) return {};
  return readFile(filePath);
}

std::optional<std::string> FileUtils::ReadFileToBase64(const std::string& filePath) {
  if (!fileExists(filePath)) return {};
  return toBase64(readFile(filePath));
}

Bytes FileUtils::Base64StringToBytes(const std::string& str) { return fromBase64(str); }
std::string FileUtils::BytesToBase64String(const Bytes& data) { return toBase64(data); }

// Goes up until a folder exists, then makes the missing ones on the way back. For "/a/b/c.txt"
// with only "/a" present, the inner call finds "/a" and the outer one makes "/a/b". Without "/a"
// the climb ends at the first slash, and the answer is false with nothing made.
bool FileUtils::EnsureDirectory(const std::string& path) {
  const size_t slash = path.rfind('/');
  if (slash == path.npos || slash == 0) return false;
  const std::string folder = path.substr(0, slash);
  if (folderExists(folder)) return true;
  return EnsureDirectory(folder) && succeeds([&] { makeFolders(folder); });
}

bool FileUtils::CopyFile(const std::string& srcFile, const std::string& targetFile, bool overWrite) {
  return succeeds([&] { copyFile(srcFile, targetFile, overWrite); });
}

void FileUtils::CopyFileOrDirectory(const std::string& srcPath, const std::string& dstPath) {
  if (fileExists(srcPath)) {
    copyFile(srcPath, joinPath(dstPath, fileName(srcPath)));
    return;
  }
  // Listed before the target is made, which may lie inside.
  const std::vector<std::string> files = listFiles(srcPath), folders = listFolders(srcPath);
  makeFolders(dstPath);
  for (const std::string& file : files) copyFile(file, joinPath(dstPath, fileName(file)));
  for (const std::string& folder : folders) CopyFileOrDirectory(folder, joinPath(dstPath, fileName(folder)));
}

void FileUtils::ReName(const std::string& srcPath, const std::string& targetPath) {
  if (fileExists(srcPath)) moveFile(srcPath, targetPath);
}

void FileUtils::DeleteFile(const std::string& file) { deleteFile(file); }

void FileUtils::DeletePath(const std::string& path) {
  logInfo("DeletePath = " + path);
  emptyFolder(path);
}

void FileUtils::DeletePathFiles(const std::string& path) {
  logInfo("DeletePathFiles = " + path);
  for (const std::string& file : listFiles(path)) deleteFile(file);
  // Missing from the log when a deletion threw.
  logInfo("DeletePathFiles finish");
}

void FileUtils::DeletePathAndCurr(const std::string& path) {
  if (!folderExists(path)) return;
  DeletePath(path);
  deleteFolder(path);
}

void FileUtils::CreateEmptyPath(const std::string& path) {
  if (folderExists(path))
    DeletePath(path);
  else
    makeFolders(path);
}

std::vector<std::string> FileUtils::FindFile(const std::string& FoldPath, const std::string& filter) {
  std::vector<std::string> found;
  const auto add = [&](std::vector<std::string> files) { found.insert(found.end(), files.begin(), files.end()); };
  // The filter isn't asked about folders: each is entered, whatever its name.
  for (const std::string& folder : listFolders(FoldPath)) add(FindFile(folder, filter));
  add(listFiles(FoldPath, filter));
  return found;
}

std::string FileUtils::CombinePath(const std::string& path1, const std::string& path2) {
  std::string first = replaceAll(path1, "\\", "/");
  const std::string second = replaceAll(path2, "\\", "/");
  if (!first.ends_with('/')) first += '/';
  // The bool counts as 1 or 0, so one leading slash is dropped: "a\b" and "\c" give "a/b/c". An
  // empty first path has become "/" by now, so "" and "c" give "/c".
  return first + second.substr(second.starts_with('/'));
}

std::string FileUtils::GetTimeUrl(const std::string& url) {
  if (url.empty()) return "";
  const std::string time = "time=" + toText(unixMilliseconds());
  const std::vector<std::string> parts = split(url, "?");
  if (parts.size() == 1) return url + "?" + time;
  // A query that has a time already stays as it is; "x?a=1" becomes "x?a=1&time=" and the
  // milliseconds.
  return parts[1].find("time=") == std::string::npos ? url + "&" + time : url;
}

void FileUtils::LogUnitPath() {
  CLog::Info("dataPath:" + dataFolder() + "\npersistentDataPath:" + persistentFolder() +
             "\nstreamingAssetsPath:" + assetsFolder() + "\ntemporaryCachePath:" + temporaryFolder());
}

}  // namespace client
