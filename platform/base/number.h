// Numbers as text and back: always with a point, whatever the system's language.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace platform {

// --- Writing

// The usual form: floats with up to 7 digits, doubles with up to 15, an exponent for very large or small ones.
std::string toText(int32_t v);
std::string toText(uint32_t v);
std::string toText(int64_t v);
std::string toText(uint64_t v);
std::string toText(float v);
std::string toText(double v);
std::string toText(bool v);  // "True", "False"

// As few digits as give back the same value when parsed.
std::string shortest(float v);
std::string shortest(double v);

// Exactly this many decimals, half away from zero: fixed(2.5, 0) is "3", fixed(1.0, 2) "1.00".
std::string fixed(float v, int decimals);
std::string fixed(double v, int decimals);
// By a pattern that starts with "0": "0" is a digit always, "#" a decimal unless it is a trailing zero. "0.#", "0.00",
// "00".
std::string formatNumber(float v, std::string_view pattern);
std::string formatNumber(double v, std::string_view pattern);
// With leading zeros up to this many digits; a minus stands before them.
std::string padded(int64_t v, int digits);
// Upper-case hexadecimal with at least this many digits.
std::string hex(uint64_t v, int digits = 1);

// --- Reading: nothing when the whole text is no such number or does not fit

// Blanks around it and a sign are allowed.
std::optional<int32_t> parseInt32(std::string_view text);
std::optional<uint32_t> parseUInt32(std::string_view text);
std::optional<int64_t> parseInt64(std::string_view text);
std::optional<uint64_t> parseHex(std::string_view text);  // digits only

// With exponent; "," between digits before the point is skipped, or refuses the text.
enum class Groups { Skip, Refuse };
std::optional<float> parseFloat(std::string_view text, Groups groups = Groups::Skip);
std::optional<double> parseDouble(std::string_view text, Groups groups = Groups::Skip);
// Every style that people write: also a sign behind it, parentheses for a negative one, a currency sign.
std::optional<double> parseAnyNumber(std::string_view text);
// "true" or "false" in any case, blanks around it.
std::optional<bool> parseBool(std::string_view text);

}  // namespace platform
