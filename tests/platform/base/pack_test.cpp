/*
 * Checks compression, archives, digests, encryption and Base64 by round trips, known results and
 * damaged input. The sample data is half repetitive and half random, so packing meets both kinds.
 * The damage helper takes any unpacking function and feeds it changed and shortened copies, where
 * BadData is the one accepted failure. Size limits given to the unpackers are inclusive: the exact
 * size passes and one byte less throws.
 */
#include "platform/base/pack.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "platform/base/crypto.h"
#include "platform/base/error.h"
#include "platform/base/random.h"
#include "platform/io/file.h"

using namespace platform;

// Half text, half noise.
static Bytes sample(size_t size) {
  Bytes data(size);
  for (size_t i = 0; i < size; ++i) data[i] = i < size / 2 ? uint8_t("abcd"[i % 4]) : uint8_t(randomInt(0, 256));
  return data;
}

// Whatever byte is changed or cut off: an error or a result, but no crash.
template <class Unpack>
static void damage(const Bytes& packed, Unpack unpack) {
  // The step grows with the input, so large data gets about two hundred probes instead of one for
  // each byte.
  for (size_t i = 0; i < packed.size(); i += 1 + packed.size() / 200) {
    Bytes changed = packed;
    changed[i] ^= 0x55;
    try {
      unpack(changed);
    } catch (const BadData&) {
    }
    changed.resize(i);
    // The empty cut is left out, since inflating no bytes at all is valid and gives an empty
    // result.
    if (i > 0) EXPECT_THROW(unpack(changed), BadData) << i;
  }
}

TEST(Pack, DeflateRoundTrips) {
  for (Packing packing : {Packing::Zlib, Packing::Raw, Packing::Gzip})
    for (size_t size : {0, 1, 100000}) {
      const Bytes plain = sample(size), packed = deflate(plain, packing);
      EXPECT_EQ(inflate(packed, packing), plain);
      // Packing nothing or one byte makes it longer through headers, so the checks below would not
      // hold.
      if (size < 2) continue;
      EXPECT_LT(packed.size(), size);
      EXPECT_EQ(inflate(packed, packing, size), plain);
      EXPECT_THROW(inflate(packed, packing, size - 1), BadData);
      damage(packed, [&](const Bytes& b) { inflate(b, packing); });
    }
  // Gzip data may consist of several members in a row, and unpacking must join their contents.
  Bytes members = deflate("one, ", Packing::Gzip);
  std::ranges::copy(deflate("two", Packing::Gzip), std::back_inserter(members));
  EXPECT_EQ(ByteView(inflate(members, Packing::Gzip)).text(), "one, two");
  EXPECT_EQ(inflate({}), Bytes());
  EXPECT_THROW(inflate("no such data"), BadData);
}

TEST(Pack, StreamThroughSmallBuffers) {
  const Bytes plain = sample(5000), packed = deflate(plain);
  DeflateStream stream(DeflateStream::Direction::Unpack, Packing::Zlib);
  Bytes out;
  for (size_t at = 0; at < packed.size(); at += 100) {
    // The stream moves this view forward as it consumes input. The inner loop runs until no output
    // comes, because 100 packed bytes can unpack to far more than the 64 of the buffer.
    ByteView in(packed.data() + at, std::min<size_t>(100, packed.size() - at));
    uint8_t buffer[64];
    while (const size_t count = stream.run(in, buffer, false)) out.insert(out.end(), buffer, buffer + count);
    EXPECT_TRUE(in.empty());
  }
  // The last-input flag was false throughout; the end is recognised from the packed data itself.
  EXPECT_TRUE(stream.finished());
  EXPECT_EQ(out, plain);
}

TEST(Pack, Lz4Blocks) {
  for (int level : {0, 9}) {
    const Bytes plain = sample(100000);
    Bytes block = lz4Pack(plain, level);
    EXPECT_LE(block.size(), lz4Bound(plain.size()));
    damage(block, [](const Bytes& b) { lz4Unpack(b); });
    // Unpacking must find the end of the block by itself and ignore the 1000 stale bytes behind
    // it.
    block.resize(block.size() + 1000, 7);  // the rest of a buffer that was used before
    EXPECT_EQ(lz4PlainSize(block), plain.size());
    EXPECT_EQ(lz4Unpack(block), plain);
    EXPECT_THROW(lz4Unpack(block, 99999), BadData);
  }
  EXPECT_EQ(lz4Unpack(lz4Pack({})), Bytes());
}

TEST(Pack, ZipArchives) {
  const Bytes big = sample(200000);
  ZipWriter writer;
  writer.add("a.txt", {'o', 'l', 'd'});
  writer.add("\u4e2d/b.bin", big);
  // Adding a name again replaces the earlier entry, which is why six calls leave five entries.
  writer.add("a.txt", {'n', 'e', 'w'}, 0);
  writer.add("../out.txt", {'x'});
  writer.add("/absolute.txt", {'x'});
  writer.add("sub/", {});
  const Bytes archive = writer.finish();
  // Opening alone may miss damage in the contents, so each entry is read as well.
  damage(archive, [](const Bytes& b) {
    const ZipReader reader(b);
    for (size_t i = 0; i < reader.entries().size(); ++i) reader.read(int(i));
  });

  const ZipReader reader(archive);
  ASSERT_EQ(reader.entries().size(), 5u);
  EXPECT_EQ(reader.entries()[0].name, "a.txt");
  EXPECT_EQ(reader.read(reader.find("\u4e2d/b.bin")), big);
  EXPECT_THROW(reader.read(reader.find("\u4e2d/b.bin"), 100), BadData);
  EXPECT_THROW(reader.read(reader.find("none")), OutOfRange);

  // The target lies one level below the root, so that an entry escaping through "../" would land
  // where the test can see it and clean it up.
  const std::string root = std::filesystem::temp_directory_path() / newGuid(), folder = root + "/in";
  replaceFile(folder + "/a.txt", "mine");
  std::vector<float> progress;
  // Without overwriting, the existing a.txt keeps its text, but the other entries are still
  // written.
  unzip(reader, folder, false, [&](float share) { progress.push_back(share); });
  EXPECT_EQ(readText(folder + "/a.txt"), "mine");
  EXPECT_EQ(readFile(folder + "/\u4e2d/b.bin"), big);
  EXPECT_TRUE(folderExists(folder + "/sub"));
  // Names that lead out of the folder or start at the file system's root are skipped without
  // failing the whole archive.
  EXPECT_FALSE(fileExists(root + "/out.txt") || fileExists(folder + "/absolute.txt"));
  // Five entries give six reports, the last of them 1, and the skipped names count too.
  EXPECT_EQ(progress.size(), 6u);
  EXPECT_EQ(progress.back(), 1);
  unzip(reader, folder, true);
  EXPECT_EQ(readText(folder + "/a.txt"), "new");
  deleteFolder(root);

  EXPECT_TRUE(ZipReader(ZipWriter().finish()).entries().empty());
  EXPECT_THROW(ZipReader("/no/such/file.zip"), IoError);
}

TEST(Crypto, DigestsAndCipher) {
  EXPECT_EQ(md5(""), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(md5("abc", HexCase::Upper), "900150983CD24FB0D6963F7D28E17F72");
  EXPECT_FALSE(md5OfFile("/no/such/file"));
  EXPECT_FALSE(md5OfFile("/tmp"));
  // Whether this file exists depends on the working directory, so the test compares the two
  // answers.
  EXPECT_EQ(md5OfFile("README.md").has_value(), fileExists("README.md"));

  const std::string key = "0123456789abcdef", vector(16, 'v');
  const auto packed = aesEncrypt("sixteen bytes ok", key, vector);
  ASSERT_TRUE(packed);
  // The 16 bytes already fill a block, and the padding then adds a whole further one.
  EXPECT_EQ(packed->size(), 32u);
  EXPECT_EQ(ByteView(*aesDecrypt(*packed, key, vector)).text(), "sixteen bytes ok");
  // Seven bytes are no whole number of 16-byte blocks.
  EXPECT_FALSE(aesDecrypt({packed->data(), 7}, key, vector));
  EXPECT_FALSE(aesDecrypt({packed->data(), 16}, key, vector));  // without its padding
  EXPECT_FALSE(aesEncrypt("x", "short key", vector));
  EXPECT_EQ(newGuid().size(), 36u);
  EXPECT_NE(newGuid(), newGuid());
}

TEST(Crypto, Base64) {
  // The last case starts with a zero byte, so its length is given; otherwise the string would end
  // there.
  const std::pair<std::string, std::string> cases[] = {
      {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {std::string("\0\xff\xfe", 3), "AP/+"}};
  for (const auto& [plain, text] : cases) {
    EXPECT_EQ(toBase64(plain), text);
    EXPECT_EQ(ByteView(fromBase64(text)).text(), plain);
  }
  // White space between characters is ignored, and the padded group may stand only at the end, as
  // "Zg==Zm9v" below shows.
  EXPECT_EQ(ByteView(fromBase64(" Zm9v\r\nZg==\n")).text(), "foof");
  for (const char* bad : {"Zg=", "Z===", "====", "Zg==Zm9v", "Zm9*", "Zm9", "Zm9v----"})
    EXPECT_THROW(fromBase64(bad), BadData) << bad;
}
