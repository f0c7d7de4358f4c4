/*
 * Checks the JSON reader and writer against each other: text is decoded, encoded again and
 * compared, since the reader accepts much that is not strict JSON. A failed decode leaves its
 * position and a snippet behind for the calls that follow, so these have to be asked before the
 * next decode. The writer answers nullopt when a value cannot be written.
 */
#include <gtest/gtest.h>

#include "shelf/core/VrnJson.h"

using namespace client;

TEST(VrnJson, ReadsLeniently) {
  // What comes out is told by writing it again; the place is that of the failure.
  struct Case {
    // A null again means that the value is not written out and compared; failedAt stays -1 where
    // decoding succeeds.
    std::string text;
    const char* again;
    int32_t failedAt = -1;
  };
  const Case cases[] = {
      {"  42 ", "42"},
      {"true x", "true"},
      {"[1 2]", "[1, 2]"},
      {"[1,,2,]", "[1, 2]"},
      {R"({"b":1,"a":[null,false],"b":-1.5e3})", R"({"b":-1500, "a":[null, false]})"},
      {R"("\"\\\/\n\u00e9\q-é")", R"("\"\\/\n&#x00e9;-\u00e9")"},
      {"\"😀\"", R"("\ud83d\ude00")"},
      {"0.1", "0.1"},
      {std::string(128, '[') + std::string(128, ']'), nullptr},
      {"", "null", 0},
      {"}", "null", 0},
      {R"({"a":})", "null", 5},
      {R"("\u123)", "null", 3},
      {R"("é)", "null", 2},
      {"nul", "null", 0},
      {std::string(100000, '['), "null", 128},
      {std::string(100000, '{'), "null", 100000},
      {R"({5b":1})", R"({"b":1})"},
  };
  for (const Case& c : cases) {
    const Value value = VrnJson::JsonDecode(c.text);
    const std::string name = c.text.substr(0, 40);
    EXPECT_EQ(VrnJson::GetLastErrorIndex(), c.failedAt) << name;
    EXPECT_EQ(VrnJson::LastDecodeSuccessful(), c.failedAt < 0) << name;
    if (c.again) EXPECT_EQ(VrnJson::JsonEncode(value), c.again) << name;
  }
  // The failure is at the question mark, index 14. The snippet runs from 5 characters before it to
  // 15 after it.
  VrnJson::JsonDecode(R"(["0123456789",?"abcdefghijklmnopqrst"])");
  EXPECT_EQ(VrnJson::GetLastErrorSnippet(), R"(789",?"abcdefghijklmn)");
  // A malformed number throws instead of setting the error position, and leaves no snippet.
  EXPECT_THROW(VrnJson::JsonDecode("[--1]"), BadData);
  EXPECT_EQ(VrnJson::GetLastErrorSnippet(), "");
}

TEST(VrnJson, WritesWhatJsonCanHold) {
  const auto texts = std::make_shared<VrnJson::TextTable>();
  texts->set("a", "/\x7f");
  // The product overflows to infinity, which JSON cannot hold, so it is written as null like the
  // empty value.
  EXPECT_EQ(VrnJson::JsonEncode(ValueList{7u, texts, {}, 1e300 * 1e10}), R"([7, {"a":"/\u007f"}, null, null])");

  const auto table = std::make_shared<VrnJson::Table>();
  table->set("deep", ValueList{ValueList{Vec3(1)}});
  // One value that cannot be written, however deep, makes the whole result nullopt.
  EXPECT_EQ(VrnJson::JsonEncode(table), std::nullopt);
  // The table now contains itself, and the writer has to refuse it instead of descending forever.
  // Clearing it afterwards breaks the cycle of shared pointers, which would otherwise never be
  // freed.
  table->set("deep", table);
  EXPECT_EQ(VrnJson::JsonEncode(table), std::nullopt);
  table->clear();

  std::string builder = "x = ";
  EXPECT_TRUE(VrnJson::SerializeObjectOrArray(ValueList{}, builder));
  // A bare number is refused and leaves the text as it was.
  EXPECT_FALSE(VrnJson::SerializeObjectOrArray(5, builder));
  EXPECT_EQ(builder, "x = []");
}
