// ZlibBaseStreamNew: packs or unpacks what is read from another stream, or what is written to it. The first call
// decides which of the two it does.
//
//   ZlibBaseStreamNew plain(packed, ZlibBaseStreamNew::Decompress);
//   while (const size_t n = plain.Read(piece)) use(piece, n);
//
// Damaged data, and data that is cut short, throws BadData; misuse throws Error. The other stream must live as long.
#pragma once

#include "core/streams/KerrowStream.h"
#include "platform/base/pack.h"

namespace client {

class ZlibBaseStreamNew {
 public:
  enum CompressionMode { Compress, Decompress };
  enum Flavor { Zlib = 1950, Deflate = 1951, Gzip = 1952 };  // the last one is refused

  ZlibBaseStreamNew(KerrowStream& stream, CompressionMode compressionMode, int32_t level = 6, Flavor flavor = Zlib);

  // How many bytes it gave; fewer than there is room for only at the end.
  size_t Read(std::span<uint8_t> buffer);
  // All that is still to be read.
  KerrowStream UncompressBuffer2Stream();

  void Write(ByteView bytes) { write(bytes, false); }
  // After the last Write: what is packed isn't whole before.
  void Finish() { write({}, true); }

 private:
  enum class StreamMode { Writer, Reader, Undefined };
  void use(StreamMode mode);
  void write(ByteView bytes, bool last);

  KerrowStream& _stream;
  DeflateStream _z;
  const Flavor _flavor;
  const bool _wantCompress;
  StreamMode _streamMode = StreamMode::Undefined;
  bool _hasInput = false;
};

}  // namespace client
