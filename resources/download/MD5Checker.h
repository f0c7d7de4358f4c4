// MD5Checker: checksums as the version lists and the resource table have them. Any thread.
#pragma once

#include <string>

#include "core/LDebug.h"
#include "platform/base/crypto.h"
#include "platform/base/text.h"

namespace client {

struct MD5Checker {
  // 32 upper-case digits; "" when the file can't be read.
  static std::string CountMD5ByFile(const std::string& filePath) {
    const auto sum = md5OfFile(filePath, HexCase::Upper);
    if (!sum) LDebug::Error("要计算MD5的文件不存在:" + filePath);
    return sum.value_or("");
  }
  // Whether a checksum is the one that a list or table tells. It may tell none: "" or "0".
  static bool Matches(const std::string& told, const std::string& md5) {
    return told.empty() || told == "0" || equalsIgnoringCase(told, md5);
  }
};

}  // namespace client
