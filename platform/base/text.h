// Texts: UTF-8 and UTF-16, case, order, and the small helpers that everybody needs.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/bytes.h"

namespace platform {

// --- Encodings

// What is no valid UTF-8 becomes U+FFFD.
std::u16string toUtf16(std::string_view utf8);
// Lone halves of a pair become U+FFFD.
std::string toUtf8(std::u16string_view text);
std::string toUtf8(char32_t codePoint);
// The text with everything that is no valid UTF-8 replaced by U+FFFD.
std::string validUtf8(std::string_view text);
bool isUtf8(std::string_view text);

// Reads the code point at `pos` and moves behind it; U+FFFD for damaged text.
char32_t nextCodePoint(std::string_view utf8, size_t& pos);
char32_t nextCodePoint(std::u16string_view text, size_t& pos);  // a lone half is returned as it is

// Length and positions as scripts and files count them: in UTF-16 units.
size_t utf16Length(std::string_view utf8);
// The part from unit `begin` up to but not including `end`, cut to the text's length.
std::string utf16Substring(std::string_view utf8, size_t begin, size_t end = std::string_view::npos);

std::string fromGbk(ByteView bytes);
Bytes toGbk(std::string_view utf8);  // "?" for characters that GBK lacks
// Any encoding by its usual name ("utf-8", "gb2312"); one that this system doesn't know throws Error.
std::string fromEncoding(ByteView bytes, const std::string& encoding);
Bytes toEncoding(std::string_view utf8, const std::string& encoding);
// Without the byte-order mark that some editors put before UTF-8.
std::string_view withoutMark(std::string_view utf8);
// The text of a file: without its byte-order mark, which also names the encoding; without one it is UTF-8 if it is
// valid, else GBK.
std::string decodeText(ByteView file);

// --- Case and order

// By the Unicode table, whatever the system's language.
std::string toLower(std::string_view utf8);
std::string toUpper(std::string_view utf8);
char32_t toLower(char32_t c);
char32_t toUpper(char32_t c);
bool equalsIgnoringCase(std::string_view a, std::string_view b);

// The order of names in lists: case-blind first, lower before upper case on a tie; digits are characters like others.
// Negative, 0 or positive.
int compareNames(std::string_view a, std::string_view b);
struct NameLess {
  bool operator()(std::string_view a, std::string_view b) const { return compareNames(a, b) < 0; }
};

// --- Pieces

bool isBlank(char c);  // space, tab, line ends
std::string_view trimmed(std::string_view text);
enum class Empty { Keep, Drop };
// The pieces between separators; every character of `separators` is one.
std::vector<std::string> split(std::string_view text, std::string_view separators, Empty empty = Empty::Keep);
// The same without copies; the text must outlive the pieces.
std::vector<std::string_view> splitViews(std::string_view text, std::string_view separators, Empty empty = Empty::Keep);
std::string join(const std::vector<std::string>& pieces, std::string_view between);
// Every occurrence of `what`, from left to right; an empty `what` changes nothing.
std::string replaceAll(std::string_view text, std::string_view what, std::string_view with);
// "{0}", "{1}" ... become the arguments; other braces stay.
std::string formatText(std::string_view pattern, std::initializer_list<std::string_view> arguments);

}  // namespace platform
