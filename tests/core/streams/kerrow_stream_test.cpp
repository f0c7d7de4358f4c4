/*
 * Tests a binary stream that either reads or writes, in little-endian or big-endian order.
 * Expected bytes are given as hex text: `reader` turns such text into a reading stream, and
 * `written` runs a function on a writing stream and returns its bytes as text. A table covers the
 * forms in both directions; the other tests cover damaged text, false counts, positions, nesting,
 * closing, packing, saving and moving. Reading a number too far gives zeros, while raw bytes that
 * are not there throw.
 */
#include <gtest/gtest.h>

#include <functional>
#include <limits>

#include "core/streams/KerrowStream.h"
#include "platform/base/pack.h"
#include "platform/io/file.h"
#include "shelf/core/KerrowStream_Unuse.h"

using namespace client;

namespace {

// "01 00 C3 A9" as bytes.
Bytes bytes(const std::string& hex) {
  Bytes out;
  for (size_t i = 0; i < hex.size(); i += 3) out.push_back(uint8_t(std::stoi(hex.substr(i, 2), nullptr, 16)));
  return out;
}
std::string hex(ByteView bytes) {
  std::string out;
  char two[4];
  for (const uint8_t b : bytes) {
    std::snprintf(two, sizeof two, "%02X ", b);
    out += two;
  }
  if (!out.empty()) out.pop_back();
  return out;
}
KerrowStream reader(const std::string& hex, std::string_view endian = "littleEndian") {
  return KerrowStream(bytes(hex), true, endian);
}
std::string written(const std::function<void(KerrowStream&)>& write, std::string_view endian = "littleEndian") {
  KerrowStream out({}, false, endian);
  write(out);
  return hex(out.GetBuffer());
}
// Gives the message as a string of its own, because `e` ends with the handler. An exception of
// another type is not caught and fails the test.
template <class E>
std::string errorOf(const std::function<void()>& f) {
  try {
    f();
  } catch (const E& e) {
    return e.what();
  }
  return "no error";
}

}  // namespace

// Every form in both byte orders, from its bytes and back to them.
TEST(KerrowStream, ReadsAndWritesTheForms) {
  // `little` and `big` show one value in both orders. `read` checks the value itself, which
  // differs from the written one where writing cuts or replaces.
  struct Case {
    std::string little, big;
    std::function<void(KerrowStream&)> write;
    std::function<bool(KerrowStream&)> read;
  };
  // Integers too wide for their form lose the upper bits: 0x1234 is stored as 34. A quaternion is
  // stored as x, y, z, w although `Quat` takes w first. ASCII text puts one question mark for é
  // but two for the emoji, which is two UTF-16 units, so the count is 4. `ReadLine` returns
  // nothing and does not move, so the line is read with `ReadString`, its newline included.
  // `KerrowLong(1, 2)` has 1 as its lower half and 2 as its upper; big-endian order puts the upper
  // half first.
  const Case cases[] = {
      {"FF", "FF", [](auto& s) { s.WriteOneByte(255); }, [](auto& s) { return s.ReadOneByte() == 255; }},
      {"34", "34", [](auto& s) { s.WriteOneByteByInt(0x1234); }, [](auto& s) { return s.ReadOneByte() == 0x34; }},
      {"01", "01", [](auto& s) { s.WriteBool(true); }, [](auto& s) { return s.ReadBool(); }},
      {"FE FF", "FF FE", [](auto& s) { s.WriteShort(-2); }, [](auto& s) { return s.ReadShort() == -2; }},
      {"FE FF", "FF FE", [](auto& s) { s.WriteShortByInt(0x1FFFE); }, [](auto& s) { return s.ReadUShort() == 0xFFFE; }},
      {"01 00 00 00", "00 00 00 01", [](auto& s) { s.WriteInt(1); }, [](auto& s) { return s.ReadInt() == 1; }},
      {"44 33 22 FF", "FF 22 33 44", [](auto& s) { s.WriteColor(0xFF223344); },
       [](auto& s) { return s.ReadColor() == 0xFF223344; }},
      {"00 00 80 3F", "3F 80 00 00", [](auto& s) { s.WriteFloat(1); }, [](auto& s) { return s.ReadFloat() == 1; }},
      {"00 00 00 00 00 00 F0 3F", "3F F0 00 00 00 00 00 00", [](auto& s) { s.WriteDouble(1); },
       [](auto& s) { return s.ReadDouble() == 1; }},
      {"00 00 80 3F 00 00 00 40", "3F 80 00 00 40 00 00 00", [](auto& s) { s.WriteVector2(Vec2(1, 2)); },
       [](auto& s) { return s.ReadPoint() == Vec2(1, 2); }},
      {"00 00 80 3F 00 00 00 40 00 00 40 40", "3F 80 00 00 40 00 00 00 40 40 00 00",
       [](auto& s) { s.WriteVector3(Vec3(1, 2, 3)); }, [](auto& s) { return s.ReadVector3() == Vec3(1, 2, 3); }},
      {"00 00 80 3F 00 00 00 40 00 00 40 40 00 00 80 40", "3F 80 00 00 40 00 00 00 40 40 00 00 40 80 00 00",
       [](auto& s) { s.WriteQuaternion(Quat(4, 1, 2, 3)); },
       [](auto& s) { return s.ReadQuaternion() == Quat(4, 1, 2, 3); }},
      {"00 00 80 3F 00 00 00 40 00 00 40 40 00 00 80 40", "3F 80 00 00 40 00 00 00 40 40 00 00 40 80 00 00",
       [](auto& s) {
         s.WriteRect({1, 2, 3, 4});
       },
       [](auto& s) {
         return s.ReadRect() == Rect{1, 2, 3, 4};
       }},
      {"00 00 80 3F 00 00 00 40 00 00 40 40 00 00 80 40", "3F 80 00 00 40 00 00 00 40 40 00 00 40 80 00 00",
       [](auto& s) {
         s.WriteCorvaColor({1, 2, 3, 4});
       },
       [](auto& s) {
         return s.ReadCorvaColor() == Color{1, 2, 3, 4};
       }},
      {"02 00 C3 A9", "00 02 C3 A9", [](auto& s) { s.WriteString("é"); },
       [](auto& s) { return s.ReadString() == "é"; }},
      {"00 00", "00 00", [](auto& s) { s.WriteString(""); }, [](auto& s) { return s.ReadString().empty(); }},
      {"03 00 00 00 E4 BD A0", "00 00 00 03 E4 BD A0", [](auto& s) { s.WriteBigString("你"); },
       [](auto& s) { return s.ReadBigString() == "你"; }},
      {"04 00 61 3F 3F 3F", "00 04 61 3F 3F 3F", [](auto& s) { s.WriteASCIIString("aé😀"); },
       [](auto& s) { return s.ReadASCIIString() == "a???"; }},
      {"02 00 00 00 01 00 00 00", "00 00 00 02 00 00 00 01", [](auto& s) { s.WriteKerrowLong(KerrowLong(1, 2)); },
       [](auto& s) { return s.ReadKerrowLong().ToLong() == 0x200000001; }},
      {"61 62", "61 62", [](auto& s) { s.WriteMultiBytes("ab"); }, [](auto& s) { return s.ReadMultiBytes(2) == "ab"; }},
      {"03 00 61 62 0A", "00 03 61 62 0A", [](auto& s) { s.WriteLine("ab"); },
       [](auto& s) { return s.ReadLine().empty() && s.GetOffset() == 0 && s.ReadString() == "ab\n"; }},
      {"02 00 01 00 61 00 00", "00 02 00 01 61 00 00",
       [](auto& s) {
         s.WriteVectorString(std::vector<std::string>{"a", ""});
       },
       [](auto& s) {
         return s.ReadVectorString() == std::vector<std::string>{"a", ""};
       }},
      {"02 00 01 00 00 00 FF FF FF FF", "00 02 00 00 00 01 FF FF FF FF",
       [](auto& s) {
         s.WriteVectorInt(std::vector{1, -1});
       },
       [](auto& s) {
         return s.ReadArrayInt() == std::vector{1, -1};
       }},
      {"01 00 00 00 80 3F", "00 01 3F 80 00 00", [](auto& s) { s.WriteArrayFloat(std::vector{1.f}); },
       [](auto& s) { return s.ReadVectorfloat() == std::vector{1.f}; }},
      {"01 00 00 00 80 3F 00 00 00 40", "00 01 3F 80 00 00 40 00 00 00",
       [](auto& s) { s.WriteArrayVec2(std::vector{Vec2(1, 2)}); },
       [](auto& s) { return s.ReadArrayVec2() == std::vector{Vec2(1, 2)}; }},
  };
  for (const Case& c : cases) {
    EXPECT_EQ(written(c.write), c.little);
    EXPECT_EQ(written(c.write, "bigEndian"), c.big);
    // The name of the order is case-sensitive: `BigEndian` reads the little form.
    for (auto [form, endian] : {std::pair(c.little, "littleEndian"), {c.big, "bigEndian"}, {c.little, "BigEndian"}}) {
      KerrowStream in = reader(form, endian);
      EXPECT_TRUE(c.read(in)) << form;
      // A form must be used up to its last byte, or whatever follows it in a stream would be
      // misread.
      EXPECT_EQ(in.GetRest(), 0u) << form;
      EXPECT_FALSE(in.Overrun());
    }
  }
}

TEST(KerrowStream, DecodesDamagedTextsWithoutRunningOver) {
  // The byte count in front must hold even when the text is damaged. C0 C1 gives 1 because the low
  // bits are joined without a look at the kind of the second byte: 0 * 64 + 1. The six-byte form
  // would be 0x4000000, past the last Unicode character, and becomes one replacement character.
  const std::pair<const char*, const char*> cases[] = {
      {"04 00 F0 9F 98 80", "😀"},
      {"06 00 ED A0 BD ED B8 80", "😀"},  // two surrogates as characters
      {"04 00 ED A0 BD 41",
       "\xEF\xBF\xBD"
       "A"},              // one alone
      {"01 00 A9", "©"},  // no character begins with it
      {"02 00 C0 C1", "\x01"},
      {"02 00 41 E4", "A\xEF\xBF\xBD"},  // cut short: must not take the next bytes
      {"06 00 FC 84 80 80 80 80", "\xEF\xBF\xBD"},
  };
  for (auto [form, text] : cases) {
    // BD A0 would complete the E4 of the cut text to a valid character, so a decoder that ran on
    // would return another text and leave fewer bytes.
    KerrowStream in = reader(form + std::string(" BD A0"));
    EXPECT_EQ(in.ReadString(), text) << form;
    EXPECT_EQ(in.GetRest(), 2u) << form;
  }
}

TEST(KerrowStream, KeepsItsMode) {
  KerrowStream in = reader("01 00"), out;
  uint8_t some[4] = {};
  EXPECT_EQ(errorOf<IOErrorUnAllowRead>([&] { out.ReadInt(); }), "Stream only can Write!");
  EXPECT_EQ(errorOf<IOErrorUnAllowWrite>([&] { in.WriteInt(1); }), "Stream only can Read!");
  EXPECT_THROW(out.ReadString(), IOErrorUnAllowRead);
  EXPECT_THROW(out.ReadStream(), IOErrorUnAllowRead);
  EXPECT_THROW(out.Read(some), IOErrorUnAllowRead);
  EXPECT_THROW(out.Read(some, 0), IOErrorUnAllowRead);
  // The mode is checked before the length, which is too great for `some`.
  EXPECT_THROW(out.ReadWithLen(some, 5), IOErrorUnAllowRead);
  EXPECT_THROW(in.WriteString(""), IOErrorUnAllowWrite);
  // With no room in the target the result is -1, and the mode does not matter.
  EXPECT_EQ(out.Read({}), -1);
  EXPECT_EQ(in.Length(), 2u);
  EXPECT_EQ(out.Length(), 0u);
}

TEST(KerrowStream, NeverReadsPastItsEnd) {
  KerrowStream in = reader("01 02");
  // Two of four bytes are there; the upper ones count as 0, and `Overrun` remembers it.
  EXPECT_EQ(in.ReadInt(), 0x0201);
  EXPECT_EQ(in.GetRest(), 0u);
  EXPECT_TRUE(in.Overrun());
  EXPECT_EQ(in.ReadVector3(), Vec3(0));
  EXPECT_EQ(in.ReadString(), "");

  // Counts that promise more than follows, or are negative: as int32 5, -1 and 0x7FFFFFFF, as
  // int16 -2.
  const char* const lies[] = {"05 00 00 00 61 62 63 64", "FF FF FF FF 61", "FF FF FF 7F 61", "FE FF 61 62 63"};
  const std::function<void(KerrowStream&)> reads[] = {
      [](auto& s) { s.ReadString(); },     [](auto& s) { s.ReadBigString(); },    [](auto& s) { s.ReadASCIIString(); },
      [](auto& s) { s.ReadStream(); },     [](auto& s) { s.ReadBytes(); },        [](auto& s) { s.ReadArrayInt(); },
      [](auto& s) { s.ReadArrayFloat(); }, [](auto& s) { s.ReadVectorString(); }, [](auto& s) { s.ReadVectorVec3(); },
  };
  for (const char* lie : lies)
    for (const auto& read : reads) {
      KerrowStream s = reader(lie);
      try {
        read(s);
      } catch (const OutOfRanceError&) {
        // Either outcome is allowed, but an error must come early. The string list can get to 6:
        // count 5, an empty text, then a length of 0x6261 with two bytes left.
        EXPECT_LE(s.GetOffset(), 6);
      }
    }
  EXPECT_EQ(errorOf<OutOfRanceError>([] { reader("05 00 00 00 61 62 63 64").ReadBigString(); }),
            "读取字节超出流限制超出允许的范围");
  KerrowStream cut = reader("03 00 01 00 00 00 02");
  // The second number has one byte and the third none; missing bytes are 0, and the count of 3 is
  // kept.
  EXPECT_EQ(cut.ReadVectorInt(), (std::vector{1, 2, 0}));
  EXPECT_TRUE(cut.Overrun());
  KerrowStream none = reader("FF FF 01");
  EXPECT_TRUE(none.ReadVectorInt().empty());
  EXPECT_EQ(none.GetOffset(), 2);
}

TEST(KerrowStream, ReadsRawBytes) {
  KerrowStream in = reader("01 02 03 04");
  uint8_t to[10] = {};
  // More than the 4 bytes left, or a negative length, throws; more than the 10 bytes of the target
  // returns -1.
  EXPECT_THROW(in.ReadWithLen(to, 5), OutOfRanceError);
  EXPECT_THROW(in.ReadWithLen(to, -1), OutOfRanceError);
  EXPECT_EQ(in.ReadWithLen(to, 11), -1);
  EXPECT_EQ(in.Read(to, 0), -1);
  // With a negative length `Read` takes what is left, here 4.
  EXPECT_EQ(in.Read(to, -2), 4);
  EXPECT_EQ(to[3], 4);
  // Both positions lie outside the data and are ignored.
  in.Seek(5);
  in.Seek(-1);
  EXPECT_EQ(in.GetOffset(), 4);
  in.Seek(1);
  EXPECT_EQ(hex(in.ReadView(2)), "02 03");
  EXPECT_EQ(in.GetRest(), 1u);
}

TEST(KerrowStream, WritesOverWhatLiesAtThePosition) {
  KerrowStream out;
  out.WriteInt(1);
  out.Seek(2);
  // Covers the last two bytes and adds two, so the length becomes 6, not 8.
  out.WriteInt(-1);
  EXPECT_EQ(hex(out.GetBuffer()), "01 00 FF FF FF FF");
  out.Reset();
  out.WriteWithLen("abc", 2);
  EXPECT_EQ(hex(out.PopBuffer()), "61 62");
  EXPECT_TRUE(out.IsInvalild());
}

TEST(KerrowStream, RefusesWhatItsCountsCannotHold) {
  KerrowStream out;
  // Counts are signed 16-bit numbers, so 32767 is the limit.
  EXPECT_THROW(out.WriteString(std::string(32768, 'a')), OutOfRanceError);
  EXPECT_THROW(out.WriteVectorInt(std::vector<int32_t>(32768)), OutOfRanceError);
  // The text that is too long comes second, yet nothing of the first stays: the list is refused as
  // a whole.
  EXPECT_THROW(out.WriteVectorString(std::vector<std::string>{"a", std::string(32768, 'a')}), OutOfRanceError);
  EXPECT_EQ(out.Length(), 0u);
  out.WriteString(std::string(32767, 'a'));
  EXPECT_EQ(KerrowStream(out.PopBuffer()).ReadString().size(), 32767u);
}

TEST(KerrowStream, NestsStreams) {
  KerrowStream inner({}, false, "bigEndian");
  inner.WriteShort(1);
  inner.Seek(0);
  // `WriteBytes` leaves the position of `inner` alone and `WriteStream` moves it to the end; both
  // put an int32 length in front. `s.CopyTo(inner)` appends the bytes of `inner` to `s`, without a
  // length.
  const auto both = [&](KerrowStream& s) {
    s.WriteBytes(inner);
    EXPECT_EQ(inner.GetOffset(), 0);
    s.WriteStream(inner);
    EXPECT_EQ(inner.GetOffset(), 2);
    s.CopyTo(inner);
  };
  EXPECT_EQ(written(both, "bigEndian"), "00 00 00 02 00 01 00 00 00 02 00 01 00 01");
  KerrowStream outer = reader("00 00 00 02 01 00 00 00 00 00 09", "bigEndian");
  KerrowStream in = outer.ReadStream();
  // The nested stream is little-endian again: 01 00 gives 1, while in the outer order it would be
  // 256.
  EXPECT_EQ(in.ReadShort(), 1);
  EXPECT_EQ(outer.ReadBytes().Length(), 0u);
  EXPECT_EQ(outer.ReadOneByte(), 9);
}

TEST(KerrowStream, ClosedItReadsNothingAndIgnoresWrites) {
  KerrowStream in = reader("01 02 03 04 05 06 07 08"), out;
  in.Close();
  out.Close();
  // Once closed, signed numbers and floats give -1, unsigned ones 0.
  EXPECT_EQ(in.ReadInt(), -1);
  EXPECT_EQ(in.ReadFloat(), -1);
  EXPECT_EQ(in.ReadUInt(), 0u);
  EXPECT_EQ(in.ReadVector2(), Vec2(-1));
  EXPECT_EQ(in.ReadString(), "");
  EXPECT_TRUE(in.ReadArrayInt().empty());
  // The two differ on a closed stream: what `ReadStream` gives is still valid, what `ReadBytes`
  // gives is not.
  EXPECT_FALSE(in.ReadStream().IsInvalild());
  EXPECT_TRUE(in.ReadBytes().IsInvalild());
  uint8_t to[2];
  EXPECT_EQ(in.Read(to, 0), -1);
  EXPECT_THROW(in.Read(to, 1), OutOfRanceError);
  EXPECT_EQ(in.Length() + in.GetRest() + uint32_t(in.GetOffset()), 0u);
  out.WriteInt(1);
  out.WriteString("a");
  EXPECT_EQ(out.Length(), 0u);
}

TEST(KerrowStream, PacksAndUnpacks) {
  // "aaaaaaaaaa" as other programs pack it.
  const std::string packed = "78 9C 4B 4C 84 01 00 14 E1 03 CB";
  for (const char* name : {"zlib", ""}) {
    KerrowStream in = reader(packed);
    // Unpacking takes the whole buffer, whatever the position, and sets the position to 0.
    in.Seek(3);
    in.UncompressFromFunctionNameNew(name);
    EXPECT_EQ(in.GetOffset(), 0);
    EXPECT_EQ(in.ReadMultiBytes(10), "aaaaaaaaaa");
  }
  KerrowStream out;
  out.WriteMultiBytes("aaaaaaaaaa");
  out.CompressToZip();
  EXPECT_EQ(hex(out.GetBuffer()), packed);
  out.UncompressFromZip();
  out.CompressFromFunctionNameNew("deflate");
  // `deflate` leaves out two header bytes and four checksum bytes: 11 - 6 = 5.
  EXPECT_EQ(hex(out.GetBuffer()), "4B 4C 84 01 00");
  EXPECT_EQ(out.GetOffset(), 5);
  out.UncompressFromFunctionNameNew("deflate");
  EXPECT_EQ(out.Length(), 10u);

  // Cut short at any byte, or changed: an error, and the stream keeps what it had.
  const Bytes whole = bytes(packed);
  // Sizes 1 to 10 lack at least the last checksum byte. An empty stream is no error and is tried
  // below.
  for (size_t size = 1; size < whole.size(); ++size) {
    KerrowStream in(Bytes(whole.begin(), whole.begin() + ptrdiff_t(size)));
    EXPECT_THROW(in.UncompressFromZip(), BadData) << size;
    EXPECT_EQ(in.Length(), size);
  }
  KerrowStream none = reader("");
  none.UncompressFromZip();
  EXPECT_EQ(none.Length(), 0u);
}

TEST(KerrowStream, SavesToAFile) {
  const std::string folder = testing::TempDir() + "kerrow_stream/", path = folder + "a/b.bytes";
  deleteFolder(folder);
  KerrowStream out;
  out.WriteInt(7);
  out.Seek(0);
  // With true it reports success but writes no file.
  EXPECT_TRUE(out.SaveTo(path, true));
  EXPECT_FALSE(fileExists(path));
  EXPECT_TRUE(out.SaveTo(path));
  // The position was set to 0 before saving, yet all four bytes are in the file.
  EXPECT_EQ(KerrowStream(readFile(path)).ReadInt(), 7);
  // `path` is a file, so nothing can be created below it.
  EXPECT_FALSE(out.SaveTo(path + "/c"));
  out.SaveToCompressed(path + "z");
  KerrowStream packed(readFile(path + "z"));
  packed.UncompressFromZip();
  EXPECT_EQ(packed.ReadInt(), 7);
  out.Close();
  EXPECT_FALSE(out.SaveTo(path));
  EXPECT_EQ(fileSize(path), 4);
  deleteFolder(folder);
}

// The other stream writes the same, but is stricter at the end of its data and packs without a header.
TEST(KerrowStream_Unuse, DiffersWhereItMust) {
  KerrowStream_Unuse out({}, false);
  out.WriteOneByteByInt(1);
  out.WriteOneByte(2);
  out.WriteVector2(Vec2(1, 2));
  out.WriteString("é");
  // An int as one byte takes four bytes here, which makes 4 + 1 + 8 + 4 = 17.
  EXPECT_EQ(hex(out.GetBuffer()), "01 00 00 00 02 00 00 80 3F 00 00 00 40 02 00 C3 A9");
  EXPECT_THROW(out.ReadInt(), IOErrorUnAllowRead);
  out.CompressFromFunctionNameNew("zlib");
  EXPECT_EQ(inflate(out.GetBuffer(), Packing::Raw).size(), 17u);
  out.UncompressFromFunctionNameNew("zlib");

  KerrowStream_Unuse in(out.PopBuffer(), true);
  in.Seek(4);
  // `Seek` did not move this stream, so the next five bytes are the int and the byte behind it.
  EXPECT_EQ(in.GetOffset(), 0);
  uint8_t five[5];
  EXPECT_EQ(in.Read(five), 5);
  EXPECT_EQ(in.ReadVector2(), Vec2(1, 2));
  EXPECT_EQ(in.ReadString(), "é");
  // At the end this throws, where `KerrowStream` gives 0 and sets `Overrun`.
  EXPECT_THROW(in.ReadInt(), OutOfRanceError);
  EXPECT_THROW(in.Read(five), OutOfRanceError);
  // A lone A9 is replaced; `KerrowStream` makes © of it.
  EXPECT_EQ(KerrowStream_Unuse(bytes("01 00 A9"), true).ReadString(), "\xEF\xBF\xBD");
  EXPECT_THROW(KerrowStream_Unuse(bytes("01 00 00 00"), true).ReadKerrowLong(), OutOfRanceError);
}

TEST(KerrowStream, MovesWithItsPosition) {
  KerrowStream in = reader("01 02 03");
  in.ReadOneByte();
  KerrowStream moved = std::move(in);
  EXPECT_EQ(moved.ReadOneByte(), 2);
  // The old stream loses its buffer and then reads like a closed one.
  EXPECT_TRUE(in.IsInvalild());
  EXPECT_EQ(in.ReadInt(), -1);
  const Bytes lent = bytes("07 08");
  KerrowStream over = KerrowStream::Over(lent);
  EXPECT_EQ(over.ReadUShort(), 0x0807);
  EXPECT_EQ(over.PopBuffer(), lent);
}
