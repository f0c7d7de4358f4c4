#include "platform/app/prefs.h"

#include <limits>

#include "platform/app/paths.h"
#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/io/file.h"

namespace platform::prefs {

namespace {

struct Store {
  std::string path;
  Json values{Json::Object()};
  bool changed = false;

  Store() { read(); }
  void read() {
    path = joinPath(persistentFolder(), "preferences.json");
    values = Json::Object();
    changed = false;
    if (!fileExists(path)) return;
    try {
      values = parseJson(readText(path));
      if (values.isObject()) return;
    } catch (const BadData&) {
    }
    logWarning("the preferences can't be read and start anew; the old file is kept as " + path + ".broken");
    values = Json::Object();
    moveFile(path, path + ".broken");
  }
  void set(std::string_view name, Json value) {
    if (values[name] == value) return;
    values.set(name, std::move(value));
    changed = true;
  }
};
Store& store() {
  static Store s;
  return s;
}

}  // namespace

std::string text(std::string_view name, std::string_view otherwise) { return store().values[name].text(otherwise); }

int32_t number(std::string_view name, int32_t otherwise) {
  const Json& value = store().values[name];
  const int64_t whole = value.whole(otherwise);
  using Limits = std::numeric_limits<int32_t>;
  return value.kind() == Json::Kind::Whole && whole >= Limits::min() && whole <= Limits::max() ? int32_t(whole)
                                                                                               : otherwise;
}

float decimal(std::string_view name, float otherwise) { return float(store().values[name].number(otherwise)); }

void setText(std::string_view name, std::string_view value) { store().set(name, value); }
void setNumber(std::string_view name, int32_t value) { store().set(name, value); }
void setDecimal(std::string_view name, float value) { store().set(name, double(value)); }

bool has(std::string_view name) { return store().values.has(name); }
void remove(std::string_view name) {
  if (!has(name)) return;
  store().values.remove(name);
  store().changed = true;
}
void removeAll() {
  store().changed |= store().values.size() > 0;
  store().values = Json::Object();
}

void save() {
  Store& s = store();
  if (!s.changed) return;
  const std::string json = writeJson(s.values, JsonStyle::Indented);
  replacePrivateFile(s.path, json);
  s.changed = false;
}

void saveOrLog() {
  try {
    save();
  } catch (const std::exception& e) {
    logException("preferences", e);
  }
}

void reload() { store().read(); }

}  // namespace platform::prefs
