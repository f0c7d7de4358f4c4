#include "ui/text/input/InputRules.h"

#include <algorithm>

#include "ui/text/printer/PlumeText.h"

namespace client {
namespace {

constexpr std::u16string_view kNotInFileNames = u"\t\n\"*/:;<>\\^`|";

// For a character that is added at the end.
char16_t validated(eValidation validation, std::u16string_view text, char16_t c) {
  const bool digit = c >= '0' && c <= '9', lower = c >= 'a' && c <= 'z', upper = c >= 'A' && c <= 'Z';
  const char16_t asLower = upper ? c - 'A' + 'a' : c, asUpper = lower ? c - 'a' + 'A' : c;
  const auto isFirst = [&] { return text.find(c) == text.npos; };
  switch (validation) {
    case eValidation::eInteger:
    case eValidation::eFloat:
      return digit || (c == '-' && text.empty()) || (c == '.' && isFirst() && validation == eValidation::eFloat) ? c
                                                                                                                 : 0;
    case eValidation::eAlphanumeric:
      return digit || lower || upper ? c : 0;
    case eValidation::eUsername:
      return digit || lower || upper ? asLower : 0;
    case eValidation::eName: {
      const char16_t last = text.empty() ? ' ' : text.back();
      const bool beginsPart = last == ' ' || last == '\'';
      if (lower) return last == ' ' ? asUpper : c;
      if (upper) return beginsPart ? c : asLower;
      return !beginsPart && (c == ' ' || (c == '\'' && isFirst())) ? c : 0;
    }
    case eValidation::eFilename:
      return kNotInFileNames.find(c) == kNotInFileNames.npos ? c : 0;
    default:
      return c;
  }
}

}  // namespace

void InputRules::append(std::u16string& to, std::u16string_view text) const {
  for (const char16_t c : text)
    if (const char16_t taken = onValidate ? onValidate(to, int32_t(to.size()), c) : validated(validation, to, c))
      to += taken;
}

size_t InputRules::visibleLength(std::u16string_view text) const {
  return hasTags() ? PlumeText::CalculateTextValidLength(text) : text.size();
}

std::u16string InputRules::Validate(std::u16string_view text) const {
  std::u16string value;
  append(value, text);
  const size_t limit = size_t(std::max(characterLimit, 0));
  if (limit > 0 && visibleLength(value) > limit)
    value.resize(hasTags() ? PlumeText::CalculateTextValidIndex(value, limit)
                           : limit - PlumeText::splitsPair(value, limit));
  return value;
}

InputRules::Edit InputRules::Insert(std::u16string_view left, std::u16string_view text,
                                    std::u16string_view right) const {
  std::u16string value(left);
  const size_t behind = visibleLength(right);
  for (size_t i = 0, length; i < text.size(); i += length) {
    if (hasTags() && (length = PlumeText::CalculateIgnoreLength(text, i))) {
      value += text.substr(i, length);
      continue;
    }
    length = 1 + PlumeText::splitsPair(text, i + 1);
    if (characterLimit > 0 && visibleLength(value) + length + behind > size_t(characterLimit)) break;
    append(value, text.substr(i, length));
  }
  const size_t caret = value.size();
  append(value, right);
  return {std::move(value), caret};
}

}  // namespace client
