/*
 * Checks how a Value turns into text, compares and gives a number.
 */
#include "platform/base/value.h"

#include <gtest/gtest.h>

using namespace platform;

TEST(Value, Texts) {
  EXPECT_EQ(Value(2.5f).text(), "2.5");
  EXPECT_EQ(Value(ValueList{1, "a", true, Vec2(1, 2)}).text(), "[1,a,True,(1, 2)]");
  EXPECT_EQ(Value().text(), "");
}

TEST(Value, EqualByKindAndContent) {
  EXPECT_EQ(Value(1), Value(1));
  // Equality needs the same kind, so a whole 1 differs from 1.0.
  EXPECT_NE(Value(1), Value(1.0));
  EXPECT_EQ(Value(ValueList{1, "a"}), Value(ValueList{1, "a"}));
  EXPECT_EQ(Value(true).number(), 1);
  EXPECT_EQ(Value("7").number(-1), -1);
}
