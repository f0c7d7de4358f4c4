/*
 * Appends values to the end of one byte vector and reads them back from a separate position in it.
 * Whatever is written gets its room from extend, while texts and byte blocks are read through
 * text, which checks the length first. The content ends at mCurrentLength, not at the vector's
 * size, and the position never passes that end; methods that change either have to keep this.
 */
#include "net/KerrowStreamQuick.h"

#include "core/streams/StreamForms.h"
#include "platform/base/text.h"

namespace client {

// Grows to a power of two, at least 32, and never shrinks: 33 bytes need 64. The result is
// futureLen, not the new capacity.
int32_t KerrowStreamQuick::AllocateMore(int32_t currLen, int32_t futureLen) {
  if (currLen < futureLen)
    mTempByteArray.resize(std::max<size_t>({32, mTempByteArray.size(), std::bit_ceil(size_t(futureLen))}));
  return futureLen;
}

// Up to 2, negative numbers included, the result is 2; 3 gives 8 and 9 gives 16.
int32_t KerrowStreamQuick::FixLength(int32_t length) {
  return length < 3 ? 2 : int32_t(std::max(8u, std::bit_ceil(uint32_t(length))));
}

// The sum is checked as size_t before anything changes, so a stream that would grow too long keeps
// its content. The pointer is to the old end and holds only until the buffer grows again.
uint8_t* KerrowStreamQuick::extend(size_t size) {
  const size_t length = size_t(mCurrentLength) + size;
  if (length > INT32_MAX) throw OutOfRanceError("流长度");
  AllocateMore(GetCapaticy(), int32_t(length));
  return mTempByteArray.data() + std::exchange(mCurrentLength, int32_t(length));
}

// Seven bits a byte, the lowest first, with the top bit set while more follow: 300 becomes AC 02.
void KerrowStreamQuick::WriteRawVarint64(uint64_t v) {
  for (; v > 0x7F; v >>= 7) WriteByte(uint8_t(v | 0x80));
  WriteByte(uint8_t(v));
}

void KerrowStreamQuick::WriteKerrowLong(uint32_t low, uint32_t high) {
  if (isCompress) return WriteLongCompress(KerrowLong::S_ToLong(low, high));
  WriteUInt(high);
  WriteUInt(low);
}

// The bytes must not lie in this stream's own buffer, because extend may move it before they are
// copied.
void KerrowStreamQuick::WriteBytes(ByteView bytes) {
  if (!bytes.empty()) std::memcpy(extend(bytes.size()), bytes.data(), bytes.size());
}

void KerrowStreamQuick::WriteBytes(ByteView bytes, int32_t startIndex, int32_t endIndex) {
  if (bytes.empty() || endIndex <= startIndex) return;
  if (startIndex < 0 || size_t(endIndex) > bytes.size()) throw OutOfRanceError();
  WriteBytes(bytes.subspan(size_t(startIndex), size_t(endIndex - startIndex)));
}

void KerrowStreamQuick::WriteBigString(std::string_view text) {
  WriteInt(int32_t(text.size()));
  WriteBytes(text);
}

void KerrowStreamQuick::WriteBigStringAsc(std::string_view text) { WriteBigString(EncodeAscii(text)); }

void KerrowStreamQuick::WriteString(std::string_view text) {
  // A text that is too long throws here, before any of it is written.
  WriteUShort(shortCount(text.size()));
  WriteBytes(text);
}

KerrowLong KerrowStreamQuick::ReadKerrowLong() {
  KerrowLong value;
  if (isCompress) {
    value.setValue(uint64_t(ByteUtil::revertSign64(variable(&ByteUtil::readRawVarint64))));
  } else {
    value.high = ReadUInt();
    value.low = ReadUInt();
  }
  return value;
}

// The view points into the buffer, so callers copy it before the stream changes. Length 0 gives an
// empty text, not none.
std::optional<std::string_view> KerrowStreamQuick::text(int32_t length) {
  if (length < 0 || length > Rest()) return {};
  const std::string_view found = rest().text().substr(0, size_t(length));
  mCurrentPosition += length;
  return found;
}

std::optional<std::string> KerrowStreamQuick::ReadBigString() {
  const auto bytes = text(ReadInt());
  return bytes ? std::optional(validUtf8(*bytes)) : std::nullopt;
}

std::optional<std::string> KerrowStreamQuick::ReadBigStringAsc() {
  const auto bytes = text(ReadInt());
  return bytes ? std::optional(DecodeAscii(*bytes)) : std::nullopt;
}

std::optional<std::string> KerrowStreamQuick::ReadString() {
  const auto bytes = text(ReadUShort());
  return bytes ? std::optional(validUtf8(*bytes)) : std::nullopt;
}

// In a big-endian stream 1 2 3 comes back as 3 2 1.
Bytes KerrowStreamQuick::ReadBytes(int32_t len) {
  Bytes bytes = ReadBytesNoReverse(len);
  Flip(bytes);
  return bytes;
}

Bytes KerrowStreamQuick::ReadBytesNoReverse(int32_t len) {
  const auto bytes = text(len);
  return bytes ? ByteView(*bytes).copy() : Bytes();
}

void KerrowStreamQuick::Read(Bytes& dest, int32_t destIndex, int32_t len) const {
  if (len < 0 || len > Rest() || destIndex < 0 || size_t(destIndex) + size_t(len) > dest.size())
    throw OutOfRanceError();
  std::copy_n(rest().begin(), len, dest.begin() + destIndex);
}

void KerrowStreamQuick::setPosition(int32_t position) {
  if (position < 0 || position > mCurrentLength) throw OutOfRanceError();
  mCurrentPosition = position;
}

void KerrowStreamQuick::AddPosition(int32_t len) {
  // Unlike setPosition this ignores a bad value, and it can't go back.
  if (len >= 0 && len <= Rest()) mCurrentPosition += len;
}

void KerrowStreamQuick::SetLength(int32_t len) {
  if (len < 0) throw OutOfRanceError();
  if (len > mCurrentLength) extend(size_t(len - mCurrentLength));
  mCurrentLength = len;
  // Shrinking from 10 to 5 with the position at 8 moves the position to 5, or Rest would be
  // negative.
  mCurrentPosition = std::min(mCurrentPosition, len);
}

Bytes KerrowStreamQuick::GetCloneBuffer(int32_t bufSize) const {
  return Bytes(mTempByteArray.begin(), mTempByteArray.begin() + std::clamp(bufSize, 0, GetCapaticy()));
}

Bytes KerrowStreamQuick::ResetBuffer(Bytes bytes, int32_t length) {
  if (length < 0 || size_t(length) > bytes.size()) throw OutOfRanceError();
  mCurrentLength = length;
  mCurrentPosition = 0;
  return std::exchange(mTempByteArray, std::move(bytes));
}

}  // namespace client
