// ProtoBridge: the fields of messages, one by one, for scripts and for the program's own messages. Writes go to the
// message that is being written, reads come from the program's own message that came last.
//
//   SocketBridge.ResetWriteProtoStreamBuffer()
//   ProtoBridge.WriteInt(7)
//   ProtoBridge.WriteBigString("ab")
//   SocketBridge.F_Send(1001, true)
#pragma once

#include "net/SocketUtils.h"
#include "platform/lua/bind.h"

namespace client {

struct ProtoBridge {
  static void WriteOneByte(uint8_t data) { out().WriteByte(data); }
  static void WriteBool(bool data) { out().WriteBool(data); }
  static void WriteShort(int16_t sData) { out().WriteShort(sData); }
  static void WriteInt(int32_t data) { out().WriteInt(data); }
  static void WriteFloat(float data) { out().WriteFloat(data); }
  static void WriteBigString(std::string_view strOut) { out().WriteBigString(strOut); }
  static void WriteBigStringAsc(std::string_view strOut) { out().WriteBigStringAsc(strOut); }
  static void WriteKerrowLong(uint32_t low, uint32_t high) { out().WriteKerrowLong(low, high); }
  static void WriteLong(int64_t lg) { out().WriteLong(lg); }

  static float ReadFloat() { return in(&KerrowStreamQuick::ReadFloat); }
  static uint8_t ReadOneByte() { return in(&KerrowStreamQuick::ReadByte); }
  static int16_t ReadShort() { return in(&KerrowStreamQuick::ReadShort); }
  static int32_t ReadInt() { return in(&KerrowStreamQuick::ReadInt); }
  static std::optional<std::string> ReadBigString() { return in(&KerrowStreamQuick::ReadBigString); }
  static std::optional<std::string> ReadBigStringAsc() { return in(&KerrowStreamQuick::ReadBigStringAsc); }
  static int64_t ReadLong() { return in(&KerrowStreamQuick::ReadLong); }

 private:
  static KerrowStreamQuick& out() { return SocketUtils::WriteProtoStreamBuffer; }
  template <class T>
  static T in(T (KerrowStreamQuick::*read)()) {
    const std::lock_guard hold(SocketUtils::readLock);
    return (SocketUtils::ReadProtoStreamBuffer.*read)();
  }
};

void describe(LuaClass<ProtoBridge>& c);

}  // namespace client
