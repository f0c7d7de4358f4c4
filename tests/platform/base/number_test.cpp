/*
 * Checks how numbers become text, how text becomes numbers, and how floating values become
 * integers. Parsers answer with an empty optional on bad input. Most of the conversions to
 * integers saturate, while checkedInt throws.
 */
#include "platform/base/number.h"

#include <gtest/gtest.h>

#include <cmath>

#include "platform/base/error.h"
#include "platform/base/rounding.h"

using namespace platform;

TEST(Number, Texts) {
  // toText shortens to digits people expect, so 0.1 + 0.2 is "0.3", while shortest keeps what is
  // needed to read back the same value. In fixed, 1.005 is stored slightly below that value but
  // still gives "1.01". A result of zero loses its minus sign.
  struct Case {
    std::string got, wanted;
  } cases[] = {
      {toText(0.1f), "0.1"},
      {toText(1.f / 3), "0.3333333"},
      {toText(123456789.f), "1.234568E+08"},
      {toText(0.0001f), "0.0001"},
      {toText(0.00001f), "1E-05"},
      {toText(-0.f), "0"},
      {toText(0.1 + 0.2), "0.3"},
      {toText(1e15), "1E+15"},
      {toText(INFINITY), "Infinity"},
      {toText(INT64_MIN), "-9223372036854775808"},
      {shortest(0.1 + 0.2), "0.30000000000000004"},
      {shortest(16777216.f), "16777216"},
      // Half away from zero, by the digits that people see.
      {fixed(2.5, 0), "3"},
      {fixed(-2.5, 0), "-3"},
      {fixed(1.005, 2), "1.01"},
      {fixed(2.675f, 2), "2.68"},
      {fixed(9.996, 2), "10.00"},
      {fixed(0.004, 2), "0.00"},
      {fixed(0.05, 1), "0.1"},
      {fixed(-0.001, 2), "0.00"},
      {fixed(1e20, 1), "100000000000000000000.0"},
      {formatNumber(1.5, "0."), "2"},
      {formatNumber(2.50, "0.##"), "2.5"},
      {formatNumber(3.0, "0.##"), "3"},
      {formatNumber(2.5, "0.00"), "2.50"},
      {formatNumber(1.25, "0.0#"), "1.25"},
      {formatNumber(7.0, "000"), "007"},
      {padded(-5, 3), "-005"},
      {padded(12345, 3), "12345"},
      {hex(255, 4), "00FF"},
      {hex(uint32_t(-1), 2), "FFFFFFFF"},
      {toText(true), "True"},
  };
  for (const Case& c : cases) EXPECT_EQ(c.got, c.wanted);
}

TEST(Number, Parsing) {
  EXPECT_EQ(parseInt32(" 42 "), 42);
  EXPECT_EQ(parseInt32("+7"), 7);
  EXPECT_EQ(parseInt32("-2147483648"), INT32_MIN);
  // 2147483648 is one more than an int32 can hold and is refused, not wrapped.
  for (const char* bad : {"", " ", "4.2", "2147483648", "0x10", "+-5", "1 2", "--1"})
    EXPECT_FALSE(parseInt32(bad)) << bad;
  EXPECT_FALSE(parseUInt32("-1"));
  EXPECT_EQ(parseHex("ff00"), 0xFF00u);

  EXPECT_EQ(parseFloat("1,000.5"), 1000.5f);
  EXPECT_FALSE(parseFloat("1,000.5", Groups::Refuse));
  EXPECT_EQ(parseDouble(" -1.5e3 "), -1500);
  EXPECT_EQ(parseDouble(".5"), 0.5);
  // Too small for a float quietly becomes 0, but too large, like 1e60 below, is refused.
  EXPECT_EQ(parseFloat("1e-60"), 0);
  for (const char* bad : {"", "1e60", "inf", "nan", "0x1p3", "1.2.3", "1.5,0", "- 1", "abc"})
    EXPECT_FALSE(parseFloat(bad)) << bad;
  EXPECT_FALSE(parseDouble("1e400"));

  // Parentheses mean a negative number, and the comma is dropped as a group separator wherever it
  // stands, so this is -15 and not -1.5.
  EXPECT_EQ(parseAnyNumber("(1,5)"), -15);
  EXPECT_EQ(parseAnyNumber(" 3- "), -3);
  EXPECT_EQ(parseAnyNumber("\u00a4 12.5"), 12.5);
  // Only one mark of a negative number is accepted, so "(-3)" and "-3-" fail.
  for (const char* bad : {"", "(-3)", "-3-", "()", "abc", "--3"}) EXPECT_FALSE(parseAnyNumber(bad)) << bad;
  EXPECT_EQ(parseBool(" TRUE"), true);
  EXPECT_FALSE(parseBool("1"));
}

TEST(Number, RoundingNeverOverflows) {
  EXPECT_EQ(roundHalfEven(2.5), 2);
  EXPECT_EQ(roundHalfEven(-3.5), -4);
  // Half up goes towards positive infinity, giving -2, and half away from zero gives -3.
  EXPECT_EQ(roundHalfUp(-2.5), -2);
  EXPECT_EQ(roundHalfAway(-2.5), -3);
  EXPECT_EQ(truncate(-1.9), -1);
  EXPECT_EQ(floorToInt(-1.1), -2);
  EXPECT_EQ(truncate(1e30), INT32_MAX);
  EXPECT_EQ(truncate(NAN), 0);
  EXPECT_EQ(truncateLong(-1e30), INT64_MIN);
  EXPECT_EQ(truncateLong(9.3e18), INT64_MAX);
  EXPECT_EQ(truncateUnsigned(-5), 0u);
  // The range is checked after rounding: .4 rounds down to the largest int, .6 rounds up past it.
  EXPECT_EQ(checkedInt(2147483647.4), INT32_MAX);
  EXPECT_THROW(checkedInt(2147483647.6), OutOfRange);
  EXPECT_THROW(checkedInt(NAN), OutOfRange);
  // The shift count is taken modulo 32, so 33 shifts by 1; a plain C++ shift by 33 would be
  // undefined.
  EXPECT_EQ(shiftLeft(1, 33), 2);
}
