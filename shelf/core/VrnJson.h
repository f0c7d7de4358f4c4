// VrnJson: a lenient reader of small JSON texts and their writer. Strict documents are platform/base/json.h's.
//
//   Value v = VrnJson::JsonDecode(R"({"a":[1 2,],"b":null})");   // commas may be missing or too many
//   if (auto table = v.shared<VrnJson::Table>()) ...
//
// Objects are tables, arrays lists, numbers doubles, null is none. An escape \u00e9 reads as "&#x00e9;". Decode on one
// thread at a time.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "core/Platform.h"
#include "platform/base/ordered_map.h"
#include "platform/base/value.h"

namespace client {

struct VrnJson {
  using Table = OrderedMap<std::string, Value>;
  using TextTable = OrderedMap<std::string, std::string>;  // is written like a Table

  // The first value of the text; what follows it doesn't count. None for a text that is no JSON. A number like "--1"
  // throws BadData and tells no place.
  static Value JsonDecode(std::string_view json);
  static bool LastDecodeSuccessful() { return lastErrorIndex == -1; }
  // Where the last decode failed, in UTF-16 units; -1 after a good one.
  static int32_t GetLastErrorIndex() { return lastErrorIndex; }
  // The text around that place.
  static std::string GetLastErrorSnippet();

  // Nothing when the tree holds a value that JSON lacks, such as a vector, or is nested more than 128 levels.
  static std::optional<std::string> JsonEncode(const Value& json);
  // Appends a table or a list; false for anything else.
  static bool SerializeObjectOrArray(const Value& objectOrArray, std::string& builder);

 private:
  static inline int32_t lastErrorIndex = -1;
  static inline std::u16string lastDecode;
};

}  // namespace client
