/*
 * Turns JSON text into Values and Values into JSON text. The Reader looks at the next token of the
 * UTF-16 text and calls the matching parse function, which comes back to ParseValue for nested
 * values; when one returns false, its place becomes the error index. The Writer walks a Value in
 * the same way and appends plain ASCII. JsonDecode keeps its text and the error index, from which
 * GetLastErrorSnippet cuts its piece.
 */
#include "shelf/core/VrnJson.h"

#include <algorithm>
#include <cmath>

#include "platform/base/number.h"
#include "platform/base/text.h"

namespace client {

namespace {

// Bounds the recursion of both Reader and Writer: 128 brackets may be open at once, one more
// fails.
constexpr int kDeepest = 128;

// NextToken computes tokens from positions, so the order from TOKEN_CURLY_OPEN to TOKEN_NULL must
// match its signs and words.
enum Token {
  TOKEN_NONE,  // end of the text, or a character that starts no token
  TOKEN_CURLY_OPEN,
  TOKEN_CURLY_CLOSE,
  TOKEN_SQUARED_OPEN,
  TOKEN_SQUARED_CLOSE,
  TOKEN_COLON,
  TOKEN_COMMA,
  TOKEN_STRING,
  TOKEN_NUMBER,
  TOKEN_TRUE,
  TOKEN_FALSE,
  TOKEN_NULL,
};

// Functions that return false leave the place where they failed in `at`.
class Reader {
 public:
  size_t at = 0;

  explicit Reader(std::u16string_view text) : text_(text) {}

  bool ParseValue(Value& value) {
    switch (LookAhead()) {
      case TOKEN_CURLY_OPEN:
        return ParseObject(value);
      case TOKEN_SQUARED_OPEN:
        return ParseArray(value);
      case TOKEN_STRING: {
        std::string text;
        if (!ParseString(text)) return false;
        value = std::move(text);
        return true;
      }
      case TOKEN_NUMBER:
        value = ParseNumber();
        return true;
      case TOKEN_TRUE:
      case TOKEN_FALSE:
        value = NextToken() == TOKEN_TRUE;
        return true;
      case TOKEN_NULL:
        NextToken();
        value = nullptr;
        return true;
      default:
        return false;
    }
  }

 private:
  void EatWhitespace() { at = std::min(text_.find_first_not_of(u" \t\n\r", at), text_.size()); }

  Token NextToken() {
    EatWhitespace();
    if (at == text_.size()) return TOKEN_NONE;
    static constexpr std::u16string_view signs = u"{}[]:,\"-0123456789";
    if (const size_t sign = signs.find(text_[at]); sign != signs.npos) {
      ++at;
      // '{' at index 0 gives 1, and the quote at 6 gives 7, TOKEN_STRING. '-' and the digits, from
      // 7 on, all end at 8, TOKEN_NUMBER.
      return Token(std::min<size_t>(sign + TOKEN_CURLY_OPEN, TOKEN_NUMBER));
    }
    static constexpr std::u16string_view words[] = {u"true", u"false", u"null"};
    for (int i = 0; i < 3; ++i) {
      if (!text_.substr(at).starts_with(words[i])) continue;
      at += words[i].size();
      return Token(TOKEN_TRUE + i);
    }
    return TOKEN_NONE;
  }
  // Needed before strings and numbers, whose parsers must still find the quote or the first digit
  // that NextToken steps over.
  Token LookAhead() {
    const size_t before = at;
    const Token token = NextToken();
    at = before;
    return token;
  }

  // Between the brackets; commas between the items may be missing or too many.
  template <class Item>
  bool ParseItems(Token close, Item&& parseItem) {
    // The failing paths leave depth_ as it is, since a failure ends the whole parse.
    if (depth_ == kDeepest) return false;
    ++depth_;
    NextToken();
    for (Token token; (token = LookAhead()) != close;) {
      if (token == TOKEN_COMMA)
        NextToken();
      else if (token == TOKEN_NONE || !parseItem())
        return false;
    }
    NextToken();
    --depth_;
    return true;
  }
  bool ParseObject(Value& value) {
    // The value shares the table, so members set later through `table` show up in it.
    const auto table = std::make_shared<VrnJson::Table>();
    value = table;
    return ParseItems(TOKEN_CURLY_CLOSE, [&] {
      std::string key;
      Value member;
      if (!ParseString(key) || NextToken() != TOKEN_COLON || !ParseValue(member)) return false;
      table->set(key, std::move(member));
      return true;
    });
  }
  bool ParseArray(Value& value) {
    ValueList list;
    const bool complete = ParseItems(TOKEN_SQUARED_CLOSE, [&] { return ParseValue(list.emplace_back()); });
    value = std::move(list);
    return complete;
  }

  // Whatever stands first counts as the opening quote.
  bool ParseString(std::string& value) {
    EatWhitespace();
    ++at;
    std::u16string text;
    while (at < text_.size()) {
      const char16_t c = text_[at++];
      if (c == '"') {
        value = toUtf8(text);
        return true;
      }
      if (c != '\\') {
        text += c;
        continue;
      }
      if (at == text_.size()) return false;
      const char16_t escaped = text_[at++];
      // Paired by position: 'n' is at 5 in both. An escaped character that isn't listed, 'u'
      // aside, adds nothing to the text.
      static constexpr std::u16string_view letters = u"\"\\/bfnrt", meanings = u"\"\\/\b\f\n\r\t";
      if (escaped == 'u') {
        if (text_.size() - at < 4) return false;
        text.append(u"&#x").append(text_.substr(at, 4)).append(u";");
        at += 4;
      } else if (const size_t i = letters.find(escaped); i != letters.npos) {
        text += meanings[i];
      }
    }
    return false;
  }

  double ParseNumber() {
    EatWhitespace();
    // Takes the whole run of number characters, such as -12.5e3 before a comma, and leaves the
    // check of its form to parseDouble.
    const size_t end = std::min(text_.find_first_not_of(u"0123456789+-.eE", at), text_.size());
    const std::string digits = toUtf8(text_.substr(at, end - at));
    const auto number = parseDouble(digits, Groups::Refuse);
    // Throws instead of returning false, so JsonDecode ends before it sets lastErrorIndex, which
    // keeps its earlier value.
    if (!number) throw BadData("\"" + digits + "\" is no number");
    at = end;
    return *number;
  }

  std::u16string_view text_;
  int depth_ = 0;
};

class Writer {
 public:
  explicit Writer(std::string& out) : out_(out) {}

  bool SerializeValue(const Value& value) {
    switch (value.kind()) {
      case Value::Kind::None:
        out_ += "null";
        return true;
      case Value::Kind::Bool:
        out_ += value.number() != 0 ? "true" : "false";
        return true;
      case Value::Kind::Text:
        SerializeString(value.text());
        return true;
      default:
        if (!value.isNumber()) return SerializeObjectOrArray(value);
        SerializeNumber(value.number());
        return true;
    }
  }

  bool SerializeObjectOrArray(const Value& value) {
    if (value.kind() == Value::Kind::List)
      return SerializeItems("[]", value.list(), [&](const Value& item) { return SerializeValue(item); });
    const auto member = [&](const auto& one) {
      SerializeString(one.first);
      out_ += ':';
      return SerializeValue(one.second);
    };
    // Both table types give pairs of key and value, so one lambda writes either. An object of
    // another type fails the whole encoding.
    if (const auto table = value.shared<VrnJson::Table>()) return SerializeItems("{}", *table, member);
    if (const auto texts = value.shared<VrnJson::TextTable>()) return SerializeItems("{}", *texts, member);
    return false;
  }

 private:
  template <class List, class Item>
  bool SerializeItems(const char* brackets, const List& list, Item&& writeItem) {
    if (depth_ == kDeepest) return false;  // also when a table holds itself
    ++depth_;
    out_ += brackets[0];
    bool first = true;
    for (const auto& item : list) {
      if (!first) out_ += ", ";
      first = false;
      if (!writeItem(item)) return false;
    }
    out_ += brackets[1];
    --depth_;
    return true;
  }

  void SerializeString(std::string_view text) {
    out_ += '"';
    for (const char16_t unit : toUtf16(text)) {
      static constexpr std::u16string_view special = u"\b\t\n\f\r\"\\";
      if (const size_t i = special.find(unit); i != special.npos)
        out_ += {'\\', "btnfr\"\\"[i]};
      else if (unit >= 32 && unit <= 126)
        out_ += char(unit);
      else
        out_ += "\\u" + toLower(hex(unit, 4));
    }
    out_ += '"';
  }
  // JSON has no NaN or infinity, so null is written for them.
  void SerializeNumber(double number) { out_ += std::isfinite(number) ? toText(number) : "null"; }

  std::string& out_;
  int depth_ = 0;
};

}  // namespace

Value VrnJson::JsonDecode(std::string_view json) {
  // The Reader only views lastDecode, which must stay unchanged until the parse is over.
  lastDecode = toUtf16(json);
  Reader reader(lastDecode);
  Value value;
  const bool good = reader.ParseValue(value);
  lastErrorIndex = good ? -1 : int32_t(reader.at);
  return good ? value : Value();
}

std::string VrnJson::GetLastErrorSnippet() {
  if (LastDecodeSuccessful()) return {};
  const size_t at = size_t(lastErrorIndex);  // beyond a shorter text that threw since
  // Up to 5 characters before the error and 16 from it on: index 20 shows those from 15 to 35.
  return toUtf8(lastDecode.substr(0, at + 16).erase(0, at - std::min<size_t>(at, 5)));
}

std::optional<std::string> VrnJson::JsonEncode(const Value& json) {
  std::string text;
  if (!Writer(text).SerializeValue(json)) return {};
  return text;
}

// Appends to `builder`; on false, what was written before the failure stays there, while
// JsonEncode drops it.
bool VrnJson::SerializeObjectOrArray(const Value& objectOrArray, std::string& builder) {
  return Writer(builder).SerializeObjectOrArray(objectOrArray);
}

}  // namespace client
