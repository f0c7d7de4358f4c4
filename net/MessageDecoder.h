// MessageDecoder: takes messages apart, field by field as the schema lists them, into the lists from which scripts read
// them. All that it reads goes there in reading order, also the ids, counts and kinds in the heads of lists and maps.
//
// The bytes come from outside: whatever doesn't fit them throws, and the lists are then as they were before.
#pragma once

#include "net/KerrowStreamQuick.h"
#include "net/MessagePool.h"
#include "net/PoolFirstTypeCC.h"

namespace client {

class MessageDecoder {
 public:
  struct Options {
    int32_t maxListLen;        // a longer list is skipped with an error
    bool wholeLongs = false;   // 64-bit numbers go to longArr
    bool namesMessage = true;  // in that error
  };
  // Without a schema no message has fields.
  MessageDecoder(const PoolFirstTypeCC* schema, MessagePool& pool, const Options& options)
      : schema(schema), pool(pool), options(options) {}

  // The stream stands behind the message's id, and then behind its last field.
  void Read(KerrowStreamQuick& stream, int16_t id);

 private:
  using Field = PoolFirstTypeCCAttrEx;
  using Fields = PoolFirstTypeCC::Fields;

  const Fields* FieldsOf(int16_t id) const { return schema ? schema->find(id) : nullptr; }
  void Record(const Fields* fields);
  void Value(const Field& field);
  void Array(int32_t vt);
  void List(int32_t vt);
  void Map(int32_t kt, int32_t vt);
  template <class ReadItem>
  void Times(int32_t count, ReadItem readItem);
  bool IsTooLong(int32_t count) const;

  int32_t ReadInt();  // without keeping it
  int32_t Int();
  int16_t Short();
  uint8_t Byte();
  void Long();
  void String();

  const PoolFirstTypeCC* const schema;
  MessagePool& pool;
  const Options options;

  const uint8_t* at = nullptr;
  const uint8_t* end = nullptr;
  bool isLittleEndian = false, isCompress = true;
  int16_t messageId = 0;
  int32_t depth = 0;
};

}  // namespace client
