/*
 * Escapes and unescapes URL text byte by byte, so a UTF-8 letter of two bytes becomes two %XX
 * groups. The escaping functions share one loop and differ in the test for what is kept and in how
 * much of the text they hand over.
 */
#include "platform/io/url.h"

#include <cstdint>

#include "platform/base/text.h"

namespace platform {
namespace {

// Upper case comes first, for writing; the second half is for reading: 'a' is found at 26, and 26
// % 16 is 10.
constexpr std::string_view kDigits = "0123456789ABCDEF0123456789abcdef";

template <class Keep>
void escape(std::string& to, std::string_view text, Keep keep) {
  for (const char c : text) {
    if (keep(uint8_t(c)))
      to += c;
    else
      to += {'%', kDigits[uint8_t(c) >> 4], kDigits[uint8_t(c) & 15]};
  }
}

}  // namespace

bool isWebAddress(std::string_view text) { return text.starts_with("http://") || text.starts_with("https://"); }

std::string escapeUrl(std::string_view text) {
  std::string result;
  escape(result, text, [](uint8_t c) {
    return (c >= '0' && c <= '9') || ((c | 32) >= 'a' && (c | 32) <= 'z') || c == '-' || c == '_' || c == '.' ||
           c == '~';
  });
  return result;
}

// Brings back only real slashes: a "%2F" in the input has become "%252F", which doesn't contain
// "%2F".
std::string escapeUrlPath(std::string_view path) { return replaceAll(escapeUrl(path), "%2F", "/"); }

std::string unescapeUrl(std::string_view text) {
  std::string result;
  for (size_t i = 0; i < text.size(); ++i) {
    // A '%' without two hexadecimal digits after it stays as it is.
    if (text[i] == '%' && i + 2 < text.size()) {
      const size_t high = kDigits.find(text[i + 1]), low = kDigits.find(text[i + 2]);
      if (high != kDigits.npos && low != kDigits.npos) {
        result += char((high % 16) * 16 + low % 16);
        i += 2;
        continue;
      }
    }
    result += text[i];
  }
  return result;
}

std::string cleanUrl(std::string_view url) {
  url = trimmed(url);
  const size_t scheme = url.find("://");
  const size_t path = scheme == url.npos ? url.npos : url.find_first_of("/?#", scheme + 3);
  if (path == url.npos) return std::string(url);
  std::string result(url.substr(0, path));
  // '%' is kept, so escapes already there aren't doubled: "/a%20b c" becomes "/a%20b%20c".
  escape(result, url.substr(path),
         [](uint8_t c) { return c > ' ' && c < 0x7F && c != '"' && c != '<' && c != '>' && c != '\\'; });
  return result;
}

std::string withoutQuery(std::string_view url) { return std::string(url.substr(0, url.find_first_of("?#"))); }

}  // namespace platform
