// Bytes of single values and of whole messages.
#include <gtest/gtest.h>

#include "net/CSMessagePool.h"
#include "net/MessageDecoder.h"
#include "net/Messages.h"
#include "net/PoolMessageManage.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"

using namespace client;

namespace {

// Checks number and message coding byte by byte. Most tests turn a line of hex pairs into a
// stream, decode it by a small JSON layout or a test message class, and compare a text made from
// the resulting lists or fields. Writing is checked the other way round, by turning a stream's
// content back into hex pairs. The message classes work through the static streams of SocketUtils
// and the one CSMessagePool, so a test resets the write stream before it writes, and what it
// registers outlives it until it is unregistered.
std::string hex(ByteView bytes) {
  std::string text;
  // Two digits, the space and the closing zero fill these four bytes exactly.
  char two[4];
  for (const uint8_t byte : bytes) {
    std::snprintf(two, sizeof two, "%02X ", byte);
    text += two;
  }
  // Drops the space after the last pair. For no bytes it subtracts 0 rather than 1, as 0 - 1 would
  // wrap around to a huge length.
  return text.substr(0, text.size() - !text.empty());
}
Bytes unhex(const std::string& text) {
  Bytes bytes;
  // Empty parts are dropped, so texts that end in a space work too, such as the nested records
  // below or a prefix joined to an empty field.
  for (const std::string& two : split(text, " ", Empty::Drop)) bytes.push_back(uint8_t(std::stoi(two, nullptr, 16)));
  return bytes;
}
KerrowStreamQuick streamOf(const std::string& text, bool isLittleEndian = false, bool isCompress = true) {
  Bytes bytes = unhex(text);
  // Taken before the vector is moved: the order in which arguments are evaluated isn't fixed, so
  // size() inside the call could already see an empty vector.
  const int32_t length = int32_t(bytes.size());
  return KerrowStreamQuick(std::move(bytes), length, isLittleEndian, isCompress);
}

template <class T>
std::string listed(const std::vector<T>& values) {
  std::string text;
  for (const T& v : values) text += (text.empty() ? "" : " ") + toText(v);
  return text;
}
// "ints | floats | strings | uints | counts"
std::string contents(const MessagePool& pool) {
  // stringByteDataArr holds an offset and a byte length for each string, both into one shared
  // buffer. The halves of 64-bit numbers and the whole ones are printed in the same place, since a
  // decoder fills one list or the other. The counts at the end come in fours per message: ints,
  // floats, strings, 64-bit parts.
  std::string strings;
  for (size_t i = 0; i < pool.strings(); ++i)
    strings += (i ? "," : "") + pool.stringBuffer.substr(size_t(pool.stringByteDataArr[2 * i]),
                                                         size_t(pool.stringByteDataArr[2 * i + 1]));
  return listed(pool.intArr) + " | " + listed(pool.floatArr) + " | " + strings + " | " + listed(pool.uintArr) +
         listed(pool.longArr) + " | " + listed(pool.poolTypeDataLength);
}

}  // namespace

TEST(NetCodec, BytesOfValues) {
  using S = KerrowStreamQuick;
  // One write is run against three streams, because compression, full width in big endian and full
  // width in little endian give different bytes.
  struct Case {
    void (*write)(S&);
    const char *compressed, *bigEndian, *littleEndian;
  };
  // Compressed ints put the sign in the lowest bit and then take seven bits per byte: 64 becomes
  // 128, hence 80 01, and -1 becomes 1. Shorts, floats and the counts of loops keep their width.
  // In little endian a 64-bit number still has its high half first, and only the bytes within each
  // half are turned round. The ends of WriteBytes are a start and an end, not a count: 1 and 3
  // give "bc".
  const Case cases[] = {
      {[](S& s) { s.WriteInt(0); }, "00", "00 00 00 00", "00 00 00 00"},
      {[](S& s) { s.WriteInt(-1); }, "01", "FF FF FF FF", "FF FF FF FF"},
      {[](S& s) { s.WriteInt(64); }, "80 01", "00 00 00 40", "40 00 00 00"},
      {[](S& s) { s.WriteInt(INT32_MAX); }, "FE FF FF FF 0F", "7F FF FF FF", "FF FF FF 7F"},
      {[](S& s) { s.WriteShort(-1135); }, "FB 91", "FB 91", "91 FB"},
      {[](S& s) { s.WriteFloat(1); }, "3F 80 00 00", "3F 80 00 00", "00 00 80 3F"},
      {[](S& s) { s.WriteKerrowLong(5, 0); }, "0A", "00 00 00 00 00 00 00 05", "00 00 00 00 05 00 00 00"},
      {[](S& s) { s.WriteLong(INT64_MIN); }, "FF FF FF FF FF FF FF FF FF 01", "80 00 00 00 00 00 00 00",
       "00 00 00 80 00 00 00 00"},
      {[](S& s) { s.WriteBigString("é"); }, "04 C3 A9", "00 00 00 02 C3 A9", "02 00 00 00 C3 A9"},
      {[](S& s) { s.WriteBigStringAsc("é"); }, "02 3F", "00 00 00 01 3F", "01 00 00 00 3F"},
      {[](S& s) { s.WriteString("ab"); }, "00 02 61 62", "00 02 61 62", "02 00 61 62"},
      {[](S& s) { s.WriteBytes("abcd", 1, 3); }, "62 63", "62 63", "62 63"},
      {[](S& s) { s.WriteLoopInt({1, -1}); }, "00 02 02 01", "00 02 00 00 00 01 FF FF FF FF",
       "02 00 01 00 00 00 FF FF FF FF"},
  };
  for (const Case& c : cases) {
    // The flags are little endian first, then compression.
    S compressed(false, true), big(false, false), little(true, false);
    c.write(compressed), c.write(big), c.write(little);
    EXPECT_EQ(hex(compressed.content()), c.compressed);
    EXPECT_EQ(hex(big.content()), c.bigEndian);
    EXPECT_EQ(hex(little.content()), c.littleEndian);
  }
}

TEST(NetCodec, ValuesComeBack) {
  for (const bool isLittleEndian : {false, true})
    for (const bool isCompress : {false, true}) {
      KerrowStreamQuick s(isLittleEndian, isCompress);
      // 63 and -64 are the last values that fit in one compressed byte, as 126 and 127, while 1 <<
      // 20 doubles to 2097152 and needs four bytes.
      for (const int32_t v : {0, 63, -64, 1 << 20, INT32_MIN, INT32_MAX}) s.WriteInt(v);
      for (const int64_t v : {int64_t(-1), int64_t(1) << 60, INT64_MIN}) s.WriteLong(v);
      s.WriteDouble(0.1);
      s.WriteBigString("中文");
      s.WriteLoopString({"a", "bc"});
      // Reading begins at the first byte without a rewind, since the stream keeps its reading
      // position apart from its writing end. The values have to be read in the order in which they
      // were written, as nothing in the bytes tells one kind from another.
      for (const int32_t v : {0, 63, -64, 1 << 20, INT32_MIN, INT32_MAX}) EXPECT_EQ(s.ReadInt(), v);
      for (const int64_t v : {int64_t(-1), int64_t(1) << 60, INT64_MIN}) EXPECT_EQ(s.ReadLong(), v);
      EXPECT_EQ(s.ReadDouble(), 0.1);
      EXPECT_EQ(s.ReadBigString(), "中文");
      std::vector<std::string> list;
      s.ReadLoopString(list);
      EXPECT_EQ(list, (std::vector<std::string>{"a", "bc"}));
      // Nothing left over means that each read took just as many bytes as its write had made.
      EXPECT_EQ(s.Rest(), 0);
    }
}

TEST(NetCodec, TheBufferGrows) {
  KerrowStreamQuick s(false, true);
  for (const auto& [bytes, capacity] : {std::pair(32, 32), {33, 64}, {65, 128}}) {
    // Without the reset the second write would end at byte 32 + 33 = 65 and already ask for 128.
    s.Reset();
    s.WriteBytes(Bytes(size_t(bytes), 7));
    EXPECT_EQ(s.GetCapaticy(), capacity);
  }
  // More than rounding up to a power of two: 3 gives 8 and not 4, though 2 stays 2.
  for (const auto& [length, fixed] : {std::pair(2, 2), {3, 8}, {8, 8}, {9, 16}})
    EXPECT_EQ(KerrowStreamQuick::FixLength(length), fixed);
}

TEST(NetCodec, NothingIsReadBeyondTheEnd) {
  // Behind the three bytes lie those of an earlier message.
  KerrowStreamQuick s(unhex("80 80 80 01 01 01 01 01"), 3, false, true);
  // All three bytes have their continuation bit set, so a reader that minded the buffer's size
  // instead of the length would go on into the 01 behind them. ReadUInt answers 0 and stays where
  // it was; ReadInt and ReadLong throw.
  EXPECT_EQ(s.ReadUInt(), 0u);
  EXPECT_EQ(s.Position(), 0);
  EXPECT_THROW(s.ReadInt(), OutOfRanceError);
  EXPECT_THROW(s.ReadLong(), OutOfRanceError);
  // A step past the end is ignored as a whole, not cut short. The step of 3 that follows lands
  // exactly on the end, which is allowed.
  s.AddPosition(4);
  EXPECT_EQ(s.Position(), 0);
  s.AddPosition(3);
  EXPECT_THROW(s.ReadByte(), OutOfRanceError);

  // Lengths of 5 with two bytes there, of -1, and of INT32_MIN. A string that can't be read gives
  // nullopt, not an exception.
  for (const char* text : {"0A 61 62", "01 61", "FF FF FF FF 0F"}) {
    KerrowStreamQuick string = streamOf(text);
    EXPECT_EQ(string.ReadBigString(), std::nullopt) << text;
  }
}

// What messages leave in the lists, by the layout of their one field.
TEST(NetDecoder, EveryKindOfField) {
  struct Case {
    const char *field, *bytes, *expected;
  };
  // The first int is the message's own id, 5, so its count of ints is at least 1. Take the list
  // "FF E8 04 01 00 07 02 02 61 04 02 62": kind -24, two items, one kind for all, that kind 7,
  // then the records (1, "a") and (2, "b"). Ints go to one list and strings to another, which
  // gives "5 -24 2 1 7 1 2", "a,b" and the counts 7 0 2 0.
  const Case cases[] = {
      {R"("type":-6)", "0E", "5 7 |  |  |  | 2 0 0 0"},
      {R"("type":-2)", "01", "5 1 |  |  |  | 2 0 0 0"},
      {R"("type":-3)", "FF", "5 255 |  |  |  | 2 0 0 0"},
      {R"("type":-4)", "", "5 |  |  |  | 1 0 0 0"},
      {R"("type":-5)", "FB 91", "5 -1135 |  |  |  | 2 0 0 0"},
      {R"("type":-8)", "3F 80 00 00", "5 | 1 |  |  | 1 1 0 0"},
      {R"("type":-7)", "8A 80 80 80 20", "5 |  |  | 1 5 | 1 0 0 2"},
      {R"("type":-9)", "01", "5 |  |  | 4294967295 4294967295 | 1 0 0 2"},
      {R"("type":-18)", "04 61 62", "5 |  | ab |  | 1 0 1 0"},
      {R"("type":7)", "FF FF", "5 -1 |  |  |  | 2 0 0 0"},
      {R"("type":7)", "00 07 02 02 63", "5 7 1 |  | c |  | 3 0 1 0"},
      {R"("type":7)", "00 08", "5 8 |  |  |  | 2 0 0 0"},  // of a kind that nobody described
      // Arrays.
      {R"("type":-10,"vt":-6)", "00", "5 0 |  |  |  | 2 0 0 0"},
      {R"("type":-10,"vt":-6)", "04 02 04", "5 2 1 2 |  |  |  | 4 0 0 0"},
      {R"("type":-10,"vt":7)", "04 FF FF 00 07 02 00", "5 2 -1 7 1 |  |  |  | 5 0 1 0"},
      {R"("type":-10,"vt":-11)", "04", "5 2 |  |  |  | 2 0 0 0"},  // lists of lists don't exist
      // Lists: the server's kind of list, the count, whether one kind stands for all, it, the items.
      {R"("type":-11,"vt":-6)", "FF FF", "5 -1 |  |  |  | 2 0 0 0"},
      {R"("type":-11,"vt":-6)", "FF E8 00", "5 -24 0 |  |  |  | 3 0 0 0"},
      {R"("type":-11,"vt":-6)", "FF E8 04 01 FF FA 02 04", "5 -24 2 1 -6 1 2 |  |  |  | 7 0 0 0"},
      {R"("type":-11,"vt":7)", "FF E8 04 01 00 07 02 02 61 04 02 62", "5 -24 2 1 7 1 2 |  | a,b |  | 7 0 2 0"},
      {R"("type":-11,"vt":7)", "FF E8 04 00 00 07 02 02 61 FF FF", "5 -24 2 0 7 1 -1 |  | a |  | 7 0 1 0"},
      // Maps: as before, then bits for one kind of keys and of values, and these kinds.
      {R"("type":-12,"kt":-6,"vt":-6)", "FF DF 02 03 FF FA FF FA 08 12", "5 -33 1 3 -6 -6 4 9 |  |  |  | 8 0 0 0"},
      {R"("type":-12,"kt":-18,"vt":7)", "FF DF 04 01 FF EE 02 61 00 07 02 00 02 62 F9 B5",
       "5 -33 2 1 -18 7 1 -1611 |  | a,,b |  | 8 0 3 0"},
      {R"("type":-12,"kt":-6,"vt":-6)", "FF DF 02 00 FF FA 08 FF FA 12", "5 -33 1 0 -6 4 -6 9 |  |  |  | 8 0 0 0"},
  };
  for (const Case& c : cases) {
    // Message 5 has just the field under test. Message 7, an int and a string, is there for the
    // rows that nest a record, and 8 is left out on purpose.
    const PoolFirstTypeCC schema(R"([{"mid":5,"attr":[{"name":"it",)" + std::string(c.field) +
                                 R"(}]},{"mid":7,"attr":[{"type":-6},{"type":-18}]}])");
    MessagePool pool;
    KerrowStreamQuick bytes = streamOf(c.bytes);
    // The id is handed over separately; the bytes hold the fields alone.
    MessageDecoder(&schema, pool, {.maxListLen = 20000}).Read(bytes, 5);
    EXPECT_EQ(contents(pool), c.expected) << c.field << " " << c.bytes;
    EXPECT_EQ(bytes.Rest(), 0) << c.field << " " << c.bytes;
  }

  // Quotes as tables double them, and 64 bits in one piece.
  const PoolFirstTypeCC schema(R"([{""mid"":5,""attr"":[{""type"":-7}]}])");
  MessagePool pool;
  KerrowStreamQuick bytes = streamOf("8A 80 80 80 20");
  // The same bytes as in the table, where the number gave the halves 1 and 5. Here it is one
  // entry, 1 * 2^32 + 5 = 4294967301, and the last count is 1 instead of 2.
  MessageDecoder(&schema, pool, {.maxListLen = 20000, .wholeLongs = true}).Read(bytes, 5);
  EXPECT_EQ(contents(pool), "5 |  |  | 4294967301 | 1 0 0 1");
}

// Bytes that no server of ours sends must cost neither time nor memory, and leave nothing in the lists.
TEST(NetDecoder, HostileMessages) {
  std::string nested;
  // Each pair of bytes opens a record 9 whose only field is again a record 9, so a reader that
  // calls itself for each would go 100000 deep.
  for (int i = 0; i < 100'000; ++i) nested += "00 09 ";
  struct Case {
    const char* what;
    std::string field, bytes;
  };
  // The count C0 B8 02 is 20000, just what maxListLen allows, so it isn't the limit that has to
  // catch it but the two bytes that are left.
  const Case cases[] = {
      {"a number that doesn't end", R"("type":-6)", "80 80"},
      {"a string beyond the end", R"("type":-18)", "FE FF FF FF 0F 61"},
      {"a string of negative length", R"("type":-18)", "01 61"},
      {"half a short", R"("type":-5)", "01"},
      {"half a float", R"("type":-8)", "3F 80"},
      {"more items than bytes", R"("type":-10,"vt":-6)", "C0 B8 02 02 02"},
      {"records in records in records", R"("type":9)", nested},
  };
  for (const Case& c : cases) {
    const PoolFirstTypeCC schema(R"([{"mid":5,"attr":[{"type":-6},{"type":-18},{"type":-7},)"
                                 "{" +
                                 c.field + R"(}]},{"mid":9,"attr":[{"type":9}]}])");
    MessagePool pool;
    MessageDecoder decoder(&schema, pool, {.maxListLen = 20000});
    // The bad message starts with an int, a string and a long that are fine, so by the time the
    // field under test fails, several lists have entries that must be taken back.
    KerrowStreamQuick good = streamOf("02 02 61 02 FF FF 00"), bad = streamOf("02 02 61 02 " + c.bytes);
    // No layout describes 6, so this read leaves just the id. It stands for earlier messages,
    // which a later failure must not touch.
    decoder.Read(good, 6);
    EXPECT_THROW(decoder.Read(bad, 5), Error) << c.what;
    EXPECT_EQ(contents(pool), "6 |  |  |  | 1 0 0 0") << c.what;
  }

  // A hundred million items that take no bytes.
  const PoolFirstTypeCC schema(R"([{"mid":5,"attr":[{"type":-11,"vt":7}]}])");
  MessagePool pool;
  KerrowStreamQuick empty = streamOf("FF E8 FE 83 AF 5F 01 00 07");
  // The count is 99999999, equal to the limit, so the limit lets it pass. Kind 7 has no layout
  // here, and its items add nothing after the list's header.
  MessageDecoder(&schema, pool, {.maxListLen = 99'999'999}).Read(empty, 5);
  EXPECT_EQ(contents(pool), "5 -24 99999999 1 7 |  |  |  | 5 0 0 0");
}

TEST(NetDecoder, OddFormsThatServersSend) {
  const struct {
    const char *what, *field, *bytes;
    bool compress;
    const char* pool;
  } cases[] = {
      {"a negative count", R"("type":-10,"vt":-6)", "03 0E", true, "5 -2 7 |  |  |  | 3 0 0 0"},
      {"no value, whatever the layout says of its id", R"("type":-12,"kt":-6,"vt":9)", "FF DF 02 03 FF FA F9 B5 04 0E",
       true, "5 -33 1 3 -6 -1611 2 7 |  |  |  | 8 0 0 0"},
      {"a text of full width", R"("type":-18)", "00 00 00 01 61 00 00 00 07", false, "5 7 |  | a |  | 2 0 1 0"},
      {"a long of full width", R"("type":-7)", "00 00 00 01 00 00 00 02 00 00 00 07", false,
       "5 7 |  |  | 1 2 | 2 0 0 2"},
  };
  for (const auto& c : cases) {
    // A plain int follows the field under test. Its 7 comes out right only if the odd form before
    // it took exactly its own bytes. Message -1611 gets a layout as well, to show that this id
    // means a missing value all the same: the map's key 2 is followed directly by the 7.
    const PoolFirstTypeCC schema(R"([{"mid":-1611,"attr":[{"type":-6}]},{"mid":5,"attr":[{)" + std::string(c.field) +
                                 R"(},{"type":-6}]}])");
    MessagePool pool;
    KerrowStreamQuick bytes = streamOf(c.bytes, false, c.compress);
    MessageDecoder(&schema, pool, {.maxListLen = 20000}).Read(bytes, 5);
    EXPECT_EQ(contents(pool), c.pool) << c.what;
  }
}

TEST(NetDecoder, ALongListIsSkipped) {
  std::string console;
  // Holds a reference to console, so it has to be removed before the test ends. The same object is
  // passed to add and remove.
  const LogEvent::Handler hear = [&](const std::string& text, const std::string&, LogKind) { console += text; };
  logged().add(hear);
  const PoolFirstTypeCC schema(R"([{"mid":5,"attr":[{"type":-10,"vt":-6},{"type":-6}]}])");
  MessagePool pool;
  // C2 B8 02 is 20001, one more than allowed. The count is kept but no items are read, so the next
  // byte, 0E, becomes the second field's 7.
  KerrowStreamQuick bytes = streamOf("C2 B8 02 0E");
  MessageDecoder(&schema, pool, {.maxListLen = 20000}).Read(bytes, 5);
  logged().remove(hear);
  EXPECT_EQ(contents(pool), "5 20001 7 |  |  |  | 3 0 0 0");
  EXPECT_EQ(console, "数组长度超过20000,检查下是不是协议不匹配了 正在解析 5");
}

namespace {

// The id is what stands before a Pet in the bytes, and has to match the one it is registered
// under.
struct Pet : CSMessage {
  int32_t age = 0;
  int16_t getId() const override { return 12; }
  void writing() override { write(age); }
  void reading() override { read(age); }
};

// Every kind of field that the program's own messages can have.
struct Everything : CSMessage {
  std::shared_ptr<Pet> one, none;
  std::vector<std::shared_ptr<Pet>> array, list;
  std::vector<int64_t> longs, noLongs;
  std::vector<int32_t> ints;
  OrderedMap<int32_t, int32_t> numbers;
  OrderedMap<int32_t, uint8_t> bytes;
  OrderedMap<std::string, std::string> names;
  std::string ascii;

  // The bytes carry no field names, so writing and reading must go through the fields in the same
  // order and with matching calls.
  void writing() override {
    write(one), write(none);
    writeArray(array), writeList(list), writeList(longs), writeList(noLongs), writeArray(ints);
    writeDic(&numbers), writeDic(&bytes), writeDic(&names);
    // A null pointer says nothing about keys and values, so the types are spelled out. What it
    // writes is read back as a missing map.
    writeDic<int32_t, int32_t>(nullptr);
    writeStringAsc(ascii);
  }
  void reading() override {
    read(one), read(none);
    readArray(array), readList(list), readList(longs), readList(noLongs), readArray(ints);
    readDic(numbers), readDic(bytes), readDic(names);
    OrderedMap<int32_t, int32_t> missing{{1, 1}};
    readDic(missing);
    EXPECT_EQ(missing.size(), 1u);  // what was there stays
    readStringAsc(ascii);
  }
};

struct PetsByName : CSMessage {
  OrderedMap<std::string, std::shared_ptr<Pet>> pets;
  void reading() override { readDic(pets); }
};

}  // namespace

TEST(NetMessages, ReadersPassOverWhatTheyCannotTake) {
  // Lifts the readers and writers into public view. They are called without an object and work on
  // the shared streams of SocketUtils.
  struct Odd : CSMessage {
    using CSMessage::readDic, CSMessage::readList, CSMessage::readMsgTemplateList, CSMessage::write,
        CSMessage::writeList;
  };
  CSMessagePool::Inst().F_RegisterBean<Pet>(12);
  // A reference, so that each assignment below replaces the stream from which the readers take
  // their bytes.
  KerrowStreamQuick& in = SocketUtils::ReadProtoStreamBuffer;
  std::vector<std::shared_ptr<Pet>> pets;
  in = streamOf("06 FF FF 00 63 00 0C 06");
  Odd::readMsgTemplateList(pets);
  // Three entries arrive: a missing one, one of the unregistered kind 99, and a Pet. Two are kept,
  // and the Pet is the second.
  ASSERT_EQ(pets.size(), 2u);
  EXPECT_EQ(pets[1]->age, 3);

  in = streamOf("FF FF FF E8 00");
  // FF FF stands for no list, and the reader returns false. The second call finds a list of no
  // items and returns true, but what pets held before is still there.
  EXPECT_FALSE(Odd::readList(pets));
  EXPECT_TRUE(Odd::readList(pets));
  EXPECT_EQ(pets.size(), 2u);

  OrderedMap<int32_t, std::shared_ptr<Pet>> byNumber;
  in = streamOf("FF DF 04 01 FF FA 02 00 63 04 00 0C 06");
  Odd::readDic(byNumber);
  // Key 1 has a value of the unregistered kind 99 and is left out; reading goes on with key 2, a
  // Pet.
  EXPECT_TRUE(byNumber.size() == 1 && byNumber.contains(2));

  OrderedMap<int32_t, int32_t> numbers;
  in = streamOf("FF DF C2 9A 0C 03 FF FA FF FA 02 02");  // 100001 of them
  Odd::readDic(numbers);
  EXPECT_TRUE(numbers.empty());

  SocketUtils::WriteProtoStreamBuffer.Reset();
  Odd::write("ab");
  EXPECT_EQ(hex(SocketUtils::WriteProtoStreamBuffer.content()), "04 61 62");

  SocketUtils::WriteProtoStreamBuffer.Reset();
  Odd::writeList(std::vector{std::make_shared<Pet>(), std::shared_ptr<Pet>()});
  EXPECT_EQ(hex(SocketUtils::WriteProtoStreamBuffer.content()), "FF E8 04 01 00 0C 00 FF FF");
}

TEST(NetMessages, OwnMessagesWriteWhatTheyRead) {
  CSMessagePool& pool = CSMessagePool::Inst();
  std::string heard;
  pool.F_RegisterBean<Pet>(12);
  // Runs at HandleReceived, not at Receive, so the lines it adds to heard show which messages got
  // through.
  pool.F_Register<Everything>(11, [&](CSMessage& message) {
    const auto& m = dynamic_cast<Everything&>(message);
    heard += "one " + toText(m.one->age) + " array " + toText(m.array[1]->age) + " list " + toText(m.list[2]->age) +
             " longs " + listed(m.longs) + " ints " + listed(m.ints) + " names " + *m.names.find("b") + m.ascii;
    EXPECT_FALSE(m.none);
    EXPECT_EQ(*m.numbers.find(4), 9);
    EXPECT_EQ(*m.bytes.find(1), 255);
  });
  pool.F_Register<Pet>(11, [](CSMessage&) { ADD_FAILURE() << "the first registration stays"; });

  const auto pet = [](int32_t age) {
    auto one = std::make_shared<Pet>();
    one->age = age;
    return one;
  };
  Everything all;
  all.one = pet(3);
  all.array = {nullptr, pet(4)};
  all.list = {pet(5), pet(6), pet(7)};
  all.longs = {int64_t(1) << 60, -1};
  all.ints = {1, 2};
  all.numbers = {{4, 9}};
  all.bytes = {{1, 255}};
  all.names = {{"a", ""}, {"b", "中"}};
  all.ascii = "!";
  KerrowStreamQuick& out = SocketUtils::WriteProtoStreamBuffer;
  out.Reset();
  all.writing();
  // A copy, because the shared stream is reset and written again further down.
  Bytes bytes = out.ToByteArray();
  const int32_t length = int32_t(bytes.size());
  const auto receive = [&](int32_t size) {
    KerrowStreamQuick in(bytes, size, false, true);
    pool.Receive(11, in);
    return in.Rest();
  };
  EXPECT_EQ(receive(length), 0);
  // Every shorter length must fail, whichever field the cut falls in.
  for (int32_t cut = 0; cut < length; ++cut) EXPECT_THROW(receive(cut), Error) << cut;
  pool.HandleReceived();
  // heard is appended to, so a cut message that had been queued after all would show up here as a
  // second text.
  EXPECT_EQ(heard, "one 3 array 4 list 7 longs 1152921504606846976 -1 ints 1 2 names 中!");

  out.Reset();
  ProtoBridge::WriteInt(7);
  ProtoBridge::WriteShort(-1135);
  ProtoBridge::WriteBigString("ab");
  EXPECT_EQ(hex(out.content()), "0E FB 91 04 61 62");

  // A map whose values may be missing, and one of an unknown kind.
  pool.F_Register<PetsByName>(13, [&](CSMessage& message) {
    const auto& pets = dynamic_cast<PetsByName&>(message).pets;
    heard = toText(pets.size()) + " " + toText((*pets.find("a"))->age) + (*pets.find("b") ? "?" : " none");
  });
  // Key "a" has a Pet of age 3. Key "b" has -1611 where its value's kind would be, so it is in the
  // map with a null pointer and the size is 2.
  KerrowStreamQuick good = streamOf("FF DF 04 01 FF EE 02 61 00 0C 06 02 62 F9 B5");
  pool.Receive(13, good);
  pool.HandleReceived();
  EXPECT_EQ(heard, "2 3 none");
  KerrowStreamQuick unknown = streamOf("FF DF 02 01 FF EE 02 61 00 63 06");
  EXPECT_THROW(pool.Receive(13, unknown), BadData);

  // Registrations belong to the whole process. Once its class is gone, an id counts as one for the
  // scripts again.
  for (const int16_t id : {11, 12, 13}) pool.F_Unregister(id);
  EXPECT_TRUE(PoolMessageManage::IsLuaMessage(11));
}
