// KerrowStream_Unuse: an older stream with the forms of KerrowStream. New code uses KerrowStream.
//
// It differs in this: numbers that aren't there throw OutOfRanceError (on a little-endian stream), damaged texts get
// U+FFFD, a stream for reading can't seek, it packs to bare deflate data whatever name it is given, and
// WriteOneByteByInt writes four bytes.
#pragma once

#include "core/streams/KerrowStream.h"

namespace client {

class KerrowStream_Unuse : public StreamForms<KerrowStream_Unuse> {
  using Forms = StreamForms<KerrowStream_Unuse>;

 public:
  KerrowStream_Unuse(Bytes content, bool bRead, std::string_view strEndian = KerrowStream::s_littleEndian)
      : m_stream(std::move(content), bRead, strEndian) {}

  bool IsInvalild() const { return m_stream.IsInvalild(); }
  uint32_t Length() const { return m_stream.Length(); }
  int32_t GetOffset() const { return m_stream.GetOffset(); }
  uint32_t GetRest() const { return m_stream.GetRest(); }
  uint32_t BytesAvailable() const { return m_stream.GetRest(); }
  void Seek(int32_t iOff);
  void Reset() { m_stream.Reset(); }
  void Close() { m_stream.Close(); }
  ByteView GetBuffer() const { return m_stream.GetBuffer(); }
  Bytes PopBuffer() { return m_stream.PopBuffer(); }

  // Fills all of `to`, or throws OutOfRanceError. Returns the position behind it.
  int32_t Read(std::span<uint8_t> to) {
    Forms::Read(to);
    return GetOffset();
  }
  std::string ReadNumString(uint32_t size);
  void WriteOneByteByInt(int32_t value) { m_stream.Write(ByteView(&value, 4)); }
  void WriteOneByteByUInt(uint32_t value) { m_stream.Write(ByteView(&value, 4)); }

  KerrowStream ReadStream() { return having(4).ReadStream(); }
  KerrowStream ReadBytes() { return having(4).ReadBytes(); }
  void WriteStream(KerrowStream& ls) { m_stream.WriteStream(ls); }
  void WriteBytes(const KerrowStream& ls) { m_stream.WriteBytes(ls); }
  void CopyTo(const KerrowStream& ls) { m_stream.CopyTo(ls); }
  KerrowLong ReadKerrowLong() { return having(8).ReadKerrowLong(); }
  void WriteKerrowLong(const KerrowLong& value) { m_stream.WriteKerrowLong(value); }

  void CompressFromFunctionNameNew(std::string_view strFunc) { m_stream.CompressFromFunctionNameNew("deflate"); }
  void UncompressFromFunctionNameNew(std::string_view strFunc) { m_stream.UncompressFromFunctionNameNew("deflate"); }
  bool SaveTo(const std::string& strFile, bool bAssetsBundle = false) const;
  // Writes the packed content and keeps the plain one. Throws IoError.
  void SaveToCompressed(const std::string& strToPath) const;

 private:
  friend class StreamForms<KerrowStream_Unuse>;

  // The stream, when the bytes of a number are there.
  KerrowStream& having(size_t size) {
    const bool needed = !m_stream.m_bIsUseBigCode || size == 1;
    if (needed && openForReading() && GetRest() < size) throw OutOfRanceError("读取字节超出流限制");
    return m_stream;
  }
  template <class T>
  T readNumber(T whenClosed) {
    return having(sizeof(T)).readNumber(whenClosed);
  }
  template <class T>
  void writeNumber(T value) {
    m_stream.writeNumber(value);
  }
  bool openForReading() const { return m_stream.openForReading(); }
  bool openForWriting() const { return m_stream.openForWriting(); }
  void get(std::span<uint8_t> to) { m_stream.get(to); }
  ByteView take(uint32_t size, Bytes& scratch) { return m_stream.take(size, scratch); }
  void put(ByteView bytes) { m_stream.put(bytes); }

  KerrowStream m_stream;
};

}  // namespace client
