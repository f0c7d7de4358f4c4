/*
 * Registers the key table's names with the enumeration's description and looks them up by number.
 */
#include "platform/app/key.h"

#include "platform/registry/types.h"

namespace platform {

void describe(EnumOf<Key>& members) {
#define KEY(name, number) members(#name, Key::name);
  CLIENT_KEYS(KEY)
#undef KEY
}

std::string_view keyName(Key key) { return enumOf<Key>().text(int64_t(key)); }

}  // namespace platform
