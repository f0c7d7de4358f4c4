#include "core/storage/SettingBridge.h"

#include "core/storage/LoginBridge.h"
#include "platform/base/log.h"
#include "platform/base/text.h"

namespace client {
namespace {

constexpr const char* file = "settings.a";
std::string line(const std::string& key, const std::string& value) { return key + "\t" + value + "\n"; }

}  // namespace

SettingBridge::Map& SettingBridge::keyvalue() {
  if (loaded) return _keyvalue;
  const std::string text = LoginBridge::LoadSavedInfo(file).value_or("");
  loaded = true;
  // A last line without its end was cut short by a kill or a power failure: it would put half a value in the place of a
  // whole one, and swallow the next line.
  const std::string_view whole = std::string_view(text).substr(0, text.rfind('\n') + 1);
  int32_t repeated = 0;
  for (const std::string_view each : splitViews(whole, "\n")) {
    const auto parts = splitViews(each, "\t");
    if (parts.size() != 2) continue;
    const auto [value, isNew] = _keyvalue.add(parts[0]);
    *value = parts[1];
    repeated += !isNew;
  }
  if (repeated > MAX_REPEAT_COUNT || whole.size() != text.size()) Rewrite();
  return _keyvalue;
}

void SettingBridge::Rewrite() {
  std::string text;
  for (const auto& [key, value] : _keyvalue) text += line(key, value);
  LoginBridge::SaveInfo(file, text);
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
  writeRepeatCount += !isNew;
  if (writeRepeatCount < MAX_REPEAT_COUNT) {
    LoginBridge::AppendInfo(file, line(key, value));
  } else {
    writeRepeatCount = 0;
    Rewrite();
  }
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
