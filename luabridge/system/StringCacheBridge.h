// StringCacheBridge: texts that the scripts keep under numbers of their own, in an array or in a dictionary.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/Platform.h"
#include "platform/base/ordered_map.h"
#include "platform/lua/bind.h"

namespace client {

class StringCacheBridge {
 public:
  using Text = std::optional<std::string>;

  static inline std::vector<Text> s_cacheStrArr{4};
  static inline OrderedMap<int32_t, std::string> s_cacheStr;
  static inline OrderedMap<std::string, int32_t> s_cacheStrToId;
  static inline bool useStringArr = true;  // what GetString and AddString use

  // Nothing where no text is stored.
  static Text GetString(int32_t id);
  static Text GetStringFromArr(int32_t id);
  // -1 for an unknown text.
  static int32_t GetStringId(const std::string& text);

  static void AddString(int32_t id, Text text);
  // The array grows by doubling. Throws OutOfRange for an id that no array can have.
  static void AddStringToArr(int32_t id, Text text);
  // Into the dictionary, to be found by text, too. A text that is there already stays.
  static void AddStringToId(int32_t id, Text text);

  static void RemoveString(int32_t id) { s_cacheStr.erase(id); }
  static void RemoveStringFromArr(int32_t id);
  static void RemoveStringToId(int32_t id);

 private:
  static void AddToDictionary(int32_t id, const Text& text);
};

void describe(LuaClass<StringCacheBridge>& c);

}  // namespace client
