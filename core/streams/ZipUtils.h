// ZipUtils: ZIP archives in and out, and texts that came packed by gzip. Whatever fails throws IoError or BadData.
// Archives are written in one step, so a half one is never seen.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/bytes.h"
#include "platform/base/ordered_map.h"

namespace client {

struct ZipUtils {
  // Unpacks into a folder, "" for the current one. Files that are there stay unless `overWrite`; names that lead out of
  // the folder are skipped. `progress` hears the share that is done, at last 1.
  static void UnZip(const std::string& zipedFile, const std::string& strDirectory, bool overWrite,
                    const std::function<void(float)>& progress = {});
  static void UnZip(Bytes archive, const std::string& strDirectory, bool overWrite,
                    const std::function<void(float)>& progress = {});
  // "" for nothing. `limit`: bytes when it is unpacked.
  static std::string UnCompressByGZip(ByteView byteArr, size_t limit = 16 << 20);

  // One file.
  static void ZipFile(const std::string& fileToZip, const std::string& zipedFile, int32_t compressionLevel = 5);
  // All files below a folder but those with one of these extensions (".meta"); `callback` hears each entry's name.
  static void ZipFileDirectory(const std::string& strDirectory, const std::string& zipedFile,
                               const std::function<void(const std::string&)>& callback = {},
                               const std::vector<std::string>& excludeExtension = {});
  // Contents by name.
  static void WriteZip(const std::string& zipFileName, const OrderedMap<std::string, Bytes>& fileDic,
                       int32_t compressLevel);
};

}  // namespace client
