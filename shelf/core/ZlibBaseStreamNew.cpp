/*
 * Runs one DeflateStream between a caller's bytes and another stream. Read offers it the rest of
 * that stream until the buffer is full or the data ends; write passes its output on through a
 * piece on the stack. Both call use first, which fixes the direction at the first call.
 */
#include "shelf/core/ZlibBaseStreamNew.h"

namespace client {

constexpr size_t kPiece = 16384;

ZlibBaseStreamNew::ZlibBaseStreamNew(KerrowStream& stream, CompressionMode compressionMode, int32_t level,
                                     Flavor flavor)
    : _stream(stream),
      _z(compressionMode == Compress ? DeflateStream::Direction::Pack : DeflateStream::Direction::Unpack,
         flavor == Zlib ? Packing::Zlib : Packing::Raw, level),
      _flavor(flavor),
      _wantCompress(compressionMode == Compress) {}

void ZlibBaseStreamNew::use(StreamMode mode) {
  if (_flavor == Gzip) throw Error("The GZIP is not support.");
  if (_streamMode == StreamMode::Undefined) _streamMode = mode;
  if (_streamMode != mode)
    throw Error(mode == StreamMode::Reader ? "Cannot Read after Writing." : "Cannot Write after Reading.");
}

size_t ZlibBaseStreamNew::Read(std::span<uint8_t> buffer) {
  use(StreamMode::Reader);
  const int32_t begin = _stream.GetOffset();
  ByteView in;
  try {
    in = _stream.ReadView(_stream.GetRest());
  } catch (const IOErrorUnAllowRead&) {
    throw Error("The stream is not readable.");
  }
  _hasInput |= !in.empty();
  if (!_hasInput && !_wantCompress) return 0;  // nothing unpacks to nothing

  const size_t offered = in.size();
  size_t given = 0;
  while (given < buffer.size() && !_z.finished()) {
    const size_t before = in.size(), n = _z.run(in, buffer.subspan(given), true);
    // A run that neither takes nor gives anything would repeat forever; it shows that the input
    // ended too early.
    if (n == 0 && in.size() == before && !_z.finished()) throw BadData("inflating: the data is cut short");
    given += n;
  }
  // The view covered all the rest, so unused bytes are given back: 100 offered at offset 20 with
  // 30 left over puts the stream at 90.
  _stream.Seek(begin + int32_t(offered - in.size()));
  return given;
}

KerrowStream ZlibBaseStreamNew::UncompressBuffer2Stream() {
  Bytes all;
  for (size_t n = kPiece; n == kPiece;) {
    const size_t size = all.size();
    if (size > kUnpackLimit) throw BadData("inflating: the data is too large");
    all.resize(size + kPiece);
    n = Read(std::span(all).subspan(size));
    all.resize(size + n);
  }
  return KerrowStream(std::move(all));
}

void ZlibBaseStreamNew::write(ByteView bytes, bool last) {
  use(StreamMode::Writer);
  uint8_t piece[kPiece];
  // A full piece may mean that more output is waiting inside, so the loop goes on even when the
  // input is used up.
  for (size_t n = kPiece; (n == kPiece || !bytes.empty()) && !_z.finished();) {
    n = _z.run(bytes, piece, last);
    _stream.Write(ByteView(piece, n));
  }
  if (last && !_z.finished()) throw BadData("inflating: the data is cut short");
}

}  // namespace client
