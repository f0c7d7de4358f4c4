// StringProxy: how table cells and configuration values are read as numbers.
#pragma once

#include <cstdint>
#include <string_view>

#include "core/Platform.h"

namespace client {

struct StringProxy {
  // "TRUE" is 1, "FALSE" 0, and so is what isn't a whole number.
  static int32_t String2Int(std::string_view text);
  // The same, but what isn't a number throws BadData.
  static uint32_t String2UInt(std::string_view text);
  // "," between digits is skipped. What isn't a number throws BadData.
  static float String2Float(std::string_view text);
  static double String2Double(std::string_view text);
};

}  // namespace client
