// Json: a JSON document that keeps the order of members and the kind of numbers.
//
//   Json j = parseJson(text);                       // throws BadData with the place of the fault
//   int level = int(j["hero"]["level"].whole(1));   // what is missing or of another kind reads as the default
//   Json out; out.set("name", "Lin").set("level", 3); writeJson(out)   // {"name":"Lin","level":3}
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "platform/base/ordered_map.h"

namespace platform {

class Json {
 public:
  // The order of the kinds is the order of the alternatives below. Whole: without point or exponent.
  enum class Kind { Null, Bool, Whole, Double, Text, Array, Object };
  using Array = std::vector<Json>;
  using Object = OrderedMap<std::string, Json>;

  Json() = default;
  Json(std::nullptr_t) {}
  Json(bool v) : data_(v) {}
  template <class T>
  requires(std::is_integral_v<T> && !std::is_same_v<T, bool>) Json(T v) : data_(int64_t(v)) {}
  Json(double v) : data_(v) {}
  Json(std::string v) : data_(std::move(v)) {}
  Json(std::string_view v) : data_(std::string(v)) {}
  Json(const char* v) : data_(std::string(v)) {}
  Json(Array v) : data_(std::move(v)) {}
  Json(Object v) : data_(std::move(v)) {}

  Kind kind() const { return Kind(data_.index()); }
  bool isNull() const { return kind() == Kind::Null; }
  bool isNumber() const { return kind() == Kind::Whole || kind() == Kind::Double; }
  bool isText() const { return kind() == Kind::Text; }
  bool isArray() const { return kind() == Kind::Array; }
  bool isObject() const { return kind() == Kind::Object; }

  // The value; `otherwise` when this is of another kind. Both number kinds answer both questions.
  bool boolean(bool otherwise = false) const;
  int64_t whole(int64_t otherwise = 0) const;
  double number(double otherwise = 0) const;
  std::string text(std::string_view otherwise = {}) const;

  // Elements of an array, members of an object; empty for other kinds.
  const Array& items() const;
  const Object& members() const;
  size_t size() const;

  // Null when it is not there.
  const Json& operator[](std::string_view member) const;
  const Json& operator[](const char* member) const { return (*this)[std::string_view(member)]; }
  const Json& operator[](size_t index) const;
  const Json& operator[](int index) const { return (*this)[size_t(index)]; }
  bool has(std::string_view member) const;

  // Gives the object this member, at its old place if it had one; anything but an object becomes one first.
  Json& set(std::string_view member, Json value);
  // Appends to the array; anything but an array becomes one first.
  Json& add(Json item);
  void remove(std::string_view member);
  // To change in place; nullptr when it is not there.
  Json* find(std::string_view member);
  Json* find(size_t index);

  bool operator==(const Json& other) const;

 private:
  std::variant<std::monostate, bool, int64_t, double, std::string, Array, Object> data_;
};

struct JsonLimits {
  size_t depth = 128;
  size_t bytes = 64 << 20;
};
// Throws BadData for no JSON, beyond the limits, and for numbers that no float can hold. Of one name the last counts.
Json parseJson(std::string_view text, const JsonLimits& limits = {});
// In one line without spaces, or indented by two spaces a level.
enum class JsonStyle { Compact, Indented };
std::string writeJson(const Json& json, JsonStyle style = JsonStyle::Compact);

}  // namespace platform
