/*
 * Converts, compares and cuts text. Code points are read by nextCodePoint and written by append,
 * which put U+FFFD in place of what is invalid, so text rebuilt through them is valid UTF-8. Other
 * encodings go through iconv in convert, and decodeText chooses between these ways for a file of
 * unknown encoding. Changing and ignoring case rest on one fixed locale. The functions for pieces
 * work on bytes, and the views they return point into the caller's text.
 */
#include "platform/base/text.h"

#include <iconv.h>
#include <locale.h>
#include <wctype.h>

#include <algorithm>
#include <cerrno>

#include "platform/base/error.h"

namespace platform {

// --- Encodings

static constexpr char32_t kReplacement = 0xFFFD;

// Moves `pos` on by at least one byte, so loops over a text come to an end. A byte that does not
// fit is left for the next call: E2 82 41 gives U+FFFD and then "A".
char32_t nextCodePoint(std::string_view utf8, size_t& pos) {
  // Behind the end this gives 0, which is never a valid following byte, so a character cut off
  // there becomes U+FFFD without a check of its own.
  const auto byte = [&](size_t i) { return i < utf8.size() ? uint8_t(utf8[i]) : 0u; };
  const uint32_t first = byte(pos++);
  if (first < 0x80) return first;
  // How many bytes follow, and what the second may be: that excludes forms that are too long, halves of pairs and what
  // lies beyond the last code point.
  int more;
  uint32_t low = 0x80, high = 0xBF;
  if (first >= 0xC2 && first <= 0xDF) {
    more = 1;
  } else if (first >= 0xE0 && first <= 0xEF) {
    more = 2;
    // E0 with a lower second byte would spell a value below 0x800, and ED with a higher one a
    // surrogate.
    if (first == 0xE0) low = 0xA0;
    if (first == 0xED) high = 0x9F;
  } else if (first >= 0xF0 && first <= 0xF4) {
    more = 3;
    // Likewise, F0 would stay below 0x10000 and F4 would go beyond 0x10FFFF.
    if (first == 0xF0) low = 0x90;
    if (first == 0xF4) high = 0x8F;
  } else {
    return kReplacement;
  }
  // Keeps the payload of the first byte: 5, 4 or 3 bits for 1, 2 or 3 that follow. E2 82 AC starts
  // with 2, grows to 0x82 and ends as 0x20AC.
  char32_t c = first & (0x3Fu >> more);
  for (int i = 0; i < more; ++i) {
    const uint32_t next = byte(pos);
    if (next < low || next > high) return kReplacement;
    // The narrower range holds for the second byte only.
    low = 0x80;
    high = 0xBF;
    c = c << 6 | (next & 0x3F);
    ++pos;
  }
  return c;
}

// `pos` must lie inside the text. Half a pair is returned as it stands, and append later makes it
// U+FFFD. D83D DE00 gives 0x10000 + 0xF400 + 0x200 = 0x1F600.
char32_t nextCodePoint(std::u16string_view text, size_t& pos) {
  const char16_t c = text[pos++];
  if (c < 0xD800 || c > 0xDBFF || pos >= text.size() || text[pos] < 0xDC00 || text[pos] > 0xDFFF) return c;
  return 0x10000 + ((char32_t(c) - 0xD800) << 10) + (text[pos++] - 0xDC00);
}

static void append(std::string& out, char32_t c) {
  if (c > 0x10FFFF || (c >= 0xD800 && c <= 0xDFFF)) c = kReplacement;
  if (c < 0x80) {
    out += char(c);
  } else if (c < 0x800) {
    out += {char(0xC0 | c >> 6), char(0x80 | (c & 0x3F))};
  } else if (c < 0x10000) {
    out += {char(0xE0 | c >> 12), char(0x80 | (c >> 6 & 0x3F)), char(0x80 | (c & 0x3F))};
  } else {
    out += {char(0xF0 | c >> 18), char(0x80 | (c >> 12 & 0x3F)), char(0x80 | (c >> 6 & 0x3F)), char(0x80 | (c & 0x3F))};
  }
}

std::u16string toUtf16(std::string_view utf8) {
  std::u16string out;
  out.reserve(utf8.size());
  for (size_t pos = 0; pos < utf8.size();) {
    const char32_t c = nextCodePoint(utf8, pos);
    if (c < 0x10000) {
      out += char16_t(c);
    } else {
      // 0xD7C0 is 0xD800 less 0x40, which takes off the 0x10000 in the same step: 0x1F600 gives
      // D800 + 3D and DC00 + 200.
      out += {char16_t(0xD7C0 + (c >> 10)), char16_t(0xDC00 + (c & 0x3FF))};
    }
  }
  return out;
}

static std::string encoded(auto text) {
  std::string out;
  out.reserve(text.size());
  for (size_t pos = 0; pos < text.size();) append(out, nextCodePoint(text, pos));
  return out;
}

std::string toUtf8(std::u16string_view text) { return encoded(text); }
std::string validUtf8(std::string_view text) { return encoded(text); }

std::string toUtf8(char32_t codePoint) {
  std::string out;
  append(out, codePoint);
  return out;
}

bool isUtf8(std::string_view text) {
  for (size_t pos = 0; pos < text.size();) {
    const size_t start = pos;
    // A real U+FFFD takes three bytes and starts with this one.
    if (nextCodePoint(text, pos) == kReplacement && !(pos - start == 3 && text[start] == '\xEF')) return false;
  }
  return true;
}

size_t utf16Length(std::string_view utf8) {
  size_t length = 0;
  for (size_t pos = 0; pos < utf8.size();) length += nextCodePoint(utf8, pos) < 0x10000 ? 1 : 2;
  return length;
}

// `begin` and `end` count UTF-16 units. In "a" followed by U+1F600, which fills units 1 and 2, the
// range 1 to 2 gives the whole character and 2 to 3 gives nothing.
std::string utf16Substring(std::string_view utf8, size_t begin, size_t end) {
  std::string out;
  for (size_t pos = 0, unit = 0; pos < utf8.size() && unit < end;) {
    const char32_t c = nextCodePoint(utf8, pos);
    if (unit >= begin) append(out, c);
    unit += c < 0x10000 ? 1 : 2;  // one of two belongs where it begins, and isn't cut
  }
  return out;
}

// Characters that cannot be converted become `unknown`.
static std::string convert(ByteView in, const char* from, const char* to, std::string_view unknown) {
  const iconv_t converter = iconv_open(to, from);
  if (converter == iconv_t(-1)) throw Error(std::string("this system cannot convert text from ") + from + " to " + to);
  std::string out;
  char buffer[4096];
  char* next = const_cast<char*>(reinterpret_cast<const char*>(in.data()));
  size_t left = in.size();
  while (left > 0) {
    char* place = buffer;
    size_t room = sizeof buffer;
    // E2BIG only means that `buffer` is full, and the next round goes on from there. Other errors
    // mean a faulty, inconvertible or cut-off character at `next`; what was converted before it is
    // in `buffer` and is kept.
    const bool stopped = iconv(converter, &next, &left, &place, &room) == size_t(-1) && errno != E2BIG;
    out.append(buffer, size_t(place - buffer));
    if (!stopped) continue;
    out += unknown;
    // Past the faulty character: a whole one of UTF-8, a byte of anything else.
    size_t skip = 1;
    // nextCodePoint sets `skip` to the length of the character, so one that the target lacks gives
    // a single `unknown` and not one for each byte.
    if (std::string_view(from) == "UTF-8") nextCodePoint({next, left}, skip = 0);
    next += std::min(skip, left);
    left -= std::min(skip, left);
  }
  iconv_close(converter);
  return out;
}

// What goes by the name of GB2312 is GBK.
static std::string encodingName(const std::string& encoding) {
  const std::string name = toUpper(encoding);
  return name == "GB2312" ? "GBK" : name;
}

std::string fromEncoding(ByteView bytes, const std::string& encoding) {
  return convert(bytes, encodingName(encoding).c_str(), "UTF-8", "\uFFFD");
}

Bytes toEncoding(std::string_view utf8, const std::string& encoding) {
  const std::string out = convert(utf8, "UTF-8", encodingName(encoding).c_str(), "?");
  return Bytes(out.begin(), out.end());
}

std::string fromGbk(ByteView bytes) { return fromEncoding(bytes, "GBK"); }
Bytes toGbk(std::string_view utf8) { return toEncoding(utf8, "GBK"); }

std::string_view withoutMark(std::string_view utf8) {
  if (utf8.starts_with("\xEF\xBB\xBF")) utf8.remove_prefix(3);
  return utf8;
}

std::string decodeText(ByteView file) {
  const std::string_view text = file.text();
  // A different size tells that a mark was removed. The encoding is settled then, so faulty bytes
  // are replaced and GBK is not tried.
  if (const std::string_view rest = withoutMark(text); rest.size() != text.size()) return validUtf8(rest);
  if (text.starts_with("\xFF\xFE")) return convert(text.substr(2), "UTF-16LE", "UTF-8", "\uFFFD");
  if (text.starts_with("\xFE\xFF")) return convert(text.substr(2), "UTF-16BE", "UTF-8", "\uFFFD");
  // UTF-8 is tested first because its rules are strict, whereas GBK would accept much UTF-8 text
  // as other characters. Plain ASCII passes here unchanged.
  return isUtf8(text) ? std::string(text) : fromGbk(file);
}

// --- Case and order

// Knows all of Unicode and does not depend on the user's settings.
static locale_t unicode() {
  // Made on the first call and kept for good. It is null when the system lacks this locale, and
  // then only ASCII letters change case.
  static const locale_t table = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  return table;
}

char32_t toLower(char32_t c) {
  if (c < 0x80) return c >= 'A' && c <= 'Z' ? c + 32 : c;
  return unicode() ? char32_t(towlower_l(wint_t(c), unicode())) : c;
}

char32_t toUpper(char32_t c) {
  if (c < 0x80) return c >= 'a' && c <= 'z' ? c - 32 : c;
  return unicode() ? char32_t(towupper_l(wint_t(c), unicode())) : c;
}

template <char32_t (*change)(char32_t)>
static std::string changed(std::string_view utf8) {
  std::string out;
  out.reserve(utf8.size());
  for (size_t pos = 0; pos < utf8.size();) append(out, change(nextCodePoint(utf8, pos)));
  return out;
}

std::string toLower(std::string_view utf8) { return changed<toLower>(utf8); }
std::string toUpper(std::string_view utf8) { return changed<toUpper>(utf8); }

// Returns the first difference but for the case; `tie` is set to the first difference of case: negative when `a` has
// the small letter.
static int compareBlind(std::string_view a, std::string_view b, int& tie) {
  size_t i = 0, j = 0;
  while (i < a.size() && j < b.size()) {
    const char32_t x = nextCodePoint(a, i), y = nextCodePoint(b, j);
    if (x == y) continue;
    const char32_t lowerX = toLower(x), lowerY = toLower(y);
    if (lowerX != lowerY) return lowerX < lowerY ? -1 : 1;
    // Only the first difference of case counts, and the loop goes on, since a later difference of
    // letters outweighs it.
    if (tie == 0) tie = x == lowerX ? -1 : 1;
  }
  // When one text is the beginning of the other, the shorter comes first.
  return int(i < a.size()) - int(j < b.size());
}

// Invalid bytes all read as U+FFFD, so texts that differ only in such bytes can count as equal.
bool equalsIgnoringCase(std::string_view a, std::string_view b) {
  int tie = 0;
  return compareBlind(a, b, tie) == 0;
}

// Case decides only between names that are otherwise equal: "abc", "Abc", "abd" is the order.
int compareNames(std::string_view a, std::string_view b) {
  int tie = 0;
  const int order = compareBlind(a, b, tie);
  return order != 0 ? order : tie;
}

// --- Pieces

bool isBlank(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }

std::string_view trimmed(std::string_view text) {
  while (!text.empty() && isBlank(text.front())) text.remove_prefix(1);
  while (!text.empty() && isBlank(text.back())) text.remove_suffix(1);
  return text;
}

// Each character of `separators` separates by itself. "a,,b," gives "a", "", "b", "" with
// Empty::Keep and otherwise "a", "b"; an empty text gives one empty piece or none.
std::vector<std::string_view> splitViews(std::string_view text, std::string_view separators, Empty empty) {
  std::vector<std::string_view> pieces;
  // Running up to and including the size yields the empty piece behind a separator at the end.
  for (size_t start = 0; start <= text.size();) {
    const size_t end = std::min(text.find_first_of(separators, start), text.size());
    if (end > start || empty == Empty::Keep) pieces.push_back(text.substr(start, end - start));
    start = end + 1;
  }
  return pieces;
}

std::vector<std::string> split(std::string_view text, std::string_view separators, Empty empty) {
  const auto pieces = splitViews(text, separators, empty);
  return {pieces.begin(), pieces.end()};
}

std::string join(const std::vector<std::string>& pieces, std::string_view between) {
  std::string out;
  for (size_t i = 0; i < pieces.size(); ++i) {
    if (i > 0) out += between;
    out += pieces[i];
  }
  return out;
}

// Goes from left to right and does not search what it inserted: "aa" to "b" turns "aaa" into "ba".
// An empty `what` changes nothing.
std::string replaceAll(std::string_view text, std::string_view what, std::string_view with) {
  std::string out;
  size_t start = 0;
  for (size_t at; !what.empty() && (at = text.find(what, start)) != std::string_view::npos; start = at + what.size())
    out.append(text.substr(start, at - start)).append(with);
  return out.append(text.substr(start));
}

// Puts the arguments in place of {0}, {1} and so on: "{1}-{0}" with "a" and "b" gives "b-a".
// Braces without a number, or with one that has no argument, stay as they are, and inserted text
// is not searched again.
std::string formatText(std::string_view pattern, std::initializer_list<std::string_view> arguments) {
  std::string out;
  for (size_t i = 0; i < pattern.size(); ++i) {
    size_t end = i + 1, index = 0;
    // Stopping at 1000 keeps a long row of digits from overflowing `index`; the brace is then not
    // found at `end`, and the text stays.
    while (end < pattern.size() && pattern[end] >= '0' && pattern[end] <= '9' && index < 1000)
      index = index * 10 + size_t(pattern[end++] - '0');
    if (pattern[i] == '{' && end > i + 1 && end < pattern.size() && pattern[end] == '}' && index < arguments.size()) {
      out += arguments.begin()[index];
      i = end;
    } else {
      out += pattern[i];
    }
  }
  return out;
}

}  // namespace platform
