// KerrowStreamQuick: the growing buffer in which messages of the game connection are written and read.
//
//   KerrowStreamQuick out(false, true);                               // big-endian, small whole numbers take few bytes
//   out.WriteInt(7);
//   out.WriteBigString("ab");
//   KerrowStreamQuick in(std::move(bytes), length, false, true);      // takes the bytes over
//   if (in.ReadInt() == 7) ...
//
// Writes append, reads go on from Position. When less is left than a read needs, numbers of fixed width are 0, texts
// and bytes are nothing, and the position stays; single bytes and numbers of variable width throw OutOfRanceError.
// One thread at a time.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/math/KerrowLong.h"
#include "net/ByteUtil.h"
#include "platform/base/bytes.h"

namespace client {

class KerrowStreamQuick {
 public:
  // `isCompress`: Int and Long are written in as few bytes as they need.
  KerrowStreamQuick(bool isLittleEndian, bool isCompress) : KerrowStreamQuick(32, isLittleEndian, isCompress) {}
  KerrowStreamQuick(int32_t capacity, bool isLittleEndian, bool isCompress)
      : KerrowStreamQuick(Bytes(size_t(capacity)), 0, isLittleEndian, isCompress) {}
  // The first `length` of these bytes are the content.
  KerrowStreamQuick(Bytes bytes, int32_t length, bool isLittleEndian, bool isCompress)
      : m_isLittleEndian(isLittleEndian), isCompress(isCompress) {
    ResetBuffer(std::move(bytes), length);
  }

  bool IsLittleEndian() const { return m_isLittleEndian; }
  bool IsCompress() const { return isCompress; }
  void setCompress(bool compress) { isCompress = compress; }

  // --- Writing

  void WriteByte(uint8_t v) { fixed(v); }
  void WriteBool(bool v) { fixed(uint8_t(v)); }
  void WriteShort(int16_t v) { fixed(v); }
  void WriteUShort(uint16_t v) { fixed(v); }
  void WriteInt(int32_t v) { isCompress ? WriteIntCompress(v) : fixed(v); }
  void WriteIntCompress(int32_t v) { WriteRawVarint64(ByteUtil::shiftSign32(v)); }
  void WriteUInt(uint32_t v) { fixed(v); }
  // Uncompressed the high half comes first, whatever the byte order.
  void WriteLong(int64_t v) { WriteKerrowLong(uint32_t(v), uint32_t(v >> 32)); }
  void WriteULong(uint64_t v) { WriteLong(int64_t(v)); }
  void WriteKerrowLong(uint32_t low, uint32_t high);
  void WriteLongCompress(int64_t v) { WriteRawVarint64(ByteUtil::encodeZigZag64(v)); }
  void WriteRawVarint64(uint64_t v);
  void WriteFloat(float v) { fixed(v); }
  void WriteDouble(double v) { fixed(v); }

  void WriteBytes(ByteView bytes);
  // From one index up to another; nothing when there is none between them.
  void WriteBytes(ByteView bytes, int32_t startIndex, int32_t endIndex);
  // An int length before the text, or a short one, for which a text may have 65535 bytes; more throws OutOfRanceError.
  void WriteBigString(std::string_view text);
  void WriteBigStringAsc(std::string_view text);  // "?" for what isn't ASCII
  void WriteString(std::string_view text);
  void WriteStream(const KerrowStreamQuick& other) { WriteBytes(other.content()); }

  // A short count before the items, 65535 at most; more throw OutOfRanceError.
  void WriteLoopBool(const std::vector<bool>& v) { loop(v, &KerrowStreamQuick::WriteBool); }
  void WriteLoopByte(const Bytes& v) { loop(v, &KerrowStreamQuick::WriteByte); }
  void WriteLoopShort(const std::vector<int16_t>& v) { loop(v, &KerrowStreamQuick::WriteShort); }
  void WriteLoopUShort(const std::vector<uint16_t>& v) { loop(v, &KerrowStreamQuick::WriteUShort); }
  void WriteLoopInt(const std::vector<int32_t>& v) { loop(v, &KerrowStreamQuick::WriteInt); }
  void WriteLoopUInt(const std::vector<uint32_t>& v) { loop(v, &KerrowStreamQuick::WriteUInt); }
  void WriteLoopULong(const std::vector<uint64_t>& v) { loop(v, &KerrowStreamQuick::WriteULong); }
  void WriteLoopString(const std::vector<std::string>& v) { loop(v, &KerrowStreamQuick::WriteString); }

  // --- Reading

  uint8_t ReadByte() { return variable<uint8_t>(&ByteUtil::ReadFixed<uint8_t>, m_isLittleEndian); }
  bool ReadBool() { return ReadByte() == 1; }
  int16_t ReadShort() { return number<int16_t>(); }
  uint16_t ReadUShort() { return number<uint16_t>(); }
  int32_t ReadInt() { return ReadInt(false); }
  int32_t ReadInt(bool isIntForceNotCompress) {
    return isCompress && !isIntForceNotCompress ? ReadIntCompress() : number<int32_t>();
  }
  int32_t ReadIntCompress() { return variable(&ByteUtil::ReadIntCompress); }
  uint32_t ReadUInt() { return number<uint32_t>(); }
  int64_t ReadLong() { return ReadKerrowLong().ToLong(); }
  uint64_t ReadULong() { return uint64_t(ReadLong()); }
  KerrowLong ReadKerrowLong();
  float ReadFloat() { return number<float>(); }
  double ReadDouble() { return number<double>(); }

  std::optional<std::string> ReadBigString();
  std::optional<std::string> ReadBigStringAsc();
  std::optional<std::string> ReadString();
  Bytes ReadBigStringByte() { return ReadBytesNoReverse(ReadInt()); }
  Bytes ReadBytes(int32_t len);  // the last one first in a big-endian stream
  Bytes ReadBytesNoReverse(int32_t len);
  // Copies bytes without going on.
  void Read(Bytes& dest, int32_t destIndex, int32_t len) const;

  // Append to the list.
  void ReadLoopBool(std::vector<bool>& to) { loop(to, &KerrowStreamQuick::ReadBool); }
  void ReadLoopByte(Bytes& to) { loop(to, &KerrowStreamQuick::ReadByte); }
  void ReadLoopShort(std::vector<int16_t>& to) { loop(to, &KerrowStreamQuick::ReadShort); }
  void ReadLoopUShort(std::vector<uint16_t>& to) { loop(to, &KerrowStreamQuick::ReadUShort); }
  void ReadLoopInt(std::vector<int32_t>& to) { loop(to, &KerrowStreamQuick::ReadInt); }
  void ReadLoopUInt(std::vector<uint32_t>& to) { loop(to, &KerrowStreamQuick::ReadUInt); }
  void ReadLoopLong(std::vector<int64_t>& to) { loop(to, &KerrowStreamQuick::ReadLong); }
  void ReadLoopString(std::vector<std::string>& to) { loop(to, &KerrowStreamQuick::textOrNone); }

  // --- The buffer

  int32_t Length() const { return mCurrentLength; }
  int32_t Position() const { return mCurrentPosition; }
  void setPosition(int32_t position);  // outside the content throws OutOfRanceError
  int32_t Rest() const { return mCurrentLength - mCurrentPosition; }
  void AddPosition(int32_t len);  // nothing when fewer bytes are left
  void SetLength(int32_t len);    // new bytes are 0, or what stood there before
  ByteView content() const { return {mTempByteArray.data(), size_t(mCurrentLength)}; }
  ByteView rest() const { return content().subspan(size_t(mCurrentPosition)); }
  Bytes ToByteArray() const { return content().copy(); }
  int32_t GetCapaticy() const { return int32_t(mTempByteArray.size()); }
  Bytes GetCloneBuffer(int32_t bufSize) const;  // of the buffer's beginning, whether it is content or not
  // Empties it; the buffer stays, and with newBuffer it is zeroed.
  void Reset(bool newBuffer = false) {
    mCurrentLength = mCurrentPosition = 0;
    if (newBuffer) std::fill(mTempByteArray.begin(), mTempByteArray.end(), 0);
  }
  // Takes other bytes over, and hands its own back: may be longer than the content.
  Bytes ResetBuffer(Bytes bytes, int32_t length);
  Bytes Close() { return ResetBuffer({}, 0); }
  // Makes room for futureLen bytes when currLen, the buffer's own length, is less.
  int32_t AllocateMore(int32_t currLen, int32_t futureLen);
  static int32_t FixLength(int32_t length);  // 2, 8, 16, 32 ...: the first that isn't below it
  static void ArrayReverse(Bytes& arr) { std::reverse(arr.begin(), arr.end()); }
  // The same for the bytes of a number, which a big-endian stream has the other way round.
  Bytes& Flip(Bytes& bytes) const {
    if (!m_isLittleEndian) ArrayReverse(bytes);
    return bytes;
  }

 private:
  // Room for so many more bytes, which become content.
  uint8_t* extend(size_t size);
  template <class T>
  void fixed(T v) {
    auto bytes = std::bit_cast<std::array<uint8_t, sizeof(T)>>(v);
    if (!m_isLittleEndian) std::reverse(bytes.begin(), bytes.end());
    std::memcpy(extend(sizeof(T)), bytes.data(), sizeof(T));
  }
  template <class List, class Item>
  void loop(const List& items, void (KerrowStreamQuick::*write)(Item)) {
    WriteUShort(shortCount(items.size()));
    for (const auto& item : items) (this->*write)(item);
  }
  static uint16_t shortCount(size_t count) {
    if (count > UINT16_MAX) throw OutOfRanceError("列表长度");
    return uint16_t(count);
  }

  template <class T, class... A>
  T variable(T (*read)(const uint8_t*&, const uint8_t*, A...), A... arguments) {
    const uint8_t* at = mTempByteArray.data() + mCurrentPosition;
    const T value = read(at, mTempByteArray.data() + mCurrentLength, arguments...);
    mCurrentPosition = int32_t(at - mTempByteArray.data());
    return value;
  }
  template <class T>
  T number() {
    return Rest() < int32_t(sizeof(T)) ? T() : variable(&ByteUtil::ReadFixed<T>, m_isLittleEndian);
  }
  template <class List, class Item>
  void loop(List& to, Item (KerrowStreamQuick::*read)()) {
    for (int32_t count = ReadUShort(); count > 0; --count) to.push_back((this->*read)());
  }
  std::optional<std::string_view> text(int32_t length);
  std::string textOrNone() { return ReadString().value_or(""); }

  bool m_isLittleEndian, isCompress;
  Bytes mTempByteArray;
  int32_t mCurrentLength = 0;
  int32_t mCurrentPosition = 0;  // the next byte to read
};

}  // namespace client
