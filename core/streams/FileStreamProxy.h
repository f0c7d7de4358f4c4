// FileStreamProxy: the forms of KerrowStream directly in an open file, for files too large to load whole.
// It reads and writes at one position. One thread at a time.
#pragma once

#include "core/streams/StreamForms.h"
#include "platform/io/file.h"

namespace client {

class FileStreamProxy : public StreamForms<FileStreamProxy> {
 public:
  explicit FileStreamProxy(FileStream file, bool bIsUseBigCode = false)
      : m_byte(std::move(file)), m_bIsUseBigCode(bIsUseBigCode) {}

  bool IsInvalild() const { return !m_byte.isOpen(); }
  int64_t Length() const { return IsInvalild() ? 0 : m_byte.size(); }
  int64_t GetOffset() const { return IsInvalild() ? 0 : m_byte.position() - int64_t(m_ahead.size() - m_aheadAt); }
  int64_t GetRest() const { return std::max<int64_t>(0, Length() - GetOffset()); }
  int64_t BytesAvailable() const { return GetRest(); }
  // Ignored when the offset isn't within 0..Length().
  void Seek(int64_t offset);
  // True once a number was read that wasn't there.
  bool Overrun() const { return m_overrun; }

  // Empties the file.
  void Reset();
  void Close();

 private:
  friend class StreamForms<FileStreamProxy>;

  template <class T>
  T readNumber(T whenClosed) {
    if (IsInvalild()) return whenClosed;
    T value{};
    if (read({reinterpret_cast<uint8_t*>(&value), sizeof(T)}) < sizeof(T)) m_overrun = true;
    return ordered(value, m_bIsUseBigCode);
  }
  template <class T>
  void writeNumber(T value) {
    if (IsInvalild()) return;
    value = ordered(value, m_bIsUseBigCode);
    put(ByteView(&value, sizeof(T)));
  }
  bool openForReading() const { return !IsInvalild(); }
  bool openForWriting() const { return !IsInvalild(); }
  size_t read(std::span<uint8_t> to);  // fewer only at the end
  void get(std::span<uint8_t> to);
  ByteView take(uint32_t size, Bytes& scratch);
  void put(ByteView bytes);
  void dropAhead();

  FileStream m_byte;
  bool m_bIsUseBigCode;
  bool m_overrun = false;
  Bytes m_ahead;  // read from the file but not taken yet, from m_aheadAt on
  size_t m_aheadAt = 0;
};

}  // namespace client
