// SettingBridge: the settings that the app and its scripts keep on the device, texts by name. Each change is in the
// file when SetValue returns. Main thread.
//
// The file settings.a holds a line each: key, TAB, value. A changed setting is appended, and the last line of a key
// counts; once there are too many old lines the file is written anew.
#pragma once

#include <cstdint>
#include <string>

#include "core/Platform.h"
#include "platform/base/ordered_map.h"
#include "platform/lua/bind.h"

namespace client {

class SettingBridge {
 public:
  // Neither text may hold a TAB or a line's end: such a setting is refused with an error in the log. Throws IoError
  // when the file can't be written.
  static void SetValue(const std::string& key, const std::string& value);
  // "" when there is none.
  static std::string ReadValue(const std::string& key);
  // Reads the file again.
  static void Reload();

 private:
  static constexpr int32_t MAX_REPEAT_COUNT = 1000;
  using Map = OrderedMap<std::string, std::string>;
  static Map& keyvalue();
  static void Rewrite();

  static inline bool loaded = false;
  static inline Map _keyvalue;
  static inline int32_t writeRepeatCount = 0;  // overwritten settings since the start or the last rewrite
};

void describe(LuaClass<SettingBridge>& c);

}  // namespace client
