// PoolFirstTypeCC: the fields of every message of the game server, as the server itself describes them in JSON:
//
//   [{"mid":5,"attr":[{"name":"level","type":-6},{"name":"friends","type":-11,"vt":7}]}, {"mid":7,"attr":[...]}]
#pragma once

#include <cstdint>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "core/Enum.h"
#include "core/Platform.h"

namespace client {

// Kinds of fields. Every other number is a bean: a record with fields of its own, whose id stands before it.
CLIENT_ENUM(PoolType, BOOL = -2, BYTE = -3, CHAR = -4, SHORT = -5, INT = -6, LONG = -7, FLOAT = -8, DOUBLE = -9,
            ARRAY = -10, LIST = -11, MAP = -12, STRING = -18);

// Kinds as the server's own program names them; they stand in the heads of lists and maps, and of beans that are none.
CLIENT_ENUM(SerializerType, BOOL = -2, BYTE = -3, CHAR = -4, SHORT = -5, INT = -6, LONG = -7, FLOAT = -8, DOUBLE = -9,
            BOOL_JAVA = -10, BYTE_JAVA = -11, CHAR_JAVA = -12, SHORT_JAVA = -13, INT_JAVA = -14, LONG_JAVA = -15,
            FLOAT_JAVA = -16, DOUBLE_JAVA = -17, STRING_JAVA = -18, AbstractCollection_JAVA = -21,
            AbstractList_JAVA = -22, ArrayList_JAVA = -24, LinkedList_JAVA = -27, Vector_JAVA = -29, List_JAVA = -30,
            AbstractMap_JAVA = -31, Attributes_JAVA = -32, HashMap_JAVA = -33, Map_JAVA = -39, BEAN = -1000,
            BEAN_NULL = -1611, MISSING = -1);

struct PoolFirstTypeCCAttrEx {
  int32_t type;
  int32_t kt;  // of a map's keys
  int32_t vt;  // of a map's values, of the elements of a list or array

  static bool IsBean(int32_t type) {
    return !(type <= PoolType::BOOL && type >= PoolType::MAP) && type != PoolType::STRING;
  }
};

class PoolFirstTypeCC {
 public:
  using Fields = std::vector<PoolFirstTypeCCAttrEx>;

  // Quotes may stand twice, as in tables. Throws BadData.
  explicit PoolFirstTypeCC(std::string_view json);

  // In the order of the bytes; none for an id that isn't described.
  const Fields* find(int16_t id) const {
    const auto found = dataDic.find(id);
    return found == dataDic.end() ? nullptr : &found->second;
  }

 private:
  std::unordered_map<int32_t, Fields> dataDic;
};

}  // namespace client
