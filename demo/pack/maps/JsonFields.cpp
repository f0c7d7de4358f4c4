/*
 * Lets a callback pull members out of one JSON object, notes every name it asks for, and then
 * rejects the object if a member was never asked for. The callback runs first and the search for
 * unknown names last, so asking for an optional member is also what makes it legal. Nested objects
 * and arrays go through the same Read with a longer path. Faults carry the JSON node they concern,
 * and the Read that takes a whole file turns them into errors with a place.
 */
#include "demo/pack/maps/JsonFields.h"

#include <algorithm>

#include "demo/pack/SourceJson.h"
#include "platform/base/number.h"

namespace client {

void JsonFields::Read(const Json& object, const std::string& path, const Reader& reader) {
  if (!object.isObject()) throw Fault(object, (path.empty() ? "the file" : path) + " is an object");
  JsonFields fields(object, path.empty() ? "" : path + ".");
  reader(fields);
  for (const auto& [name, member] : object.members()) {
    if (fields.taken_.count(name)) continue;
    std::string known;
    for (const std::string& one : fields.taken_) known += (known.empty() ? "" : ", ") + one;
    fields.check(false, name.c_str(), "is unknown; there are: " + known);
  }
}

void JsonFields::Read(const SourceJson& file, const Reader& reader) {
  try {
    Read(file.root, "", reader);
  } catch (const Fault& fault) {
    // The fault only refers to its node, so it is translated here, while the file that owns the
    // node is still alive.
    throw file.wrong(fault.place, fault.what());
  }
}

const Json& JsonFields::take(const char* name) {
  // Noted even when the object has no such member, so the list of known names in a complaint also
  // shows the absent ones.
  taken_.insert(name);
  return object_[name];
}

void JsonFields::check(bool holds, const char* name, const std::string& fault) const {
  if (!holds) throw Fault(has(name) ? object_[name] : object_, path_ + name + " " + fault);
}

// The common start, the common end and the allowed letters must together cover the longer name.
// For "color" and "colour" that is 4 + 1 + 1 = 6, just enough for six letters.
bool IsSlip(const std::string& a, const std::string& b, size_t letters) {
  const size_t longer = std::max(a.size(), b.size()), shorter = std::min(a.size(), b.size());
  const auto begin = size_t(std::ranges::mismatch(a, b).in1 - a.begin());
  const auto end = size_t(std::mismatch(a.rbegin(), a.rend(), b.rbegin(), b.rend()).first - a.rbegin());
  return longer - shorter <= 1 && begin + end + letters >= longer;
}

JsonFields::Fault JsonFields::missing(const std::string& name) const {
  for (const auto& [other, member] : object_.members())
    if (IsSlip(other, name, 1)) return {member, path_ + name + " is missing; is it \"" + other + "\"?"};
  return {object_, path_ + name + " is missing"};
}

bool JsonFields::object(const char* name, const Reader& reader) {
  const Json& member = take(name);
  // Null counts as absent: the reader isn't called, so what it needs isn't demanded either.
  if (!member.isNull()) Read(member, path_ + name, reader);
  return !member.isNull();
}

void JsonFields::each(const char* name, const Reader& reader) {
  const Json& member = take(name);
  check(member.isNull() || member.isArray(), name, "is an array");
  for (size_t i = 0; i < member.size(); ++i) Read(member[i], path_ + name + "[" + std::to_string(i) + "]", reader);
}

int32_t JsonFields::oneOf(const char* name, const std::vector<std::string>& words) {
  // The first word is the default, so an absent member gives 0, and words must not be empty.
  std::string word = words[0], all;
  (*this)(name, word);
  for (const std::string& one : words) all += " \"" + one + "\"";
  const auto found = std::ranges::find(words, word);
  check(found != words.end(), name, "is one of" + all);
  return int32_t(found - words.begin());
}

void JsonFields::read(const Json& json, const std::string& path, float& value) {
  // Written as a negation so that NaN fails too.
  if (!json.isNumber() || !(std::abs(json.number()) < 1e9)) throw Fault(json, path + " is a number");
  value = float(json.number());
}

void JsonFields::read(const Json& json, const std::string& path, int32_t& value) {
  // The cast there and back finds numbers beyond 32 bits: 4294967297 would become 1.
  if (json.kind() != Json::Kind::Whole || json.whole() != int32_t(json.whole()))
    throw Fault(json, path + " is a whole number");
  value = int32_t(json.whole());
}

void JsonFields::read(const Json& json, const std::string& path, bool& value) {
  if (json.kind() != Json::Kind::Bool) throw Fault(json, path + " is true or false");
  value = json.boolean();
}

void JsonFields::read(const Json& json, const std::string& path, std::string& value) {
  if (!json.isText()) throw Fault(json, path + " is a text");
  value = json.text();
}

void JsonFields::read(const Json& json, const std::string& path, Color& value) {
  // Six digits get an opaque alpha: "#ffd8a0" is read as "#ffd8a0ff".
  const std::string text = json.text() + (json.text().size() == 7 ? "ff" : "");
  const std::optional<uint64_t> bits = text.size() == 9 && text[0] == '#' ? parseHex(text.substr(1)) : std::nullopt;
  if (!bits) throw Fault(json, path + " is a colour like \"#ffd8a0\"");
  value = toFloats({uint8_t(*bits >> 24), uint8_t(*bits >> 16), uint8_t(*bits >> 8), uint8_t(*bits)});
}

}  // namespace client
