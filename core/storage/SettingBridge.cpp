#include "core/storage/SettingBridge.h"

#include "core/storage/LoginBridge.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "platform/io/shared_file.h"

namespace client {
namespace {

constexpr const char* file = "settings.a";
std::string line(const std::string& key, const std::string& value) { return key + "\t" + value + "\n"; }

struct Lines {
  OrderedMap<std::string, std::string> last;  // by key
  int32_t repeated = 0;
  bool cut = false;

  explicit Lines(std::string_view text) {
    // A last line without its end was cut short by a kill or a power failure: it would put half a value in the place of
    // a whole one, and swallow the next line.
    const std::string_view whole = text.substr(0, text.rfind('\n') + 1);
    cut = whole.size() != text.size();
    for (const std::string_view each : splitViews(whole, "\n")) {
      const auto parts = splitViews(each, "\t");
      if (parts.size() != 2) continue;
      const auto [value, isNew] = last.add(parts[0]);
      *value = parts[1];
      repeated += !isNew;
    }
  }
};

}  // namespace

SettingBridge::Map& SettingBridge::keyvalue() {
  if (loaded) return _keyvalue;
  Lines lines(LoginBridge::LoadSavedInfo(file).value_or(""));
  loaded = true;
  _keyvalue = std::move(lines.last);
  if (lines.repeated > MAX_REPEAT_COUNT || lines.cut) Rewrite();
  return _keyvalue;
}

// From the file itself: another client of the same player may have changed other settings since.
void SettingBridge::Rewrite() {
  changePrivateFile(LoginBridge::GetDirectoryPath() + file, [](const std::string& there) {
    std::string text;
    for (const auto& [key, value] : Lines(there).last) text += line(key, value);
    return text;
  });
}

void SettingBridge::SetValue(const std::string& key, const std::string& value) {
  // Values may be secrets, so the log names the key only.
  const char* why = key.find('\t') != key.npos     ? "\\t， key:"
                    : key.find('\n') != key.npos   ? "\\n， key:"
                    : value.find('\t') != key.npos ? "\\t, value:"
                    : value.find('\n') != key.npos ? "\\n, value:"
                                                   : nullptr;
  if (why) {
    logError(std::string("保存本地变量，含有非法字符") + why + key);
    return;
  }
  const auto [place, isNew] = keyvalue().add(key);
  *place = value;
  appendFile(LoginBridge::GetDirectoryPath() + file, line(key, value));
  writeRepeatCount += !isNew;
  if (writeRepeatCount < MAX_REPEAT_COUNT) return;
  writeRepeatCount = 0;
  Rewrite();
}

std::string SettingBridge::ReadValue(const std::string& key) { return keyvalue().get(key); }

void SettingBridge::Reload() {
  _keyvalue.clear();
  loaded = false;
  writeRepeatCount = 0;
}

void describe(LuaClass<SettingBridge>& c) {
  c.name("luaBridge.utils.SettingBridge");
  using Text = std::optional<std::string>;
  c.fn("SetValue", [](Text key, Text value) {
    if (!key || !value) throw NullReference("a setting needs a name and a text");
    SettingBridge::SetValue(*key, *value);
  });
  c.fn("ReadValue", [](Text key) {
    if (!key) throw NullReference("a setting needs a name");
    return SettingBridge::ReadValue(*key);
  });
}

}  // namespace client
