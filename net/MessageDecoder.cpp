/*
 * Walks through one message's bytes with the pointer `at`, led by the schema. Read prepares the
 * state, Record goes through the fields, and Value picks a reader by type; Array, List and Map
 * come back to Value or Record for their items. Nearly every read also adds to the pool, so even
 * one whose result is dropped here matters: leaving it out shifts what the scripts find.
 */
#include "net/MessageDecoder.h"

#include "platform/base/log.h"

namespace client {

constexpr int32_t kDeepest = 64;  // records within records

void MessageDecoder::Read(KerrowStreamQuick& stream, int16_t id) {
  const ByteView bytes = stream.rest();
  at = bytes.data();
  end = at + bytes.size();
  isLittleEndian = stream.IsLittleEndian();
  isCompress = stream.IsCompress();
  messageId = id;
  depth = 0;
  const auto counts = [this] {
    return std::array{pool.intArr.size(), pool.floatArr.size(), pool.strings(), pool.uints()};
  };
  const auto start = pool.GetMark();
  const auto before = counts();
  try {
    // Comes after `before` is taken, so that the id counts among the message's ints.
    pool.intArr.push_back(id);
    Record(FieldsOf(id));
  } catch (const std::exception&) {
    // The stream moves only at the end of a successful Read, so after a failure it still stands
    // behind the id.
    pool.BackTo(start);
    throw;
  }
  const auto after = counts();
  for (size_t i = 0; i < after.size(); ++i) pool.poolTypeDataLength.push_back(int32_t(after[i] - before[i]));
  stream.AddPosition(int32_t(at - bytes.data()));
}

void MessageDecoder::Record(const Fields* fields) {
  // A message whose id the schema lacks reads no bytes and adds just its id, with the counts 1 0 0
  // 0.
  if (!fields) return;
  // Bounds the recursion, which the bytes could otherwise drive until the stack runs out. After a
  // throw depth isn't counted down; the next Read sets it to 0.
  if (++depth > kDeepest) throw OutOfRanceError("消息嵌套");
  for (const Field& field : *fields) Value(field);
  --depth;
}

void MessageDecoder::Value(const Field& field) {
  switch (field.type) {
    case PoolType::INT:
      Int();
      return;
    case PoolType::BOOL:
    case PoolType::BYTE:
      Byte();
      return;
    case PoolType::SHORT:
      Short();
      return;
    case PoolType::FLOAT:
      pool.floatArr.push_back(ByteUtil::ReadFixed<float>(at, end, isLittleEndian));
      return;
    case PoolType::LONG:
    case PoolType::DOUBLE:
      return Long();
    case PoolType::STRING:
      return String();
    case PoolType::CHAR:
      return;
    case PoolType::ARRAY:
      return Array(field.vt);
    case PoolType::LIST:
      return List(field.vt);
    case PoolType::MAP:
      return Map(field.kt, field.vt);
    default:
      // The record's id comes from the bytes; the field's type only says that one is there.
      return Record(FieldsOf(Short()));
  }
}

void MessageDecoder::Array(int32_t vt) {
  const int32_t count = Int();
  if (!IsTooLong(count)) Times(count, [&] { Value({vt}); });
}

void MessageDecoder::List(int32_t vt) {
  if (Short() == SerializerType::MISSING) return;
  const int32_t count = Int();
  if (count == 0 || IsTooLong(count)) return;
  const bool isOneKind = Byte() == 1;
  // Records of one kind share a single id ahead of the items; otherwise Value reads an id before
  // each.
  if (Field::IsBean(vt) && isOneKind) {
    const Fields* fields = FieldsOf(Short());
    return Times(count, [&] { Record(fields); });
  }
  if (!Field::IsBean(vt)) Short();
  Times(count, [&] { Value({vt}); });
}

void MessageDecoder::Map(int32_t kt, int32_t vt) {
  if (Short() == SerializerType::MISSING) return;
  const int32_t count = Int();
  if (count == 0 || IsTooLong(count)) return;
  // Bit 0 says that all keys are of one kind, bit 1 the same of the values. With 3 both kinds
  // stand once before the entries; with 0 each entry is kind, key, kind, value.
  const uint8_t head = Byte();
  const bool multiKeys = !(head & 1), multiVals = !(head & 2);
  if (!multiKeys) Short();
  int16_t kind = multiVals ? int16_t(0) : Short();
  Times(count, [&] {
    if (multiKeys) Short();
    Value({kt});
    if (multiVals) kind = Short();
    if (!Field::IsBean(vt))
      Value({vt});
    else if (kind != SerializerType::MISSING && kind != SerializerType::BEAN_NULL)
      Record(FieldsOf(kind));
  });
}

// Items that take no bytes leave nothing in the lists either, however many a hostile count promises.
template <class ReadItem>
void MessageDecoder::Times(int32_t count, ReadItem readItem) {
  // The nullptr lets the first item through; after that, an item that didn't move `at` ends the
  // loop. A count of 1000 for records without fields makes one pass, and a negative count makes
  // none.
  for (const uint8_t* before = nullptr; count > 0 && before != at; --count) {
    before = at;
    readItem();
  }
}

bool MessageDecoder::IsTooLong(int32_t count) const {
  if (count <= options.maxListLen) return false;
  logError("数组长度超过" + std::to_string(options.maxListLen) + ",检查下是不是协议不匹配了" +
           (options.namesMessage ? " 正在解析 " + std::to_string(messageId) : ""));
  return true;
}

inline int32_t MessageDecoder::ReadInt() {
  return isCompress ? ByteUtil::ReadIntCompress(at, end) : ByteUtil::ReadFixed<int32_t>(at, end, isLittleEndian);
}

int32_t MessageDecoder::Int() { return pool.intArr.emplace_back(ReadInt()); }

int16_t MessageDecoder::Short() {
  return int16_t(pool.intArr.emplace_back(ByteUtil::ReadFixed<int16_t>(at, end, isLittleEndian)));
}

uint8_t MessageDecoder::Byte() {
  return uint8_t(pool.intArr.emplace_back(ByteUtil::ReadFixed<uint8_t>(at, end, isLittleEndian)));
}

// DOUBLE comes here too, so its bits are handled as a whole number. Split up, 0x100000002 is kept
// as 1, then 2.
void MessageDecoder::Long() {
  const int64_t value = isCompress ? ByteUtil::revertSign64(ByteUtil::readRawVarint64(at, end))
                                   : ByteUtil::ReadFixed<int64_t>(at, end, isLittleEndian);
  if (options.wholeLongs) {
    pool.longArr.push_back(value);
  } else {
    pool.uintArr.push_back(uint32_t(value >> 32));
    pool.uintArr.push_back(uint32_t(value));
  }
}

void MessageDecoder::String() {
  // ReadInt instead of Int keeps the length out of intArr; it goes beside the position in
  // stringByteDataArr. After "ab", the string "cde" adds 2 3.
  const int32_t length = ReadInt();
  if (length < 0 || length > end - at) throw OutOfRanceError("字符串长度");
  pool.stringByteDataArr.push_back(int32_t(pool.stringBuffer.size()));
  pool.stringByteDataArr.push_back(length);
  pool.stringBuffer.append(reinterpret_cast<const char*>(at), size_t(length));
  at += length;
}

}  // namespace client
