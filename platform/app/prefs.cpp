#include "platform/app/prefs.h"

#include <limits>
#include <mutex>

#include "platform/app/paths.h"
#include "platform/app/time.h"
#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/io/file.h"
#include "platform/io/thread.h"

namespace platform::prefs {

namespace {

constexpr double longestWait = 2;  // seconds

// The file. A worker whose text comes behind a newer one leaves that alone.
struct Disk {
  std::mutex mutex;
  int64_t written = 0;  // the last change that is there

  bool has(int64_t change) {
    const std::lock_guard lock(mutex);
    return written >= change;
  }
  void write(const std::string& path, const std::string& text, int64_t change) {
    const std::lock_guard lock(mutex);
    if (written >= change) return;
    replacePrivateFile(path, text);
    written = change;
  }
};
// Never destroyed: a worker may still write.
Disk& disk() {
  static Disk& one = *new Disk;
  return one;
}

struct Store {
  std::string path;
  Json values{Json::Object()};
  int64_t changes = 0, handedOn = 0;  // so far, and up to which a worker writes them
  double waitsSince = 0;

  Store() { read(); }
  void read() {
    path = joinPath(persistentFolder(), "preferences.json");
    values = Json::Object();
    {
      const std::lock_guard lock(disk().mutex);
      disk().written = handedOn = changes;
    }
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
    change();
  }
  void change() {
    if (changes++ == handedOn) waitsSince = realSeconds();
  }
  std::string text() const { return writeJson(values, JsonStyle::Indented); }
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
  store().change();
}
void removeAll() {
  if (store().values.size() == 0) return;
  store().values = Json::Object();
  store().change();
}

void save() {
  Store& s = store();
  if (disk().has(s.changes)) return;
  disk().write(s.path, s.text(), s.changes);
  s.handedOn = s.changes;
}

void saveOrLog() {
  try {
    save();
  } catch (const std::exception& e) {
    logException("preferences", e);
  }
}

void saveInTime() {
  Store& s = store();
  if (s.changes == s.handedOn || realSeconds() - s.waitsSince < longestWait) return;
  s.handedOn = s.changes;
  backgroundPool().run([path = s.path, text = s.text(), change = s.changes] { disk().write(path, text, change); });
}

void reload() { store().read(); }

}  // namespace platform::prefs
