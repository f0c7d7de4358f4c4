/*
 * Turns table texts into numbers and back, and cuts or marks strings. The conversions differ in
 * how they treat bad input: String2Int falls back to 0, while the unsigned and floating-point ones
 * throw through `needed`. GetAt, Substring and SplitExt work in UTF-16 units, whereas the
 * replacing and file name helpers work on the bytes of the UTF-8 text.
 */
#include "core/text/StringProxy.h"

#include <algorithm>
#include <optional>

#include "core/Errors.h"
#include "platform/base/number.h"
#include "platform/base/text.h"

namespace client {

namespace {

template <class T>
T needed(std::optional<T> number, std::string_view text) {
  if (!number) throw BadData("\"" + std::string(text) + "\" is no such number");
  return *number;
}

}  // namespace

// "FALSE" needs no case of its own: it doesn't parse, and so becomes 0.
int32_t StringProxy::String2Int(std::string_view text) { return text == "TRUE" ? 1 : parseInt32(text).value_or(0); }
uint32_t StringProxy::String2UInt(std::string_view text) {
  if (text == "TRUE" || text == "FALSE") return text == "TRUE";
  return needed(parseUInt32(text), text);
}
float StringProxy::String2Float(std::string_view text) { return needed(parseFloat(text), text); }
double StringProxy::String2Double(std::string_view text) { return needed(parseDouble(text), text); }

std::string StringProxy::ToFixed(float value, int32_t n) { return n >= 1 && n <= 9 ? fixed(value, n) : toText(value); }
// The cast keeps the bits of a negative number: -1 with n = 8 gives "FFFFFFFF".
std::string StringProxy::ToXString(int32_t value, int32_t n) { return hex(uint32_t(value), n); }

std::string StringProxy::ArrToString(const ValueList* list) { return list ? Value(*list).text() : "null"; }

char16_t StringProxy::GetAt(std::string_view text, int32_t index) {
  const std::u16string units = toUtf16(text);
  if (index < 0 || size_t(index) >= units.size()) throw OutOfRanceError();
  // A character outside the basic plane takes two units, so this can be one half of a surrogate
  // pair.
  return units[size_t(index)];
}

std::string StringProxy::Substring(std::string_view text, int32_t begin, int32_t end) {
  // `end` is exclusive and may equal the length. The first two tests ensure that it isn't negative
  // before it is cast to size_t.
  if (begin < 0 || end < begin || size_t(end) > utf16Length(text)) throw OutOfRanceError();
  return utf16Substring(text, size_t(begin), size_t(end));
}

std::vector<std::string> StringProxy::SplitExt(std::string_view text, std::string_view separators, bool dropEmpty,
                                               int32_t count) {
  if (count < 0) throw OutOfRanceError();
  const std::u16string units = toUtf16(text), signs = toUtf16(separators.empty() ? " \t\n\v\f\r" : separators);
  std::vector<std::string> pieces;
  for (size_t at = 0; int32_t(pieces.size()) < count;) {
    // Skips the separators in front of the next piece; when nothing else is left, no empty piece
    // is added.
    if (dropEmpty && (at = units.find_first_not_of(signs, at)) == units.npos) break;
    // The last permitted piece isn't searched for separators and runs to the end: "a,b,c" with ","
    // and a count of 2 gives "a" and "b,c".
    const size_t end = int32_t(pieces.size()) + 1 < count ? units.find_first_of(signs, at) : units.npos;
    pieces.push_back(toUtf8(units.substr(at, end - at)));
    if (end == units.npos) break;
    // This may be the length of the text, where substr still gives "". Unless empty ones are
    // dropped, "a," thus yields "a" and "".
    at = end + 1;
  }
  return pieces;
}

std::string StringProxy::ReplaceOne(std::string_view text, std::string_view old, std::string_view with) {
  std::string result(text);
  const size_t at = text.find(old);
  return at == text.npos ? result : result.replace(at, old.size(), with);
}

std::string StringProxy::AppendExt(std::string_view path, std::string_view ext) {
  std::string result(path);
  // Without a dot rfind gives npos, the largest size_t, and min turns that into the end of the
  // path.
  return result.insert(std::min(path.rfind('.'), path.size()), ext);
}

std::string StringProxy::RemoveExt(std::string_view path, std::string_view ext) {
  std::string result(path);
  const size_t at = path.rfind(ext), dot = path.rfind('.');
  if (at == path.npos) return result;
  // With a dot behind the mark everything between them goes as well: "icon_a2.png" without "_a" is
  // "icon.png". Otherwise only the mark itself is cut out.
  return result.erase(at, dot != path.npos && dot >= at ? dot - at : ext.size());
}

}  // namespace client
