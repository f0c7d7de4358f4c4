// UtilCompress: whole buffers in the zlib form in which resource files, downloads and script packages arrive.
// DeflateStream (platform/base/pack.h) does the same piece by piece through buffers of the caller.
#pragma once

#include "core/Platform.h"
#include "platform/base/pack.h"

namespace client {

struct UtilCompress {
  static Bytes CompressInZlib(ByteView plain) { return deflate(plain); }
  // Nothing gives nothing. Throws BadData when the data is damaged, cut short or grows beyond kUnpackLimit.
  static Bytes UncompressZlib(ByteView compressed) { return compressed.empty() ? Bytes() : inflate(compressed); }
};

}  // namespace client
