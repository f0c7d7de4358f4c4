// StringProxy: texts of tables and configuration values as numbers, numbers as texts, and marked file names. For all
// else there are platform/base/text.h and number.h.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/Platform.h"
#include "platform/base/value.h"

namespace client {

struct StringProxy {
  // "TRUE" is 1, "FALSE" 0, and so is what isn't a whole number.
  static int32_t String2Int(std::string_view text);
  // The same, but what isn't a number throws BadData.
  static uint32_t String2UInt(std::string_view text);
  // "," between digits is skipped. What isn't a number throws BadData.
  static float String2Float(std::string_view text);
  static double String2Double(std::string_view text);

  // With exactly n decimals, 1 to 9; any other n gives the usual form.
  static std::string ToFixed(float value, int32_t n);
  // Upper-case hexadecimal of the 32 bits, with at least n digits.
  static std::string ToXString(int32_t value, int32_t n);
  // "[a,b,c]"; "null" without a list.
  static std::string ArrToString(const ValueList* list);

  // Positions count UTF-16 units; those outside the text throw OutOfRanceError.
  static char16_t GetAt(std::string_view text, int32_t index);
  static std::string Substring(std::string_view text, int32_t begin, int32_t end);
  // At most `count` pieces, of which the last holds the rest. Each character of `separators` parts; none: white space.
  static std::vector<std::string> SplitExt(std::string_view text, std::string_view separators, bool dropEmpty,
                                           int32_t count);
  // The first occurrence only; an empty `old` puts `with` in front.
  static std::string ReplaceOne(std::string_view text, std::string_view old, std::string_view with);

  // "ui/icon.png" and "_a" give "ui/icon_a.png", and back.
  static std::string AppendExt(std::string_view path, std::string_view ext);
  static std::string RemoveExt(std::string_view path, std::string_view ext);
  // The mark of files that hold a copy of an asset.
  static constexpr std::string_view s_strCloneSign = "_cloned_asset_";
  static std::string AppendCloneSign(std::string_view path) { return AppendExt(path, s_strCloneSign); }
  static std::string RemoveCloneSign(std::string_view path) { return RemoveExt(path, s_strCloneSign); }
};

}  // namespace client
