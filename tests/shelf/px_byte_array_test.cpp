/*
 * Checks writing and reading back through the byte buffers, in fixed widths with PxByteArray and
 * in short forms with ByteArrayCompress. Writes append at the end while reads move a position of
 * their own, so one array serves for both. A read that finds too little content gives 0 or nothing
 * and leaves the position alone. The pool behind Recycle and Get is shared state, so what one test
 * leaves there can reach another.
 */
#include <gtest/gtest.h>

#include <limits>

#include "core/Errors.h"
#include "shelf/core/PxByteArray.h"

using namespace client;

TEST(PxByteArray, ReadsAndWritesInBothOrders) {
  for (const bool little : {true, false}) {
    PxByteArray a(little);
    a.WriteUShort(0x1234);
    EXPECT_EQ(a.ToByteArray(), little ? (Bytes{0x34, 0x12}) : (Bytes{0x12, 0x34}));
    a.WriteFloat(1.5f);
    a.WriteDouble(-2);
    a.WriteLong(-3);
    a.WriteString("é");
    a.WriteBigString("");
    a.WriteLoopString({"a", "b"});
    a.WriteLoopBool({true, false});
    a.WriteByte(2);
    EXPECT_EQ(a.ReadShort(), 0x1234);
    EXPECT_EQ(a.ReadFloat(), 1.5f);
    EXPECT_EQ(a.ReadDouble(), -2);
    EXPECT_EQ(a.ReadLong(), -3);
    EXPECT_EQ(a.ReadString(), "é");
    EXPECT_EQ(a.ReadBigString(), "");
    std::vector<std::string> texts;
    a.ReadLoopString(texts);
    EXPECT_EQ(texts, (std::vector<std::string>{"a", "b"}));
    std::vector<bool> flags;
    a.ReadLoopBool(flags);
    EXPECT_EQ(flags, (std::vector<bool>{true, false}));
    // A byte of 2 does not count as true.
    EXPECT_FALSE(a.ReadBool());
    EXPECT_EQ(a.Position(), a.Length());
  }
}

TEST(PxByteArray, NeverReadsPastItsContent) {
  PxByteArray a(true);
  // The range runs from 1 up to but not including 4, which takes abc; the 32-bit read below then
  // finds one byte too few.
  a.WriteBytes("xabcx", 1, 4);
  EXPECT_EQ(a.ReadUInt(), 0u);
  EXPECT_TRUE(a.ReadBytes(4).empty());
  uint8_t four[4];
  EXPECT_FALSE(a.Read(four));
  EXPECT_EQ(a.Position(), 0);
  EXPECT_EQ(a.ReadBytes(3), (Bytes{'a', 'b', 'c'}));
  EXPECT_EQ(a.ReadByte(), 0);
  for (const int32_t position : {-1, 100}) {
    a.setPosition(position);
    EXPECT_EQ(a.ReadByte(), 0);
    EXPECT_EQ(a.Position(), position);
  }
  // One byte more than a 16-bit length can express.
  EXPECT_THROW(a.WriteString(std::string(65536, 'a')), OutOfRanceError);
  a.setLength(32);
  EXPECT_EQ(a.GetCapaticy(), 32);
  // This is byte 33, which doubles the storage.
  a.WriteByte(1);
  EXPECT_EQ(a.GetCapaticy(), 64);
  a.setLength(100);
  EXPECT_EQ(a.ToByteArray().size(), 100u);

  PxByteArray cut(true);
  cut.WriteUShort(3);
  cut.WriteUShort(7);
  std::vector<uint16_t> list{5};
  cut.ReadLoopUShort(list);
  // The count says 3 but one number follows: the rest is filled with 0, behind what the list held
  // before.
  EXPECT_EQ(list, (std::vector<uint16_t>{5, 7, 0, 0}));

  ByteArrayCompress c;
  // Both bytes say that more follow, and none does, so nothing is consumed.
  c.WriteBytes(Bytes{0x80, 0x80});
  EXPECT_EQ(c.ReadInt(), 0);
  EXPECT_EQ(c.ReadLong(), 0);
  EXPECT_EQ(c.Position(), 0);
}

TEST(ByteArrayCompress, WritesSmallNumbersShort) {
  // A number n is folded to 2n, or to -2n - 1 if negative, and written in groups of 7 bits, lowest
  // first, with the top bit set while more follow. So 300 becomes 600 = 4 * 128 + 88, and 88 with
  // the top bit is 0xD8, followed by 4.
  const std::pair<int32_t, Bytes> cases[] = {{0, {0}},
                                             {-1, {1}},
                                             {1, {2}},
                                             {300, {0xD8, 4}},
                                             {-300, {0xD7, 4}},
                                             {INT32_MAX, {0xFE, 0xFF, 0xFF, 0xFF, 0x0F}},
                                             {INT32_MIN, {0xFF, 0xFF, 0xFF, 0xFF, 0x0F}}};
  for (const auto& [value, form] : cases) {
    ByteArrayCompress a;
    a.WriteInt(value);
    EXPECT_EQ(a.ToByteArray(), form);
    EXPECT_EQ(a.ReadInt(), value);
  }
  ByteArrayCompress a;
  const std::vector<uint64_t> longs{0, UINT64_MAX, uint64_t(INT64_MAX), uint64_t(INT64_MIN), uint64_t(1) << 62};
  a.WriteLoopULong(longs);
  a.WriteBigString("ok");
  std::vector<uint64_t> back;
  // Written as unsigned and read as signed: both use the same form, so the bits survive.
  a.ReadLoopLong(back);
  EXPECT_EQ(back, longs);
  EXPECT_EQ(a.ReadBigString(), "ok");
}

TEST(PxByteArray, IsRecycledWithItsStorage) {
  // The pool keeps ten: the eleventh, of 110, is dropped, and the others come back in the order
  // they were given. After that Get makes a new one of 32. The numbers count on a pool that is
  // empty at the start.
  for (int i = 0; i < 11; ++i) PxByteArray::Recycle(std::make_unique<PxByteArray>(100 + i, true));
  for (int i = 0; i < 10; ++i) EXPECT_EQ(PxByteArray::Get(false)->GetCapaticy(), 100 + i);
  EXPECT_EQ(PxByteArray::Get(false)->GetCapaticy(), 32);
  EXPECT_TRUE(ByteArrayCompress::Get(true)->IsLittleEndian);
}
