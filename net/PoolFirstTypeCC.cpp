#include "net/PoolFirstTypeCC.h"

#include "platform/base/error.h"
#include "platform/base/json.h"
#include "platform/base/text.h"

namespace client {

PoolFirstTypeCC::PoolFirstTypeCC(std::string_view json) {
  const Json messages = parseJson(replaceAll(json, "\"\"", "\""));
  if (!messages.isArray()) throw BadData("the description of messages is no list");
  for (const Json& message : messages.items()) {
    Fields fields;
    for (const Json& field : message["attr"].items()) {
      const auto kind = [&](const char* name) { return int32_t(field[name].whole()); };
      // There are no lists of lists, and no records as keys: the server writes nothing for them.
      const auto element = [&](const char* name, bool isKey) {
        const int32_t type = kind(name);
        const bool isNothing =
            (type <= PoolType::ARRAY && type >= PoolType::MAP) || (isKey && PoolFirstTypeCCAttrEx::IsBean(type));
        return isNothing ? int32_t(PoolType::CHAR) : type;
      };
      // It takes no bytes, so a hostile server could have any number of them read for nothing.
      if (kind("type") == PoolType::CHAR) continue;
      fields.push_back({kind("type"), element("kt", true), element("vt", false)});
    }
    dataDic[int32_t(message["mid"].whole())] = std::move(fields);
  }
}

}  // namespace client
