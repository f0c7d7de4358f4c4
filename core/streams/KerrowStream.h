// KerrowStream: the binary stream in which the engine reads and writes all its files.
//
//   KerrowStream in(readFile(path));            // reads
//   const int32_t version = in.ReadInt();
//   const std::string name = in.ReadString();
//
//   KerrowStream out;                           // writes
//   out.WriteInt(2);
//   out.WriteString(name);
//   out.SaveTo(path);
//
// It reads or writes, for its whole life; the other throws. One thread at a time. It can be moved, not copied.
#pragma once

#include "core/math/KerrowLong.h"
#include "core/streams/StreamForms.h"

namespace client {

class KerrowStream : public StreamForms<KerrowStream> {
 public:
  static constexpr std::string_view s_ZipCompress = "zlib";
  static constexpr std::string_view s_littleEndian = "littleEndian", s_bigEndian = "bigEndian";

  KerrowStream() : KerrowStream(Bytes(), false) {}
  // Only exactly "bigEndian" is big-endian.
  explicit KerrowStream(Bytes content, bool bRead = true, std::string_view strEndian = s_littleEndian);
  // Reads bytes that the caller keeps alive and unchanged, without a copy.
  static KerrowStream Over(ByteView content, std::string_view strEndian = s_littleEndian);

  KerrowStream(KerrowStream&& other) noexcept { swap(other); }
  KerrowStream& operator=(KerrowStream&& other) noexcept {
    KerrowStream(std::move(other)).swap(*this);
    return *this;
  }

  // Closed, moved away or emptied by PopBuffer.
  bool IsInvalild() const { return !m_open; }
  uint32_t Length() const { return uint32_t(m_content.size()); }
  int32_t GetOffset() const { return m_bCanRead ? int32_t(m_at - m_content.data()) : int32_t(m_position); }
  uint32_t GetRest() const { return Length() - uint32_t(GetOffset()); }
  uint32_t BytesAvailable() const { return GetRest(); }
  // Ignored when the offset isn't within 0..Length().
  void Seek(int32_t iOff);
  // True once a number was read that wasn't there.
  bool Overrun() const { return m_overrun; }

  // Drops the content.
  void Reset();
  void Close();
  // The whole content; valid until the stream changes.
  ByteView GetBuffer() const { return m_content; }
  ByteView GetByteBuffer() const { return m_content; }
  // Hands the content over and closes the stream.
  Bytes PopBuffer();

  // The next bytes in place, without a copy; valid until the stream changes. Nothing from a closed stream.
  ByteView ReadView(uint32_t size) {
    if (size > size_t(m_end - m_at) || size == 0) [[unlikely]]
      return noView(size);
    return ByteView(std::exchange(m_at, m_at + size), size);
  }

  // Another stream inside this one: an int32 length, then its whole content. What is read is a little-endian stream of
  // its own. WriteStream leaves the other one at its end, WriteBytes where it is; CopyTo writes no length.
  KerrowStream ReadStream();
  KerrowStream ReadBytes();
  void WriteStream(KerrowStream& ls);
  void WriteBytes(const KerrowStream& ls);
  void CopyTo(const KerrowStream& ls);

  // The high half first.
  KerrowLong ReadKerrowLong() {
    const uint32_t high = ReadUInt();
    return KerrowLong(ReadUInt(), high);
  }
  void WriteKerrowLong(const KerrowLong& value) {
    WriteUInt(value.high);
    WriteUInt(value.low);
  }

  // Older tools wrote lines that nobody reads back: WriteLine writes a text with a line feed, ReadLine reads nothing.
  std::string ReadLine();
  void WriteLine(std::string_view text) { WriteString(std::string(text) + "\n"); }

  // What the sizes of block files reckon with for a text: nothing.
  static int32_t StringInFileSize(std::string_view str) { return 0; }

  // Replaces the content by its packed or unpacked form and goes to its start. "zlib" or nothing is the form of
  // resource files, any other name bare deflate data (which only a stream for writing packs). Damaged data throws
  // BadData and leaves the stream as it was.
  void CompressToZip();
  void UncompressFromZip();
  void CompressFromFunctionNameNew(std::string_view strFunc = s_ZipCompress);
  void UncompressFromFunctionNameNew(std::string_view strFunc = s_ZipCompress);

  // Writes the content to a file so that never half of it is there; makes missing folders. A failure is logged, and
  // false. With bAssetsBundle it does nothing.
  bool SaveTo(const std::string& strFile, bool bAssetsBundle = false) const {
    return save(strFile, bAssetsBundle, "KerrowStream write file error @ SaveTo()");
  }
  // Packs the content and writes it. Throws IoError.
  void SaveToCompressed(const std::string& strToPath);

 private:
  friend class StreamForms<KerrowStream>;
  friend class KerrowStream_Unuse;

  // Inline, because loading is mostly this: one comparison for little-endian numbers that are there.
  template <class T>
  T readNumber(T whenClosed) {
    if (m_quickEnd - m_at < ptrdiff_t(sizeof(T))) [[unlikely]]
      return readOther(whenClosed);
    T value;
    std::memcpy(&value, m_at, sizeof(T));
    m_at += sizeof(T);
    return value;
  }
  template <class T>
  [[gnu::noinline]] T readOther(T whenClosed) {
    if (!openForReading()) return whenClosed;
    T value{};
    if (size_t(m_end - m_at) < sizeof(T))
      readRest(&value);
    else
      get({reinterpret_cast<uint8_t*>(&value), sizeof(T)});
    return ordered(value, m_bIsUseBigCode);
  }
  template <class T>
  void writeNumber(T value) {
    if (!openForWriting()) return;
    value = ordered(value, m_bIsUseBigCode);
    put(ByteView(&value, sizeof(T)));
  }
  bool openForReading() const {
    if (!m_bCanRead) throw IOErrorUnAllowRead();
    return m_open;
  }
  bool openForWriting() const {
    if (m_bCanRead) throw IOErrorUnAllowWrite();
    return m_open;
  }
  bool save(const std::string& path, bool inBundle, std::string_view failure) const;
  void readRest(void* to);
  ByteView noView(uint32_t size) const;
  void get(std::span<uint8_t> to);
  ByteView take(uint32_t size, Bytes&) { return ReadView(size); }
  void put(ByteView bytes);
  void setContent(Bytes content);
  void goToStart();
  void swap(KerrowStream& other) noexcept;

  Bytes m_byte;                   // the content, unless it is lent
  ByteView m_content;             // all of it
  const uint8_t* m_at = nullptr;  // the position when reading
  const uint8_t* m_end = nullptr;
  const uint8_t* m_quickEnd = nullptr;  // the same, but the start when numbers must be turned round
  size_t m_position = 0;                // the position when writing
  bool m_open = false;
  bool m_bCanRead = true;
  bool m_bIsUseBigCode = false;
  bool m_overrun = false;
};

}  // namespace client
