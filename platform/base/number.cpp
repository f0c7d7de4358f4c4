/*
 * Turns numbers into text and back with to_chars and from_chars, which ignore the locale. toText
 * and shortest take the digits as to_chars gives them; fixed and formatNumber go through Decimal,
 * which rounds decimal digits instead of the binary value. The readers return nothing unless the
 * whole text was used up. parseAnyNumber peels off signs, parentheses and the currency sign, then
 * leaves the rest to parseDouble.
 */
#include "platform/base/number.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

#include "platform/base/text.h"

namespace platform {

// --- Writing

template <class T>
static std::string whole(T v) {
  // The longest 64-bit numbers take 20 characters, sign included. to_chars writes no terminator,
  // so the string is built from both ends.
  char buffer[24];
  return {buffer, std::to_chars(buffer, buffer + sizeof buffer, v).ptr};
}

std::string toText(int32_t v) { return whole(v); }
std::string toText(uint32_t v) { return whole(v); }
std::string toText(int64_t v) { return whole(v); }
std::string toText(uint64_t v) { return whole(v); }
std::string toText(bool v) { return v ? "True" : "False"; }

template <class T>
static const char* notFinite(T v) {
  return std::isnan(v) ? "NaN" : v > 0 ? "Infinity" : "-Infinity";
}

template <class T>
static std::string general(T v, int digits) {
  if (!std::isfinite(v)) return notFinite(v);
  // Also turns -0 into "0"; shortest keeps "-0", because its text must give back the same value.
  if (v == 0) return "0";
  char buffer[32];
  // At most this many significant digits, without trailing zeros: 1234567.5 with 7 digits gives
  // "1234568", and 1e20 gives "1e+20", whose 'e' is then raised.
  char* end = std::to_chars(buffer, buffer + sizeof buffer, v, std::chars_format::general, digits).ptr;
  std::replace(buffer, end, 'e', 'E');
  return {buffer, end};
}

std::string toText(float v) { return general(v, 7); }
std::string toText(double v) { return general(v, 15); }

template <class T>
static std::string shortestOf(T v) {
  if (!std::isfinite(v)) return notFinite(v);
  char buffer[32];
  char* end = std::to_chars(buffer, buffer + sizeof buffer, v).ptr;
  std::replace(buffer, end, 'e', 'E');
  return {buffer, end};
}

std::string shortest(float v) { return shortestOf(v); }
std::string shortest(double v) { return shortestOf(v); }

namespace {

// A positive number in decimal digits: 0.DIGITS x 10^point.
struct Decimal {
  // 12.5 is "125" with point 2, and 0.05 is "5" with point -1.
  std::string digits;
  int point = 0;

  // Keeps this many decimals, half away from zero.
  void round(int decimals) {
    // The number of leading digits that stay. Below 0 even the first digit lies too far right to
    // round up, as with 0.004 to one decimal, and nothing remains. At 0 the first digit still
    // decides: 0.6 to no decimals becomes 1.
    const int keep = point + decimals;
    if (keep < 0) digits.clear();
    if (keep < 0 || keep >= int(digits.size())) return;
    const bool up = digits[size_t(keep)] >= '5';
    digits.resize(size_t(keep));
    if (!up) return;
    // Carries through the nines: 9.96 to one decimal keeps "99", which turns to "00", gets a 1 in
    // front and one more place before the point, so 10.0.
    int i = keep - 1;
    while (i >= 0 && digits[size_t(i)] == '9') digits[size_t(i--)] = '0';
    if (i >= 0) {
      ++digits[size_t(i)];
    } else {
      digits.insert(digits.begin(), '1');
      ++point;
    }
  }
  // The digit at this place: 0 is the one before the point, -1 the one behind it.
  char at(int place) const {
    // Places outside the stored digits read as 0, which pads the number on both sides.
    const int i = point - 1 - place;
    return i >= 0 && i < int(digits.size()) ? digits[size_t(i)] : '0';
  }
  // True for no digits too, as round leaves them when all are dropped.
  bool isZero() const { return digits.find_first_not_of('0') == std::string::npos; }
};

Decimal fromScientific(const char* begin, const char* end) {
  Decimal d;
  const char* e = std::find(begin, end, 'e');
  for (const char* p = begin; p < e; ++p)
    if (*p != '.') d.digits += *p;
  // from_chars takes a minus but no plus, so the plus is skipped.
  const char* exponent = e + 1 + (e + 1 < end && e[1] == '+');
  std::from_chars(exponent, end, d.point);
  // Scientific form has one digit before the point, Decimal has none: "1.25e+01" gives "125" with
  // point 2.
  ++d.point;
  return d;
}

// What people see of a number is rounded, not its exact binary value: doubles count with 15 digits, floats with those
// that tell them apart.
Decimal decimalOf(double v) {
  // One digit before the point and 14 behind it make 15. So 2.675, stored slightly lower, reads as
  // 2.67500000000000 and rounds to 2.68. The sign is dropped here and put back by withPlaces.
  char buffer[40];
  return fromScientific(
      buffer, std::to_chars(buffer, buffer + sizeof buffer, std::fabs(v), std::chars_format::scientific, 14).ptr);
}
Decimal decimalOf(float v) {
  char buffer[40];
  return fromScientific(buffer,
                        std::to_chars(buffer, buffer + sizeof buffer, std::fabs(v), std::chars_format::scientific).ptr);
}

template <class T>
std::string withPlaces(T v, int wholeDigits, int decimals, int optional) {
  if (!std::isfinite(v)) return notFinite(v);
  Decimal d = decimalOf(v);
  d.round(decimals + optional);
  std::string out;
  // Asked after rounding, so that -0.004 with two decimals is "0.00" without a minus.
  if (v < 0 && !d.isZero()) out += '-';
  // Starts at the first digit or at the wanted width, whichever is further left: 5 with two whole
  // digits gives "05". With none wanted, 0.5 starts at the point.
  for (int place = std::max(d.isZero() ? 0 : d.point, wholeDigits); place-- > 0;) out += d.at(place);
  // Zeros at the end go only as far as the decimals that must stay.
  int last = decimals + optional;
  while (last > decimals && d.at(-last) == '0') --last;
  if (last > 0) out += '.';
  for (int i = 1; i <= last; ++i) out += d.at(-i);
  return out;
}

// "0.0#" asks for one whole digit, one fixed decimal and one optional one: 2.5 gives "2.5" and
// 2.255 gives "2.26". Any '#' before the last '0' of the decimals counts as fixed.
template <class T>
std::string byPattern(T v, std::string_view pattern) {
  const size_t point = std::min(pattern.find('.'), pattern.size());
  const std::string_view decimals = pattern.substr(std::min(point + 1, pattern.size()));
  const size_t always = decimals.find_last_of('0') + 1;  // 0 when there is none
  return withPlaces(v, int(std::count(pattern.begin(), pattern.begin() + ptrdiff_t(point), '0')), int(always),
                    int(decimals.size() - always));
}

}  // namespace

std::string fixed(float v, int decimals) { return withPlaces(v, 1, std::clamp(decimals, 0, 99), 0); }
std::string fixed(double v, int decimals) { return withPlaces(v, 1, std::clamp(decimals, 0, 99), 0); }
std::string formatNumber(float v, std::string_view pattern) { return byPattern(v, pattern); }
std::string formatNumber(double v, std::string_view pattern) { return byPattern(v, pattern); }

static std::string filled(std::string digits, int atLeast) {
  // Bounds the padding; longer digits are not cut.
  const size_t wanted = size_t(std::clamp(atLeast, 0, 1000));
  if (digits.size() < wanted) digits.insert(0, wanted - digits.size(), '0');
  return digits;
}

std::string padded(int64_t v, int digits) {
  // Negated as unsigned, since the lowest int64_t has no positive counterpart. The minus is not
  // counted as a digit: padded(-7, 3) is "-007".
  const uint64_t size = v < 0 ? 0 - uint64_t(v) : uint64_t(v);
  return (v < 0 ? "-" : "") + filled(whole(size), digits);
}

std::string hex(uint64_t v, int digits) {
  char buffer[16];
  std::string out(buffer, std::to_chars(buffer, buffer + sizeof buffer, v, 16).ptr);
  for (char& c : out)
    if (c >= 'a') c = char(c - 'a' + 'A');
  return filled(std::move(out), digits);
}

// --- Reading

template <class T>
static std::optional<T> parseWhole(std::string_view text) {
  text = trimmed(text);
  // from_chars refuses a plus, so it is removed first; the second check keeps "+-5" from passing
  // as -5.
  if (!text.empty() && text[0] == '+') {
    text.remove_prefix(1);
    if (!text.empty() && text[0] == '-') return {};
  }
  T value = 0;
  const char* end = text.data() + text.size();
  auto [stop, error] = std::from_chars(text.data(), end, value);
  if (error != std::errc() || stop != end) return {};
  return value;
}

std::optional<int32_t> parseInt32(std::string_view text) { return parseWhole<int32_t>(text); }
std::optional<uint32_t> parseUInt32(std::string_view text) { return parseWhole<uint32_t>(text); }
std::optional<int64_t> parseInt64(std::string_view text) { return parseWhole<int64_t>(text); }

// Takes no blanks, sign or "0x"; withNames strips that prefix before it calls.
std::optional<uint64_t> parseHex(std::string_view text) {
  uint64_t value = 0;
  const char* end = text.data() + text.size();
  auto [stop, error] = std::from_chars(text.data(), end, value, 16);
  if (error != std::errc() || stop != end) return {};
  return value;
}

template <class T>
static std::optional<T> parseFloating(std::string_view text, Groups groups) {
  text = trimmed(text);
  bool negative = false;
  if (!text.empty() && (text[0] == '+' || text[0] == '-')) {
    negative = text[0] == '-';
    text.remove_prefix(1);
  }
  T value = 0;
  if (text == "NaN") {
    value = std::numeric_limits<T>::quiet_NaN();
  } else if (text == "Infinity") {
    value = std::numeric_limits<T>::infinity();
  } else {
    // from_chars would take "inf", "nan(...)" and a second sign.
    if (text.empty() || !(text[0] == '.' || (text[0] >= '0' && text[0] <= '9'))) return {};
    // Declared out here because text points into it until the number is parsed.
    std::string without;
    // "1,234.5" reads as 1234.5. Commas behind the point or exponent are kept, so that parsing
    // stops there and "1,234.5,6" is refused. Group sizes are not checked: "1,5" reads as 15.
    if (groups == Groups::Skip && text.find(',') < text.find('.')) {
      for (size_t i = 0, point = std::min(text.find_first_of(".eE"), text.size()); i < text.size(); ++i)
        if (text[i] != ',' || i > point) without += text[i];
      text = without;
    }
    const char* end = text.data() + text.size();
    auto [stop, error] = std::from_chars(text.data(), end, value);
    // from_chars reports both ends of the range alike, so the wider type tells them apart: as a
    // float "1e-50" becomes 0, while "1e50" becomes infinite and is refused below.
    if (error == std::errc::result_out_of_range) {
      // Too small counts as 0, only too large does not fit.
      long double wide = 0;
      error = std::from_chars(text.data(), end, wide).ec;
      value = T(wide);
    }
    if (stop != end || error != std::errc() || std::isinf(value)) return {};
  }
  return negative ? -value : value;
}

std::optional<float> parseFloat(std::string_view text, Groups groups) { return parseFloating<float>(text, groups); }
std::optional<double> parseDouble(std::string_view text, Groups groups) { return parseFloating<double>(text, groups); }

std::optional<double> parseAnyNumber(std::string_view text) {
  text = trimmed(text);
  bool negative = false;
  if (text.size() > 2 && text.front() == '(' && text.back() == ')') {
    negative = true;
    text = trimmed(text.substr(1, text.size() - 2));
  }
  // Runs before and after the sign is taken, because the currency sign may stand on either side of
  // it.
  auto dropCurrency = [&] {
    constexpr std::string_view sign = "\u00a4";
    if (text.starts_with(sign)) text = trimmed(text.substr(sign.size()));
    if (text.ends_with(sign)) text = trimmed(text.substr(0, text.size() - sign.size()));
  };
  dropCurrency();
  const bool signedInFront = !text.empty() && (text.front() == '-' || text.front() == '+');
  // A number may be marked negative in one way only: "5-" and "(5)" give -5, but "-5-", "(5-)" and
  // "(-5)" give nothing.
  if (text.size() > 1 && (text.back() == '-' || text.back() == '+')) {
    if (signedInFront || negative) return {};
    negative = text.back() == '-';
    text = trimmed(text.substr(0, text.size() - 1));
  } else if (signedInFront) {
    if (negative) return {};
    negative = text.front() == '-';
    text = trimmed(text.substr(1));
  }
  dropCurrency();
  // parseDouble would accept another sign here, so a second one is refused first.
  if (text.empty() || text.front() == '-' || text.front() == '+') return {};
  auto value = parseDouble(text);
  if (value && negative) *value = -*value;
  return value;
}

std::optional<bool> parseBool(std::string_view text) {
  text = trimmed(text);
  if (equalsIgnoringCase(text, "true")) return true;
  if (equalsIgnoringCase(text, "false")) return false;
  return {};
}

}  // namespace platform
