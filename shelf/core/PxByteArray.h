// PxByteArray: a growable array of bytes with a write end and a read position, for small messages and records in
// memory. ByteArrayCompress writes its signed 32- and 64-bit numbers in as few bytes as they need.
//
// A read that wants more than is left gives 0 or nothing and leaves the position. One thread at a time.
#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/Platform.h"
#include "platform/base/bytes.h"

namespace client {

class PxByteArray {
 public:
  bool IsLittleEndian;

  explicit PxByteArray(bool pIsLittleEndian) : PxByteArray(32, pIsLittleEndian) {}
  PxByteArray(int32_t capacity, bool pIsLittleEndian);
  // Takes the array over, `length` bytes of it are content.
  PxByteArray(Bytes bytes, int32_t length, bool pIsLittleEndian);
  virtual ~PxByteArray() = default;

  // Up to ten used ones wait for their next use, with the storage that they have grown.
  static std::unique_ptr<PxByteArray> Get(bool pIsLittleEndian);
  static void Recycle(std::unique_ptr<PxByteArray> obj);

  // The write end, which makes room for itself, and the read position, which may lie anywhere.
  int32_t Length() const { return mCurrentLength; }
  void setLength(int32_t length);
  int32_t Position() const { return mCurrentPosition; }
  void setPosition(int32_t position) { mCurrentPosition = position; }
  int32_t Seek(int32_t offset) { return mCurrentPosition = offset; }

  Bytes ToByteArray() const { return Bytes(mTempByteArray.begin(), mTempByteArray.begin() + mCurrentLength); }
  // The whole storage, which is longer than the content.
  const Bytes& GetBuffer() const { return mTempByteArray; }
  Bytes GetCloneBuffer(int32_t bufSize) const;
  int32_t GetCapaticy() const { return int32_t(mTempByteArray.size()); }
  // Makes room for at least this many bytes.
  void SetCapatity(int32_t capacity);
  // Forgets the content; with newBuffer the storage is zeroed too.
  void Reset(bool newBuffer = false);
  void ResetBuffer(Bytes bytes, int32_t length);
  void Close();

  // Texts carry their byte length in 16 bits, big ones in 32. What doesn't fit throws OutOfRanceError.
  void WriteBool(bool value) { WriteByte(value); }
  void WriteByte(uint8_t value) { writeNumber(value, 1); }
  void WriteShort(int16_t value) { writeNumber(uint16_t(value), 2); }
  void WriteUShort(uint16_t value) { writeNumber(value, 2); }
  void WriteUInt(uint32_t value) { writeNumber(value, 4); }
  virtual void WriteInt(int32_t value) { writeNumber(uint32_t(value), 4); }
  virtual void WriteLong(int64_t value) { writeNumber(uint64_t(value), 8); }
  void WriteULong(uint64_t value) { WriteLong(int64_t(value)); }
  void WriteFloat(float value);
  void WriteDouble(double value);
  void WriteString(std::string_view text);
  void WriteBigString(std::string_view text);
  void WriteBytes(ByteView bytes);
  // The bytes from one index up to, not including, another.
  void WriteBytes(ByteView bytes, int32_t startIndex, int32_t endIndex);
  void Write(ByteView bytes, int32_t offset, int32_t count) { WriteBytes(bytes, offset, offset + count); }
  void WriteStream(const PxByteArray& stream) { WriteBytes(stream.ToByteArray()); }

  bool ReadBool() { return ReadByte() == 1; }
  uint8_t ReadByte() { return uint8_t(readNumber(1)); }
  int16_t ReadShort() { return int16_t(readNumber(2)); }
  uint16_t ReadUShort() { return uint16_t(readNumber(2)); }
  uint32_t ReadUInt() { return uint32_t(readNumber(4)); }
  virtual int32_t ReadInt() { return int32_t(readNumber(4)); }
  virtual int64_t ReadLong() { return int64_t(readNumber(8)); }
  uint64_t ReadULong() { return uint64_t(ReadLong()); }
  float ReadFloat();
  double ReadDouble();
  std::string ReadString();
  std::string ReadBigString();
  // Raw bytes come back to front when the array is big-endian, except from ReadBytesNoReverse.
  Bytes ReadBytes(int32_t len);
  Bytes ReadBytesNoReverse(int32_t len);
  // Fills `to` with the next bytes as they are; false, and nothing is read, when fewer are left.
  bool Read(std::span<uint8_t> to);
  // As many bytes as the content has; zeros unless all of it is still to be read.
  Bytes ReadAllBytes();

  // Lists: a 16-bit count, then the items. Reading adds to the list, and zeros for those that are missing.
  void WriteLoopBool(const std::vector<bool>& list) { writeLoop(list, &PxByteArray::WriteBool); }
  void WriteLoopByte(const std::vector<uint8_t>& list) { writeLoop(list, &PxByteArray::WriteByte); }
  void WriteLoopUShort(const std::vector<uint16_t>& list) { writeLoop(list, &PxByteArray::WriteUShort); }
  void WriteLoopShort(const std::vector<int16_t>& list) { writeLoop(list, &PxByteArray::WriteShort); }
  void WriteLoopUInt(const std::vector<uint32_t>& list) { writeLoop(list, &PxByteArray::WriteUInt); }
  void WriteLoopInt(const std::vector<int32_t>& list) { writeLoop(list, &PxByteArray::WriteInt); }
  void WriteLoopULong(const std::vector<uint64_t>& list) { writeLoop(list, &PxByteArray::WriteULong); }
  void WriteLoopString(const std::vector<std::string>& list) { writeLoop(list, &PxByteArray::WriteString); }
  void ReadLoopBool(std::vector<bool>& list) { readLoop(list, &PxByteArray::ReadBool); }
  void ReadLoopByte(std::vector<uint8_t>& list) { readLoop(list, &PxByteArray::ReadByte); }
  void ReadLoopUShort(std::vector<uint16_t>& list) { readLoop(list, &PxByteArray::ReadUShort); }
  void ReadLoopShort(std::vector<int16_t>& list) { readLoop(list, &PxByteArray::ReadShort); }
  void ReadLoopUInt(std::vector<uint32_t>& list) { readLoop(list, &PxByteArray::ReadUInt); }
  void ReadLoopInt(std::vector<int32_t>& list) { readLoop(list, &PxByteArray::ReadInt); }
  void ReadLoopLong(std::vector<uint64_t>& list) { readLoop(list, &PxByteArray::ReadULong); }
  void ReadLoopString(std::vector<std::string>& list) { readLoop(list, &PxByteArray::ReadString); }

 protected:
  int32_t left() const { return mCurrentPosition < 0 ? 0 : std::max(mCurrentLength - mCurrentPosition, 0); }
  Bytes mTempByteArray;
  int32_t mCurrentLength = 0;
  int32_t mCurrentPosition = 0;

 private:
  static size_t fits(size_t size, size_t most);
  void writeNumber(uint64_t value, int size);
  uint64_t readNumber(int size);
  template <class T, class Arg>
  void writeLoop(const std::vector<T>& list, void (PxByteArray::*write)(Arg)) {
    WriteUShort(uint16_t(fits(list.size(), UINT16_MAX)));
    for (const T& item : list) (this->*write)(item);
  }
  template <class T>
  void readLoop(std::vector<T>& list, T (PxByteArray::*read)()) {
    for (int32_t n = ReadUShort(); n > 0; --n) list.push_back((this->*read)());
  }
};

// int32 and int64 as zigzag varints: 1 to 5 and 1 to 10 bytes, small magnitudes take one or two.
class ByteArrayCompress : public PxByteArray {
 public:
  ByteArrayCompress() : PxByteArray(false) {}
  static std::unique_ptr<ByteArrayCompress> Get(bool pIsLittleEndian);
  static void Recycle(std::unique_ptr<ByteArrayCompress> obj);

  void WriteInt(int32_t value) override { writeVarint(uint32_t(value) << 1 ^ uint32_t(value >> 31)); }
  void WriteLong(int64_t value) override { writeVarint(encodeZigZag64(value)); }
  int32_t ReadInt() override { return revertSign32(uint32_t(readVarint(5))); }
  int64_t ReadLong() override { return revertSign64(readVarint(10)); }

  static uint64_t encodeZigZag64(int64_t n) { return uint64_t(n) << 1 ^ uint64_t(n >> 63); }
  static int32_t revertSign32(uint32_t n) { return int32_t(n >> 1 ^ -(n & 1)); }
  static int64_t revertSign64(uint64_t n) { return int64_t(n >> 1 ^ -(n & 1)); }

 private:
  void writeVarint(uint64_t value);
  uint64_t readVarint(int mostBytes);
};

}  // namespace client
