// How numbers, vectors, texts and lists look in the engine's files: one set of reads and writes for every kind of
// stream. Numbers are little-endian unless the stream was made big-endian; a value of several numbers is one after the
// other.
//
// A read past the end gives zeros for the bytes that are missing and marks the stream (Overrun); a text or block that
// promises more than is left throws OutOfRanceError. A closed stream reads -1, 0, "" or nothing and ignores writes.
#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <cstring>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/Errors.h"
#include "core/Platform.h"
#include "platform/base/bytes.h"
#include "platform/base/math.h"

namespace client {

// The text of UTF-8 bytes. Broken ones still give a text: a byte that begins no character counts as that Latin-1 one.
std::string DecodeText(ByteView bytes);
// Most texts are names of a few ASCII letters; loading is mostly these and numbers.
inline bool IsAscii(ByteView bytes) {
  const uint8_t *at = bytes.data(), *end = at + bytes.size();
  uint64_t seen = 0, eight;
  if (bytes.size() >= 8) {
    for (; end - at > 8; at += 8) {
      std::memcpy(&eight, at, 8);
      seen |= eight;
    }
    std::memcpy(&eight, end - 8, 8);
    seen |= eight;
  } else {
    for (; at < end; ++at) seen |= *at;
  }
  return !(seen & 0x8080808080808080);
}
// Bytes above 0x7F become "?".
std::string DecodeAscii(ByteView bytes);
// One byte a UTF-16 unit, "?" for those above U+007F.
std::string EncodeAscii(std::string_view text);

// What a stream brings along:
//   template <class T> T readNumber(T whenClosed);       template <class T> void writeNumber(T value);
//   bool openForReading();  bool openForWriting();       // false when closed, throws when it may not be
//   ... GetRest() const;                                 // the bytes left
//   void get(std::span<uint8_t> to);                     // the next bytes; throws when fewer are left
//   ByteView take(uint32_t size, Bytes& scratch);        // the same in place or in `scratch`; nothing when closed
//   void put(ByteView bytes);
template <class Stream>
class StreamForms {
 public:
  static constexpr int32_t s_IntSize = 4, s_UIntSize = 4, s_LongSize = 8, s_ShortSize = 2;
  static constexpr int32_t s_FloatSize = 4, s_Float2Size = 8, s_Float3Size = 12, s_Float4Size = 16, s_DoubleSize = 8;
  static constexpr int32_t s_CharSize = 1, s_ByteSize = 1, s_BoolSize = 1;

  // Raw bytes at the position. More than are left throws OutOfRanceError; with iLen -2 it reads what is left, up to the
  // size of `to`. Returns the count read, or -1 when there is nothing to read into or `to` is smaller than asked for.
  int32_t Read(std::span<uint8_t> to) { return ReadWithLen(to, int32_t(to.size())); }
  int32_t Read(std::span<uint8_t> to, int32_t iLen) {
    if (!to.data()) return -1;
    const bool isOpen = self().openForReading();
    if (iLen == 0 || (!isOpen && iLen < 0)) return -1;
    if (iLen == -2) iLen = int32_t(std::min<uint64_t>(to.size(), self().GetRest()));
    return ReadWithLen(to, iLen);
  }
  int32_t ReadWithLen(std::span<uint8_t> to, int32_t len) {
    if (!to.data()) return -1;
    const bool isOpen = self().openForReading();
    if (int64_t(to.size()) < len || (!isOpen && len <= 0)) return -1;
    if (len < 0) throw OutOfRanceError("读取字节超出流限制");
    self().get(to.first(size_t(len)));
    return len;
  }
  // Overwrites what lies at the position, then extends the content.
  void Write(ByteView bytes) {
    if (self().openForWriting()) self().put(bytes);
  }
  void WriteWithLen(ByteView bytes, int32_t len) {
    if (len < 0 || size_t(len) > bytes.size()) throw OutOfRanceError();
    Write(bytes.first(size_t(len)));
  }

  // Numbers. A byte that isn't 0 is true; WriteOneByteBy... and WriteShortByInt keep the low bits.
  uint8_t ReadOneByte() { return number<uint8_t>(0); }
  bool ReadBool() { return number<uint8_t>(0) != 0; }
  int16_t ReadShort() { return number<int16_t>(-1); }
  uint16_t ReadUShort() { return number<uint16_t>(0); }
  int32_t ReadInt() { return number<int32_t>(-1); }
  uint32_t ReadUInt() { return number<uint32_t>(0); }
  float ReadFloat() { return number<float>(-1); }
  double ReadDouble() { return number<double>(-1); }
  uint32_t ReadColor() { return number<uint32_t>(0); }  // packed, see ColorEx

  void WriteOneByte(uint8_t value) { self().writeNumber(value); }
  void WriteOneByteByInt(int32_t value) { self().writeNumber(uint8_t(value)); }
  void WriteOneByteByUInt(uint32_t value) { self().writeNumber(uint8_t(value)); }
  void WriteBool(bool value) { self().writeNumber(uint8_t(value)); }
  void WriteShort(int16_t value) { self().writeNumber(value); }
  void WriteShortByInt(int32_t value) { self().writeNumber(int16_t(value)); }
  void WriteUShort(uint16_t value) { self().writeNumber(value); }
  void WriteInt(int32_t value) { self().writeNumber(value); }
  void WriteUInt(uint32_t value) { self().writeNumber(value); }
  void WriteFloat(float value) { self().writeNumber(value); }
  void WriteDouble(double value) { self().writeNumber(value); }
  void WriteColor(uint32_t value) { self().writeNumber(value); }

  // Values of several floats, in the order of their names.
  Vec2 ReadVector2() {
    const auto [x, y] = floats<2>();
    return {x, y};
  }
  Vec2 ReadPoint() { return ReadVector2(); }
  Vec3 ReadVector3() {
    const auto [x, y, z] = floats<3>();
    return {x, y, z};
  }
  Vec4 ReadVector4() {
    const auto [x, y, z, w] = floats<4>();
    return {x, y, z, w};
  }
  Quat ReadQuaternion() {
    const auto [x, y, z, w] = floats<4>();
    return Quat(w, x, y, z);
  }
  Rect ReadRect() {
    const auto [x, y, width, height] = floats<4>();
    return {x, y, width, height};
  }
  Color ReadCorvaColor() {
    const auto [r, g, b, a] = floats<4>();
    return {r, g, b, a};
  }
  void ReadRefVector2(Vec2& to) { to = ReadVector2(); }
  void ReadRefVector3(Vec3& to) { to = ReadVector3(); }
  void ReadRefVector4(Vec4& to) { to = ReadVector4(); }

  void WriteVector2(Vec2 v) { writeFloats({v.x, v.y}); }
  void WritePoint(Vec2 v) { writeFloats({v.x, v.y}); }
  void WriteVector3(Vec3 v) { writeFloats({v.x, v.y, v.z}); }
  void WriteVector4(Vec4 v) { writeFloats({v.x, v.y, v.z, v.w}); }
  void WriteRect(const Rect& v) { writeFloats({v.x, v.y, v.width, v.height}); }
  void WriteCorvaColor(const Color& v) { writeFloats({v.r, v.g, v.b, v.a}); }
  void WriteQuaternion(Quat v) { writeFloats({v.x, v.y, v.z, v.w}); }

  // Texts: UTF-8 after an int16 byte length; big ones after an int32; ASCII ones as one byte a character after an
  // int16. The int16 forms hold 32767 bytes; a longer text throws OutOfRanceError and writes nothing.
  std::string ReadString() { return self().ReadNumString(uint32_t(int32_t(number<int16_t>(0)))); }
  std::string ReadBigString() { return self().ReadNumString(number<uint32_t>(0)); }
  std::string ReadASCIIString() { return ReadNumASCIIString(uint32_t(int32_t(number<int16_t>(0)))); }
  void WriteString(std::string_view text) { writeCounted(int16_t(fits(text.size())), text); }
  void WriteBigString(std::string_view text) {
    if (text.size() > INT32_MAX) throw OutOfRanceError("字符串长度");
    writeCounted(int32_t(text.size()), text);
  }
  void WriteASCIIString(std::string_view text) {
    const std::string ascii = EncodeAscii(text);
    writeCounted(int16_t(fits(ascii.size())), ascii);
  }
  // Texts whose byte length is known from elsewhere.
  std::string ReadNumString(uint32_t size) {
    Bytes scratch;
    const ByteView bytes = self().take(size, scratch);
    return IsAscii(bytes) ? std::string(bytes.text()) : DecodeText(bytes);
  }
  std::string ReadNumASCIIString(uint32_t size) {
    Bytes scratch;
    return DecodeAscii(self().take(size, scratch));
  }
  std::string ReadMultiBytes(uint32_t size) { return self().ReadNumString(size); }
  void WriteMultiBytes(std::string_view text) { Write(text); }

  // How many items of at least that many bytes each follow, as an int32. More than what is left can hold throws
  // OutOfRanceError; so does a negative count, unless it stands for none.
  enum Negative { kIsNone, kRefuseNegative };
  int32_t ReadCount(uint32_t smallestItem, Negative negative = kRefuseNegative) {
    const int32_t count = notBelow0(number<int32_t>(0), negative);
    if (uint64_t(count) * smallestItem > uint64_t(self().GetRest())) throw OutOfRanceError("读取字节超出流限制");
    return count;
  }

  // Lists: an int16 count, then the items. At most 32767; more throw OutOfRanceError and write nothing.
  // The ReadVector... ones take a negative count as none, the ReadArray... ones refuse it.
  std::vector<std::string> ReadVectorString() {
    return list<std::string>([this] { return ReadString(); });
  }
  std::vector<float> ReadVectorfloat() { return numbers<float>(); }
  std::vector<Vec3> ReadVectorVec3() {
    return list<Vec3>([this] { return ReadVector3(); });
  }
  std::vector<uint32_t> ReadVectorUint() { return numbers<uint32_t>(); }
  std::vector<int32_t> ReadVectorInt() { return numbers<int32_t>(); }
  std::vector<int32_t> ReadArrayInt() { return numbers<int32_t>(kRefuseNegative); }
  std::vector<float> ReadArrayFloat() { return numbers<float>(kRefuseNegative); }
  std::vector<Vec2> ReadArrayVec2() {
    return list<Vec2>([this] { return ReadVector2(); }, kRefuseNegative);
  }

  void WriteVectorString(std::span<const std::string> items) {
    for (const std::string& item : items) fits(item.size());
    writeList(items, [this](const std::string& item) { WriteString(item); });
  }
  void WriteVectorFloat(std::span<const float> items) { writeNumbers(items); }
  void WriteVectorVec3(std::span<const Vec3> items) {
    writeList(items, [this](Vec3 item) { WriteVector3(item); });
  }
  void WriteVectorUint(std::span<const uint32_t> items) { writeNumbers(items); }
  void WriteVectorInt(std::span<const int32_t> items) { writeNumbers(items); }
  void WriteArrayInt(std::span<const int32_t> items) { writeNumbers(items); }
  void WriteArrayFloat(std::span<const float> items) { writeNumbers(items); }
  void WriteArrayVec2(std::span<const Vec2> items) {
    writeList(items, [this](Vec2 item) { WriteVector2(item); });
  }

 protected:
  static_assert(std::endian::native == std::endian::little);

  // The value of its bytes in the order of the stream, and back.
  template <class T>
  static T ordered(T value, bool reversed) {
    if constexpr (sizeof(T) > 1)
      if (reversed) {
        uint8_t bytes[sizeof(T)];
        std::memcpy(bytes, &value, sizeof(T));
        for (size_t i = 0; i < sizeof(T) / 2; ++i) std::swap(bytes[i], bytes[sizeof(T) - 1 - i]);
        std::memcpy(&value, bytes, sizeof(T));
      }
    return value;
  }
  template <size_t N>
  static std::array<float, N> ordered(std::array<float, N> parts, bool reversed) {
    for (float& part : parts) part = ordered(part, reversed);
    return parts;
  }
  static size_t fits(size_t size) {
    if (size > INT16_MAX) throw OutOfRanceError("字符串长度");
    return size;
  }

 private:
  Stream& self() { return static_cast<Stream&>(*this); }

  template <class T>
  T number(T whenClosed) {
    return self().readNumber(whenClosed);
  }
  template <size_t N>
  std::array<float, N> floats() {
    std::array<float, N> closed;
    closed.fill(-1);
    return self().readNumber(closed);
  }
  void writeFloats(std::initializer_list<float> parts) {
    for (float part : parts) WriteFloat(part);
  }
  template <class Count>
  void writeCounted(Count count, std::string_view text) {
    self().writeNumber(count);
    WriteMultiBytes(text);
  }

  static int32_t notBelow0(int32_t count, Negative negative) {
    if (count < 0 && negative == kRefuseNegative) throw OutOfRanceError("列表长度");
    return std::max(count, 0);
  }
  template <class T, class ReadItem>
  std::vector<T> list(ReadItem readItem, Negative negative = kIsNone) {
    std::vector<T> items;
    const int32_t count = notBelow0(number<int16_t>(0), negative);
    items.reserve(size_t(count));
    for (int32_t i = 0; i < count; ++i) items.push_back(readItem());
    return items;
  }
  template <class T>
  std::vector<T> numbers(Negative negative = kIsNone) {
    return list<T>([this] { return number<T>(0); }, negative);
  }
  template <class T, class WriteItem>
  void writeList(std::span<const T> items, WriteItem writeItem) {
    if (items.size() > INT16_MAX) throw OutOfRanceError("列表长度");
    WriteShort(int16_t(items.size()));
    for (const T& item : items) writeItem(item);
  }
  template <class T>
  void writeNumbers(std::span<const T> items) {
    writeList(items, [this](T item) { self().writeNumber(item); });
  }
};

}  // namespace client
