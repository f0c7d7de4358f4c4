/*
 * Stores messages as a run of bytes: writes append at the end of the content and grow the storage,
 * reads move a separate position forward. Fixed-size numbers pass through writeNumber and
 * readNumber, which use the byte order set at that moment, so writer and reader must agree on it.
 * ByteArrayCompress overrides the int and long calls with varints, which also changes the length
 * in front of a big string.
 */
#include "shelf/core/PxByteArray.h"

#include <algorithm>
#include <bit>
#include <deque>

#include "core/Errors.h"
#include "platform/base/text.h"

namespace client {

namespace {

constexpr size_t POOL_CAPACITY_MAX = 10;

// A separate static queue for each T, so a plain array never comes out where a compressing one is
// wanted.
template <class T>
std::deque<std::unique_ptr<T>>& pool() {
  static std::deque<std::unique_ptr<T>> idle;
  return idle;
}
template <class T, class Make>
std::unique_ptr<T> oldestOr(Make make) {
  if (pool<T>().empty()) return make();
  std::unique_ptr<T> obj = std::move(pool<T>().front());
  pool<T>().pop_front();
  return obj;
}
template <class T>
void keep(std::unique_ptr<T> obj) {
  // A null or an eleventh array isn't kept. Reset leaves the byte order as it was, which is why
  // Get sets it anew.
  if (!obj || pool<T>().size() >= POOL_CAPACITY_MAX) return;
  obj->Reset();
  pool<T>().push_back(std::move(obj));
}

}  // namespace

PxByteArray::PxByteArray(int32_t capacity, bool pIsLittleEndian)
    : IsLittleEndian(pIsLittleEndian), mTempByteArray(size_t(std::max(capacity, 0))) {}

PxByteArray::PxByteArray(Bytes bytes, int32_t length, bool pIsLittleEndian) : IsLittleEndian(pIsLittleEndian) {
  ResetBuffer(std::move(bytes), length);
}

std::unique_ptr<PxByteArray> PxByteArray::Get(bool pIsLittleEndian) {
  auto obj = oldestOr<PxByteArray>([] { return std::make_unique<PxByteArray>(true); });
  obj->IsLittleEndian = pIsLittleEndian;
  return obj;
}
void PxByteArray::Recycle(std::unique_ptr<PxByteArray> obj) { keep(std::move(obj)); }

// A longer length takes in whatever the storage holds there, which after a plain Reset can be
// bytes of earlier content. Negative lengths count as 0.
void PxByteArray::setLength(int32_t length) {
  SetCapatity(length);
  mCurrentLength = std::max(length, 0);
}
size_t PxByteArray::fits(size_t size, size_t most) {
  if (size > most) throw OutOfRanceError();
  return size;
}

// Never shrinks, and rounds up to a power of two of at least 32: 33 gives 64. A row of small
// writes so seldom moves the storage.
void PxByteArray::SetCapatity(int32_t capacity) {
  if (capacity <= GetCapaticy()) return;
  mTempByteArray.resize(std::max<size_t>(32, std::bit_ceil(size_t(capacity))));
}
Bytes PxByteArray::GetCloneBuffer(int32_t bufSize) const {
  return Bytes(mTempByteArray.begin(), mTempByteArray.begin() + std::clamp(bufSize, 0, GetCapaticy()));
}
void PxByteArray::Reset(bool newBuffer) {
  mCurrentLength = mCurrentPosition = 0;
  if (newBuffer) std::fill(mTempByteArray.begin(), mTempByteArray.end(), 0);
}
void PxByteArray::ResetBuffer(Bytes bytes, int32_t length) {
  mTempByteArray = std::move(bytes);
  mCurrentPosition = 0;
  setLength(length);
}
void PxByteArray::Close() { ResetBuffer({}, 0); }

void PxByteArray::WriteBytes(ByteView bytes) {
  SetCapatity(int32_t(fits(size_t(mCurrentLength) + bytes.size(), INT32_MAX)));
  std::copy(bytes.begin(), bytes.end(), mTempByteArray.begin() + mCurrentLength);
  mCurrentLength += int32_t(bytes.size());
}
void PxByteArray::WriteBytes(ByteView bytes, int32_t startIndex, int32_t endIndex) {
  if (endIndex <= startIndex || bytes.empty()) return;
  if (startIndex < 0 || size_t(endIndex) > bytes.size()) throw OutOfRanceError();
  WriteBytes(bytes.subspan(size_t(startIndex), size_t(endIndex - startIndex)));
}

// 0x1234 in two bytes is 34 12 little-endian and 12 34 big-endian, whatever the machine's own
// order.
void PxByteArray::writeNumber(uint64_t value, int size) {
  uint8_t bytes[8];
  for (int i = 0; i < size; ++i) bytes[IsLittleEndian ? i : size - 1 - i] = uint8_t(value >> 8 * i);
  WriteBytes(ByteView(bytes, size_t(size)));
}
uint64_t PxByteArray::readNumber(int size) {
  if (left() < size) return 0;
  uint64_t value = 0;
  for (int i = 0; i < size; ++i)
    value |= uint64_t(mTempByteArray[size_t(mCurrentPosition + (IsLittleEndian ? i : size - 1 - i))]) << 8 * i;
  mCurrentPosition += size;
  return value;
}
void PxByteArray::WriteFloat(float value) { WriteUInt(std::bit_cast<uint32_t>(value)); }
void PxByteArray::WriteDouble(double value) { writeNumber(std::bit_cast<uint64_t>(value), 8); }
float PxByteArray::ReadFloat() { return std::bit_cast<float>(ReadUInt()); }
double PxByteArray::ReadDouble() { return std::bit_cast<double>(readNumber(8)); }

// The size is checked before anything is written, so a text that is too long leaves the array as
// it was.
void PxByteArray::WriteString(std::string_view text) {
  WriteUShort(uint16_t(fits(text.size(), UINT16_MAX)));
  WriteBytes(text);
}
void PxByteArray::WriteBigString(std::string_view text) {
  WriteInt(int32_t(fits(text.size(), INT32_MAX)));
  WriteBytes(text);
}
// When fewer bytes are left than the length says, the text is empty, but the length itself has
// been consumed.
std::string PxByteArray::ReadString() { return validUtf8(ByteView(ReadBytesNoReverse(ReadUShort())).text()); }
std::string PxByteArray::ReadBigString() { return validUtf8(ByteView(ReadBytesNoReverse(ReadInt())).text()); }

Bytes PxByteArray::ReadBytesNoReverse(int32_t len) {
  if (len <= 0 || left() < len) return {};
  Bytes bytes(static_cast<size_t>(len));
  Read(bytes);
  return bytes;
}
Bytes PxByteArray::ReadBytes(int32_t len) {
  Bytes bytes = ReadBytesNoReverse(len);
  if (!IsLittleEndian) std::reverse(bytes.begin(), bytes.end());
  return bytes;
}
bool PxByteArray::Read(std::span<uint8_t> to) {
  if (size_t(left()) < to.size()) return false;
  std::copy_n(mTempByteArray.begin() + mCurrentPosition, to.size(), to.begin());
  mCurrentPosition += int32_t(to.size());
  return true;
}
Bytes PxByteArray::ReadAllBytes() {
  // Only from position 0 is the full length left; from a later one ReadBytes gives nothing and
  // resize fills in the zeros.
  Bytes bytes = ReadBytes(mCurrentLength);
  bytes.resize(size_t(mCurrentLength));
  return bytes;
}

std::unique_ptr<ByteArrayCompress> ByteArrayCompress::Get(bool pIsLittleEndian) {
  auto obj = oldestOr<ByteArrayCompress>([] { return std::make_unique<ByteArrayCompress>(); });
  obj->IsLittleEndian = pIsLittleEndian;
  return obj;
}
void ByteArrayCompress::Recycle(std::unique_ptr<ByteArrayCompress> obj) { keep(std::move(obj)); }

// Seven bits a byte, lowest first, with the top bit set while more follow: 300 becomes AC 02. Ten
// bytes hold all 64 bits.
void ByteArrayCompress::writeVarint(uint64_t value) {
  uint8_t bytes[10];
  size_t n = 0;
  for (; value > 0x7F; value >>= 7) bytes[n++] = uint8_t(value | 0x80);
  bytes[n++] = uint8_t(value);
  WriteBytes(ByteView(bytes, n));
}
uint64_t ByteArrayCompress::readVarint(int mostBytes) {
  uint64_t value = 0;
  for (int i = 0; i < std::min(mostBytes, left()); ++i) {
    const uint64_t byte = mTempByteArray[size_t(mCurrentPosition + i)];
    value |= (byte & 0x7F) << 7 * i;
    // The last allowed byte ends the number even with its top bit set. The position moves only
    // here, so a number cut short gives 0 and stays unread.
    if (byte < 0x80 || i == mostBytes - 1) {
      mCurrentPosition += i + 1;
      return value;
    }
  }
  return 0;
}

}  // namespace client
