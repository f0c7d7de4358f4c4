// HttpBridge: files that scripts fetch into a local path. What became of it reaches them as a string under their
// callback id: "ok", "exist" for a file that was there already, "networkerror", "unknow", or the file's text. Main
// thread.
#pragma once

#include <string>

#include "core/Platform.h"
#include "platform/base/bytes.h"
#include "platform/lua/bind.h"

namespace client {

struct HttpBridge {
  // A file that is there is only fetched again with needReplace. With needAlert a failure stands in the log.
  static void DownloadFile(const std::string& path, const std::string& cachePath, int32_t callbackId, bool needReplace,
                           bool needAlert);
  // Gives the file's text; "ERROR" when it can't be had.
  static void DownloadStringFile(const std::string& path, const std::string& cachePath, int32_t callbackId,
                                 bool needReplace, bool needAlert);
  // A file of server messages, which then reach the scripts like those of the connection.
  static void DownloadByteFile(const std::string& path, const std::string& cachePath, int32_t callbackId,
                               bool needReplace, bool needAlert, bool IsLittleEndian);
  // The same with one that is there, or false.
  static bool ReadByteFile(const std::string& cachePath, bool IsLittleEndian, int32_t callbackId);
  static void UnPackBytes(Bytes bs, bool IsLittleEndian, int32_t callbackId);
};

void describe(LuaClass<HttpBridge>& c);

}  // namespace client
