#include "platform/app/prefs.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <limits>
#include <mutex>
#include <utility>
#include <vector>

#include "platform/app/paths.h"
#include "platform/app/time.h"
#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/io/file.h"
#include "platform/io/shared_file.h"
#include "platform/io/thread.h"

namespace platform::prefs {

namespace {

constexpr double longestWait = 2;  // seconds

using Change = std::function<void(Json& values)>;

// The file. Another client of the same player may change it, too, so it gets our changes, not our values.
struct Disk {
  // To a file that is missing or broken, `values` go.
  void write(const std::string& path, const Json& values) {
    const std::lock_guard one(writing);
    std::vector<Change> mine;
    {
      const std::lock_guard lock(mutex);
      mine = changes;
    }
    if (mine.empty()) return;
    changePrivateFile(path, [&](const std::string& text) {
      Json all = values;
      try {
        if (Json there = parseJson(text); there.isObject()) all = std::move(there);
      } catch (const BadData&) {
      }
      for (const Change& change : mine) change(all);
      return writeJson(all, JsonStyle::Indented);
    });
    const std::lock_guard lock(mutex);
    changes.erase(changes.begin(), changes.begin() + ptrdiff_t(mine.size()));
  }
  void add(std::vector<Change> more) {
    const std::lock_guard lock(mutex);
    std::ranges::move(more, std::back_inserter(changes));
  }
  void forget() {
    const std::lock_guard one(writing);
    const std::lock_guard lock(mutex);
    changes.clear();
  }

 private:
  std::mutex writing, mutex;
  std::vector<Change> changes;  // that aren't there yet
};
// Never destroyed: a worker may still write.
Disk& disk() {
  static Disk& one = *new Disk;
  return one;
}

struct Store {
  std::string path;
  Json values{Json::Object()};
  std::vector<Change> changes;  // that the disk doesn't know of
  double waitsSince = 0;

  Store() { read(); }
  void read() {
    path = joinPath(persistentFolder(), "preferences.json");
    values = Json::Object();
    changes.clear();
    disk().forget();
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
  void set(std::string_view name, const Json& value) {
    if (values[name] == value) return;
    change([name = std::string(name), value](Json& all) { all.set(name, value); });
  }
  void change(const Change& one) {
    if (changes.empty()) waitsSince = realSeconds();
    one(values);
    changes.push_back(one);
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
  if (has(name)) store().change([name = std::string(name)](Json& all) { all.remove(name); });
}
void removeAll() {
  if (store().values.size() > 0) store().change([](Json& all) { all = Json::Object(); });
}

void save() {
  Store& s = store();
  disk().add(std::exchange(s.changes, {}));
  disk().write(s.path, s.values);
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
  if (s.changes.empty() || realSeconds() - s.waitsSince < longestWait) return;
  disk().add(std::exchange(s.changes, {}));
  backgroundPool().run([path = s.path, values = s.values] { disk().write(path, values); });
}

void reload() { store().read(); }

}  // namespace platform::prefs
