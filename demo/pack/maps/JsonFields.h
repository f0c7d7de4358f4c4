// JsonFields: reads the members of an object in a source, and complains of those that are wrong or unknown.
//
//   JsonFields::Read(json["fog"], "fog", [&](JsonFields& f) { f("color", fog.color)("from", fog.from); });
//
// A member that isn't there leaves its variable as it is. Faults throw BadData with the member's path, or SourceError
// with its line when a file is read.
#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/error.h"
#include "platform/base/json.h"
#include "platform/base/math.h"

namespace client {

class SourceJson;

// Whether they differ in one place alone, by so many letters at most, and are about as long.
bool IsSlip(const std::string& a, const std::string& b, size_t letters);

class JsonFields {
 public:
  using Reader = std::function<void(JsonFields&)>;
  static void Read(const Json& object, const std::string& path, const Reader& reader);
  static void Read(const SourceJson& file, const Reader& reader);

  // Numbers, texts, bools, vectors as arrays, colours as "#rrggbb" or "#rrggbbaa", and arrays of all these.
  template <class T>
  JsonFields& operator()(const char* name, T& value) {
    if (const Json& member = take(name); !member.isNull()) read(member, path_ + name, value);
    return *this;
  }
  template <class T>
  JsonFields& need(const char* name, T& value) {
    if (!has(name)) throw missing(name);
    return (*this)(name, value);
  }
  // An object, and an array of objects; false when it isn't there.
  bool object(const char* name, const Reader& reader);
  void each(const char* name, const Reader& reader);
  // The place of its text among these words.
  int32_t oneOf(const char* name, const std::vector<std::string>& words);

  bool has(const char* name) const { return object_.has(name); }
  const Json& take(const char* name);
  void check(bool holds, const char* name, const std::string& fault) const;

 private:
  struct Fault : BadData {
    Fault(const Json& place, const std::string& what) : BadData(what), place(place) {}
    const Json& place;
  };

  Fault missing(const std::string& name) const;

  JsonFields(const Json& object, std::string path) : object_(object), path_(std::move(path)) {}

  static void read(const Json& json, const std::string& path, float& value);
  static void read(const Json& json, const std::string& path, int32_t& value);
  static void read(const Json& json, const std::string& path, bool& value);
  static void read(const Json& json, const std::string& path, std::string& value);
  static void read(const Json& json, const std::string& path, Color& value);
  template <glm::length_t N, class T>
  static void read(const Json& json, const std::string& path, glm::vec<N, T>& value) {
    if (json.items().size() != N) throw Fault(json, path + " is an array of " + std::to_string(N) + " numbers");
    for (int i = 0; i < N; ++i) read(json[i], path, value[i]);
  }
  template <class T>
  static void read(const Json& json, const std::string& path, std::vector<T>& values) {
    if (!json.isArray()) throw Fault(json, path + " is an array");
    values.clear();
    for (const Json& item : json.items()) read(item, path, values.emplace_back());
  }

  const Json& object_;
  const std::string path_;
  std::set<std::string> taken_;
};

}  // namespace client
