// MD5Checker: checksums as the version lists and the resource table have them. Any thread.
#pragma once

#include <string>

#include "core/LDebug.h"
#include "platform/base/crypto.h"
#include "platform/base/text.h"
#include "platform/io/file.h"

namespace client {

struct MD5Checker {
  // 32 upper-case digits; "" when the file can't be read.
  static std::string CountMD5ByFile(const std::string& filePath) {
    const auto sum = md5OfFile(filePath, HexCase::Upper);
    if (!sum) LDebug::Error("要计算MD5的文件不存在:" + filePath);
    return sum.value_or("");
  }
  // The same without an error in the log, and the file's size: 0 when there is none.
  static std::string CountMD5AndSizeByFile(const std::string& filePath, int32_t& size) {
    const auto sum = md5OfFile(filePath, HexCase::Upper);
    size = sum ? int32_t(fileSize(filePath)) : 0;
    return sum.value_or("");
  }
  static std::string CountMD5ByByteArray(ByteView bytes) { return md5(bytes, HexCase::Upper); }
  // Whether a checksum is the one that the resource table tells. It may tell none: "" or "0".
  static bool Matches(const std::string& told, const std::string& md5) {
    return told.empty() || told == "0" || equalsIgnoringCase(told, md5);
  }
};

}  // namespace client
