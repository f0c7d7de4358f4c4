// LDebug: the engine layer's messages to the console. Any thread.
//
//   LDebug::Warning("no table of type ", id, "", 2);
#pragma once

#include <atomic>
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <variant>

#include "core/Platform.h"

namespace client {

// A piece of a message: a text, a number, a bool or nothing. It becomes text only when the message is written.
class LogPart {
 public:
  LogPart() = default;
  LogPart(std::nullptr_t) {}
  LogPart(std::string_view text) : data_(text) {}
  LogPart(const std::string& text) : data_(std::string_view(text)) {}
  LogPart(const char* text) : data_(std::string_view(text ? text : "")) {}
  LogPart(std::same_as<bool> auto v) : data_(v) {}
  LogPart(int32_t v) : data_(v) {}
  LogPart(uint32_t v) : data_(v) {}
  LogPart(int64_t v) : data_(v) {}
  LogPart(uint64_t v) : data_(v) {}
  LogPart(float v) : data_(v) {}
  LogPart(double v) : data_(v) {}

  std::string text() const;

 private:
  std::variant<std::monostate, std::string_view, bool, int32_t, uint32_t, int64_t, uint64_t, float, double> data_;
};

struct LDebug {
  // One line from the parts as they are. Levels from 1 up are written while the pass level is 0, level 0 only below
  // that.
  static void Log(const LogPart& strPre, const LogPart& strInfo = {}, const LogPart& strEnd = {}, int32_t nLevle = 0);
  static void Warning(const LogPart& strPre, const LogPart& strInfo = {}, const LogPart& strEnd = {},
                      int32_t nLevle = 2);
  // Always written.
  static void Error(const LogPart& strInfo, const LogPart& strEnd = {});

  static int32_t LogPassLevel() { return s_nLogPassLevel; }
  static void setLogPassLevel(int32_t level) { s_nLogPassLevel = level; }

 private:
  static inline std::atomic<int32_t> s_nLogPassLevel = 0;
};

}  // namespace client
