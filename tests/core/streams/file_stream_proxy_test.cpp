/*
 * Tests a stream on a file against the one in memory: the same calls must leave the same bytes and
 * give the values back. The second test moves one position between reading and writing, up to the
 * end of the data and past closing.
 */
#include <gtest/gtest.h>

#include "core/streams/FileStreamProxy.h"
#include "core/streams/KerrowStream.h"

using namespace client;

namespace {

struct FileStreamProxyTest : testing::Test {
  const std::string path = testing::TempDir() + "file_stream_proxy.bytes";
  void TearDown() override { deleteFile(path); }
};

}  // namespace

// The same bytes as in memory, in both orders, also where the read-ahead ends within a value.
TEST_F(FileStreamProxyTest, HoldsTheSameFormsAsKerrowStream) {
  for (const bool big : {false, true}) {
    const auto write = [](auto& out) {
      // The records are 17 to 19 bytes long, so values come to lie across the edges of the
      // read-ahead.
      for (int i = 0; i < 1000; ++i) {
        out.WriteInt(i);
        out.WriteString("名" + std::to_string(i));
        out.WriteVectorFloat(std::vector{float(i)});
        out.WriteOneByte(uint8_t(i));
      }
      out.WriteBigString(std::string(10000, 'x'));
    };
    KerrowStream memory({}, false, big ? "bigEndian" : "littleEndian");
    FileStreamProxy file(FileStream(path, FileStream::Create), big);
    write(memory);
    write(file);
    EXPECT_EQ(file.Length(), memory.Length());
    file.Seek(0);
    for (int i = 0; i < 1000; ++i) {
      ASSERT_EQ(file.ReadInt(), i);
      ASSERT_EQ(file.ReadString(), "名" + std::to_string(i));
      ASSERT_EQ(file.ReadVectorfloat(), std::vector{float(i)});
      ASSERT_EQ(file.ReadOneByte(), uint8_t(i));
    }
    EXPECT_EQ(file.ReadBigString().size(), 10000u);
    EXPECT_EQ(file.GetRest(), 0);
    // The file is closed first, so that no written byte is still held back when it is read.
    file.Close();
    EXPECT_EQ(readFile(path), memory.PopBuffer());
  }
}

TEST_F(FileStreamProxyTest, ReadsAndWritesAtOnePosition) {
  FileStreamProxy file(FileStream(path, FileStream::Create));
  file.Write("abcdef");
  file.Seek(7);
  EXPECT_EQ(file.GetOffset(), 6);
  file.Seek(1);
  EXPECT_EQ(file.ReadMultiBytes(2), "bc");
  // Goes to position 3, behind what was read, not behind what was read ahead.
  file.Write("XY");
  EXPECT_EQ(file.ReadMultiBytes(1), "f");
  file.Seek(0);
  EXPECT_EQ(file.ReadMultiBytes(6), "abcXYf");
  file.Seek(4);
  uint8_t to[4];
  EXPECT_THROW(file.ReadWithLen(to, 3), OutOfRanceError);
  EXPECT_THROW(file.ReadBigString(), OutOfRanceError);
  file.Seek(4);
  // Two bytes are left; the missing upper two count as 0.
  EXPECT_EQ(file.ReadInt(), 'Y' | 'f' << 8);
  EXPECT_TRUE(file.Overrun());
  file.Reset();
  EXPECT_EQ(file.Length(), 0);
  file.Close();
  EXPECT_EQ(file.ReadInt(), -1);
  EXPECT_EQ(file.ReadString(), "");
}
