#include "demo/pack/SourceJson.h"

#include <algorithm>
#include <regex>

#include "platform/base/number.h"
#include "platform/io/file.h"

namespace client {

static Json parsed(const std::string& file, const std::string& text) {
  try {
    return parseJson(text);
  } catch (const BadData& e) {
    static const std::regex form(R"(.* at line (\d+), column \d+: ([^]*))");
    std::cmatch parts;
    if (!std::regex_match(e.what(), parts, form)) throw SourceError(file, 0, e.what());
    throw SourceError(file, parseInt32(parts[1].str()).value_or(0), parts[2]);
  }
}

// Counts the values that begin before the wanted one; false when it isn't there.
static bool countUpTo(const Json& wanted, const Json& value, size_t& count) {
  if (&value == &wanted) return true;
  ++count;
  for (const Json& item : value.items())
    if (countUpTo(wanted, item, count)) return true;
  for (const auto& [name, member] : value.members())
    if (countUpTo(wanted, member, count)) return true;
  return false;
}

// Where the value begins that has so many before it.
static size_t placeOf(std::string_view text, size_t before) {
  constexpr std::string_view blanks = " \t\r\n", between = " \t\r\n,:]}";
  for (size_t at = text.find_first_not_of(between); at < text.size(); at = text.find_first_not_of(between, at)) {
    const size_t start = at++;
    if (text[start] == '"') {
      while (at < text.size() && text[at] != '"') at += text[at] == '\\' ? 2 : 1;
      const size_t next = text.find_first_not_of(blanks, ++at);
      if (next < text.size() && text[next] == ':') continue;  // a member's name
    } else if (text[start] != '{' && text[start] != '[') {
      at = text.find_first_of(between, at);
    }
    if (before-- == 0) return start;
  }
  return 0;
}

SourceJson::SourceJson(const std::string& file) : file(file), text(readText(file)), root(parsed(file, text)) {}

SourceError SourceJson::wrong(const Json& value, const std::string& what) const {
  size_t before = 0;
  if (!countUpTo(value, root, before)) return {file, 0, what};
  return {file, 1 + int(std::count(text.begin(), text.begin() + ptrdiff_t(placeOf(text, before)), '\n')), what};
}

}  // namespace client
