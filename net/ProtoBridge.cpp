/*
 * Opens the reading and writing of message fields to scripts, mostly by binding the static
 * functions of ProtoBridge directly. Two lambdas adapt what doesn't fit: one takes text with a
 * length, the other wraps a 64-bit number in LuaInt64.
 */
#include "net/ProtoBridge.h"

namespace client {

void describe(LuaClass<ProtoBridge>& c) {
  c.name("ProtoBridge");
  c.fn("WriteOneByte", &ProtoBridge::WriteOneByte).fn("WriteOneByteByUInt", &ProtoBridge::WriteOneByte);
  c.fn("WriteBool", &ProtoBridge::WriteBool).fn("WriteShort", &ProtoBridge::WriteShort);
  c.fn("WriteInt", &ProtoBridge::WriteInt).fn("WriteFloat", &ProtoBridge::WriteFloat);
  c.fn("WriteBigString", &ProtoBridge::WriteBigString).fn("WriteBigStringAsc", &ProtoBridge::WriteBigStringAsc);
  // Scripts give the text itself in place of its address.
  c.fn("WriteBigStringIntPtr", [](std::string_view text, int32_t byteLen) {
    // For the text "abc" a length of 2 writes "ab" and 4 throws. A negative length passes this
    // test and is raised to 0 below, which writes an empty text.
    if (byteLen > int64_t(text.size())) throw OutOfRanceError("字符串长度");
    ProtoBridge::WriteBigString(text.substr(0, size_t(std::max(byteLen, 0))));
  });
  c.fn("WriteKerrowLong", &ProtoBridge::WriteKerrowLong).fn("WriteLong", &ProtoBridge::WriteLong);
  c.fn("ReadFloat", &ProtoBridge::ReadFloat).fn("ReadOneByte", &ProtoBridge::ReadOneByte);
  c.fn("ReadShort", &ProtoBridge::ReadShort).fn("ReadInt", &ProtoBridge::ReadInt);
  c.fn("ReadBigString", &ProtoBridge::ReadBigString).fn("ReadBigStringAsc", &ProtoBridge::ReadBigStringAsc);
  c.fn("ReadKerrowLong", [] { return LuaInt64{ProtoBridge::ReadLong()}; });
}

}  // namespace client
