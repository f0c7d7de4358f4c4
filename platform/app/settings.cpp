#include "platform/app/settings.h"

#include <cstdlib>
#include <map>
#include <mutex>

#include "platform/app/paths.h"
#include "platform/base/json.h"
#include "platform/base/number.h"
#include "platform/io/file.h"

namespace platform {

namespace {

using Values = std::map<std::string, std::string, std::less<>>;

// Sockets and downloads ask from their own threads.
std::mutex mutex;

void flatten(const Json& from, const std::string& prefix, Values& out) {
  for (const auto& [key, value] : from.members()) {
    if (value.isObject())
      flatten(value, prefix + key + ".", out);
    else if (!value.isNull())
      out.emplace(prefix + key, value.isText() ? value.text() : writeJson(value));
  }
}

void load(const std::string& path, Values& out) {
  if (!fileExists(path)) return;
  Json json;
  try {
    json = parseJson(readText(path));
  } catch (const BadData& e) {
    throw BadData("the settings file " + path + ": " + e.what());
  }
  if (!json.isObject()) throw BadData("the settings file " + path + " holds no JSON object");
  flatten(json, "", out);
}

struct Store {
  Values file, set;
  Store() {
    if (const char* path = std::getenv("CLIENT_SETTINGS"))
      load(path, file);
    else
      load(userFolder("XDG_CONFIG_HOME", ".config") + "/client/settings.json", file);
  }
};
Store& store() {
  static Store s;
  return s;
}

}  // namespace

std::string setting(std::string_view name, std::string_view otherwise) {
  const std::lock_guard lock(mutex);
  const Store& s = store();
  for (const Values* values : {&s.set, &s.file})
    if (const auto found = values->find(name); found != values->end()) return found->second;
  return std::string(otherwise);
}

bool settingFlag(std::string_view name, bool otherwise) {
  const std::string value = setting(name);
  return value.empty() ? otherwise : value == "true" || value == "1";
}

double settingNumber(std::string_view name, double otherwise) { return parseDouble(setting(name)).value_or(otherwise); }

void setSetting(std::string_view name, std::string_view value) {
  const std::lock_guard lock(mutex);
  if (value.empty())
    store().set.erase(std::string(name));
  else
    store().set.insert_or_assign(std::string(name), value);
}

void loadSettings(const std::string& path) {
  const std::lock_guard lock(mutex);
  load(path, store().file);
}

}  // namespace platform
