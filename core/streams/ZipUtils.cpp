/*
 * Turns files, folders and named buffers into ZIP archives and back, and unpacks gzip texts. Both
 * ways of unpacking an archive build a ZipReader, from a path or from bytes, and meet in one
 * helper. The packing functions gather their entries in a ZipWriter and hand the finished bytes to
 * replaceFile as their last file access, so an exception while reading or adding leaves the target
 * as it was.
 */
#include "core/streams/ZipUtils.h"

#include <algorithm>

#include "platform/base/log.h"
#include "platform/base/pack.h"
#include "platform/base/text.h"
#include "platform/io/file.h"

namespace client {

static void unzipTo(const ZipReader& archive, const std::string& folder, bool overWrite,
                    const std::function<void(float)>& progress) {
  unzip(archive, folder.empty() ? "." : folder, overWrite, progress);
}

void ZipUtils::UnZip(const std::string& zipedFile, const std::string& strDirectory, bool overWrite,
                     const std::function<void(float)>& progress) {
  unzipTo(ZipReader(zipedFile), strDirectory, overWrite, progress);
}

void ZipUtils::UnZip(Bytes archive, const std::string& strDirectory, bool overWrite,
                     const std::function<void(float)>& progress) {
  unzipTo(ZipReader(std::move(archive)), strDirectory, overWrite, progress);
}

std::string ZipUtils::UnCompressByGZip(ByteView byteArr, size_t limit) {
  if (byteArr.empty()) return "";
  return validUtf8(ByteView(inflate(byteArr, Packing::Gzip, limit)).text());
}

void ZipUtils::ZipFile(const std::string& fileToZip, const std::string& zipedFile, int32_t compressionLevel) {
  if (!fileExists(fileToZip)) throw FileNotFound("指定要压缩的文件: " + fileToZip + " 不存在!");
  ZipWriter archive;
  // The entry gets the bare file name, so the folders in `fileToZip` don't show up in the archive.
  archive.add(fileName(fileToZip), readFile(fileToZip), compressionLevel);
  replaceFile(zipedFile, archive.finish());
}

void ZipUtils::ZipFileDirectory(const std::string& strDirectory, const std::string& zipedFile,
                                const std::function<void(const std::string&)>& callback,
                                const std::vector<std::string>& excludeExtension) {
  ZipWriter archive;
  // listFiles gets this same string, and its length is cut off the front of the listed paths
  // below, so they have to begin with exactly it.
  const std::string root = joinPath(strDirectory, "");
  for (const std::string& path : listFiles(root, "*", true)) {
    const std::string name = fileName(path);
    const size_t point = name.rfind('.');
    // The extension keeps its point: "a.tar.gz" gives ".gz", so the list must say ".gz" and not
    // "gz". Case counts.
    const std::string extension = point == name.npos ? "" : name.substr(point);
    // An older archive in the folder doesn't go into the new one.
    if (path == zipedFile || (point != name.npos && std::ranges::count(excludeExtension, extension))) continue;
    const std::string entry = path.substr(root.size());
    archive.add(entry, readFile(path), 6, true);
    if (callback) callback(entry);
  }
  replaceFile(zipedFile, archive.finish());
}

void ZipUtils::WriteZip(const std::string& zipFileName, const OrderedMap<std::string, Bytes>& fileDic,
                        int32_t compressLevel) {
  ZipWriter archive;
  for (const auto& [name, content] : fileDic) archive.add(name, content, compressLevel);
  replaceFile(zipFileName, archive.finish());
  logInfo(zipFileName + ".zip generating is complete!");
}

}  // namespace client
