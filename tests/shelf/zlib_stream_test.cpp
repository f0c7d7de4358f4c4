/*
 * Checks ZlibBaseStreamNew against the platform's own deflate and inflate. Each mode is run both
 * ways: pulling from a source stream, and pushing into a target stream. Damaged or foreign data
 * and unsupported uses have to throw.
 */
#include <gtest/gtest.h>

#include "shelf/core/ZlibBaseStreamNew.h"

using namespace client;
using Zlib = ZlibBaseStreamNew;

namespace {

// Digits of squares give a long text that can be packed. The largest, 29999 squared, still fits an
// int.
Bytes plainText() {
  std::string text;
  for (int i = 0; i < 30000; ++i) text += std::to_string(i * i);
  return ByteView(text).copy();
}
Bytes read(Bytes from, Zlib::CompressionMode mode, Zlib::Flavor flavor = Zlib::Zlib) {
  KerrowStream in(std::move(from));
  return Zlib(in, mode, 6, flavor).UncompressBuffer2Stream().PopBuffer();
}
// The split at 100 bytes makes the stream carry its state from one write to the next, and needs
// input of at least that length. Finish has to come before the buffer is taken, or the end of the
// data would be missing.
Bytes written(ByteView from, Zlib::CompressionMode mode) {
  KerrowStream out;
  Zlib stream(out, mode);
  stream.Write(from.subspan(0, 100));
  stream.Write(from.subspan(100));
  stream.Finish();
  return out.PopBuffer();
}

}  // namespace

TEST(ZlibStream, PacksAndUnpacksInBothDirections) {
  const Bytes plain = plainText();
  EXPECT_EQ(read(deflate(plain), Zlib::Decompress), plain);
  EXPECT_EQ(read(deflate(plain, Packing::Raw), Zlib::Decompress, Zlib::Deflate), plain);
  EXPECT_EQ(inflate(read(plain, Zlib::Compress)), plain);
  EXPECT_EQ(inflate(written(plain, Zlib::Compress)), plain);
  EXPECT_EQ(written(deflate(plain), Zlib::Decompress), plain);
  // An empty source gives an empty result and no error.
  EXPECT_EQ(read({}, Zlib::Decompress), Bytes());
}

TEST(ZlibStream, RefusesWhatIsWrong) {
  Bytes cut = deflate(plainText());
  // Half of the data begins correctly, so only the missing end can reveal the damage.
  cut.resize(cut.size() / 2);
  EXPECT_THROW(read(cut, Zlib::Decompress), BadData);
  EXPECT_THROW(written(cut, Zlib::Decompress), BadData);
  EXPECT_THROW(read(plainText(), Zlib::Decompress), BadData);
  // The data is proper gzip; it is the flavor that is refused.
  EXPECT_THROW(read(deflate(plainText(), Packing::Gzip), Zlib::Decompress, Zlib::Gzip), Error);

  KerrowStream out;
  uint8_t byte[1];
  EXPECT_THROW(Zlib(out, Zlib::Decompress).Read(byte), Error);
  Zlib writer(out, Zlib::Compress);
  writer.Write("x");
  // After a write the same stream can no longer be read.
  EXPECT_THROW(writer.Read(byte), Error);
}
