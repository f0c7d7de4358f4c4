/*
 * Reads JSON by hand as far as brackets, commas, names and comments go, and leaves single texts,
 * numbers and words to parseJson. A Reader walks once over the decoded text with one position and
 * a line count; value() and member() call each other for nested containers and build a tree whose
 * nodes know their place. Lookups, kind checks and the way back to a bare Json work on that tree.
 */
#include "demo/pack/WrittenJson.h"

#include <algorithm>

#include "platform/base/text.h"
#include "platform/io/file.h"

namespace client {

namespace {

class Reader {
 public:
  explicit Reader(const std::string& file) : file_(file), text_(decodeText(readFile(file))) {}

  WrittenJson whole() {
    WrittenJson all = value(0);
    if (next() != '\0') throw wrong("there is more behind the end; is a bracket too many?");
    return all;
  }

 private:
  SourceError wrong(const std::string& what) const { return {file_, line_, what}; }

  // The first character that means something; 0 at the end.
  char next() {
    for (; at_ < text_.size(); ++at_) {
      // A comment is skipped up to its line break, which the count below must still see. Without
      // one, find gives npos and min stops at the last character, so that ++at_ ends the text.
      if (text_.compare(at_, 2, "//") == 0)
        at_ = std::min(text_.find('\n', at_), text_.size() - 1);
      else if (!isBlank(text_[at_]))
        return text_[at_];
      if (text_[at_] == '\n') ++line_;
    }
    return '\0';
  }
  bool take(char wanted) { return next() == wanted && ++at_; }

  WrittenJson value(int depth) {
    const char first = next();
    WrittenJson read{.file = file_, .line = line_};
    if (first != '{' && first != '[') {
      read.value = single();
      return read;
    }
    if (depth > 100) throw wrong("it is nested too deeply");
    const bool object = first == '{';
    const char last = object ? '}' : ']';
    read.value = object ? Json(Json::Object{}) : Json(Json::Array{});
    // Asking for the closing bracket before an item lets empty containers and a comma behind the
    // last item through.
    for (++at_; !take(last);) {
      if (next() == '\0') throw read.wrong(std::string("this ") + first + " is never closed");
      read.parts.push_back(object ? member(read, depth) : value(depth + 1));
      // Kept before take() looks further, because next() may run over line breaks and the comma is
      // missing where the item ended. At the end of the text nothing is thrown here; the next
      // round reports the open bracket.
      const int end = line_;
      if (!take(',') && next() != last && next() != '\0')
        throw SourceError(file_, end, std::string("a comma or ") + last + " is missing");
    }
    return read;
  }

  WrittenJson member(const WrittenJson& of, int depth) {
    if (next() != '"') throw wrong("a member's name in quotes is missing");
    const std::string key = single().text();
    if (of.find(key)) throw wrong("\"" + key + "\" stands twice");
    if (!take(':')) throw wrong("a colon is missing behind \"" + key + "\"");
    WrittenJson read = value(depth + 1);
    read.key = key;
    return read;
  }

  // A text, a number or a word.
  Json single() {
    const size_t start = at_;
    if (text_[at_] == '"') {
      // A backslash takes the next character with it, so that \" doesn't end the text. This can
      // carry at_ beyond the end, hence the >= below.
      for (++at_; at_ < text_.size() && text_[at_] != '"' && text_[at_] != '\n'; ++at_) at_ += text_[at_] == '\\';
      if (at_ >= text_.size() || text_[at_++] != '"') throw wrong("a text has no end in its line");
    } else {
      at_ = std::min(text_.find_first_of(",:]}/ \t\r\n", at_), text_.size());
    }
    const std::string word = text_.substr(start, at_ - start);
    try {
      return parseJson(word);
    } catch (const BadData&) {
      throw wrong(word.empty() ? "a value is missing" : word + " is no value; texts stand in double quotes");
    }
  }

  const std::string file_, text_;
  size_t at_ = 0;
  int line_ = 1;
};

}  // namespace

WrittenJson WrittenJson::read(const std::string& file) { return Reader(file).whole(); }

const WrittenJson* WrittenJson::find(std::string_view member) const {
  const auto found = std::ranges::find(parts, member, &WrittenJson::key);
  // Items of a list have an empty key; without the check for an object, an empty name would find
  // the first of them.
  return value.isObject() && found != parts.end() ? &*found : nullptr;
}

WrittenJson* WrittenJson::find(std::string_view member) {
  return const_cast<WrittenJson*>(std::as_const(*this).find(member));
}

const WrittenJson& WrittenJson::operator[](std::string_view member) const {
  static const WrittenJson none;
  const WrittenJson* found = find(member);
  return found ? *found : none;
}

Json WrittenJson::plain() const {
  Json all = value;
  for (const WrittenJson& part : parts) value.isObject() ? all.set(part.key, part.plain()) : all.add(part.plain());
  return all;
}

const WrittenJson& WrittenJson::as(Json::Kind kind) const {
  // In the order of Json::Kind, whose number picks the text.
  static constexpr const char* kinds[] = {
      "null", "true or false", "a whole number", "a number", "a text", "a list [...]", "an object with members {...}"};
  if (value.kind() == kind || (kind == Json::Kind::Double && value.isNumber())) return *this;
  throw wrong((key.empty() ? "this" : "\"" + key + "\"") + " must be " + kinds[size_t(kind)]);
}

}  // namespace client
