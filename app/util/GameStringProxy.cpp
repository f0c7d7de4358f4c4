#include "app/util/GameStringProxy.h"

#include <cmath>

#include "core/text/StringProxy.h"
#include "platform/base/number.h"
#include "platform/base/text.h"

namespace client {

char16_t GameStringProxy::GetChar(std::string_view val, int32_t index) { return StringProxy::GetAt(val, index); }

std::string GameStringProxy::NumToString(double num, int32_t digit) {
  return formatNumber(num, digit == 0 ? "0." : digit == 1 ? tempToString : tempToString2);
}

std::string GameStringProxy::NumToString2(double num, int32_t digit) {
  return fixed(num, digit == 0 || digit == 1 ? digit : 2);
}

double GameStringProxy::NumDigit(double num, int32_t digit) {
  const double scale = std::pow(10.0, digit);
  const double scaled = num * scale;
  // As text it has 15 digits, so that 1.15 * 100 is 115 and not one less. Beyond those there are no decimals.
  if (!(std::abs(scaled) < 1e15)) return num;
  return std::trunc(parseDouble(toText(scaled)).value_or(scaled)) / scale;
}

std::vector<std::string> GameStringProxy::Split(std::string_view src, std::string_view seperator) {
  return StringProxy::SplitExt(src, seperator, true, INT32_MAX);
}

int32_t GameStringUtils::GetNameLength(std::string_view content) {
  int32_t length = 0;
  for (const char16_t unit : toUtf16(content)) length += unit < 0x800 ? 2 : 3;
  return length;
}

std::string JsonHelper::parseJsonObjectWithFix(std::string_view json, std::string_view attrName) {
  return std::string("{\"").append(attrName).append("\":").append(replaceAll(json, "\"\"", "\"")).append("}");
}

std::string JsonHelper::parseJsonObjectWithFix2(std::string_view json, std::string_view attrName) {
  return parseJsonObjectWithFix("[" + std::string(json) + "]", attrName);
}

}  // namespace client
