/*
 * Holds a whole binary content in memory and reads numbers, blocks and nested streams from it or
 * writes them to it; conversions of text bytes stand at the end. m_content views all the bytes,
 * which lie in m_byte or, after Over, with the caller, and the read pointers point into the same
 * memory. View and pointers therefore have to be renewed together when the content is replaced,
 * which setContent and goToStart do. Reading moves m_at, and writing moves m_position through put.
 */
#include "core/streams/KerrowStream.h"

#include <algorithm>

#include "core/streams/UtilCompress.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/io/file.h"

namespace client {

KerrowStream::KerrowStream(Bytes content, bool bRead, std::string_view strEndian)
    : m_open(true), m_bCanRead(bRead), m_bIsUseBigCode(strEndian == s_bigEndian) {
  setContent(std::move(content));
}

KerrowStream KerrowStream::Over(ByteView content, std::string_view strEndian) {
  KerrowStream in(Bytes(), true, strEndian);
  in.m_content = content;
  in.goToStart();
  return in;
}

void KerrowStream::setContent(Bytes content) {
  m_byte = std::move(content);
  m_content = m_byte;
  goToStart();
}

void KerrowStream::goToStart() {
  m_position = 0;
  if (!m_bCanRead) return;
  m_at = m_content.data();
  m_end = m_at + m_content.size();
  // For big-endian the quick end is the start, so m_quickEnd - m_at is never above 0 and each
  // number takes the slow way through readOther, which turns its bytes.
  m_quickEnd = m_bIsUseBigCode ? m_at : m_end;
}

void KerrowStream::swap(KerrowStream& other) noexcept {
  // Both move operations rest on this, so a field left out would be lost with each move.
  std::swap(m_byte, other.m_byte);
  std::swap(m_content, other.m_content);
  std::swap(m_at, other.m_at);
  std::swap(m_end, other.m_end);
  std::swap(m_quickEnd, other.m_quickEnd);
  std::swap(m_position, other.m_position);
  std::swap(m_open, other.m_open);
  std::swap(m_bCanRead, other.m_bCanRead);
  std::swap(m_bIsUseBigCode, other.m_bIsUseBigCode);
  std::swap(m_overrun, other.m_overrun);
}

void KerrowStream::Seek(int32_t iOff) {
  if (iOff < 0 || size_t(iOff) > m_content.size()) return;
  if (m_bCanRead)
    m_at = m_content.data() + iOff;
  else
    m_position = size_t(iOff);
}

void KerrowStream::Reset() { setContent({}); }

void KerrowStream::Close() {
  setContent({});
  m_open = false;
}

Bytes KerrowStream::PopBuffer() {
  // Lent bytes leave m_byte empty, so the sizes differ and the content has to be copied; own
  // content is moved out.
  Bytes content = m_byte.size() == m_content.size() ? std::move(m_byte) : m_content.copy();
  Close();
  return content;
}

// Reading

void KerrowStream::readRest(void* to) {
  // The caller's value starts as zero, so missing bytes stay 0: a little-endian int32 with just 05
  // 01 left reads as 261.
  std::copy(m_at, m_end, static_cast<uint8_t*>(to));
  m_at = m_end;
  m_overrun = true;
}

ByteView KerrowStream::noView(uint32_t size) const {
  // A stream for writing throws in openForReading, a closed one or size 0 gives an empty view, and
  // what remains is a size beyond the rest.
  if (!openForReading() || size == 0) return {};
  throw OutOfRanceError("读取字节超出流限制");
}

void KerrowStream::get(std::span<uint8_t> to) {
  const ByteView bytes = ReadView(uint32_t(to.size()));
  if (bytes.size() < to.size()) throw OutOfRanceError("读取字节超出流限制");
  std::copy(bytes.begin(), bytes.end(), to.begin());
}

KerrowStream KerrowStream::ReadStream() {
  const int32_t size = ReadInt();
  return KerrowStream(ReadView(uint32_t(size)).copy());
}

KerrowStream KerrowStream::ReadBytes() {
  KerrowStream in = ReadStream();
  if (!m_open) in.Close();
  return in;
}

std::string KerrowStream::ReadLine() {
  openForReading();
  return "";
}

// Writing

void KerrowStream::put(ByteView bytes) {
  // Overwrites first, then appends: with 10 bytes, position 8 and 5 new ones, 2 replace old bytes,
  // 3 are added and the position becomes 13.
  const size_t over = std::min(bytes.size(), m_byte.size() - m_position);
  std::copy_n(bytes.begin(), over, m_byte.begin() + ptrdiff_t(m_position));
  m_byte.insert(m_byte.end(), bytes.begin() + ptrdiff_t(over), bytes.end());
  m_position += bytes.size();
  // The insert may have moved the memory, so the view is taken anew.
  m_content = m_byte;
}

// The other stream may be this one, so its content is copied before anything is written.
void KerrowStream::CopyTo(const KerrowStream& ls) { Write(ls.m_content.copy()); }

void KerrowStream::WriteBytes(const KerrowStream& ls) {
  const Bytes content = ls.m_content.copy();
  WriteInt(int32_t(content.size()));
  Write(content);
}

void KerrowStream::WriteStream(KerrowStream& ls) {
  if (!openForWriting() || !ls.m_open) return;
  WriteBytes(ls);
  if (&ls != this) ls.Seek(int32_t(ls.Length()));
}

// Packing and files

void KerrowStream::CompressToZip() {
  if (m_open) setContent(UtilCompress::CompressInZlib(m_content));
}

void KerrowStream::UncompressFromZip() {
  if (m_open) setContent(UtilCompress::UncompressZlib(m_content));
}

void KerrowStream::CompressFromFunctionNameNew(std::string_view strFunc) {
  if (strFunc.empty() || strFunc == s_ZipCompress) return CompressToZip();
  if (!openForWriting()) return;
  setContent(deflate(m_content, Packing::Raw));
  // The zlib form leaves the position at the start; here the next write appends.
  Seek(int32_t(Length()));
}

void KerrowStream::UncompressFromFunctionNameNew(std::string_view strFunc) {
  if (strFunc.empty() || strFunc == s_ZipCompress) return UncompressFromZip();
  if (m_open) setContent(inflate(m_content, Packing::Raw));
}

void KerrowStream::SaveToCompressed(const std::string& strToPath) {
  Bytes packed = UtilCompress::CompressInZlib(m_content);
  replaceFile(strToPath, packed);
  if (m_open) setContent(std::move(packed));
}

bool KerrowStream::save(const std::string& path, bool inBundle, std::string_view failure) const {
  if (inBundle) return true;
  try {
    if (!m_open) throw IoError(path + ": the stream is closed");
    replaceFile(path, m_content);
    return true;
  } catch (const std::exception& e) {
    logError(failure);
    logError(e.what());
    return false;
  }
}

// Texts

std::string DecodeText(ByteView bytes) {
  if (isUtf8(bytes.text())) return std::string(bytes.text());
  // What old tools wrote: overlong forms, halves of surrogate pairs as characters of their own, single Latin-1 bytes.
  std::u16string units;
  for (size_t i = 0; i < bytes.size();) {
    const uint32_t lead = bytes[i++];
    uint32_t c = lead;
    if (lead >= 0xC0) {
      const size_t more = lead < 0xE0 ? 1 : lead < 0xF0 ? 2 : lead < 0xF8 ? 3 : lead < 0xFC ? 4 : 5;
      if (more > bytes.size() - i) {
        units += u'\uFFFD';
        break;
      }
      // Keeps the payload bits of the lead byte, from 5 with one following byte down to 1 with
      // five.
      c = lead & (0x3F >> more);
      for (size_t k = 0; k < more; ++k) c = c << 6 | (bytes[i++] & 0x3F);
    }
    if (c > 0x10FFFF) c = 0xFFFD;
    if (c > 0xFFFF) {
      // 0xD7C0 is 0xD800 - (0x10000 >> 10), so c needs no subtraction first: U+1F600 gives 0xD7C0
      // + 0x7D = 0xD83D, then 0xDC00 + 0x200 = 0xDE00.
      units += char16_t(0xD7C0 + (c >> 10));
      c = 0xDC00 | (c & 0x3FF);
    }
    units += char16_t(c);
  }
  return toUtf8(units);
}

std::string DecodeAscii(ByteView bytes) {
  std::string text(bytes.text());
  for (char& c : text)
    if (uint8_t(c) >= 0x80) c = '?';
  return text;
}

std::string EncodeAscii(std::string_view text) {
  std::string ascii;
  // Goes by UTF-16 units, so a character above U+FFFF becomes two question marks.
  for (const char16_t c : toUtf16(text)) ascii += c < 0x80 ? char(c) : '?';
  return ascii;
}

}  // namespace client
