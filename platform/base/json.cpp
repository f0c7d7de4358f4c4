/*
 * Reads, changes and writes JSON documents whose nodes each hold one kind of value in a variant.
 * Reading a node as the wrong kind does not throw but yields the caller's default or a shared
 * empty value. parseJson lets nlohmann's event parser drive a Builder, which puts each value
 * straight into its place in the tree; writeJson walks the tree recursively and appends to a
 * single string. Whole numbers and doubles are separate kinds, and both directions take care to
 * keep them apart.
 */
#include "platform/base/json.h"

#include <cmath>
#include <nlohmann/json.hpp>

#include "platform/base/error.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "platform/base/text.h"

namespace platform {

bool Json::boolean(bool otherwise) const {
  const bool* v = std::get_if<bool>(&data_);
  return v ? *v : otherwise;
}

int64_t Json::whole(int64_t otherwise) const {
  if (const int64_t* v = std::get_if<int64_t>(&data_)) return *v;
  const double* v = std::get_if<double>(&data_);
  return v ? truncateLong(*v) : otherwise;
}

// Whole numbers beyond 2^53 can lose their last digits here: 9007199254740993 becomes
// 9007199254740992.
double Json::number(double otherwise) const {
  if (const int64_t* v = std::get_if<int64_t>(&data_)) return double(*v);
  const double* v = std::get_if<double>(&data_);
  return v ? *v : otherwise;
}

std::string Json::text(std::string_view otherwise) const {
  const std::string* v = std::get_if<std::string>(&data_);
  return v ? *v : std::string(otherwise);
}

const Json::Array& Json::items() const {
  // Static, because a reference is returned and must outlive the call.
  static const Array none;
  const Array* v = std::get_if<Array>(&data_);
  return v ? *v : none;
}

const Json::Object& Json::members() const {
  static const Object none;
  const Object* v = std::get_if<Object>(&data_);
  return v ? *v : none;
}

// Text and all other single values have size 0.
size_t Json::size() const { return isObject() ? members().size() : items().size(); }

static const Json& null() {
  static const Json none;
  return none;
}

// A missing member, or a node that is no object, gives the shared null, so lookups can be chained
// through several levels without a test at each one.
const Json& Json::operator[](std::string_view member) const {
  const Json* found = members().find(member);
  return found ? *found : null();
}

const Json& Json::operator[](size_t index) const { return index < items().size() ? items()[index] : null(); }

// Tells a member that holds null from one that is missing, which operator[] does not.
bool Json::has(std::string_view member) const { return members().contains(member); }

Json& Json::set(std::string_view member, Json value) {
  // A node of another kind loses its value and becomes an object; add() does the same with arrays.
  // Both return the container, not the new element, so that calls can be chained.
  if (!isObject()) data_ = Object();
  std::get<Object>(data_).set(member, std::move(value));
  return *this;
}

Json& Json::add(Json item) {
  if (!isArray()) data_ = Array();
  std::get<Array>(data_).push_back(std::move(item));
  return *this;
}

void Json::remove(std::string_view member) {
  if (Object* object = std::get_if<Object>(&data_)) object->erase(member);
}

Json* Json::find(std::string_view member) {
  Object* object = std::get_if<Object>(&data_);
  return object ? object->find(member) : nullptr;
}

// The pointer leads into the array's storage, so adding items to the array can leave it dangling.
Json* Json::find(size_t index) {
  Array* array = std::get_if<Array>(&data_);
  return array && index < array->size() ? &(*array)[index] : nullptr;
}

// The kinds have to match as well: the whole number 1 and the double 1.0 are not equal.
bool Json::operator==(const Json& other) const { return data_ == other.data_; }

// --- Reading

namespace {

// Takes the parser's events and builds the document.
class Builder : public nlohmann::json_sax<nlohmann::json> {
 public:
  explicit Builder(size_t depth) : depth_(depth) {}

  Json root;
  // Set by a handler before it returns false, which stops the parser; parseJson puts it into the
  // exception.
  std::string fault;

  bool null() override { return value(nullptr); }
  bool boolean(bool v) override { return value(v); }
  bool number_integer(int64_t v) override { return value(v); }
  // Numbers above INT64_MAX, such as 9223372036854775808, become doubles and may be rounded.
  bool number_unsigned(uint64_t v) override { return v <= INT64_MAX ? value(v) : value(double(v)); }
  // Most are read as floats, where such a one would be infinite.
  bool number_float(double v, const std::string& text) override {
    // 1e39 is finite as a double but beyond the largest float, about 3.4e38, so it is refused.
    if (std::isfinite(float(v))) return value(v);
    fault = "the number " + text + " is too large";
    return false;
  }
  bool string(std::string& v) override { return value(std::move(v)); }
  bool binary(binary_t&) override { return false; }
  bool start_object(size_t) override { return open(Json::Object()); }
  bool start_array(size_t) override { return open(Json::Array()); }
  bool key(std::string& name) override {
    // Kept until the value's own event arrives. A container is placed under its name as soon as it
    // opens, so the names inside it may overwrite this one.
    name_ = std::move(name);
    return true;
  }
  bool end_object() override { return close(); }
  bool end_array() override { return close(); }
  bool parse_error(size_t, const std::string&, const nlohmann::json::exception& e) override {
    const std::string_view text = e.what();
    // Without the parser's own error number in front.
    fault = text.substr(text.starts_with('[') ? text.find("] ") + 2 : 0);
    return false;
  }

 private:
  // Stores a value as the root or in the innermost open container and returns where it now lies,
  // which open() needs in order to fill it further.
  Json* place(Json v) {
    if (open_.empty()) return &(root = std::move(v));
    Json& parent = *open_.back();
    // add() is done before size() is asked for, so the index is that of the new item.
    if (parent.isArray()) return parent.add(std::move(v)).find(parent.size() - 1);
    // The name is not moved from, as it is needed again to find the member.
    return parent.set(name_, std::move(v)).find(name_);
  }
  bool value(Json v) {
    place(std::move(v));
    return true;
  }
  bool open(Json container) {
    // With a depth of 2, [[1]] is accepted and [[[1]]] is not. For parsed documents this also
    // bounds the recursion of writeValue.
    if (open_.size() >= depth_) {
      fault = "nested too deeply";
      return false;
    }
    open_.push_back(place(std::move(container)));
    return true;
  }
  bool close() {
    open_.pop_back();
    return true;
  }

  size_t depth_;
  std::vector<Json*> open_;  // a container doesn't move while its last element is being filled
  std::string name_;
};

}  // namespace

Json parseJson(std::string_view text, const JsonLimits& limits) {
  if (text.size() > limits.bytes) throw BadData("JSON: larger than " + toText(uint64_t(limits.bytes)) + " bytes");
  Builder builder(limits.depth);
  // The parser also fails when anything but white space follows the document.
  if (!nlohmann::json::sax_parse(text.begin(), text.end(), &builder)) throw BadData("JSON: " + builder.fault);
  // A member of a local object is not moved on return by itself; without std::move the whole tree
  // would be copied.
  return std::move(builder.root);
}

// --- Writing

namespace {

void writeText(std::string& out, std::string_view text) {
  // Relies on validUtf8 returning text that passes isUtf8; otherwise this call would repeat
  // without end.
  if (!isUtf8(text)) return writeText(out, validUtf8(text));
  out += '"';
  for (char c : text) {
    static constexpr std::string_view special = "\"\\\b\f\n\r\t", letters = "\"\\bfnrt";
    // The two strings run in parallel: a line feed is found at index 4 of the first, and index 4
    // of the second is n.
    if (const size_t i = special.find(c); i != std::string_view::npos) {
      out += {'\\', letters[i]};
    } else if (uint8_t(c) < 0x20) {
      // The byte is compared as unsigned, since the bytes of characters beyond ASCII may be
      // negative as char and would be taken for control characters.
      out += "\\u" + hex(uint8_t(c), 4);
    } else {
      out += c;
    }
  }
  out += '"';
}

void writeValue(std::string& out, const Json& json, JsonStyle style, size_t level) {
  const auto newLine = [&](size_t indent) {
    if (style == JsonStyle::Indented) out.append("\n").append(indent * 2, ' ');
  };
  // Commas go before each element but the first. An empty list leaves `first` true, so it stays []
  // or {} on one line in the indented style too.
  const auto all = [&](char open, char close, const auto& list, auto&& writeOne) {
    out += open;
    bool first = true;
    for (const auto& one : list) {
      if (!first) out += ',';
      first = false;
      newLine(level + 1);
      writeOne(one);
    }
    if (!first) newLine(level);
    out += close;
  };
  switch (json.kind()) {
    case Json::Kind::Null:
      out += "null";
      break;
    case Json::Kind::Bool:
      out += json.boolean() ? "true" : "false";
      break;
    case Json::Kind::Whole:
      out += toText(json.whole());
      break;
    case Json::Kind::Double: {
      const double v = json.number();
      // NaN is written as null too, so such a number comes back as Null and not as Double.
      const std::string digits = std::isfinite(v) ? shortest(v) : "null";  // JSON has no infinity
      // The double 3 has the digits 3 and is written as 3.0, or it would be read back as a whole
      // number. The n in the search keeps null from getting a fraction.
      out += digits;
      // A point keeps its kind when it is read again.
      if (digits.find_first_of(".En") == std::string::npos) out += ".0";
      break;
    }
    case Json::Kind::Text:
      writeText(out, json.text());
      break;
    case Json::Kind::Array:
      all('[', ']', json.items(), [&](const Json& item) { writeValue(out, item, style, level + 1); });
      break;
    case Json::Kind::Object:
      all('{', '}', json.members(), [&](const auto& member) {
        writeText(out, member.first);
        out += style == JsonStyle::Indented ? ": " : ":";
        writeValue(out, member.second, style, level + 1);
      });
  }
}

}  // namespace

std::string writeJson(const Json& json, JsonStyle style) {
  std::string out;
  writeValue(out, json, style, 0);
  return out;
}

}  // namespace platform
