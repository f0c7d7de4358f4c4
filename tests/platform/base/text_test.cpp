/*
 * Checks the text helpers and the insertion-ordered map against small literal cases. Text is kept
 * as UTF-8, while lengths and positions count UTF-16 units. Damaged input turns into U+FFFD marks
 * instead of failing. The map test is one long sequence in which every step relies on the entries
 * that the steps before it left.
 */
#include "platform/base/text.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "platform/base/error.h"
#include "platform/base/ordered_map.h"

using namespace platform;
using Pieces = std::vector<std::string>;

TEST(Text, Encodings) {
  const std::string text = "a\u00e9\u4e2d\U0001F600";
  EXPECT_EQ(toUtf16(text), u"a\u00e9\u4e2d\U0001F600");
  EXPECT_EQ(toUtf8(toUtf16(text)), text);
  // Three characters of one unit each and an emoji that takes a surrogate pair: 3 + 2 = 5.
  EXPECT_EQ(utf16Length(text), 5u);
  EXPECT_EQ(utf16Substring(text, 1, 3), "\u00e9\u4e2d");
  EXPECT_EQ(utf16Substring(text, 9, 3), "");
  EXPECT_EQ(utf16Substring(text, 2, 4), "\u4e2d\U0001F600") << "nothing is cut in two";
  // Unit 4 is the second half of the emoji, which begins at unit 3, so nothing is left to return.
  EXPECT_EQ(utf16Substring(text, 4), "");
  const char16_t half[] = {'a', 0xD83D, 'b'};
  EXPECT_EQ(toUtf8(std::u16string_view(half, 3)), "a\uFFFDb");

  // A cut but valid beginning gives one mark, as E4 B8 does. Bytes that cannot begin or continue a
  // character give one mark each, so C0 AF gives two.
  struct Case {
    std::string damaged, wanted;
  } cases[] = {
      {"a\xFFz", "a\uFFFDz"},                            // no first byte
      {"\xE4\xB8", "\uFFFD"},                            // cut short
      {"\xE4\xB8z", "\uFFFDz"},                          // the next character survives
      {"\xC0\xAF", "\uFFFD\uFFFD"},                      // a slash in disguise
      {"\xED\xA0\xBD", "\uFFFD\uFFFD\uFFFD"},            // half a pair
      {"\xF4\x90\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD"},  // beyond the last code point
  };
  for (const Case& c : cases) {
    EXPECT_EQ(validUtf8(c.damaged), c.wanted);
    EXPECT_FALSE(isUtf8(c.damaged));
  }
  // The mark itself is a valid character, so finding it in a text doesn't prove damage.
  EXPECT_TRUE(isUtf8("\uFFFD"));

  EXPECT_EQ(toEncoding("\u4e2d", "gb2312"), toGbk("\u4e2d"));
  EXPECT_EQ(fromEncoding("\xE9", "iso-8859-1"), "\u00e9");
  EXPECT_THROW(toEncoding("", "klingon"), Error);
  const Bytes gbk = toGbk("\u4e2d\u6587, \U0001F600!");
  EXPECT_EQ(ByteView(gbk).text(), "\xD6\xD0\xCE\xC4, ?!");
  EXPECT_EQ(fromGbk("\xD6\xD0\xCE\xC4"), "\u4e2d\u6587");
  EXPECT_EQ(fromGbk("a\xD6"), "a\uFFFD");
  // D6 D0 is not valid UTF-8 and is therefore read as GBK.
  EXPECT_EQ(decodeText("\xD6\xD0"), "\u4e2d");
  EXPECT_EQ(decodeText("\xEF\xBB\xBFx"), "x");
  EXPECT_EQ(decodeText(ByteView("\xFF\xFE-N", 4)), "\u4e2d");
}

TEST(Text, CaseAndOrder) {
  EXPECT_EQ(toUpper("stra\u00dfe \u00e9\u0434"), "STRA\u00dfE \u00c9\u0414");
  EXPECT_TRUE(equalsIgnoringCase("\u00c9cole", "\u00e9COLE"));
  EXPECT_FALSE(equalsIgnoringCase("a", "ab"));
  Pieces names = {"b", "item10", "B", "item2", "Abc", "abc", "ab", "\u4e2d", "aBc"};
  // Case only breaks ties, small letters first. Digits compare as characters, which puts item10
  // before item2.
  std::stable_sort(names.begin(), names.end(), NameLess());
  EXPECT_EQ(names, (Pieces{"ab", "abc", "aBc", "Abc", "b", "B", "item10", "item2", "\u4e2d"}));
}

TEST(Text, Pieces) {
  EXPECT_EQ(split("a,,b;", ",;"), (Pieces{"a", "", "b", ""}));
  EXPECT_EQ(split("a,,b;", ",;", Empty::Drop), (Pieces{"a", "b"}));
  EXPECT_EQ(split("", ","), Pieces{""});
  EXPECT_EQ(join({"a", "b"}, "|"), "a|b");
  EXPECT_EQ(trimmed(" \ta b\r\n"), "a b");
  // The search runs from the left and doesn't look again at what it has replaced.
  EXPECT_EQ(replaceAll("aaa", "aa", "b"), "ba");
  EXPECT_EQ(formatText("{0} of {1}: {2} {x} {0", {"1", "{0}"}), "1 of {0}: {2} {x} {0");
}

TEST(OrderedMap, KeepsOrderThroughGrowthAndErasure) {
  OrderedMap<std::string, int> map;
  for (int i = 0; i < 100; ++i) map[std::to_string(i)] = i;
  // Taken after the last growth; erasing other entries must not move this one.
  int* kept = map.find("51");
  for (int i = 0; i < 100; i += 2) EXPECT_TRUE(map.erase(std::to_string(i)));
  EXPECT_FALSE(map.erase("0"));
  map["0"] = 0;
  map.set("1", -1);  // keeps its place
  EXPECT_EQ(map.find("51"), kept);
  EXPECT_EQ(map.find("50"), nullptr);

  std::vector<int> order;
  for (auto at = map.begin(); at != map.end();) {
    order.push_back(at->second);
    at = at->second == 99 ? map.erase(at) : ++at;
  }
  // The 50 odd keys and the new "0", which went to the end. 99 is counted before it is erased.
  ASSERT_EQ(order.size(), 51u);
  EXPECT_EQ(order.front(), -1);
  EXPECT_EQ(order[1], 3);
  EXPECT_EQ(order.back(), 0);

  OrderedMap<std::string, int> copy = map;
  EXPECT_EQ(copy, map);
  copy.erase("3");
  EXPECT_NE(copy, map);
  map = std::move(copy);
  EXPECT_EQ(map.size(), 49u);
  EXPECT_EQ(map.get("5"), 5);
  EXPECT_EQ(map.get("3", 8), 8);
}
