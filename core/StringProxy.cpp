/*
 * Reads texts as numbers with the platform's parsers. Where these find no number, String2Int gives
 * 0, and the others throw through needed, which quotes the text.
 */
#include "core/StringProxy.h"

#include <optional>
#include <string>

#include "platform/base/error.h"
#include "platform/base/number.h"

namespace client {

namespace {

template <class T>
T needed(std::optional<T> number, std::string_view text) {
  if (!number) throw BadData("\"" + std::string(text) + "\" is no such number");
  return *number;
}

}  // namespace

int32_t StringProxy::String2Int(std::string_view text) { return text == "TRUE" ? 1 : parseInt32(text).value_or(0); }
uint32_t StringProxy::String2UInt(std::string_view text) {
  // Both words are settled before the parser, which would make needed throw.
  if (text == "TRUE" || text == "FALSE") return text == "TRUE";
  return needed(parseUInt32(text), text);
}
float StringProxy::String2Float(std::string_view text) { return needed(parseFloat(text), text); }
double StringProxy::String2Double(std::string_view text) { return needed(parseDouble(text), text); }

}  // namespace client
